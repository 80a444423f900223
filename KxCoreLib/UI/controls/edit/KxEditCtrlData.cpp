#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

KxEditCtrlData::KxEditCtrlData() : m_layout(this), m_selection(this) {}

void KxEditCtrlData::OnSpellCheckerChanged() {}

KxEditCtrlData::~KxEditCtrlData() = default;

KxString KxEditCtrlData::GetText(bool /*bSelectionOnly*/, int /*nFormat*/)
{
    return {};
}

bool KxEditCtrlData::SetText(const KxString& /*text*/, int /*nNotifyMode*/, bool /*bRaw*/)
{
    return false;
}

bool KxEditCtrlData::IsEnabled()
{
    return false;
}

void KxEditCtrlData::ShowContextMenu(KxPoint /*screen*/) {}

bool KxEditCtrlData::OnEnter()
{
    return false;
}

bool KxEditCtrlData::OnLinkClick(KxPoint /*point*/, int /*nReserved*/, KxEditCtrlTagStack& /*tags*/)
{
    return false;
}

bool KxEditCtrlData::ProcessKey(int /*nKey*/, bool /*bControl*/, bool /*bShift*/)
{
    return false;
}

KxEditCtrlToken* KxEditCtrlData::CreateTextToken(const KxString& /*text*/)
{
    return nullptr;
}

KxEditCtrlToken* KxEditCtrlData::GetToken(int /*nIndex*/) const
{
    return nullptr;
}

bool KxEditCtrlData::RemoveToken(int /*nIndex*/)
{
    return false;
}

bool KxEditCtrlData::IsEmpty() const
{
    return false;
}

int KxEditCtrlData::GetFontHeight()
{
    return 0;
}

void KxEditCtrlData::EnableSpellCheck(bool /*bEnable*/) {}
