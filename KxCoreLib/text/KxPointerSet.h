#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// A set of addresses in some twelve bytes for each. They are never followed, so what they pointed at may be gone. No
// lock.
class KxPointerSet
{
public:
    int GetCount() const { return m_nCount; }
    bool Contains(const void* p) const { return m_nCount > 0 && m_slots[FindSlot(p)] == p; }

    void Add(const void* p)   // not null
    {
        if (size_t(m_nCount + 1) * 4 > m_slots.size() * 3)
            Grow();
        const void*& slot = m_slots[FindSlot(p)];
        m_nCount += slot == nullptr;
        slot = p;
    }

    bool Remove(const void* p)
    {
        if (!Contains(p))
            return false;
        // What was pushed on by an address that goes moves back, so that no search ends too early.
        size_t nHole = FindSlot(p);
        for (size_t n = GetNext(nHole); m_slots[n]; n = GetNext(n))
            if (GetDistance(GetHome(m_slots[n]), n) >= GetDistance(nHole, n))
            {
                m_slots[nHole] = m_slots[n];
                nHole = n;
            }
        m_slots[nHole] = nullptr;
        m_nCount--;
        return true;
    }

    void RemoveAll()
    {
        m_slots = {};
        m_nCount = 0;
    }

private:
    size_t GetNext(size_t nSlot) const { return (nSlot + 1) & (m_slots.size() - 1); }
    size_t GetDistance(size_t nFrom, size_t nTo) const { return (nTo - nFrom) & (m_slots.size() - 1); }
    size_t GetHome(const void* p) const
    {
        // Objects lie at regular distances: a multiplication spreads them, and its upper half is the better one.
        return (uint64_t(reinterpret_cast<uintptr_t>(p)) * 0x9E3779B97F4A7C15 >> 32) & (m_slots.size() - 1);
    }
    // The slot that holds the address, or the free one where it would go.
    size_t FindSlot(const void* p) const
    {
        size_t n = GetHome(p);
        while (m_slots[n] && m_slots[n] != p)
            n = GetNext(n);
        return n;
    }
    void Grow()
    {
        std::vector<const void*> old(m_slots.empty() ? 16 : m_slots.size() * 2);
        old.swap(m_slots);
        for (const void* p : old)
            if (p)
                m_slots[FindSlot(p)] = p;
    }

    std::vector<const void*> m_slots;   // a power of two, one quarter free at least
    int m_nCount = 0;
};
