#include "KxCoreLib/UI/report/listedit/KxListEditList.h"

void KxListEditList::RunContextMenu(const KxPoint& /*screen*/) {}
