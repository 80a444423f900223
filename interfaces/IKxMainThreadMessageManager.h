#pragma once

#include <cstdint>

// Receives messages on the main thread that other threads posted for it.
class IKxMainThreadCallback
{
public:
    // The operation stands before the destructor: other modules call it as slot 0.
    virtual int OnMainThreadMessage(uint32_t nMessage, int64_t nParameter) = 0;
    virtual ~IKxMainThreadCallback() = default;
};

// Carries messages from any thread to the main thread, the one named by the process record.
class IKxMainThreadMessageManager
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    // Drops what is queued for the callback; it is never called again, not even by a delivery that is under way.
    virtual void Remove(IKxMainThreadCallback* pCallback) = 0;
    virtual int Post(IKxMainThreadCallback* pCallback, uint32_t nMessage, int64_t nParameter) = 0;   // 1 when queued
    // On the main thread: delivers the callback's messages now, or everybody's for null. On other threads: nothing.
    virtual int Flush(IKxMainThreadCallback* pCallback) = 0;   // how many

protected:
    ~IKxMainThreadMessageManager() = default;
};
