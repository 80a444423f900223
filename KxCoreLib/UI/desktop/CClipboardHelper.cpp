#include "KxCoreLib/UI/desktop/CClipboardHelper.h"

bool CClipboardHelper::StringToClipboard(const KxString& /*strText*/, bool /*bKeep*/)
{
    return false;
}

bool CClipboardHelper::StringFromClipboard(KxString& /*strText*/)
{
    return false;
}

bool CClipboardHelper::System_EmptyClipboard()
{
    return false;
}

bool CClipboardHelper::CopyLinuxImage(IKxImage* /*pImage*/)
{
    return false;
}

bool CClipboardHelper::PasteLinuxImage(IKxImage* /*pImage*/)
{
    return false;
}

bool CClipboardHelper::GetClipboardContainsImage(unsigned long /*nWindow*/)
{
    return false;
}

bool CClipboardHelper::HTMLToClipboard(const KxString& /*strFragment*/, bool /*bKeep*/)
{
    return false;
}

bool CClipboardHelper::HTMLFromClipboard(KxString& /*strText*/)
{
    return false;
}

bool CClipboardHelper::AddANSIToClipboard(const KxString& /*strText*/)
{
    return false;
}

bool CClipboardHelper::SetClipboardData()
{
    return false;
}
