/*
 * Forwards the string's path and title edits to KxFilename, handing over the string itself; two of
 * them share one helper and differ in its flag.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/files/KxFilename.h"

void KxString::EnsureTrailingChar(wchar_t ch)
{
    KxFilename::EnsureTrailingChar(*this, ch, true);
}

void KxString::EnsureTrailingBackslash()
{
    KxFilename::EnsureTrailingChar(*this, L'\\', false);
}

void KxString::AppendPath(const KxString& part)
{
    KxFilename::AppendPath(*this, part);
}

void KxString::IncrementFileTitleNumber(bool bRestartAboveOne)
{
    KxFilename::IncrementFileTitleNumber(*this, bRestartAboveOne);
}
