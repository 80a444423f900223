#include "interfaces/IKxIconService.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxSkinService.h"
#include "tests/platform/tools/ToolsTest.h"

#include <cmath>

namespace
{

class SkinTest : public ToolsTest
{
protected:
    void SetUp() override
    {
        ToolsTest::SetUp();
        m_pSkin = m_pTools->GetSkin(true);
    }

    double GetLuminance(int nColor, const wchar_t* pSection)
    {
        const uint32_t color = m_pTools->GetProductInfo(true)->GetColor(nColor, pSection);
        double sum = 0;
        for (const auto& [shift, weight] : {std::pair{0, 0.2126}, std::pair{8, 0.7152}, std::pair{16, 0.0722}})
        {
            const double value = (color >> shift & 0xFF) / 255.0;
            sum += weight * (value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4));
        }
        return sum;
    }

    IKxSkinService* m_pSkin = nullptr;
};

struct Part
{
    const wchar_t* m_pSection;
    const wchar_t* m_pItem;
    int m_nStates;
};

}   // namespace

TEST_F(SkinTest, HasThePartsThatControlsCannotDoWithout)
{
    constexpr Part PARTS[] = {
        {L"Frame", L"Button", 4},
        {L"FRAME", L"Checkbox", 8},
        {L"Frame", L"RadioButton", 8},
        {L"Frame", L"ComboBox", 4},
        {L"Frame::Edit", L"Background", 4},
        {L"Frame::ComboBox", L"Background", 4},
        {L"UpDown", L"Up", 4},
        {L"UpDown", L"Down", 4},
        {L"Groupbox", L"LeftBorder", 1},
        {L"Groupbox", L"RightBorder", 1},
        {L"Groupbox", L"TopBorder", 1},
        {L"Groupbox", L"BottomBorder", 1},
        {L"Groupbox", L"CaptionArea", 1},
        {L"ProgressBar", L"Back", 1},
        {L"ProgressBar", L"Front", 1},
        {L"Scrollbar", L"VerticalBackground", 1},
        {L"Scrollbar", L"HorizontalBackground", 1},
        {L"Scrollbar", L"Stump", 1},
        {L"Scrollbar", L"VerticalHandle", 4},
        {L"Scrollbar", L"HorizontalHandle", 4},
        {L"Scrollbar", L"VerticalUpArrowGlyph", 4},
        {L"Scrollbar", L"VerticalDownArrowGlyph", 4},
        {L"Scrollbar", L"HorizontalLeftArrowGlyph", 4},
        {L"Scrollbar", L"HorizontalRightArrowGlyph", 4},
        {L"Slider", L"VerticalBackground", 1},
        {L"Slider", L"HorizontalBackground", 1},
        {L"Slider", L"HorizontalFront", 1},
        {L"Slider", L"VerticalHandle", 4},
        {L"Slider", L"HorizontalHandle", 4},
        {L"Tab", L"Button", 3},
        {L"Tab", L"Close", 4},
        {L"SplitViewTab", L"Button", 3},
        {L"SplitViewTab", L"Close", 4},
        {L"List", L"Selection", 3},
        {L"List", L"HeaderBar", 3},
        {L"List", L"HeaderBarArrow", 2},
        {L"List", L"Lasso", 2},
        {L"List", L"InPlaceFindToolbar", 1},
        {L"Tree", L"Selection", 3},
        {L"Tree", L"ExpandButton", 2},
        {L"Playerbar", L"Search", 1},
        {L"PlayerBar", L"SearchMenuButton", 4},
        {L"PlayerBar", L"SearchClearButton", 4},
        {L"PlayerBar", L"SearchGoButton", 4},
    };
    for (const Part& part : PARTS)
    {
        IKxSkinElement* element = m_pSkin->GetElement(part.m_pSection, part.m_pItem, 1);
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

TEST_F(SkinTest, HasATextColorForEveryButton)
{
    for (const wchar_t* section : {L"Frame::Button", L"Frame::Checkbox", L"Groupbox", L"Tab", L"Frame::ComboBox"})
        for (const wchar_t* key : {L"TextColor", L"OverTextColor", L"PressedTextColor", L"DisabledTextColor"})
            EXPECT_NE(m_pSkin->GetValue(section, key, -1, true, true, false), -1) << section << key;
    EXPECT_EQ(m_pSkin->GetValue(L"frame::button", L"overtextcolor", -1, true, false, false), 0xC46325);
    EXPECT_EQ(m_pSkin->GetInteger(L"Tab", L"InternalMarginLeft", 8, true), 14);
    EXPECT_EQ(m_pSkin->GetInteger(L"Tab", L"ImageToTextSpacing", 6, true), 6);
    EXPECT_EQ(m_pSkin->GetRect(L"Frame::Edit", L"Indent", 4, 4, true, true), (KxRect{5, 3, 5, 3}));
}

TEST_F(SkinTest, TextsCanBeReadOnTheirGround)
{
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
        EXPECT_GT((std::max(text, ground) + 0.05) / (std::min(text, ground) + 0.05), 4.5)
            << test.m_nText << " on " << test.m_nGround;
    }
}

TEST_F(SkinTest, KnowsItsIconsByName)
{
    IKxIconService* icons = m_pTools->GetIconService(true);
    for (const wchar_t* name : {L"Checked", L"GrayedCheck", L"Unchecked", L"Lock"})
        EXPECT_GE(icons->GetIndex(name), 0) << name;
    EXPECT_EQ(icons->GetIndex(L"Missing"), -1);
}
