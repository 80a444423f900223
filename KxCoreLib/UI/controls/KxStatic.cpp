#include "KxCoreLib/UI/controls/KxStatic.h"

KxStatic::KxStatic() = default;

KxStatic::~KxStatic() = default;

void KxStatic::SetType(int /*nType*/) {}

void KxStatic::SetColors(int /*nText*/, int /*nDisabled*/, int /*nHot*/) {}

KxString KxStatic::GetDisplayText()
{
    return {};
}

bool KxStatic::IsTextClipped()
{
    return false;
}

bool KxStatic::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

bool KxStatic::IsKindOf(const char* pClassName)
{
    return KxButtonBase::IsKindOf(pClassName);
}

bool KxStatic::IsEnabledAndVisible(uint32_t nFlags, bool bRecursive)
{
    return KxCoreWnd::IsEnabledAndVisible(nFlags, bRecursive);
}

KxSize KxStatic::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

bool KxStatic::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    return KxCoreWnd::HitTestClient(point, nFlags);
}

void KxStatic::Click()
{
    KxButtonBase::Click();
}

bool KxStatic::Create(const KxWndPtr& /*parent*/, const KxString& /*text*/)
{
    return false;
}

void KxStatic::DrawStaticText(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, const KxString& /*text*/,
                              uint32_t /*nColor*/, uint32_t /*nExtraFormat*/)
{
}

uint32_t KxStatic::GetColor() const
{
    return 0;
}
