#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/report/listedit/KxListEditData.h"

class KxComboBox;
class KxListEditList;

// Edits a list of texts with check boxes: a field for new ones, and above it the list with its menu. Tells its parent
// of Return (1000), Escape (1001), a focus that left (1002) and changes (1003).
class KxListEditWnd : public KxControlWnd
{
public:
    // (KxListEditWnd.cpp)
    KxListEditWnd();
    ~KxListEditWnd() override;
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnSize(CLayoutHelper* pLayout) override;
    void OnInitialize() override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    void SetFocus() override;

    // 233. What the parts report
    virtual void OnComboCommit();
    virtual void OnComboCancel();
    virtual void OnFocusLeft();
    virtual void OnListCheckChanged();

    KxString GetDataString() const { return m_data.ToString(); }
    void SetDataString(const KxString& text, const KxStringArray* pChoices);
    void FillList(int nSelectValue, bool bScroll);   // -1: selects nothing
    void AddTexts(const KxString& text, bool bScroll);
    void MoveValue(int nTo, int nFrom);
    bool IsEditing();
    bool IsSuggestionShown();
    void SetReserveScrollbar(bool bReserve);   // the list keeps room for its vertical bar

    KxListEditData m_data;
    KxStringArray m_arrChoices;       // sorted
    bool m_bTextEditorOpen = false;   // the whole list is edited as text in a dialog
    bool m_bNoBackground = true;

private:
    KxTypedWndPtr<KxComboBox> m_wndCombo;
    KxTypedWndPtr<KxListEditList> m_wndList;
};
