/*
 * Suggests entries for the last part of an edit control's text and puts the chosen one in its
 * place. The candidates are fetched from the control before the search thread starts, so the
 * thread itself works on a copy. Applying splits the text again and replaces only the last entry.
 */
#include "KxCoreLib/UI/controls/suggestions/KxEditSuggestion.h"

#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"

static constexpr int MOST_RESULTS = 100;

KxEditEntry::KxEditEntry(KxEditCtrl* pEdit)
{
    const KxString text = pEdit->GetText(false, KxEditCtrl::PLAIN);
    const KxString delimiters = pEdit->GetAutoCompleteDelimiters();
    const int nBefore = delimiters.IsEmpty() ? text.ReverseFindChar(L';') : text.ReverseFindOneOf(delimiters);
    // A ";" that begins the text separates nothing.
    const int nStart = nBefore > 0 || !delimiters.IsEmpty() ? nBefore + 1 : 0;
    // "Ann; Bo" has its ";" at 3, so m_before is "Ann;" and m_text is " Bo", which then loses its
    // space. With delimiters of the control's own, the space stays.
    m_before = text.Left(nStart);
    m_text = text.MidToEnd(nStart);
    if (delimiters.IsEmpty() && nStart > 0 && m_text.StartsWithChar(L' ', false))
        m_text.DeleteLeft(1);
}

KxEditSuggestion::KxEditSuggestion(KxEditCtrl* pEdit) : m_pEdit(pEdit) {}

KxEditSuggestion::~KxEditSuggestion()
{
    // The categories point to this class, so they must be gone before the base destructor runs.
    RemoveCategories();
}

void KxEditSuggestion::CreateCategories()
{
    KxSuggestion::CreateCategories();
    m_categories.Add(new KxEditSuggestionCategory(this));
}

KxEditSuggestionCategory::KxEditSuggestionCategory(KxEditSuggestion* pOwner)
    : KxSuggestionCategory(pOwner, {}), m_pSuggestion(pOwner)
{
}

KxEditSuggestionCategory::~KxEditSuggestionCategory()
{
    // The thread reads m_candidates, so it must have ended before that member goes.
    Stop(-1);
}

bool KxEditSuggestionCategory::OnBeforeSearch()
{
    m_candidates.RemoveAll();
    return m_pSuggestion->GetEdit()->GetAutoCompleteList(m_candidates);
}

bool KxEditSuggestionCategory::Search()
{
    KxUniqueList<int64_t, int64_t> seen;
    for (int n = 0; n < m_candidates.GetCount(); n++)
    {
        // False makes Run throw the partial results away.
        if (IsStopRequested())
            return false;
        AddResult(m_candidates[n], false, seen, n);
        m_pending->m_bTruncated = m_pending->GetCount() == MOST_RESULTS;
        if (m_pending->m_bTruncated)
            return true;
    }
    // A finished entry needs no popup.
    if (m_pending->GetCount() == 1 && TextEqualsNoCase((*m_pending)[0]->m_text, m_searchText))
        m_pending->RemoveAll();
    return true;
}

bool KxEditSuggestionCategory::Apply(KxSuggestionResult* pResult)
{
    KxEditCtrl* pEdit = m_pSuggestion->GetEdit();
    pEdit->SetText(KxEditEntry(pEdit).m_before + pResult->m_text, KxEditCtrl::NORMAL, false);
    // The window may be gone after any of these calls, so it is asked for again before the next
    // use.
    if (!pEdit->IsWindow())
        return true;
    pEdit->MoveCaretToEnd();
    pEdit->Focus(0);
    if (!pEdit->IsWindow())
        return true;
    m_pSuggestion->HidePopup();
    if (pEdit->IsWindow())
        pEdit->Notify(NOTIFY_SUGGESTION_APPLIED);
    return true;
}
