/*
 * Builds short phrases around a count or a name, translated where asked.
 */
#include "KxCoreLib/text/KxTranslatedText.h"

#include "KxCoreLib/system/KxTools.h"

KxString FormatCountText(int64_t nCount, const wchar_t* pNoun, const wchar_t* pPluralSuffix, bool bNounOnlyForOne)
{
    KxString noun(pNoun);
    if (nCount != 1)
        noun += pPluralSuffix;
    // The suffix is already on, so the plural is translated as a whole: "files", not "file".
    noun = Translate(noun);
    return nCount == 1 && bNounOnlyForOne ? noun : FormatString(L"%d %s", nCount, noun);
}

KxString FormatUnknownText(const KxString& what, bool bTranslate)
{
    const KxString format(L"Unknown %s");
    return FormatString(bTranslate ? Translate(format) : format, what);
}
