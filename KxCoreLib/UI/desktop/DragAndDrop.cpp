/*
 * Receives drags from other programs by the Xdnd protocol and passes them to the handlers in
 * XdndState. An enter message opens a visit in one shared record, a position asks the position
 * handler and is answered with a status, and a drop fetches the content through CSelectionReader,
 * gives it to the insert handler and answers that it is finished. Messages are matched against the
 * source window stored at the enter, so an enter must come first. A leave or an answered drop
 * empties the record again.
 */
#include "KxCoreLib/UI/desktop/DragAndDrop.h"

#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/CSelectionReader.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"

#include <climits>
#include <string_view>
#include <utility>

static constexpr unsigned long PROTOCOL_VERSION = 3;

namespace
{
// What another program drags over our windows. There is one pointer, so there is one of these.
struct CVisitor
{
    unsigned long m_nSource = 0;   // 0: nobody is here
    unsigned long m_nVersion = 0;
    KxNumberArray<unsigned long> m_types;   // ends with 0
    unsigned long m_nOver = 0;              // our innermost X window under the pointer
    bool m_bAccepted = false;
    unsigned long m_nType = 0;
    unsigned long m_nAction = 0;
};
}   // namespace

static CVisitor& GetVisitor()
{
    static CVisitor& s_visitor = *new CVisitor;   // another thread may end the process meanwhile
    return s_visitor;
}

bool XdndInitialize(XdndState* pState, Display* pDisplay)
{
    pState->m_pHandleEvent = XdndHandleEvent;
    pState->m_pDisplay = pDisplay;
    pState->m_nDefaultAction = XConnection::GetAtom("XdndActionCopy");
    return pState->m_nDefaultAction != 0;
}

void XdndSetAware(unsigned long nWindow)
{
    XConnection::SetProperty(nWindow, "XdndAware", XA_ATOM, &PROTOCOL_VERSION, 1);
}

// A status carries its action in the fifth item, a finish in the third, hence the two lists. The
// receiver is the current visitor, so the record must not be emptied before this call.
static void Answer(const char* pMessage, unsigned long nWindow, unsigned long nFlags, unsigned long nAction)
{
    const bool bStatus = pMessage == std::string_view("XdndStatus");
    XConnection::SendToWindow(GetVisitor().m_nSource, pMessage,
                              bStatus ? std::initializer_list<unsigned long>{nWindow, nFlags, 0, 0, nAction}
                                      : std::initializer_list<unsigned long>{nWindow, nFlags, nAction});
}

static void OnEnter(const XClientMessageEvent& message)
{
    CVisitor& visitor = GetVisitor();
    // Emptied before the version check, so that what an earlier source left is gone even if the
    // new one is refused.
    visitor = {};
    const auto* pItems = reinterpret_cast<const unsigned long*>(message.data.l);
    // The top byte is the version and the lowest bit tells of a longer list: 0x05000001 gives
    // version 5 and types to be read from the source's window.
    const unsigned long nVersion = pItems[1] >> 24 & 0xFF;
    if (nVersion < PROTOCOL_VERSION)
        return;
    if (pItems[1] & 1)   // more types than the message holds
        XConnection::GetAtomsProperty(pItems[0], "XdndTypeList", visitor.m_types);
    else
        for (int n = 2; n < 5 && pItems[n]; n++)
            visitor.m_types.Add(pItems[n]);
    if (visitor.m_types.IsEmpty())
        return;
    visitor.m_types.Add(0);
    // Set after the checks: a refused source leaves 0 here, and its later messages find no visit.
    visitor.m_nSource = pItems[0];
    visitor.m_nVersion = nVersion;
}

static void MoveTo(XdndState* pState, unsigned long nWindow)
{
    const unsigned long nBefore = std::exchange(GetVisitor().m_nOver, nWindow);
    if (nBefore && nBefore != nWindow && pState->m_pLeave)
        pState->m_pLeave(pState, nBefore);
}

static void OnPosition(XdndState* pState, const XClientMessageEvent& message)
{
    CVisitor& visitor = GetVisitor();
    const auto* pItems = reinterpret_cast<const unsigned long*>(message.data.l);
    // Both coordinates share one item, x in the upper half: 0x012C00C8 is x 300 and y 200.
    const KxPoint screen{int(pItems[2] >> 16 & 0xFFFF), int(pItems[2] & 0xFFFF)};
    const unsigned long nInner = KxWndTools::ChildWindowFromPoint(screen, message.window);
    MoveTo(pState, nInner ? nInner : message.window);

    bool bWantPosition = true;
    KxRect quietArea;
    visitor.m_nAction = pItems[4];
    visitor.m_bAccepted = (!pState->m_pIsOwnWindow || pState->m_pIsOwnWindow(pState, visitor.m_nOver)) &&
                          pState->m_pPosition &&
                          pState->m_pPosition(pState, visitor.m_nOver, visitor.m_nSource, pItems[4], screen.x, screen.y,
                                              pItems[3], visitor.m_types.GetData(), &bWantPosition, &visitor.m_nAction,
                                              &visitor.m_nType, &quietArea);
    if (!visitor.m_bAccepted)
        visitor.m_nAction = 0;
    Answer("XdndStatus", message.window, visitor.m_bAccepted ? 3 : 2, visitor.m_nAction);   // 2: tell each move
}

static void OnDrop(XdndState* pState, const XClientMessageEvent& message)
{
    const CVisitor visitor = GetVisitor();   // a handler may run the event loop, and the next one may come
    const auto nTime = (unsigned long)(message.data.l[2]);   // by which Qt 5 finds what was dropped
    KxBuffer data;
    // Each condition guards the next: without acceptance nothing is fetched, and a failed read or
    // a size beyond int leaves bTaken false, which the source still gets to hear.
    const bool bTaken = visitor.m_bAccepted && CSelectionReader().Read("XdndSelection", visitor.m_nType, data, nTime) &&
                        pState->m_pInsertData && data.GetSize() <= INT_MAX &&
                        pState->m_pInsertData(pState, data.GetData(), int(data.GetSize()), 0, visitor.m_nOver,
                                              visitor.m_nSource, visitor.m_nType);
    // Answer sends to the current visitor, so it must still be the one that dropped.
    if (GetVisitor().m_nSource != visitor.m_nSource)
        return;
    Answer("XdndFinished", message.window, bTaken, bTaken ? visitor.m_nAction : 0);
    GetVisitor() = {};
}

bool XdndHandleEvent(XdndState* pState, XEvent* pEvent)
{
    if (pEvent->type != ClientMessage || pEvent->xclient.format != 32)
        return false;
    const XClientMessageEvent& message = pEvent->xclient;
    const auto Is = [&](const char* pName) { return message.message_type == XConnection::GetAtom(pName); };
    const unsigned long nSource = GetVisitor().m_nSource;
    // Positions, leaves and drops of a source without an open visit are swallowed: the event
    // counts as handled, but no handler is called.
    const bool bKnown = nSource && (unsigned long)(message.data.l[0]) == nSource;
    if (Is("XdndEnter"))
        OnEnter(message);
    else if (Is("XdndPosition"))
    {
        if (bKnown)
            OnPosition(pState, message);
    }
    else if (Is("XdndLeave"))
    {
        if (bKnown)
        {
            // Before the record is emptied, since the window to be left is stored in it.
            MoveTo(pState, 0);
            GetVisitor() = {};
        }
    }
    else if (Is("XdndDrop"))
    {
        if (bKnown)
            OnDrop(pState, message);
    }
    else
        return false;
    return true;
}
