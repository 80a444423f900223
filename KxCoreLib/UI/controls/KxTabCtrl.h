#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

class IKxImage;

// One tab, as its owner describes it. The tab control owns the record and keeps in it where everything stands.
class KxTabCtrlTab
{
public:
    explicit KxTabCtrlTab(const KxString& text, int nImage = -1, int nAdjust1 = 0, int nAdjust2 = 0, int nAdjust3 = 0,
                          const KxString& imageSection = {}, const KxString& imageItem = {}, int nTextColor = -1,
                          int nSelectedTextColor = -1, int nLabelOffset = 0)
        : m_text(text),
          m_nImage(nImage),
          m_adjust{nAdjust1, nAdjust2, nAdjust3},
          m_imageSection(imageSection),
          m_imageItem(imageItem),
          m_nTextColor(nTextColor),
          m_nSelectedTextColor(nSelectedTextColor),
          m_nLabelOffset(nLabelOffset)
    {
    }

    KxString m_text;
    int m_nImage;      // of the owner's own list: the control draws the skin's part
    int m_adjust[3];   // of the tab's image in the split-view style
    KxString m_imageSection;
    KxString m_imageItem;
    int m_nTextColor;   // -1: the skin's
    int m_nSelectedTextColor;
    int m_nLabelOffset;
    bool m_bCloseButton = false;
    int m_nFixedWidth = -1;   // of the text, which is then not shown; -1: as wide as it needs
    bool m_bLocked = false;

    // Set by the layout
    int m_nIndex = -1;
    KxRect m_tabRect{};
    KxRect m_textRect{};
    KxRect m_closeRect{};
    KxRect m_imageRect{};
    KxRect m_stateImageRect{};
    KxRect m_lockRect{};
    KxTypedWndPtr<KxStatic> m_label;   // empty where there is nothing to show, as the next one
    KxTypedWndPtr<KxButton> m_closeButton;
};

// A strip of tabs. It tells its owner what the user wants and never removes a tab by itself.
class KxTabCtrl : public KxControlWnd
{
public:
    enum Style : int
    {
        PAGE_TABS,
        SPLIT_VIEW_TABS,
        PLAIN_TABS,
    };

    explicit KxTabCtrl(int nStyle);
    ~KxTabCtrl() override;

    bool InsertTab(KxTabCtrlTab* pTab, int nIndex);   // takes the record
    bool DeleteTab(int nIndex);
    bool DeleteAllTabs();
    int GetTabCount() const { return m_tabs.GetCount(); }
    KxTabCtrlTab* GetTab(int nIndex) const { return m_tabs[nIndex]; }
    void SetTabText(int nIndex, const KxString& text, int nFixedWidth);
    int GetCurSel() const { return m_nSelected; }   // -1: none
    bool SetCurSel(int nIndex, bool bToggle = false, bool bNotify = true);
    void SelectTabFromPoint(KxPoint point, bool bToggle);
    int TabFromPoint(KxPoint point);
    KxRect GetTabTextRect(int nIndex) const;
    KxRect GetPageMargins(bool bAddSpacing);
    KxRect GetFreeStripRect(bool bExcludeBorderRow, int nExtra);

    // These count from the next layout on.
    void SetStateImages(const KxString& section1, const KxString& item1, const KxString& section2,
                        const KxString& item2);
    void SetTabIndent(KxSize indent) { m_tabIndent = indent; }
    void SetMaxStripWidth(int nWidth) { m_nMaxStripWidth = nWidth; }   // below 1: none
    void SetStripOffset(int nOffset) { m_nStripOffset = nOffset; }
    void SetFirstTabOverlapsEdge(bool bOverlaps) { m_bFirstTabOverlapsEdge = bOverlaps; }

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnSize(CLayoutHelper* pLayout) override;
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseLeave() override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnMButtonUp(const KxPoint& point) override;
    int64_t OnRButtonUp(const KxPoint& point) override;
    void OnLClick(const KxPoint& point) override;
    void OnInitialize() override;
    bool HitTestClient(const KxPoint& point, uint32_t nFlags) override;
    virtual KxSize GetStripSize(int nExtra);
    virtual void OnCloseButtonClick(KxCallbackParams& params);
    virtual void OnCloseButtonRightClick(KxCallbackParams& params);   // closes the others

    bool m_bTabsOnTop = true;
    bool m_bAllowNoSelection = false;
    bool m_bUniformWidth = false;
    int m_nFontPercent = 100;
    int m_nFontWeightPercent = 100;
    bool m_bCloseTooltips = false;

private:
    // What the skin says of the strip, in pixels.
    struct CMetrics
    {
        int m_nSpacing;
        int m_nFirstOffset;
        int m_nMarginLeft;
        int m_nMarginRight;
        int m_nOverlapLeft;
        int m_nOverlapRight;
        bool m_bLastOverlaps;
        KxSize m_closeSize;
    };

    // Layout (KxTabCtrlLayout.cpp)
    CMetrics GetMetrics() const;
    int MeasureText(const KxTabCtrlTab& tab);
    void GetTextWidths(const CMetrics& metrics, KxNumberArray<int>& widths);
    int LayoutTab(const CMetrics& metrics, int nTab, int x, int nTextWidth);   // answers where the next one begins
    void PlaceTabControls(KxTabCtrlTab& tab);
    void RemoveTabControls(KxTabCtrlTab& tab);
    int FindTab(const KxWnd* pCloseButton) const;   // -1 when it belongs to none
    int GetTabHeightLimit() const;
    KxRect GetBorderRow();
    KxSize GetPartSize(const wchar_t* pItem) const;
    bool HasStateImage(int nTab, KxString& section, KxString& item) const;

    int GetDrawnTab(int nOrder) const;   // the selected one comes last
    bool IsShapeAt(int nTab, KxPoint point);
    void DrawPageFrame(IKxImage* pImage, const KxRect& rect);
    void DrawTab(IKxImage* pImage, int nTab, bool bHovered);
    void ColorLabel(int nTab, bool bHovered);

    int m_nStyle;
    KxOwnedPtrArray<KxTabCtrlTab> m_tabs;
    int m_nSelected = 0;
    int m_nBorderRowHeight = 0;
    KxString m_skinSection;
    KxString m_stateImages[4];
    KxSize m_tabIndent{0, 0};
    int m_nMaxStripWidth = -1;
    int m_nStripOffset = 0;
    bool m_bFirstTabOverlapsEdge = true;
    int m_nPressedTab = -1;
};
