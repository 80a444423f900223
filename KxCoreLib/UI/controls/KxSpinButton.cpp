/*
 * Draws an up or down arrow from the skin and turns each auto-repeat into a click.
 */
#include "KxCoreLib/UI/controls/KxSpinButton.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

#include <string_view>

KxSpinButton::KxSpinButton(int nDirection) : m_nDirection(nDirection)
{
    SetAutoRepeat(300, 80);
    m_bSingleClicks = true;
}

KxSpinButton::~KxSpinButton() = default;

bool KxSpinButton::IsKindOf(const char* pClassName)
{
    // The string_view makes the comparison go by characters; two plain pointers would be compared
    // by address.
    return pClassName == std::string_view("KxSpinButton") || KxButtonBase::IsKindOf(pClassName);
}

bool KxSpinButton::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    // Another direction, or no skin, draws nothing, not even the focus ring.
    if (!pSkin || (m_nDirection != UP && m_nDirection != DOWN))
        return true;
    if (IKxSkinElement* pPart = KxTools::GetSkinPart(pSkin, L"UpDown", m_nDirection == UP ? L"Up" : L"Down"))
        pPart->Draw(pBuffer->GetImage(), rect, m_nState);
    DrawFocusRing(pBuffer, rect);
    return true;
}

void KxSpinButton::OnAutoRepeat()
{
    Click();
}
