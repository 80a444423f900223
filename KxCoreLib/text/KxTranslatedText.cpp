#include "KxCoreLib/text/KxTranslatedText.h"

#include "KxCoreLib/system/KxTools.h"

KxString FormatCountText(int64_t nCount, const wchar_t* pNoun, const wchar_t* pPluralSuffix, bool bNounOnlyForOne)
{
    KxString strNoun(pNoun);
    if (nCount != 1)
        strNoun += pPluralSuffix;
    strNoun = Translate(strNoun);
    return nCount == 1 && bNounOnlyForOne ? strNoun : FormatString(L"%d %s", nCount, strNoun);
}

KxString FormatUnknownText(const KxString& strWhat, bool bTranslate)
{
    const KxString strFormat(L"Unknown %s");
    return FormatString(bTranslate ? Translate(strFormat) : strFormat, strWhat);
}
