#pragma once

#include "KxCoreLib/UI/controls/suggestions/KxSuggestionCategory.h"
#include "interfaces/KxWndPtr.h"

#include <memory>

class KxSuggestionWnd;

// Offers texts below a control while the user types: searches its categories and shows their results in a popup. The
// control owns it, keeps the keyboard and hands it the keys.
class KxSuggestion
{
public:
    KxSuggestion();
    virtual ~KxSuggestion();
    KxSuggestion(const KxSuggestion&) = delete;
    KxSuggestion& operator=(const KxSuggestion&) = delete;

    virtual void CreateCategories();   // once, before the first search
    virtual bool SelectFirstRow() { return false; }
    virtual KxRect GetAnchorRect();   // on the screen
    virtual bool ShouldSearch(const KxString& /*text*/) { return true; }

    bool Search(const KxString& text, const KxWndPtr& owner);
    // Only deleting waits for them.
    void StopCategories(bool bDeleteCategories = false, bool bClearCache = false, bool bReset = false);
    void StartAnew() { StopCategories(false, true, true); }   // the next search finds everything again
    void RemoveCategories() { StopCategories(true, true, true); }
    const KxString& GetSearchText() const { return m_searchText; }
    int GetExclusiveCategory() const;   // -1: none
    static bool* GetApplyingFlag();     // set while a result is applied

    // The popup (KxSuggestionPopup.cpp)
    bool HidePopup();
    void FillAndPositionWindow();
    void PositionWindow();   // as large as its list
    void FollowOwner();      // when it was moved
    bool AutoHideCheck();
    bool OnFocusChange();
    bool IsPopupVisible();
    bool PopupContainsFocus();
    bool HasSelectedRow();
    bool WantsKey(int nKey);
    bool ProcessKey(int nKey);
    bool ApplySelection(bool bHideWhenNone);
    bool RequestRefresh();

    KxOwnedPtrArray<KxSuggestionCategory, false> m_categories;

protected:
    std::unique_ptr<KxSuggestionWnd> m_pPopup;
    KxWndPtr m_owner;
    KxString m_searchText;

private:
    bool MoveByKey(int nKey);

    bool m_bFirstUse = true;
    KxRect m_anchor{};       // where the owner was when the popup was placed, on the screen
    KxRect m_keepRect{};     // the pointer may be here, on the screen
    KxPoint m_placement{};   // where the pointer was when the popup was placed
};
