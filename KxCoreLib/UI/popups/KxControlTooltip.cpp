#include "KxCoreLib/UI/popups/KxControlTooltip.h"

KxControlTooltip::~KxControlTooltip()
{
    Hide();
}

void KxControlTooltip::Show(KxWnd* /*pOwner*/) {}

void KxControlTooltip::SetText(const KxString& text, IKxImage* pCustom, bool /*bCheckSetting*/)
{
    m_strText = text;
    m_pCustom = pCustom;
}

void KxControlTooltip::Hide()
{
    m_pTooltip = nullptr;
}
