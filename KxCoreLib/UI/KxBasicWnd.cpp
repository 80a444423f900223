#include "KxCoreLib/UI/KxBasicWnd.h"

#include <string_view>

KxBasicWnd::KxBasicWnd(unsigned long /*nWindow*/) {}

KxBasicWnd::~KxBasicWnd() {}

bool KxBasicWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxBasicWnd") || KxCallbackWnd::IsKindOf(pClassName);
}

void KxBasicWnd::OnUninitialize()
{
    KxCallbackWnd::OnUninitialize();
}

bool KxBasicWnd::Close()
{
    return KxCallbackWnd::Close();
}

bool KxBasicWnd::DestroyWindow()
{
    return KxCallbackWnd::DestroyWindow();
}

KxString KxBasicWnd::GetWindowClass()
{
    return KxCallbackWnd::GetWindowClass();
}

bool KxBasicWnd::IsZoomed()
{
    return KxCallbackWnd::IsZoomed();
}

bool KxBasicWnd::IsIconic()
{
    return KxCallbackWnd::IsIconic();
}

void KxBasicWnd::EnableWindow(bool /*bEnable*/) {}

bool KxBasicWnd::IsWindowEnabled(bool /*bCheckParents*/)
{
    return false;
}

bool KxBasicWnd::ShowWindow(int /*nCommand*/)
{
    return false;
}

KxString KxBasicWnd::GetWindowText()
{
    return KxCallbackWnd::GetWindowText();
}

void KxBasicWnd::SetWindowText(const KxString& text)
{
    KxCallbackWnd::SetWindowText(text);
}

void KxBasicWnd::SetSticky(bool bSticky)
{
    KxCallbackWnd::SetSticky(bSticky);
}

bool KxBasicWnd::SetWindowPos(KxRect /*rect*/, uint32_t /*nFlags*/, const KxWndPtr& /*insertAfter*/)
{
    return false;
}

uint32_t KxBasicWnd::GetExStyle()
{
    return KxCallbackWnd::GetExStyle();
}

bool KxBasicWnd::ModifyStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags)
{
    return KxCallbackWnd::ModifyStyle(nRemove, nAdd, nFlags);
}

bool KxBasicWnd::ModifyExStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags)
{
    return KxCallbackWnd::ModifyExStyle(nRemove, nAdd, nFlags);
}

KxRect KxBasicWnd::GetWindowRect()
{
    return {};
}

KxRect KxBasicWnd::GetClientRect()
{
    return {};
}

KxRect KxBasicWnd::GetRectInParent()
{
    return {};
}

KxPoint KxBasicWnd::GetWindowPos()
{
    return KxCallbackWnd::GetWindowPos();
}

KxRect KxBasicWnd::GetNonClientBorders()
{
    return KxCallbackWnd::GetNonClientBorders();
}

KxWndPtr KxBasicWnd::GetParent()
{
    return KxCallbackWnd::GetParent();
}

void KxBasicWnd::SetParent(const KxWndPtr& parent)
{
    KxCallbackWnd::SetParent(parent);
}

void KxBasicWnd::ResetParent()
{
    KxCallbackWnd::ResetParent();
}

bool KxBasicWnd::IsParentOf(const KxWndPtr& /*window*/)
{
    return false;
}

KxWndPtr KxBasicWnd::GetOwner()
{
    return KxCallbackWnd::GetOwner();
}

bool KxBasicWnd::HasCapture()
{
    return false;
}

void KxBasicWnd::SetCapture() {}

void KxBasicWnd::BringToFront(bool bMapAndRaise, int nReason)
{
    KxCallbackWnd::BringToFront(bMapAndRaise, nReason);
}

bool KxBasicWnd::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxCallbackWnd::GetWantsSpecialKey(nKeysym);
}

bool KxBasicWnd::IsTabStop()
{
    return false;
}

void KxBasicWnd::SetHandle(unsigned long /*nWindow*/) {}

void KxBasicWnd::SetIconName(const KxString& /*text*/) {}

void KxBasicWnd::CollectChildWindows(unsigned long /*nWindow*/, KxNumberArray<unsigned long>& /*windows*/) {}

bool KxBasicWnd::SetWindowPosInternal(const KxWndPtr& /*insertAfter*/, int /*x*/, int /*y*/, int /*cx*/, int /*cy*/,
                                      uint32_t /*nFlags*/)
{
    return false;
}

KxWndPtr KxBasicWnd::GetDesktopWindow()
{
    return {};
}

void KxBasicWnd::CenterWindow(const KxWndPtr& /*anchor*/) {}

bool KxBasicWnd::GetWindowPlacement(KxWindowPlacement* /*pPlacement*/)
{
    return false;
}

bool KxBasicWnd::SetWindowPlacement(KxWindowPlacement* /*pPlacement*/)
{
    return false;
}

bool KxBasicWnd::Maximize()
{
    return false;
}

bool KxBasicWnd::Minimize()
{
    return false;
}

bool KxBasicWnd::Restore()
{
    return false;
}

void KxBasicWnd::ApplySkipTaskbar() {}

void KxBasicWnd::GetNetWmState(KxNumberArray<unsigned long>& /*atoms*/) {}

KxRect KxBasicWnd::GetVisibleRect()
{
    return {};
}

bool KxBasicWnd::ModifyStyleInternal(uint32_t /*nRemove*/, uint32_t /*nAdd*/, uint32_t /*nFlags*/)
{
    return false;
}
