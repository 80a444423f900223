/*
 * Supplies a concrete window for tests in which most methods do nothing or return a fixed answer.
 * What varies sits in three public fields, which tests set directly: the X window id, whether the
 * window exists, and its parent. The one part with behaviour of its own is the list of delete
 * probes, which is told when the object is destroyed. A test derives from the class and overrides
 * the callbacks that it wants to watch.
 */
#pragma once

#include "interfaces/KxWndPtr.h"

#include <algorithm>
#include <pthread.h>
#include <string>
#include <unistd.h>
#include <vector>

// A string is one pointer to its text; nobody asks these windows for one.
class KxString
{
public:
    // The default is a string literal, which lives as long as the program, so there is nothing to
    // free and copies can share it. A program may have only one definition of this class, so this
    // header can't be combined with another one that defines it.
    const wchar_t* m_pText = L"";
};

// The least that a window must be to live on the display service: no toolkit, no drawing.
class PlainWindow : public KxWnd
{
public:
    PlainWindow() = default;
    // A copy would share the X window id and the probes, and each probe would hear of two
    // deletions.
    PlainWindow(const PlainWindow&) = delete;
    PlainWindow& operator=(const PlainWindow&) = delete;
    ~PlainWindow() override
    {
        // Each probe is taken off the list before it is called, so its callback may add or remove
        // probes without upsetting the loop. The parts of derived classes are already gone by now,
        // so a virtual call from a probe ends in the versions of this class.
        while (!m_probes.empty())
        {
            IKxWndDeleteProbe* probe = m_probes.front();
            m_probes.erase(m_probes.begin());
            probe->OnWindowDeleted(this);
        }
    }

    int64_t OnTimer(uint32_t) override { return 0; }
    int64_t OnMouseMove(const KxPoint&) override { return 0; }
    void OnMouseOver(const KxPoint&) override {}
    int64_t OnLButtonDown(const KxPoint&) override { return 0; }
    int64_t OnLButtonUp(const KxPoint&) override { return 0; }
    int64_t OnMButtonDown(const KxPoint&) override { return 0; }
    int64_t OnMButtonUp(const KxPoint&) override { return 0; }
    int64_t OnRButtonDown(const KxPoint&) override { return 0; }
    int64_t OnRButtonUp(const KxPoint&) override { return 0; }
    void OnClickBegin(const KxPoint&, int) override {}
    void OnClickCancel() override {}
    void OnClick(const KxPoint&, int, int) override {}

    const char* GetClassName() override { return "PlainWindow"; }
    // Compares the text and not the pointer, and knows just this one name: base classes get false.
    // The name must not be null, because a std::string is built from it.
    bool IsKindOf(const char* pClassName) override { return std::string(pClassName) == "PlainWindow"; }
    unsigned long GetHandle() override { return m_nWindow; }
    bool IsWindow() override { return m_bExists; }
    KxWndState GetState() override { return KxWndState::Created; }
    bool IsCreated(bool) override { return m_bExists; }
    bool IsDestroyed(bool) override { return !m_bExists; }
    bool IsAttached() override { return false; }
    // Returns the thread that asks and not the one that made the window, which agrees with
    // IsCurrentThread being true everywhere.
    uint64_t GetThreadId() override { return pthread_self(); }
    bool IsCurrentThread() override { return true; }
    int GetProcessId() override { return getpid(); }
    bool IsCurrentProcess() override { return true; }
    void* GetInstance() override { return nullptr; }
    bool IsCurrentInstance() override { return true; }
    void OnInitialize() override {}
    void OnUninitialize() override {}
    bool IsKindOfInTree(const char* pClassName, bool) override { return IsKindOf(pClassName); }
    KxString GetWindowClass() override { return {}; }
    void EnableWindow(bool) override {}
    bool IsWindowEnabled(bool) override { return true; }
    bool ShowWindow(int) override { return true; }
    bool IsWindowVisible(bool, bool) override { return true; }
    bool IsEnabledAndVisible(uint32_t, bool) override { return true; }
    bool IsVisibleWithArea() override { return true; }
    bool IsTopLevel() override { return m_nWindow != 0; }
    KxString GetWindowText() override { return {}; }
    uint32_t GetMoveCount() override { return 0; }
    uint32_t GetLayoutCount() override { return 0; }
    bool IsLayoutPending() override { return false; }
    void SetLayoutPending() override {}
    bool SetWindowPos(KxRect, uint32_t, const KxWndPtr&) override { return false; }
    KxRect GetWindowRect() override { return {}; }
    KxRect GetClientRect() override { return {}; }
    KxRect GetRectInParent() override { return {}; }
    KxRect GetRectInNativeParent() override { return {}; }
    KxPoint GetWindowPos() override { return {}; }
    KxPoint GetOffsetInNativeParent() override { return {}; }
    void ClientToScreen(KxPoint&) override {}
    void ClientToScreen(KxRect&) override {}
    void ScreenToClient(KxPoint&) override {}
    void ScreenToClient(KxRect&) override {}
    void ClientToParent(KxPoint&) override {}
    void ClientToParent(KxRect&) override {}
    void ParentToClient(KxPoint&) override {}
    void ParentToClient(KxRect&) override {}
    KxPoint PointToParent(KxPoint point) override { return point; }
    KxPoint PointFromParent(KxPoint point) override { return point; }
    void InvalidateRect(bool, const KxRect*, bool) override {}
    // GetNativeParent and GetTopLevelWindow stay empty even for a control, so this is its only way
    // up to the window that contains it.
    KxWndPtr GetParent() override { return m_pParent; }
    void SetParent(const KxWndPtr& parent) override { m_pParent = parent.Get(); }
    bool IsParentOf(const KxWndPtr&) override { return false; }
    KxWndPtr GetNativeParent(bool) override { return {}; }
    bool IsParentNative() override { return false; }
    KxWndPtr GetTopLevelWindow() override { return {}; }
    KxWndPtr GetOwner() override { return {}; }
    bool HasCapture() override { return false; }
    void SetCapture() override {}
    void ReleaseCapture() override {}
    void SetFocus() override {}
    bool HasFocus(bool, bool) override { return false; }
    bool IsForegroundWindow() override { return false; }
    bool SetTimer(uint32_t, uint32_t) override { return false; }
    bool KillTimer(uint32_t) override { return false; }
    bool IsTabStop() override { return false; }
    void OnControlParentChanged(KxWnd*, const KxWndPtr&) override {}
    // The list neither owns the probes nor looks for duplicates. A probe that is added twice is
    // told twice, and must be removed before it is deleted itself.
    void AddDeleteProbe(IKxWndDeleteProbe* pProbe) override { m_probes.push_back(pProbe); }
    void RemoveDeleteProbe(IKxWndDeleteProbe* pProbe) override
    {
        // Takes out the first match only, and a probe that isn't on the list is ignored.
        const auto known = std::find(m_probes.begin(), m_probes.end(), pProbe);
        if (known != m_probes.end())
            m_probes.erase(known);
    }
    void SetDropTarget(IKxDropTarget*, uint32_t) override {}
    IKxDropTarget* GetDropTarget() override { return nullptr; }
    void SetSyncPaint(bool) override {}
    bool IsSyncPaint() override { return false; }
    void SetMark() override {}
    bool HitTestClient(const KxPoint&, uint32_t) override { return true; }
    bool HitTest(const KxPoint&, uint32_t) override { return true; }
    bool IsDoubleClick(const KxPoint&, int, bool) override { return false; }

    unsigned long m_nWindow = 0;   // 0 for a control
    // Is true from construction on, even before there is an X window, so a control counts as
    // existing too.
    bool m_bExists = true;
    // Is not owned, and nothing clears it when the parent is deleted, so the parent has to live
    // longer or be reset first.
    KxWnd* m_pParent = nullptr;

private:
    std::vector<IKxWndDeleteProbe*> m_probes;
};
