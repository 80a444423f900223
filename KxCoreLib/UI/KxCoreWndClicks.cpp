/*
 * Turns presses and releases of the mouse buttons into single, double and triple clicks. A press
 * raises the count of the current click or begins a new one at 1, and the release reports that
 * count or cancels the click. IsDoubleClick decides both from the button and place of the first
 * press, and for a press also from the time of the last completed click.
 */
#include "KxCoreLib/UI/KxCoreWnd.h"

#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"

static constexpr int CLICK_DISTANCE = 8;   // design pixels between two presses of a double click
// Runs from the release that completed a click to the next press, as OnClick notes the time.
static constexpr uint32_t DOUBLE_CLICK_MS = 500;

// When the user did it, not when a busy program comes to it. Without an event in hand that is now.
static uint32_t GetClickTime()
{
    uint32_t nTime = 0;
    IKxDisplayService* pService = KxTools::GetDisplayService();
    return pService && pService->GetEventTime(&nTime) ? nTime : uint32_t(GetSystemTimeNs() / 1'000'000);
}

int64_t KxCoreWnd::OnButtonDown(const KxPoint& point, int nButton)
{
    // A busy program may know already where the pointer went after the press: the next move counts all the same.
    m_lastMousePoint = NO_POINT;
    const int64_t nResult = Default();
    if (nButton == BUTTON_LEFT)
    {
        OnLeftPress(point);
        if (!IsWindow())
            return nResult;
    }
    if (IsDoubleClick(point, nButton, true))
        m_nClickCount++;
    else
        OnClickBegin(point, nButton);
    return nResult;
}

int64_t KxCoreWnd::OnButtonUp(const KxPoint& point, int nButton)
{
    const int64_t nResult = Default();
    // The time is left out here, so a button that was held for long still clicks if the pointer
    // stayed near.
    if (IsDoubleClick(point, nButton, false))
        OnClick(point, nButton, m_nClickCount);
    else
        OnClickCancel();
    return nResult;
}

int64_t KxCoreWnd::OnLButtonDown(const KxPoint& point)
{
    return OnButtonDown(point, BUTTON_LEFT);
}

int64_t KxCoreWnd::OnLButtonUp(const KxPoint& point)
{
    return OnButtonUp(point, BUTTON_LEFT);
}

int64_t KxCoreWnd::OnMButtonDown(const KxPoint& point)
{
    return OnButtonDown(point, BUTTON_MIDDLE);
}

int64_t KxCoreWnd::OnMButtonUp(const KxPoint& point)
{
    return OnButtonUp(point, BUTTON_MIDDLE);
}

int64_t KxCoreWnd::OnRButtonDown(const KxPoint& point)
{
    return OnButtonDown(point, BUTTON_RIGHT);
}

int64_t KxCoreWnd::OnRButtonUp(const KxPoint& point)
{
    return OnButtonUp(point, BUTTON_RIGHT);
}

void KxCoreWnd::OnClickBegin(const KxPoint& point, int nButton)
{
    m_nClickCount = 1;
    m_nClickButton = nButton;
    m_clickPoint = point;
}

void KxCoreWnd::OnClickCancel()
{
    // At 0 IsDoubleClick refuses, so a release without a press of its own reports no click.
    m_nClickCount = 0;
}

void KxCoreWnd::OnClick(const KxPoint& point, int nButton, int nCount)
{
    m_lastClickPoint = point;
    // Noted before a handler runs, so that the time spent in it does not count against the next
    // press.
    m_nClickTime = GetClickTime();
    if (nButton == BUTTON_LEFT && (nCount == 1 || m_bSingleClicks))
        OnLClick(point);
    else if (nButton == BUTTON_LEFT && nCount == 2)
        OnLDoubleClick(point);
    else if (nButton == BUTTON_LEFT && nCount == 3)
        OnLTripleClick(point);
    else if (nButton == BUTTON_MIDDLE && nCount == 1)
        OnMClick(point);
    else if (nButton == BUTTON_RIGHT && nCount == 1)
        OnRClick(point);
}

bool KxCoreWnd::IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime)
{
    if (m_nClickCount < 1 || nButton != m_nClickButton)
        return false;
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    const int64_t nLimit = pScaler ? pScaler->Scale(CLICK_DISTANCE, 0) : CLICK_DISTANCE;
    const int64_t dx = point.x - m_clickPoint.x;
    const int64_t dy = point.y - m_clickPoint.y;
    // Compares squares to avoid a root: with a limit of 8, an offset of (5, 6) gives 61 and
    // passes, (6, 6) gives 72 and fails. The unsigned difference survives a wrap of the clock:
    // from 4294967290 to 200 it is 206.
    return dx * dx + dy * dy <= nLimit * nLimit && !(bCheckTime && GetClickTime() - m_nClickTime > DOUBLE_CLICK_MS);
}
