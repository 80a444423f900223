/*
 * Puts readers in front of others by passing calls on to an owned inner reader, so that a derived
 * class overrides only what it changes. TruncatingReader narrows the range that can be read, and
 * BufferedReader keeps a block of bytes between the caller and the inner reader. Being readers
 * themselves, they can be stacked.
 */
#pragma once

#include "interfaces/IKxReader.h"

#include <memory>
#include <vector>

// A reader in front of another one, which it owns and asks for everything that it does not change.
class WrappingReader : public IKxReader
{
public:
    // Takes ownership, so the caller must not delete pInner. It must not be null, since the calls
    // are passed on without a check.
    explicit WrappingReader(IKxReader* pInner) : m_pInner(pInner) {}

    bool Create() override { return m_pInner->Create(); }
    bool Open() override { return m_pInner->Open(); }
    void Close() override { m_pInner->Close(); }
    void Reserved5() override {}
    int Read(void* pData, int nBytes) override { return m_pInner->Read(pData, nBytes); }
    int Write(const void* pData, int nBytes) override { return m_pInner->Write(pData, nBytes); }
    int64_t GetLength() override { return m_pInner->GetLength(); }
    void Reserved9() override {}
    int64_t GetPosition() override { return m_pInner->GetPosition(); }
    int64_t Seek(int64_t nOffset, int nOrigin) override { return m_pInner->Seek(nOffset, nOrigin); }
    bool Truncate() override { return m_pInner->Truncate(); }
    void Reserved13() override {}
    void Reserved14() override {}
    void Reserved15() override {}
    bool IsOpen() override { return m_pInner->IsOpen(); }
    wchar_t* GetInfo(const wchar_t* pName) override { return m_pInner->GetInfo(pName); }
    void SetTimeout(int nMilliseconds) override { m_pInner->SetTimeout(nMilliseconds); }
    void SetPostData(const void* pData, int64_t nBytes) override { m_pInner->SetPostData(pData, nBytes); }
    void SetRequestItems(const wchar_t* pItems) override { m_pInner->SetRequestItems(pItems); }
    void SetRequestItem(const wchar_t* pName, const wchar_t* pValue) override
    {
        m_pInner->SetRequestItem(pName, pValue);
    }
    bool Abort() override { return m_pInner->Abort(); }
    wchar_t* GetAddressList() override { return m_pInner->GetAddressList(); }

protected:
    const std::unique_ptr<IKxReader> m_pInner;
};

// Ends before the inner reader does, and cannot be written.
class TruncatingReader final : public WrappingReader
{
public:
    // nLength counts from the start of the inner reader, not from where it stands at the time.
    TruncatingReader(IKxReader* pInner, int64_t nLength) : WrappingReader(pInner), m_nLimit(nLength) {}

    // Create, Write and Truncate are refused here without asking the inner reader, which therefore
    // stays unchanged.
    bool Create() override { return false; }
    int Read(void* pData, int nBytes) override;
    int Write(const void*, int) override { return 0; }
    int64_t GetLength() override;
    int64_t Seek(int64_t nOffset, int nOrigin) override;
    bool Truncate() override { return false; }

private:
    const int64_t m_nLimit;
};

// Fetches ahead, for callers that read in small pieces.
class BufferedReader final : public WrappingReader
{
public:
    // The size is also the threshold: what is still missing from a read goes straight to the
    // caller's memory if it is at least this much.
    explicit BufferedReader(IKxReader* pInner) : WrappingReader(pInner), m_buffer(65536) {}

    // Create and Open empty the buffer first, or bytes from before would be served as the start of
    // the newly opened content.
    bool Create() override;
    bool Open() override;
    int Read(void* pData, int nBytes) override;
    int Write(const void* pData, int nBytes) override;
    // If the inner reader is at 65536 and 65436 bytes are not yet taken, the caller is at 100.
    int64_t GetPosition() override { return m_pInner->GetPosition() - GetBuffered(); }
    int64_t Seek(int64_t nOffset, int nOrigin) override;
    bool Truncate() override;

private:
    int GetBuffered() const { return m_nFilled - m_nTaken; }
    bool DropBuffer();

    std::vector<char> m_buffer;
    // The first m_nFilled bytes of the buffer are valid and the first m_nTaken of these are behind
    // the caller, so m_nTaken never exceeds m_nFilled.
    int m_nFilled = 0;
    int m_nTaken = 0;
};
