/*
 * Turns a KxFilename into text and back. GetXMLFN returns the plain name where that is enough and
 * otherwise a small XML text with one Item for each value, the name first and the properties after
 * it. ParseFilename takes either form and tells them apart by how the text starts. Parsing works
 * on m_name in place: it comes in as the whole text and is left with the name alone, while the
 * rest goes into the properties.
 */
#include "KxCoreLib/files/KxFilename.h"

#include "KxCoreLib/formats/KxXMLDocument.h"

static const wchar_t* const XMLFN_START = L"<XMLFN version=";
static const wchar_t* const FILENAME_KEY = L"Filename";
static constexpr int MAX_PLAIN_LENGTH = 4096;

static KxString Escape(const KxString& text)
{
    constexpr unsigned QUOTES = 8;
    constexpr unsigned CONTROL_CHARACTERS = 16;
    KxString escaped = text;
    escaped.EncodeEntities(QUOTES | CONTROL_CHARACTERS);
    return escaped;
}

static void AppendItem(KxString& text, const KxString& key, const KxString& value)
{
    text += L"<Item Name=\"" + Escape(key) + L"\">" + Escape(value) + L"</Item>";
}

KxString KxFilename::GetXMLFN(bool bLongNamesAsLocalPaths) const
{
    const bool bAsLocalPath =
        bLongNamesAsLocalPaths && m_name.GetLength() > MAX_PLAIN_LENGTH && !m_name.StartsWith(L"\\\\?\\", false);
    const KxString name = bAsLocalPath ? GetLocalPath() : m_name;
    // A name of the file system that would not survive the parser needs the long form as well.
    if (!HasProperties() && KxFilename(name).m_name == name)
        return name;
    KxString text = L"<XMLFN version=\"1.0\">";
    AppendItem(text, FILENAME_KEY, name);
    if (HasProperties())
        for (const auto& node : *m_properties.GetEntries())
            AppendItem(text, node.m_key, node.m_value);
    text += L"</XMLFN>";
    return text;
}

// A text that is not whole leaves the name empty.
void KxFilename::ParseXMLFN()
{
    KxXMLDocument document(m_name);
    // Emptied up front, so that neither an early return below nor a text without a Filename item
    // leaves the XML behind as the name.
    m_name.Empty();
    if (!document.IsWellFormed() || !document.FindElement(L"XMLFN") ||
        document.GetAttribute(document.GetCurrent(), L"version") != L"1.0")
        return;
    document.EnterElement();
    while (document.FindElement(L"Item"))
    {
        const int nItem = document.GetCurrent();
        const KxString key = document.GetAttribute(nItem, L"Name");
        const KxString value = document.GetElementData(nItem);
        // Case does not matter for this key, and of several such items the last one wins.
        if (TextEqualsNoCase(key, FILENAME_KEY))
            m_name = value;
        else
            SetProperty(key, value);
    }
}

// "/m/a.mp3;2": what follows the extension belongs to the reader.
void KxFilename::SplitPostExtensionData()
{
    const int nSeparator = m_name.ReverseFindChar(L';');
    if (nSeparator < 0 || GetIsURL() || m_name.EndsWithChar(L'/', false))
        return;
    const int nDot = m_name.ReverseFindChar(L'.');
    // In "/m/a.mp3;2" the dot is at 4 and the semicolon at 8, so the distance is 4 and "2" is
    // split off. Distances from 2 to 6 allow one to five characters of extension. In "a.b;c.mp3"
    // the last dot follows the semicolon, the distance is negative and the name stays whole.
    const int nDistance = nSeparator - nDot;
    if (nDot < 0 || nDistance < 2 || nDistance > 6)
        return;
    // Taken before the name is cut, since both parts come from m_name.
    SetProperty(L"PostExtensionData", m_name.MidToEnd(nSeparator + 1));
    m_name = m_name.Left(nSeparator);
}

void KxFilename::ParseFilename(bool bClearProperties)
{
    if (bClearProperties)
        m_properties.RemoveAll();
    if (m_name.StartsWith(XMLFN_START, true))
        ParseXMLFN();
    else
        SplitPostExtensionData();
}
