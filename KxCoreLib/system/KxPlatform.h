#pragma once

#include <cstdint>

class KxString;

// The few services of the operating system under the names that the rest of the code uses. All may be called from any
// thread.

// Called by operations that have no meaning on this platform, with their own name.
void ReportNotImplemented(const KxString& function);

// Nanoseconds since 1970 at the first call, advanced by the steady clock ever since: good for intervals, which a change
// of the wall clock must not stretch.
int64_t GetSystemTimeNs();
int64_t GetSystemTimeMs();
int64_t GetTickCount();

// 0, or -1 when a signal cut the sleep short.
int Sleep(uint32_t nMilliseconds);

void OutputDebugString(const wchar_t* pText);
uint32_t GetSysColor(int nIndex);
bool InternetCrackURL();
uint32_t GetLastError();
int GetCurrentProcessId();

uint64_t GetCurrentThreadId();
int GetCurrentThreadPriority();
bool IsMainThread();

// Set when the terminal hung up; modal loops end when they see it. Safe in a signal handler.
void SetHangupFlag();
bool GetHangupFlag();
