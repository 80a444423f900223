#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class IKxImage;
class IKxSkinElement;
class IKxSkinService;

// The value of a slider, its way onto the channel and back, and the drawing of both. While the thumb is dragged the
// value under it is kept apart; bDrag asks for that one.
class KxSliderModel
{
public:
    enum ThumbState : int
    {
        HIDDEN = -1,
        NORMAL,
        HOT,
        PRESSED,
        DISABLED,
    };
    struct CLayoutRects
    {
        KxRect m_channel;
        KxRect m_fill;
        KxRect m_thumb;
    };

    // A part of the channel, in fractions of its width.
    struct CMarkedRange
    {
        double m_fStart;
        double m_fEnd;
    };

    explicit KxSliderModel(IKxSkinService* pSkin);

    // Names of the background, the fill and the thumb.
    void SetSkin(const KxString& section1, const KxString& item1, const KxString& section2, const KxString& item2,
                 const KxString& section3, const KxString& item3);
    void SetRect(const KxRect& rect);
    void SetLimits(double fStart, double fEnd);   // narrow the drawn channel; negative: not

    bool SetRange(double fMinimum, double fMaximum);   // the values stay as they are
    double GetRangeSize() const;
    double GetValue(bool bDrag, double fExponent = 1) const;
    bool SetValue(bool bDrag, double fValue, double fExponent = 1);
    bool OffsetValue(bool bDrag, double fDelta);
    double GetFraction(bool bDrag) const;
    double FractionOf(double fValue) const;
    void SetFraction(bool bDrag, double fFraction);
    static int ValueToPixel(int nFirst, int nLast, double fValue, double fMinimum, double fMaximum);
    static double PixelToValue(int nPixel, int nFirst, int nLast, double fMinimum, double fMaximum);

    void SetDragging(bool bDragging, bool bStartAtValue = false);
    bool EndDrag(bool bCommit);
    bool IsDragging() const { return m_bDragging; }
    bool SetValueFromPoint(KxPoint point, bool bDrag);
    bool OnButtonDown(KxPoint point);
    bool OnButtonUp(KxPoint point);

    void SetHoverPart(int nState) { m_nThumbState = nState; }
    int GetHoverPart() const { return m_nThumbState; }
    void UpdateHoverState(bool bDisabled, bool bAllowHot, KxPoint point, bool bFocused);
    bool HitTestThumb(const KxRect& thumb, KxPoint point, int nState);   // only its opaque pixels count

    int GetSkinHeight() const;   // -1 without a part
    KxSize GetThumbSize() const;
    CLayoutRects GetLayoutRects() const;
    // The ranges are marked in the colour; null for none.
    bool Draw(IKxImage* pTarget, KxPoint origin, int nAlpha, const KxArray<CMarkedRange>* pRanges, uint32_t nColor);

    bool m_bVertical = false;
    bool m_bReversed = false;   // the minimum lies at the right or at the bottom
    double m_fMinimum = 0;
    double m_fMaximum = 100;
    double m_fStep = 0;      // of keys and wheel; 0: a hundredth of the range
    int m_nThumbWidth = 0;   // 0: the part's
    int m_nThumbHeight = 0;
    bool m_bKeepThumbHeight = true;   // false: not higher than the channel

private:
    IKxSkinElement* GetPart(const KxString& section, const KxString& item) const;
    static void DrawRange(IKxImage* pTarget, const KxRect& channel, const CMarkedRange& range, uint32_t nColor);

    IKxSkinService* m_pSkin;
    double m_fStartLimit = -1;
    double m_fEndLimit = -1;
    double m_fValue = 0;
    int m_nLeftDeadSpace = 0;
    int m_nRightDeadSpace = 0;
    double m_fDragValue = 0;
    bool m_bDragging = false;
    int m_nDragOffset = 0;   // from the middle of the thumb to the press
    KxRect m_travelRect{};   // the control without its dead space
    KxRect m_rect{};
    KxString m_backSection;
    KxString m_backItem;
    KxString m_fillSection;
    KxString m_fillItem;
    KxString m_thumbSection;
    KxString m_thumbItem;
    int m_nThumbState = NORMAL;
};
