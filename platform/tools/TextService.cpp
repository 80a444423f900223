#include "platform/tools/TextService.h"

#include "platform/text/FoldCase.h"

#include <algorithm>
#include <cwchar>
#include <cwctype>
#include <locale.h>
#include <string>
#include <string_view>

namespace
{

constexpr std::wstring_view ARTICLES[] = {L"The", L"A", L"An"};

std::wstring_view ToView(const wchar_t* pText, int nLength = -1)
{
    if (!pText)
        return {};
    return nLength < 0 ? std::wstring_view(pText) : std::wstring_view(pText, wcsnlen(pText, nLength));
}

bool StartsWithNoCase(std::wstring_view text, std::wstring_view start)
{
    return text.size() >= start.size() &&
           std::equal(start.begin(), start.end(), text.begin(),
                      [](wchar_t a, wchar_t b) { return a == b || FoldCase(a) == FoldCase(b); });
}

// The order of the user's language, whatever locale the program runs under, and the letters of all languages.
locale_t GetUserLocale()
{
    static const locale_t locale = []
    {
        const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        const locale_t user = newlocale(LC_COLLATE_MASK, "", letters);
        return user ? user : letters;
    }();
    return locale;
}

std::wstring ToLower(std::wstring_view text)
{
    std::wstring result(text);
    for (wchar_t& c : result)
        c = towlower_l(c, GetUserLocale());
    return result;
}

}   // namespace

void TextService::Transform(wchar_t* pText)
{
    if (!pText)
        return;
    const auto isUnwanted = [](wchar_t c) { return std::iswcntrl(c) && c != L'\t' && c != L'\r' && c != L'\n'; };
    *std::remove_if(pText, pText + std::wcslen(pText), isUnwanted) = 0;
}

int TextService::Compare(const wchar_t* pFirst, const wchar_t* pSecond, int nLength, int nOption)
{
    const std::wstring first(ToView(pFirst, nLength));
    const std::wstring second(ToView(pSecond, nLength));
    const int order = wcscoll_l(ToLower(first).c_str(), ToLower(second).c_str(), GetUserLocale());
    if (order != 0 || nOption != 0)
        return order;
    return first.compare(second);
}

int TextService::CompareEx(const wchar_t* pFirst, const wchar_t* pSecond, int nOption, int nLength)
{
    return Compare(pFirst, pSecond, nLength, nOption);
}

int TextService::CompareForSort(const wchar_t* pFirst, const wchar_t* pSecond, uint32_t, int nOption, int nLength)
{
    return Compare(pFirst, pSecond, nLength, nOption);
}

int TextService::Find(const wchar_t* pText, const wchar_t* pPattern, uint32_t)
{
    const std::wstring_view pattern = ToView(pPattern);
    // Callers go through long texts match by match, so the rest of the text is not measured each time.
    for (const wchar_t* p = pText; p; p = *p ? p + 1 : nullptr)
        if (StartsWithNoCase({p, wcsnlen(p, pattern.size())}, pattern))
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
        if (text.size() > ending.size() && StartsWithNoCase(text.substr(text.size() - ending.size()), ending))
            return static_cast<int>(ending.size());
    }
    return 0;
}
