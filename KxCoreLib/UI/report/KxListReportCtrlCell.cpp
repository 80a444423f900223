/*
 * Works out where the images, icons and text of one list cell lie, and answers measuring, hit
 * tests, cursor and link questions from that. A cell record is built for one question and then
 * dropped: MakeCell gives it rectangle and pointer, CustomizeCell changes it, and the answer is
 * read from the result. LayOut alone decides the positions, so that drawing, hit tests and text
 * rectangles agree. MeasureCell sets no rectangle, since it asks what width a cell would like.
 */
#include "KxCoreLib/UI/report/KxListReportCtrlCell.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxIconService.h"
#include "interfaces/IKxImage.h"

#include <algorithm>

// What measuring adds, in pixels.
static constexpr int PROGRESS_WIDTH = 80;
static constexpr int SORT_MARK_WIDTH = 24;
static constexpr int CELL_MARGIN = 10;

static constexpr int TEXT_INDENT = 5;   // at scale 1

static constexpr int MOST_CHARACTERS = 2000;   // that are shown

// The record

KxListReportCtrl::CCell::CCell(KxListReportCtrl* pCtrl, int nRow, int nColumn)
    : CCell(pCtrl, pCtrl->GetItemAt(nRow), nColumn)
{
    m_nRow = nRow;
}

KxListReportCtrl::CCell::CCell(KxListReportCtrl* pCtrl, KxReportCtrlItem* pItem, int nColumn)
    : m_pCtrl(pCtrl), m_pItem(pItem), m_nColumn(nColumn)
{
    m_nRow = pCtrl->GetItemIndex(pItem);
}

// Replaces the whole record: rectangle, pointer, buffer, text and font fall back to their
// defaults, and the caller has to set them again.
void KxListReportCtrl::CCell::Reset(int nRow, int nColumn)
{
    *this = nRow == m_nRow ? CCell(m_pCtrl, m_pItem, nColumn) : CCell(m_pCtrl, nRow, nColumn);
}

void KxListReportCtrl::CCell::GetText(KxString& text)
{
    text = m_bHasText ? m_text : m_pCtrl->GetItemText(m_pItem, m_nColumn);
}

void KxListReportCtrl::CCell::GetShownText(KxString& text)
{
    GetText(text);
    // Cut before translating, so the translator gets at most 2000 characters, while its result may
    // be longer.
    text = text.Left(MOST_CHARACTERS);
    if (m_pCtrl->m_bTranslateTexts)
        TranslateStringEx(text, 0);
}

// A font made from the cell's own descriptor is released when the last holder lets go, so the
// result must be kept while its raw pointer is in use.
std::shared_ptr<IKxFont> KxListReportCtrl::CCell::GetShownFont(IKxFont* pOther)
{
    IKxFontManager* pFonts = m_pFont ? KxImageApp::GetFontManager() : nullptr;
    if (IKxFont* pOwn = pFonts ? pFonts->CreateFromDescriptor(m_pFont.get()) : nullptr)
        return {pOwn, [](IKxFont* p) { p->Release(); }};
    return {std::shared_ptr<void>(), pOther};   // which stays its owner's
}

KxFontDescriptor* KxListReportCtrl::CCell::GetFont(bool bCreate)
{
    if (!m_pFont && bCreate)
    {
        // Starts with the control's font, so a caller can change one property and keep the rest.
        m_pFont = std::make_shared<KxFontDescriptor>();
        if (IKxFont* pFont = m_pCtrl->GetItemFont())
            pFont->GetDescriptor(m_pFont.get());
    }
    return m_pFont.get();
}

void KxListReportCtrl::CCell::SetStateImage(IKxImage* pStrip, int nIndex, int nAlpha, int nAlignment, bool bClickable,
                                            int nFrames)
{
    m_pStateStrip = pStrip;
    m_nStateIndex = nIndex;
    m_nStateAlpha = nAlpha;
    m_nStateAlignment = nAlignment;
    m_bStateHighlight = bClickable && m_bHot;
    m_nStateFrames = nFrames;
}

// A size in m_stateSize wins if neither side is 0. Otherwise one frame of the strip counts: 64 by
// 16 with 4 frames gives 16 by 16.
KxSize KxListReportCtrl::CCell::GetStateImageSize(bool bWithGap)
{
    KxSize size = m_stateSize;
    if (size.cx == 0 || size.cy == 0)
        size = m_pStateStrip
                   ? KxSize{m_pStateStrip->GetWidth() / std::max(m_nStateFrames, 1), m_pStateStrip->GetHeight()}
               : m_nStateIndex >= 0 ? KxSize{ScaleForDPI(16), ScaleForDPI(16)}
                                    : KxSize{};
    if (bWithGap && size.cx > 0)
        size.cx += ScaleForDPI(4);
    return size;
}

// With nSteps of 1 or more, nSteps is the width of a step in pixels: 40 pixels in, steps of 16 and
// nMin 1 give 40 / 16 + 1 = 3. Below 1 the width is spread over the range: 50 of 200 pixels from 0
// to 100 give 25.
int KxListReportCtrl::CCell::GetValueAtPoint(int nSteps, int nMin, int nMax, int nMargin, int nFallback, int nNotHot)
{
    if (!m_bHot)
        return nNotHot;
    const int x = m_point.x - m_rect.left - nMargin;
    const int nWidth = m_rect.GetWidth() - 2 * nMargin;
    // A point left of the margin has to be caught here: division rounds toward zero, so -5 / 16
    // would count as the first step.
    if (x < 0 || (nSteps < 1 && nWidth <= 0))
        return nFallback;
    const int nValue =
        nSteps < 1 ? int(float(x) / float(nWidth) * float(nMax - nMin) + float(nMin)) : x / nSteps + nMin;
    return nValue >= nMin && nValue <= nMax ? nValue : nFallback;
}

// pIconIndex is written only when the icons are hit, which lets a caller tell them from state and
// image.
bool KxListReportCtrl::CCell::HitTestParts(bool bState, bool bImage, bool bIcons, int* pIconIndex)
{
    if (!m_bHot)
        return false;
    const CParts parts = LayOut();
    if (bIcons && parts.icons.Contains(m_point))
    {
        *pIconIndex = (m_point.x - parts.icons.left) / parts.icons.GetHeight();
        return true;
    }
    return (bState && parts.state.Contains(m_point)) || (bImage && parts.image.Contains(m_point));
}

// Layout

KxRect KxListReportCtrl::CCell::LayOutRowImage()
{
    const bool bHasImages = m_pCellImage || m_pCtrl->m_pRowImageList || m_pCtrl->GetImage(IMAGE_ROWS);
    if (m_pCtrl->m_bRowImages && bHasImages)
    {
        KxRect row;
        if (!m_pCtrl->GetRowRect(m_nRow, &row, 1))
            return {};
        const int nSize = std::min(row.GetWidth(), row.GetHeight());
        // The first column may have been moved.
        return CLayoutHelper(row.GetMoved({m_rect.left - row.left, 0})).GetCenteredRect(nSize, nSize);
    }
    IKxImage* pChecks = m_nRow >= 0 ? m_pCtrl->GetImage(IMAGE_CHECKS) : nullptr;
    if (!pChecks)
        return {};
    CLayoutHelper layout(m_rect);
    layout.IndentLeft(ScaleForDPI(2));
    return layout.TakeFromLeft(pChecks->GetHeight(), pChecks->GetHeight(), 0, true);
}

// The icons of a row stand in its first column, with room for as many as any row has.
KxSize KxListReportCtrl::CCell::GetIconsSize()
{
    if (m_pIconStrip)
        return {m_pIconStrip->GetWidth(), m_pIconStrip->GetHeight()};
    const bool bHasIcons = m_nColumn == 0 && m_pItem && !m_pItem->m_aImages.IsEmpty();
    IKxIconService* pService = bHasIcons ? KxTools::GetIconService() : nullptr;
    IKxImage* pSource = pService ? pService->GetImage() : nullptr;
    if (!pSource)
        return {};
    if (m_pCtrl->m_nMaxItemIcons == -1)
        m_pCtrl->m_nMaxItemIcons = m_pCtrl->GetMaxItemIcons();
    // Sized by the fullest row, so that texts beside icons line up: 3 icons of 16 at scale 1 need
    // 3 * 18 - 2 = 52. A row without icons reserves nothing.
    const int nSize = pSource->GetHeight();
    return {m_pCtrl->m_nMaxItemIcons * (nSize + ScaleForDPI(ICON_GAP)) - ScaleForDPI(ICON_GAP), nSize};
}

// What check box, image and icons of the row take from the first column.
int KxListReportCtrl::CCell::GetRowImagesWidth()
{
    // Lays out a copy in a huge cell at 0 and reads where the text begins. The state image is left
    // out because MeasureCell adds it itself. Text must be allowed, or its rectangle would be
    // empty and the result negative.
    CCell cell = *this;
    cell.m_rect = {0, 0, INT16_MAX, INT16_MAX};
    cell.m_nStateIndex = -1;
    cell.m_bNoText = false;
    return cell.LayOut().text.left - ScaleForDPI(TEXT_INDENT);
}

// Each part takes its share of what the earlier ones have left. An empty rectangle means that the
// part is not shown.
KxListReportCtrl::CCell::CParts KxListReportCtrl::CCell::LayOut()
{
    CParts parts;
    CLayoutHelper layout(m_rect);
    if (!m_bPlain && m_nColumn == 0)
    {
        parts.image = LayOutRowImage();
        if (!parts.image.IsEmpty())
            layout.IndentLeft(parts.image.GetWidth() + ScaleForDPI(3));
    }
    // With neither a strip of its own nor row images the state gets no room, so DrawImages can
    // count on having one.
    const bool bHasStrip = m_pStateStrip || m_pCtrl->m_pRowImageList || m_pCtrl->GetImage(IMAGE_ROWS);
    if (!m_bPlain && m_nStateIndex >= 0 && bHasStrip)
    {
        const KxSize size = GetStateImageSize(false);
        const int nGap = ScaleForDPI(2);
        layout.IndentHorizontal(nGap);
        if (m_nStateAlignment == STATE_LEFT)
            parts.state = layout.TakeFromLeft(size.cx, size.cy, nGap, true);
        else if (m_nStateAlignment == STATE_RIGHT)
            parts.state = layout.TakeFromRight(size.cx, size.cy, nGap, true);
        else
            parts.state = layout.GetCenteredRect(size.cx, size.cy);
    }
    const KxSize icons = m_bPlain ? KxSize{} : GetIconsSize();
    if (icons.cx > 0)
    {
        layout.IndentLeft(ScaleForDPI(4));
        parts.icons = layout.TakeFromLeft(icons.cx, icons.cy, ScaleForDPI(2), true);
    }
    layout.Indent(ScaleForDPI(TEXT_INDENT), 0, ScaleForDPI(3), 0);
    if (!m_bNoText && !layout.GetRemainingRect().IsEmpty())
        parts.text = layout.GetRemainingRect();
    return parts;
}

// pTruncated stays untouched when there is no room or no text, so the caller has to preset it.
KxRect KxListReportCtrl::CCell::GetTextRect(IKxFont* pFont, bool* pTruncated)
{
    const CParts parts = LayOut();
    KxString text;
    GetShownText(text);
    if (parts.text.IsEmpty() || text.IsEmpty())
        return {};
    const KxSize size =
        GetTextSize(text, GetShownFont(pFont).get(), KX_TEXT_ONE_LINE | KX_TEXT_PLAIN, parts.text.GetWidth());
    if (pTruncated)
        *pTruncated = size.cx >= parts.text.GetWidth();
    // At scale 1 a text 13 high in a cell of 20 starts (20 - 13 + 1) / 2 = 4 down; a taller one
    // starts at the top.
    const int nTop = parts.text.top + std::max(0, (parts.text.GetHeight() - size.cy + ScaleForDPI(1)) / 2);
    return KxRect::At({parts.text.left, nTop}, {std::min(size.cx, parts.text.GetWidth()), size.cy});
}

bool KxListReportCtrl::CCell::IsPointOverText()
{
    return m_bHot && GetTextRect(m_pCtrl->GetItemFont(), nullptr).Contains(m_point);
}

// Call it after text, font and images are set, for the hit test uses them all. Off the text it
// sets the cursor back to 0.
bool KxListReportCtrl::CCell::MakeLink()
{
    m_bLink = IsPointOverText();
    m_nCursor = m_bLink ? int(CURSOR_HAND) : 0;
    if (m_bLink)
        m_nTextFlags |= int(KX_TEXT_UNDERLINE);
    return true;
}

// What the list asks of its cells

KxListReportCtrl::CCell KxListReportCtrl::MakeCell(KxReportCtrlItem* pItem, int nColumn, const KxPoint* pPoint)
{
    CCell cell(this, pItem, nColumn);
    // Rectangle and pointer come before CustomizeCell, which may need them for MakeLink or
    // GetValueAtPoint.
    cell.m_rect = GetCellRect(pItem, nColumn);
    cell.m_bHot = pPoint != nullptr;
    if (pPoint)
        cell.m_point = *pPoint;
    CustomizeCell(cell);
    return cell;
}

int KxListReportCtrl::OnGetCursor(const KxPoint& point)
{
    int nColumn = 0;
    KxReportCtrlItem* pItem = ItemFromPoint(point, &nColumn);
    const int nCursor = pItem ? MakeCell(pItem, nColumn, &point).m_nCursor : 0;
    return nCursor != 0 ? nCursor : KxColumnReportCtrl::OnGetCursor(point);
}

bool KxListReportCtrl::OnItemHover(KxReportCtrlItem* pItem, int nColumn, const KxPoint& point)
{
    return MakeCell(pItem, nColumn, &point).m_bLink;
}

KxRect KxListReportCtrl::GetCellTextRect(KxReportCtrlItem* pItem, int nColumn, bool* pTruncated)
{
    return pItem ? MakeCell(pItem, nColumn, nullptr).GetTextRect(GetItemFont(), pTruncated) : KxRect{};
}

KxRect KxListReportCtrl::GetIconsRect(KxReportCtrlItem* pItem)
{
    return MakeCell(pItem, 0, nullptr).LayOut().icons;
}

KxRect KxListReportCtrl::GetCheckRect(KxReportCtrlItem* pItem)
{
    return m_bRowImages ? KxRect{} : MakeCell(pItem, 0, nullptr).LayOut().image;
}

bool KxListReportCtrl::CanStartLasso(const KxPoint& point)
{
    if (!KxColumnReportCtrl::CanStartLasso(point))
        return false;
    int nColumn = 0;
    // Without the left button down the item stays null, and the text rectangle tested below is
    // empty.
    KxReportCtrlItem* pItem = IsKeyDown(KEY_LEFT_BUTTON) ? ItemFromPoint(point, &nColumn) : nullptr;
    return !GetCellTextRect(pItem, nColumn, nullptr).Contains(point);   // a text is dragged
}

// Gives -1 when there is neither text, state image nor progress bar. At scale 1 a text of 100, a
// state image of 16 and a sort mark give 100 + 20 + 24 + 10 = 154, plus the row's images.
int KxListReportCtrl::MeasureCell(int nColumn, KxReportCtrlItem* pItem, IKxFont* pFont)
{
    CCell cell(this, pItem, nColumn);
    // The cell is not hot and its rectangle is empty here, so CustomizeCell must not rely on
    // either.
    CustomizeCell(cell);
    KxString text;
    if (!cell.m_bNoText)
        cell.GetShownText(text);
    const int nState = cell.GetStateImageSize(true).cx;
    if (text.IsEmpty() && nState <= 0 && cell.m_nProgress < 0)
        return -1;
    const std::shared_ptr<IKxFont> pShown = cell.GetShownFont(pFont);
    int nWidth = std::max(nState, 0);
    if (!text.IsEmpty())
        nWidth += GetTextSize(text, pShown.get(), KX_TEXT_ONE_LINE | KX_TEXT_PLAIN).cx;
    if (cell.m_nProgress >= 0)
        nWidth += PROGRESS_WIDTH;
    int nRank = -1;
    bool bAscending = true;
    if (GetColumnSortState(nColumn, &nRank, &bAscending) && nRank >= 0 && nRank <= 3)
        nWidth += ScaleForDPI(SORT_MARK_WIDTH);
    return nWidth + cell.GetRowImagesWidth() + CELL_MARGIN;
}
