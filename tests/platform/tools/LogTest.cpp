/*
 * Runs the log manager against a file and against outputs added at run time. ReadLog gives back
 * what reached log.txt, while Collector keeps each text it is called with, so both routes can be
 * compared with the expected lines. The file route depends on the settings under Log, which are
 * stored before the log manager is asked for.
 */
#include "interfaces/IKxLogManager.h"
#include "tests/FormatCases.h"
#include "tests/platform/tools/ToolsTest.h"

#include <fstream>
#include <sstream>

namespace
{

struct Collector final : ILogManagerCustomOutput
{
    void Output(uint32_t nCategory, const wchar_t* pText, int nLength) override
    {
        // The text is built from pointer and length, so no terminating zero is relied on.
        m_lines += std::to_wstring(nCategory) + L" " + std::wstring(pText, size_t(nLength)) + L"\n";
        // The removal happens inside the call from the log manager, which therefore has its
        // outputs changed while it is going through them.
        if (m_pRemoveFrom)
            m_pRemoveFrom->RemoveOutput(this);
    }

    std::wstring m_lines;
    IKxLogManager* m_pRemoveFrom = nullptr;
};

class LogTest : public ToolsTest
{
protected:
    std::string ReadLog()
    {
        std::stringstream text;
        text << std::ifstream(m_home.GetFolder() / "log.txt").rdbuf();
        return text.str();
    }
};

}   // namespace

TEST_F(LogTest, WritesTheWantedCategoriesToAFile)
{
    unsetenv("VELMORA_LOG");
    const auto settings = OpenKey(L"Log");
    settings->SetString(L"File", (m_home.GetFolder() / "log.txt").wstring().c_str(), 0, L"", 0);
    settings->SetInt(L"Categories", 64, 0, 0);
    IKxLogManager* log = m_pTools->GetLogManager(false);
    log->Log(64, L"Output::Open", L"100%d", nullptr, 0);   // no arguments: no format
    log->LogA(1, L"Output::Open", "unwanted", nullptr, 0);
    // The one letter of the text that is not ASCII must come out as UTF-8 in the file.
    KxFormatArg number(-7), text("na\u00efve"), missing;
    KxFormatArg* args[] = {&number, &text, &missing, &missing};
    // Width 3 pads -7 with zeros to -007, and a missing argument prints as 0 for %x. The fourth
    // argument has no place in the format and is ignored.
    log->LogA(65, L"Output::Write", "%3d %s %x", args, 4);

    std::istringstream lines(ReadLog());
    std::string first, second, third;
    std::getline(lines, first);
    std::getline(lines, second);
    // A third line would mean that category 1 was written, although only 64 is wanted.
    EXPECT_FALSE(std::getline(lines, third));
    EXPECT_TRUE(first.ends_with(" [64] Output::Open: 100%d")) << first;
    EXPECT_TRUE(second.ends_with(" [65] Output::Write: -007 na\u00efve 0")) << second;
}

TEST_F(LogTest, CallsOutputsUntilTheyAreRemoved)
{
    IKxLogManager* log = m_pTools->GetLogManager(false);
    Collector all, once;
    once.m_pRemoveFrom = log;
    log->AddOutput(&once);
    log->AddOutput(&all);
    log->Log(1, L"A::B", L"one", nullptr, 0);
    log->Log(2, L"", L"two", nullptr, 0);
    log->RemoveOutput(&all);
    log->Log(1, L"A::B", L"three", nullptr, 0);
    EXPECT_EQ(once.m_lines, L"1 A::B: one\n");
    EXPECT_EQ(all.m_lines, L"1 A::B: one\n2 two\n");
}

TEST_F(LogTest, FormatsLikeEveryOtherText)
{
    IKxLogManager* log = m_pTools->GetLogManager(false);
    for (FormatCase& test : GetFormatCases())
    {
        Collector line;
        log->AddOutput(&line);
        log->Log(1, L"", test.pFormat, test.GetArgs().data(), int(test.args.size()));
        // The collector lives for one round only, so it has to be taken out before it is
        // destroyed.
        log->RemoveOutput(&line);
        EXPECT_EQ(line.m_lines, L"1 " + test.expected + L"\n") << test.pFormat;
    }
}
