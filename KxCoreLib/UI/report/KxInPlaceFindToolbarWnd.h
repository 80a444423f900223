#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"

class KxButton;
class KxEditCtrl;
class KxInPlaceFindReportCtrl;
class KxStatic;

// The bar below a list in which the user types what to find.
class KxInPlaceFindToolbarWnd : public KxControlWnd
{
public:
    explicit KxInPlaceFindToolbarWnd(KxInPlaceFindReportCtrl* pOwner);

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnSize(CLayoutHelper* pLayout) override;
    void OnInitialize() override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;

    virtual void OnCloseClick();
    virtual void OnFindNextClick();
    virtual void OnFindPreviousClick();
    virtual void OnFindAllClick();
    virtual void OnFindTextChange();

    // Keys that mean the bar, wherever in it the focus is. Return does so in the field only: buttons have their own
    // use.
    bool WantsKey(uint32_t nKey, bool bInField) const;
    void ProcessKey(uint32_t nKey);
    void OnFocusMoved();   // to or from a control of the bar: the selection of the list looks different then

    void SetStatusText(const KxString& text);
    void FocusFindEdit();

private:
    int GetRowHeight();
    int GetEditLabelWidth();
    int GetSearchButtonsWidth();
    bool NeedsTwoRows(int nWidth);

    KxInPlaceFindReportCtrl* m_pOwner;   // which made this
    KxTypedWndPtr<KxButton> m_closeButton;
    KxTypedWndPtr<KxEditCtrl> m_findEdit;
    KxTypedWndPtr<KxButton> m_nextButton;
    KxTypedWndPtr<KxButton> m_previousButton;
    KxTypedWndPtr<KxButton> m_allButton;
    KxTypedWndPtr<KxStatic> m_statusText;
};
