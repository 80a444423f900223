/*
 * Times KxXMLDocument against libxml2 on two jobs: parsing a large text, and changing each element
 * of a list and writing the result. A last benchmark, for KxXMLDocument alone, builds a list while
 * an attribute is kept up to date. The texts are made once and shared; since the changes alter the
 * document, those loops start from a new one in each pass. The parsing benchmarks call KeepMemory
 * first and report bytes per second.
 */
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
        // Ends once 50 MB are reached. Each track has attributes, an entity to resolve, a letter
        // of two bytes in UTF-8 and an element without content.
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
        // XML_PARSE_HUGE lifts the limits that libxml2 sets on the size of what it parses.
        xmlDoc* pDocument = xmlReadMemory(xml.data(), int(xml.size()), nullptr, nullptr, XML_PARSE_HUGE);
        benchmark::DoNotOptimize(pDocument);
        // Freed within the pass, to match ParseXML_Kx, where the destructor does it inside the
        // loop.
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
        // Converting the UTF-8 bytes is part of the time, as libxml2 reads them directly. The
        // size, just above 50 million, fits an int.
        text.SetUTF8WithLength(xml.data(), int(xml.size()));
        KxXMLDocument document;
        if (!document.SetDocument(text))
            state.SkipWithError("not well-formed");
    }
    state.SetBytesProcessed(state.iterations() * int64_t(xml.size()));
}
BENCHMARK(ParseXML_Kx)->Unit(benchmark::kMillisecond);

// A list in which one element after the other gets another text, and the document that comes out.
static constexpr int LIST_ITEMS = 40000;
// Each item takes 15 bytes with its line break, so the text has 7 + 40,000 * 15 + 8 = 600,015
// bytes.
static const std::string& GetList()
{
    static const std::string text = []
    {
        std::string xml = "<list>\n";
        for (int n = 0; n < LIST_ITEMS; n++)
            xml += "<item>x</item>\n";
        return xml + "</list>\n";
    }();
    return text;
}

static void ChangeXMLList_libxml2(benchmark::State& state)
{
    for (auto _ : state)
    {
        xmlDoc* pDocument = xmlReadMemory(GetList().data(), int(GetList().size()), nullptr, nullptr, 0);
        // The line breaks between the items are text nodes of their own; these two functions step
        // over them and give just the elements.
        for (xmlNode* p = xmlFirstElementChild(xmlDocGetRootElement(pDocument)); p; p = xmlNextElementSibling(p))
            xmlNodeSetContent(p, BAD_CAST "changed");
        xmlChar* pText;
        int nLength;
        // Allocates the text and hands it over, so it has to be released with xmlFree, apart from
        // the document.
        xmlDocDumpMemory(pDocument, &pText, &nLength);
        benchmark::DoNotOptimize(pText);
        xmlFree(pText);
        xmlFreeDoc(pDocument);
    }
}
BENCHMARK(ChangeXMLList_libxml2)->Unit(benchmark::kMillisecond);

static void ChangeXMLList_Kx(benchmark::State& state)
{
    for (auto _ : state)
    {
        KxString text;
        text.SetUTF8(GetList().c_str());
        KxXMLDocument document(text);
        // First to the root, then into it. After that FindElement without a name moves on from one
        // item to the next and ends the loop when none is left, so the change in the loop must not
        // lose the current place.
        document.FindElement(L"list");
        document.EnterElement();
        while (document.FindElement(nullptr))
            document.SetElementData(document.GetCurrent(), L"changed");
        benchmark::DoNotOptimize(document.GetText().GetLength());
    }
}
BENCHMARK(ChangeXMLList_Kx)->Unit(benchmark::kMillisecond);

// A list whose count at the root follows it.
static void AddToCountedXMLList_Kx(benchmark::State& state)
{
    for (auto _ : state)
    {
        KxXMLDocument document(L"<list/>");
        document.FindElement(L"list");
        for (int n = 1; n <= LIST_ITEMS; n++)
        {
            // The item goes in below the current element, which stays the current one: the next
            // line sets the count on it. The count therefore changes 40,000 times and gets longer
            // at 10, 100, 1,000 and 10,000, while it stands in front of all the items.
            document.AddElement(L"item", L"x", KxXMLDocument::ADD_AS_CHILD);
            document.SetAttribute(document.GetCurrent(), L"count", n);
        }
        benchmark::DoNotOptimize(document.GetText().GetLength());
    }
}
BENCHMARK(AddToCountedXMLList_Kx)->Unit(benchmark::kMillisecond);
