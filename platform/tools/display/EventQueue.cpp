#include "platform/tools/display/EventQueue.h"

#include "interfaces/KxNativeEvent.h"
#include "platform/tools/MainThreadMessages.h"
#include "platform/tools/ProcessRecord.h"
#include "platform/tools/display/Clipboard.h"
#include "platform/tools/display/Connection.h"
#include "platform/tools/display/EventDelivery.h"
#include "platform/tools/display/TextInput.h"
#include "platform/tools/display/TimerService.h"
#include "platform/tools/display/WakeUp.h"

#include <X11/Xlib.h>
#include <cerrno>
#include <poll.h>

using Clock = std::chrono::steady_clock;

static_assert(sizeof(XEvent) == KxNativeEvent::EVENT_SIZE);

// Modal loops test their end only between two calls.
static constexpr auto LONGEST_WAIT = std::chrono::milliseconds(100);

EventQueue::EventQueue(Connection& connection, EventDelivery& delivery, TimerService& timers,
                       MainThreadMessages& messages, Clipboard& clipboard, TextInput& textInput)
    : m_connection(connection),
      m_delivery(delivery),
      m_timers(timers),
      m_messages(messages),
      m_clipboard(clipboard),
      m_textInput(textInput)
{
}

bool EventQueue::ProcessEvent(KxNativeEvent* pEvent)
{
    if (!pEvent || !IsMainThread() || !m_connection.IsAlive())
        return false;
    pEvent->Clear();
    pEvent->m_pDisplay = m_connection.Get();
    m_clipboard.TakeOver();
    if (m_delivery.IsPaintOverdue())
        m_delivery.PaintOne();
    else if (!DeliverOne(*pEvent) && !m_delivery.PaintOne() && !m_textInput.Prepare())
    {
        Wait(m_timers.GetNextDue(Clock::now() + LONGEST_WAIT));
        DeliverOne(*pEvent);
    }
    return m_connection.IsAlive();
}

bool EventQueue::DeliverOne(KxNativeEvent& event)
{
    for (int n = 0; n < 3; n++)
    {
        m_nTurn = (m_nTurn + 1) % 3;
        if (m_nTurn == 0 ? DeliverEvent(event) : m_nTurn == 1 ? m_timers.FireOne() : m_messages.DeliverOne())
            return true;
    }
    return false;
}

bool EventQueue::DeliverEvent(KxNativeEvent& event)
{
    // Other threads use the connection too and may have taken the event that was there a moment ago: never block.
    const auto isAny = [](Display*, XEvent*, XPointer) -> int { return True; };
    if (!XCheckIfEvent(m_connection.Get(), event.m_pEvent, isAny, nullptr))
        return false;
    m_delivery.Deliver(event);
    return true;
}

void EventQueue::Wait(Clock::time_point until)
{
    // Whoever asked the X server something has read the events before the answer too: nothing would wake us for them.
    if (XEventsQueued(m_connection.Get(), QueuedAlready) > 0)
        return;
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(until - Clock::now());
    pollfd files[] = {{ConnectionNumber(m_connection.Get()), POLLIN, 0}, {GetWakeUpFile(), POLLIN, 0}};
    // A signal ends the wait, and the loop of the caller looks why.
    if (left.count() > 0 && poll(files, std::size(files), int(left.count())) > 0 && files[1].revents)
        ClearWakeUp();
}
