/*
 * A loop on a thread of its own asks for repaints, which OnMessage passes on to the window.
 * Invalidate sets m_bPosted and posts only if it was clear, and OnMessage clears it, so requests
 * do not pile up behind a slow main thread. Start and SetFrameRate end the run before they change
 * what it reads.
 */
#include "KxCoreLib/UI/drawing/KxRedrawThread.h"

#include "KxCoreLib/system/KxTimer.h"

#include <algorithm>

KxRedrawThread::~KxRedrawThread()
{
    // The thread has to end while the members that Run uses still exist; the base destructor would
    // be too late.
    Stop();
}

void KxRedrawThread::Start(KxWnd* pWindow, bool bOnSignal, const KxRect& area, float fFramesPerSecond)
{
    Stop();
    m_fFramesPerSecond = fFramesPerSecond;
    m_bOnSignal = bOnSignal;
    m_window = pWindow;
    m_area = area;
    KxThread::Start();
}

bool KxRedrawThread::Stop(int nTimeout)
{
    const bool bStopped = KxThread::Stop(nTimeout);
    m_bPosted = false;   // what was posted went with the thread
    return bStopped;
}

void KxRedrawThread::Signal(int nDelayMilliseconds)
{
    // Stored before the signal, so that the loop it wakes finds the new delay.
    m_nDelay = nDelayMilliseconds;
    m_signal.Signal();
}

bool KxRedrawThread::SetFrameRate(float fFramesPerSecond)
{
    if (fFramesPerSecond == m_fFramesPerSecond)
        return false;
    const bool bRunning = IsRunning();
    Stop();
    m_fFramesPerSecond = fFramesPerSecond;
    if (bRunning)
        KxThread::Start();
    return true;
}

bool KxRedrawThread::Run()
{
    constexpr int SHORTEST_WAIT = 5;   // milliseconds, however long a frame took
    constexpr int LONGEST_WAIT = 1000;
    const double fFrameTime = m_fFramesPerSecond > 1 ? 1000 / m_fFramesPerSecond : 1000;
    while (!IsStopRequested())
    {
        // Cleared before the repaint: an earlier signal is served by the Invalidate below, and a
        // later one stays set for the wait.
        m_signal.Clear();
        KxTimer timer;
        Invalidate();
        if (m_bOnSignal)
        {
            // With no signal the wait ends after a second and the area is repainted anyway.
            WaitForEvent(LONGEST_WAIT, &m_signal);
            if (!IsStopRequested() && m_nDelay > 0)
                Sleep(uint32_t(m_nDelay));
        }
        // At 30 frames a second, 10 milliseconds already spent leave 23 to wait; after 40 it is
        // the shortest wait, 5.
        if (!IsStopRequested())
            WaitForEvent(uint32_t(std::max(int(fFrameTime - timer.GetElapsedMs()), SHORTEST_WAIT)));
    }
    return true;
}

void KxRedrawThread::Invalidate()
{
    if (m_bPosted.exchange(true))
        return;
    if (!PostMainThreadMessage(0, 0))
        OnMessage(0, 0);   // nobody carries messages
}

int KxRedrawThread::OnMessage(uint32_t nMessage, int64_t /*nParameter*/)
{
    if (nMessage != 0)
        return 1;
    m_bPosted = false;
    if (!IsStopRequested() && m_window.IsValid())
        m_window->InvalidateRect(false, m_area.IsEmpty() ? nullptr : &m_area, false);
    return 1;
}
