/*
 * Exchanges text and pictures with xclip in both directions, and with an owner that stays silent.
 * Paste lets this program handle its events and then has xclip ask for the contents. For the other
 * direction xclip takes the clipboard and the test polls the helper, since ownership changes some
 * time after the command returns. What was read before always differs from what is expected next,
 * so a stale result cannot pass.
 */
#include "KxCoreLib/UI/KxSystemWnd.h"
#include "KxCoreLib/UI/desktop/CClipboardHelper.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxImage.h"
#include "tests/UI/Desktop.h"
#include "tests/text/PrintKxString.h"

namespace
{
// Copies and pastes against xclip, another program with its own idea of how it is done.
class ClipboardTest : public Desktop
{
protected:
    void SetUp() override { ASSERT_TRUE(m_window.CreateEx(0, L"Clipboard", L"", 0x00C00000, {0, 0, 100, 100}, {})); }

    // What another program gets, once the event queue has seen that something was copied.
    static std::string Paste(const std::string& command)
    {
        const bool bNever = false;
        // The flag never turns true, so it is the time limit of 0 that ends the loop.
        KxWndTools::RunModalLoop(&bNever, {}, 0);
        return TestScreen::Run("timeout 60 xclip -selection clipboard -o " + command);
    }

    KxSystemWnd m_window;
};
}   // namespace

TEST_F(ClipboardTest, CarriesTextsBothWays)
{
    const KxString text = L"Grün, \x65E5\x672C and \x1F600";
    ASSERT_TRUE(CClipboardHelper::StringToClipboard(text));
    KxString own;
    EXPECT_TRUE(CClipboardHelper::StringFromClipboard(own));   // before anybody has answered a request
    EXPECT_EQ(own, text);
    EXPECT_EQ(Paste(""), "Grün, 日本 and 😀");
    EXPECT_TRUE(CClipboardHelper::StringFromClipboard(own));
    EXPECT_EQ(own, text);
    // Half of a surrogate pair has no UTF-8 form, so the replacement character must arrive in its
    // place.
    ASSERT_TRUE(CClipboardHelper::StringToClipboard(L"Cut within \xD83D"));
    EXPECT_EQ(Paste(""), "Cut within \uFFFD");

    // xclip is back before it owns the clipboard.
    const auto Comes = [&](const KxString& expected)
    { return WaitFor([&] { return CClipboardHelper::StringFromClipboard(own) && own == expected; }); };
    // xclip stays in the background to serve the text, so its output goes to /dev/null; a pipe
    // would stay open as long as it runs.
    TestScreen::Run("printf 'von außen' | xclip -selection clipboard -i >/dev/null");
    EXPECT_TRUE(Comes(L"von außen"));
    TestScreen::Run("xclip -selection clipboard -i /dev/null >/dev/null");
    EXPECT_TRUE(Comes(L""));
}

TEST_F(ClipboardTest, CarriesMoreThanOneRequestHolds)
{
    // Far above the 262,140 bytes that a core X request can hold.
    constexpr int LENGTH = 2'500'000;
    KxString text;
    text.PrependChars('x', LENGTH);
    ASSERT_TRUE(CClipboardHelper::StringToClipboard(text));
    EXPECT_EQ(Paste("| wc -c"), std::to_string(LENGTH));

    TestScreen::Run("head -c " + std::to_string(LENGTH) +
                    " /dev/zero | tr '\\0' y | xclip -selection clipboard -i >/dev/null");
    // The text still holds the x's from above, so a y at the front proves that the new contents
    // came.
    EXPECT_TRUE(WaitFor([&] { return CClipboardHelper::StringFromClipboard(text) && text.FindChar('y') == 0; }));
    EXPECT_EQ(text.GetLength(), LENGTH);
}

TEST_F(ClipboardTest, CarriesPicturesTheRightWayUp)
{
    const std::unique_ptr<IKxImage> pImage(KxImageApp::CreateImage());
    ASSERT_NE(pImage, nullptr);
    ASSERT_TRUE(pImage->Create(3, 2, {}, 0));
    pImage->Erase(0xFF0000, 255);                         // blue,
    pImage->FillRect({0, 0, 3, 1}, 0x0000FF, 255, 255);   // below a red row
    ASSERT_TRUE(CClipboardHelper::CopyLinuxImage(pImage.get()));
    // Counts equal pixels from the top: three red, then three blue. Bitmaps usually store their
    // rows bottom up, and a missed flip would put blue first.
    EXPECT_EQ(
        Paste("-t image/bmp | convert bmp:- -depth 8 txt:- | grep -o '#[0-9A-F]\\{6\\}' | uniq -c | tr -s ' \\n' ' '"),
        " 3 #FF0000 3 #0000FF ");

    const std::unique_ptr<IKxImage> pPasted(KxImageApp::CreateImage());
    for (const char* pBits : {"bmp3:", "-alpha set bmp:"})   // 24 and 32 bits
    {
        TestScreen::Run(std::string("convert -size 3x1 xc:lime xc:red -append ") + pBits +
                        "- | xclip -selection clipboard -t image/bmp -i >/dev/null");
        EXPECT_TRUE(WaitFor(
            [&] { return CClipboardHelper::PasteLinuxImage(pPasted.get()) && pPasted->GetPixel(2, 0) == 0xFF00FF00; }))
            << pBits;
        EXPECT_EQ(pPasted->GetSize(), (KxSize{3, 2}));
        EXPECT_EQ(pPasted->GetPixel(2, 1), 0xFFFF0000);
        // Wipes the picture, so that the second format cannot pass with the pixels of the first.
        pPasted->Erase(0, 255);
    }
    // With the BM signature and 56 bytes, against 54 for the two usual headers, neither the mark
    // nor the length alone gives it away.
    TestScreen::Run("printf 'BM no picture at all, but longer than the head of one is' | "
                    "xclip -selection clipboard -t image/bmp -i >/dev/null");
    EXPECT_TRUE(WaitFor([&] { return !CClipboardHelper::PasteLinuxImage(pPasted.get()); }));
}

TEST_F(ClipboardTest, GivesUpAnOwnerThatDoesNotAnswer)
{
    // A second connection that takes the clipboard but never reads its events, so requests to it
    // stay unanswered.
    Display* pOther = XOpenDisplay(nullptr);
    const Window nOwner = XCreateSimpleWindow(pOther, DefaultRootWindow(pOther), 0, 0, 1, 1, 0, 0, 0);
    XSetSelectionOwner(pOther, XInternAtom(pOther, "CLIPBOARD", false), nOwner, CurrentTime);
    // Makes sure that the server knows the new owner before the helper asks.
    XSync(pOther, false);
    KxString text = L"before";
    EXPECT_TRUE(CClipboardHelper::StringFromClipboard(text));
    EXPECT_TRUE(text.IsEmpty());
    XCloseDisplay(pOther);
}
