#include "platform/tools/Tools.h"

#include <atomic>

namespace
{

std::atomic<int> s_nAttached;   // modules of the process that use the library

}   // namespace

extern "C" [[gnu::visibility("default")]] IKxTools* GetKxToolsDLL(int nVersion)
{
    return nVersion == IKxTools::VERSION ? &Tools::Get() : nullptr;
}

extern "C" [[gnu::visibility("default")]] void Attach(int64_t)
{
    // The library stays in memory when it is closed, and with it what an earlier user left behind.
    if (s_nAttached++ == 0)
        Tools::Get().Reset();
}

extern "C" [[gnu::visibility("default")]] void Detach()
{
    if (--s_nAttached == 0)
        Tools::Get().Reset();
}
