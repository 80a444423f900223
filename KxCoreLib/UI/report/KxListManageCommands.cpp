#include "KxCoreLib/UI/report/KxListManageWnd.h"

void KxListManageWnd::Refresh(bool /*bRebuild*/, int /*nSelect*/) {}

bool KxListManageWnd::IsCommandEnabled(const KxString& /*command*/, int /*nSelection*/)
{
    return false;
}

void KxListManageWnd::ExecuteCommand(const KxString& /*command*/, const KxRect& /*anchor*/) {}

void KxListManageWnd::ShowCommandsMenu(KxRect /*anchor*/) {}

int KxListManageWnd::GetMoveTarget(int /*nIndex*/, int /*nDirection*/, int& /*nNewIndex*/)
{
    return 0;
}

int KxListManageWnd::GetDescendantCount(int /*nIndex*/)
{
    return 0;
}

int KxListManageWnd::GetParentIndex(int /*nIndex*/)
{
    return 0;
}

void KxListManageWnd::UpdateButtons() {}
