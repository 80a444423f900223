#include "KxCoreLib/UI/controls/KxTabCtrl.h"
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <numeric>

static KxSize GetSkinSize(const KxString& section, const KxString& item)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    IKxSkinElement* pElement = pSkin && !item.IsEmpty() ? pSkin->GetElement(section, item, 1) : nullptr;
    return pElement && pElement->Exists() ? pElement->GetSize() : KxSize{};
}

KxSize KxTabCtrl::GetPartSize(const wchar_t* pItem) const
{
    return GetSkinSize(m_skinSection, pItem);
}

KxTabCtrl::CMetrics KxTabCtrl::GetMetrics() const
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    const auto getValue = [&](const wchar_t* pKey, int nDefault, bool bScaled)
    { return pSkin ? pSkin->GetInteger(m_skinSection, pKey, nDefault, bScaled) : nDefault; };
    const bool bCloseButtons = KxRegistryKey(L"Properties").GetInt(L"Tab Close Buttons", 1) != 0;
    return {getValue(L"ImageToTextSpacing", 6, true),
            getValue(L"FirstItemTextOffset", m_nStyle == SPLIT_VIEW_TABS ? 8 : 0, true),
            getValue(L"InternalMarginLeft", 8, true),
            getValue(L"InternalMarginRight", 8, true),
            getValue(L"OverlapLeft", 0, true),
            getValue(L"OverlapRight", 0, true),
            getValue(L"MakeFinalItemSameWidth", 1, false) != 0,
            bCloseButtons ? GetPartSize(L"Close") : KxSize{}};
}

int KxTabCtrl::MeasureText(const KxTabCtrlTab& tab)
{
    return tab.m_nFixedWidth >= 0 ? tab.m_nFixedWidth : GetTextSize(tab.m_text, GetFont()).cx;
}

// Takes a pixel at a time from the widest text until all fit, or until there is nothing left to take.
static void ShrinkTexts(KxNumberArray<int>& widths, int nRoom, int nSpared)
{
    for (int nSum = std::accumulate(widths.begin(), widths.end(), 0); nSum > nRoom; nSum--)
    {
        int nWidest = -1;
        for (int n = 0; n < widths.GetCount(); n++)
            if (n != nSpared && widths[n] > (nWidest < 0 ? 0 : widths[nWidest]))
                nWidest = n;
        if (nWidest < 0)
            return;
        widths[nWidest]--;
    }
}

void KxTabCtrl::GetTextWidths(const CMetrics& metrics, KxNumberArray<int>& widths)
{
    for (const KxTabCtrlTab* pTab : m_tabs)
        widths.Add(MeasureText(*pTab));
    if (m_nMaxStripWidth < 1 || m_tabs.IsEmpty())
        return;

    int x = 0;
    for (int n = 0; n < m_tabs.GetCount(); n++)
        x = LayoutTab(metrics, n, x, 1);   // with the space behind a text
    const int nStrip = m_nMaxStripWidth - m_nStripOffset - (m_bFirstTabOverlapsEdge ? 0 : metrics.m_nOverlapLeft) -
                       metrics.m_nOverlapRight;
    const int nRoom = std::max(nStrip - m_tabs[m_tabs.GetCount() - 1]->m_tabRect.right + m_tabs.GetCount(), 0);
    const KxNumberArray<int> natural = widths;
    ShrinkTexts(widths, nRoom, m_nSelected);   // the selected one gives way last
    int& nLast = widths[widths.GetCount() - 1];
    const int nOthers = std::accumulate(widths.begin(), widths.end(), 0) - nLast;
    if (nOthers + nLast <= nRoom)
        return;
    if (widths.GetCount() > 1 && nOthers < nRoom)
    {
        nLast = nRoom - nOthers;
        return;
    }
    widths = natural;
    ShrinkTexts(widths, nRoom, -1);
}

int KxTabCtrl::GetTabHeightLimit() const
{
    return m_nStyle == PAGE_TABS ? GetDefaultButtonHeight() : INT_MAX;
}

KxRect KxTabCtrl::GetBorderRow()
{
    const KxRect client = GetClientRect();
    return m_bTabsOnTop ? KxRect{client.left, client.bottom - m_nBorderRowHeight, client.right, client.bottom}
                        : KxRect{client.left, client.top, client.right, client.top + m_nBorderRowHeight};
}

bool KxTabCtrl::HasStateImage(int nTab, KxString& section, KxString& item) const
{
    const int nPair = (nTab == m_nSelected) == m_bTabsOnTop ? 0 : 2;
    section = m_stateImages[nPair];
    item = m_stateImages[nPair + 1];
    return GetSkinSize(section, item).cx > 0;
}

int KxTabCtrl::LayoutTab(const CMetrics& metrics, int nTab, int x, int nTextWidth)
{
    KxTabCtrlTab& tab = *m_tabs[nTab];
    const KxRect client = GetClientRect();
    const int nBorder = std::max(m_nBorderRowHeight - 1, 0);
    const int nTop = client.top + (m_bTabsOnTop ? 0 : nBorder);
    const int nHeight = std::min(client.bottom - (m_bTabsOnTop ? nBorder : 0) - nTop, GetTabHeightLimit());
    CLayoutHelper layout(KxRect{x, nTop, x + 100000, nTop + nHeight});
    layout.Indent(m_tabIndent.cx, m_tabIndent.cy, 0, 0);
    layout.IndentLeft((nTab == 0 ? metrics.m_nFirstOffset : metrics.m_nOverlapRight) + metrics.m_nMarginLeft);

    const auto take = [&](KxSize size)
    {
        return size.cx > 0 ? layout.TakeFromLeft(size.cx, size.cy, metrics.m_nSpacing, true)
                           : KxRect::At(layout.GetRemainingRect().GetTopLeft(), {});
    };
    tab.m_imageRect = take(GetSkinSize(tab.m_imageSection, tab.m_imageItem));
    const int nLock = tab.m_bLocked ? int(std::lround(layout.GetRemainingRect().GetHeight() / 2.0)) : 0;
    tab.m_lockRect = take({nLock, nLock});
    tab.m_textRect = take({nTextWidth, layout.GetRemainingRect().GetHeight()});
    tab.m_closeRect = take(tab.m_bCloseButton ? metrics.m_closeSize : KxSize{});
    KxString section;
    KxString item;
    tab.m_stateImageRect = take(HasStateImage(nTab, section, item) ? GetSkinSize(section, item) : KxSize{});

    const bool bLast = nTab == m_tabs.GetCount() - 1;
    layout.IndentLeft((bLast && !metrics.m_bLastOverlaps ? 0 : metrics.m_nOverlapLeft) + metrics.m_nMarginRight -
                      metrics.m_nSpacing);
    tab.m_nIndex = nTab;
    tab.m_tabRect = {x, nTop, layout.GetRemainingRect().left, nTop + nHeight};
    return tab.m_tabRect.right - metrics.m_nOverlapRight - metrics.m_nOverlapLeft;
}

void KxTabCtrl::RemoveTabControls(KxTabCtrlTab& tab)
{
    RemoveAndReleaseControl(tab.m_label, true);
    RemoveAndReleaseControl(tab.m_closeButton, true);
}

// Those that are there stay: one of the buttons may be pressed.
void KxTabCtrl::PlaceTabControls(KxTabCtrlTab& tab)
{
    if (tab.m_textRect.IsEmpty() || tab.m_nFixedWidth >= 0)
        RemoveAndReleaseControl(tab.m_label, true);
    else
    {
        if (!tab.m_label)
            tab.m_label = CreateStatic({});
        tab.m_label->SetWindowText(tab.m_text);
        tab.m_label->SetFont(GetFont());
        tab.m_label->m_nLines = 1;
        tab.m_label->m_nFormat |= KX_TEXT_MIDDLE;
        SetControlRect(tab.m_label, tab.m_textRect.GetMoved({tab.m_nLabelOffset, 0}), false);
    }

    if (tab.m_closeRect.IsEmpty())
    {
        RemoveAndReleaseControl(tab.m_closeButton, true);
        return;
    }
    if (!tab.m_closeButton)
    {
        tab.m_closeButton = CreateButtonEx(m_skinSection, L"Close", L"");
        tab.m_closeButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxTabCtrl::OnCloseButtonClick);
        tab.m_closeButton->AddNotifyCallback(this, NOTIFY_RIGHT_BUTTON_UP, &KxTabCtrl::OnCloseButtonRightClick);
    }
    if (m_bCloseTooltips)
        tab.m_closeButton->SetTooltipText(Translate(L"Click to close (right-click to close other)"));
    SetControlRect(tab.m_closeButton, tab.m_closeRect, false);
}

void KxTabCtrl::OnSize(CLayoutHelper* pLayout)
{
    m_nBorderRowHeight = m_nSelected >= 0 && m_nSelected < m_tabs.GetCount() ? GetPartSize(L"BorderRow").cy : 0;
    const CMetrics metrics = GetMetrics();
    KxNumberArray<int> widths;
    GetTextWidths(metrics, widths);
    const int nUniform = m_bUniformWidth && !widths.IsEmpty() ? *std::max_element(widths.begin(), widths.end()) : -1;
    int x = pLayout->GetRemainingRect().left + m_nStripOffset - (m_bFirstTabOverlapsEdge ? metrics.m_nOverlapLeft : 0);
    for (int n = 0; n < m_tabs.GetCount(); n++)
    {
        x = LayoutTab(metrics, n, x, nUniform >= 0 ? nUniform : widths[n]);
        PlaceTabControls(*m_tabs[n]);
    }
}
