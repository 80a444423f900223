#pragma once

#include "interfaces/KxGeometry.h"

#include <cstdint>

class CGDIBuffer;
class CLayoutHelper;
class IKxDropTarget;
class IKxFont;
class IKxImage;
class IKxWndDeleteProbe;
class KxNativeEvent;
class KxString;
class KxWnd;
class KxWndPtr;
struct KxDrawTarget;
struct XdndState;

enum class KxWndState : uint32_t
{
    New,
    Creating,
    Created,
    Destroying,
    Destroyed,
    Wrapper,    // stands for an X window that the toolkit did not make
    Attached,   // took over an X window that was there before
};

// What ShowWindow does.
enum KxShowCommand : int
{
    SHOW_HIDDEN = 0,
    SHOW_MAXIMIZED = 3,
    SHOW_WITHOUT_FOCUS = 4,
    SHOW_NORMAL = 5,
    SHOW_MINIMIZED = 6,
    SHOW_RESTORED = 9
};

// What SetWindowPos does besides moving the window.
enum KxPosFlags : uint32_t
{
    POS_NO_SIZE = 0x1,
    POS_NO_MOVE = 0x2,
    POS_NO_ORDER = 0x4,
    POS_NO_ACTIVATE = 0x10,
    POS_SHOW = 0x40,
    POS_HIDE = 0x80,
    POS_STACK_TOP_IF = 0x1000000,   // as the X server names its ways to restack
    POS_STACK_ABOVE = 0x2000000,
    POS_STACK_BOTTOM_IF = 0x4000000,
    POS_STACK_BELOW = 0x8000000,
    POS_FULL_SCREEN = 0x40000000
};

// The buttons of the pointer as clicks name them.
enum KxMouseButton : int
{
    BUTTON_LEFT = 1,
    BUTTON_MIDDLE = 2,
    BUTTON_RIGHT = 3
};

// What a hit test wants of a window. Any value but 0 asks for an enabled and visible one.
enum KxHitFlags : uint32_t
{
    HIT_HOVER = 1,
    HIT_MOVE = 2,
    HIT_BUTTON = 3,   // labels let it through to what lies below them
    HIT_ANY = 4
};

// The window styles that have a meaning here.
enum KxWindowStyle : uint32_t
{
    STYLE_POPUP = 0x80000000,
    STYLE_CHILD = 0x40000000,
    STYLE_VISIBLE = 0x10000000,
    STYLE_DISABLED = 0x08000000,
    STYLE_CLIP_CHILDREN = 0x02000000,
    STYLE_CAPTION = 0x00C00000,
    STYLE_BORDER = 0x00800000,
    STYLE_DIALOG_FRAME = 0x00400000,
    STYLE_SYSTEM_MENU = 0x00080000,
    STYLE_SIZING_FRAME = 0x00040000,
    STYLE_MINIMIZE_BOX = 0x00020000,   // of a control: it begins a group
    STYLE_MAXIMIZE_BOX = 0x00010000,   // of a control: Tab stops there
    STYLE_GROUP = STYLE_MINIMIZE_BOX,
    STYLE_TAB_STOP = STYLE_MAXIMIZE_BOX,

    EX_STYLE_TOPMOST = 0x08,
    EX_STYLE_TRANSPARENT = 0x20,   // the pointer does not see the window
    EX_STYLE_TOOL = 0x80,
    EX_STYLE_NO_ACTIVATE = 0x08000000
};

// The X events that a window asks for, as XGetWindowAttributes tells them.
struct KxWindowEventMasks
{
    long nAllClients = 0;
    long nOwn = 0;   // of this program's connection
};

struct KxMinMaxInfo
{
    KxSize minimum;
    KxSize maximum;
};

// What a layout wants to know of a control.
struct KxSizeQuery
{
    enum Flags : uint32_t
    {
        PLAIN = 1,   // of a combo box: as large as an edit field
        HEIGHT = 2,
        WIDTH = 4
    };

    int nWidthLimit = -1;
    int nHeightLimit = -1;
    uint32_t nFlags = 0;
};

// What a window is told: by the display service of the tools library, and by the toolkit itself. Both libraries call
// these by their place in the table, so operations stand in their order and none may be added. Points are in client
// coordinates unless they say "screen". Any of them may delete the window: who calls one keeps its memory meanwhile.
class KxWndEvents
{
public:
    virtual int64_t Default() { return 0; }   // the standard processing of the current event
    virtual bool PreTranslateMessage(KxNativeEvent* /*pEvent*/) { return false; }   // true: the key is used up
    virtual int64_t OnMessage(uint32_t /*nMessage*/, uint64_t /*wParam*/, uint64_t /*lParam*/) { return 0; }
    virtual bool OnCreate() { return true; }
    virtual int64_t OnDestroy() { return Default(); }
    virtual int64_t OnClose() { return Default(); }
    virtual int64_t OnEvent6() { return Default(); }
    virtual int64_t OnEvent7() { return Default(); }
    virtual int64_t OnShowWindow(bool /*bShown*/, int /*nStatus*/) { return Default(); }
    virtual int64_t OnEvent9() { return Default(); }

    // 10
    virtual int64_t OnEvent10() { return Default(); }
    virtual int64_t OnEvent11() { return Default(); }
    virtual int64_t OnTimer(uint32_t nId) = 0;
    virtual void OnPaint(const KxDrawTarget* /*pTarget*/, KxRect /*rect*/) {}   // in device pixels
    // Draws into the buffer of the top-level window; false leaves out what would follow.
    virtual bool OnDraw(CGDIBuffer* /*pBuffer*/, KxRect /*rect*/, const KxPoint& /*pointer*/) { return true; }
    virtual void UpdateHoverFromPoint(const KxPoint& /*point*/) {}
    virtual void OnEvent16() {}   // before a layout
    virtual void OnSize(CLayoutHelper* /*pLayout*/) {}
    virtual void OnEvent18() {}   // after a layout
    virtual void OnSizeMessage(uint32_t /*nType*/, int /*nWidth*/, int /*nHeight*/) {}

    // 20
    virtual int64_t OnEvent20(uint32_t /*nType*/, int /*nWidth*/, int /*nHeight*/) { return Default(); }   // sized
    virtual int64_t OnEvent21() { return Default(); }
    virtual int64_t OnEvent22() { return Default(); }
    virtual int64_t OnGetMinMaxInfo(KxMinMaxInfo* /*pInfo*/) { return Default(); }
    virtual int64_t OnMouseMove(const KxPoint& point) = 0;
    virtual void OnMouseOver(const KxPoint& point) = 0;
    virtual void OnMouseEnter() {}
    virtual void OnMouseLeave() {}
    virtual int64_t OnLButtonDown(const KxPoint& point) = 0;
    virtual int64_t OnLButtonUp(const KxPoint& point) = 0;

    // 30
    virtual int64_t OnMButtonDown(const KxPoint& point) = 0;
    virtual int64_t OnMButtonUp(const KxPoint& point) = 0;
    virtual int64_t OnRButtonDown(const KxPoint& point) = 0;
    virtual int64_t OnRButtonUp(const KxPoint& point) = 0;
    // Button 1 goes back, 2 forward.
    virtual int64_t OnXButtonDown(const KxPoint& /*point*/, int /*nButton*/) { return Default(); }
    virtual int64_t OnXButtonUp(const KxPoint& /*point*/, int /*nButton*/) { return Default(); }
    virtual void OnClickBegin(const KxPoint& point, int nButton) = 0;   // KxMouseButton
    virtual void OnClickCancel() = 0;
    virtual void OnClick(const KxPoint& point, int nButton, int nCount) = 0;
    virtual void OnLClick(const KxPoint& /*point*/) {}

    // 40
    virtual void OnLDoubleClick(const KxPoint& /*point*/) {}
    virtual void OnLTripleClick(const KxPoint& /*point*/) {}
    virtual void OnMClick(const KxPoint& /*point*/) {}
    virtual void OnRClick(const KxPoint& /*point*/) {}
    // A notch is 120, up and to the right.
    virtual int64_t OnMouseWheel(int16_t /*nDelta*/, const KxPoint& /*point*/) { return Default(); }
    virtual int64_t OnMouseHWheel(int16_t /*nDelta*/, const KxPoint& /*point*/) { return Default(); }
    virtual int64_t OnEvent46() { return Default(); }   // the pointer capture was lost
    virtual int64_t OnEvent47() { return Default(); }
    virtual int64_t OnEvent48() { return Default(); }
    virtual XdndState* GetDropCallbacks() { return nullptr; }

    // 50
    // Reads the event masks and stops Expose events until SetWindowEventMask restores what was read.
    virtual KxWindowEventMasks GetWindowAttributes(unsigned long /*nWindow*/) { return {}; }
    virtual void SetWindowEventMask(unsigned long /*nWindow*/, const KxWindowEventMasks& /*masks*/) {}
    virtual int64_t OnKeyDown(uint32_t /*nKey*/, uint32_t /*nRepeat*/, uint32_t /*nFlags*/) { return Default(); }
    virtual int64_t OnKeyUp(uint32_t /*nKey*/, uint32_t /*nRepeat*/, uint32_t /*nFlags*/) { return Default(); }
    virtual int64_t OnChar(uint32_t /*nCharacter*/, uint32_t /*nRepeat*/, uint32_t /*nFlags*/) { return Default(); }
    virtual void OnEvent55() {}
    virtual int64_t OnEvent56() { return Default(); }
    virtual int64_t OnEvent57() { return Default(); }
    // The point is -1, -1 when a key asked for the menu.
    virtual bool OnContextMenu(const KxWndPtr& /*source*/, const KxPoint& /*screen*/) { return false; }
    virtual void OnSetFocus(const KxWndPtr& /*previous*/) {}

    // 60
    virtual void OnKillFocus(const KxWndPtr& /*next*/) {}
    virtual int64_t OnEvent61() { return Default(); }
    virtual int64_t OnEvent62(int /*nState*/, const KxWndPtr& /*window*/) { return Default(); }   // activated, or 0
    virtual bool OnEvent63() { return Default() != 0; }
    virtual int OnGetCursor(const KxPoint& /*point*/) { return 0; }   // KxCursorId; 0 for none
    virtual IKxFont* OnEvent65() { return nullptr; }                  // the font, which stays the window's
    virtual int64_t OnEvent66() { return Default(); }
    virtual int64_t OnEvent67() { return Default(); }
    virtual int64_t OnChangeCbChain(const KxWndPtr& /*removed*/, const KxWndPtr& /*next*/) { return Default(); }
    virtual bool OnEvent69() { return Default() != 0; }

    // 70
    virtual int64_t OnEvent70() { return Default(); }
    virtual int64_t OnEvent71() { return Default(); }
    virtual int64_t OnEvent72() { return Default(); }
    virtual int64_t OnEvent73() { return Default(); }
    virtual int64_t OnEvent74() { return Default(); }
    virtual int64_t OnEvent75() { return Default(); }
    virtual int64_t OnEvent76(IKxImage** /*ppImage*/) { return 0; }   // makes the drag image, which the caller deletes
    virtual int64_t OnEvent77() { return Default(); }
    virtual int64_t OnEvent78() { return Default(); }
    virtual int64_t OnAppMessage(uint64_t /*wParam*/, uint64_t /*lParam*/) { return 0; }

    // 80
    virtual void OnEvent80(int /*nDelta*/) {}   // scroll by
    virtual void OnEvent81() {}
    virtual int64_t OnChildNotify(int /*nCode*/, const KxString& /*text*/) { return 0; }   // from an options tree
    virtual void OnCommand(uint32_t /*wParam*/, uint32_t /*lParam*/) {}
    virtual void OnEvent84() {}
    virtual void OnEvent85() {}
    virtual int64_t OnEvent86() { return 0; }
    virtual int64_t OnUserMessage(uint32_t /*nMessage*/, uint64_t /*wParam*/, uint64_t /*lParam*/) { return 0; }
    virtual bool OnFocusCommand1(uint64_t /*nFirst*/, uint64_t /*nSecond*/) { return false; }
    virtual bool OnFocusCommand2(uint64_t /*nFirst*/, uint64_t /*nSecond*/) { return false; }

    // 90
    virtual bool OnFocusCommand3(uint64_t /*nFirst*/, uint64_t /*nSecond*/) { return false; }
    virtual bool OnFocusCommand4(uint64_t /*nFirst*/, uint64_t /*nSecond*/) { return false; }
    virtual bool OnFocusCommand5(uint64_t /*nFirst*/, uint64_t /*nSecond*/) { return false; }
    virtual bool OnFocusCommand6(uint64_t /*nFirst*/, uint64_t /*nSecond*/) { return false; }
    virtual bool OnFocusCommand7(uint64_t /*nFirst*/, uint64_t /*nSecond*/) { return false; }
    virtual int64_t OnEvent95() { return 0; }

protected:
    ~KxWndEvents() = default;
};

// Any window of the toolkit, a top-level X window or a control drawn into one. Belongs to the thread that made it.
class KxWnd : public KxWndEvents
{
public:
    virtual ~KxWnd() = default;   // 96, 97
    virtual const char* GetClassName() = 0;
    virtual bool IsKindOf(const char* pClassName) = 0;   // of this class or derived from it

    // 100
    virtual unsigned long GetHandle() { return 0; }   // the X window; 0 for a control
    virtual bool IsWindow() { return false; }         // exists on the screen
    virtual bool IsNativeWindow() { return false; }
    virtual unsigned long GetSafeHandle() { return GetHandle(); }
    virtual KxWndState GetState() = 0;
    virtual bool IsCreated(bool bRecursive) = 0;
    virtual bool IsDestroyed(bool bIncludeDestroying) = 0;
    virtual bool IsAttached() = 0;
    virtual uint64_t GetThreadId() = 0;
    virtual bool IsCurrentThread() = 0;

    // 110
    virtual int GetProcessId() = 0;
    virtual bool IsCurrentProcess() = 0;
    virtual void* GetInstance() = 0;
    virtual bool IsCurrentInstance() = 0;
    virtual void OnInitialize() = 0;
    virtual void OnUninitialize() = 0;
    virtual bool Close() { return false; }
    virtual bool DestroyWindow() { return false; }
    virtual bool IsKindOfInTree(const char* pClassName, bool bOrParents) = 0;
    virtual KxString GetWindowClass() = 0;

    // 120
    virtual bool IsZoomed() { return false; }
    virtual bool IsIconic() { return false; }
    virtual void EnableWindow(bool bEnable) = 0;
    virtual bool IsWindowEnabled(bool bCheckParents) = 0;
    virtual bool ShowWindow(int nCommand) = 0;   // KxShowCommand
    virtual bool IsWindowVisible(bool bCheckParents, bool bCheckArea) = 0;
    virtual bool IsEnabledAndVisible(uint32_t nFlags, bool bRecursive) = 0;   // flags 0 ask for nothing
    virtual bool IsVisibleWithArea() = 0;
    virtual void Show(bool bShow) { ShowWindow(bShow ? SHOW_WITHOUT_FOCUS : SHOW_HIDDEN); }
    virtual void Hide() { Show(false); }

    // 130
    virtual bool IsTopLevel() { return false; }
    virtual bool IsChild() { return true; }
    virtual KxString GetWindowText() = 0;
    virtual void SetWindowText(const KxString& /*text*/) {}
    virtual void SetSticky(bool /*bSticky*/) {}
    virtual bool IsScrollable() { return false; }
    virtual uint32_t GetMoveCount() = 0;
    virtual uint32_t GetLayoutCount() = 0;
    virtual bool IsLayoutPending() = 0;
    virtual void SetLayoutPending() = 0;

    // 140
    virtual KxSize GetPreferredSize(const KxSizeQuery& /*query*/) { return {-1, -1}; }   // -1: no preference
    virtual KxSize GetFixedSize() { return {-1, -1}; }
    virtual bool SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& insertAfter) = 0;   // KxPosFlags
    virtual uint32_t GetStyle() { return 0; }
    virtual uint32_t GetExStyle() { return 0; }
    virtual bool ModifyStyle(uint32_t /*nRemove*/, uint32_t /*nAdd*/, uint32_t /*nFlags*/) { return false; }
    virtual bool ModifyExStyle(uint32_t /*nRemove*/, uint32_t /*nAdd*/, uint32_t /*nFlags*/) { return false; }
    virtual int64_t SendMessage(uint32_t /*nMessage*/, uint64_t /*wParam*/, uint64_t /*lParam*/) { return 0; }
    virtual bool PostMessage(uint32_t /*nMessage*/, uint64_t /*wParam*/, uint64_t /*lParam*/) { return false; }
    virtual KxRect GetWindowRect() = 0;   // on the screen

    // 150
    virtual KxRect GetClientRect() = 0;
    virtual KxRect GetRectInParent() = 0;
    virtual KxRect GetRectInNativeParent() = 0;
    virtual KxPoint GetWindowPos() = 0;
    virtual KxPoint GetOffsetInNativeParent() = 0;
    virtual KxRect GetNonClientBorders() { return {0, 0, 0, 0}; }
    virtual void ClientToScreen(KxPoint& point) = 0;
    virtual void ClientToScreen(KxRect& rect) = 0;
    virtual void ScreenToClient(KxPoint& point) = 0;
    virtual void ScreenToClient(KxRect& rect) = 0;

    // 160
    virtual void ClientToParent(KxPoint& point) = 0;
    virtual void ClientToParent(KxRect& rect) = 0;
    virtual void ParentToClient(KxPoint& point) = 0;
    virtual void ParentToClient(KxRect& rect) = 0;
    virtual KxPoint PointToParent(KxPoint point) = 0;
    virtual KxPoint PointFromParent(KxPoint point) = 0;
    virtual void InvalidateRect(bool bUpdate, const KxRect* pRect, bool bNow) = 0;   // null for everything
    virtual void UpdateWindow() {}                                                   // paints what is invalid at once
    virtual KxWndPtr GetParent() = 0;
    virtual void SetParent(const KxWndPtr& parent) = 0;

    // 170
    virtual void ResetParent() {}
    virtual bool IsParentOf(const KxWndPtr& window) = 0;   // also of itself
    virtual KxWndPtr GetNativeParent(bool bIncludeSelf) = 0;
    virtual bool IsParentNative() = 0;
    virtual KxWndPtr GetTopLevelWindow() = 0;
    virtual KxWndPtr GetOwner() = 0;
    virtual bool HasCapture() = 0;
    virtual void SetCapture() = 0;
    virtual void ReleaseCapture() = 0;
    virtual void SetFocus() = 0;

    // 180
    virtual bool HasFocus(bool bIncludeChildren, bool bFlag) = 0;
    virtual bool IsForegroundWindow() = 0;
    virtual bool CanFocus() { return true; }
    virtual void BringToFront(bool /*bMapAndRaise*/, int /*nReason*/) {}
    virtual bool SetTimer(uint32_t nId, uint32_t nMilliseconds) = 0;   // repeats until it is killed
    virtual bool KillTimer(uint32_t nId) = 0;
    virtual bool GetWantsSpecialKey(uint32_t /*nKeysym*/) { return false; }
    virtual bool IsTabStop() = 0;
    virtual bool AddFadeAnimation(uint32_t /*nMilliseconds*/, KxRect /*rect*/) { return false; }
    virtual void StopFadeAnimations() {}

    // 190
    virtual bool AddControl(const KxWndPtr& /*control*/, bool /*bOwned*/) { return false; }
    virtual bool ReparentControl(const KxWndPtr& /*control*/, KxWnd* /*pNewParent*/) { return false; }
    virtual KxWnd* GetCaptureControl() { return nullptr; }
    virtual void SetCaptureControl(KxWnd* /*pControl*/) {}
    virtual bool SetControlTimer(KxWnd* /*pControl*/, uint32_t /*nId*/, uint32_t /*nMilliseconds*/) { return false; }
    virtual bool KillControlTimer(KxWnd* /*pControl*/, uint32_t /*nId*/) { return false; }
    virtual void OnControlParentChanged(KxWnd* pControl, const KxWndPtr& newParent) = 0;
    // Callable from any thread. The window tells its probes from its destructor.
    virtual void AddDeleteProbe(IKxWndDeleteProbe* pProbe) = 0;
    virtual void RemoveDeleteProbe(IKxWndDeleteProbe* pProbe) = 0;
    virtual KxWnd* GetEventTarget() { return this; }   // who receives this window's events

    // 200
    virtual void SetDropTarget(IKxDropTarget* pTarget, uint32_t nOwnership) = 0;
    virtual IKxDropTarget* GetDropTarget() = 0;
    virtual void SetSyncPaint(bool bSync) = 0;
    virtual bool IsSyncPaint() = 0;
    virtual void SetMark() = 0;
    virtual bool HitTestClient(const KxPoint& point, uint32_t nFlags) = 0;
    virtual bool HitTest(const KxPoint& pointInParent, uint32_t nFlags) = 0;
    virtual int64_t GetHoverItem(const KxPoint& /*point*/) { return 0; }   // what opens by resting on it; 0 for nothing
    virtual void OnHover(int64_t /*nItem*/) {}
    virtual bool IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime) = 0;

    // What is asked most often of the operations above.
    void Redraw() { InvalidateRect(false, nullptr, false); }   // all of it, soon
    bool IsFocused() { return HasFocus(false, false); }
    bool HasFocusInside() { return HasFocus(true, false); }
    bool IsVisible() { return IsWindowVisible(false, false); }   // not hidden itself; what is around it may be
    // A menu has the focus while it is open, but the keys come through the X window that it was opened from.
    bool IsMenu() { return IsKindOf("KxMenuWnd"); }
    bool IsInMenu() { return IsKindOfInTree("KxMenuWnd", true); }   // also the menu itself
};
