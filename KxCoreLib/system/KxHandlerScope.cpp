#include "KxCoreLib/system/KxHandlerScope.h"

#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"

#include <utility>

static thread_local KxHandlerScope* s_pInnermost = nullptr;
static thread_local int64_t s_nBegun = 0;

KxHandlerScope::KxHandlerScope(Kind kind) : m_pOuter(s_pInnermost), m_kind(kind), m_nNumber(++s_nBegun)
{
    s_pInnermost = this;
}

KxHandlerScope::~KxHandlerScope()
{
    FreeGone();
    s_pInnermost = m_pOuter;
}

void KxHandlerScope::FreeGone()
{
    if (s_pInnermost != this)   // a handler is at work
        return;
    m_bFreeing = true;
    while (!m_gone.empty())   // a destructor may delete more
        for (const std::function<void()>& free : std::exchange(m_gone, {}))
            free();
    m_bFreeing = false;
}

int64_t KxHandlerScope::GetNow()
{
    return s_nBegun;
}

// The outermost handler that has begun since the birth, or that stood around it. Who waits for a loop that stood around
// the birth is not at work with the object.
KxHandlerScope* KxHandlerScope::FindLast(int64_t nBirth)
{
    KxHandlerScope* pLast = s_pInnermost;
    for (KxHandlerScope* pScope = s_pInnermost; pScope; pScope = pScope->m_pOuter)
    {
        if (pScope->m_kind == HANDLER)
            pLast = pScope;
        if (pScope->m_nNumber <= nBirth)
            break;
    }
    return pLast;
}

bool KxHandlerScope::MayBeInUse(int64_t nBirth)
{
    const KxHandlerScope* pLast = FindLast(nBirth);
    return pLast && !(pLast == s_pInnermost && pLast->m_bFreeing);
}

void KxHandlerScope::FreeLater(int64_t nBirth, std::function<void()> free)
{
    FindLast(nBirth)->m_gone.push_back(std::move(free));
}

void KxHandlerScope::RunAfter(std::function<void()> call)
{
    const auto run = [call = std::move(call)]
    {
        const KxHandlerScope scope;
        call();
    };
    if (!s_pInnermost)
        return run();
    s_pInnermost->m_gone.push_back(run);
}

KxForeignLoopScope::KxForeignLoopScope()
{
    constexpr uint32_t BETWEEN_EVENTS = 100;
    if (IKxTimerService* pTimers = KxTools::GetTimerService())
        pTimers->SetTimer(this, 0, BETWEEN_EVENTS, true);
}

KxForeignLoopScope::~KxForeignLoopScope()
{
    if (IKxTimerService* pTimers = KxTools::GetTimerService())
        pTimers->KillTimer(this, 0);
}

void KxForeignLoopScope::OnCmdTargetTimer(uint32_t /*nId*/)
{
    FreeGone();
}
