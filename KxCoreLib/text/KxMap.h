#pragma once

#include "KxCoreLib/text/KxArray.h"

#include <cstdint>
#include <type_traits>
#include <utility>

// The nodes of maps that are filled and then cleared as a whole, carved out of large blocks. Nothing in it is destroyed
// singly, so only plain data may live here.
class CBlockDataContainer
{
public:
    CBlockDataContainer(int64_t nBlockSize, int64_t nNodeSize) : m_nBlockSize(nBlockSize), m_nNodeSize(nNodeSize) {}
    virtual ~CBlockDataContainer();
    CBlockDataContainer(const CBlockDataContainer&) = delete;
    CBlockDataContainer& operator=(const CBlockDataContainer&) = delete;

    void* Allocate(int64_t nBytes);
    void Reset();   // every block becomes empty and stays
    int64_t GetMemoryUsage() const;

private:
    struct CBlockDataContainerItem
    {
        int64_t m_nDataSize;
        int64_t m_nFree;

        char* GetData() { return reinterpret_cast<char*>(this + 1); }
        void* Carve(int64_t nBytes);   // null when there is no room
    };
    using CBlocks = KxArray<CBlockDataContainerItem*, CBlockDataContainerItem*, true>;

    int64_t m_nBlockSize;
    int64_t m_nNodeSize;
    int64_t m_nExtraBytes = 0;
    CBlocks m_open;   // may still have room; new blocks are appended
    CBlocks m_full;
};

struct KxMapNode
{
    KxMapNode* m_pNext;
};

// Where an iteration stands; the node is null at the end.
struct KxMapPosition
{
    int m_nBucket;
    KxMapNode* m_pNode;
};

// The chained hash table under every map: buckets, growth and iteration. What a node holds is the template's business.
// The order of iteration follows the hashes, not the insertion. No lock.
class KxMapBase
{
public:
    explicit KxMapBase(int nInitial = 0);
    virtual ~KxMapBase();
    virtual void FreeNode(KxMapNode* pNode) = 0;
    virtual int GetBucket(KxMapNode* pNode) = 0;
    virtual int GetNodeSize() = 0;
    KxMapBase(const KxMapBase&) = delete;
    KxMapBase& operator=(const KxMapBase&) = delete;

    int GetCount() const { return m_nCount; }
    bool IsEmpty() const { return m_nCount == 0; }
    int GetBucketCount() const { return m_nBuckets; }
    void RemoveAll();
    void FreeAllNodes();
    void InitHashTable(int nExpected, bool bScale);
    static bool NeedsGrowth(int nCount, int nBuckets) { return nBuckets < 1 || nCount > 2 * (int64_t(nBuckets) + 1); }
    static int GetBucketCountFor(int nCount);
    KxMapPosition GetStartPosition() const;
    void GetNextPosition(KxMapPosition& position) const;
    int64_t GetMemoryUsage();
    // Nodes come from a pool of large blocks: only for keys and values that are plain data.
    void UseBlockDataContainer(bool bUse, int nBlockSize);

protected:
    KxMapPosition FirstFrom(int nBucket) const;

    int m_nCount = 0;
    int m_nBuckets = 0;   // 0 or 2^k - 1
    CBlockDataContainer* m_pPool = nullptr;
    KxMapNode** m_ppBuckets = nullptr;
};

template <class K, class V, bool bHasValue>
struct KxMapNodeOf : KxMapNode
{
    template <class KARG>
    explicit KxMapNodeOf(const KARG& key) : KxMapNode{nullptr}, m_key(key)
    {
    }
    K m_key;
    V m_value{};
};

template <class K, class V>
struct KxMapNodeOf<K, V, false> : KxMapNode
{
    template <class KARG>
    explicit KxMapNodeOf(const KARG& key) : KxMapNode{nullptr}, m_key(key)
    {
    }
    K m_key;
};

// A hash map from K to V; KARG and VARG are how keys and values are passed. Without values it is a set of keys.
template <class K, class KARG, class V, class VARG, bool bHasValue = true>
class KxMap : public KxMapBase
{
public:
    using CNode = KxMapNodeOf<K, V, bHasValue>;

    explicit KxMap(int nInitial = 0) : KxMapBase(nInitial) {}
    ~KxMap() override { RemoveAll(); }

    void FreeNode(KxMapNode* pNode) override { DestroyNode(static_cast<CNode*>(pNode), true); }
    int GetBucket(KxMapNode* pNode) override { return BucketOf(HashKey(static_cast<CNode*>(pNode)->m_key)); }
    int GetNodeSize() override { return int(sizeof(CNode)); }
    virtual uint32_t HashKey(KARG key)
    {
        if constexpr (std::is_pointer_v<KARG>)
            return uint32_t(reinterpret_cast<uintptr_t>(key));
        else if constexpr (std::is_arithmetic_v<KARG> || std::is_enum_v<KARG>)
            return uint32_t(key);
        else
            return 0;   // maps keyed by a class bring their own hash
    }
    virtual bool CompareKeys(KARG key, KARG nodeKey) { return key == nodeKey; }
    virtual void DestroyNode(CNode* pNode, bool bFreeNode)
    {
        if (bFreeNode && !m_pPool)
            delete pNode;
    }
    virtual CNode* AllocateNode(KARG key)
    {
        return m_pPool ? new (m_pPool->Allocate(sizeof(CNode))) CNode(key) : new CNode(key);
    }

    CNode* Lookup(KARG key) const
    {
        KxMap* pThis = const_cast<KxMap*>(this);
        KxMapNode** ppLink = pThis->FindLink(key, pThis->HashKey(key));
        return ppLink ? static_cast<CNode*>(*ppLink) : nullptr;
    }
    bool Contains(KARG key) const { return Lookup(key) != nullptr; }
    void SetAt(KARG key, VARG value) requires bHasValue
    {
        auto [pNode, bAdded] = FindOrAdd(key);
        if constexpr (std::is_pointer_v<V>)
            if (!bAdded && pNode->m_value == value)
                return;   // an owning map must not delete the object it is to keep
        if (!bAdded)
            DestroyNode(pNode, false);
        pNode->m_value = value;
    }
    bool RemoveKey(KARG key)
    {
        KxMapNode** ppLink = FindLink(key, HashKey(key));
        if (!ppLink || !*ppLink)
            return false;
        CNode* pNode = static_cast<CNode*>(*ppLink);
        *ppLink = pNode->m_pNext;
        m_nCount--;
        DestroyNode(pNode, true);
        return true;
    }

    // for (auto& node : map) visits node.m_key and node.m_value; the map must not change meanwhile.
    class CIterator
    {
    public:
        CIterator(const KxMap* pMap, KxMapPosition position) : m_pMap(pMap), m_position(position) {}
        CNode& operator*() const { return *static_cast<CNode*>(m_position.m_pNode); }
        CIterator& operator++()
        {
            m_pMap->GetNextPosition(m_position);
            return *this;
        }
        bool operator!=(const CIterator& other) const { return m_position.m_pNode != other.m_position.m_pNode; }

    private:
        const KxMap* m_pMap;
        KxMapPosition m_position;
    };
    CIterator begin() const { return CIterator(this, GetStartPosition()); }
    CIterator end() const { return CIterator(this, KxMapPosition{-1, nullptr}); }

protected:
    // The key's node, and whether it had to be added. New keys go to the end of their chain.
    std::pair<CNode*, bool> FindOrAdd(KARG key)
    {
        const uint32_t nHash = HashKey(key);
        KxMapNode** ppLink = FindLink(key, nHash);
        if (ppLink && *ppLink)
            return {static_cast<CNode*>(*ppLink), false};
        if (NeedsGrowth(m_nCount + 1, m_nBuckets))
        {
            InitHashTable(m_nCount + 1, false);
            ppLink = FindLink(key, nHash);
        }
        CNode* pNode = AllocateNode(key);
        *ppLink = pNode;
        m_nCount++;
        return {pNode, true};
    }

private:
    int BucketOf(uint32_t nHash) const { return int(nHash % uint32_t(m_nBuckets)); }

    // The link that points at the key's node, or at the end of its chain; null without a table.
    KxMapNode** FindLink(KARG key, uint32_t nHash)
    {
        if (m_nBuckets == 0)
            return nullptr;
        KxMapNode** ppLink = &m_ppBuckets[BucketOf(nHash)];
        while (*ppLink && !CompareKeys(key, static_cast<CNode*>(*ppLink)->m_key))
            ppLink = &(*ppLink)->m_pNext;
        return ppLink;
    }
};

// A set of keys.
template <class K, class KARG = K>
class KxUniqueList : public KxMap<K, KARG, int, int, false>
{
public:
    using KxMap<K, KARG, int, int, false>::KxMap;

    // False when the key was there already.
    bool Add(KARG key) { return this->FindOrAdd(key).second; }
};

// A map that deletes its values when they are replaced or removed, for as long as it owns them.
template <class K, class KARG, class T, bool bHasValue = true>
class KxOwnedPtrMap : public KxMap<K, KARG, T*, T*, bHasValue>
{
public:
    using CBase = KxMap<K, KARG, T*, T*, bHasValue>;
    using CBase::CBase;
    ~KxOwnedPtrMap() override { this->RemoveAll(); }

    void DestroyNode(typename CBase::CNode* pNode, bool bFreeNode) override
    {
        if (m_bOwns && pNode)
            delete std::exchange(pNode->m_value, nullptr);
        CBase::DestroyNode(pNode, bFreeNode);
    }
    void SetOwner(bool bOwns) { m_bOwns = bOwns; }

private:
    bool m_bOwns = true;
};
