/*
 * Turns a text with font tags into UTF-8 and pango attributes that refer to it by byte positions.
 * The text is first cut into tokens and the tags are paired, since only a closing tag shows
 * whether an opening one counts. A second walk appends the text and notes where each pair begins;
 * the attributes are made when the closing tag comes, because their end is the end of the text at
 * that moment. Tags without a partner go the way of ordinary text.
 */
#include "platform/image/Markup.h"

#include "interfaces/IKxImage.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace
{

constexpr std::wstring_view CLOSING_TAG = L"</font>";
constexpr double SMALLEST_SIZE = 0.1;   // as a factor, however the tags are nested
constexpr double LARGEST_SIZE = 10;

struct FontTag
{
    double m_fSize = 0;   // as a factor; 0: as around it
    std::optional<uint32_t> m_nColor;
    std::optional<uint32_t> m_nBackground;
};

// An opening tag, a closing tag or a stretch of text; m_tag is set only for the first.
struct Token
{
    std::wstring_view m_source;
    std::optional<FontTag> m_tag;   // an opening tag
    size_t m_nPartner = 0;          // of a tag: where its other half is; 0 without one
    size_t m_nStart = 0;            // of a tag that is read: where its text begins in the result
    double m_fFactor = 1;           // of such a tag: the size of its text
};

bool Skip(std::wstring_view& text, std::wstring_view expected)
{
    if (!text.starts_with(expected))
        return false;
    text.remove_prefix(expected.size());
    return true;
}

// The digits in front, in the given base.
std::optional<uint32_t> ReadNumber(std::wstring_view& text, int nBase)
{
    const std::wstring_view digits = text.substr(0, text.find_first_not_of(L"0123456789ABCDEFabcdef"));
    const std::string narrow(digits.begin(), digits.end());
    uint32_t nNumber = 0;
    const auto [pEnd, error] = std::from_chars(narrow.data(), narrow.data() + narrow.size(), nNumber, nBase);
    // Without a digit, or above 32 bits, nothing is taken. In base 10 the parsing stops at a
    // letter, so "12A" gives 12 and leaves the "A", on which the caller then fails.
    if (error != std::errc())
        return std::nullopt;
    text.remove_prefix(size_t(pEnd - narrow.data()));
    return nNumber;
}

// One attribute with the blank before it. Nothing is taken where it is none of ours.
bool ReadAttribute(std::wstring_view& text, FontTag& tag)
{
    std::wstring_view rest = text;
    const bool bSize = Skip(rest, L" size=\"");
    const bool bBackground = !bSize && Skip(rest, L" bgcolor=\"#");
    if (!bSize && !bBackground && !Skip(rest, L" color=\"#"))
        return false;
    const std::optional<uint32_t> number = ReadNumber(rest, bSize ? 10 : 16);
    if (!number || !Skip(rest, bSize ? L"%\"" : L"\""))
        return false;
    // 150 becomes 1.5 and 5000 becomes 10. Even 0 becomes 0.1, which keeps 0 free for a tag that
    // gives no size.
    if (bSize)
        tag.m_fSize = std::clamp(*number / 100.0, SMALLEST_SIZE, LARGEST_SIZE);
    else
        (bBackground ? tag.m_nBackground : tag.m_nColor) = *number;
    text = rest;
    return true;
}

std::optional<FontTag> ReadFontTag(std::wstring_view& text)
{
    std::wstring_view rest = text;
    FontTag tag;
    if (!Skip(rest, L"<font") || !ReadAttribute(rest, tag))
        return std::nullopt;
    while (ReadAttribute(rest, tag))
    {
    }
    if (!Skip(rest, L">"))
        return std::nullopt;
    text = rest;
    return tag;
}

// Pairs tags with a stack: a closing tag belongs to the last opening one still open. Openings left
// over at the end, and closings that found none, keep partner 0.
std::vector<Token> Tokenize(std::wstring_view text)
{
    std::vector<Token> tokens(1);   // position 0 means "no partner", so nothing lies there
    std::vector<size_t> open;
    while (!text.empty())
    {
        Token token;
        std::wstring_view rest = text;
        token.m_tag = ReadFontTag(rest);
        if (token.m_tag)
            open.push_back(tokens.size());
        else if (Skip(rest, CLOSING_TAG) && !open.empty())
        {
            token.m_nPartner = open.back();
            tokens[open.back()].m_nPartner = tokens.size();
            open.pop_back();
        }
        else if (rest.size() == text.size())
            rest.remove_prefix(std::min(text.find(L'<', 1), text.size()));
        // The search from 1 takes a "<" that begins no tag along with the text after it, so each
        // round takes at least one character and the loop ends.
        token.m_source = text.substr(0, text.size() - rest.size());
        tokens.push_back(token);
        text = rest;
    }
    return tokens;
}

PangoAttribute* MakeColor(PangoAttribute* (*make)(guint16, guint16, guint16), uint32_t nRGB)
{
    // Times 0x101 fills 16 bits evenly: 0x80 becomes 0x8080 and 0xFF becomes 0xFFFF.
    const auto channel = [&](int nShift) { return guint16((nRGB >> nShift & 0xFF) * 0x101); };
    return make(channel(16), channel(8), channel(0));
}

// Tags end from the inside out, so that the inner ones win.
void AddTag(ShownText& result, const Token& open, double fFontSize)
{
    if (open.m_tag->m_fSize > 0)
        result.Add(pango_attr_size_new_absolute(int(fFontSize * open.m_fFactor * PANGO_SCALE)), open.m_nStart);
    if (open.m_tag->m_nColor)
        result.Add(MakeColor(pango_attr_foreground_new, *open.m_tag->m_nColor), open.m_nStart);
    if (open.m_tag->m_nBackground)
        result.Add(MakeColor(pango_attr_background_new, *open.m_tag->m_nBackground), open.m_nStart);
    result.m_bHasSizes |= open.m_tag->m_fSize > 0;
    result.m_bHasColors |= open.m_tag->m_nColor || open.m_tag->m_nBackground;
}

// "&" marks the character after it, "&&" is one "&".
void AppendWithMnemonics(ShownText& result, std::wstring_view text)
{
    while (!text.empty())
    {
        const size_t nPlain = std::min(text.find(L'&'), text.size());
        result.m_text += ToUTF8(text.substr(0, nPlain));
        text.remove_prefix(nPlain);
        if (text.empty())
            return;
        const size_t nStart = result.m_text.size();
        // "&File" gives "File" with the range 0 to 1. A lone "&" at the end adds nothing here and
        // leaves an empty range, which underlines nothing.
        result.m_text += ToUTF8(text.substr(1, 1));
        if (!text.starts_with(L"&&"))
            result.m_underlined.emplace_back(int(nStart), int(result.m_text.size()));
        text.remove_prefix(std::min<size_t>(2, text.size()));
    }
}

void Append(ShownText& result, std::wstring_view text, uint32_t nFormat)
{
    if (nFormat & KX_TEXT_MNEMONICS)
        AppendWithMnemonics(result, text);
    else
        result.m_text += ToUTF8(text);
}

}   // namespace

// Takes over pAttribute; call it before any text is appended that it should not cover.
void ShownText::Add(PangoAttribute* pAttribute, size_t nStart)
{
    if (!m_pAttributes)
        m_pAttributes = pango_attr_list_new();
    pAttribute->start_index = guint(nStart);
    pAttribute->end_index = guint(m_text.size());
    // Goes before those with the same start because pango lets the later one in the list win.
    pango_attr_list_insert_before(m_pAttributes, pAttribute);
}

void ReadShownText(std::wstring_view text, uint32_t nFormat, double fFontSize, ShownText& result)
{
    // Without a closing tag no opening one can have a partner, so the text needs no tokens.
    if (nFormat & KX_TEXT_PLAIN || text.find(CLOSING_TAG) == text.npos)
        return Append(result, text, nFormat);

    std::vector<Token> tokens = Tokenize(text);
    // The factors of the pairs around the current place: 200% inside 300% gives 6, and 500% inside
    // that is held at 10. Pairs nest, so each pop meets its own push and the 1 stays.
    std::vector<double> factors{1};
    for (Token& token : tokens)
    {
        if (token.m_nPartner == 0)
            Append(result, token.m_source, nFormat);
        else if (token.m_tag)
        {
            token.m_nStart = result.m_text.size();
            const double fSize = token.m_tag->m_fSize > 0 ? token.m_tag->m_fSize : 1;
            token.m_fFactor = std::clamp(factors.back() * fSize, SMALLEST_SIZE, LARGEST_SIZE);
            factors.push_back(token.m_fFactor);
        }
        else
        {
            AddTag(result, tokens[token.m_nPartner], fFontSize);
            factors.pop_back();
        }
    }
}
