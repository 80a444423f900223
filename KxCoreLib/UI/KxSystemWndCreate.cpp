/*
 * Makes the X window of a KxSystemWnd and tells the window manager how to treat it. CreateEx
 * creates the window, registers it through SetHandle, has SetProperties write the hints and select
 * the events, then runs OnCreate, shows the window and lays it out. The hints come before showing
 * because window managers read them when a window is mapped. From OnCreate on, handlers may end
 * the window, so a probe guards each further step.
 */
#include "KxCoreLib/UI/KxSystemWnd.h"

#include "KxCoreLib/UI/KxRectGeometry.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxSkinColor.h"

static bool s_bNoInput = false;

void KxSystemWnd::SetNoInputWindows()
{
    s_bNoInput = true;
}

static unsigned long GetBackgroundPixel()
{
    const uint32_t nColor = KxTools::GetColor(KX_COLOR_GROUND);
    // Swaps the lowest and the third byte, since the colour keeps red lowest and the pixel has it
    // highest: 0x332211 becomes 0x112233.
    return ((nColor & 0xFF) << 16) | (nColor & 0xFF00) | ((nColor >> 16) & 0xFF);
}

static void AddWMHint(Display* pDisplay, Window nWindow, long nFlag)
{
    // Starts from the hints already set, because XSetWMHints replaces them all: the urgency flag
    // must not wipe out an earlier input hint.
    XWMHints* pHints = XGetWMHints(pDisplay, nWindow);
    if (!pHints)
        pHints = XAllocWMHints();
    if (!pHints)
        return;
    pHints->flags |= nFlag;
    if (nFlag == InputHint)
        pHints->input = 1;
    XSetWMHints(pDisplay, nWindow, pHints);
    XFree(pHints);
}

static void SetClassHint(Display* pDisplay, Window nWindow, const KxString& className)
{
    KxOwnedPtr<char> instance;
    KxOwnedPtr<char> program;
    className.ToUTF8(instance);
    KxWndTools::GetProgramWindowName().ToUTF8(program);
    // The class name serves as the instance part and the program's name as the class part. Both
    // buffers have to live until XSetClassHint returns.
    XClassHint hint{instance, program};
    XSetClassHint(pDisplay, nWindow, &hint);
}

static void SetTooltipType(Display* pDisplay, Window nWindow, Window nParent)
{
    const unsigned long nTooltip = XConnection::GetAtom("_NET_WM_WINDOW_TYPE_TOOLTIP");
    XConnection::SetProperty(nWindow, "_NET_WM_WINDOW_TYPE", XA_ATOM, &nTooltip, 1);
    XSetTransientForHint(pDisplay, nWindow, nParent);
}

static void SetApplicationModal(Window nWindow)
{
    const unsigned long hints[5] = {4, 0, 0, 1, 0};   // 4: only the input mode counts
    XConnection::SetProperty(nWindow, "_MOTIF_WM_HINTS", XConnection::GetAtom("_MOTIF_WM_HINTS"), hints, 5);
}

static void SetAttributes(Display* pDisplay, Window nWindow, bool bUnmanaged)
{
    XSetWindowAttributes attributes{};
    // With override_redirect set, the window manager neither places nor decorates the window.
    attributes.override_redirect = bUnmanaged;
    attributes.backing_store = bUnmanaged ? NotUseful : WhenMapped;
    attributes.save_under = !bUnmanaged;
    XChangeWindowAttributes(pDisplay, nWindow, CWOverrideRedirect | CWBackingStore | CWSaveUnder, &attributes);
}

// As deep as our pictures, whatever the parent is: the window of another toolkit may have 32 bits.
static Window CreateXWindow(Display* pDisplay, Window nParent, const KxRect& place)
{
    const int nScreen = DefaultScreen(pDisplay);
    XSetWindowAttributes attributes{};
    // Border and colormap are given explicitly because X would otherwise take them from the
    // parent, which fails with BadMatch when the depths differ.
    attributes.background_pixel = attributes.border_pixel = GetBackgroundPixel();
    attributes.colormap = DefaultColormap(pDisplay, nScreen);
    attributes.bit_gravity = NorthWestGravity;   // a new size keeps the picture until the next one is painted
    return XCreateWindow(pDisplay, nParent, place.left, place.top, unsigned(place.GetWidth()),
                         unsigned(place.GetHeight()), 0, DefaultDepth(pDisplay, nScreen), InputOutput,
                         DefaultVisual(pDisplay, nScreen), CWBackPixel | CWBorderPixel | CWColormap | CWBitGravity,
                         &attributes);
}

static long GetEventMask(uint32_t nExStyle)
{
    // Such a window lets the pointer through, so no button or motion events are selected for it.
    if (nExStyle & EX_STYLE_TRANSPARENT)
        return KeyPressMask | KeyReleaseMask | ExposureMask | StructureNotifyMask;
    const long nAlways = ExposureMask | StructureNotifyMask | PropertyChangeMask;
    if (s_bNoInput)
        return nAlways;
    // With the hint mask X may send a single motion event and then wait until the pointer is
    // queried, so whoever handles motion has to query it to get more.
    return nAlways | KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask | PointerMotionMask |
           PointerMotionHintMask;
}

// Clicks go to what lies below: the tooltip of a clipped text covers the very cell that the user points at.
static void LetThePointerThrough(Display* pDisplay, Window nWindow)
{
    // An empty list of rectangles leaves an empty input shape, while the visible shape stays as it
    // is.
    XShapeCombineRectangles(pDisplay, nWindow, ShapeInput, 0, 0, nullptr, 0, ShapeSet, YXBanded);
}

// What the styles mean to the window manager.
void KxSystemWnd::SetProperties(Display* pDisplay, const KxString& className, const KxString& title, uint32_t nExStyle,
                                uint32_t nStyle, unsigned long nParent, bool bUnmanaged)
{
    const Window nWindow = GetHandle();
    // Compared with the whole mask, so a style that has only some of its bits does not count as a
    // caption.
    const bool bCaption = (nStyle & STYLE_CAPTION) == STYLE_CAPTION;
    if (!bCaption)
        SetDecorated(false);
    const KxWndPtr owner = m_parent.IsWindow() ? m_parent->GetNativeParent(true) : KxWndPtr();
    // The root window does not count as an owner, since every top-level window lies in it.
    const bool bOwned = owner.IsValid() && owner.GetHandle() != DefaultRootWindow(pDisplay);
    // A dialog without an owner is found nowhere else.
    if (!(nStyle & (STYLE_MINIMIZE_BOX | STYLE_MAXIMIZE_BOX)) && (bOwned || !bCaption))
        ApplySkipTaskbar();
    SetClassHint(pDisplay, nWindow, className);
    if (bCaption || className == L"PWFrame")
        SetIconName(title);
    if (bCaption && !title.IsEmpty())
        SetWindowText(title);

    const bool bTooltip = (nExStyle & EX_STYLE_TOOL) && !(nExStyle & EX_STYLE_TOPMOST);
    if (bTooltip)
        SetTooltipType(pDisplay, nWindow, nParent);
    SetAttributes(pDisplay, nWindow, bUnmanaged);
    if (nExStyle & EX_STYLE_TRANSPARENT)
        LetThePointerThrough(pDisplay, nWindow);
    if (nStyle & STYLE_POPUP)
    {
        // Keeps it above its owner, and goes where the owner goes.
        if (bOwned)
            XSetTransientForHint(pDisplay, nWindow, owner.GetHandle());
        AskForState(true, "_NET_WM_STATE_ABOVE");
        if (bCaption)
        {
            SetApplicationModal(nWindow);
            AddWMHint(pDisplay, nWindow, XUrgencyHint);
        }
    }
    XSelectInput(pDisplay, nWindow, GetEventMask(nExStyle));
    // Taken from the same mask as the selection above, so it is false for transparent windows and
    // for those made after SetNoInputWindows.
    m_bInput = (GetEventMask(nExStyle) & ButtonPressMask) != 0;
    // By announcing this protocol the window gets a message when the user closes it; without it,
    // window managers usually cut the program's connection to the display.
    Atom nDelete = XConnection::GetAtom("WM_DELETE_WINDOW");
    XSetWMProtocols(pDisplay, nWindow, &nDelete, 1);
}

bool KxSystemWnd::CreateEx(uint32_t nExStyle, const KxString& className, const KxString& title, uint32_t nStyle,
                           const KxRect& rect, const KxWndPtr& parent, bool bUnmanaged)
{
    IKxDisplayService* pService = KxTools::GetDisplayService();
    Display* pDisplay = pService && pService->GetEventQueue(true) ? pService->GetDisplay(0) : nullptr;
    if (!pDisplay || IsWindow())
        return false;
    KxWndPtr nativeParent;
    if (parent.IsWindow())
    {
        // m_parent keeps the parent as it was given, from which SetProperties later finds the
        // owner; nativeParent serves as the X parent of a child window.
        m_parent = parent;
        nativeParent = parent->GetNativeParent(true);
    }
    m_nThreadId = GetCurrentThreadId();
    m_nProcessId = GetCurrentProcessId();

    const bool bChild = (nStyle & STYLE_CHILD) != 0;
    // Checked before anything is created, so a failure here leaves no X window behind.
    if (bChild && !nativeParent.IsWindow())
        return false;
    const Window nParent = bChild ? nativeParent.GetHandle() : DefaultRootWindow(pDisplay);
    KxRect place = rect;
    // X refuses a width or height of 0 with BadValue, so an empty rectangle becomes 1x1. The pair
    // of -1 means no maximum.
    ClampRectSize(place, {1, 1}, {-1, -1});
    SetHandle(CreateXWindow(pDisplay, nParent, place));
    if (pService->GetWindowRegistry(true)->Find(GetHandle(), true) != this)
    {
        // Calls the base class directly: OnCreate has not run yet, so neither Uninitialize nor
        // OnAfterDestroy has a part in this.
        KxMessageWnd::DestroyWindow();   // another thread was quicker
        return false;
    }
    m_bHasParent = bChild;
    // The first window is remembered on the display service; KxMessageWnd::SetHandle compares with
    // it to decide when to free the cursors.
    if (!pService->GetFirstWindow())
    {
        pService->SetFirstWindow(GetHandle());
        AddWMHint(pDisplay, GetHandle(), InputHint);
    }
    SetProperties(pDisplay, className, title, nExStyle, nStyle, nParent, bUnmanaged);

    KxWndDeleteProbe probe(this);
    // OnCreate already reports false when the window ended during OnInitialize; the probe also
    // covers overrides that return true regardless.
    if (!OnCreate() || !probe.IsWindow())
        return false;
    m_bVisible = (nStyle & STYLE_VISIBLE) != 0;
    if (m_bVisible)
        Show(true);
    // Show may run handlers too, so the window is checked again before the layout and once more
    // for the result.
    if (probe.IsWindow())
        RecalcLayout(false);
    return probe.IsWindow();
}

bool KxSystemWnd::CreateChild(const KxWndPtr& parent, const KxString& className)
{
    // The empty rectangle makes a 1x1 window in the parent's corner, which stays that small until
    // it is given a size.
    return CreateEx(EX_STYLE_NO_ACTIVATE, className, L"", STYLE_CHILD | STYLE_VISIBLE, {}, parent);
}

bool KxSystemWnd::CreateChildEx(const KxWndPtr& parent, const KxString& className, bool bVisible)
{
    // Without STYLE_VISIBLE, CreateEx skips Show but still does the layout.
    return CreateEx(EX_STYLE_NO_ACTIVATE | 0x10000, className, L"",
                    STYLE_CHILD | STYLE_CLIP_CHILDREN | (bVisible ? uint32_t(STYLE_VISIBLE) : 0), {}, parent);
}
