#pragma once

#include "interfaces/KxGeometry.h"

class CGDIBuffer;
struct KxItemState;

// Draws one row in place of the row itself, and may keep pictures for it. The control's cache owns these and hands them
// from rows that scroll away to rows that come into view.
class KxReportCtrlDrawItem
{
public:
    virtual ~KxReportCtrlDrawItem() = default;
    virtual void Reserved2() {}
    virtual void Reset(bool bAll) = 0;
    virtual bool Draw(CGDIBuffer* pBuffer, const KxItemState& state) = 0;
    virtual void Reserved5() {}
    virtual KxRect GetRect() { return {}; }
    virtual void Animate(double /*dMilliseconds*/, const KxPoint& /*pointer*/, bool /*bPointerOver*/) {}
    virtual int GetCursor(const KxPoint& /*point*/) { return 0; }
    virtual void OnMouseOver(const KxPoint& /*point*/) {}
};

class KxReportCtrlDrawItemFactory
{
public:
    virtual ~KxReportCtrlDrawItemFactory() = default;
    virtual KxReportCtrlDrawItem* CreateDrawItem() = 0;
    virtual void BeginUpdate() {}
};
