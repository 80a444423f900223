#pragma once

#include <pthread.h>

// Whether the caller is the thread that runs windows; without windows the one that the process record names or, before
// there is a record, the first one.
bool IsMainThread();

// The thread that has windows; 0: there are none.
void SetWindowThread(pthread_t nThread);
pthread_t GetWindowThread();
