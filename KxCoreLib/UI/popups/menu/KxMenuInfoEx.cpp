#include "KxCoreLib/UI/popups/menu/KxMenuInfoEx.h"

void KxMenuInfoEx::Reset()
{
    KxMenuInfo::Reset();
}
