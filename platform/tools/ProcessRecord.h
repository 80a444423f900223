#pragma once

#include <pthread.h>

// Whether the caller is the thread that runs windows; without windows the one that the process record names or, before
// there is a record, the first one.
bool IsMainThread();

void SetWindowThread(pthread_t thread);   // 0: there are no windows
