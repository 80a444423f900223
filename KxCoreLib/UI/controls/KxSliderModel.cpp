/*
 * Converts between a slider's value, its fraction of the range and pixels, and draws channel, fill
 * and thumb from skin parts. A pointer position becomes a fraction of the thumb's travel and then
 * a clamped value; GetLayoutRects goes the other way, and both drawing and hit testing use its
 * rectangles. A drag runs from OnButtonDown through SetValueFromPoint to OnButtonUp and changes
 * only m_fDragValue until EndDrag commits it. SetSkin has to come before SetRect, which works the
 * dead spaces into m_travelRect.
 */
#include "KxCoreLib/UI/controls/KxSliderModel.h"

#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <cmath>
#include <memory>

// Compared with the top byte of the pixel, so 51 is the lowest that counts as a hit.
static constexpr int OPAQUE_ENOUGH = 50;   // a pixel of the thumb that can be grabbed

KxSliderModel::KxSliderModel(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

void KxSliderModel::SetSkin(const KxString& section1, const KxString& item1, const KxString& section2,
                            const KxString& item2, const KxString& section3, const KxString& item3)
{
    m_backSection = section1;
    m_backItem = item1;
    m_fillSection = section2;
    m_fillItem = item2;
    m_thumbSection = section3;
    m_thumbItem = item3;
    const KxString key = section1 + L"::" + item1;
    // The dead spaces are looked up under the background's key, section and item joined by two
    // colons. Without a skin service both are 0.
    m_nLeftDeadSpace = m_pSkin ? m_pSkin->GetInteger(key, L"LeftDeadSpace", 0, true) : 0;
    m_nRightDeadSpace = m_pSkin ? m_pSkin->GetInteger(key, L"RightDeadSpace", 0, true) : 0;
}

void KxSliderModel::SetRect(const KxRect& rect)
{
    m_rect = rect;
    // A control from 0 to 200 with dead spaces of 5 and 7 gives a travel from 5 to 193. Top and
    // bottom are taken over as they are.
    m_travelRect = {rect.left + m_nLeftDeadSpace, rect.top, rect.right - m_nRightDeadSpace, rect.bottom};
}

void KxSliderModel::SetLimits(double fStart, double fEnd)
{
    // Both limits are distances from the minimum, not values: in a range from 100 to 200, limits
    // of 25 and 75 leave the middle half of the channel.
    m_fStartLimit = fStart;
    m_fEndLimit = fEnd;
}

// Values

bool KxSliderModel::SetRange(double fMinimum, double fMaximum)
{
    if (fMinimum == m_fMinimum && fMaximum == m_fMaximum)
        return false;
    // The negated comparison also catches NaN. Storing 0 and 0 makes GetRangeSize return 0, which
    // the divisions by the range test for.
    const bool bEmpty = !(fMinimum < fMaximum);
    m_fMinimum = bEmpty ? 0 : fMinimum;
    m_fMaximum = bEmpty ? 0 : fMaximum;
    return true;
}

double KxSliderModel::GetRangeSize() const
{
    return std::max(m_fMaximum - m_fMinimum, 0.0);
}

double KxSliderModel::FractionOf(double fValue) const
{
    const double fSize = GetRangeSize();
    return fSize > 0 ? std::clamp((fValue - m_fMinimum) / fSize, 0.0, 1.0) : 0;
}

double KxSliderModel::GetFraction(bool bDrag) const
{
    return FractionOf(GetValue(bDrag));
}

double KxSliderModel::GetValue(bool bDrag, double fExponent) const
{
    // Outside a drag bDrag has no effect, so callers may pass true at any time and get the value
    // to be shown.
    const double fValue = bDrag && m_bDragging ? m_fDragValue : m_fValue;
    // The exponent bends the scale: in a range from 0 to 100, a stored 50 with exponent 2 reads as
    // 0.5 squared, which is 25. SetValue takes the root, so 25 with exponent 2 is stored as 50
    // again.
    return fExponent == 1 ? fValue : m_fMinimum + std::pow(FractionOf(fValue), fExponent) * GetRangeSize();
}

bool KxSliderModel::SetValue(bool bDrag, double fValue, double fExponent)
{
    if (fExponent != 1)
        fValue = m_fMinimum + std::pow(FractionOf(fValue), 1 / fExponent) * GetRangeSize();
    (bDrag ? m_fDragValue : m_fValue) = std::max(std::min(fValue, m_fMaximum), m_fMinimum);
    return true;
}

bool KxSliderModel::OffsetValue(bool bDrag, double fDelta)
{
    // Picks the value directly, without GetValue's fallback, so with bDrag the drag value must
    // already have been set, as by OnButtonDown or SetDragging with bStartAtValue.
    return SetValue(bDrag, (bDrag ? m_fDragValue : m_fValue) + fDelta);
}

void KxSliderModel::SetFraction(bool bDrag, double fFraction)
{
    // Fractions below 0 or above 1 are allowed, as they come from a pointer beyond the channel;
    // SetValue clamps the result.
    SetValue(bDrag, m_fMinimum + fFraction * GetRangeSize());
}

int KxSliderModel::ValueToPixel(int nFirst, int nLast, double fValue, double fMinimum, double fMaximum)
{
    const double fFraction = fMaximum > fMinimum ? (fValue - fMinimum) / (fMaximum - fMinimum) : 0;
    // With pixels 10 to 110 and a range from 0 to 100, the value 25 lands on pixel 35, and
    // PixelToValue turns 35 back into 25. An empty range gives nFirst.
    return nFirst + int(std::lround(std::clamp(fFraction, 0.0, 1.0) * (nLast - nFirst)));
}

double KxSliderModel::PixelToValue(int nPixel, int nFirst, int nLast, double fMinimum, double fMaximum)
{
    const double fFraction = nLast != nFirst ? double(nPixel - nFirst) / (nLast - nFirst) : 0;
    return fMinimum + std::clamp(fFraction, 0.0, 1.0) * (fMaximum - fMinimum);
}

// Dragging

void KxSliderModel::SetDragging(bool bDragging, bool bStartAtValue)
{
    m_bDragging = bDragging;
    // Without bStartAtValue the offset and the drag value of an earlier drag stay in force until
    // they are set anew.
    if (!bStartAtValue)
        return;
    m_nDragOffset = 0;
    m_fDragValue = m_fValue;
}

bool KxSliderModel::EndDrag(bool bCommit)
{
    // Going through SetValue clamps once more, in case the range changed during the drag. Without
    // bCommit m_fValue is untouched, and GetValue falls back to it once the flag is cleared.
    if (m_bDragging && bCommit)
        SetValue(false, m_fDragValue);
    m_bDragging = false;
    return true;
}

bool KxSliderModel::SetValueFromPoint(KxPoint point, bool bDrag)
{
    const int nOffset = bDrag && m_bDragging ? m_nDragOffset : 0;
    const KxSize thumb = GetThumbSize();
    // Measured to the middle of the thumb, whose travel is shorter than the channel by its own
    // length: with a travel from 0 to 200 and a thumb of 20, point 100 gives 90 of 180, or 0.5.
    const int nAlong =
        m_bVertical ? point.y - thumb.cy / 2 - m_travelRect.top : point.x - thumb.cx / 2 - m_travelRect.left;
    const int nWay = m_bVertical ? m_travelRect.GetHeight() - thumb.cy : m_travelRect.GetWidth() - thumb.cx;
    const double fFraction = nWay > 0 ? double(nAlong - nOffset) / nWay : 0;
    SetFraction(bDrag, m_bReversed ? 1 - fFraction : fFraction);
    return true;
}

bool KxSliderModel::OnButtonDown(KxPoint point)
{
    // Must be read before m_bDragging is set, or the thumb would be laid out from the drag value
    // of an earlier drag.
    const KxRect thumb = GetLayoutRects().m_thumb;
    m_nDragOffset = 0;
    // A press on the thumb keeps its distance from the middle, so the thumb does not jump. A press
    // beside it leaves 0, and the middle moves to the pointer.
    if (HitTestThumb(thumb, point, -1))
        m_nDragOffset =
            m_bVertical ? point.y - (thumb.top + thumb.bottom) / 2 : point.x - (thumb.left + thumb.right) / 2;
    // Set before the next call, which applies the offset only during a drag.
    m_bDragging = true;
    return SetValueFromPoint(point, true);
}

bool KxSliderModel::OnButtonUp(KxPoint point)
{
    if (!m_bDragging)
        return true;
    // The point of release counts as the last move, so the committed value matches it even if no
    // move came before.
    SetValueFromPoint(point, true);
    return EndDrag(true);
}

// Geometry

IKxSkinElement* KxSliderModel::GetPart(const KxString& section, const KxString& item) const
{
    return KxTools::GetSkinPart(m_pSkin, section, item);
}

int KxSliderModel::GetSkinHeight() const
{
    IKxSkinElement* pPart = GetPart(m_backSection, m_backItem);
    return pPart ? pPart->GetSize().cy : -1;
}

KxSize KxSliderModel::GetThumbSize() const
{
    IKxSkinElement* pPart = GetPart(m_thumbSection, m_thumbItem);
    const KxSize part = pPart ? pPart->GetSize() : KxSize{};
    // Width and height are overridden separately; a side without an override or a part is 0.
    return {m_nThumbWidth ? m_nThumbWidth : part.cx, m_nThumbHeight ? m_nThumbHeight : part.cy};
}

KxSliderModel::CLayoutRects KxSliderModel::GetLayoutRects() const
{
    CLayoutRects rects{m_rect, m_rect, {}};
    KxSize thumb = GetThumbSize();
    if (!m_bKeepThumbHeight)
        thumb.cy = std::min(thumb.cy, m_travelRect.GetHeight());
    const double fFraction = m_bReversed ? 1 - GetFraction(true) : GetFraction(true);
    // Centred on both axes first, then the coordinate along the travel is replaced. A travel from
    // 0 to 200, a thumb of 20 and a fraction of 0.5 put the left edge at 90.
    KxPoint corner{(m_rect.left + m_rect.right) / 2 - thumb.cx / 2, (m_rect.top + m_rect.bottom) / 2 - thumb.cy / 2};
    if (m_bVertical)
        corner.y = m_travelRect.top + int(fFraction * (m_travelRect.GetHeight() - thumb.cy));
    else
        corner.x = m_travelRect.left + int(fFraction * (m_travelRect.GetWidth() - thumb.cx));
    rects.m_thumb = KxRect::At(corner, thumb);
    rects.m_fill.right = (rects.m_thumb.left + rects.m_thumb.right) / 2;

    const double fRange = GetRangeSize();
    if (fRange <= 0)
        return rects;
    // With a width of 200 and a range of 100, an end limit of 75 takes 50 pixels off the right.
    // Limits beyond the range cut nothing here.
    if (m_fEndLimit >= 0)
        rects.m_channel.right -= int(std::lround(m_rect.GetWidth() * (1 - std::min(m_fEndLimit / fRange, 1.0))));
    if (m_fStartLimit >= 0)
    {
        // Channel and fill are cut by the same amount, so both begin at the same pixel.
        const int nCut = int(std::lround(m_rect.GetWidth() * std::min(m_fStartLimit / fRange, 1.0)));
        rects.m_channel.left += nCut;
        rects.m_fill.left += nCut;
    }
    return rects;
}

bool KxSliderModel::HitTestThumb(const KxRect& thumb, KxPoint point, int nState)
{
    IKxSkinElement* pPart = GetPart(m_thumbSection, m_thumbItem);
    // -1 asks for the current state. If that is HIDDEN, the frame stays negative and nothing is
    // hit.
    const int nFrame = nState == -1 ? m_nThumbState : nState;
    if (!thumb.Contains(point) || !pPart || nFrame < 0)
        return false;
    const std::unique_ptr<IKxImage> pMask(KxImageApp::CreateImage());
    if (!pMask || !pMask->Create(thumb.GetWidth(), thumb.GetHeight(), {}, 0))
        return false;
    pPart->Draw(pMask.get(), pMask->GetBounds(), nFrame);
    return pMask->GetPixel(point.x - thumb.left, point.y - thumb.top) >> 24 > OPAQUE_ENOUGH;
}

void KxSliderModel::UpdateHoverState(bool bDisabled, bool bAllowHot, KxPoint point, bool bFocused)
{
    IKxSkinElement* pPart = GetPart(m_thumbSection, m_thumbItem);
    const int nStates = pPart ? pPart->GetStateCount() : 0;
    // Final for parts with neither two nor four states. It also shows a thumb again that was
    // HIDDEN.
    m_nThumbState = NORMAL;
    if (nStates == 2)
        m_nThumbState = bDisabled ? HOT : NORMAL;   // the second of two is the disabled one
    if (nStates != 4)
        return;
    // The order ranks the states: disabled beats a drag, and a drag beats focus or hover. The hit
    // test names HOT, so its outline does not depend on the state just reset.
    if (bDisabled)
        m_nThumbState = DISABLED;
    else if (bAllowHot && m_bDragging)
        m_nThumbState = PRESSED;
    else if (bAllowHot && (bFocused || HitTestThumb(GetLayoutRects().m_thumb, point, HOT)))
        m_nThumbState = HOT;
}

// Drawing

static void DrawPart(IKxSkinElement* pPart, IKxImage* pTarget, const KxRect& rect, int nState, int nAlpha)
{
    if (!pPart || rect.IsEmpty())
        return;
    IKxImage* pPictures = pPart->GetImage();
    // The opacity is set on the part's own picture, so it has to go back to 255 or later drawings
    // of the part would be translucent too.
    if (nAlpha != 255)
        pPictures->SetOpacity(nAlpha);
    pPart->Draw(pTarget, rect, nState);
    if (nAlpha != 255)
        pPictures->SetOpacity(255);
}

bool KxSliderModel::Draw(IKxImage* pTarget, KxPoint origin, int nAlpha, const KxArray<CMarkedRange>* pRanges,
                         uint32_t nColor)
{
    const CLayoutRects rects = GetLayoutRects();
    const KxRect channel = rects.m_channel.GetMoved(origin);
    DrawPart(GetPart(m_backSection, m_backItem), pTarget, channel, 0, nAlpha);
    IKxSkinElement* pFill = GetPart(m_fillSection, m_fillItem);
    // The flag serves as the frame number, 0 or 1, so frame 1 is asked for only if the fill has
    // more than one.
    const bool bDisabled = m_nThumbState == DISABLED && pFill && pFill->GetStateCount() > 1;
    DrawPart(pFill, pTarget, rects.m_fill.GetMoved(origin), bDisabled, nAlpha);
    if (m_nThumbState >= 0)
        DrawPart(GetPart(m_thumbSection, m_thumbItem), pTarget, rects.m_thumb.GetMoved(origin), m_nThumbState, nAlpha);
    if (pRanges)
        for (const CMarkedRange& range : *pRanges)
            DrawRange(pTarget, channel, range, nColor);
    return true;
}

void KxSliderModel::DrawRange(IKxImage* pTarget, const KxRect& channel, const CMarkedRange& range, uint32_t nColor)
{
    const auto getX = [&channel](double fFraction)
    { return channel.left + int(std::lround(fFraction * channel.GetWidth())); };
    const int nLeft = getX(range.m_fStart);
    // An end at or before the start still gives a mark one pixel wide. In a channel at 10 with a
    // width of 200, a range from 0.25 to 0.5 covers 60 to 110.
    const int nRight = std::min(range.m_fEnd <= range.m_fStart ? nLeft + 1 : getX(range.m_fEnd), channel.right);
    const std::unique_ptr<IKxImage> pMark(KxImageApp::CreateImage());
    if (nLeft >= nRight || !pMark || !pMark->Create(nRight - nLeft, channel.GetHeight(), {}, 0))
        return;
    pMark->Erase(nColor & 0xffffff, 0x40);
    pMark->Draw(pTarget, {nLeft, channel.top, nRight, channel.bottom}, 0);
}
