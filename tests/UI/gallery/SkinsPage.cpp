/*
 * Shows the skins to choose from, a font that went through the settings, pictures out of image
 * lists, system icons and a moving bar. The pictures and the bar are controls defined here that
 * draw themselves. They all go through Place(), which creates the window, gives it a strip of the
 * layout and has it watched under its name. A picture that cannot be had is left out.
 */
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/CSmallIconCache.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/drawing/KxRedrawThread.h"
#include "KxCoreLib/UI/drawing/KxSkinImageList.h"
#include "KxCoreLib/UI/drawing/KxSkinSelector.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "Pages.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/KxSkinColor.h"

namespace
{
class PictureControl : public KxControlWnd
{
public:
    // Takes over the image and deletes it with the control, so the caller must not pass one that
    // somebody else owns.
    explicit PictureControl(IKxImage* pImage) : m_pImage(pImage) {}

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/) override
    {
        // The image keeps its own size at the top left corner and is not stretched to the control.
        return m_pImage && m_pImage->Draw(pBuffer->GetImage(), KxRect::At(rect.GetTopLeft(), m_pImage->GetSize()), 0);
    }

private:
    const std::unique_ptr<IKxImage> m_pImage;
};

// A bar that the redraw thread moves on, a step with each frame.
class FramesControl : public KxControlWnd
{
public:
    void OnInitialize() override
    {
        KxControlWnd::OnInitialize();
        // The thread is handed this window, so it starts here and not in the constructor, when
        // there is no window yet.
        m_thread.Start(this, false, {}, 25);
    }
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/) override
    {
        // The multiplication comes before the remainder, so the bar moves 4 pixels with each frame
        // and starts over at the left edge. With a width of 300, frame 74 stands at 296 and frame
        // 75 at 0 again.
        const int nLeft = rect.left + m_nFrame++ * 4 % rect.GetWidth();
        // As wide as it is high, but cut off at the right edge: at 296 of 300 a bar 8 high is only
        // 4 wide.
        const KxRect bar{nLeft, rect.top, std::min(nLeft + rect.GetHeight(), rect.right), rect.bottom};
        pBuffer->GetImage()->FillRect(bar, KxTools::GetColor(KX_COLOR_MARKED_TEXT), 255, 255);
        return true;
    }

private:
    int m_nFrame = 0;
    KxRedrawThread m_thread;
};

// The skins, and the icons and numbered pictures of the program, the skin and the user's folders.
class SkinsPage : public GalleryPage
{
public:
    SkinsPage() : GalleryPage(L"Skins, pictures and fonts") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        AddSkins(layout);
        AddStoredFont(layout);
        Add("Folder", CreateStatic(L"Pictures of your own: " + KxFileSystem::GetDirectoryUserData() + L"Small Icons"),
            layout);
        // Watched as List0 and List11; the icons below as System0 to System3.
        for (const int nList : {SMALL_ICONS, OPTION_PICTURES})
            AddPicture("List" + std::to_string(nList), KxSkinImageList(KxTools::GetSkin()).Load(nList), layout);
        for (int nIcon = 0; nIcon < 4; nIcon++)
            AddPicture("System" + std::to_string(nIcon), CSmallIconCache::GetSystemIcon(nIcon), layout);
        Place("Frames", new FramesControl, ScaleForDPI(8), layout);
    }

private:
    void AddSkins(CLayoutHelper& layout)
    {
        KxStringArray names;
        KxStringMap<KxString, false> folders;
        KxString current;
        KxSkinSelector::EnumerateSkins(KxSkinSelector::STANDARD_VIEW, names, folders, current);
        const KxTypedWndPtr<KxComboBox> skins = Add("Skins", CreateComboBox(true), layout, PLACE_FILL);
        for (const KxString& name : names)
            skins->AddChoice(name, name);
        // Each name was added as text and as value, so the current skin is found by its name. This
        // has to follow the loop, as before it there is nothing to select.
        skins->SelectByValue(current);
    }

    // Half as large again as the default one; written to the settings and read back.
    void AddStoredFont(CLayoutHelper& layout)
    {
        const KxString key = L"Gallery\\Font";
        KxFontDescriptor font;
        font.LoadDefaults();
        // In percent: a height of 12 becomes 18.
        font.ScaleHeight(150);
        font.SaveToRegistry(key);
        // A second descriptor, so that the label shows what came back from the settings and not
        // what was sent there.
        KxFontDescriptor stored;
        stored.LoadFromRegistry(true, key);
        const KxTypedWndPtr<KxStatic> text = CreateStatic(L"A stored font");
        text->SetFont(KxImageApp::GetFontManager()->CreateFromDescriptor(&stored), false, true);
        Add("Font", text, layout);
    }

    // Takes over the image by way of the control. For null it neither uses up room in the layout
    // nor has anything watched. The size can still be read from pImage, as the control holds the
    // same object.
    void AddPicture(const std::string& name, IKxImage* pImage, CLayoutHelper& layout)
    {
        if (pImage)
            Place(name, new PictureControl(pImage), pImage->GetSize().cy, layout);
    }

    // The window is created first, as placing and watching it come after.
    void Place(const std::string& name, KxControlWnd* pControl, int nHeight, CLayoutHelper& layout)
    {
        AddNew(pControl);
        SetControlRect(pControl, layout.TakeFromTop(nHeight), false);
        Watch(name, pControl);
    }

    static constexpr int SMALL_ICONS = 0;
    static constexpr int OPTION_PICTURES = 11;
};
}   // namespace

std::unique_ptr<GalleryPage> CreateSkinsPage()
{
    return std::make_unique<SkinsPage>();
}
