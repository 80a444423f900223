/*
 * Stores a font in the registry, reads it back and checks when two fonts count as equal. The key
 * is emptied first, so that values of an earlier run cannot answer.
 */
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/text/PrintKxString.h"

#include <gtest/gtest.h>

TEST(FontDescriptor, KeepsAFontInTheStore)
{
    ASSERT_TRUE(KxTools::LoadToolsLibrary());
    const KxString path = L"Software\\Test\\Fonts";
    KxRegistryKey key(path, true);
    key.DeleteAllValues();

    KxFontDescriptor font;
    EXPECT_FALSE(font.LoadFromRegistry(true, path));
    EXPECT_FALSE(font.IsValid());
    EXPECT_FALSE(font.LoadFromRegistry(false, path));
    EXPECT_TRUE(font.IsValid());
    EXPECT_LT(font.m_dHeight, 0);

    font.m_typeName = L"Sans & Serif";
    font.m_bItalic = true;
    // The default weight is 400, and 33 percent of it is 132.
    font.ScaleWeight(33);
    EXPECT_EQ(font.m_nWeight, 132);
    // As the version before left it.
    key.SetString(L"Font v5", font.GetXMLPH());
    key.SetString(L"Font Height", L"12");

    KxFontDescriptor read;
    EXPECT_TRUE(read.LoadFromRegistry(true, path));
    EXPECT_EQ(read.m_typeName, font.m_typeName);
    EXPECT_TRUE(read.m_bItalic);
    EXPECT_EQ(read.GetHashKey(false), font.GetHashKey(false));
    // Reading has moved the font to the new value and removed the old height.
    EXPECT_FALSE(key.GetString(L"Font v6").IsEmpty());
    EXPECT_TRUE(key.GetString(L"Font Height").IsEmpty());

    KxString otherVersion = font.GetXMLPH();
    EXPECT_EQ(otherVersion.Replace(L"version=\"1.0\"", L"version=\"2.0\""), 1);
    read.m_nWeight = 700;
    // A refused text must leave the font alone, so 700 is set first to make a change visible.
    EXPECT_FALSE(read.SetXMLPH(otherVersion));
    EXPECT_EQ(read.m_nWeight, 700);
    read.m_nWeight = font.m_nWeight;
    // Case in the name does not count; height does, unless GetHashKey is given true.
    read.m_typeName = L"SANS & SERIF";
    EXPECT_EQ(read.GetHashKey(false), font.GetHashKey(false));
    read.ScaleHeight(50);
    EXPECT_NE(read.GetHashKey(false), font.GetHashKey(false));
    EXPECT_EQ(read.GetHashKey(true), font.GetHashKey(true));
}
