/*
 * Draws one part into an image, either by copying a ready picture or by running its drawing
 * function, and tells controls its size.
 */
#include "platform/tools/skin/SkinElement.h"

#include "platform/tools/skin/Screen.h"

#include <cmath>

bool SkinElement::Draw(IKxImage* pImage, KxRect rect, int nState)
{
    // The drawing functions index their tables unchecked and rely on this test.
    if (nState < 0 || nState >= m_part.m_nStates)
        return false;
    const KxSize size = GetSize();
    // In 64 bits, because the difference of two extreme coordinates can overflow an int.
    const bool bOwnSize = int64_t(rect.right) - rect.left == size.cx && int64_t(rect.bottom) - rect.top == size.cy;
    if (IKxImage* pPictures = bOwnSize ? GetImage() : nullptr)   // copied in less time than drawn
        return pPictures->DrawItem(nState, pImage, rect, 0, 0, 1.0);
    return Paint(pImage, rect, m_strip.GetOpacity(), m_part.m_pDraw, nState);
}

double SkinElement::GetScale()
{
    return GetScreenScale();
}

IKxImage* SkinElement::GetImage()
{
    return m_strip.Get(GetSize(), m_part.m_nStates, m_part.m_pDraw);
}

KxSize SkinElement::GetSize()
{
    const double fScale = GetScreenScale();
    const int nHeight = int(std::lround(m_part.m_size.cy * fScale));
    // An 8 high tab at scale 1.5 with text 30 high becomes 30 + 12 = 42.
    return {int(std::lround(m_part.m_size.cx * fScale)),
            m_part.m_nFlags & Part::TEXT_HIGH ? GetTextHeight() + nHeight : nHeight};
}

KxPoint SkinElement::GetPosition(KxRect rect)
{
    const KxSize size = GetSize();
    // Centred; a part larger than the rectangle sticks out.
    return {rect.left + (rect.right - rect.left - size.cx) / 2, rect.top + (rect.bottom - rect.top - size.cy) / 2};
}
