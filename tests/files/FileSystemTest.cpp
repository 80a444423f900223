/*
 * Checks the library's file operations from single files up to whole trees: copying, replacing,
 * deleting, scanning, comparing and finding free names. The tests write known contents through the
 * fixture, call the library and compare what the disk then holds, often as a full listing, so that
 * leftovers show up as well. Many cases are about what must survive: files behind links, mounted
 * folders, the root folder, and the old content when a replacement fails or is killed. Size
 * limits, mounts and changes of the root folder are confined to child processes, and such tests
 * first try in one child whether the system allows the step.
 */
#include "KxCoreLib/files/KxDirectoryScanner.h"
#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxFileFind.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilenameArray.h"
#include "KxCoreLib/files/KxMoveCopyDirectory.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "KxCoreLib/text/KxStringMap.h"
#include "interfaces/IKxReader.h"
#include "tests/files/FileFixture.h"

#include <algorithm>
#include <csignal>
#include <fcntl.h>
#include <random>
#include <sched.h>
#include <sys/mount.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace
{

namespace fs = std::filesystem;

using FileSystemTest = FileFixture;
using Names = std::vector<std::string>;

}   // namespace

TEST_F(FileSystemTest, OddNamesGoThroughEverything)
{
    // Each name has its own trap. "-rf" looks like an option, the one with 250 x is 255 bytes
    // long, \xE9 alone is not valid UTF-8 and has to survive the way into a KxString and back, and
    // "%41.mp3" would become "A.mp3" if it were unescaped once too often.
    const Names names = {"\xF0\x9F\x8E\xB5 emoji.flac",
                         "quotes '\"`$(x).mp3",
                         "line\nend.mp3",
                         "-rf",
                         std::string(250, 'x') + ".flac",
                         "a.mp3;1",
                         "AC\\DC.mp3",
                         "Latin-1 caf\xE9.mp3",
                         "[1]?*.flac",
                         " blanks ",
                         "R.E.M.",
                         "%41.mp3",
                         "UPPER.FLAC"};
    fs::create_directories(GetPath("copy"));
    for (const std::string& name : names)
    {
        // The content of each file is its own name, so a mix-up between two files is noticed
        // wherever a content is read.
        const std::string path = Write("source/" + name, name);
        const KxString source = ToText(path);
        const KxString copy = GetText("copy/" + name);
        EXPECT_TRUE(KxFileSystem::CopyFile(source, copy, true)) << name;
        // With true as its last argument CopyFile refuses a target that exists, so the same call
        // fails the second time.
        EXPECT_FALSE(KxFileSystem::CopyFile(source, copy, true)) << name;
        EXPECT_TRUE(KxFileSystem::MoveFile(copy, GetText("copy/moved"))) << name;
        EXPECT_EQ(Read("copy/moved"), name);
        // The copy takes the place of the source and disappears under its own name. The source
        // thus keeps the same content, and "copy/moved" is free for the next round.
        EXPECT_TRUE(KxFileSystem::SafeReplaceFile(source, GetText("copy/moved"), 1, true, true)) << name;
        EXPECT_FALSE(Exists("copy/moved")) << name;

        KxFile file(KxFilename::FromPath(source), KxFile::READ, KxFile::SHARE_READ, KxFile::OPEN_EXISTING);
        EXPECT_TRUE(file.Open()) << name;
        EXPECT_EQ(file.GetLength(), int64_t(name.size()));
        KxString url(L"file://");   // as the desktop drops it
        // The path is escaped byte by byte and not as text, because the Latin-1 name has no valid
        // characters to go by.
        for (const char ch : path)
            url.AppendURLEscapedByte(uint8_t(ch), L'%');
        EXPECT_EQ(KxFilename(url).GetLocalPath(), source);
        // Puts the file under its own name into "copy", which the listings and the move after this
        // loop work on.
        EXPECT_TRUE(KxFileSystem::CopyFileToDirectory(KxFilename::FromPath(source), GetText("copy"), true, L""))
            << name;
    }
    EXPECT_EQ(List("copy"), List("source"));

    KxStringArray files;
    EXPECT_EQ(KxDirectoryScanner::ListFiles(GetText("copy"), files, true, KxString()), int(names.size()));
    KxFileFind find(GetText("copy/"));
    KxFileInfo info;
    int nFound = 0;
    for (; find.FindNextFile(info); nFound++)
    {
        EXPECT_TRUE(files.Contains(info.GetPath(), true));
        // The finder's path and name have to belong together: the file at that path contains its
        // own name.
        EXPECT_EQ(ReadFile(KxNativePath(info.GetPath()).GetBytes()), KxNativePath(info.GetName()).GetBytes());
    }
    EXPECT_EQ(nFound, int(names.size()));

    EXPECT_TRUE(KxFileSystem::MoveDirectory(GetText("copy"), GetText("moved"), true));
    EXPECT_FALSE(Exists("copy"));
    EXPECT_EQ(List("moved"), List("source"));
    for (const std::string& name : names)
        EXPECT_TRUE(KxFileSystem::DeleteFile(GetText("moved/" + name))) << name;
    EXPECT_TRUE(List("moved").empty());
    KxString tree = GetText("source");
    EXPECT_TRUE(KxFileSystem::DeleteDirectoryTree(tree));
    EXPECT_FALSE(Exists("source"));
}

TEST_F(FileSystemTest, AFolderIsNeverReplacedOrEntered)
{
    Write("file", "new");
    Write("folder/inner", "old");
    EXPECT_FALSE(KxFileSystem::MoveFile(GetText("file"), GetText("folder")));
    EXPECT_FALSE(KxFileSystem::CopyFile(GetText("file"), GetText("folder"), false));
    // A copy that opened its target for writing first would cut off its own source, so a file
    // copied onto itself has to be refused even where overwriting is allowed.
    EXPECT_FALSE(KxFileSystem::CopyFile(GetText("file"), GetText("file"), false));
    ASSERT_EQ(mkfifo(GetPath("pipe").c_str(), 0600), 0);
    EXPECT_FALSE(KxFileSystem::CopyFile(GetText("pipe"), GetText("copy"), false));   // and does not wait for a writer
    EXPECT_EQ(Read("file"), "new");
    // The listing also shows that "file" was not put inside the folder, as mv and cp would do with
    // such a target.
    EXPECT_EQ(List("."), (Names{"file", "folder", "folder/inner", "pipe"}));
}

TEST_F(FileSystemTest, ALinkNeverReplacesTheFileItShows)
{
    Write("song", "song");
    Write("other/x", "other");
    fs::create_symlink(GetPath("song"), GetPath("link"));
    fs::create_symlink("song", GetPath("x"));   // shows nothing in another folder
    // If this were done as a plain rename, song would become a link to its own path and its
    // content would be lost.
    EXPECT_FALSE(KxFileSystem::MoveFile(GetText("link"), GetText("song")));
    EXPECT_TRUE(KxFileSystem::SafeReplaceFile(GetText("song"), GetText("link"), 1, true, false));
    EXPECT_FALSE(KxFileSystem::SafeReplaceFile(GetText("song"), GetText("song"), 100, true, false));
    // The link says just "song", which in the folder "other" would lead nowhere. So the content
    // has to arrive there instead of the link, as the check for "song" in other/x shows.
    EXPECT_TRUE(KxFileSystem::MoveFile(GetText("x"), GetText("other/x")));
    EXPECT_EQ(Read("song"), "song");
    EXPECT_EQ(Read("other/x"), "song");
    EXPECT_FALSE(Exists("x"));

    fs::permissions(GetPath("song"), fs::perms(0600));
    fs::create_symlink("song", GetPath("x"));
    // Passing the old file's mode on to the new one by path would follow the link x and change
    // song. The mode 0600 differs from what other/x got under the usual umask, so such a change
    // would be seen.
    EXPECT_TRUE(KxFileSystem::SafeReplaceFile(GetText("other/x"), GetText("x"), 1, true, true));
    EXPECT_EQ(fs::status(GetPath("song")).permissions(), fs::perms(0600));
}

TEST_F(FileSystemTest, CopyingOntoALinkWritesToWhatItShows)
{
    Write("new", "new");
    Write("elsewhere/target", "old");
    // An unusual mode, so that a target that was made anew instead of written to gives itself
    // away.
    fs::permissions(GetPath("elsewhere/target"), fs::perms(0640));
    const std::string target = GetPath("elsewhere/target");
    const bool bOwner = chown(target.c_str(), 65534, gid_t(-1)) == 0;   // only the administrator can
    // Not all file systems take such labels, so the result is kept and decides below what to
    // expect.
    const bool bLabel = setxattr(target.c_str(), "user.rating", "5", 1, 0) == 0;
    fs::create_symlink("elsewhere/target", GetPath("link"));
    EXPECT_TRUE(KxFileSystem::CopyFile(GetText("new"), GetText("link"), false));
    EXPECT_TRUE(fs::is_symlink(GetPath("link")));
    EXPECT_EQ(Read("elsewhere/target"), "new");
    EXPECT_EQ(fs::status(target).permissions(), fs::perms(0640));
    struct stat status;
    ASSERT_EQ(stat(target.c_str(), &status), 0);
    EXPECT_EQ(status.st_uid, bOwner ? 65534 : geteuid());
    // With a size of 0 getxattr returns just the length of the value: 1 for "5", or -1 if there is
    // no label.
    EXPECT_EQ(getxattr(target.c_str(), "user.rating", nullptr, 0), bLabel ? 1 : -1);
}

TEST_F(FileSystemTest, AReplacementThatFailsLeavesTheOldFile)
{
    const std::string other = GetOtherFileSystem();
    if (other.empty())
        GTEST_SKIP() << "needs a second file system";
    Write("song.flac", "old");
    // The new file lies on another file system, so it cannot be renamed into place and has to be
    // copied, which can fail halfway.
    const std::string newFile = other + "-new";
    std::ofstream(newFile) << std::string(100000, 'n');
    // The third argument is the least size that a new file must have: 100001 refuses these 100000
    // bytes, while exactly 100000 is accepted further down.
    EXPECT_FALSE(KxFileSystem::SafeReplaceFile(GetText("song.flac"), ToText(newFile), 100001, false, false));
    EXPECT_FALSE(RunInChild(
        [&]
        {
            // As a full disk: the copy ends in the middle.
            const rlimit limit{50000, 50000};
            // The default action of this signal would end the child at the limit. Ignored, it
            // turns the write beyond 50000 bytes into an ordinary error that the library has to
            // handle.
            signal(SIGXFSZ, SIG_IGN);
            setrlimit(RLIMIT_FSIZE, &limit);
            // Each call has to fail for the next one to run, so false from the child means that
            // all four noticed the short copy.
            return KxFileSystem::SafeReplaceFile(GetText("song.flac"), ToText(newFile), 1, false, false) ||
                   KxFileSystem::MoveFile(ToText(newFile), GetText("song.flac")) ||
                   KxFileSystem::CopyFile(ToText(newFile), GetText("song.flac"), false) ||
                   KxFileSystem::CopyFile(ToText(newFile), GetText("half.flac"), false);
        }));
    EXPECT_EQ(Read("song.flac"), "old");
    EXPECT_EQ(ReadFile(newFile).size(), 100000u);
    // Neither half.flac nor a temporary file may be left from the four attempts.
    EXPECT_EQ(List("."), Names{"song.flac"});

    EXPECT_TRUE(KxFileSystem::SafeReplaceFile(GetText("song.flac"), ToText(newFile), 100000, false, false));
    EXPECT_EQ(Read("song.flac").size(), 100000u);
    EXPECT_FALSE(fs::exists(newFile));
    EXPECT_FALSE(KxFileSystem::MoveFileToDirectory(GetText("song.flac"), GetText(""), L"song.flac"));
    Write("Song.flac", "another");
    // The names differ only in case, but here they are two files. A change of case must not be
    // taken for a harmless rename and overwrite the other one.
    EXPECT_FALSE(KxFileSystem::MoveFileToDirectory(GetText("song.flac"), GetText(""), L"Song.flac"));
    EXPECT_EQ(Read("Song.flac"), "another");
}

TEST_F(FileSystemTest, AKilledReplacementLeavesTheOldOrTheNewContent)
{
    const std::string other = GetOtherFileSystem();
    if (other.empty())
        GTEST_SKIP() << "needs a second file system";
    // The contents differ in letter and length, so neither a mixture nor a shortened file can pass
    // for one of them.
    const std::string aContents[] = {std::string(3000000, 'a'), std::string(2000000, 'b')};
    const std::string newFile = other + "-new";
    // A fixed seed gives the same delays on each run; where the kill hits still depends on the
    // machine.
    std::mt19937 random(1);
    Write("song.flac", aContents[0]);
    for (int nRun = 0; nRun < 12; nRun++)
    {
        const std::string& content = aContents[nRun % 2];
        std::ofstream(newFile) << content;
        const pid_t nChild = fork();
        if (nChild == 0)
        {
            KxFileSystem::SafeReplaceFile(GetText("song.flac"), ToText(newFile), 1, false, false);
            // _exit leaves out the destructors and exit handlers that the child inherited, which
            // belong to the parent's test run.
            _exit(0);
        }
        // Waits up to 15 milliseconds, so that over the rounds the kill may come before, during or
        // after the replacement.
        usleep(useconds_t(random() % 15000));
        kill(nChild, SIGKILL);
        waitpid(nChild, nullptr, 0);
        const std::string found = Read("song.flac");
        ASSERT_TRUE(found == aContents[0] || found == aContents[1]) << found.size();
        // The new content must exist in full in at least one place: either it has arrived, or its
        // source has not been deleted yet. Deleting the source before the copy is complete would
        // break this.
        ASSERT_TRUE(found == content || ReadFile(newFile) == content);
    }
    fs::remove(newFile);
}

TEST_F(FileSystemTest, NothingBehindALinkIsDeleted)
{
    Write("outside/precious", "1");
    // Builds two equal trees, one to delete and one to move. Each has a link to a folder outside,
    // one to a file outside, and a loop that leads from inner back up to the tree itself.
    for (const char* pTree : {"deleted", "moved"})
    {
        const std::string tree = pTree;
        Write(tree + "/inner/file", "2");
        fs::create_directory_symlink(GetPath("outside"), GetPath(tree + "/link"));
        fs::create_directory_symlink("..", GetPath(tree + "/inner/loop"));
        fs::create_symlink(GetPath("outside/precious"), GetPath(tree + "/file link"));
    }
    KxString path = GetText("deleted");
    EXPECT_TRUE(KxFileSystem::DeleteDirectoryTree(path));
    EXPECT_FALSE(Exists("deleted"));
    EXPECT_EQ(Read("outside/precious"), "1");

    EXPECT_TRUE(KxFileSystem::MoveDirectory(GetText("moved"), GetText("target"), true));
    // The fixture's listing does not enter links to folders. That link/precious appears means that
    // the target has a real folder there, with a copy of the content, and not the link.
    EXPECT_EQ(List("target"), (Names{"file link", "inner", "inner/file", "link", "link/precious"}));
    EXPECT_EQ(Read("target/link/precious"), "1");
    // Following the loop would copy the tree into itself without end. It stays behind together
    // with the folder that holds it, and the move still counts as done.
    EXPECT_EQ(List("moved"), (Names{"inner", "inner/loop"}));   // the loop could not be copied
    EXPECT_EQ(Read("outside/precious"), "1");

    fs::create_directory_symlink(GetPath("outside"), GetPath("link"));
    // With the slash at its end the path means the folder behind the link to the system. What has
    // to go is the link alone.
    path = GetText("link/");
    EXPECT_TRUE(KxFileSystem::DeleteDirectoryTree(path));
    EXPECT_FALSE(Exists("link"));
    EXPECT_EQ(Read("outside/precious"), "1");
}

TEST_F(FileSystemTest, WhatIsMountedInATreeIsNotDeleted)
{
    Write("music/song", "song");
    Write("tree/inner/file", "");
    const auto mountMusic = [this]
    {
        // A user without the administrator's rights gets the right to mount from a user namespace
        // of its own. The propagation is turned off before the mount, so that nothing of it
        // reaches the system outside the child.
        return unshare((geteuid() == 0 ? 0 : CLONE_NEWUSER) | CLONE_NEWNS) == 0 &&
               mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
               mount(GetPath("music").c_str(), GetPath("tree/inner").c_str(), nullptr, MS_BIND, nullptr) == 0;
    };
    if (!RunInChild(mountMusic))
        GTEST_SKIP() << "this system allows no mounts";
    // The child's answer is not looked at, since what matters is the song, which in there could be
    // reached through tree/inner as well.
    RunInChild(
        [&]
        {
            KxString tree = GetText("tree");
            return mountMusic() && KxFileSystem::DeleteDirectoryTree(tree) &&
                   KxFileSystem::RemoveDirectoryRecursive(tree);
        });
    EXPECT_EQ(Read("music/song"), "song");
    // This process has no mount on tree/inner, so the same tree is now an ordinary one and can go.
    EXPECT_TRUE(KxFileSystem::RemoveDirectoryRecursive(GetText("tree/")));
    EXPECT_FALSE(Exists("tree"));
}

TEST_F(FileSystemTest, TheRootIsNeverDeleted)
{
    Write("file", "kept");
    Write("var/tmp/victim", "");
    fs::create_symlink("victim", GetPath("var/tmp/hxdebug"));
    // The test's folder is the root of that process, should the refusal ever fail.
    const auto enterFolder = [folder = GetPath("")]
    { return (geteuid() == 0 || unshare(CLONE_NEWUSER) == 0) && chroot(folder.c_str()) == 0 && chdir("/") == 0; };
    // A process cannot simply return from chroot, so both the trial and the test itself take place
    // in children.
    if (!RunInChild(enterFolder))
        GTEST_SKIP() << "this system allows no other root folder";
    const bool bRefused = RunInChild(
        [&]
        {
            if (!enterFolder())
                return false;
            bool bDeleted = false;
            // The root in many spellings: repeated slashes, dots, and ways up from a folder that
            // exists. Relative ones such as "." mean it too, because enterFolder has changed to
            // "/".
            for (const wchar_t* pRoot :
                 {L"/", L"//", L"/.", L"/./", L"//.//", L".", L"./", L"", L"/var/../", L"/var/.."})
            {
                KxString path = pRoot;
                // The call stands before the ||, so it is made for each spelling even after an
                // earlier one was deleted.
                bDeleted = KxFileSystem::DeleteDirectoryTree(path) || bDeleted;
                bDeleted = KxFileSystem::RemoveDirectoryRecursive(pRoot) || bDeleted;
            }
            return !bDeleted;
        });
    EXPECT_TRUE(bRefused);
    EXPECT_EQ(Read("file"), "kept");
    EXPECT_EQ(Read("var/tmp/victim"), "");   // the note did not go through the link
}

TEST_F(FileSystemTest, DotsInANameAreNoWayUp)
{
    Write("Sweet Dreams.../song", "");
    Write("kept/song", "");
    KxString path = GetText("Sweet Dreams...");
    EXPECT_TRUE(KxFileSystem::DeleteDirectoryTree(path));
    EXPECT_FALSE(Exists("Sweet Dreams..."));
    // A part that consists of two dots leads up, unlike dots at the end of a name. Such paths are
    // refused even if, like kept/../kept, they come back to the same folder.
    for (const char* pPath : {"kept/../kept", "kept/.."})
    {
        path = GetText(pPath);
        EXPECT_FALSE(KxFileSystem::DeleteDirectoryTree(path)) << pPath;
    }
    EXPECT_TRUE(Exists("kept/song"));
}

TEST_F(FileSystemTest, AMoveKeepsWhatItDidNotCopy)
{
    Write("artist/album/1.flac", "1");
    Write("artist/album/.hidden", "2");
    Write("artist/caf\xE9/2.flac", "3");
    Write("target/album/1.flac", "old");
    // A date far in the past, which a file that was merely written during the move could not have.
    const auto written = fs::file_time_type::clock::now() - std::chrono::hours(1000);
    fs::last_write_time(GetPath("artist/album/1.flac"), written);
    KxMoveCopyDirectory move(GetText("artist"), GetText("target"), true);
    EXPECT_TRUE(move.Run(true));
    EXPECT_EQ(fs::last_write_time(GetPath("target/album/1.flac")), written);
    // The first run has left just the hidden file, which the mover does not take, so the second
    // one finds nothing to do and says false.
    EXPECT_FALSE(move.Run(true));
    EXPECT_EQ(List("target"), (Names{"album", "album/1.flac", "caf\xE9", "caf\xE9/2.flac"}));
    EXPECT_TRUE(KxFileFind::AnyFileMatches(GetText("target/caf\xE9/")));
    EXPECT_EQ(Read("target/album/1.flac"), "1");
    // The album folder stays because of the hidden file in it, while the other folder was emptied
    // and is gone.
    EXPECT_EQ(List("artist"), (Names{"album", "album/.hidden"}));

    // Into the folder itself, and onto itself through a link.
    Write("m/a", "4");
    // The target lies inside the source. The mover must not take its own new folder for something
    // that still has to be moved, or it would go deeper and deeper.
    EXPECT_TRUE(KxFileSystem::MoveDirectory(GetText("m"), GetText("m/sub"), true));
    EXPECT_EQ(List("m"), (Names{"sub", "sub/a"}));
    fs::create_directory_symlink(GetPath("m"), GetPath("same"));
    // Here source and target are one folder under two names. Copying a file onto itself and then
    // deleting the source would lose it.
    EXPECT_FALSE(KxFileSystem::MoveDirectory(GetText("m"), GetText("same"), true));
    EXPECT_EQ(Read("m/sub/a"), "4");
    fs::create_symlink("missing", GetPath("m/dangling"));
    // A link that leads nowhere has no content to copy, so it stays and the move as a whole fails.
    EXPECT_FALSE(KxFileSystem::MoveDirectory(GetText("m"), GetText("n"), true));
    EXPECT_TRUE(Exists("m/dangling"));
}

TEST_F(FileSystemTest, AFolderGoesIntoTheOneAboveIt)
{
    for (const bool bMove : {false, true})
    {
        Write("m/Queen/1.flac", "outer");
        Write("m/Queen/Queen/1.flac", "inner");
        Write("m/Queen/Queen/Queen/1.flac", "innermost");
        // Source and target overlap: m/Queen/Queen/1.flac goes to m/Queen/1.flac, which is a
        // source itself. So the outer file has to reach m/1.flac before "inner" replaces it, and
        // likewise for the next level. In a wrong order one content would appear twice and another
        // would be lost.
        EXPECT_TRUE(KxMoveCopyDirectory(GetText("m/Queen"), GetText("m"), true).Run(bMove));
        EXPECT_EQ(Read("m/1.flac"), "outer");
        EXPECT_EQ(Read("m/Queen/1.flac"), "inner");
        EXPECT_EQ(Read("m/Queen/Queen/1.flac"), "innermost");
        // The innermost source is not the target of anything, so it is still there after a copy
        // and gone after a move.
        EXPECT_EQ(Exists("m/Queen/Queen/Queen"), !bMove);
    }
    EXPECT_FALSE(KxFileSystem::CopyDirectory(GetText("m/1.flac"), GetText("copy"), true));   // no folder
}

// Some programs that write tags keep the date of the file.
TEST_F(FileSystemTest, AChangeThatKeepsTheDateIsSeen)
{
    const std::string path = Write("song", "old tag");
    struct stat before;
    ASSERT_EQ(stat(path.c_str(), &before), 0);
    EXPECT_TRUE(IsFileUnchanged(AT_FDCWD, path.c_str(), before));
    struct stat forgotten = before;   // by a system that was short of memory, on a memory stick
    // Both the inode number and the status-change time differ here, and the file must still count
    // as unchanged, since its size and date agree. At the end of the test the inode is the same
    // and only the status-change time tells, and there it has to count as a change.
    forgotten.st_ino++;
    forgotten.st_ctim.tv_sec++;
    EXPECT_TRUE(IsFileUnchanged(AT_FDCWD, path.c_str(), forgotten));
    const fs::file_time_type date = fs::last_write_time(path);
    do
    {
        // As long as the old tag, and the next line puts the old date back, so neither size nor
        // date shows the change. A program can set the date but not the status-change time, which
        // each of these steps renews.
        Write("song", "new tag");
        fs::last_write_time(path, date);
        struct stat now;
        ASSERT_EQ(stat(path.c_str(), &now), 0);
        if (now.st_ctim.tv_nsec != before.st_ctim.tv_nsec)   // the clock of files has coarse steps
            break;
    } while (true);
    EXPECT_FALSE(IsFileUnchanged(AT_FDCWD, path.c_str(), before));
}

TEST_F(FileSystemTest, DeletesByExtensionOnly)
{
    for (const char* pName : {"m/flac", "m/a.FLAC", "m/b.mp3", "m/c", "m/sub/a.flac"})
        Write(pName, "");
    KxStringArray extensions;
    // Without an extension in the list nothing may be deleted; b.mp3 has to be there at the end.
    KxFilename::DeleteFilesInDirectory(GetText("m"), extensions);
    extensions.Add(L"");
    extensions.Add(L"flac");
    KxFilename::DeleteFilesInDirectory(GetText("m"), extensions);
    // a.FLAC has gone, so case does not matter. The file "flac" has a name but no extension, and
    // the folder sub is not entered.
    EXPECT_EQ(List("m"), (Names{"b.mp3", "c", "flac", "sub", "sub/a.flac"}));
}

TEST_F(FileSystemTest, KeepListsAndEmptyFolders)
{
    Write("tree/a.FLAC", "");
    Write("tree/b.txt", "");
    Write("tree/Cover.jpg", "");
    Write("tree/sub/c.flac", "");
    KxStringArray extensions;
    extensions.Add(L"flac");
    KxString path = GetText("tree");
    KxStringUniqueList<KxString, false> keep;
    keep.Add(L"cover.JPG");
    // Here both lists name what to keep, by extension and by file name, without regard to case.
    // They hold for the top folder only: sub goes together with its c.flac. Such a deletion counts
    // as a success although the tree is still there.
    EXPECT_TRUE(KxFileSystem::DeleteDirectoryTree(path, &extensions, &keep));
    EXPECT_EQ(List("tree"), (Names{"Cover.jpg", "a.FLAC"}));

    Write("empty/a/b/THUMBS.DB", "");
    Write("empty/file", "");
    EXPECT_TRUE(KxFileSystem::IsDirectoryEmpty(GetText("empty/a/b"), false, false, true));
    // This call and the next one differ in the third argument alone. With false the subfolder b
    // counts as content, with true it does not, as there is nothing in it but a thumbnail file.
    EXPECT_FALSE(KxFileSystem::IsDirectoryEmpty(GetText("empty/a"), false, false, true));
    EXPECT_TRUE(KxFileSystem::IsDirectoryEmpty(GetText("empty/a"), false, true, true));
    EXPECT_TRUE(KxFileSystem::IsDirectoryEmpty(GetText("missing"), true, true, true));
    // Works upwards from the given folder: b goes, then a, and "empty" is kept by the file in it.
    KxFileSystem::DeleteEmptyDirectories(GetText("empty/a/b/"));
    EXPECT_EQ(List("empty"), Names{"file"});
}

TEST_F(FileSystemTest, MakesFoldersAndFreeNames)
{
    KxString path = GetText("a/b c/d");
    EXPECT_TRUE(KxFileSystem::MakeDirectoryTree(path, true));
    EXPECT_TRUE(path.EndsWith(L"/a/b c/d/", false));
    EXPECT_EQ(List("a"), (Names{"b c", "b c/d"}));
    path = L"relative/folder";
    // With false the path is only judged and nothing is made, so a relative one passes here. With
    // true, where folders would be made, it is refused.
    EXPECT_TRUE(KxFileSystem::MakeDirectoryTree(path, false));
    EXPECT_FALSE(KxFileSystem::MakeDirectoryTree(path, true));
    EXPECT_FALSE(fs::exists("relative"));
    // A file can have nothing below it, so this path fails even when it is only judged.
    path = ToText(Write("file", "")) + L"/below";
    EXPECT_FALSE(KxFileSystem::MakeDirectoryTree(path, false));

    Write("song.flac", "");
    Write("song (1).flac", "");
    path = GetText("song.flac");
    KxFileSystem::MakeFilenameUnique(path);
    EXPECT_EQ(path, GetText("song (2).flac"));
    // The URL prefix is not part of the name that comes back; the result is a plain path.
    path = L"file://" + GetText("song.flac");
    KxFileSystem::MakeFilenameUnique(path);
    EXPECT_EQ(path, GetText("song (2).flac"));
    // The number goes before the slash at the end, and the doubled slash becomes one.
    path = GetText("a/b c//");
    KxFileSystem::MakeDirectoryNameUnique(path);
    EXPECT_EQ(path, GetText("a/b c (1)/"));
}

TEST_F(FileSystemTest, PrunesTheOldest)
{
    // A limit of -1 means none. The files have 40, 50 and 40 bytes, 130 together, and number 2 is
    // the oldest. With 100 bytes allowed, deleting it leaves 90, which fits. With 30 allowed all
    // three go, since even the newest alone has 40. The subfolder is not touched in any case.
    const struct
    {
        int nMaxFiles;
        int64_t nMaxBytes;
        Names kept;
    } cases[] = {{-1, -1, {"0", "1", "2", "sub"}},
                 {2, -1, {"0", "1", "sub"}},
                 {0, -1, {"sub"}},
                 {-1, 100, {"0", "1", "sub"}},
                 {3, 30, {"sub"}}};
    for (const auto& c : cases)
    {
        fs::create_directories(GetPath("cache/sub"));
        for (int n = 0; n < 3; n++)
        {
            // Each round writes the files anew, because the one before may have deleted them. A
            // higher number gets an earlier date.
            const std::string path = Write("cache/" + std::to_string(n), std::string(size_t(n == 1 ? 50 : 40), 'x'));
            const timespec aTimes[2] = {{1000 - n, 0}, {1000 - n, 0}};
            utimensat(AT_FDCWD, path.c_str(), aTimes, 0);
        }
        KxFileSystem::PruneOldFilesFromDirectory(GetText("cache"), c.nMaxFiles, c.nMaxBytes);
        EXPECT_EQ(List("cache"), c.kept);
    }
}

TEST_F(FileSystemTest, ScansInOrderAndOnce)
{
    Write("m/b/2.MP3", "12");
    Write("m/b/1.flac", "123");
    Write("m/a", "1");
    Write("m/.hidden", "");
    // This link leads back to m itself. The scan should list it as a folder without entering it,
    // or the same files would come again and again.
    fs::create_directory_symlink(".", GetPath("m/loop"));
    fs::create_symlink("missing", GetPath("m/dangling"));

    KxDirectoryScanner scanner(GetText("m//"), KxString(), true);
    scanner.SetIncludeFolders(true);
    KxStringArray files;
    // The five are a, b/ and its two files, and loop/. The hidden file and the dangling link do
    // not count. The sizes 1, 3 and 2 make the total of 6.
    EXPECT_EQ(scanner.GetFiles(files), 5);
    EXPECT_EQ(files.Join(L"|"), GetText("m/a") + L"|" + GetText("m/b/") + L"|" + GetText("m/b/1.flac") + L"|" +
                                    GetText("m/b/2.MP3") + L"|" + GetText("m/loop/"));
    EXPECT_EQ(scanner.GetTotalSize(), 6);
    scanner.SetIncludeFolders(false);
    scanner.AddExtension(L"mp3");
    // Count and size go on from the scan before: one matching file of 2 bytes makes 5 + 1 = 6 and
    // 6 + 2 = 8. Case does not matter for the extension.
    EXPECT_EQ(scanner.GetCount(), 6);
    EXPECT_EQ(scanner.GetTotalSize(), 8);
    EXPECT_EQ(KxDirectoryScanner::GetFolderSize(GetText("m"), false), 1);
    const std::atomic<bool> bStop = true;
    scanner.SetStopFlag(&bStop);
    // Setting the folder starts the count anew; with the stop flag already raised it stays at 0.
    scanner.SetFolder(GetText("m"));
    EXPECT_EQ(scanner.GetCount(), 0);
    EXPECT_EQ(KxDirectoryScanner::GetFolderSize(L"file://" + GetText("m"), false), 1);

    KxFilenameArray gathered;
    KxStringArray relatives;
    KxStringArray folders;
    KxStringArray selection;
    selection.Add(GetText("m/a"));
    selection.Add(GetText("m"));
    EXPECT_TRUE(gathered.GatherFiles(selection, nullptr, &folders, &relatives));
    // One entry for each file, with its folder relative to the selection. The leading separator
    // belongs to m/a, which was selected by itself; the same file comes again as part of m. The
    // last entry is the dangling link, which is gathered here although the scanner above left it
    // out.
    EXPECT_EQ(relatives.Join(L"|"), L"|m/|m/b/|m/b/|m/");
    EXPECT_EQ(folders.Join(L"|"), L"m/b/|m/loop/");
    gathered.RemoveMissingFiles();
    // Five entries less the dangling link; m/a still counts twice.
    EXPECT_EQ(gathered.GetCount(), 4);
}

TEST_F(FileSystemTest, ComparesAndSavesThroughReaders)
{
    Write("a", std::string(65537, 'x'));
    // Differs from "a" in the very last byte, just behind the first 65536, so a comparison that
    // ended there would call them equal.
    Write("A", std::string(65536, 'x') + "y");
    Write("copy", std::string(65537, 'x'));
    fs::create_hard_link(GetPath("a"), GetPath("link"));
    EXPECT_TRUE(KxFileSystem::CompareFileContents(GetText("a"), GetText("copy"), false));
    EXPECT_FALSE(KxFileSystem::CompareFileContents(GetText("a"), GetText("A"), true));
    // With true as the third argument a file that is not there does not count as a difference,
    // whereas the real difference above does.
    EXPECT_TRUE(KxFileSystem::CompareFileContents(GetText("a"), GetText("missing"), true));
    KxString first = GetText("a");
    KxString second = GetText("A");
    EXPECT_FALSE(KxFileSystem::IsSameFile(first, second));
    second = GetText("link");
    EXPECT_TRUE(KxFileSystem::IsSameFile(first, second));

    const KxOwnedPtr<IKxReader> pReader(CreateGenericReader(GetText("a")), KxOwnedPtr<IKxReader>::OWNED);
    ASSERT_TRUE(pReader && pReader->Open());
    // Only 7 of the 65537 bytes lie behind this position. Saving them would replace "A" by a mere
    // tail, so the save has to refuse and leave the old file, which still ends in "y".
    pReader->Seek(65530, 0);
    EXPECT_FALSE(KxFileSystem::SaveReaderToFile(pReader, GetText("A")));   // not the whole file
    EXPECT_EQ(Read("A").back(), 'y');
    // A save starts at the reader's current position, so the reader goes back to the start before
    // each one.
    pReader->Seek(0, 0);
    EXPECT_TRUE(KxFileSystem::SaveReaderToFile(pReader, GetText("A")));
    pReader->Seek(0, 0);
    EXPECT_TRUE(KxFileSystem::SaveReaderToFile(pReader, GetText("new")));
    EXPECT_TRUE(Read("A") == Read("a") && Read("new") == Read("a"));

    // A name of 255 bytes has no room for a suffix, so a temporary file cannot be called after it
    // with something added. The link in front must stay as well.
    const std::string longName(255, 'x');
    Write(longName, "old");
    fs::create_symlink(longName, GetPath("shown"));
    pReader->Seek(0, 0);
    EXPECT_TRUE(KxFileSystem::SaveReaderToFile(pReader, GetText("shown")));
    EXPECT_EQ(Read(longName), Read("a"));
    EXPECT_TRUE(fs::is_symlink(GetPath("shown")));
    // The complete list shows that no temporary file was left behind by the saves, the refused one
    // included.
    EXPECT_EQ(List("."), (Names{"A", "a", "copy", "link", "new", "shown", longName}));
}
