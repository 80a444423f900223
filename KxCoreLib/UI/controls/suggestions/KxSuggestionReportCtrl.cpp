/*
 * Turns a clicked or activated row into a call of its category's ApplyResult, and gives headers
 * their height and font. Click and activation both try ApplyItem first and leave rows without a
 * result to the base class. A row is tied to its result only by its data and the category index in
 * column 1, which the popup sets when it adds the row.
 */
#include "KxCoreLib/UI/controls/suggestions/KxSuggestionReportCtrl.h"

#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"

#include <cmath>
#include <memory>

static constexpr int HEADER_WEIGHT = 600;
static constexpr double HEADER_HEIGHT = 1.2;   // of a row
static constexpr int HEADER_SPACE = 4;

KxSuggestionReportCtrl::KxSuggestionReportCtrl(KxSuggestion* pOwner) : m_pOwner(pOwner) {}

KxSuggestionReportCtrl::~KxSuggestionReportCtrl() = default;

// False for rows that are no result. Afterwards the list, the popup and their owner may be gone.
bool KxSuggestionReportCtrl::ApplyItem(KxReportCtrlItem* pRow)
{
    auto* pResult = reinterpret_cast<KxSuggestionResult*>(GetItemData(pRow));
    const int nCategory = GetItemText(pRow, 1).ToInt();
    if (!pResult || nCategory < 0 || nCategory >= m_pOwner->m_categories.GetCount())
        return false;
    // Applying may delete the popup and the results it holds, so the category works on a copy that
    // lives until this method returns.
    const std::unique_ptr<KxSuggestionResult> pCopy(pResult->Clone());
    m_pOwner->m_categories[nCategory]->ApplyResult(pCopy.get());
    return true;
}

// All results of a category need more room than the best.
bool KxSuggestionReportCtrl::OnContentChanged()
{
    m_pOwner->PositionWindow();
    return true;
}

bool KxSuggestionReportCtrl::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    // After true the base class must not be called, as this list may be gone; the short circuit
    // sees to that.
    return ApplyItem(pItem) || KxReportCtrlEx::ProcessClick(pItem, point);
}

bool KxSuggestionReportCtrl::OnItemActivate(KxReportCtrlItem* pItem, const KxPoint& point, bool bFromKeyboard)
{
    return ApplyItem(pItem) || KxReportCtrlEx::OnItemActivate(pItem, point, bFromKeyboard);
}

KxSuggestionReportCtrlHeaderItem::KxSuggestionReportCtrlHeaderItem(KxReportCtrlData* pData, const KxString& text,
                                                                   bool bItalic)
    : KxTreeReportCtrlItem(pData), m_bItalic(bItalic)
{
    KxReportCtrlItem::SetText(text, 0);
}

int KxSuggestionReportCtrlHeaderItem::GetHeight()
{
    // A row of 21 gives 25.2, rounded to 25.
    return int(std::lround(KxTreeReportCtrlItem::GetHeight() * HEADER_HEIGHT));
}

int KxSuggestionReportCtrlHeaderItem::GetSpaceBelow()
{
    return HEADER_SPACE;
}

bool KxSuggestionReportCtrlHeaderItem::AdjustFont(KxReportCtrl* /*pCtrl*/, KxFontDescriptor& font)
{
    // An italic header keeps its ordinary weight.
    if (m_bItalic)
        font.m_bItalic = true;
    else
        font.m_nWeight = HEADER_WEIGHT;
    return true;
}
