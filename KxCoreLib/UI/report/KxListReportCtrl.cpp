#include "KxCoreLib/UI/report/KxListReportCtrl.h"

// Rows are carved out of blocks of so many bytes.
static constexpr int64_t ROW_BLOCK_SIZE = 65536;

KxListReportCtrl::KxListReportCtrl() : m_rows(ROW_BLOCK_SIZE, sizeof(KxListReportCtrlItem)) {}

KxListReportCtrl::~KxListReportCtrl()
{
    DeleteAllItems();   // before their memory goes
}

bool KxListReportCtrl::IsKindOf(const char* pClassName)
{
    return KxColumnReportCtrl::IsKindOf(pClassName);
}

bool KxListReportCtrl::DrawBackground(CGDIBuffer* pBuffer, const KxRect& rect, const KxRect& clip, bool bDisabled)
{
    return KxColumnReportCtrl::DrawBackground(pBuffer, rect, clip, bDisabled);
}

bool KxListReportCtrl::CanSizeColumn(int nColumn)
{
    return KxColumnReportCtrl::CanSizeColumn(nColumn);
}

void KxListReportCtrl::SetCheckBoxes(bool bOn)
{
    KxColumnReportCtrl::SetCheckBoxes(bOn);
}

void KxListReportCtrl::CustomizeCell(CCell& /*cell*/) {}

bool KxListReportCtrl::DrawEmptyList(CGDIBuffer* /*pBuffer*/, const KxPoint& /*topLeft*/,
                                     const KxPoint& /*bottomRight*/)
{
    return true;
}

void KxListReportCtrl::GetVirtualItemText(int /*nRow*/, int /*nColumn*/, KxString& /*text*/,
                                          KxReportCtrlItem* /*pItem*/)
{
}

void KxListReportCtrl::GetVirtualItemImage(int /*nRow*/, int& /*nImage*/) {}

KxReportCtrlItem* KxListReportCtrl::CreateItem(KxReportCtrlItem* pParent)
{
    return KxColumnReportCtrl::CreateItem(pParent);
}

KxReportCtrlItem* KxListReportCtrl::InsertItem(int /*nRow*/, const wchar_t* /*pText*/, int /*nImage*/)
{
    return nullptr;
}

void KxListReportCtrl::DeleteItem(int /*nRow*/) {}

bool KxListReportCtrl::SetItemText(int /*nRow*/, int /*nColumn*/, const KxString& /*text*/)
{
    return false;
}

uint64_t KxListReportCtrl::GetItemData(int /*nRow*/)
{
    return 0;
}

bool KxListReportCtrl::SetItemData(int /*nRow*/, uint64_t /*nData*/)
{
    return false;
}

int KxListReportCtrl::GetItemState(int /*nRow*/, int /*nMask*/)
{
    return 0;
}

bool KxListReportCtrl::SetItemState(int /*nRow*/, int /*nState*/, int /*nMask*/)
{
    return false;
}

int KxListReportCtrl::GetCheck(int /*nRow*/)
{
    return 0;
}

int KxListReportCtrl::SetCheck(int /*nRow*/, int /*nState*/)
{
    return 0;
}

bool KxListReportCtrl::EnsureVisible(int /*nRow*/, int /*nIgnored*/, bool /*bFlag*/, int /*nMode*/)
{
    return true;
}

KxReportCtrlItem* KxListReportCtrl::GetFirstSelectedItem()
{
    return nullptr;
}

int KxListReportCtrl::GetNextSelectedRow(KxReportCtrlItem*& /*pPosition*/)
{
    return 0;
}

int KxListReportCtrl::GetItemImage(int /*nRow*/)
{
    return 0;
}

void KxListReportCtrl::GetItemIcons(int /*nRow*/, KxNumberArray<int>& /*icons*/) {}

int KxListReportCtrl::GetMaxItemIcons()
{
    return 0;
}

int KxListReportCtrl::GetRowsPerPage()
{
    return 0;
}

bool KxListReportCtrl::GetRowRect(int /*nRow*/, KxRect* /*pRect*/, int /*nMode*/)
{
    return false;
}

bool KxListReportCtrl::GetCellRectAt(int /*nRow*/, int /*nColumn*/, KxRect* /*pRect*/)
{
    return false;
}

bool KxListReportCtrl::Scroll(KxSize /*delta*/)
{
    return false;
}

bool KxListReportCtrl::SetItemCount(int /*nCount*/)
{
    return false;
}

IKxImage* KxListReportCtrl::GetImage(int /*nId*/)
{
    return nullptr;
}

void KxListReportCtrl::SetImage(IKxImage* /*pImage*/, int /*nId*/) {}

void KxListReportCtrl::UseSmallIconImages() {}

bool KxListReportCtrl::GetEmptyAreas(KxRect& /*above*/, KxRect& /*below*/, int& /*nRowHeight*/)
{
    return false;
}
