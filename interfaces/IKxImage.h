#pragma once

#include "interfaces/KxDrawTarget.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class IKxDllBuffer;
class IKxFont;

// How a picture is drawn into another one. The modes in use are 0, 1, 4, 5, 16, 17, 20 and 32; only this bit changes
// the result.
enum KxDrawMode
{
    KX_DRAW_OVER = 0,
    KX_DRAW_REPLACE = 1,   // what lies below vanishes, also under transparent pixels
};

// How a whole picture fills its destination; without a bit it is stretched.
enum KxDrawFit
{
    KX_FIT_PROPORTIONS = 1,   // as large as fits, in the middle
    KX_FIT_NO_ENLARGING = 2,
};

enum KxTextFormat : uint32_t
{
    KX_TEXT_CENTER = 1,
    KX_TEXT_RIGHT = 2,
    KX_TEXT_MIDDLE = 4,   // vertically; with neither bit the text stands at the top
    KX_TEXT_BOTTOM = 8,
    KX_TEXT_ONE_LINE = 0x100,    // ends with "..." where it does not fit; without it lines are wrapped
    KX_TEXT_PLAIN = 0x200,       // no mark-up; without it <font size="150%" color="#RRGGBB" bgcolor="#RRGGBB"> is read
    KX_TEXT_MNEMONICS = 0x400,   // underlines the character after "&"; "&&" is one "&"
    KX_TEXT_UNDERLINE = 0x400000,
};

// The pixels of a picture, lent between BeginPixels and EndPixels: premultiplied 0xAARRGGBB, top line first. A painter
// adds the origin to its coordinates and stays inside the clip, which counts in pixels of the picture.
struct KxImagePixels
{
    uint32_t* m_pPixels;
    int m_nWidth;
    int m_nHeight;
    int m_nStride;   // bytes from line to line
    KxPoint m_origin;
    KxRect m_clip;
};

// A picture of the image library, which is also a surface to draw on. Its maker's caller deletes it, unless it was lent
// by the pool. One thread at a time uses it. Colours are 0x00BBGGRR, opacities 0 to 255, coordinates those of the
// picture's pixels plus its origin.
class IKxImage
{
public:
    virtual ~IKxImage() = default;
    // Decodes a PNG file. The other values are kept for libraries that know more formats.
    virtual bool Load(const wchar_t* pFileName, void* pSecond, int nThird, int nFourth, int nFifth, void* pSixth,
                      int nSeventh, bool bEighth, bool bNinth) = 0;
    virtual void Reserved3() {}
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual void Reserved6() {}
    virtual void Reserved7() {}
    virtual bool Save(IKxDllBuffer* pBuffer, uint32_t nFormat) = 0;   // writes the encoded picture; 0 is PNG
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    // Creates or resizes; the picture starts transparent, without clip and with its origin at 0, 0. One for a buffer
    // keeps its pixels while its size stays the same.
    virtual bool Create(int nWidth, int nHeight, KxDrawTarget target, int nFlag) = 0;
    virtual void Reserved12() {}
    virtual void Reserved13() {}
    virtual bool CopyFrom(IKxImage* pSource) = 0;
    virtual void Reserved15() {}
    // Takes a rectangle of the screen, as opaque as said (0 to 255).
    virtual bool GrabScreen(KxRect rect, int nSecond, int nThird, int nOpacity, int nFifth, int nSixth,
                            int nSeventh) = 0;
    virtual void Reserved17() {}
    virtual void Reserved18() {}
    virtual void Reserved19() {}
    virtual void Reserved20() {}
    virtual void Reserved21() {}
    virtual void Reserved22() {}
    virtual void Reserved23() {}
    // The size of one item of a strip, for DrawItem.
    virtual void SetItemSize(KxSize size, int nSecond, int nThird, int nFourth) = 0;
    virtual int GetDrawMode() = 0;
    virtual void SetDrawMode(int nMode) = 0;   // KxDrawMode; how this picture is drawn into others
    virtual bool PaintTo(KxDrawTarget target, KxRect destination, KxRect source, int nFlag) = 0;
    virtual bool PaintDragImage(KxDrawTarget target, KxPoint position) = 0;   // over what the window shows
    // Pictures are scaled to the destination. The target's clip and origin hold, this picture's do not.
    virtual bool DrawPart(KxRect source, IKxImage* pTarget, KxRect destination) = 0;
    virtual bool Draw(IKxImage* pTarget, KxRect destination, int nFit) = 0;   // nFit: KxDrawFit
    virtual bool DrawItem(int nItem, IKxImage* pTarget, KxRect destination, int nFourth, int nFifth,
                          double nOpacity) = 0;
    virtual void Reserved32() {}
    virtual void Reserved33() {}
    virtual void DrawLine(int x1, int y1, int x2, int y2, uint32_t nColor, int nAlpha) = 0;   // without the last point
    virtual void Reserved35() {}
    virtual void Reserved36() {}
    // A frame of one pixel inside the rectangle.
    virtual void Draw3dRect(KxRect rect, uint32_t nTopLeft, uint32_t nBottomRight, int nAlpha) = 0;
    virtual void Reserved38() {}
    virtual void Reserved39() {}
    virtual void Reserved40() {}
    virtual void Reserved41() {}
    virtual void Reserved42() {}
    virtual void Reserved43() {}
    virtual void Reserved44() {}
    virtual void DrawFadedText(const wchar_t* pText, KxRect rect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat,
                               int nAlpha, int nLength) = 0;
    // The rectangle becomes the area that the text covers. nFormat: KxTextFormat. A null font is the default font, a
    // negative length goes up to the terminator.
    virtual void DrawText(const wchar_t* pText, KxRect* pRect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat,
                          int nLength) = 0;
    virtual void Reserved47() {}
    virtual void Reserved48() {}
    virtual void Reserved49() {}
    virtual void Reserved50() {}
    virtual void Erase(uint32_t nColor, int nAlpha) = 0;   // the whole picture, whatever the clip
    // Replaces the pixels: alpha 0 makes them transparent.
    virtual void FillRect(KxRect rect, uint32_t nColor, int nAlpha, int nFourth) = 0;
    virtual void FillGradient(KxRect rect, uint32_t nTop, uint32_t nBottom, int nAlpha) = 0;   // replaces too
    virtual void Reserved54() {}
    virtual void Reserved55() {}
    virtual void Reserved56() {}
    virtual void Reserved57() {}
    virtual void Reserved58() {}
    virtual void OnPasted() = 0;   // the pixels came from this program's own clipboard data
    virtual void Reserved60() {}
    virtual void Reserved61() {}
    virtual void Blend(uint32_t nColor) = 0;                          // tints the picture; white leaves it alone
    virtual void AdjustColors(int nRed, int nGreen, int nBlue) = 0;   // adds to each channel, -255 to 255
    virtual void Reserved64() {}
    virtual void Reserved65() {}
    virtual void Reserved66() {}
    virtual void Reserved67() {}
    virtual void Reserved68() {}
    virtual void Reserved69() {}
    virtual void Reserved70() {}
    virtual void Reserved71() {}
    virtual void Reserved72() {}
    virtual void Reserved73() {}
    virtual void Reserved74() {}
    virtual void Reserved75() {}
    virtual void Reserved76() {}
    virtual void Reserved77() {}
    virtual void Reserved78() {}
    virtual void Reserved79() {}
    virtual void Reserved80() {}
    virtual void Reserved81() {}
    virtual void Reserved82() {}
    virtual void Reserved83() {}
    virtual void Reserved84() {}
    virtual void Reserved85() {}
    virtual void Reserved86() {}
    virtual void Reserved87() {}
    virtual void Reserved88() {}
    virtual void Reserved89() {}
    virtual void Reserved90() {}
    virtual void Reserved91() {}
    virtual void Reserved92() {}
    virtual void Reserved93() {}
    virtual void Reserved94() {}
    virtual int GetOpacity() = 0;
    virtual void SetOpacity(int nAlpha) = 0;              // how this picture is drawn into others
    virtual void SetAlpha(int nAlpha, KxRect rect) = 0;   // of the pixels there; an empty rectangle means all
    virtual void Reserved98() {}
    virtual void Reserved99() {}
    virtual void FadeVertically(double nTop, double nBottom) = 0;   // multiplies the opacity: 1.0 leaves it alone
    virtual void Reserved101() {}
    virtual void Reserved102() {}
    virtual void Reserved103() {}
    virtual void Reserved104() {}
    virtual void Reserved105() {}
    virtual void Reserved106() {}
    virtual void Reserved107() {}
    virtual void Reserved108() {}
    virtual void Reserved109() {}
    virtual void Reserved110() {}
    virtual void Reserved111() {}
    virtual void Reserved112() {}
    virtual void Reserved113() {}
    virtual void Reserved114() {}
    // Pixels are 0xAARRGGBB, not premultiplied; outside the picture they read 0.
    virtual uint32_t GetPixel(int x, int y) = 0;
    virtual void SetPixel(int x, int y, uint32_t nPixel) = 0;
    virtual void Reserved117() {}
    virtual void Reserved118() {}
    virtual void Reserved119() {}
    virtual void Reserved120() {}
    // Relative to the origin at the time of the call; moving the origin afterwards does not move the clip. An empty
    // rectangle removes it. Without a clip the whole picture is returned.
    virtual void SetClip(KxRect rect, int nFlag) = 0;
    virtual KxRect GetClip(int nFirst, int nSecond) = 0;
    virtual void SetOrigin(KxPoint origin) = 0;   // added to all drawing coordinates
    virtual KxPoint GetOrigin() = 0;
    virtual void Reserved125() {}
    virtual void Reserved126() {}
    virtual void SetForBuffer(bool bForBuffer) = 0;   // says that windows paint into it
    virtual KxRect GetShadowMargins() = 0;            // room for a shadow round the picture; zeros where none is drawn
    virtual KxSize GetLoadedSize() = 0;
    virtual KxSize GetSize() = 0;
    virtual KxRect GetBounds() = 0;   // 0, 0, width, height
    virtual int GetWidth() = 0;
    virtual int GetHeight() = 0;
    virtual void Reserved134() {}
    virtual void Reserved135() {}
    virtual void Reserved136() {}
    virtual void Reserved137() {}
    virtual void Reserved138() {}
    virtual void Reserved139() {}
    virtual bool HasImage() = 0;
    virtual KxDrawTarget GetDrawTarget() = 0;   // as given to Create
    // Lends the pixels to a painter of the caller's own; false without any. Nothing else may touch the picture until
    // EndPixels.
    virtual bool BeginPixels(KxImagePixels* pPixels) = 0;
    virtual void EndPixels() = 0;
    virtual void SetLoadedMode(int nMode) = 0;   // KxDrawMode of a picture that was just loaded
};
