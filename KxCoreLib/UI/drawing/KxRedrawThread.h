#pragma once

#include "KxCoreLib/system/KxThread.h"
#include "interfaces/KxGeometry.h"
#include "interfaces/KxWndPtr.h"

#include <atomic>

// Keeps an area of a window repainting: at a steady rate, or once for each signal and never faster than that rate. The
// window is touched on the main thread only.
class KxRedrawThread : public KxThread
{
public:
    KxRedrawThread() = default;
    ~KxRedrawThread() override;

    using KxThread::Start;
    // An empty area is the whole window. Ends a run that is going on.
    void Start(KxWnd* pWindow, bool bOnSignal, const KxRect& area, float fFramesPerSecond);
    bool Stop(int nTimeout = -1) override;
    void Signal(int nDelayMilliseconds);
    bool SetFrameRate(float fFramesPerSecond);   // false when it is that already

protected:
    bool Run() override;
    int OnMessage(uint32_t nMessage, int64_t nParameter) override;

private:
    void Invalidate();

    float m_fFramesPerSecond = 30;
    KxWndPtr m_window;   // changed only while the thread is stopped
    KxThreadEvent m_signal;
    bool m_bOnSignal = false;
    std::atomic<int> m_nDelay{0};   // milliseconds after a signal
    KxRect m_area{};
    std::atomic<bool> m_bPosted{false};   // the main thread has not seen the last request yet
};
