#include "KxCoreLib/UI/controls/KxButtonArray.h"

KxButtonArray::KxButtonArray(KxCallbackWnd* pOwner) : m_pOwner(pOwner) {}

KxButtonArray::~KxButtonArray() = default;

KxTypedWndPtr<KxButton> KxButtonArray::Add(const KxString& /*text*/, const KxString& /*tooltip*/)
{
    return {};
}

KxTypedWndPtr<KxButton> KxButtonArray::Add(const KxString& /*text*/, const KxCallbackHandler& /*handler*/,
                                           const KxString& /*tooltip*/)
{
    return {};
}

void KxButtonArray::RemoveAll() {}

KxSize KxButtonArray::GetPreferredSize()
{
    return {};
}

int KxButtonArray::PlaceLeft(CLayoutHelper* /*pLayout*/)
{
    return 0;
}

int KxButtonArray::PlaceRight(CLayoutHelper* /*pLayout*/)
{
    return 0;
}

int KxButtonArray::GetSpacing() const
{
    return 0;
}
