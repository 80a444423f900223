#include "KxCoreLib/UI/controls/edit/KxEditCtrlTextToken.h"

bool KxEditCtrlTextToken::IsKindOf(const char* pClassName)
{
    return KxEditCtrlToken::IsKindOf(pClassName);
}

bool KxEditCtrlTextToken::SetText(const KxString& /*text*/)
{
    return false;
}

bool KxEditCtrlTextToken::BuildPieces(KxEditCtrlLayout& /*layout*/, KxPointerArray<KxEditCtrlTextDrawPiece>& /*pieces*/,
                                      KxOwnedPtrArray<KxEditCtrlTextDrawFormat>& /*formats*/, int& /*nCounter*/)
{
    return false;
}
