#pragma once

#include "KxCoreLib/UI/KxCoreWnd.h"

class CLayoutHelper;

// A window that lays out its client area: each pass hands a CLayoutHelper to OnSize, in which dialogs and controls
// place their children. The standard sizes are design sizes, scaled for the screen. A spacing of -1 is the standard
// one.
class KxLayoutWnd : public KxCoreWnd
{
public:
    const char* GetClassName() override { return "KxLayoutWnd"; }
    bool IsKindOf(const char* pClassName) override;
    uint32_t GetMoveCount() override { return m_nMoveCount; }
    uint32_t GetLayoutCount() override { return m_nLayoutCount; }
    bool IsLayoutPending() override { return m_bLayoutPending; }
    void SetLayoutPending() override { m_bLayoutPending = true; }
    KxSize GetPreferredSize(const KxSizeQuery& /*query*/) override { return m_preferredSize; }

    // 210
    virtual int GetControlHeight(const KxWndPtr& control, int nWidth);
    virtual int GetControlWidth(const KxWndPtr& control);
    virtual bool SetControlRect(const KxWndPtr& control, KxRect rect, bool bPlaceLabels);
    virtual void PlaceAttachedLabels(const KxWndPtr& control, CLayoutHelper* pLayout);
    // The window's size for a client size, which becomes that too.
    virtual KxSize CalcWindowSize(KxSize& size, bool bAddMargin = true, bool bScaleInput = false);
    virtual bool CanLayout() { return true; }

    void RecalcLayout(bool bForce);   // bForce: also before the window is created

    static int GetSpacing(int nCount);
    static int GetItemsExtent(int nCount, int nSize, int nSpacing);
    static int GetTextLinesHeight(int nLines);
    static int GetLabelHeight();
    static int GetTextBoxHeight(int nLines);
    static int GetPaddedTextWidth(const KxString& text);
    static int GetDefaultButtonHeight();
    static int GetDefaultRowHeight();
    static int GetSmallButtonHeight();
    static int GetDefaultButtonWidth(const KxString& text);
    static int GetGroupBoxExtraHeight();

    CLayoutHelper CreateLayoutForWidth(int nWidth, bool bBare);
    KxSize CalcLayoutSize(const KxSize* pMaximum, int nSpacing);   // moves nothing
    int FitWindowToLayout(CLayoutHelper& layout, bool bResize);

    // How a control stands across the direction in which it is placed.
    enum PlaceMode
    {
        PLACE_FILL = 0,
        PLACE_OWN_SIZE = 1,
        PLACE_CENTERED = 2
    };
    void PlaceControlFill(const KxWndPtr& control, CLayoutHelper& layout);
    void PlaceControlLeft(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing, int nMode = PLACE_OWN_SIZE);
    void PlaceControlRight(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing, int nMode = PLACE_OWN_SIZE);
    void PlaceControlTop(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing, int nMode);
    void PlaceControlTopLeft(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing);
    void PlaceControlTopRight(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing);
    void PlaceControlBottom(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing);
    void PlaceLabelAndControl(const KxWndPtr& label, const KxWndPtr& control, CLayoutHelper& layout, int nSpacing,
                              int nMinimumLabelWidth);
    void PlaceControlPairTop(const KxWndPtr& first, const KxWndPtr& second, CLayoutHelper& layout, int nSpacing);
    void PlaceControlPairBottom(const KxWndPtr& first, const KxWndPtr& second, CLayoutHelper& layout, int nSpacing);
    void PlaceLabelAndLine(const KxWndPtr& label, const KxWndPtr& line, CLayoutHelper& layout, int nSpacing);
    void PlaceGroupBox(const KxWndPtr& groupBox, CLayoutHelper& layout);

    // The size that the window asks for, (-1, -1) for none. Forms raise it while they are built.
    KxSize m_preferredSize{-1, -1};

protected:
    uint32_t m_nMoveCount = 0;
    uint32_t m_nLayoutCount = 0;   // completed passes
    bool m_bLayoutPending = false;
    bool m_bPlaceControls = true;        // clear while a layout is only measured
    bool m_bLayoutOnEveryMove = false;   // also when the size stays
};
