/*
 * Arithmetic for angles, random numbers, colours and ranges. The variants for degrees and whole
 * numbers convert their arguments, call the radian or floating-point function and convert or round
 * the result. Random values are built from 15-bit draws of a generator that each thread keeps,
 * except in GetProcessRandomNumber, which computes its number from the process id alone.
 */
#include "KxCoreLib/system/KxNumeric.h"

#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/text/KxString.h"

#include <algorithm>
#include <cmath>
#include <random>

static constexpr float TURN = 6.2831855f;

float WrapAngleRadians(float fAngle)
{
    // A negative angle gains one turn more than it holds whole turns: -90 degrees holds 0, gains 1
    // and becomes 270.
    if (fAngle >= 0)
        return fAngle - std::trunc(fAngle / TURN) * TURN;
    return fAngle + (std::trunc(-fAngle / TURN) + 1) * TURN;
}

float WrapAngleDegrees(float fAngle)
{
    return WrapAngleRadians(fAngle * TURN / 360) * 360 / TURN;
}

int WrapAngleDegreesInt(int nAngle)
{
    return int(std::round(WrapAngleDegrees(float(nAngle))));
}

// 15 bits. Each thread has its own sequence; the host's rand() is left alone.
static int GetRandomBits()
{
    thread_local std::minstd_rand generator(std::random_device{}());
    return int(generator() >> 8 & 0x7FFF);
}

int GetRandomInt()
{
    const int nHigh = GetRandomBits();
    // At most 32767 * 32768 + 32767, which still fits an int.
    return nHigh * 32768 + GetRandomBits();
}

int GetRandomInRange(int nLow, int nHigh)
{
    if (nHigh < nLow)
        return nLow;
    return int(nLow + GetRandomInt() % (int64_t(nHigh) - nLow + 1));
}

float GetRandomFloat(float fMinimum, float fMaximum)
{
    return fMinimum + float(GetRandomBits()) * (fMaximum - fMinimum) / 32768;
}

bool RandomChance(int nPercent)
{
    return GetRandomInt() % 100 < nPercent;
}

uint32_t GetProcessRandomNumber()
{
    uint32_t nState = uint32_t(GetCurrentProcessId());
    const auto next = [&nState]
    {
        nState = nState * 214013 + 2531011;
        return nState >> 16 & 0x7FFF;
    };
    // A statement of its own fixes which draw becomes the high half; inside one expression the
    // order of the two calls would be open.
    const uint32_t nHigh = next();
    return nHigh << 15 | next() | 1;
}

uint32_t ColorFromHexText(const KxString& text)
{
    const uint32_t nColor = text.HexToInt();
    // Green stays, red and blue change places: FF8040 becomes 0x4080FF.
    return (nColor & 0xFF00) + (nColor >> 16 & 0xFF) + ((nColor & 0xFF) << 16);
}

int LerpInt(int nFrom, int nTo, double fPart)
{
    return int(std::round(Lerp(nFrom, nTo, fPart)));
}

double Lerp(double fFrom, double fTo, double fPart)
{
    return fFrom + (fTo - fFrom) * fPart;
}

double MapValueToRange(double fValue, double fInMin, double fInMax, double fOutMin, double fOutMax)
{
    // An input range without width would divide by zero below.
    if (fInMax - fInMin == 0)
        return fOutMin;
    const double fInside = std::max(std::min(fValue, fInMax), fInMin);
    return fOutMin + (fInside - fInMin) * (fOutMax - fOutMin) / (fInMax - fInMin);
}

int MapValueToRangeInt(int nValue, int nInMin, int nInMax, int nOutMin, int nOutMax)
{
    return int(std::round(MapValueToRange(nValue, nInMin, nInMax, nOutMin, nOutMax)));
}

int StepsToEnterRange(int nValue, int nStep, int nLow, int nHigh, int nNever)
{
    if (nValue >= nLow && nValue <= nHigh)
        return 0;
    const int64_t nWay = int64_t(nValue < nLow ? nLow : nHigh) - nValue;
    if (nStep == 0 || (nWay > 0) != (nStep > 0))
        return nNever;
    // Rounds the division up in both directions: a way of 10 in steps of 3 gives 12 / 3 = 4, and
    // -10 in steps of -3 gives -12 / -3 = 4.
    return int((nWay + nStep + (nStep > 0 ? -1 : 1)) / nStep);
}

int StepsWithinRange(int nValue, int nStep, int nLow, int nHigh, int nEndless)
{
    if (nValue < nLow || nValue > nHigh)
        return 0;
    if (nStep == 0)
        return nEndless;
    // From 0 in steps of 3 with nHigh 10 this is 10 / 3 + 1 = 4: 3, 6 and 9 are still inside, 12
    // is not.
    return int((int64_t(nStep > 0 ? nHigh : nLow) - nValue) / nStep + 1);
}

int GetAlternatingIndex(int nCenter, int n, int nLow, int nHigh)
{
    const int nDistance = (n + 1) / 2;
    const int nIndex = n % 2 ? nCenter + nDistance : nCenter - nDistance;
    // In the range 0 to 4 around 3, n = 3 gives 5, which wraps to 0.
    if (nIndex > nHigh)
        return nIndex - nHigh - 1 + nLow;
    return nIndex < nLow ? nHigh + (nIndex - nLow) + 1 : nIndex;
}
