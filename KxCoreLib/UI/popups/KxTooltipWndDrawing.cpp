/*
 * Turns the gathered text and optional picture into one finished image, and chooses the rectangle
 * where it appears. PrepareImage measures the text first, because the picture's limits depend on
 * the text's height, then adds both up, places the rectangle and draws into an image of exactly
 * that size. It leaves its results in m_rcWindow and m_pImage, which ShowPrepared and OnDraw use.
 * OnDraw therefore only copies and never asks the information source.
 */
#include "KxCoreLib/UI/popups/KxTooltipWnd.h"
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxRectGeometry.h"
#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>
#include <cmath>

static constexpr int MARGIN = 6;   // round the content, and between picture and text

IKxFont* KxTooltipWnd::GetTooltipFont() const
{
    // The result is null when there is neither an own font nor a font manager.
    IKxFontManager* pFonts = KxImageApp::GetFontManager();
    return m_pFont || !pFonts ? m_pFont : pFonts->GetDefaultFont();
}

// The text without its empty lines.
static KxString GetLines(const KxString& text)
{
    KxStringArray lines;
    lines.Split(text, L"\n");
    // Backwards, so that a removal does not shift the lines still to be checked. A text of nothing
    // but line breaks becomes empty and counts as no text.
    for (int n = lines.GetCount() - 1; n >= 0; n--)
        if (lines[n].IsEmpty())
            lines.RemoveAt(n);
    return lines.Join(L"\n");
}

KxSize KxTooltipWnd::MeasureText(const KxString& text, int nMonitorWidth) const
{
    if (text.IsEmpty())
        return {};
    int nMaximum = 1280;
    if (m_nMaxWidthChars > 0)
        nMaximum = m_nMaxWidthChars * GetTextSize(L"A").cx;
    if (m_pCustom && m_bTextBelowImage)
        nMaximum = std::max(nMaximum, m_pCustom->GetWidth());
    // The screen has the last word. If an A is 8 pixels wide, 80 characters allow 640; a picture
    // of 900 above the text raises that to 900, and a monitor of 1600 cuts it to 880.
    nMaximum = std::clamp(nMaximum, 0, int(std::lround(nMonitorWidth * 0.55)));
    return GetTextSize(text, GetTooltipFont(), KX_TEXT_PLAIN, nMaximum);
}

// As large as it is, but not so large that it takes the screen or dwarfs the text.
KxSize KxTooltipWnd::GetCustomSize(KxSize text, KxSize monitor) const
{
    if (!m_pCustom || m_pCustom->GetWidth() <= 0 || m_pCustom->GetHeight() <= 0)
        return {};
    int nMaxHeight = monitor.cy * 4 / 5 - 2 * MARGIN;
    if (m_bTextBelowImage)
        nMaxHeight -= text.cy + MARGIN;
    if (m_bLimitImageToText && text.cy > 0)
        nMaxHeight = std::min(nMaxHeight, text.cy);
    // Pictures wider than 2:1 are treated as 2:1. Height is limited first, then width, and the
    // height is derived again from the final width. For example, 1000 x 800 beside no text on a
    // 1920 x 1080 screen keeps its height of 800, but the width is cut from 1000 to 480, which
    // gives 480 x 384.
    const double fAspect = std::min(double(m_pCustom->GetWidth()) / m_pCustom->GetHeight(), 2.0);
    const int nHeight = std::clamp(m_pCustom->GetHeight(), 0, std::max(nMaxHeight, 0));
    const int nMaxWidth = int(std::lround(monitor.cx * (m_bTextBelowImage ? 0.5 : 0.25)));
    const int nWidth = std::min(int(std::lround(nHeight * fAspect)), nMaxWidth);
    return {nWidth, int(std::lround(nWidth / fAspect))};
}

KxSize KxTooltipWnd::GetContentSize(KxSize text, KxSize custom) const
{
    // The gap counts only when both parts are there. Text of 200 x 40 and a picture of 60 x 60
    // need 266 x 60 side by side, or 200 x 106 stacked.
    const int nWidthBetween = text.cx > 0 && custom.cx > 0 ? MARGIN : 0;
    const int nHeightBetween = text.cy > 0 && custom.cy > 0 ? MARGIN : 0;
    if (m_bTextBelowImage)
        return {std::max(text.cx, custom.cx), text.cy + custom.cy + nHeightBetween};
    return {text.cx + custom.cx + nWidthBetween, std::max(text.cy, custom.cy)};
}

// Below or above another tooltip that is shown, so that both can be read.
void KxTooltipWnd::AvoidOtherTooltip(KxRect& rect) const
{
    const std::vector<KxTooltipWnd*>& tooltips = KxToolkitState::GetInstance().m_tooltips;
    const auto other =
        std::find_if(tooltips.begin(), tooltips.end(),
                     [&](KxTooltipWnd* pOther)
                     { return pOther != this && pOther->IsShown() && pOther->m_rcWindow.Intersects(rect); });
    if (other == tooltips.end())
        return;
    const KxRect taken = (*other)->m_rcWindow;
    KxMonitor monitor;
    monitor.SelectMonitorFromRect(taken);
    const KxRect screen = monitor.GetMonitorRect();
    // Below is preferred. If the other tooltip spans 1020 to 1070 on a screen ending at 1080, a
    // height of 50 would reach 1120, so this one goes above, to 970. Only the first overlapping
    // tooltip is considered, and the horizontal position stays.
    int nTop = taken.bottom;
    if (nTop + rect.GetHeight() > screen.bottom)
        nTop = std::max(taken.top - rect.GetHeight(), screen.top);
    rect = rect.GetMoved({0, nTop - rect.top});
}

bool KxTooltipWnd::PrepareImage()
{
    const KxString text = GetLines(m_strText);
    // False makes ShowPrepared hide the tooltip, so having nothing to say also removes an older
    // one.
    if ((text.IsEmpty() && !m_pCustom) || !IsTooltipAllowed())
        return false;
    const KxRect exclude = m_pInfo->GetTooltipExcludeRect(m_itemCurrent, GetCursorScreenPos());
    KxMonitor monitor;
    monitor.SelectMonitorFromRect(exclude);
    const KxRect screen = monitor.GetMonitorRect();
    const KxSize textSize = MeasureText(text, screen.GetWidth());
    const KxSize customSize = GetCustomSize(textSize, screen.GetSize());
    const KxSize content = GetContentSize(textSize, customSize);
    const KxSize size{content.cx + 2 * MARGIN, content.cy + 2 * MARGIN};

    KxRect rect = monitor.GetPopupRect(exclude, size.cx, size.cy, 80);
    m_pInfo->AdjustTooltipRect(m_itemCurrent, rect);
    // The source may have moved or resized the rectangle, so it is brought back onto the screen
    // afterwards. The image is created only when the rectangle is final, since it takes its size
    // from there.
    MoveRectInsideRect(rect, screen, true);
    AvoidOtherTooltip(rect);
    m_rcWindow = rect;

    m_pImage.Set(KxImageApp::CreateImage(), KxOwnedPtr<IKxImage>::OWNED);
    if (!m_pImage || !m_pImage->Create(rect.GetWidth(), rect.GetHeight(), {}, 0))
        return false;
    DrawContent(text, textSize, customSize);
    return true;
}

// Lighter or darker by so much in each channel.
static uint32_t Shade(uint32_t nColor, int nChange)
{
    uint32_t nResult = 0;
    for (int nShift = 0; nShift < 24; nShift += 8)
        nResult |= uint32_t(std::clamp(int(nColor >> nShift & 0xff) + nChange, 0, 255)) << nShift;
    return nResult;
}

static bool IsLight(uint32_t nColor)
{
    return (nColor & 0xff) > 128 && (nColor >> 8 & 0xff) > 128 && (nColor >> 16 & 0xff) > 128;
}

void KxTooltipWnd::DrawContent(const KxString& text, KxSize textSize, KxSize customSize)
{
    const auto getColor = [](int nOwn, int nProduct)
    { return nOwn == -1 ? KxTools::GetColor(nProduct) : uint32_t(nOwn); };
    const uint32_t nBackground = getColor(m_nBackground, KX_COLOR_PANEL);
    const uint32_t nText = getColor(m_nText, KX_COLOR_TEXT);
    const KxRect bounds = m_pImage->GetBounds();
    if (m_bGradient)
    {
        m_pImage->FillGradient(bounds, Shade(nBackground, 30), Shade(nBackground, -30), 255);
        m_pImage->Draw3dRect(bounds, getColor(m_nBorder, KX_COLOR_TEXT), getColor(m_nBorder, KX_COLOR_TEXT), 255);
    }
    else
    {
        // Black behind light text and white behind any other keeps it readable when the skin has
        // no background to draw over this. The own background and border colours have no effect in
        // this branch.
        m_pImage->FillRect(bounds, IsLight(nText) ? 0 : 0xffffff, 255, 255);
        IKxSkinService* pSkin = KxTools::GetSkin();
        if (IKxSkinElement* pPart = pSkin ? pSkin->GetTooltipBackground() : nullptr)
            pPart->Draw(m_pImage, bounds, 0);
    }

    CLayoutHelper layout(bounds);
    layout.IndentAll(MARGIN);
    if (!text.IsEmpty())
    {
        // The text takes its strip first, and the picture is then centred in what remains. Without
        // a picture the text gets the whole area inside the margin.
        KxRect place = !m_pCustom          ? layout.GetRemainingRect()
                       : m_bTextBelowImage ? layout.TakeFromBottom(textSize.cy, -1, MARGIN)
                                           : layout.TakeFromRight(textSize.cx, -1, MARGIN);
        m_pImage->DrawText(text, &place, nText, GetTooltipFont(), KX_TEXT_PLAIN, -1);
    }
    if (m_pCustom)
        m_pCustom->Draw(m_pImage, layout.GetCenteredRect(customSize.cx, customSize.cy), 0);
}

bool KxTooltipWnd::OnDraw(CGDIBuffer* pBuffer, KxRect /*rect*/, const KxPoint& /*pointer*/)
{
    if (m_pImage && pBuffer->GetImage())
        m_pImage->Draw(pBuffer->GetImage(), m_pImage->GetBounds(), 0);
    return true;
}
