#pragma once

#include "interfaces/KxGeometry.h"

class KxWndPtr;

// What was dropped, and where. The type and the action are X atoms.
struct KxDropInfo
{
    unsigned long nAction;
    KxPoint screen;
    KxPoint client;
    unsigned long nType;
    const unsigned char* pData;   // until the call is over
    int nSize;
};

// Takes what is dropped on a window. The window may own it.
class IKxDropTarget
{
public:
    virtual ~IKxDropTarget() = default;
    virtual void Reserved2() {}
    virtual bool OnDrop(const KxDropInfo& info, const KxWndPtr& window) = 0;
};
