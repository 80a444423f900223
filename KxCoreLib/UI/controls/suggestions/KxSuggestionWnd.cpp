#include "KxCoreLib/UI/controls/suggestions/KxSuggestionWnd.h"

KxSuggestionWnd::KxSuggestionWnd(KxSuggestion* pOwner) : m_pOwner(pOwner) {}

KxSuggestionWnd::~KxSuggestionWnd() = default;

bool KxSuggestionWnd::Fill(bool& /*bAnyRows*/)
{
    return false;
}

int64_t KxSuggestionWnd::OnTimer(uint32_t nId)
{
    return KxPopupWnd::OnTimer(nId);
}

void KxSuggestionWnd::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}

const char* KxSuggestionWnd::GetClassName()
{
    return KxControlsWnd::GetClassName();
}

bool KxSuggestionWnd::IsKindOf(const char* pClassName)
{
    return KxControlsWnd::IsKindOf(pClassName);
}

void KxSuggestionWnd::OnInitialize()
{
    KxPopupWnd::OnInitialize();
}
