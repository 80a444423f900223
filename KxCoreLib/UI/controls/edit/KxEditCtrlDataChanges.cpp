/*
 * Changes the content: inserting, completing, deleting, replacing as a whole, and going through
 * the undo states. New text passes NormalizeInsertedText unless it is raw, edits work on the token
 * under the caret, and the paths that change text end in OnContentChanged, which lays out, saves a
 * state and notifies. Handlers called from there may close the window, so IsWindow is asked before
 * it is used again.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>

namespace
{
constexpr uint32_t TIMER_DELAYED_CHANGE = 1;
constexpr uint32_t FIND_AT_START = 0x10003;   // mode of the text service's search

enum InsertMode : int
{
    INSERT_PLAIN = 0,
    INSERT_MARKUP = 1,
};
}   // namespace

// Without m_bValidate, or without a text service, any text passes.
static bool IsAccepted(const KxEditCtrlData& data, const KxString& text)
{
    IKxTextService* pTextService = data.m_bValidate ? KxTools::GetTextService() : nullptr;
    return !pTextService || pTextService->IsNumberStart(text);
}

static void RemoveComments(KxString& markup)
{
    for (int nStart = markup.Find(L"<!--"); nStart >= 0; nStart = markup.Find(L"<!--", nStart))
    {
        const int nEnd = markup.Find(L"-->", nStart);
        // The search goes on at nStart, where the rest has moved up. In "a<!--x-->b" the start is
        // 1 and the end 6, so 8 characters go and "ab" is left. A comment that is not closed takes
        // the rest of the text with it.
        markup.Delete(nStart, nEnd < 0 ? markup.GetLength() - nStart : nEnd + 3 - nStart);
    }
}

// What is seen of it; a line break is one character.
static int CountCharacters(KxEditCtrlData& data, bool bSelectionOnly)
{
    KxString text = data.GetText(bSelectionOnly, KxEditCtrlData::PLAIN);
    text.Replace(L"\r\n", L"\n");
    return text.GetLength();
}

// The first characters of mark-up, and all of its tags.
static KxString CutMarkup(KxEditCtrlData& data, const KxString& markup, int nCharacters)
{
    KxString kept;
    KxEditCtrlTagStack tags(&data);
    KxEditCtrlSymbol symbol;
    wchar_t character;
    for (int n = 0, nStart = 0; n < markup.GetLength(); nStart = n)
    {
        data.ReadSymbol(tags, markup, n, character, symbol);
        // A tag yields no character and is kept without using up room: "<b>abc</b>" cut to 2
        // becomes "<b>ab</b>", still closed.
        if (!character || nCharacters-- > 0)
            kept += markup.Mid(nStart, n - nStart);
    }
    return kept;
}

// Brought into the form in which the content is held, and cut to the room that there is. False when the text may not
// be inserted.
bool KxEditCtrlData::NormalizeInsertedText(KxString& text, int nMode)
{
    const bool bMarkup = m_bMarkup && nMode == INSERT_MARKUP;
    // Pairs go first; otherwise "\r\n" would become two line breaks.
    text.Replace(L"\r\n", L"\n");
    text.Replace(L"\r", L"\n");
    if (bMarkup)
    {
        text.Replace(L"<br>", L"<br />", false);
        text.Replace(L"<br >", L"<br />", false);
        text.Replace(L"\t", L" ");
        RemoveComments(text);
    }
    // In mark-up a line break is mere white space, as <br /> does the breaking.
    if (!m_bMultiLine || bMarkup)
        text.Replace(L"\n", L" ");
    // Done before the length is measured, so a tab takes the room of four characters.
    if (!m_bKeepTabs)
        text.Replace(L"\t", L"    ");
    if (m_nMaximumLength > 0)
    {
        // The selection is about to be replaced, so its room is free again: with a maximum of 10,
        // 8 characters held and 3 of them selected, 5 may come in.
        const int nReplaced = m_selection.HasSelection() ? CountCharacters(*this, true) : 0;
        const int nRoom = std::max(m_nMaximumLength - CountCharacters(*this, false) + nReplaced, 0);
        text = bMarkup ? CutMarkup(*this, text, nRoom) : text.Left(nRoom);
    }
    // After the cut, so that an entity counts as the one character it shows. The line breaks
    // follow the encoding, which would otherwise turn the new tags into visible text.
    if (m_bMarkup && !bMarkup)
    {
        text.EncodeEntities(8 | 16);   // quotes and control characters too
        text.Replace(L"\n", L"<br />");
    }
    return IsAccepted(*this, text);
}

KxString KxEditCtrlData::PickCompletion(const KxString& typed, const KxStringArray& candidates, bool bWhole)
{
    IKxTextService* pTextService = KxTools::GetTextService();
    KxString match;
    for (const KxString& candidate : candidates)
    {
        if (candidate.GetLength() < typed.GetLength() || !pTextService ||
            pTextService->Find(candidate, typed, FIND_AT_START) != 0)
            continue;
        // Equal candidates do not compete: "ab" with "abc" twice gives "abc", but with "abc" and
        // "abd" nothing.
        if (!match.IsEmpty() && match != candidate)
            return {};   // more than one fits
        match = candidate;
    }
    return bWhole || match.IsEmpty() ? match : typed + match.MidToEnd(typed.GetLength());
}

// What the candidates would make of a text that was just typed to its end; empty when they add nothing.
KxString KxEditCtrlData::CompleteText(const KxString& text)
{
    KxStringArray candidates;
    if (m_bSuggestions || !GetAutoCompleteList(candidates) || candidates.IsEmpty())
        return {};
    int nSegment = 0;
    const KxString delimiters = GetAutoCompleteDelimiters();
    // Completes what follows the last delimiter: in "a,b;c" with ",;" the segment starts at 4, and
    // "c" is looked up.
    for (const wchar_t* p = delimiters; *p; p++)
        nSegment = std::max(nSegment, text.ReverseFindChar(*p) + 1);
    const KxString completed = text.Left(nSegment) + PickCompletion(text.MidToEnd(nSegment), candidates, true);
    // When no candidate fits, the result is shorter than the text and counts as nothing.
    return completed.GetLength() > text.GetLength() ? completed : KxString();
}

bool KxEditCtrlData::InsertText(const KxString& text, bool bSelectInserted, int nMode, int nCaretAdjust)
{
    KxString inserted = text;
    if (text.IsEmpty() || !IsWritable() || !NormalizeInsertedText(inserted, nMode) || inserted.IsEmpty())
        return false;
    m_nCompletionToken = -1;

    const bool bReplaces = m_selection.HasSelection();
    if (m_bValidate)
    {
        // Checks the text as it would be afterwards, while the selection still exists, so a
        // refusal leaves the content unchanged.
        const KxEditCtrlPosition start = m_selection.GetStart();
        const KxEditCtrlPosition end = m_selection.GetEnd();
        const KxString before = start.GetTokenText().Left(start.m_nOffset);
        const KxString after = end.GetTokenText().MidToEnd(end.m_nOffset);
        if (!IsAccepted(*this, before + inserted + after))
            return false;
    }
    if (bReplaces)
        m_selection.DeleteRange();

    KxEditCtrlPosition& caret = m_selection.m_caret;
    if (!caret.IsValid())
    {
        m_tokens.Add(CreateTextToken({}));
        caret.m_nToken = m_tokens.GetCount() - 1;
        caret.m_nOffset = 0;
    }
    // Asked before the token gets its new text, as the answer depends on the old length.
    const bool bAtEnd = caret.IsAtTokenEnd();
    KxString newText = caret.GetTokenText();
    newText.InsertText(caret.m_nOffset, inserted);
    const KxString completed = bAtEnd && nMode == INSERT_PLAIN ? CompleteText(newText) : KxString();
    const int nTail = completed.IsEmpty() ? 0 : completed.GetLength() - newText.GetLength();
    // Adds the missing tail and keeps what was typed as it was typed; the candidate's own spelling
    // waits in m_completionText.
    newText += completed.Right(nTail);
    caret.SetTokenText(newText);

    m_selection.m_anchor = caret;
    caret.m_nOffset += inserted.GetLength() + nCaretAdjust;
    if (!bReplaces || !bSelectInserted)
        m_selection.m_anchor = caret;
    if (nTail > 0)
    {
        m_nCompletionToken = caret.m_nToken;
        m_completionText = completed;
        // Leaves the proposed tail selected, so that further typing replaces it. For "jan"
        // completed to "january" the caret is at 3 and the anchor at 7.
        m_selection.m_anchor.m_nOffset += nTail;
    }
    OnContentChanged(false, NORMAL);
    return true;
}

bool KxEditCtrlData::AcceptInlineCompletion()
{
    if (m_nCompletionToken < 0)
        return false;
    if (KxEditCtrlToken* pToken = GetToken(m_nCompletionToken))
        pToken->SetText(m_completionText);   // as the candidate writes it
    // The anchor stands behind the proposed tail, so the caret goes there and the selection ends.
    m_selection.m_caret = m_selection.m_anchor;
    m_selection.Validate();
    m_nCompletionToken = -1;
    OnContentChanged(false, NORMAL);
    return true;
}

bool KxEditCtrlData::DeleteInDirection(int nDirection)
{
    KxEditCtrl* pWindow = GetWnd();
    if (!pWindow)
        return false;
    m_nCompletionToken = -1;
    m_selection.DeleteChars(nDirection);
    TidyMarkup();
    if (pWindow->IsWindow())
        OnContentChanged(false, NORMAL);
    return true;
}

// Does not ask whether the field is writable; DeleteIfWritable does.
bool KxEditCtrlData::Delete()
{
    return DeleteInDirection(1);
}

bool KxEditCtrlData::DeleteIfWritable()
{
    return IsWritable() && Delete();
}

void KxEditCtrlData::ClearText(bool bFocus)
{
    KxEditCtrl* pWindow = GetWnd();
    if (!pWindow)
        return;
    SetText({}, NORMAL, false);
    if (bFocus && pWindow->IsWindow())
        FocusIfNotFocused(-1);
}

// Treats the first token and neither lays out nor notifies, which is left to the caller.
void KxEditCtrlData::TidyMarkup()
{
    KxEditCtrlToken* pToken = m_bMarkup ? GetToken(0) : nullptr;
    KxString markup = pToken ? pToken->GetText() : KxString();
    if (pToken && RemoveEmptyElements(markup))
        pToken->SetText(markup);
}

bool KxEditCtrlData::SetText(const KxString& text, int nNotifyMode, bool bRaw)
{
    if (nNotifyMode != FORCED && text == GetText(false, bRaw ? STORED : PLAIN))
        return false;
    // Emptied before the new text is normalized, so that the old content and selection do not
    // count against the maximum length.
    m_tokens.RemoveAll();
    m_selection.Reset();
    m_nCompletionToken = -1;
    AddTextToken(text, false, nNotifyMode, bRaw);
    return true;
}

int KxEditCtrlData::AddTextToken(const KxString& text, bool bAllowEmpty, int nNotifyMode, bool bRaw)
{
    KxString content = text;
    // A text that is refused becomes an empty one, so the old content does not come back.
    if (!bRaw && !NormalizeInsertedText(content, INSERT_PLAIN))
        content.Empty();
    const int nToken = content.IsEmpty() && !bAllowEmpty ? -1 : m_tokens.Add(CreateTextToken(content));
    OnContentChanged(true, nNotifyMode);
    return nToken;
}

void KxEditCtrlData::OnContentChanged(bool bReplaced, int nNotifyMode)
{
    KxEditCtrl* pWindow = GetWnd();
    if (!pWindow)
        return;
    if (bReplaced)
        m_selection.Validate();
    if (bReplaced && m_bFocused)   // typing goes on behind the new text
    {
        EnsureCaretToken();
        m_selection.m_caret.MoveToEnd(KxEditCtrlPosition::WHOLE_TEXT);
        m_selection.m_anchor = m_selection.m_caret;
    }
    m_lineMoveEnd.Reset();
    pWindow->OnTextLayoutNeeded();
    const KxString text = GetText(false, STORED);
    // The layout above is made in either case; what follows is for a text that differs from the
    // one last recorded, or for FORCED.
    if (text == m_lastNotifiedText && nNotifyMode != FORCED)
        return;
    SaveState();
    // Ends a delay still running, so the delayed notification is timed from the latest change. A
    // silent change cancels it without starting another.
    pWindow->KillTimer(TIMER_DELAYED_CHANGE);
    m_bChangePending = false;
    m_lastNotifiedText = text;
    if (nNotifyMode == SILENT)
        return;
    // A text replaced as a whole renews a list that is already shown, but does not open one.
    if (m_bSuggestions && m_bFocused && (!bReplaced || pWindow->IsSuggestionShown(false)))
        StartSuggestionSearch();
    OnTextChanged();
    if (!pWindow->IsWindow())
        return;
    m_bChangePending = true;
    pWindow->SetTimer(TIMER_DELAYED_CHANGE, uint32_t(GetChangeNotifyDelay()));
}

bool KxEditCtrlData::RestoreState(int nState)
{
    KxEditCtrl* pWindow = GetWnd();
    // Also stops Undo at the oldest state and Redo at the newest, whose indexes would be -1 and
    // the count.
    if (!pWindow || !IsWritable() || nState < 0 || nState >= m_states.GetCount())
        return false;
    // Stays set through OnContentChanged and Focus, as both can reach SaveState.
    m_bRestoring = true;
    m_nCompletionToken = -1;
    // The wanted state is unpacked with the help of the current one, so this comes before the
    // current one is packed in turn.
    m_states[nState]->Unpack(*m_states[m_nCurrentState]);
    m_states[m_nCurrentState]->Pack(*m_states[nState]);
    m_nCurrentState = nState;
    m_tokens.RemoveAll();
    for (KxEditCtrlToken* pToken : m_states[nState]->m_tokens)
        m_tokens.Add(pToken->Clone());
    m_selection = m_states[nState]->m_selection;
    OnContentChanged(false, NORMAL);
    if (pWindow->IsWindow())
        Focus(0);
    m_bRestoring = false;
    return true;
}

bool KxEditCtrlData::Undo()
{
    // Read first, because RestoreState changes the index. Going back from state 1 to 0 selects the
    // whole text.
    const bool bFirst = m_nCurrentState == 1;
    const bool bRestored = RestoreState(m_nCurrentState - 1);
    if (bRestored && bFirst && GetWnd()->IsWindow())
        SelectAll();
    return bRestored;
}

bool KxEditCtrlData::Redo()
{
    return RestoreState(m_nCurrentState + 1);
}
