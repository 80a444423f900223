/*
 * Turns written dates into date values, which count days with the time as a fraction, and takes
 * names and the order of date parts from the C library's locale data. ParseDate tries the fixed
 * formats in English first and the user's own afterwards; times in UTC are moved to local time.
 * The names of days, months and day halves come through GetName, in blocks that the caller frees.
 */
#include "platform/tools/TimeZone.h"

#include "platform/text/Utf8.h"
#include "platform/tools/SharedText.h"

#include <algorithm>
#include <ctime>
#include <cwctype>
#include <langinfo.h>
#include <locale.h>

namespace
{

constexpr int SECONDS_A_DAY = 86400;
constexpr double UNIX_EPOCH = 25569.0;   // 1970-01-01 as a date value

locale_t GetLocale(bool bTranslated)
{
    // Both are loaded once and kept for the process. When the user's locale cannot be loaded,
    // English stands in for it.
    static const locale_t english = newlocale(LC_TIME_MASK | LC_CTYPE_MASK, "C", nullptr);
    static const locale_t user = newlocale(LC_TIME_MASK | LC_CTYPE_MASK, "", nullptr);
    return bTranslated && user ? user : english;
}

// The nIndex-th of nCount names that follow each other from firstItem on, or nothing.
wchar_t* GetName(nl_item nFirstItem, int nIndex, int nCount, bool bTranslated)
{
    const bool bKnown = nIndex >= 0 && nIndex < nCount;
    return CreateSharedText(std::string_view(bKnown ? nl_langinfo_l(nFirstItem + nIndex, GetLocale(bTranslated)) : ""));
}

struct DateFormat
{
    const char* m_pFormat;
    bool m_bUTC;
};

// The first format that fits the whole text wins. With dashes, the two-digit year must come before
// the four-digit one: %Y would also take "94" and make it the year 94, while %y reads only "19" of
// "1994" and fails at the next digit.
constexpr DateFormat DATE_FORMATS[] = {
    {"%a, %d %b %Y %H:%M:%S GMT", true},   // HTTP, and the two older forms that servers still send
    {"%a, %d-%b-%y %H:%M:%S GMT", true},
    {"%a %b %d %H:%M:%S %Y", true},
    {"%a, %d-%b-%Y %H:%M:%S GMT", true},   // cookies
    {"%Y-%m-%dT%H:%M:%SZ", true},
    {"%Y-%m-%dT%H:%M:%S", false},
    {"%Y-%m-%d %H:%M:%S", false},
    {"%Y-%m-%d %H:%M", false},
    {"%Y-%m-%d", false},
};

// Of today: date values know one offset for the whole year.
double GetDaylightSaving()
{
    const time_t nNow = time(nullptr);
    tm local;
    return localtime_r(&nNow, &local) && local.tm_isdst > 0 ? 1.0 / 24 : 0.0;
}

// Noon of 1970-01-02 is 129600 seconds, so the result is 25569 + 1.5 = 25570.5.
double ToDateValue(tm parts)
{
    // Of whatever zone the fields are: as if they were UTC, they count the days of its calendar.
    return UNIX_EPOCH + static_cast<double>(timegm(&parts)) / SECONDS_A_DAY;
}

bool ParseWith(const char* pText, const char* pFormat, locale_t locale, tm& parts)
{
    // strptime_l sets only the fields it reads. Clearing them gives midnight to a date without a
    // time and drops what a failed format left behind.
    parts = {};
    const char* pEnd = strptime_l(pText, pFormat, &parts, locale);
    return pEnd && *pEnd == 0;
}

}   // namespace

double TimeZone::ParseDate(const wchar_t* pText, bool)
{
    const std::string text = pText ? ToUTF8(pText) : "";
    tm parts;
    for (const DateFormat& format : DATE_FORMATS)
    {
        if (!ParseWith(text.c_str(), format.m_pFormat, GetLocale(false), parts))
            continue;
        // One hour east of UTC with summer time on, this adds 2/24.
        return ToDateValue(parts) + (format.m_bUTC ? GetOffset() + GetDaylightSaving() : 0.0);
    }
    // What the user types.
    for (const char* pFormat : {"%x %X", "%x"})
        if (!text.empty() && ParseWith(text.c_str(), pFormat, GetLocale(true), parts))
            return ToDateValue(parts);
    return 0.0;
}

int TimeZone::GetMonthFromName(const wchar_t* pText)
{
    const std::string text = pText ? ToUTF8(pText) : "";
    tm parts;
    // %b takes full names as well, and tm_mon counts from 0, so "March" gives 3.
    for (const bool bTranslated : {false, true})
        if (!text.empty() && ParseWith(text.c_str(), "%b", GetLocale(bTranslated), parts))
            return parts.tm_mon + 1;
    return 0;
}

wchar_t* TimeZone::GetDayName(int nWeekday, bool bTranslated)
{
    // DAY_1 is Sunday, so 1 stands for Sunday and 7 for Saturday; other numbers give an empty
    // text.
    return GetName(DAY_1, nWeekday - 1, 7, bTranslated);
}

wchar_t* TimeZone::GetShortDayName(int nWeekday, bool bTranslated)
{
    return GetName(ABDAY_1, nWeekday - 1, 7, bTranslated);
}

wchar_t* TimeZone::GetMonthName(int nMonth, bool bTranslated)
{
    return GetName(MON_1, nMonth - 1, 12, bTranslated);
}

wchar_t* TimeZone::GetShortMonthName(int nMonth, bool bTranslated)
{
    return GetName(ABMON_1, nMonth - 1, 12, bTranslated);
}

wchar_t* TimeZone::GetAmPm(int nHour, bool bTranslated)
{
    return GetName(AM_STR, nHour < 12 ? 0 : 1, 2, bTranslated);
}

wchar_t* TimeZone::GetShortAmPm(int nHour, bool bTranslated)
{
    wchar_t* pText = GetAmPm(nHour, bTranslated);
    // An empty text has room for its closing zero only, so nothing may be written behind it.
    if (pText && *pText)
        pText[1] = 0;
    return pText;
}

wchar_t* TimeZone::GetElapsedSuffix()
{
    return CreateSharedText(std::wstring_view(L" ago"));
}

void TimeZone::GetDateOrder(int* pDay, int* pMonth, int* pYear)
{
    std::string format = nl_langinfo_l(D_FMT, GetLocale(true));
    // These two stand for whole dates and hold none of the letters sought below, so they are
    // spelled out first.
    if (format == "%D")
        format = "%m/%d/%y";
    if (format == "%F")
        format = "%Y-%m-%d";
    const size_t nDay = format.find_first_of("de");
    const size_t nMonth = format.find_first_of("mbB");
    const size_t nYear = format.find_first_of("yY");
    // npos is the largest size_t, so one missing part is enough to leave, with the outputs
    // untouched. Otherwise each place is the number of parts before it: "%m/%d/%y" gives day 1,
    // month 0, year 2.
    if (std::max({nDay, nMonth, nYear}) == std::string::npos)
        return;
    *pDay = (nMonth < nDay) + (nYear < nDay);
    *pMonth = (nDay < nMonth) + (nYear < nMonth);
    *pYear = (nDay < nYear) + (nMonth < nYear);
}

double TimeZone::GetOffset()
{
    tzset();
    // timezone counts seconds west of UTC without summer time, so -3600 becomes 3600 / 86400,
    // about 0.0417.
    return -static_cast<double>(timezone) / SECONDS_A_DAY;
}
