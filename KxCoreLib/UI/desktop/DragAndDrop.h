#pragma once

#include "interfaces/XdndState.h"

class IKxImage;

bool XdndInitialize(XdndState* pState, _XDisplay* pDisplay);
void XdndShutdown(XdndState* pState);
void XdndSetAware(XdndState* pState, unsigned long nWindow, const unsigned long* pTypes);
bool XdndHandleEvent(XdndState* pState, _XEvent* pEvent);   // whether the event belonged to the protocol
// The action that the target performed, 0 when nothing was dropped.
unsigned long xdnd_drag(XdndState* pState, unsigned long nSource, IKxImage* pDragImage, unsigned long nAction,
                        const unsigned long* pTypes);
