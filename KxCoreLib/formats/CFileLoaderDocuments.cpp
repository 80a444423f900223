#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/formats/CHTMLTree.h"
#include "KxCoreLib/formats/CParseJSON.h"
#include "KxCoreLib/formats/KxXMLDocument.h"

bool CFileLoader::LoadToXML(const KxFilename& name, KxXMLDocument& document, unsigned nEncoding)
{
    KxString text;
    const bool bLoaded = LoadToString(name, text, nEncoding, false);
    text.Replace(L"<br>", L" ");   // common in answers that are otherwise well-formed
    if (bLoaded && document.SetDocument(text))
        return true;
    document.SetDocument(L"");
    return false;
}

bool CFileLoader::LoadToJSON(const KxFilename& name, CParseJSON& document, unsigned nEncoding)
{
    KxString text;
    if (LoadToString(name, text, nEncoding, false) && document.Parse(text))
        return true;
    document.Reset();
    return false;
}

bool CFileLoader::LoadToHTML(const KxFilename& name, CHTMLTree& document, unsigned nEncoding)
{
    KxString text;
    if (LoadToString(name, text, nEncoding, false) && document.Parse(text))
        return true;
    document.Clear();
    return false;
}
