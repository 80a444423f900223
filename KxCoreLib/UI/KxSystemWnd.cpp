/*
 * Takes a window from creation to its end while its handlers may delete the object. m_state goes
 * through Creating, Created, Destroying and Destroyed, and a KxWndDeleteProbe tells after a
 * handler whether members may still be touched. DestroyWindow and OnDestroy share Uninitialize,
 * whose state test keeps OnUninitialize from running twice.
 */
#include "KxCoreLib/UI/KxSystemWnd.h"

#include "KxCoreLib/UI/KxRectGeometry.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxWindowList.h"

#include <string_view>

static constexpr uint32_t MESSAGE_CHANGE_CB_CHAIN = 781;

KxSystemWnd::~KxSystemWnd()
{
    if (KxSystemWnd::IsWindow() && m_state != KxWndState::Attached)
        KxSystemWnd::DestroyWindow();
}

bool KxSystemWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxSystemWnd") || KxMessageWnd::IsKindOf(pClassName);
}

bool KxSystemWnd::OnCreate()
{
    KxWndDeleteProbe probe(this);
    m_state = KxWndState::Creating;
    OnInitialize();
    if (!probe.IsWindow())
        return false;
    m_state = KxWndState::Created;
    return true;
}

// False when the window was deleted on the way.
bool KxSystemWnd::Uninitialize()
{
    if (m_state != KxWndState::Created)
        return true;
    KxWndDeleteProbe probe(this);
    // Set before the handler runs, so that a DestroyWindow called from within it does not enter
    // the handler again.
    m_state = KxWndState::Destroying;
    OnUninitialize();
    if (probe.IsDeleted())
        return false;
    m_state = KxWndState::Destroyed;
    return true;
}

// The X window went away by itself.
int64_t KxSystemWnd::OnDestroy()
{
    if (!Uninitialize())
        return 0;
    // Needs the handle, so it comes before SetHandle(0) clears it.
    if (KxWindowList* pWindows = KxTools::GetWindowList())
        pWindows->Remove(GetHandle());
    SetHandle(0);
    return Default();
}

bool KxSystemWnd::DestroyWindow()
{
    // The order counts: IsWindow may be asked only after Uninitialize has confirmed that the
    // object still exists.
    if (!Uninitialize() || !IsWindow())
        return false;
    if (KxWindowList* pWindows = KxTools::GetWindowList())
        pWindows->Remove(GetHandle());
    const bool bDestroyed = KxMessageWnd::DestroyWindow();
    if (bDestroyed)
        OnAfterDestroy();
    return bDestroyed;
}

bool KxSystemWnd::SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& insertAfter)
{
    const uint32_t nLayouts = GetLayoutCount();
    KxWndDeleteProbe probe(this);
    const bool bDone = KxMessageWnd::SetWindowPos(rect, nFlags, insertAfter);
    // An unchanged count means that the call above caused no layout, so one is made here and never
    // twice.
    if (probe.IsWindow() && m_bLayoutOnEveryMove && GetLayoutCount() == nLayouts)
        RecalcLayout(false);
    return bDone;
}

bool KxSystemWnd::OnSetCursor(const KxWndPtr& window, int /*nHitTest*/, uint32_t /*nMessage*/)
{
    // Cursor 0 means no choice; the false result then lets KxMessageWnd::OnMessage set the
    // parent's cursor.
    const int nCursor = OnGetCursor(GetCursorClientPos(this));
    if (nCursor)
        SetWindowCursor(nCursor, window.Get());
    return nCursor != 0;
}

int64_t KxSystemWnd::OnChangeCbChain(const KxWndPtr& removed, const KxWndPtr& next)
{
    const int64_t nResult = Default();
    // When the next viewer leaves, its successor takes its place; otherwise the message travels on
    // down the chain.
    if (m_nextClipboardViewer == removed)
        m_nextClipboardViewer = next;
    else if (m_nextClipboardViewer.IsValid())
        m_nextClipboardViewer->SendMessage(MESSAGE_CHANGE_CB_CHAIN, removed.GetHandle(), next.GetHandle());
    return nResult;
}
