/*
 * Checks small helpers by feeding them fixed inputs and comparing the answers: splitting of
 * command lines, arithmetic on ranges and angles, wording of texts, and reading of time ranges.
 * The command line and time range tests loop over tables in which a row pairs an input with its
 * expected results, so a new case is just a new row. The tests share no objects and do not depend
 * on their order. Random numbers are checked by their bounds, over many draws.
 */
#include "KxCoreLib/system/KxCommandLine.h"
#include "KxCoreLib/system/KxNumeric.h"
#include "KxCoreLib/system/KxRegisterLibrary.h"
#include "KxCoreLib/system/KxTimeRange.h"
#include "KxCoreLib/text/KxTranslatedText.h"

#include <gtest/gtest.h>

namespace
{
TEST(CommandLineTest, SplitsQuotesAndJoins)
{
    // In the first row the quotes keep the blank in b c, an empty pair gives an empty argument,
    // and the backslash before the quote in d\"e stays part of the argument. ToString then puts
    // one more backslash before that quote.
    struct
    {
        const wchar_t* m_pLine;
        const wchar_t* m_pArguments;   // joined by a bar
        const wchar_t* m_pQuoted;
    } const aCases[] = {
        {L"  a \"b c\" \"\" d\\\"e", L"a|b c||d\\\"e", L"a \"b c\" \"\" d\\\\\"e"},
        {L"a\"b c\"d", L"ab c|d", L"\"ab c\" d"},
        {L"x \"never closed", L"x|never closed", L"x \"never closed\""},
        {L"it's (one)", L"it's|(one)", L"\"it's\" \"(one)\""},
        {L"", L"", L""},
    };
    for (const auto& test : aCases)
    {
        const KxCommandLine line{KxString(test.m_pLine)};
        EXPECT_STREQ(line.GetArguments().Join(L"|"), test.m_pArguments);
        EXPECT_STREQ(line.ToString(0), test.m_pQuoted);
    }
}

TEST(CommandLineTest, FindsSwitches)
{
    const KxCommandLine line{KxString(L"-v /V file /output=x")};
    KxCommandLineSwitch found;
    EXPECT_TRUE(line.FindSwitch(L"v", &found, 0));
    EXPECT_STREQ(found.m_argument, L"/V") << "the slash form comes first";
    EXPECT_STREQ(found.m_values.Join(L"|"), L"file|/output=x");
    // The number is the fewest values a match must have after it. /V is followed by two and -v by
    // three, so 3 still finds -v and 4 finds nothing.
    EXPECT_TRUE(line.FindSwitch(L"V", nullptr, 3));
    EXPECT_FALSE(line.FindSwitch(L"v", nullptr, 4));
    EXPECT_TRUE(line.FindArgument(L"/OUT", &found, 0, KxCommandLine::PREFIX));
    EXPECT_FALSE(line.FindArgument(L"/OUT", &found, 0, KxCommandLine::WHOLE));
    // The failed search has cleared what the successful one before it left in found.
    EXPECT_TRUE(found.m_argument.IsEmpty());

    // The first element is the program and is skipped; the blanks and quotes around the other one
    // are stripped.
    char aProgram[] = "player", aFirst[] = " \"ü\" ";
    char* apArguments[] = {aProgram, aFirst};
    KxCommandLine vector;
    vector.SetArguments(2, apArguments);
    EXPECT_STREQ(vector.GetArguments().Join(L"|"), L"ü");
}

TEST(NumericTest, MapsWrapsAndSteps)
{
    // A full turn is added or taken away: 7 - 6.2832 = 0.7168, and -1 + 6.2832 = 5.2832.
    EXPECT_NEAR(WrapAngleRadians(7), 0.7168, 1e-4);
    EXPECT_NEAR(WrapAngleRadians(-1), 5.2832, 1e-4);
    EXPECT_EQ(WrapAngleDegreesInt(-90), 270);
    EXPECT_EQ(WrapAngleDegreesInt(450), 90);
    // A value outside the source range is clamped first, so 15 counts as 10 and gives 100. A
    // source range without width gives the lower target instead of dividing by zero, and the
    // integer form rounds -2.5 to -3.
    EXPECT_EQ(MapValueToRange(15, 0, 10, 0, 100), 100);
    EXPECT_EQ(MapValueToRange(5, 3, 3, 7, 9), 7);
    EXPECT_EQ(MapValueToRangeInt(1, 0, 2, 0, -5), -3);
    // Counts the steps to the first value inside: 0 + 4 * 3 = 12. Where the step leads away from
    // the range, the last argument is the answer.
    EXPECT_EQ(StepsToEnterRange(0, 3, 10, 20, -1), 4);
    EXPECT_EQ(StepsToEnterRange(30, -5, 10, 20, -1), 2);
    EXPECT_EQ(StepsToEnterRange(0, -3, 10, 20, -1), -1);
    // The start counts too: 10, 13, 16 and 19 are four values.
    EXPECT_EQ(StepsWithinRange(10, 3, 10, 20, -1), 4);
    EXPECT_EQ(StepsWithinRange(20, -10, 10, 20, -1), 2);
    EXPECT_EQ(GetAlternatingIndex(0, 1, 0, 9), 1);
    // Two steps from 0 lead to -1, which wraps to the other end, 9.
    EXPECT_EQ(GetAlternatingIndex(0, 2, 0, 9), 9);
    EXPECT_EQ(GetRandomInRange(9, 2), 9);
    for (int i = 0; i < 1000; i++)
    {
        const int nRandom = GetRandomInRange(-2, 2);
        ASSERT_TRUE(nRandom >= -2 && nRandom <= 2);
        ASSERT_FALSE(RandomChance(0));
        ASSERT_TRUE(RandomChance(100));
    }
}

TEST(GlobalFuncsTest, MakeTextsAndColors)
{
    EXPECT_STREQ(FormatCountText(3, L"file", L"s", true), L"3 files");
    EXPECT_STREQ(FormatCountText(0, L"item", L"s", true), L"0 items");
    EXPECT_STREQ(FormatCountText(1, L"file", L"s", true), L"file");
    EXPECT_STREQ(FormatCountText(1, L"file", L"s", false), L"1 file");
    EXPECT_STREQ(FormatUnknownText(L"Artist", false), L"Unknown Artist");
    // The first pair of digits becomes the lowest byte, so 12 34 56 turns into 0x563412.
    EXPECT_EQ(ColorFromHexText(L"0x123456"), 0x563412u);
    EXPECT_TRUE(IsRegistrableLibraryName(L"filter.ax.bak"));
    EXPECT_FALSE(IsRegistrableLibraryName(L"codec.AX"));
    EXPECT_EQ(GetProcessRandomNumber(), GetProcessRandomNumber());
}

TEST(TimeRangeTest, ReadsTimesAndLimits)
{
    struct
    {
        const wchar_t* m_pText;
        double m_fOffset;
        double m_fMaximum;
        const wchar_t* m_pRange;
    } const aCases[] = {{L"1:30-2:00", 0, 0, L"90000-120000"},
                        {L"1:30 - 2:00", 0, 10000, L"90000-100000"},
                        {L"1:30-2:00", 500, 60000, L"90500-120000"},
                        {L"0:05", 0, 0, L"7-5000"},
                        {L"", 0, 0, L"7-9"},
                        {L"", 0, 100, L"7-9"},
                        {L"100-", 0, 50, L"100-150"}};
    for (const auto& test : aCases)
    {
        // The presets show which side a text leaves alone: "0:05" names just an end, so start
        // keeps its 7. The offset moves the start alone, 90000 + 500 = 90500. The maximum limits
        // the length, so 90000 with 10000 ends at 100000, and the open "100-" with 50 ends at 150.
        KxString start(L"7"), end(L"9");
        EXPECT_EQ(ParseTimeRange(test.m_pText, start, end, test.m_fOffset, test.m_fMaximum), *test.m_pText != 0);
        EXPECT_STREQ(start + L"-" + end, test.m_pRange);
    }
}
}   // namespace
