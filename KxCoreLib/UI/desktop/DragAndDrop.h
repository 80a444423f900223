#pragma once

#include "interfaces/XdndState.h"

class IKxImage;

// Drag and drop between programs by the Xdnd protocol. Only the thread of the event loop may call these.

// Readies the record for the X server; the functions that the program has set stay.
bool XdndInitialize(XdndState* pState, _XDisplay* pDisplay);
// Says that something may be dropped on the X window.
void XdndSetAware(unsigned long nWindow);
// The other program drags something over one of our windows, or drops it there. True when the event belonged to that.
bool XdndHandleEvent(XdndState* pState, _XEvent* pEvent);

// Drags something out of a window until the pointer's button is released; all windows live meanwhile. The types end
// with 0. Answers the action that the target performed, 0 when nothing was dropped.
unsigned long xdnd_drag(XdndState* pState, unsigned long nSource, IKxImage* pDragImage, unsigned long nAction,
                        const unsigned long* pTypes);
