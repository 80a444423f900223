#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"
#include "interfaces/KxWndPtr.h"

#include <cstdint>

class CGDIBuffer;

// One area that fades: the picture of what was there before, laid over what is there now.
struct VAnimationHelperInfo
{
    float GetProgress() const;          // 0 at the start, 1 at the end
    float GetCurrentProgress() const;   // 1 when it was not started

    KxRect m_rect{};   // in the window's client coordinates
    KxOwnedPtr<IKxImage> m_image{nullptr, KxOwnedPtr<IKxImage>::OWNED};
    int64_t m_nStart = 0;      // wall clock, in milliseconds; 0 = not started
    int64_t m_nDuration = 0;   // milliseconds
    bool m_bDeleteWithList = true;
};

// Cross-fades areas of a draw window, which owns it, passes it the timer and lets it draw at the end of each paint.
class VAnimationHelper
{
public:
    VAnimationHelper(KxWnd* pWindow, uint32_t nTimerId);
    ~VAnimationHelper();
    VAnimationHelper(const VAnimationHelper&) = delete;
    VAnimationHelper& operator=(const VAnimationHelper&) = delete;

    bool SetImage(IKxImage* pImage, const KxRect& rect, int nMilliseconds);   // takes the image
    bool AddInfo(VAnimationHelperInfo* pInfo, int nMilliseconds);
    bool AddFade(const KxRect& screenRect, const KxRect& rect, int nMilliseconds);   // from what the screen shows now
    bool AddFadeFromBuffer(CGDIBuffer* pBuffer, const KxRect& rect, int nMilliseconds, bool bCopy);
    bool AddRect(const KxRect& rect, int nMilliseconds);
    bool Draw(CGDIBuffer* pBuffer);
    bool OnTimer(uint32_t nTimerId);   // false when the timer is not this one's

private:
    KxWndPtr m_window;
    uint32_t m_nTimerId;
    KxPointerArray<VAnimationHelperInfo> m_infos;
};
