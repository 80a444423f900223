#pragma once

#include "KxCoreLib/formats/KxDate.h"
#include "KxCoreLib/text/KxString.h"

// Dates as text. No date is an empty text unless a function takes another. Names, the order of short dates and the
// reading of free texts come from the tools library; without it names are empty.

// Numbers
KxString DateToNumberText(KxDate date);
KxString DateNumberTextToTimeTText(const KxString& text);
KxString TimeTTextToDateNumberText(const KxString& text);

// Formats for machines. The value is written as it is: where the text says UTC or GMT, pass one that was converted.
KxString DateToYearText(KxDate date);
KxString DateToISO8601(KxDate date, bool bUTCSuffix, bool bDateOnlyWhenNoTime);
KxString DateToCompactUTC(KxDate date);
KxString DateToRFC1123(KxDate date);
KxString GetCurrentRFC1123();

// Reading. A text that says UTC or GMT gives the local date.
bool DateFromText(KxDate& date, const wchar_t* pText, bool bFlag);
int ParseYearText(const wchar_t* pText);
void DateSetYearFromText(KxDate& date, const wchar_t* pText, bool bYearAlone);
int GetMonthFromName(const wchar_t* pText);   // 1 to 12, or 0
void DateSetMonthFromText(KxDate& date, const wchar_t* pText, bool bLeaveYearAlone);
double ParseDurationText(const wchar_t* pText);   // "1:02:03" in seconds
int ParseDurationSeconds(const wchar_t* pText);

// Names
KxString DateGetMonthName(KxDate date, bool bAbbreviated, bool bEnglish, bool bEvenForYearAlone);
KxString DateGetDayName(KxDate date, bool bAbbreviated, bool bEnglish);
KxString DateGetAmPm(KxDate date, bool bAbbreviated, bool bEnglish);
KxString DateGetDayText(KxDate date);
KxString GetWeekdayName(int nWeekday, bool bAbbreviated, bool bEnglish);   // 1 = Sunday

// Texts in the user's locale; the process's own locale stays as it is. Seconds -1: only when they are not 0.
KxString DatePartsToLocaleDateText(const KxDateParts& parts);
KxString DatePartsToTimeText(const KxDateParts& parts, bool bTwelveHour, int nWithSeconds);
KxString DateToTimeText(KxDate date, bool bTwelveHour, int nWithSeconds);
KxString DateToTimeTextWithNames(KxDate date);
KxString DateToLocaleText(KxDate date, bool bWithTime, const KxString& noDateText);
KxString DateToShortText(KxDate date, bool bWithTime);

// Formats by keywords ("dayname"), pattern letters ("yyyy-MM-dd") and percent directives; text in double quotes stays.
enum DateFormatFlags : unsigned
{
    NO_PATTERN_LETTERS = 1,
    NO_PERCENT_DIRECTIVES = 2,
    NO_KEYWORDS = 4,
    ENGLISH_NAMES = 8,
};
void FormatDate(KxDate date, KxString& out, const KxString& format, unsigned nFlags, const KxString& noDateText);
KxString FormatDateText(KxDate date, const KxString& format, unsigned nFlags, const KxString& noDateText);

// Spans of time (KxDuration.cpp)
KxString FormatClockText(int nHoursFrom, int nDecimals, bool bPadHours, unsigned nFlags, double dSeconds);
KxString FormatClockTextSeconds(int64_t nSeconds, int nHoursFrom, bool bPadHours);
KxString FormatDuration(int64_t nSeconds, int nStyle);

// Compares up to n characters ignoring case: 0 when they are equal.
int CompareNoCaseN(const wchar_t* pText1, const wchar_t* pText2, int n);
