// A tools library that writes down when it is set up and shut down, and in which order. It hands out tables of
// functions, as a library does that shares no code with its user.

#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <mutex>
#include <string>
#include <utility>

namespace
{
std::mutex s_lock;
std::string s_strTrace;        // s_lock
bool s_bProductLoads = true;   // s_lock
std::atomic<void*> s_pDialogService;
std::atomic<void (*)(const char*)> s_pOnEvent;

void Note(const std::string& event)
{
    {
        std::lock_guard lock(s_lock);
        s_strTrace += event + "\n";
    }
    if (auto* pOnEvent = s_pOnEvent.load())
        pOnEvent(event.c_str());
}

using Slot = intptr_t (*)(void* pObject, intptr_t nFirst, intptr_t nSecond);

struct Object
{
    const Slot* m_pTable;
};

extern const Object s_product;

template <int SLOT>
intptr_t Tools(void*, intptr_t nFirst, intptr_t)
{
    if constexpr (SLOT == 0)
        Note("initialize");
    if constexpr (SLOT == 1)
        Note("uninitialize");
    if constexpr (SLOT == 3)
        Note("all libraries go");
    if constexpr (SLOT == 4)
        Note("started");
    if constexpr (SLOT == 9)
        return reinterpret_cast<intptr_t>(&s_product);
    if constexpr (SLOT == 11)
        return reinterpret_cast<intptr_t>(s_pDialogService.load());
    if constexpr (SLOT == 39)
        return reinterpret_cast<intptr_t>(malloc(size_t(nFirst)));
    if constexpr (SLOT == 40)
        free(reinterpret_cast<void*>(nFirst));
    return 0;
}

template <int SLOT>
intptr_t Product(void*, intptr_t, intptr_t)
{
    if constexpr (SLOT == 2)
    {
        Note("load product");
        std::lock_guard lock(s_lock);
        return s_bProductLoads;
    }
    return 0;
}

template <size_t... SLOTS>
const Slot* GetToolsTable(std::index_sequence<SLOTS...>)
{
    static constexpr Slot TABLE[] = {Tools<SLOTS>...};
    return TABLE;
}

template <size_t... SLOTS>
const Slot* GetProductTable(std::index_sequence<SLOTS...>)
{
    static constexpr Slot TABLE[] = {Product<SLOTS>...};
    return TABLE;
}

const Object s_tools{GetToolsTable(std::make_index_sequence<46>())};
const Object s_product{GetProductTable(std::make_index_sequence<34>())};
}   // namespace

extern "C" [[gnu::visibility("default")]] void Attach(int64_t nLoadCount)
{
    Note("Attach " + std::to_string(nLoadCount));
}

extern "C" [[gnu::visibility("default")]] void Detach()
{
    Note("Detach");
}

extern "C" [[gnu::visibility("default")]] const Object* GetKxToolsDLL(int nVersion)
{
    Note("GetKxToolsDLL " + std::to_string(nVersion));
    return &s_tools;
}

// For the tests: what happened since the last call.
extern "C" [[gnu::visibility("default")]] const char* TakeTrace()
{
    static std::string taken;
    std::lock_guard lock(s_lock);
    taken = std::exchange(s_strTrace, std::string());
    return taken.c_str();
}

extern "C" [[gnu::visibility("default")]] void SetProductLoads(bool bLoads)
{
    std::lock_guard lock(s_lock);
    s_bProductLoads = bLoads;
}

extern "C" [[gnu::visibility("default")]] void SetDialogService(void* pService)
{
    s_pDialogService = pService;
}

// Called with everything that happens, before it is done; null for nothing.
extern "C" [[gnu::visibility("default")]] void SetOnEvent(void (*pFunction)(const char* pEvent))
{
    s_pOnEvent = pFunction;
}
