/*
 * Paints a top-level window in two layers, background below and controls above, and creates it
 * with the extended style for no activation, whatever normal style the caller asks for.
 */
#include "KxCoreLib/UI/KxControlsWnd.h"

#include <string_view>

KxControlsWnd::KxControlsWnd()
{
    m_background.SetParentBack();
}

KxControlsWnd::~KxControlsWnd() = default;

bool KxControlsWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    // Comes first, since it would otherwise paint over the controls.
    m_background.Draw(this, pBuffer, rect, 255, {});
    DrawControls(pBuffer, rect, pointer);
    return true;
}

bool KxControlsWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxControlsWnd") || KxDrawWnd::IsKindOf(pClassName);
}

bool KxControlsWnd::Create(const KxWndPtr& parent, const KxString& title, const KxString& className, uint32_t nStyle,
                           KxPoint position, KxSize size)
{
    return CreateEx(EX_STYLE_NO_ACTIVATE, className, title, nStyle, KxRect::At(position, size), parent);
}
