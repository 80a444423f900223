/*
 * One eventfd carries all wake-ups: each adds one to its counter, and a single read clears them
 * together.
 */
#include "platform/tools/display/WakeUp.h"

#include <cstdint>
#include <sys/eventfd.h>
#include <unistd.h>

int GetWakeUpFile()
{
    // Non-blocking, so clearing returns at once when nothing is pending.
    static const int nFile = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    return nFile;
}

void WakeEventQueue()
{
    const uint64_t nOne = 1;
    [[maybe_unused]] const ssize_t nWritten = write(GetWakeUpFile(), &nOne, sizeof(nOne));
}

void ClearWakeUp()
{
    uint64_t nCount;
    [[maybe_unused]] const ssize_t nLength = read(GetWakeUpFile(), &nCount, sizeof(nCount));
}
