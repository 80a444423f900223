/*
 * Shows edit fields in their variants, from a single line to formatted text with a link. A field
 * that needs special settings is created empty, set up, and only then passed to Add, which places
 * and watches it.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "Pages.h"

namespace
{
class EditPage : public GalleryPage
{
public:
    EditPage() : GalleryPage(L"Edit fields") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Add("Line", CreateEditCtrl(L"One line of text"), layout, PLACE_FILL);
        Add("Cue", CreateEditCtrl(L""), layout, PLACE_FILL)->m_cueText = L"Nothing typed yet";
        // The password flag is set before the text, so the field already is a password field when
        // the text arrives. Watching starts with Add, so this setup prints nothing.
        KxTypedWndPtr<KxEditCtrl> password = CreateEditCtrl(L"");
        password->m_bPassword = true;
        password->SetText(L"secret", KxEditCtrl::SILENT, false);
        Add("Password", password, layout, PLACE_FILL);
        Add("ReadOnly", CreateEditCtrl(L"Only to read"), layout, PLACE_FILL)->m_nReadOnly = KxEditCtrl::READ_ONLY;
        Add("Disabled", CreateEditCtrl(L"Disabled"), layout, PLACE_FILL)->EnableWindow(false);

        KxTypedWndPtr<KxEditCtrl> lines = CreateEditCtrl(L"");
        lines->m_bMultiLine = true;
        // The line break starts the second paragraph, and the misspelt word gives the spell check
        // something to find.
        lines->SetText(L"A field of several lines wraps what does not fit into its width, and keeps the breaks.\nThis "
                       L"is the second paragraph, with a wrng word.",
                       KxEditCtrl::SILENT, false);
        lines->EnableSpellCheck(true);
        Add("Lines", lines, layout, PLACE_FILL);

        KxTypedWndPtr<KxEditCtrl> markup = CreateEditCtrl(L"");
        markup->m_bMultiLine = true;
        markup->m_nPreferredLines = 3;
        // Goes through SetMarkupText because the string holds tags, where the other fields take
        // plain text.
        markup->SetMarkupText(L"<b>Bold</b>, <i>italic</i>, <u>underlined</u>, <font size=\"150%\">large</font> and "
                              L"<font color=\"2563c4\">blue</font><br /><a href=\"https://localhost/\">A link</a>");
        markup->m_bFormatMenu = true;
        Add("Markup", markup, layout, PLACE_FILL);
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateEditPage()
{
    return std::make_unique<EditPage>();
}
