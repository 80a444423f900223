#include "KxCoreLib/UI/desktop/KxMonitor.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxRectGeometry.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "interfaces/IKxDisplayService.h"

#include <algorithm>
#include <limits>
#include <memory>

KxMonitor::KxMonitor(int nIndex)
{
    UpdateInfo();
    SelectMonitor(nIndex);
}

static double GetModeRate(const XRRScreenResources& resources, RRMode nMode)
{
    for (int n = 0; n < resources.nmode; n++)
    {
        const XRRModeInfo& mode = resources.modes[n];
        if (mode.id == nMode && mode.hTotal && mode.vTotal)
            return double(mode.dotClock) / (double(mode.hTotal) * mode.vTotal);
    }
    return 0;
}

void KxMonitor::AddMonitor(KxLogScope& log, const KxRect& rect, const KxString& name, double fRefreshRate,
                           unsigned long nMode)
{
    m_monitors.Add({rect, name, name, fRefreshRate});
    log.LogFormatEx(L"Screen width = %d height = %d x = %d, y = %d, rrmode = %d", rect.GetWidth(), rect.GetHeight(),
                    rect.left, rect.top, int(nMode));
}

void KxMonitor::AddOutputs(KxLogScope& log, Display* pDisplay)
{
    const std::unique_ptr<XRRScreenResources, decltype(&XRRFreeScreenResources)> resources(
        XRRGetScreenResourcesCurrent(pDisplay, DefaultRootWindow(pDisplay)), XRRFreeScreenResources);
    for (int n = 0; resources && n < resources->noutput; n++)
    {
        const std::unique_ptr<XRROutputInfo, decltype(&XRRFreeOutputInfo)> output(
            XRRGetOutputInfo(pDisplay, resources.get(), resources->outputs[n]), XRRFreeOutputInfo);
        // A connected output that is switched off has no CRTC; asking about it is an X error.
        if (!output || output->connection != RR_Connected || !output->crtc)
            continue;
        const std::unique_ptr<XRRCrtcInfo, decltype(&XRRFreeCrtcInfo)> crtc(
            XRRGetCrtcInfo(pDisplay, resources.get(), output->crtc), XRRFreeCrtcInfo);
        if (!crtc || !crtc->width || !crtc->height)
            continue;
        KxString name;
        name.SetNarrow(output->name, output->nameLen);
        AddMonitor(log, KxRect::At({crtc->x, crtc->y}, {int(crtc->width), int(crtc->height)}), name,
                   GetModeRate(*resources, crtc->mode), crtc->mode);
    }
}

bool KxMonitor::UpdateInfo()
{
    KxLogScope log(1, L"KxMonitor::UpdateInfo", true);
    m_nCurrent = 0;
    m_monitors.RemoveAll();
    Display* pDisplay = XConnection::GetDisplay();
    if (pDisplay)
        AddOutputs(log, pDisplay);
    if (m_monitors.IsEmpty())
    {
        const int nScreen = pDisplay ? DefaultScreen(pDisplay) : 0;
        const KxSize size =
            pDisplay ? KxSize{DisplayWidth(pDisplay, nScreen), DisplayHeight(pDisplay, nScreen)} : KxSize{};
        AddMonitor(log, KxRect::At({}, size), L"Default Screen", 0, 0);
    }
    log.LogFormat(L"%d non-zero size screens found", m_monitors.GetCount());
    return true;
}

bool KxMonitor::SelectMonitor(int nIndex)
{
    if (nIndex < 0 || nIndex >= m_monitors.GetCount())
        return false;
    m_nCurrent = nIndex;
    return true;
}

bool KxMonitor::SelectMonitorByHandle(int64_t nHandle)
{
    return nHandle >= 0 && nHandle < m_monitors.GetCount() && SelectMonitor(int(nHandle));
}

static double GetArea(const KxRect& rect)
{
    return rect.IsEmpty() ? 0 : double(rect.GetWidth()) * rect.GetHeight();
}

bool KxMonitor::SelectMonitorFromRect(const KxRect& rect)
{
    const auto IsInside = [&](const KxRect& monitor)
    {
        return rect.left >= monitor.left && rect.top >= monitor.top && rect.right <= monitor.right &&
               rect.bottom <= monitor.bottom;
    };
    const auto IsHalfInside = [&](const KxRect& monitor)
    { return double(rect.GetWidth()) * rect.GetHeight() * 0.5 <= GetArea(rect.GetIntersection(monitor)); };
    const auto Touches = [&](const KxRect& monitor) { return rect.Intersects(monitor); };
    return SelectFirst(IsInside) || SelectFirst(IsHalfInside) || SelectFirst(Touches);
}

template <class Test>
bool KxMonitor::SelectFirst(const Test& IsWanted)
{
    for (int n = 0; n < m_monitors.GetCount(); n++)
        if (IsWanted(GetRectOf(n)))
            return SelectMonitor(n);
    return false;
}

bool KxMonitor::SelectMonitorFromPoint(const KxPoint& point)
{
    return SelectMonitorFromRect(KxRect::At(point, {1, 1}));
}

bool KxMonitor::SelectMonitorFromCenter(const KxRect& rect)
{
    return SelectMonitorFromPoint({(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2});
}

KxRect KxMonitor::GetRectOf(int nIndex) const
{
    const KxRect rect = m_monitors[nIndex].m_rect;
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    return pScaler ? pScaler->RectFromPixels(rect, 2) : rect;
}

bool KxMonitor::GetMonitorNames(KxString& name, KxString& id) const
{
    name = m_monitors[m_nCurrent].m_name;
    id = m_monitors[m_nCurrent].m_id;
    if (name.IsEmpty())
        name.Format(L"Monitor #%d", m_nCurrent);
    if (id.IsEmpty())
        id.Format(L"UUID-Monitor-%d", m_nCurrent);
    return true;
}

bool KxMonitor::GetICCProfile(KxBuffer& profile) const
{
    Display* pDisplay = XConnection::GetDisplay();
    if (!pDisplay)
        return false;
    Atom nType = 0;
    int nFormat = 0;
    unsigned long nItems = 0;
    unsigned long nRest = 0;
    unsigned char* pData = nullptr;
    const bool bRead =
        XGetWindowProperty(pDisplay, DefaultRootWindow(pDisplay), XConnection::GetAtom("_ICC_PROFILE"), 0, 0x8000000,
                           false, XA_CARDINAL, &nType, &nFormat, &nItems, &nRest, &pData) == 0;
    const bool bTaken = bRead && nFormat == 8 && nItems > 0 && nRest == 0 && profile.Set(pData, int64_t(nItems));
    if (pData)
        XFree(pData);
    return bTaken;
}

bool KxMonitor::FitVertically(const KxRect& anchor, int nWantedHeight, int& nTop, int& nHeight, int nMaximumHeight,
                              int nOverlap, int nMaximumPercent, bool bAllowAbove, bool bKeepHeight) const
{
    const KxRect monitor = GetMonitorRect();
    int nLimit = nMaximumHeight > 0 ? nMaximumHeight : std::numeric_limits<int>::max();
    if (nMaximumPercent > 0)
        nLimit = std::min(nLimit, monitor.GetHeight() * nMaximumPercent / 100);
    const int nWanted = std::min(nLimit, nWantedHeight);
    const int nBelow = monitor.bottom - anchor.bottom;
    const int nAbove = anchor.bottom - monitor.top;
    if (bAllowAbove && nAbove > nBelow && nWanted > nBelow)
    {
        nTop = std::max(anchor.top - nWanted + nOverlap, monitor.top);
        nHeight = std::min(nWanted, (bKeepHeight ? monitor.bottom : anchor.top) - nTop);
        return true;
    }
    const int nRaise = bKeepHeight ? std::max(nWanted - nBelow, 0) : 0;
    nTop = std::max(anchor.bottom - nRaise - nOverlap, monitor.top);
    nHeight = std::min(nWanted, monitor.bottom - nTop);
    return true;
}

bool KxMonitor::FitHorizontally(const KxRect& anchor, int nWantedWidth, int& nLeft, int& nWidth, int& nDirection) const
{
    const KxRect monitor = GetMonitorRect();
    nWidth = std::min(monitor.GetWidth(), nWantedWidth);
    const bool bFitsRight = nDirection >= 0 && anchor.left + nWidth <= monitor.right;
    nDirection = !bFitsRight && anchor.right - monitor.left > monitor.right - anchor.left ? -1 : 1;
    const auto Limit = [&](int x) { return std::max(std::min(x, monitor.right), monitor.left); };
    nLeft = nDirection > 0 ? Limit(anchor.left) : Limit(anchor.right) - nWidth;
    nLeft = std::max(std::min(nLeft, monitor.right - nWidth), monitor.left);
    return true;
}

KxRect KxMonitor::GetPopupRect(const KxRect& anchor, int nWidth, int nHeight, int nMaximumPercent)
{
    SelectMonitorFromPoint(anchor.GetTopLeft());
    KxPoint topLeft;
    KxSize size;
    int nDirection = 1;
    FitVertically(anchor, nHeight, topLeft.y, size.cy, -1, 0, nMaximumPercent, true, true);
    FitHorizontally(anchor, nWidth, topLeft.x, size.cx, nDirection);
    return KxRect::At(topLeft, size);
}

// What the panels of the desktop and the frame of a window leave of a monitor. Window managers tell how large a frame
// is only once it is there, so there is room for a thick one.
static KxRect GetRoomForWindow(const KxRect& monitor)
{
    constexpr KxRect FRAME{4, 36, 4, 4};
    KxRect room = monitor.GetIntersection(XConnection::GetWorkArea());
    if (room.IsEmpty())
        room = monitor;
    const KxRect frame = ScaleRectForDPI(FRAME, 0);
    return {room.left + frame.left, room.top + frame.top, room.right - frame.right, room.bottom - frame.bottom};
}

KxRect KxMonitor::CalcCenteredRect(KxSize size, const KxRect& anchor)
{
    KxMonitor monitor;
    const bool bAnchored = !anchor.IsEmpty() && monitor.SelectMonitorFromCenter(anchor);
    if (!bAnchored)
        monitor.SelectMonitorFromPoint(KxWndTools::GetCursorPos());
    const KxRect area = monitor.GetMonitorRect();
    const KxRect room = GetRoomForWindow(area);
    const int nWidth = std::min(size.cx, room.GetWidth());
    const int nHeight = std::min(size.cy, room.GetHeight());
    KxRect rect = CLayoutHelper(bAnchored ? anchor : area).GetCenteredRect(nWidth, nHeight, 0, true);
    MoveRectInsideRect(rect, room, true);
    return rect;
}

KxSize KxMonitor::GetAllMonitorsSize()
{
    const KxMonitor monitors;
    KxLogScope log(1, L"KxMonitor::GetAllMonitorsSize", true);
    KxRect all;
    for (int n = 0; n < monitors.GetCount(); n++)
    {
        const KxRect rect = monitors.GetRectOf(n);
        log.LogFormat(L" Size =  %d,%d", rect.GetWidth(), rect.GetHeight());
        all = {std::min(all.left, rect.left), std::min(all.top, rect.top), std::max(all.right, rect.right),
               std::max(all.bottom, rect.bottom)};
    }
    return all.GetSize();
}
