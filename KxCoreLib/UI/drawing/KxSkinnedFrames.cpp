#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>

static KxSize GetElementSize(const wchar_t* pSection, const wchar_t* pItem)
{
    IKxSkinElement* pElement = KxTools::GetSkinPart(pSection, pItem);
    return pElement ? pElement->GetSize() : KxSize{};
}

static uint32_t ColorOr(uint32_t nColor, int nDefaultIndex, const wchar_t* pSection)
{
    return nColor == SKIN_DEFAULT_COLOR ? KxTools::GetColor(nDefaultIndex, pSection) : nColor;
}

static uint32_t BlendHalf(uint32_t nFrom, uint32_t nTo)
{
    uint32_t nBlend = 0xFF000000;
    for (int nShift = 0; nShift < 24; nShift += 8)
    {
        const int nFirst = int(nFrom >> nShift & 0xFF);
        const int nSecond = int(nTo >> nShift & 0xFF);
        nBlend |= uint32_t(nFirst + (nSecond - nFirst) * 127 / 256) << nShift;
    }
    return nBlend;
}

// What an item has behind it without a part of the skin; the default colour for nothing.
static uint32_t GetItemColor(const KxItemState& state, const KxItemColors& colors, const wchar_t* pSection,
                             bool bFillBackground)
{
    if (state.m_bDisabled)
        return ColorOr(colors.m_nDisabled, KX_COLOR_DISABLED_GROUND, pSection);
    const uint32_t nNormal = ColorOr(colors.m_nNormal, KX_COLOR_GROUND, pSection);
    if (state.m_bSelected)
    {
        const uint32_t nSelected = ColorOr(colors.m_nSelected, KX_COLOR_SELECTED_GROUND, pSection);
        if (state.m_bFocused)
            return nSelected;
        return colors.m_nInactiveSelection == SKIN_DEFAULT_COLOR ? BlendHalf(nNormal, nSelected)
                                                                 : colors.m_nInactiveSelection;
    }
    if (state.m_bHot)
        return ColorOr(colors.m_nHot, KX_COLOR_HOT_GROUND, pSection);
    return bFillBackground ? nNormal : SKIN_DEFAULT_COLOR;
}

static int GetItemPartState(const KxItemState& state)
{
    if (state.m_bDisabled)
        return 4;
    if (state.m_bSelected)
        return state.m_bFocused ? 0 : 1;
    return state.m_bHot ? 2 : 3;
}

bool DrawSkinItemBackground(IKxImage* pImage, const KxRect& rect, const KxItemState& state, const KxItemColors& colors,
                            const wchar_t* pSection, const wchar_t* pItem, bool bFillBackground)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    if (!pImage || !pSkin)
        return false;
    if (IKxSkinElement* pElement = KxTools::GetSkinPart(pSkin, pSection, pItem))
    {
        if (bFillBackground)
            pImage->FillRect(rect, ColorOr(colors.m_nNormal, KX_COLOR_GROUND, pSection), 255, 255);
        const int nState = GetItemPartState(state);
        if (nState < pElement->GetStateCount())
            pElement->Draw(pImage, rect, nState);
        return true;
    }
    const uint32_t nColor = GetItemColor(state, colors, pSection, bFillBackground);
    if (nColor != SKIN_DEFAULT_COLOR)
        pImage->FillRect(rect, nColor, 255, 255);
    return true;
}

KxEditColors GetEditColours(bool bEnabled, bool bFocused, bool bHot)
{
    if (!bEnabled)
        return {KxTools::GetColor(KX_COLOR_FRAMED_DISABLED_TEXT), KxTools::GetColor(KX_COLOR_FRAMED_DISABLED_GROUND),
                3};
    const int nText = bFocused ? KX_COLOR_FRAMED_FOCUSED_TEXT : bHot ? KX_COLOR_FRAMED_HOT_TEXT : KX_COLOR_FRAMED_TEXT;
    const int nState = bFocused ? 2 : bHot ? 1 : 0;
    return {KxTools::GetColor(nText), KxTools::GetColor(KX_COLOR_FRAMED_GROUND), nState};
}

bool DrawEditFrame(CGDIBuffer* pBuffer, const KxRect& rect, const KxString& text, const KxEditFrameStyle& style)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    IKxImage* pImage = pBuffer ? pBuffer->GetImage() : nullptr;
    if (!pSkin || !pImage)
        return false;

    KxEditColors colors = GetEditColours(style.m_bEnabled, style.m_bFocused, style.m_bHot);
    if (style.m_bAlternate && colors.m_nState == 0)
        colors = {KxTools::GetColor(KX_COLOR_FRAMED_MARKED_TEXT), KxTools::GetColor(KX_COLOR_FRAMED_MARKED_GROUND), -1};
    IKxSkinElement* pFrame =
        style.m_bComboBox ? KxTools::GetSkinPart(pSkin, L"Frame::ComboBox", L"Background") : nullptr;
    if (!pFrame)
        pFrame = KxTools::GetSkinPart(pSkin, L"Frame::Edit", L"Background");
    if (pFrame && colors.m_nState >= 0)
        pFrame->Draw(pImage, rect, colors.m_nState);
    else
        pImage->FillRect(rect, colors.m_nBackground, 255, 255);

    IKxSkinElement* pArrow = style.m_bArrow ? KxTools::GetSkinPart(pSkin, L"Frame", L"ComboBox") : nullptr;
    if (pArrow)
    {
        const int nInset = pSkin->GetValue(L"Frame", L"ComboBox::ArrowBorder", 2);
        pArrow->Draw(pImage,
                     {rect.right - nInset - GetComboBoxArrowWidth(), rect.top + nInset, rect.right - nInset,
                      rect.bottom - nInset},
                     std::max(colors.m_nState, 0));
    }
    if (text.IsEmpty())
        return true;

    const KxRect margins = GetEditTextMargins();
    KxRect textRect{rect.left + margins.left, rect.top + margins.top, rect.right - margins.right,
                    rect.bottom - margins.bottom};
    pImage->DrawText(text, &textRect, colors.m_nText, nullptr,
                     KX_TEXT_MIDDLE | KX_TEXT_ONE_LINE | (style.m_bFormatFlag ? 0u : KX_TEXT_PLAIN), -1);
    pImage->SetAlpha(255, rect);
    return true;
}

void DrawEtchedLine(IKxImage* pImage, int nLeft, int nRight, const KxRect& row)
{
    if (nLeft >= nRight)
        return;
    const int nHalf = ScaleForDPI(1);
    const int nTop = row.top + (row.GetHeight() - 2 * nHalf) / 2;
    pImage->FillRect({nLeft, nTop, nRight, nTop + nHalf}, KxTools::GetColor(KX_COLOR_ETCHED_UPPER), 255, 255);
    pImage->FillRect({nLeft, nTop + nHalf, nRight, nTop + 2 * nHalf}, KxTools::GetColor(KX_COLOR_ETCHED_LOWER), 255,
                     255);
}

int GetComboBoxArrowWidth()
{
    return ScaleForDPI(ScaleForDPI(16), 2);
}

KxRect GetEditTextMargins()
{
    KxRect margins = ScaleRectForDPI({5, 3, 5, 3});
    margins.right += GetComboBoxArrowWidth();
    return margins;
}

KxSize GetButtonSize(const KxString& text, bool bMinimum, const wchar_t* pSection, const wchar_t* pItem)
{
    const KxSize minimum = bMinimum ? KxSize{ScaleForDPI(75), ScaleForDPI(23)} : KxSize{};
    const KxSize part = GetElementSize(pSection, pItem);
    const KxSize size{std::max(minimum.cx, part.cx), std::max(minimum.cy, part.cy)};
    if (!bMinimum && text.IsEmpty())
        return size;
    KxString translated = text;
    TranslateString(translated);
    const KxSize caption = GetTextSize(translated);
    return {std::max(size.cx, caption.cx + ScaleForDPI(20)), std::max(size.cy, caption.cy + ScaleForDPI(8))};
}

KxRect GetGroupboxBorders()
{
    const int nCaption = GetTextSize(L"").cy + ScaleForDPI(2);
    return {GetElementSize(L"Groupbox", L"LeftBorder").cx,
            std::max(GetElementSize(L"Groupbox", L"TopBorder").cy, nCaption),
            GetElementSize(L"Groupbox", L"RightBorder").cx, GetElementSize(L"Groupbox", L"BottomBorder").cy};
}
