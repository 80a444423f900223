#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlEx.h"
#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

class KxSuggestion;

// The list in the popup: a header for each category, its results below it. A result's row has the result as its data
// and the index of its category in column 1.
class KxSuggestionReportCtrl : public KxReportCtrlEx
{
public:
    explicit KxSuggestionReportCtrl(KxSuggestion* pOwner);
    ~KxSuggestionReportCtrl() override;

    bool ApplyItem(KxReportCtrlItem* pRow);

    void SetFocus() override {}   // the control that owns the popup keeps the keyboard
    bool HasFocusForDrawing() override { return true; }
    bool OnContentChanged() override;
    bool ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point) override;
    bool OnItemActivate(KxReportCtrlItem* pItem, const KxPoint& point, bool bFromKeyboard) override;

private:
    KxSuggestion* m_pOwner;
};

class KxSuggestionReportCtrlHeaderItem : public KxTreeReportCtrlItem
{
public:
    KxSuggestionReportCtrlHeaderItem(KxReportCtrlData* pData, const KxString& text, bool bItalic);

    int GetHeight() override;
    int GetSpaceBelow() override;
    bool AdjustFont(KxReportCtrl* pCtrl, KxFontDescriptor& font) override;

private:
    bool m_bItalic;
};
