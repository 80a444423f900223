#include "KxCoreLib/UI/KxSystemWnd.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/DragAndDrop.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"

static KxWnd* FindRegistered(Window nWindow)
{
    IKxWindowRegistry* pRegistry = KxTools::GetWindowRegistry();
    return pRegistry ? pRegistry->Find(nWindow, true) : nullptr;
}

// The innermost window under the pointer that takes drops.
static KxWndPtr FindDropWindow(Window nWindow)
{
    KxWndPtr window(FindRegistered(nWindow));
    if (!window.IsValid() || !window->IsKindOf("KxCompositeWnd"))
        return {};
    auto* pComposite = static_cast<KxCompositeWnd*>(window.Get());
    if (KxWnd* pControl = pComposite->InnermostControlFromPoint(GetCursorClientPos(window), HIT_BUTTON))
        window = pControl;
    while (window.IsValid() && !window->GetDropTarget())
        window = window->GetParent();
    return window;
}

static int IsOwnDropWindow(XdndState* /*pState*/, unsigned long nWindow)
{
    return FindDropWindow(nWindow).IsValid();
}

// Links and files rather than their texts.
static unsigned long ChooseType(const unsigned long* pOffered)
{
    for (const char* pWanted : {"url/url", "text/uri-list", "text/plain;charset=utf-8", "UTF8_STRING", "text/plain"})
        for (const unsigned long* pType = pOffered; *pType; pType++)
            if (*pType == XConnection::GetAtom(pWanted))
                return *pType;
    return *pOffered;
}

static int AcceptPosition(XdndState* pState, unsigned long /*nWindow*/, unsigned long /*nSource*/,
                          unsigned long /*nAction*/, int /*x*/, int /*y*/, unsigned long /*nTime*/,
                          const unsigned long* pTypes, bool* /*pWantPosition*/, unsigned long* pAction,
                          unsigned long* pType, KxRect* /*pQuietArea*/)
{
    *pAction = pState->m_nDefaultAction;
    *pType = ChooseType(pTypes);
    return *pType != 0;
}

static int DropData(XdndState* pState, const unsigned char* pData, int nItems, int /*nRemaining*/,
                    unsigned long nWindow, unsigned long /*nSource*/, unsigned long nType)
{
    const KxWndPtr window = FindDropWindow(nWindow);
    if (!window.IsValid())
        return 0;
    const KxDropInfo info{
        pState->m_nDefaultAction, GetCursorScreenPos(), GetCursorClientPos(window), nType, pData, nItems};
    return window->GetDropTarget()->OnDrop(info, window);
}

// One for all windows of the program, which may put functions of its own into it. The atoms are asked for each time, as
// the X server may be another one by now.
XdndState* KxSystemWnd::GetDropCallbacks()
{
    static XdndState s_state{
        .m_pInsertData = DropData, .m_pIsOwnWindow = IsOwnDropWindow, .m_pPosition = AcceptPosition};
    if (Display* pDisplay = XConnection::GetDisplay())
        XdndInitialize(&s_state, pDisplay);
    return &s_state;
}
