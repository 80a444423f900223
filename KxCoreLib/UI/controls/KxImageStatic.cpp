#include "KxCoreLib/UI/controls/KxImageStatic.h"

KxImageStatic::KxImageStatic() : m_nBackgroundColor(0) {}

KxImageStatic::~KxImageStatic() = default;

bool KxImageStatic::SetImage(IKxImage* /*pImage*/, bool /*bOwned*/)
{
    return false;
}

bool KxImageStatic::SetSkinImage(const KxString& /*section*/, const KxString& /*item*/)
{
    return false;
}

void KxImageStatic::ClearImage() {}

IKxImage* KxImageStatic::GetImage()
{
    return nullptr;
}

KxSize KxImageStatic::GetImageSize()
{
    return {};
}

bool KxImageStatic::HasSkinArt(const KxString& /*name*/, const KxString& /*section*/)
{
    return false;
}

bool KxImageStatic::LoadImageFile(const KxString& /*path*/)
{
    return false;
}

bool KxImageStatic::LoadImageFileTryExtensions(const KxString& /*base*/)
{
    return false;
}

bool KxImageStatic::SetImageName(const KxString& /*name*/, bool /*bTrySkinArt*/)
{
    return false;
}

bool KxImageStatic::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxImageStatic::OnLDoubleClick(const KxPoint& point)
{
    KxWndEvents::OnLDoubleClick(point);
}

KxSize KxImageStatic::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}
