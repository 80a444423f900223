/*
 * Checks how files are opened, locked, lengthened, read by lines, closed, appended to and dated,
 * with real files that the fixture writes and reads back. A record lock does not keep out its own
 * process, so another process takes the other side: CLockHolder keeps a file locked, RunInChild
 * tries to open one, and the append test forks a second writer. Both the results of the calls and
 * what is left on the disk count.
 */
#include "KxCoreLib/files/KxAppendText.h"
#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "tests/files/FileFixture.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{

class FileTest : public FileFixture
{
protected:
    static constexpr uint32_t SHARED = KxFile::SHARE_READ | KxFile::SHARE_WRITE;
};

// Another process that holds the write lock of a file as long as this object lives.
class CLockHolder
{
public:
    // The child takes the lock and reports by one byte through aReady, so the lock is held when
    // the constructor returns. Then the child waits on aEnd until the destructor closes the other
    // end.
    explicit CLockHolder(const std::string& path)
    {
        int aReady[2];
        int aEnd[2];
        EXPECT_EQ(pipe(aReady) + pipe(aEnd), 0);
        m_nProcess = fork();
        char chByte = 0;
        if (m_nProcess == 0)
        {
            // The child must give up its own copy of the writing end, or its read would never meet
            // the end of the pipe and waitpid would hang.
            close(aEnd[1]);
            // Zero start and length cover the whole file, however long it grows.
            struct flock lock = {};
            lock.l_type = F_WRLCK;
            const int nFile = open(path.c_str(), O_RDWR);
            chByte = fcntl(nFile, F_SETLK, &lock) == 0;
            if (write(aReady[1], &chByte, 1) == 1 && read(aEnd[0], &chByte, 1) >= 0)
                _exit(0);
            _exit(1);
        }
        // If the parent kept this end, a child that dies early would leave the read below waiting
        // forever.
        close(aReady[1]);
        close(aEnd[0]);
        m_nEnd = aEnd[1];
        EXPECT_EQ(read(aReady[0], &chByte, 1), 1);
        EXPECT_EQ(chByte, 1);
        close(aReady[0]);
    }
    ~CLockHolder()
    {
        // Ends the child's read, and its exit frees the lock. Waiting first would block for good.
        close(m_nEnd);
        waitpid(m_nProcess, nullptr, 0);
    }

private:
    pid_t m_nProcess;
    int m_nEnd;
};

}   // namespace

TEST_F(FileTest, OpensByItsModes)
{
    const struct
    {
        uint32_t nCreation;
        bool bOpensExisting, bOpensMissing, bKeepsContent;
    } cases[] = {{KxFile::CREATE_ALWAYS, true, true, false},
                 {KxFile::CREATE_NEW, false, true, true},
                 {KxFile::OPEN_ALWAYS, true, true, true},
                 {KxFile::OPEN_EXISTING, true, false, true},
                 {KxFile::TRUNCATE_EXISTING, true, false, false}};
    for (const auto& c : cases)
    {
        // Earlier modes may have emptied the first file and created the second.
        Write("existing", "content");
        std::filesystem::remove(GetPath("missing"));
        KxFile file(GetText("existing"), KxFile::WRITE, 0, c.nCreation);
        EXPECT_EQ(file.Open(), c.bOpensExisting) << c.nCreation;
        EXPECT_EQ(file.OpenFile(GetText("missing"), KxFile::WRITE, 0, c.nCreation), c.bOpensMissing) << c.nCreation;
        EXPECT_EQ(Read("existing"), c.bKeepsContent ? "content" : "") << c.nCreation;
    }
}

TEST_F(FileTest, ALockedFileKeepsItsContent)
{
    const std::string path = Write("locked", "the other process's work");
    const CLockHolder holder(path);
    // Both modes empty an existing file, which must not happen before the lock is tested.
    for (uint32_t nCreation : {KxFile::CREATE_ALWAYS, KxFile::TRUNCATE_EXISTING})
    {
        KxFile file(ToText(path), KxFile::WRITE, KxFile::SHARE_READ, nCreation);
        EXPECT_FALSE(file.Open());
        EXPECT_FALSE(file.IsOpen());
    }
    EXPECT_EQ(ReadFile(path), "the other process's work");
    EXPECT_FALSE(CanOpenFileForWriting(ToText(path), true));
    EXPECT_TRUE(CanOpenFileForReading(ToText(path), false));
}

TEST_F(FileTest, ALockOutlivesOtherReaders)
{
    const std::string path = Write("file", "1");
    KxFile file(ToText(path), KxFile::WRITE, 0, KxFile::OPEN_EXISTING);
    ASSERT_TRUE(file.Open());
    // Closing a descriptor drops the process's classic record locks on that file. Reading here
    // must not cost the open object its lock, which the child then tests.
    EXPECT_EQ(ReadFile(path), "1");
    EXPECT_FALSE(RunInChild([&] { return KxFile(ToText(path), KxFile::WRITE, 0, KxFile::OPEN_EXISTING).Open(); }));
    file.Close();
    EXPECT_TRUE(RunInChild([&] { return KxFile(ToText(path), KxFile::WRITE, 0, KxFile::OPEN_EXISTING).Open(); }));
}

TEST_F(FileTest, LengthIsNeverCut)
{
    KxFile file(GetText("file"), KxFile::READ | KxFile::WRITE, SHARED, KxFile::CREATE_ALWAYS);
    ASSERT_TRUE(file.Open());
    EXPECT_EQ(file.Seek(100, 0), 100);
    EXPECT_TRUE(file.SetLength());
    EXPECT_EQ(file.GetLength(), 100);
    // 90 before the end of 100 is 10. SetLength succeeds there but leaves 100, as it does not
    // shorten.
    EXPECT_EQ(file.Seek(-90, 2), 10);
    EXPECT_TRUE(file.SetLength());
    EXPECT_EQ(file.GetLength(), 100);
    file.Close();
    EXPECT_EQ(file.Seek(0, 0), -1);
    EXPECT_EQ(file.GetLength(), 100);
}

TEST_F(FileTest, WritesAndReadsLines)
{
    const KxString text = L"x\n\n\U0001F3B5\r\ny";
    KxFile file(GetText("text"), KxFile::READ | KxFile::WRITE, SHARED, KxFile::CREATE_ALWAYS);
    ASSERT_TRUE(file.Open());
    EXPECT_TRUE(file.WriteTextUTF8(text));
    file.Seek(0, 0);
    // The line feed is taken off, the carriage return stays. The fifth read is at the end and
    // gives an empty text like the second line, whereas ReadString below tells the end by false.
    for (const wchar_t* pLine : {L"x", L"", L"\U0001F3B5\r", L"y", L""})
        EXPECT_EQ(file.ReadLineUTF8(), pLine);

    file.OpenFile(GetText("wide"), KxFile::READ | KxFile::WRITE, SHARED, KxFile::CREATE_ALWAYS);
    EXPECT_TRUE(file.WriteText(text));
    // 7 characters of 4 bytes make 28, with no mark in front.
    EXPECT_EQ(file.GetLength(), 4 * text.GetLength());
    file.Seek(0, 0);
    KxString line;
    for (const wchar_t* pLine : {L"x", L"", L"\U0001F3B5\r", L"y"})
    {
        EXPECT_TRUE(file.ReadString(line));
        EXPECT_EQ(line, pLine);
    }
    EXPECT_FALSE(file.ReadString(line));

    const std::string longLine(100000, 'x');
    Write("long", longLine + "\nend");
    file.OpenFile(GetText("long"), KxFile::READ, SHARED, KxFile::OPEN_EXISTING);
    EXPECT_EQ(file.ReadLineUTF8().GetLength(), 100000);
    EXPECT_EQ(file.ReadLineUTF8(), L"end");
}

// As on a network disk that is full.
TEST_F(FileTest, TellsWhatTheDiskRefusesAtTheEnd)
{
    // A new descriptor gets the lowest free number, so the one freed here is what the file will
    // get.
    const int nNext = dup(STDIN_FILENO);
    close(nNext);
    KxFile file(GetText("file"), KxFile::WRITE, SHARED, KxFile::CREATE_ALWAYS);
    ASSERT_TRUE(file.Open());
    close(nNext);   // which is the file's descriptor, so that the system has an error to tell
    EXPECT_FALSE(file.Close());
    EXPECT_TRUE(file.Close());
}

TEST_F(FileTest, ProgramsThatAppendKeepEachOthersText)
{
    constexpr int LINES = 3000;
    const auto append = [&]
    {
        bool bAll = true;
        // The call stands before bAll so that one failure does not stop the appending.
        for (int n = 0; n < LINES; n++)
            bAll = AppendTextToFile(GetText("log"), L"line\n") && bAll;
        return bAll;
    };
    const pid_t nOther = fork();
    if (nOther == 0)
        _exit(append() ? 0 : 1);
    EXPECT_TRUE(append());
    int nStatus = 0;
    waitpid(nOther, &nStatus, 0);
    EXPECT_EQ(nStatus, 0);
    // 2 * 3000 * 5 = 30000 bytes. A line written over another would make it less.
    EXPECT_EQ(Read("log").size(), 2 * LINES * strlen("line\n"));
}

TEST_F(FileTest, DatesAreLocal)
{
    const std::string path = Write("file", "");
    const timespec aTimes[2] = {{1782907200, 0}, {1782907200, 0}};   // 2026-07-01 12:00 UTC
    ASSERT_EQ(utimensat(AT_FDCWD, path.c_str(), aTimes, 0), 0);
    const time_t nTime = 1782907200;
    const double dDate = GetFileModifiedDate(ToText(path));
    // 1782907200 / 86400 is 20635.5 days, and the Unix epoch is day 25569, together 46204.5. The
    // local offset is added in days, so two hours are 7200 / 86400 = 0.0833.
    EXPECT_NEAR(dDate, 46204.5 + double(localtime(&nTime)->tm_gmtoff) / 86400, 1e-6);
    Write("other", "");
    EXPECT_TRUE(SetFileModifiedDate(GetText("other"), dDate));
    EXPECT_EQ(KxFileInfo(GetText("other")).GetStatus().st_mtime, nTime);
    EXPECT_EQ(GetFileModifiedDate(GetText("missing")), 0.0);
    EXPECT_FALSE(SetFileModifiedDate(GetText("missing"), dDate));
}
