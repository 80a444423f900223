/*
 * Checks a byte buffer, and string calls that build on one, against results worked out beforehand:
 * growing and trimming, copying pieces, searching, encrypting, signing, digests and counting up a
 * number suffix. Bytes fills a buffer for several of the tests, and ToHex or ToString turns the
 * outcome into text that can be compared. Steps within a test often share one buffer, so an
 * expected value depends on the calls before it.
 */
#include "KxCoreLib/text/KxBuffer.h"
#include "tests/text/PrintKxString.h"

#include <string>

namespace
{

// The length comes from the string and not from a terminator, so zero bytes inside it survive.
KxBuffer Bytes(const std::string& bytes)
{
    KxBuffer buffer;
    buffer.Set(bytes.data(), int64_t(bytes.size()));
    return buffer;
}

}   // namespace

TEST(Buffer, GrowsAndShrinks)
{
    KxBuffer buffer(10, true);
    const uint8_t* pAdded = buffer.Extend(3, false, 0, false);
    EXPECT_EQ(pAdded, buffer.GetData() + 10);
    EXPECT_EQ(buffer.GetCapacity(), 13);
    // The last false above left the size at 10, so 4 more bytes need 14. That is one over the
    // capacity of 13, and the block grows by the extra 100 to 113.
    buffer.Extend(4, true, 100, true);
    EXPECT_EQ(buffer.GetCapacity(), 113);
    // A size that can't be reached gives null, and the size stays at 14.
    EXPECT_EQ(buffer.Extend(INT64_MAX), nullptr);
    EXPECT_EQ(buffer.GetSize(), 14);
    buffer.FreeExtra(1);
    EXPECT_EQ(buffer.GetCapacity(), 14);
    buffer.PadToMultiple(16, 7, 0);
    EXPECT_EQ(buffer.ToHex().Right(6), L"000707");
    EXPECT_TRUE(buffer.RemoveHead(14));
    EXPECT_EQ(buffer.ToHex(), L"0707");
    // Only 2 bytes are left, yet removing 3 succeeds and empties the buffer, so FreeExtra(0) can
    // then give up the block.
    EXPECT_TRUE(buffer.RemoveTail(3));
    buffer.FreeExtra(0);
    EXPECT_EQ(buffer.GetData(), nullptr);
}

TEST(Buffer, TakesPieces)
{
    KxBuffer buffer = Bytes("abcdef");
    // Source and target are the same object: 3 bytes from offset 2 have to outlive the replacement
    // of the old contents.
    EXPECT_TRUE(buffer.SetFromBuffer(buffer, 3, 2));
    EXPECT_EQ(buffer.ToText(0), L"cde");
    EXPECT_EQ(buffer.ToString(1, 2, false), L"de");
    EXPECT_EQ(buffer.ToString(2, 3, true), L"");
    // A length of -1 reads up to a zero byte. "cde" has none, which gives an empty text, while
    // "ab\0c" below ends after "ab".
    EXPECT_EQ(buffer.ToString(0, -1, true), L"");
    EXPECT_EQ(Bytes(std::string("ab\0c", 4)).ToString(0, -1, true), L"ab");
    KxBuffer other;
    EXPECT_TRUE(other.SetFromBuffer(buffer, 2, -5));
    EXPECT_FALSE(other.SetFromBuffer(buffer, -1, 3));
    EXPECT_TRUE(other.IsEmpty());
    EXPECT_TRUE(other.SetText(L"ab"));
    // The terminator is stored too: 3 characters of 4 bytes each.
    EXPECT_EQ(other.GetSize(), 12);
}

TEST(Buffer, FindsBytesAndBits)
{
    const KxBuffer buffer = Bytes("xabcabc");
    EXPECT_EQ(buffer.Find("abc", 3, 0, 1), 1);
    EXPECT_EQ(buffer.Find("abc", 3, 0, 2), 4);
    EXPECT_EQ(buffer.Find("abc", 3, 5, 1), -1);
    EXPECT_EQ(buffer.FindText("ABC", 2, false), 4);
    EXPECT_EQ(buffer.FindText("ABC", 0, true), -1);
    const KxBuffer bits = Bytes("\x12\x34");
    // Bits count from the highest of the first byte: 0x1234 without its first 4 bits begins with
    // 0x23. From bit 12 only 4 are left, so asking for 5 gives 0.
    EXPECT_EQ(bits.GetBits(4, 8), 0x23u);
    EXPECT_EQ(bits.GetBits(12, 5), 0u);
    KxBuffer random(4, false);
    random.FillRandom(1);
    EXPECT_EQ(random.ToHex(), L"2923BE84");
}

TEST(Buffer, EncryptsAndSigns)
{
    const KxString start(L"0123456789abcdef");
    for (const bool bCBC : {false, true})
    {
        KxBuffer buffer = Bytes(std::string(33, 'x'));
        // CBC refuses a start text of the wrong length, and an empty password without a key is
        // refused too. Neither failure may change the size.
        EXPECT_FALSE(buffer.Encrypt(L"Pass", nullptr, true, L"short"));
        EXPECT_FALSE(buffer.Encrypt(L"", nullptr, bCBC, start));
        EXPECT_EQ(buffer.GetSize(), 33);
        ASSERT_TRUE(buffer.Encrypt(L"Pass", nullptr, bCBC, start));
        EXPECT_EQ(buffer.GetSize(), 64);
        EXPECT_EQ(buffer.Find("xxx", 3, 0, 1), -1);
        // The other case of the password is deliberate: it has to give the same key.
        ASSERT_TRUE(buffer.Decrypt(L"pASS", bCBC, start));
        EXPECT_EQ(buffer.ToString(0, -1, false).GetLength(), 33);
    }
    // The published answer of the cipher for a key and a block of zeros.
    KxBuffer zeros(16, true);
    const uint8_t aKey[16] = {};
    ASSERT_TRUE(zeros.Encrypt(L"", aKey, false, L""));
    EXPECT_EQ(zeros.ToHex().Left(32), L"9F589F5CF6122C32B6BFEC2F2AE8C35A");

    // The literal is split because the e would otherwise be read as another hex digit of \xDF.
    KxString text(L"Gr\xFC\xDF"
                  L"e \x1F600");
    EXPECT_TRUE(text.EncryptToBase64(L"key", true, false, L""));
    EXPECT_TRUE(text.DecryptFromBase64(L"key", 6, false, L""));
    EXPECT_EQ(text, L"Gr\xFC\xDF"
                    L"e \x1F600");

    KxString p, g, x, y, r, s;
    ASSERT_TRUE(KxBuffer::GenerateKeyPair(p, g, x, y));
    // A message of 128 bytes is too long to be signed, as it goes in directly and not as a digest.
    EXPECT_FALSE(Bytes(std::string(128, 'x')).Sign(p, g, x, r, s));
    ASSERT_TRUE(Bytes("message").Sign(p, g, x, r, s));
    EXPECT_TRUE(Bytes("message").Verify(p, g, y, r, s));
    EXPECT_FALSE(Bytes("Message").Verify(p, g, y, r, s));
    EXPECT_FALSE(Bytes("message").Verify(p, g, y, L"*", s));
}

TEST(Buffer, Digests)
{
    KxBuffer digest(20, true);
    Bytes("abc").GetSHA1(digest.GetData());
    EXPECT_EQ(digest.ToHex(), L"A9993E364706816ABA3E25717850C26C9CD0D89D");
    EXPECT_EQ(Bytes("abc").GetCRC64(), 0x58893BB000000000u);
    EXPECT_EQ(KxBuffer().GetCRC64(), 0u);
}

TEST(NumberSuffix, CountsOn)
{
    // A suffix counts only with one to four digits and no leading zero; anything else gets a new "
    // (1)" behind it. The space is kept as found, so "Copy(9)" becomes "Copy(10)".
    const std::pair<const wchar_t*, const wchar_t*> aCases[] = {{L"Copy", L"Copy (1)"},
                                                                {L"Copy (3)", L"Copy (4)"},
                                                                {L"Copy(9)", L"Copy(10)"},
                                                                {L"(3)", L"(4)"},
                                                                {L"", L" (1)"},
                                                                {L"Copy (03)", L"Copy (03) (1)"},
                                                                {L"Copy (12345)", L"Copy (12345) (1)"},
                                                                {L"Copy (2a)", L"Copy (2a) (1)"},
                                                                {L"Copy ()", L"Copy () (1)"},
                                                                {L"Copy (9999)", L"Copy (10000)"}};
    for (const auto& [pText, pExpected] : aCases)
    {
        KxString text(pText);
        text.IncrementNumberSuffix(false);
        EXPECT_EQ(text, pExpected);
    }
    KxString text(L"Copy (5)");
    text.IncrementNumberSuffix(true);
    EXPECT_EQ(text, L"Copy (1)");
}
