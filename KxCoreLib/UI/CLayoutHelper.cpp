#include "KxCoreLib/UI/CLayoutHelper.h"

#include "KxCoreLib/UI/KxRectGeometry.h"

void CLayoutHelper::Reset(const KxRect& rect, int nSpacing)
{
    m_fullRect = m_remainingRect = rect;
    m_nSpacing = nSpacing;
}

bool CLayoutHelper::ResetToRemainingSize()
{
    Reset(KxRect::At({}, m_remainingRect.GetSize()), 0);
    return true;
}

int CLayoutHelper::GetUsedHeight(bool bIncludeBottom) const
{
    const int nTop = m_remainingRect.top - m_fullRect.top;
    return bIncludeBottom ? nTop + (m_fullRect.bottom - m_remainingRect.bottom) : nTop;
}

int CLayoutHelper::GetWidthFraction(double fFraction, bool bRemaining) const
{
    return int((bRemaining ? m_remainingRect : m_fullRect).GetWidth() * fFraction);
}

int CLayoutHelper::GetHeightFraction(double fFraction, bool bRemaining) const
{
    return int((bRemaining ? m_remainingRect : m_fullRect).GetHeight() * fFraction);
}

KxSize CLayoutHelper::GetPieceSize(int nWidth, int nHeight, bool bAllowOverflow) const
{
    const KxSize all = m_remainingRect.GetSize();
    const KxSize size{nWidth < 0 ? all.cx : nWidth, nHeight < 0 ? all.cy : nHeight};
    return bAllowOverflow ? size : KxSize{std::min(size.cx, all.cx), std::min(size.cy, all.cy)};
}

KxRect CLayoutHelper::TakeFromLeft(int nWidth, int nHeight, int nSpacing, bool bCenterVertically, bool bConsume,
                                   bool bAllowOverflow)
{
    const KxSize size = GetPieceSize(nWidth, nHeight, bAllowOverflow);
    const int nOffset = bCenterVertically ? (m_remainingRect.GetHeight() - size.cy) / 2 : 0;
    const KxRect piece = KxRect::At({m_remainingRect.left, m_remainingRect.top + nOffset}, size);
    if (bConsume)
        IndentLeft(size.cx + GetSpacing(nSpacing));
    return piece;
}

KxRect CLayoutHelper::TakeFromRight(int nWidth, int nHeight, int nSpacing, bool bCenterVertically, bool bConsume,
                                    bool bAllowOverflow)
{
    const KxSize size = GetPieceSize(nWidth, nHeight, bAllowOverflow);
    const int nOffset = bCenterVertically ? (m_remainingRect.GetHeight() - size.cy) / 2 : 0;
    const KxRect piece = KxRect::At({m_remainingRect.right - size.cx, m_remainingRect.top + nOffset}, size);
    if (bConsume)
        IndentRight(size.cx + GetSpacing(nSpacing));
    return piece;
}

KxRect CLayoutHelper::TakeFromTop(int nHeight, int nWidth, int nSpacing, bool bCenterHorizontally, bool bConsume,
                                  bool bAllowOverflow)
{
    const KxSize size = GetPieceSize(nWidth, nHeight, bAllowOverflow);
    const int nOffset = bCenterHorizontally ? (m_remainingRect.GetWidth() - size.cx) / 2 : 0;
    const KxRect piece = KxRect::At({m_remainingRect.left + nOffset, m_remainingRect.top}, size);
    if (bConsume)
        IndentTop(size.cy + GetSpacing(nSpacing));
    return piece;
}

KxRect CLayoutHelper::TakeFromBottom(int nHeight, int nWidth, int nSpacing, bool bCenterHorizontally, bool bConsume,
                                     bool bAllowOverflow)
{
    const KxSize size = GetPieceSize(nWidth, nHeight, bAllowOverflow);
    const int nOffset = bCenterHorizontally ? (m_remainingRect.GetWidth() - size.cx) / 2 : 0;
    const KxRect piece = KxRect::At({m_remainingRect.left + nOffset, m_remainingRect.bottom - size.cy}, size);
    if (bConsume)
        IndentBottom(size.cy + GetSpacing(nSpacing));
    return piece;
}

KxRect CLayoutHelper::GetCenteredRect(int nWidth, int nHeight, int nMargin, bool bNoClamp, bool bKeepAspect) const
{
    KxSize size = GetPieceSize(nWidth, nHeight, true);
    if (!bNoClamp && bKeepAspect && (size.cx > m_remainingRect.GetWidth() || size.cy > m_remainingRect.GetHeight()))
    {
        KxRect area = m_remainingRect;
        KxRect content = KxRect::At({}, size);
        FitRectInRect(area, content, ANCHOR_CENTER, false);
        size = area.GetSize();
    }
    else if (!bNoClamp)
        size = GetPieceSize(nWidth, nHeight, false);
    size = {size.cx - 2 * nMargin, size.cy - 2 * nMargin};
    return KxRect::At({(m_remainingRect.left + m_remainingRect.right) / 2 - size.cx / 2,
                       (m_remainingRect.top + m_remainingRect.bottom) / 2 - size.cy / 2},
                      size);
}

KxRect CLayoutHelper::GetColumnRect(int nIndex, int nCount, int nHeight, int nSpacing, bool bAllowOverflow) const
{
    if (nCount <= 0 || nIndex >= nCount)
        return {};
    const int nGap = GetSpacing(nSpacing);
    const int nWidth = (m_remainingRect.GetWidth() - (nCount - 1) * nGap) / nCount;
    const int nLeft = m_remainingRect.left + nIndex * (nWidth + nGap);
    const int nRight = nIndex == nCount - 1 ? m_remainingRect.right : nLeft + nWidth;
    return {nLeft, m_remainingRect.top, nRight, m_remainingRect.top + GetPieceSize(-1, nHeight, bAllowOverflow).cy};
}

void CLayoutHelper::Indent(int nLeft, int nTop, int nRight, int nBottom)
{
    m_remainingRect.left += nLeft;
    m_remainingRect.top += nTop;
    m_remainingRect.right -= nRight;
    m_remainingRect.bottom -= nBottom;
}

void CLayoutHelper::IndentByFraction(double fLeft, double fTop, double fRight, double fBottom)
{
    const KxSize all = m_remainingRect.GetSize();
    Indent(int(fLeft * all.cx), int(fTop * all.cy), int(fRight * all.cx), int(fBottom * all.cy));
}

void CLayoutHelper::NarrowToWidth(int nWidth)
{
    const int nExcess = m_remainingRect.GetWidth() - nWidth;
    if (nExcess > 0)
        Indent(nExcess / 2, 0, nExcess - nExcess / 2, 0);
}

void CLayoutHelper::BalanceHorizontalIndent()
{
    const int nLeft = m_remainingRect.left - m_fullRect.left;
    const int nRight = m_fullRect.right - m_remainingRect.right;
    const int nWidest = std::max(nLeft, nRight);
    Indent(nWidest - nLeft, 0, nWidest - nRight, 0);
}

CLayoutHelper CLayoutHelper::MakeStrip(const KxRect& rect) const
{
    CLayoutHelper strip(m_fullRect, *this);
    strip.m_remainingRect = rect;
    return strip;
}

CLayoutHelper CLayoutHelper::SplitLeft(int nWidth, int nSpacing, bool bConsume)
{
    KxRect rect = m_remainingRect;
    rect.right = rect.left + nWidth;
    if (bConsume)
        IndentLeft(nWidth + GetSpacing(nSpacing));
    return MakeStrip(rect);
}

CLayoutHelper CLayoutHelper::SplitRight(int nWidth, int nSpacing, bool bConsume)
{
    KxRect rect = m_remainingRect;
    rect.left = rect.right - nWidth;
    if (bConsume)
        IndentRight(nWidth + GetSpacing(nSpacing));
    return MakeStrip(rect);
}

CLayoutHelper CLayoutHelper::SplitTop(int nHeight, int nSpacing, bool bConsume)
{
    KxRect rect = m_remainingRect;
    rect.bottom = rect.top + nHeight;
    if (bConsume)
        IndentTop(nHeight + GetSpacing(nSpacing));
    return MakeStrip(rect);
}

CLayoutHelper CLayoutHelper::SplitBottom(int nHeight, int nSpacing, bool bConsume)
{
    KxRect rect = m_remainingRect;
    rect.top = rect.bottom - nHeight;
    if (bConsume)
        IndentBottom(nHeight + GetSpacing(nSpacing));
    return MakeStrip(rect);
}
