/*
 * Deletes a character, a token or the selected range. DeleteChars validates the selection and then
 * clears the whole text, removes the range or deletes one character at the caret. DeleteChar and
 * DeleteRange both cut with RemoveCharacters.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include <algorithm>

// The text without a range of it. Of mark-up only the characters go; the tags stay.
static KxString RemoveCharacters(KxEditCtrlData& data, const KxString& text, int nStart, int nEnd)
{
    nEnd = std::min(nEnd, text.GetLength());
    if (!data.m_bMarkup)
        return text.Left(nStart) + text.MidToEnd(nEnd);
    KxString kept = text.Left(nStart);
    KxEditCtrlTagStack tags(&data);
    KxEditCtrlSymbol symbol;
    wchar_t character;
    int nPosition = nStart;
    while (nPosition < nEnd)
    {
        const int nSymbol = nPosition;
        data.ReadSymbol(tags, text, nPosition, character, symbol);
        // A symbol with a name is a tag and is kept.
        if (!symbol.m_name.IsEmpty())
            kept += text.Mid(nSymbol, nPosition - nSymbol);
    }
    // Continues at nPosition, not nEnd, because the last symbol read may reach beyond nEnd.
    return kept + text.MidToEnd(nPosition);
}

bool KxEditCtrlPosition::DeleteToken(int nDirection)
{
    if (!IsValid())
        return false;
    if (nDirection < 0)
        StepToken(-1);
    m_pOwner->RemoveToken(m_nToken);
    // One token must remain, so that the position below stays valid.
    if (m_pOwner->m_tokens.IsEmpty())
        m_pOwner->m_tokens.Add(m_pOwner->CreateTextToken({}));
    m_nToken = std::min(m_nToken, m_pOwner->m_tokens.GetCount() - 1);
    m_nOffset = 0;
    return true;
}

bool KxEditCtrlPosition::DeleteChar(int nDirection)
{
    if (!IsValid() || (nDirection > 0 && IsAtEnd()))
        return false;
    const KxEditCtrlPosition before = *this;
    // Deleting forward means stepping over the character and then deleting backward from there.
    if (nDirection > 0)
    {
        if (IsAtTokenEnd())
            StepToken(1);
        Step(1);
    }
    if (m_nOffset == 0)
        StepToken(-1);
    // Still 0 here means that there is no token before, or that it is empty. An empty one is
    // removed as a whole, except for the first.
    if (m_nOffset == 0)
        return m_nToken > 0 && GetToken()->IsEmpty() && DeleteToken(0);

    KxEditCtrlPosition start = *this;
    start.Step(-1);
    if (nDirection > 0 && start < before)   // only tags follow
    {
        *this = before;
        return false;
    }
    const KxString text = GetTokenText();
    const KxString kept = RemoveCharacters(*m_pOwner, text, start.m_nOffset, m_nOffset);
    if (kept.GetLength() == text.GetLength())   // only a tag lies there
        return false;
    m_nOffset = start.m_nOffset;
    if (kept.IsEmpty())
        return DeleteToken(0);
    SetTokenText(kept);
    return true;
}

void KxEditCtrlSelection::DeleteRange()
{
    const KxEditCtrlPosition start = GetStart();
    const KxEditCtrlPosition end = GetEnd();
    // Runs backward, so that removing a token does not shift those still to be handled.
    for (int n = end.m_nToken; n >= start.m_nToken; n--)
    {
        KxEditCtrlToken* pToken = m_pOwner->GetToken(n);
        const KxString text = pToken->GetText();
        const int nFrom = n == start.m_nToken ? start.m_nOffset : 0;
        const int nTo = n == end.m_nToken ? end.m_nOffset : text.GetLength();
        pToken->SetText(RemoveCharacters(*m_pOwner, text, nFrom, nTo));
        // The first token stays even when empty, because caret and anchor end up in it.
        if (n > start.m_nToken && pToken->IsEmpty())
            m_pOwner->RemoveToken(n);
    }
    m_caret = start;
    m_anchor = start;
}

bool KxEditCtrlSelection::DeleteChars(int nDirection)
{
    Validate();
    bool bAll = false;
    if (HasSelection(&bAll))
    {
        if (bAll)
        {
            m_pOwner->ClearText(true);
            return true;
        }
        DeleteRange();
    }
    else
    {
        // If nothing could be deleted, the caret at least moves on, past a tag for example.
        if (!m_caret.DeleteChar(nDirection))
            m_caret.Step(nDirection);
        m_anchor = m_caret;
    }
    m_pOwner->ScrollToPosition(m_caret);
    return true;
}
