#include "KxCoreLib/UI/desktop/KxKeyboard.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxKeyTranslation.h"

#include <X11/XF86keysym.h>

#include <cwctype>

bool IsKeycodeDown(const char* pKeymap, int nKeycode)
{
    return nKeycode >= 0 && nKeycode < 256 && (pKeymap[nKeycode / 8] >> (nKeycode % 8) & 1) != 0;
}

bool IsPointerButtonDown(unsigned nMasks)
{
    Display* pDisplay = XConnection::GetDisplay();
    if (!pDisplay)
        return false;
    Window nRoot = 0;
    Window nChild = 0;
    int x = 0;
    int y = 0;
    unsigned nState = 0;
    XQueryPointer(pDisplay, DefaultRootWindow(pDisplay), &nRoot, &nChild, &x, &y, &x, &y, &nState);
    return (nState & nMasks) != 0;
}

// The other keysym that answers for the same key, or 0.
static KeySym GetTwin(uint32_t nKey)
{
    switch (nKey)
    {
    case XK_Shift_L:
        return XK_Shift_R;
    case XK_Control_L:
        return XK_Control_R;
    case XK_Alt_L:
        return XK_Alt_R;
    case XF86XK_AudioPlay:
        return XF86XK_AudioPause;
    default:
        return 0;
    }
}

static bool CanBeAsked(uint32_t nKey)
{
    switch (nKey)
    {
    case XK_Tab:
    case XK_Shift_L:
    case XK_Control_L:
    case XK_Menu:
    case XK_ISO_Level3_Shift:
    case XF86XK_AudioLowerVolume:
    case XF86XK_AudioMute:
    case XF86XK_AudioRaiseVolume:
    case XF86XK_AudioPlay:
    case XF86XK_AudioStop:
    case XF86XK_AudioPrev:
    case XF86XK_AudioNext:
        return true;
    default:
        return false;
    }
}

static unsigned GetModifierMask(uint32_t nKey)
{
    switch (nKey)
    {
    case XK_Shift_L:
        return ShiftMask;
    case XK_Control_L:
        return ControlMask;
    case XK_Menu:   // how key messages name the Alt keys
        return Mod1Mask;
    default:
        return 0;
    }
}

bool IsKeyDown(uint32_t nKey)
{
    Display* pDisplay = XConnection::GetDisplay();
    if (!pDisplay)
        return false;
    if (nKey == KEY_LEFT_BUTTON || nKey == KEY_MIDDLE_BUTTON)
        return IsPointerButtonDown(nKey == KEY_LEFT_BUTTON ? Button1Mask : Button2Mask);
    if (!CanBeAsked(nKey))
        return false;
    // A key may be up again by the time that its event is handled.
    uint32_t nModifiers = 0;
    if (const unsigned nMask = GetModifierMask(nKey);
        nMask && KxTools::GetDisplayService()->GetEventModifiers(&nModifiers))
        return (nModifiers & nMask) != 0;
    if (nKey == XK_Menu)   // how key messages name the Alt keys
        nKey = XK_Alt_L;
    char aKeymap[32] = {};
    XQueryKeymap(pDisplay, aKeymap);
    const auto IsDown = [&](KeySym nKeysym)
    {
        const int nKeycode = XKeysymToKeycode(pDisplay, nKeysym);
        return nKeycode != 0 && IsKeycodeDown(aKeymap, nKeycode);
    };
    const KeySym nTwin = GetTwin(nKey);
    return IsDown(nKey) || (nTwin && IsDown(nTwin));
}

void SendKeyEvent(uint32_t nKeysym, uint32_t nFlags, unsigned long nWindow)
{
    Display* pDisplay = XConnection::GetDisplay();
    if (!pDisplay)
        return;
    int nRevertTo = 0;
    if (!nWindow)
        XGetInputFocus(pDisplay, &nWindow, &nRevertTo);
    if (!nWindow)
        return;
    XEvent event{};
    event.xkey.display = pDisplay;
    event.xkey.window = nWindow;
    event.xkey.root = DefaultRootWindow(pDisplay);
    event.xkey.time = CurrentTime;
    event.xkey.x = event.xkey.y = event.xkey.x_root = event.xkey.y_root = 1;
    event.xkey.keycode = XKeysymToKeycode(pDisplay, nKeysym);
    event.xkey.same_screen = true;
    Window nUnused;   // with the modifiers that are held
    XQueryPointer(pDisplay, event.xkey.root, &nUnused, &nUnused, &event.xkey.x_root, &event.xkey.y_root, &event.xkey.x,
                  &event.xkey.y, &event.xkey.state);
    const auto Send = [&](int nType, long nMask)
    {
        event.type = nType;
        XSendEvent(pDisplay, nWindow, true, nMask, &event);
    };
    if (nFlags & KEY_PRESS)
        Send(KeyPress, KeyPressMask);
    if (nFlags & KEY_RELEASE)
        Send(KeyRelease, KeyReleaseMask);
    XFlush(pDisplay);
}

void SendKeyStroke(uint32_t nKeysym, unsigned long nWindow)
{
    SendKeyEvent(nKeysym, KEY_PRESS | KEY_RELEASE, nWindow);
}

void SendKeyChord(const KxNumberArray<uint32_t>& keysyms, unsigned long nWindow)
{
    for (const uint32_t nKeysym : keysyms)
        SendKeyEvent(nKeysym, KEY_PRESS, nWindow);
    for (int n = keysyms.GetCount() - 1; n >= 0; n--)
        SendKeyEvent(keysyms[n], KEY_RELEASE, nWindow);
}

void ToggleNumLock(unsigned long nWindow)
{
    SendKeyStroke(XK_Num_Lock, nWindow);
}

uint32_t GetCharFromKey(uint32_t nKey, bool bShift)
{
    if (nKey >= 128)
        return nKey;
    if (!iswprint(wint_t(nKey)))
        return 0;
    if (!bShift)
        return uint32_t(towlower(wint_t(nKey)));
    for (int n = 0; KX_US_KEYS[n]; n += 2)
        if (uint32_t(KX_US_KEYS[n]) == nKey)
            return uint32_t(KX_US_KEYS[n + 1]);
    return nKey;
}

int GetKeyForChar(uint32_t nCharacter)
{
    const uint32_t nKey = GetUSKeyForChar(nCharacter);
    return nKey ? int(nKey) : -1;
}
