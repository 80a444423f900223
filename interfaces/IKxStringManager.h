#pragma once

#include <atomic>
#include <sys/single_threaded.h>

class IKxStringManager;

// The header in front of every wide string's characters. Blocks travel between libraries, so the layout is a contract.
struct KxStringData
{
    IKxStringManager* m_pManager;   // made the block, and alone may free it
    int m_nLength;                  // characters before the terminator
    int m_nCapacity;                // characters the block holds, terminator included
    int m_nRefCount;                // atomic; PERMANENT and LOCKED have their own meaning
    int m_nReserved;

    static constexpr int PERMANENT = 0x7FFFFC17;   // the shared empty string, never freed
    static constexpr int LOCKED = -1;              // being written through a buffer, never shared

    wchar_t* GetText() { return reinterpret_cast<wchar_t*>(this + 1); }
    static KxStringData* FromText(const wchar_t* pText)
    {
        return reinterpret_cast<KxStringData*>(const_cast<wchar_t*>(pText)) - 1;
    }

    int GetReferenceCount() { return std::atomic_ref<int>(m_nRefCount).load(std::memory_order_acquire); }
    void AddReference() { AddToCount(1, std::memory_order_relaxed); }
    // Drops one reference and frees the block with the last one. Returns the references that are left.
    static int Release(KxStringData* pData);

private:
    int AddToCount(int nDelta, std::memory_order order);
};
static_assert(sizeof(KxStringData) == 24 && sizeof(wchar_t) == 4);

// Makes and frees string blocks. Each library has its own; a block is always served by the manager in its header.
class IKxStringManager
{
public:
    virtual KxStringData* Allocate(int nChars, bool bUseCache) = 0;
    virtual void Free(KxStringData* pData) = 0;
    virtual wchar_t* CreateString(const wchar_t* pText, int nLength, int nCapacity, bool bAllocateWhenEmpty,
                                  bool bLengthExact, bool bUseCache) = 0;
    virtual wchar_t* CreateFromNarrow(const char* pText) = 0;
    virtual wchar_t* AllocateZeroed(int nChars) = 0;
    virtual wchar_t* AllocateEmpty() = 0;
    virtual wchar_t* GetNilString() = 0;

protected:
    ~IKxStringManager() = default;
};

// Returns the new count. Without a second thread a plain addition does, at a fifth of the cost of an atomic one.
inline int KxStringData::AddToCount(int nDelta, std::memory_order order)
{
    std::atomic_ref<int> count(m_nRefCount);
    if (!__libc_single_threaded)
        return count.fetch_add(nDelta, order) + nDelta;
    const int nNew = count.load(std::memory_order_relaxed) + nDelta;
    count.store(nNew, std::memory_order_relaxed);
    return nNew;
}

inline int KxStringData::Release(KxStringData* pData)
{
    int nCount = pData->GetReferenceCount();
    if (nCount == PERMANENT)
        return 0x7FFFFFFF;
    // A single owner needs no addition: nobody else holds the block, so nobody can raise its count.
    nCount = nCount == LOCKED || nCount == 1 ? 0 : pData->AddToCount(-1, std::memory_order_acq_rel);
    if (nCount <= 0)
        pData->m_pManager->Free(pData);
    return nCount;
}
