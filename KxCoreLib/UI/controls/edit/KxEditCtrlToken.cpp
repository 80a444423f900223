#include "KxCoreLib/UI/controls/edit/KxEditCtrlToken.h"

bool KxEditCtrlToken::IsKindOf(const char* /*pClassName*/)
{
    return false;
}
