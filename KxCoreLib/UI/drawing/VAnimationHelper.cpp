#include "KxCoreLib/UI/drawing/VAnimationHelper.h"

float VAnimationHelperInfo::GetProgress() const
{
    return 1;
}

float VAnimationHelperInfo::GetCurrentProgress() const
{
    return m_nStart ? GetProgress() : 1;
}

VAnimationHelper::VAnimationHelper(KxWnd* pWindow, uint32_t nTimerId) : m_nTimerId(nTimerId)
{
    m_window.Attach(pWindow);
}

VAnimationHelper::~VAnimationHelper() = default;

bool VAnimationHelper::SetImage(IKxImage* pImage, const KxRect& /*rect*/, int /*nMilliseconds*/)
{
    delete pImage;
    return false;
}

bool VAnimationHelper::AddInfo(VAnimationHelperInfo* /*pInfo*/, int /*nMilliseconds*/)
{
    return false;
}

bool VAnimationHelper::AddFade(const KxRect& /*screenRect*/, const KxRect& /*rect*/, int /*nMilliseconds*/)
{
    return false;
}

bool VAnimationHelper::AddFadeFromBuffer(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, int /*nMilliseconds*/,
                                         bool /*bCopy*/)
{
    return false;
}

bool VAnimationHelper::AddRect(const KxRect& /*rect*/, int /*nMilliseconds*/)
{
    return false;
}

bool VAnimationHelper::Draw(CGDIBuffer* /*pBuffer*/)
{
    return true;
}

bool VAnimationHelper::OnTimer(uint32_t nTimerId)
{
    return nTimerId == m_nTimerId;
}
