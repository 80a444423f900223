#pragma once

#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/popups/KxPopupWnd.h"
#include "KxCoreLib/text/KxMap.h"

// A window that a popup shows in place of its buttons.
using KxPopupBottomButtonsWnd = KxWnd;

// A dialog with a row of buttons at the bottom: OK and Cancel, and Apply, Help and one at the left on request.
class KxOkCancelPopupWnd : public KxPopupWnd
{
public:
    enum ButtonId : int
    {
        OK = 1,
        CANCEL = 2,
        HELP = 9,
        LEFT = 100,
        APPLY = 101,
    };
    static constexpr uint32_t MESSAGE_OK = 34971;
    static constexpr uint32_t MESSAGE_CANCEL = 34972;

    KxOkCancelPopupWnd();
    ~KxOkCancelPopupWnd() override;

    void SetButtonCaption(int nId, const KxString& text);
    void UpdateButtonCaptions();
    void TriggerOK(bool bPost);
    void TriggerCancel(bool bPost);
    // The window goes back to its old parent when another one, or none, takes its place.
    void SetBottomButtonsWnd(const KxTypedWndPtr<KxPopupBottomButtonsWnd>& window, bool bRelayout);

    int64_t OnClose() override;
    void OnSize(CLayoutHelper* pLayout) override;
    const char* GetClassName() override { return "KxOkCancelPopupWnd"; }
    bool IsKindOf(const char* pClassName) override;
    void OnInitialize() override;
    KxSize CalcWindowSize(KxSize& size, bool bAddMargin = true, bool bScaleInput = false) override;
    int64_t WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;
    void OnOK() override;
    void OnCancel() override;

    virtual void LayoutButtons(CLayoutHelper* pRow, KxSize buttonSize);
    virtual void OnLayoutBottomButtonsWnd() {}
    virtual void OnLayoutButtonsDone(CLayoutHelper* /*pRow*/, KxSize /*buttonSize*/) {}
    virtual bool HasOKButton() { return !m_bNoOK; }
    virtual bool HasCancelButton() { return !m_bDoneMode; }
    virtual bool HasApplyButton() { return false; }
    virtual bool HasHelpButton() { return false; }
    virtual bool HasLeftButton() { return false; }
    virtual bool HasSeparator() { return true; }
    virtual void DoApply() {}
    virtual void DoHelp() {}
    virtual void DoLeftButton() {}
    virtual void OnOKButton() { OnOK(); }
    virtual void OnCancelButton() { OnCancel(); }
    virtual void OnApplyButton() { DoApply(); }
    virtual void OnHelpButton() { DoHelp(); }
    virtual void OnLeftButton() { DoLeftButton(); }

protected:
    KxTypedWndPtr<KxStatic> m_wndSeparator;
    KxTypedWndPtr<KxButton> m_btnOK;
    KxTypedWndPtr<KxButton> m_btnCancel;
    KxTypedWndPtr<KxButton> m_btnApply;
    KxTypedWndPtr<KxButton> m_btnHelp;
    KxTypedWndPtr<KxButton> m_btnLeft;
    bool m_bDoneMode = false;   // "Done" in place of OK and Cancel
    bool m_bNoOK = false;

private:
    KxTypedWndPtr<KxPopupBottomButtonsWnd> m_wndBottomButtons;
    KxWndPtr m_wndBottomButtonsParent;                          // the one it had before
    KxMap<int, int, KxString, const KxString&> m_mapCaptions;   // in place of the usual ones, by button
};
