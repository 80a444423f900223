#include "KxCoreLib/UI/KxDrawWnd.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/VAnimationHelper.h"

#include <string_view>

KxDrawWnd::KxDrawWnd() {}

KxDrawWnd::~KxDrawWnd() {}

int64_t KxDrawWnd::OnTimer(uint32_t nId)
{
    return KxSystemWnd::OnTimer(nId);
}

void KxDrawWnd::OnPaint(const KxDrawTarget* pTarget, KxRect rect)
{
    KxSystemWnd::OnPaint(pTarget, rect);
}

bool KxDrawWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxDrawWnd") || KxSystemWnd::IsKindOf(pClassName);
}

void KxDrawWnd::OnUninitialize()
{
    KxSystemWnd::OnUninitialize();
}

bool KxDrawWnd::AddFadeAnimation(uint32_t nMilliseconds, KxRect rect)
{
    return KxSystemWnd::AddFadeAnimation(nMilliseconds, rect);
}

void KxDrawWnd::StopFadeAnimations()
{
    KxSystemWnd::StopFadeAnimations();
}

void KxDrawWnd::SetFont(IKxFont* pFont, bool bRedraw)
{
    KxSystemWnd::SetFont(pFont, bRedraw);
}

int64_t KxDrawWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxSystemWnd::WindowProc(nMessage, wParam, lParam);
}

bool KxDrawWnd::DrawBackground(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/)
{
    return false;
}

bool KxDrawWnd::DrawParentBackground(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, bool /*bOwnIfNone*/)
{
    return false;
}

bool KxDrawWnd::DrawSkinPart(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, const wchar_t* /*pSection*/,
                             const wchar_t* /*pItem*/, int /*nState*/)
{
    return false;
}

CGDIBuffer* KxDrawWnd::GetDrawBuffer()
{
    return nullptr;
}

bool KxDrawWnd::SetDrawBuffer(CGDIBuffer* /*pBuffer*/)
{
    return false;
}

VAnimationHelper* KxDrawWnd::GetAnimationHelper()
{
    return nullptr;
}

bool KxDrawWnd::PrepareDrawBuffer(const KxDrawTarget& /*target*/, KxRect /*rect*/)
{
    return false;
}

void KxDrawWnd::FreeBuffers() {}
