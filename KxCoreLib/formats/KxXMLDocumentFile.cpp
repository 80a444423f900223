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

bool KxXMLDocument::SaveFile(const KxString& fileName) const
{
    return GetText().SaveToFile(fileName, TEXT_UTF8);
}
