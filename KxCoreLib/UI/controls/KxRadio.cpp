#include "KxCoreLib/UI/controls/KxRadio.h"

KxRadio::KxRadio(KxRadioArray* pGroup) : m_pGroup(pGroup)   // may be null
{
}

KxRadio::~KxRadio() = default;

void KxRadio::SetCheck(int /*nCheck*/, bool /*bNotify*/) {}

void KxRadio::SetSeparator(bool /*bSeparator*/) {}

bool KxRadio::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

int64_t KxRadio::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxButtonBase::OnKeyDown(nKey, nRepeat, nFlags);
}

const char* KxRadio::GetClassName()
{
    return KxButtonBase::GetClassName();
}

bool KxRadio::IsKindOf(const char* pClassName)
{
    return KxButtonBase::IsKindOf(pClassName);
}

KxSize KxRadio::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

bool KxRadio::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxButtonBase::GetWantsSpecialKey(nKeysym);
}

void KxRadio::Click()
{
    KxButtonBase::Click();
}
