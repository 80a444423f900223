/*
 * Turns positions in the text into places in the window, and with them draws the caret, scrolls,
 * and takes or ends the focus. TakeFocus puts selection, token, undo state and layout in order
 * before UpdateCaret measures anything; EndEditing stops the blinking and empties the caret
 * rectangle. Handlers that run during a change of focus may close the window, so IsWindow is asked
 * before going on.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"

#include <algorithm>

namespace
{
constexpr uint32_t TIMER_BLINK = 2;
constexpr uint32_t BLINK_TIME = 530;   // ms
}   // namespace

int KxEditCtrlData::GetCaretX(const KxEditCtrlPosition& position, int& nLine)
{
    const auto getEdge = [this](int nOfLine)
    {
        const KxRect line = m_layout.GetLineRect(nOfLine, false);
        return m_bRightToLeft ? line.right : line.left;
    };
    nLine = 0;
    const int nPiece = position.IsValid() ? m_layout.FindPiece(position.m_nToken, position.m_nOffset) : -1;
    // Without a piece, as in an empty text, the caret stands at the starting edge of the first
    // line.
    if (nPiece < 0)
        return getEdge(0);
    const KxEditCtrlTextDrawPiece& piece = m_layout.m_pieces[size_t(nPiece)];
    nLine = piece.m_nLine;
    const bool bBefore = position.m_nOffset <= piece.m_nIndex;
    // Behind a line break the caret belongs to the start of the next line, so the line number goes
    // up as well.
    if (!bBefore && piece.m_character == '\n')
        return getEdge(++nLine);
    // Before a character is its left side, or its right side when the text runs right to left;
    // behind it is the opposite one.
    return bBefore != m_bRightToLeft ? piece.m_nX : piece.GetRight();
}

void KxEditCtrlData::UpdateCaret()
{
    KxEditCtrl* pWindow = GetWnd();
    if (!pWindow)
        return;
    int nLine = 0;
    const int x = GetCaretX(m_selection.m_caret, nLine) - m_nScrollX;
    const KxRect line = m_layout.GetLineRect(nLine, true);
    const int nHeight = GetFontHeight();
    const KxRect caret = KxRect::At({x, (line.top + line.bottom - nHeight) / 2}, {1, nHeight});
    // An unmoved caret returns here, so its blinking is not started over.
    if (caret == m_caretRect)
        return;
    pWindow->InvalidateRect(false, &m_caretRect, false);
    pWindow->InvalidateRect(false, &caret, false);
    m_caretRect = caret;
    m_nBlinkCount = 0;
    pWindow->SetTimer(TIMER_BLINK, BLINK_TIME);
}

void KxEditCtrlData::ScrollToPosition(const KxEditCtrlPosition& position)
{
    KxEditCtrl* pWindow = GetWnd();
    if (!pWindow || m_layout.m_lines.empty())
        return;
    int nLine = 0;
    const int x = GetCaretX(position, nLine);
    int nLastLine = 0;
    KxEditCtrlPosition end(this);
    end.MoveToEnd(KxEditCtrlPosition::WHOLE_TEXT);
    const int nEndX = GetCaretX(end, nLastLine);
    // Moves no further than needed: with a text rectangle from 4 to 104, x 150 and no scrolling
    // yet, the range is 46 to 146, so 46 is taken and the caret stands at the right edge.
    int nScrollX = std::clamp(m_nScrollX, x - m_textRect.right, x - m_textRect.left);
    nScrollX = m_bMultiLine ? 0 : std::max(std::min(nScrollX, std::max(nEndX - m_textRect.GetWidth(), 0)), 0);

    int nScrollY = 0;
    if (m_bMultiLine && m_layout.IsTallerThan(m_textRect))
    {
        const KxRect line = m_layout.GetLineRect(nLine, false);
        // Keeps up to one font height free around the line. With a height of 100, a font of 16 and
        // a line from 200 to 220, scrolling from 0 goes to 136, and the line ends at 84.
        const int nMargin = std::clamp(m_textRect.GetHeight() - line.GetHeight(), 0, GetFontHeight());
        nScrollY = std::min(std::max(nMargin + line.bottom - m_textRect.GetHeight(), m_nScrollY),
                            std::max(line.top - nMargin, 0));
        nScrollY = std::max(nScrollY, 0);
    }
    if (nScrollX == m_nScrollX && nScrollY == m_nScrollY)
        return;
    m_nScrollX = nScrollX;
    m_nScrollY = nScrollY;
    LayoutScrollbars();
    pWindow->Redraw();
}

void KxEditCtrlData::SelectAll()
{
    m_selection.m_anchor.MoveToStart(KxEditCtrlPosition::WHOLE_TEXT);
    m_selection.MoveToEnd(KxEditCtrlPosition::WHOLE_TEXT, KxEditCtrlSelection::CARET);
    if (KxEditCtrl* pWindow = GetWnd())
        pWindow->Redraw();
}

void KxEditCtrlData::MoveCaretToStart()
{
    m_selection.MoveToStart(KxEditCtrlPosition::WHOLE_TEXT, KxEditCtrlSelection::BOTH);
}

void KxEditCtrlData::MoveCaretToEnd()
{
    m_selection.MoveToEnd(KxEditCtrlPosition::WHOLE_TEXT, KxEditCtrlSelection::BOTH);
}

// The caret stands in a token, where needed in a new, empty one.
void KxEditCtrlData::EnsureCaretToken()
{
    KxEditCtrlPosition& caret = m_selection.m_caret;
    if (caret.IsValid() && !(AppendsTokenOnFocus() && !caret.GetToken()->IsEmpty()))
        return;
    // The count itself is allowed, as inserting there appends; a negative index becomes 0.
    caret.m_nToken = std::clamp(caret.m_nToken, 0, m_tokens.GetCount());
    caret.m_nOffset = 0;
    m_tokens.InsertAt(caret.m_nToken, CreateTextToken({}));
    m_selection.m_anchor = caret;
}

bool KxEditCtrlData::TakeFocus(const KxEditCtrlPosition* pPosition, int nSelectAll)
{
    KxEditCtrl* pWindow = GetWnd();
    // Setting the focus can run handlers that ask for it again; such a nested call ends here.
    if (m_bTakingFocus || !pWindow)
        return false;
    m_bTakingFocus = true;
    const bool bWasFocused = m_bFocused;
    const bool bEditable = IsEnabled() && m_nReadOnly != NO_CARET;
    if (bEditable)
    {
        if (!bWasFocused)
            OnTakeFocus();
        // Set before SetFocus, so that handlers called from it already find the control in its
        // focused state.
        m_bFocused = true;
    }
    pWindow->SetFocus();
    m_bTakingFocus = false;
    pWindow->Redraw();
    if (!bEditable || !pWindow->IsWindow())
        return false;

    pWindow->SetTimer(TIMER_BLINK, BLINK_TIME);
    m_nBlinkCount = 0;
    if (pPosition)
    {
        m_selection.m_caret = *pPosition;
        m_selection.m_anchor = *pPosition;
    }
    m_selection.Validate();
    EnsureCaretToken();
    if (m_states.IsEmpty())
        SaveState();   // the first change can be undone too
    // Lays the text out, with the token that may be new, before the caret is measured; it notifies
    // nobody if the text is the same.
    OnContentChanged(false, NORMAL);
    if (!pWindow->IsWindow())
        return false;
    // A field that already had the focus keeps its selection.
    if (!bWasFocused && (nSelectAll < 0 ? m_bSelectAllOnFocus : nSelectAll != 0))
        SelectAll();
    UpdateCaret();
    return true;
}

bool KxEditCtrlData::FocusIfNotFocused(int nSelectAll)
{
    return !m_bFocused && Focus(nSelectAll);
}

void KxEditCtrlData::EndEditing(bool bNotify)
{
    m_bMouseSelecting = false;
    ReleaseMouseCapture();
    if (!m_bFocused)
        return;
    // Cleared before the handlers run, so a second call from one of them returns above.
    m_bFocused = false;
    KxEditCtrl* pWindow = GetWnd();
    if (!pWindow)
        return;
    pWindow->KillTimer(TIMER_BLINK);
    pWindow->InvalidateRect(false, &m_caretRect, false);
    // Empty, so that the next UpdateCaret sees a difference and draws the caret again.
    m_caretRect = {};
    OnFocusLost();
    if (bNotify && pWindow->IsWindow())
        OnContentChanged(false, NORMAL);
}

void KxEditCtrlData::ShowMenuButtonMenu()
{
    if (!m_bShowMenuButton || !m_menuButton)
        return;
    const KxRect button = m_menuButton->GetWindowRect();
    FocusIfNotFocused(0);
    if (GetWnd()->IsWindow())
        ShowContextMenu({button.left + 4, (button.top + button.bottom) / 2 + 8});
}
