/*
 * Carries out a drag that starts in one of our windows, from the pointer grab to the drop. Run
 * handles events until the button is released: motion moves the image, finds the window under the
 * pointer and exchanges Xdnd messages with it if it belongs to another program. A window of ours
 * is served through the handlers in XdndState instead. After the release, Drop or DropInside
 * delivers the content; for another program it travels as the XdndSelection, which must be owned
 * before a target can ask for it.
 */
#include "KxCoreLib/UI/desktop/DragAndDrop.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxNativeEvent.h"
#include "interfaces/KxWndPtr.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>

static constexpr unsigned long PROTOCOL_VERSION = 3;
// Counted from the start of Drop, which uses one timer for both waits: if the status took 800 ms,
// 9200 are left for the finish.
static constexpr int PATIENCE = 10'000;   // milliseconds for a target that took the drop

namespace
{
// One drag out of a window of ours. The pointer is grabbed, everything else goes on in the event queue.
class CDragSource
{
public:
    CDragSource(XdndState* pState, unsigned long nSource, IKxImage* pImage, unsigned long nAction,
                const unsigned long* pTypes);
    ~CDragSource();

    unsigned long Run();

private:
    bool Grab();
    bool ProcessEvent();
    void OnInput(const XEvent& event);
    void OnMove(KxPoint screen, Time nTime);
    unsigned long FindTarget(KxPoint screen) const;
    void ChangeTarget(unsigned long nTarget);
    void SendPosition();
    void OnMessage(const XClientMessageEvent& message);
    void OnRequest(const XSelectionRequestEvent& request);
    bool HandOver(const XSelectionRequestEvent& request);
    unsigned long Drop();
    unsigned long DropInside();
    void ShowImage(KxPoint screen);
    void ShapeImageWindow();

    XdndState* m_pState;
    Display* m_pDisplay;
    unsigned long m_nSource;
    KxWndPtr m_source;   // the same, while it is there
    IKxImage* m_pImage;
    unsigned long m_nAction;
    KxNumberArray<unsigned long> m_types;   // without the 0 at the end
    unsigned long m_nImageWindow = 0;
    KxPoint m_imageCorner;   // of what is painted in the image
    KxNativeEvent m_event;

    bool m_bReleased = false;
    KxPoint m_screen;
    Time m_nTime = CurrentTime;    // of the last motion; CurrentTime: none yet
    unsigned long m_nTarget = 0;   // the other program's window under the pointer
    unsigned long m_nInside = 0;   // or ours
    bool m_bWaiting = false;       // for the target's answer to a position; no other is sent meanwhile
    bool m_bMoved = false;         // since that position
    bool m_bAccepted = false;
    unsigned long m_nDropAction = 0;   // that the target wants
    unsigned long m_nDropType = 0;     // inside
    bool m_bFinished = false;
};
}   // namespace

CDragSource::CDragSource(XdndState* pState, unsigned long nSource, IKxImage* pImage, unsigned long nAction,
                         const unsigned long* pTypes)
    : m_pState(pState), m_pDisplay(XConnection::GetDisplay()), m_nSource(nSource), m_pImage(pImage), m_nAction(nAction)
{
    m_source.AttachHandle(nSource, false);
    for (; pTypes && *pTypes; pTypes++)
        m_types.Add(*pTypes);
    m_event.m_pDisplay = m_pDisplay;
}

CDragSource::~CDragSource()
{
    if (!XConnection::GetDisplay())
        return;
    XUngrabPointer(m_pDisplay, CurrentTime);
    if (m_nImageWindow)
        XDestroyWindow(m_pDisplay, m_nImageWindow);
    XFlush(m_pDisplay);
}

bool CDragSource::Grab()
{
    const Cursor nCursor =
        XCreateFontCursor(m_pDisplay, m_nAction == XConnection::GetAtom("XdndActionMove") ? XC_fleur : XC_plus);
    // Grabbed on the root window without owner events, so motion and release arrive here whichever
    // program's window lies under the pointer. The asynchronous modes keep other events flowing.
    const int nResult =
        XGrabPointer(m_pDisplay, DefaultRootWindow(m_pDisplay), false, unsigned(ButtonReleaseMask | PointerMotionMask),
                     GrabModeAsync, GrabModeAsync, 0, nCursor, CurrentTime);
    XFreeCursor(m_pDisplay, nCursor);
    return nResult == GrabSuccess;
}

unsigned long CDragSource::Run()
{
    if (!m_pDisplay || m_types.IsEmpty() || !Grab())
        return 0;
    // An enter message has room for three types; from the fourth on the target reads the whole
    // list from this property.
    if (m_types.GetCount() > 3)
        XConnection::SetProperty(m_nSource, "XdndTypeList", XA_ATOM, m_types.GetData(), m_types.GetCount());
    // Owned before the first enter is sent, since a target may ask for the content as soon as it
    // knows of the drag.
    XSetSelectionOwner(m_pDisplay, XConnection::GetAtom("XdndSelection"), m_nSource, CurrentTime);
    while (!m_bReleased)
        if (!ProcessEvent())
        {
            ChangeTarget(0);
            return 0;
        }
    // Released before the drop, which can wait seconds for the target while the user needs the
    // pointer.
    XUngrabPointer(m_pDisplay, CurrentTime);
    if (m_nImageWindow)
        XUnmapWindow(m_pDisplay, m_nImageWindow);   // the target may take its time
    if (m_nInside)
        return DropInside();
    return Drop();
}

// False when it ends without a drop: with Escape, or with the window, the display or the process.
bool CDragSource::ProcessEvent()
{
    if (!KxWndTools::ProcessEvent(m_event) || GetHangupFlag() || !m_source.IsWindow())
        return false;
    const XEvent& event = *m_event.m_pEvent;
    if (event.type == ClientMessage && event.xclient.window == m_nSource)
        OnMessage(event.xclient);
    else if (event.type == SelectionRequest && event.xselectionrequest.owner == m_nSource)
        OnRequest(event.xselectionrequest);
    else if (!m_bReleased)
        OnInput(event);
    // After the release Escape no longer ends the drag; the waits in Drop then have limits of
    // their own.
    return m_bReleased || m_event.GetKey() != KEY_ESCAPE;
}

// Motion sets the target, and a release ends the loop in Run. Type 0 is no X event: then the
// button itself is asked, and the queue must be empty, so that a waiting motion or release is
// handled first.
void CDragSource::OnInput(const XEvent& event)
{
    // A busy program may see all of a quick drag only now: as events of its window, and of the motion just the first.
    if (event.type == MotionNotify)
        OnMove({event.xmotion.x_root, event.xmotion.y_root}, event.xmotion.time);
    else if (event.type == ButtonRelease)
    {
        // Without any motion there is no target, so a plain click drops nothing; otherwise the
        // release point has the last word on where the drop goes.
        if (m_nTime != CurrentTime)
            OnMove({event.xbutton.x_root, event.xbutton.y_root}, event.xbutton.time);
        m_bReleased = true;
    }
    else if (event.type == 0 && !IsPointerButtonDown(Button1Mask | Button2Mask | Button3Mask) &&
             XEventsQueued(m_pDisplay, QueuedAlready) == 0)   // released before the drag began
        m_bReleased = true;
}

// The image hangs beside the pointer, so that it never lies between the pointer and a target.
void CDragSource::ShowImage(KxPoint screen)
{
    if (!m_pImage || !m_pImage->HasImage())
        return;
    constexpr KxPoint DISTANCE{12, 12};
    if (!m_nImageWindow)
    {
        XSetWindowAttributes attributes{};
        attributes.override_redirect = true;
        m_nImageWindow = XCreateWindow(m_pDisplay, DefaultRootWindow(m_pDisplay), 0, 0, unsigned(m_pImage->GetWidth()),
                                       unsigned(m_pImage->GetHeight()), 0, CopyFromParent, InputOutput, nullptr,
                                       CWOverrideRedirect, &attributes);
        ShapeImageWindow();
    }
    const KxPoint place = screen + DISTANCE;
    XMoveWindow(m_pDisplay, m_nImageWindow, place.x, place.y);
    XMapRaised(m_pDisplay, m_nImageWindow);
    // Shifts the painted part to the window's corner: if the rows begin at (0, 40), the image is
    // painted at (0, -40).
    m_pImage->PaintDragImage({m_pDisplay, m_nImageWindow, DefaultGC(m_pDisplay, DefaultScreen(m_pDisplay))},
                             KxPoint{} - m_imageCorner);
}

// Dragged rows lie in an image as large as their list; the emptiness around them hides nothing. Under sway a window
// shows all of itself, whatever its shape: so it is no larger than the rows.
void CDragSource::ShapeImageWindow()
{
    const int nWidth = m_pImage->GetWidth();
    const int nHeight = m_pImage->GetHeight();
    // Rows of the mask are whole bytes with the lowest bit leftmost: a width of 10 needs 2 bytes,
    // and x 9 is bit 1 of the second, value 2.
    const int nLineBytes = (nWidth + 7) / 8;
    std::string mask(size_t(nLineBytes) * size_t(nHeight), '\0');
    KxRect painted;
    for (int y = 0; y < nHeight; y++)
        for (int x = 0; x < nWidth; x++)
            if (m_pImage->GetPixel(x, y) >> 31)   // at least half opaque
            {
                char& byte = mask[size_t(y) * size_t(nLineBytes) + size_t(x / 8)];
                byte = char(byte | 1 << x % 8);
                painted = painted.GetUnion(KxRect::At({x, y}, {1, 1}));
            }
    m_imageCorner = painted.GetTopLeft();
    const Pixmap nMask =
        XCreateBitmapFromData(m_pDisplay, m_nImageWindow, mask.data(), unsigned(nWidth), unsigned(nHeight));
    XShapeCombineMask(m_pDisplay, m_nImageWindow, ShapeBounding, -painted.left, -painted.top, nMask, ShapeSet);
    XResizeWindow(m_pDisplay, m_nImageWindow, unsigned(std::max(painted.GetWidth(), 1)),
                  unsigned(std::max(painted.GetHeight(), 1)));
    XFreePixmap(m_pDisplay, nMask);
}

// The innermost window under the pointer that says it takes drops.
unsigned long CDragSource::FindTarget(KxPoint screen) const
{
    // Walks down from the root and overwrites the result at each window that takes drops, so the
    // deepest wins: with an unaware frame around an aware client, the client is found. Where no
    // further child lies under the point, the child is 0 and the walk ends.
    unsigned long nFound = 0;
    Window nWindow = DefaultRootWindow(m_pDisplay);
    for (Window nChild = nWindow; nChild;)
    {
        int x = 0;
        int y = 0;
        nWindow = nChild;
        if (!XTranslateCoordinates(m_pDisplay, DefaultRootWindow(m_pDisplay), nWindow, screen.x, screen.y, &x, &y,
                                   &nChild))
            break;
        KxNumberArray<unsigned long> aware;
        XConnection::GetAtomsProperty(nWindow, "XdndAware", aware);
        if (!aware.IsEmpty() && aware[0] >= PROTOCOL_VERSION)
            nFound = nWindow;
    }
    return nFound;
}

// Leaves the old target before it enters the new one and forgets the old answers, so that a
// position can be sent at once and nothing counts as accepted until the new target says so.
void CDragSource::ChangeTarget(unsigned long nTarget)
{
    if (nTarget == m_nTarget)
        return;
    if (m_nTarget)
        XConnection::SendToWindow(m_nTarget, "XdndLeave", {m_nSource});
    m_nTarget = nTarget;
    m_bWaiting = m_bAccepted = false;
    if (!nTarget)
        return;
    const auto GetType = [this](int n) { return n < m_types.GetCount() ? m_types[n] : 0; };
    // Becomes the lowest bit beside the version: four types give 0x03000001, and the first three
    // are sent as well.
    const unsigned long nMore = m_types.GetCount() > 3;
    XConnection::SendToWindow(nTarget, "XdndEnter",
                              {m_nSource, PROTOCOL_VERSION << 24 | nMore, GetType(0), GetType(1), GetType(2)});
}

void CDragSource::OnMove(KxPoint screen, Time nTime)
{
    m_screen = screen;
    m_nTime = nTime;
    ShowImage(screen);
    const unsigned long nTarget = FindTarget(screen);
    // Our own windows get no X messages: their handler is called directly below, and a program
    // entered before is sent a leave.
    m_nInside = nTarget && m_pState->m_pIsOwnWindow && m_pState->m_pIsOwnWindow(m_pState, nTarget) ? nTarget : 0;
    ChangeTarget(m_nInside ? 0 : nTarget);
    if (m_nTarget)
        SendPosition();
    if (!m_nInside)
        return;
    bool bWantPosition = true;
    KxRect quietArea;
    KxNumberArray<unsigned long> types = m_types;
    types.Add(0);
    m_nDropAction = m_nAction;
    m_bAccepted = m_pState->m_pPosition &&
                  m_pState->m_pPosition(m_pState, m_nInside, m_nSource, m_nAction, screen.x, screen.y, nTime,
                                        types.GetData(), &bWantPosition, &m_nDropAction, &m_nDropType, &quietArea);
}

// Keeps one position under way. If the pointer passes x 100, 110 and 120 before the answer to 100
// comes, the last two just set m_bMoved, and the status then triggers a single message with 120.
void CDragSource::SendPosition()
{
    m_bMoved = m_bWaiting;
    if (m_bWaiting)
        return;
    m_bWaiting = true;
    XConnection::SendToWindow(
        m_nTarget, "XdndPosition",
        {m_nSource, 0, (unsigned long)(m_screen.x) << 16 | (unsigned long)(m_screen.y), m_nTime, m_nAction});
}

void CDragSource::OnMessage(const XClientMessageEvent& message)
{
    const auto* pItems = reinterpret_cast<const unsigned long*>(message.data.l);
    // A late answer from a target that was left must not count for the present one.
    if (!m_nTarget || pItems[0] != m_nTarget)
        return;
    if (message.message_type == XConnection::GetAtom("XdndStatus"))
    {
        m_bAccepted = pItems[1] & 1;
        m_nDropAction = pItems[4];
        m_bWaiting = false;
        if (m_bMoved)
            SendPosition();
    }
    else if (message.message_type == XConnection::GetAtom("XdndFinished"))
        m_bFinished = true;
}

bool CDragSource::HandOver(const XSelectionRequestEvent& request)
{
    if (std::find(m_types.begin(), m_types.end(), request.target) == m_types.end() || !m_pState->m_pGetData)
        return false;
    unsigned char* pData = nullptr;
    int nLength = 0;
    m_pState->m_pGetData(m_pState, m_nSource, &pData, &nLength, request.target);
    // Request sizes count units of 4 bytes, and the extended one is 0 where the server lacks it. A
    // limit of 65535 gives 262140 bytes, less 64 for the request itself; longer content is
    // refused.
    const long nLargest = std::max(XExtendedMaxRequestSize(m_pDisplay), XMaxRequestSize(m_pDisplay)) * 4 - 64;
    const bool bFits = pData && nLength <= nLargest;
    if (bFits)
        XChangeProperty(m_pDisplay, request.requestor, request.property, request.target, 8, PropModeReplace, pData,
                        nLength);
    // The handler's buffer passes to the caller, so it must come from malloc; null is fine.
    free(pData);
    return bFits;
}

void CDragSource::OnRequest(const XSelectionRequestEvent& request)
{
    if (request.selection != XConnection::GetAtom("XdndSelection"))
        return;
    XEvent event{};
    event.xselection.type = SelectionNotify;
    event.xselection.requestor = request.requestor;
    event.xselection.selection = request.selection;
    event.xselection.target = request.target;
    event.xselection.time = request.time;
    // The property is written before the notice goes out, since the requestor reads it on that
    // notice. Property 0 tells it of a refusal, so it need not wait in vain.
    event.xselection.property = HandOver(request) ? request.property : 0;
    XSendEvent(m_pDisplay, request.requestor, false, NoEventMask, &event);
    XFlush(m_pDisplay);
}

// Passes the content straight from the get handler to the insert handler, without selection or
// messages. If the last position was refused, no data is fetched and the result is 0.
unsigned long CDragSource::DropInside()
{
    unsigned char* pData = nullptr;
    int nLength = 0;
    if (m_bAccepted && m_pState->m_pGetData)
        m_pState->m_pGetData(m_pState, m_nSource, &pData, &nLength, m_nDropType);
    const bool bTaken = pData && m_pState->m_pInsertData &&
                        m_pState->m_pInsertData(m_pState, pData, nLength, 0, m_nInside, m_nSource, m_nDropType);
    free(pData);
    return bTaken ? m_nDropAction : 0;
}

// Settles the open position first, because its status decides between a drop and a leave. Returns
// the action only once the target reports that it has finished; at the time limit the result is 0.
unsigned long CDragSource::Drop()
{
    KxTimer timer;
    // The answer to the last position may still be on its way.
    while (m_nTarget && m_bWaiting && timer.GetElapsedMs() < 1000)
        if (!ProcessEvent())
            return 0;
    if (!m_nTarget || !m_bAccepted)
    {
        ChangeTarget(0);
        return 0;
    }
    XConnection::SendToWindow(m_nTarget, "XdndDrop", {m_nSource, 0, m_nTime});
    // Events must go on here: the target asks for the content now, which OnRequest serves, and
    // reports the finish afterwards.
    while (!m_bFinished && timer.GetElapsedMs() < PATIENCE)
        if (!ProcessEvent())
            return 0;
    return m_bFinished ? m_nDropAction : 0;
}

unsigned long xdnd_drag(XdndState* pState, unsigned long nSource, IKxImage* pDragImage, unsigned long nAction,
                        const unsigned long* pTypes)
{
    if (!pTypes)
    {
        fputs("xdnd_drag() called with typelist = 0\n", stderr);
        return 0;
    }
    return CDragSource(pState, nSource, pDragImage, nAction, pTypes).Run();
}
