/*
 * Checks the conversions between wide text, byte encodings, hex, Base64, URL escapes, entities and
 * numbers. The main test runs a Python script that prints cases, looks up the operation each one
 * names in a table, and compares results as lists of numbers, so that unprintable characters can't
 * disturb the comparison. The small helpers at the top turn such lists into strings and buffers
 * and back. The remaining tests hold fixed cases for malformed, cut off or ambiguous input, where
 * the exact fallback matters, and one feeds random bytes to find reads past the end.
 */
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxByteText.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "tests/text/PrintKxString.h"

#include <bit>
#include <cstring>
#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <random>
#include <sstream>

namespace
{

using Numbers = std::vector<uint64_t>;

// Reads hex numbers separated by white space and stops at the first thing that isn't one. Empty
// text gives an empty list.
Numbers Parse(const std::string& text)
{
    std::istringstream stream(text);
    stream >> std::hex;
    return {std::istream_iterator<uint64_t>(stream), {}};
}

// The string is taken from c_str, so it ends at the first zero: 41 0 42 gives just "A".
KxString ToText(const Numbers& characters)
{
    return std::wstring(characters.begin(), characters.end()).c_str();
}

// Goes by the stored length and not by a terminator, so a zero inside the text shows up in the
// result.
Numbers ToNumbers(const KxString& text)
{
    return {text.GetText(), text.GetText() + text.GetLength()};
}

// The buffer starts without defined contents, which is fine because the copy writes each byte. A
// number above FF would lose its upper bits.
KxBuffer ToBuffer(const Numbers& bytes)
{
    KxBuffer buffer(int64_t(bytes.size()), false);
    std::copy(bytes.begin(), bytes.end(), buffer.GetData());
    return buffer;
}

Numbers ToNumbers(const KxBuffer& buffer)
{
    return {buffer.GetData(), buffer.GetData() + buffer.GetSize()};
}

// For results that are read through a plain pointer: the units up to the first zero, which has to
// be there. Going through the unsigned type keeps the byte E9 as E9; a signed char would be
// widened to FFFFFFFFFFFFFFE9.
template <class UNIT>
Numbers TerminatedToNumbers(const UNIT* pText)
{
    Numbers result;
    for (; *pText; pText++)
        result.push_back(std::make_unsigned_t<UNIT>(*pText));
    return result;
}

// Changes a string in place and answers what became of it.
std::function<Numbers(const Numbers&)> Changed(std::function<void(KxString&)> change)
{
    // The change is captured by value, because the returned function outlives this call and its
    // parameter.
    return [change](const Numbers& input)
    {
        KxString text = ToText(input);
        change(text);
        return ToNumbers(text);
    };
}

// Fills a string from a buffer of the given bytes.
std::function<Numbers(const Numbers&)> FromBytes(std::function<void(KxString&, KxBuffer&)> fill)
{
    return [fill](const Numbers& input)
    {
        KxBuffer buffer = ToBuffer(input);
        KxString text;
        fill(text, buffer);
        return ToNumbers(text);
    };
}

std::map<std::string, std::function<Numbers(const Numbers&)>> GetOperations()
{
    // The keys are the operation names that the script prints, so renaming one here needs the same
    // change there. Numbers come back as 64 bits, and the 32-bit one is widened with its sign
    // first, so -1 is FFFFFFFFFFFFFFFF in both.
    std::map<std::string, std::function<Numbers(const Numbers&)>> operations = {
        {"utf8", [](const Numbers& in) { return TerminatedToNumbers(KxStringUTF8(ToText(in)).GetText()); }},
        {"from_utf8",
         FromBytes([](KxString& text, KxBuffer& bytes) { text = bytes.ToString(0, bytes.GetSize(), true); })},
        {"utf16", [](const Numbers& in) { return TerminatedToNumbers(KxStringUTF16(ToText(in)).GetText()); }},
        {"from_utf16",
         [](const Numbers& in)
         {
             KxString text;
             // The vector has no terminator, so the length has to be passed.
             text.SetUTF16(std::vector<uint16_t>(in.begin(), in.end()).data(), int(in.size()));
             return ToNumbers(text);
         }},
        {"latin1", [](const Numbers& in) { return TerminatedToNumbers(KxStringNarrow(ToText(in), 0).GetText()); }},
        {"detect", FromBytes([](KxString& text, KxBuffer& bytes) { text.SetFromBuffer(bytes, TEXT_DETECT, false); })},
        {"hex", FromBytes([](KxString& text, KxBuffer& bytes) { text = bytes.ToHex(); })},
        {"base64", FromBytes([](KxString& text, KxBuffer& bytes) { text = bytes.ToBase64(false); })},
        {"base64_lines", FromBytes([](KxString& text, KxBuffer& bytes) { text = bytes.ToBase64(true); })},
        {"from_hex",
         [](const Numbers& in)
         {
             KxBuffer buffer;
             // The result of the call isn't looked at: for poor input the comparison is with
             // whatever the buffer then holds.
             buffer.SetFromHex(ToText(in));
             return ToNumbers(buffer);
         }},
        {"from_base64",
         [](const Numbers& in)
         {
             KxBuffer buffer;
             buffer.SetFromBase64(ToText(in));
             return ToNumbers(buffer);
         }},
        {"url", Changed([](KxString& text) { text.URLEncode('%', false); })},
        {"from_url", Changed([](KxString& text) { text.URLDecode(); })},
        {"entities", Changed([](KxString& text) { text.EncodeEntities(8); })},
        {"from_entities", Changed([](KxString& text) { text.DecodeHTMLEntities(); })},
        {"from_escapes", Changed([](KxString& text) { text.DecodeBackslashEscapes(true, false); })},
        {"from_number", [](const Numbers& in) { return Numbers{uint64_t(ToText(in).ToInt64())}; }},
        {"from_number32", [](const Numbers& in) { return Numbers{uint64_t(int64_t(ToText(in).ToInt()))}; }},
        {"from_double", Changed([](KxString& text) { text.SetDouble(3, true, 0, 0, text.ToDouble()); })},
    };
    // Makes one operation for each base and set of flags, which are captured by value since the
    // function is kept in the table.
    const auto formatted = [](int nBase, unsigned nFlags)
    {
        return [nBase, nFlags](const Numbers& in)
        {
            KxString text;
            // Needs at least one number in the input. Its 64 bits are taken as signed, so
            // FFFFFFFFFFFFFFFF is formatted as -1.
            text.SetNumber(int64_t(in[0]), 0, nBase, nFlags);
            return ToNumbers(text);
        };
    };
    operations["number_grouped"] = formatted(10, KxString::GROUP_DIGITS);
    for (int nBase = 2; nBase <= 36; nBase++)
        operations["number_" + std::to_string(nBase)] = formatted(nBase, 0);
    for (unsigned nDecimals = 0; nDecimals <= 8; nDecimals++)
        operations["double_" + std::to_string(nDecimals)] = [nDecimals](const Numbers& in)
        {
            KxString text;
            // The case carries the bits of the double and not its decimal text, so nothing is
            // rounded on the way: 3FF8000000000000 is 1.5.
            text.SetDouble(nDecimals, true, 0, 0, std::bit_cast<double>(in[0]));
            return ToNumbers(text);
        };
    return operations;
}

}   // namespace

TEST(Conversions, AgreeWithPython)
{
    const auto operations = GetOperations();
    // The single quotes keep a path with spaces together for the shell.
    FILE* pCases = popen("python3 '" KX_TEST_DATA "/conversion_cases.py'", "r");
    ASSERT_TRUE(pCases);
    int nCases = 0;
    // getline allocates this block and enlarges it when needed, so one pointer serves all lines
    // and is freed once after the loop.
    char* pLine = nullptr;
    size_t nSize = 0;
    while (getline(&pLine, &nSize, pCases) > 0)
    {
        std::istringstream line(pLine);
        std::string operation, input, expected;
        std::getline(line, operation, '|');
        std::getline(line, input, '|');
        std::getline(line, expected);
        // An unknown operation makes at throw, which fails the test instead of skipping the case.
        EXPECT_EQ(operations.at(operation)(Parse(input)), Parse(expected)) << operation << " of " << input;
        nCases++;
    }
    free(pLine);
    // The exit status shows a script that broke off after printing some good lines, and the count
    // below one that printed too few.
    EXPECT_EQ(pclose(pCases), 0);
    EXPECT_GT(nCases, 9000);
}

TEST(Conversions, BytesThatAreNoUTF8BecomeCharactersOfTheirValue)
{
    // The bytes C0 80 decode to a real character 0, so the expected texts carry a length. ED A0 80
    // gives the lone surrogate D800, and E9 before 42 isn't a complete sequence and stays E9.
    const std::pair<const char*, std::wstring> aCases[] = {{"\xE9\x42", L"\xE9\x42"},
                                                           {"\xE2\x82", L"\xE2\x82"},
                                                           {"\xF8", L"\xF8"},
                                                           {"a\x80", L"a\x80"},
                                                           {"\xC0\x80x", std::wstring(L"\0x", 2)},
                                                           {"\xED\xA0\x80", L"\xD800"},
                                                           {"\xF0\x9F\x98\x80", L"\x1F600"}};
    for (const auto& [pBytes, expected] : aCases)
    {
        KxString text;
        text.SetUTF8(pBytes);
        EXPECT_EQ(std::wstring(text, size_t(text.GetLength())), expected);
        // The counting function has to agree with the conversion on malformed bytes too, or a
        // target sized by it would be too small.
        EXPECT_EQ(UTF8CharacterCount(pBytes), text.GetLength());
    }
    // More characters than the bytes that can begin one.
    KxString text;
    // Of these 1001 bytes only the first can begin a character, but each stray 80 becomes one of
    // its own. A size taken from the leading bytes would be 1 and not 1001.
    text.SetUTF8(("a" + std::string(1000, '\x80')).c_str());
    EXPECT_EQ(text, (L"a" + std::wstring(1000, L'\x80')).c_str());
}

TEST(Conversions, RandomBytesStayWithinTheirBounds)
{
    std::minstd_rand random(1);
    for (int nRound = 0; nRound < 3000; nRound++)
    {
        const int nBytes = int(random() % 40) + 1;
        const auto pBytes = std::make_unique<char[]>(size_t(nBytes));   // the sanitizer watches its end
        // About half of the bytes lie between E0 and FF and so announce more bytes than often
        // follow, which leads the decoder to the end of the block. Zero never occurs.
        for (int n = 0; n < nBytes; n++)
            pBytes[size_t(n)] = char(random() % 2 ? random() % 255 + 1 : 0xE0 + random() % 32);
        KxString text;
        text.SetUTF8WithLength(pBytes.get(), nBytes);
        EXPECT_EQ(UTF8ToWideLength(pBytes.get(), nBytes), text.GetLength());
        KxBuffer buffer;
        buffer.Set(pBytes.get(), nBytes);
        text = buffer.ToText(0);
        // The two low bits of the counter run through the four pairs of flags. Each round works on
        // the text the last one left, and no result is compared: only the memory accesses matter.
        for (unsigned nFlags = 0; nFlags < 4; nFlags++)
        {
            text.URLDecode('%', nFlags & 1, nFlags & 2);
            text.DecodeBackslashEscapes(nFlags & 1, nFlags & 2);
            text.DecodeHTMLEntities();
        }
    }
}

TEST(Conversions, WideTextsWithMarks)
{
    KxString text;
    // FFFE is the byte order mark with its bytes swapped, so 4100 has to be swapped as well and
    // becomes 0041, the letter A.
    const uint16_t aReversed[] = {0xFFFE, 0x4100, 0};
    text.SetUTF16(aReversed, -1, true);
    EXPECT_EQ(text, L"A");
    text.Set(L"\xFEFF"
             L"ab",
             -1, true);
    EXPECT_EQ(text, L"ab");
    // The source points into the string's own text, which must not be freed or overwritten before
    // it is copied.
    text.Set(text.GetText() + 1);
    EXPECT_EQ(text, L"b");
    // A low surrogate before a high one makes no pair, so both stay as separate characters.
    const uint16_t aLone[] = {0xDC00, 0xD800, 0x41, 0};
    text.SetUTF16(aLone);
    EXPECT_EQ(text, L"\xDC00\xD800"
                    L"A");
    text = L"T\t\xE9~";
    text.MakePrintableASCII();
    EXPECT_EQ(text, L"T??~");
}

TEST(Conversions, DetectsTheEncodingOfBytes)
{
    using namespace std::string_literals;
    // The suffix s keeps the zero bytes, at which a plain literal would end. In the fifth case 61
    // 62 is read low byte first as 6261, and the zero after it ends the text. In the sixth a zero
    // follows the mark FF FE, so the text is empty in spite of the A.
    const std::pair<std::string, const wchar_t*> aCases[] = {{"A\0B\0"s, L"AB"},
                                                             {"\xC3\xA9", L"\xE9"},
                                                             {"\xE9", L"\xE9"},
                                                             {"A\0\0\0B\0\0\0"s, L"AB"},
                                                             {"ab\0\0\0cdef"s, L"\x6261"},
                                                             {"\xFF\xFE\0\0A\0\0\0"s, L""},
                                                             {"\xEF\xBB\xBF"
                                                              "A",
                                                              L"A"},
                                                             {"\0\0"s, L""},
                                                             {"", L""}};
    for (const auto& [bytes, pExpected] : aCases)
    {
        KxBuffer buffer;
        buffer.Set(bytes.data(), int64_t(bytes.size()));
        EXPECT_EQ(buffer.ToText(0), pExpected);
    }
    KxBuffer buffer;
    // The last character has 3 of its 4 bytes, and the absent one counts as zero, which still
    // gives b.
    buffer.Set("a\0\0\0b\0\0", 7);   // a character that is cut off ends with the buffer
    KxString text;
    EXPECT_TRUE(text.SetFromBuffer(buffer, TEXT_UTF32, false));
    EXPECT_EQ(text, L"ab");
    buffer.Set("a\0b\0\0\0c", 7);
    // With true, zeros are skipped instead of ending the text, so the c behind them is kept.
    EXPECT_TRUE(text.SetFromBuffer(buffer, TEXT_UTF16, true));
    EXPECT_EQ(text, L"abc");
    EXPECT_TRUE(text.SetFromBuffer(buffer, TEXT_LATIN1, true));
    EXPECT_EQ(text, L"abc");
    // Reading the buffer as text must not leave a terminator or padding in it.
    EXPECT_EQ(buffer.GetSize(), 7);
}

TEST(Conversions, MalformedEscapesStayText)
{
    // Default arguments don't apply through a member pointer, so callers have to pass each
    // argument.
    const auto change = [](const wchar_t* pText, auto member, auto... args)
    {
        KxString text(pText);
        (text.*member)(args...);
        return text;
    };
    for (const wchar_t* pText :
         {L"&foo;", L"&AMP;", L"&#x110000;", L"&#0;", L"&;", L"a & b;", L"&#;", L"&#x;", L"&1234;"})
        EXPECT_EQ(change(pText, &KxString::DecodeHTMLEntities), pText);
    // Looking for a semicolon from each & to the end would take some 500 billion steps here, so
    // the search has to be limited.
    const std::wstring many(1000000, L'&');
    EXPECT_EQ(change(many.c_str(), &KxString::DecodeHTMLEntities), many.c_str());
    EXPECT_EQ(change(L"&#x3C0;&#x7;&65;&nbsp;&&lt;", &KxString::DecodeHTMLEntities), L"\x3C0\x7"
                                                                                     L"A &<");
    // Control characters differ: 7 becomes a question mark, 1 a numeric entity, and the tab stays.
    EXPECT_EQ(change(L"\x7\x1\"'<\t", &KxString::EncodeEntities, 62u), L"?&#x1;&quot;&apos;&lt;\t");

    EXPECT_EQ(change(L"%4%G1%", &KxString::URLDecode, L'%', false, false), L"%4%G1%");
    // With false the result is decoded again: %25 gives %, which makes %41 and then A. With true,
    // as in the next case, it ends after one pass with %41.
    EXPECT_EQ(change(L"%2541", &KxString::URLDecode, L'%', false, false), L"A");
    EXPECT_EQ(change(L"%2541%25%341", &KxString::URLDecode, L'%', true, false), L"%41%41");
    // C3 A9 is valid UTF-8 and makes one character, while the lone e9 falls back to its own value.
    // The wide characters between them pass unchanged.
    EXPECT_EQ(change(L"\x3C0%C3%A9\x3C0%e9", &KxString::URLDecode, L'%', true, false), L"\x3C0\xE9\x3C0\xE9");

    EXPECT_EQ(change(L"\\u12\\ud83d\\ude00\\ud83d", &KxString::DecodeBackslashEscapes, true, false),
              L"\\u12\x1F600\xD83D");
    EXPECT_EQ(change(L"ab\\x41\\x5cx41\\u0041", &KxString::DecodeBackslashEscapes, false, true), L"abAA\\u0041");
}

TEST(Conversions, HexAndBase64OfPoorTexts)
{
    // Padding in the middle counts as zero bytes, so YQ==YWJj gives 61 00 00 before the next
    // group. Missing padding is accepted, but a single left-over character holds only 6 bits and
    // gives no byte.
    const std::pair<const wchar_t*, const wchar_t*> aBase64[] = {{L"YWJj\n", L"616263"},
                                                                 {L"YQ==\r\n", L"61"},
                                                                 {L"YQ==YWJj", L"610000616263"},
                                                                 {L"YWI", L"6162"},
                                                                 {L"YWJjY", L"616263"},
                                                                 {L"YWJj====", L"616263"},
                                                                 {L"", L""}};
    for (const auto& [pText, pHex] : aBase64)
    {
        KxBuffer buffer;
        buffer.SetFromBase64(pText);
        EXPECT_EQ(buffer.ToHex(), pHex) << pText;
    }
    // An odd number of digits is filled up at the front, so ABC is 0A BC. Reading stops at the
    // first character that is no hex digit.
    const std::pair<const wchar_t*, const wchar_t*> aHex[] = {{L"ABC", L"0ABC"}, {L"12G4", L"12"}, {L"1", L"01"}};
    for (const auto& [pText, pHex] : aHex)
    {
        KxBuffer buffer;
        buffer.SetFromHex(pText);
        EXPECT_EQ(buffer.ToHex(), pHex);
    }
    // The text holds 3 bytes and the array 2. The ones show that a failure clears the target and
    // doesn't just leave it alone.
    uint8_t aBytes[2] = {1, 1};
    EXPECT_FALSE(KxString(L"YWJj").Base64ToBytes(aBytes, 2));
    EXPECT_EQ(aBytes[0] + aBytes[1], 0);
}
