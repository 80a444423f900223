/*
 * Shows one cell editor of each kind outside a list. For each name the page makes a place, lets it
 * create its editor, and then stacks it below the others. The place passes size and layout on to
 * the editor and prints what the editor reports.
 */
#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "Pages.h"

#include <iostream>

namespace
{
// The index is the kind that goes to CreateEditor, so the order must follow the kinds of
// CUniversalEditCtrl. The page makes as many editors as there are names.
constexpr const char* NAMES[] = {"Edit",         "Lines",     "Combo",      "List",
                                 "DropDownList", "CheckList", "ChoiceList", "CheckBox"};

// A place for an editor that stands in a window of its own. Prints what the editor tells: "editor Edit 3 0 text".
class EditorPlace : public KxControlWnd, public IUniversalEditNotification
{
public:
    // Must run before the place is asked for its size: GetPreferredSize uses m_editor unchecked,
    // while OnSize copes with a missing one.
    void Host(int nKind)
    {
        m_nKind = nKind;
        auto* pEditor = new CUniversalEditCtrl();
        m_editor = pEditor;
        pEditor->CreateEditor(nKind, this);
        AddControl(pEditor, true);
        KxStringArray choices;
        for (const wchar_t* pChoice : {L"One", L"Two", L"Three", L"Four"})
            choices.Add(pChoice);
        // A check box gets "1" as its value, the others a text that is among the choices.
        pEditor->SetValue(nKind == CUniversalEditCtrl::CHECK_BOX ? L"1" : L"Two", &choices);
        // Registered last, when the first value is already in.
        pEditor->SetNotification(this);
    }
    KxSize GetPreferredSize(const KxSizeQuery& query) override { return m_editor->GetPreferredSize(query); }
    void OnSize(CLayoutHelper* pLayout) override
    {
        if (m_editor)
            m_editor->ShowEditor(pLayout->GetRemainingRect(), false, false);
    }
    bool OnEditNotification(CUniversalEditCtrl* pEditor, int nCode, int nKey) override
    {
        KxOwnedPtr<char> value;
        pEditor->GetValue().ToUTF8(value);
        std::cout << "editor " << NAMES[m_nKind] << ' ' << nCode << ' ' << nKey << ' ' << pEditor->GetEndReason() << ' '
                  << value << std::endl;
        return false;
    }

private:
    int m_nKind = 0;
    KxTypedWndPtr<CUniversalEditCtrl> m_editor;
};

class EditorsPage : public GalleryPage
{
public:
    EditorsPage() : GalleryPage(L"Editors of cells") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        for (int nKind = 0; nKind < int(std::size(NAMES)); nKind++)
        {
            // The place comes first, since the editor is created inside it, and Host comes before
            // Add, which places it.
            const KxTypedWndPtr<EditorPlace> place = AddNew<EditorPlace>();
            place->Host(nKind);
            Add(NAMES[nKind], place, layout, PLACE_FILL);
        }
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateEditorsPage()
{
    return std::make_unique<EditorsPage>();
}
