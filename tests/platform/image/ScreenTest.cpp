/*
 * Checks how pictures reach an X11 window, how the screen is read back, and what happens when the
 * display goes away. The fixture needs its parts in order: the test screen, the tools library that
 * opens the display, then the image library. Show makes the window and completes m_target, so it
 * comes before any painting. GetShownPixel then asks the server what the window really holds.
 */
#include "tests/UI/Screen.h"
#include "interfaces/IKxDisplayService.h"
#include "tests/platform/image/ImageTest.h"
#include "tests/platform/tools/ToolsTest.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace
{

constexpr uint32_t RED = 0x0000FF;
constexpr uint32_t WHITE = 0xFFFFFF;

// Pictures beside a tools library with a display, as in a program with windows.
class ImageScreenTest : public ImageTest
{
protected:
    // Borrows the set-up of another fixture as a plain member. The using lines make it callable
    // from here, and the empty TestBody is needed because an object of a class with a pure virtual
    // method cannot be made.
    struct Tools : ToolsTest
    {
        using ToolsTest::SetUp;
        using ToolsTest::TearDown;
        void TestBody() override {}
        _XDisplay* GetDisplay() { return m_pTools->GetDisplayService(true)->GetDisplay(0); }
    };

    void SetUp() override
    {
        m_tools.SetUp();
        ImageTest::SetUp();
        m_target.m_pDisplay = m_tools.GetDisplay();
        ASSERT_NE(m_target.m_pDisplay, nullptr);
    }
    void TearDown() override
    {
        // In reverse order of SetUp, so the display outlasts the image library that paints on it.
        ImageTest::TearDown();
        m_tools.TearDown();
    }

    // A black window in the corner of the screen that no window manager moves.
    void Show()
    {
        Display* display = m_target.m_pDisplay;
        XSetWindowAttributes attributes{};
        attributes.override_redirect = True;
        // The attributes are zeroed, so CWBackPixel gives a background of 0, the black that tests
        // expect wherever nothing was painted.
        m_target.m_nWindow = XCreateWindow(display, DefaultRootWindow(display), 0, 0, 60, 60, 0, CopyFromParent,
                                           InputOutput, nullptr, CWOverrideRedirect | CWBackPixel, &attributes);
        m_target.m_pContext = DefaultGC(display, DefaultScreen(display));
        XMapRaised(display, m_target.m_nWindow);
        // Waits until the server has handled the mapping, so that painting does not come too
        // early.
        XSync(display, False);
    }
    // So large that the X server reads its pixels itself.
    auto MakeBuffer()
    {
        auto buffer = Make(1, 1, RED, 255);
        buffer->SetForBuffer(true);
        // The size differs from 1 by 1, so the buffer gets new pixels and has to be filled
        // afterwards.
        EXPECT_TRUE(buffer->Create(1000, 600, m_target, 0));
        buffer->FillRect({0, 0, 1000, 600}, RED, 255, 255);
        buffer->FillRect({990, 590, 1000, 600}, WHITE, 255, 255);
        return buffer;
    }
    unsigned long GetShownPixel(int x, int y)
    {
        XImage* shown = XGetImage(m_target.m_pDisplay, m_target.m_nWindow, x, y, 1, 1, AllPlanes, ZPixmap);
        // The mask drops bits above the colour. A failed read gives a value that matches none of
        // the colours used here, so the comparison fails instead of crashing.
        const unsigned long pixel = shown ? XGetPixel(shown, 0, 0) & 0xFFFFFF : 0x123456;
        if (shown)
            XDestroyImage(shown);
        return pixel;
    }

    // Declared before m_tools, so it is built first and destroyed last.
    TestScreen m_screen{144};
    Tools m_tools;
    KxDrawTarget m_target;
};

}   // namespace

TEST_F(ImageScreenTest, FontsHaveTheScaleOfTheScreen)
{
    // The 20 pixels of an unscaled line, times 1.5 on this screen. The text without letters has
    // the same height.
    EXPECT_EQ(m_pFonts->GetDefaultFont()->GetLineHeight(), 30);
    EXPECT_EQ(m_pFonts->GetTextExtent(L"", nullptr, 0, 100).cy, 30);
}

TEST_F(ImageScreenTest, PaintsIntoWindowsAndTakesThemBack)
{
    Show();
    const auto image = Make(20, 20, RED, 255);
    image->FillRect({10, 10, 20, 20}, WHITE, 255, 255);
    EXPECT_FALSE(image->PaintTo({}, image->GetBounds(), image->GetBounds(), 0));
    EXPECT_TRUE(image->PaintTo(m_target, {5, 5, 15, 15}, {5, 5, 15, 15}, 1));
    // The area is exclusive at its end: 5 and 14 are painted, while 4 and 15 keep the black of the
    // window.
    EXPECT_EQ(GetShownPixel(4, 4), 0);
    EXPECT_EQ(GetShownPixel(5, 5), 0xFF0000);
    EXPECT_EQ(GetShownPixel(14, 14), 0xFFFFFF);
    EXPECT_EQ(GetShownPixel(15, 15), 0);
    // Twenty pixels are stretched over forty, so 21 in the window shows the picture's first pixel
    // and 58 its last.
    EXPECT_TRUE(image->PaintTo(m_target, {20, 20, 60, 60}, image->GetBounds(), 0));
    EXPECT_EQ(GetShownPixel(21, 21), 0xFF0000);
    EXPECT_EQ(GetShownPixel(58, 58), 0xFFFFFF);
    // The white corner of the buffer starts at 990, 590. With 985, 585 placed at 40, 5, the
    // window's 49, 14 shows 994, 594, which is white.
    EXPECT_TRUE(MakeBuffer()->PaintTo(m_target, {40, 5, 50, 15}, {985, 585, 995, 595}, 1));
    EXPECT_EQ(GetShownPixel(39, 5), 0);
    EXPECT_EQ(GetShownPixel(40, 5), 0xFF0000);
    EXPECT_EQ(GetShownPixel(49, 14), 0xFFFFFF);
    EXPECT_EQ(GetShownPixel(50, 14), 0);

    // Grabbing from -5 to 10 gives a new size of 15, and the corner of the screen lands at 5, 5.
    // The red at 5, 5 of the window is therefore found at 10, 10.
    EXPECT_TRUE(image->GrabScreen({-5, -5, 10, 10}, 0, 0, 255, 0, 1, 1));
    EXPECT_EQ(image->GetWidth(), 15);
    EXPECT_EQ(image->GetPixel(4, 4), 0) << "there is nothing beside the screen";
    EXPECT_EQ(image->GetPixel(5, 5), 0xFF000000);
    EXPECT_EQ(image->GetPixel(10, 10), 0xFFFF0000);

    const auto dragged = Make(4, 4, WHITE, 0);
    dragged->FillRect({0, 0, 2, 4}, WHITE, 255, 255);
    EXPECT_TRUE(dragged->PaintDragImage(m_target, {5, 5}));
    EXPECT_EQ(GetShownPixel(6, 6), 0xFFFFFF);
    // Column 2 of the dragged picture is transparent, so the red painted before stays visible.
    EXPECT_EQ(GetShownPixel(7, 6), 0xFF0000);
}

// Wayland desktops show what lies between two requests.
TEST_F(ImageScreenTest, AWindowIsPaintedInOneRequest)
{
    Show();
    const auto buffer = Make(1, 1, RED, 255);
    buffer->SetForBuffer(true);
    EXPECT_TRUE(buffer->Create(400, 500, {}, 0));   // windows are also drawn before they are shown
    buffer->FillRect(buffer->GetBounds(), RED, 255, 255);
    // The same size as before keeps the red, although the first Create had no display to work
    // with.
    EXPECT_TRUE(buffer->Create(400, 500, m_target, 0));
    // The serial number of the next request, so the difference counts what PaintTo sends. It has
    // to be taken before GetShownPixel, which sends requests of its own.
    const unsigned long nFirst = XNextRequest(m_target.m_pDisplay);
    EXPECT_TRUE(buffer->PaintTo(m_target, buffer->GetBounds(), buffer->GetBounds(), 1));
    EXPECT_EQ(XNextRequest(m_target.m_pDisplay) - nFirst, 1u);
    EXPECT_EQ(GetShownPixel(0, 0), 0xFF0000);
}

TEST_F(ImageScreenTest, ABrokenDisplayDoesNoHarm)
{
    Show();
    const auto image = Make(20, 20, RED, 255);
    const auto buffer = MakeBuffer();
    EXPECT_TRUE(image->PaintTo(m_target, image->GetBounds(), image->GetBounds(), 0));
    XDestroyWindow(m_target.m_pDisplay, m_target.m_nWindow);
    // The window is gone, and the server answers with an error. Xlib's standard handler would end
    // the program, so surviving is what is tested, not the result.
    image->PaintTo(m_target, image->GetBounds(), image->GetBounds(), 0);
    m_screen.Kill();
    m_screen.NameNobody();
    // Repeated because the first call may be the one that notices the loss, while later ones meet
    // a connection already known to be broken. Picture and buffer both take part, as they may go
    // different ways.
    for (int i = 0; i < 3; i++)
    {
        image->PaintTo(m_target, image->GetBounds(), image->GetBounds(), 0);
        buffer->PaintTo(m_target, buffer->GetBounds(), buffer->GetBounds(), 0);
    }
    EXPECT_FALSE(image->PaintDragImage(m_target, {5, 5}));
    EXPECT_FALSE(image->GrabScreen({0, 0, 10, 10}, 0, 0, 255, 0, 1, 1));
}
