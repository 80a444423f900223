#pragma once

#include <cstdint>

// What Find may match.
enum KxTextFindMode : uint32_t
{
    KX_FIND_NO_CASE = 0x3,   // character by character, so that a match is as long as the pattern
    KX_FIND_WORD_START = 0x40000,
    KX_FIND_WORD_END = 0x80000,
};

// Locale-aware work on texts. Any thread may call it.
class IKxTextService
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Reserved2() {}
    virtual void Reserved3() {}
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual void Reserved6() {}
    virtual void Reserved7() {}
    virtual void Reserved8() {}
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    virtual void Reserved11() {}
    virtual void Transform(wchar_t* pText) = 0;   // in place, never longer
    virtual void Reserved13() {}
    virtual void Reserved14() {}
    virtual void Reserved15() {}
    virtual void Reserved16() {}
    // All three compares answer below 0, 0 or above 0; a length of -1 takes whole texts.
    virtual int Compare(const wchar_t* pFirst, const wchar_t* pSecond, int nLength, int nOption) = 0;
    virtual void Reserved18() {}
    virtual void Reserved19() {}
    virtual void Reserved20() {}
    virtual int CompareEx(const wchar_t* pFirst, const wchar_t* pSecond, int nOption, int nLength) = 0;
    virtual int CompareForSort(const wchar_t* pFirst, const wchar_t* pSecond, uint32_t nFlags, int nOption,
                               int nLength) = 0;
    virtual void Reserved23() {}
    virtual void Reserved24() {}
    // The index of the first match, or -1.
    virtual int Find(const wchar_t* pText, const wchar_t* pPattern, uint32_t nMode) = 0;
    virtual void Reserved26() {}
    virtual void Reserved27() {}
    virtual void Reserved28() {}
    virtual int Matches(const wchar_t* pItemText, const wchar_t* pTyped) = 0;   // not 0: the typed text fits the item
    virtual bool IsNumberStart(const wchar_t* pText) = 0;   // what can become a number while it is typed
    // The accented forms of a letter, one after the other: a block of the shared allocator, or null.
    virtual wchar_t* GetAlternatives(wchar_t letter) = 0;
    virtual void Reserved32() {}
    virtual void Reserved33() {}
    virtual void Reserved34() {}
    virtual void Reserved35() {}
    virtual void Reserved36() {}
    virtual void Reserved37() {}
    // "The Song" -> 4: a leading article with its separator, 0 without one.
    virtual int GetLeadingWordLength(const wchar_t* pText) = 0;
    // "Song, The" -> 5: a trailing article with the two characters before it, 0 without one.
    virtual int GetTrailingWordLength(const wchar_t* pText, int nLength) = 0;

protected:
    ~IKxTextService() = default;
};
