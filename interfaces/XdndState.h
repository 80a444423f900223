#pragma once

#include "interfaces/KxGeometry.h"

struct _XDisplay;
union _XEvent;

// One side of a drag and drop by the Xdnd protocol, version 3, with the functions by which the program takes part. A
// callback that is null is not asked. Windows, atoms and times are X ids; lists of atoms end with 0. Only the thread of
// the event loop may use it.
struct XdndState
{
    using InsertData = int (*)(XdndState* pState, const unsigned char* pData, int nItems, int nRemaining,
                               unsigned long nWindow, unsigned long nSource, unsigned long nType);
    using HandleEvent = bool (*)(XdndState* pState, _XEvent* pEvent);   // whether the event belonged to the protocol
    using IsOwnWindow = int (*)(XdndState* pState, unsigned long nWindow);
    using Leave = void (*)(XdndState* pState, unsigned long nWindow);
    using Position = int (*)(XdndState* pState, unsigned long nWindow, unsigned long nSource, unsigned long nAction,
                             int x, int y, unsigned long nTime, const unsigned long* pTypes, bool* pWantPosition,
                             unsigned long* pAction, unsigned long* pType, KxRect* pQuietArea);
    using GetData = void (*)(XdndState* pState, unsigned long nWindow, unsigned char** ppData, int* pLength,
                             unsigned long nType);

    InsertData m_pInsertData = nullptr;     // other than 0 ends the reading
    HandleEvent m_pHandleEvent = nullptr;   // the engine; called by whoever fetches the events
    IsOwnWindow m_pIsOwnWindow = nullptr;
    Leave m_pLeave = nullptr;
    Position m_pPosition = nullptr;   // other than 0 accepts
    GetData m_pGetData = nullptr;     // the bytes are freed by the engine

    _XDisplay* m_pDisplay = nullptr;
    unsigned long m_nDefaultAction = 0;
};
