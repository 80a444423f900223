#pragma once

#include "KxCoreLib/UI/report/KxTooltipReportCtrl.h"

class KxInPlaceFindToolbarWnd;

enum class KxFindDirection
{
    TextChanged,   // the current item may still match
    Next,
    Previous,
    All,
};

// A report control that the user can search with a bar at its lower edge. What matches is selected.
class KxInPlaceFindReportCtrl : public KxTooltipReportCtrl
{
public:
    // (KxInPlaceFindReportCtrl.cpp)
    KxInPlaceFindReportCtrl();
    ~KxInPlaceFindReportCtrl() override;

    bool ProcessKey(uint32_t nKey, bool bFromChar) override;   // F3 finds the next, with Shift the previous one

    // 298
    bool AdjustReportRect(CLayoutHelper& layout) override;   // places the bar
    virtual bool GetFindWords(const KxString& text, KxStringArray& words);
    virtual bool ItemMatchesFindText(KxReportCtrlItem* pItem, const KxString& text);
    virtual bool OnFindDone();

    bool ShowFindBar(bool bShow);   // a bar that is there already finds the next match instead
    int Find(KxFindDirection direction);
    bool IsFindBarShown() const { return m_bFindBar; }
    const KxStringArray& GetFoundWords() const { return m_findWords; }
    const KxString& GetFindText() const { return m_findText; }
    void SetFindText(const KxString& text) { m_findText = text; }

private:
    void CollectRowsOnDemand(KxFindDirection direction, KxPointerArray<KxReportCtrlItem>& matches, bool& bWrapped);
    void CollectMatches(KxFindDirection direction, KxPointerArray<KxReportCtrlItem>& matches, bool& bWrapped);
    KxReportCtrlItem* GetNextFindItem(KxReportCtrlItem* pItem, KxFindDirection direction, bool& bWrapped);
    void ShowMatch(KxReportCtrlItem* pMatch);
    static KxString GetFindStatus(KxFindDirection direction, int nMatches, bool bWrapped);

    bool m_bFindBar = false;
    KxString m_findText;
    KxTypedWndPtr<KxInPlaceFindToolbarWnd> m_findBar;
    KxString m_searchedText;     // by the last search
    KxStringArray m_findWords;   // in it; lists mark them while the bar is shown
};
