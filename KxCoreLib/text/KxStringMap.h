#pragma once

#include "KxCoreLib/text/KxMap.h"
#include "KxCoreLib/text/KxStringArray.h"

// Maps keyed by text, which they hash and compare with or without regard to case. STRING is always KxString.
template <class STRING, bool bCaseSensitive, class V = STRING, class VARG = const V&, bool bHasValue = true>
class KxStringMap : public KxMap<STRING, const wchar_t*, V, VARG, bHasValue>
{
public:
    using KxMap<STRING, const wchar_t*, V, VARG, bHasValue>::KxMap;

    uint32_t HashKey(const wchar_t* pKey) override { return KxString::HashText(pKey, !bCaseSensitive); }
    bool CompareKeys(const wchar_t* pKey, const wchar_t* pNodeKey) override
    {
        return bCaseSensitive ? TextEquals(pKey, pNodeKey) : TextEqualsNoCase(pKey, pNodeKey);
    }
};

template <class STRING, bool bCaseSensitive, class T>
class KxStringToOwnedPtrMap : public KxOwnedPtrMap<STRING, const wchar_t*, T, true>
{
public:
    using KxOwnedPtrMap<STRING, const wchar_t*, T, true>::KxOwnedPtrMap;

    uint32_t HashKey(const wchar_t* pKey) override { return KxString::HashText(pKey, !bCaseSensitive); }
    bool CompareKeys(const wchar_t* pKey, const wchar_t* pNodeKey) override
    {
        return bCaseSensitive ? TextEquals(pKey, pNodeKey) : TextEqualsNoCase(pKey, pNodeKey);
    }
};

// A set of texts.
template <class STRING, bool bCaseSensitive>
class KxStringUniqueList : public KxStringMap<STRING, bCaseSensitive, int, int, false>
{
public:
    using KxStringMap<STRING, bCaseSensitive, int, int, false>::KxStringMap;

    // False when the text was there already.
    bool Add(const wchar_t* pKey) { return this->FindOrAdd(pKey).second; }
};

// A text known by the 64-bit hash of its lower-case form alone.
template <bool>
struct KxStringHashBase
{
    uint64_t m_nHash = ~uint64_t(0);
    bool operator==(const KxStringHashBase&) const = default;
};

// A set that holds only the hashes of its texts: equal hashes count as the same text, whatever their case.
template <bool bUnused = false>
class KxStringCRCUniqueList : public KxMap<KxStringHashBase<false>, KxStringHashBase<false>, int, int, false>
{
public:
    uint32_t HashKey(KxStringHashBase<false> key) override { return uint32_t(key.m_nHash); }

    bool Add(const wchar_t* pText) { return this->FindOrAdd({KxString::HashText64(pText, true)}).second; }
};

// Texts in the order of their insertion, each once. A text is known by its 64-bit hash.
class KxUniqueStringArray
{
public:
    explicit KxUniqueStringArray(bool bCaseSensitive) : m_bCaseSensitive(bCaseSensitive)
    {
        m_hashes.UseBlockDataContainer(true, 65536);
    }
    virtual ~KxUniqueStringArray() = default;

    int Add(const KxString& text) { return InsertAt(m_strings.GetCount(), text); }   // -1 when it is there already
    int Add(const wchar_t* pText) { return Add(KxString(pText)); }
    int InsertAt(int nIndex, const KxString& text);
    bool Contains(const KxString& text) const { return m_hashes.Contains(text.GetHash(!m_bCaseSensitive)); }
    void RemoveAll();

    int GetCount() const { return m_strings.GetCount(); }
    const KxString& operator[](int nIndex) const { return m_strings[nIndex]; }
    const KxStringArray& GetStrings() const { return m_strings; }

private:
    KxStringArray m_strings;
    KxUniqueList<unsigned long, unsigned long> m_hashes;
    bool m_bCaseSensitive;
};
