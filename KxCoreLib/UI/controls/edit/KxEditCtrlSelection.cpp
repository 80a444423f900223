#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"

bool KxEditCtrlSelection::Step(int /*nDelta*/, int /*nWhich*/, bool /*bScroll*/, unsigned /*nFlags*/)
{
    return false;
}

bool KxEditCtrlSelection::StepBy(int /*nCount*/, int /*nWhich*/, unsigned /*nFlags*/)
{
    return false;
}

void KxEditCtrlSelection::SetPosition(const KxEditCtrlPosition& /*position*/, int /*nWhich*/) {}

bool KxEditCtrlSelection::SetFromPoint(KxPoint /*point*/, bool /*bAddScroll*/, int /*nWhich*/, bool /*bAllPieces*/)
{
    return false;
}

void KxEditCtrlSelection::MoveToStart(int /*nUnit*/, int /*nWhich*/) {}

void KxEditCtrlSelection::MoveToEnd(int /*nUnit*/, int /*nWhich*/) {}
