/*
 * Shows, places, refreshes and hides the suggestion popup, and turns the owner's keys into moves
 * or choices in its list. A refresh request only starts a timer in the popup; when that fires,
 * FillAndPositionWindow rebuilds the rows and then places or hides the window. PositionWindow also
 * records the anchor, the pointer and a rectangle around popup and anchor, which FollowOwner and
 * AutoHideCheck later compare with the present state. Hiding or applying may delete the popup, so
 * nothing may be read from it afterwards.
 */
#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/controls/suggestions/KxSuggestionWnd.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/system/KxLog.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr int MAXIMUM_HEIGHT = 320;
constexpr int EXTRA_WIDTH = 200;      // over the control's
constexpr int MAXIMUM_PERCENT = 50;   // of the monitor's height
constexpr int MARGIN = 16;
constexpr int KEEP_DISTANCE = 100;   // the pointer may go so far away
constexpr uint32_t SHOW_INACTIVE = POS_SHOW | POS_NO_ACTIVATE;
}   // namespace

// The popup

bool KxSuggestion::HidePopup()
{
    StartAnew();
    // Nothing is touched after the window: the focus may leave with it, and the owner may go then.
    const std::unique_ptr<KxSuggestionWnd> pPopup = std::move(m_pPopup);
    // m_pPopup is already null here, so a focus change that arrives during DestroyWindow finds no
    // popup and does not hide it a second time.
    if (pPopup)
        pPopup->DestroyWindow();
    return true;
}

void KxSuggestion::FillAndPositionWindow()
{
    if (!m_pPopup || !m_pPopup->GetList().IsWindow())
        return;
    const KxLogScope log(1, L"KxSuggestion::FillAndPositionWindow", true);
    bool bAnyRows = false;
    m_pPopup->Fill(bAnyRows);
    // Without rows the window is only hidden, not destroyed, so a later refresh can fill it and
    // show it again.
    if (bAnyRows)
        PositionWindow();
    else
        m_pPopup->ShowWindow(SHOW_HIDDEN);
}

void KxSuggestion::PositionWindow()
{
    const KxSize size = m_pPopup->GetList()->GetPreferredSize({});
    // At a scale of 1, a list of 100 gives a height of 116 and one of 400 is cut to 320.
    const int nHeight = std::clamp(size.cy + MARGIN, MARGIN, ScaleForDPI(MAXIMUM_HEIGHT));
    const KxRect anchor = m_anchor = GetAnchorRect();
    KxMonitor monitor;
    monitor.SelectMonitorFromRect(anchor);
    const KxRect rect =
        monitor.GetPopupRect(anchor, ScaleForDPI(EXTRA_WIDTH) + anchor.GetWidth(), nHeight, MAXIMUM_PERCENT);
    const KxRect both = rect.GetUnion(anchor);
    // With popup and anchor reaching from 200 to 600 across, the pointer may be anywhere from 100
    // to 700.
    m_keepRect = {both.left - KEEP_DISTANCE, both.top - KEEP_DISTANCE, both.right + KEEP_DISTANCE,
                  both.bottom + KEEP_DISTANCE};
    // Kept because the pointer may be far away already when typing opens the popup; only moving it
    // from here counts as leaving.
    m_placement = GetCursorScreenPos();
    m_pPopup->SetWindowPos(rect, SHOW_INACTIVE, {});
}

void KxSuggestion::FollowOwner()
{
    // Without the comparison each tick would place the window anew and reset m_placement, so a
    // pointer moving away slowly would never count as away.
    if (IsPopupVisible() && !(GetAnchorRect() == m_anchor))
        PositionWindow();
}

bool KxSuggestion::RequestRefresh()
{
    if (m_pPopup && m_pPopup->IsWindow())
        m_pPopup->StartRefreshTimer();
    return true;
}

bool KxSuggestion::AutoHideCheck()
{
    const KxPoint pointer = GetCursorScreenPos();
    const bool bOwnerFocused = m_owner.IsWindow() && m_owner->IsFocused();
    // Both must hold: outside the rectangle and more than 100 from where it was at placing. A move
    // of 60 across and 90 down is about 108 and is enough.
    const bool bPointerAway = !m_keepRect.Contains(pointer) &&
                              std::hypot(pointer.x - m_placement.x, pointer.y - m_placement.y) > KEEP_DISTANCE;
    const bool bFocusInside = PopupContainsFocus() || (m_owner.IsWindow() && m_owner->HasFocusInside());
    // A pointer that is away closes the popup only when the owner lacks the focus; a focus that is
    // in neither popup nor owner closes it at once. True means that it was hidden.
    return ((!bOwnerFocused && bPointerAway) || !bFocusInside) && HidePopup();
}

bool KxSuggestion::OnFocusChange()
{
    return m_pPopup && !*GetApplyingFlag() && AutoHideCheck();
}

bool KxSuggestion::IsPopupVisible()
{
    return m_pPopup && m_pPopup->IsWindow() && m_pPopup->IsVisible();
}

bool KxSuggestion::PopupContainsFocus()
{
    return m_pPopup && m_pPopup->IsParentOf(GetFocusWindow());
}

bool KxSuggestion::HasSelectedRow()
{
    return m_pPopup && m_pPopup->GetList().IsWindow() && m_pPopup->GetList()->GetSelectedItem(false);
}

// Keys, which the owner offers before it takes them itself

bool KxSuggestion::WantsKey(int nKey)
{
    if (!IsPopupVisible())
        return false;
    // Without a selected row Tab and Return stay with the owner. Shift+Return is wanted even then,
    // since ProcessKey selects the first row for it.
    if (nKey == KEY_TAB || nKey == KEY_RETURN)
        return HasSelectedRow() || (nKey == KEY_RETURN && IsKeyDown(KEY_SHIFT));
    // The range also takes in keys that ProcessKey has no case for, such as KEY_LEFT; it answers
    // false for those.
    return nKey >= KEY_LEFT && nKey <= KEY_DOWN;
}

bool KxSuggestion::MoveByKey(int nKey)
{
    KxSuggestionReportCtrl& list = *m_pPopup->GetList().Get();
    KxReportCtrlItem* const pSelected = list.GetSelectedItem(false);
    // Going up from the first row leaves the list, which closes the popup.
    if (pSelected && nKey == KEY_UP && pSelected == list.GetFirstShownItem(nullptr, true))
        return HidePopup();
    if (pSelected && nKey == KEY_DOWN && pSelected == list.GetLastItem(false))
    {
        if (pSelected->GetChildCount() > 0)   // of all results, still closed
            return list.ToggleExpand(pSelected, true);
        // At the end of a scrolled list the key is taken but does nothing; in an unscrolled one it
        // closes the popup.
        return list.GetScrollPosY() > 0 || HidePopup();
    }
    // Off during the move, so that passing over a closed row does not open it; the earlier setting
    // is put back afterwards.
    const bool bAutoExpand = list.IsAutoExpand();
    list.SetAutoExpand(false);
    list.ProcessKey(uint32_t(nKey), false);
    list.SetAutoExpand(bAutoExpand);
    return true;
}

bool KxSuggestion::ProcessKey(int nKey)
{
    // Who types and chooses without a pause gets what fits the text by now, not what the list still shows.
    if (IsPopupVisible() && m_pPopup->IsSearching() && WantsKey(nKey))
        FillAndPositionWindow();
    // Asked again because the refill above hides the popup when no rows are left.
    if (!IsPopupVisible() || !m_pPopup->GetList().IsWindow())
        return false;
    const bool bShift = IsKeyDown(KEY_SHIFT);
    switch (nKey)
    {
    case KEY_UP:
    case KEY_DOWN:
    case KEY_PAD_PAGE_UP:
    case KEY_PAD_PAGE_DOWN:
        return !bShift && !IsKeyDown(KEY_CONTROL) && MoveByKey(nKey);
    case KEY_TAB:
        return HasSelectedRow() && ApplySelection(true);
    case KEY_RETURN:
        if (bShift)
            m_pPopup->GetList()->SelectFirstItem(KXRS_SELECT);
        return ApplySelection(true);
    case KEY_ESCAPE:
        // In an exclusive category Escape first steps back to a new search of the same text;
        // otherwise it closes the popup.
        if (GetExclusiveCategory() != -1)
        {
            StopCategories(false, false, true);   // which may end its being exclusive
            // Copies are passed, so that changes to the two members during the search cannot reach
            // its arguments.
            Search(KxString(m_searchText), KxWndPtr(m_owner));
        }
        else
            HidePopup();
        // With Shift the same work is done, but the key is reported as not handled.
        return !bShift;
    default:
        return false;
    }
}

bool KxSuggestion::ApplySelection(bool bHideWhenNone)
{
    KxSuggestionReportCtrl* pList = m_pPopup ? m_pPopup->GetList().Get() : nullptr;
    KxReportCtrlItem* pSelected = pList ? pList->GetSelectedItem(false) : nullptr;
    if (!pSelected)
    {
        if (bHideWhenNone)
            HidePopup();
        return false;
    }
    // A row with children only opens. True tells that a row was selected, not that a result was
    // applied.
    if (pSelected->GetChildCount() > 0)
        pList->ToggleExpand(pSelected, true);
    else
        pList->ApplyItem(pSelected);
    return true;
}
