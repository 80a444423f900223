#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

static constexpr int BOLD = 700;

void KxMenuLook::CReleaseFont::operator()(IKxFont* pFont) const
{
    pFont->Release();
}

IKxFont* KxMenuLook::GetTitleFont()
{
    IKxFontManager* pFonts = KxImageApp::GetFontManager();
    KxFontDescriptor descriptor;
    if (!m_pTitleFont && m_pFont && pFonts && m_pFont->GetDescriptor(&descriptor))
    {
        descriptor.m_nWeight = BOLD;
        m_pTitleFont.reset(pFonts->CreateFromDescriptor(&descriptor));
    }
    return m_pTitleFont ? m_pTitleFont.get() : m_pFont;
}

static IKxImage* GetSkinImage(IKxSkinService* pSkin, const wchar_t* pItem)
{
    IKxSkinElement* pElement = pSkin->GetElement(L"Menu", pItem, 1);
    return pElement ? pElement->GetImage() : nullptr;
}

static std::unique_ptr<IKxImage> CopyImage(IKxImage* pSource)
{
    std::unique_ptr<IKxImage> copy(pSource ? KxImageApp::CreateImage() : nullptr);
    if (copy && !copy->CopyFrom(pSource))
        copy.reset();
    return copy;
}

void KxMenuManager::LoadSkin()
{
    SetFont(nullptr);
    SetColors(DEFAULT_COLOR, DEFAULT_COLOR, DEFAULT_COLOR, DEFAULT_COLOR, DEFAULT_COLOR, DEFAULT_COLOR, DEFAULT_COLOR,
              true, true, true, false);
    IKxSkinService* pSkin = KxTools::GetSkin();
    const bool bSkinned = pSkin && pSkin->IsInUse();
    SetBackgroundImage(bSkinned ? GetSkinImage(pSkin, L"Back") : nullptr);
    IKxImage* pItem = bSkinned ? GetSkinImage(pSkin, L"Item") : nullptr;
    SetItemImages(pItem, pItem, 0, bSkinned ? 1 : 0);
    m_look.m_nAlpha = bSkinned ? pSkin->GetInteger(L"Menu", L"Alpha", 255, false) : 255;
    m_look.m_nMinTextHeight = 0;
    m_look.m_nItemPadding = ScaleForDPI(2);
}

void KxMenuManager::SetColors(uint32_t nText, uint32_t nBackground, uint32_t nSelection, uint32_t nSelectedText,
                              uint32_t nDisabledText, uint32_t nBorder, uint32_t nSeparator, bool bSeparators,
                              bool bSubMenuArrows, bool bScrollArrows, bool bTextChecks)
{
    const auto getColor = [](uint32_t nColor, int nDefault)
    { return nColor == DEFAULT_COLOR ? KxTools::GetColor(nDefault) : nColor; };
    m_look.m_nText = getColor(nText, KX_COLOR_MENU_TEXT);
    m_look.m_nBackground = getColor(nBackground, KX_COLOR_MENU_GROUND);
    m_look.m_nSelection = getColor(nSelection, KX_COLOR_MENU_SELECTION);
    m_look.m_nSelectedText = getColor(nSelectedText, KX_COLOR_MENU_SELECTED_TEXT);
    m_look.m_nDisabledText = getColor(nDisabledText, KX_COLOR_MENU_DISABLED_TEXT);
    m_look.m_nBorder = getColor(nBorder, KX_COLOR_FRAME);
    m_look.m_nSeparator = getColor(nSeparator, KX_COLOR_MENU_SEPARATOR);
    m_look.m_bSeparators = bSeparators;
    m_look.m_bSubMenuArrows = bSubMenuArrows;
    m_look.m_bScrollArrows = bScrollArrows;
    m_look.m_bTextChecks = bTextChecks;
}

void KxMenuManager::SetBackgroundImage(IKxImage* pImage)
{
    m_look.m_pBackgroundImage = CopyImage(pImage);
}

void KxMenuManager::SetItemImages(IKxImage* pItem, IKxImage* pSelected, int nItemState, int nSelectedState)
{
    m_look.m_nItemState = nItemState;
    m_look.m_nSelectedState = nSelectedState;
    m_look.m_pItemImage = CopyImage(pItem);
    m_look.m_pSelectedImage = CopyImage(pSelected);
}

void KxMenuManager::SetFont(IKxFont* pFont)
{
    IKxFontManager* pFonts = pFont ? nullptr : KxImageApp::GetFontManager();
    m_look.m_pFont = pFonts ? pFonts->GetDefaultFont() : pFont;
    m_look.m_pTitleFont.reset();
}
