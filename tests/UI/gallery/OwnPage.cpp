/*
 * Shows a rating control and a button that opens a dialog, both custom made.
 */
#include "Pages.h"
#include "SongDialog.h"   // out of KxCoreLib/UI/README.md

namespace
{
class OwnPage : public GalleryPage
{
public:
    OwnPage() : GalleryPage(L"Of one's own") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Add("Rating", AddNew<RatingCtrl>(), layout);
        Add("Dialog", CreateButton(L"Dialog"), layout)->AddNotifyCallback(this, NOTIFY_CLICKED, &OwnPage::OnDialog);
    }

private:
    // The dialog is a temporary that lives until DoModal() returns, so nothing has to be kept or
    // deleted.
    void OnDialog() { SongDialog().DoModal(this); }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateOwnPage()
{
    return std::make_unique<OwnPage>();
}
