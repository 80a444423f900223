#include "KxCoreLib/UI/report/KxListManageWnd.h"

KxListManageWnd::KxListManageWnd() = default;

KxListManageWnd::~KxListManageWnd() = default;

void KxListManageWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
}

void KxListManageWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
}

void KxListManageWnd::EnableWindow(bool bEnable)
{
    KxControlWnd::EnableWindow(bEnable);
}

void KxListManageWnd::OnButtonClick(KxCallbackParams& /*params*/) {}

void KxListManageWnd::OnCommandsButtonClick() {}

void KxListManageWnd::OnItemActivated() {}

bool KxListManageWnd::Create(const KxWndPtr& /*parent*/, IListManageOwner* /*pOwner*/)
{
    return false;
}

void KxListManageWnd::SetButtons(bool /*bAdd*/, bool /*bEdit*/, bool /*bRemove*/, bool /*bPreset*/, bool /*bMoveUp*/,
                                 bool /*bMoveDown*/, bool /*bRemoveAll*/)
{
}

void KxListManageWnd::AddButton(const KxString& /*text*/, bool /*bTopGroup*/, bool /*bInColumn*/, bool /*bInMenu*/) {}

int KxListManageWnd::GetButtonColumnHeight()
{
    return 0;
}

int KxListManageWnd::GetSelectedIndex()
{
    return 0;
}

void KxListManageWnd::SelectIndex(int /*nIndex*/) {}

void KxListManageWnd::CheckAllItems(bool /*bCheck*/) {}

KxListManageList* KxListManageWnd::GetList() const
{
    return nullptr;
}
