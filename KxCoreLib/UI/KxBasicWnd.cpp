#include "KxCoreLib/UI/KxBasicWnd.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWindowPlacement.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxWindowList.h"

#include <string_view>

static bool ReadAttributes(unsigned long nWindow, XWindowAttributes& attributes)
{
    Display* pDisplay = nWindow ? XConnection::GetDisplay() : nullptr;
    return pDisplay && XGetWindowAttributes(pDisplay, nWindow, &attributes) != 0;
}

// The outer top left corner in the X parent, and the size without the border; in pixels.
static bool ReadGeometry(unsigned long nWindow, KxRect& rect, unsigned long& nRoot, int& nBorder)
{
    Display* pDisplay = nWindow ? XConnection::GetDisplay() : nullptr;
    KxPoint corner;
    unsigned nWidth = 0;
    unsigned nHeight = 0;
    unsigned nBorderWidth = 0;
    unsigned nDepth = 0;
    if (!pDisplay ||
        !XGetGeometry(pDisplay, nWindow, &nRoot, &corner.x, &corner.y, &nWidth, &nHeight, &nBorderWidth, &nDepth))
        return false;
    rect = KxRect::At(corner, {int(nWidth), int(nHeight)});
    nBorder = int(nBorderWidth);
    return true;
}

static unsigned long GetXParent(unsigned long nWindow)
{
    unsigned long nParent = 0;
    KxNumberArray<unsigned long> children;
    XConnection::GetFamily(nWindow, nParent, children);
    return nParent;
}

static KxRect FromPixels(const KxRect& pixels, int nMode)
{
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    return pScaler ? pScaler->RectFromPixels(pixels, nMode) : pixels;
}

KxBasicWnd::KxBasicWnd(unsigned long nWindow)
{
    m_bVisible = false;
    if (!nWindow)
        return;
    KxBasicWnd::SetHandle(nWindow);
    ReadState();
    m_state = KxWndState::Wrapper;
}

KxBasicWnd::~KxBasicWnd()
{
    if (IKxTimerService* pTimers = KxTools::GetTimerService())
        pTimers->KillAllTimers(this);
}

void KxBasicWnd::SetHandle(unsigned long nWindow)
{
    m_nWindow = nWindow;
    ForgetSize();
    m_bVisible = false;
    m_bHasParent = false;
}

// Of an X window that was there before.
void KxBasicWnd::ReadState()
{
    XWindowAttributes attributes;
    m_bVisible = ReadAttributes(GetHandle(), attributes) && attributes.map_state == IsViewable;
    m_bHasParent = GetXParent(GetHandle()) != 0;
}

bool KxBasicWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxBasicWnd") || KxCallbackWnd::IsKindOf(pClassName);
}

bool KxBasicWnd::Close()
{
    const bool bWindow = IsWindow();
    if (bWindow)
        DestroyWindow();
    return bWindow;
}

bool KxBasicWnd::DestroyWindow()
{
    Display* pDisplay = m_nWindow ? XConnection::GetDisplay() : nullptr;
    if (pDisplay)
        XDestroyWindow(pDisplay, m_nWindow);
    SetHandle(0);
    return true;
}

KxString KxBasicWnd::GetWindowClass()
{
    return KxWndTools::GetWindowClassName(GetHandle());
}

// Places and sizes

KxRect KxBasicWnd::GetWindowRect()
{
    KxRect rect;
    Window nRoot = 0;
    Window nChild = 0;
    int nBorder = 0;
    if (!ReadGeometry(GetHandle(), rect, nRoot, nBorder))
        return {};
    KxPoint corner;
    XTranslateCoordinates(XConnection::GetDisplay(), GetHandle(), nRoot, -nBorder, -nBorder, &corner.x, &corner.y,
                          &nChild);
    return FromPixels(KxRect::At(corner, rect.GetSize()), 1);
}

KxRect KxBasicWnd::GetClientRect()
{
    KxSize size = m_size;
    if (size.cx < 0)
    {
        KxRect rect;
        Window nRoot = 0;
        int nBorder = 0;
        if (!ReadGeometry(GetHandle(), rect, nRoot, nBorder))
            return {};
        size = rect.GetSize();
        if (IsCurrentThread())   // which hears of every change
            m_size = size;
    }
    return FromPixels(KxRect::At({}, size), 0);
}

KxPoint KxBasicWnd::GetWindowPos()
{
    return GetWindowRect().GetTopLeft();
}

KxRect KxBasicWnd::GetRectInParent()
{
    KxRect rect = GetWindowRect();
    const KxWndPtr parent = GetParent();
    if (parent.IsValid())
        parent->ScreenToClient(rect);
    return rect;
}

KxRect KxBasicWnd::GetVisibleRect()
{
    if (!IsWindow())
        return {};
    KxRect rect = GetWindowRect();
    for (KxWndPtr window = GetParent(); window.IsWindow() && !window->IsNativeWindow(); window = window->GetParent())
        rect = rect.GetIntersection(window->GetWindowRect());
    return rect.IsEmpty() ? KxRect{} : rect;
}

KxRect KxBasicWnd::GetNonClientBorders()
{
    ReportNotImplemented(L"KxBasicWnd::GetNonClientBorders");
    return {};
}

void KxBasicWnd::CenterWindow(const KxWndPtr& anchor)
{
    const KxRect rect = GetWindowRect();
    KxRect area = GetWndRect(anchor ? anchor : GetParent());
    if (KxMonitor monitor; area.IsEmpty() && monitor.SelectMonitorFromRect(rect))
        area = monitor.GetMonitorRect();
    SetWindowPos(KxMonitor::CalcCenteredRect(rect.GetSize(), area), 0, {});
}

bool KxBasicWnd::GetWindowPlacement(KxWindowPlacement* pPlacement)
{
    return GetWndPlacement(this, pPlacement);
}

bool KxBasicWnd::SetWindowPlacement(KxWindowPlacement* pPlacement)
{
    KxWndDeleteProbe probe(this);
    if (!SetWndPlacement(this, pPlacement))
        return false;
    if (!probe.IsDeleted())
        m_bVisible = pPlacement->m_nShowState != 0;
    return true;
}

// Titles

KxString KxBasicWnd::GetWindowText()
{
    return KxWndTools::StringFromWindowText(GetHandle());
}

void KxBasicWnd::SetWindowText(const KxString& text)
{
    XConnection::SetNameProperty(GetHandle(), "_NET_WM_NAME", XA_WM_NAME, text);
}

void KxBasicWnd::SetIconName(const KxString& text)
{
    Display* pDisplay = XConnection::GetDisplay();
    const Window nWindow = GetHandle();
    if (!pDisplay || !nWindow)
        return;
    XConnection::SetNameProperty(nWindow, "_NET_WM_ICON_NAME", XA_WM_ICON_NAME, text);
    Pixmap nIcon = 0;
    Pixmap nMask = 0;
    KxIconData data;
    if (!KxTools::GetDisplayService()->GetApplicationIcon(pDisplay, nWindow, &nIcon, &nMask, &data) || !nIcon)
        return;
    if (data.nCount > 0)
        XConnection::SetProperty(nWindow, "_NET_WM_ICON", XA_CARDINAL, data.pItems, int(data.nBytes / sizeof(long)));
    XWMHints* pHints = XGetWMHints(pDisplay, nWindow);
    if (!pHints)
        pHints = XAllocWMHints();
    if (!pHints)
        return;
    pHints->flags |= IconPixmapHint | IconMaskHint;
    pHints->icon_pixmap = nIcon;
    pHints->icon_mask = nMask;
    XSetWMHints(pDisplay, nWindow, pHints);
    XFree(pHints);
}

// Parents and children

// Without a parent of its own the window has the one in the X tree, which the window manager may change at any time.
KxWndPtr KxBasicWnd::GetParent()
{
    KxWndPtr parent = m_parent;
    if (!parent.IsValid())
        parent.AttachHandle(GetXParent(GetHandle()), false);
    return parent;
}

void KxBasicWnd::SetParent(const KxWndPtr& parent)
{
    if (GetParent() == parent)
    {
        m_parent.Release();
        if (GetParent() == parent)
            return;
    }
    const KxWndPtr native = GetNativeWndPtr(parent);
    m_parent = parent;
    m_bHasParent = native.IsValid();
    const KxPoint position = GetRectInParent().GetTopLeft();
    const Window nParent = native.IsValid() ? native.GetHandle() : XConnection::GetRootWindow();
    if (nParent && GetHandle())
        XReparentWindow(XConnection::GetDisplay(), GetHandle(), nParent, position.x, position.y);
}

void KxBasicWnd::ResetParent()
{
    SetParent(GetParent());
}

bool KxBasicWnd::IsParentOf(const KxWndPtr& window)
{
    return window.IsWindow() ? KxWndTools::IsChildWindow(window, this, false)
                             : window.IsValid() && KxCallbackWnd::IsParentOf(window);
}

KxWndPtr KxBasicWnd::GetOwner()
{
    const KxWindowList* pWindows = KxTools::GetWindowList();
    const unsigned long nNewest = pWindows ? pWindows->GetNewest() : 0;
    return nNewest ? KxWndPtr(KxTools::GetWindowRegistry()->Find(nNewest, true)) : KxWndPtr();
}

KxWndPtr KxBasicWnd::GetDesktopWindow()
{
    KxWndPtr window;
    window.AttachHandle(XConnection::GetRootWindow(), false);
    return window;
}

void KxBasicWnd::CollectChildWindows(unsigned long nWindow, KxNumberArray<unsigned long>& windows)
{
    unsigned long nParent = 0;
    KxNumberArray<unsigned long> children;
    XConnection::GetFamily(nWindow, nParent, children);
    for (const unsigned long nChild : children)
    {
        windows.Add(nChild);
        CollectChildWindows(nChild, windows);
    }
}

// Input

void KxBasicWnd::EnableWindow(bool bEnable)
{
    constexpr long DISABLED = ExposureMask | StructureNotifyMask | FocusChangeMask;
    constexpr long ENABLED = DISABLED | KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask |
                             PointerMotionMask | PointerMotionHintMask | PropertyChangeMask | OwnerGrabButtonMask;
    Display* pDisplay = IsWindow() && m_state != KxWndState::Wrapper ? XConnection::GetDisplay() : nullptr;
    if (!pDisplay)
        return;
    XSelectInput(pDisplay, GetHandle(), bEnable ? ENABLED : DISABLED);
    m_bInput = bEnable;
}

// A window that is not ours, as the frame that a window manager puts around one, disables nothing.
bool KxBasicWnd::IsWindowEnabled(bool bCheckParents)
{
    if (m_state == KxWndState::Wrapper || !GetHandle())
        return true;
    if (!m_bInput)
        return false;
    for (KxWndPtr window = bCheckParents ? GetParent() : KxWndPtr(); window.IsValid(); window = window->GetParent())
        if (!window->IsWindowEnabled(false))
            return false;
    return true;
}

bool KxBasicWnd::IsTabStop()
{
    return IsWindow() && (GetStyle() & STYLE_TAB_STOP) && IsWindowEnabled(false) && IsVisible() &&
           !GetWindowRect().IsEmpty();
}

// The X server itself sends what belongs to a press to the window where it began.
bool KxBasicWnd::HasCapture()
{
    return false;
}

void KxBasicWnd::SetCapture()
{
    ReportNotImplemented(L"KxBasicWnd::SetCapture");
}

bool KxBasicWnd::GetWantsSpecialKey(uint32_t /*nKeysym*/)
{
    ReportNotImplemented(L"KxBasicWnd::GetWantsSpecialKey");
    return false;
}

uint32_t KxBasicWnd::GetExStyle()
{
    ReportNotImplemented(L"KxBasicWnd::GetExStyle");
    return 0;
}
