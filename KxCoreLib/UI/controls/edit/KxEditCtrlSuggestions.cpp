/*
 * Gives the control's data a suggestion search that does nothing.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

void KxEditCtrlData::StartSuggestionSearch() {}
