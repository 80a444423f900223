/*
 * Copies the tokens and the selection of an edit control, and packs a copy of one long text
 * against its neighbour by cutting off the start and the end that both share. Unpacking puts those
 * two parts of the neighbour around the kept middle again. The neighbour must hold the same whole
 * text in both calls, since only positions in it are remembered.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlState.h"

#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include <algorithm>

KxEditCtrlState::KxEditCtrlState(KxEditCtrlData* pOwner) : m_pOwner(pOwner), m_selection(pOwner->m_selection)
{
    for (KxEditCtrlToken* pToken : pOwner->m_tokens)
        m_tokens.Add(pToken->Clone());   // shares the text until one of them changes
}

void KxEditCtrlState::Pack(const KxEditCtrlState& neighbour)
{
    constexpr int SHORT = 1000;   // characters; copies of such texts cost nothing
    if (m_bPacked || m_tokens.GetCount() != 1 || neighbour.m_tokens.GetCount() != 1 || m_tokens[0]->GetLength() < SHORT)
        return;
    const KxString own = m_tokens[0]->GetText();
    const KxString other = neighbour.m_tokens[0]->GetText();
    const wchar_t* pOwn = own;
    const wchar_t* pOther = other;
    const int nShared = std::min(own.GetLength(), other.GetLength());
    m_nStart = int(std::mismatch(pOwn, pOwn + nShared, pOther).first - pOwn);
    int nSuffix = 0;
    // The end may not reach back into the shared start: "aa" against "aaa" has start 2, so the
    // suffix stays 0 and the neighbour's part is 1 long.
    while (nSuffix < nShared - m_nStart &&
           pOwn[own.GetLength() - 1 - nSuffix] == pOther[other.GetLength() - 1 - nSuffix])
        nSuffix++;
    m_difference = own.Mid(m_nStart, own.GetLength() - nSuffix - m_nStart);
    m_nNeighbourLength = other.GetLength() - nSuffix - m_nStart;
    m_tokens[0]->SetText({});
    m_bPacked = true;
}

void KxEditCtrlState::Unpack(const KxEditCtrlState& neighbour)
{
    if (!m_bPacked)
        return;
    const KxString other = neighbour.m_tokens[0]->GetText();
    m_tokens[0]->SetText(other.Left(m_nStart) + m_difference + other.MidToEnd(m_nStart + m_nNeighbourLength));
    m_difference.Empty();
    m_bPacked = false;
}
