#include "KxCoreLib/UI/report/listedit/KxListEditData.h"

#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>
#include <cwchar>

static constexpr wchar_t TAG[] = L"KXLD";
static constexpr int VERSION = 1;
static constexpr unsigned SORT_FLAGS = 4;
static constexpr int MAX_RECENT_CHOICES = 10;

// The order of KxStringArray::Sort.
static int CompareTexts(const KxString& a, const KxString& b)
{
    IKxTextService* pTexts = KxTools::GetTextService();
    return pTexts ? pTexts->CompareForSort(a, b, SORT_FLAGS, 1, -1) : wcscmp(a, b);
}

int KxListEditData::Compare(const KxListEditDataValue* a, const KxListEditDataValue* b)
{
    return CompareTexts(a->m_strText, b->m_strText);
}

void KxListEditData::RemoveAll()
{
    m_arrValues.RemoveAll();
    m_bOrdered = true;
}

void KxListEditData::Sort()
{
    KxQSort<KxListEditDataValue>(this).Sort(m_arrValues.GetData(), m_arrValues.GetCount());
}

bool KxListEditData::IsSorted() const
{
    for (int n = 1; n < m_arrValues.GetCount(); n++)
        if (CompareTexts(m_arrValues[n - 1].m_strText, m_arrValues[n].m_strText) > 0)
            return false;
    return true;
}

int KxListEditData::Find(const KxString& text, bool bCheckedOnly) const
{
    for (int n = 0; n < m_arrValues.GetCount(); n++)
        if ((!bCheckedOnly || m_arrValues[n].m_nCheck != 0) && TextEqualsNoCase(m_arrValues[n].m_strText, text))
            return n;
    return -1;
}

int KxListEditData::InsertSorted(const KxListEditDataValue& value)
{
    int nIndex = 0;
    while (nIndex < m_arrValues.GetCount() && CompareTexts(m_arrValues[nIndex].m_strText, value.m_strText) <= 0)
        nIndex++;
    m_arrValues.InsertAt(nIndex, value);
    return nIndex;
}

bool KxListEditData::MoveValue(int nTo, int nFrom)
{
    const int nCount = m_arrValues.GetCount();
    if (nFrom < 0 || nFrom >= nCount)
        return false;
    nTo = std::clamp(nTo, 0, nCount - 1);
    if (nTo == nFrom)
        return false;
    const KxListEditDataValue value = m_arrValues[nFrom];
    m_arrValues.RemoveAt(nFrom);
    m_arrValues.InsertAt(nTo, value);
    return true;
}

// Stored form

KxString KxListEditData::ToString() const
{
    KxString text;
    text.AppendLengthPrefixed(TAG);
    text.AppendLengthPrefixedInt(VERSION);
    text.AppendLengthPrefixedInt(m_bOrdered);
    for (const KxListEditDataValue& value : m_arrValues)
    {
        text.AppendLengthPrefixed(value.m_strText);
        text.AppendLengthPrefixedInt(value.m_nCheck);
    }
    return text;
}

bool KxListEditData::FromString(const KxString& text)
{
    RemoveAll();
    int nPosition = 0;
    if (!ReadHeader(text, &nPosition))
        return false;
    m_bOrdered = text.ReadLengthPrefixedInt(nPosition, 1) != 0;
    KxListEditDataValue value;
    KxString check;
    while (text.ReadLengthPrefixed(nPosition, value.m_strText, L"") && text.ReadLengthPrefixed(nPosition, check, L""))
    {
        value.m_nCheck = check.ToInt();
        m_arrValues.Add(value);
    }
    return true;
}

bool KxListEditData::ReadHeader(const KxString& text, int* pPosition)
{
    *pPosition = 0;
    KxString tag;
    return text.ReadLengthPrefixed(*pPosition, tag, L"") && tag == TAG &&
           text.ReadLengthPrefixedInt(*pPosition, 0) == VERSION;
}

// Form for people

KxString KxListEditData::ToText(bool bLines) const
{
    KxStringArray texts;
    for (const KxListEditDataValue& value : m_arrValues)
        if (value.m_nCheck != 0 && !value.m_strText.IsEmpty())
            texts.Add(value.m_strText);
    texts.RemoveDuplicates();
    return texts.Join(bLines ? L"\r\n" : L";");
}

void KxListEditData::SplitText(const KxString& text, KxStringArray& pieces)
{
    pieces.Split(text, L";", true);
    pieces.RemoveEmpty();
}

void KxListEditData::FromText(KxString text)
{
    text.Remove(L'\r');
    text.ReplaceChar(L'\n', L';');
    KxStringArray pieces;
    SplitText(text, pieces);
    m_arrValues.RemoveAll();
    for (const KxString& piece : pieces)
        m_arrValues.Add({piece, 1});
}

// Recent choices

void KxListEditData::AddRecentChoice(const KxString& text)
{
    KxStringArray& recent = KxToolkitState::GetInstance().m_recentChoices;
    const KxString choice = text;   // which may be one of them
    recent.RemoveMatching(choice, true);
    recent.InsertAt(0, choice);
    recent.RemoveAt(MAX_RECENT_CHOICES, recent.GetCount());
}

void KxListEditData::GetRecentChoices(KxStringArray& choices, const KxStringArray& allowed, bool bSkipChecked) const
{
    choices = KxToolkitState::GetInstance().m_recentChoices;
    for (int n = choices.GetCount() - 1; n >= 0; n--)
        if (!allowed.Contains(choices[n]) || (bSkipChecked && Find(choices[n], true) >= 0))
            choices.RemoveAt(n);
}

// Writing back

void KxListEditData::ApplyTo(KxStringArray& list) const
{
    if (m_bOrdered)
    {
        const KxStringArray old = list;
        list.RemoveAll();
        for (const KxListEditDataValue& value : m_arrValues)
            if (value.m_nCheck == 1 || (value.m_nCheck == 2 && old.Contains(value.m_strText)))
                list.Add(value.m_strText);
        return;
    }
    const bool bSorted = list.IsSorted(SORT_FLAGS, true);
    for (const KxListEditDataValue& value : m_arrValues)
    {
        if (value.m_nCheck != 1 || list.Contains(value.m_strText))
            continue;
        int nIndex = bSorted ? 0 : list.GetCount();
        while (nIndex < list.GetCount() && CompareTexts(list[nIndex], value.m_strText) <= 0)
            nIndex++;
        list.InsertAt(nIndex, value.m_strText);
    }
    for (int n = list.GetCount() - 1; n >= 0; n--)
        if (Find(list[n], true) < 0)
            list.RemoveAt(n);
}
