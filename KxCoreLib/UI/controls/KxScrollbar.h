#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"

class IKxSkinElement;
class IKxSkinService;

// Range, page and position of a scroll bar. The last position is m_nMaximum - m_nPage + 1.
struct KxScrollInfo
{
    uint32_t m_nSize = 28;
    uint32_t m_nMask = 0;   // 1 range, 2 page, 4 position, 0x10 track position
    int m_nMinimum = 0;
    int m_nMaximum = 0;   // inclusive
    uint32_t m_nPage = 0;
    int m_nPosition = 0;
    int m_nTrackPosition = 0;

    bool operator==(const KxScrollInfo& other) const = default;
};
static_assert(sizeof(KxScrollInfo) == 28);

// One scroll bar of a window; KxScrollbarHelper makes, updates and places it.
class KxScrollbar : public KxControlWnd
{
public:
    enum Mode : int
    {
        WHEN_NEEDED = 1,
        ALWAYS = 2,
        NEVER = 3,
    };

    explicit KxScrollbar(IKxSkinService* pSkin);
    ~KxScrollbar() override;

    using KxControlWnd::Create;
    // The target gets the focus back after a press.
    bool Create(const KxWndPtr& parent, const KxWndPtr& target, bool bHorizontal);

    bool SetMode(int nMode);   // true when it changed
    int GetMode() const { return m_nMode; }
    void SetLineSize(int nUnits) { m_nLineSize = nUnits; }
    void SetPageSteps(bool bPageSteps) { m_bPageSteps = bPageSteps; }   // arrows and wheel move a whole page
    int GetPos() const { return m_info.m_nPosition; }
    int GetThickness();
    bool IsNeeded(const KxRect* pRect, bool bIgnoreMode);
    bool SetScrollInfo(const KxScrollInfo& info);   // true when something changed
    void SetScrollInfoAndShow(const KxScrollInfo& info, bool bAllowShow);
    bool SetPos(int nPosition, bool bRedraw);
    bool OnWheel(int nDelta);

    int64_t OnTimer(uint32_t nId) override;
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseLeave() override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int OnGetCursor(const KxPoint& point) override;

    bool m_bEnlargeOnHover = false;
    KxString m_skinSection{L"Scrollbar"};

private:
    enum Action : int
    {
        NONE,
        DRAG_THUMB,
        PAGE,
        LINE_BACK,
        LINE_FORWARD,
        WHEEL_BACK,
        WHEEL_FORWARD,
    };

    // Lengths along the bar. An arrow at each end is as long as the bar is thick.
    struct CGeometry
    {
        int m_nThickness = 0;
        int m_nLength = 0;
        int m_nThumbStart = 0;
        int m_nThumbLength = 0;
    };

    int64_t GetUnits() const;
    int ClampPosition(int64_t nPosition) const;
    int HitTestAction(KxPoint point);
    bool Step(KxPoint point, bool bRedraw);
    void SetEnlarged(bool bEnlarged);

    // Drawing (KxScrollbarDrawing.cpp)
    IKxSkinElement* GetPart(const wchar_t* pItem) const;
    CGeometry GetGeometry(const KxRect& rect);
    KxRect GetPiece(const KxRect& rect, int nStart, int nLength) const;
    int GetPieceState(int nAction, const KxRect& piece, KxPoint pointer);
    void DrawThumb(IKxImage* pImage, const KxRect& rect, KxPoint pointer);
    void DrawArrow(IKxImage* pImage, const KxRect& piece, const wchar_t* pDirection, int nState);

    IKxSkinService* m_pSkin;
    bool m_bHorizontal = false;
    KxScrollInfo m_info;
    bool m_bTracking = false;   // the left button is down on the bar
    KxWndPtr m_parent;
    KxWndPtr m_target;
    int m_nAction = NONE;
    int m_nDragOffset = 0;    // from the start of the thumb to the press
    int m_nOldPosition = 0;   // before the press
    KxRect m_thumbRect{};
    KxRect m_layoutRect{};   // the last one given to IsNeeded
    int m_nMode = WHEN_NEEDED;
    int m_nLineSize = 1;
    bool m_bPageSteps = false;
    float m_fStepScale = 1.0f;
    bool m_bEnlarged = false;
};
