#pragma once

#include "KxCoreLib/system/KxHandlerScope.h"
#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class CGDIBuffer;
class CLayoutHelper;
class IKxFont;
class KxFontDescriptor;
class KxReportCtrl;
class KxReportCtrlData;
struct KxItemState;
struct KxReportCtrlDrawInfo;

enum KxReportItemFlags : uint32_t
{
    KXRI_EXPANDED = 0x1,
    KXRI_SELECTED = 0x2,      // set through the data's selection only, which keeps a list of these
    KXRI_HASCHILDREN = 0x4,   // shows an expand button before there is a child
    KXRI_CHECKMASK = 0x18,    // 0 unchecked, 1 checked, 2 mixed, 3 a fourth state that clicks leave alone
    KXRI_NOIMAGE = 0x20,
    KXRI_CENTERTEXT = 0x40,
    KXRI_NOSELECT = 0x100,   // not counted as a row; set before the item is inserted
    KXRI_GRAYED = 0x200,
    KXRI_HIDDEN = 0x400,      // set through the data's HideItem, which lays the rows out again
    KXRI_GONE = 0x800,        // deleted, and in memory only for what is still going on
    KXRI_ONDEMAND = 0x1000,   // has its neighbours made when they are asked for, instead of links to them
};
constexpr int KXRI_CHECKSHIFT = 3;

// Where the parts of a row lie in the window. Empty: the row has no such part.
struct KxReportCtrlPartRects
{
    KxRect row{};
    KxRect button{};   // to expand
    KxRect image{};
    KxRect text{};
    KxRect selection{};
    KxRect check{};
    KxRect images{};
};

// One row of a list or tree. Its data owns it and lives longer; it owns its children and its texts. Made with new and
// ended with Release: some rows live in a pool. Derived rows change what they look like and the room they take.
class KxReportCtrlItem
{
public:
    // Text and children (KxReportCtrlItem.cpp)
    explicit KxReportCtrlItem(KxReportCtrlData* pData) : m_pData(pData) {}
    KxReportCtrlItem(const KxReportCtrlItem&) = delete;
    KxReportCtrlItem& operator=(const KxReportCtrlItem&) = delete;
    virtual ~KxReportCtrlItem();
    virtual void Release();
    virtual void GetText(KxString& text, int nColumn);
    virtual void SetText(const KxString& text, int nColumn);
    // From the item's left edge. Bare: the text alone; exact: measured, not estimated.
    virtual int GetPreferredWidth(bool bExact, bool bBare = false);
    virtual KxPointerArray<KxReportCtrlItem>* GetChildArray(bool bCreate, int nCapacity);
    virtual KxReportCtrlItem* GetChild(int nIndex);
    virtual int GetChildCount();
    virtual bool RemoveChild(int nIndex);   // the links between siblings are the data's business
    virtual bool DeleteChildren();

    // Room in the layout (KxReportCtrlItem.cpp)
    virtual bool SharesRow();   // with its next sibling, as a tile
    virtual bool HasOwnRow();
    virtual int GetHeight();
    virtual int GetSpaceAboveChildren();
    virtual int GetSpaceBelowChildren();
    virtual int GetSpaceBelow();
    virtual int GetRowGap();
    virtual int GetChildIndent();
    virtual int GetImageGap();
    virtual int GetButtonGap();
    virtual bool EnclosesChildren();
    virtual bool HitTest(const KxPoint& point);

    // Painting (KxReportCtrlItemDraw.cpp)
    virtual bool CanDrawInParallel();
    virtual uint32_t GetTextColor(KxReportCtrl* pCtrl, const KxItemState& state);
    virtual void UnionRect(KxRect& rect, const KxRect& other);
    virtual bool Draw(const KxReportCtrlDrawInfo& info, CGDIBuffer* pBuffer);   // false when nothing was drawn
    virtual bool DrawSelection(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& rect, const KxItemState& state);
    virtual bool DrawText(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, KxRect& text, const KxRect& row, IKxFont* pFont,
                          uint32_t nColor);
    virtual bool DrawCheck(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& rect);
    virtual bool AdjustFont(KxReportCtrl* pCtrl, KxFontDescriptor& font);
    virtual bool GetPartRects(KxReportCtrl* pCtrl, KxReportCtrlPartRects& parts);
    virtual KxRect GetCheckRect(KxReportCtrl* pCtrl, CLayoutHelper& layout);
    virtual KxRect GetImagesRect(CLayoutHelper& layout);
    virtual int GetItemCursor();
    virtual bool GetImageAndTextRects(KxReportCtrl* pCtrl, CLayoutHelper& layout, KxReportCtrlPartRects& parts);

    KxReportCtrlItem* GetNext() { return HasFlag(KXRI_ONDEMAND) ? m_pParent->GetChild(m_nIndex + 1) : m_pNext; }
    KxReportCtrlItem* GetPrev() { return HasFlag(KXRI_ONDEMAND) ? m_pParent->GetChild(m_nIndex - 1) : m_pPrev; }

    bool HasFlag(uint32_t nFlag) const { return (m_nFlags & nFlag) != 0; }
    int GetCheckBits() const { return int((m_nFlags & KXRI_CHECKMASK) >> KXRI_CHECKSHIFT); }
    void SetCheckBits(int nState)
    {
        m_nFlags = (m_nFlags & ~uint32_t(KXRI_CHECKMASK)) | (uint32_t(nState & 3) << KXRI_CHECKSHIFT);
    }

    KxReportCtrlItem* m_pParent = nullptr;   // null for the root only
    KxReportCtrlItem* m_pNext = nullptr;     // for the data; all others call GetNext and GetPrev
    KxReportCtrlItem* m_pPrev = nullptr;
    KxReportCtrlData* m_pData;
    KxPointerArray<KxReportCtrlItem>* m_pChildren = nullptr;   // null without children
    void* m_pText = nullptr;                                   // as the data stores texts
    KxNumberArray<int> m_aImages;                              // further images, side by side
    int m_nImage = -1;
    int m_nOrder = 0;   // grows in display order while the data says so
    uint64_t m_nData = 0;
    const int64_t m_nBirth = KxHandlerScope::GetNow();
    uint32_t m_nFlags = 0;

    // Written by the layout; -1 while the item has no place
    int m_nRow = -1;
    int m_nColumn = -1;
    int m_nIndex = -1;   // over all items but those with KXRI_NOSELECT
    KxRect m_rcItem{};   // in content coordinates

private:
    // (KxReportCtrlItemDraw.cpp)
    void TakeButton(KxReportCtrl* pCtrl, CLayoutHelper& layout, KxReportCtrlPartRects& parts);
    void DrawExpandButton(CGDIBuffer* pBuffer, const KxRect& rect);
    void DrawTextInItsFont(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, KxReportCtrlPartRects& parts, uint32_t nColor);
};
