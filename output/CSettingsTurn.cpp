#include "output/CSettingsTurn.h"

#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"

#include <atomic>
#include <unistd.h>

static constexpr uint64_t NOBODY = 0;
static constexpr uint64_t ENDED = UINT64_MAX;

static std::atomic<uint64_t> s_nThread{NOBODY};   // that shows the settings

static bool Take(uint64_t nThread)
{
    uint64_t nNobody = NOBODY;
    return s_nThread.compare_exchange_strong(nNobody, nThread);
}

namespace
{
struct CEnd
{
    ~CEnd() { CSettingsTurn::End(); }
};
}   // namespace

CSettingsTurn::CSettingsTurn() : m_bMine(Take(GetCurrentThreadId())) {}

CSettingsTurn::~CSettingsTurn()
{
    if (m_bMine)
        s_nThread = NOBODY;
}

void CSettingsTurn::Allow()
{
    uint64_t nEnded = ENDED;
    s_nThread.compare_exchange_strong(nEnded, NOBODY);
    // The player may end without a word. Objects go in the opposite order of their making, so this one goes before the
    // globals of the library.
    static const CEnd s_end;
    // Those of the thread that ends the player go before them all, also before those of the libraries that the dialog
    // has brought. Other threads may end while the player goes on.
    if (gettid() == getpid())
        thread_local const CEnd t_end;
}

void CSettingsTurn::End()
{
    if (Take(ENDED) || s_nThread == ENDED || s_nThread == GetCurrentThreadId())
        return;
    if (IKxTools* pTools = KxTools::GetTools(false))
        pTools->OnUnloadAll(KxApp::GetApp()->GetInstanceHandle());
    constexpr int LONGEST_WAIT = 5000;
    for (int nMilliseconds = 0; !Take(ENDED) && nMilliseconds < LONGEST_WAIT; nMilliseconds++)
        Sleep(1);
}
