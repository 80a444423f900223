/*
 * Keeps element positions under names and goes back to them later. The kind saved with each
 * position tells RestorePosition whether it was the child, the current element or only the parent.
 */
#include "KxCoreLib/formats/KxXMLDocument.h"

bool KxXMLDocument::SavePosition(const wchar_t* pName)
{
    if (!pName)
        return false;
    if (!m_pNamedPositions)
        m_pNamedPositions = std::make_unique<CNamedPositions>();
    // The innermost selection wins: child, then current element, then parent.
    CNamedPosition position{m_nParent, CNamedPosition::PARENT};
    if (m_nChild)
        position = {m_nChild, CNamedPosition::CHILD};
    else if (m_nCurrent)
        position = {m_nCurrent, CNamedPosition::CURRENT};
    m_pNamedPositions->SetAt(pName, position);
    return true;
}

bool KxXMLDocument::RestorePosition(const wchar_t* pName)
{
    const auto* pSaved = m_pNamedPositions ? m_pNamedPositions->Lookup(pName) : nullptr;
    if (!pSaved)
        return false;
    const int nPosition = pSaved->m_value.m_nPosition;
    if (pSaved->m_value.m_nKind == CNamedPosition::CHILD)
        MoveToChild(nPosition);
    else if (pSaved->m_value.m_nKind == CNamedPosition::CURRENT)
        MoveTo(nPosition);
    else
    {
        // m_nParent is set last, so that it holds whatever MoveTo leaves there.
        MoveTo(0);
        m_nParent = nPosition;
    }
    return true;
}

// Forgets the positions of elements that have just been removed.
void KxXMLDocument::CompactNamedPositions()
{
    // Has to run while removed records still carry FREE; once reused, they would pass for the
    // saved element.
    if (!m_pNamedPositions)
        return;
    // Keys are collected first, because removing them inside the loop would change the map being
    // walked.
    KxStringArray removed;
    for (const auto& saved : *m_pNamedPositions)
        if (GetRecord(saved.m_value.m_nPosition).m_nFlags == CElementRecord::FREE)
            removed.Add(saved.m_key);
    for (const KxString& name : removed)
        m_pNamedPositions->RemoveKey(name);
}
