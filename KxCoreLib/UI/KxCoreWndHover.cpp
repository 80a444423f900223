/*
 * Turns mouse moves and timer ticks into enter, leave and hover events. A move over an item arms a
 * delay; if the pointer is still there when it ends, OnHover opens something and blocks until that
 * is closed. Meanwhile m_nHoverItem names the open item, and a polling timer decides when to close
 * it. Handlers may end the window, so IsWindow is asked after them before more of its state is
 * touched.
 */
#include "KxCoreLib/UI/KxCoreWnd.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/system/KxPlatform.h"

static constexpr uint32_t HOVER_DELAY_MS = 200;
static constexpr uint32_t HOVER_END_POLL_MS = 100;
// Checked at each poll: with ticks 100 ms apart, a pointer that left the item is still tolerated
// at 700 ms and the menu closes at about 800 ms.
static constexpr int64_t HOVER_GRACE_MS = 750;

static void RememberHoverPosition()
{
    KxToolkitState::GetInstance().m_lastHoverPosition = GetCursorScreenPos();
}

int64_t KxCoreWnd::OnTimer(uint32_t nId)
{
    switch (nId)
    {
    case TIMER_LEAVE:
        CheckLeave();
        return 0;
    case TIMER_HOVER:
        OnHoverTimer();
        return 0;
    case TIMER_HOVER_END:
        CheckHoverEnd(false);
        return 0;
    case TIMER_UPDATE:
        UpdateWindow();
        return 0;
    default:
        return Default();
    }
}

int64_t KxCoreWnd::OnMouseMove(const KxPoint& point)
{
    if (point == m_lastMousePoint)
        return Default();
    OnMouseOver(point);
    if (!IsWindow())
        return 0;
    m_lastMousePoint = point;
    return Default();
}

void KxCoreWnd::OnMouseOver(const KxPoint& point)
{
    if (!m_bInside)
    {
        m_bInside = true;
        OnMouseEnter();
        if (!IsWindow())
            return;
        SetTimer(TIMER_LEAVE, LEAVE_POLL_MS);
    }
    const int64_t nItem = GetHoverItem(point);
    if (!nItem)
        return;
    KxPoint screen = point;
    ClientToScreen(screen);
    // After a menu closes, the pointer may still rest on its item; without this test a move event
    // at that same spot would open it again.
    if (!(screen == KxToolkitState::GetInstance().m_lastHoverPosition))
        StartHover(nItem, HOVER_DELAY_MS);
}

// Nothing tells a control that the pointer has gone, nor a window that lies below another one.
void KxCoreWnd::CheckLeave()
{
    if (HasCapture() || GetClientRect().Contains(GetCursorClientPos(this)))
        return;
    m_bInside = false;
    // Otherwise a return to the very same point would be dropped by OnMouseMove as a repeat, and
    // OnMouseEnter would not run.
    m_lastMousePoint = NO_POINT;
    OnMouseLeave();
    if (IsWindow())
        KillTimer(TIMER_LEAVE);
}

void KxCoreWnd::OnLeftPress(const KxPoint& point)
{
    const int64_t nItem = GetHoverItem(point);
    if (nItem && !m_nHoverItem)
    {
        StartHover(nItem, 1);
        return;
    }
    CheckHoverEnd(false);
    if (IsWindow())
        RememberHoverPosition();
}

void KxCoreWnd::StartHover(int64_t nItem, uint32_t nDelay)
{
    if (m_nHoverItem)
    {
        CheckHoverEnd(false);
        if (!IsWindow())
            return;
    }
    if (!nItem || nItem == m_nHoverItem)
        return;
    m_nPendingHoverItem = nItem;
    // Set after CheckHoverEnd, which may kill this timer. While another item is open the delay is
    // 1 ms, as OnHoverTimer has to close that one first.
    SetTimer(TIMER_HOVER, m_nHoverItem ? 1 : nDelay);
}

void KxCoreWnd::OnHoverTimer()
{
    KillTimer(TIMER_HOVER);
    if (m_nHoverItem)
    {
        // OnHover of the old item is still on the stack, so this only makes it close.
        // StopHoverTimers kills TIMER_HOVER too, hence the new tick, which opens the pending item
        // once m_nHoverItem is 0 again.
        CheckHoverEnd(true);
        if (IsWindow())
            SetTimer(TIMER_HOVER, 1);
        return;
    }
    if (!m_nPendingHoverItem || GetHoverItem(GetCursorClientPos(this)) != m_nPendingHoverItem ||
        !KxWndTools::IsMouseOverWindow(this))
        return;
    // Set before OnHover, because timer ticks that arrive while it blocks read these fields.
    m_nHoverItem = m_nPendingHoverItem;
    m_nPendingHoverItem = 0;
    m_nHoverTime = GetSystemTimeMs();
    SetTimer(TIMER_HOVER_END, HOVER_END_POLL_MS);
    OnHover(m_nHoverItem);   // returns when what it opened is closed
    RememberHoverPosition();
    if (!IsWindow())
        return;
    m_nHoverItem = 0;
    m_nHoverTime = 0;
}

// What the item opened stays open while the pointer is on the item or in a menu, and a little longer.
void KxCoreWnd::CheckHoverEnd(bool bForce)
{
    if (!m_nHoverItem && !bForce)
        return;
    if (KxToolkitState::GetInstance().m_nMenuManagers == 0)   // no menu is open
    {
        StopHoverTimers();
        return;
    }
    if (!bForce)
    {
        const KxPoint screen = GetCursorScreenPos();
        KxPoint client = screen;
        ScreenToClient(client);
        const KxWndPtr under = KxWndTools::WindowFromPoint(screen);
        const int64_t nNow = GetSystemTimeMs();
        if (GetHoverItem(client) == m_nHoverItem || IsKeyDown(KEY_LEFT_BUTTON) ||
            (under.IsValid() && under->IsInMenu()))
            m_nHoverTime = nNow;
        if (nNow - m_nHoverTime <= HOVER_GRACE_MS)
            return;
    }
    SetFocus();   // which closes the menu
    if (IsWindow())
        StopHoverTimers();
}

void KxCoreWnd::StopHoverTimers()
{
    KillTimer(TIMER_HOVER_END);
    KillTimer(TIMER_HOVER);
}

bool KxCoreWnd::IsForegroundWindow()
{
    return KxWndTools::IsForegroundWindow(this);
}
