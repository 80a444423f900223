#include "platform/tools/ProcessRecord.h"

#include "interfaces/KxProcessRecord.h"

#include <atomic>
#include <fcntl.h>
#include <pthread.h>
#include <string>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

// The record stays mapped: it lives as long as the process, and may be asked for by every thread.
const KxProcessRecord* MapRecord()
{
    const std::string name =
        "/Velmora Process v" + std::to_string(KxProcessRecord::VERSION) + " (" + std::to_string(getpid()) + ")";
    const int file = shm_open(name.c_str(), O_RDONLY, 0);
    if (file < 0)
        return nullptr;
    struct stat status;
    const bool isWhole = fstat(file, &status) == 0 && status.st_size >= static_cast<off_t>(sizeof(KxProcessRecord));
    void* address = isWhole ? mmap(nullptr, sizeof(KxProcessRecord), PROT_READ, MAP_SHARED, file, 0) : MAP_FAILED;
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

}   // namespace

bool IsMainThread()
{
    const KxProcessRecord* record = GetRecord();
    if (record && record->m_nVersion != 0)
        return record->m_nMainThreadId == pthread_self();
    return gettid() == getpid();
}
