#pragma once

#include "KxCoreLib/text/KxMap.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <memory>

class KxListEditData;

// Merges the lists of several objects into one that can be edited: Reset, AddList for each object, Finish.
class KxListEditDataMerger
{
public:
    explicit KxListEditDataMerger(KxListEditData* pData) : m_pData(pData) {}

    void Reset();
    int AddList(const KxStringArray& list);   // the number of lists so far
    void Finish();

private:
    using CCounts = KxMap<uint64_t, uint64_t, int, int>;   // how many lists hold a text, by its hash without case

    KxListEditData* m_pData;   // not owned
    int m_nLists = 0;
    bool m_bSameLists = true;
    KxStringArray m_arrFirstList;
    std::unique_ptr<CCounts> m_pCounts;
};
