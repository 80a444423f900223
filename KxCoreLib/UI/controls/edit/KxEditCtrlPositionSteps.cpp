#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"

bool KxEditCtrlPosition::Step(int /*nDirection*/, unsigned /*nFlags*/)
{
    return false;
}

bool KxEditCtrlPosition::StepToken(int /*nDirection*/)
{
    return false;
}

void KxEditCtrlPosition::MoveToStart(int /*nUnit*/) {}

void KxEditCtrlPosition::MoveToEnd(int /*nUnit*/) {}

bool KxEditCtrlPosition::SetFromPoint(KxPoint /*point*/, bool /*bAddScroll*/, bool /*bClamp*/, bool /*bAllPieces*/)
{
    return false;
}
