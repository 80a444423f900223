/*
 * Escapes and unescapes texts for URLs and markup, and decodes backslash escapes. The decoders
 * write into the buffer they read from, which works because a decoded character takes less room
 * than its escape. The encoders make the text longer, so they build a second one, and only once
 * they meet a character that needs it. URL decoding has a second pass, which joins the bytes of
 * multi-byte characters.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxDigits.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <algorithm>
#include <climits>
#include <cwchar>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

namespace
{

constexpr char UPPER_HEX_DIGITS[] = "0123456789ABCDEF";

// The name stands without '&' and ';'.
struct NamedEntity
{
    std::string_view name;
    wchar_t ch;
};

// Ascending by name. Blanks, dashes and the apostrophe of typographers become the plain ones.
constexpr NamedEntity ENTITIES[] = {
    {"AElig", 0xC6},  {"Aacute", 0xC1}, {"Acirc", 0xC2},  {"Agrave", 0xC0},   {"Aring", 0xC5},  {"Atilde", 0xC3},
    {"Auml", 0xC4},   {"Ccedil", 0xC7}, {"ETH", 0xD0},    {"Eacute", 0xC9},   {"Ecirc", 0xCA},  {"Egrave", 0xC8},
    {"Euml", 0xCB},   {"Iacute", 0xCD}, {"Icirc", 0xCE},  {"Igrave", 0xCC},   {"Iuml", 0xCF},   {"Ntilde", 0xD1},
    {"Oacute", 0xD3}, {"Ocirc", 0xD4},  {"Ograve", 0xD2}, {"Oslash", 0xD8},   {"Otilde", 0xD5}, {"Ouml", 0xD6},
    {"THORN", 0xDE},  {"Uacute", 0xDA}, {"Ucirc", 0xDB},  {"Ugrave", 0xD9},   {"Uuml", 0xDC},   {"Yacute", 0xDD},
    {"aacute", 0xE1}, {"acirc", 0xE2},  {"acute", 0xB4},  {"aelig", 0xE6},    {"agrave", 0xE0}, {"amp", 0x26},
    {"apos", 0x27},   {"aring", 0xE5},  {"atilde", 0xE3}, {"auml", 0xE4},     {"brvbar", 0xA6}, {"ccedil", 0xE7},
    {"cedil", 0xB8},  {"cent", 0xA2},   {"copy", 0xA9},   {"curren", 0xA4},   {"deg", 0xB0},    {"divide", 0xF7},
    {"eacute", 0xE9}, {"ecirc", 0xEA},  {"egrave", 0xE8}, {"eth", 0xF0},      {"euml", 0xEB},   {"frac12", 0xBD},
    {"frac14", 0xBC}, {"frac34", 0xBE}, {"gt", 0x3E},     {"hellip", 0x2026}, {"iacute", 0xED}, {"icirc", 0xEE},
    {"iexcl", 0xA1},  {"igrave", 0xEC}, {"iquest", 0xBF}, {"iuml", 0xEF},     {"laquo", 0xAB},  {"lt", 0x3C},
    {"macr", 0xAF},   {"mdash", 0x2D},  {"micro", 0xB5},  {"middot", 0xB7},   {"nbsp", 0x20},   {"ndash", 0x2D},
    {"not", 0xAC},    {"ntilde", 0xF1}, {"oacute", 0xF3}, {"ocirc", 0xF4},    {"ograve", 0xF2}, {"ordf", 0xAA},
    {"ordm", 0xBA},   {"oslash", 0xF8}, {"otilde", 0xF5}, {"ouml", 0xF6},     {"para", 0xB6},   {"plusmn", 0xB1},
    {"pound", 0xA3},  {"quot", 0x22},   {"raquo", 0xBB},  {"reg", 0xAE},      {"rsquo", 0x27},  {"sect", 0xA7},
    {"shy", 0xAD},    {"sup1", 0xB9},   {"sup2", 0xB2},   {"sup3", 0xB3},     {"szlig", 0xDF},  {"thorn", 0xFE},
    {"times", 0xD7},  {"uacute", 0xFA}, {"ucirc", 0xFB},  {"ugrave", 0xF9},   {"uml", 0xA8},    {"uuml", 0xFC},
    {"yacute", 0xFD}, {"yen", 0xA5},    {"yuml", 0xFF}};

// The character of "name" or "#number", else 0.
wchar_t GetEntityCharacter(const wchar_t* pText, int nLength)
{
    // Must be at least the length of the longest name in the table, or that name could not be
    // found.
    constexpr int LONGEST_NAME = 6;
    char aName[LONGEST_NAME];
    if (nLength > LONGEST_NAME)
        return 0;
    // No name holds a '?', so a character outside ASCII makes the search fail instead of being cut
    // to some letter.
    std::transform(pText, pText + nLength, aName, [](wchar_t ch) { return ch < 128 ? char(ch) : '?'; });
    const std::string_view name(aName, size_t(nLength));
    // The binary search relies on the table's order by character code, where capitals come before
    // small letters.
    const NamedEntity* pFound = std::lower_bound(std::begin(ENTITIES), std::end(ENTITIES), name,
                                                 [](const NamedEntity& e, std::string_view n) { return e.name < n; });
    return pFound != std::end(ENTITIES) && pFound->name == name ? pFound->ch : L'\0';
}

// "#65", "#x41", and without the mark numbers of two or three digits. 0 for anything that names no character.
wchar_t GetNumberedCharacter(const wchar_t* pText, int nLength)
{
    const wchar_t* const pEnd = pText + nLength;
    const bool bMark = *pText == '#';
    pText += bMark;
    // Setting bit 0x20 accepts 'X' as well as 'x'.
    const bool bHex = bMark && (*pText | 0x20) == 'x';
    pText += bHex;
    // Refuses "#" and "#x" without digits. Without the mark "65" is taken, but "6" and "6500" are
    // not.
    if (pText == pEnd || (!bMark && (nLength < 2 || nLength > 3)))
        return 0;
    unsigned nValue = 0;
    for (; pText < pEnd; pText++)
    {
        const unsigned nDigit = AsciiHexDigitValue(*pText);
        // One check for both bases: in a decimal number the digits A to F are refused too.
        if (nDigit >= (bHex ? 16 : 10))
            return 0;
        nValue = nValue * (bHex ? 16 : 10) + nDigit;
        // Checked after each digit, so that a long row of digits cannot overflow the value.
        if (nValue > 0x10FFFF)
            return 0;
    }
    return wchar_t(nValue);
}

// Decodes the reference whose '&' is at pText and moves past it; otherwise copies the '&' alone.
wchar_t DecodeReference(const wchar_t*& pText, const wchar_t* pEnd)
{
    const wchar_t* const pName = pText + 1;
    // A reference holds no second '&', so each character is looked at once.
    const wchar_t* const pStop = std::find_if(pName, pEnd, [](wchar_t ch) { return ch == ';' || ch == '&'; });
    pText = pName;
    // Without a ';' before the next '&', or with nothing between, this is no reference. pText is
    // already behind the '&', so the caller goes on with the next character.
    if (pStop == pEnd || *pStop != ';' || pStop == pName)
        return '&';
    const int nLength = int(pStop - pName);
    wchar_t ch = GetEntityCharacter(pName, nLength);
    if (!ch)
        ch = GetNumberedCharacter(pName, nLength);
    if (!ch)
        return '&';
    // Going on behind the ';' decodes just once: "&amp;lt;" becomes "&lt;" and not "<".
    pText = pStop + 1;
    return ch;
}

// What the character becomes in markup; null: it stays.
const wchar_t* GetMarkup(wchar_t ch, unsigned nFlags, wchar_t (&aNumber)[12])
{
    if (ch == '&')
        return L"&amp;";
    if (ch == '<')
        return L"&lt;";
    if (ch == '>')
        return L"&gt;";
    if (ch == '"')
        return nFlags & 8 ? L"&quot;" : nullptr;
    if (ch == '\'')
        return nFlags & 4 ? L"&apos;" : nullptr;
    // Tab, line feed and carriage return stay as they are, whatever the flags.
    if (unsigned(ch) >= 0x20 || ch == '\t' || ch == '\n' || ch == '\r' || !(nFlags & 16))
        return nullptr;
    // Character 1 is left out of this and gets its number, "&#x1;".
    if ((nFlags & 32) && ch != 1)
        return L"?";
    swprintf(aNumber, std::size(aNumber), L"&#x%x;", unsigned(ch));
    return aNumber;
}

// A decoded byte that is part of a multi-byte character, told apart from the characters that were there before.
constexpr unsigned BYTE_MARK = 0x80000000;

bool IsMarkedByte(wchar_t ch)
{
    return (unsigned(ch) & BYTE_MARK) != 0;
}

// Turns each run of marked bytes into the characters that it encodes; returns the new length.
int JoinMarkedBytes(wchar_t* pText, int nLength)
{
    wchar_t* const pEnd = pText + nLength;
    wchar_t* pOut = pText;
    for (const wchar_t* pNext = pText; pNext < pEnd;)
    {
        const wchar_t* const pRun = pNext;
        // The bytes of a character follow each other directly, so a run ends at the first
        // character without the mark.
        pNext = std::find_if_not(pRun, static_cast<const wchar_t*>(pEnd), IsMarkedByte);
        if (pNext == pRun)
        {
            *pOut++ = *pNext++;
            continue;
        }
        std::string bytes(size_t(pNext - pRun), 0);
        // The conversion to char drops the mark and leaves the byte. The copy is needed because
        // the decoded characters are written over the run.
        std::transform(pRun, pNext, bytes.begin(), [](wchar_t ch) { return char(ch); });
        UTF8ToWideWithLength(bytes.c_str(), int(bytes.size()), pOut, false);
        pOut += UTF8ToWideLength(bytes.c_str(), int(bytes.size()));
    }
    return int(pOut - pText);
}

// The value of the hexadecimal digits that end at pEnd, or -1 when one of them is none.
int ReadHexBefore(const wchar_t* pEnd, int nDigits)
{
    unsigned nValue = 0;
    for (const wchar_t* pText = pEnd - nDigits; pText < pEnd; pText++)
    {
        const unsigned nDigit = AsciiHexDigitValue(*pText);
        if (nDigit > 15)
            return -1;
        // Four bits for each digit: "4F" gives 4 << 4 | 15 = 79.
        nValue = nValue << 4 | nDigit;
    }
    return int(nValue);
}

}   // namespace

bool KxString::URLNeedsEscape(wchar_t ch, bool bKeepSlash)
{
    // Each range takes one comparison, as a character below its start wraps to a large unsigned
    // number. Setting bit 0x20 maps capitals to small letters.
    const bool bPlain = unsigned(ch - '0') < 10 || unsigned((ch | 0x20) - 'a') < 26 || ch == '-' || ch == '.' ||
                        ch == '_' || ch == '~' || (bKeepSlash && ch == '/');
    return !bPlain;
}

void KxString::AppendURLEscapedByte(uint8_t nByte, wchar_t chEscape)
{
    if (!URLNeedsEscape(nByte, false))
    {
        AppendChar(nByte);
        return;
    }
    // The high four bits come first: 0xE9 gives 'E' and '9'.
    const wchar_t aEscaped[] = {chEscape, UPPER_HEX_DIGITS[nByte >> 4], UPPER_HEX_DIGITS[nByte & 15]};
    Append(aEscaped, 3);
}

void KxString::URLEncode(wchar_t chEscape, bool bKeepSlash)
{
    const wchar_t* const pEnd = m_pText + GetLength();
    const auto needsEscape = [bKeepSlash](wchar_t ch) { return URLNeedsEscape(ch, bKeepSlash); };
    // A text with nothing to escape stays untouched; otherwise the part before pFirst is copied in
    // one go.
    const wchar_t* pFirst = std::find_if(static_cast<const wchar_t*>(m_pText), pEnd, needsEscape);
    if (pFirst == pEnd)
        return;
    KxString encoded;
    encoded.Append(m_pText, int(pFirst - m_pText));
    for (const wchar_t* pText = pFirst; pText < pEnd; pText++)
    {
        if (!needsEscape(*pText))
        {
            encoded.AppendChar(*pText);
            continue;
        }
        // One character takes up to 4 bytes in UTF-8, and the bytes are escaped one by one: U+00E9
        // is C3 A9 and becomes "%C3%A9" with '%' as the escape.
        char aBytes[4];
        const int nBytes = int(WideToUTF8Length(pText, false, 1));
        WideToUTF8(pText, aBytes, false, 1);
        for (int n = 0; n < nBytes; n++)
            encoded.AppendURLEscapedByte(uint8_t(aBytes[n]), chEscape);
    }
    *this = std::move(encoded);
}

KxString KxString::GetURLEncoded() const
{
    KxString copy(*this);
    copy.URLEncode('%', false);
    return copy;
}

void KxString::URLDecode(wchar_t chEscape, bool bNoDoubleDecoding, bool bPlusAsBlank)
{
    if (FindChar(chEscape) < 0 && !(bPlusAsBlank && FindChar('+') >= 0))
        return;
    const int nLength = GetLength();
    wchar_t* const pText = GetBuffer(nLength);
    int nOut = 0;
    int nReach = 0;   // characters before this one take part in no further match
    bool bMultiByte = false;
    for (int n = 0; n < nLength; n++)
    {
        // A '+' becomes a blank as it is copied, before escapes are matched, so the '+' that comes
        // from "%2B" stays.
        pText[nOut++] = bPlusAsBlank && pText[n] == '+' ? L' ' : pText[n];
        // The match is made at the end of the output, where a decoded '%' can begin another
        // escape: "%2541" becomes "%41" and then "A". With bNoDoubleDecoding nReach has moved
        // behind that '%', and "%41" stays.
        if (nOut - nReach < 3 || pText[nOut - 3] != chEscape)
            continue;
        const int nByte = ReadHexBefore(pText + nOut, 2);
        if (nByte < 0)
            continue;
        nOut -= 2;
        // Bytes from 0x80 on wait with their mark until the whole text is read, as their character
        // may need several of them.
        pText[nOut - 1] = wchar_t(nByte < 0x80 ? unsigned(nByte) : BYTE_MARK | unsigned(nByte));
        bMultiByte |= nByte >= 0x80;
        if (bNoDoubleDecoding)
            nReach = nOut;
    }
    ReleaseBuffer(bMultiByte ? JoinMarkedBytes(pText, nOut) : nOut);
}

KxString KxString::GetURLDecoded() const
{
    KxString copy(*this);
    copy.URLDecode();
    return copy;
}

void KxString::EncodeEntities(unsigned nFlags)
{
    const wchar_t* const pEnd = m_pText + GetLength();
    const wchar_t* pKept = m_pText;   // start of what is still to be copied
    wchar_t aNumber[12];
    KxString encoded;
    for (const wchar_t* pText = m_pText; pText < pEnd; pText++)
    {
        const wchar_t* pMarkup = GetMarkup(*pText, nFlags, aNumber);
        if (!pMarkup)
            continue;
        // An empty result means that this is the first replacement, since markup has been added
        // after any other. The buffer gets a tenth more than the text at once, to save growing,
        // and is released with length 0 for the appending.
        if (encoded.IsEmpty())
        {
            encoded.GetNewBuffer(int(std::min<int64_t>(GetLength() * int64_t(11) / 10, INT_MAX - 1)));
            encoded.ReleaseBuffer(0);
        }
        // The stretch since the last replacement goes in together with the markup: "a<b" adds
        // "a&lt;" here, and the "b" follows after the loop.
        encoded.Append4(pKept, int(pText - pKept), pMarkup, int(wcslen(pMarkup)), nullptr, 0, nullptr, 0, -1);
        pKept = pText + 1;
    }
    if (encoded.IsEmpty())
        return;
    encoded.Append(pKept, int(pEnd - pKept));
    *this = std::move(encoded);
}

void KxString::DecodeHTMLEntities()
{
    if (FindChar('&') < 0)
        return;
    const int nLength = GetLength();
    wchar_t* const pStart = GetBuffer(nLength);
    wchar_t* pOut = pStart;
    // A reference has at least three characters, '&', one more and ';', and yields one, so pOut
    // cannot overtake pText.
    for (const wchar_t *pText = pStart, *pEnd = pStart + nLength; pText < pEnd;)
        *pOut++ = *pText == '&' ? DecodeReference(pText, pEnd) : *pText++;
    ReleaseBuffer(int(pOut - pStart));
}

void KxString::DecodeBackslashEscapes(bool bUnicode, bool bHex)
{
    if (FindChar('\\') < 0)
        return;
    const int nLength = GetLength();
    wchar_t* const pText = GetBuffer(nLength);
    int nOut = 0;
    for (int n = 0; n < nLength; n++)
    {
        // Characters are copied one by one, and the end of the output is then checked for a
        // finished escape.
        pText[nOut++] = pText[n];
        int nValue = -1;
        int nReplaced = 4;
        if (bHex && nOut >= 4 && pText[nOut - 4] == '\\' && pText[nOut - 3] == 'x')
            nValue = ReadHexBefore(pText + nOut, 2);
        // Tried when no "\x" escape was found. The 'u' may be a capital, the 'x' above may not.
        if (nValue < 0 && bUnicode && nOut >= 6 && pText[nOut - 6] == '\\' && (pText[nOut - 5] | 0x20) == 'u')
        {
            nValue = ReadHexBefore(pText + nOut, 4);
            nReplaced = 6;
        }
        if (nValue < 0)
            continue;
        // All but one place of the escape are given back, and the last takes the character: "\x41"
        // frees three and leaves 'A'.
        nOut -= nReplaced - 1;
        pText[nOut - 1] = wchar_t(nValue);
    }
    // A character above U+FFFF is written as two four-digit escapes, so the halves can be joined
    // only after both are decoded.
    ReleaseBuffer(bUnicode ? JoinSurrogates(pText, nOut) : nOut);
}

bool KxString::MatchesPatternBeforeChecked(const void*, const wchar_t* pText, int nEnd, const unsigned* pPattern,
                                           int nCount)
{
    // With fewer than nCount characters before nEnd there is no match, and the comparison that
    // looks back is not called.
    return nEnd >= nCount && MatchesPatternBefore(pText, nEnd, pPattern, nCount);
}
