#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"

bool KxBackgroundDescriptor::Reset()
{
    return false;
}

bool KxBackgroundDescriptor::SetColor(uint32_t /*nColour*/)
{
    return false;
}

bool KxBackgroundDescriptor::SetImage(IKxImage* /*pImage*/, uint32_t /*nOwnership*/)
{
    return false;
}

bool KxBackgroundDescriptor::SetSkinPart(const KxString& /*section*/, const KxString& /*item*/, int /*nState*/)
{
    return false;
}

bool KxBackgroundDescriptor::SetDialogBack()
{
    return false;
}

bool KxBackgroundDescriptor::SetParentBack()
{
    return false;
}

bool KxBackgroundDescriptor::Draw(KxWnd* /*pWindow*/, CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/,
                                  uint32_t /*nAlpha*/, const KxRect& /*clip*/)
{
    return false;
}

bool DrawSkinPart(IKxImage* /*pImage*/, const KxRect& /*rect*/, const wchar_t* /*pSection*/, const wchar_t* /*pItem*/,
                  int /*nState*/)
{
    return false;
}

bool DrawDialogBackground(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/)
{
    return false;
}
