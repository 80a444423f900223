#include "KxCoreLib/UI/KxCoreWnd.h"

int64_t KxCoreWnd::OnTimer(uint32_t /*nId*/)
{
    return Default();
}

int64_t KxCoreWnd::OnMouseMove(const KxPoint& /*point*/)
{
    return Default();
}

void KxCoreWnd::OnMouseOver(const KxPoint& /*point*/) {}

bool KxCoreWnd::IsForegroundWindow()
{
    return false;
}
