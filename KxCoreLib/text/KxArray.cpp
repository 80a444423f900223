#include "KxCoreLib/text/KxArray.h"

#include <climits>
#include <cstdint>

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
    char* pNew = static_cast<char*>(operator new[](size_t(nCapacity) * nElementSize));
    const size_t nUsed = size_t(m_nCount) * nElementSize;
    if (bKeepOld && nUsed > 0)
        memcpy(pNew, *ppData, nUsed);
    if (bZeroNew)
        memset(pNew + nUsed, 0, size_t(nCapacity) * nElementSize - nUsed);
    operator delete[](*ppData);
    *ppData = pNew;
    m_nCapacity = nCapacity;
}
