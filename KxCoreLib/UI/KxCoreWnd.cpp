/*
 * Holds what windows have in common: deletion that waits for running handlers, probes that are
 * told of it, questions about creation and visibility, coordinates, and focus. Much of it climbs
 * the parent chain, from controls without an X handle to the next window that has one and on to
 * the top-level window. Deletion begins in operator delete, which destroys the window, tells the
 * probes and leaves the freeing to KxHandlerScope if handlers may still use the object. Focus goes
 * through the focus manager that KxTools provides, if there is one.
 */
#include "KxCoreLib/UI/KxCoreWnd.h"

#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/desktop/DragAndDrop.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"

#include <string_view>

static void* GetAppInstance()
{
    const KxApp* pApp = KxApp::GetApp();
    return pApp ? pApp->GetInstanceHandle() : nullptr;
}

KxCoreWnd::KxCoreWnd() = default;

KxCoreWnd::~KxCoreWnd()
{
    // Finds nothing to do if operator delete has told the probes already; on the other ways to the
    // end of a window they are told here.
    TellDeleteProbes();
    delete m_pProbes;
}

// A destroying delete is entered before any destructor, so the object is still whole here, and
// this function must itself run the destructor and release the memory. Wrappers, and windows too
// young or too old for a handler to hold, take the short way and are freed at once.
void KxCoreWnd::operator delete(KxCoreWnd* pWnd, std::destroying_delete_t)
{
    // A second delete while the memory waits must not queue the destructor again.
    if (pWnd->m_bGone)
        return;
    const auto free = [pWnd]
    {
        // Finds the start of the complete object, which pWnd need not point to under multiple
        // inheritance. It must come before the destructor, as dynamic_cast needs a living object.
        void* pMemory = dynamic_cast<void*>(pWnd);
        pWnd->~KxCoreWnd();
        ::operator delete(pMemory);
    };
    if (pWnd->m_state == KxWndState::Wrapper || !KxHandlerScope::MayBeInUse(pWnd->m_nBirth))
        return free();
    // Set before DestroyWindow, so that a delete from within that call returns at the check above.
    pWnd->m_bGone = true;
    // No destructor has run yet, so this still reaches the override of the derived class.
    pWnd->DestroyWindow();
    pWnd->TellDeleteProbes();
    KxHandlerScope::FreeLater(pWnd->m_nBirth, free);
}

void KxCoreWnd::TellDeleteProbes()
{
    // A probe that is told may take out others, so each is taken out before it is told.
    KxCriticalSectionLock lock(&KxToolkitState::GetInstance().m_probeLock);
    while (m_pProbes && !m_pProbes->IsEmpty())
    {
        IKxWndDeleteProbe* pProbe = (*m_pProbes)[0];
        m_pProbes->RemoveAt(0);
        // Told under the lock, so another thread that calls RemoveDeleteProbe waits until the
        // probe's call is over and can free the probe afterwards.
        pProbe->OnWindowDeleted(this);
    }
}

void KxCoreWnd::AddDeleteProbe(IKxWndDeleteProbe* pProbe)
{
    KxCriticalSectionLock lock(&KxToolkitState::GetInstance().m_probeLock);
    // Made for the first probe; until then the other methods take the null pointer as an empty
    // list.
    if (!m_pProbes)
        m_pProbes = new KxPointerArray<IKxWndDeleteProbe>;
    m_pProbes->Add(pProbe);
}

// Takes out one entry, the latest if the probe was added twice. A probe that was told already is
// no longer in the list, and then nothing happens.
void KxCoreWnd::RemoveDeleteProbe(IKxWndDeleteProbe* pProbe)
{
    KxCriticalSectionLock lock(&KxToolkitState::GetInstance().m_probeLock);
    // Probes on the stack go in the reverse of the order in which they came.
    for (int n = m_pProbes ? m_pProbes->GetCount() - 1 : -1; n >= 0; n--)
        if ((*m_pProbes)[n] == pProbe)
        {
            m_pProbes->RemoveAt(n);
            return;
        }
}

void KxCoreWnd::SetDropTarget(IKxDropTarget* pTarget, uint32_t nOwnership)
{
    m_dropTarget.Set(pTarget, nOwnership);
    // Other programs offer drops to the X windows that say they take them.
    for (KxWndPtr window(pTarget ? this : nullptr); window.IsValid(); window = window->GetParent())
    {
        XdndSetAware(window.GetHandle());
        // The walk ends with the top-level window, so nothing around it is marked.
        if (window->IsTopLevel())
            break;
    }
}

// Derived classes compare their own name and then pass on to their base, which ends here. The name
// must not be null, as a string_view cannot be made from that; IsKindOfInTree checks it
// beforehand.
bool KxCoreWnd::IsKindOf(const char* pClassName)
{
    const std::string_view name = pClassName;
    return name == "KxCoreWnd" || name == "KxWnd";
}

bool KxCoreWnd::IsKindOfInTree(const char* pClassName, bool bOrParents)
{
    if (!pClassName || !*pClassName)
        return false;
    if (IsKindOf(pClassName))
        return true;
    for (KxWndPtr window = bOrParents ? GetParent() : KxWndPtr(); window.IsValid(); window = window->GetParent())
        if (window->IsKindOf(pClassName))
            return true;
    return false;
}

bool KxCoreWnd::IsCreated(bool bRecursive)
{
    if (m_state == KxWndState::Attached)
        return IsWindow();
    if (m_state != KxWndState::Created)
        return false;
    // Not GetParent: X windows around a top-level one count as created, as those of other programs do, and are slow to
    // ask for. So is a copy of a reference to one.
    KxWndPtr parent;
    for (KxWnd* pWindow = bRecursive ? m_parent.Get() : nullptr; pWindow; pWindow = parent.Get())
    {
        // Only parents without an X window are asked for their state: one that is still being
        // created makes everything inside it count as not created.
        if (!pWindow->IsNativeWindow() && !pWindow->IsCreated(false))
            return false;
        if (pWindow->GetState() == KxWndState::Wrapper || pWindow->IsTopLevel())
            return true;
        parent = pWindow->GetParent();
    }
    return true;
}

bool KxCoreWnd::IsDestroyed(bool bIncludeDestroying)
{
    return m_state == KxWndState::Destroyed || (bIncludeDestroying && m_state == KxWndState::Destroying);
}

bool KxCoreWnd::IsCurrentThread()
{
    return GetThreadId() == GetCurrentThreadId();
}

bool KxCoreWnd::IsCurrentProcess()
{
    return GetProcessId() == GetCurrentProcessId();
}

bool KxCoreWnd::IsCurrentInstance()
{
    return m_pInstance == GetAppInstance();
}

void KxCoreWnd::OnInitialize()
{
    m_pInstance = GetAppInstance();
}

void KxCoreWnd::OnUninitialize()
{
    KillTimer(TIMER_LEAVE);
    m_pInstance = nullptr;
}

KxString KxCoreWnd::GetWindowClass()
{
    return {};
}

KxString KxCoreWnd::GetWindowText()
{
    return {};
}

bool KxCoreWnd::IsWindowVisible(bool bCheckParents, bool bCheckArea)
{
    if (!m_bVisible)
        return false;
    for (KxWndPtr window = bCheckParents ? GetParent() : KxWndPtr(); window.IsValid(); window = window->GetParent())
        if (!window->IsVisible())
            return false;
    if (!bCheckArea)
        return true;
    // Without a top-level window nothing can be iconic, and the client area alone decides.
    const KxWndPtr topLevel = GetTopLevelWindow();
    return !(topLevel.IsValid() && topLevel->IsIconic()) && !GetClientRect().IsEmpty();
}

bool KxCoreWnd::IsVisibleWithArea()
{
    return IsVisible() && !GetClientRect().IsEmpty();
}

// The flags are only compared with 0, which asks for nothing and gives true. Other values ask for
// both, enabled and visible, whichever bits are set.
bool KxCoreWnd::IsEnabledAndVisible(uint32_t nFlags, bool bRecursive)
{
    if (nFlags == 0)
        return true;
    if (!IsWindowEnabled(false) || !IsVisible())
        return false;
    for (KxWndPtr window = bRecursive ? GetParent() : KxWndPtr(); window.IsValid(); window = window->GetParent())
        if (!window->IsEnabledAndVisible(nFlags, false))
            return false;
    return true;
}

bool KxCoreWnd::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    return GetClientRect().Contains(point) && IsEnabledAndVisible(nFlags, false);
}

// With the window at (20, 10) in its parent, the parent's point (30, 40) is tested as (10, 30).
bool KxCoreWnd::HitTest(const KxPoint& pointInParent, uint32_t nFlags)
{
    return HitTestClient(PointFromParent(pointInParent), nFlags);
}

KxPoint KxCoreWnd::GetWindowPos()
{
    return GetWindowRect().GetTopLeft();
}

// Takes the client area to begin at the window's top left corner: with the window at (100, 50),
// client point (5, 5) becomes (105, 55).
void KxCoreWnd::ClientToScreen(KxPoint& point)
{
    point = point + GetWindowPos();
}

void KxCoreWnd::ClientToScreen(KxRect& rect)
{
    rect = rect.GetMoved(GetWindowPos());
}

void KxCoreWnd::ScreenToClient(KxPoint& point)
{
    point = point - GetWindowPos();
}

void KxCoreWnd::ScreenToClient(KxRect& rect)
{
    // Subtracting from the zero point negates the position, here to (-100, -50) for a window at
    // (100, 50).
    rect = rect.GetMoved(KxPoint{} - GetWindowPos());
}

void KxCoreWnd::ClientToParent(KxPoint& point)
{
    point = PointToParent(point);
}

void KxCoreWnd::ClientToParent(KxRect& rect)
{
    rect = rect.GetMoved(GetRectInParent().GetTopLeft());
}

void KxCoreWnd::ParentToClient(KxPoint& point)
{
    point = PointFromParent(point);
}

void KxCoreWnd::ParentToClient(KxRect& rect)
{
    rect = rect.GetMoved(KxPoint{} - GetRectInParent().GetTopLeft());
}

KxPoint KxCoreWnd::PointToParent(KxPoint point)
{
    return point + GetRectInParent().GetTopLeft();
}

KxPoint KxCoreWnd::PointFromParent(KxPoint point)
{
    return point - GetRectInParent().GetTopLeft();
}

KxWndPtr KxCoreWnd::GetNativeParent(bool bIncludeSelf)
{
    KxWndPtr window = bIncludeSelf ? KxWndPtr(this) : KxWndPtr();
    // The search does not go beyond a top-level window: the result is the window itself or empty.
    if (IsTopLevel())
        return window;
    if (!bIncludeSelf)
        window = GetParent();
    while (window.IsValid() && window.GetHandle() == 0)
        window = window->GetParent();
    return window;
}

// Adds up the positions of the windows between this one and its native parent, without its own. A
// control at (5, 5) in a panel at (10, 20) of an X window gets (10, 20), and GetRectInNativeParent
// then puts it at (15, 25).
KxPoint KxCoreWnd::GetOffsetInNativeParent()
{
    const KxWndPtr nativeParent = GetNativeParent(false);
    KxPoint offset;
    if (!nativeParent.IsValid())
        return offset;
    for (KxWndPtr window = GetParent(); window.IsWindow() && !(window == nativeParent); window = window->GetParent())
        offset = offset + window->GetRectInParent().GetTopLeft();
    return offset;
}

KxRect KxCoreWnd::GetRectInNativeParent()
{
    return GetRectInParent().GetMoved(GetOffsetInNativeParent());
}

bool KxCoreWnd::IsParentNative()
{
    return GetParent() == GetNativeParent(false);
}

// A top-level window returns itself. The result is empty if the chain breaks off before one is
// reached.
KxWndPtr KxCoreWnd::GetTopLevelWindow()
{
    KxWndPtr window(this);
    while (window.IsWindow() && !window->IsTopLevel())
        window = window->GetParent();
    return window.IsWindow() ? window : KxWndPtr();
}

void KxCoreWnd::SetFocus()
{
    // A handler may have removed the control before it went on.
    if (IKxFocusManager* pManager = IsDestroyed(true) ? nullptr : KxTools::GetFocusManager())
        pManager->SetFocus(this);
}

bool KxCoreWnd::HasFocus(bool bIncludeChildren, bool bFlag)
{
    IKxFocusManager* pManager = KxTools::GetFocusManager();
    return pManager && pManager->HasFocus(this, bIncludeChildren, bFlag);
}

void KxCoreWnd::GetFocus(KxWndPtr& focus)
{
    IKxFocusManager* pManager = KxTools::GetFocusManager();
    focus = pManager ? pManager->GetFocus(true) : KxWndPtr();
}

void KxCoreWnd::SetFocusTo(KxWndPtr& previous, const KxWndPtr& target)
{
    // Must be read before the focus moves, or RestoreFocus would get the target back.
    GetFocus(previous);
    if (IKxFocusManager* pManager = KxTools::GetFocusManager())
        pManager->SetFocus(target);
}

void KxCoreWnd::RestoreFocus(KxWndPtr& window)
{
    IKxFocusManager* pManager = KxTools::GetFocusManager();
    if (pManager && window.IsValid())
        pManager->SetFocus(window);
    // Also emptied when no focus could be set, so a second call with the same reference changes
    // nothing.
    window.Release();
}

void KxCoreWnd::SetSyncPaint(bool bSync)
{
    // Waits until the X server has handled the requests sent so far; false keeps the waiting
    // events in the queue.
    if (Display* pDisplay = bSync ? XConnection::GetDisplay() : nullptr)
        XSync(pDisplay, false);
    m_bSyncPaint = bSync;
}
