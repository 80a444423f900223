#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"

#include <algorithm>
#include <cmath>
#include <utility>

// What stays free below the last row, and around an item that is brought into view. At scale 1.
static constexpr int SPACE_BELOW_CONTENT = 20;
static constexpr int SPACE_AROUND_ITEM = 12;

int KxReportCtrlLayout::GetMaxScrollX()
{
    Relayout(false);
    return m_nContentWidth - m_rcView.GetWidth();
}

int KxReportCtrlLayout::GetMaxScrollY()
{
    Relayout(false);
    const int nHidden = m_nContentHeight - m_rcView.GetHeight();
    return nHidden > 0 ? nHidden + ScaleForDPI(SPACE_BELOW_CONTENT) : nHidden;
}

int KxReportCtrlLayout::GetScrollPosX() const
{
    return m_bSettingScroll ? m_nScrollX : int(std::lround(m_posScroll.m_vPosition.x));
}

int KxReportCtrlLayout::GetScrollPosY() const
{
    return m_bSettingScroll ? m_nScrollY : int(std::lround(m_posScroll.m_vPosition.y));
}

bool KxReportCtrlLayout::SetScrollPos(int x, int y)
{
    if (m_bDeleted)
        return false;
    const auto move = [](int& nPosition, int nNew, int nMax)
    {
        nNew = std::clamp(nNew, 0, std::max(nMax, 0));
        return std::exchange(nPosition, nNew) != nNew;
    };
    uint32_t nChanges = 0;
    if (x != -1 && CanScrollX() && move(m_nScrollX, x, GetMaxScrollX()))
        nChanges |= KXRD_SCROLLX;
    if (y != -1 && CanScrollY() && move(m_nScrollY, y, GetMaxScrollY()))
    {
        nChanges |= KXRD_SCROLLY;
        if (m_bPaged)
            SnapToPage();
    }
    // What is set here is shown at once.
    if (GetScrollPos() != KxPoint{m_nScrollX, m_nScrollY} || m_posScroll.IsAnimating())
    {
        m_posScroll.RemoveAllActions();
        m_posScroll.SetPosition(float(m_nScrollX), float(m_nScrollY), 0);
    }
    if (nChanges == 0)
        return false;
    SetDataFlags(nChanges);
    SetDataFlags(KXRD_CHANGED);
    return true;
}

// Moves on to the item in the middle of the view and selects it.
void KxReportCtrlLayout::SnapToPage()
{
    m_bSettingScroll = true;
    const KxRect view = GetViewRect(true);
    KxReportCtrlItem* pItem = ItemFromPoint({(view.left + view.right) / 2, (view.top + view.bottom) / 2});
    if (pItem)
    {
        m_nScrollY = std::clamp(pItem->m_rcItem.top, 0, std::max(GetMaxScrollY(), 0));
        SelectItem(pItem, false, KXRS_SELECT, false);
    }
    m_bSettingScroll = false;
}

bool KxReportCtrlLayout::StepScrollAnimation()
{
    const KxPoint before = GetScrollPos();
    m_posScroll.Step(float(m_timerAnimation.GetElapsedMs(true)));
    const KxPoint now = GetScrollPos();
    if (now != before)
    {
        SetDataFlags(KXRD_CHANGED);
        SetDataFlags((now.x != before.x ? KXRD_SCROLLX : 0u) | (now.y != before.y ? KXRD_SCROLLY : 0u));
    }
    if (!m_posScroll.IsAnimating())
    {
        StopRedrawThread();
        m_bAnimating = false;
    }
    return now != before;
}

namespace
{

// One axis of a view that is to show a piece of the content.
struct Axis
{
    int m_nTarget;
    int m_nStart;
    int m_nEnd;
    int m_nSize;   // of the view
    int m_nMargin;

    int GetLowest() const { return m_nEnd - m_nSize + m_nMargin; }   // from where the end is in view
    int GetHighest() const { return m_nStart - m_nMargin; }          // up to where the start is in view
    bool Fits() const { return GetLowest() < GetHighest(); }
    int GetCentered() const { return GetLowest() + (GetHighest() - GetLowest()) / 2; }
    int GetNearest() const { return std::max(GetLowest(), std::min(m_nTarget, GetHighest())); }
};

}   // namespace

bool KxReportCtrlLayout::ScrollRectIntoView(const KxRect& rect, int nMode, int nMargin, bool /*bFlag*/)
{
    if (rect == KxRect{})
        return false;
    Relayout(false);
    const Axis across{m_nScrollX, rect.left, rect.right, m_rcView.GetWidth(), nMargin};
    const Axis down{m_nScrollY, rect.top, rect.bottom, m_rcView.GetHeight(), nMargin};
    int x = m_nScrollX;
    int y = m_nScrollY;
    switch (nMode)
    {
    case KXRM_MINIMAL:
        if (across.Fits())
            x = across.GetNearest();
        if (down.Fits())
            y = down.GetNearest();
        else if (ClassifyRect(rect) != KxReportRectClass::Visible)
            y = down.GetCentered();
        break;
    case KXRM_CENTER:
        x = across.GetCentered();
        y = down.GetCentered();
        break;
    case KXRM_TOP_LEFT:
        x = rect.left;
        y = rect.top;
        break;
    case KXRM_LEADING_EDGE:
        x = across.Fits() ? across.GetNearest() : std::min(m_nScrollX, across.GetHighest());
        y = down.Fits() ? down.GetNearest() : down.GetHighest();
        break;
    case KXRM_CENTER_VERTICALLY:
        y = down.GetCentered();
        break;
    default:
        return false;
    }
    return SetScrollPos(std::max(x, 0), std::max(y, 0));
}

bool KxReportCtrlLayout::EnsureVisible(KxReportCtrlItem* pItem, bool bWithChildren, int nMode, bool bFlag)
{
    if (GetViewRect(true).IsEmpty())
        return false;
    SetDataFlags(KXRD_CHANGED);
    if (!ExpandAncestors(pItem) || GetContentRect(pItem).IsEmpty())
        return false;
    if (bWithChildren && pItem->GetChildCount() > 0)
    {
        // As much as fits of what is below it.
        KxReportCtrlItem* pEnd = pItem->GetNext();
        if (!pEnd && pItem->HasFlag(KXRI_EXPANDED))
            pEnd = GetLastChild(pItem);
        if (pEnd)
            EnsureVisible(pEnd, false, KXRM_MINIMAL, bFlag);
    }
    const int nSpace = ScaleForDPI(SPACE_AROUND_ITEM);
    KxRect rect = GetContentRect(pItem);
    // Of a row that is as wide as its text, the text or its beginning.
    if (const int nWidth = pItem->GetPreferredWidth(true); nWidth > 0)
        rect.right = rect.left + std::max(std::min(nWidth, m_rcView.GetWidth() - 2 * nSpace - 1), 1);
    return ScrollRectIntoView(rect, nMode, nSpace, bFlag);
}

bool KxReportCtrlLayout::GetViewState(KxStringArray& state, bool bFlag)
{
    state.RemoveAll();
    for (const int nPosition : {GetScrollPosX(), GetScrollPosY()})
    {
        KxString text;
        text.SetNumberInt(nPosition);
        state.Add(text);
    }
    GetExpandedPaths(state, bFlag, false);
    return true;
}

bool KxReportCtrlLayout::SetViewState(const KxStringArray& state, bool bFlag, bool bRestoreData, bool bRestoreScroll)
{
    SetDataFlags(KXRD_CHANGED);
    if (bRestoreData)
        RestoreExpandedPaths(state, bFlag, 2);
    const auto getNumber = [&state](int nIndex) { return nIndex < state.GetCount() ? state[nIndex].ToInt() : 0; };
    if (bRestoreScroll)
        SetScrollPos(getNumber(0), getNumber(1));
    return true;
}
