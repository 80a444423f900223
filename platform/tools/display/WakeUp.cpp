#include "platform/tools/display/WakeUp.h"

#include <cstdint>
#include <sys/eventfd.h>
#include <unistd.h>

int GetWakeUpFile()
{
    static const int file = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    return file;
}

void WakeEventQueue()
{
    const uint64_t one = 1;
    [[maybe_unused]] const ssize_t written = write(GetWakeUpFile(), &one, sizeof(one));
}

void ClearWakeUp()
{
    uint64_t count;
    [[maybe_unused]] const ssize_t length = read(GetWakeUpFile(), &count, sizeof(count));
}
