#include "KxCoreLib/UI/report/listedit/KxListEditDataMerger.h"

void KxListEditDataMerger::Reset() {}

int KxListEditDataMerger::AddList(const KxStringArray& /*list*/)
{
    return 0;
}

void KxListEditDataMerger::Finish() {}
