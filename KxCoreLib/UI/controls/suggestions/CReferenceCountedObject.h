#pragma once

#include <atomic>
#include <type_traits>
#include <utility>

// Deletes itself when the last reference goes. Any thread may take and give references.
class CReferenceCountedObject
{
public:
    CReferenceCountedObject() = default;
    CReferenceCountedObject(const CReferenceCountedObject&) = delete;
    CReferenceCountedObject& operator=(const CReferenceCountedObject&) = delete;
    // Pure, since nothing is this alone: g++ 12 takes it for possible and warns of the delete in Release.
    virtual ~CReferenceCountedObject() = 0;
    virtual int AddRef() { return m_nReferences.fetch_add(1, std::memory_order_relaxed) + 1; }
    virtual int Release();

private:
    std::atomic<int> m_nReferences{0};
};

inline CReferenceCountedObject::~CReferenceCountedObject() = default;

// Holds one reference.
template <class T>
class CReferenceCountedObjectSmartPtr
{
public:
    CReferenceCountedObjectSmartPtr() = default;
    CReferenceCountedObjectSmartPtr(T* pObject) { Set(pObject); }   // NOLINT: as the pointer that it stands for
    CReferenceCountedObjectSmartPtr(const CReferenceCountedObjectSmartPtr& other) { Set(other.m_pObject); }
    CReferenceCountedObjectSmartPtr& operator=(const CReferenceCountedObjectSmartPtr& other)
    {
        Set(other.m_pObject);
        return *this;
    }
    ~CReferenceCountedObjectSmartPtr() { Reset(); }

    void Set(T* pObject)
    {
        static_assert(std::is_base_of_v<CReferenceCountedObject, T>);
        if (pObject == m_pObject)
            return;
        if (pObject)
            pObject->AddRef();
        Reset();
        m_pObject = pObject;
    }
    void Reset()
    {
        if (T* pOld = std::exchange(m_pObject, nullptr))
            pOld->Release();
    }

    T* Get() const { return m_pObject; }
    T* operator->() const { return m_pObject; }
    T& operator*() const { return *m_pObject; }
    explicit operator bool() const { return m_pObject != nullptr; }

private:
    T* m_pObject = nullptr;
};
