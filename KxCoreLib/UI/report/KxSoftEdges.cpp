#include "KxCoreLib/UI/report/KxSoftEdges.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/system/KxImageApp.h"

// Of the strips, at scale 1, and how much of the background covers the rows at their inner end.
static constexpr int EDGE_HEIGHT = 4;
static constexpr double INNER_OPACITY = 0.2;

void KxSoftEdges::Begin(IKxImage* pImage, const KxRect& view, const KxRect& clip, bool bTop, bool bBottom)
{
    m_edges.RemoveAll();
    if (!pImage || view.IsEmpty())
        return;
    const int nHeight = ScaleForDPI(EDGE_HEIGHT);
    const KxRect top{view.left, view.top, view.right, view.top + nHeight};
    const KxRect bottom{view.left, view.bottom - nHeight, view.right, view.bottom};
    if (bTop && top.Intersects(clip))
        AddEdge(pImage, top, 1.0, INNER_OPACITY);
    if (bBottom && bottom.Intersects(clip))
        AddEdge(pImage, bottom, INNER_OPACITY, 1.0);
}

void KxSoftEdges::AddEdge(IKxImage* pImage, const KxRect& strip, double dTop, double dBottom)
{
    std::unique_ptr<IKxImage> pCopy(KxImageApp::CreateImage());
    if (!pCopy || !pCopy->Create(strip.GetWidth(), strip.GetHeight(), {}, 0))
        return;
    const int nMode = pImage->GetDrawMode();
    pImage->SetDrawMode(KX_DRAW_REPLACE);
    // The source counts in pixels of the picture.
    pImage->DrawPart(strip.GetMoved(pImage->GetOrigin()), pCopy.get(), pCopy->GetBounds());
    pImage->SetDrawMode(nMode);
    pCopy->FadeVertically(dTop, dBottom);
    m_edges.Add(new CEdge{std::move(pCopy), strip});
}

void KxSoftEdges::End(IKxImage* pImage)
{
    for (const CEdge* pEdge : m_edges)
        if (pImage)
            pEdge->m_pImage->Draw(pImage, pEdge->m_rect, 0);
}
