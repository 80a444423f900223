#pragma once

#include "KxCoreLib/UI/controls/KxComboBoxController.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/system/KxTimer.h"

#include <optional>

// An edit control with a drop-down of choices, each a text and a value. The selection is a list of texts: of choices
// with equal texts the first one counts.
class KxComboBox : public KxEditCtrl
{
public:
    KxComboBox();
    ~KxComboBox() override;

    using KxControlWnd::Create;
    bool Create(const KxWndPtr& parent, bool bListStyle);   // the text can only be chosen, not typed
    void SetController(KxComboBoxController* pController, uint32_t nOwnership);   // flags of KxOwnedPtr

    void AddChoice(const KxString& text, const KxString& value);
    void SetChoices(const KxStringArray& texts, const KxStringArray* pValues);
    void RemoveAllChoices();
    void GetAllTexts(KxStringArray& texts);
    int GetCount();

    void SelectByText(const KxString& text, const KxStringArray* pTexts = nullptr,
                      const KxStringArray* pValues = nullptr);
    bool SetCurSel(int nIndex);
    bool SelectByValue(const KxString& value);
    bool SelectByValues(const KxStringArray& values);
    void GetSelectedTexts(KxStringArray& texts);
    KxString GetSelectionText();
    int GetCurSel();
    void GetSelectedIndices(KxArray<int>& indices);
    KxString GetCurSelValue();
    void GetSelectedValues(KxStringArray& values);
    void UpdateText();   // after the selection changed

    bool ShowDropDown(bool bShow, int nKey);

    // Under a key of the settings store, the latest entry first.
    void SaveHistory(const KxString& keyPath);
    void LoadHistory(const KxString& keyPath, const KxString* pSelect);

    void UpdateHoverFromPoint(const KxPoint& point) override;
    void OnClick(const KxPoint& point, int nButton, int nCount) override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    const char* GetClassName() override { return "KxComboBox"; }
    bool IsKindOf(const char* pClassName) override;
    void OnUninitialize() override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;
    void OnTextChanged() override;
    bool DrawFrame(CGDIBuffer* pBuffer, const KxRect& rect, KxPoint mouse) override;

    virtual bool HasFocusOrDropDown(bool bIncludeDropDown);
    bool ProcessKey(int nKey, bool bControl = false, bool bShift = false) override;
    virtual bool ToggleDropDown();
    bool OnDropDownButton() override { return ToggleDropDown(); }
    bool HasDropDownButton() override { return true; }
    void ShowContextMenu(KxPoint screen) override;
    bool GetAutoCompleteList(KxStringArray& candidates) override;

    KxString m_separator{L";"};   // joins and splits a multiple selection
    bool m_bDeleteRemovesChoice = false;
    bool m_bSelectedFirst = true;   // in the drop-down of a multiple selection

private:
    bool RunDropDown(int nKey);
    bool IsRested(double nMilliseconds);

    std::optional<KxTimer> m_closeTimer;   // once the drop-down has closed
    KxOwnedPtr<KxComboBoxController> m_pController;
    bool m_bUpdatingText = false;
    bool m_bListStyle = true;
};
