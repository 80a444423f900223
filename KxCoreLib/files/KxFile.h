#pragma once

#include "KxCoreLib/files/KxFilename.h"

#include <cstdint>

class KxBuffer;

// One open file. It stores a name and modes, opens with Open and closes in its destructor. One thread uses it at a
// time. Failures are told by results only: false, or -1 for positions and lengths.
class KxFile
{
public:
    enum Access : uint32_t
    {
        READ = 1,
        WRITE = 2,
    };
    enum Share : uint32_t
    {
        SHARE_READ = 1,
        SHARE_WRITE = 2,   // without it a writer locks the file against others that do the same
    };
    enum Creation : uint32_t
    {
        CREATE_ALWAYS = 0,   // and cut to length 0
        CREATE_NEW = 1,
        OPEN_ALWAYS = 2,
        OPEN_EXISTING = 3,
        TRUNCATE_EXISTING = 4,
    };

    KxFile(const KxFilename& name, uint32_t nAccess, uint32_t nShare, uint32_t nCreation)
        : m_name(name), m_nAccess(nAccess), m_nShare(nShare), m_nCreation(nCreation)
    {
    }
    ~KxFile() { Close(); }
    KxFile(const KxFile&) = delete;
    KxFile& operator=(const KxFile&) = delete;

    // These act at the next Open. The options mean nothing on this platform.
    void SetFilename(const KxFilename& name) { m_name = name; }
    void SetAccess(uint32_t nAccess) { m_nAccess = nAccess; }
    void SetShareMode(uint32_t nShare) { m_nShare = nShare; }
    void SetCreationMode(uint32_t nCreation) { m_nCreation = nCreation; }
    void SetOption1(bool bOption) { m_bOption1 = bOption; }
    void SetOption2(bool bOption) { m_bOption2 = bOption; }
    void SetOption3(bool bOption) { m_bOption3 = bOption; }

    bool Open();
    bool OpenFile(const KxFilename& name, uint32_t nAccess, uint32_t nShare, uint32_t nCreation);
    bool Close();   // false when data that was written before did not arrive, which some disks tell only here
    bool IsOpen() const { return m_bOpen; }

    int64_t GetPosition();
    int64_t Seek(int64_t nOffset, uint32_t nOrigin);   // 1 from the current position, 2 from the end, else the start
    bool SetLength();                                  // at least up to the current position; never cuts
    int64_t GetLength() const;                         // of the named file while closed

    bool Read(void* pData, uint32_t nBytes, uint32_t& nRead);
    bool Write(const void* pData, int64_t nBytes);                          // false also when only a part was written
    bool WriteEx(const void* pData, uint32_t nBytes, uint32_t& nWritten);   // which may be less
    int Flush();
    int Control();

    // Text as UTF-32, UTF-8 or 8-bit characters. Lines end at a line feed, which is consumed and left out.
    bool WriteText(const KxString& text);
    bool WriteTextUTF8(const KxString& text, KxBuffer& scratch);
    bool WriteTextUTF8(const KxString& text);
    bool WriteTextNarrow(const KxString& text);
    KxString ReadLine();
    bool ReadString(KxString& out);   // false at the end of the file
    KxString ReadLineUTF8();

private:
    bool LockAgainstWriters();
    bool WriteAll(const void* pData, int64_t nBytes);
    void ReadLineUnits(KxBuffer& line, uint32_t nUnit);

    KxFilename m_name;
    uint32_t m_nAccess;
    uint32_t m_nShare;
    uint32_t m_nCreation;
    bool m_bOption1 = false;
    bool m_bOption2 = false;
    bool m_bOption3 = false;
    bool m_bOpen = false;
    int m_nDescriptor = -1;
};
