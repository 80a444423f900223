#pragma once

#include <cstdint>
#include <ctime>
#include <sys/time.h>

// A date and time: days since 1899-12-30, the time of day in the fraction; 0.0 is no date. The first second of a day
// tells more than a time: 0.2 s is a time of exactly midnight; anything else there is a day without a time; on
// January 1 without a time the value means the year alone, unless it carries 0.1 s.
using KxDate = double;

// A span of time in days.
struct KxDateSpan
{
    KxDateSpan(int nDays, int nHours, int nMinutes, int nSeconds)
        : m_dDays(nDays + nHours / 24.0 + nMinutes / 1440.0 + nSeconds / 86400.0)
    {
    }
    operator double() const { return m_dDays; }

    double m_dDays;
};

// A date in its fields. They are those of the system's record, but the day of the year counts from 1.
struct KxDateParts
{
    bool m_bValid = false;
    tm m_tm = {};
};

// The calendar: proleptic Gregorian, months 1 to 12, weekdays 1 (Sunday) to 7.
bool IsLeapYear(int nYear);
int GetDaysInYear(int nYear);
int GetDaysInYears(int nFirst, int nLast);
int GetLeapYearsBetween(int nFirst, int nLast);
int GetDaysInDecade(int nYear);
int GetDaysInMonth(int nMonth, int nYear);
int GetMaxDaysInMonths(int nMonths);   // the most that so many months in a row can span
int GetDayOfYear(int nYear, int nMonth, int nDay);
int GetDayOfWeek(int nYear, int nMonth, int nDay);
int ExpandTwoDigitYear(int nYear);

// Fields and values. Fields out of range give 0.0; a day past the end of its month runs into the next one.
void DateToParts(KxDateParts& parts, KxDate date, bool bRoundToSeconds, bool bWithTime = true, bool bWithDate = true);
void DatePartsClear(KxDateParts& parts);
void DatePartsFromFields(KxDateParts& parts, int nYear, int nMonth, int nDay, int nHour, int nMinute, int nSecond);
KxDate DateFromParts(const KxDateParts& parts);
bool DateFromFields(KxDate& date, int nYear, int nMonth, int nDay, int nHour, int nMinute, int nSecond);
bool DateHasTimeOfDay(KxDate date);
bool DateIsYearAlone(KxDate date);

double DateGetUnixDays(KxDate date);
double DateGetDays1900(KxDate date);
int DateGetSecondOfDay(KxDate date);
bool DateIsSameDay(KxDate a, KxDate b);
bool DateIsSameTime(KxDate a, KxDate b);
bool DateIsWeekend(KxDate date);
bool DateIsWorkday(KxDate date);
double DateGetWeekTime(KxDate date);
int GetWeekOfYear(KxDate date, bool bMondayFirst);

KxDate DateGetDateOnly(KxDate date);
void DateClearTime(KxDate& date);
void DateSetTime(KxDate& date, int nHours, int nMinutes, int nSeconds);
void DateSetTimeOfDay(KxDate& date, double dFraction);
void DateRoundToMinute(KxDate& date);
bool DateToStartOfWeek(KxDate& date);
void DateSetYear(KxDate& date, int nYear, bool bYearAlone);
void DateSetMonth(KxDate& date, int nMonth, bool bLeaveYearAlone);
void DateSetDay(KxDate& date, int nDay, bool bLeaveYearAlone);
KxDate GetNthWeekdayOfMonth(int nYear, int nMonth, int nWeekday, int n);
KxDate GetLastWeekdayOfMonth(int nYear, int nMonth, int nWeekday);

// Other clocks and zones (KxDateConversion.cpp). The daylight saving of today applies to every date, both ways.
bool DateFromTimeT(KxDate& date, uint64_t nSeconds, int64_t nBias = 0, bool bToLocal = true, bool bZeroIsNoDate = true);
int64_t DateToTimeT(KxDate date, int64_t nBias, bool bToUTC);
bool DateToFileTime(KxDate date, uint64_t& nFileTime);   // 100 ns since 1601
bool DateToTimeval(KxDate date, timeval& time);
void DateRemoveZoneOffset(KxDate& date, bool bAddHour);
void DateToUTC(KxDate& date);
void DateToUTCIfSet(KxDate& date);
void DateToLocal(KxDate& date);
void DateToLocalIfSet(KxDate& date);
// Mode 0: whether it is in force now; 1 and 2: whether the date lies in the North American, the European time.
bool IsDaylightSavingTime(KxDate date, int nMode);

KxDate GetCurrentLocalDate();
KxDate GetCurrentDate();   // the same, without asking the calendar more than once a second
int64_t GetCurrentTimeT();
double GetDaysSinceDate(KxDate date, double dWhenNoDate = 0.0);
double GetDaysUntilDate(KxDate date);
bool DateIsBeforeNow(KxDate date);
bool DateIsAfterNow(KxDate date);
void DateClampToNow(KxDate& date);

// How time range A lies to B; the tolerance is in seconds.
enum KxTimeRangeRelation
{
    RANGE_AFTER = 1,
    RANGE_BEFORE = 2,
    RANGE_OVERLAPS_END = 3,
    RANGE_ENDS_INSIDE = 4,
    RANGE_COVERS = 5,
};
int CompareTimeRanges(KxDate aStart, KxDate aEnd, KxDate bStart, KxDate bEnd, double* pOverlapSeconds,
                      double dTolerance);
bool IsDateInRange(KxDate start, KxDate end, KxDate date, double dTolerance);
bool TimeRangesOverlap(KxDate aStart, KxDate aEnd, KxDate bStart, KxDate bEnd, double* pOverlapSeconds,
                       bool bCountPartial, double dTolerance);
