/*
 * Computes the place of every character and answers lookups from points and text positions.
 * LayoutAll either rebuilds everything or redoes only the changed paragraphs. In a rebuild each
 * token calls back into AddPiece and AddFormat, and BreakLines then places the new pieces. These
 * steps share m_nToken, m_nX and the last entry of m_lines, so a line must be open before pieces
 * are placed. The binary searches depend on pieces staying sorted by token and by line.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlLayout.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/text/KxCombiningMark.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"

#include <algorithm>
#include <climits>
#include <cstring>

KxEditCtrlTextDrawFormat::~KxEditCtrlTextDrawFormat()
{
    if (m_pFont)
        m_pFont->Release();
}

KxEditCtrlLayout::KxEditCtrlLayout(KxEditCtrlData* pOwner) : m_pOwner(pOwner)
{
    std::fill(std::begin(m_sizes), std::end(m_sizes), KxSize{-1, 0});
}

KxEditCtrlLayout::~KxEditCtrlLayout() = default;

// The text is remembered only for a single plain token in a multi-line control. In other cases it
// is stored empty, which forces a full layout the next time.
void KxEditCtrlLayout::LayoutAll(const KxRect& rect)
{
    m_nGeneration++;
    const KxString text = m_pOwner->m_tokens.GetCount() == 1 && !m_pOwner->m_bMarkup && m_pOwner->m_bMultiLine
                              ? m_pOwner->m_tokens[0]->GetText()
                              : KxString();
    const int nLineHeight = m_pOwner->GetFontHeight();
    // Kept lines are valid only if the rectangle, line height and password display are unchanged,
    // since all three affect where pieces stand.
    const bool bSame = rect == m_rect && nLineHeight == m_nLineHeight && m_bLaidOutPassword == m_pOwner->m_bPassword;
    m_rect = rect;
    m_nLineHeight = nLineHeight;
    m_bLaidOutPassword = m_pOwner->m_bPassword;
    if (bSame && !m_laidOutText.IsEmpty() && !text.IsEmpty())
        LayoutChangedParagraphs(text);
    else
        LayoutFromStart();
    m_laidOutText = text;
}

void KxEditCtrlLayout::LayoutFromStart()
{
    m_changed = {m_rect.left, m_rect.top, m_rect.right, INT_MAX};
    m_lines.clear();
    m_pieces.clear();
    m_formats.RemoveAll();
    // Format 0 has no font or colour of its own, so pieces added without a format look like the
    // control.
    m_formats.Add(new KxEditCtrlTextDrawFormat);

    NewLine();
    for (m_nToken = 0; m_nToken < m_pOwner->m_tokens.GetCount(); m_nToken++)
    {
        const int nFirst = int(m_pieces.size());
        m_pOwner->m_tokens[m_nToken]->BuildPieces(*this);
        BreakLines(nFirst, int(m_pieces.size()));
    }
    // An empty text still gets one piece, with character 0, so that its line has something to find
    // and measure.
    if (m_pieces.empty())
    {
        m_nToken = 0;
        AddPiece(0, 0);
        BreakLines(0, 1);
    }
    // This extra line begins where the text ends. LayoutChangedParagraphs and IsTallerThan count
    // on it.
    if (m_pOwner->m_bMultiLine)
        NewLine();
    else
        CenterLine();
}

// Only what lies between the unchanged start and the unchanged end of the text is broken into lines anew, from the
// start of the first changed paragraph to the end of the last one. The text has one piece for each character.
void KxEditCtrlLayout::LayoutChangedParagraphs(const KxString& text)
{
    const wchar_t* pOld = m_laidOutText;
    const wchar_t* pNew = text;
    const int nOldLength = m_laidOutText.GetLength();
    const int nNewLength = text.GetLength();
    const int nShared = std::min(nOldLength, nNewLength);
    const int nPrefix = int(std::mismatch(pOld, pOld + nShared, pNew).first - pOld);
    int nSuffix = 0;
    // The limit keeps the end from overlapping the start: from "aa" to "aaa" the prefix takes 2
    // characters and the suffix 0, not 2 again.
    while (nSuffix < nShared - nPrefix && pOld[nOldLength - 1 - nSuffix] == pNew[nNewLength - 1 - nSuffix])
        nSuffix++;

    int nFirst = nPrefix;
    while (nFirst > 0 && pNew[nFirst - 1] != '\n')
        nFirst--;
    // The changed range runs through the next line break in the unchanged end. From "ab\ncd\nef"
    // to "ab\ncXd\nef" the prefix and suffix are both 4, nFirst is 3, nEnd is 7 and nOldEnd is 6,
    // so only the middle paragraph is redone.
    const int nBreak = int(std::find(pNew + nNewLength - nSuffix, pNew + nNewLength, '\n') - pNew);
    const int nEnd = std::min(nBreak + 1, nNewLength);
    const int nLonger = nNewLength - nOldLength;
    const int nOldEnd = nEnd - nLonger;

    // The last line is always an empty one more.
    const int nFirstLine = nFirst < nOldLength ? m_pieces[size_t(nFirst)].m_nLine : int(m_lines.size()) - 2;
    const int nTailLine = nOldEnd < nOldLength ? m_pieces[size_t(nOldEnd)].m_nLine : int(m_lines.size()) - 1;
    // Copied before the resize below discards them.
    const std::vector<KxRect> tailLines(m_lines.begin() + nTailLine, m_lines.end());
    m_lines.resize(size_t(nFirstLine));
    NewLine();

    // The new pieces are made behind the old ones and then take their place.
    m_nToken = 0;
    for (int n = nFirst; n < nEnd; n++)
        AddPiece(pNew[n], n);
    BreakLines(nOldLength, int(m_pieces.size()));
    // With no old text left behind the change, nothing has opened the line that follows the text
    // yet.
    if (nOldEnd == nOldLength)
        NewLine();
    // Copied out first, because the move below can overwrite the new pieces when the text grew.
    // The vector already has room for the moved tail, as the new pieces were appended to it.
    const std::vector<KxEditCtrlTextDrawPiece> changed(m_pieces.begin() + nOldLength, m_pieces.end());
    KxEditCtrlTextDrawPiece* pPieces = m_pieces.data();
    std::memmove(pPieces + nEnd, pPieces + nOldEnd, size_t(nOldLength - nOldEnd) * sizeof(*pPieces));
    std::copy(changed.begin(), changed.end(), pPieces + nFirst);
    // This never grows the vector, so pPieces remains valid for the loop at the end.
    m_pieces.resize(size_t(nNewLength));

    // What follows goes on where the new lines end.
    const int nNextLine = int(m_lines.size()) - 1;
    const int nDown = m_lines.back().top - tailLines.front().top;
    // If the tail kept its height, only the band of new lines differs. Otherwise everything below
    // has moved too.
    m_changed = {m_rect.left, m_lines[size_t(nFirstLine)].top, m_rect.right, nDown ? INT_MAX : m_lines.back().top};
    // The open line is dropped because the first tail line takes its place.
    m_lines.pop_back();
    for (const KxRect& line : tailLines)
        m_lines.push_back(line.GetMoved({0, nDown}));
    // Tail pieces keep their x, since they begin a paragraph. Only the index and line number
    // shift, in the example above by 1 and 0.
    for (int n = nEnd; n < nNewLength; n++)
    {
        pPieces[n].m_nIndex += nLonger;
        pPieces[n].m_nLine += nNextLine - nTailLine;
    }
}

IKxFont* KxEditCtrlLayout::GetFormatFont(int nFormat) const
{
    IKxFont* pFont = m_formats[nFormat]->m_pFont;
    return pFont ? pFont : m_pOwner->GetFont();
}

static KxSize MeasureText(const wchar_t* pText, IKxFont* pFont)
{
    return GetTextSize(pText, pFont, KX_TEXT_ONE_LINE | KX_TEXT_PLAIN);
}

static KxSize MeasureCharacter(wchar_t character, IKxFont* pFont)
{
    const wchar_t text[] = {character, 0};
    // A tab is as wide as four spaces. A line break gets the width of one space, so it takes up
    // room on its line.
    return MeasureText(character == '\t' ? L"    " : character == '\n' ? L" " : text, pFont);
}

KxSize KxEditCtrlLayout::Measure(wchar_t character, int nFormat)
{
    if (m_pOwner->m_bPassword && character)
        character = '*';
    IKxFont* pFont = GetFormatFont(nFormat);
    // Both caches hold sizes in the control's own font, so a format with another font is measured
    // each time.
    if (m_formats[nFormat]->m_pFont)
        return MeasureCharacter(character, pFont);
    if (uint32_t(character) < std::size(m_sizes))
    {
        KxSize& size = m_sizes[character];
        if (size.cx < 0)
            size = MeasureCharacter(character, pFont);
        return size;
    }
    if (const auto* pKnown = m_pOwner->m_characterSizes.Lookup(character))
        return pKnown->m_value;
    const KxSize size = MeasureCharacter(character, pFont);
    m_pOwner->m_characterSizes.SetAt(character, size);
    return size;
}

void KxEditCtrlLayout::ForgetSizes()
{
    std::fill(std::begin(m_sizes), std::end(m_sizes), KxSize{-1, 0});
    m_pOwner->m_characterSizes.RemoveAll();
    // Kept lines were measured in the old font, so the next layout must do all of them.
    m_laidOutText.Empty();
}

// What stands before the last piece of a changed paragraph may be anything, but then a line break.
bool KxEditCtrlLayout::IsMarkOfLast(wchar_t character, int nIndex) const
{
    if (!IsCombiningMark(character) || m_pOwner->m_bPassword || m_pieces.empty())
        return false;
    const KxEditCtrlTextDrawPiece& last = m_pieces.back();
    // Spaces and line breaks carry no mark. The index test rejects an old piece still standing at
    // the end of the vector during a partial layout, when it comes from later in the text.
    return last.m_nToken == m_nToken && last.m_nIndex >= 0 && last.m_nIndex < nIndex && last.m_character > ' ';
}

// The piece must be an element of m_pieces, not a copy, because its marks are read from the
// elements behind it.
KxString KxEditCtrlLayout::GetLetter(const KxEditCtrlTextDrawPiece& piece) const
{
    KxString letter(m_pOwner->m_bPassword ? L'*' : piece.m_character);
    const KxEditCtrlTextDrawPiece* pEnd = m_pieces.data() + m_pieces.size();
    for (const auto* p = &piece + 1; p < pEnd && (p->m_nFlags & KxEditCtrlTextDrawPiece::MARK); p++)
        letter.AppendChar(p->m_character);
    return letter;
}

void KxEditCtrlLayout::AddPiece(wchar_t character, int nIndex, int nFormat, unsigned nFlags, int nTagPosition)
{
    const bool bMark = IsMarkOfLast(character, nIndex);
    // A mark takes no room itself. For 'e' followed by U+0301 the second piece gets width 0, and
    // the 'e' is measured again below together with its mark.
    const KxSize size = bMark ? KxSize{} : Measure(character, nFormat);
    if (bMark)
        nFlags |= KxEditCtrlTextDrawPiece::MARK;
    m_pieces.push_back({character, m_nToken, nIndex, nTagPosition, 0, 0, uint16_t(std::clamp(size.cx, 0, 0xFFFF)),
                        uint16_t(std::clamp(size.cy, 0, 0xFFFF)), uint16_t(nFlags), uint16_t(nFormat)});
    if (!bMark)
        return;
    auto letter = m_pieces.end() - 2;
    while (letter->m_nFlags & KxEditCtrlTextDrawPiece::MARK)
        letter--;
    const int nWidth = MeasureText(GetLetter(*letter), GetFormatFont(letter->m_nFormat)).cx;
    letter->m_nWidth = uint16_t(std::clamp(nWidth, 0, 0xFFFF));
}

int KxEditCtrlLayout::AddFormat(int nSizePercent, int nWeightPercent, bool bItalic, int nColor, uint32_t nFlags)
{
    // A piece stores its format in 16 bits, so 65535 is the last usable index. Beyond that the
    // control's own look is used.
    if (m_formats.GetCount() > 0xFFFF)
        return 0;
    IKxFontManager* pFonts = KxImageApp::GetFontManager();
    auto* pFormat = new KxEditCtrlTextDrawFormat;
    pFormat->m_pFont = pFonts ? pFonts->CreateForControl(nSizePercent, nWeightPercent, bItalic) : nullptr;
    pFormat->m_nColor = nColor;
    pFormat->m_nFlags = nFlags;
    return m_formats.Add(pFormat);
}

void KxEditCtrlLayout::NewLine()
{
    const int nTop = m_lines.empty() ? m_rect.top : m_lines.back().bottom;
    m_lines.push_back({m_rect.left, nTop, m_rect.right, nTop + m_nLineHeight});
    // Right-to-left text starts at the right edge, and PlaceWord moves m_nX leftwards.
    m_nX = m_pOwner->m_bRightToLeft ? m_rect.right : m_rect.left;
}

void KxEditCtrlLayout::PlaceWord(int nFirst, int nEnd)
{
    const int nLine = int(m_lines.size()) - 1;
    KxRect& line = m_lines.back();
    for (int n = nFirst; n < nEnd; n++)
    {
        KxEditCtrlTextDrawPiece& piece = m_pieces[size_t(n)];
        // m_nX of a piece is its left edge in both directions, so the width comes off before
        // storing it here and is added after storing it otherwise.
        if (m_pOwner->m_bRightToLeft)
            m_nX -= piece.m_nWidth;
        piece.m_nX = m_nX;
        if (!m_pOwner->m_bRightToLeft)
            m_nX += piece.m_nWidth;
        piece.m_nLine = nLine;
        // A tall piece stretches its line. NewLine starts at this bottom, so words must be placed
        // before the next line opens.
        line.bottom = std::max(line.bottom, line.top + piece.m_nHeight);
    }
}

// Collects pieces into a word and places it once its end is known. With a width of 100 and pieces
// of 10, "aaaa bbbbbbb" places "aaaa " up to 50. At the sixth b, 50 + 50 + 10 exceeds 100, so a
// new line opens and the whole second word lands there.
void KxEditCtrlLayout::BreakLines(int nFirst, int nEnd)
{
    const bool bWrap = m_pOwner->m_bMultiLine;
    int nWord = nFirst;   // where the word begins that is not placed yet
    int nWordWidth = 0;
    for (int n = nFirst; n < nEnd; n++)
    {
        const KxEditCtrlTextDrawPiece& piece = m_pieces[size_t(n)];
        const int nUsed = m_pOwner->m_bRightToLeft ? m_rect.right - m_nX : m_nX - m_rect.left;
        if (bWrap && nUsed + nWordWidth + piece.m_nWidth > m_rect.GetWidth())
        {
            if (nWord < n && nUsed == 0)   // wider than a whole line: broken inside
            {
                PlaceWord(nWord, n);
                nWord = n;
                nWordWidth = 0;
            }
            NewLine();
        }
        nWordWidth += piece.m_nWidth;
        // A space or line break belongs to the word before it, and the last piece closes a word
        // even without either.
        if (piece.m_character != ' ' && piece.m_character != '\n' && n < nEnd - 1)
            continue;
        PlaceWord(nWord, n + 1);
        nWord = n + 1;
        nWordWidth = 0;
        if (piece.m_character == '\n')
            NewLine();
    }
}

void KxEditCtrlLayout::CenterLine()
{
    const int nFree = m_rect.right - m_nX;
    if (m_pOwner->IsTextCentered() && !m_pOwner->m_tokens.IsEmpty() && nFree > 1)
        for (KxEditCtrlTextDrawPiece& piece : m_pieces)
            piece.m_nX += nFree / 2;
    // Half the spare height goes above the line: 30 high with a line of 20 moves it down by 5.
    const int nDown = (m_rect.GetHeight() - m_nLineHeight) / 2;
    if (m_lines.size() == 1 && nDown >= 1)
        m_lines[0] = m_lines[0].GetMoved({0, nDown});
}

KxRect KxEditCtrlLayout::GetLineRect(int nLine, bool bScrolled) const
{
    if (nLine < 0 || nLine >= int(m_lines.size()))
        return {};
    return m_lines[size_t(nLine)].GetMoved({0, bScrolled ? -m_pOwner->m_nScrollY : 0});
}

bool KxEditCtrlLayout::IsTallerThan(const KxRect& rect) const
{
    return !m_lines.empty() && m_lines.back().top > rect.bottom;
}

int KxEditCtrlLayout::GetLineAt(int y) const
{
    const auto found =
        std::partition_point(m_lines.begin(), m_lines.end(), [y](const KxRect& line) { return line.bottom <= y; });
    return std::min(int(found - m_lines.begin()), int(m_lines.size()) - 1);
}

void KxEditCtrlLayout::GetPieceRangeInBand(int nTop, int nBottom, int& nFirst, int& nLast) const
{
    const int nFirstLine = GetLineAt(nTop);
    const auto firstOfLine = [this](int nLine)
    {
        const auto found =
            std::partition_point(m_pieces.begin(), m_pieces.end(),
                                 [nLine](const KxEditCtrlTextDrawPiece& piece) { return piece.m_nLine < nLine; });
        return int(found - m_pieces.begin());
    };
    int nEndLine = nFirstLine;
    while (nEndLine >= 0 && nEndLine < int(m_lines.size()) && m_lines[size_t(nEndLine)].top < nBottom)
        nEndLine++;
    nFirst = firstOfLine(nFirstLine);
    nLast = firstOfLine(nEndLine) - 1;
    // A band without pieces, such as one over the empty last line, gives the range of all pieces.
    if (nLast < nFirst)
    {
        nFirst = 0;
        nLast = int(m_pieces.size()) - 1;
    }
}

int KxEditCtrlLayout::FindPiece(int nToken, int nOffset) const
{
    const auto isBefore = [nToken](const KxEditCtrlTextDrawPiece& piece) { return piece.m_nToken < nToken; };
    const int nFirst = int(std::partition_point(m_pieces.begin(), m_pieces.end(), isBefore) - m_pieces.begin());
    if (!m_pOwner->m_bMarkup)
    {
        const auto isOfToken = [nToken](const KxEditCtrlTextDrawPiece& piece) { return piece.m_nToken <= nToken; };
        const int nEnd = int(std::partition_point(m_pieces.begin(), m_pieces.end(), isOfToken) - m_pieces.begin());
        // Plain text has one piece for each character, so the offset leads straight to it. The
        // position behind the last character gives the last piece: offset 5 of 5 pieces gives 4.
        return nFirst < nEnd ? std::clamp(nFirst + nOffset, nFirst, nEnd - 1) : -1;
    }
    int nFound = -1;
    // With markup an offset may fall inside a tag, so the last piece at or before it is taken, or
    // the first real one if all come later. Made-up pieces are skipped.
    for (int n = nFirst; n < int(m_pieces.size()) && m_pieces[size_t(n)].m_nToken == nToken; n++)
        if (m_pieces[size_t(n)].m_nIndex >= 0 && (nFound < 0 || m_pieces[size_t(n)].m_nIndex <= nOffset))
            nFound = n;
    return nFound;
}

bool KxEditCtrlLayout::IsLastOnLine(int nPiece) const
{
    // Pieces without width, such as marks, don't count, so a letter followed only by its marks is
    // still the last on its line.
    for (int n = nPiece + 1; n < int(m_pieces.size()); n++)
        if (m_pieces[size_t(n)].m_nWidth > 0)
            return m_pieces[size_t(n)].m_nLine != m_pieces[size_t(nPiece)].m_nLine;
    return true;
}
