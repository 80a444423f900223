#pragma once

#include "interfaces/KxGeometry.h"

class IKxImage;

// One drawable part of a skin with one picture for each of its states; the skin owns it. Sizes are device pixels.
class IKxSkinElement
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Reserved2() {}
    virtual void Reserved3() {}
    // Fills the rectangle, whatever its size. False for a state that the part does not have.
    virtual bool Draw(IKxImage* pImage, KxRect rect, int nState) = 0;
    virtual double GetScale() = 0;   // of the pictures that GetImage holds
    // The states side by side. Its opacity (IKxImage) also holds for Draw; it stays the skin's.
    virtual IKxImage* GetImage() = 0;
    virtual KxSize GetThickness() = 0;   // what the part takes from the room of its neighbours
    virtual KxSize GetSize() = 0;        // of one state
    virtual int GetStateCount() = 0;
    virtual KxPoint GetPosition(KxRect rect) = 0;   // where the part stands in the rectangle when it is not stretched
    virtual bool Exists() = 0;
    virtual bool WantsBackground() = 0;   // what lies below must be drawn first

protected:
    ~IKxSkinElement() = default;
};

// Elements, colours and measures of the current skin. Names are compared without regard to case.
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
    virtual IKxImage* GetImage(const wchar_t* pFullName) = 0;   // "section::item"; null when there is none
    virtual bool HasElement(const wchar_t* pSection, const wchar_t* pItem) = 0;
    // A colour (0x00BBGGRR) or a number as the skin states it. bSecond is false for the colour of a state.
    virtual int GetValue(const wchar_t* pSection, const wchar_t* pKey, int nDefault, bool bFirst = true,
                         bool bSecond = true, bool bThird = false) = 0;
    // A scaled number comes in device pixels; its default is a design size too.
    virtual int GetInteger(const wchar_t* pSection, const wchar_t* pKey, int nDefault, bool bScaled) = 0;
    // Margins in device pixels. The defaults are device pixels already: left and right, top and bottom.
    virtual KxRect GetRect(const wchar_t* pSection, const wchar_t* pKey, int nHorizontal, int nVertical,
                           bool bFirst = true, bool bSecond = true) = 0;
    virtual void Highlight(IKxImage* pImage) = 0;   // makes a picture look hot
    virtual void Reserved20() {}
    virtual void Reserved21() {}
    virtual void SetFlag(int nFlag) = 0;   // 0 while a window is created that the skin must leave alone
    virtual int GetFlag() = 0;
    virtual void Reserved24() {}
    virtual void Reserved25() {}
    virtual bool IsInUse() = 0;   // brings menu pictures of its own
    virtual IKxSkinElement* GetTooltipBackground() = 0;

protected:
    ~IKxSkinService() = default;
};
