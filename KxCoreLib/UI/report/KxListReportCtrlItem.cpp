/*
 * Draws a list row cell by cell and answers questions about its text, height and part rectangles
 * with help from the list that owns it. The list is reached through m_pData. Draw first lets the
 * control customize the row as a whole, paints the background and the column lines, and then
 * customizes and paints the cells from left to right. The row can be flagged KXRI_GONE while the
 * control customizes, so the flag is tested after each such call and before more of the row is
 * drawn.
 */
#include "KxCoreLib/UI/report/KxListReportCtrlItem.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"
#include "KxCoreLib/UI/report/KxListReportCtrlCell.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <climits>

static constexpr int INSERT_MARK_HEIGHT = 2;   // pixels

// Rows of a list are made by lists only.
static KxListReportCtrl* GetCtrl(KxReportCtrlData* pData)
{
    // The cast is unchecked: a row created with the data of anything but a list would be undefined
    // behaviour here.
    return static_cast<KxListReportCtrl*>(pData);
}

void KxListReportCtrlItem::Release()
{
    GetCtrl(m_pData)->ReleaseRow(this);
}

void KxListReportCtrlItem::GetText(KxString& text, int nColumn)
{
    KxReportCtrlItem::GetText(text, nColumn);
    // A text of the row's own wins. A row flagged as gone does not ask, since the request needs
    // its index in the list.
    if (text.IsEmpty() && !HasFlag(KXRI_GONE))
        GetCtrl(m_pData)->GetVirtualItemText(GetCtrl(m_pData)->GetItemIndex(this), nColumn, text, this);
}

int KxListReportCtrlItem::GetHeight()
{
    const int nHeight = KxReportCtrlItem::GetHeight();
    const IKxImage* pImages = nHeight > 0 ? GetCtrl(m_pData)->GetImageList() : nullptr;
    // The images need 2 scaled pixels more than their height: at scale 1 a 16 pixel image turns a
    // row of 15 into one of 18. A row without height skips this and stays without.
    return pImages ? std::max(nHeight, const_cast<IKxImage*>(pImages)->GetHeight() + ScaleForDPI(2)) : nHeight;
}

KxRect KxListReportCtrlItem::GetCheckRect(KxReportCtrl* pCtrl, CLayoutHelper& /*layout*/)
{
    return pCtrl->HasCheckBoxes() ? GetCtrl(m_pData)->GetCheckRect(this) : KxRect{};
}

KxRect KxListReportCtrlItem::GetImagesRect(CLayoutHelper& /*layout*/)
{
    return m_aImages.IsEmpty() ? KxRect{} : GetCtrl(m_pData)->GetIconsRect(this);
}

bool KxListReportCtrlItem::Draw(const KxReportCtrlDrawInfo& info, CGDIBuffer* pBuffer)
{
    KxListReportCtrl* pCtrl = GetCtrl(m_pData);
    IKxImage* pImage = pBuffer->GetImage();
    KxReportCtrlPartRects parts;
    if (info.m_nPass != 1 || !pImage || !GetPartRects(pCtrl, parts) || parts.row.IsEmpty())
        return false;
    // No row looks hot while an insert mark is shown.
    const bool bHot =
        info.m_bPointerOver && parts.row.Contains(info.m_pointerInControl) && pCtrl->m_insertMark.m_nRow == -1;
    KxItemState state;
    state.m_bSelected = pCtrl->IsItemShownSelected(this);
    state.m_bFocused = pCtrl->HasFocusForDrawing();
    state.m_bHot = bHot;
    state.m_bDisabled = info.m_bDisabled || HasFlag(KXRI_GRAYED);
    // Column -1 stands for the whole row.
    KxListReportCtrl::CCell cell(pCtrl, this, -1);
    pCtrl->CustomizeCell(cell);
    if (HasFlag(KXRI_GONE))
        return true;
    if (cell.m_bHighlight && !state.m_bSelected)
        pBuffer->FillSolidRect(parts.selection, pCtrl->m_colors.GetItemBackgroundColor(&cell, state));
    else
        DrawSelection(pCtrl, pBuffer, parts.selection, state);
    pCtrl->DrawColumnLines(pImage, parts.row.GetTopLeft(), {parts.row.right, parts.row.bottom});
    // Taken before the loop resets the cell, so a text colour set for the whole row is handed to
    // each of its cells.
    const uint32_t nColor = pCtrl->m_colors.GetTextColor(&cell, state);

    KxArray<KxRect> rects;
    pCtrl->GetItemCellRects(this, rects);
    const KxRect clip = pBuffer->GetBounds();
    for (int n = 0; n < rects.GetCount() && !HasFlag(KXRI_GONE); n++)
    {
        KxRect rect = rects[n];
        if (n == 0)
            rect.left += m_rcItem.left;   // its indent
        int nClipLeft = INT_MIN;
        pCtrl->GetColumnClipLeft(n, nClipLeft);
        // Only the clip is narrowed. The cell keeps its full rectangle, so its contents stay in
        // place when its left part is covered.
        const KxRect visible =
            clip.GetIntersection({std::max(nClipLeft, rect.left), rect.top, rect.right, rect.bottom});
        if (rect.IsEmpty() || visible.IsEmpty())
            continue;
        pImage->SetClip(visible, 1);
        cell.Reset(m_nIndex, n);
        cell.m_pBuffer = pBuffer;
        cell.m_rect = rect;
        cell.m_point = info.m_pointerInControl;
        cell.m_bHot = bHot && rect.Contains(info.m_pointerInControl);
        pCtrl->CustomizeCell(cell);
        if (!HasFlag(KXRI_GONE))
            cell.Draw(this, nColor);
    }
    // The clip of the last cell would otherwise cut off the insert mark.
    pImage->SetClip(clip, 1);
    DrawInsertMark(pCtrl, pBuffer, parts.row);
    return true;
}

void KxListReportCtrlItem::DrawInsertMark(KxListReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& row)
{
    const KxReportInsertMark& mark = pCtrl->m_insertMark;
    // A mark belongs to the top of the row with its number. One past the end has no such row, so
    // the last row draws it at its bottom: with 5 rows, mark 5 is drawn by row 4.
    const bool bBelow = mark.m_nRow == m_nIndex + 1 && !GetNext();
    if (mark.m_nRow == -1 || (mark.m_nRow != m_nIndex && !bBelow))
        return;
    const int nTop = bBelow ? row.bottom - INSERT_MARK_HEIGHT : row.top;
    pBuffer->FillSolidRect({row.left + mark.m_nOffset, nTop, row.right, nTop + INSERT_MARK_HEIGHT}, mark.m_nColor);
}
