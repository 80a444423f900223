#pragma once

#include "interfaces/KxGeometry.h"

class IKxImage;

// Small icons: check marks, a lock.
class IKxIconService
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Draw(int nIndex, IKxImage* pImage, KxRect rect, int nAlpha) = 0;   // 255 = opaque
    virtual IKxImage*
    GetImage() = 0;   // all icons side by side, each as wide as the strip is high; stays the service's
    virtual int GetIndex(const wchar_t* pName) = 0;   // "Checked"; -1 for an unknown name

protected:
    ~IKxIconService() = default;
};
