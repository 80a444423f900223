#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"

#include <utility>

// A process-wide object that is made on first use and deleted when the library goes. The holders stand in Globals.cpp.
template <class T>
class KxGlobalInstance
{
public:
    ~KxGlobalInstance() { delete std::exchange(m_pInstance, nullptr); }

    // make() runs once, under the lock.
    template <class MAKE>
    T* Get(MAKE&& make)
    {
        KxCriticalSectionLock lock(&m_lock);
        if (!m_pInstance)
            m_pInstance = make();
        return m_pInstance;
    }
    T* Get()
    {
        KxCriticalSectionLock lock(&m_lock);
        return m_pInstance;
    }

    KxCriticalSection m_lock;

private:
    T* m_pInstance = nullptr;   // m_lock
};
