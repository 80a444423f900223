/*
 * Times growing an array, inserting at its front, filling and searching maps, and sorting, each
 * once with the standard library and once with the Kx classes. Both halves of a pair work on equal
 * data, since the random generators start from a constant seed. Keys and unsorted sources are made
 * before the timed loop, while the containers are built and destroyed within it. A change to one
 * half therefore has to be made in the other too, or the two times no longer compare.
 */
#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxMap.h"
#include "KxCoreLib/text/KxQSort.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

static void AppendNumbers_Std(benchmark::State& state)
{
    for (auto _ : state)
    {
        std::vector<int> values;
        // Nothing is reserved, so the time includes moving to larger storage as the vector grows.
        for (int n = 0; n < state.range(0); n++)
            values.push_back(n);
        benchmark::DoNotOptimize(values.data());
    }
}
BENCHMARK(AppendNumbers_Std)->Arg(10)->Arg(1000)->Arg(1000000);

static void AppendNumbers_Kx(benchmark::State& state)
{
    for (auto _ : state)
    {
        KxNumberArray<int> values;
        for (int n = 0; n < state.range(0); n++)
            values.Add(n);
        benchmark::DoNotOptimize(values.GetData());
    }
}
BENCHMARK(AppendNumbers_Kx)->Arg(10)->Arg(1000)->Arg(1000000);

static void InsertInFront_Std(benchmark::State& state)
{
    for (auto _ : state)
    {
        std::vector<int> values;
        // Each insertion shifts what is already there: 0 + 1 + ... + 4999, or 12,497,500 numbers
        // moved in one pass.
        for (int n = 0; n < 5000; n++)
            values.insert(values.begin(), n);
        benchmark::DoNotOptimize(values.data());
    }
}
BENCHMARK(InsertInFront_Std);

static void InsertInFront_Kx(benchmark::State& state)
{
    for (auto _ : state)
    {
        KxNumberArray<int> values;
        for (int n = 0; n < 5000; n++)
            values.InsertAt(0, n);
        benchmark::DoNotOptimize(values.GetData());
    }
}
BENCHMARK(InsertInFront_Kx);

static std::vector<int> GetRandomNumbers(size_t nCount)
{
    std::vector<int> numbers(nCount);
    std::mt19937 random(1);
    // The generator yields 32 bits, so about half of the numbers become negative as int.
    for (int& nNumber : numbers)
        nNumber = int(random());
    return numbers;
}

static void NumberMap_Std(benchmark::State& state)
{
    const std::vector<int> keys = GetRandomNumbers(size_t(state.range(0)));
    for (auto _ : state)
    {
        std::unordered_map<int, int> map;
        // The index operator first creates a missing entry with 0 and then assigns the value.
        for (int nKey : keys)
            map[nKey] = nKey;
        // Every key was put in just before, so only successful searches are timed.
        for (int nKey : keys)
            benchmark::DoNotOptimize(map.find(nKey));
    }
}
BENCHMARK(NumberMap_Std)->Arg(10)->Arg(1000)->Arg(100000);

static void NumberMap_Kx(benchmark::State& state)
{
    const std::vector<int> keys = GetRandomNumbers(size_t(state.range(0)));
    for (auto _ : state)
    {
        KxMap<int, int, int, int> map;
        for (int nKey : keys)
            map.SetAt(nKey, nKey);
        for (int nKey : keys)
            benchmark::DoNotOptimize(map.Lookup(nKey));
    }
}
BENCHMARK(NumberMap_Kx)->Arg(10)->Arg(1000)->Arg(100000);

namespace
{

// Both sorts call this through a pointer to the interface, so that they pay the same for a
// comparison.
struct NumberOrder final : IKxQSortCompare<int>
{
    // Compares instead of subtracting, as the difference of 2,000,000,000 and -2,000,000,000 does
    // not fit an int. The second half yields 1 or 0: 5 and 3 give 1, 3 and 3 give 0.
    int Compare(const int* a, const int* b) override { return *a < *b ? -1 : *a > *b; }
};

}   // namespace

static std::vector<std::wstring> GetTitles(size_t nCount)
{
    std::vector<std::wstring> titles(nCount);
    std::mt19937 random(1);
    // Gives 19 to 28 characters, depending on the digits of the number. The first six are the same
    // in all titles, so a comparison has to go at least to the seventh.
    for (std::wstring& title : titles)
        title = L"Title " + std::to_wstring(random()) + L" of an album";
    return titles;
}

static void StringMap_Std(benchmark::State& state)
{
    const std::vector<std::wstring> keys = GetTitles(size_t(state.range(0)));
    for (auto _ : state)
    {
        std::unordered_map<std::wstring, int> map;
        for (const std::wstring& key : keys)
            map[key] = 1;
        for (const std::wstring& key : keys)
            benchmark::DoNotOptimize(map.find(key));
    }
}
BENCHMARK(StringMap_Std)->Arg(10)->Arg(1000)->Arg(100000);

static void StringMap_Kx(benchmark::State& state)
{
    std::vector<KxString> keys;
    // The temporary vector lives until this loop ends. Converting the keys here keeps that work
    // out of the measured time.
    for (const std::wstring& key : GetTitles(size_t(state.range(0))))
        keys.push_back(key.c_str());
    for (auto _ : state)
    {
        KxStringMap<KxString, true, int, int> map;
        for (const KxString& key : keys)
            map.SetAt(key, 1);
        for (const KxString& key : keys)
            benchmark::DoNotOptimize(map.Lookup(key));
    }
}
BENCHMARK(StringMap_Kx)->Arg(10)->Arg(1000)->Arg(100000);

static void SortNumbers_Std(benchmark::State& state)
{
    const std::vector<int> source = GetRandomNumbers(size_t(state.range(0)));
    NumberOrder order;
    IKxQSortCompare<int>* pOrder = &order;
    // Hides from the compiler what pOrder points to; otherwise it could call Compare directly or
    // inline it.
    benchmark::DoNotOptimize(pOrder);
    for (auto _ : state)
    {
        // Each pass needs a fresh copy, because the one before left its values sorted. The copying
        // is timed, in SortNumbers_Kx as well.
        std::vector<int> values = source;
        // std::sort needs a strict order: for equal numbers Compare gives 0 and the predicate
        // false, as it must.
        std::sort(values.begin(), values.end(),
                  [pOrder](const int& a, const int& b) { return pOrder->Compare(&a, &b) < 0; });
        benchmark::DoNotOptimize(values.data());
    }
}
BENCHMARK(SortNumbers_Std)->Arg(16)->Arg(1000)->Arg(100000);

static void SortNumbers_Kx(benchmark::State& state)
{
    const std::vector<int> source = GetRandomNumbers(size_t(state.range(0)));
    NumberOrder order;
    IKxQSortCompare<int>* pOrder = &order;
    benchmark::DoNotOptimize(pOrder);
    for (auto _ : state)
    {
        std::vector<int> values = source;
        KxQSort<int>(pOrder).Sort(values.data(), int(values.size()));
        benchmark::DoNotOptimize(values.data());
    }
}
BENCHMARK(SortNumbers_Kx)->Arg(16)->Arg(1000)->Arg(100000);

static void SortStrings_Std(benchmark::State& state)
{
    const std::vector<std::wstring> titles = GetTitles(size_t(state.range(0)));
    for (auto _ : state)
    {
        std::vector<std::wstring> sorted = titles;
        // Compares without regard to case, by the rules of the current locale.
        std::sort(sorted.begin(), sorted.end(),
                  [](const std::wstring& a, const std::wstring& b) { return wcscasecmp(a.c_str(), b.c_str()) < 0; });
        benchmark::DoNotOptimize(sorted.data());
    }
}
BENCHMARK(SortStrings_Std)->Arg(100)->Arg(10000);

static void SortStrings_Kx(benchmark::State& state)
{
    KxStringArray titles;
    for (const std::wstring& title : GetTitles(size_t(state.range(0))))
        titles.Add(title.c_str());
    for (auto _ : state)
    {
        // Starts from the unsorted titles again, as SortStrings_Std does.
        KxStringArray sorted = titles;
        sorted.Sort(0);
        benchmark::DoNotOptimize(sorted.GetData());
    }
}
BENCHMARK(SortStrings_Kx)->Arg(100)->Arg(10000);
