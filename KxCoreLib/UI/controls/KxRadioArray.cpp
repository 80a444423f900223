#include "KxCoreLib/UI/controls/KxRadioArray.h"

#include "KxCoreLib/UI/CLayoutHelper.h"

#include <algorithm>

static constexpr uint32_t STYLE_GROUP = 0x20000;   // the first control of a group
static constexpr int DESCRIPTION_INDENT = 20;

KxRadioArray::KxRadioArray(KxCompositeWnd* pOwner) : m_pOwner(pOwner) {}

KxRadioArray::~KxRadioArray() = default;

KxTypedWndPtr<KxRadio> KxRadioArray::Add(const KxString& text, const KxString& value, const KxString& description)
{
    KxTypedWndPtr<KxRadio> radio = m_pOwner->CreateRadio(this, text, 0);
    radio->SetSeparator(m_bSeparator);
    if (m_radios.IsEmpty())
        radio->ModifyStyle(0, STYLE_GROUP, 0);
    m_radios.Add(radio.Get());
    m_values.Add(value);
    m_descriptions.Add(description.IsEmpty() ? nullptr : m_pOwner->CreateSmallStatic(description).Get());
    return radio;
}

void KxRadioArray::Clear()
{
    m_radios.RemoveAll();
    m_descriptions.RemoveAll();
    m_values.RemoveAll();
}

int KxRadioArray::GetCurSel() const
{
    const auto it = std::find_if(m_radios.begin(), m_radios.end(), [](KxRadio* p) { return p->GetCheck() != 0; });
    return it == m_radios.end() ? -1 : int(it - m_radios.begin());
}

KxString KxRadioArray::GetCurSelValue() const
{
    const int nIndex = GetCurSel();
    return nIndex < 0 ? KxString() : m_values[nIndex];
}

int KxRadioArray::FindValue(const KxString& value) const
{
    return m_values.Find(value, true, true);
}

KxTypedWndPtr<KxRadio> KxRadioArray::GetRadio(int nIndex) const
{
    return nIndex >= 0 && nIndex < m_radios.GetCount() ? m_radios[nIndex] : nullptr;
}

KxTypedWndPtr<KxRadio> KxRadioArray::GetRadioByValue(const KxString& value) const
{
    return GetRadio(FindValue(value));
}

KxTypedWndPtr<KxStatic> KxRadioArray::GetDescription(int nIndex) const
{
    return nIndex >= 0 && nIndex < m_descriptions.GetCount() ? m_descriptions[nIndex] : nullptr;
}

void KxRadioArray::UncheckOthers(const KxRadio* pChecked)
{
    for (KxRadio* pRadio : m_radios)
        if (pRadio != pChecked)
            pRadio->SetCheck(0, true);
}

bool KxRadioArray::SetCurSel(int nIndex, bool bNotify)
{
    const KxTypedWndPtr<KxRadio> radio = GetRadio(nIndex);
    if (!radio.IsValid())
    {
        UncheckOthers(nullptr);
        return false;
    }
    if (radio->GetCheck() == 0)
        radio->SetCheck(1, bNotify);
    return true;
}

void KxRadioArray::SelectFirst()
{
    SetCurSel(0, true);
}

void KxRadioArray::SelectLast()
{
    SetCurSel(m_radios.GetCount() - 1, true);
}

bool KxRadioArray::SelectByText(const KxString& text)
{
    for (int n = 0; n < m_radios.GetCount(); n++)
        if (m_radios[n]->GetWindowText() == text)
            return SetCurSel(n, true);
    return false;
}

void KxRadioArray::SelectByValue(const KxString& value, bool bNotify)
{
    SetCurSel(FindValue(value), bNotify);
}

void KxRadioArray::MoveSelection(bool bDown)
{
    const int nCount = m_radios.GetCount();
    if (nCount == 0)
        return;
    const int nOld = GetCurSel();
    const int nNew = bDown ? (nOld + 1) % nCount : nOld > 0 ? nOld - 1 : std::max(nCount - 1 + nOld, 0);
    if (nNew == nOld)
        return;
    const KxTypedWndPtr<KxRadio> radio = GetRadio(nNew);
    SetCurSel(nNew, true);
    if (radio.IsWindow())
        radio->SetFocus();
}

int KxRadioArray::GetMaxWidth() const
{
    int nWidth = 0;
    for (KxRadio* pRadio : m_radios)
        nWidth = std::max(nWidth, m_pOwner->GetControlWidth(pRadio));
    return nWidth;
}

void KxRadioArray::PlaceRow(int nIndex, CLayoutHelper* pLayout)
{
    m_pOwner->PlaceControlTop(GetRadio(nIndex), *pLayout, -1, KxLayoutWnd::PLACE_FILL);
    const KxTypedWndPtr<KxStatic> description = GetDescription(nIndex);
    if (!description.IsValid())
        return;
    pLayout->IndentLeft(DESCRIPTION_INDENT);
    m_pOwner->PlaceControlTop(description, *pLayout, -1, KxLayoutWnd::PLACE_FILL);
    pLayout->IndentLeft(-DESCRIPTION_INDENT);
}

void KxRadioArray::PlaceLast(CLayoutHelper* pLayout)
{
    PlaceRow(m_radios.GetCount() - 1, pLayout);
}

void KxRadioArray::PlaceAll(CLayoutHelper* pLayout)
{
    for (int n = 0; n < m_radios.GetCount(); n++)
        PlaceRow(n, pLayout);
}

void KxRadioArray::EnableAll(bool bEnable)
{
    for (KxRadio* pRadio : m_radios)
        pRadio->EnableWindow(bEnable);
}

void KxRadioArray::UpdateDescriptions()
{
    for (int n = 0; n < m_radios.GetCount(); n++)
        if (m_descriptions[n])
            m_pOwner->EnableAttachedLabels(m_descriptions[n], m_radios[n]->GetCheck() != 0);
}

void KxRadioArray::SetHandler(KxCallbackWnd* pOwner, const KxCallbackHandler& handler)
{
    for (KxRadio* pRadio : m_radios)
        pRadio->AddNotifyCallback(pOwner, NOTIFY_CLICKED, handler);
}
