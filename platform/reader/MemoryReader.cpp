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
    const auto bytes = static_cast<int>(std::min<int64_t>(nBytes, GetLength() - m_nPosition));
    if (!m_bOpen || bytes <= 0)
        return 0;
    std::memcpy(pData, m_data.data() + m_nPosition, size_t(bytes));
    m_nPosition += bytes;
    return bytes;
}

int64_t MemoryReader::Seek(int64_t nOffset, int nOrigin)
{
    const int64_t base = nOrigin == 0 ? 0 : nOrigin == 1 ? m_nPosition : GetLength();
    int64_t target;
    if (__builtin_add_overflow(base, nOffset, &target) || target < 0 || target > GetLength())
        return -1;
    return m_nPosition = target;
}
