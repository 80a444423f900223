/*
 * Offers a column report as a flat list whose rows are addressed by number; most of those methods
 * look up the row and hand it to the version that takes an item. Rows are built in pooled memory,
 * and that of released rows is used again. SetItemCount switches to virtual rows, where the
 * internal root may hold just a number and a row object exists only once it is made. Images are
 * kept as copies under an id.
 */
#include "KxCoreLib/UI/report/KxListReportCtrl.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxIconService.h"

#include <algorithm>
#include <string_view>

// Rows are carved out of blocks of so many bytes.
static constexpr int64_t ROW_BLOCK_SIZE = 65536;

static constexpr int CHECK_SIZE = 16;   // at scale 1

KxListReportCtrl::KxListReportCtrl() : m_rows(ROW_BLOCK_SIZE, sizeof(KxListReportCtrlItem))
{
    // Grid lines show unless the stored setting is 0.
    m_bGridLines = KxRegistryKey(L"Properties").GetInt(L"View - Show List Grid Lines", 1) != 0;
    m_bClickEmptyClears = true;
    m_bLassoEnabled = true;
    SetHorizontalNavigation(true);
    SetSeparateFocus(false);
    SetSelectNeighbourOnDelete(false);
}

KxListReportCtrl::~KxListReportCtrl()
{
    KxListReportCtrl::DeleteAllItems();   // before their memory goes
}

bool KxListReportCtrl::IsKindOf(const char* pClassName)
{
    // Comparing with a string_view compares the characters, not the addresses, so pClassName must
    // not be null.
    return pClassName == std::string_view("KxListReportCtrl") || KxColumnReportCtrl::IsKindOf(pClassName);
}

bool KxListReportCtrl::DrawBackground(CGDIBuffer* pBuffer, const KxRect& rect, const KxRect& clip, bool bDisabled)
{
    m_nMaxItemIcons = -1;   // counted anew for this paint
    const bool bDrawn = KxColumnReportCtrl::DrawBackground(pBuffer, rect, clip, bDisabled);
    // Gives derived classes a chance to paint something in an empty list.
    if (GetRowCount() == 0)
        DrawEmptyList(pBuffer, rect.GetTopLeft(), {rect.right, rect.bottom});
    return bDrawn;
}

bool KxListReportCtrl::DrawEmptyList(CGDIBuffer* /*pBuffer*/, const KxPoint& /*topLeft*/,
                                     const KxPoint& /*bottomRight*/)
{
    return true;
}

bool KxListReportCtrl::CanSizeColumn(int nColumn)
{
    return IsColumnSizable(nColumn);
}

void KxListReportCtrl::SetCheckBoxes(bool bOn)
{
    KxColumnReportCtrl::SetCheckBoxes(bOn);
    // Goes by the state the base class ended up with, not by bOn. Without check boxes the strip of
    // images is dropped.
    if (!HasCheckBoxes())
        return SetImage(nullptr, IMAGE_CHECKS);
    if (GetImage(IMAGE_CHECKS))
        return;
    CGDIBuffer strip;
    const int nSize = ScaleForDPI(CHECK_SIZE);
    // Three boxes side by side, one for each state: with a size of 16 the strip is 48 wide and
    // state 2 begins at 32.
    if (!strip.Create(3 * nSize, nSize, {}))
        return;
    for (int nState = 0; nState < 3; nState++)
        DrawCheckBox(nState, &strip, KxRect::At({nState * nSize, 0}, {nSize, nSize}));
    SetImage(strip.GetImage(), IMAGE_CHECKS);
    // SetImage stored a copy, so the item size must be set on that copy; the strip itself goes at
    // the end of this method.
    if (IKxImage* pChecks = GetImage(IMAGE_CHECKS))
        pChecks->SetItemSize({nSize, nSize}, 0, 0, 0);
}

void KxListReportCtrl::CustomizeCell(CCell& /*cell*/) {}

// Rows live in a pool

KxReportCtrlItem* KxListReportCtrl::CreateItem(KxReportCtrlItem* /*pParent*/)
{
    // Memory of released rows is used up before the pool is asked for more. The parent is ignored.
    void* pMemory = m_freeRows.empty() ? m_rows.Allocate(sizeof(KxListReportCtrlItem)) : m_freeRows.back();
    if (!m_freeRows.empty())
        m_freeRows.pop_back();
    m_nPoolRows++;
    // Built in memory that belongs to the pool, so a row must go back through ReleaseRow, which
    // keeps the count right.
    return new (pMemory) KxListReportCtrlItem(this);
}

// Ends a row and keeps its memory for the next CreateItem.
void KxListReportCtrl::ReleaseRow(KxListReportCtrlItem* pRow)
{
    std::destroy_at(pRow);
    m_freeRows.push_back(pRow);
    if (--m_nPoolRows > 0)
        return;
    // With the last row gone the pool starts over. The list of free places must be emptied too, or
    // CreateItem would hand out memory that the pool may give away again.
    m_freeRows = std::vector<void*>();
    m_rows.Reset();
}

bool KxListReportCtrl::DeleteAllItems()
{
    const bool bDone = KxColumnReportCtrl::DeleteAllItems();
    // An emptied list is an ordinary one again until SetItemCount is called.
    m_bVirtualRows = false;
    return bDone;
}

// Virtual rows

bool KxListReportCtrl::SetItemCount(int nCount)
{
    nCount = std::max(nCount, 0);
    if (m_bVirtualRows && HasActiveEditor(false))
        EndEdit(END_CANCELLED);   // its row may stand for another record by now
    // Starts over if some items are not at the top level, since such a list can't be counted as
    // plain rows.
    if (GetChildCount(GetRootItem()) != GetItemCount() || nCount == 0)
        DeleteAllItems();
    SetDataFlags(KXRD_CHANGED);
    // Set after DeleteAllItems, which clears it.
    m_bVirtualRows = true;
    DeleteMadeRows(nCount);
    // An empty list, or one already on demand, needs only the new number; row objects are not
    // created here.
    if (GetItemCount() == 0 || GetInternalRoot()->HasRowsOnDemand())
    {
        GetInternalRoot()->SetRowsOnDemand(nCount);
        m_nItemCount = nCount;
        SetDataFlags(KXRD_ADDED);
        return true;
    }
    // The rows already exist as objects, so the list is cut or extended at its end. Going from 5
    // to 8 rows creates rows 5, 6 and 7 and appends them in one call.
    while (GetItemCount() > nCount)
        DeleteItem(GetLastTopLevelItem());
    KxPointerArray<KxReportCtrlItem> rows;
    rows.EnsureCapacity(nCount - GetItemCount());
    for (int n = GetItemCount(); n < nCount; n++)
        rows.Add(CreateItem(nullptr));
    AppendItems(rows, nullptr);
    return true;
}

// The others on demand are nothing but a number.
void KxListReportCtrl::DeleteMadeRows(int nFirst)
{
    // Works from the highest made row down to nFirst. It relies on DeleteItem taking the row out
    // of the made rows, or the loop wouldn't end. The number and pointer are copies, so they
    // outlast the entry they came from.
    while (!GetInternalRoot()->GetMadeRows().empty())
    {
        const auto [nLast, pLast] = *GetInternalRoot()->GetMadeRows().rbegin();
        if (nLast < nFirst)
            return;
        // Shrinks the list so that the row to delete is its last. With nFirst 10 and made rows 4
        // and 25, the count becomes 26 before row 25 is deleted, and row 4 then ends the loop.
        GetInternalRoot()->SetRowsOnDemand(nLast + 1);
        m_nItemCount = nLast + 1;
        DeleteItem(pLast);
    }
}

// To be overridden by lists with virtual rows; as it stands, the text is left unchanged.
void KxListReportCtrl::GetVirtualItemText(int /*nRow*/, int /*nColumn*/, KxString& /*text*/,
                                          KxReportCtrlItem* /*pItem*/)
{
}

// Asked by GetItemImage for a row whose own image is -1; leaving nImage unchanged means no image.
void KxListReportCtrl::GetVirtualItemImage(int /*nRow*/, int& /*nImage*/) {}

// Rows by their number

KxReportCtrlItem* KxListReportCtrl::InsertItem(int nRow, const wchar_t* pText, int nImage)
{
    // Numbers outside the list are accepted: too high means the end, and 0 or less the start. Row
    // 3 of a longer list is inserted after row 2.
    const intptr_t nPosition = nRow >= GetRowCount() ? intptr_t(KXRP_END)
                               : nRow <= 0           ? intptr_t(KXRP_FIRST)
                                                     : After(GetItemAt(nRow - 1));
    return AddItem(pText, nullptr, nImage, 0, nPosition);
}

void KxListReportCtrl::DeleteItem(int nRow)
{
    DeleteItem(GetItemAt(nRow));
}

bool KxListReportCtrl::SetItemText(int nRow, int nColumn, const KxString& text)
{
    KxReportCtrlItem* pItem = GetItemAt(nRow);
    SetItemText(pItem, nColumn, text);
    InvalidateItem(pItem, false, nColumn);
    // False if there is no such row.
    return pItem != nullptr;
}

uint64_t KxListReportCtrl::GetItemData(int nRow)
{
    return GetItemData(GetItemAt(nRow));
}

bool KxListReportCtrl::SetItemData(int nRow, uint64_t nData)
{
    SetItemData(GetItemAt(nRow), nData);
    return true;
}

int KxListReportCtrl::GetItemState(int nRow, int nMask)
{
    const KxReportCtrlItem* pItem = GetItemAt(nRow);
    // Selection is the only state reported; other bits in nMask come back as 0.
    return pItem && pItem->HasFlag(KXRI_SELECTED) ? nMask & int(KXRI_SELECTED) : 0;
}

bool KxListReportCtrl::SetItemState(int nRow, int nState, int nMask)
{
    const int nMode = (nState & int(KXRI_SELECTED)) != 0 ? KXRS_SELECT : KXRS_DESELECT;
    // Row -1 stands for all rows, and nMask is not looked at then. For a single row, a mask
    // without the selection bit changes nothing.
    if (nRow == -1)
        SetAllSelected(nMode);
    else if ((nMask & int(KXRI_SELECTED)) != 0)
        SelectItem(GetItemAt(nRow), true, nMode, false);
    return true;
}

int KxListReportCtrl::GetCheck(int nRow)
{
    const KxReportCtrlItem* pItem = GetItemAt(nRow);
    return pItem ? pItem->GetCheckBits() : 0;
}

int KxListReportCtrl::SetCheck(int nRow, int nState)
{
    SetItemCheck(GetItemAt(nRow), nState);
    // Returns the requested state, not the earlier one.
    return nState;
}

bool KxListReportCtrl::EnsureVisible(int nRow, int /*nIgnored*/, bool bFlag, int nMode)
{
    return EnsureVisible(GetItemAt(nRow), true, nMode, bFlag);
}

KxReportCtrlItem* KxListReportCtrl::GetFirstSelectedItem()
{
    return GetNextSelectedItem(nullptr, true);   // headings are never selected
}

// Returns the row at pPosition and moves pPosition to the next selected one. Begin with
// GetFirstSelectedItem and stop once pPosition is null.
int KxListReportCtrl::GetNextSelectedRow(KxReportCtrlItem*& pPosition)
{
    const int nRow = GetItemIndex(pPosition);
    pPosition = pPosition ? GetNextSelectedItem(pPosition, true) : nullptr;
    return nRow;
}

int KxListReportCtrl::GetItemImage(int nRow)
{
    KxReportCtrlItem* pItem = GetItemAt(nRow);
    int nImage = GetItemImage(pItem);
    // The row's own image comes first; a virtual list is asked only if there is none.
    if (pItem && nImage == -1)
        GetVirtualItemImage(nRow, nImage);
    return nImage;
}

void KxListReportCtrl::GetItemIcons(int nRow, KxNumberArray<int>& icons)
{
    // If there is no such row, icons keeps what it held.
    if (const KxReportCtrlItem* pItem = GetItemAt(nRow))
        icons = pItem->m_aImages;
}

int KxListReportCtrl::GetMaxItemIcons()
{
    int nMax = 0;
    for (const auto& [nRow, pRow] : GetInternalRoot()->GetMadeRows())   // the others on demand have none
        nMax = std::max(nMax, pRow->m_aImages.GetCount());
    // Only a list without rows on demand is walked from row to row.
    if (!GetInternalRoot()->HasRowsOnDemand())
        for (KxReportCtrlItem* p = GetFirstItem(); p; p = p->GetNext())
            nMax = std::max(nMax, p->m_aImages.GetCount());
    return nMax;
}

int KxListReportCtrl::GetRowsPerPage()
{
    return GetPageRowCount();
}

bool KxListReportCtrl::GetRowRect(int nRow, KxRect* pRect, int nMode)
{
    if (!pRect)
        return false;
    *pRect = GetShownRect(GetItemAt(nRow));
    // Mode 1 narrows the result to the left end of the row: a row 20 high gives a width of 18.
    if (nMode == 1)
        pRect->right = pRect->left + pRect->GetHeight() - 2;
    return !pRect->IsEmpty();
}

// Unlike in GetRowRect, pRect must not be null.
bool KxListReportCtrl::GetCellRectAt(int nRow, int nColumn, KxRect* pRect)
{
    *pRect = GetCellRect(GetItemAt(nRow), nColumn);
    return !pRect->IsEmpty();
}

bool KxListReportCtrl::Scroll(KxSize delta)
{
    // The distance is added to the current position, and going back stops at 0.
    SetScrollPos(std::max(GetScrollPosX() + delta.cx, 0), std::max(GetScrollPosY() + delta.cy, 0));
    return true;
}

// Images

IKxImage* KxListReportCtrl::GetImage(int nId)
{
    const auto* pNode = m_images.Lookup(nId);
    return pNode ? pNode->m_value : nullptr;
}

void KxListReportCtrl::SetImage(IKxImage* pImage, int nId)
{
    // Copied before the old image is removed, since pImage may be the one stored under this id. A
    // null image just removes the entry.
    IKxImage* pCopy = pImage ? KxImageApp::CreateImage() : nullptr;
    if (pCopy)
        pCopy->CopyFrom(pImage);   // which may be the one that goes
    m_images.RemoveKey(nId);
    if (pCopy)
        m_images.SetAt(nId, pCopy);
}

void KxListReportCtrl::UseSmallIconImages()
{
    if (IKxIconService* pIcons = KxTools::GetIconService())
        SetImage(pIcons->GetImage(), IMAGE_ROWS);
}

bool KxListReportCtrl::GetEmptyAreas(KxRect& above, KxRect& below, int& nRowHeight)
{
    above = {};
    below = GetClientRect();
    nRowHeight = ScaleForDPI(CHECK_SIZE);
    KxReportCtrlHeader* pHeader = GetHeader(false);
    const int nHeaderBottom = pHeader ? pHeader->GetRectInParent().bottom : 0;
    // Without a header, rows or columns, everything beneath the header counts as below, and the
    // height of a check box serves as the row height.
    if (!pHeader || GetRowCount() == 0 || GetColumnCount() == 0)
    {
        below.top = nHeaderBottom;
        return true;
    }
    const KxRect first = GetShownRect(GetItemAt(0));
    const KxRect last = GetShownRect(GetItemAt(GetRowCount() - 1));
    nRowHeight = first.GetHeight();
    // The strip between header and first row: with the header ending at 24 and the first row
    // starting at 30, it runs from 24 to 30.
    above = {0, nHeaderBottom, below.right, first.top};
    // Limited to the client area: if the last row ends at 450 in a window 400 high, the top
    // becomes 400 and nothing is left below.
    below.top = std::min(last.bottom, below.bottom);
    return true;
}
