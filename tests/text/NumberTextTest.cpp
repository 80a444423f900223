/*
 * Checks how KxString writes numbers as text and reads them back, and how the printf-like
 * formatter fills its conversions. The two helpers each write one number into a fresh string and
 * return a std::wstring, so the expectations compare plain values. The reading tests pin where
 * parsing stops, where results saturate, and what counts as a unit, a truth value or an address.
 * The formatting tests run a shared table of cases and then let the target string be its own
 * argument.
 */
#include "KxCoreLib/text/KxFormat.h"
#include "tests/FormatCases.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

namespace
{

std::wstring Number(int64_t nValue, int nMinDigits, int nBase, unsigned nFlags)
{
    KxString text;
    text.SetNumber(nValue, nMinDigits, nBase, nFlags);
    return text.GetText();
}

// The default of -1 decimals becomes the largest unsigned value in the cast. The cases below
// expect as many decimals as the value needs then, such as 1.1000000000000001 for 1.1.
std::wstring Double(double dValue, int nDecimals = -1, bool bFixed = false, int nMinDigits = 0, unsigned nFlags = 0)
{
    KxString text;
    text.SetDouble(unsigned(nDecimals), bFixed, nMinDigits, nFlags, dValue);
    return text.GetText();
}

}   // namespace

TEST(NumberText, Integers)
{
    EXPECT_EQ(Number(1234567, 0, 10, KxString::GROUP_DIGITS), L"1,234,567");
    EXPECT_EQ(Number(123, 0, 10, KxString::GROUP_DIGITS), L"123");
    // The minimum counts digits only: 255 is ff, padded to 00ff, and the prefix comes in front. In
    // the next case the blanks likewise stand between the minus and the digit.
    EXPECT_EQ(Number(255, 4, 16, KxString::HEX_PREFIX | KxString::LOWER_CASE_DIGITS), L"0x00ff");
    EXPECT_EQ(Number(-5, 4, 10, KxString::BLANKS_FOR_ZEROS), L"-   5");
    EXPECT_EQ(Number(0, 0, 10, KxString::PLUS_SIGN), L"0");
    EXPECT_EQ(Number(std::numeric_limits<int64_t>::min(), 0, 10, 0), L"-9223372036854775808");
    EXPECT_EQ(Number(1, 0, 37, 0), L"");
    // The last digit alone does not decide the suffix: 11, 12 and 111 take th, while 101 takes st
    // again.
    const std::pair<int, const wchar_t*> aOrdinals[] = {{1, L"1st"},   {2, L"2nd"},   {3, L"3rd"},     {4, L"4th"},
                                                        {11, L"11th"}, {12, L"12th"}, {101, L"101st"}, {111, L"111th"}};
    for (const auto& [nValue, pText] : aOrdinals)
        EXPECT_EQ(Number(nValue, 0, 10, KxString::ORDINAL_SUFFIX), pText);
}

TEST(NumberText, NumbersThatDoNotFitEndInAQuestionMark)
{
    // A 64-bit value needs at most 64 digits, even in base 2, so 65 is one too many. The text is
    // then 30 digits and the question mark, 31 characters, with or without grouping.
    EXPECT_EQ(Number(7, 65, 10, 0), std::wstring(30, '0') + L"?");
    EXPECT_EQ(Number(7, 65, 10, KxString::GROUP_DIGITS).size(), 31u);
    // Adding a place for the sign to INT_MAX would overflow an int, so the limit has to apply
    // before such sums.
    EXPECT_EQ(Number(-1, std::numeric_limits<int>::max(), 2, 0).back(), L'?');
}

TEST(NumberText, Doubles)
{
    EXPECT_EQ(Double(2.0), L"2");
    EXPECT_EQ(Double(1.1), L"1.1000000000000001");
    EXPECT_EQ(Double(1e-7), L"0.0000001");
    EXPECT_EQ(Double(-0.0), L"0");
    EXPECT_EQ(Double(3.14159, 2), L"3.14");
    EXPECT_EQ(Double(2.0, 2, true), L"2.00");
    // The double nearest to 1.005 lies slightly below it, so it rounds down to 1.00, and without
    // bFixed the zeros go too.
    EXPECT_EQ(Double(1.005, 2), L"1");
    EXPECT_EQ(Double(2.96, 1), L"3");
    EXPECT_EQ(Double(2.96, 1, true), L"3.0");
    EXPECT_EQ(Double(0.05, 1, true), L"0.1");
    // A half rounds away from zero here, where printf with its usual rounding to even would give
    // 2.
    EXPECT_EQ(Double(2.5, 0, true), L"3");
    EXPECT_EQ(Double(7.5, -1, false, 3), L"007.5");
    // Flag 4 drops the zero before the point, and the 2 further down writes a plus sign.
    EXPECT_EQ(Double(0.25, -1, false, 0, 4), L".25");
    EXPECT_EQ(Double(0.0, 2, true, 0, 4), L".00");
    EXPECT_EQ(Double(5.0, 2, true, 0, 2), L"+5.00");
    EXPECT_EQ(Double(std::nan("")), L"?");
    EXPECT_EQ(Double(-1e20), L"-100000000000000000000");
    EXPECT_EQ(Double(std::numeric_limits<double>::max()).size(), 309u);
}

TEST(NumberText, ReadsWholeNumbers)
{
    EXPECT_EQ(KxString(L"2147483648").ToInt(), 2147483647);
    // Values saturate at the same distance on both sides of zero, so the lower limit is
    // -2147483647 and not INT_MIN.
    EXPECT_EQ(KxString(L"-2147483648").ToInt(), -2147483647);
    EXPECT_EQ(KxString(L" \t+7a").ToInt(), 7);
    EXPECT_EQ(KxString(L"-a").ToInt(), 0);
    EXPECT_EQ(KxString(L"\uFF11\uFF12").ToInt(), 12);
    // The magnitude 2^64 saturates at 2^64 - 1, and negating that in unsigned arithmetic gives 1.
    EXPECT_EQ(KxString(L"-18446744073709551616").ToUInt64(), 1u);
    EXPECT_EQ(KxString(L"10K").ToInt64WithUnit(), 10240);
    EXPECT_EQ(KxString(L"2 m").ToInt64WithUnit(), 2097152);
    EXPECT_EQ(KxString(L"5G").ToInt64WithUnit(), 5);
    EXPECT_EQ(KxString(L"-9000000000000000000M").ToInt64WithUnit(), -std::numeric_limits<int64_t>::max());
    EXPECT_EQ(KxString(L"0x1F").HexToInt(), 31u);
    EXPECT_EQ(KxString(L"ff:ff").HexToInt(), 255u);
    EXPECT_EQ(KxString(L"100000000").HexToInt(), 0xFFFFFFFF);
    // Hexadecimal reading skips no leading blanks, so it stops before the first digit, whereas
    // ToInt above accepts a blank and a tab.
    EXPECT_EQ(KxString(L" 0x1F").HexToInt(), 0u);
    EXPECT_EQ(KxString(L"-1").HexToInt64(), ~0ull);
    int nUsed = 0;
    // The two blanks and the sign count as used although no digit follows.
    EXPECT_EQ(KxString::TextToInt(L"  -", &nUsed), 0);
    EXPECT_EQ(nUsed, 3);
}

TEST(NumberText, ReadsDoubles)
{
    int nUsed = 0;
    EXPECT_EQ(KxString::ToDouble(L"2.5e3", &nUsed, true, 1000, true), 2500);
    EXPECT_EQ(nUsed, 5);
    EXPECT_EQ(KxString::ToDouble(L"1,234.5", nullptr, false, 1000, true), 1234.5);
    EXPECT_EQ(KxString(L"3,5").ToDouble(), 3.5);
    EXPECT_EQ(KxString(L"1.2.3").ToDouble(), 1.2);
    EXPECT_EQ(KxString(L"1e-2").ToDouble(), 0.01);
    EXPECT_EQ(KxString(L"0e99999999999").ToDouble(), 0);
    EXPECT_EQ(KxString(L"100000000000000000000000").ToDouble(), 1e23);
    // An e without digits after it is no exponent, so the value stays 1 however many of them
    // follow.
    const std::wstring longText(1000000, 'e');
    EXPECT_EQ(KxString((L"1" + longText).c_str()).ToDouble(), 1);
}

TEST(NumberText, ReadsTruthAndAddresses)
{
    for (const wchar_t* pText : {L"1", L"yes", L"TRUE", L"0.5"})
        EXPECT_TRUE(KxString(pText).ToBool()) << pText;
    // A minus or a blank in front already makes the answer false, though 0.5 above is true with a
    // whole part of 0.
    for (const wchar_t* pText : {L"", L"0", L"00", L"no", L"-1", L" 1"})
        EXPECT_FALSE(KxString(pText).ToBool()) << pText;
    // With true the first number lands in the highest byte: 192 is C0, 168 is A8. With false the
    // bytes are reversed. Anything but four parts gives 0.
    EXPECT_EQ(KxString(L"192.168.1.2").ToDottedQuad(true), 0xC0A80102);
    EXPECT_EQ(KxString(L"192.168.1.2").ToDottedQuad(false), 0x0201A8C0u);
    EXPECT_EQ(KxString(L"1.2.3").ToDottedQuad(true), 0u);
    EXPECT_EQ(KxString(L"1.2.3.4.5").ToDottedQuad(true), 0u);

    uint8_t aAddress[6];
    EXPECT_TRUE(KxString(L"00:1A:2b-3C.4d|5E").ToMACAddress(aAddress));
    EXPECT_EQ(aAddress[5], 0x5E);
    // An empty piece counts as a zero byte and a final separator only ends the piece before it, so
    // this text holds five bytes and fails. Its 1A must not reach the array, which still has the
    // 00 of the call before.
    EXPECT_TRUE(KxString(L"1A::2B:3C--").ToMACAddress(aAddress) == false);
    EXPECT_EQ(aAddress[0], 0);
    // Here the same counting gives exactly six: 00, 00, 1A, 2B, 3C, 4D, which puts 1A at index 2.
    EXPECT_TRUE(KxString(L"00--1A-2B-3C-4D-").ToMACAddress(aAddress));
    EXPECT_EQ(aAddress[2], 0x1A);
    EXPECT_FALSE(KxString(L"00:1A:2B:3C:4D:100").ToMACAddress(aAddress));
}

TEST(FormatText, Conversions)
{
    for (FormatCase& test : GetFormatCases())
    {
        KxString text;
        FormatArgsToString(test.pFormat, test.GetArgs().data(), int(test.args.size()), &text);
        EXPECT_EQ(text.GetText(), test.expected) << test.pFormat;
    }
    // A number given to %s and a conversion without an argument both come out as nothing.
    EXPECT_STREQ(FormatString(L"%s%s and %s", 1, KxString(L"a")), L"a and ");
    EXPECT_STREQ(FormatString(L"100%%"), L"100%");
}

TEST(FormatText, MayUseTheStringItself)
{
    KxString text(L"ab");
    // Both arguments live in the block that is about to be replaced, so they have to be read
    // before the old text goes.
    text.Format(L"%s-%s", text, text.GetText());
    EXPECT_STREQ(text, L"ab-ab");
    text.AppendFormat(L"%s%20s", text, text.GetText());
    EXPECT_STREQ(text, L"ab-abab-abab-ab");
    // Without arguments the member Format takes the text as it stands, so both signs stay, unlike
    // in FormatString above.
    text.Format(L"100%%");
    EXPECT_STREQ(text, L"100%%");
    text.Format20(L"%d%d%d%d%d%d", 1, 2, 3, 4, 5, 6);
    EXPECT_STREQ(text, L"123456");
}
