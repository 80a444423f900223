#include "platform/tools/display/TextInput.h"

#include "platform/text/Utf8.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <clocale>

namespace
{

// Xlib asks the process for the user's letters when it opens an input method. A player that has set none gets its "C"
// back at once; numbers are never touched.
class UserLetters
{
public:
    UserLetters()
    {
        if (m_bPlayerHasNone && (!std::setlocale(LC_CTYPE, "") || HasNone()))
            std::setlocale(LC_CTYPE, "C.UTF-8");
    }
    ~UserLetters()
    {
        if (m_bPlayerHasNone)
            std::setlocale(LC_CTYPE, "C");
    }
    UserLetters(const UserLetters&) = delete;
    UserLetters& operator=(const UserLetters&) = delete;

private:
    static bool HasNone() { return std::setlocale(LC_CTYPE, nullptr) == std::string_view("C"); }

    const bool m_bPlayerHasNone = HasNone();
};

}   // namespace

static const char* const DESKTOP = "";
static const char* const XLIB = "@im=none";

void TextInput::Open(_XDisplay* pDisplay, unsigned long nOwnWindow)
{
    m_pDisplay = pDisplay;
    m_nOwnWindow = nOwnWindow;
}

void TextInput::Start()
{
    const UserLetters letters;
    m_bStarted = true;
    m_bDesktop = OpenMethod(DESKTOP);
    // Told also when the method starts anew. For that Xlib asks for this atom whenever a property of the root window
    // changes, and only remembers one that exists.
    XInternAtom(m_pDisplay, "XIM_SERVERS", False);
    XRegisterIMInstantiateCallback(m_pDisplay, nullptr, nullptr, nullptr, OnMethodStarted,
                                   reinterpret_cast<XPointer>(this));
    if (!m_bDesktop)
        OpenMethod(XLIB);
}

bool TextInput::Prepare()
{
    if (m_bStarted || !m_nFocus)
        return false;
    Start();
    return true;
}

bool TextInput::OpenMethod(const char* pModifiers)
{
    const UserLetters letters;
    XSetLocaleModifiers(pModifiers);
    m_pMethod = XOpenIM(m_pDisplay, nullptr, nullptr, nullptr);
    if (!m_pMethod)
        return false;
    XIMCallback gone{reinterpret_cast<XPointer>(this), reinterpret_cast<XIMProc>(OnMethodGone)};
    XSetIMValues(m_pMethod, XNDestroyCallback, &gone, nullptr);
    const unsigned long nFocus = m_nFocus ? m_nFocus : m_nOwnWindow;
    m_pContext = XCreateIC(m_pMethod, XNInputStyle, XIMPreeditNothing | XIMStatusNothing, XNClientWindow, m_nOwnWindow,
                           XNFocusWindow, nFocus, nullptr);
    if (m_pContext && m_nFocus)
        XSetICFocus(m_pContext);
    return true;
}

void TextInput::OnMethodGone(_XIM*, char* pThis, char*)
{
    auto* pInput = reinterpret_cast<TextInput*>(pThis);
    pInput->m_pMethod = nullptr;
    pInput->m_pContext = nullptr;
    pInput->m_bDesktop = false;
}

void TextInput::OnMethodStarted(_XDisplay*, char* pThis, char*)
{
    auto* pInput = reinterpret_cast<TextInput*>(pThis);
    if (pInput->m_bDesktop)
        return;
    pInput->CloseMethod();
    pInput->m_bDesktop = pInput->OpenMethod(DESKTOP);
}

void TextInput::CloseMethod()
{
    if (m_pContext)
        XDestroyIC(m_pContext);
    if (m_pMethod)
        XCloseIM(m_pMethod);
    m_pContext = nullptr;
    m_pMethod = nullptr;
}

void TextInput::Close()
{
    if (m_bStarted)
        Stop();
    *this = {};
}

void TextInput::Stop()
{
    XUnregisterIMInstantiateCallback(m_pDisplay, nullptr, nullptr, nullptr, OnMethodStarted,
                                     reinterpret_cast<XPointer>(this));
    // Xlib listens to the root window for the callback, and would lose the events that come while the display closes.
    XSelectInput(m_pDisplay, DefaultRootWindow(m_pDisplay), NoEventMask);
    CloseMethod();
}

void TextInput::SetFocus(unsigned long nWindow)
{
    if (nWindow == m_nFocus)
        return;
    m_nFocus = nWindow;
    if (!m_pContext)
        return;
    XSetICValues(m_pContext, XNFocusWindow, nWindow, nullptr);
    XSetICFocus(m_pContext);
}

bool TextInput::Filter(_XEvent* pEvent)
{
    // Keys may come through a window inside the one that has the focus.
    const bool bKey = pEvent->type == KeyPress || pEvent->type == KeyRelease;
    if (bKey && !m_nFocus)   // a message box opened before the first window
        m_nFocus = m_nOwnWindow;
    if (bKey && !m_bStarted)
        Start();
    if (bKey && !m_pMethod)
        OpenMethod(XLIB);
    return XFilterEvent(pEvent, bKey && m_pContext ? m_nFocus : None);
}

std::u32string TextInput::GetText(_XEvent* pEvent)
{
    char text[256];
    KeySym nKeysym;
    int nStatus = XLookupBoth;
    const int nLength = m_pContext
                            ? Xutf8LookupString(m_pContext, &pEvent->xkey, text, sizeof(text), &nKeysym, &nStatus)
                            : XLookupString(&pEvent->xkey, text, sizeof(text), &nKeysym, nullptr);
    if (nLength <= 0 || (nStatus != XLookupChars && nStatus != XLookupBoth))
        return {};
    const std::wstring wide = ToWide({text, size_t(nLength)});
    return {wide.begin(), wide.end()};
}
