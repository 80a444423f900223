/*
 * Turns pointer, wheel, keys and calls from the program into values of m_model, which keeps a drag
 * value apart from the committed one. Input ends in OnValueChanged, which redraws and reports a
 * value that differs from the last one seen. Finishing a drag goes through NotifyCommitted, which
 * adds a second notification. Handlers may destroy the window, so IsWindow is tested between the
 * steps.
 */
#include "KxCoreLib/UI/controls/KxSlider.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"

#include <string_view>

static constexpr double WHEEL_NOTCH = 120;

KxSlider::KxSlider(unsigned nKind) : m_nKind(nKind), m_model(KxTools::GetSkin())
{
    m_model.m_bVertical = IsVertical();
    m_model.m_bReversed = IsReversed();
}

KxSlider::~KxSlider() = default;

bool KxSlider::IsKindOf(const char* pClassName)
{
    // The string_view makes this a comparison of characters; two char pointers would compare
    // addresses.
    return pClassName == std::string_view("KxSlider") || KxControlWnd::IsKindOf(pClassName);
}

void KxSlider::OnInitialize()
{
    KxControlWnd::OnInitialize();
    static const wchar_t* const SECTION = L"Slider";
    if (IsVertical())
        m_model.SetSkin(SECTION, L"VerticalBackground", SECTION, L"VerticalFront", SECTION, L"VerticalHandle");
    else
        m_model.SetSkin(SECTION, L"HorizontalBackground", SECTION, L"HorizontalFront", SECTION, L"HorizontalHandle");
    m_bTabStop = true;
}

KxSize KxSlider::GetPreferredSize(const KxSizeQuery& /*query*/)
{
    const int nThickness = m_model.GetSkinHeight();
    // Only the thickness is fixed, by the skin; -1 leaves the length to the layout.
    return IsVertical() ? KxSize{nThickness, -1} : KxSize{-1, nThickness};
}

void KxSlider::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
    m_model.SetRect(pLayout->GetRemainingRect());
}

void KxSlider::Redraw()
{
    if (!m_bDrawingSuppressed)
        KxControlWnd::Redraw();
}

// Values

double KxSlider::GetValue() const
{
    return m_model.GetValue(true);
}

void KxSlider::SetValue(bool bToDragValue, double fValue)
{
    // Outside a drag the request for the drag value is dropped and the committed value is set.
    const bool bDrag = bToDragValue && IsDragging();
    if (m_model.GetValue(bDrag) == fValue)
        return;
    m_model.SetValue(bDrag, fValue);
    // False keeps this silent, so a handler of the change can set the value without being called
    // again.
    OnValueChanged(false);
}

bool KxSlider::SetRange(double fMinimum, double fMaximum)
{
    if (!m_model.SetRange(fMinimum, fMaximum))
        return false;
    Redraw();
    return true;
}

bool KxSlider::SetRangeAndValue(bool bRedraw, double fMinimum, double fMaximum, double fValue)
{
    // Both changes are made before the results are joined, so a new range does not cause the value
    // to be skipped. No notification is sent.
    const bool bRange = m_model.SetRange(fMinimum, fMaximum);
    const bool bValue = m_model.GetValue(false) != fValue;
    if (bValue)
        m_model.SetValue(false, fValue);
    if (bRedraw && (bRange || bValue))
        Redraw();
    return bRange || bValue;
}

void KxSlider::Step(double fCount)
{
    // A step of 0 stands for a hundredth of the range: 0.5 for a range of 50.
    const double fStep = m_model.m_fStep == 0 ? m_model.GetRangeSize() / 100 : m_model.m_fStep;
    m_model.OffsetValue(false, IsReversed() ? -fCount * fStep : fCount * fStep);
    OnValueChanged(true);
}

void KxSlider::StepValue(bool bCommit, double fDelta)
{
    // Without bCommit the steps gather in the drag value and the committed one stays untouched.
    // Further calls add to the same drag until one commits it or Escape drops it.
    if (!IsDragging())
        m_model.SetDragging(true, true);
    m_model.OffsetValue(true, fDelta);
    if (!bCommit)
        return;
    m_model.EndDrag(true);
    NotifyCommitted();
}

void KxSlider::NotifyCommitted()
{
    // The change is reported before the commit, so a listener has the final value by then.
    OnValueChanged(true);
    if (IsWindow())
        Notify(NOTIFY_SLIDER_COMMITTED);
}

void KxSlider::OnValueChanged(bool bNotify)
{
    if (!IsWindow())
        return;
    Redraw();
    const double fValue = GetValue();
    // The exchange stands first so that it also runs for silent changes; otherwise a later call
    // would report an old one. The new value is stored before Notify, so a nested call finds no
    // difference.
    if (std::exchange(m_fLastValue, fValue) != fValue && bNotify)
        Notify(NOTIFY_SLIDER_CHANGED);
}

// Looks

void KxSlider::SetSkin(const KxString& section1, const KxString& item1, const KxString& section2, const KxString& item2,
                       const KxString& section3, const KxString& item3)
{
    m_model.SetSkin(section1, item1, section2, item2, section3, item3);
    Redraw();
}

void KxSlider::SetThumbVisible(bool bVisible)
{
    if (std::exchange(m_bThumbVisible, bVisible) != bVisible)
        Redraw();
}

bool KxSlider::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    if (m_bDrawingSuppressed || !pBuffer->GetImage())
        return true;
    const bool bEnabled = IsWindowEnabled(false);
    // The hover state is worked out while drawing, which is why moving or leaving without a drag
    // needs no more than a Redraw.
    if (m_bThumbVisible)
        m_model.UpdateHoverState(!bEnabled, bEnabled, pointer, m_bFocused);
    else
        m_model.SetHoverPart(KxSliderModel::HIDDEN);
    m_model.Draw(pBuffer->GetImage(), rect.GetTopLeft(), 255, nullptr, 0xffff);
    return true;
}

// The pointer

int64_t KxSlider::OnLButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnLButtonDown(point);
    if (!IsWindow())
        return nResult;
    SetCapture();
    // Must come before SetFocus: OnSetFocus asks IsDragging, so that a press which starts a drag
    // does not show the focus mark.
    m_model.OnButtonDown(point);
    if (m_bFocusOnClick)
        SetFocus();
    if (IsWindow())
        OnValueChanged(true);
    return nResult;
}

void KxSlider::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
    if (!IsWindow())
        return;
    if (!IsDragging())
    {
        Redraw();
        return;
    }
    m_model.SetValueFromPoint(point, true);
    OnValueChanged(true);
    // Paints at once, so that the thumb keeps up with the pointer during a drag.
    if (IsWindow())
        UpdateWindow();
}

int64_t KxSlider::OnLButtonUp(const KxPoint& point)
{
    ReleaseCapture();
    // After Escape the drag is over, so letting go of the button commits nothing.
    if (IsDragging())
    {
        m_model.OnButtonUp(point);
        NotifyCommitted();
    }
    return IsWindow() ? KxControlWnd::OnLButtonUp(point) : 0;
}

void KxSlider::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
    Redraw();
}

void KxSlider::OnLDoubleClick(const KxPoint& /*point*/) {}

int64_t KxSlider::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnMouseWheel(nDelta, point);
    // WHEEL_NOTCH is a double, so a delta of 60 makes half a step instead of being cut to 0.
    if (IsWindow())
        Step((IsVertical() ? -nDelta : nDelta) / WHEEL_NOTCH);
    return nResult;
}

// Keys and focus

int64_t KxSlider::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    if (nKey == KEY_ESCAPE && IsDragging())
    {
        // Drops the drag value without EndDrag. Listeners hear of the way back to the old value as
        // a change, but get no commit.
        m_model.SetDragging(false);
        ReleaseCapture();
        OnValueChanged(true);
        return 0;
    }
    if (!GetWantsSpecialKey(nKey))
        return KxControlWnd::OnKeyDown(nKey, nRepeat, nFlags);
    Step(nKey == KEY_UP || nKey == KEY_RIGHT ? 1 : -1);
    return 0;
}

bool KxSlider::GetWantsSpecialKey(uint32_t nKeysym)
{
    // Relies on the codes of the four arrow keys being consecutive, with left as the lowest and
    // down as the highest.
    return nKeysym >= KEY_LEFT && nKeysym <= KEY_DOWN;
}

void KxSlider::OnSetFocus(const KxWndPtr& /*previous*/)
{
    m_bFocused = !IsDragging();
    Redraw();
}

void KxSlider::OnKillFocus(const KxWndPtr& /*next*/)
{
    m_bFocused = false;
    Redraw();
}
