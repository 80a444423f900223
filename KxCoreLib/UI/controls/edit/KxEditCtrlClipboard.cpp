/*
 * Copying, cutting and pasting answer false here and touch neither clipboard nor selection. The
 * menu methods add no items and leave the chosen entry as it was passed, and the formatting
 * methods leave the mark-up alone.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

bool KxEditCtrlData::Copy()
{
    return false;
}

bool KxEditCtrlData::Cut()
{
    return false;
}

bool KxEditCtrlData::CutUnlessPassword()
{
    return false;
}

bool KxEditCtrlData::Paste()
{
    return false;
}

void KxEditCtrlData::BuildContextMenu(IKxMenu* /*pMenu*/, const KxEditCtrlPosition& /*position*/) {}

void KxEditCtrlData::TrackMenu(KxMenuManager& /*manager*/, KxPoint /*screen*/, KxMenuInfoEx& /*chosen*/) {}

bool KxEditCtrlData::ExecuteMenuCommand(const KxMenuInfoEx& /*chosen*/)
{
    return false;
}

void KxEditCtrlData::ApplyTag(const KxEditCtrlTag& /*tag*/) {}

void KxEditCtrlData::ToggleBold() {}

void KxEditCtrlData::ToggleItalic() {}

void KxEditCtrlData::ToggleUnderline() {}
