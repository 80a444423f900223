#include "KxCoreLib/formats/KxPropertyMap.h"
#include "KxCoreLib/formats/KxXMLDocument.h"

KxString KxPropertyMap::ToXMLText(const KxString& root, bool bEmptyIfNoItems, double dVersion) const
{
    if (bEmptyIfNoItems && GetCount() == 0)
        return KxString();
    KxXMLDocument document;
    SaveToXML(document);
    KxString version;
    version.SetDouble(1, true, 0, 0, dVersion);
    KxString text;
    text.Format(L"<%s version=\"%s\">\r\n", root, version);
    return text + document.GetText() + L"</" + root + L">";
}

bool KxPropertyMap::FromXMLText(const KxString& text, const KxString& root, double dVersion)
{
    KxXMLDocument document(text);   // before the text goes, if it is one of the values
    const KxString rootName = root;
    RemoveAll();
    if (document.GetText().IsEmpty())
        return true;
    if (!document.FindElement(rootName) ||
        document.GetAttribute(document.GetCurrent(), L"version").ToDouble() != dVersion)
        return false;
    document.EnterElement();
    LoadFromXML(document);
    return true;
}

void KxPropertyMap::SaveToXML(KxXMLDocument& document) const
{
    if (!m_pEntries)
        return;
    for (const auto& node : *m_pEntries)
    {
        document.AddElement(L"Item", node.m_value);
        document.SetAttribute(document.GetCurrent(), L"Name", node.m_key);
    }
}

void KxPropertyMap::LoadFromXML(KxXMLDocument& document)
{
    RemoveAll();
    while (document.FindElement(L"Item"))
    {
        const int nItem = document.GetCurrent();
        SetString(document.GetAttribute(nItem, L"Name"), document.GetElementData(nItem), false);
    }
}
