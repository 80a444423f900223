/*
 * Writes spans of seconds as clock text or in words, and reads clock text back into seconds.
 * FormatDuration picks the form by style and hands the work to the clock writer or to the helpers
 * that add a noun or translate a pattern. Reading goes through ParseDurationText, whose value
 * ParseDurationSeconds fits into an int.
 */
#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/text/KxTranslatedText.h"

#include <algorithm>
#include <cmath>

namespace
{
KxString CountText(int64_t nCount, const wchar_t* pNoun)
{
    return FormatCountText(nCount, pNoun, L"s", false);
}

KxString FormatTranslated(const wchar_t* pFormat, const KxFormatArg& value)
{
    return FormatString(Translate(pFormat), value);
}

// "2.3 days": the largest unit that the span holds twice, years and minutes once.
KxString FormatRounded(int64_t nSeconds)
{
    const double dSeconds = double(nSeconds);
    // Each threshold is one second below the first value it lets in, so 172800 already gives "2.0
    // days", while 100000 stays at "27.8 hours". Negative spans fall through to seconds.
    if (nSeconds > 31535999)
        return FormatTranslated(L"%.2f years", dSeconds / 31536000);
    if (nSeconds > 172799)
        return FormatTranslated(L"%.1f days", dSeconds / 86400);
    if (nSeconds > 7199)
        return FormatTranslated(L"%.1f hours", dSeconds / 3600);
    if (nSeconds > 59)
        return FormatTranslated(L"%.0f minutes", dSeconds / 60);
    return FormatTranslated(L"%d seconds", nSeconds);
}

// Minutes are shown from nMinutesFrom up; 60 hides them, since the callers pass a remainder below
// 60.
KxString HoursAndMinutes(int64_t nHours, int64_t nMinutes, int64_t nMinutesFrom)
{
    KxString text = CountText(nHours, L"hour");
    if (nMinutes >= nMinutesFrom)
        text += L" " + CountText(nMinutes, L"minute");
    return text;
}

// The larger of minutes and seconds that is not 0.
KxString MinutesOrSeconds(int64_t nMinutes, int64_t nSeconds)
{
    return nMinutes > 0 ? CountText(nMinutes, L"minute") : CountText(nSeconds, L"second");
}
}   // namespace

KxString FormatClockText(int nHoursFrom, int nDecimals, bool bPadHours, unsigned nFlags, double dSeconds)
{
    double dLeft = std::fabs(dSeconds);
    if (nDecimals >= 0 && nDecimals <= 9)
    {
        // Rounded before the split, or 119.7 would show 60 seconds.
        const double dScale = std::pow(10, nDecimals);
        dLeft = std::floor(dLeft * dScale + 0.5) / dScale;
    }
    int64_t nWhole = int64_t(std::min(dLeft, 9e18));
    // The sign depends on the rounded value, so -0.4 without decimals gives 0:00 and not -0:00.
    const wchar_t* pSign = dSeconds < 0 && nWhole > 0 ? L"-" : L"";
    KxString hours;
    // A negative nHoursFrom turns hours off: 3723 gives 1:02:03 from 1, but 62:03 with -1.
    if (nHoursFrom >= 0 && nWhole / 3600 >= nHoursFrom)
    {
        hours.Format(bPadHours ? L"%02d:" : L"%d:", nWhole / 3600);
        dLeft -= double(nWhole / 3600 * 3600);
        nWhole %= 3600;
    }
    const int64_t nMinutes = nWhole / 60;
    KxString seconds;
    seconds.SetDouble(unsigned(nDecimals), nDecimals != -1, 2, nFlags, dLeft - double(nMinutes * 60));
    return FormatString(hours.IsEmpty() ? L"%s%s%d:%s" : L"%s%s%02d:%s", pSign, hours, nMinutes, seconds);
}

KxString FormatClockTextSeconds(int64_t nSeconds, int nHoursFrom, bool bPadHours)
{
    return FormatClockText(nHoursFrom, 0, bPadHours, 0, double(nSeconds));
}

KxString FormatDuration(int64_t nSeconds, int nStyle)
{
    if (nStyle < 1 || nStyle > 5)
        return nSeconds < 86400 ? FormatClockTextSeconds(nSeconds, 1, false) : FormatRounded(nSeconds);
    if (nStyle == 1)
        return FormatRounded(nSeconds);
    if (nStyle == 5)
    {
        // Style 5 cuts to whole minutes where styles 2 to 4 round: 3599 is "59 minutes" here and
        // "1 hour" there.
        const int64_t nMinutes = nSeconds / 60;
        return nSeconds < 3600 ? MinutesOrSeconds(nMinutes, nSeconds)
                               : HoursAndMinutes(nMinutes / 60, nMinutes % 60, 1);
    }
    if (nSeconds < 0)
        return CountText(nSeconds, L"second");
    const int64_t nMinutes = (nSeconds + 30) / 60;
    const int64_t nRest = nMinutes % 60;
    if (nMinutes < 60)
        return MinutesOrSeconds(nMinutes, nSeconds);
    // Style 3 uses a decimal from 4 minutes past the hour on: 90 minutes give "1.5 hours", 63 give
    // "1 hour".
    if (nStyle == 3 && double(nRest) / 60.0 > 0.05)
        return FormatTranslated(L"%.1f hours", double(nMinutes) / 60);
    // Style 2 shows minutes from 1, style 4 from 6.
    return HoursAndMinutes(nMinutes / 60, nRest, nStyle == 2 ? 1 : nStyle == 4 ? 6 : 60);
}

double ParseDurationText(const wchar_t* pText)
{
    KxStringArray pieces;
    pieces.Split(pText, L":");
    pieces.RemoveEmpty();
    double dSeconds = 0;
    // "1:02:03" runs through 1 and 62 to 3723. Empty pieces are gone by now, so ":30" is 30
    // seconds, and pieces after the third are ignored.
    for (int n = 0; n < std::min(pieces.GetCount(), 3); n++)
        dSeconds = dSeconds * 60 + pieces[n].ToDouble();
    return dSeconds;
}

int ParseDurationSeconds(const wchar_t* pText)
{
    // Clamped before the conversion, so the rounded value fits an int.
    return int(std::lround(std::clamp(ParseDurationText(pText), -2147483647.0, 2147483647.0)));
}
