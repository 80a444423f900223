/*
 * Builds a gallery page of buttons in different states: plain, with a long caption, disabled,
 * repeating, pushed and closing. Add takes a name and a button, and its result is used to set the
 * state.
 */
#include "Pages.h"

namespace
{
class ButtonsPage : public GalleryPage
{
public:
    ButtonsPage() : GalleryPage(L"Buttons") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Add("Plain", CreateButton(L"Plain"), layout)->SetTooltipText(L"What the button does");
        Add("Long", CreateButton(L"A long caption && an ampersand"), layout);
        Add("Disabled", CreateButton(L"Disabled"), layout)->EnableWindow(false);
        Add("Repeating", CreateButton(L"Repeating"), layout)->SetAutoRepeat(300, 80);
        Add("Pushed", CreateButton(L"Pushed"), layout)->SetPushed(true);
        Add("Closing", CreateButton(L"Close the window"), layout)
            ->AddNotifyCallback(this, NOTIFY_CLICKED, &ButtonsPage::OnClosing);
    }

private:
    // Runs when the Closing button is clicked and ends the window with 42 as its result.
    void OnClosing() { EndPopup(42); }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateButtonsPage()
{
    return std::make_unique<ButtonsPage>();
}
