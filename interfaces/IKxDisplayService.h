#pragma once

struct _XDisplay;
class IKxDpiScaler;
class IKxEventQueue;
class IKxFocusManager;
class IKxTimerService;
class IKxWindowRegistry;

// The connection to the X server and what the window toolkit needs around it: events, focus, timers, scale.
class IKxDisplayService
{
public:
    virtual IKxEventQueue* GetEventQueue(bool bCreate) = 0;
    virtual IKxFocusManager* GetFocusManager(bool bCreate) = 0;
    virtual IKxWindowRegistry* GetWindowRegistry(bool bCreate) = 0;
    virtual IKxTimerService* GetTimerService(bool bCreate) = 0;
    virtual IKxDpiScaler* GetDpiScaler(bool bCreate) = 0;
    virtual _XDisplay* GetDisplay(int nReserved) = 0;
    virtual void Reserved6() {}
    virtual void Reserved7() {}
    virtual unsigned long GetFirstWindow() = 0;   // the program's first top-level X window, 0 before there is one
    virtual void SetFirstWindow(unsigned long nWindow) = 0;
    virtual unsigned long GetTransferProperty() = 0;   // the atom through which selections are handed over
    virtual const unsigned long* GetTargetAtoms() = 0;
    virtual void Reserved12() {}
    virtual int GetTargetAtomCount() = 0;
    virtual void Reserved14() {}

protected:
    ~IKxDisplayService() = default;
};
