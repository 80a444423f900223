#pragma once

#include <string>

struct _XDisplay;
struct _XIC;
struct _XIM;
union _XEvent;

// Makes characters of key presses, with the desktop's input method: dead keys, compose sequences, any script. While
// that one is gone, Xlib's own knows dead keys and compose sequences.
class TextInput
{
public:
    void Open(_XDisplay* pDisplay, unsigned long nOwnWindow);
    void Close();
    bool Prepare();   // starts the method once a window has the focus, before a key comes; false: nothing to do

    void SetFocus(unsigned long nWindow);
    bool Filter(_XEvent* pEvent);              // true: the event is part of a character to come
    std::u32string GetText(_XEvent* pEvent);   // of a key press that was not filtered

private:
    static void OnMethodGone(_XIM* pMethod, char* pThis, char* pData);
    static void OnMethodStarted(_XDisplay* pDisplay, char* pThis, char* pData);
    void Start();
    void Stop();
    bool OpenMethod(const char* pModifiers);
    void CloseMethod();

    _XDisplay* m_pDisplay = nullptr;
    unsigned long m_nOwnWindow = 0;
    bool m_bStarted = false;
    bool m_bDesktop = false;   // the method is the desktop's
    _XIM* m_pMethod = nullptr;
    _XIC* m_pContext = nullptr;
    unsigned long m_nFocus = 0;
};
