/*
 * Holds the range, page and position of a scroll bar and turns presses, timer ticks and wheel
 * turns into new positions. A press lets HitTestAction choose m_nAction; Step works out the target
 * from that action, and SetPos clamps, stores and reports it. Timers repeat Step while an arrow or
 * the track is held, and OnMouseOver repeats it for a dragged thumb. Handlers of the notification
 * may destroy the window, so the mouse methods test IsWindow before they go on.
 */
#include "KxCoreLib/UI/controls/KxScrollbar.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"

#include <algorithm>
#include <cmath>

static constexpr uint32_t TIMER_PAGE = 100;
static constexpr uint32_t TIMER_ARROW = 101;
static constexpr uint32_t TIMER_ENLARGE = 102;
static constexpr int WHEEL_NOTCH = 120;
// Multiplies the line size for arrows and wheel alike: with a line size of 20, one arrow step
// moves 60 units.
static constexpr int LINES_A_STEP = 3;

KxScrollbar::KxScrollbar(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

KxScrollbar::~KxScrollbar() = default;

bool KxScrollbar::Create(const KxWndPtr& parent, const KxWndPtr& target, bool bHorizontal)
{
    m_parent = parent;
    m_target = target;
    m_bHorizontal = bHorizontal;
    m_bVisible = false;
    return Create(parent);
}

bool KxScrollbar::SetMode(int nMode)
{
    return std::exchange(m_nMode, nMode) != nMode;
}

// What is there to scroll

int64_t KxScrollbar::GetUnits() const
{
    // The maximum is inclusive, so 0 to 99 makes 100 units. 64 bits hold the span even of the full
    // int range.
    return int64_t(m_info.m_nMaximum) - m_info.m_nMinimum + 1;
}

int KxScrollbar::ClampPosition(int64_t nPosition) const
{
    // For 0 to 99 with a page of 10 the highest position is 90. The minimum is applied last, so it
    // wins when the page is larger than the range.
    return int(std::max<int64_t>(std::min<int64_t>(nPosition, m_info.m_nMinimum + GetUnits() - m_info.m_nPage),
                                 m_info.m_nMinimum));
}

bool KxScrollbar::IsNeeded(const KxRect* pRect, bool bIgnoreMode)
{
    // The rectangle is kept for later calls with nullptr. Until one has been given the length is 0
    // and the bar counts as not needed.
    if (pRect)
        m_layoutRect = *pRect;
    const bool bCanScroll = m_info.m_nPage > 0 && m_info.m_nPage < GetUnits();
    const int nLength = m_bHorizontal ? m_layoutRect.GetWidth() : m_layoutRect.GetHeight();
    const bool bNeeded = bCanScroll && nLength > 2 * GetThickness();
    if (bIgnoreMode)
        return bNeeded;
    // ALWAYS shows the bar even when the content fits; bIgnoreMode asks about content and room
    // alone.
    return m_nMode == ALWAYS || (m_nMode != NEVER && bNeeded);
}

bool KxScrollbar::SetScrollInfo(const KxScrollInfo& info)
{
    KxScrollInfo next = info;
    // The comparison below covers each field, so the mask is cleared to keep it from counting as a
    // change.
    next.m_nMask = 0;
    const bool bNegativePage = int32_t(next.m_nPage) < 0;
    // An untouched record, as windows start with, has a range of 100 and no page.
    const bool bUntouched = next.m_nPage == 0 && (next.m_nMaximum == 100 || next.m_nMaximum <= 0);
    if (next.m_nPage == 0)
        next.m_nPage = 1;
    // Where everything fits, the record is emptied: 0 to 9 with a page of 10 is dropped as 9 < 10,
    // while 0 to 10 stays and has the positions 0 and 1. The page is unsigned, so a negative one
    // is recognised by its sign after the cast.
    if (bNegativePage || bUntouched || int64_t(next.m_nMaximum) - next.m_nMinimum < next.m_nPage)
        next = KxScrollInfo();
    if (next == m_info)
        return false;
    m_info = next;
    return true;
}

void KxScrollbar::SetScrollInfoAndShow(const KxScrollInfo& info, bool bAllowShow)
{
    // The record must be stored first, because IsNeeded reads it. It also uses the rectangle of an
    // earlier call.
    const bool bChanged = SetScrollInfo(info);
    const bool bWanted = bAllowShow && IsNeeded(nullptr, false);
    if (bWanted != IsVisible())
        ShowWindow(bWanted ? 4 : 0);
    if (bChanged)
        Redraw();
}

bool KxScrollbar::SetPos(int nPosition, bool bRedraw)
{
    const int nNew = ClampPosition(nPosition);
    if (nNew == m_info.m_nPosition)
        return false;
    m_info.m_nPosition = nNew;
    if (bRedraw)
        Redraw();
    // Sent after the position is stored, so a handler that calls GetPos gets the new one.
    // SetScrollInfo sends nothing, so a handler can update the bar through it without being called
    // again.
    Notify(NOTIFY_SCROLLED, false, uint64_t(nNew));
    return true;
}

// One step of what the press does. False when nothing moved.
bool KxScrollbar::Step(KxPoint point, bool bRedraw)
{
    if (!IsNeeded(nullptr, false) || !m_target.IsValid() || (m_target.GetStyle() & STYLE_DISABLED))
        return false;
    const int64_t nPage = m_info.m_nPage;
    int64_t nNew = m_info.m_nPosition;
    if (m_nAction == DRAG_THUMB || m_nAction == PAGE)
    {
        const CGeometry bar = GetGeometry(GetClientRect());
        // Where the thumb would start, counted from the end of the first arrow, if the pointer
        // held it at m_nDragOffset.
        const int nAlong = (m_bHorizontal ? point.x : point.y) - m_nDragOffset - bar.m_nThickness;
        // A pixel of the bar may stand for thousands of rows: a thumb that was only touched stays.
        if (m_nAction == DRAG_THUMB && nAlong + bar.m_nThickness == bar.m_nThumbStart)
            return false;
        // The way the thumb can travel. It may be zero or less in a short bar, hence the test
        // before the division.
        const int nSpan = bar.m_nLength - bar.m_nThumbLength - 2 * bar.m_nThickness;
        const double fFraction = nSpan > 0 ? double(nAlong) / nSpan : 0;
        // With 0 to 99, a page of 10 and a travel of 180 pixels, a thumb 90 pixels along gives 90
        // * 0.5 = 45.
        nNew =
            int64_t(std::floor(double(GetUnits() - nPage) * std::clamp(fFraction, 0.0, 1.0) + 0.5)) + m_info.m_nMinimum;
        // Moves one page at most. If the pointer stands for 45, repeated steps from 0 with a page
        // of 10 go 10, 20, 30, 40, 45 and then stay.
        if (m_nAction == PAGE)
            nNew = std::clamp(nNew, m_info.m_nPosition - nPage, m_info.m_nPosition + nPage);
    }
    else
    {
        // Page steps leave m_fStepScale out, so even a small wheel turn moves a whole page.
        const int64_t nStep =
            m_bPageSteps ? nPage : std::llround(double(m_nLineSize) * LINES_A_STEP * double(m_fStepScale));
        nNew += m_nAction == LINE_FORWARD || m_nAction == WHEEL_FORWARD ? nStep : -nStep;
    }
    return SetPos(ClampPosition(nNew), bRedraw);
}

// The pointer

int KxScrollbar::HitTestAction(KxPoint point)
{
    const CGeometry bar = GetGeometry(GetClientRect());
    const int nAlong = m_bHorizontal ? point.x : point.y;
    if (nAlong < bar.m_nThickness)
        return LINE_BACK;
    if (nAlong >= bar.m_nLength - bar.m_nThickness)
        return LINE_FORWARD;
    const int nOffset = nAlong - bar.m_nThumbStart;
    const bool bOnThumb = nOffset >= 0 && nOffset <= bar.m_nThumbLength;
    const bool bJump = IsKeyDown(KEY_SHIFT);   // the thumb comes to the pointer
    // Away from the thumb its middle is used, so a jump or a run of page steps centres it on the
    // pointer.
    m_nDragOffset = bOnThumb && !bJump ? nOffset : bar.m_nThumbLength / 2;
    return bOnThumb || bJump ? DRAG_THUMB : PAGE;
}

int64_t KxScrollbar::OnLButtonDown(const KxPoint& point)
{
    SetCapture();
    // Takes the focus only from a target that has it; OnLButtonUp hands it back.
    if (m_target.IsWindow() && m_target->HasFocusInside())
        SetFocus();
    if (!IsWindow())
        return 0;
    m_nAction = HitTestAction(point);
    m_nOldPosition = GetPos();
    m_bTracking = true;
    // The first wait is long, so that a short click makes one step; OnTimer then sets the faster
    // pace. A dragged thumb needs no timer.
    if (m_nAction == PAGE)
        SetTimer(TIMER_PAGE, 500);
    else if (m_nAction != DRAG_THUMB)
        SetTimer(TIMER_ARROW, 350);
    Redraw();
    Step(point, true);
    return IsWindow() ? KxControlWnd::OnLButtonDown(point) : 0;
}

int64_t KxScrollbar::OnLButtonUp(const KxPoint& point)
{
    ReleaseCapture();
    KillTimer(TIMER_PAGE);
    KillTimer(TIMER_ARROW);
    m_bTracking = false;
    m_nAction = NONE;
    Redraw();
    if (IsFocused() && m_target.IsWindow())
        m_target->SetFocus();
    return IsWindow() ? KxControlWnd::OnLButtonUp(point) : 0;
}

// The capture stays until the button is released, which does nothing then.
int64_t KxScrollbar::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    if (nKey != KEY_ESCAPE || m_nAction != DRAG_THUMB)
        return KxControlWnd::OnKeyDown(nKey, nRepeat, nFlags);
    // m_bTracking stays set until the release, so the wheel remains ignored, and moving the
    // pointer no longer drags.
    m_nAction = NONE;
    Redraw();
    SetPos(m_nOldPosition, true);
    return 0;
}

int64_t KxScrollbar::OnTimer(uint32_t nId)
{
    if (nId == TIMER_ENLARGE)
    {
        KillTimer(TIMER_ENLARGE);
        SetEnlarged(true);
        return 0;
    }
    if (nId != TIMER_PAGE && nId != TIMER_ARROW)
        return KxControlWnd::OnTimer(nId);
    SetTimer(nId, nId == TIMER_PAGE ? 50 : 25);
    // A tick carries no point, so the pointer is asked for now. Arrow steps do not look at it and
    // go on when it leaves the arrow.
    Step(GetCursorClientPos(this), true);
    return 0;
}

void KxScrollbar::SetEnlarged(bool bEnlarged)
{
    m_bEnlarged = bEnlarged;
    const KxWndPtr parent = GetParent();
    // The flag changes GetThickness, so the parent must lay out again. With m_bEnlargeOnHover set,
    // the parent has to be a KxLayoutWnd, as the cast does not check it.
    if (m_bEnlargeOnHover && parent.IsWindow())
        static_cast<KxLayoutWnd*>(parent.Get())->RecalcLayout(false);
}

void KxScrollbar::OnMouseOver(const KxPoint& point)
{
    if (m_bEnlargeOnHover && !m_bEnlarged)
        SetTimer(TIMER_ENLARGE, 250);
    // Step need not redraw here, because Redraw follows below.
    if (m_bTracking && m_nAction == DRAG_THUMB)
        Step(GetCursorClientPos(this), false);
    if (!IsWindow())
        return;
    Redraw();
    KxControlWnd::OnMouseOver(point);
}

void KxScrollbar::OnMouseLeave()
{
    // Stops a pending enlargement, which would otherwise come after the pointer has left.
    KillTimer(TIMER_ENLARGE);
    if (m_bEnlarged)
        SetEnlarged(false);
    Redraw();
    KxControlWnd::OnMouseLeave();
}

int64_t KxScrollbar::OnMouseWheel(int16_t nDelta, const KxPoint& /*point*/)
{
    OnWheel(nDelta);
    return 0;
}

bool KxScrollbar::OnWheel(int nDelta)
{
    // A wheel step would overwrite the m_nAction of the press that is still going on.
    if (m_bTracking)
        return false;
    m_nAction = nDelta < 1 ? WHEEL_FORWARD : WHEEL_BACK;
    // The sign is already in the action. A delta of 60 gives 0.5, half a step; the scale goes back
    // to 1 afterwards because the arrows use it too.
    m_fStepScale = float(std::abs(nDelta)) / WHEEL_NOTCH;
    const bool bMoved = Step({}, true);
    m_nAction = NONE;
    m_fStepScale = 1;
    return bMoved;
}

int KxScrollbar::OnGetCursor(const KxPoint& /*point*/)
{
    return CURSOR_ARROW;
}
