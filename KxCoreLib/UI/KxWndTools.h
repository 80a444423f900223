#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxWndPtr.h"

class KxNativeEvent;

// What belongs to no window class: the nested event loop of modal windows, searches of the X window tree, key
// translation, and whether the pointer or the focus is ours. For the thread that owns the windows. Without a display
// nothing is found.
namespace KxWndTools
{
// Waits a moment for an event, timer or posted message and has it handled. False when the display is gone.
bool ProcessEvent(KxNativeEvent& event);
// Runs events until *pStop is set, the time is up (-1: never) or the process is hung up: true; or until the watched
// window is gone or the event queue ends: false.
bool RunModalLoop(const bool* pStop, const KxWndPtr& watched, int nTimeoutMs = -1);

// The character (a code point) and the key of a key event, -1 where there is none. Keys that print have the number of
// their place on a US keyboard, all others their keysym. False when the event has neither.
bool TranslateKey(const KxNativeEvent* pEvent, uint32_t* pCharacter, uint32_t* pKey);

KxWndPtr WindowFromPoint(KxPoint screen);   // the control, where a window of ours has one there
unsigned long ChildWindowFromPoint(KxPoint screen, unsigned long nWindow);   // 0 when the point is in no child
// Whether a hovering pointer means this window: not covered, and the focus not elsewhere.
bool IsMouseOverWindow(const KxWndPtr& window, KxPoint screen = {-1, -1}, bool bIgnoreFocus = false);
bool IsChildWindow(const KxWndPtr& window, const KxWndPtr& ancestor, bool bStopAtTopLevel);   // also of itself
bool IsForegroundWindow(const KxWndPtr& window);   // this program has the focus
bool IsOwnWindowTree(unsigned long nWindow);

// X windows carry two names: that of their class in the toolkit and that of the program. An empty one matches windows
// without it.
KxString GetWindowClassName(unsigned long nWindow);
KxString GetWindowResClass(unsigned long nWindow);
unsigned long FindWindowByClass(const KxString& className);
unsigned long FindWindow(const KxString& className, const KxString& resClass);
unsigned long FindMainWindow(bool bByNameOnly, bool bSearch, const KxString& className);
KxString GetProgramWindowName();   // the second name of all our windows

int64_t SendMessageToHandle(unsigned long nWindow, uint32_t nMessage, uint64_t wParam, uint64_t lParam);
// The receiver frees the text, so this works for windows of this process alone.
bool PostMessageToHandle(unsigned long nWindow, uint32_t nMessage, uint64_t wParam, const wchar_t* pText);

bool SetWindowPos(const KxWndPtr& window, KxRect rect, uint32_t nFlags);
KxString StringFromWindowText(unsigned long nWindow);
void StringToWindowText(const KxString& text, unsigned long nWindow);

// In the X window, or on the screen; with the X window inside that one that the pointer is over, or 0.
KxPoint GetCursorPos(unsigned long nWindow = 0, unsigned long* pChild = nullptr);
void SetCursorPos(int x, int y);
inline bool IsWindowHandle(unsigned long nWindow)
{
    return nWindow != 0;
}
}   // namespace KxWndTools
