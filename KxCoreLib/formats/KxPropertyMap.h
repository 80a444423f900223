#pragma once

#include "KxCoreLib/text/KxStringMap.h"

#include <cstdint>

class KxXMLDocument;

// A bag of named values, all kept as text. Keys are compared ignoring case; a key keeps the spelling of its first
// insertion. Every file name holds one, so an empty one costs no more than a null pointer. One thread uses it at a
// time.
//
// Composite operations reach the others through the virtual table: a class that replaces SetString changes SetInt too.
class KxPropertyMap
{
public:
    using CEntries = KxStringMap<KxString, false, KxString, const KxString&, true>;

    KxPropertyMap() = default;
    virtual ~KxPropertyMap() { delete m_pEntries; }
    KxPropertyMap(const KxPropertyMap&) = delete;
    KxPropertyMap& operator=(const KxPropertyMap&) = delete;

    virtual bool HasProperty(const wchar_t* pKey) const;
    // Missing keys answer the default; values that are no number answer 0.
    virtual KxString GetString(const wchar_t* pKey, const wchar_t* pDefault = nullptr) const;
    virtual int GetInt(const wchar_t* pKey, int nDefault) const;
    virtual int64_t GetInt64(const wchar_t* pKey, int64_t nDefault) const;
    virtual long GetLong(const wchar_t* pKey, long nDefault) const;
    virtual double GetDouble(const wchar_t* pKey, double dDefault) const;
    virtual void* GetPointer(const wchar_t* pKey, void* pDefault) const;
    virtual void SetString(const wchar_t* pKey, const KxString& value, bool bRemoveIfEmpty = false);
    virtual void SetInt(const wchar_t* pKey, int nValue);
    virtual void SetInt64(const wchar_t* pKey, int64_t nValue);
    virtual void SetLong(const wchar_t* pKey, long nValue);
    virtual void SetPointer(const wchar_t* pKey, const void* pValue);
    virtual void SetDouble(const wchar_t* pKey, double dValue);
    virtual void RemoveAll();
    virtual void Remove(const wchar_t* pKey);
    virtual bool Copy(const KxPropertyMap& other);
    virtual bool Append(const KxPropertyMap& other);
    virtual bool IsEqual(const KxPropertyMap& other) const;

    // Length-prefixed tokens: the count, then each key and value. Reading replaces all entries.
    virtual void ToTokenList(KxString& out, bool bWithEntries) const;
    virtual void FromTokenList(const KxString& text);
    virtual void FromTokenListEx(const KxString& text, int& nPosition);

    // <ROOT version="1.0"> with one <Item Name="key">value</Item> an entry (KxPropertyMapXML.cpp). Reading replaces all
    // entries, also when it answers false because the root or its version is another one.
    virtual KxString ToXMLText(const KxString& root, bool bEmptyIfNoItems, double dVersion) const;
    virtual bool FromXMLText(const KxString& text, const KxString& root, double dVersion);
    // The items at the document's current level.
    virtual void SaveToXML(KxXMLDocument& document) const;
    virtual void LoadFromXML(KxXMLDocument& document);

    virtual KxString GetDebugText(const KxString& prefix, const KxString& suffix) const;

    // One call for both directions of a load and save routine. Loading a missing key leaves the variable as it is.
    void ExchangeString(bool bLoad, const wchar_t* pKey, KxString& value);
    void ExchangeInt(bool bLoad, const wchar_t* pKey, int& nValue);
    void ExchangeUInt64(bool bLoad, const wchar_t* pKey, uint64_t& nValue);
    void ExchangeDouble(bool bLoad, const wchar_t* pKey, double& dValue);
    void ExchangeBool(bool bLoad, const wchar_t* pKey, bool& bValue);

    int GetCount() const { return m_pEntries ? m_pEntries->GetCount() : 0; }
    const CEntries* GetEntries() const { return m_pEntries; }   // null without entries

private:
    CEntries& MakeEntries();

    CEntries* m_pEntries = nullptr;
};
