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

void TextInput::Open(_XDisplay* pDisplay, unsigned long nOwnWindow)
{
    const UserLetters letters;
    m_pDisplay = pDisplay;
    // The desktop's input method may be gone; Xlib's own knows dead keys and compose sequences.
    for (const char* modifiers : {"", "@im=none"})
    {
        XSetLocaleModifiers(modifiers);
        m_pMethod = XOpenIM(pDisplay, nullptr, nullptr, nullptr);
        if (m_pMethod)
            break;
    }
    if (!m_pMethod)
        return;
    XIMCallback gone{reinterpret_cast<XPointer>(this), reinterpret_cast<XIMProc>(OnMethodGone)};
    XSetIMValues(m_pMethod, XNDestroyCallback, &gone, nullptr);
    m_pContext = XCreateIC(m_pMethod, XNInputStyle, XIMPreeditNothing | XIMStatusNothing, XNClientWindow, nOwnWindow,
                           XNFocusWindow, nOwnWindow, nullptr);
}

void TextInput::OnMethodGone(_XIM*, char* pThis, char*)
{
    auto* input = reinterpret_cast<TextInput*>(pThis);
    input->m_pMethod = nullptr;
    input->m_pContext = nullptr;
}

void TextInput::Close()
{
    if (m_pContext)
        XDestroyIC(m_pContext);
    if (m_pMethod)
        XCloseIM(m_pMethod);
    *this = {};
}

void TextInput::SetFocus(unsigned long nWindow)
{
    if (!m_pContext || nWindow == m_nFocus)
        return;
    m_nFocus = nWindow;
    XSetICValues(m_pContext, XNFocusWindow, nWindow, nullptr);
    XSetICFocus(m_pContext);
}

bool TextInput::Filter(_XEvent* pEvent)
{
    // Keys may come through a window inside the one that has the focus.
    const bool bKey = pEvent->type == KeyPress || pEvent->type == KeyRelease;
    return XFilterEvent(pEvent, bKey && m_pContext ? m_nFocus : None);
}

std::u32string TextInput::GetText(_XEvent* pEvent)
{
    char text[256];
    KeySym keysym;
    int status = XLookupBoth;
    const int length = m_pContext ? Xutf8LookupString(m_pContext, &pEvent->xkey, text, sizeof(text), &keysym, &status)
                                  : XLookupString(&pEvent->xkey, text, sizeof(text), &keysym, nullptr);
    if (length <= 0 || (status != XLookupChars && status != XLookupBoth))
        return {};
    const std::wstring wide = ToWide({text, size_t(length)});
    return {wide.begin(), wide.end()};
}
