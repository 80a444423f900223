/*
 * Keeps an ordered list of child windows and passes drawing, pointer, wheel and key events down to
 * them. The list order is the drawing order, so hit tests run through it backwards. While
 * m_captureControl is set, it takes pointer events wherever the pointer is, and the other children
 * see the pointer as far away. A child's handler may end this window, so the input paths ask
 * IsWindow() before they go on to Default or the base class. OnEvent16 has to run before a layout
 * and OnEvent18 after it, because the second compares move counts that the first saved.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <functional>
#include <string_view>
#include <utility>

// Children that fail this test stay in m_controls, but DrawControls and the search in
// ControlFromPoint pass over them. The cast to KxControlWnd in ControlFromPoint relies on it too.
static bool IsControl(KxWnd* pWindow)
{
    return pWindow && pWindow->IsKindOf("KxControlWnd");
}

// Calls the control under the point, in its own coordinates. False when that ended the composite window.
template <class HANDLER>
static bool CallControlAt(KxCompositeWnd* pComposite, const KxPoint& point, int nHitFlags, const HANDLER& handler)
{
    // No control under the point counts as going on, so the caller still runs its own handling.
    KxWnd* pControl = pComposite->ControlFromPoint(point, nHitFlags);
    if (!pControl)
        return true;
    // The handler may have deleted the control, so pControl is not used after this call. Its
    // result is dropped.
    std::invoke(handler, pControl, pControl->PointFromParent(point));
    return pComposite->IsWindow();
}

// The window below the given one that takes the keys, or the focus commands.
static KxWnd* GetFocusBelow(KxWnd* pWindow, bool bKeys)
{
    IKxFocusManager* pFocusManager = KxTools::GetFocusManager();
    return pFocusManager ? pFocusManager->GetFocusBelow(pWindow, bKeys) : nullptr;
}

// Walks from the focus up to the composite, which is itself left out. One disabled or hidden
// control on the way is enough for false: an enabled field inside a disabled panel gets no key
// presses.
static bool TakesKeys(const KxWndPtr& focus, KxCompositeWnd* pComposite)
{
    for (KxWndPtr window = focus; window && !(window == pComposite); window = window->GetParent())
        if (IsControl(window.Get()) && !window->IsEnabledAndVisible(HIT_ANY, false))
            return false;
    return true;
}

template <class HANDLER>
static int64_t SendKey(KxCompositeWnd* pComposite, const HANDLER& handler)
{
    // Without a focus manager or a focus below, the key goes to Default alone.
    if (KxWnd* pFocus = GetFocusBelow(pComposite, true))
    {
        handler(pFocus);
        if (!pComposite->IsWindow())
            return 0;
    }
    return pComposite->Default();
}

// A control that cannot be clicked hears of released keys alone.
template <class HANDLER>
static int64_t SendPressedKey(KxCompositeWnd* pComposite, const HANDLER& handler)
{
    return SendKey(pComposite,
                   [&](KxWnd* pFocus)
                   {
                       // A control that fails the test is merely not called; SendKey still goes on
                       // to Default.
                       if (TakesKeys(pFocus, pComposite))
                           handler(pFocus);
                   });
}

using FocusCommand = bool (KxWndEvents::*)(uint64_t nFirst, uint64_t nSecond);

// Unlike keys, a focus command never reaches Default: false means that nothing below had the focus
// or that it did not take the command. The call through the member pointer is virtual, so the
// override of the focused window runs.
static bool SendFocusCommand(KxCompositeWnd* pComposite, FocusCommand command, uint64_t nFirst, uint64_t nSecond)
{
    KxWnd* pFocus = GetFocusBelow(pComposite, false);
    return pFocus && (pFocus->*command)(nFirst, nSecond);
}

bool KxCompositeWnd::PreTranslateMessage(KxNativeEvent* /*pEvent*/)
{
    return false;
}

// Nothing looks as if the pointer were on it while another control has the capture.
KxPoint KxCompositeWnd::GetPointerIn(KxWnd* pControl, const KxPoint& point) const
{
    // That is -32768 in both directions, far outside an ordinary client rectangle, so a test such
    // as Contains fails for it.
    constexpr KxPoint NOWHERE{-0x8000, -0x8000};
    return m_captureControl && m_captureControl.Get() != pControl ? NOWHERE : pControl->PointFromParent(point);
}

void KxCompositeWnd::UpdateHoverFromPoint(const KxPoint& point)
{
    for (int n = 0; n < m_controls.GetCount(); n++)
        if (KxWnd* pWindow = m_controls[n]->m_window.Get())
        {
            const KxPoint inner = GetPointerIn(pWindow, point);
            // What appears below the pointer hears of no move, only of the pointer's leave. This runs at each painting.
            if (pWindow->GetClientRect().Contains(inner) && FindTimer(pWindow, TIMER_LEAVE) < 0)
                pWindow->SetTimer(TIMER_LEAVE, LEAVE_POLL_MS);
            // Children away from the pointer are told as well, so that they can drop a hover look
            // they still have.
            pWindow->GetEventTarget()->UpdateHoverFromPoint(inner);
        }
}

// Notes each child's move count before a layout, for OnEvent18 to compare. A record whose window
// is gone gets -1, which OnEvent18 skips.
void KxCompositeWnd::OnEvent16()
{
    for (CControl* pControl : m_controls)
    {
        pControl->m_nSavedMoveCount = pControl->m_window ? int(pControl->m_window->GetMoveCount()) : -1;
        pControl->m_bWasHidden = pControl->m_window && !pControl->m_window->IsVisible();
    }
}

void KxCompositeWnd::OnSize(CLayoutHelper* /*pLayout*/)
{
    PositionAttachedLabels();
}

// Hides the visible children that the layout did not move. A count of 7 before and 7 after means
// not placed, so the child is hidden; 7 and then 8 means placed, and it stays.
void KxCompositeWnd::OnEvent18()
{
    if (!m_bHideUnplaced || !m_bPlaceControls)
        return;
    for (int n = 0; n < m_controls.GetCount(); n++)
    {
        // Putting -1 back makes each count good for one layout. A child added since OnEvent16 also
        // has -1 and so is left visible.
        const int nBefore = std::exchange(m_controls[n]->m_nSavedMoveCount, -1);
        KxWnd* pWindow = m_controls[n]->m_window.Get();
        if (!pWindow || nBefore == -1 || int(pWindow->GetMoveCount()) != nBefore || !pWindow->IsVisible())
            continue;
        // The focus has to move while the child is still visible, or it would stay inside a hidden
        // window.
        if (pWindow->HasFocusInside())
            FocusWhatAppeared();
        pWindow->Hide();
    }
}

int64_t KxCompositeWnd::OnMouseMove(const KxPoint& point)
{
    return CallControlAt(this, point, HIT_MOVE, &KxWnd::OnMouseMove) ? KxLayoutWnd::OnMouseMove(point) : 0;
}

// HIT_BUTTON passes over children that let buttons through, such as labels, so the control below
// them gets the click. OnMouseMove asks with HIT_MOVE instead. A control with the capture gets
// both without a hit test.
int64_t KxCompositeWnd::OnLButtonDown(const KxPoint& point)
{
    return CallControlAt(this, point, HIT_BUTTON, &KxWnd::OnLButtonDown) ? KxLayoutWnd::OnLButtonDown(point) : 0;
}

int64_t KxCompositeWnd::OnLButtonUp(const KxPoint& point)
{
    return CallControlAt(this, point, HIT_BUTTON, &KxWnd::OnLButtonUp) ? KxLayoutWnd::OnLButtonUp(point) : 0;
}

int64_t KxCompositeWnd::OnMButtonDown(const KxPoint& point)
{
    return CallControlAt(this, point, HIT_BUTTON, &KxWnd::OnMButtonDown) ? KxLayoutWnd::OnMButtonDown(point) : 0;
}

int64_t KxCompositeWnd::OnMButtonUp(const KxPoint& point)
{
    return CallControlAt(this, point, HIT_BUTTON, &KxWnd::OnMButtonUp) ? KxLayoutWnd::OnMButtonUp(point) : 0;
}

int64_t KxCompositeWnd::OnRButtonDown(const KxPoint& point)
{
    return CallControlAt(this, point, HIT_BUTTON, &KxWnd::OnRButtonDown) ? KxLayoutWnd::OnRButtonDown(point) : 0;
}

int64_t KxCompositeWnd::OnRButtonUp(const KxPoint& point)
{
    return CallControlAt(this, point, HIT_BUTTON, &KxWnd::OnRButtonUp) ? KxLayoutWnd::OnRButtonUp(point) : 0;
}

// The lambda carries nButton along, since CallControlAt hands its handler just the control and the
// point. This ends in Default, not in the handler of KxLayoutWnd as the other buttons do.
int64_t KxCompositeWnd::OnXButtonDown(const KxPoint& point, int nButton)
{
    const bool bGoOn =
        CallControlAt(this, point, HIT_BUTTON,
                      [nButton](KxWnd* pControl, const KxPoint& inner) { pControl->OnXButtonDown(inner, nButton); });
    return bGoOn ? Default() : 0;
}

int64_t KxCompositeWnd::OnXButtonUp(const KxPoint& point, int nButton)
{
    const bool bGoOn =
        CallControlAt(this, point, HIT_BUTTON,
                      [nButton](KxWnd* pControl, const KxPoint& inner) { pControl->OnXButtonUp(inner, nButton); });
    return bGoOn ? Default() : 0;
}

// Without m_bOwnClick, a click begins here only where no child takes the button.
void KxCompositeWnd::OnClickBegin(const KxPoint& point, int nButton)
{
    if (m_bOwnClick || !ControlFromPoint(point, HIT_BUTTON))
        KxLayoutWnd::OnClickBegin(point, nButton);
}

// The point is in this window's client coordinates, like that of the other pointer events. The
// wheel goes to the control under the pointer or with the capture, not to the one with the focus.
int64_t KxCompositeWnd::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    const bool bGoOn =
        CallControlAt(this, point, HIT_BUTTON,
                      [nDelta](KxWnd* pControl, const KxPoint& inner) { pControl->OnMouseWheel(nDelta, inner); });
    return bGoOn ? Default() : 0;
}

int64_t KxCompositeWnd::OnMouseHWheel(int16_t nDelta, const KxPoint& point)
{
    const bool bGoOn =
        CallControlAt(this, point, HIT_BUTTON,
                      [nDelta](KxWnd* pControl, const KxPoint& inner) { pControl->OnMouseHWheel(nDelta, inner); });
    return bGoOn ? Default() : 0;
}

int64_t KxCompositeWnd::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    if (nKey == KEY_TAB && m_bTabNavigation)
    {
        // The Tab key itself still goes on below, to whatever has the focus after this call.
        NavigateTabOrder(nKey, IsKeyDown(KEY_SHIFT));
        if (!IsWindow())   // losing the focus may end a dialog
            return 0;
    }
    if (nKey == KEY_ESCAPE && m_captureControl)   // it ends what the pointer drags, wherever the focus is
    {
        // This skips TakesKeys and the search for the focus, so the control hears Escape even when
        // another window has the focus.
        m_captureControl->OnKeyDown(nKey, nRepeat, nFlags);
        return IsWindow() ? Default() : 0;
    }
    return SendPressedKey(this, [=](KxWnd* pFocus) { pFocus->OnKeyDown(nKey, nRepeat, nFlags); });
}

// SendKey leaves out the TakesKeys test, so a control that was disabled while the key was down
// still learns of its release.
int64_t KxCompositeWnd::OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return SendKey(this, [=](KxWnd* pFocus) { pFocus->OnKeyUp(nKey, nRepeat, nFlags); });
}

int64_t KxCompositeWnd::OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags)
{
    return SendPressedKey(this, [=](KxWnd* pFocus) { pFocus->OnChar(nCharacter, nRepeat, nFlags); });
}

bool KxCompositeWnd::OnContextMenu(const KxWndPtr& source, const KxPoint& screen)
{
    // Windows gives -1, -1 for a menu asked for by key. The target is then the focus, as there is
    // no pointer position to test.
    const bool bFromKey = screen.x == -1 && screen.y == -1;
    KxPoint point = screen;
    ScreenToClient(point);
    KxWnd* pTarget = bFromKey ? GetFocusBelow(this, true) : ControlFromPoint(point, HIT_BUTTON);
    // The child gets the screen position unchanged; the converted point serves the hit test alone.
    return pTarget && pTarget->OnContextMenu(source, screen);
}

int KxCompositeWnd::OnGetCursor(const KxPoint& point)
{
    KxWnd* pControl = ControlFromPoint(point, HIT_MOVE);
    return pControl ? pControl->OnGetCursor(pControl->PointFromParent(point)) : 0;
}

bool KxCompositeWnd::OnFocusCommand1(uint64_t nFirst, uint64_t nSecond)
{
    return SendFocusCommand(this, &KxWnd::OnFocusCommand1, nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand2(uint64_t nFirst, uint64_t nSecond)
{
    return SendFocusCommand(this, &KxWnd::OnFocusCommand2, nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand3(uint64_t nFirst, uint64_t nSecond)
{
    return SendFocusCommand(this, &KxWnd::OnFocusCommand3, nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand4(uint64_t nFirst, uint64_t nSecond)
{
    return SendFocusCommand(this, &KxWnd::OnFocusCommand4, nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand5(uint64_t nFirst, uint64_t nSecond)
{
    return SendFocusCommand(this, &KxWnd::OnFocusCommand5, nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand6(uint64_t nFirst, uint64_t nSecond)
{
    return SendFocusCommand(this, &KxWnd::OnFocusCommand6, nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand7(uint64_t nFirst, uint64_t nSecond)
{
    return SendFocusCommand(this, &KxWnd::OnFocusCommand7, nFirst, nSecond);
}

// Compares the text, not the address, and then asks the base class, so the names of base classes
// match too. pClassName must not be null.
bool KxCompositeWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxCompositeWnd") || KxLayoutWnd::IsKindOf(pClassName);
}

// Loads a skin only when GetSkin(false) yields none. GetSkin(true) may come back null as well, and
// the window then goes on without one.
void KxCompositeWnd::OnInitialize()
{
    KxLayoutWnd::OnInitialize();
    if (KxTools::GetSkin(false))
        return;
    if (IKxSkinService* pSkin = KxTools::GetSkin(true))
    {
        pSkin->Load();
        pSkin->SetFlag(0);
    }
}

// Children go first, while this window can still serve their calls, and the base class comes last.
// RemoveAllControls leaves m_timers alone, so the timers still running are stopped here by this
// window's own numbers.
void KxCompositeWnd::OnUninitialize()
{
    RemoveAllControls();
    for (const CControlTimer* pTimer : m_timers)
        KillTimer(pTimer->m_nTimerId);
    m_timers.RemoveAll();
    KxLayoutWnd::OnUninitialize();
}

// A nested composite answers for its own children, so the question reaches the whole tree below.
bool KxCompositeWnd::IsLayoutPending()
{
    if (m_bLayoutPending)
        return true;
    for (const CControl* pControl : m_controls)
        if (pControl->m_window && pControl->m_window->IsLayoutPending())
            return true;
    return false;
}

bool KxCompositeWnd::IsParentOf(const KxWndPtr& window)
{
    // The walk begins at the window itself, so a composite counts as its own parent.
    for (KxWndPtr parent = window; parent; parent = parent->GetParent())
        if (parent == this)
            return true;
    return false;
}

// The new child goes to the end of the list and is drawn on top; with three children there
// already, its tab index is 3. The parent is not set here: AddNew passes it to Create, and
// ReparentControl sets it beforehand. A control that is already listed gets a second record, so
// ask HasControl first when in doubt.
bool KxCompositeWnd::AddControl(const KxWndPtr& control, bool bOwned)
{
    if (!control)
        return false;
    auto* pControl = new CControl;
    pControl->m_window = control;
    pControl->m_nTabIndex = m_controls.GetCount();
    pControl->m_bOwned = bOwned;
    m_controls.Add(pControl);
    return true;
}

bool KxCompositeWnd::ReparentControl(const KxWndPtr& control, KxWnd* pNewParent)
{
    if (pNewParent == this)
        return true;
    const KxWndPtr window = control;   // the caller's reference may lie in a record that goes now
    if (!window)
        return false;
    if (window->GetParent() == pNewParent)
        return true;
    const int nIndex = FindControl(window);
    if (nIndex < 0)
        return false;

    // Taking the ownership out of the record keeps the window alive: RemoveControl deletes only
    // when m_bOwned and bDestroy are both true. The flag then travels to the new parent. An
    // override of OnControlParentChanged must not reorder m_controls, as nIndex is used again
    // after it.
    const bool bOwned = std::exchange(m_controls[nIndex]->m_bOwned, false);
    if (IsControl(window.Get()))
        OnControlParentChanged(window.Get(), pNewParent);
    RemoveControl(nIndex, true);
    window->SetParent(pNewParent);
    ResetParentTree(window.Get());
    // With no new parent the window belongs to no list, and nothing here will delete it.
    if (pNewParent)
        pNewParent->AddControl(window, bOwned);
    return true;
}

void KxCompositeWnd::SetCaptureControl(KxWnd* pControl)
{
    m_captureControl = pControl;
    if (pControl)
        SetCapture();
    else
        ReleaseCapture();
}

void KxCompositeWnd::DrawControls(CGDIBuffer* pBuffer, const KxRect& updateRect, KxPoint point)
{
    IKxImage* pImage = pBuffer ? pBuffer->GetImage() : nullptr;
    if (m_controls.IsEmpty() || !pImage || !pImage->HasImage() || updateRect.IsEmpty())
        return;

    // Both are put back after each child, so one child's settings do not reach the next.
    const KxPoint origin = pImage->GetOrigin();
    const KxRect clip = pImage->GetClip(1, 1);
    for (int n = 0; n < m_controls.GetCount(); n++)
    {
        KxWnd* pWindow = m_controls[n]->m_window.Get();
        if (!IsControl(pWindow) || !pWindow->IsVisible())
            continue;
        const KxRect rect = pWindow->GetRectInParent();
        const KxRect visible = rect.GetIntersection(clip);
        if (visible.IsEmpty())
            continue;
        // Both SetClip calls run under this window's own origin, because visible and clip are in
        // its coordinates. With origin 10, 20 and a child at 5, 7, the child draws with origin 15,
        // 27 and sees its own corner as 0, 0.
        pImage->SetClip(visible, 1);
        pImage->SetOrigin({origin.x + rect.left, origin.y + rect.top});
        pWindow->OnDraw(pBuffer, {0, 0, rect.GetWidth(), rect.GetHeight()}, GetPointerIn(pWindow, point));
        pImage->SetOrigin(origin);
        pImage->SetClip(clip, 1);
    }
}

int64_t KxCompositeWnd::ForwardMouseWheel(int16_t nDelta, KxPoint point)
{
    return OnMouseWheel(nDelta, point);
}

KxWndPtr KxCompositeWnd::GetControl(int nIndex) const
{
    // An index out of range gives an empty pointer, and IsValidControl relies on that.
    return nIndex >= 0 && nIndex < m_controls.GetCount() ? m_controls[nIndex]->m_window : KxWndPtr();
}

int KxCompositeWnd::FindControl(const KxWndPtr& control) const
{
    for (int n = 0; n < m_controls.GetCount(); n++)
        if (m_controls[n]->m_window == control)
            return n;
    return -1;
}

// Takes the child out of the list and, when it is owned and bDestroy is true, destroys and deletes
// it. In all other cases the window lives on.
bool KxCompositeWnd::RemoveControl(int nIndex, bool bDestroy)
{
    if (nIndex < 0 || nIndex >= m_controls.GetCount())
        return false;
    CControl* pControl = m_controls[nIndex];
    // A copy, because the record goes before the window is destroyed.
    const KxWndPtr window = pControl->m_window;
    const bool bDelete = pControl->m_bOwned && bDestroy;

    if (window)
    {
        window->Redraw();   // what it covered appears, also when it goes on living elsewhere
        while (const KxWndPtr label = GetAttachedLabel(window, 0))
        {
            DetachLabel(window, 0);
            RemoveControl(label, true);
        }
        RemoveAttachedLabels(window);
        // Timers and capture refer to the window, so they have to go while it still exists.
        KillControlTimers(window.Get());
        if (m_captureControl == window)
            SetCaptureControl(nullptr);
    }
    // That may have shifted the index: with a label at 2 and the control at 3, the control is at 2
    // once the label is gone. So the record is looked up by its address.
    for (int n = 0; n < m_controls.GetCount(); n++)   // the labels before it are gone
        if (m_controls[n] == pControl)
        {
            m_controls.RemoveAt(n);
            break;
        }
    if (window && bDelete)
    {
        window->DestroyWindow();
        delete window.Get();
    }
    return true;
}

bool KxCompositeWnd::RemoveControl(const KxWndPtr& control, bool bDestroy)
{
    // A window that is no child gives -1, which the other overload turns down with false.
    return RemoveControl(FindControl(control), bDestroy);
}

bool KxCompositeWnd::RemoveAndReleaseControl(KxWndPtr& control, bool bDestroy)
{
    const bool bRemoved = RemoveControl(control, bDestroy);
    control.Release();
    return bRemoved;
}

void KxCompositeWnd::RemoveAllControls()
{
    if (m_controls.IsEmpty())
        return;
    if (m_captureControl)
        SetCaptureControl(nullptr);   // the windows around this one let go too
    // A control that goes may ask for its neighbours, and may take them along.
    for (int n = 0; n < m_controls.GetCount(); n++)
    {
        const KxWndPtr window = m_controls[n]->m_window;
        // Empty when an earlier child took this one along. A child that is not owned only loses
        // its record.
        if (!window || !m_controls[n]->m_bOwned)
            continue;
        window->DestroyWindow();
        delete window.Get();
    }
    m_controls.RemoveAll();
    m_labels.RemoveAll();
}

void KxCompositeWnd::RaiseControl(const KxWndPtr& control)
{
    // Turns the tail of the list left by one: raising B in A B C D gives A C D B. The tab index
    // moves with the record and keeps its value.
    if (const int nIndex = FindControl(control); nIndex >= 0)
        std::rotate(m_controls.begin() + nIndex, m_controls.begin() + nIndex + 1, m_controls.end());
}

KxWnd* KxCompositeWnd::ControlFromPoint(KxPoint point, int nHitFlags, bool bUseCapture, bool bDescend)
{
    // The capture wins without a hit test, even when the pointer is outside that control.
    KxWnd* pFound = bUseCapture && m_captureControl.IsWindow() ? m_captureControl.Get() : nullptr;
    for (int n = m_controls.GetCount() - 1; n >= 0 && !pFound; n--)
    {
        KxWnd* pWindow = m_controls[n]->m_window.Get();
        if (IsControl(pWindow) && pWindow->HitTest(point, uint32_t(nHitFlags)))
            pFound = pWindow;
    }
    // SetCaptureControl accepts any KxWnd, so the class is tested again before the cast.
    if (!pFound || !bDescend || !IsControl(pFound))
        return pFound;
    // Each level converts the point to its own coordinates: 50, 40 becomes 20, 30 in a child whose
    // client area begins at 30, 10. When nothing inside is hit, the child itself is the answer.
    KxWnd* pInner = static_cast<KxControlWnd*>(pFound)->ControlFromPoint(pFound->PointFromParent(point), nHitFlags,
                                                                         bUseCapture, true);
    return pInner ? pInner : pFound;
}

KxWndPtr KxCompositeWnd::GetFocusWindow()
{
    // The leading colons call the global function; without them this method would be meant. While
    // a child has the capture, it stands in for a focus on this window.
    const KxWndPtr focus = ::GetFocusWindow(true);
    return focus == this && m_captureControl ? m_captureControl : focus;
}

void KxCompositeWnd::HideAllControls()
{
    for (int n = 0; n < m_controls.GetCount(); n++)
        if (KxWnd* pWindow = m_controls[n]->m_window.Get())
            pWindow->Hide();
}

// Labels let buttons through to what lies below them, and are active all the same.
static bool IsActive(KxWnd* pWindow)
{
    return pWindow->IsEnabledAndVisible(HIT_BUTTON, false) || pWindow->IsEnabledAndVisible(HIT_ANY, false);
}

// With bSkipActive, children that are active now keep their state, so disabling touches only those
// that are inactive already.
void KxCompositeWnd::EnableControls(bool bEnable, bool bSkipActive)
{
    for (int n = 0; n < m_controls.GetCount(); n++)
    {
        KxWnd* pWindow = m_controls[n]->m_window.Get();
        if (pWindow && !(bSkipActive && IsActive(pWindow)))
            pWindow->EnableWindow(bEnable);
    }
}

// Goes down through nested composites only; a child of another kind is not reset unless it is the
// window passed in.
void KxCompositeWnd::ResetParentTree(KxWnd* pWindow)
{
    if (!pWindow)
        return;
    pWindow->ResetParent();
    if (!pWindow->IsKindOf("KxCompositeWnd"))
        return;
    auto* pComposite = static_cast<KxCompositeWnd*>(pWindow);
    for (int n = 0; n < pComposite->m_controls.GetCount(); n++)
    {
        KxWnd* pChild = pComposite->m_controls[n]->m_window.Get();
        if (pChild && pChild->IsKindOf("KxCompositeWnd"))
            ResetParentTree(pChild);
    }
}
