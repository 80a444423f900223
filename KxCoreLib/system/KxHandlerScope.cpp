#include "KxCoreLib/system/KxHandlerScope.h"

#include <algorithm>
#include <utility>

static thread_local KxHandlerScope* s_pInnermost = nullptr;

KxHandlerScope::KxHandlerScope() : m_pOuter(s_pInnermost), m_nDepth(GetDepth() + 1)
{
    s_pInnermost = this;
}

KxHandlerScope::~KxHandlerScope()
{
    m_bFreeing = true;
    while (!m_gone.empty())   // a destructor may delete more
        for (const std::function<void()>& free : std::exchange(m_gone, {}))
            free();
    s_pInnermost = m_pOuter;
}

int KxHandlerScope::GetDepth()
{
    return s_pInnermost ? s_pInnermost->m_nDepth : 0;
}

bool KxHandlerScope::MayBeInUse(int nBirthDepth)
{
    return s_pInnermost && !(s_pInnermost->m_bFreeing && std::max(nBirthDepth, 1) >= s_pInnermost->m_nDepth);
}

void KxHandlerScope::FreeLater(int nBirthDepth, std::function<void()> free)
{
    KxHandlerScope* pScope = s_pInnermost;
    while (pScope->m_nDepth > std::max(nBirthDepth, 1))
        pScope = pScope->m_pOuter;
    pScope->m_gone.push_back(std::move(free));
}
