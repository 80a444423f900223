#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/formats/CHTMLTree.h"
#include "KxCoreLib/formats/CParseJSON.h"
#include "KxCoreLib/formats/KxXMLDocument.h"
#include "KxCoreLib/text/KxFitsInMemory.h"

bool CFileLoader::LoadToXML(const KxFilename& name, KxXMLDocument& document, unsigned nEncoding)
{
    KxString text;
    const auto Parse = [&]
    {
        text.Replace(L"<br>", L" ");   // common in answers that are otherwise well-formed
        return document.SetDocument(text);
    };
    if (LoadToString(name, text, nEncoding, false) && FitsInMemory(Parse))
        return true;
    document.SetDocument(L"");
    return false;
}

bool CFileLoader::LoadToJSON(const KxFilename& name, CParseJSON& document, unsigned nEncoding)
{
    KxString text;
    if (LoadToString(name, text, nEncoding, false) && FitsInMemory([&] { return document.Parse(text); }))
        return true;
    document.Reset();
    return false;
}

bool CFileLoader::LoadToHTML(const KxFilename& name, CHTMLTree& document, unsigned nEncoding)
{
    KxString text;
    if (LoadToString(name, text, nEncoding, false) && FitsInMemory([&] { return document.Parse(text); }))
        return true;
    document.Clear();
    return false;
}
