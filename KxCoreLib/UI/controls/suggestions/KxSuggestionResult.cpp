/*
 * Orders what a search found: Sort puts the whole array in the order of the texts, while
 * GetTopResults picks up to three entries by score and pinning without moving anything. It gives
 * back indexes, which are valid only until the array is sorted or changed.
 */
#include "KxCoreLib/UI/controls/suggestions/KxSuggestionResult.h"

#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

static constexpr float SIMILAR = 0.25F;   // scores so near to each other leave the order to the texts

int KxSuggestionResultArray::Compare(KxSuggestionResult* const* a, KxSuggestionResult* const* b)
{
    IKxTextService* pTextService = KxTools::GetTextService();
    return pTextService ? pTextService->Compare((*a)->m_text, (*b)->m_text, -1, 1)
                        : std::wcscmp((*a)->m_text, (*b)->m_text);
}

void KxSuggestionResultArray::Sort()
{
    KxQSort<KxSuggestionResult*>(this).Sort(GetData(), GetCount());
}

// Shifts the later places down and drops the last: 4 put at place 1 of {5, 3, 1} gives {5, 4, 3}.
template <class T>
static void MoveInto(T (&top)[3], int nPlace, T value)
{
    std::move_backward(top + nPlace, std::end(top) - 1, std::end(top));
    top[nPlace] = value;
}

void KxSuggestionResultArray::GetTopResults(int (&indexes)[3]) const
{
    std::fill(std::begin(indexes), std::end(indexes), -1);
    float best[3] = {};
    for (int n = 0; n < GetCount(); n++)
    {
        const float fScore = (*this)[n]->m_fScore;
        // The first place with a lower score. Equal scores keep the earlier result ahead, and a
        // score of 0 never gets in. Scores 0.5, 0.9, 0.7 give the indexes 1, 2, 0.
        const int nPlace = int(std::find_if(best, std::end(best), [=](float f) { return fScore > f; }) - best);
        if (nPlace == 3 || n == m_nFirstPinned || n == m_nSecondPinned)
            continue;
        MoveInto(best, nPlace, fScore);
        MoveInto(indexes, nPlace, n);
    }
    // The loop left the pinned ones out, so they are not listed twice; each one put in pushes out
    // the last place.
    if (m_nFirstPinned >= 0)
        MoveInto(indexes, 0, m_nFirstPinned);
    if (m_nSecondPinned >= 0)
        MoveInto(indexes, 1, m_nSecondPinned);

    const auto AreSwapped = [&](int nFirst, int nSecond)
    {
        if (nFirst < 0 || nSecond < 0)
            return false;
        const KxSuggestionResult& first = *(*this)[nFirst];
        const KxSuggestionResult& second = *(*this)[nSecond];
        return std::abs(first.m_fScore - second.m_fScore) < SIMILAR && std::wcscmp(first.m_text, second.m_text) > 0;
    };
    for (int nPair = 0; nPair < 2;)
    {
        const bool bSwap = AreSwapped(indexes[nPair], indexes[nPair + 1]);
        if (bSwap)
            std::swap(indexes[nPair], indexes[nPair + 1]);
        // Starts over after a swap, as the moved entry may now belong before its new neighbour.
        // Each swap removes one pair that is out of text order, so there are at most three.
        nPair = bSwap ? 0 : nPair + 1;
    }
}
