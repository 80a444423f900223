/*
 * Lets any thread hand over commands and timer requests that then run on the thread that called
 * Initialize. PostCmd appends to the queue under m_lock and starts a timer of zero length; when it
 * fires, OnCmdTargetTimer lets ProcessPendingCmds empty the queue. SetTimer and KillTimer called
 * from another thread take the same way as internal commands. The delete probes use a separate
 * lock, shared by all hosts.
 */
#include "KxCoreLib/UI/KxCmdTarget.h"

#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"

#include <algorithm>

static constexpr uint32_t WAKE_UP_TIMER = 23000;

KxDeleteProbeHost::~KxDeleteProbeHost()
{
    KxCriticalSectionLock lock(&KxToolkitState::GetInstance().m_cmdTargetLock);
    while (!m_probes.IsEmpty())
    {
        // A probe leaves the list before it is told, so the loop comes to an end whatever the
        // probe does.
        IKxDeleteProbe* pProbe = m_probes[0];
        m_probes.RemoveAt(0);
        pProbe->OnHostDeleted(this);
    }
}

void KxDeleteProbeHost::AddProbe(IKxDeleteProbe* pProbe)
{
    KxCriticalSectionLock lock(&KxToolkitState::GetInstance().m_cmdTargetLock);
    m_probes.Add(pProbe);
}

void KxDeleteProbeHost::RemoveProbe(IKxDeleteProbe* pProbe)
{
    KxCriticalSectionLock lock(&KxToolkitState::GetInstance().m_cmdTargetLock);
    const auto found = std::find(m_probes.begin(), m_probes.end(), pProbe);
    if (found != m_probes.end())
        m_probes.RemoveAt(int(found - m_probes.begin()));
}

KxCmdTarget::KxCmdTarget(bool bInitialize)
{
    if (bInitialize)
        Initialize();
}

KxCmdTarget::~KxCmdTarget()
{
    Uninitialize();
}

bool KxCmdTarget::Initialize()
{
    // A second call changes nothing, so the object stays with the thread that initialised it
    // first.
    if (m_bInitialized)
        return true;
    // Stored before the flag, so that a thread that sees the object initialised also finds its
    // owner.
    m_nOwnerThread = GetCurrentThreadId();
    m_bInitialized = true;
    return true;
}

void KxCmdTarget::Uninitialize()
{
    {
        // Commands still waiting are dropped without being run. The lock is given back before the
        // timer service is called.
        KxCriticalSectionLock lock(&m_lock);
        m_queue.clear();
    }
    IKxTimerService* pTimers = m_bInitialized ? KxTools::GetTimerService() : nullptr;
    if (pTimers)
        pTimers->KillAllTimers(this);
    m_bInitialized = false;
}

void KxCmdTarget::PostCmd(const KxCmd& cmd)
{
    if (!m_bInitialized)
        return;
    {
        KxCriticalSectionLock lock(&m_lock);
        m_queue.push_back(cmd);
    }
    // Set after the command is queued, so that the wake-up finds it.
    if (IKxTimerService* pTimers = KxTools::GetTimerService())
        pTimers->SetTimer(this, WAKE_UP_TIMER, 0, false);
}

void KxCmdTarget::PostCmd(int nType, int64_t nFirst, int64_t nSecond, int64_t nThird)
{
    PostCmd({nType, nFirst, nSecond, nThird});
}

void KxCmdTarget::DoCmd(int nType, int64_t nFirst, int64_t nSecond, int64_t nThird)
{
    DoCmd({nType, nFirst, nSecond, nThird});
}

void KxCmdTarget::SetTimer(uint32_t nId, int nMilliseconds)
{
    if (!m_bInitialized)
        return;
    // Zero and negative times become one millisecond.
    nMilliseconds = std::max(nMilliseconds, 1);
    if (!IsOwnerThread())
    {
        PostCmd({KxCmd::SET_TIMER, nId, nMilliseconds, 0, true});
        return;
    }
    // Requests that other threads queued earlier are handled first. If one of them asked to kill
    // timer 5 and the owner now sets timer 5, the old request is used up and can't kill the new
    // timer.
    PumpPendingTimers();
    if (IKxTimerService* pTimers = KxTools::GetTimerService())
        pTimers->SetTimer(this, nId, uint32_t(nMilliseconds), true);
}

void KxCmdTarget::KillTimer(uint32_t nId)
{
    if (!m_bInitialized)
        return;
    if (!IsOwnerThread())
    {
        PostCmd({KxCmd::KILL_TIMER, nId, 0, 0, true});
        return;
    }
    PumpPendingTimers();
    if (IKxTimerService* pTimers = KxTools::GetTimerService())
        pTimers->KillTimer(this, nId);
}

void KxCmdTarget::OnCmdTargetTimer(uint32_t nId)
{
    if (nId == WAKE_UP_TIMER)
        ProcessPendingCmds(nullptr);
    else
        OnTimer(nId);
}

bool KxCmdTarget::IsOwnerThread() const
{
    return GetCurrentThreadId() == m_nOwnerThread;
}

// Timer requests take effect in the order in which they were made, whatever thread made them.
void KxCmdTarget::PumpPendingTimers()
{
    class CPumpFilter : public IPumpFilter
    {
        bool AcceptCmd(const KxCmd& cmd) override { return cmd.m_bInternal; }
        bool KeepCmd(const KxCmd& /*cmd*/) override { return true; }
    } filter;
    ProcessPendingCmds(&filter);
}

void KxCmdTarget::RunTimerCmd(const KxCmd& cmd)
{
    if (cmd.m_nType == KxCmd::SET_TIMER)
        SetTimer(uint32_t(cmd.m_nFirst), int(cmd.m_nSecond));
    else if (cmd.m_nType == KxCmd::KILL_TIMER)
        KillTimer(uint32_t(cmd.m_nFirst));
}

void KxCmdTarget::ProcessPendingCmds(IPumpFilter* pFilter)
{
    if (!m_bInitialized)
        return;
    m_lock.Lock();
    // The index moves on only past commands that stay; after an erase the next one has the same
    // index. The size is read again each time, because OnCmd may post or pump.
    for (size_t n = 0; n < m_queue.size();)
    {
        const KxCmd cmd = m_queue[n];
        const bool bAccepted = !pFilter || pFilter->AcceptCmd(cmd);
        const bool bDropped = bAccepted && pFilter && !pFilter->KeepCmd(cmd);
        // On a thread other than the owner nothing runs: accepted commands stay queued too, unless
        // the filter drops them.
        if (!bAccepted || (!bDropped && !IsOwnerThread()))
        {
            n++;
            continue;
        }
        // Erased before it runs, because SetTimer and KillTimer pump the queue again and would
        // otherwise meet the same request without end.
        m_queue.erase(m_queue.begin() + ptrdiff_t(n));
        if (bDropped)
            continue;
        if (cmd.m_bInternal)
        {
            RunTimerCmd(cmd);   // the lock is held, so that no newer request overtakes it
            continue;
        }
        // OnCmd runs without the lock, so that other threads can post meanwhile and the object can
        // be deleted.
        m_lock.Unlock();
        KxDeleteProbe probe(this);
        OnCmd(cmd);
        // The lock went with the object, so it must not be taken again.
        if (probe.IsDeleted())
            return;
        m_lock.Lock();
    }
    m_lock.Unlock();
}
