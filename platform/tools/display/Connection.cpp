#include "platform/tools/display/Connection.h"

#include "platform/tools/Tools.h"

#include <X11/Xlib.h>
#include <atomic>

namespace
{

std::atomic<Connection*> s_apConnections[2];   // of the windows and of the clipboard
std::atomic<XErrorHandler> s_pOtherErrors;
std::atomic<XIOErrorHandler> s_pOtherBreaks;

Connection* FindConnection(Display* pDisplay)
{
    for (Connection* connection : s_apConnections)
        if (connection && connection->Get() == pDisplay)
            return connection;
    return nullptr;
}

// Windows go while somebody still asks about them, so an error is no reason to stop.
int OnError(Display* pDisplay, XErrorEvent* pError)
{
    if (!FindConnection(pDisplay))
        return s_pOtherErrors ? s_pOtherErrors.load()(pDisplay, pError) : 0;
    char text[128];
    XGetErrorText(pDisplay, pError->error_code, text, sizeof(text));
    LogDisplay("request " + std::to_string(pError->request_code) + " for " + std::to_string(pError->resourceid) +
               " failed: " + text);
    return 0;
}

int OnBreak(Display* pDisplay)
{
    Connection* connection = FindConnection(pDisplay);
    if (!connection)
        return s_pOtherBreaks ? s_pOtherBreaks.load()(pDisplay) : 0;
    connection->OnBroken();
    return 0;
}

// Without one of our own, Xlib ends the process after OnBreak.
void OnAfterBreak(Display*, void*) {}

void InstallHandlers()
{
    const XErrorHandler errors = XSetErrorHandler(OnError);
    if (errors != OnError)
        s_pOtherErrors = errors;
    const XIOErrorHandler breaks = XSetIOErrorHandler(OnBreak);
    if (breaks != OnBreak)
        s_pOtherBreaks = breaks;
}

}   // namespace

bool Connection::Open()
{
    XInitThreads();
    _XDisplay* display = XOpenDisplay(nullptr);
    if (!display)
        return false;
    XSetIOErrorExitHandler(display, OnAfterBreak, nullptr);
    m_bBroken = false;
    m_pDisplay = display;
    for (std::atomic<Connection*>& place : s_apConnections)
    {
        Connection* nobody = nullptr;
        if (place.compare_exchange_strong(nobody, this) || nobody == this)
            break;
    }
    InstallHandlers();
    return true;
}

void Connection::Close()
{
    if (m_pDisplay)
        XCloseDisplay(m_pDisplay);
    m_pDisplay = nullptr;
}

void Connection::OnBroken()
{
    if (!m_bBroken.exchange(true))
        LogDisplay("the connection to the display broke");
}

unsigned long Connection::GetAtom(const char* pName) const
{
    return XInternAtom(m_pDisplay, pName, False);
}

void LogDisplay(const std::string& line)
{
    Tools::Get().GetLogManager(true)->LogA(1, L"Display", line.c_str(), nullptr, 0);
}
