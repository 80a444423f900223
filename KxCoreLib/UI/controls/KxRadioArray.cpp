#include "KxCoreLib/UI/controls/KxRadioArray.h"

KxRadioArray::KxRadioArray(KxCompositeWnd* pOwner) : m_pOwner(pOwner) {}

KxRadioArray::~KxRadioArray() = default;

KxTypedWndPtr<KxRadio> KxRadioArray::Add(const KxString& /*text*/, const KxString& /*value*/,
                                         const KxString& /*description*/)
{
    return {};
}

void KxRadioArray::Clear() {}

int KxRadioArray::GetCurSel() const
{
    return 0;
}

KxString KxRadioArray::GetCurSelValue() const
{
    return {};
}

int KxRadioArray::FindValue(const KxString& /*value*/) const
{
    return 0;
}

KxTypedWndPtr<KxRadio> KxRadioArray::GetRadio(int /*nIndex*/) const
{
    return {};
}

KxTypedWndPtr<KxRadio> KxRadioArray::GetRadioByValue(const KxString& /*value*/) const
{
    return {};
}

KxTypedWndPtr<KxStatic> KxRadioArray::GetDescription(int /*nIndex*/) const
{
    return {};
}

bool KxRadioArray::SetCurSel(int /*nIndex*/, bool /*bNotify*/)
{
    return false;
}

void KxRadioArray::SelectFirst() {}

void KxRadioArray::SelectLast() {}

bool KxRadioArray::SelectByText(const KxString& /*text*/)
{
    return false;
}

void KxRadioArray::SelectByValue(const KxString& /*value*/, bool /*bNotify*/) {}

int KxRadioArray::GetMaxWidth() const
{
    return 0;
}

void KxRadioArray::PlaceRow(int /*nIndex*/, CLayoutHelper* /*pLayout*/) {}

void KxRadioArray::PlaceLast(CLayoutHelper* /*pLayout*/) {}

void KxRadioArray::PlaceAll(CLayoutHelper* /*pLayout*/) {}

void KxRadioArray::EnableAll(bool /*bEnable*/) {}

void KxRadioArray::UpdateDescriptions() {}

void KxRadioArray::SetHandler(KxCallbackWnd* /*pOwner*/, const KxCallbackHandler& /*handler*/) {}
