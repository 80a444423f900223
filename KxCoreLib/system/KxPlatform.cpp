/*
 * Answers the system services with POSIX calls or fixed values and keeps only a clock offset and
 * the hangup flag between calls.
 */
#include "KxCoreLib/system/KxPlatform.h"

#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/text/KxString.h"

#include <atomic>
#include <cerrno>
#include <ctime>
#include <pthread.h>
#include <unistd.h>

namespace
{
std::atomic<int> s_nHangup{0};

int64_t ReadClockNs(clockid_t clock)
{
    timespec now;
    clock_gettime(clock, &now);
    return int64_t(now.tv_sec) * 1'000'000'000 + now.tv_nsec;
}
}   // namespace

void ReportNotImplemented(const KxString& /*function*/) {}

int64_t GetSystemTimeNs()
{
    // Taken once, at the first call. With 1000 s on the wall clock and 40 s on the steady one it
    // is 960 s; at 45 s the answer is 1005 s, whatever the wall clock says by then.
    static const int64_t nOffset = ReadClockNs(CLOCK_REALTIME) - ReadClockNs(CLOCK_MONOTONIC);
    return nOffset + ReadClockNs(CLOCK_MONOTONIC);
}

int64_t GetSystemTimeMs()
{
    return GetSystemTimeNs() / 1'000'000;
}

int64_t GetTickCount()
{
    return GetSystemTimeMs();
}

int Sleep(uint32_t nMilliseconds)
{
    // nanosleep wants less than a second in its second field: 2500 ms become 2 s and 500,000,000
    // ns.
    const timespec duration{time_t(nMilliseconds / 1000), long(nMilliseconds % 1000) * 1'000'000};
    return nanosleep(&duration, nullptr);
}

void OutputDebugString(const wchar_t* /*pText*/) {}

uint32_t GetSysColor(int nIndex)
{
    if (nIndex == 13)
        return 0xFF0000;
    return nIndex == 14 ? 0xFFFFFF : 0;
}

bool InternetCrackURL()
{
    ReportNotImplemented(L"::InternetCrackURL");
    return false;
}

uint32_t GetLastError()
{
    // Meaningful only right after the failing call, since later ones may overwrite errno.
    return uint32_t(errno);
}

int GetCurrentProcessId()
{
    return getpid();
}

uint64_t GetCurrentThreadId()
{
    return uint64_t(pthread_self());
}

int GetCurrentThreadPriority()
{
    return 0;
}

bool IsMainThread()
{
    return GetCurrentThreadId() == CProcessInfo::GetInstance()->GetMainThreadId();
}

void SetHangupFlag()
{
    s_nHangup = 1;
}

bool GetHangupFlag()
{
    return s_nHangup != 0;
}
