/*
 * Converts between KxDate, a count of days in which 0 means no date, and Unix seconds, file times
 * and timeval, and between local time and UTC. Both zone directions use the same offset in days
 * and the same daylight-saving answer, so a shift one way can be undone the other way. The current
 * time comes from two kept readings shared by the threads, and the comparisons with now build on
 * one of them.
 */
#include "KxCoreLib/formats/KxDate.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTimeZone.h"

#include <algorithm>
#include <atomic>
#include <cmath>

namespace
{
constexpr double UNIX_EPOCH = 25569.0;
constexpr double HOUR = 1.0 / 24;
constexpr int64_t SECOND_NS = 1'000'000'000;

// The result is in days, to be added to UTC. The C library's timezone counts seconds west of
// Greenwich, hence the minus: 18000 gives -5 hours, about -0.2083.
double GetZoneOffset()
{
    if (IKxTimeZone* pTimeZone = KxTools::GetTimeZone())
        return pTimeZone->GetOffset();
    tzset();
    return -double(timezone) / 86400;
}

// A clock reading that is good for a second; in between the steady clock carries it on. Threads that find it old all
// read anew. What is kept is the reading less the steady time, so that no thread can combine an old and a new part.
class CKeptReading
{
public:
    explicit CKeptReading(double dUnitsPerSecond) : m_dUnitsPerSecond(dUnitsPerSecond) {}

    template <class READ>
    double Get(READ read)
    {
        const int64_t nNow = GetSystemTimeNs();
        const double dNow = double(nNow) / double(SECOND_NS) * m_dUnitsPerSecond;
        const int64_t nReadAt = m_nReadAt.load(std::memory_order_acquire);
        if (nReadAt != 0 && nNow - nReadAt <= SECOND_NS)
            return m_dOffset.load(std::memory_order_relaxed) + dNow;
        const double dValue = read();
        // The offset is stored first and the time published last with release order, so a thread
        // that sees the new time also sees an offset at least as new. A reading of 100 taken at 5
        // s leaves 95, which gives 100.5 at 5.5 s.
        m_dOffset.store(dValue - dNow, std::memory_order_relaxed);
        m_nReadAt.store(nNow, std::memory_order_release);
        return dValue;
    }

private:
    const double m_dUnitsPerSecond;
    std::atomic<int64_t> m_nReadAt{0};
    std::atomic<double> m_dOffset{0};
};
}   // namespace

bool DateFromTimeT(KxDate& date, uint64_t nSeconds, int64_t nBias, bool bToLocal, bool bZeroIsNoDate)
{
    date = 0.0;
    if (nSeconds == 0 && bZeroIsNoDate)
        return true;
    // Subtracting as unsigned avoids signed overflow, and the cast brings the sign back. With no
    // bias, 86400 gives 25570, which is 1970-01-02.
    date = double(int64_t(nSeconds - uint64_t(nBias))) / 86400 + UNIX_EPOCH;
    if (bToLocal)
        DateToLocalIfSet(date);
    if (date == 0.0)
        DateClearTime(date);
    return true;
}

int64_t DateToTimeT(KxDate date, int64_t nBias, bool bToUTC)
{
    if (date == 0.0)
        return 0;
    if (bToUTC)
        DateToUTC(date);
    const double dSeconds = (date - UNIX_EPOCH) * 86400 + double(nBias);
    constexpr double MOST = 9.2e18;
    // Rounded to the nearest second, because fractions of a day are inexact. Anything before 1970
    // becomes 0, and the cap keeps the cast within int64_t.
    return dSeconds > 0 ? int64_t(std::min(dSeconds, MOST) + 0.5) : 0;
}

bool DateToFileTime(KxDate date, uint64_t& nFileTime)
{
    nFileTime = 0;
    if (date == 0.0)
        return false;
    constexpr int64_t SECONDS_1601_TO_1970 = 11644473600;
    nFileTime = uint64_t(DateToTimeT(date, 0, true) + SECONDS_1601_TO_1970) * 10000000;
    return true;
}

bool DateToTimeval(KxDate date, timeval& time)
{
    time = {DateToTimeT(date, 0, true), 0};
    return true;
}

void DateRemoveZoneOffset(KxDate& date, bool bAddHour)
{
    date -= GetZoneOffset() + (bAddHour ? HOUR : 0);
}

void DateToUTC(KxDate& date)
{
    DateRemoveZoneOffset(date, IsDaylightSavingTime(date, 0));
}

void DateToUTCIfSet(KxDate& date)
{
    if (date != 0.0)
        DateToUTC(date);
}

void DateToLocal(KxDate& date)
{
    date += GetZoneOffset() + (IsDaylightSavingTime(date, 0) ? HOUR : 0);
}

void DateToLocalIfSet(KxDate& date)
{
    if (date != 0.0)
        DateToLocal(date);
}

bool IsDaylightSavingTime(KxDate date, int nMode)
{
    // Mode 0 answers for the present moment and does not look at date; modes 1 and 2 judge the
    // date itself by fixed rules.
    if (nMode == 0)
    {
        const time_t nNow = time(nullptr);
        tm local;
        return localtime_r(&nNow, &local) && local.tm_isdst > 0;
    }
    if (nMode != 1 && nMode != 2)
        return date == 0.0;
    constexpr int SUNDAY = 1;
    KxDateParts parts;
    DateToParts(parts, date, true);
    const int nYear = parts.m_tm.tm_year + 1900;
    const bool bEurope = nMode == 2;
    const KxDate first = bEurope ? GetLastWeekdayOfMonth(nYear, 3, SUNDAY) : GetNthWeekdayOfMonth(nYear, 3, SUNDAY, 2);
    const KxDate last = bEurope ? GetLastWeekdayOfMonth(nYear, 10, SUNDAY) : GetNthWeekdayOfMonth(nYear, 11, SUNDAY, 1);
    // In 2007 mode 1 runs from 11 March 02:00 to 4 November 01:00, both ends included.
    return first + 2 * HOUR <= date && date <= last + HOUR;
}

KxDate GetCurrentLocalDate()
{
    KxDate date;
    DateFromTimeT(date, uint64_t(time(nullptr)));
    return date;
}

KxDate GetCurrentDate()
{
    static CKeptReading reading(1.0 / 86400);
    return reading.Get(GetCurrentLocalDate);
}

int64_t GetCurrentTimeT()
{
    static CKeptReading reading(1.0);
    return std::llround(reading.Get([] { return double(time(nullptr)); }));
}

double GetDaysSinceDate(KxDate date, double dWhenNoDate)
{
    return date == 0.0 ? dWhenNoDate : GetCurrentDate() - date;
}

double GetDaysUntilDate(KxDate date)
{
    return date - GetCurrentDate();
}

bool DateIsBeforeNow(KxDate date)
{
    return date < GetCurrentDate();
}

bool DateIsAfterNow(KxDate date)
{
    return date > GetCurrentDate();
}

void DateClampToNow(KxDate& date)
{
    // A date earlier than now is raised to now, and so is no date, being 0; a later one stays.
    date = std::max(date, GetCurrentDate());
}
