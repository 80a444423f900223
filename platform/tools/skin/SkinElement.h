/*
 * Joins an entry of the parts table to the interface that controls use, with a strip of painted
 * pictures beside it.
 */
#pragma once

#include "interfaces/IKxSkinService.h"
#include "platform/tools/skin/Painter.h"
#include "platform/tools/skin/Parts.h"

// A part of the skin as the controls see it.
class SkinElement final : public IKxSkinElement
{
public:
    explicit SkinElement(const Part& part) : m_part(part) {}

    bool Draw(IKxImage* pImage, KxRect rect, int nState) override;
    double GetScale() override;
    IKxImage* GetImage() override;
    KxSize GetThickness() override { return GetSize(); }
    KxSize GetSize() override;
    int GetStateCount() override { return m_part.m_nStates; }
    KxPoint GetPosition(KxRect rect) override;
    bool Exists() override { return true; }
    bool WantsBackground() override { return !(m_part.m_nFlags & Part::OPAQUE); }

private:
    // Only a reference: the part must outlive the element, as the static table of GetParts does.
    const Part& m_part;
    PaintedStrip m_strip;
};
