#pragma once

#include "KxCoreLib/formats/KxPropertyMap.h"
#include "KxCoreLib/text/KxStringArray.h"

// Names with values in the order they were added: form fields, the query of a URL, a cookie line. Names are compared
// ignoring case. A name may stand in the order without a value.
class KxQueryMap
{
public:
    KxQueryMap() = default;
    KxQueryMap(const KxString& text, bool bIsURL, bool bDecode) { Parse(text, bIsURL, bDecode); }
    KxQueryMap(const KxQueryMap& src) { *this = src; }
    KxQueryMap& operator=(const KxQueryMap& src);

    int GetCount() const { return m_names.GetCount(); }
    KxString GetString(const wchar_t* pName, const wchar_t* pDefault = nullptr) const;
    int GetInt(const wchar_t* pName, int nDefault) const;
    KxString GetKeyAt(int nIndex) const;
    KxString GetValueAt(int nIndex, const wchar_t* pDefault = nullptr) const;
    void GetKeys(KxStringArray& out, bool bSort) const;

    void SetString(const KxString& name, const KxString& value);   // an empty value is taken out, the name stays
    void SetInt(const KxString& name, int nValue);
    void Remove(const KxString& name);
    void RemoveDuplicates() { m_names.RemoveDuplicates(); }
    void SortKeys() { m_names.Sort(1); }

    // "name=value&..."; bEncode percent-encodes names and values.
    KxString BuildQueryString(bool bEncode) const;
    // Reads what follows the last '?' up to a '#'; a text without a '?' is read whole unless it is a URL.
    void Parse(const KxString& text, bool bIsURL, bool bDecode);
    void ParseCookies(const KxString& text);

    static KxString GetQueryValue(const KxString& text, const wchar_t* pName, const wchar_t* pDefault, bool bIsURL);
    static void SetQueryValue(KxString& url, const KxString& name, const KxString& value);

private:
    KxStringArray m_names;
    KxPropertyMap m_values;
};
