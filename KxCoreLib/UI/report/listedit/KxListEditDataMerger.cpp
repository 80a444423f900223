#include "KxCoreLib/UI/report/listedit/KxListEditDataMerger.h"

#include "KxCoreLib/UI/report/listedit/KxListEditData.h"
#include "KxCoreLib/text/KxStringMap.h"

void KxListEditDataMerger::Reset()
{
    m_pData->RemoveAll();
    m_pCounts = std::make_unique<CCounts>();
    m_nLists = 0;
    m_bSameLists = true;
    m_arrFirstList.RemoveAll();
}

int KxListEditDataMerger::AddList(const KxStringArray& list)
{
    KxStringCRCUniqueList<> seen;
    for (const KxString& text : list)
    {
        if (!seen.Add(text))
            continue;   // twice in one list is not in two lists
        const uint64_t nHash = KxString::HashText64(text, true);
        if (CCounts::CNode* pNode = m_pCounts->Lookup(nHash))
        {
            pNode->m_value++;
            continue;
        }
        m_pCounts->SetAt(nHash, 1);
        m_pData->m_arrValues.Add({text, 0});
    }
    if (m_nLists == 0)
        m_arrFirstList = list;
    else
        m_bSameLists = m_bSameLists && list == m_arrFirstList;
    return ++m_nLists;
}

void KxListEditDataMerger::Finish()
{
    for (KxListEditDataValue& value : m_pData->m_arrValues)
        value.m_nCheck = m_pCounts->Lookup(KxString::HashText64(value.m_strText, true))->m_value >= m_nLists ? 1 : 2;
    if (!m_bSameLists)
    {
        m_pData->Sort();
        m_pData->m_bOrdered = false;
    }
    m_pCounts.reset();
    m_nLists = 0;
}
