#pragma once

#include "KxCoreLib/UI/report/KxListReportCtrl.h"
#include "KxCoreLib/UI/report/KxReportCtrlColors.h"

// One cell while it is drawn, measured or hit. Filled from row and column, then changed by CustomizeCell. Owns its
// texts and font, never an image.
struct KxListReportCtrl::CCell : KxReportCellFormat
{
    // (KxListReportCtrlCell.cpp)
    CCell(KxListReportCtrl* pCtrl, int nRow, int nColumn);
    CCell(KxListReportCtrl* pCtrl, KxReportCtrlItem* pItem, int nColumn);   // of a heading too, which has row -1

    enum StateAlignment
    {
        STATE_LEFT = 0,
        STATE_CENTER = 1,
        STATE_RIGHT = 2
    };

    static constexpr int ICON_GAP = 2;   // between icons, at scale 1

    struct CParts
    {
        KxRect image{};
        KxRect state{};
        KxRect icons{};
        KxRect text{};
    };

    void Reset(int nRow, int nColumn);
    bool IsHot() const { return m_bHot; }
    KxSize GetSize() const { return {m_rect.right - m_rect.left, m_rect.bottom - m_rect.top}; }
    void GetText(KxString& text);
    // No more than a cell has room for; in the user's language, where the list translates.
    void GetShownText(KxString& text);
    KxFontDescriptor* GetFont(bool bCreate);
    std::shared_ptr<IKxFont> GetShownFont(IKxFont* pOther);   // its own, else the other
    void SetTextFlags(int nFlags) { m_nTextFlags = nFlags; }
    void SetStateImage(IKxImage* pStrip, int nIndex, int nAlpha, int nAlignment, bool bClickable, int nFrames);
    KxSize GetStateImageSize(bool bWithGap);
    int GetValueAtPoint(int nSteps, int nMin, int nMax, int nMargin, int nFallback, int nNotHot);
    bool HitTestParts(bool bState, bool bImage, bool bIcons, int* pIconIndex);
    KxRect GetTextRect(IKxFont* pFont, bool* pTruncated);
    bool IsPointOverText();
    bool MakeLink();   // the text looks and acts like one while the pointer is over it
    int GetRowImagesWidth();
    CParts LayOut();
    void Draw(KxReportCtrlItem* pItem, uint32_t nColor);   // (KxListReportCtrlCellDraw.cpp)

    KxListReportCtrl* m_pCtrl;
    KxReportCtrlItem* m_pItem;
    int m_nColumn;                     // -1: the row as a whole
    CGDIBuffer* m_pBuffer = nullptr;   // while drawing
    KxRect m_rect{};
    KxPoint m_point{};   // the pointer
    bool m_bHot = false;
    bool m_bPlain = false;   // nothing but text
    bool m_bLink = false;
    int m_nCursor = 0;
    KxString m_text;
    bool m_bHasText = false;   // m_text in place of the row's
    bool m_bNoText = false;
    int m_nTextFlags = 260;
    std::shared_ptr<KxFontDescriptor> m_pFont;   // null: the control's
    bool m_bAddFlag = true;
    IKxImage* m_pCellImage = nullptr;
    IKxImage* m_pStateStrip = nullptr;
    IKxImage* m_pIconStrip = nullptr;
    int m_nStateIndex = -1;
    int m_nStateFrames = 1;
    int m_nStateAlpha = 255;
    int m_nStateAlignment = STATE_LEFT;
    KxSize m_stateSize{};
    int m_nProgress = -1;   // percent; below 0: no bar
    bool m_bStateHighlight = false;
    bool m_bChoiceShown = false;   // as a drop-down field
    KxString m_choices;            // with '|' between them
    int m_nChoiceIndex = -1;

private:
    KxRect LayOutRowImage();
    KxSize GetIconsSize();

    // (KxListReportCtrlCellDraw.cpp)
    std::unique_ptr<IKxImage> MakeIconStrip(KxReportCtrlItem* pItem);
    void DrawImages(KxReportCtrlItem* pItem, const CParts& parts);
    void DrawStateImage(IKxImage* pStrip, const KxRect& rect);
    bool MarkFoundWords(KxString& text);
    void DrawCellText(KxRect& rect, uint32_t nColor);
    int GetProgressLeft(const KxRect& text);
    void DrawProgress(const KxRect& area);
    void DrawChoice();
};
