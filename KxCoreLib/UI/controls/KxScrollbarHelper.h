#pragma once

#include "KxCoreLib/UI/controls/KxScrollbar.h"
#include "KxCoreLib/UI/controls/KxScrollbarStumpWnd.h"

class CLayoutHelper;

// The scroll bars of one window, which embeds this. The bars are the window's controls.
class KxScrollbarHelper
{
public:
    // What a bar must know of one direction of the content.
    struct CAxis
    {
        int m_nMode = KxScrollbar::NEVER;
        int m_nExtent = 0;
        int m_nPosition = 0;
        int m_nPage = 0;
        int m_nLine = 0;
    };

    explicit KxScrollbarHelper(IKxSkinService* pSkin);
    ~KxScrollbarHelper();
    KxScrollbarHelper(const KxScrollbarHelper&) = delete;
    KxScrollbarHelper& operator=(const KxScrollbarHelper&) = delete;

    bool Create(KxControlWnd* pWindow);   // once
    bool Update(KxControlWnd* pWindow, const CAxis& horizontal, const CAxis& vertical, bool bVerticalPageSteps);
    bool PlaceBars(CLayoutHelper* pLayout, int nSpacing);
    static void PlaceWindow(KxWnd* pWindow, const KxRect& rect);   // an empty rectangle hides it

    // The position from which an item is in view, on either axis.
    static int GetScrollPosToShow(int nViewStart, int nViewEnd, int nPosition, int nItemStart, int nItemEnd,
                                  int nMargin, bool bProportional, bool bAllowNegative, double fFraction);
    static int GetScrollPosToShowX(int nViewLeft, int nViewRight, int nPosition, int nItemLeft, int nItemRight,
                                   int nMargin, bool bProportional, bool bAllowNegative, double fFraction)
    {
        return GetScrollPosToShow(nViewLeft, nViewRight, nPosition, nItemLeft, nItemRight, nMargin, bProportional,
                                  bAllowNegative, fFraction);
    }
    static int GetScrollPosToShowY(KxPoint viewTopLeft, KxPoint viewBottomRight, int nPosition, int nItemTop,
                                   int nItemBottom, int nMargin, bool bProportional, bool bAllowNegative,
                                   double fFraction)
    {
        return GetScrollPosToShow(viewTopLeft.y, viewBottomRight.y, nPosition, nItemTop, nItemBottom, nMargin,
                                  bProportional, bAllowNegative, fFraction);
    }

    KxTypedWndPtr<KxScrollbar> m_vertical;   // these three are empty until Create
    KxTypedWndPtr<KxScrollbar> m_horizontal;
    KxTypedWndPtr<KxScrollbarStumpWnd> m_stump;

private:
    IKxSkinService* m_pSkin;
    bool m_bCreated = false;
};
