#pragma once

#include "KxCoreLib/UI/controls/edit/KxEditCtrlToken.h"
#include "interfaces/KxGeometry.h"

class CGDIBuffer;
class IKxFont;

// How a run of pieces looks.
class KxEditCtrlTextDrawFormat
{
public:
    static constexpr uint32_t UNDERLINE = 0x400000;

    explicit KxEditCtrlTextDrawFormat(KxEditCtrlData* pOwner) : m_pOwner(pOwner) {}
    ~KxEditCtrlTextDrawFormat();
    KxEditCtrlTextDrawFormat(const KxEditCtrlTextDrawFormat&) = delete;
    KxEditCtrlTextDrawFormat& operator=(const KxEditCtrlTextDrawFormat&) = delete;

    KxEditCtrlData* m_pOwner;
    IKxFont* m_pFont = nullptr;   // null: the control's
    bool m_bOwnsFont = false;
    int m_nColor = -1;   // -1: the control's
    uint32_t m_nFlags = 0;
};

// One drawn character and its place. Lives in the layout's pool, so it is plain data.
struct KxEditCtrlTextDrawPiece
{
    enum Flags : uint32_t
    {
        LAST = 0x01,
        SPELLING_CHECKED = 0x02,
        MISSPELLED = 0x04,
        LINK = 0x08,
        WEBSITE = 0x10,   // inside a field of that name
    };

    int m_nCharacter;   // 0 draws nothing
    KxEditCtrlToken* m_pToken;
    int m_nIndex;         // in the token's text; -1: made up by the layout
    int m_nTagPosition;   // of a field whose label the piece belongs to, else -1
    int m_nLine;
    int m_nX;
    int m_nWidth;
    int m_nHeight;
    uint32_t m_nFlags;
    KxEditCtrlTextDrawFormat* m_pFormat;
};

// Where every character of an edit control stands, and the painting of them.
class KxEditCtrlLayout
{
public:
    explicit KxEditCtrlLayout(KxEditCtrlData* pOwner);
    ~KxEditCtrlLayout();
    KxEditCtrlLayout(const KxEditCtrlLayout&) = delete;
    KxEditCtrlLayout& operator=(const KxEditCtrlLayout&) = delete;

    void LayoutAll(const KxRect& rect);
    KxEditCtrlTextDrawPiece* NewPiece(KxEditCtrlTextDrawFormat* pFormat);
    void MeasurePiece(KxEditCtrlTextDrawPiece* pPiece, KxEditCtrlData* pData);

    KxRect GetLineRect(int nLine, bool bScrolled) const;   // empty for a line that is not there
    void GetPieceRangeInBand(int nTop, int nBottom, int& nFirst, int& nLast) const;
    KxEditCtrlTextDrawPiece* FindPiece(const KxEditCtrlToken* pToken, int nOffset) const;
    bool IsLastOnLine(int nPiece) const;

    // Painting (KxEditCtrlPainting.cpp)
    void Draw(CGDIBuffer* pBuffer, KxPoint mouse);
    void DrawPiece(KxEditCtrlTextDrawPiece* pPiece, KxEditCtrlData* pData, CGDIBuffer* pBuffer, const KxRect& rect,
                   bool bHot);

    KxEditCtrlData* m_pOwner;
    int m_nGeneration = 0;                                 // layouts made; 0: never
    KxPointerArray<KxEditCtrlTextDrawPiece> m_pieces;      // in the order of the text
    KxOwnedPtrArray<KxEditCtrlTextDrawFormat> m_formats;   // the first one is the control's own look
    KxArray<KxRect> m_lines;

private:
    void LayoutToken(KxEditCtrlToken* pToken, const KxRect& rect, int& nX, int& nRight, int& nCounter);
    void BreakLines(int nFirstPiece, const KxRect& rect, int& nX, int& nRight);
    void FlushWord(int nFirstPiece, int nEnd, const KxRect& rect, int& nX, int& nRight);
    void NewLine(const KxRect& rect, int& nX, int& nRight);

    CBlockDataContainer m_pool{65536, sizeof(KxEditCtrlTextDrawPiece)};
};
