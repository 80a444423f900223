#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/IKxDllBuffer.h"

#include <cstdint>

class IKxImage;
class IKxReader;
class KxFilename;
struct BigNum;

// A growable block of bytes with one owner. Readers of the fields find null data while the capacity is 0.
class KxBuffer
{
public:
    explicit KxBuffer(int64_t nInitialSize = 0, bool bZero = true);
    KxBuffer(const KxBuffer& src);
    KxBuffer(KxBuffer&& src) noexcept { Swap(src); }
    ~KxBuffer() { delete[] m_pData; }
    KxBuffer& operator=(const KxBuffer& src);
    KxBuffer& operator=(KxBuffer&& src) noexcept;

    uint8_t* GetData() const { return m_nCapacity > 0 ? m_pData : nullptr; }
    int64_t GetSize() const { return m_nSize; }
    int64_t GetCapacity() const { return m_nCapacity; }
    bool IsEmpty() const { return m_nSize < 1; }
    void Empty() { m_nSize = 0; }   // keeps the block

    // Makes room for more bytes after the used ones and returns their address; null when memory runs out. The block
    // grows by nExtraGrowth at least; bCommit counts the bytes as used.
    uint8_t* Extend(int64_t nBytes, bool bZero = false, int64_t nExtraGrowth = 0, bool bCommit = true);
    void FreeExtra(int nMinimumSlack);
    void Swap(KxBuffer& other) noexcept;

    // Setters: on failure the buffer is empty and the result false.
    bool Set(const void* pData, int64_t nBytes);
    bool SetText(const wchar_t* pText);
    bool SetFromBuffer(const KxBuffer& source, int64_t nCount, int64_t nStart);
    bool SetFromBase64(const KxString& text);
    bool SetFromHex(const KxString& text);
    bool ReadFromReader(IKxReader* pReader, int64_t nBytes);   // -1: everything left
    bool SetFromImage(IKxImage* pImage, uint32_t nFormat);
    bool Load(const KxFilename& name, int64_t nMaxBytes, bool bAlwaysUseReader);
    bool FillRandom(uint32_t nSeed);   // 0xFFFFFFFF: a seed of its own each time
    void PadToMultiple(int64_t nBlock, uint8_t nFill, int64_t nExtraGrowth);

    bool RemoveHead(int64_t nBytes);
    bool RemoveTail(int64_t nBytes);
    void Reverse();

    bool CopyTo(void* pDestination, int64_t nMaximum) const;
    uint8_t* CopyOut(int64_t* pBytes) const;   // freed by the caller with delete[]
    int64_t Find(const void* pBytes, int64_t nLength, int64_t nStart, int nStep) const;
    int64_t FindText(const char* pText, int64_t nStart, bool bCaseSensitive) const;
    uint32_t GetBits(int64_t nBitOffset, int nBitCount) const;   // bit 0 is the top bit of byte 0
    KxString ToHex() const;
    KxString ToBase64(bool bLineBreaks) const;
    KxString ToText(int64_t nStart) const;
    KxString ToString(int64_t nStart, int64_t nCount, bool bUTF8) const;   // -1: up to the first zero byte
    static bool SaveDataToFile(const KxFilename& name, const void* pData, int64_t nBytes);
    bool SaveToFile(const KxFilename& name, int nCount) const;

    // Encryption and digests (KxBufferCrypt.cpp). Twofish under a key of 16 bytes; the cipher text is the data, filled
    // up with zeros to a multiple of 32 bytes. Chaining (bCBC) wants a text of 16 characters to start from.
    static void SetDefaultKey(const uint8_t* pKey16);   // for empty pass phrases; set before other threads run
    static void MakeKeyFromPassPhrase(const KxString& passPhrase, uint8_t* pKey16);
    static bool GetKey(const KxString& passPhrase, uint8_t* pKey16);   // false: no pass phrase and no default key
    bool Encrypt(const KxString& passPhrase, const uint8_t* pKey16, bool bCBC, const KxString& ivText);
    bool Decrypt(const KxString& passPhrase, bool bCBC, const KxString& ivText);
    static bool GenerateKeyPair(KxString& p, KxString& g, KxString& x, KxString& y);
    bool Sign(const KxString& p, const KxString& g, const KxString& x, KxString& r, KxString& s) const;
    bool Verify(const KxString& p, const KxString& g, const KxString& y, const KxString& r, const KxString& s) const;
    // The bytes, lowest first, below a byte of value 1; false for more than 766 bytes.
    bool ToBigNum(BigNum& number) const;
    void GetSHA1(uint8_t* pDigest20) const;
    uint64_t GetCRC64() const;

private:
    // The same seed always gives the same bytes.
    static void FillFromSeed(uint8_t* pBytes, int64_t nBytes, uint32_t nSeed);

    uint8_t* m_pData = nullptr;
    int64_t m_nSize = 0;
    int64_t m_nCapacity = 0;
};

// Hands one of the caller's buffers to another library for the length of one call. The buffer is not owned.
class KxDllBuffer final : public IKxDllBuffer
{
public:
    explicit KxDllBuffer(KxBuffer& buffer) : m_buffer(buffer) {}

    void SetSize(int64_t nBytes) override;
    uint8_t* GetData() override { return m_buffer.GetData(); }
    int64_t GetSize() override { return m_buffer.GetSize(); }

private:
    KxBuffer& m_buffer;
};
