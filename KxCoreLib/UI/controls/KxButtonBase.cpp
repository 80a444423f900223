#include "KxCoreLib/UI/controls/KxButtonBase.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

static constexpr uint32_t TIMER_REPEAT = 5005;

// Older players use the space bar themselves; a player without a number is not one of them.
static bool HostLeavesSpaceToButtons()
{
    const CProcessInfo* pInfo = CProcessInfo::GetInstance(false);
    return uint64_t(pInfo ? pInfo->GetHostNumber() : -1) > 9999;
}

KxButtonBase::KxButtonBase() = default;

KxButtonBase::~KxButtonBase() = default;

bool KxButtonBase::Create(const KxWndPtr& parent, const KxString& text)
{
    m_bTabStop = true;
    m_text = text;
    if (IKxFontManager* pFonts = KxImageApp::GetFontManager())
        SetFont(pFonts->GetDefaultFont());
    return Create(parent);
}

bool KxButtonBase::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxButtonBase") || KxControlWnd::IsKindOf(pClassName);
}

KxString KxButtonBase::GetWindowText()
{
    return m_text;
}

void KxButtonBase::SetWindowText(const KxString& text)
{
    if (text == m_text)
        return;
    m_text = text;
    SetLayoutPending();
    Redraw();
}

void KxButtonBase::SetPushed(bool bPushed)
{
    if (std::exchange(m_bPushed, bPushed) != bPushed)
        Redraw();
}

void KxButtonBase::SetHot(bool bHot)
{
    if (std::exchange(m_bHot, bHot) != bHot)
        Redraw();
}

void KxButtonBase::SetAutoRepeat(int nDelay, int nInterval)
{
    m_nRepeatDelay = nDelay;
    m_nRepeatInterval = nInterval;
}

void KxButtonBase::CancelPress()
{
    if (!m_bMouseDown)
        return;
    ReleaseCapture();
    KillTimer(TIMER_REPEAT);
    m_bMouseDown = false;
    m_nRepeatCount = 0;
    Redraw();
}

void KxButtonBase::SetHoverActivateHandler(KxCallbackWnd* pOwner, const KxCallbackHandler& handler)
{
    m_bHoverActivate = true;
    AddNotifyCallback(pOwner, NOTIFY_HOVER_ACTIVATED, handler);
}

int KxButtonBase::GetVisualState(const KxPoint& point)
{
    if (!IsWindowEnabled(false))
        return DISABLED;
    if (!IsClickable())
        return NORMAL;
    if (m_bPushed || m_bMouseDown)
        return PRESSED;
    return m_bHot || IsFocused() || HitTestClient(point, HIT_BUTTON) ? HOT : NORMAL;
}

void KxButtonBase::UpdateHoverFromPoint(const KxPoint& point)
{
    const int nState = GetVisualState(point);
    if (nState == m_nState)
        return;
    // The fade begins with what is on the screen, so it must be asked for before
    // the look changes.
    AddFadeAnimation(nState == NORMAL ? 250 : 150, {});
    m_nState = nState;
}

void KxButtonBase::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
    UpdateHoverFromPoint(point);
}

void KxButtonBase::InvalidateIfClickable()
{
    if (IsClickable())
        Redraw();
}

void KxButtonBase::OnMouseEnter()
{
    InvalidateIfClickable();
}

void KxButtonBase::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
    InvalidateIfClickable();
}

void KxButtonBase::OnSetFocus(const KxWndPtr& /*previous*/)
{
    InvalidateIfClickable();
}

void KxButtonBase::OnKillFocus(const KxWndPtr& /*next*/)
{
    m_nHeldKey = 0;
    InvalidateIfClickable();
}

int64_t KxButtonBase::OnLButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnLButtonDown(point);
    if (!IsWindow() || !HitTestClient(point, HIT_BUTTON))
        return nResult;
    m_bMouseDown = true;
    if (IsTabStop())
        SetFocus();
    if (!IsWindow())   // somebody lost the focus and answered by closing the
                       // window
        return nResult;
    SetCapture();
    m_nRepeatCount = 0;
    if (m_nRepeatDelay > 0)
        SetTimer(TIMER_REPEAT, uint32_t(m_nRepeatDelay));
    Redraw();
    return nResult;
}

int64_t KxButtonBase::OnTimer(uint32_t nId)
{
    if (nId != TIMER_REPEAT)
        return KxControlWnd::OnTimer(nId);
    KillTimer(TIMER_REPEAT);
    m_nRepeatCount++;
    OnAutoRepeat();
    if (IsWindow() && m_bMouseDown && m_nRepeatInterval >= 1)
        SetTimer(TIMER_REPEAT, uint32_t(m_nRepeatInterval));
    return 0;
}

int64_t KxButtonBase::OnLButtonUp(const KxPoint& point)
{
    if (m_bMouseDown)
    {
        m_bMouseDown = false;
        ReleaseCapture();
        KillTimer(TIMER_REPEAT);
        Redraw();
        if (std::exchange(m_nRepeatCount, 0) != 0)
        {
            OnClickCancel();
            OnAutoRepeat();
            if (!IsWindow())
                return 0;
        }
    }
    return KxControlWnd::OnLButtonUp(point);
}

int64_t KxButtonBase::OnMButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnMButtonUp(point);
    if (IsWindow())
        Notify(NOTIFY_MIDDLE_BUTTON_UP);
    return nResult;
}

int64_t KxButtonBase::OnRButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnRButtonUp(point);
    if (IsWindow())
        Notify(NOTIFY_RIGHT_BUTTON_UP);
    return nResult;
}

void KxButtonBase::OnLClick(const KxPoint& /*point*/)
{
    Click();
}

void KxButtonBase::OnLDoubleClick(const KxPoint& /*point*/)
{
    Notify(NOTIFY_DOUBLE_CLICKED);
}

bool KxButtonBase::IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime)
{
    return KxControlWnd::IsDoubleClick(point, nButton, bCheckTime) && IsClickable() &&
           HitTestClient(point, HIT_BUTTON) && m_nRepeatCount == 0;
}

int KxButtonBase::OnGetCursor(const KxPoint& point)
{
    return HasLinkCursor() && HitTestClient(point, HIT_MOVE) ? CURSOR_HAND : CURSOR_ARROW;
}

void KxButtonBase::Click()
{
    if (m_bHoverActivate)
        StartHover(GetHoverId(), 0);
    else
        Notify(NOTIFY_CLICKED);
}

int64_t KxButtonBase::GetHoverItem(const KxPoint& point)
{
    return m_bHoverActivate && HitTestClient(point, HIT_HOVER) ? GetHoverId() : 0;
}

void KxButtonBase::OnHover(int64_t nItem)
{
    if (nItem == GetHoverId())
        Notify(NOTIFY_HOVER_ACTIVATED);
}

int64_t KxButtonBase::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    if (nKey == KEY_ESCAPE && m_bMouseDown)   // letting go does nothing then
    {
        CancelPress();
        OnClickCancel();
    }
    const bool bRepeated = std::exchange(m_nHeldKey, nKey) == nKey;
    const int64_t nResult = KxControlWnd::OnKeyDown(nKey, nRepeat, nFlags);
    if (bRepeated || !IsWindow() || !IsClickable())
        return nResult;
    if (nKey == KEY_RETURN || (nKey == KEY_SPACE && IsSpaceClickable() && HostLeavesSpaceToButtons()))
        Click();
    return nResult;
}

int64_t KxButtonBase::OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    m_nHeldKey = 0;
    return KxControlWnd::OnKeyUp(nKey, nRepeat, nFlags);
}

bool KxButtonBase::GetWantsSpecialKey(uint32_t nKeysym)
{
    return IsClickable() && (nKeysym == KEY_RETURN || (nKeysym == KEY_SPACE && IsSpaceClickable()));
}

bool KxButtonBase::IsTabStop()
{
    return KxControlWnd::IsTabStop() && IsClickable();
}

uint32_t KxButtonBase::GetTextColor(int nState, const KxString& section)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    if (!pSkin)
        return 0;
    static constexpr const wchar_t* KEYS[] = {nullptr, L"OverTextColor", L"PressedTextColor", L"DisabledTextColor"};
    const int nBase = pSkin->GetValue(section, L"TextColor", -1);
    if (nState <= NORMAL || nState > DISABLED)
        return uint32_t(nBase);
    return uint32_t(pSkin->GetValue(section, KEYS[nState], nBase, true, false));
}

void KxButtonBase::DrawButtonText(CGDIBuffer* pBuffer, KxRect& rect, const KxString& text, const KxString& section,
                                  bool bCentered)
{
    IKxImage* pImage = pBuffer->GetImage();
    if (!pImage || !KxTools::GetSkin())
        return;
    KxString caption = text;
    caption.Replace(L"&&", L"&");
    const uint32_t nColor = GetTextColor(m_nState, section.IsEmpty() ? KxString(L"Frame::Button") : section);
    const uint32_t nPlace = bCentered ? KX_TEXT_ONE_LINE | KX_TEXT_CENTER : 0;
    pImage->DrawText(caption, &rect, nColor, GetFont(), TEXT_FORMAT | KX_TEXT_MIDDLE | nPlace, -1);
    if (!rect.IsEmpty())
        pImage->SetAlpha(255, rect);
}

void KxButtonBase::DrawFocusRing(CGDIBuffer* pBuffer, const KxRect& rect)
{
    if (IsFocused())
        DrawSkinPart(pBuffer->GetImage(), rect, L"Frame", L"FocusRing", 0);
}
