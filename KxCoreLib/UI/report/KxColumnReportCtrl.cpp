/*
 * Puts columns with a header bar on the report control and answers questions about cells. The
 * header holds captions, widths and screen order, while the rows keep their texts by column index,
 * so inserting or deleting a column also shifts the row texts and the sort column. A layout fits
 * the columns, places the header above the rows and stores the total width before the base lays
 * out the rest. A click on a caption arrives in OnColumnClick and ends in a sort.
 */
#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"

#include <algorithm>
#include <climits>

KxColumnReportCtrl::KxColumnReportCtrl() = default;

KxColumnReportCtrl::~KxColumnReportCtrl() = default;

// The header

KxReportCtrlHeader* KxColumnReportCtrl::GetHeader(bool bCreate)
{
    // Made on first demand and then kept. The answer is null while it has no window, even if
    // m_pHeader is set, so a caller that needs a live header must test it.
    if (!m_pHeader && bCreate)
    {
        m_pHeader = std::make_unique<KxReportCtrlHeader>(this);
        AddControl(m_pHeader.get(), false);
    }
    return m_pHeader && m_pHeader->IsWindow() ? m_pHeader.get() : nullptr;
}

static int GetHeaderHeight(int nSpace)
{
    return GetTextSize(L"").cy + nSpace;
}

bool KxColumnReportCtrl::AdjustReportRect(CLayoutHelper& layout)
{
    KxReportCtrlHeader* pHeader = GetHeader(true);
    const KxSize size = GetClientRect().GetSize();
    // Columns are fitted again when the client width differs from that of the last layout, so
    // widths set since then survive a relayout at the same width. A change from 400x300 to 400x200
    // is stored but leaves the columns alone.
    if (size != m_lastClientSize)
    {
        const bool bWider = size.cx != m_lastClientSize.cx;
        m_lastClientSize = size;
        if (bWider)
            SizeColumnsToView(layout.GetRemainingRect().GetWidth());
    }
    KxRect place{};
    if (HasColumns() && m_bHeaderVisible)
        place = layout.TakeFromTop(GetHeaderHeight(6), -1, 0);
    // The strip for the header is gone from the room by now. The total width has to be current
    // before the base lays out, since GetMinItemWidth answers from it.
    const KxRect room = layout.GetRemainingRect();
    UpdateContentWidth(room.left, room.right, true);
    if (pHeader)
        KxScrollbarHelper::PlaceWindow(pHeader, place);
    return KxReportCtrlEx::AdjustReportRect(layout);
}

void KxColumnReportCtrl::SizeColumnsToView(int nWidth)
{
    // Widths stay as they are while the header is tracking and when GetAutoSizeMode answers -1, as
    // it does unless overridden.
    if (!HasColumns() || !m_pHeader || m_pHeader->IsTracking() || GetAutoSizeMode() == -1)
        return;
    m_bSizing = true;
    SizeColumns(0, -1, GetAutoSizeMode(), nWidth - GetVerticalBarWidth());
    m_bSizing = false;
}

int KxColumnReportCtrl::GetVerticalBarWidth()
{
    int nWidth = 0;
    int nHeight = 0;
    GetScrollbarThickness(&nWidth, &nHeight);
    return nWidth;
}

KxSize KxColumnReportCtrl::GetPreferredSize(const KxSizeQuery& query)
{
    KxSize size = KxReportCtrlEx::GetPreferredSize(query);
    if (m_bHeaderVisible)
        size.cy += GetHeaderHeight(ScaleForDPI(6, 1));
    return size;
}

void KxColumnReportCtrl::SetDataFlags(uint32_t nFlags)
{
    // Horizontal scrolling shifts the columns, so the captions have to be painted at the new
    // offset along with the rows.
    if ((nFlags & KXRD_SCROLLX) && m_pHeader)
        m_pHeader->Redraw();
    KxReportCtrlEx::SetDataFlags(nFlags);
}

// What the header asks and tells

bool KxColumnReportCtrl::GetColumnSortState(int nColumn, int* pRank, bool* pAscending)
{
    const bool bSorted = nColumn == GetSortColumn();
    *pRank = bSorted ? 0 : -1;
    *pAscending = !bSorted || IsSortAscending();
    return true;
}

bool KxColumnReportCtrl::IsColumnSizable(int /*nColumn*/)
{
    return true;
}

void KxColumnReportCtrl::OnColumnMoved(int /*nColumn*/, int /*nCount*/) {}

void KxColumnReportCtrl::OnColumnClick(int nColumn)
{
    if (nColumn < 0)
        return;
    // A new column starts ascending, and further clicks on it alternate between descending and
    // ascending. The new state is stored first, because the Sort below reads it back through
    // IsSortAscending.
    SetSortColumn(nColumn, nColumn != GetSortColumn() || !IsSortAscending());
    if (!m_bVirtualRows)   // else their owner sorts
        Sort(nullptr, true, nColumn, 1, IsSortAscending());
}

void KxColumnReportCtrl::OnColumnRightClick(int /*nColumn*/) {}

bool KxColumnReportCtrl::HasColumns()
{
    return true;
}

bool KxColumnReportCtrl::OnColumnsSized()
{
    return true;
}

bool KxColumnReportCtrl::CanSizeColumn(int /*nColumn*/)
{
    return true;
}

// Columns

int KxColumnReportCtrl::InsertColumn(int nIndex, const wchar_t* pText, int nAlignment, int nWidth)
{
    KxReportCtrlHeader* pHeader = GetHeader(true);
    if (!pHeader)
        return -1;
    KxReportCtrlHeader::CColumn* pColumn = new KxReportCtrlHeader::CColumn;
    pColumn->m_strText = pText;
    pColumn->m_nFormat = nAlignment;
    if (nWidth != -1)
        pColumn->m_nWidth = nWidth;
    // An open editor knows its cell by column index, which the insertion may shift, so its edit
    // ends first.
    EndEditIfActive();
    nIndex = pHeader->InsertColumn(pColumn, nIndex);
    // With three columns and an insertion at 1 the count is now 4: text 2 goes to 3, text 1 to 2,
    // and 1 is emptied for the new column. A sort by column 2 becomes one by 3.
    MoveTexts(GetColumnCount() - 1, nIndex);
    if (const int nSorted = GetSortColumn(); nSorted >= nIndex && nSorted < GetColumnCount() - 1)
        SetSortColumn(nSorted + 1, IsSortAscending());
    return nIndex;
}

void KxColumnReportCtrl::AddColumn(const KxString& text, int nAlignment, int nWidth)
{
    InsertColumn(GetColumnCount(), text, nAlignment, nWidth);
}

bool KxColumnReportCtrl::DeleteColumn(int nColumn)
{
    EndEditIfActive();
    if (!m_pHeader || !m_pHeader->DeleteColumn(nColumn))
        return false;
    // Deleting column 1 of four leaves a count of 3: text 2 goes to 1, text 3 to 2, and 3 is
    // emptied. A sort by a later column follows it down by one, and a sort by the deleted column
    // is dropped with -1.
    MoveTexts(nColumn, GetColumnCount());
    if (const int nSorted = GetSortColumn(); nSorted >= nColumn)
        SetSortColumn(nSorted > nColumn ? nSorted - 1 : -1, IsSortAscending());
    return true;
}

// The rows know their texts by the number of the column. Those up to the last one move by one place, which frees it.
void KxColumnReportCtrl::MoveTexts(int nFree, int nLast)
{
    const int nStep = nFree < nLast ? 1 : -1;
    KxString text;
    for (KxReportCtrlItem* p = m_bVirtualRows ? nullptr : GetFirstItem(); p && nFree != nLast; p = GetNextItem(p))
    {
        for (int n = nFree; n != nLast; n += nStep)
        {
            LookupItemText(p->m_pText, text, n + nStep);   // not what a derived list makes up
            StoreItemText(p->m_pText, text, n);
        }
        StoreItemText(p->m_pText, {}, nLast);
    }
}

bool KxColumnReportCtrl::DeleteAllColumns()
{
    return m_pHeader && m_pHeader->DeleteAllColumns();
}

KxString KxColumnReportCtrl::GetColumnText(int nColumn)
{
    const KxReportCtrlHeader::CColumn* pColumn = m_pHeader ? m_pHeader->GetColumn(nColumn) : nullptr;
    return pColumn ? pColumn->m_strText : KxString();
}

bool KxColumnReportCtrl::SetColumnText(int nColumn, const KxString& text)
{
    return m_pHeader && m_pHeader->SetColumnText(nColumn, text);
}

bool KxColumnReportCtrl::SetColumnWidth(int nColumn, int nWidth)
{
    return m_pHeader && m_pHeader->SetColumnWidth(nColumn, nWidth < 0 ? GetViewRect(true).GetWidth() : nWidth);
}

KxRect KxColumnReportCtrl::GetColumnRect(int nColumn, bool bScrolled, bool bInView)
{
    // A pending layout is done first, so a mere question about a rectangle can start one. Code
    // inside the layout asks the header directly, as UpdateContentWidth does.
    Relayout(false);
    return m_pHeader ? m_pHeader->GetColumnRect(nColumn, bScrolled, bInView) : KxRect{};
}

int KxColumnReportCtrl::GetColumnWidth(int nColumn)
{
    return GetColumnRect(nColumn, false, false).GetWidth();
}

bool KxColumnReportCtrl::GetColumnOrder(KxNumberArray<int>& columns)
{
    columns.RemoveAll();
    for (int n = 0; n < GetColumnCount(); n++)
        columns.Add(GetColumnAtPosition(n));
    return m_pHeader != nullptr;
}

int KxColumnReportCtrl::GetColumnPosition(int nColumn)
{
    return m_pHeader ? m_pHeader->GetColumnOrder(nColumn) : -1;
}

int KxColumnReportCtrl::GetColumnAtPosition(int nPosition)
{
    return m_pHeader ? m_pHeader->FindColumnByOrder(nPosition) : -1;
}

int KxColumnReportCtrl::GetColumnCount()
{
    return m_pHeader ? m_pHeader->GetCount() : 0;
}

bool KxColumnReportCtrl::MoveColumn(int nColumn, int nPosition, bool bNotify, bool bRemember)
{
    if (!m_pHeader)
        return false;
    // The place is noted before the move, since afterwards it would be the new one.
    // RestoreColumnPosition moves without remembering, so the noted place stays and can be used
    // again.
    if (bRemember)
        m_savedPositions.SetAt(nColumn, GetColumnPosition(nColumn));
    return m_pHeader->MoveColumn(nColumn, nPosition, bNotify);
}

bool KxColumnReportCtrl::RestoreColumnPosition(int nColumn)
{
    const auto* pSaved = m_savedPositions.Lookup(nColumn);
    return pSaved && MoveColumn(nColumn, pSaved->m_value);
}

// Cells

KxReportCtrlItem* KxColumnReportCtrl::HitTestItem(const KxPoint& point, int* pColumn, bool bSearchAll)
{
    KxReportCtrlItem* pItem = KxReportCtrlEx::HitTestItem(point, pColumn, bSearchAll);
    // The header counts from the left edge of the view, hence the subtraction. A negative answer
    // becomes 0, so a point that hits no column counts for index 0.
    if (pColumn && m_pHeader && HasColumns())
        *pColumn =
            std::max(m_pHeader->HitTestColumn(point - GetViewRect(true).GetTopLeft(), KxReportCtrlHeader::HIT_X), 0);
    return pItem;
}

void KxColumnReportCtrl::GetColumnClipLeft(int nColumn, int& nLeft)
{
    const KxReportCtrlHeader::CColumn* pColumn = m_pHeader ? m_pHeader->GetColumn(nColumn) : nullptr;
    if (!pColumn || pColumn->m_bFixed)
        return;
    KxPointerArray<KxReportCtrlHeader::CColumn> columns;
    m_pHeader->GetColumns(columns, true);
    // Stops at the first column that scrolls. Fixed columns ending at 40 and 100 raise nLeft to
    // 100, while a larger value passed in is kept, so the caller has to set a start.
    for (const KxReportCtrlHeader::CColumn* p : columns)
    {
        if (!p->m_bFixed)
            return;
        nLeft = std::max(nLeft, GetColumnRect(p->m_nIndex).right);
    }
}

KxRect KxColumnReportCtrl::GetCellRect(KxReportCtrlItem* pItem, int nColumn)
{
    KxRect rect = GetShownRect(pItem);
    const KxRect column = GetColumnRect(nColumn);
    if (rect.IsEmpty() || column.GetWidth() <= 0)
        return {};
    rect.left = column.left;
    rect.right = column.right;
    return rect;
}

bool KxColumnReportCtrl::GetItemCellRects(KxReportCtrlItem* pItem, KxArray<KxRect>& rects)
{
    rects.RemoveAll();
    const KxRect row = GetShownRect(pItem);
    const KxRect view = GetViewRect(true);
    for (int n = 0; n < GetColumnCount(); n++)
    {
        // Columns out of sight get an entry too, so that an index in rects is the column index.
        const KxRect column = GetColumnRect(n);
        const bool bInView = column.right > view.left && column.left < view.right && column.GetWidth() > 0;
        rects.Add(bInView ? KxRect{column.left, row.top, column.right, row.bottom} : KxRect{});
    }
    return true;
}

void KxColumnReportCtrl::AdjustItemInvalidateRect(KxRect& rect, int nColumn)
{
    const KxRect column = GetColumnRect(nColumn);
    rect.left = column.left;
    rect.right = column.right;
}

bool KxColumnReportCtrl::CanEditCell(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    return HasColumns() && nColumn >= 0 && nColumn < GetColumnCount() && KxReportCtrlEx::CanEditCell(items, nColumn);
}

KxRect KxColumnReportCtrl::GetEditRect(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    // With several rows the editor goes over the first one. The cell is in client coordinates and
    // PlaceEditor works in those of the content, so it is converted.
    KxRect rect = items.IsEmpty() ? KxRect{} : GetCellRect(items[0], nColumn);
    ViewToContent(rect);
    return rect;
}

bool KxColumnReportCtrl::DrawColumnLines(IKxImage* pImage, const KxPoint& topLeft, const KxPoint& bottomRight)
{
    if (!pImage || !pImage->HasImage() || !HasColumns() || !m_bGridLines)
        return false;
    for (int n = 0; n < GetColumnCount(); n++)
    {
        // INT_MIN lets each line through unless fixed columns raise the limit; then the lines
        // scrolled beneath them are left out. A column ending at 100 has its line at 99, its own
        // last pixel.
        int nClipLeft = INT_MIN;
        GetColumnClipLeft(n, nClipLeft);
        const int x = GetColumnRect(n).right - 1;
        if (x >= nClipLeft)
            pImage->DrawLine(x, topLeft.y - 1, x, bottomRight.y, m_colors.m_nGridLine, 255);
    }
    return true;
}

// Rows from arrays

static int GetOr(const KxNumberArray<int>* pNumbers, int nIndex, int nDefault)
{
    return pNumbers && nIndex < pNumbers->GetCount() ? (*pNumbers)[nIndex] : nDefault;
}

bool KxColumnReportCtrl::AddItems(const KxStringArray& texts, int nSelectIndex, const KxNumberArray<int>* pImages,
                                  const KxNumberArray<int>* pChecks, const KxNumberArray<int>* pGrayed)
{
    SetDataFlags(KXRD_CHANGED);
    // The rows are replaced, not added to. Without a column their texts would have no place, so
    // one with an empty caption is made.
    if (GetColumnCount() == 0)
        InsertColumn(0, L"", KxReportCtrlHeader::ALIGN_LEFT, -1);
    DeleteAllItems();
    for (int n = 0; n < texts.GetCount(); n++)
    {
        KxReportCtrlItem* pItem = AddItem(texts[n], nullptr, GetOr(pImages, n, -1), 0, KXRP_END);
        pItem->SetCheckBits(GetOr(pChecks, n, 0));
        if (GetOr(pGrayed, n, 0) != 0)
            pItem->m_nFlags |= KXRI_GRAYED;
    }
    if (nSelectIndex != -1)
        SetCurSel(nSelectIndex, true);
    return true;
}

int KxColumnReportCtrl::GetColumnTexts(KxStringArray& texts, int nColumn, bool bSkipEmpty, bool bSelectedOnly)
{
    texts.RemoveAll();
    const int nRows = GetRowCount();
    for (int n = 0; n < nRows; n++)
    {
        KxReportCtrlItem* pItem = GetItemAt(n);
        if (bSelectedOnly && !(pItem && pItem->HasFlag(KXRI_SELECTED)))
            continue;
        const KxString text = GetItemText(pItem, nColumn);
        if (!bSkipEmpty || !text.IsEmpty())
            texts.Add(text);
    }
    // Counts the rows looked at, not the texts: 10 rows with 3 selected give 3 texts and the
    // answer 10.
    return nRows;
}
