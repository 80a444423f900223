#include "output/CSettingsTurn.h"

#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"

#include <atomic>

static std::atomic<uint64_t> s_nThread;   // that shows the settings; 0: none

static bool Take()
{
    uint64_t nNobody = 0;
    return s_nThread.compare_exchange_strong(nNobody, GetCurrentThreadId());
}

namespace
{
struct CEnd
{
    ~CEnd() { CSettingsTurn::End(); }
};
}   // namespace

CSettingsTurn::CSettingsTurn() : m_bMine(Take())
{
    // The player may end while the dialog is open. Objects go in the opposite order of their making, so this one, made
    // late, goes before all that the dialog needs.
    static const CEnd s_end;
}

CSettingsTurn::~CSettingsTurn()
{
    if (m_bMine)
        s_nThread = 0;
}

void CSettingsTurn::End()
{
    const uint64_t nThread = s_nThread;
    if (nThread == 0 || nThread == GetCurrentThreadId())
        return;
    if (IKxTools* pTools = KxTools::GetTools(false))
        pTools->OnUnloadAll(KxApp::GetApp()->GetInstanceHandle());
    constexpr int LONGEST_WAIT = 5000;
    for (int nMilliseconds = 0; s_nThread != 0 && nMilliseconds < LONGEST_WAIT; nMilliseconds++)
        Sleep(1);
}
