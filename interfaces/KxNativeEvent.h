#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <new>

struct _XDisplay;
union _XEvent;

// Holds one X event. Whoever runs an event loop makes one, sets its display and lets the event queue fill it; type 0
// means that none came. The members that translate belong to the window toolkit.
class KxNativeEvent
{
public:
    static constexpr size_t EVENT_SIZE = 192;

    KxNativeEvent() : m_pEvent(static_cast<_XEvent*>(::operator new(EVENT_SIZE))) { Clear(); }
    ~KxNativeEvent() { ::operator delete(m_pEvent); }
    KxNativeEvent(const KxNativeEvent&) = delete;
    KxNativeEvent& operator=(const KxNativeEvent&) = delete;

    void Clear() { std::memset(static_cast<void*>(m_pEvent), 0, EVENT_SIZE); }

    int GetType() const { return Read<int>(0); }
    unsigned long GetWindow() const { return Read<unsigned long>(32); }   // the field that all events share
    uint32_t GetMessage() const;   // 15 expose, 256 key, 512 motion, 513/514 left, 516/517 right button; else 0
    uint32_t GetKey() const;       // the translated key of messages 256 and 257, else 0
    bool IsControlDown(uint32_t nKeysym) const;

    _XEvent* m_pEvent;
    _XDisplay* m_pDisplay = nullptr;

private:
    template <typename T>
    T Read(size_t nOffset) const
    {
        T value;
        std::memcpy(&value, reinterpret_cast<const char*>(m_pEvent) + nOffset, sizeof(value));
        return value;
    }
};
static_assert(sizeof(KxNativeEvent) == 16);
