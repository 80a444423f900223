#pragma once

#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxReader.h"
#include "interfaces/KxAudioFormat.h"
#include "output/dsd/CSacdIso.h"
#include "output/dsd/DsdHeaders.h"

#include <cstdint>

class KxFilename;

// A DSD recording (DSDIFF, DSF or the image of a Super Audio CD) and its audio in the form that an output can take. One
// thread at a time uses an object.
class CDSDFile
{
public:
    class CConvertToPCMContext;
    class CConvertToPCMContextPool;
    class CDstStream;

    // What the output takes; without any of these it is PCM.
    enum Mode : unsigned
    {
        NATIVE_DSD = 1,
        DOP = 2,
        DOP_FIXED_MARKER = 4,
    };

    CDSDFile();
    virtual ~CDSDFile();
    CDSDFile(const CDSDFile&) = delete;
    CDSDFile& operator=(const CDSDFile&) = delete;

    // A DSD rate above nHighestRate (0: no limit) is played as PCM instead; then *pMultiple becomes nHighestRate as a
    // multiple of 2822400 Hz when it is one. A disc image takes its track number from the name.
    bool OpenFile(const KxFilename& name, unsigned nMode, unsigned nHighestRate, int* pMultiple);
    bool Open(IKxReader* pReader, bool bOwned, unsigned nMode, unsigned nHighestRate, const KxFilename& name,
              int* pMultiple);
    bool Close();

    const KxAudioFormat& GetInputFormat() const { return m_input; }
    const KxAudioFormat& GetOutputFormat() const { return m_output; }   // of what Read delivers
    const CSacdIso* GetDisc() const { return m_pDisc; }
    bool IsDSF() const;
    int64_t GetSampleFrames() const;   // DSD samples of one channel; 0 for disc images
    double GetDurationMs() const;
    KxString GetDataRangeText() const;

    bool Seek(double milliseconds);

    // Writes up to nFrames frames of the output format and returns their bytes; 0 at the end. A DSF file comes in whole
    // blocks of 4096 bytes a channel: asking for less gives nothing. bReuse converts the bytes of the last read again.
    uint32_t Read(void* pOutput, uint32_t nFrames, bool bReuse = false);
    void ApplyLowPass(unsigned nChannel, double* pFirst, size_t nSamples, ptrdiff_t nStride);
    void SetRaisedBy6dB(bool bRaised) { m_bAdd6dB = bRaised; }   // PCM only

    // The ID3 tag of a DSF file; an empty one removes it.
    bool ReadID3Tag(KxBuffer& out);
    bool WriteID3Tag(const KxBuffer& tag);

    // Settings; each is 0 when there is no such value.
    static int GetLowPassMode();   // which filter follows the conversion to PCM
    static void SetLowPassMode(int nMode);
    static int GetDSTDecodingThreads();   // below 1: as many as the processors suggest
    static void SetDSTDecodingThreads(int nThreads);
    static int GetAdd6dB();
    static void SetAdd6dB(int nAdd);

private:
    bool ReadHeaders(const KxFilename& name);
    bool OpenDisc(const KxFilename& name);
    void SetPlayedEnd();
    void ChooseOutput(unsigned nMode, unsigned nHighestRate, int* pMultiple);
    void SetOutput(uint32_t nContainerFormat, unsigned nRate, unsigned nChannels, const GUID& guidSubFormat);

    bool Fetch(int64_t nBytes);
    int64_t GetBlockGroupSize() const;
    int64_t CountBlockBytes(int64_t nPosition) const;

    // Where a channel's bytes lie in the read buffer.
    struct CChannelBytes
    {
        const uint8_t* pFirst;
        ptrdiff_t nStride;
    };
    CChannelBytes GetChannelBytes(int nChannel) const;
    int FindInputChannel(int nOutputChannel) const;
    void PackNative(uint8_t* pOutput, int64_t nFrames) const;
    void PackDoP(double* pOutput, int64_t nFrames) const;
    void PackPCM(double* pOutput, int64_t nFrames);

    KxOwnedPtr<IKxReader> m_pReader;
    DsdSound m_sound;
    DsfHeader m_dsfHeader;
    int64_t m_nPlayedEnd = 0;   // offset in the file; the fill of a DSF file may follow
    KxAudioFormat m_input{};
    KxAudioFormat m_output{};
    CConvertToPCMContext* m_pContext = nullptr;   // of the pool; only for PCM
    KxBuffer m_buffer;                            // the bytes of the current read
    int64_t m_nChannelBytes = 0;                  // those of each channel in m_buffer that are to be played
    KxOwnedPtr<CSacdIso> m_pDisc;
    KxOwnedPtr<CDstStream> m_pDstStream;
    bool m_bAdd6dB = false;
};
