#include "KxCoreLib/UI/report/KxReportCtrlData.h"

KxReportCtrlData::KxReportCtrlData() = default;

KxReportCtrlData::~KxReportCtrlData() = default;

void KxReportCtrlData::GetColumnClipLeft(int /*nColumn*/, int& /*nLeft*/) {}

void KxReportCtrlData::SetDataFlags(uint32_t /*nFlags*/) {}

bool KxReportCtrlData::DeleteItem(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrlData::DeleteChildren(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrlData::DeleteAllItems()
{
    return false;
}

bool KxReportCtrlData::Relayout(bool /*bForce*/)
{
    return false;
}

bool KxReportCtrlData::GetVisibleRowStats(int* /*pCount*/, int* /*pFirstRow*/, int* /*pLastRow*/)
{
    return true;
}

KxSize KxReportCtrlData::GetIdealSize(bool /*bWithFrame*/)
{
    return {};
}

bool KxReportCtrlData::EnsureVisible(KxReportCtrlItem* /*pItem*/, bool /*bWithChildren*/, int /*nMode*/, bool /*bFlag*/)
{
    return true;
}

KxReportCtrlItem* KxReportCtrlData::GetItemAt(int /*nIndex*/)
{
    return nullptr;
}

int KxReportCtrlData::GetItemIndex(KxReportCtrlItem* /*pItem*/)
{
    return -1;
}

bool KxReportCtrlData::IsSingleSelection()
{
    return false;
}

void KxReportCtrlData::SetSingleSelection(bool /*bOn*/) {}

bool KxReportCtrlData::IsAutoCollapse()
{
    return false;
}

void KxReportCtrlData::SetAutoCollapse(bool /*bOn*/) {}

bool KxReportCtrlData::IsAutoExpand()
{
    return false;
}

void KxReportCtrlData::SetAutoExpand(bool /*bOn*/) {}

bool KxReportCtrlData::HasHorizontalNavigation()
{
    return false;
}

void KxReportCtrlData::SetHorizontalNavigation(bool /*bOn*/) {}

bool KxReportCtrlData::HasCheckBoxes()
{
    return false;
}

void KxReportCtrlData::SetCheckBoxes(bool /*bOn*/) {}

bool KxReportCtrlData::ChecksApplyToChildren()
{
    return false;
}

void KxReportCtrlData::SetChecksApplyToChildren(bool /*bOn*/) {}

bool KxReportCtrlData::SelectsNeighbourOnDelete()
{
    return false;
}

void KxReportCtrlData::SetSelectNeighbourOnDelete(bool /*bOn*/) {}

bool KxReportCtrlData::HasSeparateFocus()
{
    return false;
}

void KxReportCtrlData::SetSeparateFocus(bool /*bOn*/) {}

bool KxReportCtrlData::SearchesCollapsed()
{
    return false;
}

void KxReportCtrlData::SetSearchCollapsed(bool /*bOn*/) {}

bool KxReportCtrlData::ChecksSelect()
{
    return false;
}

void KxReportCtrlData::SetChecksSelect(bool /*bOn*/) {}

int KxReportCtrlData::GetItemHeight()
{
    return 0;
}

IKxFont* KxReportCtrlData::GetItemFont()
{
    return nullptr;
}

int KxReportCtrlData::GetItemFontMetric1()
{
    return 16;
}

int KxReportCtrlData::GetItemFontMetric2()
{
    return 10;
}

void KxReportCtrlData::OnCheckChanged(KxReportCtrlItem* /*pItem*/) {}

KxWnd* KxReportCtrlData::GetWindow()
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::CreateItem(KxReportCtrlItem* /*pParent*/)
{
    return nullptr;
}

bool KxReportCtrlData::OnItemExpanding(KxReportCtrlItem* /*pItem*/, bool /*bExpand*/)
{
    return true;
}

bool KxReportCtrlData::CanExpandItem(KxReportCtrlItem* /*pItem*/, bool /*bExpand*/)
{
    return true;
}

bool KxReportCtrlData::OnItemExpanded(KxReportCtrlItem* /*pItem*/, bool /*bExpand*/)
{
    return true;
}

bool KxReportCtrlData::OnItemDeleted(KxReportCtrlItem* /*pItem*/)
{
    return true;
}

bool KxReportCtrlData::CanSelectItem(KxReportCtrlItem* /*pItem*/, bool /*bSelect*/, uint32_t /*nFlags*/)
{
    return true;
}

bool KxReportCtrlData::ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& /*items*/, const KxPoint& /*screen*/)
{
    return true;
}

bool KxReportCtrlData::OnFocusItemGone()
{
    return true;
}

bool KxReportCtrlData::OnDeletingAll()
{
    return true;
}

bool KxReportCtrlData::IsItemShown(KxReportCtrlItem* /*pItem*/, int /*nExtra*/)
{
    return false;
}

bool KxReportCtrlData::CanAutoExpand(KxReportCtrlItem* /*pItem*/)
{
    return true;
}

bool KxReportCtrlData::OnContentChanged()
{
    return true;
}

bool KxReportCtrlData::UpdateNow()
{
    return true;
}

bool KxReportCtrlData::OnSelectionChanged()
{
    return true;
}

bool KxReportCtrlData::ItemMatchesText(const KxString& /*text*/, KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrlData::OnUpdate()
{
    return true;
}

KxReportCtrlItem* KxReportCtrlData::InsertItem(KxReportCtrlItem* /*pItem*/, KxReportCtrlItem* /*pParent*/,
                                               intptr_t /*nPosition*/, bool /*bDeleteOnFail*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::AddItem(KxReportCtrlItem* /*pParent*/, const KxString& /*text*/, int /*nImage*/,
                                            uint64_t /*nData*/, intptr_t /*nPosition*/)
{
    return nullptr;
}

bool KxReportCtrlData::AppendItems(const KxPointerArray<KxReportCtrlItem>& /*items*/, KxReportCtrlItem* /*pParent*/)
{
    return false;
}

void KxReportCtrlData::MoveItem(KxReportCtrlItem* /*pItem*/, int /*nNewIndex*/, bool /*bEnsureVisible*/) {}

void KxReportCtrlData::MoveItemBy(KxReportCtrlItem* /*pItem*/, int /*nDelta*/, bool /*bEnsureVisible*/) {}

bool KxReportCtrlData::MoveItems(const KxPointerArray<KxReportCtrlItem>& /*items*/, bool /*bUp*/)
{
    return false;
}

void KxReportCtrlData::SetMayHaveChildren(KxReportCtrlItem* /*pItem*/, bool /*bMay*/) {}

void KxReportCtrlData::SetTextStorage(KxReportTextStorage /*storage*/) {}
