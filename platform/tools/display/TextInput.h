#pragma once

#include <string>

struct _XDisplay;
struct _XIC;
struct _XIM;
union _XEvent;

// Makes characters of key presses, with the desktop's input method: dead keys, compose sequences, any script.
class TextInput
{
public:
    void Open(_XDisplay* pDisplay, unsigned long nOwnWindow);
    void Close();

    void SetFocus(unsigned long nWindow);
    bool Filter(_XEvent* pEvent);              // true: the event is part of a character to come
    std::u32string GetText(_XEvent* pEvent);   // of a key press that was not filtered

private:
    static void OnMethodGone(_XIM* pMethod, char* pThis, char* pData);

    _XDisplay* m_pDisplay = nullptr;
    _XIM* m_pMethod = nullptr;
    _XIC* m_pContext = nullptr;
    unsigned long m_nFocus = 0;
};
