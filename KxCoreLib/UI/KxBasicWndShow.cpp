/*
 * Shows, hides, places and restyles a window by talking to the X server and, for states such as
 * maximized or full screen, by asking the window manager. ShowWindow turns its command into one of
 * these paths, while SetWindowPosInternal works out a rectangle, announces it in the size hints
 * and lets Configure send it. A place given to a window that is still hidden waits in m_placeToMap
 * until MapAndFocus maps the window. Focus changes, layout and first-show handlers can delete the
 * window on the way, so the longer methods hold a delete probe and ask it before they touch
 * members again.
 */
#include "KxCoreLib/UI/KxBasicWnd.h"

#include "KxCoreLib/UI/KxRectGeometry.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxProductInfo.h"

#include <algorithm>
#include <cstdio>
#include <utility>

namespace
{
// Why a window comes to the front. Some bring one of the host's own windows instead.
constexpr int REASON_HOST_DISPLAY = 2;
constexpr int REASON_HOST_LOUNGE = 3;
// BringToFront treats this value exactly like REASON_HOST_LOUNGE.
constexpr int REASON_HOST_LOUNGE_TOO = -994;
}   // namespace

// A failed query counts as not mapped. A window that is mapped inside an unmapped parent counts as
// mapped, because X reports it as unviewable and not as unmapped.
static bool IsMapped(unsigned long nWindow)
{
    XWindowAttributes attributes;
    return XGetWindowAttributes(XConnection::GetDisplay(), nWindow, &attributes) && attributes.map_state != IsUnmapped;
}

// States that the window manager keeps

bool KxBasicWnd::AskForState(bool bAdd, const char* pFirst, const char* pSecond)
{
    // The message starts with the action, where 1 adds and 0 removes, which is just what bAdd
    // converts to. Up to two states fit into one message, and 0 in the place of the second means
    // that there is none.
    return XConnection::AskWindowManager(
        GetHandle(), "_NET_WM_STATE",
        {bAdd, XConnection::GetAtom(pFirst), pSecond ? XConnection::GetAtom(pSecond) : 0});
}

bool KxBasicWnd::Maximize()
{
    // Both directions travel in one request, so the window manager can resize the window once
    // instead of twice.
    AskForState(true, "_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT");
    return true;
}

bool KxBasicWnd::Restore()
{
    // Only the maximized state is taken back. For a window that isn't maximized nothing is sent,
    // and the result is true all the same.
    if (IsZoomed())
        AskForState(false, "_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT");
    return true;
}

bool KxBasicWnd::Minimize()
{
    // A client can't iconify itself under X; it sends this message and the window manager does it.
    XConnection::AskWindowManager(GetHandle(), "WM_CHANGE_STATE", {IconicState});
    return true;
}

void KxBasicWnd::SetSticky(bool bSticky)
{
    AskForState(bSticky, "_NET_WM_STATE_STICKY");
}

void KxBasicWnd::ApplySkipTaskbar()
{
    // Remembered because window managers remove _NET_WM_STATE from a window that is withdrawn.
    // MapAndFocus sees the flag and writes the two states again.
    m_bSkipTaskbar = true;
    const unsigned long atoms[] = {XConnection::GetAtom("_NET_WM_STATE_SKIP_TASKBAR"),
                                   XConnection::GetAtom("_NET_WM_STATE_SKIP_PAGER")};
    XConnection::SetProperty(GetHandle(), "_NET_WM_STATE", XA_ATOM, atoms, 2);
}

void KxBasicWnd::GetNetWmState(KxNumberArray<unsigned long>& atoms)
{
    XConnection::GetAtomsProperty(GetHandle(), "_NET_WM_STATE", atoms);
}

// The property holds atoms and not names, so the name is turned into its atom before the search.
static bool Contains(const KxNumberArray<unsigned long>& atoms, const char* pName)
{
    return std::find(atoms.begin(), atoms.end(), XConnection::GetAtom(pName)) != atoms.end();
}

// Reads what the window manager has recorded, not what Maximize last asked for, so the answer may
// lag behind a request. A window maximized in one direction only doesn't count as zoomed.
bool KxBasicWnd::IsZoomed()
{
    KxNumberArray<unsigned long> atoms;
    GetNetWmState(atoms);
    return Contains(atoms, "_NET_WM_STATE_MAXIMIZED_HORZ") && Contains(atoms, "_NET_WM_STATE_MAXIMIZED_VERT");
}

bool KxBasicWnd::IsIconic()
{
    KxNumberArray<unsigned long> atoms;
    GetNetWmState(atoms);
    // Window managers set this state on minimized windows; there is no separate state for iconic
    // ones.
    return Contains(atoms, "_NET_WM_STATE_HIDDEN");
}

// Showing

bool KxBasicWnd::ShowWindow(int nCommand)
{
    if (!IsWindow() || !XConnection::GetDisplay())
        return false;
    // A control counts as visible only if the control windows around it are. The loop climbs from
    // parent to parent and stops at the first hidden one or at the first that is no KxControlWnd.
    // With SHOW_NORMAL inside a hidden control, m_bVisible ends as false and the window is
    // withdrawn below instead of mapped.
    m_bVisible = nCommand != SHOW_HIDDEN;
    for (KxWndPtr window = m_parent; m_bVisible && window.IsValid() && window->IsKindOf("KxControlWnd");
         window = window->GetParent())
        m_bVisible = window->IsVisible();

    // Mapping and focusing can run handlers that delete this window, so the members are read again
    // only after the probe has been asked.
    KxWndDeleteProbe probe(this);
    if (!m_bVisible)
        Withdraw();
    else if (nCommand == SHOW_RESTORED)
        Restore();
    else if (nCommand == SHOW_MAXIMIZED)
        Maximize();
    else if (nCommand == SHOW_MINIMIZED)
        Minimize();
    else
        MapAndFocus(nCommand != SHOW_WITHOUT_FOCUS);

    if (probe.IsWindow() && m_bVisible && !m_bShownOnce)
    {
        // Set before the call, so that a ShowWindow from within OnFirstShow doesn't start it a
        // second time.
        m_bShownOnce = true;
        OnFirstShow();
    }
    return true;
}

void KxBasicWnd::Withdraw()
{
    // For a top-level window an unmap alone isn't enough: XWithdrawWindow also sends the root
    // window the notice from which the window manager learns to let go of it. A child has no
    // window manager to tell.
    Display* pDisplay = XConnection::GetDisplay();
    if (IsTopLevel())
        XWithdrawWindow(pDisplay, GetHandle(), DefaultScreen(pDisplay));
    else
        XUnmapWindow(pDisplay, GetHandle());
    XFlush(pDisplay);   // the caller may be busy for long now
}

// Tells the window manager whether a window that appears takes the keyboard. Giving it back afterwards would come
// before the window manager gives it away.
static void SetFocusOnMap(Display* pDisplay, unsigned long nWindow, bool bTakeFocus)
{
    // A user time of zero asks the window manager not to focus the window when it is mapped. When
    // focus is wanted, the property is deleted, so that a zero from an earlier showing doesn't
    // linger.
    constexpr unsigned long NEVER = 0;
    if (bTakeFocus)
        XDeleteProperty(pDisplay, nWindow, XConnection::GetAtom("_NET_WM_USER_TIME"));
    else
        XConnection::SetProperty(nWindow, "_NET_WM_USER_TIME", XA_CARDINAL, &NEVER, 1);
}

void KxBasicWnd::MapAndFocus(bool bTakeFocus)
{
    Display* pDisplay = XConnection::GetDisplay();
    if (m_bSkipTaskbar)
        ApplySkipTaskbar();
    // Window managers read these properties when a window is mapped, so they are written before
    // XMapWindow. A window that is mapped already skips this part and is only raised and focused.
    if (!IsMapped(GetHandle()))
    {
        SetFocusOnMap(pDisplay, GetHandle(), bTakeFocus);
        XMapWindow(pDisplay, GetHandle());
        // i3 takes the place for that of its frame when a window appears, but not when it moves.
        if (const std::optional<KxPoint> place = std::exchange(m_placeToMap, {}))
            XMoveWindow(pDisplay, GetHandle(), place->x, place->y);
    }
    XRaiseWindow(pDisplay, GetHandle());
    if (bTakeFocus && !HasFocusInside())   // one of its controls may have it already
        SetFocus();
}

void KxBasicWnd::BringToFront(bool bMapAndRaise, int nReason)
{
    Display* pDisplay = XConnection::GetDisplay();
    const bool bHostDisplay = nReason == REASON_HOST_DISPLAY;
    const bool bHostLounge = nReason == REASON_HOST_LOUNGE || nReason == REASON_HOST_LOUNGE_TOO;
    // With a host reason the call goes on even if this window is hidden, since another window may
    // be the one to raise. In the other cases a hidden window stays as it is.
    if (!pDisplay || !IsWindow() || (!bHostDisplay && !bHostLounge && !IsVisible()))
        return;
    if (bMapAndRaise)
        XMapRaised(pDisplay, GetHandle());
    if (bHostDisplay || bHostLounge)
    {
        const Window nHost = KxWndTools::FindWindowByClass(bHostDisplay ? L"Velmora Display Class"
                                                                        : L"Velmora Lounge View OpenGL Class");
        // If the host's window isn't found, the code goes on and raises this window's own
        // top-level window instead.
        if (nHost)
        {
            XMapRaised(pDisplay, nHost);
            return;
        }
    }
    KxWndDeleteProbe probe(this);
    const KxWndPtr topLevel = GetTopLevelWindow();
    if (topLevel.IsWindow())
    {
        // Asked before XMapRaised, which would change the answer. A window that was unmapped may
        // have lost its contents and is redrawn.
        const bool bMapped = IsMapped(topLevel.GetHandle());
        XMapRaised(pDisplay, topLevel.GetHandle());
        if (!bMapped)
            topLevel->Redraw();
    }
    // Redraw may have deleted this window. Focus that already lies on one of its controls is left
    // there.
    if (probe.IsWindow() && !HasFocusInside())
        SetFocus();
}

// Place, size and stacking

bool KxBasicWnd::SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& insertAfter)
{
    // The stacking flags count only together with a valid insertAfter; without one, POS_NO_ORDER
    // is added and the window keeps its level.
    return SetWindowPosInternal(insertAfter, rect.left, rect.top, rect.GetWidth(), rect.GetHeight(),
                                insertAfter.IsValid() ? nFlags : nFlags | POS_NO_ORDER);
}

static int GetStackMode(uint32_t nFlags)
{
    // If several flags are set, the first in this order wins. None gives -1 and not 0, because 0
    // is the value of Above in X.
    return nFlags & POS_STACK_ABOVE       ? Above
           : nFlags & POS_STACK_TOP_IF    ? TopIf
           : nFlags & POS_STACK_BOTTOM_IF ? BottomIf
           : nFlags & POS_STACK_BELOW     ? Below
                                          : -1;
}

// Sends what changes to the X server. A change of the full screen state tells in bGeometry whether the window still
// gets the new place.
void KxBasicWnd::Configure(const KxRect& pixels, uint32_t nFlags, bool& bGeometry)
{
    Display* pDisplay = XConnection::GetDisplay();
    XWindowChanges changes{};
    changes.x = pixels.left;
    changes.y = pixels.top;
    changes.width = pixels.GetWidth();
    changes.height = pixels.GetHeight();
    constexpr unsigned PLACE = CWX | CWY;
    constexpr unsigned SIZE = CWWidth | CWHeight;
    unsigned nMask = 0;

    const bool bFullScreen = (nFlags & POS_FULL_SCREEN) != 0;
    // Taken both on entering and on leaving full screen, but not with POS_NO_SIZE. On entering,
    // the rectangle goes out here and bGeometry becomes false, so that it isn't sent again below.
    // On leaving, bGeometry becomes true and the normal rectangle follows once the state has been
    // asked for.
    if (!(nFlags & POS_NO_SIZE) && (bFullScreen || m_bFullScreen))
    {
        m_bFullScreen = bFullScreen;
        AskForState(bFullScreen, "_NET_WM_STATE_FULLSCREEN");
        if (bFullScreen)   // also without a window manager
            XConfigureWindow(pDisplay, GetHandle(), PLACE | SIZE, &changes);
        XSync(pDisplay, false);
        bGeometry = !bFullScreen;
    }
    // POS_NO_SIZE alone leaves CWX and CWY in the mask, POS_NO_MOVE alone leaves the width and
    // height, and both together leave nothing. X ignores the fields of changes whose bits are
    // missing.
    if (bGeometry)
        nMask = (nFlags & POS_NO_MOVE ? 0 : PLACE) | (nFlags & POS_NO_SIZE ? 0 : SIZE);
    if (!(nFlags & POS_NO_ORDER) && GetStackMode(nFlags) >= 0)
    {
        nMask |= CWStackMode;
        changes.stack_mode = GetStackMode(nFlags);
    }
    if (nMask)
        XConfigureWindow(pDisplay, GetHandle(), nMask, &changes);
    ForgetSize();
}

// Says that the place is meant, and means the window without its frame: with any other gravity a window that opens
// where it was moves by the title bar each time. No resize increments: with them window managers cut dialogs and menus.
void KxBasicWnd::SetSizeHints(KxPoint position)
{
    Display* pDisplay = XConnection::GetDisplay();
    XSizeHints hints{};
    long nSupplied = 0;
    // The present hints are read first and written back with the changes, so that the limits from
    // LimitSize survive a move. LimitSize does the same for the position and gravity set here.
    XGetWMNormalHints(pDisplay, GetHandle(), &hints, &nSupplied);
    hints.flags |= PPosition | PWinGravity;
    hints.x = position.x;
    hints.y = position.y;
    hints.win_gravity = StaticGravity;
    XSetWMNormalHints(pDisplay, GetHandle(), &hints);
    // Kept for MapAndFocus, which moves the window there once after mapping it and then forgets
    // the place.
    if (!m_bVisible)
        m_placeToMap = position;
}

void KxBasicWnd::LimitSize(KxSize minimum, KxSize maximum)
{
    constexpr int NO_LIMIT = 32767;   // of X itself
    Display* pDisplay = IsWindow() ? XConnection::GetDisplay() : nullptr;
    if (!pDisplay)
        return;
    XSizeHints hints{};
    long nSupplied = 0;
    XGetWMNormalHints(pDisplay, GetHandle(), &hints, &nSupplied);
    hints.flags |= PMinSize | PMaxSize;
    hints.min_width = std::max(minimum.cx, 1);
    hints.min_height = std::max(minimum.cy, 1);
    // A negative maximum lifts the limit in that direction: {-1, 300} gives 32767 by 300. Zero
    // becomes 1, as does a minimum below 1.
    hints.max_width = maximum.cx < 0 ? NO_LIMIT : std::max(maximum.cx, 1);
    hints.max_height = maximum.cy < 0 ? NO_LIMIT : std::max(maximum.cy, 1);
    XSetWMNormalHints(pDisplay, GetHandle(), &hints);
}

bool KxBasicWnd::SetWindowPosInternal(const KxWndPtr& /*insertAfter*/, int x, int y, int cx, int cy, uint32_t nFlags)
{
    Display* pDisplay = IsWindow() ? XConnection::GetDisplay() : nullptr;
    if (!pDisplay)
        return false;
    // Layout and show handlers called further down may try to place this window again. Such a
    // nested call is refused with false, and the outer one goes on.
    if (m_bInSetWindowPos)
    {
        fputs("trying to reenter KxBasicWnd::SetWindowPosInternal\n", stderr);
        return false;
    }
    KxWndDeleteProbe probe(this);
    m_bInSetWindowPos = true;

    // The caller's coordinates become those of the native parent, then negative ones are cut. A
    // top-level window meant for (-20, -5) lands at (0, 0), a child at (0, -5).
    const KxPoint offset = GetOffsetInNativeParent();
    // A child may scroll out of its parent at the top.
    const KxPoint position{std::max(x + offset.x, 0), IsTopLevel() ? std::max(y + offset.y, 0) : y + offset.y};
    KxRect rect = KxRect::At(position, {std::max(cx, 0), std::max(cy, 0)});
    // An all-zero rectangle, or both POS_NO_SIZE and POS_NO_MOVE, means that there is no geometry
    // to send. Such a call can still change stacking, visibility or full screen.
    bool bGeometry = !(rect == KxRect{}) && !((nFlags & POS_NO_SIZE) && (nFlags & POS_NO_MOVE));
    if (nFlags & POS_HIDE)
        Hide();
    // The present rectangle is fetched only if a part of it is to be kept; that part then replaces
    // the caller's.
    const KxRect now = nFlags & (POS_NO_MOVE | POS_NO_SIZE) ? GetWindowRect() : KxRect{};
    rect = KxRect::At(nFlags & POS_NO_MOVE ? now.GetTopLeft() : rect.GetTopLeft(),
                      nFlags & POS_NO_SIZE ? now.GetSize() : rect.GetSize());
    // X refuses a width or height of zero with an error, hence the minimum of 1.
    if (bGeometry)
        ClampRectSize(rect, {1, 1}, {-1, -1});
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    // Scaling comes last, so all the arithmetic above is in unscaled units. Without a scaler the
    // numbers are used as pixels.
    const KxRect pixels = pScaler ? pScaler->RectToPixels(rect, 1) : rect;
    if (bGeometry && !(nFlags & POS_FULL_SCREEN) && !IsSyncPaint())
        SetSizeHints(pixels.GetTopLeft());
    Configure(pixels, nFlags, bGeometry);
    // Configure may have changed bGeometry, so the layout runs only if a new size was sent along
    // the normal path.
    if (bGeometry && !(nFlags & POS_NO_SIZE))
        RecalcLayout(false);

    if (probe.IsWindow() && (nFlags & POS_SHOW))
        ShowWindow(nFlags & POS_NO_ACTIVATE ? SHOW_WITHOUT_FOCUS : SHOW_NORMAL);
    if (probe.IsWindow() && (nFlags & POS_SHOW) && !(nFlags & POS_NO_ACTIVATE) && !IsSyncPaint() && IsFocused())
        SetFocus();
    // The object is gone, so not even the reentry flag may be reset.
    if (probe.IsDeleted())
        return true;
    m_bInSetWindowPos = false;
    m_nMoveCount++;
    return true;
}

// Styles

bool KxBasicWnd::ModifyStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags)
{
    return ModifyStyleInternal(nRemove, nAdd, nFlags);
}

bool KxBasicWnd::ModifyExStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags)
{
    return ModifyStyleInternal(nRemove, nAdd, nFlags);
}

void KxBasicWnd::SetDecorated(bool bDecorated)
{
    // The fields are flags, functions, decorations, input mode and status. They are unsigned long
    // because Xlib takes 32-bit property items as longs, even where a long has 64 bits.
    const unsigned long hints[5] = {2, 0, bDecorated, 0, 0};   // 2: only the decorations count
    XConnection::SetProperty(GetHandle(), "_MOTIF_WM_HINTS", XConnection::GetAtom("_MOTIF_WM_HINTS"), hints, 5);
}

static KxString GetStandaloneTitle()
{
    IKxProductInfo* pProduct = KxTools::GetProductInfo(true);
    KxString folder = pProduct ? TakeDllText(pProduct->GetUserDataFolder()) : KxString();
    folder.EnsureTrailingChar(L'/');
    return KxFilename(folder).GetParentFolder(false);
}

// A child window can leave its parent, as a window of its own, and come back.
bool KxBasicWnd::ModifyStyleInternal(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags)
{
    Display* pDisplay = IsWindow() ? XConnection::GetDisplay() : nullptr;
    // While a parent is still saved, another request to leave is refused, as it would overwrite
    // the parent to come back to.
    if (!pDisplay || ((nRemove & STYLE_CHILD) && m_savedParent.IsValid()))
        return false;
    if (nRemove & STYLE_CHILD)
    {
        ReportNotImplemented(L"KxBasicWnd::ModifyStyleInternal - No longer a child window");
        // Taken down before the window moves to the root, since afterwards the old parent could no
        // longer be found from it.
        const KxWndPtr parent = GetNativeParent(false);
        if (parent.GetHandle())
            m_savedParent = parent;
        m_bHasParent = false;
        XReparentWindow(pDisplay, GetHandle(), XConnection::GetRootWindow(), 0, 0);
        SetWindowText(GetStandaloneTitle());
        SetDecorated(true);
        XMapRaised(pDisplay, GetHandle());
        // The flags that keep size, place, order and activation are added, so the zeros are
        // ignored and only the caller's remaining flags, such as POS_SHOW, take effect.
        if (nFlags)
            SetWindowPosInternal({}, 0, 0, 0, 0, nFlags | POS_NO_SIZE | POS_NO_MOVE | POS_NO_ORDER | POS_NO_ACTIVATE);
    }
    if (nAdd & STYLE_CHILD)
    {
        if (m_savedParent.GetHandle())
        {
            // The window manager puts what it still holds back on the desktop.
            XWithdrawWindow(pDisplay, GetHandle(), DefaultScreen(pDisplay));
            // XSync only makes sure that the server has handled the withdrawal. The window manager
            // is another client that reacts in its own time, and the half second is for that; the
            // calling thread is blocked meanwhile.
            XSync(pDisplay, false);
            Sleep(500);
            XReparentWindow(pDisplay, GetHandle(), m_savedParent.GetHandle(), 0, 0);
            // The withdrawal unmapped the window, so a visible one has to be mapped again in its
            // old parent.
            if (m_bVisible)
                XMapWindow(pDisplay, GetHandle());
            m_bHasParent = true;
        }
        ReportNotImplemented(L"KxBasicWnd::ModifyStyleInternal - Making into a child window");
        SetDecorated(false);
        // With the saved parent released, the window can leave again later.
        m_savedParent.Release();
    }
    if (nRemove & STYLE_VISIBLE)
        ReportNotImplemented(L"KxBasicWnd::ModifyStyleInternal - No longer a visible window");
    if (nAdd & STYLE_VISIBLE)
        ReportNotImplemented(L"KxBasicWnd::ModifyStyleInternal - Making into a visible window");
    return true;
}
