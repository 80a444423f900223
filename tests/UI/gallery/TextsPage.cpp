/*
 * Shows labels of many kinds, from plain, bold and wrapped ones to links and clickable ones, and a
 * group box with a label in it. Each call takes the next place in the layout, so their order is
 * the order on the page.
 */
#include "Pages.h"

#include "KxCoreLib/UI/controls/KxGroupBox.h"

namespace
{
class TextsPage : public GalleryPage
{
public:
    TextsPage() : GalleryPage(L"Texts") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Add("Label", CreateStatic(L"A label"), layout);
        Add("Bold", CreateBoldStatic(L"A heading with a line", true), layout, PLACE_FILL);
        Add("Small", CreateSmallStatic(L"A small label"), layout);
        Add("Wrapped",
            CreateStatic(L"A label that is so long that it does not fit into one line of this window, and "
                         L"so goes on in a second one."),
            layout);
        Add("Centered", CreateStaticEx(L"Centered, in a frame", true, true, false), layout, PLACE_FILL);
        Add("Line", CreateBlankStatic(), layout, PLACE_FILL);
        Add("Link", CreateLinkStatic(L"A link", L"https://example.org/?a=1&b=2"), layout);
        Add("Clickable", CreateClickableStatic(L"A label to click"), layout);
        Add("Menu", CreateClickableStaticEx(L"A label with a menu"), layout);
        Add("Disabled", CreateClickableStatic(L"A disabled one"), layout)->EnableWindow(false);

        const KxTypedWndPtr<KxGroupBox> group = CreateGroupBox(L"A group");
        // Not used by name, but it needs one: a temporary would be gone before the next line, and
        // the label is to be added while this object holds the layout inside the group.
        const KxControlsWndGroupboxLayout inside(this, &layout, group);
        Add("Inside", CreateStatic(L"Inside the group"), layout);
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateTextsPage()
{
    return std::make_unique<TextsPage>();
}
