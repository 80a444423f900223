#include "KxCoreLib/files/KxFilename.h"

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

namespace
{

// Reads the items of an XMLFN text in their order. Names of elements and attributes may be written in any case.
class CItemReader
{
public:
    explicit CItemReader(const KxString& text) : m_text(text), m_lower(text) { m_lower.MakeLower(); }

    // The value of the attribute in the next tag that begins so; its content follows with ReadContent.
    bool FindTag(const wchar_t* pTag, const wchar_t* pAttribute, KxString& value)
    {
        const int nTag = m_lower.Find(pTag, m_nPosition);
        if (nTag < 0)
            return false;
        const int nEnd = FindTagEnd(nTag);
        if (nEnd < 0)
            return false;
        value = ReadAttribute(nTag, nEnd, pAttribute);
        m_bEmptyTag = m_text[nEnd - 1] == L'/';
        m_nPosition = nEnd + 1;
        return true;
    }

    bool ReadContent(const wchar_t* pEndTag, KxString& content)
    {
        content.Empty();
        if (m_bEmptyTag)
            return true;
        const int nEnd = m_lower.Find(pEndTag, m_nPosition);
        if (nEnd < 0)
            return false;
        content = m_text.Mid(m_nPosition, nEnd - m_nPosition);
        m_nPosition = nEnd;
        if (content.StartsWith(L"<![CDATA[", false) && content.EndsWith(L"]]>", false))
            content.DeleteEnds(9, 3);
        else
            content.DecodeHTMLEntities();
        return true;
    }

private:
    // A '>' inside quotes belongs to a value.
    int FindTagEnd(int nPosition) const
    {
        wchar_t chQuote = 0;
        for (; nPosition < m_text.GetLength(); nPosition++)
        {
            const wchar_t ch = m_text[nPosition];
            if (chQuote)
                chQuote = ch == chQuote ? 0 : chQuote;
            else if (ch == L'"' || ch == L'\'')
                chQuote = ch;
            else if (ch == L'>')
                return nPosition;
        }
        return -1;
    }

    KxString ReadAttribute(int nTag, int nEnd, const wchar_t* pAttribute) const
    {
        const int nName = m_lower.Find(pAttribute, nTag);
        const int nOpen = nName < 0 ? -1 : m_text.FindOneOf(L"\"'", nName);
        const int nClose = nOpen < 0 ? -1 : m_text.FindChar(m_text[nOpen], nOpen + 1);
        if (nClose < 0 || nClose > nEnd)
            return KxString();
        KxString value = m_text.Mid(nOpen + 1, nClose - nOpen - 1);
        value.DecodeHTMLEntities();
        return value;
    }

    const KxString m_text;
    KxString m_lower;
    int m_nPosition = 0;
    bool m_bEmptyTag = false;
};

}   // namespace

// A text that is not whole leaves the name empty.
void KxFilename::ParseXMLFN()
{
    CItemReader reader(m_name);
    m_name.Empty();
    KxString version;
    if (!reader.FindTag(L"<xmlfn", L" version=", version) || version != L"1.0")
        return;
    KxString name;
    KxPropertyMap properties;
    KxString key;
    KxString value;
    while (reader.FindTag(L"<item", L" name=", key))
    {
        if (!reader.ReadContent(L"</item>", value))
            return;
        if (TextEqualsNoCase(key, FILENAME_KEY))
            name = value;
        else
            properties.SetString(key, value);
    }
    if (!reader.ReadContent(L"</xmlfn>", value))
        return;
    m_name = name;
    m_properties.Append(properties);
}

// "/m/a.mp3;2": what follows the extension belongs to the reader.
void KxFilename::SplitPostExtensionData()
{
    const int nSeparator = m_name.ReverseFindChar(L';');
    if (nSeparator < 0 || GetIsURL() || m_name.EndsWithChar(L'/', false))
        return;
    const int nDot = m_name.ReverseFindChar(L'.');
    const int nDistance = nSeparator - nDot;
    if (nDot < 0 || nDistance < 2 || nDistance > 6)
        return;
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
