#include "platform/tools/display/Connection.h"

#include "platform/tools/Tools.h"

#include <X11/Xlib.h>
#include <atomic>

namespace
{

std::atomic<Display*> s_pDisplay;
std::atomic<bool> s_bBroken;
std::atomic<XErrorHandler> s_pOtherErrors;
std::atomic<XIOErrorHandler> s_pOtherBreaks;

// Windows go while somebody still asks about them, so an error is no reason to stop.
int OnError(Display* pDisplay, XErrorEvent* pError)
{
    if (pDisplay != s_pDisplay)
        return s_pOtherErrors ? s_pOtherErrors.load()(pDisplay, pError) : 0;
    char text[128];
    XGetErrorText(pDisplay, pError->error_code, text, sizeof(text));
    LogDisplay("request " + std::to_string(pError->request_code) + " for " + std::to_string(pError->resourceid) +
               " failed: " + text);
    return 0;
}

int OnBreak(Display* pDisplay)
{
    if (pDisplay != s_pDisplay)
        return s_pOtherBreaks ? s_pOtherBreaks.load()(pDisplay) : 0;
    if (!s_bBroken.exchange(true))
        LogDisplay("the connection to the display broke");
    return 0;
}

// Without one of our own, Xlib ends the process after OnBreak.
void OnAfterBreak(Display*, void*) {}

}   // namespace

bool Connection::Open()
{
    XInitThreads();
    m_pDisplay = XOpenDisplay(nullptr);
    if (!m_pDisplay)
        return false;
    s_pDisplay = m_pDisplay;
    s_bBroken = false;
    const XErrorHandler errors = XSetErrorHandler(OnError);
    if (errors != OnError)
        s_pOtherErrors = errors;
    const XIOErrorHandler breaks = XSetIOErrorHandler(OnBreak);
    if (breaks != OnBreak)
        s_pOtherBreaks = breaks;
    XSetIOErrorExitHandler(m_pDisplay, OnAfterBreak, nullptr);
    return true;
}

void Connection::Close()
{
    if (m_pDisplay)
        XCloseDisplay(m_pDisplay);
    s_pDisplay = nullptr;
    m_pDisplay = nullptr;
}

bool Connection::IsAlive() const
{
    return m_pDisplay && !s_bBroken;
}

unsigned long Connection::GetAtom(const char* pName) const
{
    return XInternAtom(m_pDisplay, pName, False);
}

void LogDisplay(const std::string& line)
{
    Tools::Get().GetLogManager(true)->LogA(1, L"Display", line.c_str(), nullptr, 0);
}
