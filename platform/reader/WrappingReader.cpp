#include "platform/reader/WrappingReader.h"

#include <algorithm>
#include <cstring>

int TruncatingReader::Read(void* pData, int nBytes)
{
    const int64_t left = std::max<int64_t>(m_nLimit - GetPosition(), 0);
    return m_pInner->Read(pData, static_cast<int>(std::min<int64_t>(nBytes, left)));
}

int64_t TruncatingReader::GetLength()
{
    return std::min(m_pInner->GetLength(), m_nLimit);
}

int64_t TruncatingReader::Seek(int64_t nOffset, int nOrigin)
{
    int64_t target;
    if (nOrigin != 2)
        return m_pInner->Seek(nOffset, nOrigin);
    return __builtin_add_overflow(GetLength(), nOffset, &target) ? -1 : m_pInner->Seek(target, 0);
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
    const int ready = std::min(nBytes, GetBuffered());
    std::memcpy(pData, m_buffer.data() + m_nTaken, size_t(ready));
    m_nTaken += ready;
    char* rest = static_cast<char*>(pData) + ready;
    const int missing = nBytes - ready;
    if (missing == 0)
        return ready;
    const int capacity = static_cast<int>(m_buffer.size());
    // A transfer that broke off answers below 0, which is for a caller who gets nothing else.
    const bool direct = missing >= capacity;
    const int done = m_pInner->Read(direct ? rest : m_buffer.data(), direct ? missing : capacity);
    if (done <= 0)
        return ready > 0 ? ready : done;
    if (direct)
        return ready + done;
    m_nFilled = done;
    m_nTaken = std::min(missing, m_nFilled);
    std::memcpy(rest, m_buffer.data(), size_t(m_nTaken));
    return ready + m_nTaken;
}

// Puts the inner reader where the caller believes it to be.
void BufferedReader::DropBuffer()
{
    const int ahead = GetBuffered();
    m_nFilled = m_nTaken = 0;
    if (ahead > 0)
        m_pInner->Seek(-ahead, 1);
}

int BufferedReader::Write(const void* pData, int nBytes)
{
    DropBuffer();
    return m_pInner->Write(pData, nBytes);
}

int64_t BufferedReader::Seek(int64_t nOffset, int nOrigin)
{
    DropBuffer();
    return m_pInner->Seek(nOffset, nOrigin);
}

bool BufferedReader::Truncate()
{
    DropBuffer();
    return m_pInner->Truncate();
}
