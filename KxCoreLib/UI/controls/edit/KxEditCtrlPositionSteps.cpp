/*
 * Moves a position by characters, tokens, words and lines, and finds the position that belongs to
 * a point. With mark-up, offsets count the tags too: Step therefore goes through CMarkupWalk,
 * while the word moves change to visible text with CVisibleText, search it with GetWordRange and
 * change back. SetFromPoint picks a drawn piece with FindNearestPiece and uses Step to get behind
 * it. The hit tests read m_layout, so it must match the present text.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"
#include "KxCoreLib/text/KxCombiningMark.h"

#include <algorithm>
#include <cstdlib>

namespace
{
// Walks through mark-up from one place where the caret may stand to the next: before each character, and before the end
// of a field, so that it is passed as a whole.
class CMarkupWalk
{
public:
    CMarkupWalk(KxEditCtrlData& data, const KxString& markup, bool bOverFields)
        : m_data(data), m_tags(&data), m_markup(markup), m_bOverFields(bOverFields)
    {
    }

    // Reads one symbol; true when the caret may stand before it.
    bool Read(int& nOffset)
    {
        wchar_t character;
        KxEditCtrlSymbol symbol;
        m_data.ReadSymbol(m_tags, m_markup, nOffset, character, symbol);
        // A combining mark belongs to the character before it, so the caret may not stand between
        // the two.
        return (character && !IsCombiningMark(character)) ||
               (!m_bOverFields && symbol.m_nKind >= KxEditCtrlSymbol::CLOSING_TAG &&
                TextEqualsNoCase(symbol.m_name, L"f"));
    }
    int GetNext(int nOffset)
    {
        int nStops = 0;   // the first one is passed
        // The first stop is the character at the caret, the second is the answer. In "ab" from 0,
        // "a" is the first and "b" the second, which gives 1. Without a second stop the result is
        // the end of the text.
        for (int n = nOffset; n < m_markup.GetLength(); nOffset = n)
            if (Read(n) && ++nStops == 2)
                return nOffset;
        return nOffset;
    }
    int GetPrevious(int nOffset)
    {
        int nPrevious = 0;
        // From the start of the text, since no place in between is sure to lie outside a tag.
        for (int n = 0, nSymbol = 0; n < std::min(nOffset, m_markup.GetLength()); nSymbol = n)
            if (Read(n))
                nPrevious = nSymbol;
        return nPrevious;
    }

private:
    KxEditCtrlData& m_data;
    KxEditCtrlTagStack m_tags;
    const KxString& m_markup;
    bool m_bOverFields;
};
}   // namespace

bool KxEditCtrlPosition::Step(int nDirection, unsigned nFlags)
{
    if (nDirection == 0 || !IsValid())
        return false;
    if (!m_pOwner->m_bMarkup || (nFlags & PLAIN_STEP))
    {
        const KxString text = GetTokenText();
        // Repeated while the caret would stand before a combining mark. In "e", accent, "x", a
        // step from 0 passes 1 and ends at 2.
        do
            m_nOffset = std::clamp(m_nOffset + (nDirection > 0 ? 1 : -1), 0, text.GetLength());
        while (m_nOffset > 0 && IsCombiningMark(text[m_nOffset]));   // the end of the text is none
        // Also true at either end of the token, where the offset stays as it is. Only StepToken
        // crosses into another token.
        return true;
    }
    const KxString markup = GetTokenText();
    CMarkupWalk walk(*m_pOwner, markup, (nFlags & OVER_FIELDS) != 0);
    m_nOffset = nDirection > 0 ? walk.GetNext(m_nOffset) : walk.GetPrevious(m_nOffset);
    return true;
}

bool KxEditCtrlPosition::StepToken(int nDirection)
{
    if (nDirection == 0 || !m_pOwner || !m_pOwner->GetToken(m_nToken + (nDirection > 0 ? 1 : -1)))
        return false;
    m_nToken += nDirection > 0 ? 1 : -1;
    // m_nToken has already changed, so this is the length of the token just entered: going back
    // lands at its end.
    m_nOffset = nDirection > 0 ? 0 : GetTokenLength();
    return true;
}

namespace
{
// What is seen of a token, and where each of its characters begins in the token's text.
class CVisibleText
{
public:
    explicit CVisibleText(const KxEditCtrlPosition& position) : m_bMarkup(position.m_pOwner->m_bMarkup)
    {
        m_text = position.GetTokenText();
        if (!m_bMarkup)
            return;
        KxEditCtrlTagStack tags(position.m_pOwner);
        KxMap<int, int, int, int, true> indexes;
        m_text = position.m_pOwner->GetVisibleText(tags, position.GetTokenText(), &indexes);
        // One entry more than there are characters, for the place behind the last one.
        m_offsets.SetSize(m_text.GetLength() + 1);
        for (const auto& node : indexes)
            m_offsets[node.m_value] = node.m_key;
    }

    int GetIndex(int nOffset) const
    {
        // An offset within a tag has no entry, so the next visible character is taken: with
        // offsets {3, 4, 9}, offset 5 gives index 2. This needs the offsets in ascending order.
        return m_bMarkup ? int(std::lower_bound(m_offsets.begin(), m_offsets.end(), nOffset) - m_offsets.begin())
                         : nOffset;
    }
    int GetOffset(int nIndex) const { return m_bMarkup ? m_offsets[nIndex] : nIndex; }
    const KxString& GetText() const { return m_text; }

private:
    bool m_bMarkup;
    KxString m_text;
    KxNumberArray<int> m_offsets;
};

struct CRange
{
    int m_nStart;
    int m_nEnd;
};
}   // namespace

// The word, the run of blanks or the single other character that an index lies in. A line break stands alone.
static CRange GetWordRange(const KxString& text, int nIndex)
{
    const wchar_t* pText = text;
    // An index behind the text counts as its last character, and -1, which MoveToStart can pass,
    // as its first.
    nIndex = std::clamp(nIndex, 0, std::max(text.GetLength() - 1, 0));
    if (pText[nIndex] == '\n')
        return {nIndex, nIndex + 1};
    int nStart = nIndex;
    while (nStart > 0 && pText[nStart - 1] != '\n')
        nStart--;
    const int nBreak = text.FindChar('\n', nIndex);
    KxStringArray pieces;
    KxNumberArray<int> kinds;
    // Only the text between two line breaks is split, so no word can reach across one.
    text.MidRange(nStart, nBreak < 0 ? text.GetLength() : nBreak).SplitIntoWords(pieces, kinds, false, true);
    for (const KxString& piece : pieces)
    {
        // With the pieces "to", " " and "be", index 3 lies beyond the ends 2 and 3 but before 5,
        // which gives {3, 5}.
        if (nIndex < nStart + piece.GetLength())
            return {nStart, nStart + piece.GetLength()};
        nStart += piece.GetLength();
    }
    return {nIndex, nIndex};
}

void KxEditCtrlPosition::MoveToLineEdge(bool bEnd)
{
    int nLine = 0;
    m_pOwner->GetCaretX(*this, nLine);
    const KxRect line = m_pOwner->m_layout.GetLineRect(nLine, false);
    // A hit test at half the height of the line finds its edge, so wrapped lines work too. The
    // rectangle is already in text coordinates, hence no scroll offset is added.
    SetFromPoint({bEnd ? line.right : line.left, (line.top + line.bottom) / 2}, false);
}

void KxEditCtrlPosition::MoveToStart(int nUnit)
{
    if (nUnit == WHOLE_TEXT)
    {
        m_nToken = 0;
        m_nOffset = 0;
        return;
    }
    if (!IsValid())
        return;
    if (nUnit == LINE)
    {
        MoveToLineEdge(false);
        return;
    }
    // With nothing to pass within this token, the move goes to the end of the one before; in the
    // first token nothing happens.
    if (m_nOffset == 0 || GetToken()->IsAtomic())
    {
        StepToken(-1);
        return;
    }
    const CVisibleText visible(*this);
    const KxString& text = visible.GetText();
    int nIndex = visible.GetIndex(m_nOffset);
    if (nUnit == WORD_AND_SPACE)
    {
        // Skips the blanks before the caret, then goes one further to get into the word. In "one
        // two " from 8, the index becomes 7, then 6, and the word starts at 4.
        while (nIndex > 0 && text[nIndex - 1] == ' ')
            nIndex--;
        nIndex--;
    }
    m_nOffset = visible.GetOffset(GetWordRange(text, nIndex).m_nStart);
}

void KxEditCtrlPosition::MoveToEnd(int nUnit)
{
    if (nUnit == WHOLE_TEXT)
    {
        m_nToken = m_pOwner ? std::max(m_pOwner->m_tokens.GetCount() - 1, 0) : -1;
        m_nOffset = GetTokenLength();
        return;
    }
    if (!IsValid())
        return;
    if (nUnit == LINE)
    {
        MoveToLineEdge(true);
        return;
    }
    if (IsAtTokenEnd() || GetToken()->IsAtomic())
    {
        StepToken(1);
        return;
    }
    const CVisibleText visible(*this);
    const KxString& text = visible.GetText();
    int nIndex = GetWordRange(text, visible.GetIndex(m_nOffset)).m_nEnd;
    // Just one blank is taken along: in "one two" from 0 the word ends at 3 and the result is 4.
    if (nUnit == WORD_AND_SPACE && nIndex < text.GetLength() && text[nIndex] == ' ')
        nIndex++;
    m_nOffset = visible.GetOffset(nIndex);
}

void KxEditCtrlPosition::MoveToPiece()
{
    // The piece number may stem from an earlier layout, so it is checked against the present
    // count.
    if (m_nPiece >= 0 && m_nPiece < int(m_pOwner->m_layout.m_pieces.size()))
        m_nOffset = std::max(m_pOwner->m_layout.m_pieces[size_t(m_nPiece)].m_nIndex, 0);
}

// The piece of one line that covers x, or the one whose middle is nearest; -1 for none.
static int FindNearestPiece(const KxEditCtrlLayout& layout, int nLine, int x, bool bAllPieces)
{
    int nFirst = 0;
    int nLast = -1;
    const KxRect line = layout.GetLineRect(nLine, false);
    layout.GetPieceRangeInBand(line.top, line.top + 1, nFirst, nLast);
    int nFound = -1;
    int nBest = 0;
    for (int n = nFirst; n <= nLast; n++)
    {
        const KxEditCtrlTextDrawPiece& piece = layout.m_pieces[size_t(n)];
        const bool bCovers = x >= piece.m_nX && x < piece.GetRight();   // a narrow neighbour may have the nearer middle
        // Distances are doubled so that no half is lost: for a piece from 10 to 15 and x = 20 it
        // is 40 - 25 = 15. A piece that covers x gets -1 and beats the others.
        const int nDistance = bCovers ? -1 : std::abs(2 * x - piece.m_nX - piece.GetRight());
        if (piece.m_nLine != nLine || (piece.m_nIndex < 0 && !bAllPieces) || (nFound >= 0 && nDistance >= nBest) ||
            (piece.m_nFlags & KxEditCtrlTextDrawPiece::MARK))
            continue;
        nFound = n;
        nBest = nDistance;
    }
    return nFound;
}

bool KxEditCtrlPosition::SetFromPoint(KxPoint point, bool bAddScroll, bool bClamp, bool bAllPieces)
{
    Reset();
    if (!m_pOwner || m_pOwner->m_tokens.IsEmpty() || m_pOwner->m_layout.m_pieces.empty())
        return false;
    if (bAddScroll)
        point = point + KxPoint{m_pOwner->m_nScrollX, m_pOwner->m_nScrollY};
    const KxEditCtrlLayout& layout = m_pOwner->m_layout;
    const KxRect& first = layout.m_lines.front();
    const KxRect& last = layout.m_lines.back();
    if (bClamp)
    {
        const bool bSingleLine = !m_pOwner->m_bMultiLine;
        // A point above the text means its start and one below it its end. In a single line, the
        // left side and, unless it runs right to left, the right side count likewise.
        if (point.y < first.top || (bSingleLine && point.x < m_pOwner->m_textRect.left))
        {
            MoveToStart(WHOLE_TEXT);
            return true;
        }
        if (point.y >= last.bottom ||
            (bSingleLine && !m_pOwner->m_bRightToLeft && point.x > layout.m_pieces.back().GetRight()))
        {
            MoveToEnd(WHOLE_TEXT);
            return true;
        }
    }
    const int nLine = layout.GetLineAt(point.y);
    const KxRect line = layout.GetLineRect(nLine, false);
    const int nPiece =
        point.y >= line.top && point.y < line.bottom ? FindNearestPiece(layout, nLine, point.x, bAllPieces) : -1;
    if (nPiece < 0)
    {
        if (bClamp)
            MoveToEnd(WHOLE_TEXT);
        return bClamp;
    }
    const KxEditCtrlTextDrawPiece& piece = layout.m_pieces[size_t(nPiece)];
    // The nearest piece need not lie under the point, and without clamping only a real hit counts.
    if (!bClamp && (point.x < piece.m_nX || point.x >= piece.GetRight()))
        return false;
    m_nToken = piece.m_nToken;
    m_nOffset = std::max(piece.m_nIndex, 0);
    m_nPiece = nPiece;
    // Behind is the right half of the piece, or the left half in right-to-left text. For a piece
    // from 10 to 20, x = 16 gives 32 > 30.
    const bool bBehind = (2 * point.x > piece.m_nX + piece.GetRight()) != m_pOwner->m_bRightToLeft;
    if (!bBehind || piece.m_character == '\n')
        return true;
    // Behind the last character of a wrapped line the caret would stand on the next one.
    KxEditCtrlPosition next = *this;
    next.Step(1);
    // The end of the token is excepted, or a click behind its last character could not reach it.
    if (!layout.IsLastOnLine(nPiece) || next.IsAtTokenEnd())
        m_nOffset = next.m_nOffset;
    return true;
}
