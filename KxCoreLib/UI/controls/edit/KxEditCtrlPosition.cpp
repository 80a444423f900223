/*
 * Answers questions about a place in the text and about the selection between caret and anchor. A
 * position is valid while its token exists; without one the accessors give null, an empty text or
 * 0, so callers need not test first. The order of caret and anchor comes from Compare, and
 * HasSelection also looks at the mark-up between them.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"

#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include <algorithm>

void KxEditCtrlPosition::Reset()
{
    m_nToken = -1;
    m_nOffset = -1;
    m_nPiece = -1;
}

bool KxEditCtrlPosition::IsValid() const
{
    // The offset is not checked. One beyond the text still counts as valid, and IsAtTokenEnd takes
    // it for the end.
    return m_pOwner && m_pOwner->GetToken(m_nToken);
}

void KxEditCtrlPosition::Validate()
{
    if (IsValid())
        return;
    m_nToken = 0;
    m_nOffset = 0;
}

KxEditCtrlToken* KxEditCtrlPosition::GetToken() const
{
    return m_pOwner ? m_pOwner->GetToken(m_nToken) : nullptr;
}

KxString KxEditCtrlPosition::GetTokenText() const
{
    KxEditCtrlToken* pToken = GetToken();
    return pToken ? pToken->GetText() : KxString();
}

int KxEditCtrlPosition::GetTokenLength() const
{
    KxEditCtrlToken* pToken = GetToken();
    return pToken ? pToken->GetLength() : 0;
}

void KxEditCtrlPosition::SetTokenText(const KxString& text)
{
    if (KxEditCtrlToken* pToken = GetToken())
        pToken->SetText(text);
}

bool KxEditCtrlPosition::IsAtStart() const
{
    return IsValid() && m_nToken == 0 && m_nOffset == 0;
}

bool KxEditCtrlPosition::IsAtTokenEnd() const
{
    return IsValid() && m_nOffset >= GetTokenLength();
}

bool KxEditCtrlPosition::IsAtEnd() const
{
    return IsAtTokenEnd() && m_nToken == m_pOwner->m_tokens.GetCount() - 1;
}

int KxEditCtrlPosition::Compare(const KxEditCtrlPosition& other) const
{
    // The offset matters only within one token: token 1, offset 9 lies before token 2, offset 0.
    const int nDifference = m_nToken != other.m_nToken ? m_nToken - other.m_nToken : m_nOffset - other.m_nOffset;
    return (nDifference > 0) - (nDifference < 0);
}

void KxEditCtrlSelection::Reset()
{
    m_caret.Reset();
    m_anchor.Reset();
}

void KxEditCtrlSelection::Validate()
{
    m_caret.Validate();
    m_anchor.Validate();
}

// Two places with nothing but tags between them are one to the user.
static bool IsSamePlace(const KxEditCtrlPosition& start, const KxEditCtrlPosition& end)
{
    if (start == end || !start.m_pOwner->m_bMarkup || start.m_nToken != end.m_nToken)
        return start == end;
    const KxString markup = start.GetTokenText();
    KxEditCtrlTagStack tags(start.m_pOwner);
    KxEditCtrlSymbol symbol;
    wchar_t character = 0;
    // Stops at the first visible character, which is enough to make the places differ.
    for (int n = start.m_nOffset; n < std::min(end.m_nOffset, markup.GetLength()) && !character;)
        start.m_pOwner->ReadSymbol(tags, markup, n, character, symbol);
    return !character;
}

bool KxEditCtrlSelection::HasSelection(bool* pAll) const
{
    if (IsSamePlace(GetStart(), GetEnd()))
        return false;
    // Left untouched when nothing is selected, so the caller must initialise it.
    if (pAll)
        *pAll = GetStart().IsAtStart() && GetEnd().IsAtEnd();
    return true;
}
