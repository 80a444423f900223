/*
 * Puts pictures, icon names and skin descriptions into the user data folder and checks that the
 * library finds and uses them. The tests write strips of plainly coloured squares or short XML
 * texts, then let the icon cache, the image list or the skin selector load them and compare
 * pixels, sizes, names and folders. They share a fixture that holds the temporary home and the
 * path of the user data. The files are written before the code under test is asked for them.
 */
#include "KxCoreLib/UI/drawing/CSmallIconCache.h"
#include "KxCoreLib/UI/drawing/KxSkinImageList.h"
#include "KxCoreLib/UI/drawing/KxSkinSelector.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "tests/TemporaryHome.h"
#include "tests/text/PrintKxString.h"

#include <gmock/gmock.h>

using testing::Contains;

namespace
{
class SkinFiles : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(KxTools::LoadToolsLibrary());
        // Asked for here, when m_home already exists, because members are constructed before SetUp
        // runs.
        m_userData = KxFileSystem::GetDirectoryUserData();
    }

    // A strip of squares, each of its own colour.
    static void SavePicture(KxString folder, const wchar_t* pName, int nSide, std::initializer_list<uint32_t> colors)
    {
        const std::unique_ptr<IKxImage> pImage(KxImageApp::CreateImage());
        pImage->Create(nSide * int(colors.size()), nSide, {}, 0);
        int x = 0;
        // Fill colours have red in the low byte, while GetPixel returns alpha, red, green and blue
        // from the top: 0x0000FF filled here is read back as 0xFFFF0000.
        for (const uint32_t nColor : colors)
            pImage->FillRect(KxRect::At({nSide * x++, 0}, {nSide, nSide}), nColor, 255, 255);
        KxBuffer data;
        data.SetFromImage(pImage.get(), 0);
        // A failed ASSERT_TRUE leaves this helper alone, not the test that called it, which goes
        // on to its own checks.
        ASSERT_TRUE(KxFileSystem::MakeDirectoryTree(folder, false));
        ASSERT_TRUE(KxBuffer::SaveDataToFile(KxFilename::FromPath(folder + pName), data.GetData(), data.GetSize()));
    }
    static void SaveText(KxString folder, const wchar_t* pName, const KxString& text)
    {
        ASSERT_TRUE(KxFileSystem::MakeDirectoryTree(folder, false));
        ASSERT_TRUE(text.SaveToFile(folder + pName, 1));
    }

    const TemporaryHome m_home;
    KxString m_userData;
};
}   // namespace

TEST_F(SkinFiles, SmallIconsComeFromTheUsersFoldersToo)
{
    SavePicture(m_userData + L"Data/Custom Art/", L"SmallIcons.png", 32, {0x0000FF, 0x00FF00});
    // The numbers are positions in the strip above: First is the red square 0, Second the green
    // square 1. Both is given 1 as well, but the next line saves a blue picture under its name.
    SaveText(m_userData + L"Data/Custom Resources/", L"Images.xml",
             L"<Images><First>0</First><Second>1</Second><Both>1</Both></Images>");
    SavePicture(m_userData + L"Small Icons/", L"Both.png", 20, {0xFF0000});

    CSmallIconCache icons;
    const std::unique_ptr<IKxImage> pImage(KxImageApp::CreateImage());
    pImage->Create(10, 10, {}, 0);
    const auto GetIconPixel = [&](const wchar_t* pName)
    {
        icons.DrawIcon(icons.FindImage(pName), pImage.get(), pImage->GetBounds(), 255);
        return pImage->GetPixel(5, 5);
    };
    EXPECT_EQ(GetIconPixel(L"first"), 0xFFFF0000);
    EXPECT_EQ(GetIconPixel(L"Second"), 0xFF00FF00);
    EXPECT_EQ(GetIconPixel(L"Both"), 0xFF0000FF);   // the user's own picture wins
    EXPECT_EQ(icons.FindImage(L"Third"), -1);

    // A name that is already taken is refused with -1. Three images exist by now, so no new one
    // may get an index below 3.
    EXPECT_EQ(icons.AddImage(L"First", nullptr, true, L"", -1, false), -1);
    for (int n = 0; n < 20; n++)
        EXPECT_GE(icons.AddImage(FormatString(L"More %d", n), nullptr, true, L"", -1, false), 3);
    EXPECT_EQ(GetIconPixel(L"Second"), 0xFF00FF00);

    KxSkinImageList list(nullptr);
    const std::unique_ptr<IKxImage> pCopy(list.Load(0));
    ASSERT_NE(pCopy, nullptr);
    EXPECT_EQ(list.GetItemSize(), (KxSize{16, 16}));
}

TEST_F(SkinFiles, ImageListsHaveTheSizeThatTheirItemsNeed)
{
    SavePicture(m_userData + L"Data/Custom Art/", L"OptionsTree.png", 32, {0x0000FF, 0x00FF00, 0xFF0000});
    KxSkinImageList list(nullptr);
    const std::unique_ptr<IKxImage> pList(list.Load(11));
    ASSERT_NE(pList, nullptr);
    EXPECT_EQ(list.GetItemSize(), (KxSize{16, 16}));
    // Three squares of 32 pixels are scaled to items of 16, so the list is 3 * 16 = 48 wide. The
    // second item covers x from 16 to 31, and (24, 8) is its middle.
    EXPECT_EQ(list.GetLoadedSize(), (KxSize{48, 16}));
    EXPECT_EQ(pList->GetPixel(24, 8), 0xFF00FF00);
    for (const int nMissing : {-1, 2, 40})
        EXPECT_EQ(list.Load(nMissing), nullptr);
    EXPECT_EQ(CSmallIconCache::GetSystemIcon(0), nullptr);
}

// Their items are wider than high, the pictures may be squares of any size or have the items' shape.
TEST_F(SkinFiles, TheLastPictureOfAnImageListIsThereToo)
{
    for (const int nSide : {18, 20, 64})
    {
        // Ten items of 22 by 18 need a list 220 wide, but ten squares of 18 make a strip of only
        // 180. Item 9 begins at 9 * 22 = 198, beyond the end of such a strip unless each square is
        // fitted to its item.
        SavePicture(m_userData + L"Data/Custom Art/", L"ViewHeader.png", nSide, {0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF0000});
        KxSkinImageList list(nullptr);
        const std::unique_ptr<IKxImage> pList(list.Load(13));
        ASSERT_NE(pList, nullptr);
        EXPECT_EQ(list.GetLoadedSize(), (KxSize{220, 18}));
        const std::unique_ptr<IKxImage> pImage(KxImageApp::CreateImage());
        pImage->Create(22, 18, {}, 0);
        EXPECT_TRUE(pList->DrawItem(9, pImage.get(), pImage->GetBounds(), 0, 0, 1.0));
        // Checked near both edges, at 2 and 20 of 22, so the blue has to fill the width of the
        // item.
        EXPECT_EQ(pImage->GetPixel(2, 9), 0xFF0000FF);
        EXPECT_EQ(pImage->GetPixel(20, 9), 0xFF0000FF);
    }
}

TEST_F(SkinFiles, SkinsAreCheckedBeforeTheyAreUsed)
{
    const auto AddSkin = [](const wchar_t* pFolder, const wchar_t* pDescription)
    {
        const KxString folder = KxSkinSelector::GetSkinsFolder(KxSkinSelector::STANDARD_VIEW) + pFolder;
        SaveText(folder, L"main.xml", pDescription);
        return folder;
    };
    // A version written with a comma counts like one with a point. The second skin fails with
    // version 2.9, the third has neither a name nor a MAINFRAME element.
    const KxString good = AddSkin(L"Good/", L"<PWMS version=\"3,0\"><Skin Name=\"Fine\"/><MAINFRAME/></PWMS>");
    const KxString old = AddSkin(L"Old/", L"<PWMS version=\"2.9\"><Skin Name=\"Old\"/><MAINFRAME/></PWMS>");
    const KxString bare = AddSkin(L"Bare/", L"<PWMS version=\"3.0\"><Skin/></PWMS>");
    EXPECT_TRUE(KxSkinSelector::IsSkinFolderValid(0, good));
    EXPECT_FALSE(KxSkinSelector::IsSkinFolderValid(0, old));
    EXPECT_FALSE(KxSkinSelector::IsSkinFolderValid(0, bare));
    EXPECT_EQ(KxSkinSelector::GetSkinName(0, good), L"Fine");
    // With no description to read, the name of the last folder serves as the skin's name.
    EXPECT_EQ(KxSkinSelector::GetSkinName(0, L"/no/such/Skin/"), L"Skin");

    KxString folder = good;
    // Saved without its closing slash, the folder must still come back with it.
    folder.DeleteRight(1);
    KxSkinSelector::SaveSkinFolder(0, folder);
    EXPECT_EQ(KxSkinSelector::GetCurrentSkinFolder(0, false, false), good);
    KxStringArray names;
    KxStringMap<KxString, false> folders;
    KxString current;
    KxSkinSelector::EnumerateSkins(0, names, folders, current);
    EXPECT_THAT(names, Contains(KxString(L"Fine")));
    EXPECT_FALSE(folders.Contains(L"Old"));
    EXPECT_EQ(current, L"Fine");

    folder = old;
    // A saved folder that fails the check is not used; the default skin takes its place.
    KxSkinSelector::SaveSkinFolder(0, folder);
    EXPECT_EQ(KxSkinSelector::GetCurrentSkinFolder(0), KxSkinSelector::GetDefaultSkinFolder(0));

    folder = L"skin:\\\\Slim\\";
    KxSkinSelector::SaveSkinFolder(1, folder);
    EXPECT_EQ(KxSkinSelector::GetSkinName(1, folder), L"Slim");
}
