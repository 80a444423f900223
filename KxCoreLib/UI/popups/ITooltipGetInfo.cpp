/*
 * Gives the default answers of a tooltip source: one item, text and picture wherever the pointer
 * is, and nothing left for the thread to fetch.
 */
#include "KxCoreLib/UI/popups/ITooltipGetInfo.h"

ITooltipGetInfo::~ITooltipGetInfo() = default;

KxTooltipItem ITooltipGetInfo::GetTooltipItem(const KxPoint& /*point*/)
{
    // The point plays no part here, so the item becomes a different one only when the hash of the
    // text changes.
    return {0, -1, KxString::HashText(m_strTooltipText, false)};
}

bool ITooltipGetInfo::GetTooltipText(const KxTooltipItem& /*item*/, KxString& text, KxOwnedPtr<IKxImage>& custom,
                                     bool& /*bUseThread*/)
{
    text = m_strTooltipText;
    if (m_pTooltipCustom)
        custom.Set(m_pTooltipCustom, 0);
    return true;
}

bool ITooltipGetInfo::GetTooltipTextInThread(const KxTooltipItem& /*item*/, KxString& /*text*/,
                                             KxOwnedPtr<IKxImage>& /*custom*/)
{
    return true;
}

int ITooltipGetInfo::GetTooltipDelay(const KxTooltipItem& /*item*/)
{
    return -1;
}

void ITooltipGetInfo::AdjustTooltipRect(const KxTooltipItem& /*item*/, KxRect& rect)
{
    if (m_ptTooltipPos.x == -1 && m_ptTooltipPos.y == -1)
        return;
    // Six pixels are the margin of the text in its window.
    const int nLeft = m_ptTooltipPos.x - 6;
    const int nTop = m_ptTooltipPos.y - 6;
    // The place changes and the size stays: with the position (100, 50) a rectangle of 80 by 20
    // becomes (94, 44, 174, 64).
    rect = {nLeft, nTop, nLeft + rect.right - rect.left, nTop + rect.bottom - rect.top};
}

KxRect ITooltipGetInfo::GetTooltipExcludeRect(const KxTooltipItem& /*item*/, const KxPoint& point)
{
    return {point.x - 5, point.y - 10, point.x + 5, point.y + 20};
}

bool ITooltipGetInfo::HasTooltipShadow()
{
    return m_bTooltipShadow;
}
