#include "KxCoreLib/UI/controls/suggestions/KxSuggestionResult.h"

int KxSuggestionResultArray::Compare(KxSuggestionResult* const* /*a*/, KxSuggestionResult* const* /*b*/)
{
    return 0;
}

void KxSuggestionResultArray::GetTopResults(int (&/*indexes*/)[3]) const {}

void KxSuggestionResultArray::Sort() {}
