#pragma once

#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxWndPtr.h"
#include "platform/tools/display/PointerGrab.h"

#include <chrono>
#include <map>

class Connection;
class TextInput;
class WindowRegistry;

// Keeps the window or control that has the keyboard, and follows the X server when the focus moves between windows.
// Each X window gets back the control that had the focus in it. Belongs to the thread of the event queue.
class FocusManager final : public IKxFocusManager
{
public:
    FocusManager(Connection& connection, WindowRegistry& registry, TextInput& textInput);

    KxWndPtr GetFocus(bool bFlag) override;
    bool HasFocus(const KxWndPtr& window, bool bIncludeChildren, bool bFlag) override;
    KxWnd* GetFocusBelow(const KxWndPtr& window, bool bKeys) override;
    void SetFocus(const KxWndPtr& window) override;

    // The X window that gets the keys for a window or control. Those embedded in another of ours leave them to the
    // outermost, which knows where the keyboard is: the window manager gives the focus to that one again and again.
    // Menus leave them to the window below, which so keeps an active title bar.
    unsigned long GetNativeWindow(KxWndPtr window);
    KxWnd* FindKeyWindow(KxWnd* pWindow);   // who is meant by keys, and by requests to close, that an X window gets
    void SetTime(unsigned long nTime) { m_nTime = nTime; }   // of the newest event
    void OnMapped(unsigned long nWindow);
    void OnVisible(unsigned long nWindow);
    void OnFocusMoved();   // in the X server
    void OnPropertyChanged(unsigned long nWindow, unsigned long nProperty);
    bool OnButton(const _XEvent& event);   // true: nobody else needs to know
    void Forget(unsigned long nWindow);
    void Reset();

private:
    void Change(KxWndPtr window);   // by value: handlers may change what it came from
    void MoveToWindow(unsigned long nWindow);
    unsigned long GetXFocus();
    void TakeXFocus(unsigned long nWindow);
    bool TryAgain(unsigned long nCurrent);
    bool ReturnToDialog(unsigned long nCurrent, KxWnd& window);
    bool ReturnToPressed(unsigned long nWindow);
    KxWnd* Find();
    KxWndPtr GetLast(unsigned long nWindow);

    Connection& m_connection;
    WindowRegistry& m_registry;
    TextInput& m_textInput;
    PointerGrab m_pointer;
    KxWndPtr m_focus;
    unsigned long m_nFocusWindow = 0;   // the X window that m_focus is in
    unsigned long m_nLastEnabled = 0;   // the X window that had the focus last and takes keys
    unsigned long m_nTime = 0;
    unsigned long m_nWaiting = 0;   // gets the X focus as soon as it can be seen
    int m_nTries = 0;               // left to m_nFocusWindow while nobody has the X focus
    std::chrono::steady_clock::time_point m_tryUntil;
    unsigned long m_nAskedForTime = 0;          // the window whose property event will bring the time
    std::map<unsigned long, KxWndPtr> m_last;   // by X window
};
