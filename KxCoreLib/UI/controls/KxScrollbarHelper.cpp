/*
 * Runs the two scroll bars of a window and the piece in the corner between them. Update makes them
 * on its first call with a living window and passes each bar its mode, line size, range and
 * position. PlaceBars cuts their room out of the layout and hides what gets none.
 * GetScrollPosToShow is plain arithmetic and needs no bars.
 */
#include "KxCoreLib/UI/controls/KxScrollbarHelper.h"

#include "KxCoreLib/UI/CLayoutHelper.h"

#include <algorithm>
#include <cmath>

static constexpr int LEAST_AREA = 40;   // with less room there is no bar

KxScrollbarHelper::KxScrollbarHelper(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

KxScrollbarHelper::~KxScrollbarHelper() = default;

bool KxScrollbarHelper::Create(KxControlWnd* pWindow)
{
    // The flag is set before the windows are made and is not reset, so a later call makes nothing,
    // even if the bars have been destroyed.
    if (std::exchange(m_bCreated, true))
        return false;
    m_vertical = pWindow->AddNew(new KxScrollbar(m_pSkin), pWindow, false);
    m_horizontal = pWindow->AddNew(new KxScrollbar(m_pSkin), pWindow, true);
    m_stump = pWindow->AddNew(new KxScrollbarStumpWnd(m_pSkin));
    return true;
}

static void UpdateBar(KxScrollbar* pBar, const KxRect& client, const KxScrollbarHelper::CAxis& axis)
{
    KxScrollInfo info;
    if (axis.m_nExtent >= 1)
    {
        // The extent is added to the page: extent 300 with page 200 gives the range 0 to 500.
        // Below 1 the record stays without range and page, which means nothing to scroll.
        info.m_nMaximum = axis.m_nExtent + axis.m_nPage;
        info.m_nPage = uint32_t(axis.m_nPage);
    }
    info.m_nPosition = axis.m_nPosition;
    pBar->SetMode(axis.m_nMode);
    pBar->SetLineSize(axis.m_nLine);
    // Called for its side effect: it stores the client rectangle that the next call measures the
    // bar by. The mode must be set by then too.
    pBar->IsNeeded(&client, false);
    pBar->SetScrollInfoAndShow(info, true);
}

bool KxScrollbarHelper::Update(KxControlWnd* pWindow, const CAxis& horizontal, const CAxis& vertical,
                               bool bVerticalPageSteps)
{
    if (!pWindow || !pWindow->IsWindow())
        return true;
    Create(pWindow);
    if (!m_vertical.IsValid() || !m_horizontal.IsValid())
        return true;
    const KxRect client = pWindow->GetClientRect();
    m_vertical->SetPageSteps(bVerticalPageSteps);
    UpdateBar(m_vertical.Get(), client, vertical);
    UpdateBar(m_horizontal.Get(), client, horizontal);
    return true;
}

bool KxScrollbarHelper::PlaceBars(CLayoutHelper* pLayout, int nSpacing)
{
    if (!m_vertical.IsValid() || !m_horizontal.IsValid() || !m_stump.IsValid())
        return false;
    const int nVertical = m_vertical->GetThickness();
    const int nHorizontal = m_horizontal->GetThickness();
    // Room depends on the mode and the space left, not on IsNeeded, so the layout does not jump
    // when the content starts or stops fitting.
    const bool bHorizontal = m_horizontal->GetMode() != KxScrollbar::NEVER && nHorizontal >= 1 &&
                             pLayout->GetRemainingRect().GetHeight() >= LEAST_AREA;
    KxRect vertical{};
    KxRect horizontal{};
    KxRect stump{};
    if (m_vertical->GetMode() != KxScrollbar::NEVER && nVertical >= 1 &&
        pLayout->GetRemainingRect().GetWidth() >= LEAST_AREA)
    {
        pLayout->IndentRight(nSpacing);
        vertical = pLayout->TakeFromRight(nVertical, -1, 0).GetDeflated(0, nSpacing);
    }
    if (bHorizontal)
    {
        pLayout->IndentBottom(nSpacing);
        horizontal = pLayout->TakeFromBottom(nHorizontal, -1, 0);
        if (!vertical.IsEmpty())
            vertical = vertical.GetDeflated(nSpacing, 0);
    }
    // Both bars reach into the corner's row or column, so it goes to the stump. A vertical bar at
    // 184 to 200 and a horizontal one at 84 to 100 give a stump of 16 by 16, and the vertical bar
    // ends at 84.
    if (!vertical.IsEmpty() && !horizontal.IsEmpty())
    {
        stump = {vertical.left, horizontal.top, vertical.right, horizontal.bottom};
        vertical.bottom = horizontal.top;
        horizontal.right = vertical.left;
    }
    PlaceWindow(m_horizontal.Get(), horizontal);
    PlaceWindow(m_vertical.Get(), vertical);
    PlaceWindow(m_stump.Get(), stump);
    return true;
}

void KxScrollbarHelper::PlaceWindow(KxWnd* pWindow, const KxRect& rect)
{
    pWindow->SetWindowPos(rect, rect.IsEmpty() ? POS_HIDE : POS_SHOW, {});
}

int KxScrollbarHelper::GetScrollPosToShow(int nViewStart, int nViewEnd, int nPosition, int nItemStart, int nItemEnd,
                                          int nMargin, bool bProportional, bool bAllowNegative, double fFraction)
{
    // The lowest start that still shows the item's end. For a view of 100, an item from 250 to 270
    // and a margin of 5 it is 175 and the highest is 245: position 0 becomes 175, 200 stays, 300
    // becomes 245.
    const int nLowest = nMargin + nItemEnd - (nViewEnd - nViewStart);
    const int nHighest = std::max(nItemStart - nMargin, 0);
    int nStart = nPosition;
    // Fraction 0 puts the item at the start of the view and 1 at its end; 0.5 in the example gives
    // 175 + 35 = 210.
    if (bProportional)
        nStart = nLowest + int(std::lround((nItemStart - nMargin - nLowest) * (1 - fFraction)));
    // For an item larger than the view the lowest start lies above the highest. The min comes
    // last, so the item's beginning is shown.
    const int nResult = std::min(std::max(nLowest, nStart), nHighest);
    return bAllowNegative ? nResult : std::max(nResult, 0);
}
