/*
 * Implements the basic row: it keeps its children in an array made on demand, passes its texts
 * through to the data, and answers the layout's questions about room with plain defaults. Children
 * are handed back to the data for release, not deleted directly. The layout calls the size methods
 * while it places rows, and derived rows override them to take more or less room.
 */
#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

#include <memory>
#include <utility>

// How far children stand in from their parent, and how far where the layout is told to be narrow. At scale 1.
static constexpr int CHILD_INDENT = 14;
static constexpr int NARROW_CHILD_INDENT = 4;

KxReportCtrlItem::~KxReportCtrlItem()
{
    // Children go first, while the data can still be told about them. A row already marked as gone
    // is not reported again.
    KxReportCtrlItem::DeleteChildren();
    m_pData->FreeItemText(m_pText);
    if (!HasFlag(KXRI_GONE))
        m_pData->OnItemDeleted(this);
}

void KxReportCtrlItem::Release()
{
    delete this;
}

void KxReportCtrlItem::GetText(KxString& text, int nColumn)
{
    m_pData->LookupItemText(m_pText, text, nColumn);
}

void KxReportCtrlItem::SetText(const KxString& text, int nColumn)
{
    m_pData->StoreItemText(m_pText, text, nColumn);
}

int KxReportCtrlItem::GetPreferredWidth(bool /*bExact*/, bool /*bBare*/)
{
    return 0;
}

KxPointerArray<KxReportCtrlItem>* KxReportCtrlItem::GetChildArray(bool bCreate, int nCapacity)
{
    // The capacity counts only when the array is made here; an existing array is returned as it
    // is.
    if (m_pChildren || !bCreate)
        return m_pChildren;
    m_pChildren = new KxPointerArray<KxReportCtrlItem>;
    if (nCapacity > 0)
        m_pChildren->EnsureCapacity(nCapacity, true);
    return m_pChildren;
}

KxReportCtrlItem* KxReportCtrlItem::GetChild(int nIndex)
{
    return nIndex >= 0 && nIndex < GetChildCount() ? (*m_pChildren)[nIndex] : nullptr;
}

int KxReportCtrlItem::GetChildCount()
{
    return m_pChildren ? m_pChildren->GetCount() : 0;
}

bool KxReportCtrlItem::RemoveChild(int nIndex)
{
    KxReportCtrlItem* pChild = GetChild(nIndex);
    if (!pChild)
        return false;
    m_pChildren->RemoveAt(nIndex);
    // An emptied array is deleted, which keeps the rule that m_pChildren is null without children.
    if (m_pChildren->IsEmpty())
        delete std::exchange(m_pChildren, nullptr);
    m_pData->ReleaseItem(pChild);
    return true;
}

bool KxReportCtrlItem::DeleteChildren()
{
    // Detached before the first release, so that whoever asks for the children meanwhile finds
    // none instead of rows half released.
    const std::unique_ptr<KxPointerArray<KxReportCtrlItem>> pChildren(std::exchange(m_pChildren, nullptr));
    if (pChildren)
        for (KxReportCtrlItem* pChild : *pChildren)
            m_pData->ReleaseItem(pChild);
    return true;
}

bool KxReportCtrlItem::SharesRow()
{
    return false;
}

bool KxReportCtrlItem::HasOwnRow()
{
    return false;
}

int KxReportCtrlItem::GetHeight()
{
    // A hidden row keeps its place in the order but takes no height.
    return HasFlag(KXRI_HIDDEN) ? 0 : m_pData->GetItemHeight();
}

int KxReportCtrlItem::GetSpaceAboveChildren()
{
    return 0;
}

int KxReportCtrlItem::GetSpaceBelowChildren()
{
    return 0;
}

int KxReportCtrlItem::GetSpaceBelow()
{
    return 0;
}

int KxReportCtrlItem::GetRowGap()
{
    return 0;
}

int KxReportCtrlItem::GetChildIndent()
{
    // Rows are laid out by the layout that their data is.
    KxReportCtrlLayout* pLayout = static_cast<KxReportCtrlLayout*>(m_pData);
    if (m_pData->IsTopLevelItem(this) ? pLayout->m_bNarrowIndentTop : pLayout->m_bNarrowIndentDeep)
        return ScaleForDPI(NARROW_CHILD_INDENT);
    const int nIndent = pLayout->GetItemChildIndent(this);
    // Only -1 asks for the default of 14 at scale 1; a 0 from the layout is a real indent of
    // nothing.
    return nIndent == -1 ? ScaleForDPI(CHILD_INDENT) : nIndent;
}

int KxReportCtrlItem::GetImageGap()
{
    return ScaleForDPI(4);
}

int KxReportCtrlItem::GetButtonGap()
{
    return ScaleForDPI(1);
}

bool KxReportCtrlItem::EnclosesChildren()
{
    return false;
}

bool KxReportCtrlItem::HitTest(const KxPoint& point)
{
    return static_cast<KxReportCtrlLayout*>(m_pData)->GetShownRect(this).Contains(point);
}
