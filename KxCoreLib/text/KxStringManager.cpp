/*
 * Creates the one manager object, fills its character tables and hands out text blocks. Strings
 * get their blocks from Allocate, which may reuse one through TakeFromCache, and Free puts blocks
 * of medium size back into the slots. Both change the slots only under m_lock.
 */
#include "KxCoreLib/text/KxStringManager.h"

#include <algorithm>
#include <cstring>
#include <cwchar>
#include <utility>

constinit unsigned KxStringGlobals::s_nMarker = 0;
constinit KxStringGlobals* KxStringGlobals::s_pInstance = nullptr;

void KxStringGlobals::EnsureInstance()
{
    if (s_nMarker != CONSTRUCTED)
        new KxStringGlobals;
}

KxStringGlobals::KxStringGlobals()
{
    // Instance and marker are set first, so a call of GetInstance during the rest of the
    // construction would get this object and not make a second one.
    s_pInstance = this;
    s_nMarker = CONSTRUCTED;
    KxStringData* pNil = Allocate(0, true);
    pNil->m_nRefCount = KxStringData::PERMANENT;
    m_pNil = pNil->GetText();
    *m_pNil = 0;
    BuildCharacterTables(false);
}

void KxStringGlobals::BuildCharacterTables(bool bFromEnvironment)
{
    // If no new locale can be had, the old one stays and the tables are filled from it again. The
    // old one is freed only after it has been replaced.
    if (const locale_t locale = bFromEnvironment ? newlocale(LC_ALL_MASK, "", nullptr) : duplocale(LC_GLOBAL_LOCALE))
        if (const locale_t old = std::exchange(m_locale, locale))
            freelocale(old);
    for (int ch = 0; ch < 256; ch++)
    {
        m_aLower[ch] = wchar_t(towlower_l(wint_t(ch), m_locale));
        unsigned nClasses = ch == 0xA0 ? unsigned(PRINTABLE) : 0;
        // Runs through the bits 1, 2, 4 up to 64, so the classes must remain consecutive powers of
        // two.
        for (unsigned nClass = DIGIT; nClass <= PRINTABLE; nClass <<= 1)
            if (IsWideClass(wchar_t(ch), nClass, m_locale))
                nClasses |= nClass;
        m_aClass[ch] = nClasses;
    }
    m_aLower[unsigned('I')] = 'i';   // Turkish has another one, which would part "DISC.ISO" from its type
}

bool KxStringGlobals::IsWideClass(wchar_t ch, unsigned nClass, locale_t locale)
{
    const wint_t c = wint_t(ch);
    return ((nClass & DIGIT) && iswdigit_l(c, locale)) || ((nClass & LETTER) && iswalpha_l(c, locale)) ||
           ((nClass & SPACE) && iswspace_l(c, locale)) || ((nClass & UPPER) && iswupper_l(c, locale)) ||
           ((nClass & LOWER) && iswlower_l(c, locale)) || ((nClass & PUNCTUATION) && iswpunct_l(c, locale)) ||
           ((nClass & PRINTABLE) && iswprint_l(c, locale));
}

// Takes the cached block that fits best; one that wastes no more than 15 characters ends the search.
KxStringData* KxStringGlobals::TakeFromCache(int nNeeded)
{
    // A look without the lock may be out of date, but that costs at most one missed reuse; the
    // slots are checked again under the lock.
    if (m_nCached.load(std::memory_order_relaxed) == 0)
        return nullptr;
    KxCriticalSectionLock lock(&m_lock);
    int nBest = -1;
    int nBestSlack = 0;
    for (int n = 0; n < CACHE_SLOTS; n++)
    {
        // An empty slot counts like a block that is too small. If 300 are needed, a block of 400
        // is noted with 100 to spare, and one of 310 then replaces it and ends the search.
        const int nSlack = m_aCache[n] ? m_aCache[n]->m_nCapacity - nNeeded : -1;
        if (nSlack < 0 || (nBest >= 0 && nSlack >= nBestSlack))
            continue;
        nBest = n;
        nBestSlack = nSlack;
        if (nSlack <= 15)
            break;
    }
    if (nBest < 0)
        return nullptr;
    // A separate load and store are enough, since the count is changed only under the lock.
    m_nCached.store(m_nCached.load(std::memory_order_relaxed) - 1, std::memory_order_relaxed);
    return std::exchange(m_aCache[nBest], nullptr);
}

void KxStringGlobals::Free(KxStringData* pData)
{
    if (!pData)
        return;
    if (IsCached(pData->m_nCapacity) && m_nCached.load(std::memory_order_relaxed) < CACHE_SLOTS)
    {
        KxCriticalSectionLock lock(&m_lock);
        // The count was read without the lock, so the slots may have filled up since; the block is
        // then deleted below.
        KxStringData** ppFree = std::find(m_aCache, m_aCache + CACHE_SLOTS, nullptr);
        if (ppFree != m_aCache + CACHE_SLOTS)
        {
            *ppFree = pData;
            m_nCached.store(m_nCached.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
            return;
        }
    }
    operator delete(pData);
}

// A length of -1 means up to the terminator, and a capacity of -1 means the length. Unless
// bLengthExact is set, an earlier terminator shortens the text. A capacity below the length cuts
// it: 5 characters with capacity 3 keep 3.
wchar_t* KxStringGlobals::CreateString(const wchar_t* pText, int nLength, int nCapacity, bool bAllocateWhenEmpty,
                                       bool bLengthExact, bool bUseCache)
{
    if (!pText)
        nLength = 0;
    else if (nLength == -1)
        nLength = int(wcslen(pText));
    else if (!bLengthExact)
        nLength = nLength > 0 ? int(wcsnlen(pText, size_t(nLength))) : 0;
    if (nCapacity == -1)
        nCapacity = nLength;
    if (nCapacity == 0 && !bAllocateWhenEmpty)
        return GetNilString();

    KxStringData* pData = Allocate(nCapacity, bUseCache);
    const int nCopy = std::min(nCapacity, nLength);
    wchar_t* pNew = pData->GetText();
    if (nCopy > 0)
        memcpy(pNew, pText, size_t(nCopy) * sizeof(wchar_t));
    pNew[nCopy] = 0;
    // Allocate has set the length to the full capacity, which may be more than was copied.
    pData->m_nLength = nCopy;
    return pNew;
}

wchar_t* KxStringGlobals::CreateFromNarrow(const char* pText)
{
    if (!pText || !*pText)
        return GetNilString();
    const int nLength = int(strlen(pText));
    wchar_t* pNew = Allocate(nLength, true)->GetText();
    // The cast to uint8_t keeps bytes from 0x80 up from turning negative: 0xE9 becomes character
    // 0xE9. The extra 1 copies the terminator too.
    std::transform(pText, pText + nLength + 1, pNew, [](char ch) { return wchar_t(uint8_t(ch)); });
    return pNew;
}

wchar_t* KxStringGlobals::AllocateZeroed(int nChars)
{
    if (nChars == 0)
        return GetNilString();
    wchar_t* pNew = Allocate(nChars, true)->GetText();
    wmemset(pNew, 0, size_t(nChars) + 1);
    return pNew;
}

// Unlike GetNilString this gives the caller a block of its own.
wchar_t* KxStringGlobals::AllocateEmpty()
{
    wchar_t* pNew = Allocate(0, true)->GetText();
    *pNew = 0;
    return pNew;
}
