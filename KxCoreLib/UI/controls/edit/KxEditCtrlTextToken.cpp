/*
 * Turns the text of a token into the pieces that a layout draws. Plain text gives one piece for
 * each character; mark-up is read symbol by symbol, where characters become pieces and tags change
 * the format or the flags of the pieces that follow. The stack of open tags is passed to the
 * reader each time, and the format is worked out from that stack. Pieces carry the index in the
 * mark-up at which their symbol starts, or -1 for labels that are not in the text.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlTextToken.h"

#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include <string_view>

namespace
{
constexpr int BOLD = 175;   // percent of the normal weight

// Turns the mark-up of one token into pieces, symbol by symbol.
class CMarkupPieces
{
public:
    CMarkupPieces(KxEditCtrlData& data, KxEditCtrlLayout& layout, const KxString& markup)
        : m_data(data),
          m_layout(layout),
          m_markup(markup),
          m_tags(&data),
          m_nFieldFormat(layout.AddFormat(75, 100, true, -1, 0))
    {
    }

    void Build()
    {
        // Read has to move m_nPosition on each time, or this would not end.
        while (m_nPosition < m_markup.GetLength())
        {
            const int nStart = m_nPosition;
            Read();
            if (m_character)
                m_layout.AddPiece(m_character, nStart, m_nFormat, m_nFlags);
            else if (!m_symbol.m_name.IsEmpty())
                AddTag(nStart, m_symbol.m_nKind == KxEditCtrlSymbol::OPENING_TAG);
        }
        // A piece without a character marks the end, so even empty mark-up gives one piece.
        m_layout.AddPiece(0, m_markup.GetLength(), m_nFieldFormat, m_nFlags);
    }

private:
    void Read() { m_data.ReadSymbol(m_tags, m_markup, m_nPosition, m_character, m_symbol); }
    bool IsTag(const wchar_t* pName) const { return TextEqualsNoCase(m_symbol.m_name, pName); }

    void AddTag(int nStart, bool bOpening)
    {
        if (IsTag(L"f"))
            bOpening ? OpenField() : CloseField(nStart);
        else if (IsTag(L"li") && bOpening)
            for (const wchar_t character : {L' ', L' ', L' ', L'*'})
                m_layout.AddPiece(character, nStart, m_nFormat, m_nFlags);
        else if (IsTag(L"li") && m_symbol.m_nKind == KxEditCtrlSymbol::CLOSING_TAG)
            m_layout.AddPiece('\n', nStart, m_nFormat, m_nFlags);
        else if (IsTag(L"font") || IsTag(L"i") || IsTag(L"b") || IsTag(L"u"))
            ChangeFormat();
        else if (IsTag(L"a"))
            SetFlag(KxEditCtrlTextDrawPiece::LINK, bOpening);
    }

    void SetFlag(unsigned nFlag, bool bOn) { m_nFlags = bOn ? m_nFlags | nFlag : m_nFlags & ~nFlag; }

    void OpenField()
    {
        if (m_symbol.m_pTag->GetAttribute(L"hidden").ToInt() == 0)
        {
            if (TextEqualsNoCase(m_symbol.m_pTag->GetAttribute(L"name"), L"Website"))
                SetFlag(KxEditCtrlTextDrawPiece::WEBSITE, true);
            return;
        }
        // A hidden field is read without adding pieces. Its closing tag is used up here as well,
        // so CloseField does not run for it and no label appears.
        do
            Read();
        while (m_nPosition < m_markup.GetLength() &&
               !(m_symbol.m_nKind != KxEditCtrlSymbol::OPENING_TAG && IsTag(L"f")));
    }

    void CloseField(int nStart)
    {
        m_layout.AddPiece(0, nStart, m_nFieldFormat, m_nFlags);
        // A closing tag without a tag of its own gets no label, as there are no attributes to take
        // it from.
        if (m_data.m_bShowFieldLabels && m_symbol.m_pTag)
        {
            KxString label = m_symbol.m_pTag->GetAttribute(L"type");
            if (label.IsEmpty())
                label = m_symbol.m_pTag->GetAttribute(L"name");
            label.MakeLower();
            // The label pieces lead back to the opening tag: in ab<f name="City">x</f> they get
            // index -1 and tag position 2, and spell "city".
            const int nTag = m_symbol.m_pTag->m_nPosition;
            for (int n = 0; n < 3; n++)
                m_layout.AddPiece(' ', -1, m_nFieldFormat, m_nFlags, nTag);
            for (const wchar_t* p = label; *p; p++)
                m_layout.AddPiece(*p, -1, m_nFieldFormat, m_nFlags | KxEditCtrlTextDrawPiece::LINK, nTag);
            m_layout.AddPiece(' ', -1, m_nFieldFormat, m_nFlags, nTag);
        }
        // Cleared only now, so the label still carries the flag of its field.
        SetFlag(KxEditCtrlTextDrawPiece::WEBSITE, false);
    }

    void ChangeFormat()
    {
        int nSize = 100;
        int nColor = -1;
        // Goes from the outermost tag inwards, so an inner font wins, but only for what it sets: a
        // colour inside a font of size 150 keeps the 150. Starting anew each time also restores
        // the outer format when a tag closes.
        for (const KxEditCtrlTag* pTag : m_tags.m_open)
        {
            if (!TextEqualsNoCase(pTag->m_name, L"font"))
                continue;
            const KxString size = pTag->GetAttribute(L"size");
            if (!size.IsEmpty())
                nSize = size.ToInt();
            const KxString color = pTag->GetAttribute(L"color");
            if (!color.IsEmpty())
                nColor = SwapRedAndBlue(color.HexToInt());
        }
        m_nFormat = m_layout.AddFormat(nSize, m_tags.FindOpenTag(L"b") >= 0 ? BOLD : 100, m_tags.FindOpenTag(L"i") >= 0,
                                       nColor, m_tags.FindOpenTag(L"u") >= 0 ? KX_TEXT_UNDERLINE : 0u);
    }

    static int SwapRedAndBlue(uint32_t nColor)
    {
        // 0xFF8000 becomes 0x0080FF. Bits above the lowest 24 are dropped, so the result cannot be
        // -1, which stands for no colour.
        return int((nColor & 0xFF) << 16 | (nColor & 0xFF00) | (nColor >> 16 & 0xFF));
    }

    KxEditCtrlData& m_data;
    KxEditCtrlLayout& m_layout;
    // Not a copy: the text must outlive this object, which BuildPieces uses up within one
    // statement.
    const KxString& m_markup;
    KxEditCtrlTagStack m_tags;
    int m_nFieldFormat;
    int m_nFormat = 0;
    unsigned m_nFlags = 0;
    int m_nPosition = 0;
    wchar_t m_character = 0;
    KxEditCtrlSymbol m_symbol;
};
}   // namespace

bool KxEditCtrlTextToken::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxEditCtrlTextToken") || KxEditCtrlToken::IsKindOf(pClassName);
}

bool KxEditCtrlTextToken::SetText(const KxString& text)
{
    m_text = text;
    return true;
}

bool KxEditCtrlTextToken::BuildPieces(KxEditCtrlLayout& layout)
{
    if (m_pOwner->m_bMarkup)
        CMarkupPieces(*m_pOwner, layout, m_text).Build();
    else
    {
        const wchar_t* pText = m_text;
        for (int n = 0; n < m_text.GetLength(); n++)
            layout.AddPiece(pText[n], n);
    }
    return true;
}
