/*
 * Answers for a list in which there is nothing to search or to name by path. Lookups return null
 * and texts come back empty, whatever the arguments are, so callers must be ready for both.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

KxReportCtrlItem* KxReportCtrlData::FindNextMatch(const KxString& /*typed*/, KxReportCtrlItem* /*pStart*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::FindChildByText(const KxString& /*text*/, KxReportCtrlItem* /*pParent*/,
                                                    bool /*bCaseSensitive*/, bool /*bRecursive*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::FindChildByData(uint64_t /*nData*/, KxReportCtrlItem* /*pParent*/)
{
    return nullptr;
}

// Null even with bPopulate; no children are created on the way.
KxReportCtrlItem* KxReportCtrlData::FindItemByPath(const KxStringArray& /*path*/, bool /*bPopulate*/,
                                                   bool /*bCaseSensitive*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::FindItemByPathText(const KxString& /*text*/, const KxString& /*separator*/,
                                                       bool /*bPopulate*/, bool /*bCaseSensitive*/)
{
    return nullptr;
}

// The result is empty and not the text that was passed in.
KxString KxReportCtrlData::MakeUniqueChildText(KxReportCtrlItem* /*pParent*/, const KxString& /*text*/)
{
    return {};
}

void KxReportCtrlData::GetItemPath(KxReportCtrlItem* /*pItem*/, KxStringArray& /*path*/, bool /*bItemFirst*/) {}

KxString KxReportCtrlData::GetItemPathText(KxReportCtrlItem* /*pItem*/)
{
    return {};
}

// The array is left as it was, even with bClear, so entries from an earlier call remain in it.
void KxReportCtrlData::GetExpandedPaths(KxStringArray& /*paths*/, bool /*bExpanded*/, bool /*bClear*/,
                                        bool /*bOnlyReachable*/)
{
}

void KxReportCtrlData::RestoreExpandedPaths(const KxStringArray& /*paths*/, bool /*bExpand*/, int /*nFirst*/) {}
