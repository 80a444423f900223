/*
 * Holds the part of the hash maps that does not depend on key or value types, and the block pool
 * their nodes may come from. The table links nodes into chains and asks the derived map, through
 * virtual calls, for a node's bucket, its size and its release. Growth relinks the same nodes, so
 * their addresses stay valid.
 */
#include "KxCoreLib/text/KxMap.h"

#include <algorithm>

CBlockDataContainer::~CBlockDataContainer()
{
    // Each block was allocated as a char array with its header in front, so it must be freed as
    // one. No node destructor runs.
    for (const CBlocks* pBlocks : {&m_open, &m_full})
        for (CBlockDataContainerItem* pBlock : *pBlocks)
            delete[] reinterpret_cast<char*>(pBlock);
}

void* CBlockDataContainer::CBlockDataContainerItem::Carve(int64_t nBytes)
{
    // Blocks start aligned and every node takes a multiple of 8 bytes, so nodes stay aligned.
    nBytes = (nBytes + 7) & ~int64_t(7);
    if (m_nFree < nBytes)
        return nullptr;
    // Space is handed out front to back: with 64 bytes of data and 40 free, the node starts at
    // offset 24.
    char* pNode = GetData() + (m_nDataSize - m_nFree);
    m_nFree -= nBytes;
    return pNode;
}

void* CBlockDataContainer::Allocate(int64_t nBytes)
{
    for (int n = 0; n < m_open.GetCount();)
    {
        CBlockDataContainerItem* pBlock = m_open[n];
        if (void* pNode = pBlock->Carve(nBytes))
            return pNode;
        // A block that refused this request stays open only among the first eight and with room
        // for a usual node. Otherwise it moves to the full list, which keeps the search short; n
        // stays, as the next block slides into its place.
        if (n <= 7 && pBlock->m_nFree >= m_nNodeSize)
        {
            n++;
            continue;
        }
        m_full.Add(pBlock);
        m_open.RemoveAt(n);
    }
    // A request larger than the usual block gets a block of its own size, so the Carve below
    // cannot fail.
    const int64_t nSize = std::max(m_nBlockSize, (nBytes + 7) & ~int64_t(7));
    char* pMemory = new char[sizeof(CBlockDataContainerItem) + size_t(nSize + m_nExtraBytes)];
    auto* pBlock = new (pMemory) CBlockDataContainerItem{nSize, nSize};
    m_open.Add(pBlock);
    return pBlock->Carve(nBytes);
}

void CBlockDataContainer::Reset()
{
    // The memory is kept for the next filling, but all nodes handed out before become invalid.
    for (CBlockDataContainerItem* pBlock : m_full)
        m_open.Add(pBlock);
    m_full.RemoveAll();
    for (CBlockDataContainerItem* pBlock : m_open)
        pBlock->m_nFree = pBlock->m_nDataSize;
}

int64_t CBlockDataContainer::GetMemoryUsage() const
{
    int64_t nBytes =
        int64_t(sizeof(*this)) + int64_t(m_open.GetCapacity() + m_full.GetCapacity()) * int64_t(sizeof(void*));
    for (const CBlocks* pBlocks : {&m_open, &m_full})
        for (CBlockDataContainerItem* pBlock : *pBlocks)
            nBytes += int64_t(sizeof(CBlockDataContainerItem)) + pBlock->m_nDataSize + m_nExtraBytes;
    return nBytes;
}

KxMapBase::KxMapBase(int nInitial)
{
    if (nInitial > 0)
        InitHashTable(0, false);
}

KxMapBase::~KxMapBase()
{
    // Nodes are not freed here, because FreeNode belongs to the derived class, already destroyed
    // by now. Derived destructors must call RemoveAll.
    delete[] m_ppBuckets;
    delete m_pPool;
}

void KxMapBase::RemoveAll()
{
    if (m_nCount > 0)
        FreeAllNodes();
}

void KxMapBase::FreeAllNodes()
{
    // The next link is read before its node is freed. The pool is reset only afterwards, since
    // FreeNode may still look into the nodes.
    for (int n = 0; n < m_nBuckets; n++)
        for (KxMapNode* pNode = std::exchange(m_ppBuckets[n], nullptr); pNode;)
            FreeNode(std::exchange(pNode, pNode->m_pNext));
    m_nCount = 0;
    if (m_pPool)
        m_pPool->Reset();
}

int KxMapBase::GetBucketCountFor(int nCount)
{
    // Gives 7, 15, 31 and so on: 100 nodes get 127 buckets.
    int nBuckets = 7;
    while (nBuckets < nCount && nBuckets < 0x3FFFFFFF)
        nBuckets = nBuckets * 2 + 1;
    return nBuckets;
}

void KxMapBase::InitHashTable(int nExpected, bool bScale)
{
    // Adds a fifth as reserve: 110 becomes 132 and so gets 255 buckets instead of 127.
    if (bScale)
        nExpected = int(std::min<int64_t>(int64_t(nExpected) * 120 / 100, 0x3FFFFFFF));
    const int nNewBuckets = GetBucketCountFor(nExpected);
    KxMapNode** ppOld = std::exchange(m_ppBuckets, new KxMapNode*[size_t(nNewBuckets)]());
    // The new count must be in place before the loop, because GetBucket divides by it. Each node
    // goes to the head of its new chain, so the order within chains changes.
    const int nOldBuckets = std::exchange(m_nBuckets, nNewBuckets);
    for (int n = 0; n < nOldBuckets; n++)
        for (KxMapNode* pNode = ppOld[n]; pNode;)
        {
            KxMapNode* pNext = pNode->m_pNext;
            KxMapNode*& pHead = m_ppBuckets[GetBucket(pNode)];
            pNode->m_pNext = std::exchange(pHead, pNode);
            pNode = pNext;
        }
    delete[] ppOld;
}

// The first node in the buckets from nBucket up.
KxMapPosition KxMapBase::FirstFrom(int nBucket) const
{
    for (; nBucket < m_nBuckets; nBucket++)
        if (m_ppBuckets[nBucket])
            return {nBucket, m_ppBuckets[nBucket]};
    return {-1, nullptr};
}

KxMapPosition KxMapBase::GetStartPosition() const
{
    return m_nCount > 0 ? FirstFrom(0) : KxMapPosition{0, nullptr};
}

void KxMapBase::GetNextPosition(KxMapPosition& position) const
{
    // Callers must stop at a null node; going on from the end position {-1, null} would start
    // again at bucket 0.
    if (position.m_pNode && position.m_pNode->m_pNext)
        position.m_pNode = position.m_pNode->m_pNext;
    else
        position = FirstFrom(position.m_nBucket + 1);
}

int64_t KxMapBase::GetMemoryUsage()
{
    const int64_t nTable = int64_t(sizeof(*this)) + int64_t(m_nBuckets) * int64_t(sizeof(KxMapNode*));
    return nTable + (m_pPool ? m_pPool->GetMemoryUsage() : int64_t(m_nCount) * GetNodeSize());
}

void KxMapBase::UseBlockDataContainer(bool bUse, int nBlockSize)
{
    // The map must be empty before the switch, since m_pPool decides whether a node is deleted
    // singly. A pool that exists already keeps its block size.
    RemoveAll();
    if (!bUse)
        delete std::exchange(m_pPool, nullptr);
    else if (!m_pPool)
        m_pPool = new CBlockDataContainer(nBlockSize, GetNodeSize());
}
