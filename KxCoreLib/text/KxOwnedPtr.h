#pragma once

#include "KxCoreLib/text/KxArray.h"

#include <cstdint>
#include <utility>

// A pointer that knows whether it is owned and whether it points at an array.
template <class T>
class KxOwnedPtr
{
public:
    static constexpr uint32_t OWNED = 1;
    static constexpr uint32_t ARRAY = 2;

    KxOwnedPtr() = default;
    KxOwnedPtr(T* pObject, uint32_t nFlags) : m_pObject(pObject), m_nFlags(nFlags) {}
    ~KxOwnedPtr() { Reset(); }
    KxOwnedPtr(KxOwnedPtr&& other) noexcept
        : m_pObject(std::exchange(other.m_pObject, nullptr)), m_nFlags(other.m_nFlags)
    {
    }
    KxOwnedPtr& operator=(KxOwnedPtr&& other) noexcept
    {
        Set(std::exchange(other.m_pObject, nullptr), other.m_nFlags);
        return *this;
    }

    // Frees an owned object and leaves the pointer null; the flags stay.
    void Reset()
    {
        T* pOld = std::exchange(m_pObject, nullptr);
        if (!(m_nFlags & OWNED))
            return;
        if (m_nFlags & ARRAY)
            delete[] pOld;
        else
            delete pOld;
    }
    void ResetPolymorphic() { Reset(); }
    // Setting the pointer that is already held only changes the flags.
    void Set(T* pObject, uint32_t nFlags)
    {
        if (pObject != m_pObject)
            Reset();
        m_pObject = pObject;
        m_nFlags = nFlags;
    }

    void Own(T* pObject) { Set(pObject, OWNED); }   // null too

    T* Get() const { return m_pObject; }
    operator T*() const { return m_pObject; }
    T* operator->() const { return m_pObject; }
    uint32_t GetFlags() const { return m_nFlags; }

private:
    T* m_pObject = nullptr;
    uint32_t m_nFlags = 0;
};

// An array of pointers that deletes the objects it drops for as long as it owns them.
template <class T, bool bArrays = false>
class KxOwnedPtrArray : public KxCoreArray<T*, T*, false>
{
public:
    KxOwnedPtrArray() = default;
    KxOwnedPtrArray(const KxOwnedPtrArray&) = delete;
    KxOwnedPtrArray& operator=(const KxOwnedPtrArray&) = delete;
    ~KxOwnedPtrArray() override
    {
        for (int n = 0; n < this->m_nCount; n++)
            KxOwnedPtrArray::ReleaseElement(n);
    }

    void SetAt(int nIndex, T* pObject, bool bReleaseOld = false) override
    {
        if ((*this)[nIndex] != pObject)
            KxCoreArray<T*, T*, false>::SetAt(nIndex, pObject, bReleaseOld);
    }
    void ReleaseElement(int nIndex) override
    {
        if (m_bOwns && nIndex >= 0 && nIndex < this->m_nCount)
            delete (*this)[nIndex];
    }

    bool IsOwner() const { return m_bOwns; }
    void SetOwner(bool bOwns) { m_bOwns = bOwns; }

private:
    bool m_bOwns = true;
};

// Base of a tree's nodes: owns the child nodes, whose array exists once there is a first child.
template <class T>
class KxOwnedChildren
{
public:
    KxOwnedChildren() = default;
    KxOwnedChildren(const KxOwnedChildren&) = delete;
    KxOwnedChildren& operator=(const KxOwnedChildren&) = delete;

    int GetChildCount() const { return m_pChildren ? m_pChildren->GetCount() : 0; }
    T* GetChild(int nIndex) const { return (*m_pChildren)[nIndex]; }
    T* AddChild(T* pChild)
    {
        MakeChildren().Add(pChild);
        return pChild;
    }
    // Room for exactly so many: arrays that grow by themselves hold much more than most nodes need.
    void ReserveChildren(int nCount) { MakeChildren().EnsureCapacity(nCount, true); }
    void RemoveChild(int nIndex) { m_pChildren->RemoveAt(nIndex); }

protected:
    ~KxOwnedChildren() { delete m_pChildren; }

private:
    KxOwnedPtrArray<T>& MakeChildren()
    {
        if (!m_pChildren)
            m_pChildren = new KxOwnedPtrArray<T>;
        return *m_pChildren;
    }

    KxOwnedPtrArray<T>* m_pChildren = nullptr;
};
