/*
 * Opens a popup outside the window manager's care and keeps its rectangle itself. Create makes the
 * window and gives the focus back to whoever had it. Show stores the rectangle in m_rcPopup before
 * it moves the window, and GetWindowRect and GetClientRect answer from that copy, so a layout that
 * runs during the move already sees the new size.
 */
#include "KxCoreLib/UI/popups/CTransparentPopupWnd.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

static constexpr uint32_t BACKGROUND = 0x404040;

CTransparentPopupWnd::CTransparentPopupWnd() = default;

CTransparentPopupWnd::~CTransparentPopupWnd() = default;

bool CTransparentPopupWnd::Create(const KxWndPtr& owner, const KxString& windowClass, bool bDisabled)
{
    m_bTranslucent = false;
    IKxSkinService* pSkin = KxTools::GetSkin();
    const int nSkinFlag = pSkin ? pSkin->GetFlag() : 0;
    // The skin's flag is 0 only while the window is made; the old value comes back below, also
    // when CreateEx fails.
    if (pSkin)
        pSkin->SetFlag(0);
    m_background.SetColor(BACKGROUND);
    KxWndPtr focus = ::GetFocusWindow();
    // Openbox gives every window that it manages the focus.
    constexpr bool UNMANAGED = true;
    const bool bCreated = CreateEx(EX_STYLE_TOPMOST | EX_STYLE_NO_ACTIVATE, windowClass, {},
                                   STYLE_POPUP | (bDisabled ? STYLE_DISABLED : 0u), {},
                                   owner.IsValid() ? owner : GetDesktopWindow(), UNMANAGED);
    if (pSkin)
        pSkin->SetFlag(nSkinFlag);
    if (focus.IsWindow())
        focus->SetFocus();
    return bCreated;
}

bool CTransparentPopupWnd::Show(const KxRect& rect, bool bShow)
{
    if (!IsWindow())
        return !bShow;
    // A popup that holds the focus passes it to its parent before it hides. That can run handlers
    // which destroy the popup, so the window is tested again afterwards.
    if (KxWndPtr parent = GetParent(); !bShow && parent.IsWindow() && HasFocusInside())
        parent->SetFocus();
    if (!IsWindow())
        return true;
    m_rcPopup = rect;   // which the layout asks for
    SetWindowPos(rect, bShow ? POS_SHOW | POS_NO_ACTIVATE : POS_HIDE, {});
    return true;
}

void CTransparentPopupWnd::OnPaint(const KxDrawTarget* pTarget, KxRect rect)
{
    m_nPaintCount++;
    KxDrawWnd::OnPaint(pTarget, rect);
}

void CTransparentPopupWnd::OnUninitialize()
{
    m_rcPopup = {};
    KxDrawWnd::OnUninitialize();
}

KxRect CTransparentPopupWnd::GetWindowRect()
{
    return m_rcPopup;   // also before the window manager has moved the window
}

KxRect CTransparentPopupWnd::GetClientRect()
{
    return KxRect::At({}, m_rcPopup.GetSize());
}
