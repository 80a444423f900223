#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

#include "KxCoreLib/UI/drawing/KxSkinImageList.h"
#include "KxCoreLib/UI/report/options/IKxOptionsStore.h"
#include "KxCoreLib/UI/report/options/KxOptionsLabelReportCtrlItem.h"
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrlItem.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxLanguage.h"
#include "interfaces/IKxTextService.h"

static constexpr int IMAGE_LIST = 11;
static constexpr uint32_t FIND_NO_CASE = 3;

KxOptionsReportCtrl::KxOptionsReportCtrl()
{
    m_bTreeSkin = true;
    m_bEditingEnabled = true;
    m_bEditOnSecondClick = false;
    m_bKeyNavigation = false;
}

KxOptionsReportCtrl::~KxOptionsReportCtrl() = default;

// Rows

KxReportCtrlItem* KxOptionsReportCtrl::CreateItem(KxReportCtrlItem* /*pParent*/)
{
    if (m_bLabelRows)
        return new KxOptionsLabelReportCtrlItem(this);
    return new KxOptionsReportCtrlItem(this);
}

bool KxOptionsReportCtrl::OnItemDeleted(KxReportCtrlItem* pItem)
{
    m_rowKeys.RemoveKey(pItem);
    return KxReportCtrlEx::OnItemDeleted(pItem);
}

KxString KxOptionsReportCtrl::GetRowKey(KxReportCtrlItem* pRow) const
{
    const CRowMap::CNode* pNode = m_rowKeys.Lookup(pRow);
    return pNode ? pNode->m_value : KxString();
}

KxReportCtrlItem* KxOptionsReportCtrl::FindRowByKey(const KxString& key)
{
    // In the order of the screen: a radio list comes before its choices, which have the same key.
    for (KxReportCtrlItem* pRow = GetFirstItem(); pRow; pRow = GetNextItem(pRow))
        if (const CRowMap::CNode* pNode = m_rowKeys.Lookup(pRow); pNode && pNode->m_value == key)
            return pRow;
    return nullptr;
}

void KxOptionsReportCtrl::DeleteOptionRows(const KxString& key)
{
    while (KxReportCtrlItem* pRow = FindRowByKey(key))
        DeleteItem(pRow);
}

bool KxOptionsReportCtrl::DeleteEmptyTopRows()
{
    for (KxReportCtrlItem* pRow = GetFirstItem(); pRow;)
    {
        KxReportCtrlItem* pNext = GetNextSibling(pRow);
        if (GetChildCount(pRow) == 0)
            DeleteItem(pRow);
        pRow = pNext;
    }
    return IsWindow();
}

void KxOptionsReportCtrl::Clear(bool bSave)
{
    if (bSave)
        SaveToStore();
    m_rowKeys.RemoveAll();
    m_options.RemoveAll();
    DeleteAllItems();
}

// Records

KxOptionsReportCtrl::COption* KxOptionsReportCtrl::GetOption(KxString& key)
{
    key.TrimRightChar(L'\\');
    const COptionMap::CNode* pNode = m_options.Lookup(key);
    return pNode ? pNode->m_value : nullptr;
}

bool KxOptionsReportCtrl::HasOption(const KxString& key) const
{
    return m_options.Contains(key);
}

bool KxOptionsReportCtrl::SaveToStore()
{
    if (!m_pStore)
        return false;
    for (const auto& node : m_options)
    {
        const COption& option = *node.m_value;
        if (option.m_nStoreId == -1)
            continue;
        if (option.m_strValue.IsEmpty() || option.m_strValue.IsInteger())
            m_pStore->SetInt(option.m_nStoreId, option.m_strValue.ToInt(), 0);
        else
            m_pStore->SetString(option.m_nStoreId, option.m_strValue, 0, L"");
        if (m_bDeleted)
            return false;
    }
    return true;
}

// The whole tree

static bool StartsWithKey(const KxStringArray& texts, const KxString& key)
{
    for (const KxString& text : texts)
        if (text.StartsWith(key, true))
            return true;
    return key.IsEmpty();
}

bool KxOptionsReportCtrl::FinishOptions(const KxStringArray* pExpand, const KxStringArray* pCollapse, bool bSort)
{
    SetDataFlags(KXRD_CHANGED);
    if (IKxLanguage* pLanguage = KxTools::GetLanguage())
        pLanguage->TranslateWindow(GetHandle());
    if (bSort)
        Sort(nullptr, true, 0, 1, true);
    for (KxReportCtrlItem* pRow = GetFirstItem(); pRow; pRow = GetNextItem(pRow))
        ExpandItem(pRow, !pExpand || StartsWithKey(*pExpand, GetRowKey(pRow)), false);
    if (pCollapse)
    {
        KxStringArray keys = *pCollapse;
        for (KxString& key : keys)
            key.TrimRightChars(m_separator);
        for (KxReportCtrlItem* pRow = GetFirstItem(); pRow; pRow = GetNextItem(pRow))
            if (keys.Contains(GetRowKey(pRow)))
                CollapseItem(pRow);
    }
    SetImageList(KxSkinImageList(KxTools::GetSkin()).Load(IMAGE_LIST), true);
    const bool bUpdated = UpdateRows();
    SelectItem(GetFirstItem());
    return bUpdated;
}

bool KxOptionsReportCtrl::RowMatches(KxReportCtrlItem* pRow, const KxString& search)
{
    IKxTextService* pTexts = KxTools::GetTextService();
    if (!pTexts)
        return false;
    KxString key = GetRowKey(pRow);
    const COption* pOption = GetOption(key);
    return pTexts->Find(GetItemText(pRow, 0), search, FIND_NO_CASE) >= 0 ||
           (pOption && pTexts->Find(pOption->m_strType, search, FIND_NO_CASE) >= 0);
}

bool KxOptionsReportCtrl::FilterRows(const KxString& search)
{
    const uint32_t nHide = ROW_FILTERED | KXRI_HIDDEN;
    for (KxReportCtrlItem* pRow = GetFirstItem(); pRow; pRow = GetNextItem(pRow))
        pRow->m_nFlags = search.IsEmpty() ? pRow->m_nFlags & ~nHide : pRow->m_nFlags | nHide;

    bool bFound = search.IsEmpty();
    for (KxReportCtrlItem* pRow = bFound ? nullptr : GetFirstItem(); pRow; pRow = GetNextItem(pRow))
    {
        if (!RowMatches(pRow, search))
            continue;
        bFound = true;
        for (KxReportCtrlItem* pShown = pRow; pShown && !IsRootItem(pShown); pShown = pShown->m_pParent)
        {
            pShown->m_nFlags &= ~nHide;
            ExpandItem(pShown);
        }
        for (KxReportCtrlItem* pBelow = GetNextItem(pRow); pBelow && IsDescendantOf(pBelow, pRow, true);
             pBelow = GetNextItem(pBelow))
            pBelow->m_nFlags &= ~nHide;
    }
    UpdateRows();   // links hide rows too
    SetLayoutDirty();
    SetScrollPos(0, 0);
    SetDataFlags(KXRD_CHANGED);
    return bFound;
}
