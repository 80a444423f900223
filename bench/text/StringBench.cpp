/*
 * Runs the same operations on std::wstring and on KxString, each written once as a template over
 * the text class. Where the two classes are called differently, a pair of overloads with one name
 * hides that from the template, so a new operation may need one overload for each class. MakeText
 * gives the same letters for the same length, which keeps the two classes comparable, and
 * DoNotOptimize keeps the results from being dropped.
 */
#include "KxCoreLib/text/KxString.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <string>
#include <vector>

// The same work with both classes, named Work<class>. The argument is the length of the text.
using StdText = std::wstring;
using KxText = KxString;

static std::wstring MakeText(int64_t nLength)
{
    std::wstring text;
    // The squares modulo 26 give a, b, e, j, q, z, k and so on, so a length of 5 makes "abejq".
    // Only small letters occur; LowerCase, FindText and ReplaceText depend on what is in here.
    for (int64_t n = 0; n < nLength; n++)
        text += wchar_t(L'a' + n * n % 26);
    return text;
}

// The last line has no semicolon, as the one after each use of BOTH ends it.
#define BOTH(work)                                                                                                     \
    BENCHMARK(work<StdText>)->Arg(5)->Arg(20)->Arg(200)->Arg(2000);                                                    \
    BENCHMARK(work<KxText>)->Arg(5)->Arg(20)->Arg(200)->Arg(2000)

template <class Text>
static void Construct(benchmark::State& state)
{
    const std::wstring source = MakeText(state.range(0));
    for (auto _ : state)
    {
        Text text(source.c_str());
        benchmark::DoNotOptimize(text);
    }
}
BOTH(Construct);

template <class Text>
static void Copy(benchmark::State& state)
{
    const Text source(MakeText(state.range(0)).c_str());
    for (auto _ : state)
    {
        Text text(source);
        benchmark::DoNotOptimize(text);
    }
}
BOTH(Copy);

template <class Text>
static void Assign(benchmark::State& state)
{
    // The second text is one character longer, so the two are never equal.
    const Text aSources[] = {MakeText(state.range(0)).c_str(), MakeText(state.range(0) + 1).c_str()};
    Text text;
    size_t n = 0;
    for (auto _ : state)
    {
        // Takes the two sources in turn, so that text is never assigned the value it already has.
        text = aSources[n++ & 1];
        benchmark::DoNotOptimize(text);
    }
}
BOTH(Assign);

// Kept out of line, since after inlining the compiler could save the copy that is to be measured.
// The call copies source into the parameter; the return treats the parameter as an rvalue, so it
// can be moved out.
template <class Text>
[[gnu::noinline]] static Text PassOn(Text text)
{
    benchmark::DoNotOptimize(text);
    return text;
}

template <class Text>
static void Pass(benchmark::State& state)
{
    const Text source(MakeText(state.range(0)).c_str());
    for (auto _ : state)
        benchmark::DoNotOptimize(PassOn(source));
}
BOTH(Pass);

template <class Text>
static void CopyList(benchmark::State& state)
{
    // A thousand copies of one text, made before the timing starts.
    const std::vector<Text> source(1000, Text(MakeText(state.range(0)).c_str()));
    for (auto _ : state)
    {
        std::vector<Text> list(source);
        benchmark::DoNotOptimize(list.data());
    }
}
BOTH(CopyList);

static void AppendTo(std::wstring& text, wchar_t ch)
{
    text += ch;
}

static void AppendTo(KxString& text, wchar_t ch)
{
    text.AppendChar(ch);
}

template <class Text>
static void AppendChars(benchmark::State& state)
{
    for (auto _ : state)
    {
        Text text;
        // Reserves nothing, so the time includes whatever growing the text takes.
        for (int64_t n = 0; n < state.range(0); n++)
            AppendTo(text, L'x');
        benchmark::DoNotOptimize(text);
    }
}
BOTH(AppendChars);

template <class Text>
static void AppendTexts(benchmark::State& state)
{
    const Text piece(MakeText(state.range(0)).c_str());
    for (auto _ : state)
    {
        Text text;
        // The result is ten times as long as the piece, up to 20,000 characters.
        for (int n = 0; n < 10; n++)
            text += piece;
        benchmark::DoNotOptimize(text);
    }
}
BOTH(AppendTexts);

template <class Text>
static void Join(benchmark::State& state)
{
    const Text left(MakeText(state.range(0)).c_str());
    const Text right(MakeText(state.range(0)).c_str());
    for (auto _ : state)
    {
        // The first + makes a temporary that the second one extends; the result has twice the
        // length and one character more.
        Text text = left + L"/" + right;
        benchmark::DoNotOptimize(text);
    }
}
BOTH(Join);

static std::wstring GetMiddle(const std::wstring& text)
{
    // Leaves out the first and the last character: "abejq" becomes "bej". The text must not be
    // empty, as substr throws for a start beyond the end.
    return text.substr(1, text.size() - 2);
}

static KxString GetMiddle(const KxString& text)
{
    return text.Mid(1, text.GetLength() - 2);
}

template <class Text>
static void Middle(benchmark::State& state)
{
    const Text source(MakeText(state.range(0)).c_str());
    for (auto _ : state)
        benchmark::DoNotOptimize(GetMiddle(source));
}
BOTH(Middle);

static int64_t FindIn(const std::wstring& text, const wchar_t* pText)
{
    // When nothing is found, npos becomes -1.
    return int64_t(text.find(pText));
}

static int64_t FindIn(const KxString& text, const wchar_t* pText)
{
    return text.Find(pText);
}

template <class Text>
static void FindText(benchmark::State& state)
{
    // In MakeText an e is followed by j or b, never by n, so the only match is the one added here
    // and the search has to cross the whole text.
    const Text source((MakeText(state.range(0)) + L"end").c_str());
    for (auto _ : state)
        benchmark::DoNotOptimize(FindIn(source, L"end"));
}
BOTH(FindText);

static void ReplaceIn(std::wstring& text, std::wstring_view search, std::wstring_view replacement)
{
    // Goes on behind the replacement, so that inserted text is not searched again: "abejq" becomes
    // "a--ejq" and the next search starts at 3. The search text must not be empty, or it would be
    // found again without end.
    for (size_t n = text.find(search); n != text.npos; n = text.find(search, n + replacement.size()))
        text.replace(n, search.size(), replacement);
}

static void ReplaceIn(KxString& text, const wchar_t* pSearch, const wchar_t* pReplacement)
{
    text.Replace(pSearch, pReplacement);
}

template <class Text>
static void ReplaceText(benchmark::State& state)
{
    const Text source(MakeText(state.range(0)).c_str());
    for (auto _ : state)
    {
        // Each pass needs the original text again, as the replacing changes it; the copy is timed
        // with it.
        Text text(source);
        ReplaceIn(text, L"b", L"--");
        benchmark::DoNotOptimize(text);
    }
}
BOTH(ReplaceText);

static void MakeLower(std::wstring& text)
{
    // Maps each character to a single one by the current locale, so the length stays the same.
    std::transform(text.begin(), text.end(), text.begin(), [](wchar_t ch) { return wchar_t(towlower(wint_t(ch))); });
}

static void MakeLower(KxString& text)
{
    text.MakeLower();
}

template <class Text>
static void LowerCase(benchmark::State& state)
{
    // Without these capitals there would be nothing to change, as MakeText gives small letters
    // only.
    const Text source((L"ABC" + MakeText(state.range(0))).c_str());
    for (auto _ : state)
    {
        Text text(source);
        MakeLower(text);
        benchmark::DoNotOptimize(text);
    }
}
BOTH(LowerCase);

template <class Text>
static void Compare(benchmark::State& state)
{
    const Text a(MakeText(state.range(0)).c_str());
    // Built on its own instead of copied from a. The texts are equal, so no early difference ends
    // the comparison.
    const Text b(MakeText(state.range(0)).c_str());
    for (auto _ : state)
        benchmark::DoNotOptimize(a == b);
}
BOTH(Compare);

// Each thread works on texts of its own. These come last: with the first thread, counting references becomes atomic for
// good.
template <class Text>
static void CopyInThreads(benchmark::State& state)
{
    // Every thread runs this function itself and so has its own source.
    const Text source(MakeText(state.range(0)).c_str());
    for (auto _ : state)
    {
        Text text(source);
        benchmark::DoNotOptimize(text);
    }
}
BENCHMARK(CopyInThreads<StdText>)->Arg(20)->Arg(200)->Threads(4);
BENCHMARK(CopyInThreads<KxText>)->Arg(20)->Arg(200)->Threads(4);

template <class Text>
static void ConstructInThreads(benchmark::State& state)
{
    // The length is fixed here, so the registrations below need no argument.
    const std::wstring source = MakeText(20);
    for (auto _ : state)
    {
        Text text(source.c_str());
        benchmark::DoNotOptimize(text);
    }
}
BENCHMARK(ConstructInThreads<StdText>)->Threads(4);
BENCHMARK(ConstructInThreads<KxText>)->Threads(4);
