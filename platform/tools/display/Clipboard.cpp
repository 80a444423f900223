/*
 * Moves copied content from the window that offered it to a window on a second connection, and
 * serves other programs from there. TakeOver and Forward fetch the content, start the thread if
 * need be and claim the selection through Offer. On the thread, Run takes the requests: Answer
 * writes small contents at once, and Continue feeds large ones piece by piece. Both sides share
 * m_content under its lock, and m_nWakeUp ends the thread's sleep.
 */
#include "platform/tools/display/Clipboard.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <algorithm>
#include <cstdint>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

using Clock = std::chrono::steady_clock;

static constexpr auto PATIENCE = std::chrono::seconds(10);   // with a program that stopped taking pieces
static constexpr size_t PIECE = 1 << 20;                     // that also a slow program takes in that time

// The offset counts in units of 4 bytes, so a property of 5 MiB comes as 4 MiB from offset 0 and 1
// MiB from offset 1 << 20. A missing property has format 0 and type None, and gives an empty
// string.
static std::string ReadProperty(_XDisplay* pDisplay, unsigned long nWindow, unsigned long nProperty, Atom& nType)
{
    constexpr long LENGTH = 1 << 20;   // in units of 4 bytes
    std::string data;
    unsigned long nLeft = 1;
    while (nLeft > 0)
    {
        int nFormat;
        unsigned long nCount;
        unsigned char* pPiece = nullptr;
        if (XGetWindowProperty(pDisplay, nWindow, nProperty, long(data.size() / 4), LENGTH, False, AnyPropertyType,
                               &nType, &nFormat, &nCount, &nLeft, &pPiece) != Success)
            return {};
        if (pPiece && nFormat == 8)
            data.append(reinterpret_cast<char*>(pPiece), nCount);
        XFree(pPiece);
        if (nFormat != 8)
            return {};
    }
    return data;
}

// Both limits come in units of 4 bytes; the extended one is 0 where the server has no big
// requests. 65535 units give 262140 - 64 = 262076 bytes.
static size_t GetLargestPiece(_XDisplay* pDisplay)
{
    const long nExtended = XExtendedMaxRequestSize(pDisplay);
    return size_t(nExtended > 0 ? nExtended : XMaxRequestSize(pDisplay)) * 4 - 64;   // the request has a head
}

static void WriteProperty(_XDisplay* pDisplay, unsigned long nWindow, unsigned long nProperty, unsigned long nType,
                          std::string_view data)
{
    XChangeProperty(pDisplay, nWindow, nProperty, nType, 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(data.data()), int(data.size()));
}

Clipboard::Clipboard(Connection& windows) : m_windows(windows) {}

// The exchange makes one call do the work for each copy. The content is read from a property named
// CLIPBOARD on the owner's window; when there is none, the type stays None and the selection stays
// with its owner.
void Clipboard::TakeOver()
{
    if (!m_bCopied.exchange(false))
        return;
    _XDisplay* pDisplay = m_windows.Get();
    const Atom nClipboard = m_windows.GetAtom("CLIPBOARD");
    const Window nOwner = XGetSelectionOwner(pDisplay, nClipboard);
    if (nOwner == None || nOwner == m_nWindow)
        return;
    Atom nType = None;
    std::string data = ReadProperty(pDisplay, nOwner, nClipboard, nType);
    // Between the two questions another program may have copied something.
    if (nType != None && XGetSelectionOwner(pDisplay, nClipboard) == nOwner && Start())
        Offer({nType, std::move(data)});
}

void Clipboard::Forward(const XEvent& request)
{
    m_bCopied = true;
    TakeOver();
    if (!m_nWindow)
        return;
    // The copy keeps the requestor, so the thread answers the other program directly.
    XEvent event = request;
    XSendEvent(m_windows.Get(), m_nWindow, False, NoEventMask, &event);
    XFlush(m_windows.Get());
}

bool Clipboard::Start()
{
    if (m_thread.joinable() && m_connection.IsAlive())
        return true;
    // A thread that ended with its connection is still joinable, and assigning to it would end the
    // process. The window and the counter must exist before the new thread uses them.
    Stop();
    if (!m_connection.Open())
        return false;
    m_nWindow = XCreateSimpleWindow(m_connection.Get(), DefaultRootWindow(m_connection.Get()), 0, 0, 1, 1, 0, 0, 0);
    m_nWakeUp = eventfd(0, EFD_CLOEXEC);
    m_bStop = false;
    m_thread = std::thread([this] { Run(); });
    return true;
}

void Clipboard::Stop()
{
    if (!m_thread.joinable())
        return;
    // The flag goes first, so that the thread finds it set when the counter wakes it. What follows
    // the join is used by the thread and may go only then.
    m_bStop = true;
    eventfd_write(m_nWakeUp, 1);
    m_thread.join();
    close(m_nWakeUp);
    m_connection.Close();
    m_transfers.clear();
    m_nWindow = 0;
}

void Clipboard::Offer(CContent content)
{
    {
        // Stored before the selection is claimed, since requests may come at once. A running
        // transfer holds the old content by its own pointer.
        std::lock_guard lock(m_lock);
        m_content = std::make_shared<const CContent>(std::move(content));
    }
    XSetSelectionOwner(m_connection.Get(), m_connection.GetAtom("CLIPBOARD"), m_nWindow, CurrentTime);
    XSync(m_connection.Get(), False);
    // A request that came with the answer lies in Xlib's queue, where poll does not see it.
    eventfd_write(m_nWakeUp, 1);
}

void Clipboard::Run()
{
    _XDisplay* pDisplay = m_connection.Get();
    while (!m_bStop && m_connection.IsAlive())
    {
        XEvent event;
        const auto isAny = [](Display*, XEvent*, XPointer) -> int { return True; };
        if (XCheckIfEvent(pDisplay, &event, isAny, nullptr))
        {
            OnEvent(event);
            continue;
        }
        std::erase_if(m_transfers, [now = Clock::now()](const CTransfer& transfer) { return transfer.m_end < now; });
        // Without transfers nothing can time out, so the wait has no limit; otherwise the loop
        // looks about once a second. Reading the counter sets it back to 0, else poll would return
        // at once from then on.
        pollfd files[] = {{ConnectionNumber(pDisplay), POLLIN, 0}, {m_nWakeUp, POLLIN, 0}};
        eventfd_t nCount;
        if (poll(files, std::size(files), m_transfers.empty() ? -1 : 1000) > 0 && files[1].revents)
            eventfd_read(m_nWakeUp, &nCount);
    }
}

void Clipboard::OnEvent(const XEvent& event)
{
    // By deleting the property, a requestor says that it took a piece. Writing one raises
    // PropertyNotify too, but with PropertyNewValue.
    if (event.type == SelectionRequest)
        Answer(event);
    else if (event.type == PropertyNotify && event.xproperty.state == PropertyDelete)
        Continue(event.xproperty.window, event.xproperty.atom);
}

void Clipboard::Answer(const XEvent& event)
{
    const XSelectionRequestEvent& request = event.xselectionrequest;
    const Atom nProperty = request.property == None ? request.target : request.property;   // None: an old program
    XEvent answer{};
    answer.xselection.type = SelectionNotify;
    answer.xselection.requestor = request.requestor;
    answer.xselection.selection = request.selection;
    answer.xselection.target = request.target;
    answer.xselection.time = request.time;
    // The property must be written before the notice goes out, because the requestor reads it
    // then. None tells it that the request was refused.
    answer.xselection.property = Convert(request.requestor, request.target, nProperty) ? nProperty : None;
    XSendEvent(m_connection.Get(), request.requestor, False, NoEventMask, &answer);
    XFlush(m_connection.Get());
}

bool Clipboard::Convert(unsigned long nRequestor, unsigned long nTarget, unsigned long nProperty)
{
    _XDisplay* pDisplay = m_connection.Get();
    std::shared_ptr<const CContent> content;
    {
        std::lock_guard lock(m_lock);
        content = m_content;
    }
    if (!content)
        return false;
    const Atom nTargetsAtom = m_connection.GetAtom("TARGETS");
    if (nTarget == nTargetsAtom)
    {
        const Atom offered[] = {nTargetsAtom, content->m_nType};
        XChangeProperty(pDisplay, nRequestor, nProperty, XA_ATOM, 32, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(offered), int(std::size(offered)));
        return true;
    }
    if (nTarget != content->m_nType)
        return false;
    if (content->m_data.size() <= GetLargestPiece(pDisplay))
    {
        WriteProperty(pDisplay, nRequestor, nProperty, content->m_nType, content->m_data);
        return true;
    }
    // Selected before the property is written, so that its deletion cannot be missed. That
    // deletion brings the first piece; INCR itself carries just the size.
    XSelectInput(pDisplay, nRequestor, PropertyChangeMask);
    const long nSize = long(content->m_data.size());
    XChangeProperty(pDisplay, nRequestor, nProperty, m_connection.GetAtom("INCR"), 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(&nSize), 1);
    m_transfers.push_back({nRequestor, nProperty, std::move(content), 0, Clock::now() + PATIENCE});
    return true;
}

// With 2.5 MiB and a request limit above PIECE, four deletions bring 1 MiB, 1 MiB, 0.5 MiB and an
// empty piece. Each renews the deadline, so PATIENCE limits the pause between pieces, not the
// whole transfer.
void Clipboard::Continue(unsigned long nRequestor, unsigned long nProperty)
{
    const auto transfer = std::find_if(m_transfers.begin(), m_transfers.end(),
                                       [&](const CTransfer& other)
                                       { return other.m_nRequestor == nRequestor && other.m_nProperty == nProperty; });
    if (transfer == m_transfers.end())
        return;
    _XDisplay* pDisplay = m_connection.Get();
    const std::string_view rest = std::string_view(transfer->m_content->m_data).substr(transfer->m_nSent);
    const std::string_view piece = rest.substr(0, std::min(PIECE, GetLargestPiece(pDisplay)));
    WriteProperty(pDisplay, nRequestor, nProperty, transfer->m_content->m_nType, piece);   // an empty one ends it
    XFlush(pDisplay);
    transfer->m_nSent += piece.size();
    transfer->m_end = Clock::now() + PATIENCE;
    if (!piece.empty())
        return;
    XSelectInput(pDisplay, nRequestor, NoEventMask);
    m_transfers.erase(transfer);
}
