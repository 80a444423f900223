#include "KxCoreLib/UI/report/KxReportCtrlData.h"

KxReportCtrlItem* KxReportCtrlData::GetFirstItem() const
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetLastTopLevelItem() const
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetChild(KxReportCtrlItem* /*pItem*/, int /*nIndex*/) const
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetLastChild(KxReportCtrlItem* /*pItem*/) const
{
    return nullptr;
}

int KxReportCtrlData::GetChildCount(KxReportCtrlItem* /*pItem*/) const
{
    return 0;
}

KxReportCtrlItem* KxReportCtrlData::GetNextSibling(KxReportCtrlItem* /*pItem*/) const
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetPrevSibling(KxReportCtrlItem* /*pItem*/) const
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetNextInRow(KxReportCtrlItem* /*pItem*/) const
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetAncestor(KxReportCtrlItem* /*pItem*/, int /*nLevels*/) const
{
    return nullptr;
}

int KxReportCtrlData::GetDepth(KxReportCtrlItem* /*pItem*/) const
{
    return 0;
}

int KxReportCtrlData::GetSiblingIndex(KxReportCtrlItem* /*pItem*/) const
{
    return 0;
}

bool KxReportCtrlData::IsTopLevel(KxReportCtrlItem* /*pItem*/) const
{
    return false;
}

bool KxReportCtrlData::IsRootItem(KxReportCtrlItem* /*pItem*/) const
{
    return false;
}

bool KxReportCtrlData::IsDescendantOf(KxReportCtrlItem* /*pItem*/, KxReportCtrlItem* /*pAncestor*/,
                                      bool /*bRecursive*/) const
{
    return false;
}

bool KxReportCtrlData::IsExpanded(KxReportCtrlItem* /*pItem*/, bool /*bWithAncestors*/) const
{
    return false;
}

bool KxReportCtrlData::ValidateItem(KxReportCtrlItem*& /*pItem*/) const
{
    return false;
}

bool KxReportCtrlData::RemoveInvalidItems(KxPointerArray<KxReportCtrlItem>& /*items*/) const
{
    return false;
}

KxReportCtrlItem* KxReportCtrlData::GetNextItem(KxReportCtrlItem* /*pItem*/, bool /*bIncludeCollapsed*/, bool /*bAll*/,
                                                int /*nExtra*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetPrevItem(KxReportCtrlItem* /*pItem*/, bool /*bIncludeCollapsed*/, bool /*bAll*/,
                                                int /*nExtra*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::OffsetItem(KxReportCtrlItem* /*pItem*/, int /*nOffset*/, bool /*bIncludeCollapsed*/,
                                               bool /*bAll*/, bool /*bClamp*/, int /*nExtra*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::OffsetItemByRows(KxReportCtrlItem* /*pItem*/, int /*nOffset*/, bool /*bAll*/,
                                                     int /*nExtra*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetFirstShownItem(KxReportCtrlItem* /*pItem*/, bool /*bInclusive*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetLastItem(bool /*bIncludeCollapsed*/)
{
    return nullptr;
}

bool KxReportCtrlData::IsBefore(KxReportCtrlItem* /*pItem*/, KxReportCtrlItem* /*pOther*/)
{
    return false;
}
