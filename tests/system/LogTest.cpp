/*
 * Collects log lines in a string output and compares them with what was logged through scopes and
 * free functions. The fixture loads the tools library before a test and unloads it afterwards,
 * while the temporary home exists around both.
 */
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

namespace
{
class LogTest : public ::testing::Test
{
protected:
    void SetUp() override { ASSERT_NE(KxTools::GetTools(true), nullptr); }
    void TearDown() override { KxLibraryLoader::GetInstance().UnloadAll(true); }

    const TemporaryHome m_home;
};

TEST_F(LogTest, BringsLinesToTheOutputsThatWantThem)
{
    CLogToStringItem general(1);
    {
        // The output asks for 1. The 3 of the other scope shares that bit and 64 does not, so
        // nothing from this scope may arrive.
        KxLogScope quiet(64, L"Test::Quiet", false);
        KxLogScope scope(3, "Test::Scope", true);
        scope.LogFormat(L"%s and %d", L"text", 42);
        scope.LogFormatExA("%s%s%s%s%.1f", "a", "b", "c", KxString(L"d"), 1.5);
        scope.SetResult(0);
        quiet.Log(L"not wanted");
    }
    LogFormatIf(false, 1, L"Test::Free", L"not logged");
    LogFormat(1, L"Test::Free", L"%x", 255);
    // Two lines come from the formats, one each from the start and the end of the scope, and one
    // from the free function. The scope has to close first, as its end writes the Finish line.
    ASSERT_EQ(general.GetLines().GetCount(), 5) << general.GetLines().Join(L"\n").CopyToNarrow();
    EXPECT_STREQ(general.GetLines()[0], L"Test::Scope: Start");
    EXPECT_STREQ(general.GetLines()[1], L"Test::Scope: text and 42");
    EXPECT_TRUE(general.GetLines()[3].StartsWith(L"Test::Scope: Finish (result: 0) (", false));
    EXPECT_TRUE(general.GetLines()[4].StartsWith(L"Test::Free: ", false));
}

TEST_F(LogTest, DumpsBytesInLines)
{
    CLogToStringItem lines(1);
    KxLogScope scope(1, L"", false);
    uint8_t aBytes[20] = {0x41, 0x0a};
    scope.LogHexDump(aBytes, 20, 2, 4, true);   // 4 a line are too few
    scope.LogHexDump(aBytes, 0, 2, 8, true);
    // The 4 is raised to 8, so 20 bytes make lines of 8, 8 and 4; the empty dump adds none.
    ASSERT_EQ(lines.GetLines().GetCount(), 3);
    // 0x41 is printable and appears as A, padded to the width of a hex value so that the columns
    // stay aligned.
    EXPECT_STREQ(lines.GetLines()[0], L"  A    0x0a 0x00 0x00 0x00 0x00 0x00 0x00 ");
    EXPECT_STREQ(lines.GetLines()[2], L"  0x00 0x00 0x00 0x00 ");
}
}   // namespace
