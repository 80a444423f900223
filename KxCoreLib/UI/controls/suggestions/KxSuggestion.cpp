#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"

KxSuggestion::KxSuggestion() = default;

KxSuggestion::~KxSuggestion() = default;

void KxSuggestion::CreateCategories() {}

KxRect KxSuggestion::GetAnchorRect()
{
    return {};
}

bool KxSuggestion::Search(const KxString& /*text*/, const KxWndPtr& /*owner*/)
{
    return false;
}

void KxSuggestion::StopCategories(bool /*bDeleteCategories*/, bool /*bClearCache*/, bool /*bReset*/) {}

int KxSuggestion::GetExclusiveCategory() const
{
    return 0;
}

bool* KxSuggestion::GetApplyingFlag()
{
    static bool s_bApplying = false;
    return &s_bApplying;
}
