/*
 * Paints the scroll bar and computes the geometry that painting, hit testing and dragging share,
 * so a press lands on the thumb as drawn. OnDraw lays down the track, then the thumb if there is
 * something to scroll, then the two arrows. Skin parts are used where the skin has them; without
 * them track and thumb fall back to plain colours and the arrows are left out.
 */
#include "KxCoreLib/UI/controls/KxScrollbar.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>

static constexpr int DEFAULT_THICKNESS = 16;
// Keeps the thumb large enough to grab when the page is a tiny share of the range.
static constexpr int LEAST_THUMB = 16;   // design pixels

IKxSkinElement* KxScrollbar::GetPart(const wchar_t* pItem) const
{
    return KxTools::GetSkinPart(m_pSkin, m_skinSection, pItem);
}

// The size of the track's skin part across the bar decides: its height for a horizontal bar, its
// width for a vertical one. The result changes with SetEnlarged, so it should not be kept across a
// layout.
int KxScrollbar::GetThickness()
{
    IKxSkinElement* pTrack = GetPart(m_bHorizontal ? L"HorizontalBackground" : L"VerticalBackground");
    int nThickness = DEFAULT_THICKNESS;
    if (pTrack)
        nThickness = m_bHorizontal ? pTrack->GetSize().cy : pTrack->GetSize().cx;
    return m_bEnlarged && m_bEnlargeOnHover ? 2 * nThickness : nThickness;
}

KxScrollbar::CGeometry KxScrollbar::GetGeometry(const KxRect& rect)
{
    CGeometry bar;
    bar.m_nThickness = GetThickness();
    bar.m_nLength = m_bHorizontal ? rect.GetWidth() : rect.GetHeight();
    const int nWay = bar.m_nLength - 2 * bar.m_nThickness;
    const double fUnits = double(GetUnits());
    const double fPage = m_info.m_nPage;
    // A bar of 232 pixels with arrows of 16 leaves a way of 200; a page of 10 in 100 units then
    // gives a thumb of 20. With 10000 units the share rounds to 0 and the least length takes over.
    bar.m_nThumbLength = std::max(int(fPage / std::max(fUnits, 1.0) * nWay + 0.5), ScaleForDPI(LEAST_THUMB));
    const double fPositions = fUnits - fPage;
    const double fFraction = fPositions > 0 ? (double(m_info.m_nPosition) - m_info.m_nMinimum) / fPositions : 0;
    // The thumb's own length is taken off the way, so the last position puts its end at the second
    // arrow. In the bar above, position 45 of 90 gives 16 + 0.5 * 180 = 106.
    bar.m_nThumbStart = bar.m_nThickness + int(fFraction * (nWay - bar.m_nThumbLength));
    return bar;
}

// A piece of the bar, from and to along its axis.
KxRect KxScrollbar::GetPiece(const KxRect& rect, int nStart, int nLength) const
{
    if (m_bHorizontal)
        return {rect.left + nStart, rect.top, rect.left + nStart + nLength, rect.bottom};
    return {rect.left, rect.top + nStart, rect.right, rect.top + nStart + nLength};
}

// Gives the state of a skin part: 3 with nothing to scroll, 2 pressed, 1 under the pointer, 0
// otherwise. The earlier tests win, so a bar shown by ALWAYS without need looks disabled even
// under the pointer.
int KxScrollbar::GetPieceState(int nAction, const KxRect& piece, KxPoint pointer)
{
    if (!IsNeeded(nullptr, true))
        return 3;
    if (m_bTracking && m_nAction == nAction)
        return 2;
    return piece.Contains(pointer);
}

static uint32_t Lighten(uint32_t nColor, uint32_t nAmount)
{
    uint32_t nResult = 0;
    // Each colour channel is capped by itself: 0xf0 + 60 is 300 and becomes 255, where a plain sum
    // would carry into the next channel.
    for (int nShift = 0; nShift < 24; nShift += 8)
        nResult |= std::min((nColor >> nShift & 0xff) + nAmount, 0xffu) << nShift;
    return nResult;
}

void KxScrollbar::DrawThumb(IKxImage* pImage, const KxRect& rect, KxPoint pointer)
{
    const CGeometry bar = GetGeometry(rect);
    m_thumbRect = GetPiece(rect, bar.m_nThumbStart, bar.m_nThumbLength);
    const int nState = GetPieceState(DRAG_THUMB, m_thumbRect, pointer);
    if (IKxSkinElement* pThumb = GetPart(m_bHorizontal ? L"HorizontalHandle" : L"VerticalHandle"))
    {
        pThumb->Draw(pImage, m_thumbRect, nState);
        return;
    }
    const uint32_t nLight = KxTools::GetColor(KX_COLOR_ETCHED_LOWER);
    const uint32_t nDark = KxTools::GetColor(KX_COLOR_ETCHED_UPPER);
    pImage->FillRect(m_thumbRect, KxTools::GetColor(KX_COLOR_PANEL), 255, 255);
    // Light and dark edges change places while the thumb is pressed, which makes it look sunken.
    pImage->Draw3dRect(m_thumbRect, nState == 2 ? nDark : nLight, nState == 2 ? nLight : nDark, 255);
}

void KxScrollbar::DrawArrow(IKxImage* pImage, const KxRect& piece, const wchar_t* pDirection, int nState)
{
    // The glyph comes second and so lies on top of the arrow's face. The names are joined from
    // both parts, such as VerticalUpArrowGlyph, and a layer the skin lacks is skipped.
    for (const wchar_t* pLayer : {L"Arrow", L"ArrowGlyph"})
        if (IKxSkinElement* pPart = GetPart(KxString(pDirection) + pLayer))
            pPart->Draw(pImage, piece, nState);
}

bool KxScrollbar::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    IKxImage* pImage = pBuffer->GetImage();
    if (!pImage)
        return true;
    // The pointer comes in the window's coordinates, the pieces stand in the buffer's.
    const KxPoint inBuffer = pointer + rect.GetTopLeft();
    // A track may have fewer than four states, so the state is limited to the last one it has:
    // with a single state it is 0 whatever happens.
    if (IKxSkinElement* pTrack = GetPart(m_bHorizontal ? L"HorizontalBackground" : L"VerticalBackground"))
        pTrack->Draw(pImage, rect, std::clamp(GetPieceState(PAGE, rect, inBuffer), 0, pTrack->GetStateCount() - 1));
    else
        pImage->FillRect(rect, Lighten(KxTools::GetColor(KX_COLOR_PANEL), 60), 255, 255);
    if (IsNeeded(nullptr, true))
        DrawThumb(pImage, rect, inBuffer);

    const CGeometry bar = GetGeometry(rect);
    const KxRect back = GetPiece(rect, 0, bar.m_nThickness);
    const KxRect forward = GetPiece(rect, bar.m_nLength - bar.m_nThickness, bar.m_nThickness);
    DrawArrow(pImage, back, m_bHorizontal ? L"HorizontalLeft" : L"VerticalUp",
              GetPieceState(LINE_BACK, back, inBuffer));
    DrawArrow(pImage, forward, m_bHorizontal ? L"HorizontalRight" : L"VerticalDown",
              GetPieceState(LINE_FORWARD, forward, inBuffer));
    return true;
}
