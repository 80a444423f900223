#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"

void KxEditCtrlPosition::Reset() {}

bool KxEditCtrlPosition::IsValid() const
{
    return false;
}

void KxEditCtrlPosition::Validate() {}

KxEditCtrlToken* KxEditCtrlPosition::GetToken() const
{
    return nullptr;
}

KxString KxEditCtrlPosition::GetTokenText() const
{
    return {};
}

int KxEditCtrlPosition::GetTokenLength() const
{
    return 0;
}

void KxEditCtrlPosition::SetTokenText(const KxString& /*text*/) {}

bool KxEditCtrlPosition::IsAtStart() const
{
    return false;
}

bool KxEditCtrlPosition::IsAtTokenEnd() const
{
    return false;
}

bool KxEditCtrlPosition::IsAtEnd() const
{
    return false;
}

int KxEditCtrlPosition::Compare(const KxEditCtrlPosition& /*other*/) const
{
    return 0;
}

void KxEditCtrlSelection::Reset() {}

void KxEditCtrlSelection::Validate() {}

bool KxEditCtrlSelection::HasSelection(bool* /*pAll*/) const
{
    return false;
}
