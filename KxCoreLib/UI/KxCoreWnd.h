#pragma once

#include "KxCoreLib/UI/desktop/IKxDropTarget.h"
#include "KxCoreLib/system/KxHandlerScope.h"
#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxWndPtr.h"

#include <new>

// What every window rests on: its state and parent, its delete probes, clicks, the pointer that comes and goes, items
// that open when the pointer rests on them, and coordinates. Only the thread that made the window may call it, except
// for the delete probes.
class KxCoreWnd : public KxWnd
{
public:
    KxCoreWnd();
    ~KxCoreWnd() override;
    KxCoreWnd(const KxCoreWnd&) = delete;
    KxCoreWnd& operator=(const KxCoreWnd&) = delete;
    // While handlers may be at work with the window it is destroyed, and its references are empty, but its memory and
    // its members stay (see KxHandlerScope).
    static void operator delete(KxCoreWnd* pWnd, std::destroying_delete_t);

    int64_t OnTimer(uint32_t nId) override;
    int64_t OnMouseMove(const KxPoint& point) override;
    void OnMouseOver(const KxPoint& point) override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnMButtonDown(const KxPoint& point) override;
    int64_t OnMButtonUp(const KxPoint& point) override;
    int64_t OnRButtonDown(const KxPoint& point) override;
    int64_t OnRButtonUp(const KxPoint& point) override;
    void OnClickBegin(const KxPoint& point, int nButton) override;
    void OnClickCancel() override;
    void OnClick(const KxPoint& point, int nButton, int nCount) override;

    const char* GetClassName() override { return "KxCoreWnd"; }
    bool IsKindOf(const char* pClassName) override;
    KxWndState GetState() override { return m_state; }
    bool IsCreated(bool bRecursive) override;
    bool IsDestroyed(bool bIncludeDestroying) override;
    bool IsAttached() override { return m_state == KxWndState::Attached; }
    bool IsCurrentThread() override;
    bool IsCurrentProcess() override;
    void* GetInstance() override { return m_pInstance; }
    bool IsCurrentInstance() override;
    void OnInitialize() override;
    void OnUninitialize() override;
    bool IsKindOfInTree(const char* pClassName, bool bOrParents) override;
    KxString GetWindowClass() override;
    bool IsWindowVisible(bool bCheckParents, bool bCheckArea) override;
    bool IsEnabledAndVisible(uint32_t nFlags, bool bRecursive) override;
    bool IsVisibleWithArea() override;
    KxString GetWindowText() override;
    KxRect GetRectInNativeParent() override;
    KxPoint GetWindowPos() override;
    KxPoint GetOffsetInNativeParent() override;
    void ClientToScreen(KxPoint& point) override;
    void ClientToScreen(KxRect& rect) override;
    void ScreenToClient(KxPoint& point) override;
    void ScreenToClient(KxRect& rect) override;
    void ClientToParent(KxPoint& point) override;
    void ClientToParent(KxRect& rect) override;
    void ParentToClient(KxPoint& point) override;
    void ParentToClient(KxRect& rect) override;
    KxPoint PointToParent(KxPoint point) override;
    KxPoint PointFromParent(KxPoint point) override;
    KxWndPtr GetParent() override { return m_parent; }
    void SetParent(const KxWndPtr& parent) override { m_parent = parent; }
    KxWndPtr GetNativeParent(bool bIncludeSelf) override;
    bool IsParentNative() override;
    KxWndPtr GetTopLevelWindow() override;
    KxWndPtr GetOwner() override { return {}; }
    void SetFocus() override;
    bool HasFocus(bool bIncludeChildren, bool bFlag) override;
    bool IsForegroundWindow() override;
    void AddDeleteProbe(IKxWndDeleteProbe* pProbe) override;
    void RemoveDeleteProbe(IKxWndDeleteProbe* pProbe) override;
    void SetDropTarget(IKxDropTarget* pTarget, uint32_t nOwnership) override;
    IKxDropTarget* GetDropTarget() override { return m_dropTarget; }
    void SetSyncPaint(bool bSync) override;
    bool IsSyncPaint() override { return m_bSyncPaint; }
    void SetMark() override { m_bMark = true; }
    bool HitTestClient(const KxPoint& point, uint32_t nFlags) override;
    bool HitTest(const KxPoint& pointInParent, uint32_t nFlags) override;
    bool IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime) override;

    static void GetFocus(KxWndPtr& focus);
    static void SetFocusTo(KxWndPtr& previous, const KxWndPtr& target);
    static void RestoreFocus(KxWndPtr& window);   // releases the pointer

protected:
    enum TimerId : uint32_t
    {
        TIMER_LEAVE = 5000,
        TIMER_HOVER = 5003,
        TIMER_HOVER_END = 5004,
        TIMER_UPDATE = 5007
    };
    static constexpr uint32_t LEAVE_POLL_MS = 50;

    void StartHover(int64_t nItem, uint32_t nDelay);   // as if the pointer rested on the item

    KxWndPtr m_parent;
    KxWndState m_state = KxWndState::New;
    bool m_bVisible = true;
    bool m_bSyncPaint = false;
    bool m_bMark = false;
    bool m_bSingleClicks = false;   // every left click is reported as a single one

private:
    int64_t OnButtonDown(const KxPoint& point, int nButton);
    int64_t OnButtonUp(const KxPoint& point, int nButton);
    void OnLeftPress(const KxPoint& point);
    void CheckLeave();
    void OnHoverTimer();
    void CheckHoverEnd(bool bForce);
    void StopHoverTimers();
    void TellDeleteProbes();

    static constexpr KxPoint NO_POINT{-1, 1};

    const int64_t m_nBirth = KxHandlerScope::GetNow();
    bool m_bGone = false;                                     // deleted, and in memory only for handlers
    void* m_pInstance = nullptr;                              // of the application that created the window
    KxPointerArray<IKxWndDeleteProbe>* m_pProbes = nullptr;   // m_probeLock of the toolkit's state
    bool m_bInside = false;                                   // the pointer
    KxPoint m_lastMousePoint = NO_POINT;                      // in client coordinates
    int64_t m_nHoverItem = 0;                                 // the one that opened; 0: none
    int64_t m_nPendingHoverItem = 0;                          // the one that waits for its delay
    int64_t m_nHoverTime = 0;   // ms, when the pointer was last seen where it keeps the item open
    KxOwnedPtr<IKxDropTarget> m_dropTarget{nullptr, KxOwnedPtr<IKxDropTarget>::OWNED};
    int m_nClickCount = 0;
    int m_nClickButton = 0;
    KxPoint m_clickPoint{};       // of the press that began the click
    KxPoint m_lastClickPoint{};   // of the last completed click
    uint32_t m_nClickTime = 0;    // of the last completed click, as the X server counts milliseconds
};
