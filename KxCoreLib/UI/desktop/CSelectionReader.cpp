#include "KxCoreLib/UI/desktop/CSelectionReader.h"

#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"

#include <algorithm>
#include <poll.h>

static constexpr auto PATIENCE = std::chrono::seconds(1);   // for the next sign of life
static constexpr auto LONGEST_TRANSFER = std::chrono::seconds(10);
static constexpr int64_t LARGEST = 0x10000000;

CSelectionReader::CSelectionReader() : m_pDisplay(XConnection::GetDisplay())
{
    if (!m_pDisplay)
        return;
    m_nProperty = XConnection::GetAtom("VELMORA_SELECTION");
    m_nWindow = XCreateSimpleWindow(m_pDisplay, DefaultRootWindow(m_pDisplay), 0, 0, 1, 1, 0, 0, 0);
    XSelectInput(m_pDisplay, m_nWindow, PropertyChangeMask);
}

CSelectionReader::~CSelectionReader()
{
    if (m_pDisplay)
        XDestroyWindow(m_pDisplay, m_nWindow);
}

bool CSelectionReader::WaitForEvent(int nType, XEvent& event)
{
    while (!XCheckTypedWindowEvent(m_pDisplay, m_nWindow, nType, &event))
    {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_end - Clock::now());
        pollfd connection{ConnectionNumber(m_pDisplay), POLLIN, 0};
        if (left.count() <= 0 || !XConnection::GetDisplay())
            return false;
        // Another thread's request may take the event off the connection: look again soon.
        poll(&connection, 1, int(std::min<int64_t>(left.count(), 20)));
    }
    return true;
}

bool CSelectionReader::Read(const char* pSelection, unsigned long nType, KxBuffer& data, unsigned long nTime)
{
    data.Empty();
    if (!m_pDisplay)
        return false;
    m_end = Clock::now() + PATIENCE;
    XConvertSelection(m_pDisplay, XConnection::GetAtom(pSelection), nType, m_nProperty, m_nWindow, nTime);
    XEvent event;
    if (!WaitForEvent(SelectionNotify, event) || event.xselection.property != m_nProperty)
        return false;
    // What the owner wrote before its answer is no piece that follows.
    while (XCheckTypedWindowEvent(m_pDisplay, m_nWindow, PropertyNotify, &event))
    {
    }
    if (TakeProperty(data) == XConnection::GetAtom("INCR"))
        return ReadPieces(data);
    return !data.IsEmpty();
}

// Appends the answer and deletes it, which asks for the next piece. Returns its type, 0 without one.
unsigned long CSelectionReader::TakeProperty(KxBuffer& data)
{
    Atom nType = 0;
    int nFormat = 0;
    unsigned long nCount = 0;
    unsigned long nRest = 0;
    unsigned char* pBytes = nullptr;
    if (XGetWindowProperty(m_pDisplay, m_nWindow, m_nProperty, 0, long(LARGEST / 4), true, AnyPropertyType, &nType,
                           &nFormat, &nCount, &nRest, &pBytes) != 0)
        return 0;
    uint8_t* pTarget = nFormat == 8 && nCount > 0 ? data.Extend(int64_t(nCount)) : nullptr;
    if (pTarget)
        std::copy_n(pBytes, nCount, pTarget);
    if (pBytes)
        XFree(pBytes);
    return nType;
}

// An owner that has more than fits a request sends it in pieces, of which an empty one is the last.
bool CSelectionReader::ReadPieces(KxBuffer& data)
{
    const Clock::time_point limit = Clock::now() + LONGEST_TRANSFER;
    data.Empty();
    int64_t nBefore = -1;
    while (data.GetSize() > nBefore)
    {
        m_end = std::min(Clock::now() + PATIENCE, limit);
        nBefore = data.GetSize();
        if (nBefore > LARGEST || !WaitForPiece())
        {
            data.Empty();
            return false;
        }
        TakeProperty(data);
    }
    return !data.IsEmpty();
}

bool CSelectionReader::WaitForPiece()
{
    XEvent event;
    do
    {
        if (!WaitForEvent(PropertyNotify, event))
            return false;
    } while (event.xproperty.atom != m_nProperty || event.xproperty.state != PropertyNewValue);
    return true;
}
