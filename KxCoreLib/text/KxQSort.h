#pragma once

#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxThread.h"

#include <utility>

// Puts the elements of a sort in order: above 0 when *a belongs after *b, below 0 when before, 0 when it does not
// matter.
template <class T>
class IKxQSortCompare
{
public:
    virtual int Compare(const T* a, const T* b) = 0;

protected:
    ~IKxQSortCompare() = default;
};

// Sorts elements in place, once. Not stable. A comparer that contradicts itself gives some order, but never leads
// outside the elements. With bThreaded a second thread takes part, and both call the comparer.
template <class T>
class KxQSort : public KxThread
{
public:
    explicit KxQSort(IKxQSortCompare<T>* pCompare, bool bThreaded = false)
        : m_pCompare(pCompare), m_bThreaded(bThreaded)
    {
    }
    ~KxQSort() override { Stop(-1); }

    void Sort(T* pElements, int nCount)
    {
        if (nCount < 2)
            return;
        SortSegment({pElements, pElements + nCount - 1});
        SortPending();
        if (m_bThreaded)
            Stop(-1);
    }

private:
    static constexpr int SHELL_SORT_MAX = 16;
    static constexpr int MAX_PENDING = 124;

    struct CSegment
    {
        T* m_pLow;
        T* m_pHigh;   // the last element

        bool NeedsSort() const { return m_pLow < m_pHigh; }
        ptrdiff_t GetSpan() const { return m_pHigh - m_pLow; }
    };

    int Compare(const T* a, const T* b) { return m_pCompare->Compare(a, b); }

    static void Exchange(T* a, T* b)
    {
        if (a != b)
            std::swap(*a, *b);
    }

    // Works on the smaller part first, so that few parts are pending at any time.
    void SortSegment(CSegment segment)
    {
        while (segment.GetSpan() >= SHELL_SORT_MAX)
        {
            auto [left, right] = Partition(segment);
            if (left.GetSpan() < right.GetSpan())
                std::swap(left, right);
            if (left.NeedsSort() && !Push(left))
            {
                SortSegment(right);
                right = left;
            }
            segment = right;
        }
        if (segment.NeedsSort())
            ShellSort(segment.m_pLow, int(segment.GetSpan()) + 1);
    }

    // False when too many parts are pending, which two threads can reach.
    bool Push(const CSegment& segment)
    {
        const KxCriticalSectionLock lock(m_bThreaded ? &m_lock : nullptr);
        if (m_nPending == MAX_PENDING)
            return false;
        m_aPending[m_nPending++] = segment;
        if (m_bThreaded && GetStartCount() == 0)
            Start();
        return true;
    }

    void SortPending()
    {
        for (CSegment segment; TakeSegment(segment);)
            SortSegment(segment);
    }

    // Waits while the other thread may still push something; false when both have nothing left.
    bool TakeSegment(CSegment& segment)
    {
        for (bool bIdle = false;; ::Sleep(5))
        {
            const KxCriticalSectionLock lock(m_bThreaded ? &m_lock : nullptr);
            if (m_nPending > 0)
            {
                segment = m_aPending[--m_nPending];
                m_nIdle -= bIdle;
                return true;
            }
            m_nIdle += !bIdle;
            bIdle = true;
            if (m_nIdle >= (GetStartCount() > 0 ? 2 : 1))
                return false;
        }
    }

    bool Run() override
    {
        SortPending();
        return true;
    }

    // Moves what belongs before the middle of three elements to the left part and the rest to the right part.
    std::pair<CSegment, CSegment> Partition(const CSegment& segment)
    {
        T* const pLow = segment.m_pLow;
        T* const pHigh = segment.m_pHigh;
        T* pMid = pLow + (segment.GetSpan() + 1) / 2;
        if (Compare(pLow, pMid) > 0)
            Exchange(pLow, pMid);
        if (Compare(pLow, pHigh) > 0)
            Exchange(pLow, pHigh);
        if (Compare(pMid, pHigh) > 0)
            Exchange(pMid, pHigh);

        T* pLeft = pLow;
        T* pRight = pHigh;
        while (true)
        {
            if (pMid > pLeft)
                do
                    pLeft++;
                while (pLeft < pMid && Compare(pLeft, pMid) <= 0);
            if (pMid <= pLeft)
                do
                    pLeft++;
                while (pLeft <= pHigh && Compare(pLeft, pMid) <= 0);
            do
                pRight--;
            while (pRight > pMid && Compare(pRight, pMid) > 0);
            if (pRight < pLeft)
                break;
            Exchange(pLeft, pRight);
            if (pMid == pRight)
                pMid = pLeft;
        }

        // Elements equal to the middle one are in place already.
        pRight++;
        if (pMid < pRight)
            do
                pRight--;
            while (pRight > pMid && Compare(pRight, pMid) == 0);
        if (pMid >= pRight)
            do
                pRight--;
            while (pRight > pLow && Compare(pRight, pMid) == 0);
        return {{pLow, pRight}, {pLeft, pHigh}};
    }

    void ShellSort(T* pElements, int nCount)
    {
        for (int nGap = nCount / 2; nGap > 0; nGap = nGap == 2 ? 1 : nGap * 5 / 11)
            for (int n = nGap; n < nCount; n++)
            {
                T moving = std::move(pElements[n]);
                int nTo = n;
                for (; nTo >= nGap && Compare(&pElements[nTo - nGap], &moving) > 0; nTo -= nGap)
                    pElements[nTo] = std::move(pElements[nTo - nGap]);
                pElements[nTo] = std::move(moving);
            }
    }

    KxCriticalSection m_lock;
    IKxQSortCompare<T>* m_pCompare;
    bool m_bThreaded;
    int m_nIdle = 0;                    // m_lock
    CSegment m_aPending[MAX_PENDING];   // m_lock
    int m_nPending = 0;                 // m_lock
};
