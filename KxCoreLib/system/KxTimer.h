#pragma once

#include "KxCoreLib/system/KxPlatform.h"

#include <atomic>
#include <ctime>

// A stopwatch that runs from its construction. One thread may restart it while others read it.
class KxTimer
{
public:
    KxTimer() : m_nStart(GetSystemTimeNs()) {}
    KxTimer(const KxTimer& src) : m_nStart(src.m_nStart.load()) {}
    KxTimer& operator=(const KxTimer& src)
    {
        m_nStart = src.m_nStart.load();
        return *this;
    }
    virtual ~KxTimer() = default;

    virtual int64_t Start() { return m_nStart = GetSystemTimeNs(); }
    virtual int64_t GetElapsedNs(bool bReset = false)
    {
        const int64_t nNow = GetSystemTimeNs();
        return nNow - (bReset ? m_nStart.exchange(nNow) : m_nStart.load());
    }
    virtual double GetElapsedMs(bool bReset = false) { return double(GetElapsedNs(bReset)) / 1'000'000.0; }

    // The time of day, not the timer's.
    virtual double GetNowMs()
    {
        timespec now;
        clock_gettime(CLOCK_REALTIME, &now);
        return double(now.tv_sec) * 1000 + double(now.tv_nsec / 1000) / 1000.0;
    }

private:
    std::atomic<int64_t> m_nStart;
};
