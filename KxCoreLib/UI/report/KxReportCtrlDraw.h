#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/UI/drawing/KxRedrawThread.h"
#include "KxCoreLib/UI/report/KxReportCtrlColors.h"
#include "KxCoreLib/UI/report/KxReportCtrlDrawInfo.h"
#include "KxCoreLib/UI/report/KxReportCtrlDrawItem.h"
#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"
#include "KxCoreLib/UI/report/KxSoftEdges.h"
#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/text/KxMap.h"
#include "interfaces/IKxImage.h"

#include <climits>
#include <memory>
#include <vector>

// Paints a report control: background, the rows that the view shows, soft edges, an overlay, the frame. Keeps colours,
// fonts and images, and repaints once for any number of changes. A hook of the rows that is a hook of the window too
// has one name for both.
class KxReportCtrlDraw : public KxControlWnd, public KxReportCtrlLayout
{
public:
    KxReportCtrlDraw();
    ~KxReportCtrlDraw() override;

    // Window (KxReportCtrlDraw.cpp)
    int64_t OnTimer(uint32_t nId) override;
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void UpdateHoverFromPoint(const KxPoint& point) override;
    void OnMouseOver(const KxPoint& point) override;
    int OnGetCursor(const KxPoint& point) override;
    void OnInitialize() override;
    void AdjustInvalidateRect(KxRect& rect) override;

    // 233
    IKxFont* GetItemFont() override;
    int GetItemFontMetric1() override;
    int GetItemFontMetric2() override;
    bool DeleteAllItems() override;
    virtual int GetDrawThreadCount();
    virtual void ApplySkin();
    virtual void OnScrollChanged(bool bFlag);
    virtual void AdjustItemInvalidateRect(KxRect& rect, int nColumn);
    bool OnEndLayout() override;
    void StartRedrawThread() override;
    void StopRedrawThread() override;
    void SetDataFlags(uint32_t nFlags) override;
    virtual bool DrawBackground(CGDIBuffer* pBuffer, const KxRect& rect, const KxRect& clip, bool bDisabled);
    virtual bool DrawOverlay(CGDIBuffer* pBuffer, const KxRect& view, const KxRect& clip);
    virtual void DrawCheckBox(int nState, CGDIBuffer* pBuffer, const KxRect& rect);
    virtual void DrawImage(int nIndex, CGDIBuffer* pBuffer, const KxRect& rect);
    virtual bool DrawItem(const KxReportCtrlDrawInfo& info, KxReportCtrlItem* pItem, CGDIBuffer* pBuffer);

    // Everything is painted anew, as after a layout.
    void InvalidateAll() { OnEndLayout(); }
    void InvalidateItem(KxReportCtrlItem* pItem, bool bUpdateNow, int nColumn = -1);
    void InvalidateSelectedItems(bool bUpdateNow);
    bool IsItemShownSelected(KxReportCtrlItem* pItem);   // a focus item that is not selected stands alone
    const KxBackgroundDescriptor& GetBackground() const { return m_background; }
    IKxImage* GetImageList() const { return m_pImageList; }
    void SetImageList(IKxImage* pList, bool bAdopt);      // without bAdopt a copy is made
    void ApplyFont(IKxFont* pFont, bool bReleaseGiven);   // null for the default font

    // Rows drawn by others, kept while they are in view (KxReportCtrlDrawCache.cpp)
    void EnableDrawItemCache(bool bEnable);
    bool SetDrawItemFactory(KxReportCtrlDrawItemFactory* pFactory, bool bOwned);
    void ClearDrawItemCache();
    void ResetDrawItems();
    KxReportCtrlDrawItem* GetCachedDrawItem(KxReportCtrlItem* pItem);

    KxReportCtrlColors m_colors;
    bool m_bTreeSkin = false;   // background and selection of the skin's tree
    int m_nTopLevelFontSizePercent = 100;
    int m_nTopLevelFontWeightPercent = 100;
    bool m_bGridLines = false;
    bool m_bRowImages = false;   // a column for images of their own list, before the text
    KxOwnedPtr<IKxImage> m_pRowImageList;
    bool m_bTranslateTexts = false;   // texts of cells are shown in the user's language

protected:
    KxReportCtrlDrawInfo m_drawInfo;           // its control is set by the control
    KxPoint m_ptLastPaintCursor{INT_MIN, 0};   // where m_drawInfo has the pointer; INT_MIN: the next paint looks

private:
    friend class KxReportCtrlDrawWorker;

    enum TimerId : uint32_t
    {
        TIMER_DRAW_ITEMS = 3002
    };

    // (KxReportCtrlDraw.cpp)
    void RequestPaint();
    void ReleaseItemFont();
    void LocatePointer(const KxRect& rect, const KxPoint& pointer);
    void DrawView(CGDIBuffer* pBuffer, const KxRect& clip);
    void DrawItems(CGDIBuffer* pBuffer, const KxRect& clip);

    void UpdateDrawItemCache();                                  // (KxReportCtrlDrawCache.cpp)
    void AnimateDrawItems();                                     // (KxReportCtrlDrawCache.cpp)
    KxReportCtrlDrawItem* GetDrawItemAt(const KxPoint& point);   // (KxReportCtrlDrawCache.cpp)

    KxOwnedPtr<IKxImage> m_pImageList;
    KxPointerArray<KxReportCtrlItem> m_paintedItems;   // rows of the passes that may run in parallel
    KxBackgroundDescriptor m_background;
    KxSoftEdges m_softEdges;

    bool m_bDrawItemCache = false;
    KxOwnedPtr<KxReportCtrlDrawItemFactory> m_pDrawItemFactory;
    KxOwnedPtrMap<KxReportCtrlItem*, KxReportCtrlItem*, KxReportCtrlDrawItem> m_drawItems;
    std::vector<std::unique_ptr<KxReportCtrlDrawItem>> m_freeDrawItems;
    KxTimer m_timerDrawItems;

    IKxFont* m_pItemFont = nullptr;   // owned
    int m_nItemFontMetric1 = 16;
    int m_nItemFontMetric2 = 10;
    KxPoint m_ptLastScroll{-1, -1};
    bool m_bSteppingAnimation = false;
    std::unique_ptr<KxRedrawThread> m_pRedrawThread;
    bool m_bInvalidatePending = false;
};
