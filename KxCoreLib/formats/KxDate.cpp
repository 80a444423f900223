/*
 * Turns day counts into calendar fields and back, and builds the setters, week functions and range
 * comparisons on these values. DateToParts splits a value and DateFromParts joins it; the setters
 * for year, month and day split, change one field and join again. Both directions rest on
 * GetDaysBeforeYear and must stay each other's inverse. Because 0.0 means no date and the first
 * second of a day carries markers, code that writes a value has to mind both.
 */
#include "KxCoreLib/formats/KxDate.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr double SECOND = 1.0 / 86400;
// The markers lie 0.1 s apart, ten times this, so they stay distinct although a fraction added to
// a large day number is not stored exactly.
constexpr double TOLERANCE = 0.01 * SECOND;
constexpr double MIDNIGHT_MARKER = 0.2 * SECOND;
constexpr double FULL_DATE_MARKER = 1.1574074074074074e-6;   // 0.1 s; also stands in for a computed 0.0

constexpr int LAST_SECOND_OF_DAY = 86399;
constexpr int SUNDAY = 1;
constexpr int MONDAY = 2;
constexpr int DAYS_BEFORE_1900 = 2;   // the value of 1900-01-01
constexpr int DAYS_IN_400_YEARS = 146097;

// Midnight of 1899-12-30 computes to 0.0, which would read as no date, so it is moved by 0.1 s.
KxDate NeverNoDate(double dValue)
{
    return dValue == 0.0 ? FULL_DATE_MARKER : dValue;
}

double GetFraction(KxDate date)
{
    // Floor, not truncation, keeps the fraction positive before 1899-12-30: -1.25 gives 0.75,
    // which is 18:00 of day -2.
    return date - std::floor(date);
}

bool IsNear(double dFraction, double dMarker)
{
    return std::fabs(dFraction - dMarker) <= TOLERANCE;
}

bool IsDayBoundary(double dFraction)
{
    // A fraction near 1 is a whole day that came out slightly too small in floating point.
    return IsNear(dFraction, 0) || IsNear(dFraction, 1);
}

int FloorDivide(int nValue, int nDivisor)
{
    // Plain division rounds toward zero, which would put -1 / 4 at 0; here it is -1. The divisor
    // must be positive.
    return nValue / nDivisor - (nValue % nDivisor < 0);
}

int GetLeapYearsThrough(int nYear)
{
    // Only differences of this count matter, so it may be negative for years before 1.
    return FloorDivide(nYear, 4) - FloorDivide(nYear, 100) + FloorDivide(nYear, 400);
}

// Days from 1900-01-01 to January 1 of the year.
int GetDaysBeforeYear(int nYear)
{
    return 365 * (nYear - 1900) + GetLeapYearsThrough(nYear - 1) - GetLeapYearsThrough(1899);
}

// Fills the date fields from the days since 1900-01-01.
void SplitDays(tm& fields, int nDays)
{
    // An estimate that is right or one year too late.
    int nYear = 1900 + FloorDivide(nDays, DAYS_IN_400_YEARS) * 400;
    nYear += int((nDays - GetDaysBeforeYear(nYear)) / 365);
    // 1904-12-31 is day 1825, and 1825 / 365 gives 1905. That year starts at day 1826, so the loop
    // steps back to 1904, where the day of the year is 1825 - 1460 + 1 = 366.
    while (GetDaysBeforeYear(nYear) > nDays)
        nYear--;
    int nDay = nDays - GetDaysBeforeYear(nYear) + 1;
    fields.tm_year = nYear - 1900;
    fields.tm_yday = nDay;
    int nMonth = 1;
    for (; nDay > GetDaysInMonth(nMonth, nYear); nMonth++)
        nDay -= GetDaysInMonth(nMonth, nYear);
    fields.tm_mon = nMonth - 1;
    fields.tm_mday = nDay;
    fields.tm_wday = GetDayOfWeek(nYear, nMonth, nDay) - 1;
}

// 0 (Sunday) to 6, or -2 for a value that does not split.
int GetWeekday(KxDate date)
{
    KxDateParts parts;
    DateToParts(parts, date, false, false, true);
    return parts.m_bValid ? parts.m_tm.tm_wday : -2;
}

// Takes the year as it stands, whereas DateFromFields would read 50 as 1950.
KxDate MakeDay(int nYear, int nMonth, int nDay)
{
    KxDateParts parts;
    DatePartsFromFields(parts, nYear, nMonth, nDay, 0, 0, 0);
    return DateFromParts(parts);
}

// The fields that a new month or day is put into: today's year for no date.
KxDateParts GetFieldsToChange(KxDate date)
{
    KxDateParts parts;
    DateToParts(parts, date == 0.0 ? GetCurrentDate() : date, true);
    // No date starts from January 1, so setting just the month to 5 gives May 1. A day without a
    // time has its time fields cleared, because a fraction of 0.7 s would otherwise round to a
    // full second.
    if (date == 0.0)
        DatePartsFromFields(parts, parts.m_tm.tm_year + 1900, 1, 1, 0, 0, 0);
    else if (!DateHasTimeOfDay(date))
        parts.m_tm.tm_hour = parts.m_tm.tm_min = parts.m_tm.tm_sec = 0;
    return parts;
}

// What the first second of the day told stays true; January 1 without a time would read as the year alone.
void ChangeFields(KxDate& date, const KxDateParts& parts, bool bLeaveYearAlone)
{
    // Must be read before date is overwritten: the fields hold whole seconds, so the 0.2 s do not
    // survive the joining.
    const bool bMidnight = IsNear(GetFraction(date), MIDNIGHT_MARKER);
    date = DateFromParts(parts);
    // Fields out of range gave 0.0, and adding the marker to that would make it a date.
    if (bMidnight && date != 0.0)
        date += MIDNIGHT_MARKER;
    else if (!bLeaveYearAlone && DateIsYearAlone(date))
        date = std::floor(date) + FULL_DATE_MARKER;
}
}   // namespace

bool IsLeapYear(int nYear)
{
    return nYear % 4 == 0 && (nYear % 100 != 0 || nYear % 400 == 0);
}

int GetDaysInYear(int nYear)
{
    return IsLeapYear(nYear) ? 366 : 365;
}

int GetDaysInYears(int nFirst, int nLast)
{
    // Both ends count: 2000 to 2001 gives 365 + 365 + 1 = 731.
    return 365 + (nLast - nFirst) * 365 + GetLeapYearsBetween(nFirst, nLast);
}

int GetLeapYearsBetween(int nFirst, int nLast)
{
    return std::max(0, GetLeapYearsThrough(nLast) - GetLeapYearsThrough(nFirst - 1));
}

int GetDaysInDecade(int nYear)
{
    // The decade starts at the year ending in 0: 2005 means 2000 to 2009, with three leap years
    // and so 3653 days.
    const int nDecade = nYear / 10 * 10;
    return 3650 + GetLeapYearsBetween(nDecade, nDecade + 9);
}

int GetDaysInMonth(int nMonth, int nYear)
{
    static constexpr int DAYS[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    if (nMonth < 1 || nMonth > 12)
        return 0;
    return nMonth == 2 && IsLeapYear(nYear) ? 29 : DAYS[nMonth - 1];
}

int GetMaxDaysInMonths(int nMonths)
{
    constexpr int LEAP_YEAR = 2000;
    const int nYears = std::max(nMonths, 0) / 12;
    int nMost = 0;
    // Tries each starting month for the part beyond full years. For 14 months that part is 2
    // months, at most 62 days as in July and August, and the result is 366 + 62 = 428.
    for (int nStart = 0; nStart < 12; nStart++)
    {
        int nDays = 0;
        for (int n = 0; n < nMonths % 12; n++)
            nDays += GetDaysInMonth((nStart + n) % 12 + 1, LEAP_YEAR);
        nMost = std::max(nMost, nDays);
    }
    return nYears * 366 + nMost;
}

// The day is not checked against its month, which lets it run over: February 30 of 2023 is day 61,
// the same as March 2.
int GetDayOfYear(int nYear, int nMonth, int nDay)
{
    if (nMonth < 1 || nMonth > 12)
        return nDay;
    for (int n = 1; n < nMonth; n++)
        nDay += GetDaysInMonth(n, nYear);
    return nDay;
}

int GetDayOfWeek(int nYear, int nMonth, int nDay)
{
    const int nDays = GetDaysBeforeYear(nYear) + GetDayOfYear(nYear, nMonth, nDay) - 1;
    // The + 1 makes Sunday the start of the week: 1900-01-01 is day 0 and gives 2, the day before
    // is -1 and gives 1. FloorDivide keeps earlier dates within 1 to 7.
    return nDays + 1 - FloorDivide(nDays + 1, 7) * 7 + 1;   // 1900-01-01 was a Monday
}

int ExpandTwoDigitYear(int nYear)
{
    if (nYear < 1 || nYear > 99)
        return nYear;
    // 25 becomes 2025 and 26 becomes 1926.
    return nYear + (nYear < 26 ? 2000 : 1900);
}

void DateToParts(KxDateParts& parts, KxDate date, bool bRoundToSeconds, bool bWithTime, bool bWithDate)
{
    parts = {};
    constexpr double FIRST = -87.0 * DAYS_IN_400_YEARS, LAST = 78.0 * DAYS_IN_400_YEARS;
    // Written as a negation so that NaN is refused too; the limits keep the day number within an
    // int. Refused values leave the fields zero and m_bValid false.
    if (date == 0.0 || !(date > FIRST && date < LAST))
        return;
    parts.m_bValid = true;
    if (bWithTime)
    {
        const double dFraction = GetFraction(date);
        // A fraction just below 1 counts as midnight here, and the tolerance in the date part
        // below moves it to the next day, so the two must go together. When rounding, 23:59:59.7
        // stays at 23:59:59.
        int nMs = IsDayBoundary(dFraction) ? 0 : int(dFraction * 86400 * 1000 + 0.5);
        // The split leaves the date alone, so a time never rounds up to the next day.
        if (bRoundToSeconds)
            nMs = std::min((nMs + 500) / 1000, LAST_SECOND_OF_DAY) * 1000;
        parts.m_tm.tm_hour = nMs / 3600000;
        parts.m_tm.tm_min = nMs % 3600000 / 60000;
        parts.m_tm.tm_sec = nMs % 60000 / 1000;
    }
    if (bWithDate)
        SplitDays(parts.m_tm, int(std::floor(date + TOLERANCE)) - DAYS_BEFORE_1900);
}

void DatePartsClear(KxDateParts& parts)
{
    parts = {};
}

// Stores the fields unchecked and leaves the weekday and day of the year at 0; DateFromParts does
// the range check and needs neither of them.
void DatePartsFromFields(KxDateParts& parts, int nYear, int nMonth, int nDay, int nHour, int nMinute, int nSecond)
{
    parts = {};
    parts.m_bValid = true;
    parts.m_tm.tm_year = nYear - 1900;
    parts.m_tm.tm_mon = nMonth - 1;
    parts.m_tm.tm_mday = nDay;
    parts.m_tm.tm_hour = nHour;
    parts.m_tm.tm_min = nMinute;
    parts.m_tm.tm_sec = nSecond;
}

KxDate DateFromParts(const KxDateParts& parts)
{
    const tm& fields = parts.m_tm;
    // The years allowed are -9999 to 9999. The day is only held to 31, whatever the month.
    if (fields.tm_year < -11899 || fields.tm_year > 8099 || fields.tm_mon < 0 || fields.tm_mon > 11 ||
        fields.tm_mday < 1 || fields.tm_mday > 31 || fields.tm_hour > 23 || fields.tm_min > 59 || fields.tm_sec > 59)
        return 0.0;
    const int nYear = fields.tm_year + 1900;
    const int nDays = GetDaysBeforeYear(nYear) + GetDayOfYear(nYear, fields.tm_mon + 1, fields.tm_mday) - 1;
    // Noon of 1900-01-01 is 0.5 + 0 + 2 = 2.5.
    return NeverNoDate(fields.tm_sec / 86400.0 + fields.tm_min / 1440.0 + fields.tm_hour / 24.0 + nDays +
                       DAYS_BEFORE_1900);
}

bool DateFromFields(KxDate& date, int nYear, int nMonth, int nDay, int nHour, int nMinute, int nSecond)
{
    KxDateParts parts;
    DatePartsFromFields(parts, ExpandTwoDigitYear(nYear), nMonth, nDay, nHour, nMinute, nSecond);
    date = DateFromParts(parts);
    // Also returned for fields out of range; the caller sees those by a date of 0.0.
    return true;
}

bool DateHasTimeOfDay(KxDate date)
{
    const double dFraction = GetFraction(date);
    // A time counts from just above one second: 00:00:02 is a time, while 00:00:01 still reads as
    // a day without one.
    return !IsDayBoundary(dFraction) && (IsNear(dFraction, MIDNIGHT_MARKER) || dFraction > SECOND + TOLERANCE);
}

bool DateIsYearAlone(KxDate date)
{
    KxDateParts parts;
    DateToParts(parts, date, true);
    return parts.m_bValid && parts.m_tm.tm_yday == 1 && !DateHasTimeOfDay(date) &&
           !IsNear(GetFraction(date), FULL_DATE_MARKER);
}

double DateGetUnixDays(KxDate date)
{
    // Counts from 1: 1970-01-01 has the value 25569 and gives 1.
    return date == 0.0 ? 0.0 : date - 25568;
}

double DateGetDays1900(KxDate date)
{
    return date == 0.0 ? 0.0 : date - 1;
}

int DateGetSecondOfDay(KxDate date)
{
    const double dFraction = GetFraction(date);
    return IsDayBoundary(dFraction) ? 0 : std::min(int(dFraction * 86400 + 0.5), LAST_SECOND_OF_DAY);
}

bool DateIsSameDay(KxDate a, KxDate b)
{
    return std::floor(a) == std::floor(b);
}

// Compares whole seconds after rounding. No date has zero fields and therefore equals midnight.
bool DateIsSameTime(KxDate a, KxDate b)
{
    KxDateParts partsA, partsB;
    DateToParts(partsA, a, true, true, false);
    DateToParts(partsB, b, true, true, false);
    return partsA.m_tm.tm_hour == partsB.m_tm.tm_hour && partsA.m_tm.tm_min == partsB.m_tm.tm_min &&
           partsA.m_tm.tm_sec == partsB.m_tm.tm_sec;
}

bool DateIsWeekend(KxDate date)
{
    const int nWeekday = GetWeekday(date);
    return nWeekday == 0 || nWeekday == 6;
}

bool DateIsWorkday(KxDate date)
{
    // No date has the weekday -2, which is no weekend, so it counts as a workday.
    return !DateIsWeekend(date);
}

double DateGetWeekTime(KxDate date)
{
    const double dFraction = GetFraction(date);
    // Wednesday 18:00 gives 3.75. A fraction near 1 is dropped because GetWeekday has already
    // moved on to the next day.
    return GetWeekday(date) + (IsDayBoundary(dFraction) ? 0.0 : dFraction);
}

int GetWeekOfYear(KxDate date, bool bMondayFirst)
{
    KxDateParts parts;
    DateToParts(parts, date, true);
    const KxDate first = GetNthWeekdayOfMonth(parts.m_tm.tm_year + 1900, 1, bMondayFirst ? MONDAY : SUNDAY, 1);
    // Days before the first Sunday or Monday of January are week 0. In 2023, January 1 was a
    // Sunday: it is in week 1 counting from Sunday, and in week 0 counting from Monday.
    return date < first ? 0 : int((date - first) / 7 + 1);
}

KxDate DateGetDateOnly(KxDate date)
{
    // A marker goes with the fraction, so January 1 then reads as the year alone.
    return NeverNoDate(std::floor(date));
}

void DateClearTime(KxDate& date)
{
    date = DateGetDateOnly(date);
}

void DateSetTime(KxDate& date, int nHours, int nMinutes, int nSeconds)
{
    DateSetTimeOfDay(date, (nHours * 3600 + nMinutes * 60 + nSeconds) / 86400.0);
}

void DateSetTimeOfDay(KxDate& date, double dFraction)
{
    // A fraction of 0 leaves a day without a time, not the time of midnight, which needs its
    // marker.
    date = NeverNoDate(std::floor(date) + dFraction);
}

void DateRoundToMinute(KxDate& date)
{
    const double dMinutes = date * 1440;
    double dWhole = std::trunc(dMinutes);
    // Half a minute or more goes up and may reach the next day, as 23:59:45 does. The markers of
    // the first second round away.
    if (dWhole + 0.5 <= dMinutes)
        dWhole += 1;
    date = NeverNoDate(dWhole / 1440);
}

bool DateToStartOfWeek(KxDate& date)
{
    const int nWeekday = GetWeekday(date);
    date -= nWeekday;
    return nWeekday >= 0;
}

void DateSetYear(KxDate& date, int nYear, bool bYearAlone)
{
    if (nYear == 0)
    {
        date = 0.0;
        return;
    }
    // January 1 at fraction 0 is how a year alone is stored, so a value that was no date or just a
    // year stays without month and day.
    if (bYearAlone || date == 0.0 || DateIsYearAlone(date))
    {
        DateFromFields(date, nYear, 1, 1, 0, 0, 0);
        return;
    }
    KxDateParts parts = GetFieldsToChange(date);
    // February 29 moved to a common year joins as March 1.
    parts.m_tm.tm_year = ExpandTwoDigitYear(nYear) - 1900;
    ChangeFields(date, parts, false);
}

void DateSetMonth(KxDate& date, int nMonth, bool bLeaveYearAlone)
{
    KxDateParts parts = GetFieldsToChange(date);
    // Month 0 removes the month and the day and keeps the year.
    if (nMonth == 0)
        return DateSetYear(date, parts.m_tm.tm_year + 1900, true);
    parts.m_tm.tm_mon = nMonth - 1;
    ChangeFields(date, parts, bLeaveYearAlone);
}

void DateSetDay(KxDate& date, int nDay, bool bLeaveYearAlone)
{
    KxDateParts parts = GetFieldsToChange(date);
    // Day 0 removes the month as well, since a value cannot hold a month without a day.
    if (nDay == 0)
        return DateSetYear(date, parts.m_tm.tm_year + 1900, true);
    parts.m_tm.tm_mday = nDay;
    ChangeFields(date, parts, bLeaveYearAlone);
}

KxDate GetNthWeekdayOfMonth(int nYear, int nMonth, int nWeekday, int n)
{
    if (n < 1)
        return 0.0;
    // If the 1st is a Wednesday (4) and Monday (2) is wanted, this gives -1, and a week later is
    // the 6th.
    int nDay = nWeekday - GetDayOfWeek(nYear, nMonth, 1) + 1;
    if (nDay < 1)
        nDay += 7;
    nDay += 7 * std::min(n - 1, 5);
    // A fifth weekday that the month lacks falls back to the fourth: 34 becomes 27.
    // GetLastWeekdayOfMonth relies on this. The test against 7 ends the loop for a month out of
    // range, which has 0 days.
    while (nDay > GetDaysInMonth(nMonth, nYear) && nDay > 7)
        nDay -= 7;
    return MakeDay(nYear, nMonth, nDay);
}

KxDate GetLastWeekdayOfMonth(int nYear, int nMonth, int nWeekday)
{
    return GetNthWeekdayOfMonth(nYear, nMonth, nWeekday, 5);
}

int CompareTimeRanges(KxDate aStart, KxDate aEnd, KxDate bStart, KxDate bEnd, double* pOverlapSeconds,
                      double dTolerance)
{
    const double dSlack = dTolerance / 86400;
    // Holds unless a case below applies: A then ends within B. For B from 10:00 to 12:00, A from
    // 11:00 to 13:00 gives RANGE_OVERLAPS_END and 3600 s. Equal ranges give RANGE_COVERS with a
    // positive tolerance, but RANGE_ENDS_INSIDE with 0.
    int nRelation = RANGE_ENDS_INSIDE;
    double dOverlap = aEnd - std::max(aStart, bStart);
    if (aStart - dSlack >= bEnd)
    {
        nRelation = RANGE_AFTER;
        dOverlap = 0;
    }
    else if (aEnd + dSlack <= bStart)
    {
        nRelation = RANGE_BEFORE;
        dOverlap = 0;
    }
    else if (aEnd + dSlack > bEnd)
    {
        const bool bCovers = aStart - dSlack < bStart;
        nRelation = bCovers ? RANGE_COVERS : RANGE_OVERLAPS_END;
        dOverlap = bEnd - (bCovers ? bStart : aStart);
    }
    if (pOverlapSeconds)
        *pOverlapSeconds = dOverlap * 86400;
    return nRelation;
}

bool IsDateInRange(KxDate start, KxDate end, KxDate date, double dTolerance)
{
    const double dSlack = dTolerance / 86400;
    // Both comparisons are strict, so with a tolerance of 0 the ends themselves lie outside.
    return start - dSlack < date && date < end + dSlack;
}

bool TimeRangesOverlap(KxDate aStart, KxDate aEnd, KxDate bStart, KxDate bEnd, double* pOverlapSeconds,
                       bool bCountPartial, double dTolerance)
{
    const int nRelation = CompareTimeRanges(aStart, aEnd, bStart, bEnd, pOverlapSeconds, dTolerance);
    // Depends on the order of the enum, where the relations without overlap come first. Without
    // bCountPartial, A must cover B; lying inside B is not enough.
    return nRelation == RANGE_COVERS || (bCountPartial && nRelation >= RANGE_OVERLAPS_END);
}
