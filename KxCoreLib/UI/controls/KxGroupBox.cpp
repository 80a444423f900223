#include "KxCoreLib/UI/controls/KxGroupBox.h"

KxGroupBox::KxGroupBox() = default;

KxGroupBox::~KxGroupBox() = default;

bool KxGroupBox::Create(const KxWndPtr& /*parent*/, const KxString& /*caption*/)
{
    return false;
}

bool KxGroupBox::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

KxString KxGroupBox::GetWindowText()
{
    return KxCoreWnd::GetWindowText();
}

void KxGroupBox::SetWindowText(const KxString& text)
{
    KxWnd::SetWindowText(text);
}
