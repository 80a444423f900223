/*
 * Shows sliders, scroll bars and a progress bar, upright ones among them, each with a value
 * somewhere between its ends. They are stacked from the top, except for the two upright ones,
 * which share a strip and stand side by side. Place() gives each its rectangle and has it watched.
 */
#include "Pages.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxProgressCtrl.h"
#include "KxCoreLib/UI/controls/KxScrollbar.h"
#include "KxCoreLib/UI/controls/KxSlider.h"
#include "KxCoreLib/system/KxTools.h"

namespace
{
class SlidersPage : public GalleryPage
{
public:
    SlidersPage() : GalleryPage(L"Sliders, scroll bars and progress") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Place("Slider", CreateSlider(0, 100, 60, false), layout.TakeFromTop(ScaleForDPI(24)));
        const KxTypedWndPtr<KxSlider> disabled = CreateSlider(0, 100, 30, false);
        disabled->EnableWindow(false);
        Place("DisabledSlider", disabled, layout.TakeFromTop(ScaleForDPI(24)));

        // Cuts a strip off the top for the upright controls. What is taken from layout afterwards
        // lies below it.
        CLayoutHelper columns = layout.SplitTop(ScaleForDPI(120));
        Place("Vertical", CreateSlider(0, 100, 25, true), columns.TakeFromLeft(ScaleForDPI(24), -1, ScaleForDPI(24)));
        Place("VerticalBar", CreateScrollbar(false), columns.TakeFromLeft(ScaleForDPI(16), -1, ScaleForDPI(24)));

        Place("Bar", CreateScrollbar(true), layout.TakeFromTop(ScaleForDPI(16)));
        Place("Progress", CreateProgressCtrl(40, 0, 100), layout.TakeFromTop(ScaleForDPI(24)));
    }

private:
    // A template, because the creating functions return pointers of different types and this
    // serves them all.
    template <class T>
    void Place(const char* pName, const KxTypedWndPtr<T>& control, const KxRect& rect)
    {
        SetControlRect(control, rect, true);
        Watch(pName, control.Get());
    }

    KxTypedWndPtr<KxScrollbar> CreateScrollbar(bool bHorizontal)
    {
        const KxTypedWndPtr<KxScrollbar> bar = AddNew(new KxScrollbar(KxTools::GetSkin()), this, bHorizontal);
        const KxRect room{0, 0, 300, 300};
        bar->IsNeeded(&room, false);
        KxScrollInfo info;
        // A page of 10 against a maximum of 99 makes the thumb about a tenth of the track, and
        // position 20 keeps it clear of both ends.
        info.m_nMaximum = 99;
        info.m_nPage = 10;
        info.m_nPosition = 20;
        bar->SetScrollInfoAndShow(info, true);
        return bar;
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateSlidersPage()
{
    return std::make_unique<SlidersPage>();
}
