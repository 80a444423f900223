/*
 * Hands out fonts and laid out texts from caches that share one recursive lock. Fonts are kept by
 * scale and properties and are not removed, so pointers to them stay good after Reset. Texts go
 * from GetTextExtent or a painter through GetLayout to GetText, which looks into a recent and an
 * older table before it lays anything out. The Pango context is made at the first need, and again
 * after Reset or when a display turns up late.
 */
#include "platform/image/FontManager.h"

#include "interfaces/IKxImage.h"
#include "interfaces/KxFontData.h"
#include "platform/image/Desktop.h"

#include <algorithm>
#include <pango/pangocairo.h>

namespace
{

// Reaching either limit makes GetText start a new table. The full one is kept as the older table,
// so up to twice as many texts stay in memory.
constexpr size_t RECENT_TEXTS = 500;
constexpr size_t RECENT_LENGTH = 200000;   // characters; a laid out one takes some 40 bytes
constexpr int WIDE_LINE = 250;             // characters; more than fit into most cells

// What changes the places of the letters. The other bits are left out, so that one layout serves more callers.
constexpr uint32_t LAYOUT_FORMAT =
    KX_TEXT_CENTER | KX_TEXT_RIGHT | KX_TEXT_ONE_LINE | KX_TEXT_PLAIN | KX_TEXT_MNEMONICS | KX_TEXT_UNDERLINE;

PangoContext* CreateContext()
{
    PangoFontMap* pFonts = pango_cairo_font_map_new();
    PangoContext* pContext = pango_font_map_create_context(pFonts);
    g_object_unref(pFonts);   // the context keeps it
    cairo_font_options_t* pOptions = Desktop::CreateFontOptions();
    // Letters that are measured one by one would drift apart if their widths were not whole pixels.
    cairo_font_options_set_hint_metrics(pOptions, CAIRO_HINT_METRICS_ON);
    pango_cairo_context_set_font_options(pContext, pOptions);
    cairo_font_options_destroy(pOptions);
    return pContext;
}

}   // namespace

size_t FontManager::CHash::operator()(const CKeyView& key) const
{
    // The format takes the upper half and the width the lower one. The cast to 32 bits keeps a
    // width of -1 from filling the upper half with ones.
    const size_t nFormat = size_t(key.m_nFormat) << 32 ^ uint32_t(key.m_nWidth) ^ reinterpret_cast<size_t>(key.m_pFont);
    return std::hash<std::wstring_view>()(key.m_text) ^ nFormat * 0x9E3779B97F4A7C15;
}

FontManager& FontManager::Get()
{
    static auto* s_pManager = new FontManager;   // outlives every user; there is no safe moment to end it
    return *s_pManager;
}

void FontManager::ReadDesktop()
{
    Reset();
    m_bHasDesktop = Desktop::GetDisplay() != nullptr;
    m_fScale = Desktop::GetScale();
    m_pContext = CreateContext();
    // Find calls FollowDesktop again, so the context and the display flag must be set by now, or
    // the two would call each other without end.
    m_pDefaultFont = Find(FontProperties());
}

void FontManager::Reset()
{
    const std::lock_guard lock(m_lock);
    m_recentTexts.clear();
    m_olderTexts.clear();
    m_nRecentLength = 0;
    if (m_pContext)
        g_object_unref(std::exchange(m_pContext, nullptr));
}

void FontManager::FollowDesktop()
{
    if (!m_pContext || (!m_bHasDesktop && Desktop::GetDisplay()))
        ReadDesktop();
}

IKxFont* FontManager::GetDefaultFont()
{
    const std::lock_guard lock(m_lock);
    FollowDesktop();
    return m_pDefaultFont;
}

Font* FontManager::Find(const FontProperties& properties)
{
    const std::lock_guard lock(m_lock);
    FollowDesktop();
    // The font is built only if the key is new. Nodes of a map do not move, so the address can be
    // given to callers.
    return &m_fonts.try_emplace({m_fScale, properties}, properties, m_pContext, m_fScale).first->second;
}

IKxFont* FontManager::CreateFromDescriptor(const KxFontDescriptor* pDescriptor)
{
    return pDescriptor ? Find(FontProperties::Read(*GetKxFontData(pDescriptor))) : nullptr;
}

IKxFont* FontManager::CreateForControl(int nSizePercent, int nWeightPercent, bool bItalic)
{
    FontProperties properties;
    properties.m_fHeight *= nSizePercent / 100.0;
    // The product is cut, not rounded: a weight of 400 at 175 percent becomes 700.
    properties.m_nWeight = int(properties.m_nWeight * (nWeightPercent / 100.0));
    properties.m_bItalic = bItalic;
    return Find(properties);
}

bool FontManager::GetDefaultDescriptor(KxFontDescriptor* pDescriptor)
{
    return GetDefaultFont()->GetDescriptor(pDescriptor);
}

KxSize FontManager::GetTextExtent(const wchar_t* pText, IKxFont* pFont, uint32_t nFlags, int nMaxWidth)
{
    const std::lock_guard lock(m_lock);
    const TextLayout& layout = GetLayout(pText ? pText : L"", pFont, nFlags, nMaxWidth);
    return {layout.GetWidth(), layout.GetHeight()};
}

TextLayout& FontManager::GetLayout(std::wstring_view text, IKxFont* pFont, uint32_t nFormat, int nMaxWidth)
{
    CKeyView key{text, static_cast<Font*>(pFont ? pFont : GetDefaultFont()), nFormat & LAYOUT_FORMAT, -1};
    if (nMaxWidth >= 0 && nFormat & KX_TEXT_ONE_LINE && nFormat & KX_TEXT_PLAIN)
        key.m_text = GetVisiblePart(key, nMaxWidth);
    // The text is laid out without a limit first. If it is 80 wide, this one layout serves limits
    // of 100 and 200 alike, and only a limit below 80 needs another.
    TextLayout& whole = GetText(key);
    if (whole.GetWidth() <= nMaxWidth || nMaxWidth < 0)
        return whole;
    // The next call may drop the table that holds the first layout, so "whole" must not be used
    // from here on.
    key.m_nWidth = nMaxWidth;
    return GetText(key);
}

// Enough of a line to fill the width.
std::wstring_view FontManager::GetVisiblePart(CKeyView key, int nMaxWidth)
{
    const std::wstring_view text = key.m_text;
    // A width of 300 tries 250 characters, then 1000, then 4000. The prefix returned is wider than
    // the limit, so GetLayout still treats the line as too long, and finds its layout in the
    // table.
    for (size_t nLength = size_t(std::max(nMaxWidth / 2, WIDE_LINE)); nLength < text.size(); nLength *= 4)
    {
        key.m_text = text.substr(0, nLength);
        if (GetText(key).GetWidth() > nMaxWidth)
            return key.m_text;
    }
    return text;
}

TextLayout& FontManager::GetText(const CKeyView& key)
{
    if (const auto found = m_recentTexts.find(key); found != m_recentTexts.end())
        return found->second;
    if (m_recentTexts.size() >= RECENT_TEXTS || m_nRecentLength >= RECENT_LENGTH)
    {
        // The former older table dies here, and with it the layouts that were not asked for since
        // the last swap.
        m_olderTexts.swap(m_recentTexts);
        m_recentTexts.clear();
        m_nRecentLength = 0;
    }
    m_nRecentLength += key.m_text.size();
    // Moving the node saves a new layout and keeps the text from being dropped at the next swap.
    if (const auto found = m_olderTexts.find(key); found != m_olderTexts.end())
        return m_recentTexts.insert(m_olderTexts.extract(found)).position->second;
    // This may clear both tables, which does no harm here because nothing found in them is held
    // any more.
    FollowDesktop();
    CKey owned{std::wstring(key.m_text), key.m_pFont, key.m_nFormat, key.m_nWidth};
    return m_recentTexts
        .try_emplace(std::move(owned), m_pContext, *key.m_pFont, key.m_text, key.m_nFormat, key.m_nWidth)
        .first->second;
}
