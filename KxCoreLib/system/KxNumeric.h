#pragma once

#include <cstdint>

class KxString;

// Small numeric helpers of controls and animations. Fractions round half away from zero.

float WrapAngleRadians(float fAngle);   // into one turn
float WrapAngleDegrees(float fAngle);
int WrapAngleDegreesInt(int nAngle);

int GetRandomInt();   // 30 bits
int GetRandomInRange(int nLow, int nHigh);
float GetRandomFloat(float fMinimum, float fMaximum);   // never the maximum
bool RandomChance(int nPercent);
uint32_t GetProcessRandomNumber();   // odd, below 2^30, the same for the whole process

uint32_t ColorFromHexText(const KxString& text);   // "RRGGBB" to 0x00BBGGRR

int LerpInt(int nFrom, int nTo, double fPart);
double Lerp(double fFrom, double fTo, double fPart);

// Maps a value linearly from one range to another; outside the first it counts as its nearer end.
double MapValueToRange(double fValue, double fInMin, double fInMax, double fOutMin, double fOutMax);
int MapValueToRangeInt(int nValue, int nInMin, int nInMax, int nOutMin, int nOutMax);

// How many steps lead from a value into a range, or nNever.
int StepsToEnterRange(int nValue, int nStep, int nLow, int nHigh, int nNever);
// How many steps lead from a value in the range out of it: 0 when it is outside, nEndless for a step of 0.
int StepsWithinRange(int nValue, int nStep, int nLow, int nHigh, int nEndless);
// For n = 1, 2, 3, 4: one after the centre, one before it, two after it and so on, wrapped once into the range.
int GetAlternatingIndex(int nCenter, int n, int nLow, int nHigh);
