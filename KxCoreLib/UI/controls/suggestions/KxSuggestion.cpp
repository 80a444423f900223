/*
 * Starts the searches of all categories, or of the exclusive one alone, and shows the popup. A
 * search first checks whether it is wanted, then stops what is still running, creates the popup if
 * there is none, and passes the text on. The popup is filled at once, and categories ask for a
 * refresh when their threads have ended.
 */
#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/suggestions/KxSuggestionWnd.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>

KxSuggestion::KxSuggestion() = default;

KxSuggestion::~KxSuggestion()
{
    RemoveCategories();
    if (m_pPopup)
        m_pPopup->DestroyWindow();
}

void KxSuggestion::CreateCategories()
{
    m_categories.RemoveAll();
}

KxRect KxSuggestion::GetAnchorRect()
{
    return GetWndRect(m_owner);
}

bool* KxSuggestion::GetApplyingFlag()
{
    // One flag for all suggestions: while any of them applies a result, none starts a search.
    static bool s_bApplying = false;
    return &s_bApplying;
}

int KxSuggestion::GetExclusiveCategory() const
{
    for (int n = 0; n < m_categories.GetCount(); n++)
        if (m_categories[n]->IsExclusive())
            return n;
    return -1;
}

// Creates the popup's window. The skin leaves it alone, and so does the window manager: the focus stays where it is.
static void CreatePopupWindow(KxSuggestionWnd& popup)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    const int nFlag = pSkin ? pSkin->GetFlag() : 0;
    if (pSkin)
        pSkin->SetFlag(0);
    popup.CreateEx(EX_STYLE_NO_ACTIVATE | EX_STYLE_TOOL, L"Velmora Popup Class", L"", STYLE_POPUP | STYLE_CLIP_CHILDREN,
                   {}, {}, true);
    if (pSkin)
        pSkin->SetFlag(nFlag);
}

bool KxSuggestion::Search(const KxString& text, const KxWndPtr& owner)
{
    // Not in the constructor, where the call would not reach the override of a derived class.
    if (std::exchange(m_bFirstUse, false))
        CreateCategories();
    const auto WantsEmptyText = [](KxSuggestionCategory* pCategory) { return pCategory->SearchOnEmptyText(); };
    // An empty text is searched for only if at least one category wants it.
    const bool bWanted = !*GetApplyingFlag() && !m_categories.IsEmpty() && ShouldSearch(text) &&
                         (!text.IsEmpty() || std::any_of(m_categories.begin(), m_categories.end(), WantsEmptyText));
    if (!bWanted)
        return HidePopup();

    // Must come before SetSearch, since a stop request also drops the text that a category has
    // waiting. Categories left out by an exclusive one stay stopped.
    StopCategories();
    if (!m_pPopup)
    {
        m_pPopup = std::make_unique<KxSuggestionWnd>(this);
        CreatePopupWindow(*m_pPopup);
    }
    m_searchText = text;
    m_owner = owner;
    const int nExclusive = GetExclusiveCategory();
    for (int n = 0; n < m_categories.GetCount(); n++)
        if (nExclusive == -1 || nExclusive == n)
            m_categories[n]->SetSearch(text);
    FillAndPositionWindow();
    return true;
}

void KxSuggestion::StopCategories(bool bDeleteCategories, bool bClearCache, bool bReset)
{
    const KxLogScope log(1, L"KxSuggestion::StopCategories", true);
    // All are asked to stop before the first is deleted, so that their threads wind down side by
    // side instead of being waited for one after the other.
    for (KxSuggestionCategory* pCategory : m_categories)
        pCategory->SetStopRequested(true);
    for (KxSuggestionCategory* pCategory : m_categories)
    {
        if (bClearCache)
            pCategory->ClearCache();
        if (bReset)
            pCategory->Reset();
    }
    if (bDeleteCategories)
        m_categories.RemoveAll();
}
