#pragma once

#include "KxCoreLib/text/KxString.h"

// "3 files": the noun with its suffix unless the count is 1, translated. With bNounOnlyForOne a single one has no
// number.
KxString FormatCountText(int64_t nCount, const wchar_t* pNoun, const wchar_t* pPluralSuffix, bool bNounOnlyForOne);
KxString FormatUnknownText(const KxString& what, bool bTranslate);   // "Unknown ..."
