#pragma once

#include "interfaces/KxGeometry.h"

#include <cstdint>

class KxFontDescriptor;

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
    virtual int GetLineHeight() = 0;
    virtual int GetAverageWidth() = 0;   // of a character
    virtual void Reserved8() {}
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    virtual bool GetDescriptor(KxFontDescriptor* pDescriptor) = 0;   // see KxFontData.h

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
    // The default font in another size or weight; 175 % is bold.
    virtual IKxFont* CreateForControl(int nSizePercent, int nWeightPercent, bool bItalic) = 0;
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual IKxFont* GetDefaultFont() = 0;   // stays the manager's
    virtual void Reserved7() {}
    virtual void Reserved8() {}
    virtual void GiveBack(IKxFont* pFont) = 0;   // the same as its Release
    virtual bool GetDefaultDescriptor(KxFontDescriptor* pDescriptor) = 0;
    // The size that IKxImage::DrawText covers, in pixels; nFlags is its format. One line with KX_TEXT_ONE_LINE, else
    // wrapped at nMaxWidth. A null font is the default font; an empty text has the line height.
    virtual KxSize GetTextExtent(const wchar_t* pText, IKxFont* pFont, uint32_t nFlags, int nMaxWidth) = 0;

protected:
    ~IKxFontManager() = default;
};
