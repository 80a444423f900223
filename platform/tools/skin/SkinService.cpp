/*
 * Answers the controls' questions about the skin by name. The constructor puts an element for
 * every part into a map ordered without regard to case, and lookups by section and item, by full
 * name or for the tooltip all end in GetElement. Colours and numbers come from a short table
 * instead, with the caller's default for anything not listed.
 */
#include "platform/tools/skin/SkinService.h"

#include "interfaces/IKxImage.h"
#include "platform/tools/skin/Colors.h"
#include "platform/tools/skin/Palette.h"
#include "platform/tools/skin/Screen.h"

#include <cmath>
#include <string>

namespace
{

struct Value
{
    const wchar_t* m_pSection;   // null: every section that has no value of its own
    const wchar_t* m_pKey;
    int m_nValue;
};

constexpr int Color(uint32_t nColor)
{
    return int(SwapColor(nColor));
}

// Searched from the top, and the first match wins. Rows for one section must therefore stand above
// those with a null section: with the order reversed, "TextColor" of "Tab" would get the general
// text colour.
constexpr Value VALUES[] = {
    {L"Frame::Button", L"OverTextColor", Color(Palette::ACCENT)},
    {L"Tab", L"TextColor", Color(Palette::SECOND_TEXT)},
    {nullptr, L"TextColor", Color(Palette::TEXT)},
    {nullptr, L"OverTextColor", Color(Palette::TEXT)},
    {nullptr, L"PressedTextColor", Color(Palette::TEXT)},
    {nullptr, L"SelectedTextColor", Color(Palette::TEXT)},
    {nullptr, L"DisabledTextColor", Color(Palette::DISABLED)},
    {L"Tab", L"InternalMarginLeft", 14},
    {L"Tab", L"InternalMarginRight", 14},
    {L"List::HeaderBar", L"SortArrows", 1},   // no number beside the arrow
};

constexpr KxRect FIELD_INDENT = {5, 3, 5, 3};   // as in combo boxes

}   // namespace

// Without regard to case, as wcscasecmp does, which asks the locale about each letter. Our names are all ASCII.
static int Compare(const wchar_t* pFirst, const wchar_t* pSecond)
{
    const auto fold = [](wchar_t ch) { return ch >= L'A' && ch <= L'Z' ? ch - L'A' + L'a' : ch; };
    // Stops at the first difference or at the end of the first name. If the second name is
    // shorter, its closing zero differs from the letter, so neither is read beyond its end.
    while (*pFirst && fold(*pFirst) == fold(*pSecond))
    {
        pFirst++;
        pSecond++;
    }
    return fold(*pFirst) - fold(*pSecond);
}

static bool IsSame(const wchar_t* pFirst, const wchar_t* pSecond)
{
    return pFirst && pSecond && Compare(pFirst, pSecond) == 0;
}

static int Scale(int nDesignSize)
{
    // Rounds to the nearest pixel: a margin of 14 at a scale of 1.25 is 17.5 and becomes 18.
    return int(std::lround(nDesignSize * GetScreenScale()));
}

bool SkinService::CIsBefore::operator()(const CNames& first, const CNames& second) const
{
    // The section decides only between equal items, such as the "Background" of several sections.
    const int nOrder = Compare(first.m_pItem, second.m_pItem);
    return nOrder != 0 ? nOrder < 0 : Compare(first.m_pSection, second.m_pSection) < 0;
}

SkinService::SkinService()
{
    // The keys hold the part's own pointers, not copies, which works because the table is static.
    // Nothing is added later, so pointers to elements stay valid as long as the service.
    for (const Part& part : GetParts())
        m_elements.try_emplace({part.m_pSection, part.m_pItem}, part);
}

IKxSkinElement* SkinService::GetElement(const wchar_t* pSection, const wchar_t* pItem, int)
{
    const auto found = pSection && pItem ? m_elements.find({pSection, pItem}) : m_elements.end();
    return found != m_elements.end() ? &found->second : nullptr;
}

IKxImage* SkinService::GetImage(const wchar_t* pFullName)
{
    const std::wstring name = pFullName ? pFullName : L"";
    // The last separator counts, since sections may contain one: "Frame::Edit::Background" is the
    // item "Background" of "Frame::Edit".
    const size_t nSeparator = name.rfind(L"::");
    if (nSeparator == name.npos)
        return nullptr;
    IKxSkinElement* pElement = GetElement(name.substr(0, nSeparator).c_str(), name.c_str() + nSeparator + 2, 1);
    return pElement ? pElement->GetImage() : nullptr;
}

bool SkinService::HasElement(const wchar_t* pSection, const wchar_t* pItem)
{
    return GetElement(pSection, pItem, 1);
}

int SkinService::GetValue(const wchar_t* pSection, const wchar_t* pKey, int nDefault, bool, bool, bool)
{
    for (const Value& value : VALUES)
        if (IsSame(pKey, value.m_pKey) && (!value.m_pSection || IsSame(pSection, value.m_pSection)))
            return value.m_nValue;
    return nDefault;
}

int SkinService::GetInteger(const wchar_t* pSection, const wchar_t* pKey, int nDefault, bool bScaled)
{
    // The scale applies to the caller's default as well as to a value from the table.
    const int nValue = GetValue(pSection, pKey, nDefault);
    return bScaled ? Scale(nValue) : nValue;
}

KxRect SkinService::GetRect(const wchar_t* pSection, const wchar_t* pKey, int nHorizontal, int nVertical, bool, bool)
{
    // Here the caller's numbers are returned unscaled, unlike the indent below.
    if (!IsSame(pSection, L"Frame::Edit") || !IsSame(pKey, L"Indent"))
        return {nHorizontal, nVertical, nHorizontal, nVertical};
    return {Scale(FIELD_INDENT.left), Scale(FIELD_INDENT.top), Scale(FIELD_INDENT.right), Scale(FIELD_INDENT.bottom)};
}

void SkinService::Highlight(IKxImage* pImage)
{
    if (pImage)
        pImage->AdjustColors(30, 30, 30);
}

IKxSkinElement* SkinService::GetTooltipBackground()
{
    return GetElement(L"Tooltip", L"Background", 1);
}
