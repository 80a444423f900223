#pragma once

#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/controls/IUniversalEditNotification.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <memory>

class KxCheckbox;
class KxComboBox;
class KxComboBoxListController;
class KxEditCtrl;
class KxListEditWnd;

// Edits one value in place, for example over a cell: hosts the control that fits its kind, takes the value as text and
// gives it back as text.
class CUniversalEditCtrl : public KxControlsWnd
{
public:
    enum Kind : int
    {
        EDIT,
        MULTI_LINE_EDIT,
        COMBO_BOX,
        LIST_EDITOR,
        DROP_DOWN_LIST,
        CHECK_LIST,
        CHOICE_LIST,
        CHECK_BOX,
    };
    enum EndReason : int
    {
        NOT_ENDED,
        CANCELLED,
        ACCEPTED,
    };

    CUniversalEditCtrl(bool bReadOnly = false, bool bInPlace = true);
    ~CUniversalEditCtrl() override;

    bool CreateEditor(int nKind, const KxWndPtr& parent);
    // The existing control has been created already. The editor owns it from now on and leaves its options alone:
    // within a dialog it needs m_bEnterWanted.
    bool CreateEditCtrl(const KxWndPtr& parent, bool bMultiLine = false, KxEditCtrl* pExisting = nullptr,
                        bool bPassword = false, bool bValidate = false);
    bool CreateComboBox(const KxWndPtr& parent, bool bListStyle);
    bool CreateListComboBox(const KxWndPtr& parent, bool bMultipleSelection);
    bool CreateListEditor(const KxWndPtr& parent);
    bool CreateCheckBox(const KxWndPtr& parent);

    bool SetValue(const KxString& value, const KxStringArray* pChoices);
    bool SetValues(const KxStringArray& values, const KxStringArray* pChoices);
    KxString GetValue();
    bool GetValues(KxStringArray& values);
    void CloseDropDown();   // what is chosen in it becomes the value
    bool ShowEditor(const KxRect& rect, bool bGrowToPreferred, bool bFocus);
    void SetSeparator(const KxString& separator);
    void SetSelectedFirst(bool bSelectedFirst);
    void AddDropDownCallback(KxCallbackWnd* pTarget, const KxCallbackHandler& handler);
    int GetEndReason() const { return m_nEndReason; }
    void SetNotification(IUniversalEditNotification* pNotification) { m_pNotification = pNotification; }

    bool PreTranslateMessage(KxNativeEvent* pEvent) override;
    void OnSize(CLayoutHelper* pLayout) override;
    void OnSetFocus(const KxWndPtr& previous) override;
    void OnUninitialize() override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    void SetFocus() override;

    virtual void OnEditTextChanged();
    virtual void OnEditFocusLost();
    virtual void OnComboTextChanged();
    virtual void OnCheckClicked();
    virtual void OnDropDownOpened();
    virtual void OnAccept();
    virtual void OnCancel();
    virtual void OnControlFocusLost();
    virtual void OnListChanged();

private:
    bool CreateEditorWindow(int nKind, const KxWndPtr& parent);
    bool HostComboBox(bool bListStyle, bool bMultipleSelection);
    KxWnd* GetHosted() const;
    bool Tell(int nCode, int nKey = 0);   // which may delete the editor
    bool IsOpenInside() const;            // a list or popup of the hosted control, which needs the keys

    bool m_bMovingFocus = false;   // the editor itself does it
    const bool m_bReadOnly;
    const bool m_bInPlace;
    IUniversalEditNotification* m_pNotification = nullptr;
    KxString m_separator{L";"};
    int m_nKind = EDIT;
    int m_nEndReason = NOT_ENDED;
    bool m_bDropDownOnShow = false;
    KxTypedWndPtr<KxEditCtrl> m_edit;
    KxTypedWndPtr<KxCheckbox> m_checkbox;
    KxTypedWndPtr<KxListEditWnd> m_listEditor;
    KxTypedWndPtr<KxComboBox> m_combo;
    std::unique_ptr<KxComboBoxListController> m_pComboController;   // outlives the combo box
};
