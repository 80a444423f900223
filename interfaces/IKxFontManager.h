#pragma once

#include "interfaces/KxGeometry.h"

#include <cstdint>

struct KxFontDescriptor;

// A font of the image library. Made fonts are given back with Release.
class IKxFont
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Reserved2() {}
    virtual void Release() = 0;
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual int GetFirstMetric() = 0;
    virtual int GetSecondMetric() = 0;
    virtual void Reserved8() {}
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    virtual void GetDescriptor(KxFontDescriptor* pDescriptor) = 0;

protected:
    ~IKxFont() = default;
};

// Makes the fonts of the window toolkit and measures texts. The image library owns it.
class IKxFontManager
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual IKxFont* CreateFromDescriptor(const KxFontDescriptor* pDescriptor) = 0;
    virtual IKxFont* CreateForControl(int nPercent, int nValue, bool bFlag) = 0;
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual IKxFont* GetDefaultFont() = 0;   // stays the manager's
    virtual void Reserved7() {}
    virtual void Reserved8() {}
    virtual void GiveBack(IKxFont* pFont) = 0;
    virtual void GetDefaultDescriptor(KxFontDescriptor* pDescriptor) = 0;
    // nFlags: 256 one line, 0 wrapped at nMaxWidth. A null font is the default font.
    virtual KxSize GetTextExtent(const wchar_t* pText, IKxFont* pFont, uint32_t nFlags, int nMaxWidth) = 0;

protected:
    ~IKxFontManager() = default;
};
