/*
 * Writes a date as text under a format string, read from left to right. At each position a quoted
 * literal, a keyword, a group of pattern letters or a percent directive is taken whole, and a
 * character that fits none of them is copied. Three tables map names to member functions, which
 * append to one output string. Some fields use the parts split once at construction, others pass
 * the date on to the text functions. FormatDateText answers for a date of 0 itself, without a
 * formatter.
 */
#include "KxCoreLib/formats/KxDate.h"
#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxFormat.h"
#include "interfaces/IKxTimeZone.h"

namespace
{
// Writes one date by one format. Each field of the tables below is a function of its own.
class CDateFormatter
{
public:
    CDateFormatter(KxDate date, KxString& out, unsigned nFlags)
        : m_date(date), m_out(out), m_nFlags(nFlags), m_bEnglish(nFlags & ENGLISH_NAMES)
    {
        DateToParts(m_parts, date, true);
    }

    // Each step consumes at least one character, which is what ends the loop. A new kind of field
    // must keep to that and must not step past the terminator.
    void Write(const wchar_t* pFormat)
    {
        while (*pFormat)
            pFormat = WriteNext(pFormat);
    }

private:
    using WriteField = void (CDateFormatter::*)();
    struct CField
    {
        const wchar_t* m_pName;
        WriteField m_pWrite;
    };
    static const CField KEYWORDS[];
    static const CField LETTERS[];
    static const CField DIRECTIVES[];

    const wchar_t* WriteNext(const wchar_t* pFormat)
    {
        if (*pFormat == L'"')
            return WriteLiteral(pFormat + 1);
        // Keywords come first, or the d of "date" would be taken as a pattern letter. With
        // NO_KEYWORDS set, "date" becomes the day number, an a, the short half of the day and an
        // e.
        const CField* pField = m_nFlags & NO_KEYWORDS ? nullptr : FindField(KEYWORDS, pFormat, true);
        if (!pField && !(m_nFlags & NO_PATTERN_LETTERS))
            pField = FindField(LETTERS, pFormat, false);
        if (!pField && !(m_nFlags & NO_PERCENT_DIRECTIVES))
            pField = FindField(DIRECTIVES, pFormat, false);
        // The letter after the percent sign is copied along with it, or the h of "%h" would turn
        // into the hour. A percent sign at the very end goes alone, so the position cannot pass
        // the terminator.
        if (!pField)
        {
            // An unknown directive stays whole.
            const int nLength = *pFormat == L'%' && pFormat[1] && !(m_nFlags & NO_PERCENT_DIRECTIVES) ? 2 : 1;
            m_out.Append(pFormat, nLength);
            return pFormat + nLength;
        }
        (this->*pField->m_pWrite)();
        return pFormat + wcslen(pField->m_pName);
    }

    // Two quotes in a row write one quote. A literal that is not closed runs to the end of the
    // format, and then there is no closing quote to skip.
    const wchar_t* WriteLiteral(const wchar_t* pText)
    {
        if (*pText == L'"')
        {
            m_out.AppendChar(L'"');
            return pText + 1;
        }
        const size_t nLength = wcscspn(pText, L"\"");
        m_out.Append(pText, int(nLength));
        return pText + nLength + (pText[nLength] ? 1 : 0);
    }

    // The first match wins, which is why the order inside a table matters. Both comparisons stop
    // at the format's terminator, so a name longer than the rest does not match.
    static const CField* FindField(const CField* pField, const wchar_t* pFormat, bool bIgnoreCase)
    {
        for (; pField->m_pName; pField++)
        {
            const size_t nLength = wcslen(pField->m_pName);
            if (bIgnoreCase ? CompareNoCaseN(pFormat, pField->m_pName, int(nLength)) == 0
                            : wcsncmp(pFormat, pField->m_pName, nLength) == 0)
                return pField;
        }
        return nullptr;
    }

    // The digits are a template argument because a table row holds a plain member pointer without
    // arguments: "dd" and "d" become two functions, Day<2> and Day<0>.
    template <int nMinDigits>
    void Number(int nValue, unsigned nFlags = 0)
    {
        m_out += KxString(nValue, nMinDigits, 10, int(nFlags));
    }
    int GetYear() const { return m_parts.m_tm.tm_year + 1900; }
    // The shift by 11 makes 0 and 12 both give 12, while 13 gives (13 + 11) % 12 + 1 = 1.
    int GetHour12() const { return (m_parts.m_tm.tm_hour + 11) % 12 + 1; }
    // Whole seconds, cut toward zero; a date in the future gives a negative span.
    int64_t GetElapsed() const { return int64_t(GetDaysSinceDate(m_date) * 86400); }

    template <int nMinDigits>
    void Year()
    {
        Number<nMinDigits>(GetYear());
    }
    // Cuts the year's digits from the right: 2007 gives 07 for "yy" and 7 for "y".
    template <int nChars>
    void YearEnd()
    {
        m_out += KxString::FromInt(GetYear()).Right(nChars);
    }
    void YearOfCentury() { Number<2>(GetYear() % 100); }
    void Decade()
    {
        // Integer division drops the last digit, so 1987 gives 1980's.
        if (GetYear() > 0)
            m_out.AppendFormat(L"%d's", GetYear() / 10 * 10);
    }
    template <bool bAbbreviated>
    void MonthName()
    {
        m_out += DateGetMonthName(m_date, bAbbreviated, m_bEnglish, false);
    }
    template <int nMinDigits>
    void Month()
    {
        Number<nMinDigits>(m_parts.m_tm.tm_mon + 1);
    }
    template <bool bAbbreviated>
    void DayName()
    {
        m_out += DateGetDayName(m_date, bAbbreviated, m_bEnglish);
    }
    // Empty for a date that is a year alone, unlike Day, which writes the number in any case.
    void DayText() { m_out += DateGetDayText(m_date); }
    void DayOrdinal() { Number<0>(m_parts.m_tm.tm_mday, KxString::ORDINAL_SUFFIX); }
    template <int nMinDigits>
    void Day()
    {
        Number<nMinDigits>(m_parts.m_tm.tm_mday);
    }
    void DayOfYear() { Number<3>(m_parts.m_bValid ? m_parts.m_tm.tm_yday : -1); }
    void Weekday() { Number<0>(m_parts.m_bValid ? m_parts.m_tm.tm_wday : -2); }
    template <bool bMondayFirst>
    void Week()
    {
        Number<2>(GetWeekOfYear(m_date, bMondayFirst));
    }
    template <int nMinDigits>
    void Hour()
    {
        Number<nMinDigits>(m_parts.m_tm.tm_hour);
    }
    template <int nMinDigits>
    void Hour12()
    {
        Number<nMinDigits>(GetHour12());
    }
    template <int nMinDigits>
    void Minute()
    {
        Number<nMinDigits>(m_parts.m_tm.tm_min);
    }
    template <int nMinDigits>
    void Second()
    {
        Number<nMinDigits>(m_parts.m_tm.tm_sec);
    }
    template <bool bAbbreviated>
    void AmPm()
    {
        m_out += DateGetAmPm(m_date, bAbbreviated, m_bEnglish);
    }
    void FileName()
    {
        const tm& fields = m_parts.m_tm;
        m_out.AppendFormat20(L"%04d%02d%02d-%02d%02d%02d", GetYear(), fields.tm_mon + 1, fields.tm_mday, fields.tm_hour,
                             fields.tm_min, fields.tm_sec);
    }
    void Elapsed() { m_out += FormatDuration(GetElapsed(), 0); }
    void ElapsedAgo()
    {
        Elapsed();
        if (IKxTimeZone* pTimeZone = KxTools::GetTimeZone())
            m_out += TakeDllText(pTimeZone->GetElapsedSuffix());
    }
    template <bool bWithTime>
    void ShortDate()
    {
        // DateToShortText comes back to this class through FormatDateText, with a formatter of its
        // own. Its formats hold just pattern letters and spaces, so the nesting ends there.
        m_out += DateToShortText(m_date, bWithTime);
    }
    template <bool bWithTime>
    void LocaleDate()
    {
        m_out += DateToLocaleText(m_date, bWithTime, L"");
    }
    void Time() { m_out += DateToTimeText(m_date, true, -1); }
    void Percent() { m_out.AppendChar(L'%'); }

    KxDate m_date;
    KxString& m_out;
    unsigned m_nFlags;
    bool m_bEnglish;
    KxDateParts m_parts;
};

// In each table a longer name stands before one that begins it.
const CDateFormatter::CField CDateFormatter::KEYWORDS[] = {
    {L"year", &CDateFormatter::Year<0>},
    {L"month", &CDateFormatter::MonthName<false>},
    {L"dayordinal", &CDateFormatter::DayOrdinal},
    {L"dayname", &CDateFormatter::DayName<false>},
    {L"day", &CDateFormatter::DayText},
    {L"hour", &CDateFormatter::Hour<0>},
    {L"minute", &CDateFormatter::Minute<0>},
    {L"second", &CDateFormatter::Second<0>},
    {L"filename", &CDateFormatter::FileName},
    {L"elapsedago", &CDateFormatter::ElapsedAgo},
    {L"elapsed", &CDateFormatter::Elapsed},
    {L"shortdatetime", &CDateFormatter::ShortDate<true>},
    {L"shortdate", &CDateFormatter::ShortDate<false>},
    {L"datetime", &CDateFormatter::LocaleDate<true>},
    {L"date", &CDateFormatter::LocaleDate<false>},
    {L"time", &CDateFormatter::Time},
    {L"decade", &CDateFormatter::Decade},
    {nullptr, nullptr},
};

// Case matters here: M is the month and m the minute, HH runs to 23 and hh to 12.
const CDateFormatter::CField CDateFormatter::LETTERS[] = {
    {L"dddd", &CDateFormatter::DayName<false>},
    {L"ddd", &CDateFormatter::DayName<true>},
    {L"dd", &CDateFormatter::Day<2>},
    {L"d", &CDateFormatter::Day<0>},
    {L"MMMM", &CDateFormatter::MonthName<false>},
    {L"MMM", &CDateFormatter::MonthName<true>},
    {L"MM", &CDateFormatter::Month<2>},
    {L"M", &CDateFormatter::Month<0>},
    {L"yyyy", &CDateFormatter::Year<0>},
    {L"yy", &CDateFormatter::YearEnd<2>},
    {L"y", &CDateFormatter::YearEnd<1>},
    {L"hh", &CDateFormatter::Hour12<2>},
    {L"h", &CDateFormatter::Hour12<0>},
    {L"HH", &CDateFormatter::Hour<2>},
    {L"H", &CDateFormatter::Hour<0>},
    {L"mm", &CDateFormatter::Minute<2>},
    {L"m", &CDateFormatter::Minute<0>},
    {L"ss", &CDateFormatter::Second<2>},
    {L"s", &CDateFormatter::Second<0>},
    {L"tt", &CDateFormatter::AmPm<false>},
    {L"t", &CDateFormatter::AmPm<true>},
    {nullptr, nullptr},
};

// Year<4> pads where "yyyy" does not: the year 800 gives 0800 for "%Y" and 800 for "yyyy".
const CDateFormatter::CField CDateFormatter::DIRECTIVES[] = {
    {L"%%", &CDateFormatter::Percent},           {L"%A", &CDateFormatter::DayName<false>},
    {L"%a", &CDateFormatter::DayName<true>},     {L"%B", &CDateFormatter::MonthName<false>},
    {L"%b", &CDateFormatter::MonthName<true>},   {L"%H", &CDateFormatter::Hour<2>},
    {L"%I", &CDateFormatter::Hour12<2>},         {L"%M", &CDateFormatter::Minute<2>},
    {L"%S", &CDateFormatter::Second<2>},         {L"%U", &CDateFormatter::Week<false>},
    {L"%W", &CDateFormatter::Week<true>},        {L"%X", &CDateFormatter::Time},
    {L"%Y", &CDateFormatter::Year<4>},           {L"%c", &CDateFormatter::LocaleDate<true>},
    {L"%x", &CDateFormatter::LocaleDate<false>}, {L"%d", &CDateFormatter::Day<2>},
    {L"%j", &CDateFormatter::DayOfYear},         {L"%m", &CDateFormatter::Month<2>},
    {L"%p", &CDateFormatter::AmPm<false>},       {L"%w", &CDateFormatter::Weekday},
    {L"%y", &CDateFormatter::YearOfCentury},     {nullptr, nullptr},
};
}   // namespace

void FormatDate(KxDate date, KxString& out, const KxString& format, unsigned nFlags, const KxString& noDateText)
{
    // The text is built apart and assigned at the end, so out may be the same string as format or
    // noDateText.
    out = FormatDateText(date, format, nFlags, noDateText);
}

KxString FormatDateText(KxDate date, const KxString& format, unsigned nFlags, const KxString& noDateText)
{
    if (date == 0.0)
        return noDateText;
    KxString text;
    CDateFormatter(date, text, nFlags).Write(format);
    return text;
}
