#include "KxCoreLib/UI/popups/CTransparentWindowHostWnd.h"

CTransparentWindowHostWnd::CTransparentWindowHostWnd() = default;

CTransparentWindowHostWnd::~CTransparentWindowHostWnd() = default;

bool CTransparentWindowHostWnd::HostWindow(const KxWndPtr& /*window*/, const KxWndPtr& /*owner*/,
                                           const KxString& /*windowClass*/)
{
    return false;
}

bool CTransparentWindowHostWnd::UnhostWindow(const KxWndPtr& /*newParent*/)
{
    return false;
}

void CTransparentWindowHostWnd::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}
