/*
 * Sets a text from DLL memory, freed on request once read, and duplicates texts.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/system/KxTools.h"

void KxString::SetFromDllText(wchar_t* pText, bool bFree)
{
    Set(pText);
    if (bFree)
        KxTools::Free(pText);
}

wchar_t* KxString::DllStrDup() const
{
    return ::DllStrDup(m_pText);
}
