#include "KxCoreLib/UI/controls/KxButton.h"

KxButton::KxButton() = default;

KxButton::~KxButton() = default;

void KxButton::SetSkinSection(const KxString& /*section*/) {}

void KxButton::SetSkinItem(const KxString& /*item*/) {}

void KxButton::SetStretch(bool /*bStretch*/) {}

IKxSkinElement* KxButton::GetSkinPart(bool /*bCustomOnly*/)
{
    return nullptr;
}

void KxButton::PlaceAtSkinPart(const KxRect& /*rect*/) {}

bool KxButton::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

bool KxButton::IsKindOf(const char* pClassName)
{
    return KxButtonBase::IsKindOf(pClassName);
}

KxSize KxButton::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

bool KxButton::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    return KxCoreWnd::HitTestClient(point, nFlags);
}

void KxButton::OnAutoRepeat()
{
    KxButtonBase::OnAutoRepeat();
}

const wchar_t* KxButton::GetSectionName() const
{
    return nullptr;
}

const wchar_t* KxButton::GetItemName() const
{
    return nullptr;
}

void KxButton::SetSkinName(KxString& /*name*/, const KxString& /*newName*/, const wchar_t* /*pDefault*/) {}
