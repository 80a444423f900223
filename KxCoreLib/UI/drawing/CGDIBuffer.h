#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class IKxImage;
struct KxDrawTarget;

// The surface off the screen that windows paint into: owns one picture of the image library. What draws does nothing
// while there is no picture. Colours are 0x00BBGGRR.
class CGDIBuffer
{
public:
    CGDIBuffer() = default;
    CGDIBuffer(int nWidth, int nHeight, const KxDrawTarget& target, bool bPrepare);
    CGDIBuffer(const KxRect& rect, const KxDrawTarget& target, bool bPrepare);
    virtual ~CGDIBuffer();
    CGDIBuffer(const CGDIBuffer&) = delete;
    CGDIBuffer& operator=(const CGDIBuffer&) = delete;

    // Makes the picture, or gives the one that is there a new size. A failure leaves the buffer empty.
    bool Create(int nWidth, int nHeight, const KxDrawTarget& target, bool bFlag = false, bool bPrepare = false,
                bool* pFlag = nullptr);
    bool CreateForRect(const KxRect& rect, const KxDrawTarget& target, bool bFlag = false, bool bPrepare = false,
                       bool* pFlag = nullptr);
    void Release();

    bool IsValid() const;   // there are pixels
    IKxImage* GetImage() const { return m_pImage; }
    KxRect GetBounds() const;   // the clip rectangle
    bool IntersectsRect(const KxRect& rect) const;
    KxDrawTarget GetDrawTarget() const;

    void PaintTo(const KxDrawTarget& target, const KxRect& destination);
    void DrawLine(int x1, int y1, int x2, int y2, uint32_t nColor);
    void Erase(uint32_t nColor, uint32_t nAlpha);
    void Draw3dRect(const KxRect& rect, uint32_t nTopLeft, uint32_t nBottomRight);
    void Draw3dRect(int x, int y, int nWidth, int nHeight, uint32_t nTopLeft, uint32_t nBottomRight);
    void FillSolidRect(const KxRect& rect, uint32_t nColor);
    void FillSolidRect(int x, int y, int nWidth, int nHeight, uint32_t nColor);

private:
    IKxImage* m_pImage = nullptr;   // owned
};
