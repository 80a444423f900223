#pragma once

#include <csignal>
#include <ctime>

// An X server that dies while something is sent to it leaves SIGPIPE behind, which ends a player that does not expect
// it. Not so on the thread that holds this.
class CBrokenPipeGuard
{
public:
    CBrokenPipeGuard()
    {
        sigemptyset(&m_signal);
        sigaddset(&m_signal, SIGPIPE);
        sigset_t before;
        pthread_sigmask(SIG_BLOCK, &m_signal, &before);
        m_bBlockedBefore = sigismember(&before, SIGPIPE) != 0;
    }
    ~CBrokenPipeGuard()
    {
        if (m_bBlockedBefore)
            return;
        const timespec now{};
        sigtimedwait(&m_signal, nullptr, &now);
        pthread_sigmask(SIG_UNBLOCK, &m_signal, nullptr);
    }
    CBrokenPipeGuard(const CBrokenPipeGuard&) = delete;
    CBrokenPipeGuard& operator=(const CBrokenPipeGuard&) = delete;

private:
    sigset_t m_signal;
    bool m_bBlockedBefore;
};
