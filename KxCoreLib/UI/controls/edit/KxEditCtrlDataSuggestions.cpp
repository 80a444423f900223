#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/controls/suggestions/KxEditSuggestion.h"

void KxEditCtrlData::StartSuggestionSearch()
{
    if (!m_pSuggestion && m_bSuggestions)
        m_pSuggestion.Own(CreateSuggestion());
    if (!m_pSuggestion)
        return;
    const KxEditEntry entry(GetWnd());
    if (entry.m_before != m_textBeforeSuggestion)
    {
        // What was found is not for this entry: not what is in another folder, say.
        m_pSuggestion->StartAnew();
        m_textBeforeSuggestion = entry.m_before;
    }
    m_pSuggestion->Search(entry.m_text, GetWnd());
}
