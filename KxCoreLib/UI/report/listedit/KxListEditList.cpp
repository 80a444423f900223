#include "KxCoreLib/UI/report/listedit/KxListEditList.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"
#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>

void KxListEditList::OnInitialize()
{
    KxListReportCtrl::OnInitialize();
    SetSeparateFocus(false);
    m_bBorder = true;
    m_bHeaderVisible = m_bGridLines = false;
    SetSingleSelection(true);
    m_bEditingEnabled = true;
    SetChecksSelect(false);
    SetCheckBoxes(true);
    m_bClickTogglesCheck = true;
}

bool KxListEditList::ProcessKey(uint32_t nKey, bool bFromChar)
{
    if (nKey != KEY_RETURN && nKey != KEY_ESCAPE)
        return KxListReportCtrl::ProcessKey(nKey, bFromChar);
    m_pOwner->Notify(nKey == KEY_RETURN ? NOTIFY_ACCEPTED : NOTIFY_CANCELLED);
    return true;
}

bool KxListEditList::CanShowContextMenu(KxReportCtrlItem* /*pItem*/)
{
    return true;
}

bool KxListEditList::CanShowEmptyContextMenu()
{
    return true;
}

bool KxListEditList::ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& /*items*/, const KxPoint& screen)
{
    RunContextMenu(screen);
    return true;
}

bool KxListEditList::GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& /*custom*/,
                                    bool& /*bUseThread*/)
{
    int nColumn = -1;
    if (!GetKeyItem(key, &nColumn))
        return false;
    text = Translate(L"Right-click for more options");
    return true;
}

// Values

int KxListEditList::GetValueIndex(KxReportCtrlItem* pItem)
{
    const int nIndex = ValidateItem(pItem) && pItem ? int(pItem->m_nData) : -1;
    return nIndex < m_pOwner->m_data.m_arrValues.GetCount() ? nIndex : -1;
}

bool KxListEditList::SetItemCheckState(KxReportCtrlItem* pItem, int nState)
{
    const bool bResult = KxListReportCtrl::SetItemCheckState(pItem, nState);
    const int nValue = GetValueIndex(pItem);
    if (nValue >= 0)
        m_pOwner->m_data.m_arrValues[nValue].m_nCheck = nState == 1 || nState == 2 ? nState : 0;
    return bResult;
}

CUniversalEditCtrl* KxListEditList::CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    if (items.IsEmpty())
        return nullptr;
    CUniversalEditCtrl* pEditor = new CUniversalEditCtrl();
    pEditor->CreateComboBox(this, false);
    pEditor->SetValue(GetItemText(items[0], nColumn), &m_pOwner->m_arrChoices);
    return pEditor;
}

bool KxListEditList::ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int /*nColumn*/,
                                    const KxString& value)
{
    if (items.IsEmpty())
        return false;
    const int nValue = GetValueIndex(items[0]);
    if (nValue < 0)
        return true;
    KxArray<KxListEditDataValue>& values = m_pOwner->m_data.m_arrValues;
    if (value.IsEmpty())
        values.RemoveAt(nValue);
    else
        values[nValue].m_strText = value;
    m_pOwner->FillList(std::min(nValue, values.GetCount() - 1), true);
    return true;
}

// Moves the dragged value below the pointer, row by row, for as long as the button is held.
bool KxListEditList::BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& point)
{
    if (!m_pOwner->m_data.m_bOrdered)
        return false;
    if (items.IsEmpty())
        return false;
    KxReportCtrlItem* pBelow = ItemFromPoint(point);
    if (!pBelow)
        pBelow = point.y < GetViewRect(true).top ? GetPrevSibling(items[0]) : GetNextSibling(items[0]);
    const int nTo = GetValueIndex(pBelow);
    int nValue = GetValueIndex(items[0]);
    if (nTo >= 0 && m_pOwner->m_data.MoveValue(nTo, nValue))
    {
        nValue = nTo;
        m_pOwner->FillList(nValue, true);
        m_pOwner->Notify(NOTIFY_LIST_CHANGED);
        if (!IsWindow())
            return true;
    }
    OnClickCancel();
    SetPressItem(FindChildByData(uint64_t(nValue), nullptr));
    m_bMouseDown = true;   // the next move of the pointer goes on with it
    return true;
}
