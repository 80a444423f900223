/*
 * Arranges the edit control, paints it and follows the pointer over it. OnSize divides the
 * remaining rectangle among frame, scrollbars, buttons and text; LayoutText then lays out the text
 * and scrolls to the caret. OnTextLayoutNeeded repeats only that last part when it can. OnDraw
 * clips to m_textRect and calls KxEditCtrlLayout::Draw, which passes the pieces in view to
 * CheckSpelling and DrawPiece. Pieces are kept in text coordinates, so the scroll offset is added
 * on the way in and subtracted when painting.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/CLayoutHelper.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"

#include <climits>
#include <utility>

namespace
{
constexpr uint32_t SPELLING_MARK = 0xFFFF0000;   // a pixel: pure red
}   // namespace

// The range of a token's text that is selected.
static std::pair<int, int> GetSelectedRange(const KxEditCtrlData& data, int nToken)
{
    const KxEditCtrlPosition& start = data.m_selection.GetStart();
    const KxEditCtrlPosition& end = data.m_selection.GetEnd();
    if (!data.m_bFocused || nToken < start.m_nToken || nToken > end.m_nToken)
        return {0, 0};
    // Only the first and the last selected token are cut at an offset. From token 1, offset 4 to
    // token 3, offset 2, token 1 gives {4, INT_MAX}, token 2 {0, INT_MAX} and token 3 {0, 2}.
    return {nToken == start.m_nToken ? start.m_nOffset : 0, nToken == end.m_nToken ? end.m_nOffset : INT_MAX};
}

static bool IsHot(const KxEditCtrlTextDrawPiece& piece)
{
    // The key is read at each call, so the answer for a website can change while the pointer
    // rests.
    return (piece.m_nFlags & KxEditCtrlTextDrawPiece::LINK) ||
           ((piece.m_nFlags & KxEditCtrlTextDrawPiece::WEBSITE) && IsKeyDown(KEY_CONTROL));
}

// The pieces of the link under the pointer.
void KxEditCtrlLayout::FindHotLink(KxPoint mouse, int& nFirst, int& nLast) const
{
    // 0 and -1 form an empty range, which no piece in Draw can fall into.
    nFirst = 0;
    nLast = -1;
    KxEditCtrlPosition position(m_pOwner);
    const int nPieces = int(m_pieces.size());
    if (!m_pOwner->m_bMarkup || !position.SetToPieceAt(mouse) || position.m_nPiece < 0 ||
        position.m_nPiece >= nPieces || !IsHot(m_pieces[size_t(position.m_nPiece)]))
        return;
    nFirst = position.m_nPiece;
    nLast = position.m_nPiece;
    // Neighbours are added while they are hot, so that a link changes colour as a whole, even over
    // several lines. Two links with no other piece between them count as one.
    while (nFirst > 0 && IsHot(m_pieces[size_t(nFirst - 1)]))
        nFirst--;
    while (nLast < nPieces - 1 && IsHot(m_pieces[size_t(nLast + 1)]))
        nLast++;
}

void KxEditCtrlLayout::CheckSpelling(KxEditCtrlTextDrawPiece& piece)
{
    // Without a spell checker the piece is not marked as checked, so it still gets its turn once
    // there is one.
    if ((piece.m_nFlags & KxEditCtrlTextDrawPiece::SPELLING_CHECKED) || !m_pOwner->m_pSpellChecker ||
        piece.m_nIndex < 0)
        return;
    piece.m_nFlags |= KxEditCtrlTextDrawPiece::SPELLING_CHECKED;
    KxEditCtrlToken* pToken = m_pOwner->m_tokens[piece.m_nToken];
    int nStart = 0;
    KxString word = pToken->GetText().GetWordAt(piece.m_nIndex, nullptr, &nStart, true);
    if (word.IsEmpty())
        return;
    // No entry means that the word has not been checked yet; an entry holds true for a rejected
    // word. The key is the start of the word, so its other letters find the same entry.
    const auto* pKnown = pToken->m_spelling.Lookup(nStart);
    bool bRejected = pKnown && pKnown->m_value;
    if (!pKnown)
    {
        if (m_pOwner->m_bMarkup)
        {
            KxEditCtrlTagStack tags(m_pOwner);
            word = m_pOwner->GetVisibleText(tags, word, nullptr);
        }
        bRejected = !m_pOwner->m_pSpellChecker->Check(word);
        pToken->m_spelling.SetAt(nStart, bRejected);
    }
    if (bRejected)
        piece.m_nFlags |= KxEditCtrlTextDrawPiece::MISSPELLED;
}

void KxEditCtrlLayout::Draw(CGDIBuffer* pBuffer, KxPoint mouse)
{
    // With m_nScrollY at 100, a buffer from 0 to 50 asks for the pieces between 100 and 150.
    const KxRect band = pBuffer->GetBounds().GetMoved({m_pOwner->m_nScrollX, m_pOwner->m_nScrollY});
    int nFirst = 0;
    int nLast = -1;
    GetPieceRangeInBand(band.top, band.bottom, nFirst, nLast);
    int nHotFirst = 0;
    int nHotLast = -1;
    FindHotLink(mouse, nHotFirst, nHotLast);

    int nToken = -1;
    std::pair<int, int> selected;
    for (int n = nFirst; n <= nLast; n++)
    {
        KxEditCtrlTextDrawPiece& piece = m_pieces[size_t(n)];
        if (piece.GetRight() <= band.left || piece.m_nX >= band.right)
            continue;
        if (piece.m_nToken != nToken)
        {
            nToken = piece.m_nToken;
            m_pOwner->m_tokens[nToken]->m_spelling.RemoveAll();   // the text may be another one
            selected = GetSelectedRange(*m_pOwner, nToken);
        }
        CheckSpelling(piece);
        // The end is exclusive: {2, 5} selects the pieces with index 2, 3 and 4.
        DrawPiece(piece, pBuffer, piece.m_nIndex >= selected.first && piece.m_nIndex < selected.second,
                  n >= nHotFirst && n <= nHotLast);
    }
}

void KxEditCtrlLayout::DrawPiece(const KxEditCtrlTextDrawPiece& piece, CGDIBuffer* pBuffer, bool bSelected, bool bHot)
{
    const KxRect line = GetLineRect(piece.m_nLine, true);
    const int nLeft = piece.m_nX - m_pOwner->m_nScrollX;
    // The width is that of the piece but the height that of the line, so the selection background
    // is equally high behind small and large letters.
    const KxRect rect{nLeft, line.top, nLeft + piece.m_nWidth, line.bottom};
    const KxEditCtrlData::CColors& colors = m_pOwner->m_colors;
    IKxImage* pImage = pBuffer->GetImage();
    if (piece.m_character && !(piece.m_nFlags & KxEditCtrlTextDrawPiece::MARK))
    {
        const KxEditCtrlTextDrawFormat& format = *m_formats[piece.m_nFormat];
        // -1 stands for the control's own text colour. Selection goes before hovering, so a
        // selected link keeps the colour of selected text under the pointer.
        int nColor = format.m_nColor != -1 ? format.m_nColor : colors.m_nText;
        if (bSelected)
        {
            pImage->FillRect(rect, uint32_t(colors.m_nSelectionBackground), 255, 255);
            nColor = colors.m_nSelectedText;
        }
        else if (bHot)
            nColor = colors.m_nLinkHover;
        const uint32_t nFlags =
            format.m_nFlags | (piece.m_nFlags & KxEditCtrlTextDrawPiece::LINK ? KX_TEXT_UNDERLINE : 0u);
        // A blank is drawn only if underlined, so that the line under a link does not break
        // between words.
        const bool bVisible = piece.m_character != ' ' || (nFlags & KX_TEXT_UNDERLINE);
        KxRect textRect = rect;
        if (bVisible && piece.m_character != '\t' && piece.m_character != '\n')
            pImage->DrawText(GetLetter(piece), &textRect, uint32_t(nColor), GetFormatFont(piece.m_nFormat),
                             KX_TEXT_MIDDLE | KX_TEXT_ONE_LINE | KX_TEXT_PLAIN | nFlags, -1);
    }
    // Every second pixel of the bottom row is set, starting at an even x to keep the dots in step
    // across pieces: one from 5 to 9 sets 6 and 8, and the next starts at 10.
    if (piece.m_nFlags & KxEditCtrlTextDrawPiece::MISSPELLED)
        for (int x = rect.left + (rect.left & 1); x < rect.right; x += 2)
            pImage->SetPixel(x, rect.bottom - 1, SPELLING_MARK);
}

void KxEditCtrl::OnSize(CLayoutHelper* pLayout)
{
    // Read before anything changes, because LayoutText compares it with the state after the new
    // layout.
    const bool bHadScrollbar = IsScrollable();
    KxControlWnd::OnSize(pLayout);
    // Taken before anything is cut off, so the frame also encloses the scrollbars and the
    // drop-down button.
    m_frameRect = pLayout->GetRemainingRect();
    CreateScrollbars(pLayout);
    if (HasDropDownButton())
        SetControlRect(m_dropDownButton, pLayout->TakeFromRight(GetComboBoxArrowWidth()), true);
    else if (m_nColorScheme == SEARCH_FIELD)
        pLayout->IndentLeft(ScaleForDPI(4));
    pLayout->Indent(m_frameIndent.left, m_frameIndent.top, m_frameIndent.right, m_frameIndent.bottom);

    KxRect menuArea{};
    // Only the room is set aside here. The button is placed after LayoutText, because it is
    // centred on the first line of the text.
    if (m_bShowMenuButton && m_menuButton)
        menuArea = pLayout->SplitLeft(ScaleForDPI(16), ScaleForDPI(2)).GetRemainingRect();
    if (m_nColorScheme != SKIN_FRAME && !IsEmpty())
    {
        if (ShowsGoButton())
            PlaceControlRight(m_goButton, *pLayout, ScaleForDPI(4), PLACE_FILL);
        else if (m_bShowClearButton && ShowsClearButton())
            PlaceControlRight(m_clearButton, *pLayout, ScaleForDPI(4), PLACE_FILL);
    }
    pLayout->IndentVertical(ScaleForDPI(m_bMultiLine ? 4 : 1));
    m_textRect = pLayout->GetRemainingRect();
    LayoutText(bHadScrollbar);

    if (!menuArea.IsEmpty())
    {
        const KxRect line = m_layout.GetLineRect(0, false);
        const KxSize size = m_menuButton->GetPreferredSize({});
        const CLayoutHelper area(KxRect{menuArea.left, line.top, menuArea.right, line.bottom});
        SetControlRect(m_menuButton, area.GetCenteredRect(size.cx, size.cy), true);
    }
    Redraw();
    OnLayoutChanged();
}

void KxEditCtrl::LayoutText(bool bHadScrollbar)
{
    m_layout.LayoutAll(m_textRect);
    LayoutScrollbars();
    // Once the text fits again, an old offset would leave it shifted with no scrollbar to bring it
    // back.
    if (bHadScrollbar && !IsScrollable())
        m_nScrollY = 0;
    ScrollToPosition(m_selection.m_caret);
}

void KxEditCtrl::OnTextLayoutNeeded()
{
    // An emptied text takes the full way, since OnSize gives room to the go and clear buttons only
    // if there is text.
    if (!m_layout.CanLayoutChanges() || IsEmpty() || IsLayoutPending())
    {
        RecalcLayout(false);
        return;
    }
    const int nScrollY = m_nScrollY;
    LayoutText(IsScrollable());
    const KxRect changed = m_layout.m_changed.GetMoved({0, -m_nScrollY}).GetIntersection(m_textRect);
    // A new scroll offset moves all of the text, and a highlight, whether painted last time or due
    // now, may reach beyond the changed rectangle. Otherwise only that rectangle is repainted.
    const bool bAll = m_nScrollY != nScrollY || m_bSelectionPainted || m_selection.HasSelection();
    if (bAll || !changed.IsEmpty())
        InvalidateRect(false, bAll ? nullptr : &changed, false);
    if (m_bFocused)
        UpdateCaret();
    OnLayoutChanged();
}

bool KxEditCtrl::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    RefreshColors();
    // Kept for OnTextLayoutNeeded: the selection may be gone by then while its highlight is still
    // on the screen.
    m_bSelectionPainted = m_bFocused && m_selection.HasSelection();
    IKxImage* pImage = pBuffer->GetImage();
    if (DrawFrame(pBuffer, rect, pointer))
    {
        const KxRect clip = pImage->GetClip(1, 1);
        const KxRect visible = clip.GetIntersection(m_textRect);
        if (!visible.IsEmpty())
        {
            pImage->SetClip(visible, 1);
            m_layout.Draw(pBuffer, pointer);
            // The old clip comes back before the cue text, controls and caret are drawn, or they
            // would be cut off at the edge of the text.
            pImage->SetClip(clip, 1);
        }
    }
    if (m_bFocused)
        UpdateCaret();
    DrawCueText(pBuffer);
    DrawControls(pBuffer, rect, pointer);
    if (!m_caretRect.IsEmpty() && m_nBlinkCount % 2 == 0 && IsFocused())
        pImage->FillRect(m_caretRect, uint32_t(m_colors.m_nText), 255, 255);
    return true;
}

void KxEditCtrl::InvalidateLineAt(KxPoint point)
{
    // The line is looked up in text coordinates, but its rectangle is compared with the point in
    // window coordinates. A point beside it invalidates nothing.
    const KxRect line = m_layout.GetLineRect(m_layout.GetLineAt(point.y + m_nScrollY), true);
    if (line.Contains(point))
        InvalidateRect(false, &line, false);
}

void KxEditCtrl::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
    if (m_bMouseSelecting && m_pressThatSelected && IsDoubleClick(point, 1, false))
        return;   // a hand that is not quite still drags nothing
    if (m_bMouseSelecting)
    {
        // The first real movement puts the anchor where the button went down. The exchange empties
        // m_pressThatSelected, so later movements change only the caret.
        if (const auto start = std::exchange(m_pressThatSelected, {}))
            m_selection.SetFromPoint(*start, true, KxEditCtrlSelection::ANCHOR);
        m_selection.SetFromPoint(point, true, KxEditCtrlSelection::CARET);
        m_selection.Validate();
        Redraw();
    }
    else if (m_bMarkup)   // links look different under the pointer
    {
        // Both lines are needed: the link that the pointer left must lose its colour, and the one
        // it reached must gain it. So m_hoverPoint may change only afterwards.
        InvalidateLineAt(m_hoverPoint);
        InvalidateLineAt(point);
    }
    m_hoverPoint = point;
}

void KxEditCtrl::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
    Redraw();
}

void KxEditCtrl::SetFont(IKxFont* pFont, bool bRedraw, bool bOwned)
{
    // Sizes and the bold font belong to the old font and must go before the base class sets the
    // new one, which may redraw.
    m_layout.ForgetSizes();
    if (m_pBoldFont)
        std::exchange(m_pBoldFont, nullptr)->Release();
    KxControlWnd::SetFont(pFont, bRedraw, bOwned);
}
