/*
 * Draws the composed text on a white ground, inset by 6 on each side.
 */
#include "KxCoreLib/UI/controls/edit/KxIMECompositionWnd.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxSkinColor.h"

#include <string_view>

KxIMECompositionWnd::~KxIMECompositionWnd()
{
    // Done here and not left to the base class, so that calls during the destruction still find
    // m_text and the overrides of this class.
    DestroyWindow();
}

bool KxIMECompositionWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    pBuffer->FillSolidRect(rect, 0xFFFFFF);
    KxRect textRect = rect.GetDeflated(6, 6);
    pBuffer->GetImage()->DrawText(m_text, &textRect, KxTools::GetColor(KX_COLOR_TEXT), nullptr,
                                  KX_TEXT_MIDDLE | KX_TEXT_PLAIN, -1);
    return true;
}

bool KxIMECompositionWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxIMECompositionWnd") || KxDrawWnd::IsKindOf(pClassName);
}
