/*
 * Gives the control's data undo calls that do nothing.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

void KxEditCtrlData::SaveState() {}

void KxEditCtrlData::ClearUndo() {}
