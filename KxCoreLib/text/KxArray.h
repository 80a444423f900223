#pragma once

#include <cassert>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <new>
#include <type_traits>
#include <utility>

// What all growable arrays share: their counts and the rule by which they grow. Every slot beyond the count is zero.
class KxArrayBase
{
public:
    int GetCount() const { return m_nCount; }
    int GetCapacity() const { return m_nCapacity; }
    bool IsEmpty() const { return m_nCount == 0; }
    void SetGrowBy(int nGrowBy) { m_nGrowBy = nGrowBy; }   // -1: by steps that grow with the array

    int GetNextCapacity(int nNeed) const;

protected:
    // Makes room for at least nMinimum elements; the count stays. Throws std::bad_alloc, which changes nothing.
    void EnsureCapacity(void** ppData, size_t nElementSize, int64_t nMinimum, bool bExact, bool bZeroNew,
                        bool bKeepOld);

    int m_nCount = 0;
    int m_nCapacity = 0;
    int m_nGrowBy = -1;
};

// A growable array whose elements are moved as bytes: no type that holds a pointer into itself or that others point at,
// as registered pointers to windows are. ARG is how values are
// passed. Arrays travel between libraries, so the order of the slots and fields is a contract. No lock.
template <class T, class ARG = const T&, bool bNumber = false>
class KxCoreArray : public KxArrayBase
{
public:
    using value_type = T;   // what standard algorithms and test matchers ask of a range
    using const_iterator = const T*;

    KxCoreArray() = default;
    KxCoreArray(const KxCoreArray& src) : KxArrayBase() { AssignElements(src); }
    virtual ~KxCoreArray()
    {
        static_assert(!std::is_polymorphic_v<T>, "objects with virtual functions don't move as bytes: hold pointers");
        DestroyElements(0, m_nCount);
        free(m_pData);
    }
    virtual void SetAt(int nIndex, ARG value, bool bReleaseOld = false)
    {
        if (bReleaseOld)
            ReleaseElement(nIndex);
        (*this)[nIndex] = value;
    }
    virtual void ReleaseElement(int /*nIndex*/) {}

    KxCoreArray& operator=(const KxCoreArray& src)
    {
        AssignElements(src);
        return *this;
    }

    T& operator[](int nIndex)
    {
        assert(nIndex >= 0 && nIndex < m_nCount);
        return m_pData[nIndex];
    }
    const T& operator[](int nIndex) const
    {
        assert(nIndex >= 0 && nIndex < m_nCount);
        return m_pData[nIndex];
    }
    const T& GetAt(int nIndex) const { return (*this)[nIndex]; }
    T* GetData() { return m_pData; }
    const T* GetData() const { return m_pData; }
    T* begin() { return m_pData; }
    T* end() { return m_pData + m_nCount; }
    const T* begin() const { return m_pData; }
    const T* end() const { return m_pData + m_nCount; }

    int Add(ARG value) { return m_nCount < m_nCapacity ? Construct(m_nCount, value) : AddGrowing(value); }
    void InsertAt(int nIndex, ARG value);
    void RemoveAt(int nIndex, int nCount = 1);
    void RemoveAll(bool bFreeMemory = true);
    void SetSize(int nNewCount);
    void EnsureCapacity(int64_t nMinimum, bool bExact = false)
    {
        KxArrayBase::EnsureCapacity(reinterpret_cast<void**>(&m_pData), sizeof(T), nMinimum, bExact, true, true);
    }

private:
    // The value may lie in this array's own block, so it is held while the block changes.
    int AddGrowing(ARG value)
    {
        T held(value);
        EnsureCapacity(int64_t(m_nCount) + 1);
        return Construct(m_nCount, held);
    }
    int Construct(int nIndex, ARG value)
    {
        new (m_pData + nIndex) T(value);
        m_nCount++;
        return nIndex;
    }
    void DestroyElements(int nFirst, int nEnd)
    {
        if constexpr (!std::is_trivially_destructible_v<T>)
            for (int n = nFirst; n < nEnd; n++)
                m_pData[n].~T();
    }
    void MoveSlots(int nTo, int nFrom, int nCount)
    {
        memmove(static_cast<void*>(m_pData + nTo), static_cast<const void*>(m_pData + nFrom),
                size_t(nCount) * sizeof(T));
    }
    void AssignElements(const KxCoreArray& src);

    T* m_pData = nullptr;
};
static_assert(sizeof(KxCoreArray<int>) == 32);

template <class T, class ARG, bool bNumber>
void KxCoreArray<T, ARG, bNumber>::InsertAt(int nIndex, ARG value)
{
    T held(value);
    nIndex = nIndex > m_nCount ? m_nCount : nIndex < 0 ? 0 : nIndex;
    if (m_nCount == m_nCapacity)
        EnsureCapacity(int64_t(m_nCount) + 1);
    MoveSlots(nIndex + 1, nIndex, m_nCount - nIndex);
    Construct(nIndex, held);
}

template <class T, class ARG, bool bNumber>
void KxCoreArray<T, ARG, bNumber>::RemoveAt(int nIndex, int nCount)
{
    if (nIndex < 0 || nCount <= 0 || nIndex >= m_nCount)
        return;
    if (nCount > m_nCount - nIndex)
        nCount = m_nCount - nIndex;
    for (int n = nIndex; n < nIndex + nCount; n++)
        ReleaseElement(n);
    DestroyElements(nIndex, nIndex + nCount);
    MoveSlots(nIndex, nIndex + nCount, m_nCount - nIndex - nCount);
    m_nCount -= nCount;
    memset(static_cast<void*>(m_pData + m_nCount), 0, size_t(nCount) * sizeof(T));
}

template <class T, class ARG, bool bNumber>
void KxCoreArray<T, ARG, bNumber>::RemoveAll(bool bFreeMemory)
{
    RemoveAt(0, m_nCount);
    if (!bFreeMemory)
        return;
    free(std::exchange(m_pData, nullptr));
    m_nCapacity = 0;
}

template <class T, class ARG, bool bNumber>
void KxCoreArray<T, ARG, bNumber>::SetSize(int nNewCount)
{
    RemoveAt(nNewCount < 0 ? 0 : nNewCount, m_nCount);
    if (nNewCount <= m_nCount)
        return;
    EnsureCapacity(nNewCount);
    if constexpr (!std::is_trivially_default_constructible_v<T>)
        for (int n = m_nCount; n < nNewCount; n++)
            new (m_pData + n) T();
    m_nCount = nNewCount;
}

template <class T, class ARG, bool bNumber>
void KxCoreArray<T, ARG, bNumber>::AssignElements(const KxCoreArray& src)
{
    if (this == &src)
        return;
    if (src.m_nCount < m_nCount)
        RemoveAt(src.m_nCount, m_nCount - src.m_nCount);
    EnsureCapacity(src.m_nCount, true);
    for (int n = 0; n < m_nCount; n++)
        m_pData[n] = src.m_pData[n];
    while (m_nCount < src.m_nCount)
        Construct(m_nCount, src.m_pData[m_nCount]);
}

// The usual base of concrete arrays.
template <class T, class ARG = const T&, bool bNumber = false>
class KxArray : public KxCoreArray<T, ARG, bNumber>
{
};

// Numbers, and raw pointers that the array does not own.
template <class T>
class KxNumberArray : public KxArray<T, T, true>
{
};

template <class T>
class KxPointerArray : public KxNumberArray<T*>
{
};
