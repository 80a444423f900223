/*
 * Runs CFileLoader against a ReaderServer and against files in the fixture's folder. Load fetches
 * into memory and turns a failure into the text "failed", while Download writes to a file and
 * leaves the name that was used in m_target. What a request sent is checked through echoed answers
 * or through lines read from the server. Settings stay in the loader from one call to the next, so
 * many tests put them back or build on what the previous step left, and the order of their steps
 * matters. The thread tests use a second fixture that also waits for threads to end.
 */
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/formats/CContentDecoder.h"
#include "KxCoreLib/formats/CFileLoaderThread.h"
#include "KxCoreLib/formats/CPostData.h"
#include "KxCoreLib/formats/KxQueryMap.h"
#include "tests/ReaderServer.h"
#include "tests/files/FileFixture.h"

#include <chrono>
#include <filesystem>
#include <sys/xattr.h>
#include <thread>

namespace
{
class LoaderTest : public FileFixture
{
protected:
    KxFilename GetURL(const wchar_t* pPath) const { return KxFilename(m_server.GetURL(pPath).c_str()); }
    static std::string ToBytes(const KxBuffer& buffer)
    {
        // The size is passed along because the content may hold zero bytes, at which a plain C
        // string would end.
        return std::string(reinterpret_cast<const char*>(buffer.GetData()), size_t(buffer.GetSize()));
    }
    // A failed load gives the word "failed", so one comparison checks both the result and the
    // bytes. An empty page gives "", which stays distinct from a failure.
    std::string Load(const KxFilename& name)
    {
        KxBuffer buffer;
        return m_loader.LoadToBuffer(name, buffer) ? ToBytes(buffer) : "failed";
    }
    // The loader gets m_target by reference and may change it. Afterwards it names the file really
    // written, which can differ from the one asked for with DOWNLOAD_UNIQUE, and it is empty after
    // a download that left nothing.
    bool Download(const wchar_t* pPath, const std::string& file, int nMode)
    {
        m_target = KxFilename(GetText(file));
        return m_loader.LoadToFile(GetURL(pPath), m_target, nMode);
    }

    // Declared before the loader and therefore destroyed after it, so the loader never outlives
    // the server it talks to.
    ReaderServer m_server;
    const std::string m_content = ReaderServer::GetContent();
    CFileLoader m_loader;
    KxFilename m_target;
};
// Waits for the threads to go: libcrypto gives back what it keeps for one last of all, and a program that ends before
// seems to have lost it.
class LoaderThreadsTest : public LoaderTest
{
protected:
    LoaderThreadsTest()
    {
        std::thread([] {}).join();   // ThreadSanitizer starts one of its own with the first, and keeps it
        // The base class is complete by now, so threads that its members have started belong to
        // this count and are not waited for.
        m_nThreads = CountThreads();
    }
    ~LoaderThreadsTest() override
    {
        // The limit keeps a thread that never ends from hanging the whole run. When it passes, the
        // destructor goes on without reporting anything.
        const auto until = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (CountThreads() > m_nThreads && std::chrono::steady_clock::now() < until)
            std::this_thread::yield();
    }

private:
    static ptrdiff_t CountThreads()
    {
        // Linux lists one entry for each thread of the process in this folder, and the empty
        // braces stand for the end iterator.
        return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
    }

    ptrdiff_t m_nThreads = 0;
};

// Takes the callbacks of both the loader and the loader thread, and keeps the last value of each
// for the test to look at.
class Listener : public ILoadProgressCallback, public ILoaderThreadCallback
{
public:
    // With the defaults this never cancels, since a finished load reports 1 and the limit is 2.
    // The progress starts at -1, so a limit of 0 cancels a fresh listener only after its first
    // report.
    bool IsCancelRequested() override { return m_fProgress >= m_fCancelAt; }
    void SetProgress(float fFraction) override { m_fProgress = fFraction; }
    void OnLoaderThreadDone(CFileLoaderThread* pThread) override { m_downloaded = pThread->GetDownloadedFile(); }

    float m_fProgress = -1;
    float m_fCancelAt = 2;
    KxFilename m_downloaded;
};
}   // namespace

TEST_F(LoaderTest, LoadsFilesAndAddresses)
{
    Write("some file.bin", m_content);
    const KxFilename file(GetText("some file.bin"));
    const KxFilename url = GetURL(L"whole");
    for (const bool bReader : {true, false})
    {
        m_loader.SetAlwaysUseReader(bReader);
        for (const KxFilename* pName : {&file, &url})
        {
            // Only the local file is loaded without the reader. Addresses are tried with it alone.
            if (pName == &url && !bReader)
                continue;
            // -1 lifts the limit. With a limit, the second argument decides what happens to longer
            // content: false cuts it off, true makes the load fail.
            m_loader.SetMaximumSize(-1, false);
            EXPECT_EQ(Load(*pName), m_content);
            m_loader.SetMaximumSize(1000, false);
            EXPECT_EQ(Load(*pName), m_content.substr(0, 1000));
            m_loader.SetMaximumSize(1000, true);
            EXPECT_EQ(Load(*pName), "failed");
            // The limit counts from the start offset, so 300 and 10 give the bytes 300 to 309.
            m_loader.SetMaximumSize(10, false);
            m_loader.SetStartOffset(300);
            EXPECT_EQ(Load(*pName), m_content.substr(300, 10));
            // The offset would otherwise still apply to the next name and shift the comparisons
            // from the beginning.
            m_loader.SetStartOffset(0);
        }
    }
    m_loader.SetAlwaysUseReader(true);
    // The limit of 10 from the loop is still set, which cuts the 11 bytes of "firstsecond" to
    // "firstsecon".
    EXPECT_EQ(Load(GetURL(L"chunked")), "firstsecon");
    EXPECT_EQ(Load(KxFilename(GetText("missing"))), "failed");
    m_loader.SetAllowInternet(false);
    EXPECT_EQ(Load(GetURL(L"chunked")), "failed");
}

TEST_F(LoaderTest, TellsWhatBrokeOff)
{
    EXPECT_EQ(Load(GetURL(L"chunked")), "firstsecond");
    EXPECT_EQ(Load(GetURL(L"cut")), "failed");
    EXPECT_EQ(Load(GetURL(L"cutchunked")), "failed");
    // This number is just below the largest signed 64-bit value, 9223372036854775807. The load has
    // to report a failure and not end the program.
    EXPECT_EQ(Load(GetURL(L"cut/9000000000000000000")), "failed");
    EXPECT_EQ(Load(GetURL(L"status/404")), "failed");
    // The status stays readable after the load has failed, and so do the headers below, whose
    // names are found in any case.
    EXPECT_TRUE(m_loader.GetStatusCode() == L"404");
    EXPECT_EQ(Load(GetURL(L"gzip")), m_content);
    EXPECT_EQ(Load(GetURL(L"gzip/5000")), "failed");
    EXPECT_TRUE(m_loader.GetResponseHeader(L"CONTENT-length") == L"5000");
}

TEST_F(LoaderTest, DownloadsIntoFiles)
{
    // The obvious name for a temporary file is taken already. The download must neither use nor
    // remove that file.
    Write("new.bin.tmp", "somebody's file");
    EXPECT_TRUE(Download(L"gzip", "new.bin", CFileLoader::DOWNLOAD_UNIQUE));
    EXPECT_EQ(Read("new.bin"), m_content);
    EXPECT_EQ(Read("new.bin.tmp"), "somebody's file");
    // new.bin exists now, so DOWNLOAD_UNIQUE leaves it alone and picks another name, which the
    // test can learn only from m_target.
    EXPECT_TRUE(Download(L"chunked", "new.bin", CFileLoader::DOWNLOAD_UNIQUE));
    EXPECT_EQ(Read("new.bin"), m_content);
    EXPECT_EQ(ReadFile(KxNativePath(m_target.GetFilename()).GetBytes()), "firstsecond");

    // Without the keeping mode a broken download removes the file it has created and empties the
    // target name.
    EXPECT_FALSE(Download(L"cut", "half.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(m_target.IsEmpty());
    EXPECT_FALSE(Exists("half.bin"));
    // The link points to a file that does not exist. After the broken download none of the
    // received bytes may be readable through it.
    std::filesystem::create_symlink("elsewhere.bin", GetPath("link.bin"));
    EXPECT_FALSE(Download(L"cut", "link.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_EQ(Read("link.bin"), "");
    // An error page is no part of the file, so nothing is stored here even in the mode that keeps
    // pieces.
    EXPECT_FALSE(Download(L"status/404", "half.bin", CFileLoader::DOWNLOAD_RESUME_AND_KEEP));
    EXPECT_FALSE(Exists("half.bin"));
    // This keeps the 500 bytes that arrived before the break, and the next download starts from
    // them.
    EXPECT_FALSE(Download(L"cut", "half.bin", CFileLoader::DOWNLOAD_RESUME_AND_KEEP));
    EXPECT_EQ(Read("half.bin"), m_content.substr(0, 500));
    // The server that goes on, the one that starts over, and a local source.
    EXPECT_TRUE(Download(L"file", "half.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_EQ(Read("half.bin"), m_content);
    Write("half.bin", m_content.substr(0, 500));
    EXPECT_TRUE(Download(L"whole", "half.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_EQ(Read("half.bin"), m_content);
    Write("source.bin", m_content);
    Write("half.bin", m_content.substr(0, 500));
    // Download builds an address of the server from its path, so a local source has to set the
    // target and call the loader directly.
    m_target = KxFilename(GetText("half.bin"));
    EXPECT_TRUE(m_loader.LoadToFile(KxFilename(GetText("source.bin")), m_target, CFileLoader::DOWNLOAD_RESUME));
    EXPECT_EQ(Read("half.bin"), m_content);
}

TEST_F(LoaderTest, NobodyLeadsANewFileElsewhere)
{
    Write("private", "secret");
    for (const int nMode : {CFileLoader::DOWNLOAD_UNIQUE, CFileLoader::DOWNLOAD_RESUME})
    {
        // The request carries the path of the target, so the server knows which file is being
        // written. The content turns up under new.bin.stolen and "private" keeps its text, so the
        // loader has to go on with the file it opened and not with whatever bears the name later.
        EXPECT_TRUE(Download((L"thief" + GetText("new.bin")).GetText(), "new.bin", nMode));
        EXPECT_EQ(Read("private"), "secret");
        EXPECT_TRUE(Read("new.bin.stolen") == m_content);
        // The second mode needs the name free again. If a link is there, remove takes the link
        // itself and not the file it points to.
        std::filesystem::remove(GetPath("new.bin"));
    }
}

TEST_F(LoaderTest, KeepsAStoredCopyUntilANewerOneIsComplete)
{
    const KxFilename stored(GetText("copy.bin"));
    Write("copy.bin", "old");
    for (const int nMode : {0, int(CFileLoader::DOWNLOAD_IF_NEWER)})
    {
        // In both modes the old copy has to survive until the new content is complete, so a broken
        // answer leaves "old" in place.
        EXPECT_FALSE(Download(L"cut", "copy.bin", nMode));
        EXPECT_EQ(Read("copy.bin"), "old");
    }

    KxDate date;
    // 784111777 seconds after the start of 1970 is 06 Nov 1994 08:49:37 GMT, the date that the
    // server reports as received below.
    DateFromTimeT(date, 784111777);
    ASSERT_TRUE(SetFileModifiedDate(stored, date));
    EXPECT_TRUE(Download(L"dated", "copy.bin", CFileLoader::DOWNLOAD_IF_NEWER));
    EXPECT_EQ(m_server.ReadLine(), "Sun, 06 Nov 1994 08:49:37 GMT");
    EXPECT_EQ(Read("copy.bin"), m_content);
    // The first download gave the file the server's date, so this request names 2023 and no longer
    // 1994. It succeeds and leaves the content alone.
    EXPECT_TRUE(Download(L"dated", "copy.bin", CFileLoader::DOWNLOAD_IF_NEWER));
    EXPECT_EQ(m_server.ReadLine(), "Tue, 06 Jun 2023 07:08:09 GMT") << "some servers know no other date";
    Write("copy.bin", "old");
    m_loader.SetAllowInternet(false);
    EXPECT_FALSE(Download(L"whole", "copy.bin", CFileLoader::DOWNLOAD_IF_NEWER)) << "the last answer says nothing now";
    m_loader.SetAllowInternet(true);
    EXPECT_TRUE(Download(L"whole", "copy.bin", CFileLoader::DOWNLOAD_IF_NEWER));
    EXPECT_EQ(Read("copy.bin"), m_content);
    // Only copy.bin may be left: neither the broken downloads nor the finished ones leave a
    // temporary file behind.
    int nFiles = 0;
    for (const auto& entry : std::filesystem::directory_iterator(GetPath("")))
        nFiles += entry.is_regular_file();
    EXPECT_EQ(nFiles, 1);
}

// Also when it comes compressed, which servers decide.
TEST_F(LoaderTest, KeepsTheRightsAndLabelsOfWhatItReplaces)
{
    const std::string path = GetPath("copy.bin");
    for (const int nMode : {0, int(CFileLoader::DOWNLOAD_IF_NEWER)})
    {
        // The rights are set outright because the umask may take some away when a file is created.
        chmod(Write("copy.bin", "old").c_str(), 0640);
        // Not every file system takes user attributes. The result is kept so that the check below
        // expects the label only where it could be set.
        const bool bLabels = setxattr(path.c_str(), "user.rating", "5", 1, 0) == 0;
        EXPECT_TRUE(Download(L"packed", "copy.bin", nMode));
        EXPECT_EQ(Read("copy.bin"), m_content);
        struct stat status;
        ASSERT_EQ(stat(path.c_str(), &status), 0);
        // The mask drops the file type, which st_mode holds together with the rights.
        EXPECT_EQ(status.st_mode & 07777, 0640u);
        // 1686035289 is 06 Jun 2023 07:08:09 GMT, the date the test above sees in its second
        // request.
        EXPECT_EQ(status.st_mtime, 1686035289) << "the server's date";
        // A size of 0 asks only for the length of the value, which is 1 for "5". Without the
        // attribute the call gives -1.
        EXPECT_EQ(getxattr(path.c_str(), "user.rating", nullptr, 0), bLabels ? 1 : -1);
    }
}

TEST_F(LoaderTest, DecodesWhereTheFolderTakesNoNewFile)
{
    // Only root can switch to another user below and create files that this user may write in a
    // folder that it may not.
    if (geteuid() != 0)
        GTEST_SKIP() << "needs the administrator";
    std::filesystem::create_directory(GetPath("temporary"));
    std::filesystem::permissions(GetPath("temporary"), std::filesystem::perms::all);
    // The other user must be able to pass through this folder. The rights 0755 allow that but no
    // new files, while closed/file itself can be written by everybody.
    std::filesystem::permissions(GetPath(""), std::filesystem::perms(0755));
    std::filesystem::permissions(Write("closed/file", "old"), std::filesystem::perms(0666));
    EXPECT_EQ(Load(GetURL(L"packed")), m_content);   // loads the reader, which may lie where only root gets
    // seteuid and setenv change the whole process, so they happen in a child, and the test itself
    // goes on as root with its old environment.
    EXPECT_TRUE(RunInChild(
        [&]
        {
            // The folder of the target takes no new file, so the temporary one needs a place where
            // this user may write. It has to be gone at the end.
            setenv("TMPDIR", GetPath("temporary").c_str(), 1);
            return seteuid(65534) == 0 && Download(L"packed", "closed/file", 0);
        }));
    EXPECT_TRUE(Read("closed/file") == m_content);
    EXPECT_TRUE(List("temporary").empty());
}

TEST_F(LoaderTest, LoadsAPartOfWhatCouldComeCompressed)
{
    // Limit and offset count decoded bytes, whether or not the answer came compressed: with an
    // offset of 300 the bytes 300 to 1299 are expected.
    m_loader.SetMaximumSize(1000, false);
    EXPECT_EQ(Load(GetURL(L"gzip")), m_content.substr(0, 1000));
    EXPECT_EQ(Load(GetURL(L"packed")), m_content.substr(0, 1000));
    m_loader.SetMaximumSize(100000, true);
    EXPECT_EQ(Load(GetURL(L"packed")), "failed") << "small as it came, but not what it holds";
    m_loader.SetMaximumSize(1000, false);
    m_loader.SetStartOffset(300);
    EXPECT_EQ(Load(GetURL(L"gzip")), m_content.substr(300, 1000));
    m_loader.SetStartOffset(0);
    m_loader.SetMaximumSize(-1, false);
    // With limit and offset back at their defaults, a content check has to leave the decoded
    // content whole.
    m_loader.SetContentCheck(100, true, L"#*18?FMT[bipw~", nullptr, 0);
    EXPECT_EQ(Load(GetURL(L"gzip")), m_content);
}

TEST_F(LoaderTest, GoesOnOnlyWithTheSameResource)
{
    // The x bytes never come from the server, so they show what the loader did: if it went on,
    // they are still in front, and if it started over, they are gone.
    const std::string part = m_content.substr(0, 500), other(500, 'x'), whole(m_content.size(), 'x');
    const struct
    {
        const wchar_t* pPath;
        // The reference is bound to one of the three strings above, which outlive the table. The
        // expected text is held by value because several rows build it on the spot.
        const std::string& stored;
        const std::string expected;
    } aCases[] = {
        {L"rest/told", other, other + m_content.substr(500)},
        {L"rest/changed", other, m_content},
        {L"rest/whole", part, m_content},
        {L"rest/silent", part, m_content},
        {L"rest/silent", whole, whole},   // complete as far as anybody can tell
        {L"rest/silent/busy", whole, whole},
        {L"packed", part, m_content},
        {L"pieces/known", other, other + m_content.substr(500)},
        {L"pieces/unknown", other, other + m_content.substr(500)},
    };
    for (const auto& test : aCases)
    {
        Write("part.bin", test.stored);
        EXPECT_TRUE(Download(test.pPath, "part.bin", CFileLoader::DOWNLOAD_RESUME)) << test.pPath;
        EXPECT_TRUE(Read("part.bin") == test.expected) << test.pPath << " " << test.stored.size();
    }
}

// Some put an old version back in its place.
TEST_F(LoaderTest, StartsOverWithAnOlderResource)
{
    Write("part.bin", std::string(500, 'x'));
    KxDate date;
    // 1700000000 lies in November 2023. The part is therefore dated later than the resource, and
    // none of its x bytes may be left.
    DateFromTimeT(date, 1700000000);
    ASSERT_TRUE(SetFileModifiedDate(KxFilename(GetText("part.bin")), date));
    EXPECT_TRUE(Download(L"rest/told", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(Read("part.bin") == m_content);
}

TEST_F(LoaderTest, GoesOnOnlyWithTheSameVersionWhereNoDateIsTold)
{
    // _exit ends the child at the first progress report without running destructors. What the
    // later downloads find is only what the loader had put on disk by then, and the exit code 0
    // counts as success for RunInChild.
    struct : Listener
    {
        void SetProgress(float) override { _exit(0); }   // the program is killed
    } listener;
    EXPECT_EQ(Load(GetURL(L"whole")), m_content);   // loads the reader
    EXPECT_TRUE(RunInChild(
        [&]
        {
            m_loader.SetProgressCallback(&listener);
            return !Download(L"rest/version1", "part.bin", CFileLoader::DOWNLOAD_RESUME_AND_KEEP);
        }));
    // How much had arrived when the child ended is not fixed, so the test measures it instead of
    // assuming a size.
    const size_t nPart = Read("part.bin").size();
    const std::string other(nPart, 'x'), whole(m_content.size(), 'x');
    ASSERT_GT(nPart, 0u);
    // Replacing the content keeps what the loader remembers about the version. The x bytes then
    // show whether the next download joined the rest to them.
    Write("part.bin", other);
    EXPECT_TRUE(Download(L"rest/version1", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(Read("part.bin") == other + m_content.substr(nPart));
    Write("part.bin", whole);
    EXPECT_TRUE(Download(L"rest/version1", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(Read("part.bin") == whole) << "complete already";
    EXPECT_TRUE(Download(L"rest/version2", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(Read("part.bin") == m_content) << "another version of the same length";
    // Makes version1 the remembered one again, so that version2 below meets a part of another
    // version.
    EXPECT_TRUE(Download(L"rest/version1", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    Write("part.bin", other);
    EXPECT_TRUE(Download(L"rest/version2", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(Read("part.bin") == m_content);
    Write("part.bin", other);
    EXPECT_TRUE(Download(L"rest/dated", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(Read("part.bin") == m_content) << "another version, though older than the part";
    // No version is told here, so this download has to drop the remembered one. After that a file
    // of full length counts as complete, and its x bytes stay.
    EXPECT_TRUE(Download(L"rest/silent/untold", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    Write("part.bin", whole);
    EXPECT_TRUE(Download(L"rest/silent/untold", "part.bin", CFileLoader::DOWNLOAD_RESUME));
    EXPECT_TRUE(Read("part.bin") == whole) << "the name of an earlier version counts no more";
}

TEST_F(LoaderTest, JoinsNoPiecesOfDifferentResources)
{
    for (const wchar_t* pPath : {L"pieces/changed", L"pieces/nothing"})
    {
        Write("part.bin", m_content.substr(0, 500));
        EXPECT_FALSE(Download(pPath, "part.bin", CFileLoader::DOWNLOAD_RESUME)) << pPath;
        // 500 bytes were there and 200000 fitting ones were added. The piece that does not fit is
        // left out, and the joined part stays although the download fails.
        EXPECT_TRUE(Read("part.bin") == m_content.substr(0, 200500)) << pPath;
    }
}

TEST_F(LoaderTest, DecodesAFileInPlace)
{
    const std::string path = Write("list.gz", m_content);
    // gzip writes to a second file that is then moved over the first, because redirecting into its
    // own input would empty that before it is read.
    ASSERT_EQ(
        std::system(("gzip -c '" + path + "' >'" + path + ".new' && mv '" + path + ".new' '" + path + "'").c_str()), 0);
    const std::string packed = Read("list.gz");
    CContentDecoder decoder;
    KxString target;
    EXPECT_TRUE(decoder.DecodeFile(GetText("list.gz"), target, nullptr));
    EXPECT_EQ(target, GetText("list.gz"));
    EXPECT_TRUE(Read("list.gz") == m_content);
    // Half a compressed stream begins well and breaks off later, so the decoder may replace the
    // file only after reaching the end.
    Write("list.gz", packed.substr(0, packed.size() / 2));
    EXPECT_FALSE(decoder.DecodeFile(GetText("list.gz"), target, nullptr));
    EXPECT_EQ(Read("list.gz").size(), packed.size() / 2) << "damaged content stays as it is";
}

TEST_F(LoaderTest, LoadsPagesThatHoldNothing)
{
    // Zero bytes after decoding are a success and not a failure, both in memory and in a file.
    EXPECT_EQ(Load(GetURL(L"packednothing")), "");
    EXPECT_TRUE(Download(L"packednothing", "empty.bin", CFileLoader::DOWNLOAD_UNIQUE));
    EXPECT_EQ(Read("empty.bin"), "");
}

// A later attempt goes on with the bytes that are there.
TEST_F(LoaderTest, LeavesNoCompressedPiecesInFiles)
{
    // Compressed bytes left in half.bin would get the plain rest appended by the next download,
    // and the comparison at the end would fail.
    EXPECT_FALSE(Download(L"packed/5000", "half.bin", CFileLoader::DOWNLOAD_RESUME_AND_KEEP));
    EXPECT_TRUE(Download(L"file", "half.bin", CFileLoader::DOWNLOAD_RESUME_AND_KEEP));
    EXPECT_EQ(Read("half.bin"), m_content);
}

TEST_F(LoaderTest, StartsOverWithAFileThatIsTooLong)
{
    Write("source.bin", m_content);
    for (const KxFilename& source : {KxFilename(GetText("source.bin")), GetURL(L"file")})
    {
        // The file is four bytes longer than its source, so there is no rest to go on with, either
        // locally or from the server.
        Write("long.bin", m_content + "more");
        m_target = KxFilename(GetText("long.bin"));
        EXPECT_TRUE(m_loader.LoadToFile(source, m_target, CFileLoader::DOWNLOAD_RESUME));
        EXPECT_EQ(Read("long.bin"), m_content);
    }
}

TEST_F(LoaderTest, ChecksShortAnswersOfUntoldLength)
{
    // The answer has 11 bytes, fewer than the 100 given here. It passes when it contains the text
    // and fails when it does not.
    m_loader.SetContentCheck(100, true, L"second", nullptr, 0);
    EXPECT_EQ(Load(GetURL(L"chunked")), "firstsecond");
    m_loader.SetContentCheck(100, true, L"third", nullptr, 0);
    EXPECT_EQ(Load(GetURL(L"chunked")), "failed");
}

TEST_F(LoaderTest, TellsHowFarItIs)
{
    Listener listener;
    m_loader.SetProgressCallback(&listener);
    EXPECT_EQ(Load(GetURL(L"whole")), m_content);
    EXPECT_EQ(listener.m_fProgress, 1);
    // The listener still holds the 1 of the load before, so this load is cancelled the first time
    // it asks.
    listener.m_fCancelAt = 0;
    EXPECT_EQ(Load(GetURL(L"whole")), "failed");

    // The listener is a local object and the loader belongs to the fixture, so the pointer has to
    // be cleared before the test ends.
    m_loader.SetProgressCallback(nullptr);
    m_loader.SetWaitMessage(true, 0, true, L"page", false, L"Working...");
    testing::internal::CaptureStderr();
    EXPECT_EQ(Load(GetURL(L"chunked")), "firstsecond");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Downloading 'page'  (11 bytes)\n");
}

TEST_F(LoaderTest, SendsRequests)
{
    // The line break must not start a header of its own. It is dropped, and both halves stay in
    // one value.
    m_loader.AddHeader(L"X-Odd", L"a|b\r\nX-Evil: 1");
    std::string answer = Load(GetURL(L"echo"));
    EXPECT_NE(answer.find("GET /echo"), answer.npos);
    EXPECT_NE(answer.find("X-Odd: a|bX-Evil: 1\n"), answer.npos) << answer;

    m_loader.SetPostJSON(L"{\"\x00E9\"}");
    answer = Load(GetURL(L"echo"));
    EXPECT_EQ(answer.substr(0, 10), "POST /echo");
    EXPECT_NE(answer.find("application/json; charset=UTF-8"), answer.npos);
    // The last 8 bytes are the two line feeds before the body and its 6 bytes, as \x00E9 takes two
    // in UTF-8.
    EXPECT_EQ(answer.substr(answer.size() - 8), "\n\n{\"\xC3\xA9\"}" + std::string());
    EXPECT_EQ(Load(GetURL(L"echo")).substr(0, 9), "GET /echo") << "the request is spent";

    KxQueryMap fields;
    // Names and values are sent as UTF-8 with percent signs: the space becomes %20 and not a plus,
    // and \x00E4 becomes %C3%A4.
    fields.SetString(L"b c", L"\x00E4/&");
    m_loader.SetPostForm(fields);
    answer = Load(GetURL(L"echo"));
    EXPECT_EQ(answer.substr(answer.find("\n\n") + 2), "b%20c=%C3%A4%2F%26");
}

// Another program must read exactly the parts that were put in.
TEST_F(LoaderTest, SendsFormsThatOthersRead)
{
    // The quote and line break in the name could end its header early, and the text looks like the
    // start of a boundary line.
    Write("a\"b\r\nX: y.txt", "the \r\n--file");
    CPostData body(true);
    body.AddField(L"na\"me", L"v\x00E4lue\r\n");
    ASSERT_TRUE(body.AddFile(L"upload", GetText("a\"b\r\nX: y.txt")));
    const KxString answer = body.PostAndRead(m_server.GetURL(L"form").c_str(), 5000, false);
    // In names the quote, CR and LF arrive as %22, %0D and %0A, while values and file content
    // arrive unchanged.
    EXPECT_TRUE(answer == L"['na%22me', None, 'v\x00E4lue\\r\\n']\n"
                          L"['upload', 'a%22b%0D%0AX: y.txt', 'the \\r\\n--file']\n")
        << testing::PrintToString(answer);
}

TEST_F(LoaderTest, KeepsQueriesInOrder)
{
    KxQueryMap query(L"page?x=1&y=a+b&z&X=2", true, true);
    EXPECT_EQ(query.GetCount(), 4);
    // Each of the four entries keeps its place and spelling, but x and X share one value, so both
    // show the later 2. A name without a value reads as 1.
    EXPECT_TRUE(query.BuildQueryString(true) == L"x=2&y=a%20b&z=1&X=2");
    // Removes both spellings, x and X.
    query.Remove(L"x");
    query.SetString(L"q&a", L"");
    EXPECT_TRUE(query.BuildQueryString(true) == L"y=a%20b&z=1&q%26a=");
    query.SetString(L"Q&A", L"2");
    EXPECT_TRUE(query.BuildQueryString(false) == L"y=a b&z=1&q&a=2") << "a name without a value has its place already";
    query.ParseCookies(L" sid=ab%3D ; theme=dark;flag");
    EXPECT_TRUE(query.GetString(L"SID") == L"ab=");
    KxString url(L"page?x=1#top");
    // The new value has to go before the fragment, or it would become part of "#top".
    KxQueryMap::SetQueryValue(url, L"y", L"a b");
    EXPECT_TRUE(url == L"page?x=1&y=a%20b#top");
    EXPECT_TRUE(KxQueryMap::GetQueryValue(L"colour=#fff", L"colour", L"none", false) == L"#fff") << "no address";
    // As an address this text has no question mark and therefore no query, so the default is
    // returned.
    EXPECT_TRUE(KxQueryMap::GetQueryValue(L"x=1", L"x", L"none", true) == L"none");
}

TEST_F(LoaderThreadsTest, TellTheMainThread)
{
    Listener listener;
    CFileLoaderThread thread(GetURL(L"whole"), &listener, true);
    thread.WaitUntilFinished();
    // The listener is looked at only after the thread has finished and its messages to the main
    // thread have been delivered.
    thread.FlushMainThreadMessages();
    EXPECT_EQ(ReadFile(KxNativePath(listener.m_downloaded.GetFilename()).GetBytes()), m_content);
    // The downloaded file outlasts the work of the thread, and removing it is left to the
    // receiver.
    EXPECT_TRUE(KxFileSystem::DeleteFile(listener.m_downloaded.GetFilename()));
}

TEST_F(LoaderThreadsTest, DownloadIntoFilesOfTheirOwn)
{
    std::vector<std::thread> threads;
    for (int n = 0; n < 8; n++)
        threads.emplace_back(
            [this]
            {
                // Each thread has a loader of its own but asks for the same name, so eight
                // complete files at the end prove that no two picked the same one.
                CFileLoader loader;
                KxFilename target(GetText("new.bin"));
                EXPECT_TRUE(loader.LoadToFile(GetURL(L"file"), target, CFileLoader::DOWNLOAD_UNIQUE));
            });
    for (std::thread& thread : threads)
        thread.join();
    int nComplete = 0;
    for (const auto& entry : std::filesystem::directory_iterator(GetPath("")))
        nComplete += entry.is_regular_file() && ReadFile(entry.path()) == m_content;
    EXPECT_EQ(nComplete, 8);
}

TEST_F(LoaderThreadsTest, EndAtOnceWhenStopped)
{
    // This thread is stopped right away, perhaps before its request has gone out.
    CFileLoaderThread early(GetURL(L"silent"), nullptr, true);
    early.Stop(-1);
    CFileLoaderThread late(GetURL(L"stall"), nullptr, true);
    // Waits until the request has reached the server. Otherwise this thread could be stopped as
    // early as the first one, and the stalled answer would go untested.
    while (m_server.ReadLine() != "waiting")
        ;
    late.Stop(-1);
    EXPECT_TRUE(late.GetDownloadedFile().IsEmpty());

    std::thread canceller;
    canceller = std::thread(
        [this]
        {
            // Reading a line holds the cancellation back until the server reports something, while
            // the main thread is inside Load.
            m_server.ReadLine();
            m_loader.SetCancel(true);
        });
    EXPECT_EQ(Load(GetURL(L"stall")), "failed");
    canceller.join();
    EXPECT_EQ(Load(GetURL(L"whole")), m_content) << "a loader can be used again";
}
