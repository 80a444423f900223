#pragma once

#include "interfaces/KxGeometry.h"

// Lays out a window by cutting pieces off a rectangle: each piece taken moves an edge of what remains past the piece
// and a spacing. A negative width or height means all that remains; sizes are cut down to it unless overflow is
// allowed. Taking never stops: what remains can become empty, and so do the pieces.
class CLayoutHelper
{
public:
    static constexpr int OWN_SPACING = 0x7FFFFFFF;

    explicit CLayoutHelper(const KxRect& rect) : m_fullRect(rect), m_remainingRect(rect) {}
    CLayoutHelper(const KxRect& rect, const CLayoutHelper& other)   // with the other's spacing
        : m_fullRect(rect), m_remainingRect(rect), m_nSpacing(other.m_nSpacing)
    {
    }
    explicit CLayoutHelper(KxSize size) : CLayoutHelper(KxRect::At({}, size)) {}
    CLayoutHelper(const CLayoutHelper&) = default;
    CLayoutHelper& operator=(const CLayoutHelper&) = default;
    virtual ~CLayoutHelper() = default;

    void Reset(const KxRect& rect, int nSpacing);
    bool ResetToRemainingSize();   // starts anew at (0, 0) without a spacing
    void SetSpacing(int nSpacing) { m_nSpacing = nSpacing; }

    KxRect GetRemainingRect() const { return m_remainingRect; }
    int GetUsedHeight(bool bIncludeBottom) const;
    int GetWidthFraction(double fFraction, bool bRemaining) const;
    int GetHeightFraction(double fFraction, bool bRemaining) const;

    KxRect TakeFromLeft(int nWidth, int nHeight = -1, int nSpacing = OWN_SPACING, bool bCenterVertically = false,
                        bool bConsume = true, bool bAllowOverflow = false);
    KxRect TakeFromRight(int nWidth, int nHeight = -1, int nSpacing = OWN_SPACING, bool bCenterVertically = false,
                         bool bConsume = true, bool bAllowOverflow = false);
    KxRect TakeFromTop(int nHeight, int nWidth = -1, int nSpacing = OWN_SPACING, bool bCenterHorizontally = false,
                       bool bConsume = true, bool bAllowOverflow = false);
    KxRect TakeFromBottom(int nHeight, int nWidth = -1, int nSpacing = OWN_SPACING, bool bCenterHorizontally = false,
                          bool bConsume = true, bool bAllowOverflow = false);

    // Both leave what remains as it is. The last column takes what the division leaves over.
    KxRect GetCenteredRect(int nWidth, int nHeight, int nMargin = 0, bool bNoClamp = false,
                           bool bKeepAspect = false) const;
    KxRect GetColumnRect(int nIndex, int nCount, int nHeight = -1, int nSpacing = OWN_SPACING,
                         bool bAllowOverflow = false) const;

    void Indent(int nLeft, int nTop, int nRight, int nBottom);
    void IndentLeft(int n) { Indent(n, 0, 0, 0); }
    void IndentTop(int n) { Indent(0, n, 0, 0); }
    void IndentRight(int n) { Indent(0, 0, n, 0); }
    void IndentBottom(int n) { Indent(0, 0, 0, n); }
    void IndentAll(int n) { Indent(n, n, n, n); }
    void IndentHorizontal(int n) { Indent(n, 0, n, 0); }
    void IndentVertical(int n) { Indent(0, n, 0, n); }
    void IndentByFraction(double fLeft, double fTop, double fRight, double fBottom);
    void NarrowToWidth(int nWidth);   // from both sides
    void BalanceHorizontalIndent();   // the smaller indent becomes as wide as the larger one

    // A strip as a layout of its own; the size is taken as it is.
    CLayoutHelper SplitLeft(int nWidth, int nSpacing = OWN_SPACING, bool bConsume = true);
    CLayoutHelper SplitRight(int nWidth, int nSpacing = OWN_SPACING, bool bConsume = true);
    CLayoutHelper SplitTop(int nHeight, int nSpacing = OWN_SPACING, bool bConsume = true);
    CLayoutHelper SplitBottom(int nHeight, int nSpacing = OWN_SPACING, bool bConsume = true);

private:
    int GetSpacing(int nSpacing) const { return nSpacing == OWN_SPACING ? m_nSpacing : nSpacing; }
    KxSize GetPieceSize(int nWidth, int nHeight, bool bAllowOverflow) const;
    CLayoutHelper MakeStrip(const KxRect& rect) const;

    KxRect m_fullRect;
    KxRect m_remainingRect;
    int m_nSpacing = 0;
};
