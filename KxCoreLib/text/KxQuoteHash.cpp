/*
 * Computes one polynomial hash in 32 or 64 bits. The members differ only in how the end is found,
 * HashRange settles null and case, and HashChars runs the loop.
 */
#include "KxCoreLib/text/KxString.h"

template <class HASH, class Fold>
static HASH HashChars(const wchar_t* pText, const wchar_t* pEnd, Fold FoldChar)
{
    HASH nHash = 0;
    // "ab" gives 97 * 65599 + 98 = 6363201. GetHash stops at the known length, so zeros inside
    // count there; the others stop at the first.
    for (; pEnd ? pText < pEnd : *pText != 0; pText++)
        nHash = nHash * 65599 + HASH(unsigned(FoldChar(*pText)));
    return nHash;
}

// Up to the end, or up to the terminator when it is null.
template <class HASH>
static HASH HashRange(const wchar_t* pText, const wchar_t* pEnd, bool bIgnoreCase)
{
    if (!pText)
        return 0;
    if (bIgnoreCase)
        return HashChars<HASH>(pText, pEnd, KxStringGlobals::ToLower);
    return HashChars<HASH>(pText, pEnd, [](wchar_t ch) { return ch; });
}

uint64_t KxString::GetHash(bool bIgnoreCase) const
{
    return HashRange<uint64_t>(m_pText, m_pText + GetLength(), bIgnoreCase);
}

uint32_t KxString::GetHash32(bool bIgnoreCase) const
{
    return HashText(m_pText, bIgnoreCase);
}

uint32_t KxString::HashText(const wchar_t* pText, bool bIgnoreCase)
{
    return HashRange<uint32_t>(pText, nullptr, bIgnoreCase);
}

uint64_t KxString::HashText64(const wchar_t* pText, bool bIgnoreCase)
{
    return HashRange<uint64_t>(pText, nullptr, bIgnoreCase);
}
