/*
 * Sets, toggles and reads the check states of items, and works out the state of parents from that
 * of their children. A state goes down the tree when SetItemCheckState copies it to the children,
 * and up when CombineCheckStates merges it; ChecksApplyToChildren decides on both. SetItemCheck
 * adds the selection, the data flags and the call of OnCheckChanged, and the bulk methods go
 * through it for each item they visit.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

// What the items below one parent have in common.
static constexpr int NONE_SEEN = -1;
static constexpr int MIXED = -2;
static constexpr int MIXED_STATE = 2;

bool KxReportCtrlData::SetItemCheckState(KxReportCtrlItem* pItem, int nState)
{
    bool bAppliesToChildren = false;
    GetItemCheckState(pItem, &bAppliesToChildren);
    if (bAppliesToChildren && pItem->GetChildCount() > 0)
        for (int n = 0; n < pItem->GetChildCount(); n++)
            SetItemCheckState(pItem->GetChild(n), nState);
    pItem->SetCheckBits(nState);   // a parent's too: the next click may come before the next painting
    return true;
}

int KxReportCtrlData::GetItemCheckState(KxReportCtrlItem* pItem, bool* pAppliesToChildren)
{
    if (pAppliesToChildren)
        *pAppliesToChildren = ChecksApplyToChildren();
    return pItem ? pItem->GetCheckBits() : 0;
}

bool KxReportCtrlData::SetItemCheck(KxReportCtrlItem* pItem, int nState)
{
    // SetItemCheckState uses the item without a null test, so null has to be turned away here.
    if (!pItem || pItem->HasFlag(KXRI_GONE) || !SetItemCheckState(pItem, nState))
        return false;
    SetDataFlags(KXRD_CHANGED);
    if (ChecksSelect())
        SelectItem(pItem);
    SetDataFlags(KXRD_CHECK);
    // Selecting can run handlers that delete the item, so it is checked again. Children that took
    // the state along get no call of their own.
    if (ValidateItem(pItem))
        OnCheckChanged(pItem);
    return true;
}

bool KxReportCtrlData::ToggleItemCheck(KxReportCtrlItem* pItem)
{
    const int nState = GetItemCheckState(pItem, nullptr);
    // State 1 becomes 0, while 0 and 2 become 1; a state above 2 is not toggled.
    return pItem && nState <= MIXED_STATE && SetItemCheck(pItem, nState != 1);
}

bool KxReportCtrlData::CheckAllItems(int nState)
{
    return CheckChildren(GetRootItem(), nState, true);
}

bool KxReportCtrlData::CheckChildren(KxReportCtrlItem* pItem, int nState, bool bRecursive)
{
    SetDataFlags(KXRD_CHANGED);
    VisitBelow(pItem, bRecursive, [&](KxReportCtrlItem* p) { SetItemCheck(p, nState); });
    return true;
}

void KxReportCtrlData::UpdateParentCheckStates()
{
    SetDataFlags(KXRD_CHANGED);
    if (GetRootItem()->GetChildCount() == m_nItemCount)
        return;   // no parents
    for (KxReportCtrlItem* pItem = GetFirstItem(); pItem; pItem = pItem->GetNext())
        CombineCheckStates(pItem);
}

// Gives parents the state of their children, from the bottom up, and answers with the item's own.
int KxReportCtrlData::CombineCheckStates(KxReportCtrlItem* pItem)
{
    int nCombined = NONE_SEEN;
    for (KxReportCtrlItem* pChild = pItem->GetChild(0); pChild; pChild = pChild->GetNext())
    {
        const int nChild = CombineCheckStates(pChild);
        // Children in states 1, 0, 1 give 1, MIXED, MIXED.
        nCombined = nCombined == NONE_SEEN || nCombined == nChild ? nChild : MIXED;
    }
    bool bAppliesToChildren = false;
    const int nState = GetItemCheckState(pItem, &bAppliesToChildren);
    if (!bAppliesToChildren || nCombined == NONE_SEEN)
        return nState;
    // Set directly, since SetItemCheckState would write the merged state over the children it came
    // from.
    pItem->SetCheckBits(nCombined == MIXED ? MIXED_STATE : nCombined);
    return pItem->GetCheckBits();
}
