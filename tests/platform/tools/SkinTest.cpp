/*
 * Checks the skin, the colours and the icons that the tools library hands out, partly against the
 * table of parts and partly by drawing into real images. The fixture first loads the tools library
 * through its base and then fetches the skin. Tests that draw load the image library too, erase
 * their image to full transparency and then judge the result by the alpha of its pixels.
 */
#include "interfaces/IKxIconService.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxImageApp.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxSkinService.h"
#include "tests/platform/tools/SkinParts.h"
#include "tests/platform/tools/ToolsTest.h"

#include <cmath>

namespace
{

class SkinTest : public ToolsTest
{
protected:
    void SetUp() override
    {
        // The base fills m_pTools, which the next line needs.
        ToolsTest::SetUp();
        m_pSkin = m_pTools->GetSkin(true);
    }

    // Relative luminance, from 0 for black to 1 for white: each channel is made linear with the
    // sRGB curve, then the three are added by weight. Red lies in the low byte, so 0x0000FF gives
    // 0.2126.
    double GetLuminance(int nColor, const wchar_t* pSection)
    {
        const uint32_t color = m_pTools->GetProductInfo(true)->GetColor(nColor, pSection);
        double sum = 0;
        for (const auto& [shift, weight] : {std::pair{0, 0.2126}, std::pair{8, 0.7152}, std::pair{16, 0.0722}})
        {
            // The shift binds tighter than the mask: 0xC46325 with shift 8 gives 0x63, so the
            // value is 99 / 255 = 0.388.
            const double value = (color >> shift & 0xFF) / 255.0;
            sum += weight * (value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4));
        }
        return sum;
    }

    // The caller owns the image and has to erase it before drawing if the test depends on what was
    // there.
    std::unique_ptr<IKxImage> CreateImage(int nWidth, int nHeight)
    {
        // The library is looked up beside the test program, so the working directory does not
        // matter.
        const auto file = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "libKxImage.so";
        void* pLibrary = dlopen(file.c_str(), RTLD_LAZY | RTLD_NODELETE);
        EXPECT_NE(pLibrary, nullptr) << dlerror();
        const auto getImageApp = reinterpret_cast<IKxImageApp* (*)()>(dlsym(pLibrary, "GetKxImageAppDLL"));
        std::unique_ptr<IKxImage> image(getImageApp()->CreateImage());
        EXPECT_TRUE(image->Create(nWidth, nHeight, {}, 0));
        return image;
    }

    IKxSkinService* m_pSkin = nullptr;
};

// Whether some pixel inside the rectangle, or outside it, is at least as opaque as said.
bool HasPixel(IKxImage& image, KxRect rect, bool bInside, uint32_t nAlpha)
{
    for (int y = 0; y < image.GetHeight(); y++)
        for (int x = 0; x < image.GetWidth(); x++)
        {
            // Right and bottom are exclusive. An empty or reversed rectangle such as {20, 20, 10,
            // 10} therefore has no inside, and every pixel counts as outside.
            const bool inside = x >= rect.left && x < rect.right && y >= rect.top && y < rect.bottom;
            // Alpha is the top byte. With nAlpha 1 a pixel counts as soon as it is not fully
            // transparent.
            if (inside == bInside && image.GetPixel(x, y) >> 24 >= nAlpha)
                return true;
        }
    return false;
}

}   // namespace

TEST_F(SkinTest, HasThePartsThatControlsCannotDoWithout)
{
    for (const SkinPart& part : SKIN_PARTS)
    {
        IKxSkinElement* element = m_pSkin->GetElement(part.m_pSection, part.m_pItem, 1);
        // Fatal, because the checks below use the element.
        ASSERT_TRUE(element && element->Exists()) << part.m_pSection << part.m_pItem;
        EXPECT_EQ(element->GetStateCount(), part.m_nStates) << part.m_pSection << part.m_pItem;
        EXPECT_TRUE(element->GetSize().cx > 0 && element->GetSize().cy > 0) << part.m_pSection << part.m_pItem;
    }
    // With these the toolkit would stretch pictures or paint menus transparent.
    for (const auto& [section, item] : {std::pair{L"Frame", L"DialogBack"}, std::pair{L"Menu", L"Back"},
                                        std::pair{L"Menu", L"Item"}, std::pair{L"Tree", L"Background"}})
        EXPECT_FALSE(m_pSkin->HasElement(section, item)) << section << item;
    EXPECT_EQ(m_pSkin->GetElement(nullptr, nullptr, 1), nullptr);
}

TEST_F(SkinTest, DrawsPartsOfAnySizeInsideTheirRectangle)
{
    // Empty, one pixel, ordinary, partly outside the 30 x 30 image, reversed, and huge. The last
    // one is 4000000000 wide, which does not fit into an int, so a width computed as int would
    // overflow.
    constexpr KxRect RECTS[] = {
        {5, 5, 5, 20},    {5, 5, 6, 6},          {3, 4, 23, 17},   {-10, -10, 8, 8},
        {20, 20, 10, 10}, {6, 6, 9, 2000000000}, {25, 25, 60, 60}, {-2000000000, 3, 2000000000, 4}};
    const std::unique_ptr<IKxImage> image = CreateImage(30, 30);
    for (const SkinPart& part : SKIN_PARTS)
        for (int state = 0; state < part.m_nStates; state++)
            for (const KxRect& rect : RECTS)
            {
                // Starting from full transparency, any alpha found outside the rectangle must come
                // from this one draw.
                image->Erase(0, 0);
                EXPECT_TRUE(m_pSkin->GetElement(part.m_pSection, part.m_pItem, 1)->Draw(image.get(), rect, state));
                EXPECT_FALSE(HasPixel(*image, rect, false, 1)) << part.m_pSection << part.m_pItem << rect.left;
            }
    IKxSkinElement* button = m_pSkin->GetElement(L"Frame", L"Button", 1);
    // The button has 4 states, so 4 is the first number that must be refused, as must a missing
    // image.
    EXPECT_FALSE(button->Draw(image.get(), RECTS[2], 4));
    EXPECT_FALSE(button->Draw(nullptr, RECTS[2], 0));

    // Clip and origin of the picture hold, and so does the opacity that a control set on the part.
    image->Erase(0, 0);
    // The clip is relative to the origin, so it covers 10 to 18 of the image both ways, while the
    // button's rectangle would reach from 5 to 30. Only those 8 x 8 pixels may change.
    image->SetOrigin({10, 10});
    image->SetClip({0, 0, 8, 8}, 1);
    button->GetImage()->SetOpacity(100);
    EXPECT_TRUE(button->Draw(image.get(), {-5, -5, 20, 20}, 0));
    // The opacity belongs to the part's picture and not to this draw, so it is put back for later
    // users of the same part.
    button->GetImage()->SetOpacity(255);
    image->SetOrigin({0, 0});
    EXPECT_FALSE(HasPixel(*image, {10, 10, 18, 18}, false, 1));
    // An opacity of 100 has to show up as an alpha of about 100: some pixel reaches 99 and none
    // reaches 102, which leaves room for rounding.
    EXPECT_TRUE(HasPixel(*image, {10, 10, 18, 18}, true, 99));
    EXPECT_FALSE(HasPixel(*image, {10, 10, 18, 18}, true, 102));
}

// Scroll bars are black below, and the opaque pixels of a tab are where it can be clicked.
TEST_F(SkinTest, LeavesNoHolesWhereNothingLiesBelow)
{
    const std::unique_ptr<IKxImage> image = CreateImage(31, 17);
    for (const SkinPart& part : SKIN_PARTS)
    {
        // Section and item are joined and compared with exact case, so the names below must be
        // spelled as in SKIN_PARTS.
        const std::wstring name = std::wstring(part.m_pSection) + part.m_pItem;
        if (name != L"ScrollbarVerticalBackground" && name != L"ScrollbarHorizontalBackground" &&
            name != L"ScrollbarStump" && name != L"TabButton" && name != L"SplitViewTabButton")
            continue;
        for (int state = 0; state < part.m_nStates; state++)
        {
            image->Erase(0, 0);
            m_pSkin->GetElement(part.m_pSection, part.m_pItem, 1)->Draw(image.get(), image->GetBounds(), state);
            // Counts through the image row by row: i = 31 is x 0, y 1.
            for (int i = 0; i < 31 * 17; i++)
                ASSERT_EQ(image->GetPixel(i % 31, i / 31) >> 24, 255u) << name;
        }
    }
}

TEST_F(SkinTest, HasATextColorForEveryButton)
{
    // The default passed is -1, so getting -1 back means that the skin has no such colour.
    for (const wchar_t* section : {L"Frame::Button", L"Frame::Checkbox", L"Groupbox", L"Tab", L"Frame::ComboBox"})
        for (const wchar_t* key : {L"TextColor", L"OverTextColor", L"PressedTextColor", L"DisabledTextColor"})
            EXPECT_NE(m_pSkin->GetValue(section, key, -1), -1) << section << key;
    EXPECT_EQ(m_pSkin->GetValue(L"frame::button", L"overtextcolor", -1, true, false), 0xC46325);
    // 14 differs from the default of 8, so it must come from the skin.
    EXPECT_EQ(m_pSkin->GetInteger(L"Tab", L"InternalMarginLeft", 8, true), 14);
    EXPECT_EQ(m_pSkin->GetInteger(L"Tab", L"ImageToTextSpacing", 6, true), 6);
    EXPECT_EQ(m_pSkin->GetRect(L"Frame::Edit", L"Indent", 4, 4), (KxRect{5, 3, 5, 3}));
}

TEST_F(SkinTest, TextsCanBeReadOnTheirGround)
{
    // Pairs of colour indexes, the text and the ground it is written on, both looked up in the
    // same section.
    struct
    {
        const wchar_t* m_pSection;
        int m_nText;
        int m_nGround;
    } const aCases[] = {{nullptr, 0, 1},   {nullptr, 35, 4},  {nullptr, 37, 4},  {nullptr, 19, 22}, {nullptr, 20, 23},
                        {nullptr, 21, 24}, {nullptr, 27, 31}, {nullptr, 30, 31}, {nullptr, 29, 34}, {nullptr, 39, 43},
                        {nullptr, 41, 43}, {nullptr, 42, 43}, {nullptr, 56, 62}, {nullptr, 67, 69}, {nullptr, 68, 70},
                        {nullptr, 81, 83}, {nullptr, 82, 84}, {nullptr, 18, 5},  {L"List", 11, 5},  {L"List", 11, 6},
                        {L"List", 12, 7},  {L"List", 15, 9},  {L"List", 13, 8},  {L"List", 14, 7}};
    for (const auto& test : aCases)
    {
        const double text = GetLuminance(test.m_nText, test.m_pSection);
        const double ground = GetLuminance(test.m_nGround, test.m_pSection);
        // The WCAG contrast ratio, lighter over darker, so it does not matter which of the two is
        // the text. White and black give 1.05 / 0.05 = 21, two equal colours give 1, and 4.5 is
        // the AA limit for normal text.
        EXPECT_GT((std::max(text, ground) + 0.05) / (std::min(text, ground) + 0.05), 4.5)
            << test.m_nText << " on " << test.m_nGround;
    }
}

TEST_F(SkinTest, KnowsItsIconsByName)
{
    IKxIconService* icons = m_pTools->GetIconService(true);
    for (const wchar_t* name : {L"Checked", L"GrayedCheck", L"Unchecked", L"Lock"})
        EXPECT_GE(icons->GetIndex(name), 0) << name;
    // An unknown name gives -1, which is why the known ones are tested for 0 or more.
    EXPECT_EQ(icons->GetIndex(L"Missing"), -1);
}
