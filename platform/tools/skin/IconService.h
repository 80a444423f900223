/*
 * Paints single icons into a caller's picture, or hands out one strip with all of them.
 */
#pragma once

#include "interfaces/IKxIconService.h"
#include "platform/tools/skin/Painter.h"

class IconService final : public IKxIconService
{
public:
    void Draw(int nIndex, IKxImage* pImage, KxRect rect, int nAlpha) override;
    IKxImage* GetImage() override;
    int GetIndex(const wchar_t* pName) override;

private:
    /* Owns the picture that GetImage returns. */
    PaintedStrip m_strip;
};
