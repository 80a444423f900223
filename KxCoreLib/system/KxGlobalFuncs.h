#pragma once

#include <cstdint>
#include <cwchar>

class KxString;

// Copies at most nCount - 1 characters; the rest becomes 0, so that the text always ends.
inline void CopyWideString(wchar_t* pDestination, const wchar_t* pSource, int nCount)
{
    if (nCount < 1)
        return;
    wcsncpy(pDestination, pSource, size_t(nCount));
    pDestination[nCount - 1] = 0;
}

bool AppendTextToFile(const wchar_t* pFileName, const wchar_t* pText);   // as 8-bit characters; makes the file

// Calls a library's own registration, or the way back, in the library's folder: no other thread may rely on the working
// folder meanwhile.
bool RegisterLibrary(const KxString& strLibraryPath, bool bRegister);
bool GetWMAVersionInfo(uint8_t nArgument);                // asks an input plug-in, which may be missing, once
bool IsRegistrableLibraryName(const KxString& strName);   // holds ".dll", ".ocx" or ".ax" anywhere
uint32_t GetProcessRandomNumber();                        // odd, below 2^30, the same for the whole process
uint32_t ColorFromHexText(const KxString& strText);       // "RRGGBB" to 0x00BBGGRR

// "3 files": the noun with its suffix unless the count is 1, translated. With bNounOnlyForOne a single one has no
// number.
KxString FormatCountText(int64_t nCount, const wchar_t* pNoun, const wchar_t* pPluralSuffix, bool bNounOnlyForOne);
KxString FormatUnknownText(const KxString& strWhat, bool bTranslate);   // "Unknown ..."

// Values of the settings key "Properties"; sections are not looked at.
bool IsPeriodicTaskDue(const KxString& strName, int nDays, bool bFirstTime);   // once in so many days
uint32_t GetProfileString(const wchar_t* pSection, const wchar_t* pName, const wchar_t* pDefault, wchar_t* pBuffer,
                          int nSize);   // answers with the whole value's length
bool WriteProfileString(const wchar_t* pSection, const wchar_t* pName, const wchar_t* pValue);
int GetProfileInt(const wchar_t* pSection, const wchar_t* pName, int nDefault);
