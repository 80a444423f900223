#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"

bool KxSuggestion::HidePopup()
{
    return false;
}

void KxSuggestion::FillAndPositionWindow() {}

bool KxSuggestion::AutoHideCheck()
{
    return false;
}

bool KxSuggestion::OnFocusChange()
{
    return false;
}

bool KxSuggestion::IsPopupVisible()
{
    return false;
}

bool KxSuggestion::PopupContainsFocus()
{
    return false;
}

bool KxSuggestion::HasSelectedRow()
{
    return false;
}

bool KxSuggestion::WantsKey(int /*nKey*/)
{
    return false;
}

bool KxSuggestion::ProcessKey(int /*nKey*/)
{
    return false;
}

bool KxSuggestion::ApplySelection(bool /*bHideWhenNone*/)
{
    return false;
}

bool KxSuggestion::RequestRefresh()
{
    return false;
}
