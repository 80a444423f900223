#include "KxCoreLib/text/KxArray.h"

#include <climits>
#include <cstdint>
#include <cstdlib>

int KxArrayBase::GetNextCapacity(int nNeed) const
{
    if (m_nGrowBy > 0)
    {
        const long nCapacity = (long(nNeed) / m_nGrowBy + 1) * m_nGrowBy;
        return int(nCapacity < INT_MAX ? nCapacity : INT_MAX);
    }
    if (nNeed <= 4)
        return 4;
    for (int nStep = 64; nStep <= 65536; nStep *= 4)
        if (nNeed <= nStep)
            return nStep;
    return nNeed < INT_MAX - 65536 ? nNeed + 65536 : INT_MAX;
}

void KxArrayBase::EnsureCapacity(void** ppData, size_t nElementSize, int64_t nMinimum, bool bExact, bool bZeroNew,
                                 bool bKeepOld)
{
    if (m_nCapacity >= nMinimum)
        return;
    if (nMinimum > INT_MAX)
        throw std::bad_array_new_length();
    const int nCapacity = bExact ? int(nMinimum) : GetNextCapacity(int(nMinimum));
    if (size_t(nCapacity) > size_t(PTRDIFF_MAX) / nElementSize)
        throw std::bad_array_new_length();
    // Elements may be moved as bytes, so a large block can grow without being copied. operator new[] takes its memory
    // from malloc as well: a library that grows an array of ours by other means frees the right kind of block.
    const size_t nBytes = size_t(nCapacity) * nElementSize;
    char* pNew = static_cast<char*>(bKeepOld ? realloc(*ppData, nBytes) : malloc(nBytes));
    if (!pNew)
        throw std::bad_alloc();
    if (!bKeepOld)
        free(*ppData);
    if (bZeroNew)
        memset(pNew + size_t(m_nCount) * nElementSize, 0, size_t(nCapacity - m_nCount) * nElementSize);
    *ppData = pNew;
    m_nCapacity = nCapacity;
}
