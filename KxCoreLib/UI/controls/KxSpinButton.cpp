#include "KxCoreLib/UI/controls/KxSpinButton.h"

KxSpinButton::KxSpinButton(int nDirection) : m_nDirection(nDirection) {}

KxSpinButton::~KxSpinButton() = default;

bool KxSpinButton::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

const char* KxSpinButton::GetClassName()
{
    return KxButtonBase::GetClassName();
}

bool KxSpinButton::IsKindOf(const char* pClassName)
{
    return KxButtonBase::IsKindOf(pClassName);
}

void KxSpinButton::OnAutoRepeat()
{
    KxButtonBase::OnAutoRepeat();
}
