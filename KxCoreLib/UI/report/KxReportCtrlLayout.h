#pragma once

#include "KxCoreLib/UI/popups/CAnimatedPosition.h"
#include "KxCoreLib/UI/report/KxReportCtrlData.h"
#include "KxCoreLib/system/KxTimer.h"

#include <atomic>

class CLayoutHelper;

// How a rectangle in content coordinates lies to the view.
enum class KxReportRectClass
{
    Empty,
    Above,
    Below,
    Visible,
};

enum KxReportScrollMode : int
{
    KXRM_MINIMAL = 0,
    KXRM_CENTER = 1,
    KXRM_TOP_LEFT = 2,
    KXRM_LEADING_EDGE = 3,
    KXRM_CENTER_VERTICALLY = 4,
};

// Where the rows of a report control lie. Divides the client area among frame, bars and view, gives every shown item a
// rectangle, keeps the scroll position and finds items by place. Content coordinates begin at the first row's top left
// corner, wherever the view stands. Changes only mark the layout as out of date; whatever asks for a place renews it.
class KxReportCtrlLayout : public KxReportCtrlData
{
public:
    KxReportCtrlLayout() = default;

    // Laying out (KxReportCtrlLayout.cpp)
    void SetDataFlags(uint32_t nFlags) override;
    bool Relayout(bool bForce) override;
    KxSize GetIdealSize(bool bWithFrame) override;

    // Finding items (KxReportCtrlLayoutFind.cpp)
    bool GetVisibleRowStats(int* pCount, int* pFirstRow, int* pLastRow) override;
    KxReportCtrlItem* GetItemAt(int nIndex) override;
    int GetItemIndex(KxReportCtrlItem* pItem) override;

    // Scrolling (KxReportCtrlLayoutScroll.cpp). A view state is what callers keep while they fill the control anew.
    bool EnsureVisible(KxReportCtrlItem* pItem, bool bWithChildren, int nMode, bool bFlag) override;
    virtual int GetMaxScrollX();
    virtual int GetMaxScrollY();
    virtual bool GetViewState(KxStringArray& state, bool bFlag);
    virtual bool SetViewState(const KxStringArray& state, bool bFlag, bool bRestoreData, bool bRestoreScroll);

    // Finding items by place (KxReportCtrlLayoutFind.cpp)
    // The item at a point of the window; the code says which part or column. bSearchAll looks outside the view too.
    virtual KxReportCtrlItem* HitTestItem(const KxPoint& point, int* pCode, bool bSearchAll);
    KxReportCtrlItem* ItemFromPoint(const KxPoint& point, int* pCode = nullptr)
    {
        return HitTestItem(point, pCode, false);
    }
    virtual bool GetVisibleRange(int* pColumns, int* pRows, int* pFirst, int* pLast);
    virtual int GetRowExtentPercentile(int nSamples, double dFraction);

    virtual bool ScrollRectIntoView(const KxRect& rect, int nMode, int nMargin,
                                    bool bFlag);   // (KxReportCtrlLayoutScroll.cpp)

    // Hooks of the layers above (KxReportCtrlLayout.cpp)
    virtual bool AdjustReportRect(CLayoutHelper& layout);   // takes room for a header or a find bar
    virtual bool OnBeginLayout();
    virtual bool OnEndLayout();
    virtual bool OnBeginItemLayout();
    virtual void StartRedrawThread();
    virtual void StopRedrawThread();
    virtual bool GetScrollbarThickness(int* pVertWidth, int* pHorzHeight);
    virtual bool IsVScrollbarNeeded(const KxRect& view);
    virtual bool IsHScrollbarNeeded(const KxRect& view);
    virtual bool UpdateScrollbars();
    virtual bool PlaceScrollbars(const KxRect& vert, const KxRect& horz, const KxRect& stump);
    virtual bool CanScrollX();
    virtual bool CanScrollY();
    virtual int GetMinItemWidth();                             // -1 for none
    virtual int GetItemChildIndent(KxReportCtrlItem* pItem);   // -1: the usual one

    // The rectangles of the last layout, in client coordinates. The client's is called outer here, because the window
    // has a function of the other name.
    KxRect GetOuterRect();
    KxRect GetInnerRect();    // without the frame
    KxRect GetReportRect();   // without margins, header and find bar
    KxRect GetViewRect(bool bRelayout);
    void OnRowMade(KxReportCtrlItem* pRow);   // one of the rows on demand
    int GetContentWidth() const { return m_nContentWidth; }
    int GetLayoutPasses() const { return m_nLayoutPasses; }

    void SetItemsPerRow(int nItems);
    void SetLayoutDirty(bool bDirty = true, bool bRelayoutNow = false);
    void SetHorizontalDirty(bool bDirty, bool bRelayoutNow);

    // Coordinates (KxReportCtrlLayoutFind.cpp)
    void ContentToView(KxRect& rect, bool bSubtractScroll, bool bAddViewOrigin);
    void ViewToContent(KxRect& rect, bool bAddScroll = true, bool bSubtractViewOrigin = true);
    KxRect ContentToWindow(KxRect rect, bool bSubtractScroll);
    KxRect ContentToScreen(KxRect rect, bool bSubtractScroll);
    int ContentToViewY(int y, bool bSubtractScroll, bool bAddViewOrigin);
    KxRect GetItemRect(KxReportCtrlItem* pItem, bool bSubtractScroll, bool bAddViewOrigin, bool bWithChildren);
    KxRect GetContentRect(KxReportCtrlItem* pItem) { return GetItemRect(pItem, false, false, false); }
    KxRect GetShownRect(KxReportCtrlItem* pItem) { return GetItemRect(pItem, true, true, false); }   // in the window
    KxRect GetShownRectWithChildren(KxReportCtrlItem* pItem) { return GetItemRect(pItem, true, true, true); }

    // What the view shows (KxReportCtrlLayoutFind.cpp)
    KxReportRectClass ClassifyRect(const KxRect& rect);
    bool IsRectVisible(const KxRect& rect, bool bNotAbove, bool bNotBelow);
    bool IsItemVisible(KxReportCtrlItem* pItem, bool bNotAbove = true, bool bNotBelow = true);
    KxReportCtrlItem* GetFirstVisibleItem();
    KxReportCtrlItem* GetNextVisibleItem(KxReportCtrlItem* pItem);
    int GetFirstVisibleIndex();
    int GetPageRowCount();
    // Corners in content coordinates, in any order.
    void SelectItemsInRect(const KxPoint& a, const KxPoint& b, bool bAdd, int nMode);

    // Scroll position (KxReportCtrlLayoutScroll.cpp). The shown one follows the target while a smooth scroll runs.
    int GetScrollPosX() const;
    int GetScrollPosY() const;
    KxPoint GetScrollPos() const { return {GetScrollPosX(), GetScrollPosY()}; }
    int GetTargetScrollX() const { return m_nScrollX; }
    int GetTargetScrollY() const { return m_nScrollY; }
    bool SetScrollPos(int x, int y);   // -1 leaves an axis as it is
    bool StepScrollAnimation();        // whether what is shown moved

    bool m_bBorder = false;   // a frame of one pixel
    KxRect m_rcMargins{};     // widths, between the frame and the rows
    bool m_bNarrowIndentTop = false;
    bool m_bNarrowIndentDeep = false;
    bool m_bFullWidthRows = false;   // rows reach to the end of the widest
    bool m_bPaged = false;           // every item fills the view

protected:
    KxRect m_rcClient{};
    KxRect m_rcInner{};
    KxRect m_rcReport{};
    KxRect m_rcView{};
    int m_nContentWidth = -1;
    int m_nContentHeight = -1;
    int m_nMaxColumn = 0;
    int m_nScrollX = 0;
    int m_nScrollY = 0;
    CAnimatedPosition m_posScroll{nullptr};
    KxTimer m_timerAnimation;
    bool m_bAnimating = false;
    int m_nItemsPerRow = 1;
    std::atomic<bool> m_bLayoutDirty{true};
    bool m_bInLayout = false;
    bool m_bHorizontalDirty = false;
    std::atomic<bool> m_bScrollbarsDirty{false};
    bool m_bSettingScroll = false;   // positions are the target's
    int m_nLayoutPasses = 0;

private:
    struct CBarRects
    {
        KxRect m_vertical{};
        KxRect m_horizontal{};
        KxRect m_stump{};
    };
    // Where the next row goes.
    struct CPlace
    {
        int x = 0;
        int y = 0;
        int nRow = 0;
    };

    // Steps of a layout (KxReportCtrlLayout.cpp)
    void LayOut();
    CBarRects DivideClient(KxSize bars);
    bool DropNeedlessBar(KxSize& bars);
    void LayOutItems();
    bool LayOutRowsOnDemand();
    void PlaceRowOnDemand(KxReportCtrlItem* pRow);
    void ResetItems(KxReportCtrlItem* pParent);
    void LayOutChildren(KxReportCtrlItem* pParent, CPlace& place);
    void LayOutRow(KxReportCtrlItem* pFirst, CPlace& place);
    void PlaceItem(KxReportCtrlItem* pItem, const CPlace& place, int nColumn, int nColumns);

    KxReportCtrlItem* FindStartOfView();                        // (KxReportCtrlLayoutFind.cpp)
    KxReportCtrlItem* GetTileBeside(KxReportCtrlItem* pItem);   // (KxReportCtrlLayoutFind.cpp)
    void SnapToPage();                                          // (KxReportCtrlLayoutScroll.cpp)

    KxPointerArray<KxReportCtrlItem> m_indexedItems;   // items by their running index
    int m_nPlacedWidth = -1;                           // of the view for which the items were placed; -1: they must be
    int m_nMinItemWidth = -1;
    int m_nRowHeight = 0;   // of each row on demand, once they are laid out
};
