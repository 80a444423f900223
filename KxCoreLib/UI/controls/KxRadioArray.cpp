/*
 * Keeps radio handles, values and descriptions in three arrays in which index n means the same
 * choice; Add appends to each and Clear empties them together. No selection is stored: GetCurSel
 * reads it from the check marks of the windows. Lookups end in GetRadio, which answers an index
 * out of range with an empty handle. SetCurSel takes such a handle as a wish for no selection, so
 * a failed search by value clears the group.
 */
#include "KxCoreLib/UI/controls/KxRadioArray.h"

#include "KxCoreLib/UI/CLayoutHelper.h"

#include <algorithm>

KxRadioArray::KxRadioArray(KxCompositeWnd* pOwner) : m_pOwner(pOwner) {}

KxRadioArray::~KxRadioArray()
{
    Clear();
}

KxTypedWndPtr<KxRadio> KxRadioArray::Add(const KxString& text, const KxString& value, const KxString& description)
{
    KxTypedWndPtr<KxRadio> radio = m_pOwner->CreateRadio(this, text, 0);
    radio->SetSeparator(m_bSeparator);
    // The first radio button opens the group, and after Clear the next one added does so again.
    if (m_radios.IsEmpty())
        radio->ModifyStyle(0, STYLE_GROUP, 0);
    m_radios.Add(new KxTypedWndPtr<KxRadio>(radio));
    m_values.Add(value);
    // An empty handle is stored when there is no description, so that the indexes of the three
    // arrays stay in step.
    m_descriptions.Add(new KxTypedWndPtr<KxStatic>(description.IsEmpty() ? KxTypedWndPtr<KxStatic>()
                                                                         : m_pOwner->CreateSmallStatic(description)));
    return radio;
}

void KxRadioArray::Clear()
{
    // The radio buttons were created with a pointer to this array and may outlive it, so the
    // living ones leave the group before the handles go.
    for (const KxTypedWndPtr<KxRadio>* pRadio : m_radios)
        if (pRadio->IsValid())
            (*pRadio)->LeaveGroup();
    m_radios.RemoveAll();
    m_descriptions.RemoveAll();
    m_values.RemoveAll();
}

int KxRadioArray::GetCurSel() const
{
    const auto it = std::find_if(m_radios.begin(), m_radios.end(),
                                 [](const auto* p) { return p->IsValid() && (*p)->GetCheck() != 0; });
    return it == m_radios.end() ? -1 : int(it - m_radios.begin());
}

KxString KxRadioArray::GetCurSelValue() const
{
    const int nIndex = GetCurSel();
    return nIndex < 0 ? KxString() : m_values[nIndex];
}

int KxRadioArray::FindValue(const KxString& value) const
{
    return m_values.Find(value, true);
}

KxTypedWndPtr<KxRadio> KxRadioArray::GetRadio(int nIndex) const
{
    // An entry in range can still be an empty handle, so callers test IsValid and not just the
    // index.
    return nIndex >= 0 && nIndex < m_radios.GetCount() ? *m_radios[nIndex] : KxTypedWndPtr<KxRadio>();
}

KxTypedWndPtr<KxRadio> KxRadioArray::GetRadioByValue(const KxString& value) const
{
    return GetRadio(FindValue(value));
}

KxTypedWndPtr<KxStatic> KxRadioArray::GetDescription(int nIndex) const
{
    return nIndex >= 0 && nIndex < m_descriptions.GetCount() ? *m_descriptions[nIndex] : KxTypedWndPtr<KxStatic>();
}

// With nullptr no radio button is spared, which is how SetCurSel clears the selection.
void KxRadioArray::UncheckOthers(const KxRadio* pChecked)
{
    for (const KxTypedWndPtr<KxRadio>* pRadio : m_radios)
        if (pRadio->IsValid() && pRadio->Get() != pChecked)
            (*pRadio)->SetCheck(0, true);
}

bool KxRadioArray::SetCurSel(int nIndex, bool bNotify)
{
    const KxTypedWndPtr<KxRadio> radio = GetRadio(nIndex);
    if (!radio.IsValid())
    {
        UncheckOthers(nullptr);
        return false;
    }
    // A radio button that is already checked is not set again, so choosing the current one sends
    // nothing and still returns true.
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
    // An empty array gives -1, which SetCurSel turns into no selection.
    SetCurSel(m_radios.GetCount() - 1, true);
}

// The first match wins. Without a match the selection stays as it was, unlike in SelectByValue.
bool KxRadioArray::SelectByText(const KxString& text)
{
    for (int n = 0; n < m_radios.GetCount(); n++)
        if (m_radios[n]->IsValid() && (*m_radios[n])->GetWindowText() == text)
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
    // With four radio buttons, down from 3 gives 0 and up from 0 gives 3. The max matters for a
    // single, unchecked one: 1 - 1 - 1 would be -1.
    int nNew = bDown ? (nOld + 1) % nCount : nOld > 0 ? nOld - 1 : std::max(nCount - 1 + nOld, 0);
    // Passes over deleted radio buttons. Going up adds nCount - 1, a step back that never turns
    // negative before the modulo. The count of n ends the search when none is left.
    for (int n = 0; n < nCount && !GetRadio(nNew).IsValid(); n++)
        nNew = (nNew + (bDown ? 1 : nCount - 1)) % nCount;
    if (nNew == nOld)
        return;
    const KxTypedWndPtr<KxRadio> radio = GetRadio(nNew);
    SetCurSel(nNew, true);
    // The handlers called by SetCurSel may have destroyed the window, so it is tested again before
    // it gets the focus.
    if (radio.IsWindow())
        radio->SetFocus();
}

int KxRadioArray::GetMaxWidth() const
{
    int nWidth = 0;
    for (const KxTypedWndPtr<KxRadio>* pRadio : m_radios)
        nWidth = std::max(nWidth, m_pOwner->GetControlWidth(*pRadio));
    return nWidth;
}

void KxRadioArray::PlaceRow(int nIndex, CLayoutHelper* pLayout)
{
    const KxTypedWndPtr<KxRadio> radio = GetRadio(nIndex);
    if (!radio.IsValid())
        return;
    m_pOwner->PlaceControlTop(radio, *pLayout, -1, KxLayoutWnd::PLACE_FILL);
    const KxTypedWndPtr<KxStatic> description = GetDescription(nIndex);
    if (!description.IsValid())
        return;
    // The description stands under the caption, not under the button. The indent is taken back
    // afterwards, or the next row would start further right.
    pLayout->IndentLeft(KxRadio::GetCaptionIndent());
    m_pOwner->PlaceControlTop(description, *pLayout, -1, KxLayoutWnd::PLACE_FILL);
    pLayout->IndentLeft(-KxRadio::GetCaptionIndent());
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
    for (const KxTypedWndPtr<KxRadio>* pRadio : m_radios)
        if (pRadio->IsValid())
            (*pRadio)->EnableWindow(bEnable);
}

void KxRadioArray::UpdateDescriptions()
{
    // With nothing checked this is -1, which matches no row, so the descriptions are all disabled.
    const int nChecked = GetCurSel();
    for (int n = 0; n < m_radios.GetCount(); n++)
        if (m_descriptions[n]->IsValid())
            m_pOwner->EnableAttachedLabels(*m_descriptions[n], n == nChecked);
}

void KxRadioArray::SetHandler(KxCallbackWnd* pOwner, const KxCallbackHandler& handler)
{
    for (const KxTypedWndPtr<KxRadio>* pRadio : m_radios)
        if (pRadio->IsValid())
            (*pRadio)->AddNotifyCallback(pOwner, NOTIFY_CLICKED, handler);
}
