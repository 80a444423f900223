#pragma once

#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"

class KxEditCtrl;

// Offers the entries that an edit control knows, such as the choices of a combo box.
class KxEditSuggestion : public KxSuggestion
{
public:
    explicit KxEditSuggestion(KxEditCtrl* pEdit);
    ~KxEditSuggestion() override;

    void CreateCategories() override;

    KxEditCtrl* GetEdit() const { return m_pEdit; }

private:
    KxEditCtrl* m_pEdit;   // which owns this
};

class KxEditSuggestionCategory : public KxSuggestionCategory
{
public:
    explicit KxEditSuggestionCategory(KxEditSuggestion* pOwner);
    ~KxEditSuggestionCategory() override;

    bool Search() override;
    bool OnBeforeSearch() override;
    bool Apply(KxSuggestionResult* pResult) override;

private:
    KxEditSuggestion* m_pSuggestion;
    KxStringArray m_candidates;   // copied before each search
};
