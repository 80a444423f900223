/*
 * Turns the pointer's distance from a starting point into repeated scroll steps for an owner.
 * Start creates a window, makes it the active one, grabs the pointer and sets a timer; each tick
 * asks GetStep for a step and passes one that is not zero to the owner. A button press ends the
 * mode, while a release ends it only once m_bScrolled is set, so a plain click leaves it running.
 * The end goes through DestroyWindow, and OnAfterDestroy then clears s_pActive and deletes the
 * object.
 */
#include "KxCoreLib/UI/popups/CMiddleScrollHelper.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxPlatform.h"

#include <cstdlib>

namespace
{
constexpr uint32_t TIMER = 8171;
constexpr int STILL = 16;   // pixels round the start in which nothing moves
// Beyond the screen: the pointer is caught wherever it is, and nothing covers what scrolls.
constexpr KxRect PLACE{-36, -36, 0, 0};
}   // namespace

CMiddleScrollHelper* CMiddleScrollHelper::s_pActive = nullptr;

void CMiddleScrollHelper::Start(IMiddleScrollOwner* pOwner, const KxWndPtr& owner, KxPoint start, int nDivisor,
                                int nInterval, unsigned nDirections)
{
    if (!nDirections)
    {
        OutputDebugString(L"CMiddleScrollHelper::CMiddleScrollHelper - No scrolling allowed or needed\n");
        return;
    }
    auto* pHelper = new CMiddleScrollHelper(pOwner, owner, start, nDivisor, nDirections);
    if (!pHelper->CreateEx(0, L"Velmora Middle Scroll Window Class", L"", STYLE_POPUP | STYLE_VISIBLE, PLACE, owner,
                           true))
    {
        OutputDebugString(L"CMiddleScrollHelper::CMiddleScrollHelper - Window creation failed\n");
        delete pHelper;
        return;
    }
    // Set before the pointer is caught, because the failing branch below destroys the window and
    // OnAfterDestroy resets this.
    s_pActive = pHelper;
    pHelper->m_wndOwner->SetFocus();
    if (pHelper->CatchPointer())
        pHelper->SetTimer(TIMER, uint32_t(nInterval));
    else
        pHelper->DestroyWindow();
}

CMiddleScrollHelper::CMiddleScrollHelper(IMiddleScrollOwner* pOwner, const KxWndPtr& owner, KxPoint start, int nDivisor,
                                         unsigned nDirections)
    : m_pOwner(pOwner), m_ptStart(start), m_wndOwner(owner), m_nDirections(nDirections), m_nDivisor(nDivisor)
{
}

// The server lets go of the pointer when the window is gone.
bool CMiddleScrollHelper::CatchPointer()
{
    SetWindowCursor(CURSOR_MOVE, this);
    return XGrabPointer(XConnection::GetDisplay(), GetHandle(), false, ButtonPressMask | ButtonReleaseMask,
                        GrabModeAsync, GrabModeAsync, 0, 0, CurrentTime) == GrabSuccess;
}

KxSize CMiddleScrollHelper::GetStep()
{
    const KxPoint point = GetCursorScreenPos();
    const auto step = [this](int nDistance)
    {
        if (std::abs(nDistance) <= STILL)
            return 0;
        // A quotient of 0 becomes one unit, so leaving the still zone has an effect at once. With
        // a divisor of 20, 16 pixels give 0, 17 give 1, 50 give 2 and -17 give -1. The divisor
        // must not be 0.
        return nDistance / m_nDivisor ? nDistance / m_nDivisor : nDistance > 0 ? 1 : -1;
    };
    const KxSize distance{point.x - m_ptStart.x, point.y - m_ptStart.y};
    // Away from the only direction counts as scrolling that comes to nothing.
    if (std::abs(m_nDirections == VERTICAL ? distance.cx : m_nDirections == HORIZONTAL ? distance.cy : 0) > STILL)
        m_bScrolled = true;
    return {m_nDirections & HORIZONTAL ? step(distance.cx) : 0, m_nDirections & VERTICAL ? step(distance.cy) : 0};
}

int64_t CMiddleScrollHelper::OnTimer(uint32_t nId)
{
    if (nId != TIMER)
        return KxSystemWnd::OnTimer(nId);
    if (!m_wndOwner.IsWindow())
        return End();
    const KxSize step = GetStep();
    if (step.cx || step.cy)
    {
        m_bScrolled = true;
        m_pOwner->Scroll(step.cx, step.cy);
    }
    return 0;
}

void CMiddleScrollHelper::OnAfterDestroy()
{
    s_pActive = nullptr;
    delete this;
}

int64_t CMiddleScrollHelper::End()
{
    DestroyWindow();
    return 0;
}

int64_t CMiddleScrollHelper::EndAfterScrolling()
{
    // Called for its side effect only: it notes a pointer that has gone off sideways when a single
    // direction is allowed. Movement along an allowed direction counts once a tick has scrolled.
    GetStep();
    return m_bScrolled ? End() : 0;
}
