#include "KxCoreLib/UI/desktop/DragAndDrop.h"

bool XdndInitialize(XdndState* pState, _XDisplay* /*pDisplay*/)
{
    pState->m_pHandleEvent = XdndHandleEvent;
    return false;
}

void XdndShutdown(XdndState* /*pState*/) {}

void XdndSetAware(XdndState* /*pState*/, unsigned long /*nWindow*/, const unsigned long* /*pTypes*/) {}

bool XdndHandleEvent(XdndState* /*pState*/, _XEvent* /*pEvent*/)
{
    return false;
}

unsigned long xdnd_drag(XdndState* /*pState*/, unsigned long /*nSource*/, IKxImage* /*pDragImage*/,
                        unsigned long /*nAction*/, const unsigned long* /*pTypes*/)
{
    return 0;
}
