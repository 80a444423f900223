#pragma once

#include "interfaces/IKxDisplayService.h"

// Follows the desktop's setting Xft.dpi, where 96 is scale 1. Windows measure in device pixels, so only design sizes
// change.
class DpiScaler final : public IKxDpiScaler
{
public:
    void Read(_XDisplay* pDisplay);

    double GetScale(int nMode) override;
    double GetScreenScale() override { return m_fScale; }
    int Scale(int nDesignSize, int nMode) override;
    KxRect RectFromPixels(KxRect rect, int) override { return rect; }
    KxPoint PointFromPixels(KxPoint point, int) override { return point; }
    KxRect RectToPixels(KxRect rect, int) override { return rect; }

private:
    double m_fScale = 1;
};
