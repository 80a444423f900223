#pragma once

#include "KxCoreLib/UI/KxCallbackWnd.h"
#include "interfaces/IKxCmdTargetEvents.h"

#include <atomic>
#include <optional>

struct KxWindowPlacement;

// A window of its own on the screen: turns the toolkit's operations into X calls and requests to the window manager. On
// its own it wraps an X window that the toolkit did not make; a wrapper never destroys that.
class KxBasicWnd : public KxCallbackWnd, public IKxCmdTargetEvents
{
public:
    explicit KxBasicWnd(unsigned long nWindow);
    ~KxBasicWnd() override;

    void OnSizeMessage(uint32_t nType, int nWidth, int nHeight) override;
    KxWindowEventMasks GetWindowAttributes(unsigned long nWindow) override;
    void SetWindowEventMask(unsigned long nWindow, const KxWindowEventMasks& masks) override;
    int64_t OnUserMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;

    const char* GetClassName() override { return "KxBasicWnd"; }
    bool IsKindOf(const char* pClassName) override;
    unsigned long GetHandle() override { return m_nWindow; }
    bool IsWindow() override { return GetHandle() != 0; }
    bool IsNativeWindow() override { return true; }
    uint64_t GetThreadId() override { return m_nThreadId; }
    int GetProcessId() override { return m_nProcessId; }
    bool Close() override;
    bool DestroyWindow() override;
    KxString GetWindowClass() override;
    bool IsZoomed() override;
    bool IsIconic() override;
    void EnableWindow(bool bEnable) override;
    bool IsWindowEnabled(bool bCheckParents) override;
    bool ShowWindow(int nCommand) override;
    bool IsTopLevel() override { return !m_bHasParent; }
    bool IsChild() override { return m_bHasParent; }
    KxString GetWindowText() override;
    void SetWindowText(const KxString& text) override;
    void SetSticky(bool bSticky) override;
    bool IsLayoutPending() override { return true; }
    bool SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& insertAfter) override;
    uint32_t GetStyle() override { return 0; }
    uint32_t GetExStyle() override;
    bool ModifyStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags) override;
    bool ModifyExStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags) override;
    int64_t SendMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;
    bool PostMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;
    KxRect GetWindowRect() override;
    KxRect GetClientRect() override;
    KxRect GetRectInParent() override;
    KxPoint GetWindowPos() override;
    KxRect GetNonClientBorders() override;
    void InvalidateRect(bool bUpdate, const KxRect* pRect, bool bNow) override;
    void UpdateWindow() override;
    KxWndPtr GetParent() override;
    void SetParent(const KxWndPtr& parent) override;
    void ResetParent() override;
    bool IsParentOf(const KxWndPtr& window) override;
    KxWndPtr GetOwner() override;
    bool HasCapture() override;
    void SetCapture() override;
    void ReleaseCapture() override {}
    void BringToFront(bool bMapAndRaise, int nReason) override;
    bool SetTimer(uint32_t nId, uint32_t nMilliseconds) override;
    bool KillTimer(uint32_t nId) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;
    bool IsTabStop() override;

    // 221
    virtual void SetHandle(unsigned long nWindow);
    virtual void SetIconName(const KxString& text);
    virtual void CollectChildWindows(unsigned long nWindow, KxNumberArray<unsigned long>& windows);
    virtual void OnFirstShow() {}
    virtual IKxFont* GetFont() { return nullptr; }   // which stays the window's
    virtual void SetFont(IKxFont* /*pFont*/, bool /*bRedraw*/) {}
    void OnCmdTargetTimer(uint32_t nId) override;
    // The one place where place, size, stacking and full screen change. False when called from within itself.
    virtual bool SetWindowPosInternal(const KxWndPtr& insertAfter, int x, int y, int cx, int cy, uint32_t nFlags);

    static KxWndPtr GetDesktopWindow();
    static KxWndPtr GetNullWindow() { return {}; }
    void CenterWindow(const KxWndPtr& anchor);
    bool GetWindowPlacement(KxWindowPlacement* pPlacement);
    bool SetWindowPlacement(KxWindowPlacement* pPlacement);
    bool Maximize();
    bool Minimize();
    bool Restore();
    void ApplySkipTaskbar();
    void GetNetWmState(KxNumberArray<unsigned long>& atoms);
    KxRect GetVisibleRect();
    void SetRedraw(bool bRedraw);

protected:
    void ReadState();
    void SetDecorated(bool bDecorated);
    void LimitSize(KxSize minimum, KxSize maximum);   // that the user can give the window; -1: no limit
    // One or two states that the window manager keeps, by their atoms' names.
    bool AskForState(bool bAdd, const char* pFirst, const char* pSecond = nullptr);
    // Whether SendMessage on this thread handed over this pointer. Messages from outside can name any address.
    static bool IsSentPointer(uint64_t wParam);

    uint64_t m_nThreadId = 0;   // that created the window
    int m_nProcessId = 0;
    bool m_bHasParent = false;            // lives inside another window
    std::atomic<bool> m_bInput = false;   // a window of our own asks for what the user does
    KxRect m_pendingRect{};               // still to be painted

private:
    bool ModifyStyleInternal(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags);
    void Withdraw();
    void MapAndFocus(bool bTakeFocus);
    void SetSizeHints(KxPoint position);
    void Configure(const KxRect& pixels, uint32_t nFlags, bool& bGeometry);
    void InvalidateWorker(bool bUpdate, const KxRect* pRect, bool bNow);
    void SendExpose(const KxRect& rect);
    void PaintNow(const KxRect& rect);
    void ForgetSize() { m_size = KxSize{-1, -1}; }

    unsigned long m_nWindow = 0;
    KxSize m_lastSize{};                          // that the window was told
    std::atomic<KxSize> m_size{KxSize{-1, -1}};   // in pixels, as the X server said; -1: ask it
    bool m_bShownOnce = false;
    bool m_bSkipTaskbar = false;
    bool m_bFullScreen = false;
    bool m_bInSetWindowPos = false;
    bool m_bPainting = false;              // what is invalidated meanwhile is part of this paint
    std::optional<KxPoint> m_placeToMap;   // in pixels, of a window that does not show yet
    KxWndPtr m_savedParent;                // while a child window is made top-level
};
