#include "KxCoreLib/files/KxFilename.h"

void KxFilename::EnsureTrailingChar(KxString& text, wchar_t ch, bool bKeepDouble)
{
    const int nLength = text.GetLength();
    if (nLength == 0)
        return;
    int nEnd = nLength;
    while (nEnd > 0 && text[nEnd - 1] == ch)
        nEnd--;
    const int nRun = nLength - nEnd;
    if (nRun == 0)
        text.AppendChar(ch);
    else if (nRun > 1 && !(bKeepDouble && nLength == 2))
        text.DeleteRight(nRun - 1);
}

void KxFilename::AppendPath(KxString& text, const KxString& part)
{
    const KxString added = part;   // the part may be the text itself
    EnsureTrailingChar(text, L'/', true);
    if (added.IsEmpty() || added == L"/")
        return;
    text += added;
    if (!added.EndsWithChar(L'/', false))
        text.AppendChar(L'/');
}
