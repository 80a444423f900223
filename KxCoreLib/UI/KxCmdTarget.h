#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/text/KxArray.h"
#include "interfaces/IKxCmdTargetEvents.h"

#include <atomic>
#include <cstdint>
#include <deque>

class KxDeleteProbeHost;

class IKxDeleteProbe
{
public:
    virtual void OnHostDeleted(KxDeleteProbeHost* pHost) = 0;

protected:
    ~IKxDeleteProbe() = default;
};

// Tells its probes from its destructor that the object goes. Any thread may add and remove probes.
class KxDeleteProbeHost
{
public:
    KxDeleteProbeHost() = default;
    KxDeleteProbeHost(const KxDeleteProbeHost&) = delete;
    KxDeleteProbeHost& operator=(const KxDeleteProbeHost&) = delete;

    void AddProbe(IKxDeleteProbe* pProbe);
    void RemoveProbe(IKxDeleteProbe* pProbe);

protected:
    ~KxDeleteProbeHost();

private:
    KxPointerArray<IKxDeleteProbe> m_probes;   // the command targets' lock
};

// Stands on the stack around a call that may delete the host.
class KxDeleteProbe final : public IKxDeleteProbe
{
public:
    explicit KxDeleteProbe(KxDeleteProbeHost* pHost) : m_pHost(pHost) { m_pHost->AddProbe(this); }
    KxDeleteProbe(const KxDeleteProbe&) = delete;
    KxDeleteProbe& operator=(const KxDeleteProbe&) = delete;
    ~KxDeleteProbe()
    {
        if (!m_bDeleted)
            m_pHost->RemoveProbe(this);
    }

    void OnHostDeleted(KxDeleteProbeHost* /*pHost*/) override { m_bDeleted = true; }
    bool IsDeleted() const { return m_bDeleted; }

private:
    KxDeleteProbeHost* m_pHost;
    bool m_bDeleted = false;
};

struct KxCmd
{
    // Timer requests from other threads travel through the queue too.
    enum InternalType
    {
        SET_TIMER = 1,
        KILL_TIMER = 2
    };

    int m_nType = 0;   // the deriving class's own, or an InternalType
    int64_t m_nFirst = 0;
    int64_t m_nSecond = 0;
    int64_t m_nThird = 0;
    bool m_bInternal = false;
};

// Takes commands and timer requests from any thread and runs them on one.
class IKxCmdTarget
{
public:
    // Decides which queued commands a pass takes, and which of those run.
    class IPumpFilter
    {
    public:
        virtual bool AcceptCmd(const KxCmd& cmd) = 0;   // false leaves it queued
        virtual bool KeepCmd(const KxCmd& cmd) = 0;     // false drops it

    protected:
        ~IPumpFilter() = default;
    };

    virtual bool IsInitialized() = 0;
    virtual void PostCmd(const KxCmd& cmd) = 0;
    virtual void DoCmd(const KxCmd& cmd) = 0;   // at once, on the calling thread
    virtual void PostCmd(int nType, int64_t nFirst, int64_t nSecond, int64_t nThird) = 0;
    virtual void DoCmd(int nType, int64_t nFirst, int64_t nSecond, int64_t nThird) = 0;
    virtual void ProcessPendingCmds(IPumpFilter* pFilter) = 0;
    virtual void SetTimer(uint32_t nId, int nMilliseconds) = 0;
    virtual void KillTimer(uint32_t nId) = 0;
    virtual ~IKxCmdTarget() = default;
    virtual void OnCmd(const KxCmd& /*cmd*/) {}
    virtual void OnTimer(uint32_t /*nId*/) {}
};

// An object that belongs to the thread that initialised it. Commands from any thread run there, in their order, when
// that thread is back in its event loop. OnCmd may delete the object. Timer id 23000 is taken.
class KxCmdTarget : public IKxCmdTarget, public IKxCmdTargetEvents, public KxDeleteProbeHost
{
public:
    explicit KxCmdTarget(bool bInitialize = true);
    ~KxCmdTarget() override;

    bool Initialize();
    void Uninitialize();

    bool IsInitialized() override { return m_bInitialized; }
    void PostCmd(const KxCmd& cmd) override;
    void DoCmd(const KxCmd& cmd) override { OnCmd(cmd); }
    void PostCmd(int nType, int64_t nFirst, int64_t nSecond, int64_t nThird) override;
    void DoCmd(int nType, int64_t nFirst, int64_t nSecond, int64_t nThird) override;
    void ProcessPendingCmds(IPumpFilter* pFilter) override;
    void SetTimer(uint32_t nId, int nMilliseconds) override;
    void KillTimer(uint32_t nId) override;
    void OnCmdTargetTimer(uint32_t nId) override;

private:
    bool IsOwnerThread() const;
    void PumpPendingTimers();
    void RunTimerCmd(const KxCmd& cmd);

    KxCriticalSection m_lock;
    uint64_t m_nOwnerThread = 0;
    std::deque<KxCmd> m_queue;   // m_lock
    std::atomic<bool> m_bInitialized{false};
};
