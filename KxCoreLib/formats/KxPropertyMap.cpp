#include "KxCoreLib/formats/KxPropertyMap.h"

static KxString GetNumberText(int64_t nValue)
{
    KxString text;
    text.SetNumberInt64(nValue);
    return text;
}

static KxString GetDoubleText(double dValue)
{
    constexpr unsigned AS_MANY_DECIMALS_AS_NEEDED = unsigned(-1);
    constexpr unsigned ALWAYS_A_POINT = 1;
    KxString text;
    text.SetDouble(AS_MANY_DECIMALS_AS_NEEDED, false, 0, ALWAYS_A_POINT, dValue);
    return text;
}

static KxString GetPointerText(const void* pValue)
{
    KxString text;
    text.FormatPointer(pValue);
    return text;
}

bool KxPropertyMap::HasProperty(const wchar_t* pKey) const
{
    return m_pEntries && m_pEntries->Contains(pKey);
}

KxString KxPropertyMap::GetString(const wchar_t* pKey, const wchar_t* pDefault) const
{
    const auto* pNode = m_pEntries ? m_pEntries->Lookup(pKey) : nullptr;
    return pNode ? pNode->m_value : KxString(pDefault);
}

int KxPropertyMap::GetInt(const wchar_t* pKey, int nDefault) const
{
    return GetString(pKey, GetNumberText(nDefault)).ToInt();
}

int64_t KxPropertyMap::GetInt64(const wchar_t* pKey, int64_t nDefault) const
{
    return GetString(pKey, GetNumberText(nDefault)).ToInt64();
}

long KxPropertyMap::GetLong(const wchar_t* pKey, long nDefault) const
{
    return GetString(pKey, GetNumberText(nDefault)).ToInt64();
}

double KxPropertyMap::GetDouble(const wchar_t* pKey, double dDefault) const
{
    return GetString(pKey, GetDoubleText(dDefault)).ToDouble();
}

void* KxPropertyMap::GetPointer(const wchar_t* pKey, void* pDefault) const
{
    return reinterpret_cast<void*>(GetString(pKey, GetPointerText(pDefault)).HexToInt64());
}

KxPropertyMap::CEntries& KxPropertyMap::MakeEntries()
{
    if (!m_pEntries)
        m_pEntries = new CEntries;
    return *m_pEntries;
}

void KxPropertyMap::SetString(const wchar_t* pKey, const KxString& value, bool bRemoveIfEmpty)
{
    if (bRemoveIfEmpty && value.IsEmpty())
        Remove(pKey);
    else
        MakeEntries().SetAt(pKey, value);
}

void KxPropertyMap::SetInt(const wchar_t* pKey, int nValue)
{
    SetString(pKey, GetNumberText(nValue), false);
}

void KxPropertyMap::SetInt64(const wchar_t* pKey, int64_t nValue)
{
    SetString(pKey, GetNumberText(nValue), false);
}

void KxPropertyMap::SetLong(const wchar_t* pKey, long nValue)
{
    SetString(pKey, GetNumberText(nValue), false);
}

void KxPropertyMap::SetPointer(const wchar_t* pKey, const void* pValue)
{
    SetString(pKey, GetPointerText(pValue), false);
}

void KxPropertyMap::SetDouble(const wchar_t* pKey, double dValue)
{
    SetString(pKey, GetDoubleText(dValue), false);
}

void KxPropertyMap::RemoveAll()
{
    delete std::exchange(m_pEntries, nullptr);
}

void KxPropertyMap::Remove(const wchar_t* pKey)
{
    if (!m_pEntries)
        return;
    m_pEntries->RemoveKey(pKey);
    if (m_pEntries->IsEmpty())
        delete std::exchange(m_pEntries, nullptr);
}

bool KxPropertyMap::Copy(const KxPropertyMap& other)
{
    if (this == &other)
        return true;
    delete std::exchange(m_pEntries, nullptr);
    return KxPropertyMap::Append(other);
}

bool KxPropertyMap::Append(const KxPropertyMap& other)
{
    if (this == &other || !other.m_pEntries)
        return true;
    CEntries& entries = MakeEntries();
    for (const auto& node : *other.m_pEntries)
        entries.SetAt(node.m_key, node.m_value);
    return true;
}

bool KxPropertyMap::IsEqual(const KxPropertyMap& other) const
{
    if (this == &other)
        return true;
    if (GetCount() != other.GetCount())
        return false;
    if (!m_pEntries)
        return true;
    for (const auto& node : *m_pEntries)
        if (other.GetString(node.m_key, nullptr) != node.m_value)
            return false;
    return true;
}

void KxPropertyMap::ToTokenList(KxString& out, bool bWithEntries) const
{
    const int nCount = bWithEntries ? GetCount() : 0;
    out.AppendLengthPrefixedInt(nCount);
    if (nCount == 0)
        return;
    for (const auto& node : *m_pEntries)
    {
        out.AppendLengthPrefixed(node.m_key);
        out.AppendLengthPrefixed(node.m_value);
    }
}

void KxPropertyMap::FromTokenList(const KxString& text)
{
    int nPosition = 0;
    FromTokenListEx(text, nPosition);
}

void KxPropertyMap::FromTokenListEx(const KxString& text, int& nPosition)
{
    const KxString source = text;   // the text may be one of the values
    RemoveAll();
    const int nCount = source.ReadLengthPrefixedInt(nPosition, 0);
    for (int n = 0; n < nCount; n++)
    {
        const int nBefore = nPosition;
        KxString key;
        KxString value;
        source.ReadLengthPrefixed(nPosition, key, L"");
        source.ReadLengthPrefixed(nPosition, value, L"");
        SetString(key, value, false);
        if (nPosition == nBefore)
            return;   // all further pairs would be the same empty one
    }
}

KxString KxPropertyMap::GetDebugText(const KxString& prefix, const KxString& suffix) const
{
    KxString text;
    if (!m_pEntries)
        return text;
    for (const auto& node : *m_pEntries)
        text.AppendFormat(L"%s%s: %s%s", prefix, node.m_key, node.m_value, suffix);
    return text;
}

void KxPropertyMap::ExchangeString(bool bLoad, const wchar_t* pKey, KxString& value)
{
    if (bLoad)
        value = GetString(pKey, value);
    else
        SetString(pKey, value, false);
}

void KxPropertyMap::ExchangeInt(bool bLoad, const wchar_t* pKey, int& nValue)
{
    if (bLoad)
        nValue = GetInt(pKey, nValue);
    else
        SetInt(pKey, nValue);
}

void KxPropertyMap::ExchangeUInt64(bool bLoad, const wchar_t* pKey, uint64_t& nValue)
{
    KxString text;
    text.SetNumberUInt64(nValue);
    if (bLoad)
        nValue = GetString(pKey, text).ToUInt64();
    else
        SetString(pKey, text, false);
}

void KxPropertyMap::ExchangeDouble(bool bLoad, const wchar_t* pKey, double& dValue)
{
    if (bLoad)
        dValue = GetDouble(pKey, dValue);
    else
        SetDouble(pKey, dValue);
}

void KxPropertyMap::ExchangeBool(bool bLoad, const wchar_t* pKey, bool& bValue)
{
    if (bLoad)
        bValue = GetInt(pKey, bValue) != 0;
    else
        SetInt(pKey, bValue);
}
