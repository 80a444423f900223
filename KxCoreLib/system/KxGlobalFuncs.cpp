/*
 * Small helpers for text files, colours, counted nouns and the settings key "Properties". Nothing
 * is kept in memory between calls: each settings function opens the key anew, so what one writes,
 * a later one reads back from there.
 */
#include "KxCoreLib/system/KxGlobalFuncs.h"

#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <cstring>
#include <ctime>

static constexpr wchar_t PROPERTIES[] = L"Properties";

bool AppendTextToFile(const wchar_t* pFileName, const wchar_t* pText)
{
    KxFile file(KxFilename(pFileName), KxFile::WRITE, KxFile::SHARE_READ | KxFile::SHARE_WRITE, KxFile::OPEN_ALWAYS);
    if (!file.Open())
        return false;
    file.Seek(0, 2);
    const KxStringNarrow text(pText, 0);
    return file.Write(text, uint32_t(strlen(text)));
}

bool IsRegistrableLibraryName(const KxString& strName)
{
    return strName.Find(L".dll") >= 0 || strName.Find(L".ocx") >= 0 || strName.Find(L".ax") >= 0;
}

uint32_t GetProcessRandomNumber()
{
    uint32_t nState = uint32_t(GetCurrentProcessId());
    const auto next = [&nState]
    {
        nState = nState * 214013 + 2531011;
        return nState >> 16 & 0x7FFF;
    };
    // The first draw needs its own statement: the operands of | have no fixed order, and both
    // draws change nState. Each gives 15 bits.
    const uint32_t nHigh = next();
    return nHigh << 15 | next() | 1;
}

uint32_t ColorFromHexText(const KxString& strText)
{
    const uint32_t nColor = strText.HexToInt();
    // Swaps the outer bytes and leaves the middle one: 0x123456 becomes 0x563412.
    return (nColor & 0xFF00) + (nColor >> 16 & 0xFF) + ((nColor & 0xFF) << 16);
}

KxString FormatCountText(int64_t nCount, const wchar_t* pNoun, const wchar_t* pPluralSuffix, bool bNounOnlyForOne)
{
    KxString strNoun(pNoun);
    if (nCount != 1)
        strNoun += pPluralSuffix;
    // Translated only with its suffix on, so the translation is looked up for "files", not for
    // "file".
    strNoun = Translate(strNoun);
    return nCount == 1 && bNounOnlyForOne ? strNoun : FormatString(L"%d %s", nCount, strNoun);
}

KxString FormatUnknownText(const KxString& strWhat, bool bTranslate)
{
    const KxString strFormat(L"Unknown %s");
    return FormatString(bTranslate ? Translate(strFormat) : strFormat, strWhat);
}

bool IsPeriodicTaskDue(const KxString& strName, int nDays, bool bFirstTime)
{
    const int64_t nNow = time(nullptr);
    KxRegistryKey key(PROPERTIES);
    // Kept in 32 bits: read without a sign it lasts until 2106.
    const int64_t nLast = uint32_t(key.GetInt(strName, 0));
    // Whole days count: with nDays 7, 604799 seconds make 6 and are too few, 604800 are enough.
    if (nLast != 0 && (nNow - nLast) / 86400 < nDays)
        return false;
    // Stamped before the answer, so the next call within the period gets false. A first call, with
    // nothing stored, also starts the period, and bFirstTime decides its answer.
    key.SetInt(strName, int(uint32_t(nNow)));
    return nLast != 0 || bFirstTime;
}

uint32_t GetProfileString(const wchar_t* /*pSection*/, const wchar_t* pName, const wchar_t* pDefault, wchar_t* pBuffer,
                          int nSize)
{
    const KxString strValue = KxRegistryKey(PROPERTIES).GetString(pName, pDefault);
    CopyWideString(pBuffer, strValue, nSize);
    // A value of 10 characters in a buffer of 5 leaves 4 there and answers 10, which shows the
    // caller that it was cut.
    return uint32_t(strValue.GetLength());
}

bool WriteProfileString(const wchar_t* /*pSection*/, const wchar_t* pName, const wchar_t* pValue)
{
    return KxRegistryKey(PROPERTIES).SetString(pName, pValue);
}

int GetProfileInt(const wchar_t* /*pSection*/, const wchar_t* pName, int nDefault)
{
    return KxRegistryKey(PROPERTIES).GetInt(pName, nDefault);
}
