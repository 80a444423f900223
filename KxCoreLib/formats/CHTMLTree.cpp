#include "KxCoreLib/formats/CHTMLTree.h"

#include <algorithm>
#include <cwchar>

void CHTMLTree::Clear()
{
    m_root.m_text.Empty();
    while (m_root.GetChildCount() > 0)
        m_root.RemoveChild(m_root.GetChildCount() - 1);
}

void CHTMLTree::AddChild(CItem& parent, CItem* pChild)
{
    pChild->m_pParent = &parent;
    if (parent.GetChildCount() > 0)
    {
        pChild->m_pPrevious = parent.GetChild(parent.GetChildCount() - 1);
        pChild->m_pPrevious->m_pNext = pChild;
    }
    parent.AddChild(pChild);
}

CHTMLTree::CItem* CHTMLTree::GetNextItem(CItem* pItem)
{
    if (!pItem)
        return &m_root;
    if (pItem->GetChildCount() > 0)
        return pItem->GetChild(0);
    while (pItem && !pItem->m_pNext)
        pItem = pItem->m_pParent;
    return pItem ? pItem->m_pNext : nullptr;
}

void CHTMLTree::SetVisible(CItem* pItem, bool bVisible, bool bRecursive)
{
    if (!pItem)
        return;
    pItem->m_nFlags = bVisible ? pItem->m_nFlags & ~HIDDEN : pItem->m_nFlags | HIDDEN;
    if (pItem->m_nFlags & START_ITEM && pItem->m_pNext && pItem->m_pNext->m_nFlags & END_ITEM)
        SetVisible(pItem->m_pNext, bVisible, bRecursive);
    for (int n = 0; bRecursive && n < pItem->GetChildCount(); n++)
        SetVisible(pItem->GetChild(n), bVisible, true);
}

bool CHTMLTree::HasVisibleText(const CItem* pItem, bool bRecursive) const
{
    if (pItem->m_nType == TEXT && !pItem->m_text.IsEmpty() && !(pItem->m_nFlags & HIDDEN))
        return true;
    for (int n = 0; bRecursive && n < pItem->GetChildCount(); n++)
        if (HasVisibleText(pItem->GetChild(n), true))
            return true;
    return false;
}

void CHTMLTree::HideEmptyDivs()
{
    for (CItem* pItem = &m_root; pItem; pItem = GetNextItem(pItem))
        if (pItem->m_nType == DIV && pItem->m_nFlags & START_ITEM && !HasVisibleText(pItem, true))
            SetVisible(pItem, false, true);
}

void CHTMLTree::CollectTexts(KxStringArray& texts, const CItem* pItem) const
{
    if (!pItem)
        return;
    if (!(pItem->m_nFlags & HIDDEN))
        texts.Add(pItem->m_text);
    for (int n = 0; n < pItem->GetChildCount(); n++)
        CollectTexts(texts, pItem->GetChild(n));
}

KxString CHTMLTree::GetText() const
{
    KxStringArray texts;
    CollectTexts(texts, &m_root);
    return texts.Join(L"");
}

// Searching in lower case works without the tools library, which the searches that ignore case need.
static KxString GetLower(const KxString& text)
{
    KxString lower = text;
    lower.MakeLower();
    return lower;
}

// What stands in quotes behind the first such mark, wherever that is.
static KxString GetQuotedValue(const KxString& tag, const wchar_t* pMark)
{
    const int nMark = GetLower(tag).Find(pMark);
    const int nValue = nMark + int(wcslen(pMark));
    const int nEnd = nMark < 0 ? -1 : tag.FindChar('"', nValue);
    return nEnd < 0 ? KxString() : tag.Mid(nValue, nEnd - nValue);
}

void CHTMLTree::GetIdsAndClasses(const CItem* pItem, uint32_t nType, KxStringArray& names, bool bAncestors) const
{
    for (; pItem; pItem = bAncestors ? pItem->m_pParent : nullptr)
    {
        if (pItem->m_nType != nType || !(pItem->m_nFlags & START_ITEM))
            continue;
        for (const wchar_t* pAttribute : {L"id=\"", L"class=\""})
        {
            const KxString value = GetQuotedValue(pItem->m_text, pAttribute);
            if (!value.IsEmpty())
                names.SplitAppend(value, L" ", true);
        }
    }
}

static bool HasName(const KxStringArray& names, const KxString& name, bool bPartial)
{
    if (!bPartial)
        return names.Contains(name);
    return std::any_of(names.begin(), names.end(),
                       [lower = GetLower(name)](const KxString& other) { return GetLower(other).Find(lower) >= 0; });
}

bool CHTMLTree::FindElements(uint32_t nType, const KxString& name, KxPointerArray<CItem>& items, bool bPartial)
{
    items.RemoveAll();
    for (CItem* pItem = &m_root; pItem; pItem = GetNextItem(pItem))
    {
        if (pItem->m_nType != nType || !(pItem->m_nFlags & START_ITEM))
            continue;
        KxStringArray names;
        GetIdsAndClasses(pItem, nType, names, false);
        if (name.IsEmpty() || HasName(names, name, bPartial))
            items.Add(pItem);
    }
    return !items.IsEmpty();
}

KxString CHTMLTree::GetDivContent(const KxString& name)
{
    KxPointerArray<CItem> items;
    return FindElements(DIV, name, items, false) ? items[0]->GetText(false, true, false) : KxString();
}

KxString CHTMLTree::CItem::GetText(bool bSelf, bool bChildren, bool bNext) const
{
    KxString text;
    if (bSelf)
        text = m_text;
    for (int n = 0; bChildren && n < GetChildCount(); n++)
        GetChild(n)->AppendText(text);
    if (bNext && m_pNext)
        text += m_pNext->m_text;
    return text;
}

void CHTMLTree::CItem::AppendText(KxString& text) const
{
    text += m_text;
    for (int n = 0; n < GetChildCount(); n++)
        GetChild(n)->AppendText(text);
}
