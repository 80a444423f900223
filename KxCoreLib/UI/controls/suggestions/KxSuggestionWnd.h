#pragma once

#include "KxCoreLib/UI/controls/suggestions/KxSuggestionReportCtrl.h"
#include "KxCoreLib/UI/controls/suggestions/KxSuggestionResult.h"
#include "KxCoreLib/UI/popups/KxPopupWnd.h"

// The popup below a control that lists suggestions. Its owner deletes it, also from within its own handlers.
class KxSuggestionWnd : public KxPopupWnd
{
public:
    explicit KxSuggestionWnd(KxSuggestion* pOwner);
    ~KxSuggestionWnd() override;

    bool Fill(bool& bAnyRows);
    const KxTypedWndPtr<KxSuggestionReportCtrl>& GetList() const { return m_list; }
    void StartRefreshTimer();   // which fills it anew
    bool IsSearching() const { return m_bSearching; }

    int64_t OnTimer(uint32_t nId) override;
    void OnSize(CLayoutHelper* pLayout) override;
    const char* GetClassName() override;
    bool IsKindOf(const char* pClassName) override;
    void OnInitialize() override;
    int GetResizeMode() override { return BORDERLESS; }

private:
    KxReportCtrlItem* AddHeader(const KxString& text, bool bItalic);
    void AddResult(KxReportCtrlItem* pParent, KxSuggestionResult* pResult, int nCategory);
    void AddTopResults(KxReportCtrlItem* pParent, const KxSuggestionResultArray& results, int nCategory);
    bool AddCategory(int nIndex, bool& bSearching, bool& bHeader);

    KxSuggestion* m_pOwner;
    KxTypedWndPtr<KxSuggestionReportCtrl> m_list;
    KxString m_filledText;       // that the rows were searched for
    bool m_bSearching = false;   // while it was filled: rows may answer an earlier text
    // The rows point into these.
    KxOwnedPtrArray<CReferenceCountedObjectSmartPtr<KxSuggestionResultArray>, false> m_held;
};
