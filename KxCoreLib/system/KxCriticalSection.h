#pragma once

#include <atomic>
#include <cstdint>
#include <pthread.h>
#include <unistd.h>

// The system's one lock: a recursive mutex that also tells, without being taken, how often it is held and who took it
// last.
class KxCriticalSection
{
public:
    KxCriticalSection()
    {
        pthread_mutexattr_t attributes;
        pthread_mutexattr_init(&attributes);
        pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
        pthread_mutex_init(&m_mutex, &attributes);
        pthread_mutexattr_destroy(&attributes);
    }
    ~KxCriticalSection() { pthread_mutex_destroy(&m_mutex); }
    KxCriticalSection(const KxCriticalSection&) = delete;
    KxCriticalSection& operator=(const KxCriticalSection&) = delete;

    void Lock()
    {
        pthread_mutex_lock(&m_mutex);
        // Only the holder writes the count, so a load and a store suffice.
        m_nLockCount.store(m_nLockCount.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
        m_nOwner.store(uint64_t(pthread_self()), std::memory_order_release);
    }
    void Unlock()
    {
        m_nLockCount.store(m_nLockCount.load(std::memory_order_relaxed) - 1, std::memory_order_relaxed);
        pthread_mutex_unlock(&m_mutex);
    }

    int GetLockCount() const { return m_nLockCount.load(std::memory_order_relaxed); }
    uint64_t GetOwner() const { return m_nOwner.load(std::memory_order_acquire); }   // stays after the release

private:
    pthread_mutex_t m_mutex;
    std::atomic<int> m_nLockCount{0};
    std::atomic<uint64_t> m_nOwner{0};
};

// Holds a lock for a scope; made from null it holds nothing.
class KxCriticalSectionLock
{
public:
    explicit KxCriticalSectionLock(KxCriticalSection* pLock) : m_pLock(pLock)
    {
        if (m_pLock)
            m_pLock->Lock();
    }
    ~KxCriticalSectionLock() { Unlock(); }
    KxCriticalSectionLock(const KxCriticalSectionLock&) = delete;
    KxCriticalSectionLock& operator=(const KxCriticalSectionLock&) = delete;

private:
    void Unlock()
    {
        if (m_pLock)
            m_pLock->Unlock();
    }

    KxCriticalSection* m_pLock;
};
