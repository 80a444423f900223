/*
 * Checks escaping and quoting, the search for an unescaped character, the expansion of bracketed
 * sections through a callback, and the string hash. The escape tests run one way and then back, so
 * both directions must agree on how the escape character itself is written. The expansion tests
 * use a callback that returns its section in capitals, which makes visible what was handed to it.
 */
#include "KxCoreLib/text/IKxStringExpandCallback.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/text/PrintKxString.h"

TEST(StringEscape, EscapesAndUnescapes)
{
    KxString text(L"a,b\nc\\d\\");
    // The line feed becomes a backslash and the letter n, and the backslash itself is doubled, or
    // the way back would be ambiguous.
    text.EscapeCharacters(L",\n", L'\\');
    EXPECT_EQ(text, L"a\\,b\\nc\\\\d\\\\");
    text.UnescapeCharacters(L'\\');
    EXPECT_EQ(text, L"a,b\nc\\d\\");
    text = L"say \"a\tb\"\\";
    text.AddBackslashEscapes();
    EXPECT_EQ(text, L"say \\\"a\\tb\\\"\\\\");
    text = L"ends in one\\";
    // A single escape character at the end has nothing to escape and stays.
    text.UnescapeCharacters(L'\\');
    EXPECT_EQ(text, L"ends in one\\");

    text = L"Save && E&xit&";
    text.RemoveMarkerChar(L'&');
    EXPECT_EQ(text, L"Save & Exit&");
    // Nothing can be escaped inside single quotes in a shell, so the quote is closed, an escaped
    // one is written, and a new one opened.
    EXPECT_EQ(KxString(L"it's").QuoteForShell(), L"'it'\\''s'");
    EXPECT_EQ(KxString().ShellQuote(), L"''");
}

TEST(StringEscape, FindsTheClosingQuote)
{
    EXPECT_EQ(KxString(L"\"a\\\"b\"c").FindUnescaped(L'"', L'\\', 1), 5);
    // The two backslashes form a pair, so the quote after them at index 5 is a real one.
    EXPECT_EQ(KxString(L"\"C:\\\\\", \"x\"").FindUnescaped(L'"', L'\\', 1), 5);
    EXPECT_EQ(KxString(L"\"last\"").FindUnescaped(L'"', L'\\', 1), 5);
    EXPECT_EQ(KxString(L"\"open\\\"").FindUnescaped(L'"', L'\\', 1), -1);
}

class UpperCaseInner final : public IKxStringExpandCallback
{
public:
    bool Expand(const KxString& inner, KxString& replacement, void* /*pUserData*/) override
    {
        replacement = inner;
        replacement.MakeUpper();
        return true;
    }
};

TEST(StringEscape, ExpandsInnerSectionsFirst)
{
    UpperCaseInner upper;
    const auto Expand = [&](const wchar_t* pText)
    {
        KxString text(pText);
        EXPECT_TRUE(text.ExpandDelimited(L"[", L"]", &upper, L'\\', nullptr));
        return text;
    };
    // The inner c is replaced first, and the callback then gets bCd as the outer section; a and e
    // lie outside and stay small.
    EXPECT_EQ(Expand(L"a[b[c]d]e"), L"aBCDe");
    EXPECT_EQ(Expand(L"a\\[b]"), L"a\\[b]");
    EXPECT_EQ(Expand(L"a]b[c]"), L"a]bC");
    EXPECT_EQ(Expand(L"a[b[c"), L"a[b[c");
    EXPECT_FALSE(KxString(L"[a]").ExpandDelimited(L"[", L"]", nullptr, 0, nullptr));
}

TEST(StringHash, IsTheSameFunctionEverywhere)
{
    // Each step multiplies the hash so far by 65599 and adds the next character, here 97 for a and
    // 98 for b.
    EXPECT_EQ(KxString(L"ab").GetHash(false), 97u * 65599u + 98u);
    EXPECT_EQ(KxString::HashText(nullptr, true), 0u);
    const KxString text(L"Grüße, Ωmega");
    KxString folded(text);
    folded.MakeLower();
    // Ignoring case must give the hash of the text in small letters, also for Ü and Ω. The 32-bit
    // hash is the low half of the 64-bit one.
    EXPECT_EQ(text.GetHash(true), folded.GetHash(false));
    EXPECT_EQ(text.GetHash(true), KxString::HashText64(text, true));
    EXPECT_EQ(uint32_t(text.GetHash(false)), KxString::HashText(text, false));
    EXPECT_EQ(text.GetHash32(true), KxString::HashText(text, true));
}
