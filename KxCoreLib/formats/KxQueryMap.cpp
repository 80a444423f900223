#include "KxCoreLib/formats/KxQueryMap.h"

namespace
{
// Cuts "name=value" at its first '='; false without one.
bool SplitPair(const KxString& piece, KxString& name, KxString& value)
{
    const int nEquals = piece.FindChar(L'=');
    if (nEquals < 0)
        return false;
    name = piece.Left(nEquals);
    value = piece.MidToEnd(nEquals + 1);
    return true;
}

// Where the "#fragment" begins, or the end.
int FindFragment(const KxString& address)
{
    const int nMark = address.FindChar(L'#');
    return nMark >= 0 ? nMark : address.GetLength();
}
}   // namespace

KxQueryMap& KxQueryMap::operator=(const KxQueryMap& src)
{
    m_names = src.m_names;
    m_values.Copy(src.m_values);
    return *this;
}

KxString KxQueryMap::GetString(const wchar_t* pName, const wchar_t* pDefault) const
{
    return m_values.GetString(pName, pDefault);
}

int KxQueryMap::GetInt(const wchar_t* pName, int nDefault) const
{
    return m_values.GetInt(pName, nDefault);
}

KxString KxQueryMap::GetKeyAt(int nIndex) const
{
    return nIndex >= 0 && nIndex < GetCount() ? m_names[nIndex] : KxString();
}

KxString KxQueryMap::GetValueAt(int nIndex, const wchar_t* pDefault) const
{
    return GetString(GetKeyAt(nIndex), pDefault);
}

void KxQueryMap::GetKeys(KxStringArray& out, bool bSort) const
{
    out = m_names;
    if (bSort)
        out.Sort(1);
}

void KxQueryMap::SetString(const KxString& name, const KxString& value)
{
    if (!m_names.Contains(name))
        m_names.Add(name);
    m_values.SetString(name, value, true);
}

void KxQueryMap::SetInt(const KxString& name, int nValue)
{
    SetString(name, KxString::FromInt(nValue));
}

void KxQueryMap::Remove(const KxString& name)
{
    m_names.RemoveMatching(name);
    m_values.Remove(name);
}

KxString KxQueryMap::BuildQueryString(bool bEncode) const
{
    KxString query;
    for (const KxString& name : m_names)
    {
        if (!query.IsEmpty())
            query.AppendChar(L'&');
        const KxString value = GetString(name);
        query += bEncode ? name.GetURLEncoded() : name;
        query.AppendChar(L'=');
        query += bEncode ? value.GetURLEncoded() : value;
    }
    return query;
}

void KxQueryMap::Parse(const KxString& text, bool bIsURL, bool bDecode)
{
    const bool bAddress = bIsURL || text.FindChar(L'?') >= 0;
    const KxString address = bAddress ? text.Left(FindFragment(text)) : text;
    const int nMark = address.ReverseFindChar(L'?');
    const KxString query = nMark >= 0 ? address.MidToEnd(nMark + 1) : bIsURL ? KxString() : text;
    m_names.RemoveAll();
    m_values.RemoveAll();
    KxStringArray pieces;
    pieces.Split(query, L"&");
    for (const KxString& piece : pieces)
    {
        if (piece.IsEmpty())
            continue;
        KxString name = piece;
        KxString value(L"1");
        SplitPair(piece, name, value);
        if (bDecode)
        {
            name.URLDecode();
            value.URLDecode();
        }
        m_names.Add(name);
        m_values.SetString(name, value);
    }
}

void KxQueryMap::ParseCookies(const KxString& text)
{
    KxStringArray pieces;
    pieces.Split(text, L";");
    for (KxString& piece : pieces)
    {
        KxString name, value;
        if (!SplitPair(piece.Trim(), name, value))
            continue;
        value.URLDecode();
        SetString(name, value);
    }
}

KxString KxQueryMap::GetQueryValue(const KxString& text, const wchar_t* pName, const wchar_t* pDefault, bool bIsURL)
{
    return KxQueryMap(text, bIsURL, true).GetString(pName, pDefault);
}

void KxQueryMap::SetQueryValue(KxString& url, const KxString& name, const KxString& value)
{
    KxQueryMap query(url, true, true);
    const KxString fragment = url.MidToEnd(FindFragment(url));
    url = url.Left(FindFragment(url));
    url.TruncateAtLastChar(L'?', true, -1);
    query.SetString(name, value);
    if (query.GetCount() > 0)
        url += L"?" + query.BuildQueryString(true);
    url += fragment;
}
