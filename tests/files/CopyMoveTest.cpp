/*
 * Checks copying, moving and saving against a real file system: what becomes of modes, times,
 * owners, links, holes and mounts. Each test builds a small tree in the fixture's temporary
 * folder, runs the library on it and then looks at the disk with system calls or std::filesystem,
 * so that the library does not judge its own work. Steps that would change the process for good,
 * such as another user, a size limit or a private mount table, run in a forked child that answers
 * with one bool. Where the system lacks the rights or a second file system, a test skips, in some
 * cases after a first part that has already run.
 */
#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/text/KxByteText.h"
#include "tests/files/FileFixture.h"

#include <csignal>
#include <fcntl.h>
#include <grp.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/resource.h>

namespace
{

namespace fs = std::filesystem;

// Plain numbers do, since the system needs no account behind an id. The three differ from each
// other and from the administrator's 0, so that a file's status shows whose identity it got.
constexpr uid_t OTHER_USER = 65534;
constexpr gid_t OTHER_GROUP = 65533;
constexpr gid_t SHARED_GROUP = 65532;

class CopyMoveTest : public FileFixture
{
protected:
    // Runs something as a user who belongs to the shared group and may write to the test's folder.
    bool RunAsOther(const std::function<bool()>& function) const
    {
        // The parent does this with its own rights, before the child gives them up. Folders below
        // keep their owner and mode, and the tests with "closed" depend on that.
        fs::permissions(GetPath(""), fs::perms::all);
        return RunInChild(
            [&] {
                // The user comes last: once the effective user is no longer 0, the system would
                // refuse both group calls. setgroups replaces the whole inherited list, so no
                // group of the administrator stays in force. The function runs only after all
                // three steps have succeeded.
                return setgroups(1, &SHARED_GROUP) == 0 && setegid(OTHER_GROUP) == 0 && seteuid(OTHER_USER) == 0 &&
                       function();
            });
    }
    // lstat describes a link itself and not the file behind it. If it fails, the expectation
    // reports the name and the caller gets a zeroed status.
    struct stat GetStatus(const std::string& name) const
    {
        struct stat status = {};
        EXPECT_EQ(lstat(GetPath(name).c_str(), &status), 0) << name;
        return status;
    }
    void SetOwner(const std::string& name, uid_t nUser, gid_t nGroup, mode_t nMode) const
    {
        // Both calls return 0 or -1, so the sum is 0 only if both succeeded.
        EXPECT_EQ(chown(GetPath(name).c_str(), nUser, nGroup) + chmod(GetPath(name).c_str(), nMode), 0);
    }
};

}   // namespace

TEST_F(CopyMoveTest, NeedsNoOtherProgram)
{
    const std::string content(200000, 'x');
    Write("a", content);
    EXPECT_TRUE(RunInChild(
        [&]
        {
            // With this signal ignored, an ended child leaves no status, and a copy that ran a
            // program and waited for its result would get an error. It is set in the child because
            // RunInChild needs that very status in the parent.
            signal(SIGCHLD, SIG_IGN);   // as some hosts do
            setenv("PATH", "", 1);
            return KxFileSystem::CopyFile(GetText("a"), GetText("b"), true) &&
                   KxFileSystem::CopyFile(L"/proc/self/stat", GetText("stat"), true);
        }));
    EXPECT_TRUE(Read("b") == content);
    // A copy that trusted the reported size would stop after 0 bytes. The file describes whichever
    // process reads it, so the test has nothing to compare it with and asks for a minimum length.
    EXPECT_GT(Read("stat").size(), 50u);   // the system says that it has no size
}

TEST_F(CopyMoveTest, FoldersKeepTheirModeAndTimes)
{
    const std::string other = GetOtherFileSystem();
    // On another file system a rename is impossible, so the move has to copy and delete. Without
    // one, the test still runs with a target beside the source.
    const std::string moved = other.empty() ? GetPath("moved") : other;
    Write("private/file", "");
    fs::create_directory(GetPath("private/inner"));
    // Neither 0555 nor 0700 is the 0755 that a new folder gets under the usual umask, so a copy
    // that sets no mode is noticed.
    chmod(GetPath("private/inner").c_str(), 0555);
    chmod(GetPath("private").c_str(), 0700);
    const timespec aTimes[2] = {{1000, 0}, {2000, 0}};
    // The times are set after the contents, because creating an entry in a folder renews the
    // folder's modification time. For the same reason 2000 can only survive in the copies if it is
    // applied once they have been filled.
    for (const char* pName : {"private/inner", "private"})
        utimensat(AT_FDCWD, GetPath(pName).c_str(), aTimes, 0);
    EXPECT_TRUE(KxFileSystem::CopyDirectory(GetText("private"), GetText("copied"), true));
    EXPECT_TRUE(KxFileSystem::MoveDirectory(GetText("private"), ToText(moved), true));
    EXPECT_FALSE(Exists("private"));
    for (const std::string& folder : {GetPath("copied"), moved})
        for (const auto& [pName, nMode] : {std::pair("", 0700u), std::pair("/inner", 0555u)})
        {
            struct stat status = {};
            EXPECT_EQ(stat((folder + pName).c_str(), &status), 0);
            EXPECT_EQ(status.st_mode & 07777, nMode);
            EXPECT_EQ(status.st_mtim.tv_sec, 2000);
        }
    // The fixture clears its own folder only, and this one may lie on the other file system.
    fs::remove_all(moved);
}

TEST_F(CopyMoveTest, OnItsDiskAFolderTakesANewName)
{
    Write("artist/album/CD 1/song", "");
    // A renamed file keeps its inode number, while a copy gets a new one. Equal numbers before and
    // after therefore prove that no data was copied.
    const ino_t nSong = GetStatus("artist/album/CD 1/song").st_ino;
    EXPECT_TRUE(KxFileSystem::MoveDirectory(GetText("artist/album"), GetText("other/album"), true));
    EXPECT_EQ(GetStatus("other/album/CD 1/song").st_ino, nSong);
    EXPECT_FALSE(Exists("artist"));   // which that left empty
}

TEST_F(CopyMoveTest, AMoveTellsWhatStayed)
{
    // Two names of one file: deleting the first one touches the second.
    Write("links/a", "1");
    fs::create_hard_link(GetPath("links/a"), GetPath("links/b"));
    fs::create_directory(GetPath("moved"));
    // Deleting links/a lowers the link count of the shared inode and renews its status-change
    // time. A check that b is still what was copied must not take this for new content.
    EXPECT_TRUE(KxFileSystem::MoveDirectory(GetText("links"), GetText("moved"), true));
    EXPECT_FALSE(Exists("links"));

    // The copy of b goes through a link to a, which has been copied before.
    Write("source/a", "a");
    Write("source/b", "b");
    fs::create_directory(GetPath("target"));
    // The link is resolved from target, so it leads to source/a. First "a" is copied to target/a,
    // then "b" goes through target/b into source/a. That file now holds something other than what
    // was copied, so it has to stay and the move has to say false.
    fs::create_symlink("../source/a", GetPath("target/b"));
    EXPECT_FALSE(KxFileSystem::MoveDirectory(GetText("source"), GetText("target"), true));
    EXPECT_EQ(Read("target/a"), "a");
    EXPECT_EQ(Read("source/a"), "b");

    if (geteuid() != 0)
        GTEST_SKIP() << "needs the administrator";
    Write("closed/album/song", "");
    // The other user owns album but not closed. Taking song out needs write permission on album,
    // which is there; removing album itself needs it on closed, which is not. So the song arrives
    // while the bare folder stays, and the answer is false.
    SetOwner("closed/album", OTHER_USER, OTHER_GROUP, 0755);
    EXPECT_FALSE(
        RunAsOther([&] { return KxFileSystem::MoveDirectory(GetText("closed/album"), GetText("own"), true); }));
    EXPECT_EQ(List("closed"), std::vector<std::string>{"album"});
    EXPECT_TRUE(Exists("own/song"));
}

TEST_F(CopyMoveTest, TwoFilesNeverBecomeOne)
{
    Write("source/A/song", "1");
    Write("source/a/song", "2");
    fs::create_directories(GetPath("target/A"));
    fs::create_directory_symlink("A", GetPath("target/a"));   // as a disk for which case does not matter
    EXPECT_FALSE(KxFileSystem::MoveDirectory(GetText("source"), GetText("target"), true));
    // Which of the two songs goes first depends on the order in which the disk lists the folders,
    // so both outcomes are accepted. If "1" arrived, "2" must still be in the source, which gives
    // "12"; otherwise it is "21". An overwritten song would break either sum.
    const std::string kept = Exists("source/A/song") ? Read("source/A/song") : Read("source/a/song");
    EXPECT_EQ(Read("target/A/song") + kept, Read("target/A/song") == "1" ? "12" : "21");
}

TEST_F(CopyMoveTest, MovingOntoAnotherNameOfTheFileIsAnError)
{
    Write("a", "1");
    fs::create_hard_link(GetPath("a"), GetPath("b"));
    // For two names of one inode, rename() does nothing and reports success. The library has to
    // notice this itself, or it would claim a move while "a" is still there.
    EXPECT_FALSE(KxFileSystem::MoveFile(GetText("a"), GetText("b")));
    EXPECT_TRUE(Exists("a") && Exists("b"));
}

TEST_F(CopyMoveTest, RightsOfOthersStay)
{
    const std::string other = GetOtherFileSystem();
    if (geteuid() != 0 || other.empty())
        GTEST_SKIP() << "needs the administrator and a second file system";
    const KxString text = L"new";

    Write("protected", "old");
    // The folder is open to everybody, so a new file could be renamed over this one in spite of
    // its mode 0444. The save is expected to respect the file's own bits.
    SetOwner("protected", OTHER_USER, OTHER_GROUP, 0444);
    EXPECT_FALSE(RunAsOther([&] { return text.SaveToFile(GetText("protected"), TEXT_UTF8); }));
    EXPECT_EQ(Read("protected"), "old");
    Write("band", "old");
    // The other user may write here through the shared group alone. A newly made file would
    // normally get OTHER_GROUP, so a save that replaces the file has to pass the old group on.
    SetOwner("band", 0, SHARED_GROUP, 0664);
    EXPECT_TRUE(RunAsOther([&] { return text.SaveToFile(GetText("band"), TEXT_UTF8); }));
    EXPECT_EQ(Read("band"), "new");
    EXPECT_EQ(GetStatus("band").st_gid, SHARED_GROUP);

    Write("source/tool", "");
    // On the way to the other file system and back the tool is copied and then belongs to the
    // other user. Its set-id bits would now stand for a different identity, so 06755 must shrink
    // to 0755.
    SetOwner("source/tool", 0, 0, 06755);
    SetOwner("source", OTHER_USER, OTHER_GROUP, 0755);
    EXPECT_TRUE(RunAsOther(
        [&]
        {
            return KxFileSystem::MoveDirectory(GetText("source"), GetText("target"), true) &&
                   KxFileSystem::MoveFile(GetText("target/tool"), ToText(other)) &&
                   KxFileSystem::MoveFile(ToText(other), GetText("tool"));
        }));
    EXPECT_EQ(GetStatus("tool").st_uid, OTHER_USER);
    EXPECT_EQ(GetStatus("tool").st_mode & 07777, 0755u);

    // What may not leave its folder is not copied either.
    Write("closed/file", "");
    fs::create_directory(GetPath("closed/folder"));
    SetOwner("closed/folder", OTHER_USER, OTHER_GROUP, 0755);
    for (const char* pName : {"closed/file", "closed/folder"})
    {
        // Reaching the other file system takes a copy first, and only the deletion afterwards
        // would fail. The last check looks for such a copy left behind.
        EXPECT_FALSE(RunAsOther([&] { return KxFileSystem::MoveFile(GetText(pName), ToText(other)); }));
        EXPECT_TRUE(Exists(pName));
        EXPECT_FALSE(fs::exists(other));
    }
}

TEST_F(CopyMoveTest, AFolderIsWholeOnTheOtherDisk)
{
    const std::string other = GetOtherFileSystem();
    if (other.empty())
        GTEST_SKIP() << "needs a second file system";
    // The target gets a parent folder of its own, so that leftovers under whatever name are seen
    // there.
    fs::create_directory(other);
    const KxString target = ToText(other + "/album");
    Write("album/CD 1/song", "1");
    fs::create_directory(GetPath("album/closed"));
    Write("album/.cover", "2");
    fs::create_hard_link(GetPath("album/.cover"), GetPath("album/cover"));
    fs::create_symlink("missing", GetPath("album/link"));
    mkfifo(GetPath("album/pipe").c_str(), 0640);
    chmod(GetPath("album/closed").c_str(), 0555);
    const std::vector<std::string> names = List("album");

    // A disk that is full on the way leaves everything where it was.
    Write("album/long", std::string(20000, 'x'));
    EXPECT_TRUE(RunInChild(
        [&]
        {
            // Files may grow to 10000 bytes, so the write of the 20000 in album/long fails on the
            // way. By default SIGXFSZ would end the process; ignored, it lets the write return an
            // error.
            const rlimit limit{10000, 10000};
            signal(SIGXFSZ, SIG_IGN);
            setrlimit(RLIMIT_FSIZE, &limit);
            return !KxFileSystem::MoveFile(GetText("album"), target);
        }));
    EXPECT_EQ(Read("album/long").size(), 20000u);
    EXPECT_TRUE(fs::is_empty(other));
    fs::remove(GetPath("album/long"));

    EXPECT_TRUE(KxFileSystem::MoveFile(GetText("album"), target));
    EXPECT_FALSE(Exists("album"));
    // The path still names the folder, but rename() refuses a last part that is a dot.
    EXPECT_TRUE(KxFileSystem::MoveFile(target + L"/.", GetText("back")));
    EXPECT_TRUE(fs::remove(other));   // which is empty again
    EXPECT_EQ(List("back"), names);
    EXPECT_EQ(Read("back/CD 1/song") + Read("back/.cover"), "12");
    EXPECT_EQ(GetStatus("back/closed").st_mode & 07777, 0555u);
    EXPECT_EQ(GetStatus("back/pipe").st_mode, S_IFIFO | 0640u);
    // One inode for both names means that the pair came back as one file and not as two copies.
    EXPECT_EQ(GetStatus("back/.cover").st_ino, GetStatus("back/cover").st_ino);
    EXPECT_EQ(fs::read_symlink(GetPath("back/link")), "missing");
}

// Somebody who may write to a folder gives its entries' names to a link, again and again, while we move out of it or
// into it.
TEST_F(CopyMoveTest, LinksThatOthersPutInPlaceLeadNowhere)
{
    const std::string other = GetOtherFileSystem();
    if (other.empty())
        GTEST_SKIP() << "needs a second file system";
    const std::string names[] = {"1", "2", "3", "4", "5", "6"};
    for (const std::string& name : names)
        Write("private/" + name, "private");
    // Runs one race: a child keeps swapping names in the parent folder of the target (bInto) or of
    // the source, while the move runs here. Its result is ignored, since it depends on timing;
    // what counts is that the private files stay as they are.
    const auto moveOnce = [&](bool bInto, bool (*pMove)(const KxString&, const KxString&))
    {
        for (const std::string& name : names)
            Write("theirs/album/" + name, "theirs.");
        fs::create_directories(other + "/theirs");
        const std::string folder = bInto ? other + "/theirs" : GetPath("theirs");
        fs::create_directory_symlink(GetPath("private"), folder + "/link");
        const pid_t nOther = fork();
        // In the child nOther stays 0, so only SIGKILL ends this loop. RENAME_EXCHANGE swaps both
        // names in one step: "album" is now the real folder, now the link to private, where files
        // with the same names 1 to 6 wait.
        while (nOther == 0)
            for (const auto& entry : fs::directory_iterator(folder))
                renameat2(AT_FDCWD, entry.path().c_str(), AT_FDCWD, (folder + "/link").c_str(), RENAME_EXCHANGE);
        pMove(GetText("theirs/album"), ToText(other + "/theirs/album"));
        kill(nOther, SIGKILL);
        // The child has to be gone before the folders are removed, or it would go on renaming in
        // them.
        waitpid(nOther, nullptr, 0);
        fs::remove_all(GetPath("theirs"));
        fs::remove_all(other);
    };
    for (int n = 0; n < 100; n++)
    {
        moveOnce(n % 2 == 0, [](const KxString& from, const KxString& to) { return KxFileSystem::MoveFile(from, to); });
        moveOnce(false,
                 [](const KxString& from, const KxString& to) { return KxFileSystem::MoveDirectory(from, to, true); });
        for (const std::string& name : names)
            ASSERT_EQ(Read("private/" + name), "private") << n;
    }
}

TEST_F(CopyMoveTest, HolesTakeNoRoom)
{
    constexpr off_t SIZE = 1 << 20;
    Write("disk", "begin");
    // Opening for reading too keeps "begin", which a stream opened for output alone would cut off.
    // The file then has data at 0 and at 512 KiB, and the resize adds another hole up to 1 MiB.
    std::fstream(GetPath("disk"), std::ios::in | std::ios::out).seekp(SIZE / 2) << "middle";
    fs::resize_file(GetPath("disk"), SIZE);
    // st_blocks counts units of 512 bytes. If the source itself takes more than half of its
    // length, this disk has stored the holes and the copy would prove nothing.
    if (GetStatus("disk").st_blocks * 512 > SIZE / 2)
        GTEST_SKIP() << "needs a disk that has holes";
    EXPECT_TRUE(KxFileSystem::CopyFile(GetText("disk"), GetText("copy"), true));
    EXPECT_LT(GetStatus("copy").st_blocks * 512, SIZE / 2);
    EXPECT_TRUE(Read("copy") == Read("disk"));
}

TEST_F(CopyMoveTest, SavesWhereNoNewFileCanTakeTheName)
{
    const KxString text = L"new";
    fs::create_symlink("folder/missing", GetPath("link"));
    fs::create_directory(GetPath("folder"));
    // A new file renamed onto "link" would replace the link. The text has to go to the place that
    // it names, though nothing exists there yet.
    EXPECT_TRUE(text.SaveToFile(GetText("link"), TEXT_UTF8));
    EXPECT_TRUE(fs::is_symlink(GetPath("link")));
    EXPECT_EQ(Read("folder/missing"), "new");
    fs::create_symlink("loop", GetPath("loop"));
    EXPECT_FALSE(text.SaveToFile(GetText("loop"), TEXT_UTF8));

    if (geteuid() != 0)
        GTEST_SKIP() << "only the administrator can mount";
    Write("closed/file", "old and longer");
    // The user may write to the file but not create anything beside it, so it has to be written in
    // place. Without cutting off the old text the result would be "new and longer".
    SetOwner("closed/file", OTHER_USER, OTHER_GROUP, 0644);
    EXPECT_TRUE(RunAsOther([&] { return text.SaveToFile(GetText("closed/file"), TEXT_UTF8); }));
    EXPECT_EQ(Read("closed/file"), "new");
    Write("shown", "old and longer");
    Write("mounted", "");
    const auto mountFile = [this]
    {
        // The order keeps the mount inside the child: first a mount table of its own, then no
        // propagation to the system's, and only then the mount. It vanishes when the child ends.
        return unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
               mount(GetPath("shown").c_str(), GetPath("mounted").c_str(), nullptr, MS_BIND, nullptr) == 0;
    };
    if (!RunInChild(mountFile))
        GTEST_SKIP() << "this system allows no mounts";
    // The probe's mount ended with its process, so this child mounts again. A mount point cannot
    // be replaced by a rename, so the text must be written through it and is then found in
    // "shown".
    EXPECT_TRUE(RunInChild([&] { return mountFile() && text.SaveToFile(GetText("mounted"), TEXT_UTF8); }));
    EXPECT_EQ(Read("shown"), "new");
    EXPECT_EQ(List("."), (std::vector<std::string>{"closed", "closed/file", "folder", "folder/missing", "link", "loop",
                                                   "mounted", "shown"}));
}

TEST_F(CopyMoveTest, LongNamesBecomeUnique)
{
    // 120 + 2 + 128 + 5 bytes make 255, the usual limit for a name. Room for a number has to come
    // from the middle, where \xC3\xA9 is one character of two bytes that a cut must not split.
    const std::string longest = std::string(120, 'x') + std::string("\xC3\xA9") + std::string(128, 'y') + ".flac";
    ASSERT_EQ(longest.size(), 255u);
    Write(longest, "");
    // Eleven names that must all differ take a counter that starts at 1 to two digits, and " (10)"
    // needs one byte more than " (9)".
    for (int n = 0; n < 11; n++)
    {
        KxString name = GetText(longest);
        KxFileSystem::MakeFilenameUnique(name);
        EXPECT_TRUE(KxFileSystem::CopyFile(GetText(longest), name, true)) << n;
        EXPECT_TRUE(name.EndsWith(L").flac", false));

        KxString folder = GetText(longest + "/");
        KxFileSystem::MakeDirectoryNameUnique(folder);
        EXPECT_TRUE(KxFileSystem::CreateDirectory(folder)) << n;
        EXPECT_TRUE(folder.EndsWith(L")/", false));
    }
}
