#pragma once

#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/popups/KxOkCancelPopupWnd.h"

// A resizable dialog that shows one text, for editing or for reading.
class KxTextPopupWnd : public KxOkCancelPopupWnd
{
public:
    enum TextMode : int
    {
        EDIT,
        READ,
    };

    KxTextPopupWnd();
    ~KxTextPopupWnd() override;

    int DoModal(const KxString& text, int nMode, const KxString& title, KxSize clientSize);
    const KxString& GetText() const { return m_strText; }   // after OK, as the user left it

    void OnSize(CLayoutHelper* pLayout) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    void OnInitialize() override;
    int GetResizeMode() override { return RESIZABLE; }
    KxString GetTitle() override { return m_strTitle; }
    void OnOK() override;

private:
    KxTypedWndPtr<KxEditCtrl> m_editText;
    int m_nTextMode = EDIT;
    KxString m_strText;
    KxString m_strTitle;
    KxSize m_szClient{0, 0};
};
