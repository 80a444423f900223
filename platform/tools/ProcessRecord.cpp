#include "platform/tools/ProcessRecord.h"

#include "interfaces/KxProcessRecord.h"

#include <atomic>
#include <fcntl.h>
#include <fstream>
#include <pthread.h>
#include <string>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

// A segment that nobody in this process has open is left from an earlier process of the same id.
bool IsMappedHere(const std::string& name)
{
    std::ifstream maps("/proc/self/maps");
    for (std::string line; std::getline(maps, line);)
        if (line.ends_with("/dev/shm" + name))
            return true;
    return false;
}

// The record stays mapped: it lives as long as the process, and may be asked for by every thread.
const KxProcessRecord* MapRecord()
{
    const std::string name =
        "/Velmora Process v" + std::to_string(KxProcessRecord::VERSION) + " (" + std::to_string(getpid()) + ")";
    const int file = shm_open(name.c_str(), O_RDONLY, 0);
    if (file < 0)
        return nullptr;
    struct stat status;
    const bool isOurs = fstat(file, &status) == 0 && status.st_size >= static_cast<off_t>(sizeof(KxProcessRecord)) &&
                        IsMappedHere(name);
    void* address = isOurs ? mmap(nullptr, sizeof(KxProcessRecord), PROT_READ, MAP_SHARED, file, 0) : MAP_FAILED;
    close(file);
    return address == MAP_FAILED ? nullptr : static_cast<const KxProcessRecord*>(address);
}

const KxProcessRecord* GetRecord()
{
    static std::atomic<const KxProcessRecord*> record;
    if (const KxProcessRecord* known = record.load(std::memory_order_acquire))
        return known;
    const KxProcessRecord* mapped = MapRecord();
    const KxProcessRecord* other = nullptr;
    if (!mapped || record.compare_exchange_strong(other, mapped))
        return mapped;
    munmap(const_cast<KxProcessRecord*>(mapped), sizeof(KxProcessRecord));
    return other;
}

std::atomic<pthread_t> s_windowThread;

}   // namespace

void SetWindowThread(pthread_t thread)
{
    s_windowThread = thread;
}

pthread_t GetWindowThread()
{
    return s_windowThread;
}

bool IsMainThread()
{
    if (const pthread_t thread = s_windowThread)
        return thread == pthread_self();
    const KxProcessRecord* record = GetRecord();
    if (record && record->m_nVersion != 0)
        return record->m_nMainThreadId == pthread_self();
    return gettid() == getpid();
}
