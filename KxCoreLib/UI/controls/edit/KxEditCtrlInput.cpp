/*
 * Turns the edit control's window messages into text changes, selections, focus changes and cursor
 * shapes. A typed character goes through OnChar to InsertText, while a held letter may open
 * ShowAccentMenu first. Mouse handlers resolve the point to a drawn piece, so that links are dealt
 * with before the caret moves. Base handlers, menus and focus changes can end with the window
 * gone, so IsWindow() is tested before the control is used again.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/popups/menu/IKxMenu.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <cwctype>
#include <utility>

namespace
{

enum TimerId : uint32_t
{
    TIMER_DELAYED_CHANGE = 1,
    TIMER_BLINK = 2
};

constexpr int FIRST_ACCENT = 10000;
}   // namespace

int64_t KxEditCtrl::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    if (nKey == KEY_CONTROL)   // some links only work while it is held
        InvalidateLineAt(m_hoverPoint);
    // With Alt down the key skips ProcessKey and goes straight to the base class.
    if (!IsKeyDown(KEY_MENU))
    {
        if (ProcessKey(int(nKey), IsKeyDown(KEY_CONTROL), IsKeyDown(KEY_SHIFT)) || !IsWindow())
            return 0;
    }
    return KxControlWnd::OnKeyDown(nKey, nRepeat, nFlags);
}

static KxString GetAccents(wchar_t letter)
{
    IKxTextService* pTextService = KxTools::GetTextService();
    wchar_t* pAccents = pTextService ? pTextService->GetAlternatives(letter) : nullptr;
    const KxString accents = pAccents ? pAccents : L"";
    // The text was copied into the KxString above, so the service's buffer can go.
    DllFree(pAccents);
    return accents;
}

int64_t KxEditCtrl::OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags)
{
    const auto character = wchar_t(nCharacter);
    // A letter that arrives twice in a row counts as held: after one 'e' the next 'e' sets this,
    // while a repeated digit never does.
    const bool bHeld = m_nLastCharacter == int(nCharacter) && iswalpha(wint_t(character));
    m_nLastCharacter = int(nCharacter);
    // Repeats that come while the menu is open are swallowed, or they would pile up in the text.
    if (m_pAccentMenu && bHeld)
        return 0;
    if (m_pAccentMenu)   // typed before the menu had the keyboard
        m_pAccentMenu->EndMenu(false);
    if (!m_bFocused)
        return KxControlWnd::OnChar(nCharacter, nRepeat, nFlags);
    // In a password field the menu would show what was typed. Letters without accents repeat.
    if (bHeld && !m_bPassword && IsWritable() && !GetAccents(character).IsEmpty())
    {
        wchar_t alternative = character;
        if (ShowAccentMenu(alternative) && IsWindow())
        {
            // The first press already inserted the plain letter. Moving only the anchor back by
            // one selects it, so the accented letter replaces it: "cafe" becomes "café".
            m_selection.Step(-1, KxEditCtrlSelection::ANCHOR);
            InsertText(KxString().AppendChar(alternative), false, 0, 0);
        }
        // The repeat is used up even when nothing was chosen, so a cancelled menu doesn't type the
        // letter again.
        return 0;
    }
    const bool bTab = character == '\t' && m_bKeepTabs;
    // Control characters below 32 and character 127 go to the base class, and so does a tab unless
    // m_bKeepTabs is set.
    if (nCharacter > 127 || bTab || (nCharacter >= 32 && nCharacter < 127))
    {
        InsertText(KxString().AppendChar(character), false, 0, 0);
        return 0;
    }
    return KxControlWnd::OnChar(nCharacter, nRepeat, nFlags);
}

// Returns true only when an accent was chosen, which then replaces the caller's character. It may
// insert other text itself and still return false.
bool KxEditCtrl::ShowAccentMenu(wchar_t& character)
{
    const KxString alternatives = GetAccents(character);
    if (alternatives.IsEmpty())
        return false;
    KxMenuManager manager;
    IKxMenu* pMenu = manager.CreateRootMenu(this, nullptr);
    // The item id carries the index: the third alternative gets 10002, and subtracting
    // FIRST_ACCENT below gives 2 again.
    for (int n = 0; n < alternatives.GetLength(); n++)
        pMenu->AppendItem(FIRST_ACCENT + n, FormatString(L"<font size=\"175%%\">%s</font>", alternatives.Mid(n, 1)),
                          KXMI_MARKUP, 0, L"");
    KxPoint point = m_caretRect.GetTopLeft();
    ClientToScreen(point);
    KxMenuInfoEx chosen;
    manager.m_chHeld = character;
    // OnChar looks at this pointer while the menu is tracked. The manager is a local, so the
    // pointer must be cleared before this method returns.
    m_pAccentMenu = &manager;
    TrackMenu(manager, point, chosen);
    m_pAccentMenu = nullptr;
    m_nLastCharacter = 0;   // the menu heard the key's release
    // The manager started with the held letter, so a different one now was typed meanwhile and
    // belongs in the text. It goes in before the key below is processed.
    if (manager.m_chHeld != character && IsWindow())
        InsertText(KxString(manager.m_chHeld), false, 0, 0);
    if (manager.m_nOwnerKey && IsWindow())
        ProcessKey(int(manager.m_nOwnerKey), IsKeyDown(KEY_CONTROL), IsKeyDown(KEY_SHIFT));
    if (chosen.m_nID < FIRST_ACCENT)
        return false;
    character = alternatives[chosen.m_nID - FIRST_ACCENT];
    return true;
}

int64_t KxEditCtrl::OnLButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnLButtonDown(point);
    // The base class has already handled a press on a button, which must not move the caret as
    // well.
    if (!IsWindow() || ControlFromPoint(point, HIT_BUTTON))
        return nResult;
    KxEditCtrlPosition position(this);
    position.SetToPieceAt(point);
    OnClickAtPosition(point, position);
    return nResult;
}

// The tags that are open where a piece comes from.
bool KxEditCtrl::ReadTagsAtPiece(int nPiece, KxEditCtrlTagStack& tags)
{
    if (!m_bMarkup || nPiece < 0 || nPiece >= int(m_layout.m_pieces.size()))
        return false;
    const KxEditCtrlTextDrawPiece& piece = m_layout.m_pieces[size_t(nPiece)];
    // A piece of a field's label is looked up at the field's tag, because characters made up by
    // the layout have no index of their own.
    const int nIndex = piece.m_nTagPosition >= 0 ? piece.m_nTagPosition : piece.m_nIndex;
    ReadTagsUpTo(tags, m_tokens[piece.m_nToken]->GetText(), nIndex);
    return true;
}

// A website piece acts as a link only while Ctrl is down, which is why OnKeyDown redraws the
// hovered line for that key.
bool KxEditCtrl::IsLinkAt(int nPiece) const
{
    if (nPiece < 0 || nPiece >= int(m_layout.m_pieces.size()))
        return false;
    const unsigned nFlags = m_layout.m_pieces[size_t(nPiece)].m_nFlags;
    return (nFlags & KxEditCtrlTextDrawPiece::LINK) ||
           ((nFlags & KxEditCtrlTextDrawPiece::WEBSITE) && IsKeyDown(KEY_CONTROL));
}

bool KxEditCtrl::OnClickAtPosition(KxPoint point, const KxEditCtrlPosition& position)
{
    KxEditCtrlTagStack tags(this);
    // A link takes the click before any focus or selection change, so following it leaves the
    // caret alone.
    if (IsLinkAt(position.m_nPiece) && ReadTagsAtPiece(position.m_nPiece, tags))
        return OnLinkClick(point, 0, tags);
    m_pressThatSelected.reset();
    if (m_bFocused)
    {
        // With Shift the anchor stays and only the caret moves, which extends the selection.
        m_selection.SetFromPoint(point, true,
                                 IsKeyDown(KEY_SHIFT) ? KxEditCtrlSelection::CARET : KxEditCtrlSelection::BOTH);
        m_selection.Validate();
        SetFocus();
        Redraw();
    }
    else
    {
        KxEditCtrlPosition clicked(this);
        clicked.SetFromPoint(point);
        TakeFocus(&clicked, -1);
        // Taking the focus may itself select text. The press point is remembered for that case
        // only, and the reset above drops the one from an earlier press.
        if (m_selection.HasSelection())
            m_pressThatSelected = point;
    }
    if (!IsWindow())
        return true;
    m_bMouseSelecting = true;
    SetCapture();
    return true;
}

void KxEditCtrl::OnLDoubleClick(const KxPoint& point)
{
    // Selecting a single word would reveal where the words of a password begin and end.
    if (m_bPassword)
    {
        SelectAll();
        return;
    }
    // Right of the middle of a word's last letter the caret stands behind the word.
    KxEditCtrlPosition clicked(this);
    if (clicked.SetFromPoint(point, true, false))
    {
        clicked.MoveToPiece();
        m_selection.m_caret = clicked;
    }
    // Both ends start from the same position and then move apart to the two ends of the word.
    m_selection.m_anchor = m_selection.m_caret;
    m_selection.MoveToStart(KxEditCtrlPosition::WORD, KxEditCtrlSelection::ANCHOR);
    m_selection.MoveToEnd(KxEditCtrlPosition::WORD, KxEditCtrlSelection::CARET);
    Redraw();
}

void KxEditCtrl::OnLTripleClick(const KxPoint& /*point*/)
{
    SelectAll();
}

void KxEditCtrl::OnSetFocus(const KxWndPtr& /*previous*/)
{
    // The exchange clears the flag, so returning from another window is treated differently just
    // once.
    const int nSelectAll = std::exchange(m_bFocusLeftWindow, false) ? 0 : -1;
    if (!m_bFocused && Focus(nSelectAll) && m_bSuggestions)
        StartSuggestionSearch();
}

void KxEditCtrl::OnKillFocus(const KxWndPtr& next)
{
    if (m_pSuggestion)
        m_pSuggestion->OnFocusChange();
    // Focus that moves to the control's own menu, drop-down, children or suggestions doesn't end
    // the editing.
    if (m_bMenuOpen || m_bDropDownOpen || IsParentOf(next) || *KxSuggestion::GetApplyingFlag() ||
        SuggestionContainsFocus())
        return;
    // Set before EndEditing, while m_bFocused still tells the state before the loss. A null next
    // window counts as having left.
    m_bFocusLeftWindow = m_bFocused && !(next && next->GetTopLevelWindow() == GetTopLevelWindow());
    EndEditing(true);
    if (!IsWindow())
        return;
    Redraw();
    Notify(NOTIFY_FOCUS_LOST);
}

int64_t KxEditCtrl::OnTimer(uint32_t nId)
{
    switch (nId)
    {
    case TIMER_DELAYED_CHANGE:
        // The timer is stopped at its first tick, and the flag is cleared before the call, so a
        // change made by the handler can be pending anew.
        KillTimer(nId);
        if (m_bChangePending)
        {
            m_bChangePending = false;
            OnTextChangedDelayed();
        }
        return 0;
    case TIMER_BLINK:
        m_nBlinkCount++;
        if (!m_caretRect.IsEmpty())
            InvalidateRect(false, &m_caretRect, false);
        return 0;
    default:
        return KxControlWnd::OnTimer(nId);
    }
}

int KxEditCtrl::OnGetCursor(const KxPoint& point)
{
    // The go button is tested first, since the general button test below would give it an arrow.
    if (m_goButton && m_goButton->HitTest(point, HIT_BUTTON))
        return CURSOR_TEXT;
    if (ControlFromPoint(point, HIT_BUTTON))
        return CURSOR_ARROW;
    KxEditCtrlPosition position(this);
    position.SetToPieceAt(point);
    if (IsLinkAt(position.m_nPiece))
        return CURSOR_HAND;
    position.SetFromPoint(point);
    KxEditCtrlToken* pToken = position.GetToken();
    if (pToken && pToken->IsAtomic())
        return CURSOR_HAND;
    return !pToken || m_nReadOnly == NO_CARET ? CURSOR_ARROW : CURSOR_TEXT;
}

KxString KxEditCtrl::GetTooltipText(const KxPoint& point)
{
    KxEditCtrlPosition position(this);
    KxEditCtrlTagStack tags(this);
    if (position.SetToPieceAt(point) && ReadTagsAtPiece(position.m_nPiece, tags))
    {
        const int nLink = tags.FindOpenTag(L"a");
        KxString title = nLink >= 0 ? tags.m_open[nLink]->GetAttribute(L"title") : KxString();
        title.DecodeHTMLEntities();
        // Entities are decoded first, so a break written as &lt;br /&gt; in the attribute also
        // becomes a new line.
        title.Replace(L"<br />", L"\r\n", false);
        if (!title.IsEmpty())
            return title;
    }
    return m_tooltipText;
}

bool KxEditCtrl::IsTabStop()
{
    return (m_nReadOnly == WRITABLE || HasDropDownButton()) && KxControlWnd::IsTabStop();
}

void KxEditCtrl::EnableWindow(bool bEnable)
{
    KxControlWnd::EnableWindow(bEnable);
    if (m_menuButton)
        m_menuButton->EnableWindow(bEnable);
    if (!bEnable)
        EndEditing(true);
    else if (IsFocused())
        FocusIfNotFocused(0);
    Redraw();
}

void KxEditCtrl::OnUninitialize()
{
    if (m_pSuggestion)
        m_pSuggestion->StopCategories();   // while the control is still whole
    // The timer and its flag go before the base class takes the control down, so no delayed change
    // is reported afterwards.
    KillTimer(TIMER_DELAYED_CHANGE);
    m_bChangePending = false;
    KxControlWnd::OnUninitialize();
}

bool KxEditCtrl::OnContextMenu(const KxWndPtr& /*source*/, const KxPoint& screen)
{
    KxPoint point = screen;
    if (screen.x == -1 && screen.y == -1)   // asked for by a key
    {
        // Without a mouse position the menu opens just below the caret.
        point = {m_caretRect.left, m_caretRect.bottom};
        ClientToScreen(point);
    }
    if (!m_bFocused)   // the menu works on the selection, which only shows with the focus
    {
        KxPoint client = point;
        ScreenToClient(client);
        KxEditCtrlPosition clicked(this);
        clicked.SetFromPoint(client);
        // An existing selection is kept for the menu to work on. Only without one does the caret
        // go to the clicked place.
        TakeFocus(m_selection.HasSelection() ? nullptr : &clicked, 0);
    }
    if (IsWindow())
        ShowContextMenu(point);
    return true;
}

void KxEditCtrl::ShowMenuButtonMenu()
{
    KxEditCtrlData::ShowMenuButtonMenu();
}

void KxEditCtrl::ClearAndFocus()
{
    ClearText(true);
}
