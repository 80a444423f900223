/*
 * Times conversions between wide text and UTF-8, UTF-16, base64, numbers and formatted text, each
 * with a common library and with the Kx classes. The encoding tests get their input from MakeText,
 * whose two arguments choose the sample and the length, and their library half runs through
 * ConvertWithIconv. Input that stays the same is prepared before the timed loop, while each pass
 * makes its result anew, so creating the result counts on both sides.
 */
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxFormat.h"

#include <benchmark/benchmark.h>

#include <cwchar>
#include <iconv.h>
#include <openssl/evp.h>
#include <string>

// Texts of 20 characters and of 100,000: 0 English, 1 French, 2 Russian, 3 Japanese with some emoji.
static std::wstring MakeText(const benchmark::State& state)
{
    // The samples differ in bytes per character. Ten characters of the Japanese one, with its one
    // emoji, take 9 * 3 + 4 = 31 bytes in UTF-8 and 11 units in UTF-16, where the emoji needs a
    // pair.
    static const wchar_t* const aSamples[] = {
        L"The quick brown fox ", L"Voil\u00e0 l'\u00e9t\u00e9 du ma\u00eetre ",
        L"\u0421\u044a\u0435\u0448\u044c \u0435\u0449\u0451 \u044d\u0442\u0438\u0445 ",
        L"\u3044\u308d\u306f\u306b\u307b\u3078\u3068\U0001F600\u3061\u308a"};
    const size_t nLength = size_t(state.range(1));
    std::wstring text;
    // Appends whole samples until the length is reached or passed; the French one has 22
    // characters, so a text of 20 loses its last two below.
    while (text.size() < nLength)
        text += aSamples[state.range(0)];
    return text.substr(0, nLength);
}

static std::string MakeUTF8(const benchmark::State& state)
{
    // The temporary KxStringUTF8 lives until the returned string has copied its text.
    return KxStringUTF8(KxString(MakeText(state).c_str())).GetText();
}

// Four samples times two lengths make eight runs; range(0) is the sample and range(1) the length.
#define TEXTS ArgsProduct({{0, 1, 2, 3}, {20, 100000}})

// What iconv does in one call, with a result of a size that is always enough.
template <class OUT>
static void ConvertWithIconv(benchmark::State& state, const char* pTo, const char* pFrom, const void* pText,
                             size_t nBytes, size_t nMaximum)
{
    // Takes the target before the source. One converter serves all passes, so opening it is not
    // timed.
    const iconv_t converter = iconv_open(pTo, pFrom);
    for (auto _ : state)
    {
        // nMaximum counts units of OUT, not bytes. Filling them with zeros belongs to the measured
        // time.
        std::basic_string<OUT> out(nMaximum, 0);
        // iconv advances both pointers and counts both sizes down, so all four are set again in
        // each pass. It takes a pointer to non-const text but only reads from it.
        char* pIn = static_cast<char*>(const_cast<void*>(pText));
        char* pOut = reinterpret_cast<char*>(out.data());
        size_t nIn = nBytes;
        size_t nOut = nMaximum * sizeof(OUT);
        iconv(converter, &pIn, &nIn, &pOut, &nOut);
        // nOut now holds the bytes left over. The 20 Russian characters have 37 bytes in UTF-8, so
        // there is room for 37 wide characters or 148 bytes; 80 are used, 68 / 4 = 17 units are
        // left and 37 - 17 = 20 remain.
        out.resize(nMaximum - nOut / sizeof(OUT));
        benchmark::DoNotOptimize(out.data());
    }
    iconv_close(converter);
}

static void FromUTF8_Std(benchmark::State& state)
{
    const std::string text = MakeUTF8(state);
    // A wide character comes from at least one byte, so the number of bytes is room enough.
    ConvertWithIconv<wchar_t>(state, "WCHAR_T", "UTF-8", text.data(), text.size(), text.size());
}
BENCHMARK(FromUTF8_Std)->TEXTS;

static void FromUTF8_Kx(benchmark::State& state)
{
    const std::string text = MakeUTF8(state);
    for (auto _ : state)
    {
        KxString out;
        // Gets no length, unlike iconv, so finding the closing zero is part of the time.
        out.SetUTF8(text.c_str());
        benchmark::DoNotOptimize(out.GetText());
    }
}
BENCHMARK(FromUTF8_Kx)->TEXTS;

static void ToUTF8_Std(benchmark::State& state)
{
    const std::wstring text = MakeText(state);
    // No character takes more than four bytes in UTF-8.
    ConvertWithIconv<char>(state, "UTF-8", "WCHAR_T", text.data(), text.size() * sizeof(wchar_t), text.size() * 4);
}
BENCHMARK(ToUTF8_Std)->TEXTS;

static void ToUTF8_Kx(benchmark::State& state)
{
    const KxString text(MakeText(state).c_str());
    for (auto _ : state)
        benchmark::DoNotOptimize(KxStringUTF8(text).GetText());
}
BENCHMARK(ToUTF8_Kx)->TEXTS;

static void FromUTF16_Std(benchmark::State& state)
{
    const KxStringUTF16 text(KxString(MakeText(state).c_str()));
    // Counts units up to the closing zero, not characters: an emoji counts as two.
    const size_t nUnits = std::char_traits<char16_t>::length(reinterpret_cast<const char16_t*>(text.GetText()));
    ConvertWithIconv<wchar_t>(state, "WCHAR_T", "UTF-16LE", text.GetText(), nUnits * 2, nUnits);
}
BENCHMARK(FromUTF16_Std)->TEXTS;

static void FromUTF16_Kx(benchmark::State& state)
{
    const KxStringUTF16 text(KxString(MakeText(state).c_str()));
    for (auto _ : state)
    {
        KxString out;
        out.SetUTF16(text);
        benchmark::DoNotOptimize(out.GetText());
    }
}
BENCHMARK(FromUTF16_Kx)->TEXTS;

static void ToUTF16_Std(benchmark::State& state)
{
    const std::wstring text = MakeText(state);
    // Two units for each character are the most that UTF-16 needs. The byte order is named because
    // for plain UTF-16 iconv may put a byte order mark in front.
    ConvertWithIconv<char16_t>(state, "UTF-16LE", "WCHAR_T", text.data(), text.size() * sizeof(wchar_t),
                               text.size() * 2);
}
BENCHMARK(ToUTF16_Std)->TEXTS;

static void ToUTF16_Kx(benchmark::State& state)
{
    const KxString text(MakeText(state).c_str());
    for (auto _ : state)
        benchmark::DoNotOptimize(KxStringUTF16(text).GetText());
}
BENCHMARK(ToUTF16_Kx)->TEXTS;

static void ToBase64_Std(benchmark::State& state)
{
    const std::string data = MakeUTF8(state);
    for (auto _ : state)
    {
        // Four characters for each full group of three bytes, four more for a rest and one for the
        // closing zero. For 20 bytes that is 6 * 4 + 5 = 29, of which EVP_EncodeBlock fills 28 and
        // the zero.
        std::string out(data.size() / 3 * 4 + 5, 0);
        EVP_EncodeBlock(reinterpret_cast<uint8_t*>(out.data()), reinterpret_cast<const uint8_t*>(data.data()),
                        int(data.size()));
        // Widened within the timed part, because the result in ToBase64_Kx is a KxString.
        benchmark::DoNotOptimize(std::wstring(out.begin(), out.end()).data());
    }
}
// Sample 0 has one byte a character, so the data is exactly 20 or 100,000 bytes long.
BENCHMARK(ToBase64_Std)->Args({0, 20})->Args({0, 100000});

static void ToBase64_Kx(benchmark::State& state)
{
    const std::string data = MakeUTF8(state);
    for (auto _ : state)
    {
        KxString out;
        out.SetBase64(reinterpret_cast<const uint8_t*>(data.data()), int64_t(data.size()), false);
        benchmark::DoNotOptimize(out.GetText());
    }
}
BENCHMARK(ToBase64_Kx)->Args({0, 20})->Args({0, 100000});

static void FromBase64_Std(benchmark::State& state)
{
    const std::string data = MakeUTF8(state);
    std::string encoded(data.size() / 3 * 4 + 5, 0);
    // The result leaves out the closing zero: 28 for 20 bytes.
    const int nLength = EVP_EncodeBlock(reinterpret_cast<uint8_t*>(encoded.data()),
                                        reinterpret_cast<const uint8_t*>(data.data()), int(data.size()));
    const std::wstring wide(encoded.begin(), encoded.end());
    for (auto _ : state)
    {
        // Narrowing the text is timed, as the Kx half starts from wide text too.
        const std::string text(wide.begin(), wide.end());
        // More room than needed: four characters give three bytes, padding included, so 28
        // characters fill 21 bytes.
        std::string out(size_t(nLength), 0);
        EVP_DecodeBlock(reinterpret_cast<uint8_t*>(out.data()), reinterpret_cast<const uint8_t*>(text.data()), nLength);
        benchmark::DoNotOptimize(out.data());
    }
}
BENCHMARK(FromBase64_Std)->Args({0, 20})->Args({0, 100000});

static void FromBase64_Kx(benchmark::State& state)
{
    const std::string data = MakeUTF8(state);
    KxString text;
    text.SetBase64(reinterpret_cast<const uint8_t*>(data.data()), int64_t(data.size()), false);
    for (auto _ : state)
    {
        KxBuffer out;
        text.Base64ToBuffer(out);
        benchmark::DoNotOptimize(out.GetData());
    }
}
BENCHMARK(FromBase64_Kx)->Args({0, 20})->Args({0, 100000});

static void IntegerToText_Std(benchmark::State& state)
{
    for (int n = 1; auto _ : state)
        benchmark::DoNotOptimize(std::to_wstring(n = n * 69069 + 1).data());
}
BENCHMARK(IntegerToText_Std);

static void IntegerToText_Kx(benchmark::State& state)
{
    for (int n = 1; auto _ : state)
    {
        KxString text;
        text.SetNumberInt(n = n * 69069 + 1);
        benchmark::DoNotOptimize(text.GetText());
    }
}
BENCHMARK(IntegerToText_Kx);

static void TextToInteger_Std(benchmark::State& state)
{
    const std::wstring text = L"1234567";
    for (auto _ : state)
        benchmark::DoNotOptimize(wcstol(text.c_str(), nullptr, 10));
}
BENCHMARK(TextToInteger_Std);

static void TextToInteger_Kx(benchmark::State& state)
{
    const KxString text = L"1234567";
    for (auto _ : state)
        benchmark::DoNotOptimize(text.ToInt());
}
BENCHMARK(TextToInteger_Kx);

static void DoubleToText_Std(benchmark::State& state)
{
    // d moves on in each pass, to 1.301, 2.601 and so on, so one text cannot be made ahead and
    // used again.
    for (double d = 0.001; auto _ : state)
        benchmark::DoNotOptimize(std::to_wstring(d += 1.3).data());
}
BENCHMARK(DoubleToText_Std);

static void DoubleToText_Kx(benchmark::State& state)
{
    for (double d = 0.001; auto _ : state)
    {
        KxString text;
        text.SetDouble(6, true, 0, 0, d += 1.3);
        benchmark::DoNotOptimize(text.GetText());
    }
}
BENCHMARK(DoubleToText_Kx);

static void TextToDouble_Std(benchmark::State& state)
{
    const std::wstring text = L"1234.5678";
    // wcstod follows the locale. With a decimal comma it would stop at the point and give 1234.
    for (auto _ : state)
        benchmark::DoNotOptimize(wcstod(text.c_str(), nullptr));
}
BENCHMARK(TextToDouble_Std);

static void TextToDouble_Kx(benchmark::State& state)
{
    const KxString text = L"1234.5678";
    for (auto _ : state)
        benchmark::DoNotOptimize(text.ToDouble());
}
BENCHMARK(TextToDouble_Kx);

static void FormattedText_Std(benchmark::State& state)
{
    for (int n = 0; auto _ : state)
    {
        // With ten digits for n the text has 52 characters, so it fits and swprintf does not
        // return the negative number that stands for too little room.
        wchar_t aText[200];
        const int nLength =
            swprintf(aText, 200, L"Track %d of %d: %ls (%.2f)", n++, 12, L"A song of some length", 3.25);
        benchmark::DoNotOptimize(std::wstring(aText, size_t(nLength)).data());
    }
}
BENCHMARK(FormattedText_Std);

static void FormattedText_Kx(benchmark::State& state)
{
    // Here %s is given wide text, for which swprintf needs %ls.
    for (int n = 0; auto _ : state)
        benchmark::DoNotOptimize(
            FormatString(L"Track %d of %d: %s (%.2f)", n++, 12, L"A song of some length", 3.25).GetText());
}
BENCHMARK(FormattedText_Kx);
