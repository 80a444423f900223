/*
 * Draws a captioned frame from parts of the current skin. OnDraw() looks the parts up anew each
 * time through CBorder, measures the caption, and lays out the borders before it puts the caption
 * over the top one. A changed caption only triggers a redraw; no measurements are kept between
 * drawings.
 */
#include "KxCoreLib/UI/controls/KxGroupBox.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>

static const wchar_t* const SECTION = L"Groupbox";

KxGroupBox::KxGroupBox() = default;

KxGroupBox::~KxGroupBox() = default;

bool KxGroupBox::Create(const KxWndPtr& parent, const KxString& caption)
{
    m_caption = caption;
    return Create(parent);
}

KxString KxGroupBox::GetWindowText()
{
    return m_caption;
}

void KxGroupBox::SetWindowText(const KxString& text)
{
    if (text == m_caption)
        return;
    m_caption = text;
    Redraw();
}

namespace
{
// One part of the frame; a skin without it leaves it out.
class CBorder
{
public:
    CBorder(IKxSkinService* pSkin, const wchar_t* pItem) : m_pPart(pSkin->GetElement(SECTION, pItem, 1))
    {
        // A part that doesn't exist becomes null, so its size is 0 by 0 and Draw() does nothing.
        // OnDraw() can therefore calculate with all parts without checking them.
        if (m_pPart && !m_pPart->Exists())
            m_pPart = nullptr;
    }
    KxSize GetSize() const { return m_pPart ? m_pPart->GetSize() : KxSize{}; }
    void Draw(IKxImage* pImage, const KxRect& rect) const
    {
        if (m_pPart && !rect.IsEmpty())
            m_pPart->Draw(pImage, rect, 0);
    }

private:
    IKxSkinElement* m_pPart;
};
}   // namespace

bool KxGroupBox::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    IKxFontManager* pFonts = KxImageApp::GetFontManager();
    IKxImage* pImage = pBuffer->GetImage();
    if (!pSkin || !pFonts || !pImage)
        return true;
    IKxFont* pFont = pFonts->CreateForControl(100, 175, false);
    const KxSize text = GetTextSize(m_caption, pFont);

    const CBorder left(pSkin, L"LeftBorder");
    const CBorder right(pSkin, L"RightBorder");
    const CBorder top(pSkin, L"TopBorder");
    const CBorder bottom(pSkin, L"BottomBorder");
    // The top band must hold the caption with a pixel above and below. With text 16 high and a
    // border 6 high it is 18, and the caption starts (18 - 16) / 2 = 1 below the top.
    const int nBand = std::max(text.cy + 2, top.GetSize().cy);
    const int nInnerLeft = rect.left + left.GetSize().cx;
    const int nInnerRight = rect.right - right.GetSize().cx;
    // The sides take the full height, corners included; top and bottom only fill the space between
    // them.
    left.Draw(pImage, {rect.left, rect.top, nInnerLeft, rect.bottom});
    right.Draw(pImage, {nInnerRight, rect.top, rect.right, rect.bottom});
    bottom.Draw(pImage, {nInnerLeft, rect.bottom - bottom.GetSize().cy, nInnerRight, rect.bottom});
    top.Draw(pImage, {nInnerLeft, rect.top, nInnerRight, rect.top + nBand});

    if (!m_caption.IsEmpty())
    {
        KxRect caption = KxRect::At({rect.left + 16, rect.top + (nBand - text.cy) / 2}, text);
        // Has to be tested before the right edge is limited, since afterwards it could no longer
        // be true. In a box from 0 to 100, text 90 wide would end at 106; it is cut at 84 and
        // drawn as one line.
        const bool bCut = caption.right > rect.right - 16;
        caption.right = std::min(caption.right, rect.right - 16);
        // Drawn after the top border and before the text, so that it covers the border behind the
        // caption.
        CBorder(pSkin, L"CaptionArea")
            .Draw(pImage, {rect.left + 6, caption.top - 2, caption.right + 10, caption.bottom + 2});
        const int nColor = pSkin->GetValue(SECTION, L"TextColor", -1);
        pImage->DrawText(m_caption, &caption, uint32_t(nColor), pFont,
                         KX_TEXT_PLAIN | (bCut ? uint32_t(KX_TEXT_ONE_LINE) : 0u), -1);
    }
    if (pFont)
        pFont->Release();
    return true;
}
