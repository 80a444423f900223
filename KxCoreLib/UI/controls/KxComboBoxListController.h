#pragma once

#include "KxCoreLib/UI/controls/KxComboBoxPopupMenuController.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

class KxComboBoxList;

// The choices of a combo box, which drop down as a list; with check boxes several can be selected. The selection is a
// list of texts, also of some that are no choice.
class KxComboBoxListController : public KxComboBoxPopupMenuController
{
public:
    KxComboBoxListController(KxComboBox* pOwner, bool bMultipleSelection);
    ~KxComboBoxListController() override;

    void GetSelectedTexts(KxStringArray& texts) override { texts = m_selection; }
    void GetAllTexts(KxStringArray& texts) override;
    void GetAllValues(KxStringArray& values) override;
    bool SetSelection(const KxStringArray* pSelected, const KxStringArray* pTexts,
                      const KxStringArray* pValues) override;
    bool AddChoice(const KxString& text, const KxString& value) override;
    bool ShowDropDown(int nKey, const KxRect& anchor, bool& bOwnerGone, bool bFlag) override;
    KxSize GetComboBoxSize(const KxSizeQuery& query) override;
    bool OnMouseWheel(int nDelta) override;

    KxWndPtr CreateChildWindow(const KxWndPtr& parent) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    void OnFirstPlaced() override;
    void ApplySelection() override;
    void DestroyChildWindow() override;

private:
    friend class KxComboBoxList;

    struct KxComboBoxListChoice
    {
        KxString m_text;
        KxString m_value;
    };

    void AppendRow(const KxString& text, bool bSelected);
    void FillList();
    int GetWidestText();
    void EndMenu(bool bApply);
    void PressInOwner(uint32_t nKey);
    void RemoveChoice(int nRow);

    KxComboBoxList* m_pList = nullptr;   // while it is dropped down
    bool m_bMultipleSelection;
    bool m_bChosen = false;   // a row or a key ended it, not a click elsewhere
    KxStringArray m_selection;
    KxOwnedPtrArray<KxComboBoxListChoice> m_choices;
};
