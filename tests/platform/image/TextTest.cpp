/*
 * Checks how the image library measures and draws text, from line heights and alignment to tags,
 * mnemonics and broken input. Widths depend on the installed font, so they are compared with other
 * measured widths, whereas heights are fixed numbers. TextTest wraps measuring and drawing in
 * short helpers. Descriptor and Strings supply font descriptors with string memory and count its
 * blocks, so that a leaked or doubly freed name shows.
 */
#include "interfaces/IKxStringManager.h"
#include "interfaces/KxFontData.h"
#include "tests/platform/image/ImageTest.h"

#include <cstdlib>
#include <cwchar>
#include <random>

namespace
{

// As a width it means that lines end at line breaks alone.
constexpr int NO_LIMIT = 0x7FFFFFFF;

// Stands in for the core library, whose strings the descriptors of fonts hold.
class Strings : public IKxStringManager
{
public:
    KxStringData* Allocate(int nChars, bool) override
    {
        m_nBlocks++;
        // One block holds the header and, behind it, the characters with one more for the closing
        // zero.
        void* block = std::malloc(sizeof(KxStringData) + size_t(nChars + 1) * sizeof(wchar_t));
        return new (block) KxStringData{this, nChars, nChars + 1, 1, 0};
    }
    void Free(KxStringData* pData) override
    {
        m_nBlocks--;
        std::free(pData);
    }
    wchar_t* CreateString(const wchar_t* pText, int nLength, int, bool, bool, bool) override
    {
        // Copies the closing zero along with the text, so pText must have one at nLength.
        return std::wmemcpy(Allocate(nLength, false)->GetText(), pText, size_t(nLength) + 1);
    }
    // This and the next three answer null; strings come from CreateString and Allocate alone.
    wchar_t* CreateFromNarrow(const char*) override { return nullptr; }
    wchar_t* AllocateZeroed(int) override { return nullptr; }
    wchar_t* AllocateEmpty() override { return nullptr; }
    wchar_t* GetNilString() override { return nullptr; }

    int m_nBlocks = 0;
};

// A descriptor as the core library would hand it over.
struct Descriptor : KxFontData
{
    // The name is made in the body because m_strings is constructed after the base class and could
    // not be used in its initialiser. The other fields of the font start at zero.
    Descriptor() : KxFontData{} { m_pTypeName = m_strings.CreateString(L"", 0, 0, false, true, false); }
    ~Descriptor()
    {
        KxStringData::Release(KxStringData::FromText(m_pTypeName));
        // Whatever the library put into the descriptor must have been released through the same
        // manager by now: a positive count is a leak, a negative one a block freed twice.
        EXPECT_EQ(m_strings.m_nBlocks, 0);
    }
    // The step through the base class gives the address of the KxFontData part, which is what the
    // library expects.
    KxFontDescriptor* Get() { return reinterpret_cast<KxFontDescriptor*>(static_cast<KxFontData*>(this)); }

    Strings m_strings;
};

class TextTest : public ImageTest
{
protected:
    // By default the text is measured as it stands. Pass 0 as the format to have font tags read; a
    // null font means the default one.
    int GetWidth(const std::wstring& text, uint32_t nFormat = KX_TEXT_PLAIN, IKxFont* pFont = nullptr)
    {
        return m_pFonts->GetTextExtent(text.c_str(), pFont, nFormat, NO_LIMIT).cx;
    }
    int GetHeight(const std::wstring& text, int nWidth, IKxFont* pFont = nullptr)
    {
        return m_pFonts->GetTextExtent(text.c_str(), pFont, 0, nWidth).cy;
    }
    // Draws black on white and answers what was reported as covered.
    KxRect Draw(IKxImage& image, const std::wstring& text, KxRect rect, uint32_t nFormat)
    {
        // Starting from white each time lets one picture serve several drawings, and gives FindInk
        // a clean corner to compare with.
        image.Erase(0xFFFFFF, 255);
        // DrawText writes the covered area into the rectangle. It is a copy here, so the caller's
        // own stays as it was.
        image.DrawText(text.c_str(), &rect, 0, nullptr, nFormat, -1);
        return rect;
    }
};

}   // namespace

// Rows, buttons and fields get their heights from it.
TEST_F(TextTest, LinesHaveTwentyPixelsForThirteenOfTheFont)
{
    Descriptor descriptor;
    ASSERT_TRUE(m_pFonts->GetDefaultDescriptor(descriptor.Get()));
    EXPECT_EQ(std::wstring(descriptor.m_pTypeName), L"sans-serif");
    for (const double scale : {1.0, 1.5, 2.0})
    {
        // The height takes fractions: 13, 19.5 and 26 pixels have to give lines of 20, 30 and 40.
        descriptor.m_nHeight = 13 * scale;
        IKxFont* font = m_pFonts->CreateFromDescriptor(descriptor.Get());
        const int line = int(20 * scale);
        EXPECT_EQ(font->GetLineHeight(), line);
        EXPECT_EQ(GetHeight(L"", NO_LIMIT, font), line);
        EXPECT_EQ(GetHeight(L"Text\nof\nthree lines", NO_LIMIT, font), 3 * line);
        font->Release();
    }
}

TEST_F(TextTest, AFontTellsWhatItWasMadeFrom)
{
    Descriptor descriptor;
    descriptor.m_nWeight = 700;
    // A negative height is in points, at 96 pixels for 72 points: 9 * 96 / 72 = 12. Lines are
    // about 20 / 13 of that, which gives 18.
    descriptor.m_nHeight = -9;
    descriptor.m_bItalic = true;
    descriptor.m_nFlags = 5;
    IKxFont* font = m_pFonts->CreateFromDescriptor(descriptor.Get());
    EXPECT_EQ(font->GetLineHeight(), 18) << "9 points are 12 pixels";

    // Holds an empty name of its own, which GetDescriptor has to replace; the destructor then
    // checks the count of blocks.
    Descriptor answer;
    ASSERT_TRUE(font->GetDescriptor(answer.Get()));
    EXPECT_EQ(std::wstring(answer.m_pTypeName), L"sans-serif") << "no family is the default one";
    EXPECT_EQ(answer.m_nWeight, 700);
    // The answer is in points again, not in the 12 pixels they became, so a descriptor can make
    // the round trip unchanged.
    EXPECT_EQ(answer.m_nHeight, -9);
    EXPECT_TRUE(answer.m_bItalic);
    EXPECT_FALSE(answer.m_bStrikeout);
    EXPECT_EQ(answer.m_nFlags, 5);
    EXPECT_FALSE(font->GetDescriptor(nullptr));

    IKxFont* bold = m_pFonts->CreateForControl(100, 175, false);
    EXPECT_GT(GetWidth(L"wider", 0, bold), GetWidth(L"wider"));
    EXPECT_GT(m_pFonts->CreateForControl(150, 100, false)->GetLineHeight(), 25);
}

// Edit fields measure and draw that way.
TEST_F(TextTest, LettersMeasuredOneByOneAreAsWideAsTheText)
{
    const std::wstring text = L"0123456789 hums";
    int sum = 0;
    for (const wchar_t c : text)
        sum += GetWidth(std::wstring(1, c));
    // A caret placed by adding up letters would drift from the drawn text if pairs were kerned or
    // only the total were rounded.
    EXPECT_EQ(sum, GetWidth(text));
}

TEST_F(TextTest, TheCoveredRectangleComesBack)
{
    const auto image = Make(200, 100);
    const int width = GetWidth(L"Play");
    // The room is 40 wider than the text and 50 high. Centred, that leaves 20 at the left and (50
    // - 20) / 2 = 15 above, hence 30, 25. At the right and bottom the text starts at 10 + 40 = 50
    // and 60 - 20 = 40.
    const KxRect room{10, 10, 10 + width + 40, 60};
    const struct
    {
        uint32_t nFormat;
        int x, y;
    } cases[] = {{0, 10, 10},
                 {KX_TEXT_CENTER | KX_TEXT_MIDDLE, 30, 25},
                 {KX_TEXT_RIGHT | KX_TEXT_BOTTOM | KX_TEXT_ONE_LINE, 50, 40}};
    for (const auto& place : cases)
    {
        const KxRect covered = Draw(*image, L"Play", room, place.nFormat);
        EXPECT_EQ(ToText(covered), ToText({place.x, place.y, place.x + width, place.y + 20}));
        const KxRect ink = FindInk(*image);
        EXPECT_GE(ink.left, covered.left);
        EXPECT_LE(ink.right, covered.right);
        // The letters leave at least 3 pixels free above and 1 below within the line of 20.
        EXPECT_GE(ink.top, covered.top + 3);
        EXPECT_LE(ink.bottom, covered.bottom - 1);
    }
    // An empty text still covers the height of one line, but no width. An empty rectangle comes
    // back as it was.
    EXPECT_EQ(ToText(Draw(*image, L"", room, 0)), "10 10 10 30");
    EXPECT_EQ(ToText(Draw(*image, L"Play", {5, 5, 5, 5}, 0)), "5 5 5 5");
}

// The second drawing goes another way than the first, and must look the same.
TEST_F(TextTest, ATextLooksTheSameEachTime)
{
    const auto first = Make(300, 60);
    const auto second = Make(300, 60);
    // Between them the texts bring in an umlaut, coloured parts, a line break and a character
    // beyond the 16-bit range.
    for (const wchar_t* text : {L"Wäsche & Typography", L"<font color=\"#2563C4\">blue</font> and black",
                                L"two\nlines that are no wider", L"A \U0001F600 face"})
        for (const uint32_t format : {0U, uint32_t(KX_TEXT_UNDERLINE | KX_TEXT_CENTER), uint32_t(KX_TEXT_MNEMONICS)})
        {
            // Done before each pair, so the first drawing has to lay the text out anew and the
            // second can use what was kept.
            m_pApp->Uninitialize(false);   // forgets the texts
            const KxRect room{3, 3, 290, 50};
            const std::string covered = ToText(Draw(*first, text, room, format));
            EXPECT_EQ(ToText(Draw(*second, text, room, format)), covered);
            for (int y = 0; y < 60; y++)
                for (int x = 0; x < 300; x++)
                    ASSERT_EQ(first->GetPixel(x, y), second->GetPixel(x, y)) << x << " " << y << " " << covered;
        }
}

TEST_F(TextTest, ATextThatDoesNotFitReachesTheEdge)
{
    const auto image = Make(200, 100);
    const KxRect room{10, 10, 70, 90};
    const std::wstring text = L"Much more than sixty pixels of it";
    // The reported right edge is that of the room, not the full width of the text.
    EXPECT_EQ(ToText(Draw(*image, text, room, KX_TEXT_ONE_LINE)), "10 10 70 30");
    EXPECT_LE(FindInk(*image).right, 70);

    const KxRect wrapped = Draw(*image, text, room, 0);
    EXPECT_LE(wrapped.right, 70);
    // Drawing and measuring have to break lines at the same places: the room from 10 to 70 is the
    // width of 60 given to GetHeight.
    EXPECT_EQ(wrapped.bottom - wrapped.top, GetHeight(text, 60));
    EXPECT_GE(wrapped.bottom, 70);
    // Centring moves the lines but must not change where they break.
    EXPECT_EQ(Draw(*image, text, room, KX_TEXT_CENTER).bottom, wrapped.bottom);
    const KxRect ink = FindInk(*image);
    EXPECT_GE(ink.left, 10);
    EXPECT_LE(ink.right, 70);
}

TEST_F(TextTest, OneLineShowsWhatFollowsALineBreak)
{
    // Each of these ends a line in Unicode and has to count as exactly one blank here, neither
    // dropped nor starting a new line.
    for (const wchar_t end : {L'\n', L'\r', L'\v', L'\f', L'\x85', L'\x2028', L'\x2029'})
        EXPECT_EQ(GetWidth(std::wstring(L"Live") + end + L"at the Hall", KX_TEXT_ONE_LINE),
                  GetWidth(L"Live at the Hall"))
            << int(end);
}

// Only the beginning of a long line is laid out.
TEST_F(TextTest, ALongLineEndsAsAShorterOneDoes)
{
    const auto shorter = Make(300, 20);
    const auto longer = Make(300, 20);
    const uint32_t format = KX_TEXT_ONE_LINE | KX_TEXT_PLAIN;
    // The second beginning has 2000 characters without width. A cut after a fixed number of
    // characters would fall before anything visible.
    const std::wstring beginnings[] = {L"The slow movement of ", std::wstring(2000, L'\x200B') + L"all "};
    for (const std::wstring& beginning : beginnings)
    {
        std::wstring text = beginning + std::wstring(100, L'x');
        Draw(*shorter, text, {0, 0, 300, 20}, format);
        // The text already runs past the 300 pixels, so 30000 letters more must not change one
        // pixel inside.
        text.append(30000, L'x');
        EXPECT_EQ(Draw(*longer, text, {0, 0, 300, 20}, format).right, 300);
        for (int x = 0; x < 300; x++)
            for (int y = 0; y < 20; y++)
                ASSERT_EQ(shorter->GetPixel(x, y), longer->GetPixel(x, y)) << x << " " << y;
    }
}

TEST_F(TextTest, OnlyFontTagsAreRead)
{
    const struct
    {
        const wchar_t* pText;
        // Null means that the text is shown as written, tags included.
        const wchar_t* pShown;
    } cases[] = {
        {L"<font color=\"#FF0000\">red</font> car", L"red car"},
        {L"<font color=\"#FF\" bgcolor=\"#2563C4\">found</font>", L"found"},
        {L"<font color=\"#1\">a<font bgcolor=\"#2\">b</font>c</font>", L"abc"},
        {L"<font size=\"100%\">same</font>", L"same"},
        {L"a < b > c", nullptr},
        {L"<b>bold</b>", nullptr},
        {L"<font>none</font>", nullptr},
        {L"<font face=\"x\">face</font>", nullptr},
        {L"<font color=\"#\">no colour</font>", nullptr},
        {L"<font color=\"#FF0000\">never closed", nullptr},
        {L"never opened</font>", nullptr},
        {L"<font color=\"#1\">one</font></font>", L"one</font>"},
        {L"<font color=\"#1\"><font color=\"#1\">one</font>", L"<font color=\"#1\">one"},
        {L"&amp; &lt;", nullptr},
    };
    // Format 0 reads the tags, and the expected text is measured plainly. With a closing tag too
    // many, just that one is shown; with an opening tag too many, one opening tag is.
    for (const auto& text : cases)
        EXPECT_EQ(GetWidth(text.pText, 0), GetWidth(text.pShown ? text.pShown : text.pText)) << text.pText;

    EXPECT_GT(GetWidth(L"<font size=\"175%\">x</font>", 0), GetWidth(L"x"));
    EXPECT_EQ(GetHeight(L"<font size=\"200%\">x</font>", NO_LIMIT), 40);
    // Five times five would be 25 times the line of 20, or 500 pixels. Growth stops at ten times,
    // so nested tags cannot ask for ever larger fonts.
    EXPECT_EQ(GetHeight(L"<font size=\"500%\"><font size=\"500%\">x</font></font>", NO_LIMIT), 200) << "no more";
    const auto image = Make(100, 30);
    Draw(*image, L"<font bgcolor=\"#2563C4\">mark</font>", {0, 0, 100, 30}, 0);
    // The digits in a tag have red first, the same order as GetPixel, unlike the colours passed as
    // numbers.
    EXPECT_EQ(image->GetPixel(1, 3), 0xFF2563C4);
}

TEST_F(TextTest, MnemonicsLoseTheirMark)
{
    // A single mark vanishes, a doubled one leaves one, and one at the very end vanishes too.
    EXPECT_EQ(GetWidth(L"&Save && close&", KX_TEXT_MNEMONICS), GetWidth(L"Save & close"));
    EXPECT_EQ(GetWidth(L"&Save", 0), GetWidth(L"&Save"));
    const auto image = Make(100, 30);
    Draw(*image, L"&n", {1, 1, 100, 30}, KX_TEXT_MNEMONICS);
    // The letter n has no part below the baseline, so the line drawn under it is what takes the
    // ink lower.
    const int marked = FindInk(*image).bottom;
    Draw(*image, L"n", {1, 1, 100, 30}, KX_TEXT_MNEMONICS);
    EXPECT_GT(marked, FindInk(*image).bottom);
}

TEST_F(TextTest, StrangeTextsDoNoHarm)
{
    const auto image = Make(50, 50);
    // Half of a surrogate pair, two values beyond the last Unicode character, control characters,
    // and a mark that reverses the direction of writing.
    const std::wstring broken{wchar_t(0xD800), wchar_t(0x110000), wchar_t(-1), L'\t', L'\r', L'\n', wchar_t(0x202E)};
    // The last value sets every flag at once, including ones that contradict each other.
    for (const uint32_t format : {0U, uint32_t(KX_TEXT_ONE_LINE), 0xFFFFFFFFU})
    {
        Draw(*image, broken, {0, 0, 50, 50}, format);
        Draw(*image, std::wstring(20000, L'm'), {0, 0, 50, 50}, format);
        // This rectangle is about 4.29 billion wide, so right minus left does not fit in an int.
        Draw(*image, L"far away", {-0x7FFFFFFF, -0x7FFFFFFF, 0x7FFFFFFF, 0x7FFFFFFF}, format);
        // Only 15 pixels remain below the largest int, so adding a line of 20 to the top would
        // overflow.
        Draw(*image, L"nowhere", {0x7FFFFFF0, 0x7FFFFFF0, 0x7FFFFFFF, 0x7FFFFFFF}, format);
    }
    for (int left = 0; left < 50; left++)   // only blanks of the text lie in the clip, and it ends before the letter
    {
        // The clip is one pixel wide and moves over the picture column by column.
        image->SetClip({left, 0, left + 1, 50}, 1);
        Draw(*image, L"          i          ", {0, 0, 100, 50}, KX_TEXT_ONE_LINE);
    }
    // Marks above blanks, and both directions, where there is hardly room for a letter.
    const std::wstring letters = L"  d\x05D1\x0301\x200D\n";
    // A fixed seed gives the same 2000 texts in every run, so a failure can be repeated.
    std::mt19937 random(5);
    for (int n = 0; n < 2000; n++)
    {
        std::wstring text;
        for (size_t length = 1 + random() % 12; length > 0; length--)
            text += letters[random() % letters.size()];
        // Texts of 1 to 12 characters are wrapped at 1 to 30 pixels. Even if no letter fits, the
        // layout has to end and give some height.
        EXPECT_GT(GetHeight(text, 1 + int(random() % 30)), 0);
    }
    Descriptor descriptor;
    // Far beyond what an int holds, so the height has to be limited before it becomes pixels. The
    // negative weight must not hinder the font either.
    descriptor.m_nHeight = 1e300;
    descriptor.m_nWeight = -5;
    EXPECT_GT(m_pFonts->CreateFromDescriptor(descriptor.Get())->GetLineHeight(), 0);
}
