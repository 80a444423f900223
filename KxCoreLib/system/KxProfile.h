#pragma once

#include <cstdint>

class KxString;

// Values of the settings key "Properties"; sections are not looked at.
bool IsPeriodicTaskDue(const KxString& name, int nDays, bool bFirstTime);   // once in so many days
uint32_t GetProfileString(const wchar_t* pSection, const wchar_t* pName, const wchar_t* pDefault, wchar_t* pBuffer,
                          int nSize);   // answers with the whole value's length
bool WriteProfileString(const wchar_t* pSection, const wchar_t* pName, const wchar_t* pValue);
int GetProfileInt(const wchar_t* pSection, const wchar_t* pName, int nDefault);
