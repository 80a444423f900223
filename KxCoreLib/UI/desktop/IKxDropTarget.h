#pragma once

#include "interfaces/KxGeometry.h"

class KxWndPtr;

// Where something was dropped.
struct KxDropInfo
{
    unsigned long nAction;   // X atom
    KxPoint screen;
    KxPoint client;
};

// Takes what is dropped on a window. The window may own it.
class IKxDropTarget
{
public:
    virtual ~IKxDropTarget() = default;
    virtual void Reserved2() {}
    virtual bool OnDrop(const KxDropInfo& info, const KxWndPtr& window) = 0;
};
