#include "KxCoreLib/UI/drawing/KxRedrawThread.h"

KxRedrawThread::~KxRedrawThread()
{
    Stop();
}

void KxRedrawThread::Start(KxWnd* /*pWindow*/, bool /*bOnSignal*/, const KxRect& /*area*/, float /*fFramesPerSecond*/)
{
}

void KxRedrawThread::Stop()
{
    KxThread::Stop(-1);
}

void KxRedrawThread::Signal(int nDelayMilliseconds)
{
    m_nDelay = nDelayMilliseconds;
    m_signal.Signal();
}

bool KxRedrawThread::SetFrameRate(float /*fFramesPerSecond*/)
{
    return false;
}

bool KxRedrawThread::Run()
{
    return true;
}

int KxRedrawThread::OnMessage(uint32_t /*nMessage*/, int64_t /*nParameter*/)
{
    return 1;
}
