#pragma once

#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"

class KxEditCtrl;

// The last entry in the text of an edit control, which suggestions are for: it stands behind the last delimiter of the
// control, or behind a ";" where it has none of its own.
struct KxEditEntry
{
    explicit KxEditEntry(KxEditCtrl* pEdit);

    KxString m_before;   // all before the entry, without a space between ";" and the entry
    KxString m_text;
};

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

protected:
    KxEditSuggestion* m_pSuggestion;
    KxStringArray m_candidates;   // copied before each search
};
