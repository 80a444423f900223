#include "KxCoreLib/UI/controls/KxCheckbox.h"

KxCheckbox::KxCheckbox() = default;

KxCheckbox::~KxCheckbox() = default;

void KxCheckbox::SetCheck(int /*nCheck*/) {}

bool KxCheckbox::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

const char* KxCheckbox::GetClassName()
{
    return KxButtonBase::GetClassName();
}

bool KxCheckbox::IsKindOf(const char* pClassName)
{
    return KxButtonBase::IsKindOf(pClassName);
}

KxSize KxCheckbox::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

bool KxCheckbox::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    return KxCoreWnd::HitTestClient(point, nFlags);
}

void KxCheckbox::Click()
{
    KxButtonBase::Click();
}
