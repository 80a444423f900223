#include "KxCoreLib/text/KxBuffer.h"

#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/text/KxByteText.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxReader.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <memory>
#include <new>
#include <strings.h>
#include <sys/mman.h>
#include <utility>

KxBuffer::KxBuffer(int64_t nInitialSize, bool bZero)
{
    if (nInitialSize > 0)
        Extend(nInitialSize, bZero, 0, true);
}

KxBuffer::KxBuffer(const KxBuffer& src)
{
    SetFromBuffer(src, -1, 0);
}

KxBuffer& KxBuffer::operator=(const KxBuffer& src)
{
    if (this != &src)
        SetFromBuffer(src, -1, 0);
    return *this;
}

KxBuffer& KxBuffer::operator=(KxBuffer&& src) noexcept
{
    Swap(src);
    return *this;
}

// The system takes longer to hand out hundreds of megabytes in small pages than a file needs to be read.
static void AskForLargePages(uint8_t* pBlock, int64_t nBytes)
{
    constexpr int64_t PAGE = 2 << 20;
    if (nBytes >= 8 * PAGE)
        madvise(pBlock + PAGE - reinterpret_cast<uintptr_t>(pBlock) % PAGE, size_t(nBytes - PAGE), MADV_HUGEPAGE);
}

uint8_t* KxBuffer::Extend(int64_t nBytes, bool bZero, int64_t nExtraGrowth, bool bCommit)
{
    nBytes = std::max<int64_t>(nBytes, 0);
    int64_t nNeeded;
    if (__builtin_add_overflow(m_nSize, nBytes, &nNeeded))
        return nullptr;
    if (m_nCapacity < nNeeded)
    {
        int64_t nCapacity;
        if (__builtin_add_overflow(m_nCapacity, nExtraGrowth, &nCapacity) || nCapacity < nNeeded)
            nCapacity = nNeeded;
        uint8_t* pNew = new (std::nothrow) uint8_t[size_t(nCapacity)];
        if (!pNew)
            return nullptr;
        AskForLargePages(pNew, nCapacity);
        if (m_nSize > 0)
            memcpy(pNew, m_pData, size_t(m_nSize));
        delete[] std::exchange(m_pData, pNew);
        m_nCapacity = nCapacity;
    }
    uint8_t* pAdded = m_pData + m_nSize;
    if (bZero && nBytes > 0)
        memset(pAdded, 0, size_t(nBytes));
    if (bCommit)
        m_nSize = nNeeded;
    return pAdded;
}

void KxBuffer::FreeExtra(int nMinimumSlack)
{
    if (!m_pData || m_nCapacity - m_nSize < std::max(nMinimumSlack, 1))
        return;
    KxBuffer exact;
    if (m_nSize < 1 || exact.Set(m_pData, m_nSize))
        Swap(exact);
}

void KxBuffer::Swap(KxBuffer& other) noexcept
{
    std::swap(m_pData, other.m_pData);
    std::swap(m_nSize, other.m_nSize);
    std::swap(m_nCapacity, other.m_nCapacity);
}

bool KxBuffer::Set(const void* pData, int64_t nBytes)
{
    if (pData && nBytes > 0 && nBytes <= m_nCapacity)
    {
        memmove(m_pData, pData, size_t(nBytes));   // the source may be a piece of this buffer
        m_nSize = nBytes;
        return true;
    }
    m_nSize = 0;
    if (!pData || nBytes < 1 || !Extend(nBytes))
        return false;
    memcpy(m_pData, pData, size_t(nBytes));
    return true;
}

bool KxBuffer::SetText(const wchar_t* pText)
{
    return Set(pText, pText ? int64_t((wcslen(pText) + 1) * sizeof(wchar_t)) : 0);
}

bool KxBuffer::SetFromBuffer(const KxBuffer& source, int64_t nCount, int64_t nStart)
{
    nStart = std::max<int64_t>(nStart, 0);
    const int64_t nAvailable = source.m_nSize - nStart;
    if (nCount == -1)
        nCount = nAvailable;
    const bool bInside = source.GetData() && nCount > 0 && nCount <= nAvailable;
    return Set(bInside ? source.m_pData + nStart : nullptr, nCount);
}

bool KxBuffer::SetFromBase64(const KxString& text)
{
    return text.Base64ToBuffer(*this);
}

bool KxBuffer::SetFromHex(const KxString& text)
{
    text.HexToBuffer(*this);
    return true;
}

bool KxBuffer::ReadFromReader(IKxReader* pReader, int64_t nBytes)
{
    constexpr int64_t LARGEST_READ = 0x40000000;
    m_nSize = 0;
    if (!pReader || !pReader->IsOpen())
        return false;
    if (nBytes == -1)
        nBytes = pReader->GetLength() - pReader->GetPosition();
    if (nBytes < 1 || !Extend(nBytes, false, 0, false))
        return false;
    while (m_nSize < nBytes)
    {
        const int nRead = pReader->Read(m_pData + m_nSize, int(std::min(nBytes - m_nSize, LARGEST_READ)));
        if (nRead < 1)
            break;
        m_nSize += nRead;
    }
    return m_nSize > 0;
}

bool KxBuffer::SetFromImage(IKxImage* pImage, uint32_t nFormat)
{
    KxDllBuffer target(*this);
    if (pImage && pImage->HasImage() && pImage->Save(&target, nFormat))
        return true;
    m_nSize = 0;
    return false;
}

static uint32_t GetNextSeed()
{
    static std::atomic<uint32_t> s_nSeed{0xFFFFFFFF};
    uint32_t nUnset = 0xFFFFFFFF;
    const uint32_t nTicks = uint32_t(GetTickCount());
    return s_nSeed.compare_exchange_strong(nUnset, nTicks) ? nTicks : s_nSeed.fetch_add(1) + 1;
}

bool KxBuffer::FillRandom(uint32_t nSeed)
{
    FillFromSeed(m_pData, m_nSize, nSeed == 0xFFFFFFFF ? GetNextSeed() : nSeed);
    return true;
}

void KxBuffer::FillFromSeed(uint8_t* pBytes, int64_t nBytes, uint32_t nSeed)
{
    for (int64_t n = 0; n < nBytes; n++)
    {
        nSeed = nSeed * 214013 + 2531011;
        pBytes[n] = uint8_t(nSeed >> 16);
    }
}

void KxBuffer::PadToMultiple(int64_t nBlock, uint8_t nFill, int64_t nExtraGrowth)
{
    if (nBlock < 1 || m_nSize % nBlock == 0)
        return;
    const int64_t nPadding = nBlock - m_nSize % nBlock;
    if (uint8_t* pAdded = Extend(nPadding, false, nExtraGrowth))
        memset(pAdded, nFill, size_t(nPadding));
}

bool KxBuffer::RemoveHead(int64_t nBytes)
{
    if (nBytes < 1)
        return false;
    m_nSize = std::max<int64_t>(m_nSize - nBytes, 0);
    if (m_nSize > 0)
        memmove(m_pData, m_pData + nBytes, size_t(m_nSize));
    return true;
}

bool KxBuffer::RemoveTail(int64_t nBytes)
{
    if (nBytes < 1)
        return false;
    m_nSize = std::max<int64_t>(m_nSize - nBytes, 0);
    return true;
}

void KxBuffer::Reverse()
{
    std::reverse(m_pData, m_pData + m_nSize);
}

bool KxBuffer::CopyTo(void* pDestination, int64_t nMaximum) const
{
    const int64_t nBytes = std::min(m_nSize, nMaximum);
    if (nBytes > 0)
        memcpy(pDestination, m_pData, size_t(nBytes));
    return nBytes >= 0;
}

uint8_t* KxBuffer::CopyOut(int64_t* pBytes) const
{
    uint8_t* pCopy = new uint8_t[size_t(m_nSize)];
    CopyTo(pCopy, m_nSize);
    if (pBytes)
        *pBytes = m_nSize;
    return pCopy;
}

int64_t KxBuffer::Find(const void* pBytes, int64_t nLength, int64_t nStart, int nStep) const
{
    nStart = std::max<int64_t>(nStart, 0);
    if (!pBytes || nLength < 1 || nStep < 1 || m_nSize - nStart < nLength)
        return -1;
    if (nStep == 1)
    {
        const void* pFound = memmem(m_pData + nStart, size_t(m_nSize - nStart), pBytes, size_t(nLength));
        return pFound ? static_cast<const uint8_t*>(pFound) - m_pData : -1;
    }
    for (int64_t n = nStart; n <= m_nSize - nLength; n += nStep)
        if (memcmp(m_pData + n, pBytes, size_t(nLength)) == 0)
            return n;
    return -1;
}

int64_t KxBuffer::FindText(const char* pText, int64_t nStart, bool bCaseSensitive) const
{
    const int64_t nLength = pText ? int64_t(strlen(pText)) : 0;
    if (bCaseSensitive)
        return Find(pText, nLength, nStart, 1);
    for (int64_t n = std::max<int64_t>(nStart, 0); n <= m_nSize - nLength; n++)
        if (nLength == 0 || strncasecmp(reinterpret_cast<const char*>(m_pData + n), pText, size_t(nLength)) == 0)
            return n;
    return -1;
}

uint32_t KxBuffer::GetBits(int64_t nBitOffset, int nBitCount) const
{
    if (nBitOffset < 0 || nBitCount < 1 || nBitOffset > m_nSize * 8 - nBitCount)
        return 0;
    uint32_t nResult = 0;
    for (const int64_t nEnd = nBitOffset + nBitCount; nBitOffset < nEnd; nBitOffset++)
        nResult = nResult << 1 | (m_pData[nBitOffset / 8] >> (7 - nBitOffset % 8) & 1);
    return nResult;
}

KxString KxBuffer::ToHex() const
{
    KxString text;
    text.SetHexFromBuffer(*this);
    return text;
}

KxString KxBuffer::ToBase64(bool bLineBreaks) const
{
    KxString text;
    text.SetBase64FromBuffer(*this, bLineBreaks);
    return text;
}

KxString KxBuffer::ToText(int64_t nStart) const
{
    KxBuffer copy;
    copy.SetFromBuffer(*this, -1, nStart);
    KxString text;
    text.SetFromBuffer(copy, TEXT_DETECT, false);
    return text;
}

KxString KxBuffer::ToString(int64_t nStart, int64_t nCount, bool bUTF8) const
{
    KxString text;
    if (nStart < 0 || nStart >= m_nSize)
        return text;
    const char* pText = reinterpret_cast<const char*>(m_pData + nStart);
    const int64_t nAvailable = m_nSize - nStart;
    if (nCount == -1)
    {
        const void* pZero = memchr(pText, 0, size_t(nAvailable));
        nCount = pZero ? static_cast<const char*>(pZero) - pText : 0;
    }
    if (nCount < 1 || nCount > nAvailable || nCount > 0x7FFFFFFE)
        return text;
    if (bUTF8)
        text.SetUTF8WithLength(pText, int(nCount));
    else
        text.SetNarrow(pText, int(nCount));
    return text;
}

void KxDllBuffer::SetSize(int64_t nBytes)
{
    const int64_t nSize = m_buffer.GetSize();
    if (nBytes > nSize)
        m_buffer.Extend(nBytes - nSize);
    else
        m_buffer.RemoveTail(nSize - std::max<int64_t>(nBytes, 0));
}
