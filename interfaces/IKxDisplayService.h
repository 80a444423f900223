#pragma once

#include "interfaces/KxGeometry.h"

#include <cstddef>
#include <cstdint>

struct _XDisplay;
class IKxCmdTargetEvents;
class KxNativeEvent;
class KxWnd;
class KxWndPtr;

// The one place that waits for events. Belongs to the thread that made the windows; may be entered again by a handler.
class IKxEventQueue
{
public:
    virtual void Reserved0() {}
    // Waits a moment for one event, timer or posted message and delivers it. False when the display is gone, which ends
    // every modal loop.
    virtual bool ProcessEvent(KxNativeEvent* pEvent) = 0;

protected:
    ~IKxEventQueue() = default;
};

// Knows which window has the keyboard, controls included.
class IKxFocusManager
{
public:
    virtual KxWndPtr GetFocus(bool bFlag) = 0;
    virtual void Reserved1() {}
    virtual bool HasFocus(const KxWndPtr& window, bool bIncludeChildren, bool bFlag) = 0;
    // The window below the given one that takes keys or, without bKeys, focus commands; never itself, null for none.
    virtual KxWnd* GetFocusBelow(const KxWndPtr& window, bool bKeys) = 0;
    virtual void SetFocus(const KxWndPtr& window) = 0;

protected:
    ~IKxFocusManager() = default;
};

// Finds the window object of an X window. Owns no window.
class IKxWindowRegistry
{
public:
    // Takes no window from a thread while another one has some.
    virtual void Register(unsigned long nWindow, KxWnd* pWindow) = 0;
    virtual void Unregister(unsigned long nWindow) = 0;
    virtual KxWnd* Find(unsigned long nWindow, bool bFlag) = 0;   // or null

protected:
    ~IKxWindowRegistry() = default;
};

// Timers of windows and command targets. Callable from any thread; they fire in the event queue.
class IKxTimerService
{
public:
    // The same receiver and id start again. Without bRepeat the timer fires once.
    virtual bool SetTimer(IKxCmdTargetEvents* pReceiver, uint32_t nId, uint32_t nMilliseconds, bool bRepeat) = 0;
    virtual bool KillTimer(IKxCmdTargetEvents* pReceiver, uint32_t nId) = 0;
    virtual void KillAllTimers(IKxCmdTargetEvents* pReceiver) = 0;
    virtual void Reserved3() {}
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual void Reserved6() {}
    virtual void OnPainted() = 0;   // a window was painted outside the event queue

protected:
    ~IKxTimerService() = default;
};

// Converts between design sizes, toolkit units and device pixels.
class IKxDpiScaler
{
public:
    virtual double GetScale(int nMode) = 0;
    virtual void Reserved1() {}
    virtual double GetScreenScale() = 0;
    virtual void Reserved3() {}
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual void Reserved6() {}
    virtual void Reserved7() {}
    virtual int Scale(int nDesignSize, int nMode) = 0;
    virtual KxRect RectFromPixels(KxRect rect, int nMode) = 0;
    virtual KxPoint PointFromPixels(KxPoint point, int nMode) = 0;
    virtual KxRect RectToPixels(KxRect rect, int nMode) = 0;

protected:
    ~IKxDpiScaler() = default;
};

// The items of a _NET_WM_ICON property; the display service owns them.
struct KxIconData
{
    const unsigned long* pItems = nullptr;
    size_t nBytes = 0;
    int nCount = 0;
};

// The connection to the X server and what the window toolkit needs around it: events, focus, timers, scale.
class IKxDisplayService
{
public:
    // Null for who may have no windows now: another thread has some, the display is gone, or the libraries are
    // unloaded.
    virtual IKxEventQueue* GetEventQueue(bool bCreate) = 0;
    virtual IKxFocusManager* GetFocusManager(bool bCreate) = 0;
    virtual IKxWindowRegistry* GetWindowRegistry(bool bCreate) = 0;
    virtual IKxTimerService* GetTimerService(bool bCreate) = 0;
    virtual IKxDpiScaler* GetDpiScaler(bool bCreate) = 0;
    // Stays usable, and does nothing, once it is gone; the next one is opened when no window is left.
    virtual _XDisplay* GetDisplay(int nReserved) = 0;
    // The modifier keys, as X masks, at the time of the event that is being delivered: what the keyboard says meanwhile
    // may be newer. False between events.
    virtual bool GetEventModifiers(uint32_t* pModifiers) = 0;
    // When the event that is being delivered happened, in milliseconds of the X server's clock; false when there is
    // none or it does not say.
    virtual bool GetEventTime(uint32_t* pTime) = 0;
    virtual unsigned long GetFirstWindow() = 0;   // the program's first top-level X window, 0 before there is one
    virtual void SetFirstWindow(unsigned long nWindow) = 0;
    virtual unsigned long GetTransferProperty() = 0;   // the atom through which selections are handed over
    virtual const unsigned long* GetTargetAtoms() = 0;
    virtual void Reserved12() {}
    virtual int GetTargetAtomCount() = 0;
    // The application's icon as two pixmaps and as pixels; false when there is none.
    virtual bool GetApplicationIcon(_XDisplay* pDisplay, unsigned long nWindow, unsigned long* pIcon,
                                    unsigned long* pMask, KxIconData* pData) = 0;

protected:
    ~IKxDisplayService() = default;
};
