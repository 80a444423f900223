/*
 * Shows check boxes in each state, a group of radio buttons and two spin buttons. Everything is
 * built in one pass from the top down, and each control is watched under a name of its own, so
 * that its notifications can be told apart in the output.
 */
#include "Pages.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxCheckbox.h"
#include "KxCoreLib/UI/controls/KxRadioArray.h"
#include "KxCoreLib/UI/controls/KxSpinButton.h"

namespace
{
class ChecksPage : public GalleryPage
{
public:
    ChecksPage() : GalleryPage(L"Checks and radio buttons"), m_radios(this) {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Add("Off", CreateCheckbox(L"Off", KxCheckbox::UNCHECKED), layout);
        Add("On", CreateCheckbox(L"On", KxCheckbox::CHECKED), layout);
        Add("Partly", CreateCheckbox(L"Partly", KxCheckbox::INDETERMINATE), layout);
        // Add returns the control, so it can be disabled after it has been placed and watched.
        Add("DisabledCheck", CreateCheckbox(L"Disabled", KxCheckbox::CHECKED), layout)->EnableWindow(false);

        m_radios.Add(L"Compact disc", L"cd", L"44.1 kHz, 16 bit");
        m_radios.Add(L"Studio", L"studio", L"");
        m_radios.Add(L"Direct stream", L"dsd", L"");
        // Comes after the radio buttons have been added, as it places them together.
        m_radios.PlaceAll(&layout);
        m_radios.SetCurSel(1, false);
        // Gives the names Radio0 to Radio2, in the order of adding.
        for (int n = 0; n < m_radios.GetCount(); n++)
            Watch("Radio" + std::to_string(n), m_radios.GetRadio(n).Get());

        CLayoutHelper row = layout.SplitTop(ScaleForDPI(24));
        for (const int nDirection : {KxSpinButton::UP, KxSpinButton::DOWN})
        {
            const KxTypedWndPtr<KxSpinButton> button = CreateSpinButton(nDirection);
            SetControlRect(button, row.TakeFromLeft(24, -1, 8), true);
            Watch(nDirection == KxSpinButton::UP ? "Up" : "Down", button.Get());
        }
    }

private:
    KxRadioArray m_radios;
};
}   // namespace

std::unique_ptr<GalleryPage> CreateChecksPage()
{
    return std::make_unique<ChecksPage>();
}
