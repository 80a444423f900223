/*
 * Changes what callers see of an inner reader, either by ending it early or by reading ahead. In
 * BufferedReader the inner reader stands at the end of the buffered bytes, so the caller's
 * position lies behind it by what is not yet taken. Whatever acts at the caller's position must
 * allow for that gap.
 */
#include "platform/reader/WrappingReader.h"

#include <algorithm>
#include <cstring>

int TruncatingReader::Read(void* pData, int nBytes)
{
    // With a limit of 100 and the position at 90, a request for 20 becomes 10; beyond the limit it
    // becomes 0, not negative.
    const int64_t nLeft = std::max<int64_t>(m_nLimit - GetPosition(), 0);
    return m_pInner->Read(pData, static_cast<int>(std::min<int64_t>(nBytes, nLeft)));
}

int64_t TruncatingReader::GetLength()
{
    return std::min(m_pInner->GetLength(), m_nLimit);
}

int64_t TruncatingReader::Seek(int64_t nOffset, int nOrigin)
{
    int64_t nTarget;
    if (nOrigin != 2)
        return m_pInner->Seek(nOffset, nOrigin);
    // Counts from the shortened end: with a limit of 60 in 100 bytes, an offset of -10 leads to
    // 50.
    return __builtin_add_overflow(GetLength(), nOffset, &nTarget) ? -1 : m_pInner->Seek(nTarget, 0);
}

bool BufferedReader::Create()
{
    m_nFilled = m_nTaken = 0;
    return m_pInner->Create();
}

bool BufferedReader::Open()
{
    m_nFilled = m_nTaken = 0;
    return m_pInner->Open();
}

int BufferedReader::Read(void* pData, int nBytes)
{
    if (!IsOpen() || nBytes <= 0)
        return 0;
    // If 100 bytes are buffered and 300 wanted, these 100 go first, then the buffer is refilled
    // and 200 more are taken from it.
    const int nReady = std::min(nBytes, GetBuffered());
    std::memcpy(pData, m_buffer.data() + m_nTaken, size_t(nReady));
    m_nTaken += nReady;
    char* pRest = static_cast<char*>(pData) + nReady;
    const int nMissing = nBytes - nReady;
    if (nMissing == 0)
        return nReady;
    const int nCapacity = static_cast<int>(m_buffer.size());
    // Emptied before the inner read, so that a failure leaves no old bytes to be served again.
    m_nFilled = m_nTaken = 0;
    // A transfer that broke off answers below 0, which is for a caller who gets nothing else.
    const bool bDirect = nMissing >= nCapacity;
    const int nDone = m_pInner->Read(bDirect ? pRest : m_buffer.data(), bDirect ? nMissing : nCapacity);
    if (nDone <= 0)
        return nReady > 0 ? nReady : nDone;
    if (bDirect)
        return nReady + nDone;
    m_nFilled = nDone;
    m_nTaken = std::min(nMissing, m_nFilled);
    std::memcpy(pRest, m_buffer.data(), size_t(m_nTaken));
    return nReady + m_nTaken;
}

// Puts the inner reader where the caller believes it to be.
bool BufferedReader::DropBuffer()
{
    // With 65536 bytes filled and 100 taken, the inner reader goes back by 65436.
    const int nAhead = GetBuffered();
    m_nFilled = m_nTaken = 0;
    return nAhead == 0 || m_pInner->Seek(-nAhead, 1) >= 0;
}

int BufferedReader::Write(const void* pData, int nBytes)
{
    return DropBuffer() ? m_pInner->Write(pData, nBytes) : 0;
}

// Within the buffer the inner reader stays where it is, since some cannot go back.
int64_t BufferedReader::Seek(int64_t nOffset, int nOrigin)
{
    // Made absolute here because the inner reader's own position is ahead of the caller's; that is
    // why origin 1 is passed on as 0.
    if (nOrigin == 1 && __builtin_add_overflow(GetPosition(), nOffset, &nOffset))
        return -1;
    const int64_t nBufferEnd = m_pInner->GetPosition(), nBuffer = nBufferEnd - m_nFilled;
    if (IsOpen() && nOrigin < 2 && nOffset >= nBuffer && nOffset < nBufferEnd)
    {
        m_nTaken = int(nOffset - nBuffer);
        return nOffset;
    }
    const int64_t nPosition = m_pInner->Seek(nOffset, nOrigin == 1 ? 0 : nOrigin);
    // A failed seek keeps the buffer, and with it the caller's position.
    if (nPosition >= 0)
        m_nFilled = m_nTaken = 0;
    return nPosition;
}

bool BufferedReader::Truncate()
{
    return DropBuffer() && m_pInner->Truncate();
}
