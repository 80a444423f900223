/*
 * Stacks a dialog's controls above its buttons and lets them scroll when the monitor is too low.
 * OnInitialize has the derived class place the controls, then calls MakeScrollable if the height
 * does not fit. The order of the controls decides what scrolls: those before m_ground do, the
 * buttons come after it. Layout, keyboard and wheel change the scrollbar, and OnScrolled moves the
 * controls by the difference to m_nScrolled.
 */
#include "KxCoreLib/UI/popups/KxFixedSizeOkCancelPopupWnd.h"

#include "KxCoreLib/UI/KxControlsWndLayout.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxScrollbarHelper.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/system/KxTools.h"

static constexpr int FITS_EVERYWHERE = 400;   // pixels

// X windows in a control, as editors of cells are, would cover the buttons.
static void ClipWindows(const KxWndPtr& control, const KxWndPtr& dialog, const KxRect& page)
{
    if (control->IsNativeWindow())
    {
        int x = 0;
        int y = 0;
        Window nChild = 0;
        XTranslateCoordinates(XConnection::GetDisplay(), control.GetHandle(), dialog.GetHandle(), 0, 0, &x, &y,
                              &nChild);
        // The page is moved into the control's own coordinates. A control of 200 by 100 at (10,
        // 350) on a page of 500 by 400 sees the page as (-10, -350, 490, 50), which leaves (0, 0,
        // 200, 50) of it in sight.
        const KxRect seen = control->GetClientRect().GetIntersection(page.GetMoved({-x, -y}));
        XRectangle area{short(seen.left), short(seen.top), uint16_t(seen.GetWidth()), uint16_t(seen.GetHeight())};
        // With a count of 0 the shape becomes empty, so a window that has scrolled out of the page
        // shows nothing though it stays mapped.
        XShapeCombineRectangles(XConnection::GetDisplay(), control.GetHandle(), ShapeBounding, 0, 0, &area,
                                seen.IsEmpty() ? 0 : 1, ShapeSet, YXBanded);
    }
    else if (control->IsKindOf("KxCompositeWnd"))
        for (int n = 0; const KxWndPtr child = static_cast<KxCompositeWnd*>(control.Get())->GetControl(n); n++)
            ClipWindows(child, dialog, page);
}

namespace
{
// Hides what scrolls below the buttons.
class CGround : public KxControlWnd
{
public:
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/) override
    {
        // Lists lay out their editors when they are painted, which they are by now.
        const KxRect place = GetRectInParent();
        auto* pDialog = static_cast<KxCompositeWnd*>(m_parent.Get());
        // Only the controls before the ground are clipped; the scrollbar and the buttons come
        // after it.
        for (int n = 0; n < pDialog->FindControl(this); n++)
            if (const KxWndPtr control = pDialog->GetControl(n))
                ClipWindows(control, m_parent, {0, 0, place.right, place.top});
        return DrawDialogBackground(pBuffer, rect);
    }
};
}   // namespace

KxFixedSizeOkCancelPopupWnd::KxFixedSizeOkCancelPopupWnd() = default;

KxFixedSizeOkCancelPopupWnd::~KxFixedSizeOkCancelPopupWnd() = default;

int KxFixedSizeOkCancelPopupWnd::GetFixedWidth()
{
    return ScaleForDPI(400);
}

void KxFixedSizeOkCancelPopupWnd::OnInitialize()
{
    KxOkCancelPopupWnd::OnInitialize();
    // Counted before the derived class adds its own controls, so that MakeScrollable can tell the
    // two groups apart.
    const int nButtons = GetControlCount();   // with their separator
    {
        KxControlsWndFixedSizeLayout layout(this, GetFixedWidth(), false);
        OnInitializeFixedSize(layout);
    }
    // Asking about the monitor takes long when the X server is far away.
    if (m_preferredSize.cy > FITS_EVERYWHERE &&
        KxMonitor::CalcCenteredRect(m_preferredSize, GetOwnerRect()).GetHeight() < m_preferredSize.cy)
        MakeScrollable(nButtons);
}

// Scrolling

void KxFixedSizeOkCancelPopupWnd::MakeScrollable(int nButtons)
{
    m_ground = AddNew<CGround>();
    auto* pScrollbar = new KxScrollbar(KxTools::GetSkin());
    m_scrollbar = AddNew(pScrollbar, KxWndPtr(pScrollbar), false);   // a press leaves the focus where it is
    m_scrollbar->AddNotifyCallback(this, NOTIFY_SCROLLED, &KxFixedSizeOkCancelPopupWnd::OnScrolled);
    m_scrollbar->SetLineSize(GetDefaultRowHeight() / 2);
    // The dialog grows by the scrollbar's width, so the column of controls keeps its own.
    m_preferredSize.cx += m_scrollbar->GetThickness();
    // The buttons were made first, so each turn finds the next one at index 0. From A B, the
    // content C, the ground G and the scrollbar S, two turns make C G S A B.
    for (int n = 0; n < nButtons; n++)
        RaiseControl(GetControl(0));
}

void KxFixedSizeOkCancelPopupWnd::OnSize(CLayoutHelper* pLayout)
{
    KxOkCancelPopupWnd::OnSize(pLayout);
    if (!m_scrollbar)
        return;
    const KxRect client = GetClientRect();
    // The base class has taken the button row and the separator from the bottom by now; what
    // remains is the page.
    const int nPage = pLayout->GetRemainingRect().bottom;
    m_ground->SetWindowPos({0, nPage, client.right, client.bottom}, 0, {});
    const KxRect bar{client.right - m_scrollbar->GetThickness(), 0, client.right, nPage};
    m_scrollbar->SetWindowPos(bar, 0, {});
    KxScrollInfo info;
    info.m_nPage = uint32_t(nPage);
    // The client area less the page is what the buttons take, and the preferred height less that
    // is the content. With a page of 500, a client height of 600 and a preferred height of 900 the
    // content is 800 pixels high, numbered 0 to 799.
    info.m_nMaximum = nPage + m_preferredSize.cy - client.GetHeight() - 1;
    info.m_nPosition = m_nScrolled;
    m_scrollbar->IsNeeded(&bar, false);
    m_scrollbar->SetScrollInfoAndShow(info, true);
    // The new range may have changed the position, so the controls are brought in line with it
    // here.
    OnScrolled();
}

void KxFixedSizeOkCancelPopupWnd::OnScrolled()
{
    // The exchange stores the new position while it yields the old one: from 30 to 50 the controls
    // go up by 20, and a second call at 50 moves nothing.
    const int nUp = m_scrollbar->GetPos() - std::exchange(m_nScrolled, m_scrollbar->GetPos());
    for (int n = 0; n < FindControl(m_ground); n++)
        if (const KxWndPtr control = GetControl(n))
            control->SetWindowPos(control->GetRectInParent().GetMoved({0, -nUp}), 0, {});
}

// What the keyboard reaches is in sight.
void KxFixedSizeOkCancelPopupWnd::ScrollToFocus()
{
    for (int n = 0; n < FindControl(m_ground); n++)
        if (const KxWndPtr control = GetControl(n); control && control->HasFocusInside())
        {
            // Not the control: a list may be higher than the screen, the editor in it is not.
            KxRect rect = ::GetFocusWindow()->GetWindowRect();
            ScreenToClient(rect);
            // Adding the scrolled distance turns a place on the page into one in the content: what
            // is seen at 450 after scrolling by 100 lies at 550.
            rect = rect.GetMoved({0, m_nScrolled});
            const int nPage = m_ground->GetRectInParent().top;
            m_scrollbar->SetPos(KxScrollbarHelper::GetScrollPosToShow(0, nPage, m_nScrolled, rect.top, rect.bottom,
                                                                      GetSpacing(1), false, false, 0),
                                true);
            return;
        }
}

int64_t KxFixedSizeOkCancelPopupWnd::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    // The base class goes first, because the key may move the focus that is looked for below. It
    // may also close the dialog, hence the test for the window.
    const int64_t nResult = KxOkCancelPopupWnd::OnKeyDown(nKey, nRepeat, nFlags);
    if (IsWindow() && m_scrollbar && !GetCaptureControl())
        ScrollToFocus();
    return nResult;
}

// Lists scroll by the wheel themselves. Sliders and combo boxes change by it, but only the one with the focus: the
// others may have come below the pointer by scrolling.
static bool TakesWheel(KxWnd* pControl)
{
    return pControl->IsScrollable() ||
           (pControl->IsFocused() && (pControl->IsKindOf("KxSlider") || pControl->IsKindOf("KxComboBox")));
}

int64_t KxFixedSizeOkCancelPopupWnd::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    // Without a scrollbar the base class gets the wheel at once. Otherwise the search climbs from
    // the innermost control under the pointer towards the dialog and stops at the first one that
    // wants it; if none does, the page scrolls.
    bool bTaken = !m_scrollbar;
    for (KxWndPtr control = InnermostControlFromPoint(point, HIT_BUTTON); control && !(control == this) && !bTaken;
         control = control->GetParent())
        bTaken = TakesWheel(control.Get());
    if (bTaken)
        return KxOkCancelPopupWnd::OnMouseWheel(nDelta, point);
    m_scrollbar->OnWheel(nDelta);
    return 0;
}
