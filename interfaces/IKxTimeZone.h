#pragma once

// Names and order of dates, and the offset of the zone. Date values count days. Returned texts come from the shared
// allocator and belong to the caller. bTranslated asks for the user's language, otherwise English.
class IKxTimeZone
{
public:
    virtual double ParseDate(const wchar_t* pText, bool bFlag) = 0;   // local time; 0.0 for what is no date
    virtual int CallSlot1(int nValue) = 0;
    virtual int GetMonthFromName(const wchar_t* pText) = 0;            // 1 to 12, or 0
    virtual wchar_t* GetDayName(int nWeekday, bool bTranslated) = 0;   // 1 = Sunday
    virtual wchar_t* GetShortDayName(int nWeekday, bool bTranslated) = 0;
    virtual wchar_t* GetMonthName(int nMonth, bool bTranslated) = 0;
    virtual wchar_t* GetShortMonthName(int nMonth, bool bTranslated) = 0;
    virtual wchar_t* GetAmPm(int nHour, bool bTranslated) = 0;
    virtual wchar_t* GetShortAmPm(int nHour, bool bTranslated) = 0;
    virtual wchar_t* GetElapsedSuffix() = 0;   // " ago"
    // The places 0 to 2 of day, month and year in a short date; left alone when the locale does not say.
    virtual void GetDateOrder(int* pDay, int* pMonth, int* pYear) = 0;
    virtual void Reserved11() {}
    virtual double GetOffset() = 0;   // of standard time from UTC, in days, positive east of Greenwich

protected:
    ~IKxTimeZone() = default;
};
