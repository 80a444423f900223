/*
 * Turns dates into text and text into dates. The writers split a date into calendar parts, then
 * print fixed fields for machine formats or hand the parts to strftime_l with the locale kept in
 * KxStringGlobals. Names, the order of short dates and the parsing of free text are asked from the
 * IKxTimeZone object anew on each call, and a missing object leads to an empty or default result.
 * The longer texts for users are put together from the date and time functions here.
 */
#include "KxCoreLib/formats/KxDateText.h"

#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxFormat.h"
#include "KxCoreLib/text/KxStringManager.h"
#include "interfaces/IKxTimeZone.h"

#include <langinfo.h>

namespace
{
KxString FormatWithLocale(const char* pFormat, const KxDateParts& parts)
{
    char aText[256];
    // strftime_l returns 0 when the text does not fit, and the buffer is then undefined. Ending
    // the text at the returned length turns that case into an empty text.
    aText[strftime_l(aText, sizeof(aText), pFormat, &parts.m_tm, KxStringGlobals::GetLocale())] = 0;
    KxString text;
    text.SetUTF8(aText);
    return text;
}

using GetNameSlot = wchar_t* (IKxTimeZone::*)(int, bool);

// pSlot chooses the interface method, so one null check serves months, days and halves of the day.
// The interface takes the language flag the other way round, hence the negation.
KxString GetName(GetNameSlot pSlot, int nValue, bool bEnglish)
{
    IKxTimeZone* pTimeZone = KxTools::GetTimeZone();
    return pTimeZone ? TakeDllText((pTimeZone->*pSlot)(nValue, !bEnglish)) : KxString();
}

KxDateParts Split(KxDate date)
{
    KxDateParts parts;
    DateToParts(parts, date, true);
    return parts;
}

int GetYear(const KxDateParts& parts)
{
    return parts.m_tm.tm_year + 1900;
}

// The names are arguments because one caller asks the tools library and the other brings fixed
// tables. GMT is appended without a conversion, so the parts must already be in UTC: "Sun, 7 Jan
// 2007 13:05:09 GMT".
KxString FormatRFC1123(const KxString& dayName, const KxString& monthName, const KxDateParts& parts)
{
    const tm& fields = parts.m_tm;
    KxString text;
    text.Format20(L"%s, %d %s %d %02d:%02d:%02d GMT", dayName, fields.tm_mday, monthName, GetYear(parts),
                  fields.tm_hour, fields.tm_min, fields.tm_sec);
    return text;
}
}   // namespace

KxString DateToNumberText(KxDate date)
{
    KxString text;
    if (date != 0.0)
        text.SetDouble(unsigned(-1), false, 0, 0, date);
    return text;
}

KxString DateNumberTextToTimeTText(const KxString& text)
{
    KxString result;
    result.SetNumberInt64(DateToTimeT(text.ToDouble(), 0, true));
    return result;
}

KxString TimeTTextToDateNumberText(const KxString& text)
{
    KxDate date;
    // A negative number survives the cast, since DateFromTimeT turns the wrapped value back into a
    // signed one.
    DateFromTimeT(date, uint64_t(text.ToInt64()));
    return DateToNumberText(date);
}

KxString DateToYearText(KxDate date)
{
    return date == 0.0 ? KxString() : KxString::FromInt(GetYear(Split(date)));
}

KxString DateToISO8601(KxDate date, bool bUTCSuffix, bool bDateOnlyWhenNoTime)
{
    if (date == 0.0)
        return KxString();
    const KxDateParts parts = Split(date);
    const tm& fields = parts.m_tm;
    KxString text;
    // Without a time of day the text shrinks to 2007-01-07, or to 2007 for a year alone, and takes
    // no suffix.
    if (bDateOnlyWhenNoTime && !DateHasTimeOfDay(date))
    {
        if (DateIsYearAlone(date))
            return DateToYearText(date);
        text.Format(L"%04d-%02d-%02d", GetYear(parts), fields.tm_mon + 1, fields.tm_mday);
        return text;
    }
    text.Format20(L"%04d-%02d-%02dT%02d:%02d:%02d%s", GetYear(parts), fields.tm_mon + 1, fields.tm_mday, fields.tm_hour,
                  fields.tm_min, fields.tm_sec, bUTCSuffix ? L"Z" : L"");
    return text;
}

KxString DateToCompactUTC(KxDate date)
{
    KxString text;
    if (date == 0.0)
        return text;
    const KxDateParts parts = Split(date);
    const tm& fields = parts.m_tm;
    text.Format20(L"%04d%02d%02dT%02d%02d%02dZ", GetYear(parts), fields.tm_mon + 1, fields.tm_mday, fields.tm_hour,
                  fields.tm_min, fields.tm_sec);
    return text;
}

KxString DateToRFC1123(KxDate date)
{
    return FormatRFC1123(DateGetDayName(date, true, true), DateGetMonthName(date, true, true, true), Split(date));
}

KxString GetCurrentRFC1123()
{
    static constexpr const wchar_t* DAYS[] = {L"Sun", L"Mon", L"Tue", L"Wed", L"Thu", L"Fri", L"Sat"};
    static constexpr const wchar_t* MONTHS[] = {L"Jan", L"Feb", L"Mar", L"Apr", L"May", L"Jun",
                                                L"Jul", L"Aug", L"Sep", L"Oct", L"Nov", L"Dec"};
    KxDate date = GetCurrentDate();
    // The current date is local, so it is shifted before the split. The fixed tables need no tools
    // library and are indexed directly, as tm_wday starts at 0 for Sunday and tm_mon at 0 for
    // January.
    DateToUTCIfSet(date);
    const KxDateParts parts = Split(date);
    return FormatRFC1123(DAYS[parts.m_tm.tm_wday], MONTHS[parts.m_tm.tm_mon], parts);
}

bool DateFromText(KxDate& date, const wchar_t* pText, bool bFlag)
{
    // A null or empty text does not reach the parser and, like a missing library, gives 0 and
    // false.
    IKxTimeZone* pTimeZone = pText && *pText ? KxTools::GetTimeZone() : nullptr;
    date = pTimeZone ? pTimeZone->ParseDate(pText, bFlag) : 0.0;
    return date != 0.0;
}

int ParseYearText(const wchar_t* pText)
{
    const KxString text(pText);
    const int nLength = text.GetLength();
    // Two or four digits pass; "207" or "7a" gives 0.
    if ((nLength != 2 && nLength != 4) || !text.ContainsOnlyDigits(nLength, nLength))
        return 0;
    return ExpandTwoDigitYear(text.ToInt());
}

void DateSetYearFromText(KxDate& date, const wchar_t* pText, bool bYearAlone)
{
    DateSetYear(date, ParseYearText(pText), bYearAlone);
}

int GetMonthFromName(const wchar_t* pText)
{
    IKxTimeZone* pTimeZone = KxTools::GetTimeZone();
    return pTimeZone && pText ? pTimeZone->GetMonthFromName(pText) : 0;
}

void DateSetMonthFromText(KxDate& date, const wchar_t* pText, bool bLeaveYearAlone)
{
    // A name is tried first, then a number, so "3" works even without the tools library.
    int nMonth = GetMonthFromName(pText);
    if (nMonth == 0)
        nMonth = KxString::TextToInt(pText);
    DateSetMonth(date, nMonth, bLeaveYearAlone);
}

KxString DateGetMonthName(KxDate date, bool bAbbreviated, bool bEnglish, bool bEvenForYearAlone)
{
    if (!bEvenForYearAlone && DateIsYearAlone(date))
        return KxString();
    const GetNameSlot pSlot = bAbbreviated ? &IKxTimeZone::GetShortMonthName : &IKxTimeZone::GetMonthName;
    return GetName(pSlot, Split(date).m_tm.tm_mon + 1, bEnglish);
}

KxString DateGetDayName(KxDate date, bool bAbbreviated, bool bEnglish)
{
    const KxDateParts parts = Split(date);
    const GetNameSlot pSlot = bAbbreviated ? &IKxTimeZone::GetShortDayName : &IKxTimeZone::GetDayName;
    // The interface counts from 1 for Sunday; parts that are not valid ask for -1.
    return GetName(pSlot, parts.m_bValid ? parts.m_tm.tm_wday + 1 : -1, bEnglish);
}

KxString DateGetAmPm(KxDate date, bool bAbbreviated, bool bEnglish)
{
    const GetNameSlot pSlot = bAbbreviated ? &IKxTimeZone::GetShortAmPm : &IKxTimeZone::GetAmPm;
    return GetName(pSlot, Split(date).m_tm.tm_hour, bEnglish);
}

KxString DateGetDayText(KxDate date)
{
    return DateIsYearAlone(date) ? KxString() : KxString::FromInt(Split(date).m_tm.tm_mday);
}

KxString GetWeekdayName(int nWeekday, bool bAbbreviated, bool bEnglish)
{
    if (nWeekday < 1 || nWeekday > 7)
        return KxString();
    KxDate date;
    // Weekday 1 lands on 7 January and 7 on 13 January, so the date's own weekday picks the name.
    DateFromFields(date, 2007, 1, nWeekday + 6, 0, 0, 0);   // 2007-01-07 was a Sunday
    return DateGetDayName(date, bAbbreviated, bEnglish);
}

KxString DatePartsToLocaleDateText(const KxDateParts& parts)
{
    KxString format;
    format.SetUTF8(nl_langinfo_l(D_FMT, KxStringGlobals::GetLocale()));
    // A two-digit year in the locale's pattern becomes a four-digit one: "%m/%d/%y" prints
    // 01/07/2007.
    format.ReplaceFirst(L"%y", L"%Y", 0);
    return FormatWithLocale(KxStringUTF8(format), parts);
}

KxString DatePartsToTimeText(const KxDateParts& parts, bool bTwelveHour, int nWithSeconds)
{
    // -1 shows seconds when there are any, 0 leaves them out, other values show them. 13:05:00
    // with -1 gives 13:05, or 01:05 pm on a twelve-hour clock with AM and PM.
    const bool bSeconds = nWithSeconds == -1 ? parts.m_tm.tm_sec > 0 : nWithSeconds != 0;
    // Many languages have no words for the halves of the day: 1:05 would be either.
    if (!bTwelveHour || !*nl_langinfo_l(PM_STR, KxStringGlobals::GetLocale()))
        return FormatWithLocale(bSeconds ? "%T" : "%R", parts);
    KxString text = FormatWithLocale(bSeconds ? "%I:%M:%S %p" : "%I:%M %p", parts);
    text.Replace(L"AM", L"am");
    text.Replace(L"PM", L"pm");
    return text;
}

KxString DateToTimeText(KxDate date, bool bTwelveHour, int nWithSeconds)
{
    return DatePartsToTimeText(Split(date), bTwelveHour, nWithSeconds);
}

KxString DateToTimeTextWithNames(KxDate date)
{
    const KxDateParts parts = Split(date);
    // The remainder is 0 at hours 0 and 12; 12:01 stays a clock time.
    if (parts.m_tm.tm_min == 0 && parts.m_tm.tm_sec == 0 && parts.m_tm.tm_hour % 12 == 0)
        return Translate(parts.m_tm.tm_hour == 0 ? L"Midnight" : L"Noon");
    return DatePartsToTimeText(parts, true, -1);
}

KxString DateToLocaleText(KxDate date, bool bWithTime, const KxString& noDateText)
{
    if (date == 0.0)
        return noDateText;
    if (DateIsYearAlone(date))
        return DateToYearText(date);
    const KxDateParts parts = Split(date);
    KxString text = DatePartsToLocaleDateText(parts);
    if (bWithTime && DateHasTimeOfDay(date))
        text += L" " + DatePartsToTimeText(parts, true, -1);
    return text;
}

KxString DateToShortText(KxDate date, bool bWithTime)
{
    if (date == 0.0 || DateIsYearAlone(date))
        return DateToYearText(date);
    // The numbers are positions, and these defaults mean month, day, year in case there is no
    // library to ask.
    int nDay = 1, nMonth = 0, nYear = 2;
    if (IKxTimeZone* pTimeZone = KxTools::GetTimeZone())
        pTimeZone->GetDateOrder(&nDay, &nMonth, &nYear);
    // Orders other than day-month-year and year-month-day fall back to month first. In the current
    // year the year is dropped, and year-first then looks like month-first: "Jan 7" against "2007
    // Jan 7".
    const bool bDayFirst = nDay == 0 && nMonth == 1 && nYear == 2;
    const bool bYearFirst = nDay == 2 && nMonth == 1 && nYear == 0;
    const bool bThisYear = GetYear(Split(date)) == GetYear(Split(GetCurrentDate()));
    const wchar_t* pFormat = bDayFirst ? L"d MMM" : L"MMM d";
    if (!bThisYear)
        pFormat = bDayFirst ? L"d MMM yyyy" : bYearFirst ? L"yyyy MMM d" : L"MMM d yyyy";
    KxString text = FormatDateText(date, pFormat, 0, L"");
    if (bWithTime && DateHasTimeOfDay(date))
        text += L" " + DateToTimeTextWithNames(date);
    return text;
}

int CompareNoCaseN(const wchar_t* pText1, const wchar_t* pText2, int n)
{
    for (; n > 0; n--, pText1++, pText2++)
    {
        const int nDifference = KxStringGlobals::ToLower(*pText1) - KxStringGlobals::ToLower(*pText2);
        // When both texts end together the result is 0, so n may be larger than their length.
        if (nDifference != 0 || *pText1 == 0)
            return nDifference;
    }
    return 0;
}
