#pragma once

#include "KxCoreLib/UI/KxControlsWnd.h"

struct KxWindowPlacement;

// A top-level popup, and the base of every dialog: finds its owner, places itself and runs modally until it is gone.
// The object outlives its window, and may be run again.
class KxPopupWnd : public KxControlsWnd
{
public:
    // What a modal run answers; other codes of EndPopup are handed through.
    enum Result : int
    {
        RESULT_NONE = -1,   // not created, closed by the window manager, or ended from outside
        RESULT_OK = 1,
        RESULT_CANCEL = 2,
    };
    enum ResizeMode : int
    {
        FIXED_SIZE,
        RESIZABLE,
        RESIZABLE_HEIGHT,
        RESIZABLE_WIDTH,
        BORDERLESS,
    };
    static constexpr uint32_t MESSAGE_END = 34970;   // wParam: the code

    KxPopupWnd();
    ~KxPopupWnd() override;

    int DoModal(const KxWndPtr& owner, KxSize size = {0, 0});   // 0 x 0: the preferred size
    int RunModal();
    void EndPopup(int nCode);
    void ClosePopup(int nCode, bool bPost);
    void RestoreOwnerAndFocus();
    void SavePlacement();
    void UpdateTitle();
    int GetResult() const { return m_nResult; }

    bool PreTranslateMessage(KxNativeEvent* pEvent) override;
    int64_t OnClose() override;
    int64_t OnTimer(uint32_t nId) override;
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    int64_t OnGetMinMaxInfo(KxMinMaxInfo* pInfo) override;
    void OnInitialize() override;
    bool CanLayout() override;
    bool SetWindowPosInternal(const KxWndPtr& insertAfter, int x, int y, int cx, int cy, uint32_t nFlags) override;
    int64_t WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;
    bool OnSetCursor(const KxWndPtr& window, int nHitTest, uint32_t nMessage) override;

    virtual bool CreatePopup(const KxWndPtr& owner, KxSize size, bool bStandalone = false, bool bPlaceNow = true);
    virtual bool LoadPlacement(KxSize& size);
    virtual bool HandlesDialogKeys() { return true; }
    virtual int GetResizeMode() { return FIXED_SIZE; }
    virtual bool HasSystemMenu() { return true; }
    virtual bool HasThinBorder() { return false; }
    virtual KxString GetTitle() { return {}; }
    virtual KxString GetPlacementName() { return {}; }   // empty: the placement is not kept
    virtual KxString GetPlacementKey() { return L"Properties"; }
    virtual bool RestoreSavedSize() { return true; }
    virtual int GetShowCommand() { return SHOW_NORMAL; }
    virtual void OnOK();
    virtual void OnCancel();

protected:
    KxRect GetOwnerRect();

private:
    KxWndPtr FindOwnerWindow(const KxWndPtr& proposed, bool bDesktopFallback = true, bool bStandalone = false);
    void CenterOnParent();
    void EnsureOnScreen(KxSize size, const KxRect& rect);
    bool ReadPlacement(KxWindowPlacement& placement);   // false also when nobody could use a window of that size

    int m_nResult = RESULT_NONE;
    bool m_bRunningModal = false;
    KxWndPtr m_disabledOwner;       // by the modal run; enabled again however the popup ends
    KxWndPtr m_wndFocusRestore;     // gets the focus back
    bool m_bCreating = false;       // no layout before the popup has its size
    bool m_bInternalMove = false;   // the limits of the resize mode do not count
};
