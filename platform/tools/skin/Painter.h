#pragma once

#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

#include <memory>

class Canvas;

using PaintFunction = void (*)(Canvas& canvas, int nState);

// Runs the function on a rectangle of a picture, inside its clip and moved by its origin. An empty rectangle paints
// nothing; false when the picture has no pixels.
bool Paint(IKxImage* pImage, KxRect rect, int nOpacity, PaintFunction pFunction, int nState);

// Pictures of all states side by side, made at the first use and again when the scale changes. The picture object
// stays.
class PaintedStrip
{
public:
    IKxImage* Get(KxSize size, int nStates, PaintFunction pFunction);   // null without the image library
    int GetOpacity() const;                                             // that somebody set on the picture

private:
    std::unique_ptr<IKxImage> m_pImage;
    KxSize m_size = {};
};
