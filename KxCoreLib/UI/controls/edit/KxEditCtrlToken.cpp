/*
 * Compares class names by their characters, not by their addresses.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlToken.h"

#include <string_view>

bool KxEditCtrlToken::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxEditCtrlToken");
}
