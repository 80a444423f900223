/*
 * Tests drag and drop by the XDND protocol between a window of this process and a Peer, which
 * plays the other program on a connection and a thread of its own. For drops into the window the
 * test sends the source's messages through the peer, whose thread records the answers and hands
 * over the data. For drags out of the window the peer accepts what comes and fetches the text. The
 * test must keep its message loop running meanwhile, as the window answers from there.
 */
#include "KxCoreLib/UI/desktop/DragAndDrop.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/desktop/IKxDropTarget.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxImage.h"
#include "tests/UI/Desktop.h"

#include <atomic>
#include <cstring>
#include <mutex>

namespace
{
// The time that a drop message carries. The request for the data has to bring it back, or HandOver
// refuses.
constexpr long DROP_TIME = 12345;

// Another program with a connection of its own, which drags or takes drops as the protocol says.
class Peer
{
public:
    // With false the peer ignores requests for its data, like a source that hangs.
    explicit Peer(bool bAnswers = true) : m_bAnswers(bAnswers), m_pDisplay(XOpenDisplay(nullptr))
    {
        XSetWindowAttributes attributes{};
        // Keeps the window manager from moving or framing the window. It stays at 900 to 1100 by
        // 500 to 700, where the test aims its drag.
        attributes.override_redirect = true;
        m_nWindow = XCreateWindow(m_pDisplay, DefaultRootWindow(m_pDisplay), 900, 500, 200, 200, 0, CopyFromParent,
                                  InputOutput, nullptr, CWOverrideRedirect, &attributes);
        XMapRaised(m_pDisplay, m_nWindow);
        // Xlib takes properties of format 32 as an array of long, even where long has 64 bits, so
        // a 32-bit integer would be wrong here.
        const unsigned long nVersion = 5;
        XChangeProperty(m_pDisplay, m_nWindow, GetAtom("XdndAware"), XA_ATOM, 32, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(&nVersion), 1);
        XSetSelectionOwner(m_pDisplay, GetAtom("XdndSelection"), m_nWindow, CurrentTime);
        // The server has dealt with the window, its property and the selection before the
        // constructor returns, so a test can start a drag at once.
        XSync(m_pDisplay, false);
        m_thread = std::thread([this] { Run(); });
    }
    ~Peer()
    {
        // The thread must have ended before the connection closes, since Run reads from it.
        // Closing also takes the window and the selection away, as when a program dies.
        m_bStop = true;
        m_thread.join();
        XCloseDisplay(m_pDisplay);
    }

    void Send(unsigned long nWindow, const char* pMessage, std::initializer_list<long> items)
    {
        XEvent event{};
        event.xclient.type = ClientMessage;
        event.xclient.window = nWindow;
        event.xclient.message_type = GetAtom(pMessage);
        event.xclient.format = 32;
        // The first item names the sender, so that the other side knows where to answer. The rest
        // follow from l[1] on: {0, DROP_TIME} puts the time into l[2]. There is room for four of
        // them.
        event.xclient.data.l[0] = long(m_nWindow);
        std::copy(items.begin(), items.end(), event.xclient.data.l + 1);
        XSendEvent(m_pDisplay, nWindow, false, NoEventMask, &event);
        XFlush(m_pDisplay);
    }
    Atom GetAtom(const char* pName) const { return XInternAtom(m_pDisplay, pName, false); }

    // -1 until an answer has come, then 1 for accepted and 0 for refused. The same goes for
    // m_nFinished.
    std::atomic<long> m_nStatus{-1};
    std::atomic<long> m_nFinished{-1};
    std::string GetText()
    {
        const std::lock_guard lock(m_lock);
        return m_text;
    }

private:
    void Run()
    {
        while (!m_bStop)
        {
            // XNextEvent would block without an event, and the thread would not notice m_bStop.
            if (!XPending(m_pDisplay))
            {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                continue;
            }
            XEvent event;
            XNextEvent(m_pDisplay, &event);
            if (event.type == ClientMessage)
                OnMessage(event.xclient);
            else if (event.type == SelectionRequest && m_bAnswers)
                HandOver(event.xselectionrequest);
            else if (event.type == SelectionNotify)
                TakeText();
        }
    }
    // The first two messages answer this peer as a source. The other two make it a target, which
    // accepts each position with the action that was proposed, and asks for the data on a drop.
    void OnMessage(const XClientMessageEvent& message)
    {
        const unsigned long nOther = (unsigned long)(message.data.l[0]);
        if (message.message_type == GetAtom("XdndStatus"))
            m_nStatus = message.data.l[1] & 1;
        else if (message.message_type == GetAtom("XdndFinished"))
            m_nFinished = message.data.l[1] & 1;
        else if (message.message_type == GetAtom("XdndPosition"))
            Send(nOther, "XdndStatus", {1, 0, 0, message.data.l[4]});
        else if (message.message_type == GetAtom("XdndDrop"))
        {
            // Remembered for TakeText, because the event that announces the data does not name the
            // window that dragged.
            m_nSource = nOther;
            // The owner of the selection writes the text into the property DROPPED of this window
            // and reports it with SelectionNotify.
            XConvertSelection(m_pDisplay, GetAtom("XdndSelection"), GetAtom("text/plain"), GetAtom("DROPPED"),
                              m_nWindow, CurrentTime);
        }
    }
    // As Qt 5 does it, to which the time tells what was dropped.
    void HandOver(const XSelectionRequestEvent& request)
    {
        // A property of 0 is the refusal in the selection protocol. It is sent for a wrong time,
        // so the requestor gets an answer in either case.
        const Atom property = request.time == DROP_TIME ? request.property : 0;
        static constexpr char TEXT[] = "file:///tmp/a%20song.wav\r\n";
        if (property)
            XChangeProperty(m_pDisplay, request.requestor, property, request.target, 8, PropModeReplace,
                            reinterpret_cast<const unsigned char*>(TEXT), int(strlen(TEXT)));
        XEvent event{};
        event.xselection = {SelectionNotify, 0,        true,        m_pDisplay, request.requestor, request.selection,
                            request.target,  property, request.time};
        XSendEvent(m_pDisplay, request.requestor, false, NoEventMask, &event);
    }
    void TakeText()
    {
        Atom nType;
        int nFormat;
        unsigned long nCount;
        unsigned long nRest;
        unsigned char* pData = nullptr;
        // Reads up to 1000 units of 4 bytes and deletes the property, so that the next drop starts
        // with a fresh one. With text of format 8, nCount is the number of bytes.
        XGetWindowProperty(m_pDisplay, m_nWindow, GetAtom("DROPPED"), 0, 1000, true, AnyPropertyType, &nType, &nFormat,
                           &nCount, &nRest, &pData);
        {
            const std::lock_guard lock(m_lock);
            m_text.assign(reinterpret_cast<char*>(pData), nCount);
        }
        XFree(pData);
        // Sent after the text is stored, so a source that waits for this message can rely on
        // GetText.
        Send(m_nSource, "XdndFinished", {1, 0});
    }

    const bool m_bAnswers;
    Display* m_pDisplay;
    Window m_nWindow;
    Window m_nSource = 0;
    std::atomic<bool> m_bStop{false};
    std::mutex m_lock;
    std::string m_text;   // m_lock
    std::thread m_thread;
};

// Keeps the dropped bytes in a string of the test, which must outlive any drop. The length comes
// from the drop itself, so the data need no terminating zero.
class Target : public IKxDropTarget
{
public:
    explicit Target(std::string& dropped) : m_dropped(dropped) {}
    bool OnDrop(const KxDropInfo& info, const KxWndPtr& /*window*/) override
    {
        m_dropped.assign(reinterpret_cast<const char*>(info.pData), size_t(info.nSize));
        return true;
    }

private:
    std::string& m_dropped;
};

// Lets itself be dragged away by its client area.
class Window : public KxControlsWnd
{
public:
    int64_t OnLButtonDown(const KxPoint& /*point*/) override
    {
        // Without a state a click does nothing, which suits the tests that only take drops. The
        // action is stored when xdnd_drag returns, so m_nAction also tells that the drag is over.
        if (m_pState)
            m_nAction = long(xdnd_drag(m_pState, GetHandle(), m_pImage.get(), m_pState->m_nDefaultAction, m_types));
        return 0;
    }

    XdndState* m_pState = nullptr;
    const std::unique_ptr<IKxImage> m_pImage{KxImageApp::CreateImage()};
    // Handed over without a count: the test sets the first type, and the 0 behind it marks the
    // end.
    unsigned long m_types[2] = {};
    long m_nAction = -1;
};

class DragAndDrop : public Desktop
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(m_window.CreateEx(0, L"DropTest", L"", STYLE_POPUP | STYLE_CAPTION, {100, 100, 500, 400}, {}));
        ASSERT_TRUE(m_window.ShowWindow(SHOW_NORMAL));
        // Then the window manager has put it into its place.
        ASSERT_TRUE(RunUntil([&] { return m_window.IsForegroundWindow(); }));
        // The place is read after the window manager's move. Both the real pointer and the
        // positions in the peer's messages use the point 50 pixels inside.
        const KxRect rect = m_window.GetWindowRect();
        m_inside = rect.GetTopLeft() + KxPoint{50, 50};
        TestScreen::Run("xdotool mousemove " + std::to_string(m_inside.x) + " " + std::to_string(m_inside.y));
    }
    void DragOver(Peer& peer)
    {
        // An answer to an earlier drag would otherwise end the next wait at once.
        peer.m_nStatus = -1;
        // The highest byte holds the protocol version, 5, and the types follow. A set lowest bit
        // would announce more types in a property.
        peer.Send(m_window.GetHandle(), "XdndEnter", {5L << 24, long(peer.GetAtom("text/uri-list"))});
        // The position is packed into one number, x above the lower 16 bits and y in them: 150,
        // 150 becomes 150 * 65536 + 150 = 9830550.
        peer.Send(m_window.GetHandle(), "XdndPosition",
                  {0, long(m_inside.x) << 16 | m_inside.y, 0, long(peer.GetAtom("XdndActionCopy"))});
    }

    Window m_window;
    KxPoint m_inside;
};
}   // namespace

TEST_F(DragAndDrop, TakesFilesWhereAWindowWantsThem)
{
    Peer peer;
    DragOver(peer);
    EXPECT_TRUE(RunUntil([&] { return peer.m_nStatus == 0; }));   // nobody takes them

    std::string dropped;
    m_window.SetDropTarget(new Target(dropped), 1);
    // With a target the window has to announce itself to sources. xprop prints "= " only if the
    // property has a value. The peer does not look at it, so the test does.
    EXPECT_TRUE(RunUntil(
        [&]
        {
            return TestScreen::Run("xprop -id " + std::to_string(m_window.GetHandle()) + " XdndAware").find("= ") !=
                   std::string::npos;
        }));
    DragOver(peer);
    EXPECT_TRUE(RunUntil([&] { return peer.m_nStatus == 1; }));
    peer.Send(m_window.GetHandle(), "XdndDrop", {0, DROP_TIME});
    EXPECT_TRUE(RunUntil([&] { return peer.m_nFinished == 1; }));
    // The text arrives as it was sent, with its %20 and its line end.
    EXPECT_EQ(dropped, "file:///tmp/a%20song.wav\r\n");
}

TEST_F(DragAndDrop, SurvivesSourcesThatDieOrLie)
{
    std::string dropped;
    m_window.SetDropTarget(new Target(dropped), 1);
    {
        Peer silent(false);
        DragOver(silent);
        EXPECT_TRUE(RunUntil([&] { return silent.m_nStatus == 1; }));
        silent.Send(m_window.GetHandle(), "XdndDrop", {0, DROP_TIME});
        // The data never come, so the window has to give up by itself, within the time of
        // RunUntil, and report a failure.
        EXPECT_TRUE(RunUntil([&] { return silent.m_nFinished == 0; }));
        silent.Send(m_window.GetHandle(), "XdndDrop", {0, DROP_TIME});   // again, without a drag
        // Announces a list of types that the peer never set, and a type that is not one of its
        // atoms.
        silent.Send(m_window.GetHandle(), "XdndEnter", {5L << 24 | 1, 0x7FFFFFFF});
        // The peer ends right after this, in the middle of a drag, and the window may find nobody
        // to answer.
        DragOver(silent);
    }
    EXPECT_TRUE(dropped.empty());
    Peer peer;
    DragOver(peer);
    // The drag that was cut off must leave nothing behind that hinders the next source.
    EXPECT_TRUE(RunUntil([&] { return peer.m_nStatus == 1; }));
}

TEST_F(DragAndDrop, GivesToOtherProgramsAndItsOwnWindows)
{
    Peer peer;
    XdndState* pState = m_window.GetDropCallbacks();
    // Gives a copy from malloc and its length of 9 without the terminating zero.
    pState->m_pGetData = [](XdndState*, unsigned long, unsigned char** ppData, int* pLength, unsigned long)
    {
        *ppData = reinterpret_cast<unsigned char*>(strdup("from here"));
        *pLength = 9;
    };
    m_window.m_pState = pState;
    m_window.m_pImage->Create(60, 20, {}, 0);
    // Paints 50 - 10 = 40 by 15 - 5 = 10 pixels of the 60 by 20 image. This is the size that
    // IsShown looks for among the windows of the screen.
    m_window.m_pImage->FillRect({10, 5, 50, 15}, 0x3060C0, 255, 255);
    m_window.m_types[0] = peer.GetAtom("text/plain");
    const auto Drag = [&](const std::string& way)
    {
        m_window.m_nAction = -1;
        // The mouse needs a thread of its own, because this one is busy in the message loop, and
        // inside the click handler until the drag is over.
        std::thread hand(
            [&]
            {
                TestScreen::Run("xdotool mousemove " + std::to_string(m_inside.x) + " " + std::to_string(m_inside.y) +
                                " mousedown 1 sleep 0.2 " + way);
                // Only what is painted hangs at the pointer.
                const auto IsShown = []
                { return TestScreen::Run("xwininfo -root -children").find(" 40x10+") != std::string::npos; };
                EXPECT_TRUE(WaitFor(IsShown));
                TestScreen::Run("xdotool sleep 0.2 mouseup 1");
            });
        EXPECT_TRUE(RunUntil([&] { return m_window.m_nAction >= 0; }));
        // The thread uses variables of this call by reference, so it must end before the call
        // does.
        hand.join();
        return m_window.m_nAction;
    };
    // Both points lie in the peer's window, and the second gives one more movement inside it.
    EXPECT_EQ(Drag("mousemove 950 550 sleep 0.1 mousemove 955 555"), long(pState->m_nDefaultAction));
    EXPECT_EQ(peer.GetText(), "from here");
    EXPECT_EQ(Drag("mousemove 20 900 sleep 0.1 mousemove 25 905"), 0);   // the desktop takes nothing

    std::string dropped;
    m_window.SetDropTarget(new Target(dropped), 1);
    // Still inside the window of 400 by 300, so source and target are the same window and the text
    // has to reach Target without the peer.
    const KxPoint other = m_inside + KxPoint{100, 100};
    EXPECT_EQ(Drag("mousemove " + std::to_string(other.x) + " " + std::to_string(other.y)),
              long(pState->m_nDefaultAction));
    EXPECT_EQ(dropped, "from here");
}
