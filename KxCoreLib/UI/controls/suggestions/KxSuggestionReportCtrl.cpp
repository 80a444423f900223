#include "KxCoreLib/UI/controls/suggestions/KxSuggestionReportCtrl.h"

KxSuggestionReportCtrl::KxSuggestionReportCtrl(KxSuggestion* pOwner) : m_pOwner(pOwner) {}

KxSuggestionReportCtrl::~KxSuggestionReportCtrl() = default;

bool KxSuggestionReportCtrl::ApplyItem(KxReportCtrlItem* /*pRow*/)
{
    return false;
}

bool KxSuggestionReportCtrl::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    return KxInPlaceEditReportCtrl::ProcessClick(pItem, point);
}

bool KxSuggestionReportCtrl::OnItemActivate(KxReportCtrlItem* pItem, const KxPoint& point, bool bFromKeyboard)
{
    return KxReportCtrl::OnItemActivate(pItem, point, bFromKeyboard);
}

KxSuggestionReportCtrlHeaderItem::KxSuggestionReportCtrlHeaderItem(KxReportCtrlData* pData, const KxString& /*text*/,
                                                                   bool bItalic)
    : KxTreeReportCtrlItem(pData), m_bItalic(bItalic)
{
}

int KxSuggestionReportCtrlHeaderItem::GetHeight()
{
    return KxReportCtrlItem::GetHeight();
}

int KxSuggestionReportCtrlHeaderItem::GetSpaceBelow()
{
    return KxReportCtrlItem::GetSpaceBelow();
}

bool KxSuggestionReportCtrlHeaderItem::AdjustFont(KxReportCtrl* pCtrl, KxFontDescriptor& font)
{
    return KxReportCtrlItem::AdjustFont(pCtrl, font);
}
