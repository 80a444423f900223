/*
 * Manages the block behind a string: making it, sharing it on assignment, lending it out for
 * direct writing and shrinking it. The reference count steers each path: above 1 the block is
 * shared and has to be left alone, at 1 it may be changed in place, and LOCKED marks a buffer that
 * is lent out. GetBuffer and ReleaseBuffer bracket such a loan, and ReplaceBlock exchanges one
 * block for another.
 */
#include "KxCoreLib/text/KxString.h"

#include <algorithm>
#include <cstring>
#include <new>

KxString::KxString(const wchar_t* pText)
    : m_pText(KxStringGlobals::GetInstance()->CopyText(pText, pText ? wcslen(pText) : 0))
{
}

KxString::KxString(wchar_t ch) : m_pText(KxStringGlobals::GetInstance()->CopyText(&ch, 1)) {}

KxString::KxString(int nValue, int nMinDigits, int nBase, int nFlags)
    : m_pText(KxStringGlobals::GetInstance()->Allocate(32, true)->GetText())
{
    int nPosition = 0;
    FormatIntegerToBuffer(m_pText, 32, &nPosition, nValue, nMinDigits, nBase, unsigned(nFlags));
    m_pText[nPosition] = 0;
    GetData()->m_nLength = nPosition;
}

// Takes over the reference that comes with the new text. The old block goes last, after callers
// have copied from it.
void KxString::ReplaceBlock(wchar_t* pNewText)
{
    KxStringData* pOld = GetData();
    m_pText = pNewText;
    KxStringData::Release(pOld);
}

KxString& KxString::operator=(const KxString& src)
{
    if (this == &src)
        return *this;
    if (src.IsEmpty())
    {
        Empty();
        return *this;
    }
    KxStringData* pOld = GetData();
    KxStringData* pSource = src.GetData();
    const bool bWasLocked = pOld->GetReferenceCount() == KxStringData::LOCKED;
    const bool bSourceLocked = pSource->GetReferenceCount() == KxStringData::LOCKED;
    // A locked block may still be written to through its buffer, so its characters are copied
    // instead of shared. The copy comes from this string's own manager.
    if (bWasLocked || bSourceLocked || pSource->m_pManager != pOld->m_pManager)
    {
        ReplaceBlock(pOld->m_pManager->CreateString(src.m_pText, src.GetLength(), -1, false, false, true));
        // The string stays locked, but in a new block: a pointer from an earlier GetBuffer is
        // stale.
        if (bWasLocked)
            GetBuffer();
        return *this;
    }
    pSource->AddReference();
    ReplaceBlock(src.m_pText);
    return *this;
}

KxString& KxString::operator=(KxString&& src)
{
    // A locked string keeps its own block, and so does one whose block another library made.
    if (GetData()->GetReferenceCount() == KxStringData::LOCKED || GetData()->m_pManager != src.GetData()->m_pManager)
        return *this = static_cast<const KxString&>(src);
    // The source leaves with the former text of this string and releases it in its own time.
    Swap(src);
    return *this;
}

void KxString::Empty()
{
    KxStringData* pData = GetData();
    // Returning here also keeps the writes below away from the nil text.
    if (pData->m_nLength == 0)
        return;
    if (pData->GetReferenceCount() > 1)
    {
        ReplaceBlock(pData->m_pManager->GetNilString());
        return;
    }
    m_pText[0] = 0;
    pData->m_nLength = 0;
}

// The room that growth asks for: doubling up to a million characters, then steps of a million.
int KxString::RoundUpCapacity(int nChars)
{
    constexpr int STEP = 0x100000;
    // Summed in 64 bits, as adding the step near the top would overflow an int. 0x100001 gives
    // 0x200000.
    if (nChars > STEP)
        return int(std::min<int64_t>((int64_t(nChars) + STEP - 1) / STEP * STEP, 0x7FFFFFFE));
    int nPower = 1;
    // Ends above the request, with room for a terminator: 15 gives 16, but 16 gives 32.
    while (nPower <= nChars)
        nPower *= 2;
    return nPower;
}

wchar_t* KxString::GetBuffer(int nMinChars, bool bExact, bool bKeepText)
{
    KxStringData* pData = GetData();
    IKxStringManager* pManager = pData->m_pManager;
    const int nCount = pData->GetReferenceCount();
    const wchar_t* pKept = bKeepText ? m_pText : nullptr;
    // Settled before the check, which would take -1 for 4294967295 characters.
    if (nMinChars == -1)
        nMinChars = pData->m_nLength;
    CheckLength(uint32_t(nMinChars));   // a negative one is a sum beyond the longest text

    if (nCount > 1)
        ReplaceBlock(pManager->CreateString(pKept, pData->m_nLength, nMinChars, true, true, true));
    else if (pData->m_nCapacity <= nMinChars)
    {
        const int nChars = bExact ? nMinChars : RoundUpCapacity(nMinChars);
        ReplaceBlock(
            pManager->CreateString(pKept, pData->m_nLength, nChars, false, nCount != KxStringData::LOCKED, true));
    }
    GetData()->m_nRefCount = KxStringData::LOCKED;
    return m_pText;
}

int KxString::ReleaseBuffer(int nNewLength)
{
    KxStringData* pData = GetData();
    const int nMaximum = pData->m_nCapacity - 1;
    // A negative length means up to the terminator that the caller wrote. The capacity includes
    // the terminator, so with 16 a length of 40 becomes 15.
    nNewLength = nNewLength < 0 ? int(wcsnlen(m_pText, size_t(nMaximum))) : std::min(nNewLength, nMaximum);
    m_pText[nNewLength] = 0;
    pData->m_nLength = nNewLength;
    if (pData->m_nRefCount == KxStringData::LOCKED)
        pData->m_nRefCount = 1;
    return pData->m_nRefCount;
}

void KxString::FreeExtra(int nSlack)
{
    KxStringData* pData = GetData();
    // A shared block would not be freed by moving out, and a locked one is still in use.
    if (pData->GetReferenceCount() != 1 || pData->m_nCapacity < pData->m_nLength + nSlack)
        return;
    ReplaceBlock(pData->m_pManager->CreateString(m_pText, pData->m_nLength, -1, false, false, false));
}

wchar_t* KxString::CopyToNewArray() const
{
    const size_t nSize = size_t(GetLength()) + 1;
    wchar_t* pCopy = new wchar_t[nSize];
    memcpy(pCopy, m_pText, nSize * sizeof(wchar_t));
    return pCopy;
}

bool TextEquals(const wchar_t* pText1, const wchar_t* pText2)
{
    // Stops at the first zero, even inside a KxString.
    return pText1 == pText2 || wcscmp(pText1 ? pText1 : L"", pText2 ? pText2 : L"") == 0;
}

bool TextEqualsNoCase(const wchar_t* pText1, const wchar_t* pText2)
{
    if (pText1 == pText2)
        return true;
    pText1 = pText1 ? pText1 : L"";
    pText2 = pText2 ? pText2 : L"";
    // Where one text ends early, its terminator differs from the other's character and ends the
    // loop.
    for (; KxStringGlobals::ToLower(*pText1) == KxStringGlobals::ToLower(*pText2); pText1++, pText2++)
        if (!*pText1)
            return true;
    return false;
}
