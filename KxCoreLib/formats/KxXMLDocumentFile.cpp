#include "KxCoreLib/formats/KxXMLDocument.h"
#include "KxCoreLib/text/KxByteText.h"

bool KxXMLDocument::LoadFile(const wchar_t* pName)
{
    KxString text;
    return text.LoadFromFile(pName, TEXT_UTF8) && SetDocument(text);
}

bool KxXMLDocument::SaveFile(const KxString& fileName) const
{
    return GetText().SaveToFile(fileName, TEXT_UTF8);
}
