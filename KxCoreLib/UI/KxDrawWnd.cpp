/*
 * Paints a window through a buffer off the screen. OnPaint and PrepareDrawBuffer both end in
 * Paint, which lends the buffer to DrawBuffer; that calls OnDraw, adds the fades and copies the
 * result if there is a target context. The same path serves other windows: a child that needs what
 * lies beneath it sends a KxDrawRequest up its ancestors, and WindowProc answers it from a fresh
 * drawing. Buffers the window made itself are freed by a timer once painting has paused.
 */
#include "KxCoreLib/UI/KxDrawWnd.h"

#include "KxCoreLib/UI/KxDrawRequest.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/VAnimationHelper.h"
#include "KxCoreLib/UI/popups/KxTooltipWnd.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxNativeEvent.h"
#include "interfaces/KxSkinColor.h"

#include <string_view>

namespace
{
constexpr uint32_t TIMER_ANIMATION = 5001;
constexpr uint32_t TIMER_RELEASE_BUFFERS = 5002;
constexpr uint32_t RELEASE_DELAY = 2500;   // ms without a paint
constexpr uint32_t MESSAGE_ENABLE = 10;
}   // namespace

// Null stands for no skin, no such element and an element that does not exist alike, so callers
// need one fallback.
static IKxSkinElement* GetSkinElement(const wchar_t* pSection, const wchar_t* pItem, int nFlag)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    IKxSkinElement* pElement = pSkin ? pSkin->GetElement(pSection, pItem, nFlag) : nullptr;
    return pElement && pElement->Exists() ? pElement : nullptr;
}

KxDrawWnd::KxDrawWnd() = default;

KxDrawWnd::~KxDrawWnd()
{
    if (m_bOwnsFont && m_pFont)
        m_pFont->Release();
}

int64_t KxDrawWnd::OnTimer(uint32_t nId)
{
    if (m_pAnimations && m_pAnimations->OnTimer(nId))
        return 0;
    if (nId != TIMER_RELEASE_BUFFERS)
        return KxSystemWnd::OnTimer(nId);
    // Makes the timer fire once; the next finished paint sets it again. A buffer that came through
    // SetDrawBuffer is left in place.
    KillTimer(nId);
    if (m_bReleaseWhenIdle && OwnsBuffer())
        FreeBuffers();
    return 0;
}

void KxDrawWnd::OnPaint(const KxDrawTarget* pTarget, KxRect rect)
{
    if (GetState() != KxWndState::Created)
        return;
    const KxPoint pointer = GetCursorClientPos(this);
    // The hover handlers this may run can end the window, hence the check before drawing.
    UpdateHoverFromPoint(pointer);
    if (!IsWindow())
        return;
    // Cleared before the drawing and not after it, so that whatever OnDraw adds to it is kept for
    // a later paint.
    m_pendingRect = {};
    IKxDisplayService* pDisplayService = KxTools::GetDisplayService();
    Paint(*pTarget, pDisplayService->GetDpiScaler(true)->RectFromPixels(rect, 0), pointer);
}

bool KxDrawWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxDrawWnd") || KxSystemWnd::IsKindOf(pClassName);
}

void KxDrawWnd::OnUninitialize()
{
    FreeBuffers();
    KxSystemWnd::OnUninitialize();
}

bool KxDrawWnd::AddFadeAnimation(uint32_t nMilliseconds, KxRect rect)
{
    if (rect.IsEmpty())
        rect = GetClientRect();
    // Draws the window into the buffer without a target, then hands that picture to the animation.
    // If the drawing fails, no fade is added and the result is false.
    return PrepareDrawBuffer({}, rect) &&
           GetAnimationHelper()->AddFadeFromBuffer(GetDrawBuffer(), rect, int(nMilliseconds), true);
}

void KxDrawWnd::StopFadeAnimations()
{
    // Drops the helper with all its fades; GetAnimationHelper makes a new one when it is next
    // needed.
    m_pAnimations.reset();
}

void KxDrawWnd::SetFont(IKxFont* pFont, bool bRedraw)
{
    if (m_bOwnsFont && m_pFont)
        m_pFont->Release();
    // The window does not release this font, so the caller has to keep it alive while it is set
    // here.
    m_pFont = pFont;
    m_bOwnsFont = false;
    KxSystemWnd::SetFont(pFont, bRedraw);
    if (bRedraw)
        Redraw();
}

int64_t KxDrawWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    // Both messages get the same answer, the window's full content. A result of 0 makes
    // DrawParentBackground try the next ancestor.
    if (nMessage == KxDrawRequest::DRAW_CONTENT || nMessage == KxDrawRequest::DRAW_BACKGROUND)
        return IsSentPointer(wParam) && AnswerDrawRequest(*reinterpret_cast<const KxDrawRequest*>(wParam)) ? 1 : 0;
    if (nMessage == MESSAGE_ENABLE)
        Redraw();
    if (nMessage == KX_MESSAGE_KEY_DOWN || nMessage == KX_MESSAGE_ALT_KEY_DOWN || nMessage == KX_MESSAGE_LEFT_DOWN ||
        nMessage == KX_MESSAGE_MIDDLE_DOWN || nMessage == KX_MESSAGE_RIGHT_DOWN)
        KxTooltipWnd::HideAll();   // they would cover what the user works with
    return KxSystemWnd::WindowProc(nMessage, wParam, lParam);
}

bool KxDrawWnd::AnswerDrawRequest(const KxDrawRequest& request)
{
    if (!PrepareDrawBuffer({}, request.m_source))
        return false;
    IKxImage* pSource = GetDrawBuffer()->GetImage();
    // Same size, new corner: a source of (10, 20)-(110, 50) with m_x 5 and m_y 7 goes to (5,
    // 7)-(105, 37). Only the source part was drawn just now, so nothing outside it may be copied.
    const KxRect destination = KxRect::At({request.m_x, request.m_y}, request.m_source.GetSize());
    if (!request.m_pImage)
    {
        pSource->PaintTo(request.m_target, destination, request.m_source, 0);
        return true;
    }
    // The image is also the one this window paints with, so its draw mode is put back after the
    // copy.
    const int nMode = pSource->GetDrawMode();
    pSource->SetDrawMode(KX_DRAW_REPLACE);
    pSource->DrawPart(request.m_source, request.m_pImage, destination);
    pSource->SetDrawMode(nMode);
    return true;
}

bool KxDrawWnd::DrawBackground(CGDIBuffer* pBuffer, const KxRect& rect)
{
    IKxImage* pImage = pBuffer->GetImage();
    IKxSkinElement* pElement = GetSkinElement(L"Frame", L"DialogBack", 1);
    if (!pElement)
    {
        pImage->FillRect(rect, KxTools::GetColor(KX_COLOR_DIALOG), 255, 255);
        return true;
    }
    // The cached picture depends on the size alone, so rectangles of equal size at different
    // places share it, while callers that alternate between sizes rebuild it each time.
    if (!m_pBackground || m_pBackground->GetSize() != rect.GetSize())
    {
        m_pBackground.reset(KxImageApp::CreateImage());
        if (!m_pBackground || !m_pBackground->Create(rect.GetWidth(), rect.GetHeight(), {}, 0))
            return false;
        pElement->Draw(m_pBackground.get(), m_pBackground->GetBounds(), 0);
        m_pBackground->SetDrawMode(KX_DRAW_REPLACE);
    }
    return m_pBackground->Draw(pImage, rect, 0);
}

bool KxDrawWnd::DrawParentBackground(CGDIBuffer* pBuffer, const KxRect& rect, bool bOwnIfNone)
{
    KxRect screen = rect;
    ClientToScreen(screen);
    if ((GetStyle() & STYLE_CHILD) != 0)
        for (KxWndPtr parent = GetParent(); parent; parent = parent->GetParent())
        {
            KxDrawRequest request;
            // Each ancestor needs the area in its own client coordinates. For a child at (100, 50)
            // in its parent, (0, 0)-(20, 10) becomes (100, 50)-(120, 60), yet is drawn at (0, 0)
            // in the child's image.
            request.m_source = screen;
            parent->ScreenToClient(request.m_source);
            request.m_pImage = pBuffer->GetImage();
            request.m_x = rect.left;
            request.m_y = rect.top;
            if (parent->SendMessage(KxDrawRequest::DRAW_BACKGROUND, reinterpret_cast<uint64_t>(&request), 0))
                return true;
        }
    if (bOwnIfNone)
        DrawBackground(pBuffer, rect);
    return false;
}

bool KxDrawWnd::DrawSkinPart(CGDIBuffer* pBuffer, const KxRect& rect, const wchar_t* pSection, const wchar_t* pItem,
                             int nState)
{
    IKxSkinElement* pElement = GetSkinElement(pSection, pItem, 0);
    if (!pElement)
        return DrawParentBackground(pBuffer, rect, true);
    // The background has to come first, as the element is drawn over it.
    if (pElement->WantsBackground())
        DrawParentBackground(pBuffer, rect, true);
    return pElement->Draw(pBuffer->GetImage(), rect, nState);
}

CGDIBuffer* KxDrawWnd::GetDrawBuffer()
{
    if (!m_buffer.Get())
        m_buffer.Set(new CGDIBuffer, KxOwnedPtr<CGDIBuffer>::OWNED);
    return m_buffer.Get();
}

bool KxDrawWnd::SetDrawBuffer(CGDIBuffer* pBuffer)
{
    // Flag 0 marks the buffer as not owned, which also keeps the idle timer from dropping it.
    // After null, GetDrawBuffer creates an owned one.
    m_buffer.Set(pBuffer, 0);
    return true;
}

VAnimationHelper* KxDrawWnd::GetAnimationHelper()
{
    if (!m_pAnimations)
        m_pAnimations = std::make_unique<VAnimationHelper>(this, TIMER_ANIMATION);
    return m_pAnimations.get();
}

bool KxDrawWnd::PrepareDrawBuffer(const KxDrawTarget& target, KxRect rect)
{
    const KxHandlerScope scope;   // programs ask for this between two events too
    return Paint(target, rect, GetCursorClientPos(this));
}

bool KxDrawWnd::Paint(const KxDrawTarget& target, const KxRect& rect, KxPoint pointer)
{
    GetDrawBuffer();
    // While OnDraw runs, m_buffer is empty: a nested request for a drawing gets a buffer of its
    // own, which is replaced when this one is put back.
    KxOwnedPtr<CGDIBuffer> buffer = std::move(m_buffer);   // a window that ends while it draws frees its own
    const bool bDone = DrawBuffer(buffer.Get(), target, rect, pointer);
    m_buffer = std::move(buffer);
    if (bDone && m_bReleaseWhenIdle && OwnsBuffer())
        SetTimer(TIMER_RELEASE_BUFFERS, RELEASE_DELAY);
    return bDone;
}

bool KxDrawWnd::DrawBuffer(CGDIBuffer* pBuffer, const KxDrawTarget& target, KxRect rect, KxPoint pointer)
{
    const KxRect client = GetClientRect();
    // The buffer covers the whole client area even for a small rectangle, so OnDraw can use client
    // coordinates unchanged; the clip limits what is touched.
    if (!pBuffer->CreateForRect(client, target))
        return false;
    if (rect.IsEmpty())
        rect = client;
    IKxImage* pImage = pBuffer->GetImage();
    pImage->SetClip(rect, 1);
    // False from OnDraw skips the fades, but the picture is still copied to the target.
    const bool bGoOn = OnDraw(pBuffer, client, pointer);
    if (!IsWindow())
        return false;
    if (bGoOn && m_pAnimations)
        m_pAnimations->Draw(pBuffer);
    if (target.m_pContext)
        pImage->PaintTo(target, rect, rect, 1);
    pImage->SetClip({}, 1);
    return true;
}

void KxDrawWnd::FreeBuffers()
{
    // This lets go of a caller's buffer as well, which is why OnTimer asks OwnsBuffer first.
    m_buffer.Set(nullptr, 0);
    m_pBackground.reset();
}
