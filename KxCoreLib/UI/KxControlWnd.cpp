/*
 * Implements a control that lives inside a parent window and keeps its rectangle, visibility,
 * style and state in members. Repainting, capture, timers and fades are passed up to m_parent,
 * with rectangles converted to its coordinates on the way. Create and DestroyWindow lead m_state
 * from Creating over Created and Destroying to Destroyed. Handlers called in between may delete
 * the control, so a KxWndDeleteProbe is asked before members are touched again.
 */
#include "KxCoreLib/UI/KxControlWnd.h"

#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "interfaces/IKxFontManager.h"

#include <string_view>

KxControlWnd::~KxControlWnd()
{
    // Setting null releases the last font if the control owns it.
    KxControlWnd::SetFont(nullptr);
}

bool KxControlWnd::IsKindOf(const char* pClassName)
{
    // The string_view makes this a comparison of characters, not of addresses. The name must not
    // be null.
    return pClassName == std::string_view("KxControlWnd") || KxCallbackWnd::IsKindOf(pClassName);
}

bool KxControlWnd::Create(const KxWndPtr& parent)
{
    KxWndDeleteProbe probe(this);
    // A control that exists already is taken down first, so Create may be called again.
    DestroyWindow();
    if (probe.IsDeleted())
        return false;
    m_state = KxWndState::Creating;
    // The parent has to be known before OnInitialize, which may need it for timers or repainting.
    SetParent(parent);
    m_nThreadId = GetCurrentThreadId();
    OnInitialize();
    if (probe.IsDeleted())
        return false;
    m_state = KxWndState::Created;
    return true;
}

bool KxControlWnd::DestroyWindow()
{
    // A second call, or one made from within OnInitialize or OnUninitialize, finds another state
    // and does nothing.
    if (m_state != KxWndState::Created)
        return true;
    Redraw();   // what it covered appears
    KxWndDeleteProbe probe(this);
    m_state = KxWndState::Destroying;
    OnUninitialize();
    if (!probe.IsDeleted())
        m_state = KxWndState::Destroyed;
    return true;
}

int KxControlWnd::GetProcessId()
{
    return GetCurrentProcessId();
}

void KxControlWnd::EnableWindow(bool bEnable)
{
    // The exchange stores the new value and returns the old one in a single step, so setting the
    // same value again causes no redraw.
    if (m_bEnabled.exchange(bEnable) != bEnable)
        Redraw();
}

bool KxControlWnd::IsWindowEnabled(bool bCheckParents)
{
    if (!m_bEnabled)
        return false;
    // Without bCheckParents the loop starts with a null pointer and does not run. Parents are
    // asked about themselves alone, as the loop does the climbing.
    for (KxWndPtr window = bCheckParents ? GetParent() : KxWndPtr(); window.IsValid(); window = window->GetParent())
        if (!window->IsWindowEnabled(false))
            return false;
    return true;
}

bool KxControlWnd::ShowWindow(int nCommand)
{
    // Commands other than these three are ignored, and so is one that changes nothing; the result
    // is true all the same.
    const bool bShow = nCommand == SHOW_WITHOUT_FOCUS || nCommand == SHOW_NORMAL;
    if ((!bShow && nCommand != SHOW_HIDDEN) || m_bVisible == bShow)
        return true;
    KxWndDeleteProbe probe(this);
    Redraw();   // what a control covered appears when it is hidden
    m_bVisible = bShow;
    ShowNativeChildren(bShow);
    OnShowWindow(bShow, 0);
    if (probe.IsDeleted())
        return true;
    // InvalidateRect ignores a control that is not visible, so a redraw is needed on both sides of
    // the change: the earlier one serves hiding, this one showing.
    Redraw();
    // Whoever hides it may still be at work with its text, or show it again at once.
    if (!bShow && HasFocusInside())
        KxHandlerScope::RunAfter(
            [control = KxTypedWndPtr<KxControlWnd>(this)]
            {
                // Asked again because this runs later: the control may be gone or visible by then,
                // or the focus may have moved on.
                if (control && !control->IsVisible() && control->HasFocusInside())
                    control->LeaveFocus();
            });
    return true;
}

// X windows that are embedded in the control do not see by themselves that it is hidden.
void KxControlWnd::ShowNativeChildren(bool bShow)
{
    for (int n = 0; n < GetControlCount(); n++)
    {
        const KxWndPtr child = GetControl(n);
        if (!child.IsValid())
            continue;
        // A nested control keeps its own m_bVisible; the call just looks for X windows further
        // down.
        if (child->IsKindOf("KxControlWnd"))
            static_cast<KxControlWnd*>(child.Get())->ShowNativeChildren(bShow);
        else if (child->IsKindOf("KxBasicWnd") && !child->IsTopLevel())
            child->Show(bShow);
    }
}

bool KxControlWnd::SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& /*insertAfter*/)
{
    const bool bChanged = !(rect == m_rect);
    if (bChanged)
        Redraw();   // what it covered until now appears
    m_rect = rect;
    KxWndDeleteProbe probe(this);
    // An unchanged rectangle still gets a layout if one is pending or the control wants it at
    // every move. The new m_rect is stored already, so the layout works with it.
    if (bChanged || m_bLayoutOnEveryMove || IsLayoutPending())
        RecalcLayout(false);
    if (!probe.IsDeleted() && (nFlags & POS_SHOW))
        Show(true);
    if (!probe.IsDeleted() && (nFlags & POS_HIDE))
        Hide();
    if (!probe.IsDeleted())
        m_nMoveCount++;
    return true;
}

bool KxControlWnd::ModifyStyle(uint32_t nRemove, uint32_t nAdd, uint32_t /*nFlags*/)
{
    // Removes before it adds, so a bit named in both ends up set: style 5, removing 1 and adding
    // 3, gives 7.
    m_nStyle = (m_nStyle & ~nRemove) | nAdd;
    return true;
}

KxRect KxControlWnd::GetWindowRect()
{
    // m_rect is relative to the parent: a control at (10, 20) in a parent at (100, 200) is at
    // (110, 220).
    return m_parent.IsValid() ? m_rect.GetMoved(m_parent->GetWindowPos()) : m_rect;
}

KxRect KxControlWnd::GetClientRect()
{
    return KxRect::At({}, m_rect.GetSize());
}

void KxControlWnd::InvalidateRect(bool bUpdate, const KxRect* pRect, bool /*bNow*/)
{
    if (!IsWindow() || !m_bVisible || m_rect.IsEmpty() || !m_parent.IsValid())
        return;
    // The area is clipped while still in the control's own coordinates and converted afterwards.
    // In a control of 50 by 30, a request from x 40 to 80 is cut to 40 to 50 before it goes up.
    KxRect area = GetClientRect();
    if (pRect)
        area = area.GetIntersection(*pRect);
    AdjustInvalidateRect(area);
    if (area.IsEmpty())
        return;
    ClientToParent(area);
    m_parent->InvalidateRect(bUpdate, &area, false);
}

void KxControlWnd::UpdateWindow()
{
    if (m_parent.IsValid())
        m_parent->UpdateWindow();
}

void KxControlWnd::SetParent(const KxWndPtr& parent)
{
    // The old parent is told while the control still belongs to it, so that it can hand over the
    // timers.
    if (m_parent.IsValid())
        m_parent->OnControlParentChanged(this, parent);
    m_parent = parent;
}

bool KxControlWnd::HasCapture()
{
    return m_parent.IsValid() && m_parent->GetCaptureControl() == this;
}

void KxControlWnd::SetCapture()
{
    if (m_parent.IsValid())
        m_parent->SetCaptureControl(this);
}

void KxControlWnd::ReleaseCapture()
{
    // Asking first keeps the control from taking the capture away from another one.
    if (HasCapture())
        m_parent->SetCaptureControl(nullptr);
}

bool KxControlWnd::SetTimer(uint32_t nId, uint32_t nMilliseconds)
{
    return m_parent.IsValid() && m_parent->SetControlTimer(this, nId, nMilliseconds);
}

bool KxControlWnd::KillTimer(uint32_t nId)
{
    return m_parent.IsValid() && m_parent->KillControlTimer(this, nId);
}

bool KxControlWnd::IsTabStop()
{
    // Parents are left out here; AddTabStops enters a composite window only if that is enabled and
    // visible.
    return m_bTabStop && IsWindow() && IsWindowEnabled(false) && IsVisible() && !m_rect.IsEmpty();
}

bool KxControlWnd::AddFadeAnimation(uint32_t nMilliseconds, KxRect rect)
{
    if (!m_parent.IsValid())
        return false;
    // An empty rectangle stands for the whole control.
    if (rect.IsEmpty())
        rect = GetClientRect();
    ClientToParent(rect);
    return m_parent->AddFadeAnimation(nMilliseconds, rect);
}

void KxControlWnd::StopFadeAnimations()
{
    if (m_parent.IsValid())
        m_parent->StopFadeAnimations();
}

bool KxControlWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    DrawControls(pBuffer, rect, pointer);
    return true;
}

void KxControlWnd::SetFont(IKxFont* pFont, bool bRedraw, bool bOwned)
{
    // Setting the same font again must not release it, as it stays in use.
    if (m_bOwnsFont && m_pFont && m_pFont != pFont)
        m_pFont->Release();
    m_pFont = pFont;
    m_bOwnsFont = bOwned;
    if (bRedraw)
        Redraw();
}

void KxControlWnd::SetFontSize(int nPercent, int nWeightPercent, bool bItalic)
{
    // The new font belongs to the control. There is no redraw here, and without a font manager the
    // old font stays.
    if (IKxFontManager* pFonts = KxImageApp::GetFontManager())
        SetFont(pFonts->CreateForControl(nPercent, nWeightPercent, bItalic), false, true);
}

void KxControlWnd::OnMouseOver(const KxPoint& point)
{
    KxCallbackWnd::OnMouseOver(point);
    if (!IsWindow())
        return;
    // Asked for anew at every call, so an override can give different texts for different points.
    m_tooltip.SetText(GetTooltipText(point), GetTooltipInfo(point), GetTooltipFlag(point));
    m_tooltip.Show(this);
}

void KxControlWnd::OnMouseLeave()
{
    m_tooltip.HideOnMouseLeave();
}

void KxControlWnd::SetTooltipText(const KxString& text)
{
    m_tooltip.SetText(text, nullptr, true);
}

void KxControlWnd::SetTooltipDelay(int nMilliseconds)
{
    m_tooltip.m_nDelayMs = nMilliseconds;
}

void KxControlWnd::SetTooltipPoint(KxPoint point)
{
    m_tooltip.m_ptPos = point;
}

void KxControlWnd::HideTooltip()
{
    m_tooltip.Hide();
}

KxString KxControlWnd::GetTooltipText(const KxPoint& /*point*/)
{
    // Returns the stored text, so that what SetTooltipText has set survives the SetText in
    // OnMouseOver.
    return m_tooltip.m_strText;
}
