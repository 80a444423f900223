#include "KxCoreLib/text/KxString.h"

// Makes a text that is not empty end in one such character; with bKeepDouble a text of just two stays ("//").
static void EnsureOneTrailing(KxString& text, wchar_t ch, bool bKeepDouble)
{
    if (text.IsEmpty() || (bKeepDouble && text.GetLength() == 2 && text[0] == ch && text[1] == ch))
        return;
    int nLength = text.GetLength();
    while (nLength > 0 && text[nLength - 1] == ch)
        nLength--;
    if (nLength == text.GetLength())
        text.AppendChar(ch);
    else
        text.DeleteAfter(nLength, false);
}

void KxString::EnsureTrailingChar(wchar_t ch)
{
    EnsureOneTrailing(*this, ch, true);
}

void KxString::EnsureTrailingBackslash()
{
    EnsureOneTrailing(*this, L'\\', false);
}

// The result always ends in '/', and a '/' at the front of the part stays.
void KxString::AppendPath(const KxString& part)
{
    const KxString held(part);   // it may be this string itself
    EnsureTrailingChar(L'/');
    if (held.IsEmpty() || held == L"/")
        return;
    *this += held;
    if (!EndsWithChar(L'/', false))
        AppendChar(L'/');
}
