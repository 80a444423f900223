#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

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
        KxOwnedPtr<IKxImage> m_pImage;
        KxRect m_rect{};
    };

    CEdge* AddEdge(IKxImage* pImage, const KxRect& strip);   // null when there is no image to be had

    KxOwnedPtrArray<CEdge> m_edges;
};
