/*
 * Paints the bar of headings into a buffer: the ground first, then the columns that meet the
 * buffer, the empty rest at the right, and on top the picture of a dragged column. OnDraw picks
 * the one column that looks hot or pressed from the pointer and from the press, size and drag
 * indexes that the input handlers leave in the object. DrawColumn serves both the live headings
 * and the dragged picture; it draws the sort mark before the text, so that the text ends where the
 * mark begins. A live paint also stores the rectangle of the text in the column, where the tooltip
 * looks for it later.
 */
#include "KxCoreLib/UI/report/KxReportCtrlHeader.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>
#include <climits>

static constexpr int DRAGGED_OPACITY = 220;
static constexpr int RANK_FONT_PERCENT = 87;
static constexpr int MIN_WIDTH_FOR_MARK = 18;   // at scale 1

// Handed to DrawSkinPart as plain numbers, so the values matter and not only the names.
enum HeaderState
{
    STATE_NORMAL = 0,
    STATE_HOT = 1,
    STATE_PRESSED = 2
};

bool KxReportCtrlHeader::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    IKxImage* pImage = pBuffer->GetImage();
    if (!pImage)
        return true;
    pBuffer->FillSolidRect(rect, KxTools::GetColor(KX_COLOR_GROUND));
    // The divider is asked first, so that near an edge the column that a press would size lights
    // up.
    int nHot = rect.Contains(pointer) ? HitTestColumn(pointer, HIT_DIVIDER) : -1;
    if (nHot == -1 && rect.Contains(pointer))
        nHot = HitTestColumn(pointer, HIT_COLUMN);
    // What the user has begun outranks the pointer: a column that is sized, dragged or pressed
    // stays marked wherever the pointer goes.
    const int nActive = m_nResizeColumn != -1  ? m_nResizeColumn
                        : m_nDragColumn != -1  ? m_nDragColumn
                        : m_nPressColumn != -1 ? m_nPressColumn
                                               : nHot;
    // A press on a divider sets m_nPressColumn as well, so sizing must be ruled out here or the
    // column would look pressed.
    const int nActiveState = m_nResizeColumn == -1 && m_nPressColumn != -1 ? STATE_PRESSED : STATE_HOT;

    const KxRect clip = pBuffer->GetBounds();
    int nRight = rect.left;
    // Until a fixed column has been met, no left edge is below this value and nothing is clipped.
    int nFixedRight = INT_MIN;   // where scrolling columns begin
    for (int n = 0; n < GetCount(); n++)
    {
        const KxRect column = GetColumnRect(n);
        if (!pBuffer->IntersectsRect(column))
            continue;
        // A scrolling column that has slid under a fixed one is cut at that one's right edge. If
        // the fixed column ends at 120 and this one spans 90 to 200, only 120 to 200 is painted.
        if (m_arrColumns[n]->m_bFixed)
            nFixedRight = column.right;
        else if (nFixedRight > column.left)
            pImage->SetClip({std::max(clip.left, nFixedRight), clip.top, clip.right, clip.bottom}, 1);
        DrawColumn(pBuffer, n, column, n == nActive ? nActiveState : STATE_NORMAL, true);
        // Undone after the column, because the next one, the empty strip and the dragged picture
        // need the whole buffer.
        pImage->SetClip(clip, 1);
        nRight = std::max(nRight, column.right);
    }
    // Without columns nRight is still rect.left, so the strip fills the whole bar.
    if (nRight < rect.right)
        DrawSkinPart(pImage, {nRight, rect.top, rect.right, rect.bottom}, L"List", L"HeaderBar", STATE_NORMAL);
    if (m_nDragColumn != -1)
        DrawDraggedColumn(pBuffer, pointer);
    return true;
}

// A picture of the column hangs at the pointer.
void KxReportCtrlHeader::DrawDraggedColumn(CGDIBuffer* pBuffer, const KxPoint& pointer)
{
    const KxRect rect = GetColumnRect(m_nDragColumn);
    CGDIBuffer copy;
    // A failure here costs only the picture; the drag itself goes on.
    if (!copy.Create(rect.GetWidth(), rect.GetHeight(), {}))
        return;
    const KxRect bounds = KxRect::At({}, rect.GetSize());
    copy.FillSolidRect(bounds, KxTools::GetColor(KX_COLOR_GROUND));
    // Not live: these bounds start at 0,0 of the copy and must not replace the text rectangle that
    // belongs to the screen.
    DrawColumn(&copy, m_nDragColumn, bounds, STATE_HOT, false);
    copy.GetImage()->SetOpacity(DRAGGED_OPACITY);
    // Centred on the pointer across, but kept at the height of the bar: a column 100 wide with the
    // pointer at 300 spans 250 to 350.
    copy.GetImage()->Draw(pBuffer->GetImage(), KxRect::At({pointer.x - rect.GetWidth() / 2, rect.top}, rect.GetSize()),
                          0);
}

void KxReportCtrlHeader::DrawColumn(CGDIBuffer* pBuffer, int nIndex, const KxRect& rect, int nState, bool bLive)
{
    CColumn* pColumn = GetColumn(nIndex);
    IKxImage* pImage = pBuffer->GetImage();
    if (!pColumn || !pImage || rect.GetWidth() <= 0)
        return;
    DrawSkinPart(pImage, rect, L"List", L"HeaderBar", nState);
    const uint32_t nColor = KxTools::GetColor(KX_COLOR_CAPTION_TEXT);
    KxRect text{rect.left + ScaleForDPI(5), rect.top + ScaleForDPI(1), rect.right - ScaleForDPI(5),
                rect.bottom - ScaleForDPI(2)};
    // A rank of -1 stands for a column without a sort mark and fails the test below.
    int nRank = -1;
    bool bAscending = true;
    m_pOwner->GetColumnSortState(nIndex, &nRank, &bAscending);
    IKxSkinService* pSkin = KxTools::GetSkin();
    // The number of sort columns that get a mark, 4 without a skin. With 4, ranks 0 to 3 show as 1
    // to 4; with 1 there is nothing to tell apart, so the arrow stands without a number.
    const int nLevels = pSkin ? pSkin->GetInteger(L"List::HeaderBar", L"SortArrows", 4, false) : 4;
    if (nRank >= 0 && nRank < nLevels && rect.GetWidth() > ScaleForDPI(MIN_WIDTH_FOR_MARK))
        text.right = std::min(text.right, DrawSortMark(pBuffer, rect, nLevels == 1 ? -1 : nRank, bAscending, nColor));

    const uint32_t nAlignment = pColumn->m_nFormat == ALIGN_RIGHT    ? KX_TEXT_RIGHT
                                : pColumn->m_nFormat == ALIGN_CENTER ? KX_TEXT_CENTER
                                                                     : 0u;
    KxRect covered = text;
    pImage->DrawText(pColumn->m_strText, &covered, nColor, m_pOwner->GetItemFont(),
                     KX_TEXT_MIDDLE | KX_TEXT_ONE_LINE | KX_TEXT_PLAIN | nAlignment, -1);
    if (!bLive)
        return;
    pColumn->m_bShowTooltip = false;
    pColumn->m_rcText = covered;
}

// Answers with the mark's left edge. Without a rank there is only the arrow.
int KxReportCtrlHeader::DrawSortMark(CGDIBuffer* pBuffer, const KxRect& rect, int nRank, bool bAscending,
                                     uint32_t nColor)
{
    CLayoutHelper layout(rect);
    layout.IndentRight(ScaleForDPI(3));
    // The number takes its strip from the shared layout first and so stands to the right of the
    // arrow.
    if (nRank >= 0)
        DrawRank(pBuffer, layout, nRank, nColor);
    IKxSkinElement* pArrow = KxTools::GetSkinPart(L"List", L"HeaderBarArrow");
    if (pArrow)
    {
        const KxSize size = pArrow->GetSize();
        const KxRect place = layout.TakeFromRight(size.cx, size.cy, 0, true);
        pArrow->Draw(pBuffer->GetImage(), place, bAscending ? 0 : 1);
        return place.left;
    }
    // Without an arrow from the skin one is drawn from three lines. At scale 1 a bar 24 high gives
    // a shaft 14 high; if that runs from 5 to 19, ascending puts the tip at 5 with barbs down to
    // 9, descending at 19 with barbs up to 15.
    const KxRect place = layout.TakeFromRight(ScaleForDPI(8), rect.GetHeight() - ScaleForDPI(10), ScaleForDPI(2), true);
    const int nMiddle = (place.left + place.right) / 2;
    const int nTip = bAscending ? place.top : place.bottom;
    const int nBarb = bAscending ? nTip + ScaleForDPI(4) : nTip - ScaleForDPI(4);
    pBuffer->DrawLine(nMiddle, place.top, nMiddle, place.bottom, nColor);
    pBuffer->DrawLine(nMiddle, nTip, place.left, nBarb, nColor);
    pBuffer->DrawLine(nMiddle, nTip, place.right, nBarb, nColor);
    return place.left;
}

// Writes the rank counted from 1 in a smaller copy of the item font. If that font cannot be
// described it returns before it takes any room, and the arrow moves to the right edge. The font
// is made anew for the call and released at its end.
void KxReportCtrlHeader::DrawRank(CGDIBuffer* pBuffer, CLayoutHelper& layout, int nRank, uint32_t nColor)
{
    IKxFontManager* pFonts = KxImageApp::GetFontManager();
    IKxFont* pItemFont = m_pOwner->GetItemFont();
    KxFontDescriptor descriptor;
    if (!pFonts || !pItemFont || !pItemFont->GetDescriptor(&descriptor))
        return;
    descriptor.ScaleHeight(RANK_FONT_PERCENT);
    IKxFont* pFont = pFonts->CreateFromDescriptor(&descriptor);
    KxString text;
    text.SetNumberInt(nRank + 1);
    const int nWidth = pFonts->GetTextExtent(text, pFont, KX_TEXT_ONE_LINE, INT_MAX).cx;
    KxRect place = layout.TakeFromRight(nWidth, -1, ScaleForDPI(2));
    pBuffer->GetImage()->DrawText(text, &place, nColor, pFont, KX_TEXT_MIDDLE | KX_TEXT_ONE_LINE, -1);
    if (pFont)
        pFont->Release();
}
