/*
 * Reads a tag with its attributes out of mark-up, writes tags back as text, and keeps track of
 * which tags are open. Parsing moves the caller's position behind the tag, so that reading can go
 * on from there. A tag stack looks tags up from the innermost outwards and either drops a closed
 * tag or hands it on to the list of closed ones.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlTag.h"

#include "KxCoreLib/text/KxFormat.h"

bool KxEditCtrlTag::Parse(const KxString& text, int& nPosition)
{
    const wchar_t* pText = text;
    if (nPosition < 0 || nPosition >= text.GetLength() || pText[nPosition] != '<')
        return false;
    m_nPosition = nPosition;
    const int nLength = text.GetLength();
    int n = nPosition + 1;
    const int nName = n;
    while (n < nLength && pText[n] != ' ' && pText[n] != '>')
        n++;
    m_name = text.Mid(nName, n - nName);

    KxString name;
    KxString value;
    bool bInValue = false;
    bool bQuoted = false;
    for (; n < nLength && pText[n] != '>'; n++)
    {
        const wchar_t character = pText[n];
        if (bInValue && character == (bQuoted ? '"' : ' '))
        {
            AddAttribute(name, value);
            name.Empty();
            value.Empty();
            bInValue = false;
        }
        else if (bInValue)
            value.AppendChar(character);
        else if (character == '=')
        {
            bInValue = true;
            // A quoted value may contain spaces and ends at the next quote; an unquoted one ends
            // at a space. The opening quote is skipped here, so it never gets into the value.
            bQuoted = n + 1 < nLength && pText[n + 1] == '"';
            n += bQuoted;
        }
        else if (character != ' ' || !name.IsEmpty())
            name.AppendChar(character);
    }
    // In <font size=120> no space follows the value, so the loop ends with 120 still to be added.
    if (bInValue)
        AddAttribute(name, value);
    nPosition = n < nLength ? n + 1 : nLength;
    return true;
}

void KxEditCtrlTag::AddAttribute(const KxString& name, const KxString& value)
{
    m_attributes.Add(new Attribute{name, value});
}

KxString KxEditCtrlTag::GetAttribute(const KxString& name) const
{
    for (int n = m_attributes.GetCount() - 1; n >= 0; n--)
        if (TextEqualsNoCase(m_attributes[n]->m_name, name))
            return m_attributes[n]->m_value;
    return {};
}

KxString KxEditCtrlTag::GetOpenText() const
{
    // Without a name both the open and the close text are empty, so Wrap gives the text back
    // unchanged.
    if (m_name.IsEmpty())
        return {};
    KxString text = L"<" + m_name;
    for (const Attribute* pAttribute : m_attributes)
        text += FormatString(L" %s=\"%s\"", pAttribute->m_name, pAttribute->m_value);
    return text + L">";
}

KxString KxEditCtrlTag::GetCloseText() const
{
    return m_name.IsEmpty() ? KxString() : L"</" + m_name + L">";
}

KxString KxEditCtrlTag::Wrap(const KxString& text) const
{
    return GetOpenText() + text + GetCloseText();
}

int KxEditCtrlTagStack::FindOpenTag(const KxString& name) const
{
    for (int n = m_open.GetCount() - 1; n >= 0; n--)
        if (TextEqualsNoCase(m_open[n]->m_name, name))
            return n;
    return -1;
}

bool KxEditCtrlTagStack::CloseTag(const KxString& name, bool bKeep)
{
    const int nTag = FindOpenTag(name);
    if (nTag < 0)
        return false;
    if (bKeep)
    {
        m_closed.Add(m_open[nTag]);
        // m_closed owns the tag from here on. Its old place is emptied first, so that RemoveAt
        // does not take the tag along.
        m_open[nTag] = nullptr;
    }
    // Only this tag goes: after <b><i></b> the "i" is still open.
    m_open.RemoveAt(nTag);
    return true;
}
