/*
 * Checks dates held as a number of days, with the time of day as the fraction: 25569.0 is the
 * start of 1970, and 0.0 stands for no date. The first second of a day also tells how much of the
 * date is known, which is why many tests work with tenths of a second after midnight. The tests go
 * from fields to dates and back, to other clocks, and to and from texts, using the C library and
 * fixed texts for comparison. They count on the time zone UTC, which the fixture sets once before
 * the first test.
 */
#include "KxCoreLib/formats/KxDate.h"
#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>

namespace
{
// Fields are not all checked alike: 31 April becomes 1 May, and the year 25 becomes 2025, but an
// hour of 24 gives 0.0.
KxDate MakeDate(int nYear, int nMonth, int nDay, int nHour = 0, int nMinute = 0, int nSecond = 0)
{
    KxDate date;
    DateFromFields(date, nYear, nMonth, nDay, nHour, nMinute, nSecond);
    return date;
}

// The text stops where the knowledge of the date stops, so it may be a year, a day or a full time.
// This makes the hidden marks in the first second visible.
KxString Iso(KxDate date)
{
    return DateToISO8601(date, false, true);
}

// Texts and zones as everywhere in the tests, whatever the machine is set to.
class DateTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // The variables must be set before tzset reads the zone and before the library's tools are
        // created.
        setenv("TZ", "UTC", 1);
        setenv("LC_ALL", "C", 1);
        tzset();
        ASSERT_TRUE(KxTools::GetTools(true));
    }
};
}   // namespace

TEST_F(DateTest, AgreesWithTheSystemOnEveryDayOfTheYears100To9999)
{
    tm first = {};
    first.tm_year = 100 - 1900;
    first.tm_mday = 1;
    const time_t nFirst = timegm(&first);
    // The bound counts each year as a leap year and so lies beyond the end; the check for the year
    // 9999 ends the loop.
    for (int64_t nDay = 0; nDay < 9900 * 366L; nDay++)
    {
        // The time of day moves on by one second each day, from 00:00:00 up to 23:59:58, and then
        // starts again, so dates are tried with many different fractions.
        const time_t nSeconds = nFirst + nDay * 86400 + nDay % 86399;
        tm expected;
        gmtime_r(&nSeconds, &expected);
        if (expected.tm_year + 1900 > 9999)
            break;
        const KxDate date = MakeDate(expected.tm_year + 1900, expected.tm_mon + 1, expected.tm_mday, expected.tm_hour,
                                     expected.tm_min, expected.tm_sec);
        // A millionth of a day is about 0.09 seconds, wide enough for rounding and still far less
        // than a second.
        ASSERT_NEAR(date, 25569.0 + double(nSeconds) / 86400, 1e-6) << nSeconds;
        KxDateParts parts;
        DateToParts(parts, date, true);
        ASSERT_TRUE(parts.m_bValid);
        ASSERT_EQ(parts.m_tm.tm_year, expected.tm_year) << nSeconds;
        // The library counts the days of a year from 1, the C library from 0.
        ASSERT_EQ(parts.m_tm.tm_yday, expected.tm_yday + 1) << nSeconds;
        ASSERT_EQ(parts.m_tm.tm_mon, expected.tm_mon) << nSeconds;
        ASSERT_EQ(parts.m_tm.tm_mday, expected.tm_mday) << nSeconds;
        ASSERT_EQ(parts.m_tm.tm_wday, expected.tm_wday) << nSeconds;
        // Covers hour, minute and second, which are not compared one by one. It comes last because
        // timegm may rewrite the fields it is given.
        ASSERT_EQ(timegm(&parts.m_tm), timegm(&expected)) << nSeconds;
        // Writing the week numbers is slow, so every tenth day has to do. As 10 and 7 share no
        // factor, all weekdays still get their turn.
        if (nDay % 10 != 0)
            continue;
        char aWeeks[16];
        strftime(aWeeks, sizeof(aWeeks), "%U %W", &expected);
        // The text holds two digits, a blank and two digits, so the second number starts at offset
        // 3. Weeks 9 and 8 are compared as 908.
        ASSERT_EQ(GetWeekOfYear(date, false) * 100 + GetWeekOfYear(date, true), atoi(aWeeks) * 100 + atoi(aWeeks + 3));
    }
}

TEST_F(DateTest, KeepsTheFirstSecondOfADayApart)
{
    // On 1 January an exact midnight means that only the year is known; on any other day it means
    // that the time is unknown.
    EXPECT_TRUE(Iso(25569.0) == L"1970");
    EXPECT_TRUE(Iso(25570.0) == L"1970-01-02");
    EXPECT_TRUE(Iso(25569.5) == L"1970-01-01T12:00:00");
    EXPECT_TRUE(Iso(25569.0 + 0.2 / 86400) == L"1970-01-01T00:00:00");   // midnight itself
    EXPECT_TRUE(Iso(25569.0 + 0.1 / 86400) == L"1970-01-01");            // the day, not the year
    // Before day 0 the fraction still counts forward from midnight: -0.25 is day -1 plus 0.75,
    // which is 18:00.
    EXPECT_TRUE(Iso(-0.25) == L"1899-12-29T18:00:00");
    // This day is number 0 and would look like no date at all if it were stored as exactly 0.0.
    EXPECT_NE(MakeDate(1899, 12, 30), 0.0);
    EXPECT_TRUE(Iso(0.0) == L"");

    // Made from fields, 1 January stands for the whole year. Setting the day, even to the same
    // value, makes it a known day, and setting month 0 takes that back.
    KxDate date = MakeDate(1987, 1, 1);
    DateSetDay(date, 1, false);
    EXPECT_TRUE(Iso(date) == L"1987-01-01");
    DateSetMonth(date, 0, false);
    EXPECT_TRUE(Iso(date) == L"1987");
}

TEST_F(DateTest, ChangesFieldsWithoutLosingTheRest)
{
    // Close to midnight a date must survive the change of any field.
    KxDate date = MakeDate(2024, 2, 29, 23, 59, 59) + 0.7 / 86400;
    // The year 2023 has no 29 February, so the date moves on to 1 March, and the 59.7 seconds must
    // not round up into the next day.
    DateSetYear(date, 2023, false);
    EXPECT_TRUE(Iso(date) == L"2023-03-01T23:59:59");
    DateSetMonth(date, 12, false);
    DateSetDay(date, 31, false);
    EXPECT_TRUE(Iso(date) == L"2023-12-31T23:59:59");
    EXPECT_EQ(MakeDate(2022, 4, 31), MakeDate(2022, 5, 1));
    EXPECT_EQ(MakeDate(2022, 4, 1, 24), 0.0);
    EXPECT_EQ(MakeDate(25, 1, 1), MakeDate(2025, 1, 1));
    // Weekday 1 is Sunday. April 2022 has four, on the 3rd, 10th, 17th and 24th, so asking for the
    // fifth gives the last.
    EXPECT_EQ(GetNthWeekdayOfMonth(2022, 4, 1, 5), MakeDate(2022, 4, 24));
    EXPECT_EQ(GetLastWeekdayOfMonth(2021, 2, 1), MakeDate(2021, 2, 28));
}

TEST_F(DateTest, KeepsWhatTheFirstSecondTells)
{
    // The explicit day must outlive a change of the year; otherwise the result would shrink to
    // "2021".
    KxDate date = MakeDate(2020, 1, 1);
    DateSetDay(date, 1, false);
    DateSetYear(date, 2021, false);
    EXPECT_TRUE(Iso(date) == L"2021-01-01");
    // The mark for a known midnight has to survive until the date reaches 1 January, where losing
    // it would leave the bare year.
    date = MakeDate(2020, 5, 1) + 0.2 / 86400;
    DateSetYear(date, 2021, false);
    DateSetMonth(date, 1, false);
    DateSetDay(date, 1, false);
    EXPECT_TRUE(Iso(date) == L"2021-01-01T00:00:00");
    DateSetMonth(date, 13, false);
    EXPECT_EQ(date, 0.0);
    // One second after midnight still counts as having no time of day. The many years vary the
    // rounding of the fraction.
    for (int nYear = 1950; nYear < 2050; nYear++)
        ASSERT_FALSE(DateHasTimeOfDay(MakeDate(nYear, 3, 5, 0, 0, 1)));
    // The second is cut off and not rounded: 86399.7 gives 86399, as 86400 would belong to the
    // next day.
    EXPECT_EQ(DateGetSecondOfDay(MakeDate(2020, 1, 1, 23, 59, 59) + 0.7 / 86400), 86399);
}

// A date has the offset of today all year long, or half of the dates would come back an hour off.
TEST_F(DateTest, ReadsTheTextsItWritesInEveryZone)
{
    // One text lies in November and one in July, so each zone with summer time meets both halves
    // of the year. UTC comes last, which leaves the zone as the other tests need it.
    for (const char* pZone : {"Europe/Berlin", "America/New_York", "Australia/Lord_Howe", "UTC"})
    {
        setenv("TZ", pZone, 1);
        tzset();
        for (const wchar_t* pText : {L"Sun, 6 Nov 1994 08:49:37 GMT", L"Wed, 6 Jul 1994 08:49:37 GMT"})
        {
            KxDate date;
            EXPECT_TRUE(DateFromText(date, pText, false));
            // Reading turns the text into local time, so the way back to the same text leads
            // through UTC.
            DateToUTC(date);
            EXPECT_TRUE(DateToRFC1123(date) == pText) << pZone;
        }
    }
}

TEST_F(DateTest, ConvertsToOtherClocks)
{
    KxDate date;
    DateFromTimeT(date, 1709622489, 0, false);
    EXPECT_TRUE(Iso(date) == L"2024-03-05T07:08:09");
    EXPECT_EQ(DateToTimeT(date, 0, false), 1709622489);
    // Dates before 1970 give 0 and not a negative time.
    EXPECT_EQ(DateToTimeT(-5.0, 0, false), 0);
    uint64_t nFileTime;
    EXPECT_TRUE(DateToFileTime(date, nFileTime));
    // File times count steps of 100 nanoseconds from 1601, which is 11644473600 seconds before
    // 1970: (1709622489 + 11644473600) * 10000000.
    EXPECT_EQ(nFileTime, 133540960890000000u);
    EXPECT_NEAR(double(GetCurrentTimeT()), double(time(nullptr)), 1.5);
    // Both clocks agree only because the tests run in UTC.
    EXPECT_NEAR(GetCurrentDate(), GetCurrentLocalDate(), 1.5 / 86400);
}

TEST_F(DateTest, ComparesRanges)
{
    double dOverlap;
    // The result describes the first range as seen from the second. The overlap comes in seconds
    // although the ranges are in days, so the day from 2 to 3 gives 86400.
    EXPECT_EQ(CompareTimeRanges(5, 6, 1, 2, &dOverlap, 0), RANGE_AFTER);
    EXPECT_EQ(CompareTimeRanges(1, 2, 5, 6, &dOverlap, 0), RANGE_BEFORE);
    EXPECT_EQ(CompareTimeRanges(1, 6, 2, 3, &dOverlap, 0), RANGE_COVERS);
    EXPECT_EQ(dOverlap, 86400);
    EXPECT_EQ(CompareTimeRanges(2, 6, 1, 3, &dOverlap, 0), RANGE_OVERLAPS_END);
    EXPECT_EQ(CompareTimeRanges(1, 3, 2, 6, &dOverlap, 0), RANGE_ENDS_INSIDE);
    EXPECT_EQ(dOverlap, 86400);
}

TEST_F(DateTest, WritesAndReadsTexts)
{
    const KxDate date = MakeDate(2024, 3, 5, 7, 8, 9);
    const KxDate afternoon = MakeDate(1987, 11, 22, 13, 5);
    // The percent row shows that %% becomes one percent sign and an unknown %Q stays as it is,
    // which together gives "%%Q". With both NO flags only percent codes are replaced, and a date
    // of 0.0 gives the text passed for that case.
    const struct
    {
        KxDate m_date;
        const wchar_t* m_pFormat;
        unsigned m_nFlags;
        const wchar_t* m_pExpected;
    } CASES[] = {
        {date, L"yyyy-MM-dd HH:mm:ss", 0, L"2024-03-05 07:08:09"},
        {date, L"d MMMM \"year\" yy", ENGLISH_NAMES, L"5 March year 24"},
        {date, L"%Y%m%d %j %H%%%Q", 0, L"20240305 065 07%%Q"},
        {date, L"filename", 0, L"20240305-070809"},
        {afternoon, L"decade dayordinal dayname hh", ENGLISH_NAMES, L"1980's 22nd Sunday 01"},
        {afternoon, L"yyyy %Y year", NO_KEYWORDS | NO_PATTERN_LETTERS, L"yyyy 1987 year"},
        {0.0, L"yyyy", 0, L"never"},
    };
    for (const auto& test : CASES)
        EXPECT_TRUE(FormatDateText(test.m_date, test.m_pFormat, test.m_nFlags, L"never") == test.m_pExpected)
            << KxStringUTF8(FormatDateText(test.m_date, test.m_pFormat, test.m_nFlags, L"never")).GetText();

    EXPECT_TRUE(DateToRFC1123(MakeDate(1994, 11, 6, 8, 49, 37)) == L"Sun, 6 Nov 1994 08:49:37 GMT");
    KxDate read;
    EXPECT_TRUE(DateFromText(read, L"Sun, 06 Nov 1994 08:49:37 GMT", false));
    EXPECT_TRUE(Iso(read) == L"1994-11-06T08:49:37");
    EXPECT_FALSE(DateFromText(read, L"soon", false));
    EXPECT_TRUE(DateToCompactUTC(date) == L"20240305T070809Z");
    EXPECT_TRUE(DateToLocaleText(date, true, L"") == L"03/05/2024 07:08:09 am");
    // Three results in one number: 99 means 1999, 2024 stays, and 123 is no year and gives 0, so
    // 19990000 + 2024 + 0.
    EXPECT_EQ(ParseYearText(L"99") * 10000 + ParseYearText(L"2024") + ParseYearText(L"123"), 19992024);
}

TEST_F(DateTest, WritesSpans)
{
    // Style 2 rounds to whole minutes before it picks the unit: 3500 seconds are 58 minutes, 3570
    // round up to 60 and become "1 hour", and 3630 become 61 minutes.
    const struct
    {
        int64_t m_nSeconds;
        int m_nStyle;
        const wchar_t* m_pExpected;
    } CASES[] = {
        {65, 0, L"1:05"},          {3725, 0, L"1:02:05"},          {-65, 0, L"-1:05"},
        {90000, 0, L"25.0 hours"}, {200000, 1, L"2.3 days"},       {45, 1, L"45 seconds"},
        {3500, 2, L"58 minutes"},  {3570, 2, L"1 hour"},           {3630, 2, L"1 hour 1 minute"},
        {3900, 4, L"1 hour"},      {5400, 3, L"1.5 hours"},        {3600, 3, L"1 hour"},
        {20, 2, L"20 seconds"},    {3720, 5, L"1 hour 2 minutes"},
    };
    for (const auto& test : CASES)
        EXPECT_TRUE(FormatDuration(test.m_nSeconds, test.m_nStyle) == test.m_pExpected)
            << test.m_nSeconds << " in style " << test.m_nStyle;
    // Rounding must come before the split into minutes and seconds, or 119.7 seconds would be
    // written as 1:60.
    EXPECT_TRUE(FormatClockText(1, 0, false, 0, 119.7) == L"2:00");
    EXPECT_TRUE(FormatClockText(0, 1, true, 0, 3599.96) == L"01:00:00.0");
    EXPECT_EQ(ParseDurationText(L"1:02:03"), 3723);
    // An empty part is passed over and does not count as a place: 60 + 30.5 = 90.5, while an empty
    // minute field would give 3630.5.
    EXPECT_EQ(ParseDurationText(L"1::30.5"), 90.5);
    EXPECT_EQ(ParseDurationText(L""), 0);
}
