/*
 * Exercises readers that the fixture obtains from the reader library's exported factories, so the
 * calls go through IKxReader alone. Most tests build a file in a folder of their own, make a
 * reader for its name, call Open or Create, and then compare what Read, Write, Seek and GetLength
 * report. Seek takes an offset and an origin: 0 counts from the start, 1 from the current
 * position, 2 from the end. Others cover readers over memory, readers wrapped around another
 * reader, the slots of the interface and the list of network addresses.
 */
#include "tests/InterfaceSlot.h"
#include "tests/platform/reader/ReaderFixture.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{

class ReaderLocal : public testing::Test
{
protected:
    // The folder's path is set by its member initializer before this body runs. Each test has its
    // own fixture object, so it starts with an empty folder and leaves nothing behind.
    ReaderLocal() { fs::create_directories(m_folder); }
    ~ReaderLocal() override { fs::remove_all(m_folder); }

    // The process id keeps test programs that run at the same time out of each other's folders.
    const fs::path m_folder = fs::temp_directory_path() / ("kx-reader-" + std::to_string(getpid()));
};

int WriteText(IKxReader& reader, const std::string& text)
{
    return reader.Write(text.data(), static_cast<int>(text.size()));
}

}   // namespace

TEST_F(ReaderLocal, CreatesAppendsAndTruncates)
{
    const std::wstring name = (m_folder / "new.bin").wstring();
    const auto writer = MakeGenericReader(name);
    EXPECT_FALSE(writer->Open()) << "Open never creates";
    EXPECT_FALSE(fs::exists(name));
    ASSERT_TRUE(writer->Create());
    EXPECT_EQ(WriteText(*writer, "0123456789"), 10);
    EXPECT_EQ(writer->GetLength(), 10);
    // Four back from position 10 is 6, and Truncate cuts at the current position, so "012345"
    // remains.
    EXPECT_EQ(writer->Seek(-4, 1), 6);
    EXPECT_TRUE(writer->Truncate());
    EXPECT_EQ(writer->GetLength(), 6);
    writer->Close();
    EXPECT_FALSE(writer->IsOpen());
    EXPECT_EQ(WriteText(*writer, "lost"), 0);

    const auto reader = MakeGenericReader(name);
    ASSERT_TRUE(reader->Open());
    EXPECT_EQ(reader->GetPosition(), 0);
    // Appending is a seek to the end followed by a write: "ab" lands at 6 and the file becomes
    // "012345ab".
    EXPECT_EQ(reader->Seek(0, 2), 6);
    EXPECT_EQ(WriteText(*reader, "ab"), 2);
    EXPECT_EQ(reader->Seek(-1, 0), -1);
    EXPECT_EQ(reader->Seek(2, 0), 2);
    // Pieces of four give "2345" and then "ab"; the short second read ends the loop.
    EXPECT_EQ(ReadAll(*reader, 4), "2345ab");
    // Create on a file that exists, even through a reader already open on it, empties it.
    ASSERT_TRUE(reader->Create());
    EXPECT_EQ(reader->GetLength(), 0);
}

TEST_F(ReaderLocal, FindsOddNamesInEveryForm)
{
    // The name holds characters special to URLs or XML, plus a "%41" that must stay as it is.
    // Decoding a plain path would turn it into "A" and miss the file.
    const std::string name = "a&b <\xC3\xBC> \"50%41\" \xF0\x9F\x8E\xB5;2.txt";
    std::ofstream(m_folder / name) << "found";
    const std::wstring folder = m_folder.wstring() + L"/";
    // Here the percent sign itself is encoded, so "%2541" must decode once to "%41" and not again
    // to "A". The hex digits come in both cases.
    const std::wstring encoded = L"a%26b%20%3C%C3%BC%3e \"50%2541\" %F0%9F%8E%B5;2.txt";
    // The first semicolon after 1f3b5 ends the character reference, the second belongs to the
    // name.
    const std::wstring escaped = L"a&amp;b &lt;\xFC&gt; &quot;50%41&quot; &#x1f3b5;;2.txt";
    // The root element stays open so that the list below can end it at once or after a further
    // item. Without its closing tag the same text is refused.
    const std::wstring xmlfn = L"<XMLFN version=\"1.0\"><Item Name=\"Filename\">" + folder + escaped + L"</Item>";
    const std::wstring plain = L"a&b <\u00FC> \"50%41\" \U0001F3B5;2.txt";
    for (const std::wstring& form : {folder + plain, L"(install drive):" + folder + plain,
                                     L"file://" + folder + encoded, L"FILE://localhost" + folder + encoded,
                                     xmlfn + L"</XMLFN>", xmlfn + L"<Item Name=\"FileType\">txt</Item></XMLFN>"})
    {
        const auto reader = MakeGenericReader(form);
        EXPECT_TRUE(reader->Open() && ReadAll(*reader) == "found") << testing::PrintToString(form);
    }
    EXPECT_FALSE(MakeGenericReader(L"<XMLFN version=\"1.0\"><Item Name=\"Filename\">" + folder + escaped)->Open());
    // Cut at the encoded zero, this name would be that of the existing file, so Open has to refuse
    // it instead of shortening it.
    EXPECT_FALSE(MakeGenericReader(L"file://" + folder + encoded + L"%00.mp3")->Open());
}

TEST_F(ReaderLocal, OpensNamesThatAreNoUTF8)
{
    std::ofstream(m_folder / "caf\xE9") << "old";
    const auto reader = MakeGenericReader(m_folder.wstring() + L"/caf" + wchar_t(0xDCE9));
    ASSERT_TRUE(reader->Open());
    EXPECT_EQ(ReadAll(*reader), "old");
}

TEST_F(ReaderLocal, RefusesWhatIsNoFile)
{
    const fs::path pipe = m_folder / "pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    // The pipe has no writer, so a plain blocking open for reading would hang the test here.
    for (const std::wstring& name : {std::wstring(), m_folder.wstring(), pipe.wstring(), std::wstring(L"mms:/x")})
    {
        const auto reader = MakeGenericReader(name);
        EXPECT_FALSE(reader->Open()) << testing::PrintToString(name);
        EXPECT_EQ(reader->GetLength(), -1);
        EXPECT_EQ(reader->Seek(0, 0), -1);
    }
    // This device can be opened, but each write to it fails for lack of space. Create therefore
    // succeeds and the failure shows up as 0 bytes written.
    const auto full = MakeGenericReader(L"/dev/full");
    ASSERT_TRUE(full->Create());
    EXPECT_EQ(WriteText(*full, "x"), 0);
}

TEST_F(ReaderLocal, ReadsWhatItMayNotWrite)
{
    const auto reader = MakeGenericReader(L"/proc/self/exe");   // a running program is busy, for root too
    ASSERT_TRUE(reader->Open());
    char magic[4] = {};
    EXPECT_EQ(reader->Read(magic, 4), 4);
    EXPECT_EQ(std::string(magic, 4), "\177ELF");
    EXPECT_EQ(WriteText(*reader, "x"), 0);
    EXPECT_FALSE(reader->Truncate());
}

// Real installations bring a reader library of their own, which knows the operations by their slots alone.
TEST(ReaderInterface, KeepsItsSlots)
{
    // A virtual function put in or taken out ahead of one of these shifts its number: one more
    // before Read would make it 7.
    EXPECT_EQ(GetSlot(&IKxReader::Create), 2);
    EXPECT_EQ(GetSlot(&IKxReader::Close), 4);
    EXPECT_EQ(GetSlot(&IKxReader::Read), 6);
    EXPECT_EQ(GetSlot(&IKxReader::GetLength), 8);
    EXPECT_EQ(GetSlot(&IKxReader::GetPosition), 10);
    EXPECT_EQ(GetSlot(&IKxReader::IsOpen), 16);
    EXPECT_EQ(GetSlot(&IKxReader::GetAddressList), 23);
}

TEST(ReaderMemory, GivesTextsAndBytes)
{
    // The 5 counts characters, not bytes: it drops the "!", while the five that stay come out as
    // seven bytes of UTF-8.
    const auto text = MakeReader("CreateStringReaderDLL", L"gr\u00FC\u00DFe!", true, 5);
    ASSERT_TRUE(text->Open());
    EXPECT_EQ(ReadAll(*text), "gr\u00FC\u00DFe");

    std::string bytes = "0123456789";
    // MakeReader builds the factory's signature from the argument types, so they have to match the
    // export; hence the cast to const void*.
    const auto copy = MakeReader("CreateMemoryReaderDLL", static_cast<const void*>(bytes.data()), bytes.size(), true);
    // Overwriting the source shows that the reader kept bytes of its own.
    bytes.assign(10, 'x');
    ASSERT_TRUE(copy->Open());
    EXPECT_EQ(copy->Seek(-3, 2), 7);
    // A seek past the end fails and leaves the position at 7, from where the next read gives
    // "789".
    EXPECT_EQ(copy->Seek(11, 0), -1);
    EXPECT_EQ(ReadAll(*copy, 2), "789");
}

TEST_F(ReaderLocal, WrappedReadersKeepPositions)
{
    const std::string content = ReaderServer::GetContent();
    const std::wstring name = (m_folder / "content").wstring();
    std::ofstream(fs::path(name), std::ios::binary) << content;
    const int64_t limit = 100000;
    // release gives up the test's ownership of the inner reader as it is handed to the wrapper.
    const auto part = MakeReader("CreateTruncatingReaderDLL", MakeGenericReader(name).release(), &limit);
    ASSERT_TRUE(part->Open());
    EXPECT_EQ(part->GetLength(), limit);
    // 7777 does not divide 100000, so the thirteenth read is cut to 6676 bytes by the limit and
    // not by the end of the file.
    EXPECT_EQ(ReadAll(*part, 7777), content.substr(0, limit));
    EXPECT_EQ(part->Seek(-10, 2), limit - 10);
    EXPECT_EQ(ReadAll(*part), content.substr(limit - 10, 10));

    const auto buffered = MakeReader("CreateBufferedReaderDLL", MakeGenericReader(name).release());
    ASSERT_TRUE(buffered->Open());
    EXPECT_EQ(ReadAll(*buffered, 12345), content);
    EXPECT_EQ(buffered->Seek(1000, 0), 1000);
    char piece[10];
    EXPECT_EQ(buffered->Read(piece, 10), 10);
    EXPECT_EQ(buffered->GetPosition(), 1010);
    // The buffer may hold bytes beyond position 1010, yet the write must land at 1010 and be
    // visible when the same place is read again. The last six bytes are the old ones from 1014 on.
    EXPECT_EQ(WriteText(*buffered, "here"), 4);
    EXPECT_EQ(buffered->Seek(-4, 1), 1010);
    EXPECT_EQ(buffered->Read(piece, 10), 10);
    EXPECT_EQ(std::string(piece, 10), "here" + content.substr(1014, 6));
}

TEST(ReaderSocket, ListsHardwareAddresses)
{
    std::vector<std::wstring> expected;
    for (const auto& entry : fs::directory_iterator("/sys/class/net"))
    {
        std::string address;
        std::ifstream(entry.path() / "address") >> address;
        std::replace(address.begin(), address.end(), ':', '-');
        // Six bytes of two digits with five separators make 17 characters. Loopback and interfaces
        // with an empty or longer address are left out.
        if (entry.path().filename() != "lo" && address.size() == 17)
            expected.emplace_back(address.begin(), address.end());
    }
    const auto reader = MakeReader("CreateSocketReaderDLL", L"KxFileSystem::GetMacAddresses [UDP]", true);
    std::wstringstream list(TakeText(reader->GetAddressList()));
    std::vector<std::wstring> found;
    for (std::wstring address; std::getline(list, address, L'|');)
        found.push_back(address);
    // The order of the interfaces is not fixed, so only the set of addresses is compared.
    EXPECT_THAT(found, testing::UnorderedElementsAreArray(expected));
}
