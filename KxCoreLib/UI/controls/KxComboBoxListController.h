#pragma once

#include "KxCoreLib/UI/controls/KxComboBoxPopupMenuController.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

class KxComboBoxList;

// The controller that every combo box starts with: keeps the choices and shows them in a list.
class KxComboBoxListController : public KxComboBoxPopupMenuController
{
public:
    KxComboBoxListController(KxComboBox* pOwner, bool bMultipleSelection);
    ~KxComboBoxListController() override;

    void GetSelectedTexts(KxStringArray& texts) override;
    void GetAllTexts(KxStringArray& texts) override;
    void GetAllValues(KxStringArray& values) override;
    bool SetSelection(const KxStringArray* pSelected, const KxStringArray* pTexts,
                      const KxStringArray* pValues) override;
    bool AddChoice(const KxString& text, const KxString& value) override;
    KxSize GetComboBoxSize(const KxSizeQuery& query) override;
    bool OnMouseWheel(int nDelta) override;

    KxWndPtr CreateChildWindow(const KxWndPtr& parent) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    void OnFirstPlaced() override;
    void ApplySelection() override;
    void DestroyChildWindow() override;

    bool IsMultipleSelection() const { return m_bMultipleSelection; }

private:
    struct KxComboBoxListChoice
    {
        KxString m_text;
        KxString m_value;
    };

    KxComboBoxList* m_pList = nullptr;   // owned, while the drop-down is open
    bool m_bMultipleSelection;
    KxStringArray m_selection;
    KxOwnedPtrArray<KxComboBoxListChoice> m_choices;
};
