#pragma once

#include "KxCoreLib/UI/report/IAUIHeaderOwner.h"
#include "KxCoreLib/UI/report/KxReportCtrlEx.h"
#include "KxCoreLib/UI/report/KxReportCtrlHeader.h"

#include <memory>

enum KxColumnSizeMode : int
{
    KXCS_CONTENT = 0,
    KXCS_FILL = 1,     // as wide as the content, then all of the width
    KXCS_SHRINK = 2,   // as wide as the content, or less when there is no room
    KXCS_EQUAL = 3,
    KXCS_CUSTOM = 4,
};

// A report control with columns and a header bar above them. A column is known by its index in the header; the user
// changes only its position on the screen.
class KxColumnReportCtrl : public KxReportCtrlEx, public IAUIHeaderOwner
{
public:
    // (KxColumnReportCtrl.cpp)
    KxColumnReportCtrl();
    ~KxColumnReportCtrl() override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    void AdjustItemInvalidateRect(KxRect& rect, int nColumn) override;
    void SetDataFlags(uint32_t nFlags) override;
    bool AdjustReportRect(CLayoutHelper& layout) override;
    int GetColumnPosition(int nColumn) override;
    int GetColumnAtPosition(int nPosition) override;
    int GetColumnCount() override;
    bool CanEditCell(const KxPointerArray<KxReportCtrlItem>& items, int nColumn) override;
    KxRect GetEditRect(const KxPointerArray<KxReportCtrlItem>& items, int nColumn) override;

    // 318
    void GetColumnClipLeft(int nColumn, int& nLeft) override;   // where columns that do not scroll end
    bool GetColumnSortState(int nColumn, int* pRank, bool* pAscending) override;
    // 320
    bool IsColumnSizable(int nColumn) override;
    KxReportCtrlItem* HitTestItem(const KxPoint& point, int* pColumn, bool bSearchAll) override;
    virtual void OnColumnMoved(int nColumn, int nCount);
    virtual void OnColumnClick(int nColumn);   // sorts by it
    virtual void OnColumnRightClick(int nColumn);
    virtual bool HasColumns();
    virtual bool OnColumnsSized();
    virtual bool CanSizeColumn(int nColumn);
    virtual int MeasureCell(int nColumn, KxReportCtrlItem* pItem, IKxFont* pFont);   // below 1: not counted
    virtual int GetFixedColumnWidth(int nColumn);                                    // 0: measured

    // 330
    virtual int GetColumnExtraWidth(int nColumn);
    virtual bool IsColumnWidthLocked(int nColumn);
    virtual bool UsePercentileWidth();   // a few very long texts do not widen a column
    virtual int GetMeasureSampleRows();
    virtual int GetCellMeasureWeight();   // of the font
    virtual int GetAutoSizeMode();        // KxColumnSizeMode, -1 for none
    virtual bool SizeColumnsCustom(int nWidth);
    int GetMinItemWidth() override;   // the right edge of the last column

    int GetContentWidth() { return GetMinItemWidth(); }

    // Columns (KxColumnReportCtrl.cpp). Without a header they answer 0, false, -1 or nothing. The texts of rows move
    // with their columns, also when one is inserted or deleted before them.
    KxReportCtrlHeader* GetHeader(bool bCreate);
    // At an index; on the screen it is the last one until somebody moves it. Width -1: 100.
    int InsertColumn(int nIndex, const wchar_t* pText, int nAlignment, int nWidth);
    void AddColumn(const KxString& text, int nAlignment, int nWidth);
    bool DeleteColumn(int nColumn);
    bool DeleteAllColumns();
    KxString GetColumnText(int nColumn);
    bool SetColumnText(int nColumn, const KxString& text);
    bool SetColumnWidth(int nColumn, int nWidth);   // below 0: that of the view
    KxRect GetColumnRect(int nColumn, bool bScrolled = true, bool bInView = true);
    int GetColumnWidth(int nColumn);
    bool GetColumnOrder(KxNumberArray<int>& columns);
    bool MoveColumn(int nColumn, int nPosition, bool bNotify = false, bool bRemember = false);
    bool RestoreColumnPosition(int nColumn);   // where a remembering move took it from

    // Cells (KxColumnReportCtrl.cpp), in client coordinates
    KxRect GetCellRect(KxReportCtrlItem* pItem, int nColumn);
    bool GetItemCellRects(KxReportCtrlItem* pItem, KxArray<KxRect>& rects);   // empty where a column is out of sight
    bool DrawColumnLines(IKxImage* pImage, const KxPoint& topLeft, const KxPoint& bottomRight);

    // Rows from arrays, which may be null or too short (KxColumnReportCtrl.cpp)
    bool AddItems(const KxStringArray& texts, int nSelectIndex, const KxNumberArray<int>* pImages,
                  const KxNumberArray<int>* pChecks, const KxNumberArray<int>* pGrayed);
    int GetColumnTexts(KxStringArray& texts, int nColumn, bool bSkipEmpty, bool bSelectedOnly);   // the number of rows

    // Widths (KxColumnReportCtrlSizing.cpp). Last column -1: all; width -1: what can be used.
    int GetUsableWidth(bool bReserveScrollBar);
    bool SizeColumns(int nFirst, int nLast, int nMode, int nWidth);
    bool MeasureColumns(KxNumberArray<int>& widths, KxNumberArray<int>& columns, int nFirst, int nLast, int* pWidth,
                        int nMode);
    void UpdateContentWidth(int nLeft, int nRight, bool bFillSingleColumn);

    bool m_bHeaderVisible = true;
    bool m_bInHeaderCallback = false;   // a click on the header is being handled
    bool m_bSizing = false;             // the control changes widths from within its layout

protected:
    bool m_bVirtualRows = false;   // a click on a caption does not sort them

private:
    void SizeColumnsToView(int nWidth);     // (KxColumnReportCtrl.cpp)
    int GetVerticalBarWidth();              // (KxColumnReportCtrl.cpp)
    void MoveTexts(int nFree, int nLast);   // (KxColumnReportCtrl.cpp)
    void FitWidths(KxNumberArray<int>& widths, const KxNumberArray<int>& columns, int nWidth,
                   bool bGrow);   // (KxColumnReportCtrlSizing.cpp)

    std::unique_ptr<KxReportCtrlHeader> m_pHeader;
    int m_nColumnsWidth = -1;
    KxSize m_lastClientSize{};
    KxMap<int, int, int, int> m_savedPositions;   // by column
};
