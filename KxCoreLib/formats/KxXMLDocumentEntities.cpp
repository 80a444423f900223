#include "KxCoreLib/formats/KxXMLDocument.h"

#include <cwchar>
#include <string_view>

namespace
{

struct Entity
{
    std::wstring_view name;
    wchar_t ch;
};
constexpr Entity ENTITIES[] = {{L"lt;", '<'}, {L"amp;", '&'}, {L"gt;", '>'}, {L"apos;", '\''}, {L"quot;", '"'}};

// The character of a reference whose text, after the '&', is given, and its length with the ';'. 0: it is none.
wchar_t ReadReference(std::wstring_view text, size_t& nLength)
{
    for (const Entity& entity : ENTITIES)
    {
        nLength = entity.name.size();
        if (text.substr(0, nLength) == entity.name)
            return entity.ch;
    }
    constexpr size_t LONGEST_NUMBER = 7;
    if (text.empty() || text[0] != '#')
        return 0;
    const bool bHex = text.size() > 1 && text[1] == 'x';
    const std::wstring_view number = text.substr(bHex ? 2 : 1, LONGEST_NUMBER + 1);
    const size_t nEnd = number.find(L';');
    if (nEnd == number.npos)
        return 0;
    nLength = (bHex ? 2 : 1) + nEnd + 1;
    KxString digits;
    digits.SetChars(number.data(), int(nEnd));
    const unsigned nValue = bHex ? digits.HexToInt() : unsigned(digits.ToInt());
    return nValue <= 0x10FFFF ? wchar_t(nValue) : 0;
}

}   // namespace

KxString KxXMLDocument::UnescapeText(const wchar_t* pText, int nLength)
{
    if (!pText)
        return KxString();
    std::wstring_view rest(pText, nLength < 0 ? wcslen(pText) : size_t(nLength));
    KxString text;
    text.SetChars(pText, int(rest.size()));
    if (rest.find(L'&') == rest.npos)
        return text;
    wchar_t* const pBuffer = text.GetNewBuffer(int(rest.size()));
    wchar_t* pOut = pBuffer;
    while (!rest.empty())
    {
        const size_t nPlain = std::min(rest.find(L'&'), rest.size());
        wmemcpy(pOut, rest.data(), nPlain);
        pOut += nPlain;
        rest.remove_prefix(nPlain);
        if (rest.empty())
            break;
        size_t nUsed = 0;
        const wchar_t ch = ReadReference(rest.substr(1), nUsed);
        *pOut++ = ch ? ch : L'&';
        rest.remove_prefix(ch ? nUsed + 1 : 1);
    }
    text.ReleaseBuffer(int(pOut - pBuffer));
    return text;
}
