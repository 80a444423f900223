/*
 * Compares the slot that GetSlot reports for selected interface methods with a fixed number, so
 * that a virtual method added, removed or moved ahead of them makes the test fail. It passes only
 * member pointers, so it needs no object of these types.
 */
#include "interfaces/IKxIconService.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxSkinService.h"
#include "tests/InterfaceSlot.h"

#include <gtest/gtest.h>

TEST(Interface, SkinOperationsKeepTheirSlots)
{
    // EXPECT_EQ goes on after a mismatch. A new method ahead of Draw would therefore show up as
    // nine failures in this group.
    EXPECT_EQ(GetSlot(&IKxSkinElement::Draw), 4);
    EXPECT_EQ(GetSlot(&IKxSkinElement::GetScale), 5);
    EXPECT_EQ(GetSlot(&IKxSkinElement::GetImage), 6);
    EXPECT_EQ(GetSlot(&IKxSkinElement::GetThickness), 7);
    EXPECT_EQ(GetSlot(&IKxSkinElement::GetSize), 8);
    EXPECT_EQ(GetSlot(&IKxSkinElement::GetStateCount), 9);
    EXPECT_EQ(GetSlot(&IKxSkinElement::GetPosition), 10);
    EXPECT_EQ(GetSlot(&IKxSkinElement::Exists), 11);
    EXPECT_EQ(GetSlot(&IKxSkinElement::WantsBackground), 12);

    EXPECT_EQ(GetSlot(&IKxSkinService::Load), 2);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetElement), 13);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetImage), 14);
    EXPECT_EQ(GetSlot(&IKxSkinService::HasElement), 15);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetValue), 16);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetInteger), 17);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetRect), 18);
    EXPECT_EQ(GetSlot(&IKxSkinService::Highlight), 19);
    // The numbers jump from 19 to 22 because the slots between them have no check of their own.
    EXPECT_EQ(GetSlot(&IKxSkinService::SetFlag), 22);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetFlag), 23);
    EXPECT_EQ(GetSlot(&IKxSkinService::IsInUse), 26);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetTooltipBackground), 27);

    EXPECT_EQ(GetSlot(&IKxIconService::Draw), 2);
    EXPECT_EQ(GetSlot(&IKxIconService::GetImage), 3);
    EXPECT_EQ(GetSlot(&IKxIconService::GetIndex), 4);
    EXPECT_EQ(GetSlot(&IKxProductInfo::GetColor), 32);
}
