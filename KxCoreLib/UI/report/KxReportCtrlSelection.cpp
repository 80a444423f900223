#include "KxCoreLib/UI/report/KxReportCtrlData.h"

bool KxReportCtrlData::SetSelection(const KxPointerArray<KxReportCtrlItem>& /*items*/, bool /*bAdd*/, int /*nMode*/,
                                    bool /*bEnsureVisible*/, uint32_t /*nFlags*/)
{
    return false;
}

bool KxReportCtrlData::CanSetSelection(const KxPointerArray<KxReportCtrlItem>& /*items*/, bool /*bAdd*/)
{
    return true;
}

bool KxReportCtrlData::SelectItem(KxReportCtrlItem* /*pItem*/, bool /*bAdd*/, int /*nMode*/, bool /*bEnsureVisible*/,
                                  uint32_t /*nFlags*/)
{
    return false;
}

bool KxReportCtrlData::DeselectItem(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrlData::ToggleItemSelection(KxReportCtrlItem* /*pItem*/, bool /*bAdd*/)
{
    return false;
}

bool KxReportCtrlData::SelectRange(KxReportCtrlItem* /*pItem*/, bool /*bAdd*/)
{
    return false;
}

bool KxReportCtrlData::SetAllSelected(int /*nMode*/)
{
    return false;
}

bool KxReportCtrlData::InvertSelection()
{
    return false;
}

bool KxReportCtrlData::ClearSelection()
{
    return false;
}

bool KxReportCtrlData::SetCurSel(int /*nIndex*/, bool /*bSelect*/)
{
    return false;
}

bool KxReportCtrlData::SelectFirstItem(int /*nMode*/)
{
    return false;
}

bool KxReportCtrlData::MoveSelection(int /*nOffset*/)
{
    return false;
}

bool KxReportCtrlData::SelectItemByPath(const KxStringArray& /*path*/, bool /*bAdd*/, int /*nMode*/,
                                        bool /*bEnsureVisible*/, bool /*bCaseSensitive*/)
{
    return false;
}

bool KxReportCtrlData::SelectItemByPathText(const KxString& /*text*/, bool /*bAdd*/, int /*nMode*/,
                                            bool /*bEnsureVisible*/, bool /*bCaseSensitive*/)
{
    return false;
}

KxReportCtrlItem* KxReportCtrlData::GetNextSelectedItem(KxReportCtrlItem* /*pItem*/, bool /*bIncludeCollapsed*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetSelectedItem(bool /*bOnlyIfSingle*/)
{
    return nullptr;
}

int KxReportCtrlData::GetSelectedIndex(bool /*bOnlyIfSingle*/)
{
    return 0;
}

void KxReportCtrlData::GetSelectedItems(KxPointerArray<KxReportCtrlItem>& /*items*/) {}

int KxReportCtrlData::GetSelectedCount(bool /*bAllWhenNone*/)
{
    return 0;
}

bool KxReportCtrlData::IsOnlySelectedItem(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrlData::HasSelectionInside(KxReportCtrlItem* /*pItem*/, bool /*bRecursive*/)
{
    return false;
}

bool KxReportCtrlData::SetFocusItem(KxReportCtrlItem* /*pItem*/, bool /*bAdd*/, bool /*bEnsureVisible*/)
{
    return false;
}
