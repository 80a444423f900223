/*
 * Shows a list editor with some choices and a ready list. Each change is reported twice over: by
 * the general line of GalleryPage and by OnChanged, which prints the list as text.
 */
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"
#include "Pages.h"

#include <iostream>

namespace
{
class ListEditorPage : public GalleryPage
{
public:
    ListEditorPage() : GalleryPage(L"List editor") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        m_editor = AddNew<KxListEditWnd>();
        m_editor->SetWindowPos(layout.TakeFromTop(ScaleForDPI(260)), 0, {});
        Watch("Editor", m_editor.Get());
        // Comes on top of the callbacks of Watch.
        m_editor->AddNotifyCallback(this, NOTIFY_LIST_CHANGED, &ListEditorPage::OnChanged);
        KxStringArray choices;
        choices.Split(L"Jazz|Blues|Rock|Classical", L"|");
        KxListEditData::AddRecentChoice(L"Rock");
        KxListEditData::AddRecentChoice(L"Blues");
        // Each piece states its length before the colon: "Live at Home" has 12 characters. Whoever
        // changes a text here must change its number too.
        m_editor->SetDataString(L"(4:KXLD)(1:1)(1:1)(4:Rock)(1:1)(12:Live at Home)(1:2)(0:)(1:1)", &choices);
    }

private:
    // "list Rock;Live at Home": what is checked
    void OnChanged()
    {
        KxOwnedPtr<char> text;
        m_editor->m_data.ToText(false).ToUTF8(text);
        std::cout << "list " << text.Get() << std::endl;
    }

    KxTypedWndPtr<KxListEditWnd> m_editor;
};
}   // namespace

std::unique_ptr<GalleryPage> CreateListEditorPage()
{
    return std::make_unique<ListEditorPage>();
}
