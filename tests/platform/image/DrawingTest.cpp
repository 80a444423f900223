/*
 * Exercises the image library's drawing through IKxImage: creating, filling, lines, clips,
 * scaling, colour changes, and a round trip through a saved file. A test makes its pictures with
 * the fixture's Make, draws, and reads the result back as single pixels or as the rectangle that
 * FindInk reports. Colours go in with red in the lowest byte but come out of GetPixel with alpha
 * on top and blue lowest. The constants therefore stand in pairs, one for each direction.
 */
#include "interfaces/IKxDllBuffer.h"
#include "tests/platform/image/ImageTest.h"

#include <fstream>
#include <vector>

namespace
{

constexpr uint32_t RED = 0x0000FF;
// Erasing with 0x0000FF and alpha 255 reads back as this: the low FF has moved to the third byte
// and the alpha fills the fourth.
constexpr uint32_t RED_PIXEL = 0xFFFF0000;
constexpr uint32_t WHITE = 0xFFFFFF;
constexpr uint32_t WHITE_PIXEL = 0xFFFFFFFF;

class Bytes : public IKxDllBuffer
{
public:
    // A resize may move the storage, so a pointer from GetData holds only until the next SetSize.
    void SetSize(int64_t nBytes) override { m_bytes.resize(size_t(nBytes)); }
    uint8_t* GetData() override { return m_bytes.data(); }
    int64_t GetSize() override { return int64_t(m_bytes.size()); }

    std::vector<uint8_t> m_bytes;
};

}   // namespace

TEST_F(ImageTest, HasPixelsOnceItWasCreated)
{
    const std::unique_ptr<IKxImage> image(m_pApp->CreateImage());
    EXPECT_FALSE(image->HasImage());
    // Besides zero and negative sides, a height of 0x7FFFFFFF is refused: times 5 that is about
    // 10.7 billion pixels, a count that would wrap in 32 bits.
    for (const KxSize& size : {KxSize{0, 0}, KxSize{0, 5}, KxSize{-1, 5}, KxSize{5, 0x7FFFFFFF}})
        EXPECT_FALSE(image->Create(size.cx, size.cy, {}, 0)) << size.cx;
    EXPECT_FALSE(image->HasImage());

    // Nothing of this may do harm without pixels.
    KxRect rect{0, 0, 9, 9};
    image->Erase(RED, 255);
    image->FillRect(rect, RED, 255, 255);
    image->DrawText(L"text", &rect, 0, nullptr, 0, -1);
    image->SetAlpha(255, rect);
    image->FadeVertically(1, 0);
    image->SetClip(rect, 1);
    EXPECT_EQ(image->GetPixel(0, 0), 0);
    // Draw reports failure whether the source lacks pixels, as here, or the destination, as in the
    // next line. The temporary pictures live until the end of the statement, so the bare pointer
    // is valid during the call.
    EXPECT_FALSE(image->Draw(Make(5, 5).get(), rect, 0));
    EXPECT_FALSE(Make(5, 5)->Draw(image.get(), rect, 0));

    ASSERT_TRUE(image->Create(7, 5, {}, 0));
    EXPECT_EQ(image->GetPixel(6, 4), 0) << "starts transparent";
    EXPECT_EQ(ToText(image->GetBounds()), "0 0 7 5");
}

TEST_F(ImageTest, ABufferKeepsItsPixelsWhileItsSizeStays)
{
    const auto image = Make(5, 5, RED, 255);
    image->SetForBuffer(true);
    // In a buffer, Create with the old 5 by 5 leaves the red in place. One column more brings new
    // pixels, which start at 0, so a caller has to paint again after a change of size.
    ASSERT_TRUE(image->Create(5, 5, {}, 0));
    EXPECT_EQ(image->GetPixel(2, 2), RED_PIXEL);
    ASSERT_TRUE(image->Create(6, 5, {}, 0));
    EXPECT_EQ(image->GetPixel(2, 2), 0);
}

TEST_F(ImageTest, PixelsAreStraightOutsideAndPremultipliedInside)
{
    const auto image = Make(4, 1);
    image->SetPixel(1, 0, 0x80FF8040);
    EXPECT_EQ(image->GetPixel(1, 0), 0x80FF8040);
    KxImagePixels pixels;
    ASSERT_TRUE(image->BeginPixels(&pixels));
    // Inside, each colour is multiplied by alpha 0x80 / 255: FF becomes 80, 80 becomes 40 and 40
    // becomes 20. Code that writes to m_pPixels has to store colours that way.
    EXPECT_EQ(pixels.m_pPixels[1], 0x80804020);
    image->EndPixels();

    // Positions outside the 4 by 1 picture are ignored when written and read as 0, even at the
    // largest int, where x + 1 would overflow.
    image->SetPixel(4, 0, RED_PIXEL);
    image->SetPixel(-1, 0x7FFFFFFF, RED_PIXEL);
    EXPECT_EQ(image->GetPixel(0x7FFFFFFF, 0), 0);

    // Raising alpha from 0x80 to 255 keeps the straight colour FF8040, so the stored 804020 has to
    // be scaled up again. A pixel with alpha 0 has no colour to bring back.
    image->SetAlpha(255, {0, 0, 4, 1});
    EXPECT_EQ(image->GetPixel(1, 0), 0xFFFF8040);
    EXPECT_EQ(image->GetPixel(0, 0), 0) << "what is empty stays so";
}

TEST_F(ImageTest, TheClipStaysWhereItWasSetWhenTheOriginMoves)
{
    const auto image = Make(20, 20, WHITE, 255);
    image->SetOrigin({5, 5});
    // With the origin at 5 this clip covers 6 to 9 of the picture. Seen from the later origin of
    // 2, the same area is 4 to 7.
    image->SetClip({1, 1, 4, 4}, 1);
    image->SetOrigin({2, 2});
    EXPECT_EQ(ToText(image->GetClip(1, 1)), "4 4 7 7");
    // The right edge plus the origin of 2 exceeds an int, so the sum has to be limited rather than
    // wrap to a negative number.
    image->FillRect({-100, -100, 0x7FFFFFFF, 0x7FFFFFFF}, RED, 255, 255);
    image->SetOrigin({});
    EXPECT_EQ(ToText(FindInk(*image)), "6 6 9 9");

    image->SetClip({50, 50, 60, 60}, 1);
    image->FillRect({-100, -100, 100, 100}, 0, 255, 255);
    EXPECT_EQ(ToText(FindInk(*image)), "6 6 9 9") << "a clip outside lets nothing through";

    // An empty rectangle lifts the clip. The whole picture, 0 to 20, then reads as -2 to 18 from
    // an origin of 2.
    image->SetClip({}, 1);
    image->SetOrigin({2, 2});
    EXPECT_EQ(ToText(image->GetClip(1, 1)), "-2 -2 18 18");
}

// Three lines with 5, 3 and 1 pixels make the mark of a drop-down: the last point is left out.
TEST_F(ImageTest, LinesLeaveOutTheirLastPoint)
{
    // From 2 to 7 the pixels are 2 to 6, but from 7 to 2 they are 7 to 3, so swapping the ends
    // moves the ink by one. A line without length leaves FindInk's starting value, 10 10 0 0. The
    // last case spans 4 billion pixels, more than an int holds.
    const struct
    {
        int x1, y1, x2, y2;
        const char* pInk;
    } cases[] = {{2, 3, 7, 3, "2 3 7 4"},   {7, 3, 2, 3, "3 3 8 4"},
                 {3, 2, 3, 7, "3 2 4 7"},   {3, 7, 3, 2, "3 3 4 8"},
                 {2, 2, 5, 5, "2 2 5 5"},   {5, 5, 2, 2, "3 3 6 6"},
                 {2, 5, 5, 2, "2 3 5 6"},   {-5, -5, 3, 3, "1 1 3 3"},
                 {1, 1, 1, 1, "10 10 0 0"}, {2000000000, 2000000000, -2000000000, -2000000000, "1 1 10 10"}};
    for (const auto& line : cases)
    {
        const auto image = Make(10, 10, WHITE, 255);
        // Leaving out row and column 0 keeps the corner white, which FindInk needs for comparison
        // when a diagonal runs through it.
        image->SetClip({1, 1, 10, 10}, 1);
        image->DrawLine(line.x1, line.y1, line.x2, line.y2, RED, 255);
        EXPECT_EQ(ToText(FindInk(*image)), line.pInk) << line.x1 << " " << line.y1 << " " << line.x2;
    }
}

TEST_F(ImageTest, PicturesCoverOrReplaceWhatLiesBelow)
{
    const auto picture = Make(4, 4);
    picture->FillRect({0, 0, 2, 4}, RED, 255, 255);
    const auto target = Make(10, 10, WHITE, 255);

    // Opacity 0 counts as success although nothing changes.
    picture->SetOpacity(0);
    EXPECT_TRUE(picture->Draw(target.get(), {0, 0, 4, 4}, 0));
    EXPECT_EQ(target->GetPixel(1, 1), WHITE_PIXEL);
    picture->SetOpacity(255);
    EXPECT_TRUE(picture->Draw(target.get(), {1, 1, 5, 5}, 0));
    EXPECT_EQ(target->GetPixel(1, 1), RED_PIXEL);
    // Drawn from 1, this is pixel 3, 3 of the picture, in its transparent half, so the white below
    // shows through.
    EXPECT_EQ(target->GetPixel(4, 4), WHITE_PIXEL);

    // In this mode the transparent half replaces the white too and leaves 0 behind. The pixel at
    // 5, 5 lies past the exclusive edge and stays.
    picture->SetDrawMode(17);
    EXPECT_TRUE(picture->Draw(target.get(), {1, 1, 5, 5}, 0));
    EXPECT_EQ(target->GetPixel(4, 4), 0);
    EXPECT_EQ(target->GetPixel(5, 5), WHITE_PIXEL);
}

TEST_F(ImageTest, ScaledPartsKeepTheirNeighboursOut)
{
    const auto strip = Make(30, 10, RED, 255);
    strip->FillRect({10, 0, 20, 10}, WHITE, 255, 255);
    const auto target = Make(25, 25);
    // Item 1 is columns 10 to 20, enlarged 2.5 times. Smoothing that reached into column 9 or 20
    // would tint the corners red.
    EXPECT_TRUE(strip->DrawItem(1, target.get(), {0, 0, 25, 25}, 0, 1, 1.0));
    EXPECT_EQ(target->GetPixel(0, 0), WHITE_PIXEL);
    EXPECT_EQ(target->GetPixel(24, 24), WHITE_PIXEL);
    EXPECT_FALSE(strip->DrawItem(3, target.get(), {0, 0, 25, 25}, 0, 1, 1.0));
    EXPECT_FALSE(strip->DrawItem(-1, target.get(), {0, 0, 25, 25}, 0, 1, 1.0));

    // Items 5 wide make six of them in 30 columns, so index 5 is the last and covers 25 to 30.
    strip->SetItemSize({5, 10}, 0, 0, 0);
    EXPECT_TRUE(strip->DrawItem(5, target.get(), {0, 0, 5, 5}, 0, 1, 1.0));
    EXPECT_EQ(target->GetPixel(4, 4), RED_PIXEL);

    // A part that leaves the picture covers less of its destination.
    target->Erase(0, 0);
    // Columns -10 to 0 do not exist in the strip, so the left half of the destination stays empty
    // and column 0 lands at 10. The part is not stretched to fill the gap.
    EXPECT_TRUE(strip->DrawPart({-10, 0, 10, 10}, target.get(), {0, 0, 20, 10}));
    EXPECT_EQ(ToText(FindInk(*target)), "10 0 20 10");
}

TEST_F(ImageTest, PicturesKeepTheirProportionsWhereAsked)
{
    const struct
    {
        int nFit;
        const char* pInk;
    } cases[] = {
        {0, "1 1 41 21"}, {KX_FIT_PROPORTIONS, "11 1 31 21"}, {KX_FIT_PROPORTIONS | KX_FIT_NO_ENLARGING, "16 6 26 16"}};
    // The destination is 40 by 20. Keeping proportions gives 20 by 20, centred with 10 free on
    // each side, hence 11 to 31. Without enlarging it stays 10 by 10, centred at 16 to 26 and 6 to
    // 16.
    for (const auto& fit : cases)
    {
        const auto target = Make(50, 50);
        EXPECT_TRUE(Make(10, 10, RED, 255)->Draw(target.get(), {1, 1, 41, 21}, fit.nFit));
        EXPECT_EQ(ToText(FindInk(*target)), fit.pInk);
    }
}

TEST_F(ImageTest, APictureCanMoveWithinItself)
{
    const auto image = Make(10, 10, WHITE, 255);
    image->FillRect({0, 0, 6, 6}, RED, 255, 255);
    // Source and destination overlap in one picture. The pixel at 7, 7 comes from 5, 5.
    EXPECT_TRUE(image->DrawPart({0, 0, 6, 6}, image.get(), {2, 2, 8, 8}));
    EXPECT_EQ(image->GetPixel(7, 7), RED_PIXEL);
    EXPECT_EQ(image->GetPixel(8, 8), WHITE_PIXEL);
}

TEST_F(ImageTest, ColorsOfAWholePictureChange)
{
    const auto image = Make(1, 3, 0x804020, 255);
    image->Blend(WHITE);
    EXPECT_EQ(image->GetPixel(0, 0), 0xFF204080);
    // Blend multiplies: white changes nothing, and 0x80 halves 20 40 80 to 10 20 40.
    image->Blend(0x808080);
    EXPECT_EQ(image->GetPixel(0, 0), 0xFF102040);
    // The amounts are added to red, green and blue and held within 0 to 255: 10 + 16 is 20 in hex,
    // 32 - 64 stops at 0, and 64 + 255 stops at 255.
    image->AdjustColors(16, -64, 255);
    EXPECT_EQ(image->GetPixel(0, 0), 0xFF2000FF);
    image->FadeVertically(1.0, 0.2);
    EXPECT_EQ(image->GetPixel(0, 0) >> 24, 255);
    // The last row gets exactly the end value, 0.2 * 255 = 51.
    EXPECT_EQ(image->GetPixel(0, 2) >> 24, 51);
    image->FillGradient({0, 0, 1, 3}, 0, 0x0000FE, 255);
    // Row 1 of 3 lies halfway between 0 and 254, which is 127 or 7F.
    EXPECT_EQ(image->GetPixel(0, 1), 0xFF7F0000);
}

TEST_F(ImageTest, ASavedPictureLoadsAgain)
{
    const auto image = Make(3, 2, RED, 255);
    image->SetPixel(1, 1, 0x80FF8040);
    Bytes bytes;
    ASSERT_TRUE(image->Save(&bytes, 0));
    const std::string folder = testing::TempDir();
    const std::string name = folder + "Bild \u00FC.png";
    // The folder is widened byte by byte, which holds for ASCII paths. The umlaut checks that Load
    // turns a wide name into the one on disk.
    const std::wstring wideName = std::wstring(folder.begin(), folder.end()) + L"Bild \u00FC.png";
    // The temporary stream closes at the end of the statement, so the file is complete before Load
    // reads it.
    std::ofstream(name).write(reinterpret_cast<const char*>(bytes.m_bytes.data()), bytes.GetSize());

    const std::unique_ptr<IKxImage> loaded(m_pApp->CreateImage());
    ASSERT_TRUE(loaded->Load(wideName.c_str(), nullptr, 0, -1, 1, nullptr, 0, false, false));
    EXPECT_EQ(loaded->GetLoadedSize().cx, 3);
    EXPECT_EQ(loaded->GetPixel(0, 0), RED_PIXEL);
    EXPECT_EQ(loaded->GetPixel(1, 1), 0x80FF8040);

    // Half a file has to fail as a whole. Neither this nor the missing file below may touch the
    // pixels loaded before.
    std::filesystem::resize_file(name, bytes.m_bytes.size() / 2);
    EXPECT_FALSE(loaded->Load(wideName.c_str(), nullptr, 0, -1, 1, nullptr, 0, false, false));
    std::filesystem::remove(name);
    EXPECT_FALSE(loaded->Load(wideName.c_str(), nullptr, 0, -1, 1, nullptr, 0, false, false));
    EXPECT_EQ(loaded->GetPixel(0, 0), RED_PIXEL) << "the old picture stays";
}
