#pragma once

#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"
#include "KxCoreLib/UI/report/KxListReportCtrlItem.h"

class IKxFont;

// A flat list with columns, addressed by row. Rows may be virtual: the control then knows only their number, and a
// derived class says what they show.
class KxListReportCtrl : public KxColumnReportCtrl
{
public:
    struct CCell;

    enum ImageId
    {
        IMAGE_ROWS = 1,
        IMAGE_CHECKS = 2   // three frames: unchecked, checked, mixed
    };

    // (KxListReportCtrl.cpp)
    KxListReportCtrl();
    ~KxListReportCtrl() override;
    const char* GetClassName() override { return "KxListReportCtrl"; }
    bool IsKindOf(const char* pClassName) override;
    bool DrawBackground(CGDIBuffer* pBuffer, const KxRect& rect, const KxRect& clip, bool bDisabled) override;
    bool CanSizeColumn(int nColumn) override;

    // Cells (KxListReportCtrlCell.cpp)
    int OnGetCursor(const KxPoint& point) override;
    bool OnItemHover(KxReportCtrlItem* pItem, int nColumn, const KxPoint& point) override;   // whether it is a link
    bool CanStartLasso(const KxPoint& point) override;
    int MeasureCell(int nColumn, KxReportCtrlItem* pItem, IKxFont* pFont) override;

    // 338 (KxListReportCtrl.cpp)
    void SetCheckBoxes(bool bOn) override;
    virtual void CustomizeCell(CCell& cell);   // for each cell that is drawn, measured or hit
    virtual bool DrawEmptyList(CGDIBuffer* pBuffer, const KxPoint& topLeft, const KxPoint& bottomRight);
    virtual void GetVirtualItemText(int nRow, int nColumn, KxString& text, KxReportCtrlItem* pItem);
    virtual void GetVirtualItemImage(int nRow, int& nImage);
    KxReportCtrlItem* CreateItem(KxReportCtrlItem* pParent) override;

    // Rows (KxListReportCtrl.cpp). A row that does not exist gives 0, false, -1 or null.
    using KxColumnReportCtrl::DeleteItem;
    using KxColumnReportCtrl::EnsureVisible;
    using KxColumnReportCtrl::GetItemData;
    using KxColumnReportCtrl::GetItemImage;
    using KxColumnReportCtrl::InsertItem;
    using KxColumnReportCtrl::Scroll;
    using KxColumnReportCtrl::SetItemData;
    using KxColumnReportCtrl::SetItemText;
    KxReportCtrlItem* InsertItem(int nRow, const wchar_t* pText, int nImage = -1);   // -1: none
    void DeleteItem(int nRow);
    bool SetItemText(int nRow, int nColumn, const KxString& text);
    uint64_t GetItemData(int nRow);
    bool SetItemData(int nRow, uint64_t nData);
    int GetItemState(int nRow, int nMask);                // KXRI_SELECTED is all there is
    bool SetItemState(int nRow, int nState, int nMask);   // row -1: all
    int GetCheck(int nRow);
    int SetCheck(int nRow, int nState);
    bool EnsureVisible(int nRow, int nIgnored, bool bFlag, int nMode);
    KxReportCtrlItem* GetFirstSelectedItem();
    int GetNextSelectedRow(KxReportCtrlItem*& pPosition);   // the row there; the position moves on
    int GetItemImage(int nRow);
    void GetItemIcons(int nRow, KxNumberArray<int>& icons);
    int GetMaxItemIcons();
    int GetRowsPerPage();
    bool GetRowRect(int nRow, KxRect* pRect, int nMode);   // mode 1: the square at its left
    bool GetCellRectAt(int nRow, int nColumn, KxRect* pRect);
    bool Scroll(KxSize delta);
    bool SetItemCount(int nCount);   // virtual rows; ends an open edit without its value
    IKxImage* GetImage(int nId);
    void SetImage(IKxImage* pImage, int nId);   // keeps a copy; null removes it
    void UseSmallIconImages();
    bool GetEmptyAreas(KxRect& above, KxRect& below, int& nRowHeight);

    // Cells (KxListReportCtrlCell.cpp). What a cell's text covers, in client coordinates.
    using KxColumnReportCtrl::GetCellTextRect;
    KxRect GetCellTextRect(KxReportCtrlItem* pItem, int nColumn, bool* pTruncated);
    KxRect GetCheckRect(KxReportCtrlItem* pItem);
    KxRect GetIconsRect(KxReportCtrlItem* pItem);

    bool DeleteAllItems() override;
    void ReleaseRow(KxListReportCtrlItem* pRow);   // the only way for a row to go

private:
    void DeleteMadeRows(int nFirst);                                               // (KxListReportCtrl.cpp)
    CCell MakeCell(KxReportCtrlItem* pItem, int nColumn, const KxPoint* pPoint);   // (KxListReportCtrlCell.cpp)

    KxOwnedPtrMap<int, int, IKxImage> m_images;
    CBlockDataContainer m_rows;      // memory of the rows
    std::vector<void*> m_freeRows;   // of rows that went one by one
    int m_nPoolRows = 0;             // that live in it
    int m_nMaxItemIcons = -1;        // of any row; -1: not counted since the last paint
};
