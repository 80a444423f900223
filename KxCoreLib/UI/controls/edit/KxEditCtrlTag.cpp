#include "KxCoreLib/UI/controls/edit/KxEditCtrlTag.h"

bool KxEditCtrlTag::Parse(const KxString& /*text*/, int& /*nPosition*/)
{
    return false;
}

void KxEditCtrlTag::AddAttribute(const KxString& /*name*/, const KxString& /*value*/) {}

KxString KxEditCtrlTag::GetAttribute(const KxString& /*name*/) const
{
    return {};
}

KxString KxEditCtrlTag::GetOpenText() const
{
    return {};
}

KxString KxEditCtrlTag::GetCloseText() const
{
    return {};
}

KxString KxEditCtrlTag::Wrap(const KxString& /*text*/) const
{
    return {};
}

int KxEditCtrlTagStack::FindOpenTag(const KxString& /*name*/) const
{
    return 0;
}

bool KxEditCtrlTagStack::CloseTag(const KxString& /*name*/, bool /*bKeep*/)
{
    return false;
}
