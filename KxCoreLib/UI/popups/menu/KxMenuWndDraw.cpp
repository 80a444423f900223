#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/popups/menu/IKxMenuChildWindow.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "interfaces/IKxFontManager.h"

#include <algorithm>
#include <cmath>

// Design pixels
static constexpr int ARROW_SIZE = 4;
static constexpr int BESIDE_LINE = 4;
static constexpr int BEFORE_TITLE_LINE = 8;
static constexpr int BESIDE_HIGHLIGHT = 3;
static constexpr int CHECK_INDENT = 6;
static constexpr int CHECK_SIZE = 8;

struct KxMenuWnd::CItemPaint
{
    CGDIBuffer* m_pBuffer;
    KxMenuLook& m_look;
    KxMenuItem* m_pItem;
    KxRect m_row;   // both as scrolled
    KxRect m_text;
    bool m_bOnPath;   // the current item or one that leads to it

    IKxImage* GetImage() const { return m_pBuffer->GetImage(); }
    uint32_t GetMarkColor() const { return m_bOnPath ? m_look.m_nSelectedText : m_look.m_nText; }
    uint32_t GetTextColor() const { return m_pItem->HasFlag(KXMI_DISABLED) ? m_look.m_nDisabledText : GetMarkColor(); }
};

bool KxMenuWnd::IsTransparent() const
{
    const IKxImage* pBack = GetManager().GetLook().m_pBackgroundImage.get();
    return m_pMenu->m_bTransparent && pBack;
}

void KxMenuWnd::DrawMenuBackground(IKxImage* pImage, const KxRect& rect)
{
    const KxMenuLook& look = GetManager().GetLook();
    IKxImage* pBack = look.m_pBackgroundImage.get();
    if (IsTransparent())
        pImage->FillRect(rect, 0, 0, 255);
    else
        pImage->FillRect(rect, look.m_nBackground, 255, 255);
    if (pBack)
        pBack->DrawItem(0, pImage, rect, 0, 0, 1.0);
    else
        pImage->Draw3dRect(rect, look.m_nBorder, look.m_nBorder, 255);
    if (IsTransparent() && m_pAreaImage)
        m_pAreaImage->Draw(pImage, rect, 0);
    if (pBack)
        pImage->SetAlpha(255, {});
}

bool KxMenuWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    IKxImage* pImage = pBuffer->GetImage();
    PlaceChildWindows(rect);   // after scrolling
    if (!IsWindow())
        return false;
    const KxRect clip = pImage->GetClip(1, 1);
    DrawMenuBackground(pImage, rect);

    const int nBand = m_bScrolling ? m_nArrowBand : 0;
    const KxRect items = clip.GetIntersection(rect.GetDeflated(0, nBand));
    if (!items.IsEmpty())
    {
        pImage->SetClip(items, 1);
        for (int n = 0; n < m_pMenu->m_aryItems.GetCount(); n++)
        {
            KxMenuItem* pItem = m_pMenu->m_aryItems[n];
            const KxPoint scrolled{0, -m_nScrollPos};
            const KxRect row = pItem->m_rcItem.GetMoved(scrolled);
            if (!pItem->HasFlag(KXMI_CHILD_WINDOW) && row.Intersects(items))
                DrawItem({pBuffer, GetManager().GetLook(), pItem, row, pItem->m_rcText.GetMoved(scrolled),
                          GetManager().IsItemOnCurrentPath(pItem)},
                         n);
        }
        pImage->SetClip(clip, 1);
    }
    if (m_bScrolling && GetManager().GetLook().m_bScrollArrows)
        DrawScrollArrows(pBuffer, rect);
    DrawControls(pBuffer, rect, pointer);
    return true;
}

// The parts of them that can be seen. The focus goes to a new one, which may end the menu.
void KxMenuWnd::PlaceChildWindows(const KxRect& client)
{
    const KxRect seen = client.GetDeflated(0, m_nVertMargin + (m_bScrolling ? m_nArrowBand : 0));
    for (int n = 0; IsWindow() && n < m_pMenu->m_aryItems.GetCount(); n++)
    {
        KxMenuItem* pItem = m_pMenu->m_aryItems[n];
        if (!pItem->HasFlag(KXMI_CHILD_WINDOW))
            continue;
        CreateItemControl(pItem);
        const KxRect text = pItem->m_rcText.GetMoved({0, -m_nScrollPos});
        if (pItem->m_wndChild.IsWindow())
            pItem->m_pChildWindow->SetRect(
                {text.left, std::max(text.top, seen.top), text.right, std::min(text.bottom, seen.bottom)});
    }
}

void KxMenuWnd::DrawItem(const CItemPaint& paint, int nIndex)
{
    if (paint.m_pItem->HasFlag(KXMI_SEPARATOR))
    {
        const int nMiddle = (paint.m_row.top + paint.m_row.bottom) / 2;
        const int nSpace = ScaleForDPI(BESIDE_LINE);
        if (paint.m_look.m_bSeparators)
            paint.m_pBuffer->DrawLine(paint.m_row.left + nSpace, nMiddle, paint.m_row.right - nSpace, nMiddle,
                                      paint.m_look.m_nSeparator);
    }
    else if (paint.m_pItem->HasFlag(KXMI_TITLE))
        DrawTitle(paint, nIndex);
    else
        DrawTexts(paint, nIndex);
    if (paint.m_pItem->m_pSubMenu && paint.m_look.m_bSubMenuArrows)
        DrawSubMenuArrow(paint);
    if (paint.m_pItem->HasFlag(KXMI_CHECKED) && !paint.m_look.m_bTextChecks)
        DrawItemCheck(paint);
}

void KxMenuWnd::DrawTitle(const CItemPaint& paint, int nIndex)
{
    KxString text;
    KxString shortcut;
    GetItemTexts(nIndex, text, shortcut, false);
    KxRect covered = paint.m_text;
    paint.GetImage()->DrawText(text, &covered, paint.m_look.m_nText, paint.m_look.GetTitleFont(),
                               KX_TEXT_MIDDLE | KX_TEXT_MNEMONICS | GetTextFormat(paint.m_pItem), -1);
    const int nMiddle = (paint.m_text.top + paint.m_text.bottom) / 2;
    paint.m_pBuffer->DrawLine(covered.right + ScaleForDPI(BEFORE_TITLE_LINE), nMiddle,
                              paint.m_row.right - ScaleForDPI(BESIDE_LINE), nMiddle, paint.m_look.m_nSeparator);
}

void KxMenuWnd::DrawTexts(const CItemPaint& paint, int nIndex)
{
    IKxImage* pImage = paint.GetImage();
    const int nIndent = ScaleForDPI(BESIDE_HIGHLIGHT);
    const KxRect area = paint.m_row.GetDeflated(nIndent, std::max(0, paint.m_look.m_nItemPadding - ScaleForDPI(2)));
    if (IKxImage* pPicture = (paint.m_bOnPath ? paint.m_look.m_pSelectedImage : paint.m_look.m_pItemImage).get())
        pPicture->DrawItem(paint.m_bOnPath ? paint.m_look.m_nSelectedState : paint.m_look.m_nItemState, pImage, area, 0,
                           0, 1.0);
    else if (paint.m_bOnPath)
        pImage->FillRect(area, paint.m_look.m_nSelection, 255, 255);

    KxString text;
    KxString shortcut;
    GetItemTexts(nIndex, text, shortcut, false);
    KxRect place = paint.m_text;
    if (!shortcut.IsEmpty())
        place.right = place.left + m_nShortcutX;
    pImage->DrawFadedText(text, place, paint.GetTextColor(), paint.m_look.m_pFont,
                          KX_TEXT_MIDDLE | KX_TEXT_MNEMONICS | GetTextFormat(paint.m_pItem), 255, -1);
    KxRect rest{place.right, place.top, paint.m_text.right, place.bottom};
    if (!shortcut.IsEmpty())
        pImage->DrawText(shortcut, &rest, paint.GetTextColor(), paint.m_look.m_pFont, KX_TEXT_MIDDLE | KX_TEXT_PLAIN,
                         -1);
}

// Fills a shape with soft edges. The function tells how deep a point lies in it, below 0 outside.
template <class DEPTH>
static void DrawShape(IKxImage* pImage, const KxRect& area, uint32_t nColor, const DEPTH& getDepth)
{
    for (int y = area.top; y < area.bottom; y++)
        for (int x = area.left; x < area.right; x++)
            if (const double fCovered = std::min(getDepth(x + 0.5, y + 0.5) + 0.5, 1.0); fCovered > 0)
                pImage->DrawLine(x, y, x + 1, y, nColor, int(std::lround(255 * fCovered)));
}

void KxMenuWnd::DrawSubMenuArrow(const CItemPaint& paint)
{
    const int nSize = ScaleForDPI(ARROW_SIZE);
    const int nLeft = (2 * paint.m_row.right - m_nRightColumn - ScaleForDPI(5)) / 2 - ScaleForDPI(2);
    const int nMiddle = (paint.m_row.top + paint.m_row.bottom) / 2;
    DrawShape(paint.GetImage(), {nLeft, nMiddle - nSize, nLeft + nSize, nMiddle + nSize}, paint.GetMarkColor(),
              [&](double x, double y) { return (nLeft + nSize - x - std::abs(y - nMiddle)) * M_SQRT1_2; });
}

void KxMenuWnd::DrawItemCheck(const CItemPaint& paint)
{
    CLayoutHelper row({paint.m_row.left, paint.m_text.top, paint.m_row.right, paint.m_row.bottom});
    CLayoutHelper column(row.TakeFromTop(m_nRowHeight, m_nLeftColumn, 0));
    column.IndentLeft(ScaleForDPI(CHECK_INDENT));
    const int nSize = ScaleForDPI(CHECK_SIZE);
    DrawCheckMark(paint.m_pBuffer, column.GetCenteredRect(nSize, nSize), paint.GetMarkColor());
}

// Of a point from a stroke, which starts at 0, 0 and ends where x is its length.
static double GetDistance(double x, double y, double fLength, double fSlope)
{
    const double fAlong =
        std::clamp((x + fSlope * y) / (1 + fSlope * fSlope), std::min(fLength, 0.0), std::max(fLength, 0.0));
    return std::hypot(x - fAlong, y - fSlope * fAlong);
}

// Two strokes that meet at the bottom.
void KxMenuWnd::DrawCheckMark(CGDIBuffer* pBuffer, const KxRect& box, uint32_t nColor)
{
    const double fScale = box.GetWidth() / double(CHECK_SIZE);
    DrawShape(pBuffer->GetImage(), box, nColor,
              [&](double x, double y)
              {
                  x -= box.left + 3.2 * fScale;
                  y -= box.top + 7.2 * fScale;
                  return 0.8 * fScale -
                         std::min(GetDistance(x, y, -2.4 * fScale, 1), GetDistance(x, y, 4 * fScale, -1.2));
              });
}

void KxMenuWnd::DrawScrollArrows(CGDIBuffer* pBuffer, const KxRect& rect)
{
    const int nSize = ScaleForDPI(ARROW_SIZE);
    const int nMiddle = (rect.left + rect.right) / 2;
    const int nTop = (m_nArrowBand - nSize) / 2;
    const uint32_t nColor = GetManager().GetLook().m_nText;
    const KxRect upper{nMiddle - nSize, nTop, nMiddle + nSize, nTop + nSize};
    DrawShape(pBuffer->GetImage(), upper, nColor,
              [&](double x, double y) { return (y - upper.top - std::abs(x - nMiddle)) * M_SQRT1_2; });
    const KxRect lower = upper.GetMoved({0, rect.GetHeight() - m_nArrowBand});
    DrawShape(pBuffer->GetImage(), lower, nColor,
              [&](double x, double y) { return (lower.bottom - y - std::abs(x - nMiddle)) * M_SQRT1_2; });
}
