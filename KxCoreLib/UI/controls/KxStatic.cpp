/*
 * Draws a text with an optional frame, drop-down mark and etched line, and lets it act as a button
 * or link according to m_nType. Drawing leaves the bounds of the text in m_textRect, which
 * IsTextClipped and HitTestClient read, so their answers go by the last drawing. GetPreferredSize
 * allows for the room that DrawStaticText takes for mark and frame, so the two have to be changed
 * together.
 */
#include "KxCoreLib/UI/controls/KxStatic.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxOpenLink.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <string_view>

static constexpr int MARK_WIDTH = 13;   // of the drop-down mark with the room around it

KxStatic::KxStatic() = default;

KxStatic::~KxStatic() = default;

bool KxStatic::Create(const KxWndPtr& parent, const KxString& text)
{
    return KxButtonBase::Create(parent, text);
}

bool KxStatic::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxStatic") || KxControlWnd::IsKindOf(pClassName);   // to others no button
}

void KxStatic::SetType(int nType)
{
    if (nType == m_nType)
        return;
    m_bTabStop = nType != LABEL;
    m_nType = nType;
    Redraw();
}

void KxStatic::SetColors(int nText, int nDisabled, int nHot)
{
    m_nTextColor = nText;
    m_nDisabledColor = nDisabled;
    m_nHotColor = nHot;
}

KxString KxStatic::GetDisplayText()
{
    return m_nOptions & TRANSLATED ? Translate(m_text) : m_text;
}

bool KxStatic::IsTextClipped()
{
    // Empty until the first drawing, when nothing can be said about clipping yet.
    if (m_textRect.IsEmpty())
        return false;
    const KxRect client = GetClientRect();
    // Text aligned to the right runs out at the left, so that edge is tested. Touching the edge
    // counts: a right edge of 80 in a width of 80 is clipped.
    return m_nFormat & KX_TEXT_RIGHT ? m_textRect.left <= client.left : m_textRect.right >= client.GetWidth();
}

void KxStatic::Click()
{
    if (m_nType == CLICKABLE)
    {
        Notify(NOTIFY_CLICKED);   // which may delete this
        // Leaves at once, since the test below would read a member of a deleted object.
        return;
    }
    if (m_nType != HYPERLINK)
        return;
    OpenLink(m_url);
}

uint32_t KxStatic::GetColor() const
{
    const int nOwn = m_nState == DISABLED ? m_nDisabledColor : m_nState == HOT ? m_nHotColor : m_nTextColor;
    const int nProduct = m_nState == DISABLED ? KX_COLOR_LABEL_DISABLED_TEXT
                         : m_nState == HOT    ? KX_COLOR_LABEL_HOT_TEXT
                                              : KX_COLOR_LABEL_TEXT;
    // Each state falls back separately: with an own text colour and -1 for hot, the hot state
    // still takes the product's colour.
    return nOwn == -1 ? KxTools::GetColor(nProduct) : uint32_t(nOwn);
}

bool KxStatic::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    // Each option governs its own state, so NO_UNDERLINE alone gives a link that is underlined
    // only while hot.
    const bool bUnderline = m_nType != LABEL && !(m_nOptions & (m_nState == HOT ? NO_HOT_UNDERLINE : NO_UNDERLINE));
    DrawStaticText(pBuffer, rect, GetDisplayText(), GetColor(), bUnderline ? KX_TEXT_UNDERLINE : 0u);
    return true;
}

// Lines, each shorter than the one above.
static void DrawDropDownMark(IKxImage* pImage, const KxRect& rect, uint32_t nColor)
{
    // Three lines with x at 93 run from 91 to 96, 92 to 95 and 93 to 94, which makes a triangle
    // pointing down.
    const int nLines = ScaleForDPI(3);
    const int x = (rect.right * 2 - ScaleForDPI(MARK_WIDTH)) / 2;
    const int y = (rect.top + rect.bottom) / 2 - nLines / 2;
    for (int n = 0; n < nLines; n++)
        pImage->DrawLine(x + 1 - nLines + n, y + n, x + nLines - n, y + n, nColor, 255);
}

// Leaves the bounds of the text in m_textRect.
void KxStatic::DrawStaticText(CGDIBuffer* pBuffer, const KxRect& rect, const KxString& text, uint32_t nColor,
                              uint32_t nExtraFormat)
{
    IKxImage* pImage = pBuffer->GetImage();
    if (!pImage)
        return;
    KxRect bounds = rect;
    if (m_nOptions & FRAMED)
    {
        const uint32_t nEdge = KxTools::GetColor(KX_COLOR_ETCHED_UPPER);
        pImage->Draw3dRect(rect, nEdge, nEdge, 255);
        bounds = bounds.GetDeflated(2, 2);
    }
    if (m_nOptions & DROP_DOWN_MARK)
    {
        DrawDropDownMark(pImage, bounds, nColor);
        bounds.right -= ScaleForDPI(MARK_WIDTH);
    }

    uint32_t nFormat = m_nFormat | nExtraFormat | TEXT_FORMAT | (m_nLines == 1 ? KX_TEXT_ONE_LINE : 0u);
    if (!(nFormat & (KX_TEXT_MIDDLE | KX_TEXT_BOTTOM)) && text.FindChar(L'\n') < 0)
    {
        // One line stands in the middle of a box that has no room for two.
        const int nLineHeight = GetTextSize(L"", GetFont()).cy;
        // A line height of 16 gives 30, so boxes up to 30 pixels high centre their line and higher
        // ones keep it at the top.
        if (std::lround(nLineHeight * 1.9) >= bounds.GetHeight())
            nFormat |= KX_TEXT_MIDDLE;
    }
    pImage->DrawText(text, &bounds, nColor, GetFont(), nFormat, -1);

    // Has to follow DrawText, because the line starts 8 scaled pixels behind the text's right
    // edge. Without a text it takes the full width.
    if (m_nOptions & SEPARATOR)
        DrawEtchedLine(pImage, text.IsEmpty() ? rect.left : bounds.right + ScaleForDPI(8), rect.right, rect);
    m_textRect = bounds.GetMoved({-rect.left, -rect.top});
}

KxSize KxStatic::GetPreferredSize(const KxSizeQuery& query)
{
    const KxString text = GetDisplayText();
    if ((m_nOptions & SEPARATOR) && text.IsEmpty())
        return {-1, ScaleForDPI(2)};
    const int nLimit = query.nWidthLimit > 0 ? query.nWidthLimit : INT_MAX;
    // Built from the same flags as in DrawStaticText, so that the measured text breaks as the
    // drawn one does.
    const uint32_t nFormat = m_nFormat | TEXT_FORMAT | (m_nLines == 1 ? KX_TEXT_ONE_LINE : 0u);
    KxSize size = m_nLines > 1 ? KxSize{nLimit, m_nLines * GetTextSize(L"", GetFont()).cy}
                               : GetTextSize(text, GetFont(), nFormat, nLimit);
    // With several lines and no limit the width is INT_MAX, and adding to it would overflow; the
    // frame below makes the same test.
    if ((m_nOptions & DROP_DOWN_MARK) && size.cx < INT_MAX)
        size.cx += ScaleForDPI(MARK_WIDTH);
    size.cx = std::max(size.cx, m_nMinimumWidth);
    if (!(m_nOptions & FRAMED))
        return size;
    const int nFrame = ScaleForDPI(6);
    return {size.cx < INT_MAX ? size.cx + nFrame : size.cx, size.cy + nFrame};
}

bool KxStatic::IsEnabledAndVisible(uint32_t nFlags, bool bRecursive)
{
    return !(nFlags == HIT_BUTTON && m_nType == LABEL) && KxButtonBase::IsEnabledAndVisible(nFlags, bRecursive);
}

bool KxStatic::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    if (!KxButtonBase::HitTestClient(point, nFlags))
        return false;
    // Without flags the whole client area counts. Otherwise the point has to be on the text as
    // last drawn, unless CLICKABLE_EVERYWHERE is set.
    return nFlags == 0 || (m_nOptions & CLICKABLE_EVERYWHERE) || m_textRect.Contains(point);
}
