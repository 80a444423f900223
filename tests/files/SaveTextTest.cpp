/*
 * Checks that texts and buffers reach the disk byte for byte and under the right name, and that a
 * failed save does not destroy what was there. Files are saved through KxString, KxBuffer or
 * AppendTextToFile and mostly read back by the fixture, so an error in writing cannot be hidden by
 * the same error in loading. The last test saves in a child process, whose limit on file sizes
 * would otherwise stay for later tests.
 */
#include "KxCoreLib/files/KxAppendText.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxByteText.h"
#include "tests/files/FileFixture.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using SaveTextTest = FileFixture;

TEST_F(SaveTextTest, WritesEveryEncoding)
{
    const KxString name = GetText("new/folder/text.txt");
    const auto read = [this] { return Read("new/folder/text.txt"); };
    const KxString text(L"\xE9\x1F600");
    // Latin-1 has no code for the second character and writes a question mark. UTF-16 splits it
    // into D83D and DE00, low byte first. Those strings need their length because they contain
    // zero bytes.
    const std::pair<unsigned, std::string> aCases[] = {
        {TEXT_LATIN1, "\xE9?"},
        {TEXT_UTF8, "\xC3\xA9\xF0\x9F\x98\x80"},
        {TEXT_UTF16, std::string("\xFF\xFE\xE9\0\x3D\xD8\0\xDE", 8)},
        {TEXT_UTF16_PLAIN, std::string("\xE9\0\x3D\xD8\0\xDE", 6)},
        {TEXT_UTF8_MARK, "\xEF\xBB\xBF\xC3\xA9\xF0\x9F\x98\x80"},
    };
    for (const auto& [nEncoding, expected] : aCases)
    {
        EXPECT_TRUE(text.SaveToFile(name, nEncoding));
        EXPECT_EQ(read(), expected);
        KxString loaded;
        EXPECT_TRUE(loaded.LoadFromFile(name, TEXT_DETECT));
        // The question mark is final, so the Latin-1 file cannot give the text back.
        EXPECT_EQ(loaded, nEncoding == TEXT_LATIN1 ? L"\xE9?" : text);
    }
    // What is there stays when the encoding cannot be written.
    EXPECT_FALSE(text.SaveToFile(name, TEXT_DETECT));
    EXPECT_FALSE(text.SaveToFile(name, TEXT_UTF32));
    EXPECT_EQ(read(), aCases[4].second);
    EXPECT_TRUE(KxString().SaveToFile(name, TEXT_UTF8));
    EXPECT_EQ(read(), "");
    KxString loaded(L"old");
    EXPECT_TRUE(loaded.LoadFromFile(name, TEXT_DETECT));
    EXPECT_TRUE(loaded.IsEmpty());
    EXPECT_FALSE(loaded.LoadFromFile(L"/nothing/here", TEXT_DETECT));
    // A null name counts as success, unlike a file that is not there.
    EXPECT_TRUE(loaded.LoadFromFile(nullptr, TEXT_DETECT));
}

TEST_F(SaveTextTest, WritesBuffers)
{
    const KxFilename name = GetText("new/bytes");
    KxBuffer buffer;
    buffer.Set("abc", 3);
    // The number limits what is written: two of the three bytes. Load below is limited to one in
    // the same way.
    EXPECT_TRUE(buffer.SaveToFile(name, 2));
    EXPECT_EQ(Read("new/bytes"), "ab");
    EXPECT_TRUE(buffer.Load(name, 1, true));
    EXPECT_EQ(buffer.ToText(0), L"a");
    // Saving zero bytes returns false although the file is emptied.
    EXPECT_FALSE(buffer.SaveToFile(name, 0));
    EXPECT_EQ(Read("new/bytes"), "");
    EXPECT_FALSE(buffer.SaveToFile(L"/proc/nothing/here", 3));

    // The backslash is part of the name here and must not create a folder.
    EXPECT_TRUE(buffer.SaveToFile(KxFilename::FromPath(GetText("AC\\DC.jpg")), 3));
    EXPECT_FALSE(Exists("AC\\"));
    // The working folder belongs to the whole process, so it is put back for the tests that
    // follow.
    const std::filesystem::path workingFolder = std::filesystem::current_path();
    std::filesystem::current_path(GetPath(""));
    EXPECT_TRUE(KxString(L"text").SaveToFile(L"relative", TEXT_UTF8));
    std::filesystem::current_path(workingFolder);
    EXPECT_EQ(Read("relative"), "text");
}

// Other systems refuse some characters in names: only what is new goes without them.
TEST_F(SaveTextTest, FindsWhatExistsUnderItsOwnName)
{
    Write("Live: 1999/Was ist das?.txt", "old");
    const KxString text(L"new");
    EXPECT_TRUE(text.SaveToFile(GetText("Live: 1999/Was ist das?.txt"), TEXT_UTF8));
    EXPECT_TRUE(text.SaveToFile(GetText("Live: 1999/CD: 2/Wer?.txt"), TEXT_UTF8));
    // The existing folder keeps its colon, while the new folder and file below it get underscores.
    EXPECT_EQ(List("."), (std::vector<std::string>{"Live: 1999", "Live: 1999/CD_ 2", "Live: 1999/CD_ 2/Wer_.txt",
                                                   "Live: 1999/Was ist das?.txt"}));
    EXPECT_EQ(Read("Live: 1999/Was ist das?.txt"), "new");

    // No track number that a reader would want.
    Write("x.mp3", "music");
    EXPECT_TRUE(text.SaveToFile(GetText("x.mp3;1"), TEXT_UTF8));
    EXPECT_EQ(Read("x.mp3") + Read("x.mp3;1"), "musicnew");
    KxString loaded;
    EXPECT_TRUE(loaded.LoadFromFile(GetText("x.mp3;1"), TEXT_UTF8));
    EXPECT_EQ(loaded, text);
    EXPECT_TRUE(AppendTextToFile(GetText("x.mp3;1"), L" more"));
    EXPECT_EQ(Read("x.mp3") + Read("x.mp3;1"), "musicnew more");
    EXPECT_EQ(KxFileSystem::GetFileSize(GetText("x.mp3;1"), false), 8);
    // If ;1 were dropped from the name, x.mp3 would be compared with itself and found equal.
    EXPECT_FALSE(KxFileSystem::CompareFileContents(GetText("x.mp3"), GetText("x.mp3;1"), false));
}

TEST_F(SaveTextTest, AFullDiskLeavesTheOldText)
{
    Write("list.m3u", "old");
    const pid_t nChild = fork();
    if (nChild == 0)
    {
        const rlimit limit{5000, 5000};   // ends in the middle as on a full disk
        // Ignored, the signal no longer kills the child, and the write beyond 5000 bytes fails
        // with an error that the save has to notice.
        signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &limit);
        const KxString text(std::wstring(10000, L'x').c_str());
        KxBuffer bytes;
        bytes.Extend(10000, true);
        // Exits with 0 only if both saves fail. The second is tried only after the first has
        // failed.
        _exit(text.SaveToFile(GetText("list.m3u"), TEXT_UTF8) || bytes.SaveToFile(GetText("list.m3u"), 10000));
    }
    int nStatus = -1;
    waitpid(nChild, &nStatus, 0);
    EXPECT_EQ(nStatus, 0);
    // The old text can survive only if it is not cut before the new one is complete.
    EXPECT_EQ(Read("list.m3u"), "old");
}
