/*
 * Shows edit fields that suggest composers, one that also searches slowly for their works, and one
 * without suggestions. The slow field differs in the suggestion object it creates, which sets up
 * two categories: one that answers at once and one that sleeps before it searches. So the list can
 * be seen while one part is ready and the other still searching.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/controls/suggestions/KxEditSuggestion.h"
#include "Pages.h"

#include <thread>

namespace
{
constexpr const wchar_t* COMPOSERS[] = {
    L"Bach",     L"Bartok",  L"Beethoven", L"Berlioz", L"Bizet",   L"Brahms", L"Bruckner", L"Chopin",
    L"Debussy",  L"Dvorak",  L"Gershwin",  L"Grieg",   L"Handel",  L"Haydn",  L"Liszt",    L"Mahler",
    L"Mozart",   L"Purcell", L"Puccini",   L"Ravel",   L"Rossini", L"Satie",  L"Schubert", L"Schumann",
    L"Sibelius", L"Smetana", L"Strauss",   L"Verdi",   L"Vivaldi", L"Wagner",
};

class ComposerEdit : public KxEditCtrl
{
public:
    ComposerEdit() { m_bSuggestions = true; }
    // Hands over all the names whatever was typed, so picking the matching ones is left to the
    // caller.
    bool GetAutoCompleteList(KxStringArray& candidates) override
    {
        for (const wchar_t* pComposer : COMPOSERS)
            candidates.Add(pComposer);
        return true;
    }
};

// Needs half a second for each search and does not hear that nobody wants it any more.
class SlowCategory : public KxEditSuggestionCategory
{
public:
    using KxEditSuggestionCategory::KxEditSuggestionCategory;
    // A search that still runs uses the overrides of this class, so it is stopped here, while they
    // still exist. In the base destructor it would be too late.
    ~SlowCategory() override { Stop(-1); }

    KxString GetHeaderText(bool bSearching, int /*nCount*/, bool& bItalic) override
    {
        // The header is in italics just as long as the search runs.
        bItalic = bSearching;
        return bSearching ? L"Works (searching)" : L"Works";
    }
    bool ShowWhenEmpty() override { return true; }
    bool OnBeforeSearch() override
    {
        // Starts from nothing each time, or a second search would have every work twice. Five
        // works for each of 30 composers make 150 candidates, the first "Symphony No. 1 by Bach".
        m_candidates.RemoveAll();
        for (const wchar_t* pComposer : COMPOSERS)
            for (int n = 1; n <= 5; n++)
                m_candidates.Add(FormatString(L"Symphony No. %d by %s", n, pComposer));
        return true;
    }
    bool Search() override
    {
        // Nothing cuts this sleep short, so whoever waits for the search to end can wait half a
        // second longer.
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        return KxEditSuggestionCategory::Search();
    }
};

class FastCategory : public KxEditSuggestionCategory
{
public:
    using KxEditSuggestionCategory::KxEditSuggestionCategory;
    ~FastCategory() override { Stop(-1); }
    KxString GetHeaderText(bool /*bSearching*/, int /*nCount*/, bool& /*bItalic*/) override { return L"Composers"; }
};

class SlowSuggestion : public KxEditSuggestion
{
public:
    using KxEditSuggestion::KxEditSuggestion;
    void CreateCategories() override
    {
        // Goes past the version of KxEditSuggestion to the one of KxSuggestion, so that only the
        // categories below are added to what that sets up.
        KxSuggestion::CreateCategories();
        m_categories.Add(new FastCategory(this));
        m_categories.Add(new SlowCategory(this));
    }
};

class SlowEdit : public ComposerEdit
{
public:
    KxSuggestion* CreateSuggestion() override { return new SlowSuggestion(this); }
};

class SuggestionsPage : public GalleryPage
{
public:
    SuggestionsPage() : GalleryPage(L"Suggestions") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        // Two names begin with this text, Beethoven and Berlioz. It is set once AddEdit() has
        // created and placed the field.
        AddEdit("Filled", new ComposerEdit, L"", layout)->SetText(L"be", KxEditCtrl::SILENT, false);
        AddEdit("Composer", new ComposerEdit, L"A composer, or several with ; between them", layout);
        AddEdit("Slow", new SlowEdit, L"Composers and, half a second later, their works", layout);
        Add("Next", CreateEditCtrl(L""), layout, PLACE_FILL)->m_cueText = L"A field without suggestions";
    }

private:
    // The cue text and the width are set before Add() places the field. The returned pointer is
    // for further calls only and is not the caller's to delete.
    KxEditCtrl* AddEdit(const std::string& name, KxEditCtrl* pEdit, const wchar_t* pCueText, CLayoutHelper& layout)
    {
        const KxTypedWndPtr<KxEditCtrl> edit = AddNew(pEdit);
        pEdit->m_cueText = pCueText;
        pEdit->m_nPreferredWidth = 48;
        return Add(name, edit, layout, PLACE_FILL).Get();
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateSuggestionsPage()
{
    return std::make_unique<SuggestionsPage>();
}
