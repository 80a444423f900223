/*
 * Manages a strip of overlapping tabs, draws it from skin parts and reports selection, closing and
 * other clicks through Notify. GetDrawnTab defines the order from back to front: OnDraw follows it
 * and TabFromPoint walks it backwards, so the tab found at a point is the one seen there. A left
 * click selects only if OnLButtonDown and OnLClick find the same tab, with m_nPressedTab carrying
 * it between them. SetTabText and SetCurSel renew the layout themselves, but inserting and
 * deleting leave that to the caller.
 */
#include "KxCoreLib/UI/controls/KxTabCtrl.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxIconService.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxDrawTarget.h"

#include <algorithm>
#include <memory>

namespace
{
constexpr int FREE_ROOM = 32;   // pixels behind the last tab that still belong to the strip
}   // namespace

KxTabCtrl::KxTabCtrl(int nStyle) : m_nStyle(nStyle), m_skinSection(nStyle == SPLIT_VIEW_TABS ? L"SplitViewTab" : L"Tab")
{
    m_bOwnClick = true;   // a click on a label is one on its tab
}

KxTabCtrl::~KxTabCtrl() = default;

bool KxTabCtrl::InsertTab(KxTabCtrlTab* pTab, int nIndex)
{
    // Clamping puts a negative index first and one beyond the end last. m_nSelected keeps its
    // number, so after an insertion at or before it another tab is the selected one until the
    // caller sets it again.
    m_tabs.InsertAt(std::clamp(nIndex, 0, m_tabs.GetCount()), pTab);
    return true;
}

bool KxTabCtrl::DeleteTab(int nIndex)
{
    if (nIndex < 0 || nIndex >= m_tabs.GetCount())
        return true;
    // Needs the tab's entry, so it runs before the entry is removed.
    RemoveTabControls(*m_tabs[nIndex]);
    m_tabs.RemoveAt(nIndex);
    return true;
}

bool KxTabCtrl::DeleteAllTabs()
{
    for (KxTabCtrlTab* pTab : m_tabs)
        RemoveTabControls(*pTab);
    m_tabs.RemoveAll();
    return true;
}

void KxTabCtrl::SetTabText(int nIndex, const KxString& text, int nFixedWidth)
{
    if (nIndex < 0 || nIndex >= m_tabs.GetCount())
        return;
    m_tabs[nIndex]->m_text = text;
    m_tabs[nIndex]->m_nFixedWidth = nFixedWidth;
    RecalcLayout(false);
}

bool KxTabCtrl::SetCurSel(int nIndex, bool bToggle, bool bNotify)
{
    // Toggling the selected tab, such as 2 while 2 is selected, turns the index into -1 and so
    // clears the selection.
    if (m_bAllowNoSelection && bToggle && nIndex == m_nSelected)
        nIndex = -1;
    // Only this mode checks the index. With m_bAllowNoSelection a number outside the tabs can be
    // stored, which is why other methods test m_nSelected against the count.
    if (!m_bAllowNoSelection && (nIndex < 0 || nIndex >= m_tabs.GetCount()))
        return false;
    if (nIndex == m_nSelected && !(m_bAllowNoSelection && bToggle))
        return false;
    m_nSelected = nIndex;
    RecalcLayout(false);
    Redraw();
    // Comes last, when selection and layout are already up to date for the receiver. A cleared
    // selection arrives as -1 converted to uint64_t, its largest value.
    if (bNotify)
        Notify(NOTIFY_TAB_SELECTED, false, uint64_t(int64_t(nIndex)));
    return true;
}

void KxTabCtrl::SelectTabFromPoint(KxPoint point, bool bToggle)
{
    // A point beside the tabs gives -1, which clears the selection if that is allowed and is
    // refused otherwise. No notification is sent.
    SetCurSel(TabFromPoint(point), bToggle, false);
}

// Tabs cover their right neighbours, and the selected one covers both.
int KxTabCtrl::GetDrawnTab(int nOrder) const
{
    const int nCount = m_tabs.GetCount();
    // Without a valid selection the order is simply from right to left, so the first tab ends up
    // on top.
    if (m_nSelected < 0 || m_nSelected >= nCount)
        return nCount - 1 - nOrder;
    if (nOrder == nCount - 1)
        return m_nSelected;
    // The selected tab is left out here because it comes last. With four tabs and tab 1 selected,
    // the orders 0 to 3 give the tabs 3, 2, 0 and 1.
    const int nTab = nCount - 1 - nOrder;
    return nTab > m_nSelected ? nTab : nTab - 1;
}

// Tabs overlap, so the pixels of their picture decide.
bool KxTabCtrl::IsShapeAt(int nTab, KxPoint point)
{
    const KxRect& rect = m_tabs[nTab]->m_tabRect;
    // A point outside the rectangle leaves pButton null and then pImage too, so the test below
    // ends the call before an image is created.
    IKxSkinElement* pButton = rect.Contains(point) ? KxTools::GetSkinPart(m_skinSection, L"Button") : nullptr;
    const std::unique_ptr<IKxImage> pImage(pButton ? KxImageApp::CreateImage() : nullptr);
    if (!pImage || !pImage->Create(rect.GetWidth(), rect.GetHeight(), {}, 0))
        return false;
    pButton->Draw(pImage.get(), pImage->GetBounds(), nTab == m_nSelected ? 1 : 2);
    // Any alpha above 0 counts, so even a faint edge belongs to the tab.
    return (pImage->GetPixel(point.x - rect.left, point.y - rect.top) >> 24) != 0;
}

int KxTabCtrl::TabFromPoint(KxPoint point)
{
    // Starts with the tab drawn last. In the order 3, 2, 0, 1 it asks tab 1 first, so where two
    // tabs overlap the upper one wins.
    for (int n = m_tabs.GetCount() - 1; n >= 0; n--)
        if (IsShapeAt(GetDrawnTab(n), point))
            return GetDrawnTab(n);
    return -1;
}

KxRect KxTabCtrl::GetTabTextRect(int nIndex) const
{
    return nIndex >= 0 && nIndex < m_tabs.GetCount() ? m_tabs[nIndex]->m_textRect : KxRect{};
}

KxRect KxTabCtrl::GetPageMargins(bool bAddSpacing)
{
    if (m_nStyle != PAGE_TABS || !KxTools::GetSkin())
        return {};
    const int nSpacing = bAddSpacing ? GetSpacing(1) : 0;
    // The four fields are widths of the margins on each side, not the corners of a rectangle. At
    // the top the height of the buttons takes the place of a border part.
    return {GetPartSize(L"LeftBorder").cx + nSpacing, GetDefaultButtonHeight() + nSpacing,
            GetPartSize(L"RightBorder").cx + nSpacing, GetPartSize(L"BottomBorder").cy + nSpacing};
}

KxRect KxTabCtrl::GetFreeStripRect(bool bExcludeBorderRow, int nExtra)
{
    KxRect rect = GetClientRect();
    rect.left += GetStripSize(nExtra).cx;
    // DrawTab paints the border row only along with the selected tab, so without a valid selection
    // the row stays part of the free area.
    if (bExcludeBorderRow && m_nSelected >= 0 && m_nSelected < m_tabs.GetCount())
        (m_bTabsOnTop ? rect.bottom : rect.top) += m_bTabsOnTop ? -m_nBorderRowHeight : m_nBorderRowHeight;
    return rect;
}

void KxTabCtrl::SetStateImages(const KxString& section1, const KxString& item1, const KxString& section2,
                               const KxString& item2)
{
    m_stateImages[0] = section1;
    m_stateImages[1] = item1;
    m_stateImages[2] = section2;
    m_stateImages[3] = item2;
}

KxSize KxTabCtrl::GetStripSize(int nExtra)
{
    // Goes by the last tab in the array, so it is right only after a layout has set the
    // rectangles.
    const int nRight = m_tabs.IsEmpty() ? 0 : m_tabs[m_tabs.GetCount() - 1]->m_tabRect.right;
    return {nRight + nExtra, GetPartSize(L"Button").cy + GetPartSize(L"BorderRow").cy};
}

void KxTabCtrl::ColorLabel(int nTab, bool bHovered)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    const KxTabCtrlTab& tab = *m_tabs[nTab];
    if (!tab.m_label)
        return;
    // Tries the tab's own colour, then the skin's, then the default, with -1 meaning none at each
    // step. It uses pSkin unchecked; OnDraw returns before calling this method if there is no
    // skin.
    const auto choose = [pSkin](int nOwn, const wchar_t* pKey, int nDefault)
    {
        const int nColor = nOwn != -1 ? nOwn : pSkin->GetInteger(L"Tab", pKey, -1, false);
        return nColor != -1 ? nColor : nDefault;
    };
    int nColor = choose(tab.m_nTextColor, L"TextColor", -1);
    // Selected goes before hovered, so the pointer does not change the selected label. Both fall
    // back to the normal text colour found above.
    if (nTab == m_nSelected)
        nColor = choose(tab.m_nSelectedTextColor, L"SelectedTextColor", nColor);
    else if (bHovered)
        nColor = choose(-1, L"OverTextColor", nColor);
    tab.m_label->SetColors(nColor, -1, -1);
}

void KxTabCtrl::DrawPageFrame(IKxImage* pImage, const KxRect& rect)
{
    // The frame begins one border height above the lower edge of the buttons: with buttons of 24
    // and a top border of 2 it starts at 22, and the border ends at 24.
    const KxRect page{rect.left, rect.top + GetDefaultButtonHeight() - GetPartSize(L"TopBorder").cy, rect.right,
                      rect.bottom};
    const KxSize left = GetPartSize(L"LeftBorder");
    const KxSize right = GetPartSize(L"RightBorder");
    const KxSize top = GetPartSize(L"TopBorder");
    const KxSize bottom = GetPartSize(L"BottomBorder");
    DrawSkinPart(pImage, {page.left, page.top, page.left + left.cx, page.bottom}, L"Tab", L"LeftBorder", 0);
    DrawSkinPart(pImage, {page.right - right.cx, page.top, page.right, page.bottom}, L"Tab", L"RightBorder", 0);
    DrawSkinPart(pImage, {page.left, page.bottom - bottom.cy, page.right, page.bottom}, L"Tab", L"BottomBorder", 0);
    // Drawn last, so it covers the upper ends of the side borders.
    DrawSkinPart(pImage, {page.left, page.top, page.right, page.top + top.cy}, L"Tab", L"TopBorder", 0);
}

void KxTabCtrl::DrawTab(IKxImage* pImage, int nTab, bool bHovered)
{
    const KxTabCtrlTab& tab = *m_tabs[nTab];
    const bool bSelected = nTab == m_nSelected;
    if (m_nStyle != SPLIT_VIEW_TABS)
    {
        // The frame numbers depend on the style: here 1 is hovered and 2 selected, while in the
        // split view below 1 is selected and 2 hovered.
        DrawSkinPart(pImage, tab.m_tabRect, L"Tab", L"Button", bSelected ? 2 : bHovered ? 1 : 0);
        return;
    }
    // Composed apart, since the colours of the selected tab change as a whole.
    const KxRect area = GetClientRect();
    const std::unique_ptr<IKxImage> pLayer(KxImageApp::CreateImage());
    if (!pLayer || !pLayer->Create(area.GetWidth(), area.GetHeight(), {}, 0))
        return;
    // Drawn before the button, so the tab covers the row, and into the layer, so AdjustColors
    // changes row and tab alike.
    if (bSelected && m_nBorderRowHeight > 0)
        DrawSkinPart(pLayer.get(), GetBorderRow(), m_skinSection, L"BorderRow", 0);
    DrawSkinPart(pLayer.get(), tab.m_tabRect, m_skinSection, L"Button", bSelected ? 1 : bHovered ? 2 : 0);
    if (bSelected)
        pLayer->AdjustColors(tab.m_adjust[0], tab.m_adjust[1], tab.m_adjust[2]);
    // State image and lock are drawn after this, straight onto the target, so they keep their own
    // colours.
    pLayer->Draw(pImage, area, 0);
    KxString section;
    KxString item;
    if (HasStateImage(nTab, section, item))
        DrawSkinPart(pImage, tab.m_stateImageRect, section, item, 0);
    if (IKxIconService* pIcons = tab.m_bLocked ? KxTools::GetIconService() : nullptr)
        pIcons->Draw(pIcons->GetIndex(L"Lock"), pImage, tab.m_lockRect, 255);
}

bool KxTabCtrl::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    IKxImage* pImage = pBuffer->GetImage();
    if (!KxTools::GetSkin() || !pImage)
        return false;
    // Goes first, so that the tabs drawn later cover the frame where they meet.
    if (m_nStyle == PAGE_TABS)
        DrawPageFrame(pImage, rect);
    const int nHovered = TabFromPoint(pointer);
    const KxRect clip = pImage->GetClip(1, 1);
    for (int n = 0; n < m_tabs.GetCount(); n++)
    {
        const int nTab = GetDrawnTab(n);
        // A tab outside the clip is still drawn if the border row meets it, because the row is
        // painted as part of the selected tab.
        if (!m_tabs[nTab]->m_tabRect.Intersects(clip) && !GetBorderRow().Intersects(clip))
            continue;
        ColorLabel(nTab, nTab == nHovered);
        DrawTab(pImage, nTab, nTab == nHovered);
        // In the split view DrawTab has already drawn the tab's images.
        if (m_nStyle != SPLIT_VIEW_TABS)
            if (IKxSkinElement* pPicture =
                    KxTools::GetSkinPart(m_tabs[nTab]->m_imageSection, m_tabs[nTab]->m_imageItem))
                pPicture->Draw(pImage, m_tabs[nTab]->m_imageRect, 0);
    }
    DrawControls(pBuffer, rect, pointer);
    return true;
}

void KxTabCtrl::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
    // The hovered tab is not stored; OnDraw finds it from the pointer, so each move needs a new
    // drawing.
    Redraw();
}

void KxTabCtrl::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
    Redraw();
}

int64_t KxTabCtrl::OnLButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnLButtonDown(point);
    // The tabs are looked up only if the window still exists after the base handler.
    if (IsWindow())
        m_nPressedTab = TabFromPoint(point);
    return nResult;
}

void KxTabCtrl::OnLClick(const KxPoint& point)
{
    // Cleared whatever the outcome, so a later click cannot use an old press.
    const int nPressed = std::exchange(m_nPressedTab, -1);
    // The index is checked again because tabs may have been deleted since the press. A release on
    // another tab or on the close button selects nothing.
    if (nPressed >= 0 && nPressed < m_tabs.GetCount() && nPressed != m_nSelected && TabFromPoint(point) == nPressed &&
        !m_tabs[nPressed]->m_closeRect.Contains(point))
        SetCurSel(nPressed);
}

int64_t KxTabCtrl::OnMButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnMButtonUp(point);
    const int nTab = IsWindow() ? TabFromPoint(point) : -1;
    if (nTab >= 0)
        Notify(NOTIFY_TAB_MIDDLE_BUTTON_UP, false, uint64_t(nTab));
    return nResult;
}

int64_t KxTabCtrl::OnRButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnRButtonUp(point);
    const int nTab = IsWindow() ? TabFromPoint(point) : -1;
    if (nTab >= 0)
        Notify(NOTIFY_TAB_RIGHT_BUTTON_UP, false, uint64_t(nTab));
    return nResult;
}

void KxTabCtrl::OnInitialize()
{
    KxControlWnd::OnInitialize();
    SetFontSize(m_nFontPercent, m_nFontWeightPercent, false);
}

bool KxTabCtrl::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    // Calls with flags miss the empty part of the strip. If the last tab ends at 300, points from
    // 332 on do not count, except on the border row while a tab is selected.
    return KxControlWnd::HitTestClient(point, nFlags) && !(nFlags && GetFreeStripRect(true, FREE_ROOM).Contains(point));
}

int KxTabCtrl::FindTab(const KxWnd* pCloseButton) const
{
    for (int n = 0; n < m_tabs.GetCount(); n++)
        if (m_tabs[n]->m_closeButton.Get() == pCloseButton)
            return n;
    return -1;
}

void KxTabCtrl::OnCloseButtonClick(KxCallbackParams& params)
{
    const int nTab = FindTab(params.m_pWindow);
    // Only reports the wish; the tab stays until DeleteTab is called.
    if (nTab >= 0)
        Notify(NOTIFY_TAB_CLOSE, false, uint64_t(nTab));
}

void KxTabCtrl::OnCloseButtonRightClick(KxCallbackParams& params)
{
    const int nKept = FindTab(params.m_pWindow);
    KxNumberArray<int> others;
    bool bLocked = false;
    // Runs downwards so that a receiver can delete in the order given without shifting the indices
    // still to come: of four tabs with 1 kept, the list is 3, 2, 0.
    for (int n = m_tabs.GetCount() - 1; n >= 0; n--)
        if (n != nKept)
        {
            others.Add(n);
            bLocked |= m_tabs[n]->m_bLocked;
        }
    // Asks only if one of the other tabs is locked; a lock on the kept tab does not matter.
    if (bLocked && !KxYesNoBox(Translate(L"There are locked tabs.  Do you really want to close all other tabs?"),
                               Translate(L"Confirm Action")))
        return;
    // The window may have gone while the question was open. It is tested again before the
    // notification, since selecting a tab can run other code too.
    if (IsWindow() && nKept >= 0)
        SetCurSel(nKept);
    // Ends the list, as only a pointer without a count is passed on. The array is local, so the
    // pointer is valid only until this method returns.
    others.Add(-1);
    if (IsWindow())
        Notify(NOTIFY_TAB_CLOSE_OTHERS, false, reinterpret_cast<uint64_t>(others.GetData()));
}
