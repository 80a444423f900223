/*
 * Sorts an array of texts in place and tells whether one is in order. Both go through the same
 * comparison object, which asks the text service when there is one and otherwise compares
 * lower-case characters. The sort methods differ in the option alone.
 */
#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxQSort.h"
#include "interfaces/IKxTextService.h"

// Without the tools library texts are in the order of their lower-case characters.
static int CompareNoCase(const wchar_t* pFirst, const wchar_t* pSecond)
{
    // The terminators are compared too, so a text that begins another comes first: for "ab" and
    // "abc" the third pair is 0 and 'c', which gives -1.
    for (;; pFirst++, pSecond++)
    {
        const wchar_t chFirst = KxStringGlobals::ToLower(*pFirst);
        const wchar_t chSecond = KxStringGlobals::ToLower(*pSecond);
        if (chFirst != chSecond)
            return chFirst < chSecond ? -1 : 1;
        if (!chFirst)
            return 0;
    }
}

// Puts texts in the order of the text service, which knows the user's language.
class KxStringArraySort final : public IKxQSortCompare<KxString>
{
public:
    KxStringArraySort(unsigned nFlags, bool bOption)
        : m_nFlags(nFlags), m_bOption(bOption), m_pService(KxTools::GetTextService(true))
    {
    }
    int Compare(const KxString* a, const KxString* b) override
    {
        // Flags and option count with the service alone; the fallback ignores them.
        return m_pService ? m_pService->CompareForSort(*a, *b, m_nFlags, m_bOption, -1) : CompareNoCase(*a, *b);
    }

private:
    unsigned m_nFlags;
    bool m_bOption;
    IKxTextService* m_pService;
};

static void SortTexts(KxStringArray& array, unsigned nCompareFlags, bool bOption)
{
    KxStringArraySort order(nCompareFlags, bOption);
    KxQSort<KxString>(&order).Sort(array.GetData(), array.GetCount());
}

void KxStringArray::Sort(unsigned nCompareFlags)
{
    SortTexts(*this, nCompareFlags, true);
}

void KxStringArray::SortWithOption(unsigned nCompareFlags)
{
    SortTexts(*this, nCompareFlags, false);
}

bool KxStringArray::IsSorted(unsigned nCompareFlags, bool bResultForFewerThanTwo) const
{
    if (m_nCount < 2)
        return bResultForFewerThanTwo;
    // The option is the one that Sort passes, so the answer is about the order of Sort.
    KxStringArraySort order(nCompareFlags, true);
    // Equal neighbours pass, since a result above 0 alone breaks the order.
    for (int n = 1; n < m_nCount; n++)
        if (order.Compare(&(*this)[n - 1], &(*this)[n]) > 0)
            return false;
    return true;
}
