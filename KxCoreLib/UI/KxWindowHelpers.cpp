#include "KxCoreLib/UI/KxWindowHelpers.h"

#include "KxCoreLib/UI/KxWindowPlacement.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxFontManager.h"

int ScaleForDPI(int nValue, int nMode)
{
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    return pScaler ? pScaler->Scale(nValue, nMode) : nValue;
}

KxSize ScaleSizeForDPI(KxSize* pSize, int nMode)
{
    *pSize = {ScaleForDPI(pSize->cx, nMode), ScaleForDPI(pSize->cy, nMode)};
    return *pSize;
}

KxRect ScaleRectForDPI(KxRect rect, int nMode)
{
    return {ScaleForDPI(rect.left, nMode), ScaleForDPI(rect.top, nMode), ScaleForDPI(rect.right, nMode),
            ScaleForDPI(rect.bottom, nMode)};
}

KxSize GetTextSize(const wchar_t* pText, IKxFont* pFont, uint32_t nFormat, int nMaxWidth)
{
    IKxFontManager* pFonts = KxImageApp::GetFontManager();
    return pFonts ? pFonts->GetTextExtent(pText, pFont, nFormat, nMaxWidth) : KxSize{};
}

KxRect GetWndRect(const KxWndPtr& window)
{
    return window ? window->GetWindowRect() : KxRect{};
}

KxRect GetWndClientRect(const KxWndPtr& window)
{
    return window ? window->GetClientRect() : KxRect{};
}

KxPoint GetCursorScreenPos()
{
    return KxWndTools::GetCursorPos();
}

// One question to the X server, which knows the place of the window too.
KxPoint GetCursorClientPos(const KxWndPtr& window)
{
    if (!window || window.GetHandle())
        return KxWndTools::GetCursorPos(window.GetHandle());
    return window->PointFromParent(GetCursorClientPos(window->GetParent()));
}

void GetCursorPosInWindow(KxPoint& point, const KxWndPtr& window)
{
    point = GetCursorClientPos(window);
}

KxWndPtr GetFocusWindow(bool bFlag)
{
    IKxFocusManager* pFocusManager = KxTools::GetFocusManager();
    return pFocusManager ? pFocusManager->GetFocus(bFlag) : KxWndPtr();
}

KxWndPtr GetNativeWndPtr(const KxWndPtr& window)
{
    KxWndPtr native = window;
    while (native && native->GetHandle() == 0)
        native = native->GetParent();
    return native;
}

bool GetWndPlacement(const KxWndPtr& window, KxWindowPlacement* pPlacement)
{
    *pPlacement = {};
    pPlacement->m_normal = GetWndRect(window);
    if (window && window->IsZoomed())
        pPlacement->m_nShowState = 3;
    else if (window && window->IsIconic())
        pPlacement->m_nShowState = 2;
    return true;
}

bool SetWndPlacement(const KxWndPtr& window, KxWindowPlacement* pPlacement)
{
    pPlacement->m_nLength = sizeof(*pPlacement);
    KxWndTools::SetWindowPos(window, pPlacement->m_normal, 0);
    return true;
}
