/*
 * Draws one KxBackgroundDescriptor into a white 20 by 20 buffer, changes its kind between draws,
 * and reads single pixels back. The tests share the buffer, so each expectation builds on what the
 * draws before it left there.
 */
#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"

#include <gtest/gtest.h>

TEST(BackgroundDescriptor, PaintsWhatItDescribes)
{
    ASSERT_TRUE(KxTools::LoadToolsLibrary());
    CGDIBuffer buffer;
    ASSERT_TRUE(buffer.Create(20, 20, {}));
    buffer.Erase(0xFFFFFF, 255);
    const auto GetPixel = [&](int x, int y) { return buffer.GetImage()->GetPixel(x, y); };
    const KxRect rect{5, 5, 15, 15};

    KxBackgroundDescriptor background;
    EXPECT_TRUE(background.Draw(nullptr, &buffer, rect, 255, {}));
    EXPECT_EQ(GetPixel(10, 10), 0xFFFFFFFF);

    background.SetColor(0x0000FF);   // red
    // The clip ends at x = 10 and the rectangle starts at 5, so 9 turns red while 10 and 4 stay
    // white. Colours go in with red in the low byte and come back as ARGB.
    EXPECT_TRUE(background.Draw(nullptr, &buffer, rect, 255, {0, 0, 10, 20}));
    EXPECT_EQ(GetPixel(9, 10), 0xFFFF0000);
    EXPECT_EQ(GetPixel(10, 10), 0xFFFFFFFF);
    EXPECT_EQ(GetPixel(4, 10), 0xFFFFFFFF);
    EXPECT_TRUE(background.Draw(nullptr, &buffer, {15, 0, 20, 5}, 128, {}));
    // Red at 128 over white leaves blue at about 255 - 128 = 127, while red and alpha stay full.
    EXPECT_NEAR(GetPixel(17, 2) & 0xFF, 127, 2);
    EXPECT_EQ(GetPixel(17, 2) >> 16, 0xFFFF);

    background.SetSkinPart(L"Frame", L"NoSuchPart", 0);
    EXPECT_FALSE(background.Draw(nullptr, &buffer, rect, 255, {}));
    background.SetParentBack();
    KxControlWnd control;
    EXPECT_TRUE(background.Draw(&control, &buffer, rect, 255, {}));   // its parent has painted already
    EXPECT_FALSE(background.Draw(nullptr, &buffer, rect, 255, {}));
    EXPECT_EQ(GetPixel(10, 10), 0xFFFFFFFF);
    background.SetDialogBack();
    EXPECT_TRUE(background.Draw(nullptr, &buffer, rect, 255, {}));
    EXPECT_NE(GetPixel(9, 10), 0xFFFF0000);
}
