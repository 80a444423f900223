#include "KxCoreLib/system/KxTimeRange.h"

#include "KxCoreLib/formats/KxDateText.h"

#include <algorithm>

static void SetNumber(KxString& strNumber, double fValue)
{
    strNumber.SetDouble(unsigned(-1), false, 0, 0, fValue);
}

static void TimeToMilliseconds(KxString& strTime)
{
    if (strTime.FindChar(L':') >= 0)
        SetNumber(strTime, ParseDurationText(strTime) * 1000);
}

bool ParseTimeRange(const KxString& strText, KxString& strStart, KxString& strEnd, double fStartOffset,
                    double fMaximumLength)
{
    const bool bGiven = !strText.IsEmpty();
    if (bGiven)
    {
        const int nDash = strText.FindChar(L'-');
        if (nDash >= 0)
            strStart = strText.Left(nDash).Trim();
        strEnd = nDash >= 0 ? strText.MidToEnd(nDash + 1).Trim() : strText;
        TimeToMilliseconds(strStart);
        TimeToMilliseconds(strEnd);
    }
    if (fStartOffset > 0)
        SetNumber(strStart, fStartOffset + strStart.ToDouble());
    if (fMaximumLength > 0)
    {
        const double fLimit = std::max(strStart.ToDouble(), 0.0) + fMaximumLength;
        const double fEnd = strEnd.ToDouble();
        SetNumber(strEnd, fEnd > 0 && fEnd < fLimit ? fEnd : fLimit);
    }
    return bGiven;
}
