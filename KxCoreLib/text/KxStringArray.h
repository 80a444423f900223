#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxString.h"

template <class STRING, bool bCaseSensitive, class V, class VARG, bool bHasValue>
class KxStringMap;

// The list of texts used throughout the system. Its elements share their text with the strings they were made from.
class KxStringArray : public KxArray<KxString, const KxString&, false>
{
public:
    bool operator==(const KxStringArray& other) const;

    // Splitting: a separator that ends the text yields no empty piece after it; an empty one leaves the text whole.
    bool Split(const wchar_t* pText, const wchar_t* pSeparator, bool bTrim = false, bool bEmptyTextGivesNone = true);
    bool SplitAppend(const wchar_t* pText, const wchar_t* pSeparator, bool bTrim);
    bool SplitByChar(const wchar_t* pText, wchar_t chSeparator);
    bool SplitFirstElement(const wchar_t* pSeparator, bool bTrim, bool bEmptyTextGivesNone);

    KxString Join(const wchar_t* pSeparator, bool bReverse = false, int nMaxCount = -1,
                  bool* pTruncated = nullptr) const;
    KxString JoinWithChar(wchar_t chSeparator, bool bReverse) const;
    KxString JoinLimited(int nMaxCount, const KxString& suffix, const KxString& separator) const;

    // Searching goes for whole elements and ignores case, unless it is told otherwise.
    int FindMatch(const wchar_t* pText, bool bCaseSensitive, bool bWholeString, bool bPrefix) const;
    int Find(const wchar_t* pText, bool bCaseSensitive = false, bool bWholeString = true) const;
    bool Contains(const wchar_t* pText, bool bCaseSensitive = false, bool bWholeString = true) const;
    int FindPrefix(const wchar_t* pText, bool bCaseSensitive) const;
    void RemoveMatching(const wchar_t* pText, bool bCaseSensitive = false, bool bWholeString = true);
    void RemoveEmpty() { RemoveMatching(L""); }
    void RemoveDuplicates();   // ignoring case; the first of equal elements stays
    void ReplaceElements(const wchar_t* pText, const KxString& replacement, bool bCaseSensitive);
    void MakeUnique(KxString& text, bool bCaseSensitive) const;
    void MoveElement(int nIndex, int nOffset);
    int GetIndexFromCharPosition(int nPosition, int* pOffset) const;

    void Sort(unsigned nCompareFlags);
    void SortWithOption(unsigned nCompareFlags);
    bool IsSorted(unsigned nCompareFlags, bool bResultForFewerThanTwo) const;

    KxString Serialize() const;
    bool Deserialize(const KxString& text);
    bool AppendNumbers(const KxNumberArray<int>& numbers);
    bool SetNumberRange(int nFirst, int nCount);
    template <bool bCaseSensitive, class V, class VARG, bool bHasValue>
    bool AppendMapKeys(const KxStringMap<KxString, bCaseSensitive, V, VARG, bHasValue>& map, bool bClear)
    {
        if (bClear)
            RemoveAll();
        for (const auto& node : map)
            Add(node.m_key);
        return true;
    }
    bool LoadFromFile(const wchar_t* pName, unsigned nEncoding, const wchar_t* pSeparator);
    bool SaveToFile(const KxString& fileName, unsigned nEncoding, const wchar_t* pSeparator) const;
};
