#pragma once

#include "KxCoreLib/text/KxQSort.h"
#include "KxCoreLib/text/KxStringArray.h"

struct KxListEditDataValue
{
    KxString m_strText;
    int m_nCheck = 0;   // 0 unchecked, 1 checked, 2 in some of the merged lists; others are kept and count as checked
};

// A list of texts that can be checked, as the list editor edits it. Either its order is the user's, or it stands for
// several lists that differ and is sorted.
class KxListEditData : private IKxQSortCompare<KxListEditDataValue>
{
public:
    int Compare(const KxListEditDataValue* a, const KxListEditDataValue* b) override;

    void RemoveAll();
    void Sort();
    bool IsSorted() const;
    int Find(const KxString& text, bool bCheckedOnly) const;   // ignoring case; -1 when it is not there
    int InsertSorted(const KxListEditDataValue& value);        // after its equals; where it went
    // Takes a value out and puts it in elsewhere; both ends are held inside the list. False when it stays.
    bool MoveValue(int nTo, int nFrom);

    // The form in which it is stored: length-prefixed tokens.
    KxString ToString() const;
    bool FromString(const KxString& text);   // false, and an empty list, for anything else
    static bool ReadHeader(const KxString& text, int* pPosition);

    // The form for people: the checked texts, on lines of their own or with ';' between them.
    KxString ToText(bool bLines) const;
    void FromText(KxString text);
    static void SplitText(const KxString& text, KxStringArray& pieces);   // at each ';', trimmed, without empty ones

    // The last ten texts that were chosen in any list editor of the program. Windows' thread.
    static void AddRecentChoice(const KxString& text);
    void GetRecentChoices(KxStringArray& choices, const KxStringArray& allowed, bool bSkipChecked) const;

    void ApplyTo(KxStringArray& list) const;   // writes what was edited back into one of the lists

    KxArray<KxListEditDataValue> m_arrValues;
    bool m_bOrdered = true;   // the order is the user's
};
