/*
 * Connects a control with a tooltip window that exists only from Show to Hide. SetText keeps the
 * content here in any case and passes it on only if a window exists and the content differs.
 */
#include "KxCoreLib/UI/popups/KxControlTooltip.h"

#include "KxCoreLib/UI/popups/KxTooltipWnd.h"

#include <utility>

KxControlTooltip::~KxControlTooltip()
{
    Hide();
}

void KxControlTooltip::Show(KxWnd* pOwner)
{
    if (!pOwner)
        return;
    if (!m_pTooltip)
    {
        if (m_strText.IsEmpty() && !m_pCustom)
            return;
        m_pTooltip = new KxTooltipWnd(true);
        m_pTooltip->m_nDelayMs = m_nDelayMs;
        SetContent();
        m_pTooltip->SetOwnerWindow(pOwner);
    }
    m_pTooltip->TrackPoint(&m_pTooltip->m_info);
}

void KxControlTooltip::SetContent()
{
    m_pTooltip->m_info.m_strTooltipText = m_strText;
    m_pTooltip->m_info.m_pTooltipCustom.Set(m_pCustom, 0);
    m_pTooltip->m_info.m_ptTooltipPos = m_ptPos;
}

void KxControlTooltip::SetText(const KxString& text, IKxImage* pCustom, bool bCheckSetting)
{
    // Controls hand over their text with every move of the pointer.
    const bool bChanged = !(text == m_strText) || pCustom != m_pCustom;
    m_strText = text;
    m_pCustom = pCustom;
    // An unchanged text ends here together with bCheckSetting, whose new value alone does not
    // reach the window.
    if (!m_pTooltip || !bChanged)
        return;
    m_pTooltip->m_bCheckSetting = bCheckSetting;
    SetContent();
    m_pTooltip->UpdateTracking(true);
}

void KxControlTooltip::Hide()
{
    // The member is null before the window's destructor runs, so a nested call finds nothing to
    // delete.
    delete std::exchange(m_pTooltip, nullptr);
}
