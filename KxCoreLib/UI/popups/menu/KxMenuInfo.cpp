#include "KxCoreLib/UI/popups/menu/KxMenuInfo.h"

void KxMenuInfo::Reset() {}

void KxMenuInfo::CopyFrom(const KxMenuInfo& /*other*/) {}
