/*
 * Copies out of one fixed block of bytes at a position that Read advances and Seek sets, neither
 * letting it pass the end.
 */
#include "platform/reader/MemoryReader.h"

#include <algorithm>
#include <cstring>

bool MemoryReader::Open()
{
    m_nPosition = 0;
    return m_bOpen = true;
}

int MemoryReader::Read(void* pData, int nBytes)
{
    // With 10 bytes in all and the position at 8, a request for 5 gives 2, and the next gives 0.
    const auto nRead = static_cast<int>(std::min<int64_t>(nBytes, GetLength() - m_nPosition));
    if (!m_bOpen || nRead <= 0)
        return 0;
    std::memcpy(pData, m_data.data() + m_nPosition, size_t(nRead));
    m_nPosition += nRead;
    return nRead;
}

int64_t MemoryReader::Seek(int64_t nOffset, int nOrigin)
{
    const int64_t nBase = nOrigin == 0 ? 0 : nOrigin == 1 ? m_nPosition : GetLength();
    int64_t nTarget;
    if (__builtin_add_overflow(nBase, nOffset, &nTarget) || nTarget < 0 || nTarget > GetLength())
        return -1;
    return m_nPosition = nTarget;
}
