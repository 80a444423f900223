#include "platform/tools/display/Connection.h"

#include "platform/tools/Tools.h"

#include <X11/Xlibint.h>
#include <X11/extensions/Xge.h>
#include <atomic>
#include <cairo-xlib.h>
#include <csetjmp>
#include <mutex>
#include <unistd.h>
#include <vector>

namespace
{

std::atomic<Connection*> s_apConnections[2];   // of the windows and of the clipboard
std::atomic<XIOErrorHandler> s_pOtherBreaks;

Connection* FindConnection(Display* pDisplay)
{
    for (Connection* pConnection : s_apConnections)
        if (pConnection && pConnection->Get() == pDisplay)
            return pConnection;
    return nullptr;
}

// Windows go while somebody still asks about them, so an error is no reason to stop. Xlib asks this before it calls the
// error handler, which belongs to the whole process: players set it, and put back an old one that ends them. The
// display is locked meanwhile.
int OnError(Display* pDisplay, XErrorEvent* pError, xError*)
{
    char text[128];
    XGetErrorText(pDisplay, pError->error_code, text, sizeof(text));
    LogDisplay("request " + std::to_string(pError->request_code) + " for " + std::to_string(pError->resourceid) +
               " failed: " + text);
    return False;   // nobody else hears of it
}

void KeepErrors(Display* pDisplay)
{
    // Cairo learns by an error that it shares no memory with a server elsewhere. It asks once, at its first surface.
    const int nScreen = DefaultScreen(pDisplay);
    cairo_surface_destroy(
        cairo_xlib_surface_create(pDisplay, RootWindow(pDisplay, nScreen), DefaultVisual(pDisplay, nScreen), 1, 1));
    constexpr int LAST_ERROR = 255;
    for (int n = 1; n <= LAST_ERROR; n++)
        XESetWireToError(pDisplay, n, OnError);
}

// Where this thread goes on when a connection breaks while it is being opened.
thread_local jmp_buf* t_pOpening = nullptr;

// Connections that broke are never freed: somebody may still hold one, and Xlib cannot free one that was not open yet.
void Keep(Display* pDisplay)
{
    static std::mutex& lock = *new std::mutex;
    static std::vector<Display*>& kept = *new std::vector<Display*>;
    std::lock_guard guard(lock);
    kept.push_back(pDisplay);
    close(ConnectionNumber(pDisplay));
}

int OnBreak(Display* pDisplay)
{
    if (FindConnection(pDisplay))
        return 0;
    if (t_pOpening)
    {
        Keep(pDisplay);
        longjmp(*t_pOpening, 1);
    }
    return s_pOtherBreaks ? s_pOtherBreaks.load()(pDisplay) : 0;
}

// Xlib keeps what is sent over a broken connection, and crashes when its buffer is full.
int DropRequests(Display* pDisplay)
{
    XLockDisplay(pDisplay);
    pDisplay->bufptr = pDisplay->buffer;
    pDisplay->last_req = pDisplay->buffer;
    *pDisplay->buffer = 0;   // no request, so that none is joined to it
    XUnlockDisplay(pDisplay);
    return 0;
}

// Without one of our own, Xlib ends the process after OnBreak; it has locked the display for that.
void OnAfterBreak(Display* pDisplay, void*)
{
    if (Connection* pConnection = FindConnection(pDisplay))
        pConnection->OnBroken();
    XSetAfterFunction(pDisplay, DropRequests);
    XUnlockDisplay(pDisplay);
}

// While a display is being opened, Xlib ends the process when the connection breaks, and nobody can tell it not to.
Display* OpenDisplay()
{
    jmp_buf broken;
    t_pOpening = &broken;
    Display* volatile pDisplay = nullptr;
    if (setjmp(broken) == 0)
    {
        pDisplay = XOpenDisplay(nullptr);
        // Every other extension brings this one with it. When the connection breaks before, libXext 1.3.4 frees what it
        // goes on using.
        int nEvents, nErrors;
        if (pDisplay)
            XGEQueryExtension(pDisplay, &nEvents, &nErrors);
    }
    else
        pDisplay = nullptr;
    t_pOpening = nullptr;
    return pDisplay;
}

void InstallBreakHandler()
{
    const XIOErrorHandler breaks = XSetIOErrorHandler(OnBreak);
    if (breaks != OnBreak)
        s_pOtherBreaks = breaks;
}

}   // namespace

bool Connection::Open()
{
    XInitThreads();
    InstallBreakHandler();
    _XDisplay* pDisplay = OpenDisplay();
    if (!pDisplay)
        return false;
    XSetIOErrorExitHandler(pDisplay, OnAfterBreak, nullptr);
    m_bBroken = false;
    m_pDisplay = pDisplay;
    for (std::atomic<Connection*>& place : s_apConnections)
    {
        Connection* pNobody = nullptr;
        if (place.compare_exchange_strong(pNobody, this) || pNobody == this)
            break;
    }
    KeepErrors(pDisplay);
    return true;
}

void Connection::Close()
{
    if (!m_pDisplay)
        return;
    if (m_bBroken)
        Keep(m_pDisplay);
    else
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
