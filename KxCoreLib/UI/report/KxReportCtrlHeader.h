#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

class KxColumnReportCtrl;

// The bar above the rows: owns the columns, lays them out, and lets the user click, size and move them. What the user
// does it hands to its owner; it neither sorts nor stores anything. An index is a place in the array of columns, an
// order the place on the screen.
class KxReportCtrlHeader : public KxControlWnd
{
public:
    enum Alignment   // of the heading; the cells below it begin at their left
    {
        ALIGN_LEFT = 0,
        ALIGN_RIGHT = 1,
        ALIGN_CENTER = 2
    };

    struct CColumn
    {
        KxString m_strText;
        int m_nFormat = ALIGN_LEFT;
        int m_nWidth = 100;
        int m_nIndex = 0;
        int m_nOrder = 0;
        KxRect m_rcColumn{};   // in content coordinates
        KxRect m_rcText{};     // of the last paint, in the header's client coordinates
        bool m_bShowTooltip = false;
        bool m_bFixed = false;   // does not scroll
    };

    enum HitMode
    {
        HIT_COLUMN = 0,
        HIT_X = 1,         // whatever the height
        HIT_DIVIDER = 2,   // at the right edge of the column
        HIT_TARGET = 3     // where a dragged column would go
    };

    // Window (KxReportCtrlHeader.cpp). Creates itself as a child of the owner.
    explicit KxReportCtrlHeader(KxColumnReportCtrl* pOwner);
    void OnSize(CLayoutHelper* pLayout) override;
    void OnInitialize() override;

    // Pointer, and the key that ends a drag (KxReportCtrlHeaderInput.cpp)
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseLeave() override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnRButtonUp(const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    void OnLClick(const KxPoint& point) override;
    void OnLDoubleClick(const KxPoint& point) override;
    bool IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime) override;
    int OnGetCursor(const KxPoint& point) override;
    KxString GetTooltipText(const KxPoint& point) override;

    // Painting (KxReportCtrlHeaderDraw.cpp)
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    // bLive: what the screen shows, not the picture of a column that is dragged.
    void DrawColumn(CGDIBuffer* pBuffer, int nIndex, const KxRect& rect, int nState, bool bLive);

    // Columns (KxReportCtrlHeader.cpp). Indexes out of range give -1, false or an empty rectangle.
    int GetCount() const { return m_arrColumns.GetCount(); }
    CColumn* GetColumn(int nIndex) const;
    void GetColumns(KxPointerArray<CColumn>& columns, bool bSorted) const;   // bSorted: as on the screen
    int GetColumnOrder(int nIndex) const;
    int FindColumnByOrder(int nOrder) const;
    KxRect GetColumnRect(int nIndex, bool bScrolled = true, bool bInView = false);
    static int ClampWidth(int nWidth);                    // to what a column may have
    int HitTestColumn(const KxPoint& point, int nMode);   // in the header's client coordinates
    void RelayoutColumns(bool bNotify);
    int InsertColumn(CColumn* pColumn, int nPosition);   // takes the column
    bool DeleteColumn(int nIndex);
    bool DeleteAllColumns();
    bool SetColumnText(int nIndex, const KxString& text);
    bool SetColumnWidth(int nIndex, int nWidth);
    bool MoveColumn(int nIndex, int nOrder, bool bNotify);
    bool IsTracking() const;   // the user is sizing or moving a column, or the owner is busy with a click

private:
    int FindDropPlace(int nIndex, bool bRightHalf);                           // (KxReportCtrlHeader.cpp)
    void TrackDivider(const KxPoint& point);                                  // (KxReportCtrlHeaderInput.cpp)
    void TellOwner(void (KxColumnReportCtrl::*pHandler)(int), int nColumn);   // (KxReportCtrlHeaderInput.cpp)

    // (KxReportCtrlHeaderDraw.cpp)
    void DrawDraggedColumn(CGDIBuffer* pBuffer, const KxPoint& pointer);
    int DrawSortMark(CGDIBuffer* pBuffer, const KxRect& rect, int nRank, bool bAscending, uint32_t nColor);
    void DrawRank(CGDIBuffer* pBuffer, CLayoutHelper& layout, int nRank, uint32_t nColor);

    KxColumnReportCtrl* m_pOwner;   // which owns this
    KxOwnedPtrArray<CColumn> m_arrColumns;
    int m_nPressColumn = -1;
    KxPoint m_ptPress{};
    int m_nResizeColumn = -1;   // whose right edge is dragged
    int m_nOldWidth = 0;        // of that column
    bool m_bResized = false;
    int m_nGrabOffset = 0;   // from the pointer to that edge
    int m_nDragColumn = -1;
};
