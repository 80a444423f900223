#include "KxCoreLib/UI/controls/suggestions/KxSuggestionCategory.h"

KxSuggestionCategory::KxSuggestionCategory(KxSuggestion* pOwner, const KxString& name) : m_pOwner(pOwner), m_name(name)
{
}

KxSuggestionCategory::~KxSuggestionCategory() = default;

bool KxSuggestionCategory::Stop(int /*nTimeout*/)
{
    return false;
}

bool KxSuggestionCategory::SetSearch(const KxString& /*text*/)
{
    return false;
}

bool KxSuggestionCategory::ApplyResult(KxSuggestionResult* /*pResult*/)
{
    return false;
}

bool KxSuggestionCategory::ClearCache()
{
    return false;
}

KxString KxSuggestionCategory::GetHeaderText(bool /*bSearching*/, int /*nCount*/, bool& /*bItalic*/)
{
    return {};
}

KxSuggestionCategory::CResults KxSuggestionCategory::LockResults(bool& /*bSearching*/)
{
    return {};
}

void KxSuggestionCategory::UnlockResults() {}

bool KxSuggestionCategory::Run()
{
    return false;
}

int KxSuggestionCategory::OnMessage(uint32_t /*nMessage*/, int64_t /*nParameter*/)
{
    return 0;
}

float KxSuggestionCategory::ScoreText(const KxString& /*text*/, bool /*bFlag*/)
{
    return 0;
}

void KxSuggestionCategory::AddResult(const KxString& /*text*/, bool /*bFlag*/, KxUniqueList<int64_t, int64_t>& /*seen*/,
                                     int /*nValue*/)
{
}

void KxSuggestionCategory::StoreInCache() {}
