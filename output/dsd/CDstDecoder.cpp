/*
 * Decodes DST frames on several threads and gives the sound back in the order in which the frames
 * came. Submit queues a frame, a worker takes the oldest waiting one and decodes it outside the
 * lock, and Collect takes finished frames from the front of the queue. m_lock guards the queue,
 * the free list and the step from WAITING to DECODING; DONE is set without it. m_submitted wakes
 * the workers, and m_progress wakes a caller that waits in Submit or Collect.
 */
#include "output/dsd/CDstDecoder.h"

#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxSystemInfo.h"
#include "output/dsd/CDSDFile.h"
#include "output/dsd/DstFrame.h"

#include <memory>
#include <new>

namespace
{

constexpr unsigned MAX_WAITING = 50;   // two thirds of a second
constexpr uint32_t POLL_MS = 10;

int GetThreadCount()
{
    const int nWanted = CDSDFile::GetDSTDecodingThreads();
    if (nWanted >= 1)
        return nWanted;
    const int nProcessors = GetProcessorCount();
    return nProcessors <= 2 ? 2 : nProcessors <= 4 ? 3 : 4;
}

}   // namespace

// A frame goes from WAITING through DECODING to DONE, and after Collect it rests in the free list
// until Submit uses it again. While it is DECODING its buffers belong to the worker.
class CDstDecoder::CFrame
{
public:
    enum State : uint32_t
    {
        WAITING = 0,
        DECODING = 1,
        DONE = 2,
    };

    unsigned m_nNumber = 0;
    std::atomic<uint32_t> m_nState{WAITING};   // DONE hands the buffers back from the worker
    KxBuffer m_input;
    KxBuffer m_output;
};

// A worker with a decoder state of its own, which it keeps from frame to frame.
class CDstDecoder::CDecoderThread : public KxThread
{
public:
    explicit CDecoderThread(CDstDecoder* pDecoder) : m_pDecoder(pDecoder) {}
    ~CDecoderThread() override
    {
        // The thread has to end before its decoder state is closed, since it may be in the middle
        // of a frame.
        Stop(-1);
        if (m_pCore)
            DSTDecoderClose(*m_pCore);
    }

    // False when no frame waits.
    bool DecodeNextFrame();

protected:
    bool Run() override;

private:
    bool PrepareCore();
    void Decode(CFrame& frame);

    CDstDecoder* m_pDecoder;
    std::unique_ptr<DstFrameState> m_pCore;
};

bool CDstDecoder::CDecoderThread::Run()
{
    int nPriority = 0;
    while (!IsStopRequested())
    {
        // Each worker sets its own priority, and does so between frames when the wanted one has
        // changed.
        const int nWanted = m_pDecoder->m_nWorkerPriority;
        if (nWanted != nPriority)
            SetPriority(nWanted);
        nPriority = nWanted;
        if (!DecodeNextFrame())
            m_pDecoder->m_submitted.Wait(POLL_MS);
    }
    m_pDecoder->m_submitted.Signal();   // the next worker learns of the end too
    return true;
}

bool CDstDecoder::CDecoderThread::DecodeNextFrame()
{
    CFrame* pFrame = m_pDecoder->TakeWaitingFrame();
    if (!pFrame)
        return false;
    Decode(*pFrame);
    // Release goes with the acquire in Collect: whoever sees DONE also sees the finished output.
    // The signal follows the store, so that a woken caller finds the new state.
    pFrame->m_nState.store(CFrame::DONE, std::memory_order_release);
    m_pDecoder->m_progress.Signal();
    return true;
}

bool CDstDecoder::CDecoderThread::PrepareCore()
{
    if (m_pCore)
        return true;
    // A frame is cut for multiples of 44100 Hz; there are no others.
    const unsigned nRate = m_pDecoder->m_nRate;
    // 2822400 Hz gives 64.
    const int nFs44 = nRate % 44100 == 0 ? int(nRate / 44100) : 0;
    m_pCore.reset(new (std::nothrow) DstFrameState);
    if (m_pCore && DSTDecoderInit(*m_pCore, int(m_pDecoder->m_nChannels), nFs44) != 0)
        m_pCore.reset();
    return m_pCore != nullptr;
}

// A damaged frame gives as many bytes as a sound one, so that time stays right.
void CDstDecoder::CDecoderThread::Decode(CFrame& frame)
{
    // 1/75 of a second at one bit a sample is a 600th of the rate in bytes: 4704 a channel at
    // 2822400 Hz, 9408 in stereo.
    const int64_t nOutputSize = int64_t(m_pDecoder->m_nRate / 600) * m_pDecoder->m_nChannels;
    // The output stays empty then, but the frame still becomes DONE and does not hold up those
    // behind it.
    if (!PrepareCore())
        return;
    if (uint8_t* pOutput = frame.m_output.Extend(nOutputSize))
        DSTDecodeFrame(*m_pCore, frame.m_input.GetData(), pOutput, frame.m_nNumber, int(frame.m_input.GetSize()));
}

CDstDecoder::CDstDecoder(unsigned nChannels, unsigned nRate) : m_nChannels(nChannels), m_nRate(nRate)
{
    const int nThreads = GetThreadCount();
    for (int i = 0; i < nThreads; i++)
    {
        CDecoderThread* pThread = new CDecoderThread(this);
        // Added before the start, because Submit needs the first one even when no thread can be
        // started.
        m_threads.Add(pThread);
        if (!pThread->Start())
            break;
        m_bHasWorkers = true;
    }
}

CDstDecoder::~CDstDecoder()
{
    for (CDecoderThread* pThread : m_threads)
        pThread->SetStopRequested(true);   // all at once, so that they end together
    m_submitted.Signal();
    // The workers go before the frames, which they may still be using.
    m_threads.RemoveAll();
    for (CFrame* pFrame : m_queue)
        delete pFrame;
    for (CFrame* pFrame : m_free)
        delete pFrame;
}

bool CDstDecoder::Submit(KxBuffer& frame)
{
    unsigned nWaiting, nDecoding;
    // Holds the caller back while 50 frames wait; those being decoded do not count. CountFrames
    // takes the lock itself, so it must not be held here.
    for (CountFrames(nWaiting, nDecoding); nWaiting >= MAX_WAITING; CountFrames(nWaiting, nDecoding))
        m_progress.Wait(POLL_MS);

    {
        KxCriticalSectionLock lock(&m_lock);
        CFrame* pFrame;
        if (const int nFree = m_free.GetCount())
        {
            pFrame = m_free[nFree - 1];
            m_free.RemoveAt(nFree - 1);
        }
        else
            pFrame = new CFrame;
        pFrame->m_nState.store(CFrame::WAITING, std::memory_order_relaxed);
        // Swapped and not copied: the caller's buffer comes back with whatever the frame held
        // before.
        pFrame->m_input.Swap(frame);
        pFrame->m_output.Empty();
        pFrame->m_nNumber = m_nNextNumber++;
        m_queue.Add(pFrame);
    }
    m_submitted.Signal();
    // Without a running worker the caller decodes the frame here, so it is done when Submit
    // returns.
    if (!m_bHasWorkers)
        m_threads[0]->DecodeNextFrame();
    return true;
}

bool CDstDecoder::Collect(KxBuffer& out, bool bWaitForAll)
{
    PassPriorityOn();
    unsigned nWaiting, nDecoding;
    if (bWaitForAll)
    {
        // This wait comes before the lock is taken, since the workers need the lock to get on.
        for (CountFrames(nWaiting, nDecoding); nWaiting + nDecoding > 0; CountFrames(nWaiting, nDecoding))
            m_progress.Wait(POLL_MS);
    }

    KxCriticalSectionLock lock(&m_lock);
    int nDone = 0;
    for (; nDone < m_queue.GetCount(); nDone++)
    {
        CFrame* pFrame = m_queue[nDone];
        // A later frame may be done sooner but has to wait its turn: with DONE, DONE, DECODING,
        // DONE, two are taken and the fourth stays.
        if (pFrame->m_nState.load(std::memory_order_acquire) != CFrame::DONE)
            break;
        const int64_t nSize = pFrame->m_output.GetSize();
        if (uint8_t* pAdded = out.Extend(nSize, false, out.GetSize()))
            pFrame->m_output.CopyTo(pAdded, nSize);
        m_free.Add(pFrame);
    }
    m_queue.RemoveAt(0, nDone);
    return true;
}

void CDstDecoder::CountFrames(unsigned& nWaiting, unsigned& nDecoding)
{
    KxCriticalSectionLock lock(&m_lock);
    nWaiting = nDecoding = 0;
    for (const CFrame* pFrame : m_queue)
    {
        // The counts are a snapshot, as workers move on once the lock is free.
        const uint32_t nState = pFrame->m_nState.load(std::memory_order_relaxed);
        nWaiting += nState == CFrame::WAITING;
        nDecoding += nState == CFrame::DECODING;
    }
}

CDstDecoder::CFrame* CDstDecoder::TakeWaitingFrame()
{
    KxCriticalSectionLock lock(&m_lock);
    for (CFrame* pFrame : m_queue)
    {
        if (pFrame->m_nState.load(std::memory_order_relaxed) != CFrame::WAITING)
            continue;
        // Changed under the lock, so that two workers cannot take the same frame.
        pFrame->m_nState.store(CFrame::DECODING, std::memory_order_relaxed);
        // One frame fewer is waiting, which may let a blocked Submit go on.
        m_progress.Signal();
        return pFrame;
    }
    return nullptr;
}

// The workers run one level below a caller of normal priority.
void CDstDecoder::PassPriorityOn()
{
    const int nPriority = GetCurrentThreadPriority();
    if (nPriority == m_nCallerPriority)
        return;
    m_nCallerPriority = nPriority;
    // A caller above normal gets workers at 0, one at 0 gets -1 and any lower one -2. Run picks up
    // the new value.
    m_nWorkerPriority = nPriority > 0 ? 0 : nPriority == 0 ? -1 : -2;
}
