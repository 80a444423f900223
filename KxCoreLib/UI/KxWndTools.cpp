#include "KxCoreLib/UI/KxWndTools.h"

#include "KxCoreLib/UI/KxCompositeWnd.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxHandlerScope.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/KxKeyTranslation.h"
#include "interfaces/KxNativeEvent.h"

bool KxWndTools::ProcessEvent(KxNativeEvent& event)
{
    IKxDisplayService* pService = KxTools::GetDisplayService();
    IKxEventQueue* pQueue = pService ? pService->GetEventQueue(true) : nullptr;
    const KxHandlerScope scope;
    return pQueue && pQueue->ProcessEvent(&event);
}

bool KxWndTools::RunModalLoop(const bool* pStop, const KxWndPtr& watched, int nTimeoutMs)
{
    const KxHandlerScope scope(KxHandlerScope::LOOP);
    KxTimer timer;
    if (!KxApp::GetApp())
        return true;
    // The window may empty the caller's reference when it goes.
    const bool bWatching = watched.IsValid();
    KxNativeEvent event;
    while (!*pStop)
    {
        if (!ProcessEvent(event))
            return false;
        if (bWatching && !watched.IsWindow())
            return false;
        if (nTimeoutMs >= 0 && timer.GetElapsedNs() / 1'000'000 > nTimeoutMs)
            return true;
        if (GetHangupFlag())
            return true;
    }
    return true;
}

// The first character that the key types as the keyboard is set. Xlib answers in the encoding of the process, which
// need not be UTF-8, but most keysyms name their character themselves.
static uint32_t GetTypedCharacter(KeySym nKeysym, const char* pText)
{
    if (nKeysym >= 0xA0 && nKeysym <= 0xFF)
        return uint32_t(nKeysym);
    if (nKeysym >= 0x01000100 && nKeysym <= 0x0110FFFF)
        return uint32_t(nKeysym) - 0x01000000;
    KxString text;
    text.SetUTF8(pText);
    return text.IsEmpty() ? KxTranslatedKey::NONE : uint32_t(text.GetText()[0]);
}

bool KxWndTools::TranslateKey(const KxNativeEvent* pEvent, uint32_t* pCharacter, uint32_t* pKey)
{
    *pCharacter = *pKey = KxTranslatedKey::NONE;
    if (!pEvent || !pEvent->m_pEvent || !pEvent->m_pDisplay ||
        (pEvent->GetType() != KeyPress && pEvent->GetType() != KeyRelease))
        return false;
    XKeyEvent event = pEvent->m_pEvent->xkey;
    event.display = pEvent->m_pDisplay;
    char aText[256] = {};
    KeySym nKeysym = 0;
    XLookupString(&event, aText, int(sizeof(aText)) - 1, &nKeysym, nullptr);
    const KxTranslatedKey key = TranslateKeysym(uint32_t(nKeysym), GetTypedCharacter(nKeysym, aText));
    *pKey = key.m_nKey;
    *pCharacter = key.m_nCharacter;
    if ((event.state & ControlMask) && *pCharacter >= ' ' && *pCharacter != 127)
        *pCharacter = KxTranslatedKey::NONE;
    return *pCharacter != KxTranslatedKey::NONE || *pKey != KxTranslatedKey::NONE;
}

unsigned long KxWndTools::ChildWindowFromPoint(KxPoint screen, unsigned long nWindow)
{
    Display* pDisplay = nWindow ? XConnection::GetDisplay() : nullptr;
    unsigned long nFound = 0;
    while (pDisplay)
    {
        KxPoint inside;
        Window nChild = 0;
        if (!XTranslateCoordinates(pDisplay, DefaultRootWindow(pDisplay), nWindow, screen.x, screen.y, &inside.x,
                                   &inside.y, &nChild) ||
            !nChild)
            break;
        nFound = nWindow = nChild;
    }
    return nFound;
}

KxWndPtr KxWndTools::WindowFromPoint(KxPoint screen)
{
    KxWndPtr window;
    window.AttachHandle(ChildWindowFromPoint(screen, XConnection::GetRootWindow()), false);
    if (!window || !window->IsKindOf("KxCompositeWnd"))
        return window;
    KxPoint point = screen;
    window->ScreenToClient(point);
    KxWnd* pControl = static_cast<KxCompositeWnd*>(window.Get())->InnermostControlFromPoint(point, HIT_HOVER);
    return pControl ? KxWndPtr(pControl) : window;
}

bool KxWndTools::IsMouseOverWindow(const KxWndPtr& window, KxPoint screen, bool bIgnoreFocus)
{
    if (!window.IsWindow())
        return false;
    if (screen == KxPoint{-1, -1})
        screen = GetCursorPos();
    const KxWndPtr under = WindowFromPoint(screen);
    if (!under && !window->GetWindowRect().Contains(screen))
        return false;
    if (under && !window->IsParentOf(under) && !under->IsKindOfInTree("KxTooltipWnd", false))
        return false;

    const KxWndPtr focus = GetFocusWindow();
    if (!((focus ? focus->GetTopLevelWindow() : KxWndPtr()) == window->GetTopLevelWindow()))
        return false;
    if (!bIgnoreFocus && !IsForegroundWindow(window))
        return false;
    return !focus || IsChildWindow(focus, window, true) || !focus->IsInMenu();
}

bool KxWndTools::IsChildWindow(const KxWndPtr& window, const KxWndPtr& ancestor, bool bStopAtTopLevel)
{
    if (!ancestor)
        return false;
    for (KxWndPtr step = window; step.IsWindow(); step = step->GetParent())
    {
        if (step == ancestor)
            return true;
        if (bStopAtTopLevel && step->IsTopLevel())
            return false;
    }
    return false;
}

namespace
{
// The WM_CLASS of an X window.
struct CClassHint
{
    explicit CClassHint(unsigned long nWindow);

    KxString m_name;
    KxString m_class;
};
}   // namespace

CClassHint::CClassHint(unsigned long nWindow)
{
    Display* pDisplay = nWindow ? XConnection::GetDisplay() : nullptr;
    XClassHint hint{};
    if (!pDisplay || !XGetClassHint(pDisplay, nWindow, &hint))
        return;
    const auto Take = [](char* pText, KxString& text)
    {
        if (pText && strcmp(pText, "(null)") != 0)
            text.SetUTF8(pText);
        if (pText)
            XFree(pText);
    };
    Take(hint.res_name, m_name);
    Take(hint.res_class, m_class);
}

KxString KxWndTools::GetWindowClassName(unsigned long nWindow)
{
    return CClassHint(nWindow).m_name;
}

KxString KxWndTools::GetWindowResClass(unsigned long nWindow)
{
    return CClassHint(nWindow).m_class;
}

// The window itself or the first one inside it that matches, from the topmost down.
template <class Matches>
static unsigned long FindInTree(unsigned long nWindow, const Matches& IsMatch)
{
    if (!nWindow || IsMatch(nWindow))
        return nWindow;
    unsigned long nParent = 0;
    KxNumberArray<unsigned long> children;
    XConnection::GetFamily(nWindow, nParent, children);
    for (int n = children.GetCount() - 1; n >= 0; n--)
        if (const unsigned long nFound = FindInTree(children[n], IsMatch))
            return nFound;
    return 0;
}

unsigned long KxWndTools::FindWindowByClass(const KxString& className)
{
    return FindInTree(XConnection::GetRootWindow(),
                      [&](unsigned long nWindow) { return GetWindowClassName(nWindow) == className; });
}

unsigned long KxWndTools::FindWindow(const KxString& className, const KxString& resClass)
{
    return FindInTree(XConnection::GetRootWindow(),
                      [&](unsigned long nWindow)
                      {
                          const CClassHint hint(nWindow);
                          return hint.m_name == className && hint.m_class == resClass;
                      });
}

static KxString MakeWindowName(KxString name)
{
    name.ReplaceChar(L' ', L'_');
    return name;
}

unsigned long KxWndTools::FindMainWindow(bool bByNameOnly, bool bSearch, const KxString& className)
{
    const CProcessInfo* pProcess = CProcessInfo::GetInstance();
    const unsigned long nKnown = pProcess ? pProcess->GetMainWindow() : 0;
    if (nKnown || !bSearch)
        return nKnown;
    IKxProductInfo* pProduct = bByNameOnly ? nullptr : KxTools::GetProductInfo();
    if (!pProduct)
        return FindWindowByClass(className);
    const KxString resClass = TakeDllText(pProduct->GetName(3)) + L" " + TakeDllText(pProduct->GetNameSuffix());
    return FindWindow(className, MakeWindowName(resClass));
}

KxString KxWndTools::GetProgramWindowName()
{
    IKxProductInfo* pProduct = KxTools::GetProductInfo();
    return pProduct ? MakeWindowName(TakeDllText(pProduct->GetName(4))) : KxString();
}

bool KxWndTools::IsOwnWindowTree(unsigned long nWindow)
{
    const KxString ownName = GetProgramWindowName();
    return FindInTree(nWindow, [&](unsigned long nInner) { return GetWindowClassName(nInner) == ownName; }) != 0;
}

bool KxWndTools::IsForegroundWindow(const KxWndPtr& window)
{
    Display* pDisplay = window && window->IsCurrentProcess() ? XConnection::GetDisplay() : nullptr;
    if (!pDisplay)
        return false;
    Window nFocus = 0;
    int nRevertTo = 0;
    XGetInputFocus(pDisplay, &nFocus, &nRevertTo);
    if (!nFocus || nFocus == PointerRoot)
        return false;
    return GetWindowResClass(nFocus) == GetProgramWindowName() || IsOwnWindowTree(nFocus);
}

int64_t KxWndTools::SendMessageToHandle(unsigned long nWindow, uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    KxWndPtr window;
    window.AttachHandle(nWindow, false);
    return window.IsWindow() ? window->SendMessage(nMessage, wParam, lParam) : 0;
}

bool KxWndTools::PostMessageToHandle(unsigned long nWindow, uint32_t nMessage, uint64_t wParam, const wchar_t* pText)
{
    KxWndPtr window;
    window.AttachHandle(nWindow, false);
    if (!window.IsWindow() || !window->IsCurrentProcess())
        return false;
    wchar_t* pCopy = DllStrDup(pText);
    if (window->PostMessage(nMessage, wParam, reinterpret_cast<uintptr_t>(pCopy)))
        return true;
    DllFree(pCopy);
    return false;
}

bool KxWndTools::SetWindowPos(const KxWndPtr& window, KxRect rect, uint32_t nFlags)
{
    return window.IsWindow() && window->SetWindowPos(rect, nFlags, {});
}

KxString KxWndTools::StringFromWindowText(unsigned long nWindow)
{
    return XConnection::GetTextProperty(nWindow, "_NET_WM_NAME");
}

void KxWndTools::StringToWindowText(const KxString& text, unsigned long nWindow)
{
    XConnection::SetTextProperty(nWindow, "_NET_WM_NAME", text);
}

KxPoint KxWndTools::GetCursorPos(unsigned long nWindow, unsigned long* pChild)
{
    Display* pDisplay = XConnection::GetDisplay();
    if (!pDisplay)
        return {};
    Window nRoot = 0;
    Window nChild = 0;
    KxPoint screen;
    KxPoint inside;
    unsigned nState = 0;
    XQueryPointer(pDisplay, nWindow ? nWindow : DefaultRootWindow(pDisplay), &nRoot, &nChild, &screen.x, &screen.y,
                  &inside.x, &inside.y, &nState);
    if (pChild)
        *pChild = nChild;
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    return pScaler ? pScaler->PointFromPixels(inside, nWindow ? 0 : 1) : inside;
}

void KxWndTools::SetCursorPos(int x, int y)
{
    Display* pDisplay = XConnection::GetDisplay();
    if (!pDisplay)
        return;
    XWarpPointer(pDisplay, 0, DefaultRootWindow(pDisplay), 0, 0, 0, 0, x, y);
    XFlush(pDisplay);
}
