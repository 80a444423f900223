#pragma once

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

    // Drops one reference and frees the block with the last one. Returns the references that are left.
    static int Release(KxStringData* pData);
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
