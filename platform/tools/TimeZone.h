/*
 * Declares date parsing, calendar names and the offset from UTC behind one interface; the class
 * has no fields.
 */
#pragma once

#include "interfaces/IKxTimeZone.h"

class TimeZone final : public IKxTimeZone
{
public:
    double ParseDate(const wchar_t* pText, bool bFlag) override;
    int CallSlot1(int) override { return 0; }
    int GetMonthFromName(const wchar_t* pText) override;
    /* The texts returned from here on belong to the caller, who frees them. */
    wchar_t* GetDayName(int nWeekday, bool bTranslated) override;
    wchar_t* GetShortDayName(int nWeekday, bool bTranslated) override;
    wchar_t* GetMonthName(int nMonth, bool bTranslated) override;
    wchar_t* GetShortMonthName(int nMonth, bool bTranslated) override;
    wchar_t* GetAmPm(int nHour, bool bTranslated) override;
    wchar_t* GetShortAmPm(int nHour, bool bTranslated) override;
    wchar_t* GetElapsedSuffix() override;
    /* Leaves all three untouched when the order cannot be told. */
    void GetDateOrder(int* pDay, int* pMonth, int* pYear) override;
    double GetOffset() override;
};
