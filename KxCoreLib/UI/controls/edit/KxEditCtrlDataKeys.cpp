#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"

#include <algorithm>

namespace
{
constexpr int PAGE = 8;   // lines
}   // namespace

// After a move: what was or is selected looks different, and the caret shows at once.
void KxEditCtrlData::ShowMove(bool bHadSelection)
{
    KxEditCtrl* pWindow = GetWnd();
    m_selection.Validate();
    if (pWindow && (bHadSelection || m_selection.HasSelection()))
        pWindow->Redraw();
    if (m_bFocused)
        UpdateCaret();
}

bool KxEditCtrlData::MoveHorizontally(int nKey, bool bControl, bool bShift)
{
    const bool bRight = nKey == KEY_RIGHT;
    const int nWhich = bShift ? KxEditCtrlSelection::CARET : KxEditCtrlSelection::BOTH;
    const bool bHadSelection = m_selection.HasSelection();
    if (bRight && AcceptInlineCompletion())
        return true;
    if (bControl && bRight)
        m_selection.MoveToEnd(KxEditCtrlPosition::WORD_AND_SPACE, nWhich);
    else if (bControl)
        m_selection.MoveToStart(KxEditCtrlPosition::WORD_AND_SPACE, nWhich);
    else if (bHadSelection && !bShift && (m_selection.m_caret < m_selection.m_anchor) == bRight)
        m_selection.SetPosition(m_selection.m_anchor, KxEditCtrlSelection::BOTH);
    else
        m_selection.Step(bRight ? 1 : -1, nWhich);
    ShowMove(bHadSelection);
    return true;
}

void KxEditCtrlData::MoveVertically(int nLines, bool bShift)
{
    const bool bHadSelection = m_selection.HasSelection();
    int nLine = 0;
    int x = GetCaretX(m_selection.m_caret, nLine);
    if (m_selection.m_caret == m_lineMoveEnd)   // a short line in between does not change the column
        x = m_nLineMoveX;
    const int nTarget = std::clamp(nLine + nLines, 0, int(m_layout.m_lines.size()) - 1);
    if (nTarget == nLine)
        return;
    const KxRect line = m_layout.GetLineRect(nTarget, false);
    m_selection.SetFromPoint({x, (line.top + line.bottom) / 2}, false,
                             bShift ? KxEditCtrlSelection::CARET : KxEditCtrlSelection::BOTH);
    m_lineMoveEnd = m_selection.m_caret;
    m_nLineMoveX = x;
    ShowMove(bHadSelection);
}

void KxEditCtrlData::MoveToEdge(bool bEnd, bool bControl, bool bShift)
{
    const bool bHadSelection = m_selection.HasSelection();
    const int nWhich = bShift ? KxEditCtrlSelection::CARET : KxEditCtrlSelection::BOTH;
    const int nUnit = bControl || !m_bMultiLine ? KxEditCtrlPosition::WHOLE_TEXT : KxEditCtrlPosition::LINE;
    if (bEnd)
        m_selection.MoveToEnd(nUnit, nWhich);
    else
        m_selection.MoveToStart(nUnit, nWhich);
    ShowMove(bHadSelection);
}

// The key is never used up: where it does not close the dialog, the control asked for it before.
bool KxEditCtrlData::ProcessReturn()
{
    KxEditCtrl* pWindow = GetWnd();
    if (m_bEnterNotifies)
    {
        pWindow->Notify(NOTIFY_ENTER);
        if (!pWindow->IsWindow())
            return false;
    }
    if (m_bEnterEndsEditing)
        OnFocusLost();
    else if (m_bMultiLine)
        InsertText(L"\n", false, 0, 0);
    else if (m_selection.m_caret.IsValid())
        OnEnter();
    return false;
}

bool KxEditCtrlData::ProcessEscape(bool bShift)
{
    if (bShift && !IsWritable())
        return true;
    if (bShift)
        ClearText(true);
    else
        GetWnd()->Notify(NOTIFY_CANCELLED);
    return false;
}

// With Control the rest of the word goes.
void KxEditCtrlData::DeleteByKey(int nDirection, bool bControl)
{
    if (!IsWritable())
        return;
    const bool bWord = bControl && !m_selection.HasSelection();
    if (bWord && nDirection > 0)
        m_selection.MoveToEnd(KxEditCtrlPosition::WORD_AND_SPACE, KxEditCtrlSelection::CARET);
    else if (bWord)
        m_selection.MoveToStart(KxEditCtrlPosition::WORD_AND_SPACE, KxEditCtrlSelection::CARET);
    DeleteInDirection(nDirection);
}

bool KxEditCtrlData::ProcessEditKey(int nKey, bool bControl, bool bShift)
{
    switch (nKey)
    {
    case KEY_DELETE:
        if (bShift)
            CutUnlessPassword();
        else
            DeleteByKey(1, bControl);
        return true;
    case KEY_BACKSPACE:
        DeleteByKey(-1, bControl);
        return true;
    case KEY_INSERT:
        if (bControl)
            Copy();
        else if (bShift)
            Paste();
        return bControl || bShift;
    case KEY_TAB:
        return AcceptInlineCompletion();
    default:
        return bControl && ProcessShortcut(nKey, bShift);
    }
}

bool KxEditCtrlData::ProcessShortcut(int nKey, bool bShift)
{
    switch (GetCharFromKey(uint32_t(nKey), true))
    {
    case 'A':
        SelectAll();
        return true;
    case 'C':
        Copy();
        return true;
    case 'V':
        Paste();
        return true;
    case 'X':
        CutUnlessPassword();
        return true;
    case 'Z':
        bShift ? Redo() : Undo();
        return true;
    case 'Y':
        Redo();
        return true;
    case 'B':
        ToggleBold();
        return true;
    case 'I':
        ToggleItalic();
        return true;
    case 'U':
        ToggleUnderline();
        return true;
    default:
        return false;
    }
}

bool KxEditCtrlData::ProcessKey(int nKey, bool bControl, bool bShift)
{
    if (!GetWnd())
        return false;
    if (m_pSuggestion && m_pSuggestion->ProcessKey(nKey))
        return true;
    const bool bLines = m_bMultiLine && m_bFocused;
    switch (nKey)
    {
    case KEY_RETURN:
        return ProcessReturn();
    case KEY_ESCAPE:
        return ProcessEscape(bShift);
    case KEY_LEFT:
    case KEY_RIGHT:
        return MoveHorizontally(nKey, bControl, bShift);
    case KEY_HOME:
    case KEY_END:
        MoveToEdge(nKey == KEY_END, bControl, bShift);
        return true;
    case KEY_UP:
    case KEY_DOWN:
        if (bLines)
            MoveVertically(nKey == KEY_UP ? -1 : 1, bShift);
        else if (nKey == KEY_DOWN)
            ShowMenuButtonMenu();
        return bLines || nKey == KEY_DOWN;
    case KEY_PAGE_UP:
    case KEY_PAD_PAGE_UP:
    case KEY_PAGE_DOWN:
    case KEY_PAD_PAGE_DOWN:
        if (bLines)
            MoveVertically(nKey == KEY_PAGE_UP || nKey == KEY_PAD_PAGE_UP ? -PAGE : PAGE, bShift);
        return bLines;
    default:
        return ProcessEditKey(nKey, bControl, bShift);
    }
}
