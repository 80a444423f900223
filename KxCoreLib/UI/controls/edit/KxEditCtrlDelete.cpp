/*
 * Each of these deletions ignores its direction, changes nothing and returns false.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"

bool KxEditCtrlPosition::DeleteChar(int /*nDirection*/)
{
    return false;
}

bool KxEditCtrlPosition::DeleteToken(int /*nDirection*/)
{
    return false;
}

bool KxEditCtrlSelection::DeleteChars(int /*nDirection*/)
{
    return false;
}
