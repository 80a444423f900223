/*
 * Fills the popup's list with the categories' headers and results, and drives the popup with two
 * timers. One runs from OnInitialize on and asks the owner whether to hide the popup or move it
 * after its control; the other fires once for a refresh request and has the owner fill and place
 * it. Fill rebuilds all rows through AddCategory, which holds on to each shown result array
 * because the rows point into it. While the search text is the same, scroll position, opened rows
 * and selection are carried over.
 */
#include "KxCoreLib/UI/controls/suggestions/KxSuggestionWnd.h"

#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"
#include "KxCoreLib/system/KxTools.h"

#include <string_view>

namespace
{
enum TimerId : uint32_t
{
    TIMER_HIDE_CHECK = 1,
    TIMER_REFRESH = 2
};
constexpr uint32_t HIDE_CHECK_TIME = 250;   // ms
constexpr uint32_t REFRESH_TIME = 50;
// Must equal the array size in GetTopResults, which takes a reference to exactly three indexes;
// another number does not compile.
constexpr int MOST_TOP_RESULTS = 3;
}   // namespace

KxSuggestionWnd::KxSuggestionWnd(KxSuggestion* pOwner) : m_pOwner(pOwner) {}

KxSuggestionWnd::~KxSuggestionWnd() = default;

const char* KxSuggestionWnd::GetClassName()
{
    return "KxSuggestionWnd";
}

bool KxSuggestionWnd::IsKindOf(const char* pClassName)
{
    // The string_view makes this compare characters, not pointers.
    return pClassName == std::string_view("KxSuggestionWnd") || KxPopupWnd::IsKindOf(pClassName);
}

void KxSuggestionWnd::OnInitialize()
{
    KxPopupWnd::OnInitialize();
    auto* pList = new KxSuggestionReportCtrl(m_pOwner);
    m_list = pList;
    pList->Create(this, {});
    pList->m_colors.m_nHScrollbarMode = KXRB_NEVER;
    pList->m_colors.m_bDrawSelection = true;
    pList->m_bIndentLeaves = true;
    pList->m_bBorder = true;
    pList->SetAutoCollapse(true);
    pList->SetAutoExpand(true);
    AddControl(pList, true);
    SetTimer(TIMER_HIDE_CHECK, HIDE_CHECK_TIME);
}

void KxSuggestionWnd::OnSize(CLayoutHelper* pLayout)
{
    KxPopupWnd::OnSize(pLayout);
    PlaceControlFill(m_list, *pLayout);
}

void KxSuggestionWnd::StartRefreshTimer()
{
    SetTimer(TIMER_REFRESH, REFRESH_TIME);
}

int64_t KxSuggestionWnd::OnTimer(uint32_t nId)
{
    switch (nId)
    {
    case TIMER_HIDE_CHECK:
        if (!m_pOwner->OnFocusChange())   // else this window is gone
            m_pOwner->FollowOwner();
        return 0;
    case TIMER_REFRESH:
        // A timer keeps firing until it is killed; without this the list would be rebuilt every 50
        // ms.
        KillTimer(TIMER_REFRESH);
        m_pOwner->FillAndPositionWindow();
        return 0;
    default:
        return KxPopupWnd::OnTimer(nId);
    }
}

// Filling

KxReportCtrlItem* KxSuggestionWnd::AddHeader(const KxString& text, bool bItalic)
{
    KxReportCtrlItem* pHeader = new KxSuggestionReportCtrlHeaderItem(m_list.Get(), text, bItalic);
    // Keeps the header from being selected, as there is nothing in it to apply.
    pHeader->m_nFlags |= KXRI_NOSELECT;
    return m_list->InsertItem(pHeader, nullptr, KXRP_END, true);
}

void KxSuggestionWnd::AddResult(KxReportCtrlItem* pParent, KxSuggestionResult* pResult, int nCategory)
{
    KxReportCtrlItem* pRow =
        m_list->AddItem(pResult->m_text, pParent, -1, reinterpret_cast<uintptr_t>(pResult), KXRP_END);
    // The position in m_categories, written as text; ApplyItem turns it back into a number to find
    // the category.
    m_list->SetItemText(pRow, 1, KxString::FromInt(nCategory));
}

// The best results, then a row that opens to all of them.
void KxSuggestionWnd::AddTopResults(KxReportCtrlItem* pParent, const KxSuggestionResultArray& results, int nCategory)
{
    int indexes[MOST_TOP_RESULTS];
    results.GetTopResults(indexes);
    for (const int nIndex : indexes)
        if (nIndex >= 0)
            AddResult(pParent, results[nIndex], nCategory);
    // Up to three results need no further row. Twelve give the best ones and a row "See all 12
    // results" with all twelve below it, the best among them again.
    if (results.GetCount() <= MOST_TOP_RESULTS)
        return;
    const KxString text = Translate(results.m_bTruncated ? L"See first %d results" : L"See all %d results");
    // Its data is 0, so ApplyItem refuses the row and it opens instead.
    KxReportCtrlItem* pMore = m_list->AddItem(FormatString(text, results.GetCount()), pParent, -1, 0, KXRP_END);
    for (KxSuggestionResult* pResult : results)
        AddResult(pMore, pResult, nCategory);
}

// False when the category has nothing to show.
bool KxSuggestionWnd::AddCategory(int nIndex, bool& bSearching, bool& bHeader)
{
    KxSuggestionCategory& category = *m_pOwner->m_categories[nIndex];
    // The lock is held until UnlockResults below, so the results and bSearching belong together. A
    // return added in between would leave the category locked.
    const KxSuggestionCategory::CResults results = category.LockResults(bSearching);
    const int nCount = results->GetCount();
    const bool bShown = nCount > 0 || category.ShowWhenEmpty();
    if (bShown)
    {
        // A reference of the popup's own: once unlocked, the category may replace its results
        // while the rows still point into these.
        m_held.Add(new KxSuggestionCategory::CResults(results));
        bool bItalic = false;
        const KxString header = category.GetHeaderText(bSearching, nCount, bItalic);
        bHeader = !header.IsEmpty();
        KxReportCtrlItem* pParent = bHeader ? AddHeader(header, bItalic) : nullptr;
        if (category.ShowTopResults())
            AddTopResults(pParent, *results, nIndex);
        else
            for (KxSuggestionResult* pResult : *results)
                AddResult(pParent, pResult, nIndex);
        m_list->ExpandItem(pParent);
    }
    category.UnlockResults();
    return bShown;
}

bool KxSuggestionWnd::Fill(bool& bAnyRows)
{
    bAnyRows = false;
    if (!m_list.IsWindow())
        return false;
    // More results for the same text arrive while the user chooses among the first.
    const bool bSameText = m_filledText == m_pOwner->GetSearchText();
    m_filledText = m_pOwner->GetSearchText();
    const int nScroll = bSameText ? m_list->GetScrollPosY() : 0;
    // Kept as paths of texts, because the items themselves are deleted below.
    KxStringArray opened;
    KxStringArray selected;
    if (bSameText)
    {
        m_list->GetExpandedPaths(opened);
        m_list->GetItemPath(m_list->GetSelectedItem(false), selected, false);
    }

    m_list->SetDataFlags(KXRD_CHANGED);
    m_list->DeleteAllItems();
    m_held.RemoveAll();   // after the rows, which point into it

    bool bAnySearching = false;
    bool bAnyHeader = false;
    const int nExclusive = m_pOwner->GetExclusiveCategory();
    for (int n = 0; n < m_pOwner->m_categories.GetCount(); n++)
    {
        if (nExclusive != -1 && nExclusive != n)
            continue;
        bool bSearching = false;
        bool bHeader = false;
        bAnyRows |= AddCategory(n, bSearching, bHeader);
        bAnySearching |= bSearching;
        bAnyHeader |= bHeader;
    }
    // While this is true, ProcessKey fills the list again before it acts on a key that the popup
    // wants.
    m_bSearching = bAnySearching;
    // This header does not count as a row for bAnyRows. It is seen only when a category that shows
    // itself while empty has added no header.
    if (bAnySearching && m_list->GetRowCount() == 0)
        AddHeader(Translate(L"Searching..."), false);
    // Below headers the results are one level down. Without them the row that opens to all results
    // is at the top level and needs its button there.
    m_list->m_bIndentLeaves = bAnyHeader;
    m_list->m_bTopLevelButtons = !bAnyHeader;
    // Opened before scrolling: the position was taken with these rows open and could lie beyond
    // the end of a shorter list.
    for (const KxString& path : opened)
        m_list->ExpandItem(m_list->FindItemByPathText(path, L"\\"));
    m_list->SetScrollPos(-1, nScroll);
    // The first row is chosen only if no selection was carried over, so late results do not take
    // the user's choice away.
    if (selected.IsEmpty() && m_pOwner->SelectFirstRow())
        m_list->SelectFirstItem(KXRS_SELECT);
    m_list->SetAutoExpand(false);   // a row that was closed stays so
    m_list->SelectItemByPath(selected, false, KXRS_SELECT, false);
    m_list->SetAutoExpand(true);
    return true;
}
