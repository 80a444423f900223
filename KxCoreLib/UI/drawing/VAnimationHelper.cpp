#include "KxCoreLib/UI/drawing/VAnimationHelper.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "interfaces/KxDrawTarget.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace
{
constexpr uint32_t STEP = 30;        // ms between two pictures of a fade
constexpr int DRAW_MODE_FADE = 32;   // of the image library
}   // namespace

float VAnimationHelperInfo::GetProgress() const
{
    const double fElapsed = double(GetSystemTimeMs() - m_nStart) / double(std::max<int64_t>(m_nDuration, 1));
    return float(std::sqrt(std::clamp(fElapsed, 0.0, 1.0)));   // fast at first, slowly at the end
}

float VAnimationHelperInfo::GetCurrentProgress() const
{
    return m_nStart ? GetProgress() : 1;
}

VAnimationHelper::VAnimationHelper(KxWnd* pWindow, uint32_t nTimerId) : m_window(pWindow), m_nTimerId(nTimerId) {}

VAnimationHelper::~VAnimationHelper()
{
    const bool bWindow = m_window.IsWindow();
    if (bWindow)
        m_window->KillTimer(m_nTimerId);
    for (VAnimationHelperInfo* pInfo : m_infos)
    {
        if (bWindow)
            m_window->InvalidateRect(false, &pInfo->m_rect, false);   // else half of the old picture would stay
        if (pInfo->m_bDeleteWithList)
            delete pInfo;
    }
}

bool VAnimationHelper::SetImage(IKxImage* pImage, const KxRect& rect, int nMilliseconds)
{
    const auto found = std::find_if(m_infos.begin(), m_infos.end(),
                                    [&rect](const VAnimationHelperInfo* pInfo) { return pInfo->m_rect == rect; });
    VAnimationHelperInfo* pInfo = found != m_infos.end() ? *found : new VAnimationHelperInfo;
    pInfo->m_rect = rect;
    pInfo->m_image.Set(pImage, KxOwnedPtr<IKxImage>::OWNED);
    return AddInfo(pInfo, nMilliseconds);
}

bool VAnimationHelper::AddInfo(VAnimationHelperInfo* pInfo, int nMilliseconds)
{
    if (std::find(m_infos.begin(), m_infos.end(), pInfo) == m_infos.end())
        m_infos.Add(pInfo);
    pInfo->m_nStart = GetSystemTimeMs();
    pInfo->m_nDuration = nMilliseconds;
    if (m_window)
        m_window->SetTimer(m_nTimerId, STEP);
    return true;
}

bool VAnimationHelper::AddFade(const KxRect& screenRect, const KxRect& rect, int nMilliseconds)
{
    if (!m_window.IsWindow() || nMilliseconds < 1 || rect.IsEmpty())
        return false;
    IKxImage* pImage = KxImageApp::CreateImage();
    if (pImage)
        pImage->GrabScreen(screenRect, 0, 0, 255, 0, 1, 1);
    return SetImage(pImage, rect, nMilliseconds);
}

bool VAnimationHelper::AddFadeFromBuffer(CGDIBuffer* pBuffer, const KxRect& rect, int nMilliseconds, bool bCopy)
{
    if (!m_window.IsWindow() || nMilliseconds < 1 || rect.IsEmpty() || !pBuffer || !pBuffer->IsValid())
        return false;
    std::unique_ptr<IKxImage> pCopy(bCopy ? KxImageApp::CreateImage() : nullptr);
    if (pCopy && pCopy->Create(rect.GetWidth(), rect.GetHeight(), {}, 0))
    {
        IKxImage* pSource = pBuffer->GetImage();
        const int nMode = pSource->GetDrawMode();
        pSource->SetDrawMode(KX_DRAW_REPLACE);
        pSource->DrawPart(rect, pCopy.get(), pCopy->GetBounds());
        pSource->SetDrawMode(nMode);
    }
    return SetImage(pCopy.release(), rect, nMilliseconds);
}

bool VAnimationHelper::AddRect(const KxRect& rect, int nMilliseconds)
{
    return m_window.IsWindow() && !rect.IsEmpty() && SetImage(nullptr, rect, nMilliseconds);
}

bool VAnimationHelper::Draw(CGDIBuffer* pBuffer)
{
    IKxImage* pTarget = pBuffer->GetImage();
    for (const VAnimationHelperInfo* pInfo : m_infos)
    {
        IKxImage* pImage = pInfo->m_image;
        if (!pImage || !pTarget || !pInfo->m_rect.Intersects(pTarget->GetBounds()))
            continue;
        const int nMode = pImage->GetDrawMode();
        pImage->SetDrawMode(DRAW_MODE_FADE);
        pImage->SetOpacity(int(255 - pInfo->GetCurrentProgress() * 255));
        pImage->Draw(pTarget, pInfo->m_rect, 0);
        pImage->SetDrawMode(nMode);
    }
    return true;
}

bool VAnimationHelper::OnTimer(uint32_t nTimerId)
{
    if (nTimerId != m_nTimerId)
        return false;
    const int64_t nNow = GetSystemTimeMs();
    for (int n = m_infos.GetCount() - 1; n >= 0; n--)
    {
        VAnimationHelperInfo* pInfo = m_infos[n];
        if (m_window)
            m_window->InvalidateRect(false, &pInfo->m_rect, false);
        if (pInfo->m_nStart + pInfo->m_nDuration > nNow)
            continue;
        pInfo->m_nStart = 0;
        pInfo->m_nDuration = 0;
        m_infos.RemoveAt(n);
        if (pInfo->m_bDeleteWithList)
            delete pInfo;
    }
    if (m_infos.IsEmpty() && m_window)
        m_window->KillTimer(m_nTimerId);
    return true;
}
