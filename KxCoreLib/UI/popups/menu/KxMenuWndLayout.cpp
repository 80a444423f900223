#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/popups/menu/IKxMenuChildWindow.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"

#include <algorithm>
#include <climits>
#include <cmath>

// Design pixels
static constexpr int SEPARATOR_HEIGHT = 6;
static constexpr int BESIDE_TITLE = 16;   // room for the line after it
static constexpr int BESIDE_TEXT = 16;
static constexpr int BEFORE_SHORTCUT = 12;
static constexpr int AROUND_LONG_TEXT = 12;
static constexpr int LEAST_WRAP_WIDTH = 320;

static constexpr const wchar_t* INDENT = L"    ";   // of what follows a title

// Texts as they are drawn

void KxMenuWnd::StripMnemonics(KxString& text)
{
    int n = text.FindChar(L'&');
    while (n >= 0 && n < text.GetLength() - 1)
    {
        if (text[n + 1] == L'&')
            n += 2;
        else
            text.Delete(n, 1);
        n = text.FindChar(L'&', n);
    }
}

void KxMenuWnd::GetItemTexts(int nIndex, KxString& text, KxString& shortcut, bool bForceStrip)
{
    text = m_pMenu->m_aryItems[nIndex]->m_strDisplay;
    shortcut.Empty();
    if (const int nTab = text.FindChar(L'\t'); nTab >= 0)
    {
        shortcut = text.MidToEnd(nTab + 1);
        text = text.Left(nTab);
    }
    for (KxString* pText : {&text, &shortcut})
    {
        pText->Replace(L"&& ", L"& ");
        pText->Replace(L"& ", L"&& ");
        if (bForceStrip || !GetManager().m_bShowMnemonics)
            StripMnemonics(*pText);
    }
}

// How the image library shows the item's text, besides its place.
uint32_t KxMenuWnd::GetTextFormat(const KxMenuItem* pItem)
{
    return (pItem->HasFlag(KXMI_MARKUP) ? 0u : KX_TEXT_PLAIN) |
           (pItem->HasFlag(KXMI_LONG_TEXT) ? 0u : KX_TEXT_ONE_LINE);
}

// Measuring

KxSize KxMenuWnd::MeasureItem(KxMenuItem* pItem, int nWidthSoFar, bool bTitled)
{
    KxMenuLook& look = GetManager().GetLook();
    if (pItem->HasFlag(KXMI_CHILD_WINDOW))
    {
        CreateItemControl(pItem);
        return {pItem->m_pChildWindow ? pItem->m_pChildWindow->GetSize().cx : 0, 0};
    }
    const KxString text = pItem->m_strDisplay.LeftOfFirstChar(L'\t');
    if (pItem->HasFlag(KXMI_TITLE))
    {
        const KxSize size = GetTextSize(text, look.GetTitleFont(), GetTextFormat(pItem));
        return {size.cx + ScaleForDPI(BESIDE_TITLE), size.cy};
    }
    const bool bLong = pItem->HasFlag(KXMI_LONG_TEXT);
    KxSize size = GetTextSize(text, look.m_pFont, GetTextFormat(pItem),
                              bLong ? std::max(nWidthSoFar, ScaleForDPI(LEAST_WRAP_WIDTH)) : INT_MAX);
    if (bTitled)
        size.cx += GetTextSize(INDENT, look.m_pFont, KX_TEXT_ONE_LINE).cx;
    return {size.cx, bLong ? 0 : size.cy};
}

KxSize KxMenuWnd::MeasureText()
{
    const KxMenuLook& look = GetManager().GetLook();
    KxSize size = GetTextSize(L"Wy", look.m_pFont, KX_TEXT_ONE_LINE);
    size.cy = std::max(size.cy, look.m_nMinTextHeight);
    bool bTitled = false;
    bool bTexts = false;
    bool bShortcuts = false;
    for (KxMenuItem* pItem : m_pMenu->m_aryItems)
    {
        const KxSize item = MeasureItem(pItem, size.cx, bTitled);
        size = {std::max(size.cx, item.cx), std::max(size.cy, item.cy)};
        bTitled = bTitled || pItem->HasFlag(KXMI_TITLE);
        bTexts = bTexts || !pItem->HasFlag(KXMI_CHILD_WINDOW);
        bShortcuts = bShortcuts || pItem->m_strDisplay.FindChar(L'\t') >= 0;
    }
    m_nShortcutX = bShortcuts ? size.cx + ScaleForDPI(BEFORE_SHORTCUT) : 0;
    for (const KxMenuItem* pItem : m_pMenu->m_aryItems)
        if (const int nTab = pItem->m_strDisplay.FindChar(L'\t'); nTab >= 0)
        {
            const KxSize shortcut = GetTextSize(pItem->m_strDisplay.MidToEnd(nTab + 1), look.m_pFont, KX_TEXT_PLAIN);
            size = {std::max(size.cx, m_nShortcutX + shortcut.cx), std::max(size.cy, shortcut.cy)};
        }
    if (const int nChars = GetManager().m_nMaxWidthChars; nChars > 0)
        size.cx = std::min(size.cx, nChars * GetTextSize(L"W", look.m_pFont, KX_TEXT_ONE_LINE).cx);
    if (bTexts)
        size.cx += ScaleForDPI(BESIDE_TEXT);
    m_nRowHeight = size.cy;
    return size;
}

int KxMenuWnd::GetItemHeight(const KxMenuItem* pItem, int nRowHeight, int nTextWidth)
{
    const KxMenuLook& look = GetManager().GetLook();
    const int nPadding = 2 * look.m_nItemPadding;
    if (pItem->HasFlag(KXMI_SEPARATOR))
        return ScaleForDPI(SEPARATOR_HEIGHT) + nPadding;
    if (pItem->HasFlag(KXMI_CHILD_WINDOW))
        return (pItem->m_pChildWindow ? pItem->m_pChildWindow->GetSize().cy : 0) + nPadding;
    if (pItem->HasFlag(KXMI_LONG_TEXT))
        return ScaleForDPI(AROUND_LONG_TEXT) +
               GetTextSize(pItem->m_strDisplay, look.m_pFont, GetTextFormat(pItem), nTextWidth).cy;
    const int nHeight = nRowHeight + nPadding;
    return pItem->HasFlag(KXMI_TITLE) ? int(std::lround(nHeight * 1.5)) : nHeight;
}

void KxMenuWnd::LayoutItems(const KxSize& text, int nWidth, bool bTopArrow)
{
    const KxMenuLook& look = GetManager().GetLook();
    const KxRect& padding = look.m_textPadding;
    const int nLeft = m_nBorder + m_nLeftColumn + padding.left;
    const int nRight = nWidth - m_nRightColumn - m_nBorder - padding.left - padding.right;
    int y = m_nVertMargin + (bTopArrow ? m_nArrowBand : 0);
    int nIndent = 0;
    for (KxMenuItem* pItem : m_pMenu->m_aryItems)
    {
        const bool bTitle = pItem->HasFlag(KXMI_TITLE);
        const bool bPlain = !pItem->HasFlag(KXMI_SEPARATOR | KXMI_CHILD_WINDOW);
        const int nIndentNow = bTitle ? 0 : nIndent;
        const int nBottom = y + GetItemHeight(pItem, text.cy, nRight - nLeft);
        pItem->m_rcItem = {nIndentNow, y, bPlain ? nWidth : nWidth - nIndentNow, nBottom};
        pItem->m_rcText = {nLeft + nIndentNow, y, bPlain ? nRight : nRight - nIndentNow, nBottom};
        if (bPlain)
        {
            pItem->m_rcText.top += padding.top;
            pItem->m_rcText.bottom -= padding.bottom;
        }
        if (bTitle)
            nIndent = GetTextSize(INDENT, look.m_pFont, 0).cx;
        y = nBottom;
    }
}

KxSize KxMenuWnd::CalcSize(bool bTopArrow, int nMaxWidth, int nMinWidth)
{
    if (m_pMenu->m_aryItems.IsEmpty())
        return {0, m_nVertMargin};
    const KxSize text = MeasureText();
    int nWidth = text.cx + m_nRightColumn + 2 * m_nBorder + m_nLeftColumn;
    if (nMaxWidth != -1 && nWidth > nMaxWidth)
    {
        m_nShortcutX = std::max(m_nShortcutX - (nWidth - nMaxWidth), 0);   // only the texts before them are cut
        nWidth = nMaxWidth;
    }
    if (nMinWidth != -1)
        nWidth = std::max(nWidth, nMinWidth);
    LayoutItems(text, nWidth, bTopArrow);
    return {nWidth, m_pMenu->m_aryItems[m_pMenu->m_aryItems.GetCount() - 1]->m_rcItem.bottom + m_nVertMargin};
}

void KxMenuWnd::CreateItemControl(KxMenuItem* pItem)
{
    if (!pItem->m_pChildWindow || pItem->m_wndChild.IsWindow())
        return;
    pItem->m_wndChild = pItem->m_pChildWindow->Create(this);
    if (pItem->m_wndChild.IsWindow())
        AddControl(pItem->m_wndChild, false);
}
