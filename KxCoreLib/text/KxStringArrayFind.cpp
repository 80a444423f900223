#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/text/KxStringMap.h"

static bool IsSameText(const wchar_t* pText1, const wchar_t* pText2, bool bCaseSensitive)
{
    return bCaseSensitive ? TextEquals(pText1, pText2) : TextEqualsNoCase(pText1, pText2);
}

static bool Matches(const KxString& element, const wchar_t* pText, bool bCaseSensitive, bool bWholeString, bool bPrefix)
{
    if (bPrefix)
        return element.ComparePrefixOr(pText, bCaseSensitive, 0) == 0;
    if (bWholeString)
        return IsSameText(element, pText, bCaseSensitive);
    return (bCaseSensitive ? element.Find(pText) : element.FindNoCase(pText)) >= 0;
}

int KxStringArray::FindMatch(const wchar_t* pText, bool bCaseSensitive, bool bWholeString, bool bPrefix) const
{
    for (int n = 0; n < m_nCount; n++)
        if (Matches((*this)[n], pText, bCaseSensitive, bWholeString, bPrefix))
            return n;
    return -1;
}

int KxStringArray::Find(const wchar_t* pText, bool bCaseSensitive, bool bWholeString) const
{
    return FindMatch(pText, bCaseSensitive, bWholeString, false);
}

bool KxStringArray::Contains(const wchar_t* pText, bool bCaseSensitive, bool bWholeString) const
{
    return Find(pText, bCaseSensitive, bWholeString) >= 0;
}

int KxStringArray::FindPrefix(const wchar_t* pText, bool bCaseSensitive) const
{
    return FindMatch(pText, bCaseSensitive, false, true);
}

void KxStringArray::RemoveMatching(const wchar_t* pText, bool bCaseSensitive, bool bWholeString)
{
    const KxString text(pText);   // the text may be one of the elements
    int nKept = 0;
    for (int n = 0; n < m_nCount; n++)
        if (!Matches((*this)[n], text, bCaseSensitive, bWholeString, false))
            (*this)[nKept++].Swap((*this)[n]);
    SetSize(nKept);
}

void KxStringArray::RemoveDuplicates()
{
    constexpr int MAX_PAIRWISE = 16;
    if (m_nCount <= MAX_PAIRWISE)
    {
        for (int n = m_nCount - 1; n > 0; n--)
            for (int nEarlier = n - 1; nEarlier >= 0; nEarlier--)
                if (TextEqualsNoCase((*this)[n], (*this)[nEarlier]))
                {
                    RemoveAt(n);
                    break;
                }
        return;
    }

    KxStringCRCUniqueList<> seen;
    seen.UseBlockDataContainer(true, 65536);
    int nKept = 0;
    for (int n = 0; n < m_nCount; n++)
        if (seen.Add((*this)[n]))
            (*this)[nKept++].Swap((*this)[n]);
    SetSize(nKept);
}

void KxStringArray::ReplaceElements(const wchar_t* pText, const KxString& replacement, bool bCaseSensitive)
{
    const KxString text(pText);   // both may be elements
    const KxString newText = replacement;
    for (KxString& element : *this)
        if (IsSameText(element, text, bCaseSensitive))
            element = newText;
}

void KxStringArray::MakeUnique(KxString& text, bool bCaseSensitive) const
{
    while (Contains(text, bCaseSensitive))
        text.IncrementNumberSuffix(false);
}
