/*
 * Times three JSON parsers on the same UTF-8 text: nlohmann, RapidJSON and CParseJSON. Each
 * benchmark calls KeepMemory first, builds a new document in each pass and reports bytes per
 * second by the size of the UTF-8 text, so the rates can be compared.
 */
#include "KxCoreLib/formats/CParseJSON.h"
#include "bench/formats/KeepMemory.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>
#include <rapidjson/document.h>
#include <string>

// 50 MB of what web services answer.
static const std::string& GetJSON()
{
    static const std::string text = []
    {
        std::string json = "{\"tracks\":[";
        // Ends by size and not by count, so the text comes out slightly above 50 MB. Each track
        // has an escaped quote, a letter of two bytes, a fraction, a literal and a null; for n =
        // 301 the length is written as 1.500000.
        for (int n = 0; json.size() < 50'000'000; n++)
        {
            const std::string number = std::to_string(n);
            json += "{\"id\":" + number + ",\"name\":\"Song \\\"" + number +
                    "\\\"\",\"artist\":{\"name\":\"Caf\xC3\xA9 orchestra\",\"url\":\"https://example.org/a/" + number +
                    "\"},\"length\":" + std::to_string(n % 300 + 0.5) +
                    ",\"live\":true,\"tags\":[\"jazz\",\"dance\",null]},";
        }
        // Turns the comma after the last track into the end of the array.
        json.back() = ']';
        return json + "}";
    }();
    return text;
}

static void ParseJSON_nlohmann(benchmark::State& state)
{
    KeepMemory();
    // The parsed value dies within the pass, so freeing it is timed too.
    for (auto _ : state)
        benchmark::DoNotOptimize(nlohmann::json::parse(GetJSON()));
    state.SetBytesProcessed(state.iterations() * int64_t(GetJSON().size()));
}
BENCHMARK(ParseJSON_nlohmann)->Unit(benchmark::kMillisecond);

static void ParseJSON_rapidjson(benchmark::State& state)
{
    KeepMemory();
    for (auto _ : state)
    {
        rapidjson::Document document;
        document.Parse(GetJSON().data(), GetJSON().size());
        benchmark::DoNotOptimize(document);
    }
    state.SetBytesProcessed(state.iterations() * int64_t(GetJSON().size()));
}
BENCHMARK(ParseJSON_rapidjson)->Unit(benchmark::kMillisecond);

// From the same bytes.
static void ParseJSON_Kx(benchmark::State& state)
{
    KeepMemory();
    for (auto _ : state)
    {
        KxString text;
        // The conversion from UTF-8 belongs to the time, since the other parsers start from these
        // bytes as well. The length fits an int: it is little more than 50 million.
        text.SetUTF8WithLength(GetJSON().data(), int(GetJSON().size()));
        CParseJSON json;
        json.Parse(text);
        benchmark::DoNotOptimize(json.FindNode(L"tracks"));
    }
    state.SetBytesProcessed(state.iterations() * int64_t(GetJSON().size()));
}
BENCHMARK(ParseJSON_Kx)->Unit(benchmark::kMillisecond);
