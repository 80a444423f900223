/*
 * Compares what the library says about user folders, mounts, disk space, the temporary folder and
 * network addresses with the system's own tools and files. Where a tool would depend on the
 * machine, the tests build their own surroundings: a home folder with settings, a changed PATH, a
 * folder for temporary files. Environment variables and the stored temporary folder belong to the
 * whole process, so tests that change them put back what later ones rely on.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxSystemProgram.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "tests/files/FileFixture.h"

#include <gmock/gmock.h>

namespace
{

// Our answers beside those of the system's own tools.
class SystemFoldersTest : public FileFixture
{
protected:
    // Runs a tool and returns its output without the line end, which would otherwise spoil every
    // comparison. A failing tool is reported under its name, but the test goes on with whatever
    // was printed.
    static KxString Ask(std::initializer_list<std::string> arguments)
    {
        std::string output;
        EXPECT_EQ(RunSystemProgram(arguments, &output), 0) << *arguments.begin();
        KxString answer = ToText(output);
        answer.Trim();
        return answer;
    }
};

}   // namespace

TEST_F(SystemFoldersTest, UserFoldersAreTheDesktops)
{
    const KxString home = KxFileSystem::GetEnvironmentVariable(L"HOME");
    KxFileSystem::SetEnvironmentVariable(L"HOME", GetText("hömé"));
    // An empty value counts as unset, so the settings are looked for in .config below the home
    // folder.
    KxFileSystem::SetEnvironmentVariable(L"XDG_CONFIG_HOME", L"");
    EXPECT_EQ(KxFileSystem::GetDirectoryVideos(), GetText("hömé/Video/"));
    // The file tries a comment, $HOME inside quotes, a blank and an ampersand in a name, an empty
    // entry, and an indented second entry for the same folder, which must win over the empty one.
    Write("hömé/.config/user-dirs.dirs", "# comment\nXDG_MUSIC_DIR=\"$HOME/Musik & Klänge\"\n"
                                         "XDG_VIDEOS_DIR=\"\"\n  XDG_VIDEOS_DIR=\"/data/Filme\"\n");
    EXPECT_EQ(KxFileSystem::GetDirectoryMusic(), GetText("hömé/Musik & Klänge/"));
    EXPECT_EQ(KxFileSystem::GetDirectoryVideos(), L"/data/Filme/");
    if (std::filesystem::exists("/usr/bin/xdg-user-dir"))
    {
        // The tool prints no slash at the end, while the library's folders carry one.
        EXPECT_EQ(KxFileSystem::GetDirectoryMusic(), Ask({"xdg-user-dir", "MUSIC"}) + L"/");
        EXPECT_EQ(KxFileSystem::GetDirectoryVideos(), Ask({"xdg-user-dir", "VIDEOS"}) + L"/");
    }
    KxFileSystem::SetEnvironmentVariable(L"HOME", home);
}

TEST_F(SystemFoldersTest, MountsAndSpaceAreTheSystems)
{
    // Here -f asks for the first match only and -v leaves out the subfolder in brackets that some
    // file systems append to the device.
    const KxString device = Ask({"findmnt", "-n", "-f", "-v", "-o", "SOURCE", "/"});
    // In a container the root may lie on something that is no device, and then there is nothing to
    // compare.
    if (device.StartsWith(L"/dev/", false))
    {
        EXPECT_EQ(KxFileSystem::GetMountpointFromDevice(device),
                  Ask({"findmnt", "-n", "-f", "-o", "TARGET", KxNativePath(device).GetBytes()}));
    }
    // A shell would run the part after the semicolon and answer "/". The empty result shows that
    // the whole text was taken as the name of a device.
    EXPECT_EQ(KxFileSystem::GetMountpointFromDevice(L"/dev/missing; echo /"), L"");

    uint64_t nTotal = 0;
    uint64_t nFree = 0;
    uint64_t nAvailable = 0;
    // Starts as true, so that the false expected below must have been written by the call.
    bool bReadOnly = true;
    EXPECT_TRUE(KxFileSystem::GetDiskSpace(GetText(""), nAvailable, nTotal, nFree, bReadOnly));
    KxStringArray numbers;
    // The four numbers are block size, all blocks, free blocks and blocks open to ordinary users.
    // With blocks of 4096 bytes, 1000 blocks make 4096000 bytes.
    numbers.Split(Ask({"stat", "-f", "-c", "%S %b %f %a", GetPath("")}), L" ");
    ASSERT_EQ(numbers.GetCount(), 4);
    const uint64_t nBlock = numbers[0].ToUInt64();
    EXPECT_EQ(nTotal, nBlock * numbers[1].ToUInt64());
    // Others write meanwhile.
    EXPECT_NEAR(double(nFree), double(nBlock * numbers[2].ToUInt64()), double(nTotal) / 100);
    EXPECT_NEAR(double(nAvailable), double(nBlock * numbers[3].ToUInt64()), double(nTotal) / 100);
    EXPECT_FALSE(bReadOnly);
    EXPECT_FALSE(KxFileSystem::GetDiskSpace(GetText("missing"), nAvailable, nTotal, nFree, bReadOnly));
    // The failed call must clear the total that the successful one left in the variable.
    EXPECT_EQ(nTotal, 0u);
}

TEST_F(SystemFoldersTest, TemporaryFolderFollowsTheSetting)
{
    const wchar_t* pSetting = L"File Location - Temp Location";
    const KxString standard = KxFileSystem::GetDirectoryTemp(false);
    EXPECT_TRUE(standard.EndsWith(L"/Temp/", false));
    EXPECT_TRUE(KxFileSystem::IsDirectory(standard));
    EXPECT_EQ(KxFileSystem::GetTemporaryFilename(L"part", L"tmp", false, false, KxString()), standard + L"part.tmp");

    KxString folder = GetText("my temp");
    KxFileSystem::SetDirectoryTemp(folder);
    EXPECT_EQ(KxFileSystem::GetDirectoryTemp(), GetText("my temp/.velmora/"));
    // The leftover file shows that making the folder again with these flags empties it.
    Write("my temp/.velmora/work/old", "");
    EXPECT_EQ(KxFileSystem::MakeTemporaryDirectory(L"work", false, true), GetText("my temp/.velmora/work/"));
    EXPECT_FALSE(Exists("my temp/.velmora/work/old"));

    // No folder can be made below a plain file, so the standard folder has to be used and nothing
    // may stay in the setting.
    folder = ToText(Write("file", "")) + L"/below";
    KxFileSystem::SetDirectoryTemp(folder);
    EXPECT_EQ(KxFileSystem::GetDirectoryTemp(), standard);
    EXPECT_EQ(KxRegistryKey(L"Properties").GetString(pSetting), L"");
    // Choosing the standard folder by name also leaves the setting empty.
    folder = standard;
    KxFileSystem::SetDirectoryTemp(folder);
    EXPECT_EQ(KxRegistryKey(L"Properties").GetString(pSetting), L"");
}

TEST_F(SystemFoldersTest, HardwareAddressIsOneOfTheMachines)
{
    const KxString address = KxFileSystem::GetFirstMacAddressUnconditionally();
    // The empty entry allows for a machine on which no address is found.
    std::vector<std::string> addresses{""};
    for (const auto& interface : std::filesystem::directory_iterator("/sys/class/net"))
    {
        // Six pairs of digits and five colons make 17 characters, which cuts off the line end.
        std::string text = ReadFile(interface.path() / "address").substr(0, 17);
        std::replace(text.begin(), text.end(), ':', '-');
        addresses.push_back(text);
    }
    EXPECT_THAT(addresses, testing::Contains(KxNativePath(address).GetBytes()));
}

TEST_F(SystemFoldersTest, OpensFoldersWithOddNames)
{
    const std::string program = Write("bin/xdg-open", "#!/bin/sh\nprintf %s \"$1\" >\"$(dirname \"$0\")/opened\"\n");
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    const std::string path = getenv("PATH");
    setenv("PATH", (GetPath("bin") + ":" + path).c_str(), 1);
    EXPECT_TRUE(KxFileSystem::OpenContainingFolder(KxFilename::FromPath(L"/m/C# 100%/song.flac")));
    setenv("PATH", path.c_str(), 1);
    // Only the folder is passed on, without the song. In the address # becomes %23, the blank %20
    // and the percent sign %25; a bare # would end the path there.
    EXPECT_EQ(Read("bin/opened"), "file:///m/C%23%20100%25/");
}
