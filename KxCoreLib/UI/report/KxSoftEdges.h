#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

#include <memory>

// Lets rows fade into the background at the top and bottom of a scrolled view: keeps strips of the background before
// the rows are drawn and lays them over the rows afterwards.
class KxSoftEdges
{
public:
    void Begin(IKxImage* pImage, const KxRect& view, const KxRect& clip, bool bTop, bool bBottom);
    void End(IKxImage* pImage);

private:
    struct CEdge
    {
        std::unique_ptr<IKxImage> m_pImage;
        KxRect m_rect;
    };

    // The opacities are those of the strip's upper and lower end.
    void AddEdge(IKxImage* pImage, const KxRect& strip, double dTop, double dBottom);

    KxOwnedPtrArray<CEdge> m_edges;
};
