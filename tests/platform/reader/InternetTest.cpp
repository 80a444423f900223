/*
 * Checks the reader for web addresses against a server of the tests' own. The path in the address
 * picks the server's behaviour, such as redirecting, ignoring ranges, breaking off or staying
 * silent, and Make turns a path into a reader. Request items have to be set before Open; after
 * that the tests read, seek and ask for header values, and compare the data with the server's
 * known 600000 bytes. The thread test ends calls that are still blocked.
 */
#include "tests/platform/reader/ReaderFixture.h"

#include <filesystem>
#include <future>
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::StartsWith;

namespace
{

struct ReaderInternet : testing::Test
{
    std::unique_ptr<IKxReader> Make(const std::wstring& path) { return MakeGenericReader(m_server.GetURL(path)); }

    ReaderServer m_server;
    const std::string m_content = ReaderServer::GetContent();
};

using ReaderInternetThreads = ReaderInternet;

std::wstring GetInfo(IKxReader& reader, const wchar_t* pName)
{
    // A value that the answer did not have comes back as the text (null), not as an empty one.
    return TakeText(reader.GetInfo(pName));
}

}   // namespace

TEST_F(ReaderInternet, DownloadsWithInformation)
{
    const auto reader = Make(L"file");
    EXPECT_EQ(reader->GetLength(), -1);
    ASSERT_TRUE(reader->Open());
    EXPECT_EQ(reader->GetLength(), 600000);
    // The piece size does not divide the length: eight full pieces make 560008 bytes, and the last
    // one is a short read of 39992.
    EXPECT_EQ(ReadAll(*reader, 70001), m_content);
    EXPECT_EQ(reader->GetPosition(), 600000);
    reader->Close();
    EXPECT_FALSE(reader->IsOpen());
    // The values outlive Close, so a caller can still ask for them afterwards.
    EXPECT_EQ(GetInfo(*reader, L"StatusCode"), L"200");
    EXPECT_EQ(GetInfo(*reader, L"ContentType"), L"audio/x-test");
    EXPECT_EQ(GetInfo(*reader, L"ContentLength"), L"600000");
    EXPECT_EQ(GetInfo(*reader, L"ContentEncoding"), L"(null)");
    EXPECT_THAT(GetInfo(*reader, L"AllHeaders"), HasSubstr(L"\nContent-Type: audio/x-test\nAccept-Ranges: bytes\n"));

    const auto chunked = Make(L"chunked");
    ASSERT_TRUE(chunked->Open());
    // An answer in chunks announces no length, so -1 stays even after Open. The sizes between the
    // chunks must not show in the data.
    EXPECT_EQ(chunked->GetLength(), -1);
    EXPECT_EQ(ReadAll(*chunked), "firstsecond");
}

TEST_F(ReaderInternet, FollowsRedirects)
{
    const auto reader = Make(L"redirect/302/redirect/301/file");
    ASSERT_TRUE(reader->Open());
    EXPECT_EQ(ReadAll(*reader), m_content);
    // After two redirects this is the address that was reached in the end.
    EXPECT_EQ(GetInfo(*reader, L"Location"), m_server.GetURL(L"file"));

    const auto other = Make(L"redirect/302/mms://host/stream");
    // The reader cannot follow to another protocol, but it keeps the address, so the caller can
    // hand it to something that can.
    EXPECT_FALSE(other->Open());
    EXPECT_EQ(GetInfo(*other, L"Location"), L"mms://host/stream");
}

TEST_F(ReaderInternet, FailsOnBadStatusUnlessAskedNotTo)
{
    for (const std::wstring status : {L"304", L"404", L"500"})
    {
        const auto reader = Make(L"status/" + status);
        EXPECT_FALSE(reader->Open());
        EXPECT_FALSE(reader->IsOpen());
        EXPECT_EQ(GetInfo(*reader, L"StatusCode"), status);
        reader->SetRequestItem(L"succeed_on_error", L"1");
        // The same reader is opened a second time after its failure. With the item set, 404 and
        // 500 deliver their pages, but 304 has no content and still fails.
        ASSERT_EQ(reader->Open(), status != L"304");
        EXPECT_EQ(ReadAll(*reader), status == L"304" ? "" : "status " + std::string(status.begin(), status.end()));
    }
}

TEST_F(ReaderInternet, StartsWhereAsked)
{
    const auto resumed = Make(L"file");
    resumed->SetRequestItems(L"RANGE_START|599990");
    ASSERT_TRUE(resumed->Open());
    EXPECT_EQ(GetInfo(*resumed, L"StatusCode"), L"206");
    // Length and positions count from the start of the range, not of the file: 600000 - 599990 =
    // 10, and position 2 is byte 599992.
    EXPECT_EQ(resumed->GetLength(), 10);
    EXPECT_EQ(ReadAll(*resumed), m_content.substr(599990));
    EXPECT_EQ(resumed->Seek(2, 0), 2);
    EXPECT_EQ(ReadAll(*resumed), m_content.substr(599992));

    // One past the last byte, the first start that the server has to refuse.
    resumed->SetRequestItem(L"RANGE_START", L"600000");
    EXPECT_FALSE(resumed->Open());
    EXPECT_EQ(GetInfo(*resumed, L"StatusCode"), L"416");

    // A server without ranges sends everything, and the caller can tell.
    const auto whole = Make(L"whole");
    whole->SetRequestItem(L"RANGE_START", L"10");
    ASSERT_TRUE(whole->Open());
    // The status 200 instead of 206 tells the caller that the data begins at 0 and not at 10.
    EXPECT_EQ(GetInfo(*whole, L"StatusCode"), L"200");
    EXPECT_EQ(ReadAll(*whole), m_content);
}

TEST_F(ReaderInternet, SeeksAsFarAsTheServerAllows)
{
    struct Step
    {
        int64_t offset;
        int origin;
        int64_t ranged, whole;   // the new position from a server with ranges and from one without
    };
    // The steps build on each other, as 100 bytes are read after each: 500 leads to 600, and
    // 390000 further on is 390600. Going back to 300000 fails without ranges, while 100 still
    // works. Targets before the start or past the end give -1.
    static constexpr Step STEPS[] = {
        {500, 0, 500, 500},      {390000, 1, 390600, 390600}, {0, 2, 600000, 600000}, {-50, 2, 599950, 599950},
        {300000, 0, 300000, -1}, {100, 0, 100, 100},          {1, 2, -1, -1},         {-1, 0, -1, -1}};
    for (const std::wstring path : {L"file", L"pieces/known", L"pieces/unknown", L"breaking", L"whole"})
    {
        const bool ranged = path != L"whole";
        const auto reader = Make(path);
        ASSERT_TRUE(reader->Open());
        for (const Step& step : STEPS)
        {
            const int64_t expected = ranged ? step.ranged : step.whole;
            const int64_t before = reader->GetPosition();
            EXPECT_EQ(reader->Seek(step.offset, step.origin), expected);
            // A failed Seek must leave the position alone, so the next read goes on from where the
            // last one stopped.
            const int64_t position = expected < 0 ? before : expected;
            std::string piece(100, 0);
            piece.resize(size_t(reader->Read(piece.data(), 100)));
            EXPECT_EQ(piece, m_content.substr(size_t(position), 100)) << step.offset << " " << ranged;
        }
        // In several pieces, if need be.
        EXPECT_EQ(reader->Seek(1000, 0), 1000);
        // Compared inside EXPECT_TRUE, so a failure does not print 599000 bytes.
        EXPECT_TRUE(ReadAll(*reader) == m_content.substr(1000)) << testing::PrintToString(path);
    }
}

// As players do, who find out what they have.
TEST_F(ReaderInternet, GoesBackAfterALookAtTheBeginning)
{
    for (const bool buffered : {false, true})
        for (const std::wstring path : {L"file", L"whole"})
            for (const int look : {12, 200000})
            {
                // With release() the inner reader passes to the buffered one, so that no two
                // owners delete it.
                const auto reader = buffered ? MakeReader("CreateBufferedReaderDLL", Make(path).release()) : Make(path);
                ASSERT_TRUE(reader->Open());
                std::string piece(size_t(look), 0);
                EXPECT_EQ(reader->Read(piece.data(), look), look);
                EXPECT_EQ(reader->Seek(0, 0), 0);
                EXPECT_EQ(reader->Read(piece.data(), 10), 10);
                // Relative to the 10 bytes just read, so reading goes on at 20.
                EXPECT_EQ(reader->Seek(10, 1), 20);
                EXPECT_TRUE(ReadAll(*reader) == m_content.substr(20))
                    << testing::PrintToString(path) << look << buffered;
            }
}

TEST_F(ReaderInternet, SendsMethodHeadersAndBody)
{
    const std::string body = "name=value";
    const auto send = [&](const std::wstring& path, const wchar_t* pItems)
    {
        const auto reader = Make(path);
        // The body is set for every request, but the plain GET below shows that this alone does
        // not turn it into a POST.
        reader->SetPostData(body.data(), static_cast<int64_t>(body.size()));
        reader->SetRequestItems(pItems);
        return reader->Open() ? ReadAll(*reader) : "refused";
    };
    const std::string post =
        send(L"echo/gr\u00FC\u00DFe a?b=\u00E9", L"INFO_HEADERS|Content-Type: text/xml\r\nX-One: 1\nContent-Length: 10|"
                                                 L"HTTPREQUEST_TYPE|POST");
    // Letters outside ASCII go out as the bytes of their UTF-8 form, so one umlaut becomes %c3%bc,
    // while ? and = keep their meaning. Case is ignored because %C3 and %c3 are the same.
    EXPECT_THAT(post.substr(0, post.find('\n')), testing::StrCaseEq("POST /echo/gr%c3%bc%c3%9fe%20a?b=%c3%a9"));
    for (const char* part : {"\nContent-Type: text/xml\n", "\nX-One: 1\n", "\nContent-Length: 10\n", "\n\nname=value"})
        EXPECT_THAT(post, HasSubstr(part));

    static constexpr const wchar_t* POST = L"HTTPREQUEST_TYPE|POST|INFO_HEADERS|Content-Length: 10";
    EXPECT_THAT(send(L"echo", L"INFO_HEADERS|X-One: 1"), StartsWith("GET /echo\n"));
    // A 307 repeats method and body at the new address, whereas a 303 turns the request into a
    // GET.
    EXPECT_THAT(send(L"redirect/307/echo", POST), testing::EndsWith("\n\nname=value"));
    EXPECT_THAT(send(L"redirect/303/echo", POST), StartsWith("GET /echo\n"));
    const std::string put = send(L"redirect/307/echo", L"HTTPREQUEST_TYPE|PUT");
    EXPECT_THAT(put, StartsWith("PUT /echo\n"));
    EXPECT_THAT(put, testing::EndsWith("\n\nname=value"));

    // The name can be a small XML text that carries the address and request items together. Its
    // entities have to be decoded, as the user agent shows.
    const auto named = MakeGenericReader(L"<XMLFN version=\"1.0\"><Item Name=\"Filename\">" + m_server.GetURL(L"echo") +
                                         L"</Item><Item Name=\"UserAgent\">Deck &amp; Co</Item></XMLFN>");
    ASSERT_TRUE(named->Open());
    EXPECT_THAT(ReadAll(*named), HasSubstr("\nUser-Agent: Deck & Co\n"));
    EXPECT_EQ(GetInfo(*named, L"ContentEncoding"), L"odd");
}

TEST_F(ReaderInternet, AsksForTheLengthAlone)
{
    const auto reader = Make(L"redirect/302/file");
    reader->SetRequestItem(L"HTTPREQUEST_TYPE", L"HEAD");
    ASSERT_TRUE(reader->Open());
    // The length is known without a body, and HEAD has to survive the redirect for that.
    EXPECT_EQ(reader->GetLength(), 600000);
    EXPECT_EQ(ReadAll(*reader), "");
}

TEST_F(ReaderInternet, ShowsABrokenConnection)
{
    const auto cut = Make(L"cut");
    ASSERT_TRUE(cut->Open());
    EXPECT_EQ(cut->GetLength(), 1000);
    // Announced were 1000 bytes, but the connection ends after 500. What arrived is still
    // delivered.
    EXPECT_EQ(ReadAll(*cut), m_content.substr(0, 500));

    const auto buffered = MakeReader("CreateBufferedReaderDLL", Make(L"cut").release());
    ASSERT_TRUE(buffered->Open());
    char piece[300];
    // The buffered reader hands out the 200 bytes left before it reports the error, and -1 tells
    // the break from a regular end.
    for (const int expected : {300, 200, -1})
        EXPECT_EQ(buffered->Read(piece, sizeof(piece)), expected);

    const auto other = Make(L"pieces/retagged");
    other->SetRequestItem(L"RANGE_START", L"500");
    ASSERT_TRUE(other->Open());
    EXPECT_EQ(ReadAll(*other).size(), 200000u) << "the rest is of another version";

    const auto silent = Make(L"silent");
    silent->SetTimeout(200);
    EXPECT_FALSE(silent->Open());
    // The time-out struck before any answer, so there is no status to report.
    EXPECT_EQ(GetInfo(*silent, L"StatusCode"), L"(null)");

    const auto stalled = Make(L"stall");
    stalled->SetTimeout(200);
    ASSERT_TRUE(stalled->Open());
    // Here the time-out strikes between two reads, after Open has succeeded.
    EXPECT_EQ(ReadAll(*stalled), m_content.substr(0, 500));
}

TEST(ReaderInternetSecure, RefusesAnUnknownCertificate)
{
    // The process number keeps test runs at the same time from using one file.
    const std::string file =
        std::filesystem::temp_directory_path() / ("kx-reader-" + std::to_string(getpid()) + ".pem");
    // The certificate signs itself and is appended to its key, so the server needs one file. The
    // steps are joined with &&, so a failure in any of them gives a result other than 0.
    const std::string command = "openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=127.0.0.1 -keyout " + file +
                                " -out " + file + ".crt 2>/dev/null && cat " + file + ".crt >>" + file;
    ASSERT_EQ(std::system(command.c_str()), 0);
    const ReaderServer server(file);
    const auto reader = MakeGenericReader(server.GetURL(L"file"));
    EXPECT_FALSE(reader->Open());
    // The connection is refused before a request is answered, hence no status.
    EXPECT_EQ(GetInfo(*reader, L"StatusCode"), L"(null)");
    std::filesystem::remove(file);
    std::filesystem::remove(file + ".crt");
}

// Without the call from this thread, the time-out of 0 would let the other one wait for ever.
TEST_F(ReaderInternetThreads, CloseAndAbortEndWhatRuns)
{
    for (const bool abort : {false, true})
    {
        // Close returns nothing, so the comma expression supplies true and both ways can be
        // checked alike.
        const auto end = [abort](IKxReader& reader) { return abort ? reader.Abort() : (reader.Close(), true); };
        const auto silent = Make(L"silent");
        silent->SetTimeout(0);
        auto opened = std::async(std::launch::async, [&] { return silent->Open(); });
        // Waits until the server has the request. Ending earlier would hit a reader that is not
        // yet blocked in Open.
        EXPECT_EQ(m_server.ReadLine(), "waiting");
        EXPECT_TRUE(end(*silent));
        EXPECT_FALSE(opened.get());

        const auto stalled = Make(L"stall");
        stalled->SetTimeout(0);
        std::promise<int> first;
        const auto readOn = [&]
        {
            char data[500];
            // The promise reports the first read while the thread goes on into the second, which
            // blocks. Its future is awaited before the reader is ended, so the 500 bytes have
            // safely arrived.
            first.set_value(stalled->Open() ? stalled->Read(data, 500) : -1);
            return stalled->Read(data, 500);
        };
        auto rest = std::async(std::launch::async, readOn);
        EXPECT_EQ(first.get_future().get(), 500);
        EXPECT_EQ(m_server.ReadLine(), "waiting");
        EXPECT_TRUE(end(*stalled));
        // The interrupted read answers -1, not 0, so it cannot be taken for the end of the data.
        EXPECT_EQ(rest.get(), -1);
    }
    const auto aborted = Make(L"file");
    EXPECT_TRUE(aborted->Abort());
    EXPECT_FALSE(aborted->Open()) << "a cancel that comes before Open must not be lost";
}
