/*
 * Checks how saving, copying, moving and downloading behave when the disk or another user
 * interferes while a new file is staged beside the old one. The close and readlink defined here
 * stand in for the C library's, and two globals steer them: one makes closing a written file
 * report a full disk, the other runs an action just before a link is read. Each test builds files
 * through the fixture, interferes, and then compares contents and folder listing, so that both
 * lost data and forgotten staged files show up.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxStagedFile.h"
#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxByteText.h"
#include "tests/files/FileFixture.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/syscall.h>

static bool g_bLateErrors = false;

// Full network disks take everything and refuse it only when a file is closed.
extern "C" int close(int nFile)
{
    // The access mode has to be read first, as the descriptor is gone after the next step. For a
    // bad descriptor fcntl gives -1, whose masked bits match neither writing mode, so the real
    // error is passed on.
    const int nAccess = fcntl(nFile, F_GETFL) & (O_ACCMODE | O_PATH);
    // The descriptor is really closed even when an error is reported afterwards, so the pretended
    // failures leak nothing.
    const int nResult = int(syscall(SYS_close, nFile));
    if (!g_bLateErrors || (nAccess != O_WRONLY && nAccess != O_RDWR))
        return nResult;
    errno = ENOSPC;
    return -1;
}

static std::function<void()> g_beforeLinkIsRead;

extern "C" [[gnu::visibility("default")]] ssize_t readlink(const char* pPath, char* pOut, size_t nSize) noexcept
{
    // The hook is emptied before it runs, so it acts once, and a link read by the action itself
    // does not start it again.
    if (const auto action = std::exchange(g_beforeLinkIsRead, nullptr))
        action();
    // With AT_FDCWD this resolves paths as readlink does, without calling the function defined
    // here again.
    return readlinkat(AT_FDCWD, pPath, pOut, nSize);
}

namespace
{

namespace fs = std::filesystem;

class StagedFileTest : public FileFixture
{
protected:
    // What another user may do in a folder that is open to him.
    void PutLinkInPlaceOfStagedFile(const std::string& target) const
    {
        // The file moves to "stolen" and a link takes over its name, so whoever opens the staged
        // file by its name in the folder ends up in the target.
        for (const std::string& name : List("."))
            if (name.starts_with(".velmora-"))
            {
                fs::rename(GetPath(name), GetPath("stolen"));
                fs::create_symlink(target, GetPath(name));
            }
    }
};

}   // namespace

TEST_F(StagedFileTest, NobodyLeadsItElsewhere)
{
    for (const auto nPurpose : {KxStagedFile::SAVE, KxStagedFile::COPY})
    {
        // The two modes differ on purpose: if the target's 0644 were applied by name, it would go
        // through the link and open the private file.
        chmod(Write("private", "secret").c_str(), 0600);
        chmod(Write("target", "old").c_str(), 0644);
        KxStagedFile staged(GetPath("target"), nPurpose);
        ASSERT_TRUE(staged.IsValid());
        PutLinkInPlaceOfStagedFile("private");
        // The path must still lead to the file that was created, now called "stolen", although its
        // old name has become a link.
        std::ofstream(KxNativePath(staged.GetFilename().GetLocalPath())) << "new";
        staged.TakeTargetName();
        EXPECT_EQ(Read("private"), "secret");
        EXPECT_EQ(Read("stolen"), "new");
        EXPECT_EQ(fs::status(GetPath("private")).permissions(), fs::perms(0600));
        // Removing a link leaves what it points to alone. Without this, Write in the second round
        // could follow a link left under this name.
        fs::remove(GetPath("target"));
    }
}

TEST_F(StagedFileTest, BelievesWhatTheDiskSaysAtTheEnd)
{
    const std::string other = GetOtherFileSystem();
    const KxString text(L"new");
    Write("source", "new");
    Write("old", "old");
    CFileLoader loader;
    KxFilename download = GetText("download");
    g_bLateErrors = true;
    // The results are collected while closing fails and judged only afterwards, so that the test's
    // own reading and reporting is not disturbed. Without a second file system the last entry is
    // false by itself.
    const bool aResults[] = {
        text.SaveToFile(GetText("old"), TEXT_UTF8),
        KxBuffer::SaveDataToFile(GetText("old"), "new", 3),
        KxFileSystem::CopyFile(GetText("source"), GetText("old"), false),
        KxFileSystem::CopyFile(GetText("source"), GetText("copy"), true),
        loader.LoadToFile(GetText("source"), download, CFileLoader::DOWNLOAD_RESUME),
        !other.empty() && KxFileSystem::MoveFile(GetText("source"), ToText(other)),
    };
    g_bLateErrors = false;
    for (const bool bResult : aResults)
        EXPECT_FALSE(bResult);
    // Neither the overwritten file nor the source of the failed move may have changed: "old" and
    // "new" joined give "oldnew".
    EXPECT_EQ(Read("old") + Read("source"), "oldnew");
    EXPECT_EQ(List("."), (std::vector<std::string>{"old", "source"}));
    EXPECT_FALSE(fs::exists(other));
}

// Some systems forbid to follow what others put into a folder that is open to everybody.
TEST_F(StagedFileTest, FollowsLinksAsTheSystemDoes)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "needs the administrator";
    Write("target", "old");
    fs::create_directory(GetPath("open"));
    fs::permissions(GetPath("open"), fs::perms::all | fs::perms::sticky_bit);
    fs::create_symlink("../target", GetPath("open/link"));
    ASSERT_EQ(lchown(GetPath("open/link").c_str(), 65534, 65534), 0);
    // Plain opening asks the system for its rule, and the save must come to the same answer,
    // whichever it is.
    const bool bMayFollow = std::ifstream(GetPath("open/link")).is_open();
    EXPECT_EQ(KxString(L"new").SaveToFile(GetText("open/link"), TEXT_UTF8), bMayFollow);
    EXPECT_EQ(Read("target"), bMayFollow ? "new" : "old");
}

TEST_F(StagedFileTest, TwoProgramsSaveThroughTheSameLink)
{
    Write("list", "old");
    Write("other", "another program's");
    fs::create_symlink("list", GetPath("link"));
    // The other program swaps the file behind the link in the middle of the save. The new text
    // must still land in "list", and the link must stay a link.
    g_beforeLinkIsRead = [this] { fs::rename(GetPath("other"), GetPath("list")); };
    EXPECT_TRUE(KxString(L"new").SaveToFile(GetText("link"), TEXT_UTF8));
    EXPECT_EQ(Read("list"), "new");
    EXPECT_EQ(List("."), (std::vector<std::string>{"link", "list"}));
}

// Where only the old file may be written, and the disk does not tell beforehand whether there is room.
TEST_F(StagedFileTest, ANewTextThatHalfReplacedTheOldOneIsKept)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "needs the administrator";
    fs::create_directory(GetPath("temporary"));
    fs::permissions(GetPath("temporary"), fs::perms::all);
    fs::permissions(GetPath(""), fs::perms(0755));
    fs::permissions(Write("closed/file", "old"), fs::perms(0666));
    // The child keeps the changed user, TMPDIR and the pretended errors away from the tests that
    // follow.
    EXPECT_TRUE(RunInChild(
        [&]
        {
            setenv("TMPDIR", GetPath("temporary").c_str(), 1);
            g_bLateErrors = true;
            return seteuid(65534) == 0 && !KxString(L"new").SaveToFile(GetText("closed/file"), TEXT_UTF8);
        }));
    const std::vector<std::string> kept = List("temporary");
    // The failed save has already touched the old file, so the single file left in the temporary
    // folder holds the only sure copy of the new text.
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(Read("temporary/" + kept[0]), "new");
}
