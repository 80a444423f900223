/*
 * Fills the corner between two scroll bars with the skin's Stump part, or with the panel colour if
 * there is none. It draws state 0 wherever the pointer is, so it shows no hover.
 */
#include "KxCoreLib/UI/controls/KxScrollbarStumpWnd.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

KxScrollbarStumpWnd::KxScrollbarStumpWnd(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

KxScrollbarStumpWnd::~KxScrollbarStumpWnd() = default;

bool KxScrollbarStumpWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    IKxSkinElement* pPart = KxTools::GetSkinPart(m_pSkin, m_skinSection, L"Stump");
    if (pPart)
        pPart->Draw(pBuffer->GetImage(), rect, 0);
    else
        pBuffer->FillSolidRect(rect, KxTools::GetColor(KX_COLOR_PANEL));
    return true;
}
