#include "KxCoreLib/UI/report/KxRootReportCtrlItem.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

#include <cmath>

// Null when the skin has no background for heads of groups.
static IKxSkinElement* GetBackground()
{
    // Skins spell the name this way.
    return KxTools::GetSkinPart(L"Tree", L"RootItemBackgound");
}

int KxRootReportCtrlItem::GetHeight()
{
    return int(std::lround(KxTreeReportCtrlItem::GetHeight() * 1.2));
}

int KxRootReportCtrlItem::GetImageGap()
{
    return ScaleForDPI(GetBackground() ? 8 : 4);
}

bool KxRootReportCtrlItem::DrawSelection(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& rect,
                                         const KxItemState& state)
{
    IKxSkinElement* pElement = GetBackground();
    if (!pElement)
        return KxTreeReportCtrlItem::DrawSelection(pCtrl, pBuffer, rect, state);
    pElement->Draw(pBuffer->GetImage(), rect, state.m_bSelected ? 2 : state.m_bHot ? 1 : 0);
    return true;
}
