/*
 * Decides whether the calling thread is the main one, from three sources in a fixed order: the
 * window thread that was set, the thread named in a shared memory record of this process, and last
 * the ids of the system. The record is mapped when a question first gets that far, and an atomic
 * pointer then serves later calls without a lock. While mapping fails, each such call tries again.
 */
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
    const std::string name = KxProcessRecord::GetSegmentName(getpid());
    const int nFile = shm_open(name.c_str(), O_RDONLY, 0);
    if (nFile < 0)
        return nullptr;
    struct stat status;
    // The size is checked first, since reading mapped pages beyond the end of the segment raises
    // SIGBUS.
    const bool bOurs = fstat(nFile, &status) == 0 && status.st_size >= static_cast<off_t>(sizeof(KxProcessRecord)) &&
                       IsMappedHere(name);
    void* pAddress = bOurs ? mmap(nullptr, sizeof(KxProcessRecord), PROT_READ, MAP_SHARED, nFile, 0) : MAP_FAILED;
    // The mapping outlives its descriptor.
    close(nFile);
    return pAddress == MAP_FAILED ? nullptr : static_cast<const KxProcessRecord*>(pAddress);
}

const KxProcessRecord* GetRecord()
{
    static std::atomic<const KxProcessRecord*> record;
    if (const KxProcessRecord* pKnown = record.load(std::memory_order_acquire))
        return pKnown;
    const KxProcessRecord* pMapped = MapRecord();
    const KxProcessRecord* pOther = nullptr;
    // When two threads map at once, the loser finds the winner's pointer in pOther, unmaps its own
    // copy and returns the winner's.
    if (!pMapped || record.compare_exchange_strong(pOther, pMapped))
        return pMapped;
    munmap(const_cast<KxProcessRecord*>(pMapped), sizeof(KxProcessRecord));
    return pOther;
}

std::atomic<pthread_t> s_windowThread;

}   // namespace

void SetWindowThread(pthread_t nThread)
{
    s_windowThread = nThread;
}

pthread_t GetWindowThread()
{
    return s_windowThread;
}

bool IsMainThread()
{
    if (const pthread_t nThread = s_windowThread)
        return nThread == pthread_self();
    const KxProcessRecord* pRecord = GetRecord();
    // Version 0 counts as no record.
    if (pRecord && pRecord->m_nVersion != 0)
        return pRecord->m_nMainThreadId == pthread_self();
    // On Linux the first thread has the id of the process.
    return gettid() == getpid();
}
