/*
 * A picture in memory that can be loaded, painted on, drawn into other pictures and put on a
 * window. Its surface, its Cairo context and the bare pixel pointer all refer to one block, which
 * Create replaces together. Create also resets the origin and the clip, so a painter sets these
 * afterwards. Draw mode, opacity and item size belong to the picture as a source and take effect
 * when it is drawn onto another.
 */
#pragma once

#include "interfaces/IKxImage.h"

#include <cairo.h>
#include <cstddef>
#include <memory>

class SharedPixels;
class TextLayout;
struct TextMask;

// A block of premultiplied pixels with what a painter sets on it. Coordinates of the operations are moved by the
// origin; "pixels" below means places in the block.
class Image final : public IKxImage
{
public:
    Image();
    // Defined in the source file, where SharedPixels is a complete type; the unique_ptr could not
    // delete it here.
    ~Image() override;
    // A copied object would free the same surface a second time. CopyFrom copies the pixels
    // instead.
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;

    // Reads a PNG file; the parameters after the name are ignored.
    bool Load(const wchar_t* pFileName, void* pSecond, int nThird, int nFourth, int nFifth, void* pSixth, int nSeventh,
              bool bEighth, bool bNinth) override;
    // Writes a PNG, and only for format 0; other formats return false.
    bool Save(IKxDllBuffer* pBuffer, uint32_t nFormat) override;
    // False for sides below 1 or above 32767, and when there is no memory; the old picture then
    // stays.
    bool Create(int nWidth, int nHeight, KxDrawTarget target, int nFlag) override;
    bool CopyFrom(IKxImage* pSource) override;

    bool GrabScreen(KxRect rect, int nSecond, int nThird, int nOpacity, int nFifth, int nSixth, int nSeventh) override;
    // Stretches when the two rectangles differ in size. Neither is moved by the origin, and the
    // picture's opacity does not count.
    bool PaintTo(KxDrawTarget target, KxRect destination, KxRect source, int nFlag) override;
    bool PaintDragImage(KxDrawTarget target, KxPoint position) override;

    // Items lie side by side in one row, starting at the left. If a side is not positive, DrawItem
    // takes squares as high as the picture.
    void SetItemSize(KxSize size, int, int, int) override { m_itemSize = size; }
    int GetDrawMode() override { return m_nDrawMode; }
    void SetDrawMode(int nMode) override { m_nDrawMode = nMode; }
    void SetLoadedMode(int nMode) override { m_nDrawMode = nMode; }
    int GetOpacity() override { return m_nOpacity; }
    // From 0 to 255; DrawPart, Draw and DrawItem divide it by 255.
    void SetOpacity(int nAlpha) override { m_nOpacity = nAlpha; }
    bool DrawPart(KxRect source, IKxImage* pTarget, KxRect destination) override;
    // With nFit 0 the picture is stretched over the whole destination, otherwise it is sized by
    // the flags and centred.
    bool Draw(IKxImage* pTarget, KxRect destination, int nFit) override;
    bool DrawItem(int nItem, IKxImage* pTarget, KxRect destination, int nFourth, int nFifth, double fOpacity) override;

    void DrawLine(int x1, int y1, int x2, int y2, uint32_t nColor, int nAlpha) override;
    void Draw3dRect(KxRect rect, uint32_t nTopLeft, uint32_t nBottomRight, int nAlpha) override;
    void DrawFadedText(const wchar_t* pText, KxRect rect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat, int nAlpha,
                       int nLength) override;
    void DrawText(const wchar_t* pText, KxRect* pRect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat,
                  int nLength) override;
    void Erase(uint32_t nColor, int nAlpha) override;
    void FillRect(KxRect rect, uint32_t nColor, int nAlpha, int nFourth) override;
    void FillGradient(KxRect rect, uint32_t nTop, uint32_t nBottom, int nAlpha) override;

    void OnPasted() override {}
    void Blend(uint32_t nColor) override;
    void AdjustColors(int nRed, int nGreen, int nBlue) override;
    void SetAlpha(int nAlpha, KxRect rect) override;
    void FadeVertically(double fTop, double fBottom) override;
    // Straight colours go in and out here and in SetPixel, though the block holds premultiplied
    // ones.
    uint32_t GetPixel(int x, int y) override;
    void SetPixel(int x, int y, uint32_t nPixel) override;
    // The pointer handed out is good until the block is replaced, for example by a Create with
    // another size.
    bool BeginPixels(KxImagePixels* pPixels) override;
    void EndPixels() override;

    void SetClip(KxRect rect, int nFlag) override;
    KxRect GetClip(int nFirst, int nSecond) override;
    // A clip that was set before keeps its pixels, so the origin has to be set first if the clip
    // is meant to follow it.
    void SetOrigin(KxPoint origin) override { m_origin = origin; }
    KxPoint GetOrigin() override { return m_origin; }
    // Create reads this, so it has to be set before to get shared memory.
    void SetForBuffer(bool bForBuffer) override { m_bForBuffer = bForBuffer; }
    KxRect GetShadowMargins() override { return {}; }

    KxSize GetLoadedSize() override { return m_size; }
    KxSize GetSize() override { return m_size; }
    KxRect GetBounds() override { return {0, 0, m_size.cx, m_size.cy}; }
    int GetWidth() override { return m_size.cx; }
    int GetHeight() override { return m_size.cy; }
    bool HasImage() override { return m_pSurface != nullptr; }
    KxDrawTarget GetDrawTarget() override { return m_target; }

private:
    void Release();
    void PutPixels(const KxDrawTarget& target, KxPoint position, const KxRect& part);
    void Take(cairo_surface_t* pSurface);   // an ARGB32 image surface
    // Takes a line of the block and checks nothing; callers cut to the clip or the bounds first.
    uint32_t* GetLine(int y) { return m_pPixels + ptrdiff_t(y) * m_nStride; }

    KxRect GetPixelRect(KxRect rect) const;   // moved by the origin, what lies in the clip; may be empty
    // Drawing that has to respect m_clip takes the context from here, since m_pCairo itself may
    // still carry an older clip.
    cairo_t* GetClippedCairo();
    void BlendRect(KxRect rect, uint32_t nPixel);
    KxRect DrawTextIn(const wchar_t* pText, KxRect rect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat, int nAlpha,
                      int nLength);
    void DrawLayout(TextLayout& layout, KxPoint place, uint32_t nColor, int nAlpha);   // at a pixel
    void DrawMask(const TextMask& mask, KxPoint place, uint32_t nPixel);
    bool DrawPixels(KxRect source, IKxImage* pTarget, KxRect destination, double fOpacity);
    // The body is in Image.cpp, so only code there can use it.
    template <typename Change>
    void ChangePixels(KxRect pixels, Change change);

    cairo_surface_t* m_pSurface = nullptr;
    cairo_t* m_pCairo = nullptr;               // draws on it
    bool m_bCairoClipped = false;              // to m_clip
    uint32_t* m_pPixels = nullptr;             // the surface's
    int m_nStride = 0;                         // in pixels
    // Has to outlive the surface that was made over it.
    std::unique_ptr<SharedPixels> m_pShared;   // has the pixels, or is null
    KxSize m_size{};
    KxPoint m_origin{};
    KxRect m_clip{};   // in pixels; the whole picture while nobody set one
    KxDrawTarget m_target;
    KxSize m_itemSize{};
    int m_nDrawMode = 0;
    int m_nOpacity = 255;
    bool m_bForBuffer = false;
};
