#pragma once

#include "KxCoreLib/UI/controls/edit/KxEditCtrlToken.h"
#include "interfaces/KxGeometry.h"

#include <vector>

class CGDIBuffer;
class IKxFont;

// How a run of pieces looks.
class KxEditCtrlTextDrawFormat
{
public:
    KxEditCtrlTextDrawFormat() = default;
    ~KxEditCtrlTextDrawFormat();
    KxEditCtrlTextDrawFormat(const KxEditCtrlTextDrawFormat&) = delete;
    KxEditCtrlTextDrawFormat& operator=(const KxEditCtrlTextDrawFormat&) = delete;

    IKxFont* m_pFont = nullptr;   // owned; null: the control's
    int m_nColor = -1;            // -1: the control's
    uint32_t m_nFlags = 0;
};

// One drawn character and its place. There is one for each character of the text, so it is small.
struct KxEditCtrlTextDrawPiece
{
    enum Flags : uint16_t
    {
        SPELLING_CHECKED = 0x02,
        MISSPELLED = 0x04,
        LINK = 0x08,
        WEBSITE = 0x10,   // inside a field of that name
        MARK = 0x20,      // drawn with the letter before it
    };

    wchar_t m_character;   // 0 draws nothing
    int m_nToken;
    int m_nIndex;         // in the token's text; -1: made up by the layout
    int m_nTagPosition;   // of a field whose label the piece belongs to, else -1
    int m_nLine;
    int m_nX;
    uint16_t m_nWidth;
    uint16_t m_nHeight;
    uint16_t m_nFlags;
    uint16_t m_nFormat;   // in the layout's formats

    int GetRight() const { return m_nX + m_nWidth; }
};
static_assert(sizeof(KxEditCtrlTextDrawPiece) == 32);

// Where every character of an edit control stands, and the painting of them. Coordinates are those of the control
// before it is scrolled. Pieces stand in the order of the text and so of the lines.
class KxEditCtrlLayout
{
public:
    explicit KxEditCtrlLayout(KxEditCtrlData* pOwner);
    ~KxEditCtrlLayout();
    KxEditCtrlLayout(const KxEditCtrlLayout&) = delete;
    KxEditCtrlLayout& operator=(const KxEditCtrlLayout&) = delete;

    // Lays the content out. Where only some paragraphs of a long plain text changed since the last time, the others
    // keep their lines.
    void LayoutAll(const KxRect& rect);
    bool CanLayoutChanges() const { return !m_laidOutText.IsEmpty(); }
    void ForgetSizes();   // the control's font changed

    // What tokens are built with.
    void AddPiece(wchar_t character, int nIndex, int nFormat = 0, unsigned nFlags = 0, int nTagPosition = -1);
    int AddFormat(int nSizePercent, int nWeightPercent, bool bItalic, int nColor, uint32_t nFlags);

    KxRect GetLineRect(int nLine, bool bScrolled) const;   // empty for a line that is not there
    bool IsTallerThan(const KxRect& rect) const;           // without the empty line that follows the text
    int GetLineAt(int y) const;                            // the first one that ends below, or the last
    void GetPieceRangeInBand(int nTop, int nBottom, int& nFirst, int& nLast) const;
    int FindPiece(int nToken, int nOffset) const;   // the one that shows a position, -1 for none
    bool IsLastOnLine(int nPiece) const;

    // Painting (KxEditCtrlPainting.cpp)
    void Draw(CGDIBuffer* pBuffer, KxPoint mouse);

    KxEditCtrlData* m_pOwner;
    int m_nGeneration = 0;   // layouts made; 0: never
    std::vector<KxEditCtrlTextDrawPiece> m_pieces;
    KxOwnedPtrArray<KxEditCtrlTextDrawFormat> m_formats;   // the first one is the control's own look
    std::vector<KxRect> m_lines;
    KxRect m_changed{};   // where the last layout differs from the one before

private:
    void LayoutFromStart();
    void LayoutChangedParagraphs(const KxString& text);
    void BreakLines(int nFirst, int nEnd);
    void PlaceWord(int nFirst, int nEnd);
    void NewLine();
    void CenterLine();
    KxSize Measure(wchar_t character, int nFormat);
    bool IsMarkOfLast(wchar_t character, int nIndex) const;
    KxString GetLetter(const KxEditCtrlTextDrawPiece& piece) const;   // with its marks
    IKxFont* GetFormatFont(int nFormat) const;
    void FindHotLink(KxPoint mouse, int& nFirst, int& nLast) const;
    void CheckSpelling(KxEditCtrlTextDrawPiece& piece);
    void DrawPiece(const KxEditCtrlTextDrawPiece& piece, CGDIBuffer* pBuffer, bool bSelected, bool bHot);

    // While lines are broken
    KxRect m_rect{};
    int m_nLineHeight = 0;
    int m_nX = 0;   // where the next piece begins; from the right edge when the text runs that way
    int m_nToken = 0;
    KxSize m_sizes[256];   // of the most usual characters in the control's own font; cx -1: not measured

    KxString m_laidOutText;   // of a plain text of one token; empty when the next layout must do all
    bool m_bLaidOutPassword = false;
};
