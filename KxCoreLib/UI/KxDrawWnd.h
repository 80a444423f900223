#pragma once

#include "KxCoreLib/UI/KxSystemWnd.h"
#include "interfaces/IKxImage.h"

#include <memory>

class VAnimationHelper;
struct KxDrawRequest;

// A top-level window that paints itself: OnDraw draws into one buffer off the screen, fades go on top, and the painted
// part is copied to the screen in one go. The buffer goes when nothing was painted for a while.
class KxDrawWnd : public KxSystemWnd
{
public:
    KxDrawWnd();
    ~KxDrawWnd() override;

    int64_t OnTimer(uint32_t nId) override;
    void OnPaint(const KxDrawTarget* pTarget, KxRect rect) override;
    const char* GetClassName() override { return "KxDrawWnd"; }
    bool IsKindOf(const char* pClassName) override;
    void OnUninitialize() override;
    bool AddFadeAnimation(uint32_t nMilliseconds, KxRect rect) override;
    void StopFadeAnimations() override;
    IKxFont* GetFont() override { return m_pFont; }
    void SetFont(IKxFont* pFont, bool bRedraw) override;
    int64_t WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;
    bool CallDefault() override { return true; }

    // 239
    virtual bool DrawBackground(CGDIBuffer* pBuffer, const KxRect& rect);
    // The nearest ancestor that can paints what lies under the rectangle; bOwnIfNone: else this window's background.
    virtual bool DrawParentBackground(CGDIBuffer* pBuffer, const KxRect& rect, bool bOwnIfNone);
    virtual bool DrawSkinPart(CGDIBuffer* pBuffer, const KxRect& rect, const wchar_t* pSection, const wchar_t* pItem,
                              int nState);

    CGDIBuffer* GetDrawBuffer();
    bool SetDrawBuffer(CGDIBuffer* pBuffer);   // stays the caller's; null for one of its own
    VAnimationHelper* GetAnimationHelper();
    bool PrepareDrawBuffer(const KxDrawTarget& target, KxRect rect);   // without a window it only draws
    void FreeBuffers();

protected:
    bool m_bReleaseWhenIdle = true;

private:
    bool Paint(const KxDrawTarget& target, const KxRect& rect, KxPoint pointer);
    bool DrawBuffer(CGDIBuffer* pBuffer, const KxDrawTarget& target, KxRect rect, KxPoint pointer);
    bool AnswerDrawRequest(const KxDrawRequest& request);
    bool OwnsBuffer() const { return (m_buffer.GetFlags() & KxOwnedPtr<CGDIBuffer>::OWNED) != 0; }

    IKxFont* m_pFont = nullptr;
    bool m_bOwnsFont = false;
    KxOwnedPtr<CGDIBuffer> m_buffer;
    std::unique_ptr<VAnimationHelper> m_pAnimations;
    std::unique_ptr<IKxImage> m_pBackground;   // the skin's, at the size it was drawn last
};
