#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class KxBuffer;
class KxLogScope;
struct _XDisplay;

// The monitors as they are when it is made, one of them the current one. Made on the stack and dropped after use. There
// is always at least one monitor; rectangles are in toolkit units.
class KxMonitor
{
public:
    explicit KxMonitor(int nIndex = -1);   // -1: the first

    bool UpdateInfo();
    int GetCount() const { return m_monitors.GetCount(); }
    int GetCurrentIndex() const { return m_nCurrent; }

    // Each leaves the current monitor as it is when none fits.
    bool SelectMonitor(int nIndex);
    bool SelectMonitorByHandle(int64_t nHandle);
    bool SelectMonitorFromRect(const KxRect& rect);
    bool SelectMonitorFromPoint(const KxPoint& point);
    bool SelectMonitorFromCenter(const KxRect& rect);

    KxRect GetMonitorRect() const { return GetRectOf(m_nCurrent); }
    float GetHeight() const { return float(GetMonitorRect().GetHeight()); }
    int64_t GetMonitorHandle() const { return m_nCurrent; }
    double GetRefreshRate() const { return m_monitors[m_nCurrent].m_fRefreshRate; }   // in Hz, 0 when it is not known
    bool GetMonitorNames(KxString& name, KxString& id) const;
    bool GetICCProfile(KxBuffer& profile) const;

    // Place a popup next to an anchor. The result fits the current monitor, so it may be smaller than asked for.
    bool FitVertically(const KxRect& anchor, int nWantedHeight, int& nTop, int& nHeight, int nMaximumHeight,
                       int nOverlap, int nMaximumPercent, bool bAllowAbove, bool bKeepHeight) const;
    // The direction is 1 to the right, -1 to the left.
    bool FitHorizontally(const KxRect& anchor, int nWantedWidth, int& nLeft, int& nWidth, int& nDirection) const;
    KxRect GetPopupRect(const KxRect& anchor, int nWidth, int nHeight, int nMaximumPercent);

    // Where a window of that size opens: in the middle of the anchor, or, without one that can be seen, of the monitor
    // with the pointer. It stays inside that monitor together with its frame, and is no larger.
    static KxRect CalcCenteredRect(KxSize size, const KxRect& anchor);

    static KxSize GetAllMonitorsSize();

private:
    struct XrandrMonitorInfo
    {
        KxRect m_rect;   // in X screen pixels
        KxString m_name;
        KxString m_id;
        double m_fRefreshRate = 0;
    };

    void AddOutputs(KxLogScope& log, _XDisplay* pDisplay);
    void AddMonitor(KxLogScope& log, const KxRect& rect, const KxString& name, double fRefreshRate,
                    unsigned long nMode);
    KxRect GetRectOf(int nIndex) const;
    template <class Test>
    bool SelectFirst(const Test& IsWanted);

    int m_nCurrent = 0;   // always one of them
    KxArray<XrandrMonitorInfo> m_monitors;
};
