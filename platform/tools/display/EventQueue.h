#pragma once

#include "interfaces/IKxDisplayService.h"

#include <chrono>

class Clipboard;
class Connection;
class EventDelivery;
class MainThreadMessages;
class TextInput;
class TimerService;

// X events, timers and main-thread messages take turns, one a call, so that none keeps the others waiting. Windows are
// painted when nothing of that is left.
class EventQueue final : public IKxEventQueue
{
public:
    EventQueue(Connection& connection, EventDelivery& delivery, TimerService& timers, MainThreadMessages& messages,
               Clipboard& clipboard, TextInput& textInput);

    bool ProcessEvent(KxNativeEvent* pEvent) override;

private:
    bool DeliverEvent(KxNativeEvent& event);
    bool DeliverOne(KxNativeEvent& event);
    void Wait(std::chrono::steady_clock::time_point until);

    Connection& m_connection;
    EventDelivery& m_delivery;
    TimerService& m_timers;
    MainThreadMessages& m_messages;
    Clipboard& m_clipboard;
    TextInput& m_textInput;
    int m_nTurn = 0;
};
