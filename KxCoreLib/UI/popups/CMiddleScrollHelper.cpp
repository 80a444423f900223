#include "KxCoreLib/UI/popups/CMiddleScrollHelper.h"

void CMiddleScrollHelper::Start(IMiddleScrollOwner* /*pOwner*/, const KxWndPtr& /*owner*/, KxPoint /*start*/,
                                int /*nDivisor*/, int /*nInterval*/, unsigned /*nDirections*/)
{
}

CMiddleScrollHelper::~CMiddleScrollHelper() = default;

bool CMiddleScrollHelper::OnCreate()
{
    return KxSystemWnd::OnCreate();
}

int64_t CMiddleScrollHelper::OnDestroy()
{
    return KxSystemWnd::OnDestroy();
}

int64_t CMiddleScrollHelper::OnTimer(uint32_t nId)
{
    return KxCompositeWnd::OnTimer(nId);
}

void CMiddleScrollHelper::OnPaint(const KxDrawTarget* pTarget, KxRect rect)
{
    KxWndEvents::OnPaint(pTarget, rect);
}

void CMiddleScrollHelper::OnMouseOver(const KxPoint& point)
{
    KxCoreWnd::OnMouseOver(point);
}

int64_t CMiddleScrollHelper::OnLButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonDown(point);
}

int64_t CMiddleScrollHelper::OnLButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonUp(point);
}

int64_t CMiddleScrollHelper::OnMButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnMButtonDown(point);
}

int64_t CMiddleScrollHelper::OnMButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnMButtonUp(point);
}

int64_t CMiddleScrollHelper::OnRButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnRButtonDown(point);
}

int64_t CMiddleScrollHelper::OnRButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnRButtonUp(point);
}

int64_t CMiddleScrollHelper::OnXButtonDown(const KxPoint& point, int nButton)
{
    return KxCompositeWnd::OnXButtonDown(point, nButton);
}

int64_t CMiddleScrollHelper::OnXButtonUp(const KxPoint& point, int nButton)
{
    return KxCompositeWnd::OnXButtonUp(point, nButton);
}

int64_t CMiddleScrollHelper::OnEvent46()
{
    return KxWndEvents::OnEvent46();
}

void CMiddleScrollHelper::OnAfterDestroy()
{
    KxSystemWnd::OnAfterDestroy();
}

CMiddleScrollHelper::CMiddleScrollHelper(IMiddleScrollOwner* /*pOwner*/, const KxWndPtr& /*owner*/, KxPoint /*start*/,
                                         int /*nDivisor*/, unsigned /*nDirections*/)
{
}
