#include "Pages.h"
#include "RatingCtrl.h"   // out of KxCoreLib/UI/README.md

namespace
{
class OwnPage : public GalleryPage
{
public:
    OwnPage() : GalleryPage(L"A control of one's own") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Add("Rating", AddNew<RatingCtrl>(), layout);
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateOwnPage()
{
    return std::make_unique<OwnPage>();
}
