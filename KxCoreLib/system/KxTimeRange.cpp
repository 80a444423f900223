/*
 * Splits a range at its first dash, turns parts with a colon into milliseconds, then applies the
 * offset before the length limit, which therefore counts from the shifted start.
 */
#include "KxCoreLib/system/KxTimeRange.h"

#include "KxCoreLib/formats/KxDateText.h"

#include <algorithm>

static void SetNumber(KxString& number, double fValue)
{
    number.SetDouble(unsigned(-1), false, 0, 0, fValue);
}

static void TimeToMilliseconds(KxString& time)
{
    if (time.FindChar(L':') >= 0)
        SetNumber(time, ParseDurationText(time) * 1000);
}

bool ParseTimeRange(const KxString& text, KxString& start, KxString& end, double fStartOffset, double fMaximumLength)
{
    const bool bGiven = !text.IsEmpty();
    if (bGiven)
    {
        const int nDash = text.FindChar(L'-');
        if (nDash >= 0)
            start = text.Left(nDash).Trim();
        end = nDash >= 0 ? text.MidToEnd(nDash + 1).Trim() : text;
        TimeToMilliseconds(start);
        TimeToMilliseconds(end);
    }
    if (fStartOffset > 0)
        SetNumber(start, fStartOffset + start.ToDouble());
    if (fMaximumLength > 0)
    {
        const double fLimit = std::max(start.ToDouble(), 0.0) + fMaximumLength;
        const double fEnd = end.ToDouble();
        // An end that reads as 0 or less counts as open and becomes the limit. For "1:30-2:00"
        // with a maximum of 10000, the start is 90000 and the end drops from 120000 to 100000.
        SetNumber(end, fEnd > 0 && fEnd < fLimit ? fEnd : fLimit);
    }
    return bGiven;
}
