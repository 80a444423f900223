#pragma once

#include "interfaces/IKxFontManager.h"
#include "platform/image/Font.h"
#include "platform/image/TextLayout.h"

#include <map>
#include <mutex>
#include <unordered_map>
#include <utility>

// Keeps the fonts, and the texts that were measured or drawn lately: windows ask for the same few hundred again and
// again, edit fields letter by letter. Callable from any thread.
class FontManager final : public IKxFontManager
{
public:
    static FontManager& Get();

    IKxFont* CreateFromDescriptor(const KxFontDescriptor* pDescriptor) override;
    IKxFont* CreateForControl(int nSizePercent, int nWeightPercent, bool bItalic) override;
    IKxFont* GetDefaultFont() override;
    void GiveBack(IKxFont*) override {}
    bool GetDefaultDescriptor(KxFontDescriptor* pDescriptor) override;
    KxSize GetTextExtent(const wchar_t* pText, IKxFont* pFont, uint32_t nFlags, int nMaxWidth) override;

    // Hold it as long as a layout is used.
    std::recursive_mutex& GetLock() { return m_lock; }
    // A null font is the default font. Stays valid until the next call.
    TextLayout& GetLayout(std::wstring_view text, IKxFont* pFont, uint32_t nFormat, int nMaxWidth);
    void Reset();   // forgets the texts, and asks the desktop again

private:
    struct CKeyView
    {
        std::wstring_view m_text;
        const Font* m_pFont;
        uint32_t m_nFormat;
        int m_nWidth;   // -1: no limit
        bool operator==(const CKeyView&) const = default;
    };
    struct CKey
    {
        std::wstring m_text;
        const Font* m_pFont;
        uint32_t m_nFormat;
        int m_nWidth;
        operator CKeyView() const { return {m_text, m_pFont, m_nFormat, m_nWidth}; }
    };
    struct CHash
    {
        using is_transparent = void;
        size_t operator()(const CKeyView& key) const;
    };
    struct CEqual
    {
        using is_transparent = void;
        bool operator()(const CKeyView& a, const CKeyView& b) const { return a == b; }
    };
    using Texts = std::unordered_map<CKey, TextLayout, CHash, CEqual>;

    FontManager() = default;
    void ReadDesktop();
    void FollowDesktop();
    Font* Find(const FontProperties& properties);
    std::wstring_view GetVisiblePart(CKeyView key, int nMaxWidth);
    TextLayout& GetText(const CKeyView& key);

    std::recursive_mutex m_lock;          // guards everything below, and pango
    PangoContext* m_pContext = nullptr;   // null until the desktop was asked
    double m_fScale = 1;
    bool m_bHasDesktop = false;   // the toolkit may open its display later than it asks us
    std::map<std::pair<double, FontProperties>, Font> m_fonts;   // by scale
    Font* m_pDefaultFont = nullptr;
    Texts m_recentTexts;
    size_t m_nRecentLength = 0;   // characters
    Texts m_olderTexts;           // dropped when the recent ones take their place
};
