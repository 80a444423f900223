#include "KxCoreLib/UI/report/KxSoftEdges.h"

void KxSoftEdges::Begin(IKxImage* /*pImage*/, const KxRect& /*view*/, const KxRect& /*clip*/, bool /*bTop*/,
                        bool /*bBottom*/)
{
}

void KxSoftEdges::End(IKxImage* /*pImage*/) {}

KxSoftEdges::CEdge* KxSoftEdges::AddEdge(IKxImage* /*pImage*/, const KxRect& /*strip*/)
{
    return nullptr;
}
