#include "KxCoreLib/formats/KxXMLDocument.h"
#include "bench/formats/KeepMemory.h"

#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <string>

// 50 MB of what programs write: nested elements, attributes, text with some entities and accents.
static const std::string& GetXML()
{
    static const std::string text = []
    {
        std::string xml = "<?xml version=\"1.0\"?>\n<library>\n";
        for (int n = 0; xml.size() < 50'000'000; n++)
        {
            const std::string number = std::to_string(n);
            xml += "  <track id=\"" + number + "\" rating=\"" + std::to_string(n % 5) +
                   "\">\n    <name>Song &amp; dance " + number +
                   "</name>\n    <artist>Caf\xC3\xA9 orchestra</artist>\n    <file path=\"/music/" + number +
                   ".flac\"/>\n    <notes>Recorded live, then played again and again for everyone who came.</notes>\n"
                   "  </track>\n";
        }
        return xml + "</library>\n";
    }();
    return text;
}

static void ParseXML_libxml2(benchmark::State& state)
{
    KeepMemory();
    const std::string& xml = GetXML();
    for (auto _ : state)
    {
        xmlDoc* pDocument = xmlReadMemory(xml.data(), int(xml.size()), nullptr, nullptr, XML_PARSE_HUGE);
        benchmark::DoNotOptimize(pDocument);
        xmlFreeDoc(pDocument);
    }
    state.SetBytesProcessed(state.iterations() * int64_t(xml.size()));
}
BENCHMARK(ParseXML_libxml2)->Unit(benchmark::kMillisecond);

// From the same bytes.
static void ParseXML_Kx(benchmark::State& state)
{
    KeepMemory();
    const std::string& xml = GetXML();
    for (auto _ : state)
    {
        KxString text;
        text.SetUTF8WithLength(xml.data(), int(xml.size()));
        KxXMLDocument document;
        if (!document.SetDocument(text))
            state.SkipWithError("not well-formed");
    }
    state.SetBytesProcessed(state.iterations() * int64_t(xml.size()));
}
BENCHMARK(ParseXML_Kx)->Unit(benchmark::kMillisecond);
