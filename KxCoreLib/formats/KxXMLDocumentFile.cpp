#include "KxCoreLib/formats/KxXMLDocument.h"
#include "KxCoreLib/text/KxByteText.h"
#include "KxCoreLib/text/KxFitsInMemory.h"

bool KxXMLDocument::LoadFile(const wchar_t* pName)
{
    KxString text;
    if (!text.LoadFromFile(pName, TEXT_UTF8))
        return false;
    bool bWellFormed = false;
    const auto Parse = [&]
    {
        bWellFormed = SetDocument(text);
        return true;
    };
    if (!FitsInMemory(Parse))
        SetDocument(L"");
    return bWellFormed;
}

// The declaration tells how the file is written, not how the text was read.
bool KxXMLDocument::SaveFile(const KxString& fileName) const
{
    const KxString encoding = GetDeclaredEncoding(GetText());
    if (encoding.IsEmpty() || TextEqualsNoCase(encoding, L"UTF-8"))
        return GetText().SaveToFile(fileName, TEXT_UTF8);
    const int nEnd = GetText().Find(L"?>") + 2;
    KxXMLDocument declaration(GetText().Left(nEnd));
    declaration.FindNode(PROCESSING_INSTRUCTION);
    declaration.SetAttribute(declaration.GetCurrent(), L"encoding", L"UTF-8");
    const auto Save = [&]
    { return (declaration.GetText() + GetText().MidToEnd(nEnd)).SaveToFile(fileName, TEXT_UTF8); };
    return FitsInMemory(Save);
}
