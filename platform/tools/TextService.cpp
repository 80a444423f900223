/*
 * Compares, searches and cleans texts by the rules of the user's locale. The comparing methods end
 * in Compare, which folds case, takes a fast path when the locale orders by letter codes and
 * otherwise hands lowered copies to the C library. Find and the prefix tests share the same
 * case-blind test of letters. Two methods measure an English article at the front or the end of a
 * title, and one offers accented forms of a letter in a block that the caller frees.
 */
#include "platform/tools/TextService.h"

#include "platform/text/FoldCase.h"
#include "platform/tools/SharedText.h"

#include <algorithm>
#include <cwchar>
#include <cwctype>
#include <langinfo.h>
#include <string>
#include <string_view>

namespace
{

constexpr std::wstring_view ARTICLES[] = {L"The", L"A", L"An"};

std::wstring_view ToView(const wchar_t* pText, int nLength = -1)
{
    if (!pText)
        return {};
    // wcsnlen stops at the zero or at the limit, so a text cut off by nLength needs no closing
    // zero.
    return nLength < 0 ? std::wstring_view(pText) : std::wstring_view(pText, wcsnlen(pText, size_t(nLength)));
}

bool IsSameLetter(wchar_t a, wchar_t b)
{
    return a == b || FoldCase(a) == FoldCase(b);
}

bool StartsWithNoCase(std::wstring_view text, std::wstring_view start)
{
    return text.size() >= start.size() && std::equal(start.begin(), start.end(), text.begin(), IsSameLetter);
}

// Whether the user's order is the one of the letters' numbers, which needs no tables.
bool IsOrderedByCode()
{
    // Asked once per process. "C.UTF-8" counts because of its "C." start.
    static const bool s_bByCode = []
    {
        const std::string_view name = nl_langinfo_l(NL_LOCALE_NAME(LC_COLLATE), GetUserLocale());
        return name == "C" || name == "POSIX" || name.starts_with("C.");
    }();
    return s_bByCode;
}

// A text in lower case, to be compared. Sorting makes millions of these, nearly all of them short.
class LowerText
{
public:
    explicit LowerText(std::wstring_view text)
    {
        // Up to 63 letters fit beside the closing zero; 64 or more go to the heap.
        if (text.size() >= std::size(m_short))
        {
            m_long.resize(text.size());
            m_pText = m_long.data();
        }
        std::transform(text.begin(), text.end(), m_pText, FoldCase);
        m_pText[text.size()] = 0;
    }
    // m_pText may point into the object itself, so a plain copy would still point at the old one's
    // letters.
    LowerText(const LowerText&) = delete;
    LowerText& operator=(const LowerText&) = delete;

    operator const wchar_t*() const { return m_pText; }

private:
    wchar_t m_short[64];
    std::wstring m_long;
    wchar_t* m_pText = m_short;
};

// Goes on to the first letters that differ.
int CompareByCode(const wchar_t* pFirst, const wchar_t* pSecond, int nLength)
{
    // A negative nLength is never reached, so a difference or a common zero ends the loop. "ab"
    // against "abc" stops at 0 against 'c' and gives -1.
    for (int n = 0; n != nLength; n++)
    {
        const wchar_t chFirst = FoldCase(pFirst[n]);
        const wchar_t chSecond = FoldCase(pSecond[n]);
        if (chFirst != chSecond)
            return chFirst < chSecond ? -1 : 1;
        if (chFirst == 0)
            break;
    }
    return 0;
}

}   // namespace

// Removes control characters in place, except tabs and line ends. The text can only shrink, so its
// buffer suffices.
void TextService::Transform(wchar_t* pText)
{
    if (!pText)
        return;
    const auto isUnwanted = [](wchar_t ch)
    { return iswcntrl_l(wint_t(ch), GetUserLocale()) && ch != L'\t' && ch != L'\r' && ch != L'\n'; };
    *std::remove_if(pText, pText + std::wcslen(pText), isUnwanted) = 0;
}

int TextService::Compare(const wchar_t* pFirst, const wchar_t* pSecond, int nLength, int nOption)
{
    pFirst = pFirst ? pFirst : L"";
    pSecond = pSecond ? pSecond : L"";
    // wcscoll_l knows no length limit, so the cut is made in the lowered copies, which live until
    // the whole expression is done.
    const int nOrder = IsOrderedByCode() ? CompareByCode(pFirst, pSecond, nLength)
                                         : wcscoll_l(LowerText(ToView(pFirst, nLength)),
                                                     LowerText(ToView(pSecond, nLength)), GetUserLocale());
    // With nOption 0 a tie is broken by the exact letters: "abc" against "ABC" compares 97 with 65
    // and gives a positive number. Another option leaves them equal.
    if (nOrder != 0 || nOption != 0)
        return nOrder;
    return ToView(pFirst, nLength).compare(ToView(pSecond, nLength));
}

// Takes option and length in the opposite order to Compare.
int TextService::CompareEx(const wchar_t* pFirst, const wchar_t* pSecond, int nOption, int nLength)
{
    return Compare(pFirst, pSecond, nLength, nOption);
}

int TextService::CompareForSort(const wchar_t* pFirst, const wchar_t* pSecond, uint32_t, int nOption, int nLength)
{
    return Compare(pFirst, pSecond, nLength, nOption);
}

int TextService::Find(const wchar_t* pText, const wchar_t* pPattern, uint32_t nMode)
{
    const std::wstring_view pattern = ToView(pPattern);
    const auto isWord = [](wchar_t ch) { return iswalnum_l(wint_t(ch), GetUserLocale()) != 0; };
    const auto isAllowed = [&](const wchar_t* p)
    {
        // In "cart art", "art" with KX_FIND_WORD_START fails at 1, where 'c' stands before it, and
        // is found at 5. The letter behind is read only after a match, so it is the closing zero
        // at the furthest.
        return (!(nMode & KX_FIND_WORD_START) || p == pText || !isWord(p[-1])) &&
               (!(nMode & KX_FIND_WORD_END) || !isWord(p[pattern.size()]));
    };
    // Folded once, as a cheap test before the full comparison. The loop visits the closing zero as
    // well, so an empty pattern is found even in an empty text.
    const wchar_t chFirst = pattern.empty() ? L'\0' : FoldCase(pattern.front());
    // The end of the text is a letter that no pattern has, so nothing needs to be measured.
    for (const wchar_t* p = pText; p; p = *p ? p + 1 : nullptr)
        if ((FoldCase(*p) == chFirst || pattern.empty()) &&
            std::equal(pattern.begin(), pattern.end(), p, IsSameLetter) && isAllowed(p))
            return static_cast<int>(p - pText);
    return -1;
}

int TextService::Matches(const wchar_t* pItemText, const wchar_t* pTyped)
{
    return StartsWithNoCase(ToView(pItemText), ToView(pTyped)) ? 1 : 0;
}

int TextService::GetLeadingWordLength(const wchar_t* pText)
{
    const std::wstring_view text = ToView(pText);
    // The blank counts too: "The Wall" gives 4. Something must follow it, so "The " gives 0.
    for (const std::wstring_view article : ARTICLES)
        if (text.size() > article.size() + 1 && text[article.size()] == L' ' && StartsWithNoCase(text, article))
            return static_cast<int>(article.size()) + 1;
    return 0;
}

int TextService::GetTrailingWordLength(const wchar_t* pText, int nLength)
{
    const std::wstring_view text = ToView(pText, nLength);
    for (const std::wstring_view article : ARTICLES)
    {
        const std::wstring ending = L", " + std::wstring(article);
        // "Wall, The" gives 5, the length of ", The"; the ending alone gives 0.
        if (text.size() > ending.size() && StartsWithNoCase(text.substr(text.size() - ending.size()), ending))
            return static_cast<int>(ending.size());
    }
    return 0;
}

// Takes an optional sign, then digits with at most one separator: "-3,5" passes, but "1,234.5"
// does not, as its first and last separators differ. An empty text or a lone sign passes too.
bool TextService::IsNumberStart(const wchar_t* pText)
{
    std::wstring_view text = pText;
    if (text.starts_with(L'-') || text.starts_with(L'+'))
        text.remove_prefix(1);
    const bool bOnlyNumber = text.find_first_not_of(L"0123456789.,") == std::wstring_view::npos;
    return bOnlyNumber && text.find_first_of(L".,") == text.find_last_of(L".,");
}

wchar_t* TextService::GetAlternatives(wchar_t letter)
{
    struct CForms
    {
        wchar_t letter;
        const wchar_t* pForms;
    };
    static constexpr CForms FORMS[] = {{L'a', L"\u00E0\u00E1\u00E2\u00E4\u00E3\u00E5\u00E6\u0101\u0103\u0105"},
                                       {L'c', L"\u00E7\u0107\u010D"},
                                       {L'd', L"\u00F0\u010F\u0111"},
                                       {L'e', L"\u00E8\u00E9\u00EA\u00EB\u0113\u0117\u0119\u011B"},
                                       {L'g', L"\u011F\u0123"},
                                       {L'i', L"\u00EC\u00ED\u00EE\u00EF\u012B\u012F\u0131"},
                                       {L'l', L"\u0142\u013A\u013E"},
                                       {L'n', L"\u00F1\u0144\u0148"},
                                       {L'o', L"\u00F2\u00F3\u00F4\u00F6\u00F5\u00F8\u0153\u014D\u0151"},
                                       {L'r', L"\u0155\u0159"},
                                       {L's', L"\u00DF\u015B\u0161\u015F"},
                                       {L't', L"\u00FE\u0165\u0163"},
                                       {L'u', L"\u00F9\u00FA\u00FB\u00FC\u016B\u016F\u0171"},
                                       {L'y', L"\u00FD\u00FF"},
                                       {L'z', L"\u017A\u017C\u017E"}};
    const auto bCapital = letter >= L'A' && letter <= L'Z';
    // The table holds small letters only. 'A' is 65 and 'a' is 97, hence the 32; the forms found
    // are then raised by the user's locale.
    for (const CForms& forms : FORMS)
        if (forms.letter == (bCapital ? letter + 32 : letter))
        {
            std::wstring result = forms.pForms;
            if (bCapital)
                std::transform(result.begin(), result.end(), result.begin(),
                               [](wchar_t chForm) { return wchar_t(towupper_l(wint_t(chForm), GetUserLocale())); });
            return CreateSharedText(result);
        }
    return nullptr;
}
