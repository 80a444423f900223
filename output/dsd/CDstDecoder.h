#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/system/KxThread.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

#include <atomic>
#include <cstdint>

// Decodes DST frames on worker threads and gives them back in the order in which they came. One thread at a time
// submits and collects.
class CDstDecoder
{
public:
    CDstDecoder(unsigned nChannels, unsigned nRate);
    ~CDstDecoder();
    CDstDecoder(const CDstDecoder&) = delete;
    CDstDecoder& operator=(const CDstDecoder&) = delete;

    // Takes the data over; the buffer comes back with other bytes in it. Waits while many frames wait.
    bool Submit(KxBuffer& frame);
    // Appends the finished frames up to the first unfinished one: DSD bytes, interleaved by channel.
    bool Collect(KxBuffer& out, bool bWaitForAll);
    void CountFrames(unsigned& nWaiting, unsigned& nDecoding);

private:
    class CFrame;
    class CDecoderThread;

    CFrame* TakeWaitingFrame();
    void PassPriorityOn();

    const unsigned m_nChannels;
    const unsigned m_nRate;                  // of the DSD, in Hz
    std::atomic<int> m_nWorkerPriority{0};   // each worker applies it to itself
    int m_nCallerPriority = 0x7FFFFFFF;      // the one that m_nWorkerPriority follows from
    KxCriticalSection m_lock;                // taken to pick or move a frame, never while one is decoded
    unsigned m_nNextNumber = 0;              // m_lock
    KxPointerArray<CFrame> m_queue;          // m_lock; submitted and not yet collected, oldest first
    KxPointerArray<CFrame> m_free;           // m_lock; kept for their buffers
    // Waits end after 10 ms all the same, so that a signal that came early costs no more.
    KxThreadEvent m_submitted{true};
    KxThreadEvent m_progress{true};   // a frame was taken or is done
    KxOwnedPtrArray<CDecoderThread> m_threads;
    bool m_bHasWorkers = false;
};
