/*
 * Drives a tooltip from pointer movement to a window on the screen and back. TrackCursor leads to
 * UpdateTracking, which starts a delay or acts on a tooltip already under way; when the delay
 * ends, ShowNow asks the source for the item's content. That content reaches ShowPrepared either
 * at once or through a thread and OnGathered. The delay, poll and auto-hide timers belong to the
 * tooltip's own window, so it must exist before one is set. HideTooltip undoes all of this, and
 * m_rcTrack decides in between whether the pointer is still close enough.
 */
#include "KxCoreLib/UI/popups/KxTooltipWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxRectGeometry.h"
#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/VAnimationHelper.h"
#include "KxCoreLib/UI/popups/CTooltipGetInfoThread.h"
#include "KxCoreLib/system/KxRegistryKey.h"

static const wchar_t* const WINDOW_CLASS = L"Velmora Tooltip Class";

static constexpr uint32_t TIMER_AUTO_HIDE = 1;
static constexpr uint32_t TIMER_DELAY = 2;
static constexpr uint32_t TIMER_POLL = 3;
static constexpr int POLL_MS = 100;
static constexpr int FADE_MS = 250;
static constexpr int TRACK_DISTANCE = 60;   // pixels that the pointer may move away
static constexpr uint32_t POS_SHOW_QUIETLY = POS_SHOW | POS_STACK_ABOVE | POS_NO_ACTIVATE;

KxTooltipWnd::KxTooltipWnd(bool bCheckSetting) : m_bCheckSetting(bCheckSetting)
{
    KxToolkitState::GetInstance().m_tooltips.push_back(this);
}

KxTooltipWnd::~KxTooltipWnd()
{
    // Off the list first, so that HideAll and the overlap check no longer find this object; then
    // the thread, which holds a pointer to it, and the window last.
    std::erase(KxToolkitState::GetInstance().m_tooltips, this);
    m_pThread.reset();
    DestroyWindow();
}

bool KxTooltipWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxTooltipWnd") || KxDrawWnd::IsKindOf(pClassName);
}

bool KxTooltipWnd::SetOwnerWindow(const KxWndPtr& owner)
{
    m_wndOwner = owner;
    // The remembered situation was tested against the previous owner.
    m_allowed = {};
    return true;
}

bool KxTooltipWnd::CreateTooltipWindow()
{
    // Without the window manager: openbox gives every window that it manages the focus, and a tooltip goes when its
    // owner loses that.
    return IsWindow() ||
           CreateEx(EX_STYLE_TOOL | EX_STYLE_TRANSPARENT, WINDOW_CLASS, {}, STYLE_POPUP, {0, 0, 1, 1}, {}, true);
}

// Tracking

void KxTooltipWnd::TrackPoint(ITooltipGetInfo* pInfo)
{
    m_pInfo = pInfo;
    TrackCursor();
}

void KxTooltipWnd::SetTooltipText(const KxString& text)
{
    m_info.m_strTooltipText = text;
    TrackPoint(&m_info);
}

bool KxTooltipWnd::IsShown()
{
    return IsWindow() && IsVisible();
}

void KxTooltipWnd::TrackCursor()
{
    const KxPoint cursor = GetCursorScreenPos();
    // While nothing is shown, a pointer at rest starts nothing, so a tooltip that was just hidden
    // does not come straight back. HideAndReset clears the remembered point to lift this.
    if (!IsShown() && cursor == m_ptLastCursor)
        return;
    m_ptLastCursor = cursor;
    UpdateTracking(false);
}

void KxTooltipWnd::UpdateTracking(bool bForce)
{
    if (!m_pInfo)
        return;
    const KxPoint cursor = GetCursorScreenPos();
    const KxTooltipItem item = m_pInfo->GetTooltipItem(cursor);
    const bool bChanged = !(item == m_itemCurrent);
    // A busy thread counts as a tooltip under way. Leaving the tracked area hides it and a new
    // item replaces it at once, unless m_bHideOnItemChange is set: then a change hides it and goes
    // on below to a fresh delay.
    if (IsShown() || m_pThread)
    {
        if (!m_bHideOnItemChange || !bChanged)
        {
            if (!m_rcTrack.Contains(cursor))
                HideTooltip();
            else if (bForce || bChanged)
                ShowNow();
            return;
        }
        HideTooltip();
    }
    // With the pointer at 500, 300 the tracked area runs from 440, 240 to 560, 360. It stays put
    // while the tooltip is up.
    m_rcTrack = {cursor.x - TRACK_DISTANCE, cursor.y - TRACK_DISTANCE, cursor.x + TRACK_DISTANCE,
                 cursor.y + TRACK_DISTANCE};
    const int nOwnDelay = m_pInfo->GetTooltipDelay(item);
    // A positive delay from the source wins over m_nDelayMs. If the result is below 1, no timer
    // starts and no tooltip appears by itself. Each further move before the tooltip shows restarts
    // the delay.
    const int nDelay = nOwnDelay > 0 ? nOwnDelay : m_nDelayMs;
    KillTimer(TIMER_DELAY);
    if (nDelay >= 1 && CreateTooltipWindow())
        SetTimer(TIMER_DELAY, uint32_t(nDelay));
}

static bool AreTooltipsWanted()
{
    const int nSetting = KxRegistryKey(L"Properties").GetInt(L"View - Tool Tips", 1);
    // A missing setting reads as 1, which allows tooltips; 0 and 3 turn them off.
    return nSetting != 0 && nSetting != 3;
}

// With all around it in its X window, and without a question to the X server.
static bool IsShownInWindow(KxWndPtr window)
{
    while (window.IsWindow() && window->IsVisible() && !window->IsTopLevel())
        window = window->GetParent();
    return window.IsWindow() && window->IsVisible();
}

bool KxTooltipWnd::IsTooltipAllowed()
{
    if (!m_pInfo || !IsShownInWindow(m_wndOwner) || (m_bCheckSetting && !AreTooltipsWanted()))
        return false;
    CSituation now;
    now.m_cursor = KxWndTools::GetCursorPos(0, &now.m_nWindow);
    now.m_pFocus = GetFocusWindow().Get();
    if (!m_rcTrack.Contains(now.m_cursor))
        return false;
    // Which control lies at a point is a dozen questions, and far from the X server each of them delays what the user
    // types meanwhile.
    if (!(now == m_allowed) && KxWndTools::IsMouseOverWindow(m_wndOwner, now.m_cursor))
        m_allowed = now;
    return now == m_allowed;
}

// Showing and hiding

void KxTooltipWnd::ShowNow()
{
    m_pThread.reset();
    KillTimer(TIMER_DELAY);
    if (!IsTooltipAllowed())
    {
        HideTooltip();
        return;
    }
    // The pointer may have moved during the delay, so the item is looked up afresh. UpdateTracking
    // compares later items with this one.
    m_itemCurrent = m_pInfo->GetTooltipItem(GetCursorScreenPos());
    m_strText.Empty();
    m_pCustom.Reset();
    bool bUseThread = false;
    m_pInfo->GetTooltipText(m_itemCurrent, m_strText, m_pCustom, bUseThread);
    if (bUseThread)
        m_pThread = std::make_unique<CTooltipGetInfoThread>(this, m_pInfo, m_itemCurrent);
    else
        ShowPrepared(PrepareImage());
}

void KxTooltipWnd::OnGathered(bool bOk, KxString& text, KxOwnedPtr<IKxImage>& custom)
{
    m_strText.Swap(text);
    // The flags go to m_pCustom together with the pointer, and the caller's copy keeps none, so
    // the picture does not end up with two owners.
    m_pCustom.Set(custom, custom.GetFlags());
    custom.Set(m_pCustom, 0);
    ShowPrepared(bOk && PrepareImage());
}

void KxTooltipWnd::ShowPrepared(bool bOk)
{
    // Asked again because pointer or focus may have changed while a thread gathered the content.
    // The rectangle used below was set by PrepareImage.
    if (!bOk || !IsTooltipAllowed() || !CreateTooltipWindow())
    {
        HideTooltip();
        return;
    }
    if (IsShown())
        StopFadeAnimations();
    else
        GetAnimationHelper()->AddFade(m_rcWindow, KxRect::At({}, m_rcWindow.GetSize()), FADE_MS);
    SetWindowPos(m_rcWindow, POS_SHOW_QUIETLY, {});
    // Polling notices changes that bring no mouse event here, such as a lost focus. The auto-hide
    // time starts anew with each content shown.
    SetTimer(TIMER_POLL, POLL_MS);
    Redraw();
    SetTimer(TIMER_AUTO_HIDE, uint32_t(m_nAutoHideMs));
}

// A thread that is still busy is not waited for; the next tooltip, or the end of this one, does that.
void KxTooltipWnd::StopThread()
{
    if (!m_pThread)
        return;
    m_pThread->SetStopRequested(true);
    if (!m_pThread->IsRunning())
        m_pThread.reset();
}

void KxTooltipWnd::HideTooltip()
{
    StopThread();
    // With nothing tracked, IsTooltipAllowed refuses, so a result that a busy thread still
    // delivers is dropped in ShowPrepared.
    m_rcTrack = {};
    if (IsShown())
        ShowWindow(SHOW_HIDDEN);
    StopFadeAnimations();
    DestroyWindow();   // with its timers
    m_pImage.Reset();
}

void KxTooltipWnd::HideAndReset()
{
    HideTooltip();
    m_ptLastCursor = {};
}

void KxTooltipWnd::HideAll()
{
    for (KxTooltipWnd* pTooltip : KxToolkitState::GetInstance().m_tooltips)
        if (pTooltip->IsWindow())
            pTooltip->HideTooltip();
}

void KxTooltipWnd::DestroyTooltip()
{
    m_pThread.reset();
    DestroyWindow();
}

// Events

bool KxTooltipWnd::PreTranslateMessage(KxNativeEvent* pEvent)
{
    return KxCompositeWnd::PreTranslateMessage(pEvent);
}

int64_t KxTooltipWnd::OnTimer(uint32_t nId)
{
    if (!IsWindow())
        return 0;
    if (nId == TIMER_AUTO_HIDE || (nId == TIMER_POLL && IsShown() && !IsTooltipAllowed()))
        HideTooltip();
    else if (nId == TIMER_DELAY)
        ShowNow();
    return KxDrawWnd::OnTimer(nId);
}

void KxTooltipWnd::OnMouseOver(const KxPoint& point)
{
    KxDrawWnd::OnMouseOver(point);
    if (IsWindow())
        TrackCursor();
}

void KxTooltipWnd::OnUninitialize()
{
    KillTimer(TIMER_AUTO_HIDE);
    KillTimer(TIMER_DELAY);
    KillTimer(TIMER_POLL);
    KxDrawWnd::OnUninitialize();
}
