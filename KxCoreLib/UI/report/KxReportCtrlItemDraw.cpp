/*
 * Finds where the parts of a row lie and paints them. GetPartRects starts with the row's rectangle
 * and lets button, check box, further images, main image and text take their share in that order,
 * so the size of an earlier part moves the later ones. Draw then paints background, button, check
 * box, image and text into these rectangles. Since the steps are virtual and may end with the item
 * deleted, KXRI_GONE is tested again between them.
 */
#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/UI/report/KxReportCtrl.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>

// Of buttons, check boxes and images, at scale 1.
static constexpr int PART_SIZE = 16;
static constexpr int PART_GAP = 4;
static constexpr int IMAGES_GAP = 2;

// Odd, so that there is a middle pixel with four on either side.
static constexpr int EXPAND_BOX_SIZE = 9;   // pixels, whatever the scale

bool KxReportCtrlItem::CanDrawInParallel()
{
    return true;
}

uint32_t KxReportCtrlItem::GetTextColor(KxReportCtrl* pCtrl, const KxItemState& state)
{
    const KxReportCtrlColors& colors = pCtrl->m_colors;
    // The order decides: a grayed row that is selected keeps the disabled color, and a selected
    // one under the pointer the selected color.
    if (state.m_bDisabled || HasFlag(KXRI_GRAYED))
        return colors.m_nDisabledText;
    if (state.m_bSelected)
        return colors.m_nSelectedText;
    return state.m_bHot ? colors.m_nHotText : colors.m_nText;
}

// Empty rectangles count like others: {0, 0, 0, 0} joined with {10, 10, 20, 20} gives {0, 0, 20,
// 20}.
void KxReportCtrlItem::UnionRect(KxRect& rect, const KxRect& other)
{
    rect = {std::min(rect.left, other.left), std::min(rect.top, other.top), std::max(rect.right, other.right),
            std::max(rect.bottom, other.bottom)};
}

// Where the parts are

bool KxReportCtrlItem::GetPartRects(KxReportCtrl* pCtrl, KxReportCtrlPartRects& parts)
{
    parts.row = parts.selection = pCtrl->GetShownRect(this);
    // The selection of an indented row starts at the left edge of the view, not at the indent.
    // Tiles keep to their own rectangle. The view is asked for without a new layout, as this runs
    // while painting.
    if (m_nColumn == 0 && !SharesRow())
        parts.selection.left = pCtrl->GetViewRect(false).left;
    CLayoutHelper layout(parts.row);
    layout.Indent(ScaleForDPI(4), ScaleForDPI(2), ScaleForDPI(4), ScaleForDPI(2));
    TakeButton(pCtrl, layout, parts);
    parts.check = GetCheckRect(pCtrl, layout);
    parts.images = GetImagesRect(layout);
    return GetImageAndTextRects(pCtrl, layout, parts) && !HasFlag(KXRI_GONE);
}

void KxReportCtrlItem::TakeButton(KxReportCtrl* pCtrl, CLayoutHelper& layout, KxReportCtrlPartRects& parts)
{
    const bool bTopLevel = m_pData->IsTopLevelItem(this);
    // Without top-level buttons nothing is taken, not even the space that leaves would otherwise
    // leave free.
    if (bTopLevel && !pCtrl->m_bTopLevelButtons)
        return;
    // Where children are indented narrowly, the button moves to the right end of the row.
    const bool bAtRight = bTopLevel ? pCtrl->m_bNarrowIndentTop : pCtrl->m_bNarrowIndentDeep;
    const int nSize = ScaleForDPI(PART_SIZE);
    if (GetChildCount() > 0 || HasFlag(KXRI_HASCHILDREN))
        parts.button = bAtRight ? layout.TakeFromRight(nSize, -1, GetButtonGap(), !SharesRow())
                                : layout.TakeFromLeft(nSize, -1, GetButtonGap(), !SharesRow());
    else if (!SharesRow() && pCtrl->m_bIndentLeaves && bAtRight)
        layout.IndentRight(nSize + GetButtonGap());
    else if (!SharesRow() && pCtrl->m_bIndentLeaves)
        layout.IndentLeft(nSize + GetButtonGap());
}

KxRect KxReportCtrlItem::GetCheckRect(KxReportCtrl* pCtrl, CLayoutHelper& layout)
{
    // The space depends on the control and not on the item, so either all rows that use this
    // method have a box or none has. Nothing is taken from the layout in the other case.
    if (!pCtrl->HasCheckBoxes())
        return {};
    const int nSize = ScaleForDPI(PART_SIZE);
    return layout.TakeFromLeft(nSize, nSize, ScaleForDPI(PART_GAP), true);
}

KxRect KxReportCtrlItem::GetImagesRect(CLayoutHelper& layout)
{
    const int nCount = m_aImages.GetCount();
    // Needed for the width below: with no images the gaps would make it negative. Three images
    // take 3 * 16 + 2 * 2 = 52 at scale 1.
    if (nCount == 0)
        return {};
    const int nSize = ScaleForDPI(PART_SIZE);
    return layout.TakeFromLeft(nCount * nSize + (nCount - 1) * ScaleForDPI(IMAGES_GAP), nSize, ScaleForDPI(PART_GAP),
                               true);
}

bool KxReportCtrlItem::GetImageAndTextRects(KxReportCtrl* pCtrl, CLayoutHelper& layout, KxReportCtrlPartRects& parts)
{
    const int nSize = ScaleForDPI(PART_SIZE);
    if (!SharesRow())
    {
        // With m_bReserveImageSpace a row without an image gets the rectangle too, which keeps the
        // texts aligned. Draw then passes on an image number of -1.
        if (!HasFlag(KXRI_NOIMAGE) && (m_nImage >= 0 || pCtrl->m_bReserveImageSpace))
            parts.image = layout.TakeFromLeft(nSize, nSize, GetImageGap(), true);
        parts.text = layout.GetRemainingRect();
        return true;
    }
    // A tile has its image centered in the upper half, and the text gets what the split leaves.
    const CLayoutHelper top = layout.SplitTop(layout.GetHeightFraction(0.5, false), 0);
    const KxRect image = top.GetCenteredRect(nSize, nSize);
    // The button was taken before the image had a place; now it is brought to the same height as
    // the image.
    if (!parts.button.IsEmpty())
    {
        parts.button.top = image.top;
        parts.button.bottom = image.bottom;
    }
    if (m_nImage >= 0 && !HasFlag(KXRI_NOIMAGE))
        parts.image = image;
    parts.text = layout.GetRemainingRect();
    return true;
}

int KxReportCtrlItem::GetItemCursor()
{
    return 0;
}

// Painting

bool KxReportCtrlItem::Draw(const KxReportCtrlDrawInfo& info, CGDIBuffer* pBuffer)
{
    KxReportCtrl* pCtrl = info.m_pCtrl;
    KxReportCtrlPartRects parts;
    // Painting happens in pass 1 alone. False from GetPartRects also covers an item that was
    // deleted while its parts were being found.
    if (info.m_nPass != 1 || !GetPartRects(pCtrl, parts) || parts.row.IsEmpty())
        return false;
    KxItemState state;
    state.m_bSelected = pCtrl->IsItemShownSelected(this);
    state.m_bFocused = pCtrl->HasFocusForDrawing();
    state.m_bHot =
        info.m_bPointerOver && !HasFlag(KXRI_HIDDEN | KXRI_NOSELECT) && parts.row.Contains(info.m_pointerInControl);
    state.m_bDisabled = info.m_bDisabled || HasFlag(KXRI_GRAYED);

    // Called for unselected rows as well, since it paints the normal background too; it has to
    // come before the parts that lie on it.
    DrawSelection(pCtrl, pBuffer, parts.selection, state);
    if (!parts.button.IsEmpty())
        DrawExpandButton(pBuffer, parts.button);
    if (!HasFlag(KXRI_GONE))
        DrawCheck(pCtrl, pBuffer, parts.check);
    if (!parts.image.IsEmpty() && !HasFlag(KXRI_GONE))
        pCtrl->DrawImage(m_nImage, pBuffer, parts.image);
    if (!HasFlag(KXRI_GONE))
        DrawTextInItsFont(pCtrl, pBuffer, parts, GetTextColor(pCtrl, state));
    return true;
}

void KxReportCtrlItem::DrawTextInItsFont(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, KxReportCtrlPartRects& parts,
                                         uint32_t nColor)
{
    IKxFont* pFont = pCtrl->GetItemFont();
    KxFontDescriptor font;
    if (pFont)
        pFont->GetDescriptor(&font);
    // The key taken before AdjustFont is compared with the one after it, so a font is created only
    // if the description really changed.
    const uint64_t nKey = font.GetHashKey(false);
    AdjustFont(pCtrl, font);
    // Most rows leave the font alone.
    IKxFontManager* pFonts = font.GetHashKey(false) == nKey ? nullptr : KxImageApp::GetFontManager();
    IKxFont* pOwnFont = pFonts ? pFonts->CreateFromDescriptor(&font) : nullptr;
    // The control's font stands in if no own font could be created. Only the own one is released
    // below.
    if (!HasFlag(KXRI_GONE))
        DrawText(pCtrl, pBuffer, parts.text, parts.row, pOwnFont ? pOwnFont : pFont, nColor);
    if (pOwnFont)
        pOwnFont->Release();
}

void KxReportCtrlItem::DrawExpandButton(CGDIBuffer* pBuffer, const KxRect& rect)
{
    const bool bExpanded = HasFlag(KXRI_EXPANDED);
    const CLayoutHelper layout(rect);
    IKxSkinElement* pElement = KxTools::GetSkinPart(L"Tree", L"ExpandButton");
    if (pElement)
    {
        // A skin's button may be smaller than the space but is cut down to it if larger.
        const int nMax = ScaleForDPI(PART_SIZE);
        const KxSize size = pElement->GetSize();
        pElement->Draw(pBuffer->GetImage(), layout.GetCenteredRect(std::min(size.cx, nMax), std::min(size.cy, nMax)),
                       bExpanded);
        return;
    }
    const uint32_t nColor = KxTools::GetColor(KX_COLOR_EXPAND_BOX);
    const KxRect box = layout.GetCenteredRect(EXPAND_BOX_SIZE, EXPAND_BOX_SIZE);
    // For a box from 0 to 9 the middle is 4 and the lines run from 2 to 7. The horizontal one
    // alone is a minus; the vertical one makes it a plus.
    const KxPoint middle{(box.left + box.right) / 2, (box.top + box.bottom) / 2};
    pBuffer->Draw3dRect(box, nColor, nColor);
    pBuffer->DrawLine(box.left + 2, middle.y, box.right - 2, middle.y, nColor);
    if (!bExpanded)
        pBuffer->DrawLine(middle.x, box.top + 2, middle.x, box.bottom - 2, nColor);
}

bool KxReportCtrlItem::DrawSelection(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& rect,
                                     const KxItemState& state)
{
    const KxReportCtrlColors& colors = pCtrl->m_colors;
    KxItemColors itemColors;
    // Rows with KXRI_NOSELECT have no number and pass -1 here.
    itemColors.m_nNormal = colors.GetRowBackgroundColor(m_nIndex);
    itemColors.m_nSelected = colors.m_nSelectedBackground;
    itemColors.m_nHot = colors.m_nHotBackground;
    itemColors.m_nDisabled = colors.m_nDisabledBackground;
    return DrawSkinItemBackground(pBuffer->GetImage(), rect, state, itemColors, pCtrl->m_bTreeSkin ? L"Tree" : L"List",
                                  L"Selection", colors.m_bAlternateRows);
}

bool KxReportCtrlItem::DrawText(KxReportCtrl* /*pCtrl*/, CGDIBuffer* pBuffer, KxRect& text, const KxRect& /*row*/,
                                IKxFont* pFont, uint32_t nColor)
{
    // The text of column 0 is all that a basic row shows.
    KxString line;
    GetText(line, 0);
    IKxImage* pImage = pBuffer->GetImage();
    const uint32_t nFormat = KX_TEXT_MIDDLE | KX_TEXT_ONE_LINE | KX_TEXT_PLAIN;
    if (pImage)
        pImage->DrawText(line, &text, nColor, pFont, nFormat | (HasFlag(KXRI_CENTERTEXT) ? KX_TEXT_CENTER : 0u), -1);
    return true;
}

bool KxReportCtrlItem::DrawCheck(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& rect)
{
    if (!rect.IsEmpty())
        pCtrl->DrawCheckBox(GetCheckBits(), pBuffer, rect);
    return true;
}

bool KxReportCtrlItem::AdjustFont(KxReportCtrl* pCtrl, KxFontDescriptor& font)
{
    // Deeper rows keep the description unchanged and so are drawn in the control's own font.
    if (m_pData->IsTopLevelItem(this))
    {
        font.ScaleHeight(pCtrl->m_nTopLevelFontSizePercent);
        font.ScaleWeight(pCtrl->m_nTopLevelFontWeightPercent);
    }
    return true;
}
