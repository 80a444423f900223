/*
 * Turns a position within a range into a partly filled bar. SetRange() and SetPos() keep the
 * position inside the range, GetFraction() converts it to a share, and GetBarRects() turns that
 * into the rectangles that OnDraw() fills with skin parts.
 */
#include "KxCoreLib/UI/controls/KxProgressCtrl.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <cmath>

KxProgressCtrl::KxProgressCtrl() = default;

KxProgressCtrl::~KxProgressCtrl() = default;

void KxProgressCtrl::SetRange(int nMinimum, int nMaximum)
{
    m_nMinimum = nMinimum;
    m_nMaximum = nMaximum;
    // The old position may lie outside the new range. If the minimum exceeds the maximum, the
    // minimum wins.
    m_nPosition = std::max(nMinimum, std::min(nMaximum, m_nPosition));
    Redraw();
}

void KxProgressCtrl::SetPos(int nPosition)
{
    const int nNew = std::max(m_nMinimum, std::min(m_nMaximum, nPosition));
    if (nNew == m_nPosition)
        return;
    m_nPosition = nNew;
    Redraw();
}

double KxProgressCtrl::GetFraction() const
{
    // An empty or reversed range gives 0 instead of a division by zero. Converting before
    // subtracting avoids integer overflow with extreme limits.
    return m_nMaximum <= m_nMinimum ? 0 : (double(m_nPosition) - m_nMinimum) / (double(m_nMaximum) - m_nMinimum);
}

KxProgressCtrl::CBarRects KxProgressCtrl::GetBarRects(const KxRect& rect) const
{
    KxRect front = rect;
    // At position 25 of 0 to 100, a bar 200 wide is filled for 50.
    front.right = rect.left + int(std::lround(rect.GetWidth() * GetFraction()));
    return {rect, front};
}

bool KxProgressCtrl::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    if (!pSkin)
        return true;
    const auto draw = [&](const KxString& section, const KxString& item, const KxRect& place)
    {
        IKxSkinElement* pPart = KxTools::GetSkinPart(pSkin, section, item);
        if (pPart && !place.IsEmpty())
            pPart->Draw(pBuffer->GetImage(), place, 0);
    };
    const CBarRects bars = GetBarRects(rect);
    draw(m_backSection, m_backItem, bars.m_back);
    // Comes second because it lies over the back part.
    draw(m_frontSection, m_frontItem, bars.m_front);
    return true;
}

KxSize KxProgressCtrl::GetPreferredSize(const KxSizeQuery& /*query*/)
{
    return {-1, GetDefaultButtonHeight()};
}
