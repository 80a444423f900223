#pragma once

#include "interfaces/KxGeometry.h"

class IKxImage;

// One drawable part of a skin; the skin owns it.
class IKxSkinElement
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Reserved2() {}
    virtual void Reserved3() {}
    virtual bool Draw(IKxImage* pImage, KxRect rect, int nState) = 0;
    virtual void Reserved5() {}
    virtual IKxImage* GetImage() = 0;
    virtual KxSize GetThickness() = 0;
    virtual KxSize GetMinimumSize() = 0;
    virtual int GetStateCount() = 0;
    virtual void Reserved10() {}
    virtual bool Exists() = 0;
    virtual bool WantsBackground() = 0;   // what lies below must be drawn first

protected:
    ~IKxSkinElement() = default;
};

// Elements, colours and measures of the current skin.
class IKxSkinService
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Load() = 0;
    virtual void Reserved3() {}
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual void Reserved6() {}
    virtual void Reserved7() {}
    virtual void Reserved8() {}
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    virtual void Reserved11() {}
    virtual void Reserved12() {}
    virtual IKxSkinElement* GetElement(const wchar_t* pSection, const wchar_t* pItem, int nFlag) = 0;   // or null
    virtual void Reserved14() {}
    virtual bool HasElement(const wchar_t* pSection, const wchar_t* pItem) = 0;
    virtual int GetValue(const wchar_t* pSection, const wchar_t* pKey, int nDefault, bool bFirst, bool bSecond,
                         bool bThird) = 0;
    virtual void Reserved17() {}
    virtual void Reserved18() {}
    virtual void Reserved19() {}
    virtual void Reserved20() {}
    virtual void Reserved21() {}
    virtual void SetFlag(int nFlag) = 0;
    virtual int GetFlag() = 0;
    virtual void Reserved24() {}
    virtual void Reserved25() {}
    virtual bool IsInUse() = 0;
    virtual IKxSkinElement* GetTooltipBackground() = 0;

protected:
    ~IKxSkinService() = default;
};
