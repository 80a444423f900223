#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "interfaces/IKxStringManager.h"

#include <cstring>
#include <cwctype>
#include <locale.h>

// Makes, recycles and frees the blocks of this library's strings, and holds the locale by which characters are folded
// and classified, names sorted and numbers written. The process belongs to a player, whose own locale is left alone.
// There is one for the whole library; it is made on first use and lives as long as the process.
class KxStringGlobals final : public IKxStringManager
{
public:
    enum CharacterClass : unsigned
    {
        DIGIT = 1,
        LETTER = 2,
        SPACE = 4,
        UPPER = 8,
        LOWER = 16,
        PUNCTUATION = 32,
        PRINTABLE = 64,
    };

    static KxStringGlobals* GetInstance()
    {
        if (s_nMarker != CONSTRUCTED) [[unlikely]]
            EnsureInstance();
        return s_pInstance;
    }
    static void EnsureInstance();

    // The lower-case form by which texts are compared when case does not matter.
    static wchar_t ToLower(wchar_t ch)
    {
        return unsigned(ch) < 256 ? GetInstance()->m_aLower[unsigned(ch)]
                                  : wchar_t(towlower_l(wint_t(ch), GetLocale()));
    }
    static wchar_t ToUpper(wchar_t ch) { return ch == 'i' ? L'I' : wchar_t(towupper_l(wint_t(ch), GetLocale())); }
    static bool IsClass(wchar_t ch, unsigned nClass)
    {
        if (unsigned(ch) < 256)
            return (GetInstance()->m_aClass[unsigned(ch)] & nClass) != 0;
        return IsWideClass(ch, nClass, GetLocale());
    }
    static bool IsDigit(wchar_t ch) { return IsClass(ch, DIGIT); }
    static bool IsLetter(wchar_t ch) { return IsClass(ch, LETTER); }
    static bool IsSpace(wchar_t ch) { return IsClass(ch, SPACE); }
    static bool IsUpper(wchar_t ch) { return IsClass(ch, UPPER); }

    static locale_t GetLocale() { return GetInstance()->m_locale; }

    // Takes the locale that the environment names, or the one that the process has now, and fills both tables by it.
    void BuildCharacterTables(bool bFromEnvironment);

    KxStringData* Allocate(int nChars, bool bUseCache) override
    {
        const int64_t nNeeded = int64_t(nChars) + 1;
        KxStringData* pData = bUseCache && IsCached(nNeeded) ? TakeFromCache(int(nNeeded)) : nullptr;
        if (!pData)
        {
            const size_t nBytes = sizeof(KxStringData) + size_t(nNeeded) * sizeof(wchar_t);
            pData = static_cast<KxStringData*>(operator new(nBytes));
            pData->m_nCapacity = int(nNeeded);
        }
        pData->m_pManager = this;
        pData->m_nLength = nChars;
        pData->m_nRefCount = 1;
        return pData;
    }
    // The text of a new block that holds just these characters; the shared empty one for none.
    wchar_t* CopyText(const wchar_t* pText, size_t nLength)
    {
        if (nLength == 0)
            return m_pNil;
        wchar_t* pCopy = Allocate(int(nLength), true)->GetText();
        memcpy(pCopy, pText, nLength * sizeof(wchar_t));
        pCopy[nLength] = 0;
        return pCopy;
    }
    void Free(KxStringData* pData) override;
    wchar_t* CreateString(const wchar_t* pText, int nLength, int nCapacity, bool bAllocateWhenEmpty, bool bLengthExact,
                          bool bUseCache) override;
    wchar_t* CreateFromNarrow(const char* pText) override;
    wchar_t* AllocateZeroed(int nChars) override;
    wchar_t* AllocateEmpty() override;
    wchar_t* GetNilString() override { return m_pNil; }

private:
    static constexpr unsigned CONSTRUCTED = 0xB23A8C33;
    static constexpr int CACHE_SLOTS = 16;
    // The allocator keeps smaller blocks at hand for each thread and is faster than any cache behind a lock.
    static bool IsCached(int64_t nCapacity) { return nCapacity > 252 && nCapacity < 1032; }

    KxStringGlobals();
    ~KxStringGlobals() = delete;   // cached blocks and strings in static objects outlive every destructor

    static bool IsWideClass(wchar_t ch, unsigned nClass, locale_t locale);
    KxStringData* TakeFromCache(int nNeeded);

    // Constant-initialised: whichever static constructor makes the first string finds them valid.
    static unsigned s_nMarker;
    static KxStringGlobals* s_pInstance;

    KxCriticalSection m_lock;
    wchar_t* m_pNil = nullptr;
    KxStringData* m_aCache[CACHE_SLOTS] = {};   // m_lock
    std::atomic<int> m_nCached{0};              // m_lock; read without it to skip an empty cache
    locale_t m_locale = nullptr;
    wchar_t m_aLower[256];
    unsigned m_aClass[256];
};
