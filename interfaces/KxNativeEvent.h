#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <new>

struct _XDisplay;
union _XEvent;

// The numbers under which a window hears of an event first (KxWnd::OnMessage). That of a released button follows the
// one of its press.
enum KxWindowMessage : uint32_t
{
    KX_MESSAGE_PAINT = 15,
    KX_MESSAGE_KEY_DOWN = 256,
    KX_MESSAGE_KEY_UP = 257,
    KX_MESSAGE_ALT_KEY_DOWN = 260,
    KX_MESSAGE_MOUSE_MOVE = 512,
    KX_MESSAGE_LEFT_DOWN = 513,
    KX_MESSAGE_RIGHT_DOWN = 516,
    KX_MESSAGE_MIDDLE_DOWN = 519,
    KX_MESSAGE_WHEEL = 522,
    KX_MESSAGE_X_DOWN = 523,
    KX_MESSAGE_H_WHEEL = 526
};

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
    uint32_t GetMessage() const;   // of an exposure, a pressed key, a motion, the left and the right button; else 0
    uint32_t GetKey() const;       // the translated key that was pressed, else 0
    bool IsControlDown(uint32_t nKeysym) const;
    bool IsDragging() const;   // a key was pressed while a button of the pointer was held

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
