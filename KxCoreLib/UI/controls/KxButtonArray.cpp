#include "KxCoreLib/UI/controls/KxButtonArray.h"

#include "KxCoreLib/UI/CLayoutHelper.h"

#include <algorithm>

KxButtonArray::KxButtonArray(KxCallbackWnd* pOwner) : m_pOwner(pOwner) {}

KxButtonArray::~KxButtonArray() = default;

KxTypedWndPtr<KxButton> KxButtonArray::Add(const KxString& text, const KxString& tooltip)
{
    KxTypedWndPtr<KxButton> button = m_pOwner->CreateButton(text);
    button->SetTooltipText(tooltip);
    m_buttons.Add(new KxTypedWndPtr<KxButton>(button));
    return button;
}

KxTypedWndPtr<KxButton> KxButtonArray::Add(const KxString& text, const KxCallbackHandler& handler,
                                           const KxString& tooltip)
{
    KxTypedWndPtr<KxButton> button = Add(text, tooltip);
    button->AddNotifyCallback(m_pOwner, NOTIFY_CLICKED, handler);
    return button;
}

void KxButtonArray::RemoveAll()
{
    for (KxTypedWndPtr<KxButton>* pButton : m_buttons)
        m_pOwner->RemoveAndReleaseControl(*pButton, true);
    m_buttons.RemoveAll();
}

KxSize KxButtonArray::GetPreferredSize()
{
    const int nSpacing = m_nSpacing == -1 ? KxLayoutWnd::GetSpacing(1) : m_nSpacing;
    KxSize size{m_buttons.IsEmpty() ? 0 : -nSpacing, 0};
    for (KxTypedWndPtr<KxButton>* pButton : m_buttons)
    {
        const KxSize button = pButton->IsValid() ? (*pButton)->GetPreferredSize({}) : KxSize{};
        size = {size.cx + button.cx + nSpacing, std::max(size.cy, button.cy)};
    }
    return size;
}

int KxButtonArray::PlaceLeft(CLayoutHelper* pLayout)
{
    for (KxTypedWndPtr<KxButton>* pButton : m_buttons)
        m_pOwner->PlaceControlLeft(*pButton, *pLayout, m_nSpacing, KxLayoutWnd::PLACE_FILL);
    return m_buttons.GetCount();
}

int KxButtonArray::PlaceRight(CLayoutHelper* pLayout)
{
    for (KxTypedWndPtr<KxButton>* pButton : m_buttons)
        m_pOwner->PlaceControlRight(*pButton, *pLayout, m_nSpacing, KxLayoutWnd::PLACE_FILL);
    return m_buttons.GetCount();
}
