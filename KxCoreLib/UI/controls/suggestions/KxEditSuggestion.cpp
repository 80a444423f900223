#include "KxCoreLib/UI/controls/suggestions/KxEditSuggestion.h"

KxEditSuggestion::KxEditSuggestion(KxEditCtrl* pEdit) : m_pEdit(pEdit) {}

KxEditSuggestion::~KxEditSuggestion() = default;

void KxEditSuggestion::CreateCategories()
{
    KxSuggestion::CreateCategories();
}

KxEditSuggestionCategory::KxEditSuggestionCategory(KxEditSuggestion* pOwner)
    : KxSuggestionCategory(pOwner, {}), m_pSuggestion(pOwner)
{
}

KxEditSuggestionCategory::~KxEditSuggestionCategory() = default;

bool KxEditSuggestionCategory::Search()
{
    return false;
}

bool KxEditSuggestionCategory::OnBeforeSearch()
{
    return KxSuggestionCategory::OnBeforeSearch();
}

bool KxEditSuggestionCategory::Apply(KxSuggestionResult* /*pResult*/)
{
    return false;
}
