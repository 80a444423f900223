#pragma once

#include "interfaces/KxGeometry.h"

class IKxFontManager;
class IKxImage;

// Takes back images that the image library lent out.
class IKxImagePool
{
public:
    virtual void Reserved0() {}
    virtual void Release(IKxImage* pImage) = 0;

protected:
    ~IKxImagePool() = default;
};

// The services of the image library, as "GetKxImageAppDLL" hands them out.
class IKxImageApp
{
public:
    virtual void Initialize(bool bFlag) = 0;
    virtual void Uninitialize(bool bFlag) = 0;
    virtual IKxImage* CreateImage() = 0;   // owned by the caller
    virtual void* CallSlot3() = 0;
    virtual void* CallSlot4() = 0;
    virtual void* CallSlot5() = 0;
    virtual void* CallSlot6() = 0;
    virtual IKxFontManager* GetFontManager() = 0;
    virtual IKxImagePool* GetImagePool() = 0;
    virtual bool CallSlot9(void* pArgument) = 0;
    virtual KxSize CallSlot10(void* pArgument) = 0;
    virtual bool CallSlot11(void* pArgument, int nValue) = 0;
    virtual bool CallSlot12(void* pArgument, int nValue) = 0;

protected:
    ~IKxImageApp() = default;
};
