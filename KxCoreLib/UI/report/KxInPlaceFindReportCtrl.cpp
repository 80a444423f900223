/*
 * Searches the items of a report control for the words of a text and selects what matches. The
 * bar, F3 and ShowFindBar all lead to Find, which splits the text into words, collects matches by
 * one of two walks (over existing items or over rows on demand), opens their ancestors, selects
 * them, scrolls to the first and reports the result in the bar. Whether a bar is wanted is only a
 * flag; layout makes or removes the window. Overridable methods run in the middle of a search,
 * hence the repeated tests of m_bDeleted.
 */
#include "KxCoreLib/UI/report/KxInPlaceFindReportCtrl.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/report/KxInPlaceFindToolbarWnd.h"
#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxTranslatedText.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>

static constexpr uint32_t FIND_IGNORE_CASE = 3;   // IKxTextService::Find

KxInPlaceFindReportCtrl::KxInPlaceFindReportCtrl() = default;

KxInPlaceFindReportCtrl::~KxInPlaceFindReportCtrl() = default;

// The bar

bool KxInPlaceFindReportCtrl::AdjustReportRect(CLayoutHelper& layout)
{
    if (!m_bFindBar)
        RemoveControl(m_findBar, true);
    else if (!m_findBar && IsWindow())
        m_findBar = AddNew(new KxInPlaceFindToolbarWnd(this));
    // The bar takes its strip before the base class lays out the report, which then gets what is
    // left.
    if (m_findBar)
        PlaceControlBottom(m_findBar, layout, 0);
    return KxTooltipReportCtrl::AdjustReportRect(layout);
}

bool KxInPlaceFindReportCtrl::ShowFindBar(bool bShow)
{
    if (bShow && m_bFindBar)
    {
        Find(KxFindDirection::Next);
        return true;
    }
    m_bFindBar = bShow;
    if (!bShow && m_findBar && m_findBar->HasFocusInside())
        SetFocus();   // it goes with the bar
    // Without a window only the flag is kept, and AdjustReportRect acts on it in a later layout.
    if (!IsWindow())
        return true;
    Relayout(true);
    // There is a bar to focus only after the layout, because AdjustReportRect creates it.
    if (bShow && m_findBar)
        m_findBar->FocusFindEdit();
    return true;
}

bool KxInPlaceFindReportCtrl::ProcessKey(uint32_t nKey, bool bFromChar)
{
    if (nKey != KEY_F3 || m_findText.IsEmpty())
        return KxTooltipReportCtrl::ProcessKey(nKey, bFromChar);
    Find(IsKeyDown(KEY_SHIFT) ? KxFindDirection::Previous : KxFindDirection::Next);
    return true;
}

// Searching

bool KxInPlaceFindReportCtrl::GetFindWords(const KxString& text, KxStringArray& words)
{
    words.Split(text, L" ");
    // Double or trailing spaces would leave empty words. A text of nothing but spaces ends up
    // without words and matches no item.
    words.RemoveEmpty();
    return true;
}

// Each word anywhere in the first column; typing into the list itself looks at the beginnings only.
bool KxInPlaceFindReportCtrl::ItemMatchesFindText(KxReportCtrlItem* pItem, const KxString& text)
{
    IKxTextService* pTexts = KxTools::GetTextService();
    // Find has already split m_searchedText into m_findWords, so a walk over many rows splits its
    // text once. Any other text is split here.
    const bool bSearched = text == m_searchedText;   // then each row has the same words
    KxStringArray others;
    if (!bSearched)
        GetFindWords(text, others);
    const KxStringArray& words = bSearched ? m_findWords : others;
    const KxString itemText = GetItemText(pItem, 0);
    const auto isThere = [&](const KxString& word) { return pTexts->Find(itemText, word, FIND_IGNORE_CASE) >= 0; };
    // The test for words is needed because all_of is true for an empty range and would accept
    // every item. The text service is tested first, as isThere calls it. With the default words,
    // "port list" accepts "List of ports": neither order nor case counts.
    return pTexts && !words.IsEmpty() && std::all_of(words.begin(), words.end(), isThere);
}

bool KxInPlaceFindReportCtrl::OnFindDone()
{
    return true;
}

KxReportCtrlItem* KxInPlaceFindReportCtrl::GetNextFindItem(KxReportCtrlItem* pItem, KxFindDirection direction,
                                                           bool& bWrapped)
{
    const bool bBack = direction == KxFindDirection::Previous;
    pItem = bBack ? GetPrevItem(pItem) : GetNextItem(pItem);
    if (pItem && !IsRootItem(pItem))
        return pItem;
    // At the first end reached, exchange returns the old false and sets bWrapped, so the walk goes
    // on from the other end. At the second it returns true and the walk stops. All starts at the
    // first item and needs no wrap.
    if (direction == KxFindDirection::All || std::exchange(bWrapped, true))
        return nullptr;
    return bBack ? GetLastItem(true) : GetFirstItem();
}

int KxInPlaceFindReportCtrl::Find(KxFindDirection direction)
{
    bool bWrapped = false;
    KxPointerArray<KxReportCtrlItem> matches;
    // This text and m_findWords have to change together, since ItemMatchesFindText takes the words
    // to belong to it.
    m_searchedText = m_findText;
    if (m_findText.IsEmpty())
        m_findWords.RemoveAll();
    else
    {
        GetFindWords(m_findText, m_findWords);
        if (!m_bDeleted)
            CollectMatches(direction, matches, bWrapped);
        if (!m_bDeleted)
            OnFindDone();
    }
    for (KxReportCtrlItem* pMatch : matches)
        ExpandAncestors(pMatch);   // all that is selected is shown
    if (!m_bDeleted)
        SetSelection(matches, false, KXRS_SELECT, false, 0);
    if (!m_bDeleted && !matches.IsEmpty())
        ShowMatch(matches[0]);
    if (m_bDeleted)
        return 0;
    if (m_findBar)
        m_findBar->SetStatusText(m_findText.IsEmpty() ? KxString()
                                                      : GetFindStatus(direction, matches.GetCount(), bWrapped));
    Redraw();
    return 0;
}

// Goes once round all items, those inside closed ones too, up to the first match or for all of them.
void KxInPlaceFindReportCtrl::CollectMatches(KxFindDirection direction, KxPointerArray<KxReportCtrlItem>& matches,
                                             bool& bWrapped)
{
    if (GetInternalRoot()->HasRowsOnDemand())
        return CollectRowsOnDemand(direction, matches, bWrapped);
    // TextChanged starts at the selected item itself, so the selection stays put while typing as
    // long as it matches; Next and Previous start one step further. With rows 0 to 4 and row 3
    // selected, Next visits 4, 0, 1, 2, 3 and stops on meeting 4 again, so the selected row is
    // tried last.
    KxReportCtrlItem* pStart = direction == KxFindDirection::All ? nullptr : GetNextSelectedItem(nullptr, true);
    if (pStart && direction != KxFindDirection::TextChanged)
        pStart = GetNextFindItem(pStart, direction, bWrapped);
    if (!pStart)
        pStart = direction == KxFindDirection::Previous ? GetLastItem(true) : GetFirstItem();
    const KxHandlerScope scope;   // a row that goes meanwhile stays in memory
    for (KxReportCtrlItem* pItem = pStart; pItem;)
    {
        const bool bMatches =
            !pItem->HasFlag(KXRI_NOSELECT) && IsReachable(pItem, true) && ItemMatchesFindText(pItem, m_findText);
        // The match test can be overridden and may have removed the row or the whole control.
        // There is no going on from a row that is gone.
        if (m_bDeleted || pItem->HasFlag(KXRI_GONE))
            return;
        if (bMatches)
            matches.Add(pItem);
        if (bMatches && direction != KxFindDirection::All)
            return;
        pItem = GetNextFindItem(pItem, direction, bWrapped);
        if (pItem == pStart)
            return;
    }
}

void KxInPlaceFindReportCtrl::CollectRowsOnDemand(KxFindDirection direction, KxPointerArray<KxReportCtrlItem>& matches,
                                                  bool& bWrapped)
{
    const bool bAll = direction == KxFindDirection::All;
    const int nStep = direction == KxFindDirection::Previous ? -1 : 1;
    const KxReportCtrlItem* pSelected = bAll ? nullptr : GetNextSelectedItem(nullptr, true);
    int nFirst = nStep > 0 ? 0 : GetItemCount() - 1;
    // This may lie just outside the list: -1 for Previous from row 0, or the item count for Next
    // from the last row.
    if (pSelected)
        nFirst = pSelected->m_nIndex + (direction == KxFindDirection::TextChanged ? 0 : nStep);
    KxNumberArray<int> rows;
    const auto isWanted = [&](KxReportCtrlItem* pRow)
    {
        if (!ItemMatchesFindText(pRow, m_findText))
            return false;
        rows.Add(pRow->m_nIndex);
        // With All a match answers false like a miss, so that the walk goes on to the following
        // rows.
        return !bAll;
    };
    FindRowOnDemand(nFirst, nStep, isWanted);
    for (const int nRow : rows)
        if (KxReportCtrlItem* pRow = GetItemAt(nRow))
            matches.Add(pRow);
    // A match that lies against the direction of the search, seen from the start, was reached by
    // wrapping. With row 9 of 10 selected, Next starts at 10; a match in row 2 gives (2 - 10) * 1
    // = -8, so it wrapped. Previous from row 3 starts at 2; a match in row 1 gives (1 - 2) * -1 =
    // 1, so it did not.
    bWrapped = !bAll && !rows.IsEmpty() && (rows[0] - nFirst) * nStep < 0;
}

void KxInPlaceFindReportCtrl::ShowMatch(KxReportCtrlItem* pMatch)
{
    if (!ValidateItem(pMatch))
        return;
    const bool bInView = IsItemVisible(pMatch);
    if (!bInView && IsTopLevelItem(pMatch))
    {
        EnsureVisible(pMatch, false, KXRM_TOP_LEFT, true);
        return;
    }
    // For a nested match the parent is brought into view first, then the match itself, which is
    // validated again after the scrolling.
    if (!bInView)
        EnsureVisible(pMatch->m_pParent, false, KXRM_TOP_LEFT, true);
    if (!m_bDeleted && ValidateItem(pMatch))
        ScrollToItem(pMatch, true);
}

KxString KxInPlaceFindReportCtrl::GetFindStatus(KxFindDirection direction, int nMatches, bool bWrapped)
{
    // This comes before the test of bWrapped, which is also set when a search went round without
    // finding anything.
    if (nMatches == 0)
        return Translate(L"No matches found");
    if (bWrapped)
        return Translate(direction == KxFindDirection::Previous ? L"Reached top of list, continued from bottom"
                                                                : L"Reached end of list, continued from top");
    KxString status;
    if (nMatches > 1)
        status.Format(Translate(L"Found %s"), FormatCountText(nMatches, L"match", L"es", false));
    return status;
}
