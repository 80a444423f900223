#pragma once

#include "KxCoreLib/UI/controls/KxButtonBase.h"

// A text: a plain label, one that can be clicked, or a link. It needs no skin.
class KxStatic : public KxButtonBase
{
public:
    enum Type : int
    {
        LABEL,
        CLICKABLE,
        HYPERLINK,
    };
    enum Option : unsigned
    {
        FRAMED = 0x1,
        SEPARATOR = 0x2,   // an etched line after the text
        TRANSLATED = 0x8,
        NO_UNDERLINE = 0x10,
        NO_HOT_UNDERLINE = 0x20,
        CLICKABLE_EVERYWHERE = 0x40,   // not only on the text
        DROP_DOWN_MARK = 0x80,
    };

    KxStatic();
    ~KxStatic() override;

    void SetType(int nType);
    void SetColors(int nText, int nDisabled, int nHot);   // -1: the product's
    KxString GetDisplayText();
    KxRect GetTextRect() const { return m_textRect; }
    bool IsTextClipped();

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    const char* GetClassName() override { return "KxStatic"; }
    bool IsKindOf(const char* pClassName) override;
    bool IsEnabledAndVisible(uint32_t nFlags, bool bRecursive) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool HitTestClient(const KxPoint& point, uint32_t nFlags) override;
    bool GetTooltipFlag(const KxPoint& /*point*/) override { return false; }
    bool HasLinkCursor() override { return m_nType != LABEL; }
    bool IsClickable() override { return m_nType != LABEL; }
    void Click() override;
    using KxControlWnd::Create;
    virtual bool Create(const KxWndPtr& parent, const KxString& text);

    uint32_t m_nFormat = 0;   // of KxTextFormat
    unsigned m_nOptions = 0;
    int m_nLines = -1;   // 1: one line; more: so many high; else as the text needs
    KxString m_url;
    int m_nMinimumWidth = 0;

private:
    void DrawStaticText(CGDIBuffer* pBuffer, const KxRect& rect, const KxString& text, uint32_t nColor,
                        uint32_t nExtraFormat);
    uint32_t GetColor() const;

    int m_nType = LABEL;
    int m_nTextColor = -1;
    int m_nDisabledColor = -1;
    int m_nHotColor = -1;
    KxRect m_textRect{};   // of the last drawing, from the control's corner
};
