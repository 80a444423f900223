/*
 * Checks two text formats: tokens of the form "(length:text)" and GUIDs. Tokens are appended to
 * one string and then either read by a moving position or taken off the front. Reading is strict
 * and falls back to a default, while taking accepts damaged tokens.
 */
#include "KxCoreLib/text/KxGuid.h"
#include "tests/text/PrintKxString.h"

TEST(TokenText, WritesAndReadsLists)
{
    KxString list;
    list.AppendLengthPrefixed(L"abc");
    list.AppendLengthPrefixed(nullptr);
    list.AppendLengthPrefixedInt(-12);
    list.AppendLengthPrefixedDouble(0.5);
    list.AppendLengthPrefixed(L"a(b)c");
    // The length tells where a token ends, so "a(b)c" needs no escaping; a null text is written as
    // an empty one.
    EXPECT_EQ(list, L"(3:abc)(0:)(3:-12)(3:0.5)(5:a(b)c)");

    int nPos = 0;
    KxString text;
    EXPECT_TRUE(list.ReadLengthPrefixed(nPos, text, L"none"));
    EXPECT_EQ(text, L"abc");
    // The empty token gives the default 7, yet the position moves past it to -12.
    EXPECT_EQ(list.ReadLengthPrefixedInt(nPos, 7), 7);
    EXPECT_EQ(list.ReadLengthPrefixedInt(nPos, 7), -12);
    // The three tokens read take 7 + 4 + 7 = 18 characters; without them the double stands in
    // front for the Take call.
    list.DeleteLeft(nPos);
    EXPECT_EQ(list.TakeLengthPrefixedDouble(0, true), 0.5);
    EXPECT_EQ(list.TakeLengthPrefixed(L"", true), L"a(b)c");
    EXPECT_TRUE(list.IsEmpty());

    list = L"(1:a)";
    // The list is its own argument, so its length 5 and its text must be those from before the
    // append.
    list.AppendLengthPrefixed(list);
    EXPECT_EQ(list, L"(1:a)(5:(1:a))");
}

TEST(TokenText, MalformedTokensGiveTheDefault)
{
    // The position shows where reading stopped, such as 3, just behind the colon. 4294967299 is
    // 2^32 + 3: cut to 32 bits it would be 3 and fit "abc". 2147483647 is the largest int, so
    // adding a position to it would overflow.
    const struct
    {
        const wchar_t* pText;
        int nPosition;
    } aCases[] = {{L"(3:ab)", 3},
                  {L"(2:abc)", 3},
                  {L"(x:a)", 1},
                  {L"(:a)", 2},
                  {L"", 0},
                  {L"(12", 3},
                  {L"(4294967299:abc)", 12},
                  {L"(2147483647:abc)", 12}};
    for (const auto& [pText, nPosition] : aCases)
    {
        int nPos = 0;
        KxString text;
        EXPECT_FALSE(KxString(pText).ReadLengthPrefixed(nPos, text, L"none")) << pText;
        EXPECT_EQ(text, L"none");
        EXPECT_EQ(nPos, nPosition) << pText;
    }
    KxString text(L"(3:abcXYZ");
    // One character behind the text is dropped without a check that it is a parenthesis, here the
    // X.
    EXPECT_EQ(text.TakeLengthPrefixed(L"", true), L"abc");
    EXPECT_EQ(text, L"YZ");
    text = L"(2147483647:ab)";
    EXPECT_EQ(text.TakeLengthPrefixed(L"", true), L"ab)");
    EXPECT_EQ(text, L"");
    EXPECT_FALSE(KxString::IsLengthPrefixed(L"(:x)"));
}

TEST(Guid, TextForms)
{
    const GUID guid = {0x12345678, 0xABCD, 1, {1, 2, 3, 4, 5, 6, 7, 8}};
    EXPECT_EQ(GUIDToString(guid), L"{12345678-ABCD-0001-0102-030405060708}");
    // The first three fields appear with their bytes in little-endian order, so 12345678 starts
    // with 78; the last eight bytes keep their order.
    EXPECT_EQ(GUIDToHex(guid), L"78563412CDAB01000102030405060708");
    GUID read;
    for (const wchar_t* pText : {L"{12345678-ABCD-0001-0102-030405060708}", L"12345678-abcd-0001-0102-030405060708"})
    {
        StringToGUID(read, pText);
        EXPECT_EQ(read, guid) << pText;
    }
    // The first two have the right 36 characters but a wrong layout. As read still holds the GUID
    // from above, the first pass also shows that a failure clears it.
    for (const wchar_t* pText : {L" 12345678-ABCD-0001-0102-03040506070", L"12345678ABCD-0001-0102-0304050607080",
                                 L"{12345678-ABCD-0001-0102-030405060708", L""})
    {
        StringToGUID(read, pText);
        EXPECT_EQ(read, GUID{}) << pText;
    }
    GUID other;
    CreateGUID(read);
    CreateGUID(other);
    EXPECT_FALSE(read == other);
}
