/*
 * Runs dialogs: it looks for an owner, creates the window, puts it where the user left it and, for
 * a modal one, loops until it ends. RunModal disables the owner, and RestoreOwnerAndFocus undoes
 * that; it empties the members it reads, so a second call does nothing. EndPopup stores the
 * result, frees the owner, saves the placement and destroys the window, in that order. While
 * m_bCreating is set, CanLayout holds the layout back.
 */
#include "KxCoreLib/UI/popups/KxPopupWnd.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWindowPlacement.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/KxNativeEvent.h"

#include <algorithm>
#include <cmath>

static constexpr uint32_t TIMER_TO_FRONT = 5006;
static constexpr int TO_FRONT = -2000;   // the reason that also gives the focus

static constexpr int LEAST_SIDE = 16;   // of a window that can still be used, in design pixels

KxPopupWnd::KxPopupWnd() = default;

KxPopupWnd::~KxPopupWnd()
{
    RestoreOwnerAndFocus();   // somebody deleted the popup while it ran
}

int KxPopupWnd::DoModal(const KxWndPtr& owner, KxSize size)
{
    // A window that CreatePopup has already made is used as it is; owner and size then have no
    // effect.
    if (!IsWindow() && !CreatePopup(owner, size))
        return RESULT_NONE;
    return RunModal();
}

bool KxPopupWnd::CreatePopup(const KxWndPtr& owner, KxSize size, bool bStandalone, bool bPlaceNow)
{
    const KxHandlerScope scope;   // programs call this between two events too
    m_bCreating = true;
    // Asked before the window is created, because afterwards the focus may already be elsewhere.
    m_wndFocusRestore = ::GetFocusWindow();
    KxWndPtr parent = bStandalone ? KxWndPtr() : FindOwnerWindow(owner);

    uint32_t nStyle = STYLE_CLIP_CHILDREN | STYLE_CAPTION | (HasSystemMenu() ? STYLE_SYSTEM_MENU : 0u);
    if (GetResizeMode() != FIXED_SIZE)
        nStyle |= STYLE_SIZING_FRAME | STYLE_MAXIMIZE_BOX;
    else
        nStyle |= HasThinBorder() ? STYLE_BORDER : STYLE_DIALOG_FRAME;
    nStyle |= bStandalone ? uint32_t(STYLE_MINIMIZE_BOX) : uint32_t(STYLE_POPUP);
    const bool bCreated = CreateEx(0, L"Velmora Popup Class", GetTitle(), nStyle, KxRect::At({}, size), parent);
    // Without bPlaceNow the window is neither placed nor shown here; LoadPlacement does both.
    if (bPlaceNow)
        LoadPlacement(size);
    m_bCreating = false;
    if (bCreated)
        KxTools::AddWindow(GetHandle());
    return bCreated;
}

// Players name the window that they have at hand, perhaps that of a button. The dialog belongs to the one around it
// that talks with the window manager.
static KxWndPtr GetManagedWindow(const KxWndPtr& window)
{
    KxNumberArray<unsigned long> protocols;
    KxNumberArray<unsigned long> children;
    // Climbs from parent to parent until a window has the property WM_PROTOCOLS. The root window
    // has no parent, so the loop ends there with 0 and the given window is returned.
    for (unsigned long nWindow = window.GetHandle(); nWindow != 0;)
    {
        XConnection::GetAtomsProperty(nWindow, "WM_PROTOCOLS", protocols);
        if (!protocols.IsEmpty())
        {
            KxWndPtr managed;
            managed.AttachHandle(nWindow, false);
            return managed;
        }
        unsigned long nParent = 0;
        XConnection::GetFamily(nWindow, nParent, children);
        nWindow = nParent;
    }
    return window;
}

KxWndPtr KxPopupWnd::FindOwnerWindow(const KxWndPtr& proposed, bool bDesktopFallback, bool bStandalone)
{
    KxWndPtr owner = proposed;
    // The candidates are tried in turn, each only if the one before gave nothing: the proposed
    // window, the top-level window around the focus, the main window of the process, and at last
    // what FindWindow yields.
    if (!owner.IsValid())
        if (const KxWndPtr focus = ::GetFocusWindow(); focus.IsValid())
            if (const KxWndPtr top = focus->GetTopLevelWindow(); top.IsWindow())
                owner = top;
    if (!owner.IsValid())
    {
        const CProcessInfo* pInfo = CProcessInfo::GetInstance(false);
        owner.AttachHandle(pInfo ? pInfo->GetMainWindow() : 0, false);
        if (owner.IsValid() && !owner->IsCurrentThread())
            owner.Release();
    }
    if (!owner.IsValid())
        owner.AttachHandle(KxWndTools::FindWindow({}, {}), false);
    // A window that the toolkit did not make has no thread of ours: it stays when the caller named it.
    const bool bForeign = owner.IsValid() && owner->GetState() == KxWndState::Wrapper && owner == proposed;
    // A window of another thread is dropped here, unless the popup is standalone or the window is
    // a foreign one that the caller named.
    if (!bStandalone && owner.IsValid() && !bForeign && !owner->IsCurrentThread())
        owner.Release();
    if (bForeign)
        owner = GetManagedWindow(owner);
    // A child window cannot own a dialog, so the search goes up to the first one that is no child.
    while (owner.IsValid() && (owner->GetStyle() & STYLE_CHILD))
        owner = owner->GetParent();

    // This has the last word: a window from GetOwner that is no menu replaces even the one that
    // the caller proposed.
    if (const KxWndPtr newest = GetOwner(); newest.IsWindow() && !newest->IsMenu())
        owner = newest;
    return owner.IsValid() || !bDesktopFallback ? owner : GetDesktopWindow();
}

void KxPopupWnd::OnInitialize()
{
    KxControlsWnd::OnInitialize();
    if (IKxFontManager* pFonts = KxImageApp::GetFontManager())
        SetFont(pFonts->GetDefaultFont(), false);
    const int nMode = GetResizeMode();
    if (!IsTopLevel() || nMode == BORDERLESS)
        ModifyStyle(STYLE_SIZING_FRAME | STYLE_BORDER, 0, 0);
    else if (nMode == FIXED_SIZE)
        ModifyStyle(STYLE_SIZING_FRAME, STYLE_BORDER, 0);
    KxSize client{};
    // Measured around an empty client area, so it covers the frame and margins without content.
    // LoadPlacement uses the same measure to notice a dialog that has not stated its size.
    m_preferredSize = CalcWindowSize(client);
}

// The display's scale as the kept coordinates are divided by it.
static int GetPlacementScale()
{
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    const double fScale = pScaler ? pScaler->GetScreenScale() : 1;
    // Rounded to whole numbers and at least 1: a scale of 1.5 gives 2, and 1.25 gives 1.
    return fScale > 1 ? int(std::lround(fScale)) : 1;
}

template <class FUNCTION>
static void ForEachCoordinate(KxWindowPlacement& placement, FUNCTION function)
{
    for (int* pValue :
         {&placement.m_minimized.x, &placement.m_minimized.y, &placement.m_maximized.x, &placement.m_maximized.y,
          &placement.m_normal.left, &placement.m_normal.top, &placement.m_normal.right, &placement.m_normal.bottom})
        *pValue = function(*pValue);
}

bool KxPopupWnd::ReadPlacement(KxWindowPlacement& placement)
{
    int nSize = sizeof(placement);
    if (!KxRegistryKey(GetPlacementKey()).GetBinaryData(GetPlacementName(), &placement, &nSize))
        return false;
    // Only a record with the flag UNSCALED is multiplied: at a scale of 2 a kept 300 becomes 600,
    // while a record without the flag keeps its numbers.
    const int nScale = placement.m_nFlags & KxWindowPlacement::UNSCALED ? GetPlacementScale() : 1;
    // X knows 16-bit coordinates; anything else in the record is damage.
    ForEachCoordinate(placement, [nScale](int n) { return std::clamp(n, -0x7fff, 0x7fff) * nScale; });
    // This also turns down a rectangle whose edges are swapped, as its width or height is
    // negative. The dialog is then centred as if nothing had been kept.
    const int nLeast = ScaleForDPI(LEAST_SIDE);
    return placement.m_normal.GetWidth() >= nLeast && placement.m_normal.GetHeight() >= nLeast;
}

bool KxPopupWnd::LoadPlacement(KxSize& size)
{
    if (size == KxSize{})
    {
        size = GetPreferredSize({});
        if (KxSize client{}; IsWindow() && size.cx <= CalcWindowSize(client).cx)
            size = {};   // around nothing: the dialog did not say what its controls need
    }
    if (size.cx <= 0 || size.cy <= 0)
        size = {ScaleForDPI(320), ScaleForDPI(180)};
    int nShowCommand = GetShowCommand();
    if (!IsWindow())
    {
        // Creation failed, so there is nothing to place; only the hold on the layout is lifted.
        m_bCreating = false;
        return true;
    }
    KxWindowPlacement placement;
    const bool bKept = !GetPlacementName().IsEmpty();
    if (bKept && ReadPlacement(placement))
    {
        // A dialog of fixed size takes only the corner from the record: with (100, 100, 500, 400)
        // kept and a size of 300 by 200 it opens at (100, 100, 400, 300).
        if (RestoreSavedSize() && GetResizeMode() != FIXED_SIZE)
            size = placement.m_normal.GetSize();
        else
            placement.m_normal = KxRect::At(placement.m_normal.GetTopLeft(), size);
        placement.m_nShowState = 0;
        SetWindowPlacement(&placement);
        EnsureOnScreen(size, placement.m_normal);
        nShowCommand = SHOW_NORMAL;
    }
    else
        SetWindowPos(KxMonitor::CalcCenteredRect(size, GetOwnerRect()), 0, {});
    // The hold ends only now that the window has its size, and the controls are laid out before
    // the window is shown.
    m_bCreating = false;
    RecalcLayout(false);
    ShowWindow(nShowCommand);
    // OnTimer then brings the dialog to the front once more if the focus is not inside it.
    SetTimer(TIMER_TO_FRONT, 20);
    return true;
}

void KxPopupWnd::SavePlacement()
{
    // An iconic window is left out, so the record keeps the place from before.
    if (!IsWindow() || IsIconic() || GetPlacementName().IsEmpty())
        return;
    KxWindowPlacement placement;
    GetWindowPlacement(&placement);
    const int nScale = GetPlacementScale();
    // The division drops the remainder: at a scale of 2 the coordinate 301 is kept as 150 and
    // comes back as 300.
    ForEachCoordinate(placement, [nScale](int n) { return n / nScale; });
    placement.m_nFlags |= KxWindowPlacement::UNSCALED;
    KxRegistryKey(GetPlacementKey(), true).SetBinary(GetPlacementName(), &placement, sizeof(placement));
}

// Empty without an owner; then the desktop stands for one.
KxRect KxPopupWnd::GetOwnerRect()
{
    const KxWndPtr owner = GetParent();
    return owner == GetDesktopWindow() ? KxRect{} : GetWndRect(owner);
}

void KxPopupWnd::EnsureOnScreen(KxSize size, const KxRect& rect)
{
    KxMonitor monitor;
    const bool bSeen = monitor.SelectMonitorFromCenter(rect);
    const KxSize room = monitor.GetMonitorRect().GetSize();
    // With the centre on a monitor only the size is compared, not the edges, so a window that fits
    // but sticks out a little stays where the user left it. Otherwise it is given its size again
    // and centred.
    if (IsIconic() || (bSeen && size.cx <= room.cx && size.cy <= room.cy))
        return;
    SetWindowPos(KxRect::At({}, size), 0, {});
    CenterOnParent();
}

void KxPopupWnd::CenterOnParent()
{
    SetWindowPos(KxMonitor::CalcCenteredRect(GetWindowRect().GetSize(), GetOwnerRect()), POS_SHOW, {});
}

// The modal run

int KxPopupWnd::RunModal()
{
    if (!IsWindow())
        return RESULT_NONE;
    const KxHandlerScope scope;   // who gets the focus here has handlers too
    const bool bWasRunning = std::exchange(m_bRunningModal, true);
    // Set before the loop, so a run that ends without EndPopup does not return the result of an
    // earlier one.
    m_nResult = RESULT_NONE;
    // An owner that is disabled already is not remembered. Otherwise the end of this dialog would
    // enable a window that an outer dialog still keeps disabled.
    if (const KxWndPtr owner = GetParent();
        owner.IsWindow() && !(owner == GetDesktopWindow()) && owner->IsWindowEnabled(false))
    {
        owner->EnableWindow(false);
        m_disabledOwner = owner;
    }
    // Handlers that run from here on may destroy the window or delete the object. The probe lives
    // on the stack and can still be asked then, while members cannot.
    KxWndDeleteProbe probe(this);
    BringToFront(false, TO_FRONT);
    if (probe.IsWindow())
    {
        AskForState(true, "_NET_WM_STATE_MODAL");   // a click on the owner leads here
        const bool bStop = false;
        // Nothing sets bStop; the loop ends when EndPopup destroys the window.
        KxWndTools::RunModalLoop(&bStop, this, -1);
    }
    if (probe.IsDeleted())
        return RESULT_NONE;
    m_bRunningModal = bWasRunning;
    // Copied to the stack, because the change of focus below can run handlers that delete the
    // object.
    const int nResult = m_nResult;
    // The loop also ends with the event queue and on a hang-up; then the popup is still there.
    RestoreOwnerAndFocus();
    if (!probe.IsDeleted() && IsWindow())
        DestroyWindow();
    return nResult;
}

void KxPopupWnd::RestoreOwnerAndFocus()
{
    // The owner is enabled before the focus goes back, since the focus may belong inside it. Both
    // members are emptied before they are used, so a nested call or the destructor does not repeat
    // the work.
    if (const KxWndPtr owner = std::exchange(m_disabledOwner, {}); owner.IsWindow())
        owner->EnableWindow(true);
    KxWndPtr focus = std::exchange(m_wndFocusRestore, {});
    if (focus.IsWindow())
        focus->SetFocus();
}

void KxPopupWnd::EndPopup(int nCode)
{
    m_nResult = nCode;
    RestoreOwnerAndFocus();
    if (!IsWindow())
        return;
    // Saving has to come before the destruction, as SavePlacement reads the place from the living
    // window.
    SavePlacement();
    DestroyWindow();
}

void KxPopupWnd::ClosePopup(int nCode, bool bPost)
{
    // A posted code is handled in WindowProc once the running handler is done. A direct call
    // destroys the window before it returns.
    if (bPost)
        PostMessage(MESSAGE_END, uint64_t(nCode), 0);
    else
        EndPopup(nCode);
}

void KxPopupWnd::UpdateTitle()
{
    SetWindowText(GetTitle());
}

void KxPopupWnd::OnOK()
{
    EndPopup(RESULT_OK);
}

void KxPopupWnd::OnCancel()
{
    Close();
}

// Events

int64_t KxPopupWnd::OnClose()
{
    // The window manager asks also while another dialog of ours waits for an answer.
    if (!IsWindowEnabled(false))
        return 0;
    EndPopup(RESULT_NONE);
    return 0;
}

bool KxPopupWnd::PreTranslateMessage(KxNativeEvent* pEvent)
{
    if (!IsWindowEnabled(false))
        return true;   // a dialog over this one waits for an answer
    uint32_t nCharacter = 0;
    uint32_t nKey = 0;
    KxWndTools::TranslateKey(pEvent, &nCharacter, &nKey);
    // While something is dragged, Escape ends that and not the dialog.
    if (!HandlesDialogKeys() || pEvent->GetMessage() != KX_MESSAGE_KEY_DOWN || pEvent->IsDragging())
        return KxControlsWnd::PreTranslateMessage(pEvent);
    const KxWndPtr focus = ::GetFocusWindow();
    // The focused control can claim Return or Escape for itself; the dialog then stays open and
    // the key takes the usual way.
    const bool bWanted = focus.IsValid() && focus->GetWantsSpecialKey(nKey);
    if (nKey == KEY_RETURN && !bWanted)
    {
        OnOK();
        return true;
    }
    // While a menu is open Escape is not taken here, so it does not close the dialog under the
    // menu.
    if (nKey == KEY_ESCAPE && !bWanted && KxToolkitState::GetInstance().m_nMenuManagers == 0)
    {
        OnCancel();
        return true;
    }
    return KxControlsWnd::PreTranslateMessage(pEvent);
}

int64_t KxPopupWnd::OnTimer(uint32_t nId)
{
    if (nId != TIMER_TO_FRONT)
        return KxControlsWnd::OnTimer(nId);
    // Stopped at the first tick, so the dialog comes forward at most once for each time it is
    // placed.
    KillTimer(TIMER_TO_FRONT);
    if (!KxWndTools::IsChildWindow(::GetFocusWindow(), this, false))   // a list may have dropped down already
        BringToFront(false, TO_FRONT);
    return 0;
}

bool KxPopupWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    DrawBackground(pBuffer, rect);
    DrawControls(pBuffer, rect, pointer);
    return true;
}

bool KxPopupWnd::CanLayout()
{
    return !m_bCreating;
}

int64_t KxPopupWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    if (nMessage != MESSAGE_END)
        return KxControlsWnd::WindowProc(nMessage, wParam, lParam);
    // Undoes the cast in ClosePopup, so negative codes arrive unchanged.
    EndPopup(int(wParam));
    return 1;
}

// Resizing

bool KxPopupWnd::SetWindowPosInternal(const KxWndPtr& insertAfter, int x, int y, int cx, int cy, uint32_t nFlags)
{
    const int nMode = GetResizeMode();
    if (IsTopLevel() && nMode != RESIZABLE && !(nFlags & POS_NO_SIZE))
    {
        // What the user may not change stays as the program sets it.
        const bool bFreeWidth = nMode == RESIZABLE_WIDTH;
        const bool bFreeHeight = nMode == RESIZABLE_HEIGHT;
        // Equal lower and upper limits fix a side, and -1 leaves it free: a dialog of 400 by 300
        // with a free width gets {-1, 300} for both.
        LimitSize({bFreeWidth ? -1 : cx, bFreeHeight ? -1 : cy}, {bFreeWidth ? -1 : cx, bFreeHeight ? -1 : cy});
    }
    // Tells OnGetMinMaxInfo that the program itself is resizing. Without the flag that method
    // would pin the fixed side to its present length and the new one could not take effect.
    const bool bWasMoving = std::exchange(m_bInternalMove, true);
    const bool bResult = KxControlsWnd::SetWindowPosInternal(insertAfter, x, y, cx, cy, nFlags);
    m_bInternalMove = bWasMoving;
    return bResult;
}

int64_t KxPopupWnd::OnGetMinMaxInfo(KxMinMaxInfo* pInfo)
{
    const KxSize size = GetWindowRect().GetSize();
    // For the user's own resizing the side that is not free is held at its present length, as
    // minimum and maximum alike.
    if (!m_bInternalMove && GetResizeMode() == RESIZABLE_WIDTH)
        pInfo->minimum.cy = pInfo->maximum.cy = size.cy;
    if (!m_bInternalMove && GetResizeMode() == RESIZABLE_HEIGHT)
        pInfo->minimum.cx = pInfo->maximum.cx = size.cx;
    return Default();
}

namespace
{
// Where on a window's frame the pointer is.
enum HitTest : int
{
    HIT_LEFT = 10,
    HIT_RIGHT = 11,
    HIT_TOP = 12,
    HIT_TOP_LEFT = 13,
    HIT_TOP_RIGHT = 14,
    HIT_BOTTOM = 15,
    HIT_BOTTOM_LEFT = 16,
    HIT_BOTTOM_RIGHT = 17,
};
}   // namespace

bool KxPopupWnd::OnSetCursor(const KxWndPtr& window, int nHitTest, uint32_t nMessage)
{
    const int nMode = GetResizeMode();
    const bool bCorner = nHitTest == HIT_TOP_LEFT || nHitTest == HIT_TOP_RIGHT || nHitTest == HIT_BOTTOM_LEFT ||
                         nHitTest == HIT_BOTTOM_RIGHT;
    const bool bFixedEdge = nMode == RESIZABLE_WIDTH ? nHitTest == HIT_TOP || nHitTest == HIT_BOTTOM
                                                     : nHitTest == HIT_LEFT || nHitTest == HIT_RIGHT;
    if ((nMode != RESIZABLE_WIDTH && nMode != RESIZABLE_HEIGHT) || (!bCorner && !bFixedEdge))
        return KxControlsWnd::OnSetCursor(window, nHitTest, nMessage);
    // A corner would promise both directions, so it shows the cursor of the free one. With a free
    // width the top and bottom edges show the plain arrow, while left and right have gone to the
    // base class above.
    const int nCornerCursor = nMode == RESIZABLE_WIDTH ? CURSOR_SIZE_HORIZONTAL : CURSOR_SIZE_VERTICAL;
    SetWindowCursor(bCorner ? nCornerCursor : CURSOR_ARROW, this);
    return true;
}
