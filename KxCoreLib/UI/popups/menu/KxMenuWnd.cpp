#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"

#include "KxCoreLib/UI/KxRectGeometry.h"
#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/popups/menu/IKxMenuChildWindow.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"

#include <string_view>
#include <utility>

static constexpr int FOCUS_PERIOD = 500;            // milliseconds
static constexpr int LARGEST_PART_OF_SCREEN = 75;   // per cent of its height

KxMenuWnd::KxMenuWnd(KxMenu* pMenu, bool bHoverKeepsOpen) : m_pMenu(pMenu), m_bHoverKeepsOpen(bHoverKeepsOpen)
{
    m_scrollItem.m_nFlags = KXMI_SCROLL_SPACER;
    m_scrollItem.m_pMenu = pMenu;
    m_scrollItem.m_pParentItem = pMenu->m_pParentItem;
}

KxMenuWnd::~KxMenuWnd()
{
    DestroyWindow();
}

KxMenuManager& KxMenuWnd::GetManager() const
{
    return *m_pMenu->m_pManager;
}

bool KxMenuWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxMenuWnd") || KxDrawWnd::IsKindOf(pClassName);
}

bool KxMenuWnd::Create()
{
    // The window manager leaves it alone: it would take the focus from the owner, and give it back when it finds time.
    if (!CreateEx(EX_STYLE_TOOL | EX_STYLE_TOPMOST, L"Velmora Menu Class", {}, STYLE_POPUP | STYLE_CLIP_CHILDREN, {},
                  GetManager().m_wndOwner, true))
        return false;
    KxTools::AddWindow(GetHandle());
    return true;
}

void KxMenuWnd::OnInitialize()
{
    KxDrawWnd::OnInitialize();
    m_nArrowBand = ScaleForDPI(15);
    if (!GetManager().m_bNoMargins)
    {
        m_nBorder = ScaleForDPI(2);
        m_nLeftColumn = ScaleForDPI(14);
        m_nRightColumn = ScaleForDPI(16);
        m_nVertMargin = ScaleForDPI(3);
    }
    // A menu that opens below a resting pointer selects nothing.
    KxToolkitState::GetInstance().m_lastHoverPosition = GetCursorScreenPos();
    m_wndTooltip.SetOwnerWindow(this);
    m_wndTooltip.m_nAutoHideMs = 30000;
    m_wndTooltip.m_nDelayMs = 250;
    SetTimer(TIMER_FOCUS, FOCUS_PERIOD);
}

void KxMenuWnd::OnUninitialize()
{
    for (KxMenuItem* pItem : m_pMenu->m_aryItems)
    {
        IKxMenuChildWindow* pChild = std::exchange(pItem->m_pChildWindow, nullptr);
        if (!pChild)
            continue;
        RemoveAndReleaseControl(pItem->m_wndChild, true);
        pChild->Destroy();
        if (!pItem->HasFlag(KXMI_CHILD_NOT_OWNED))
            delete pChild;
    }
    m_wndTooltip.DestroyTooltip();
    KxDrawWnd::OnUninitialize();
}

// Showing

void KxMenuWnd::ShowAt(KxPoint topLeft, KxPoint bottomRight, int& nDirection)
{
    if (!IsWindow())
        return;
    if (m_pMenu->m_aryItems.IsEmpty())
        m_pMenu->AppendItem(-1, Translate(L"n/a"), KXMI_DISABLED, 0, nullptr);
    const bool bFirstLevel = !m_pMenu->m_pParentItem;
    const int nMinWidth = bFirstLevel ? bottomRight.x - topLeft.x : -1;
    const bool bMayScroll = !GetManager().m_bNoScroll;
    KxMonitor monitor;
    monitor.SelectMonitorFromPoint(topLeft);
    const int nMaxWidth = monitor.GetMonitorRect().GetWidth();
    const KxSize size = CalcSize(false, nMaxWidth, nMinWidth);

    // The first level opens below its anchor, the others beside it.
    const KxRect anchor = bFirstLevel ? KxRect{topLeft.x, topLeft.y, bottomRight.x, bottomRight.y}
                                      : KxRect{bottomRight.x, bottomRight.y, topLeft.x, topLeft.y};
    KxPoint position;
    KxSize fitted;
    monitor.FitVertically(anchor, size.cy, position.y, fitted.cy, m_pMenu->GetMaxHeight(),
                          bFirstLevel ? 0 : m_nVertMargin, LARGEST_PART_OF_SCREEN, true, bMayScroll);
    monitor.FitHorizontally(anchor, size.cx, position.x, fitted.cx, nDirection);
    m_nScrollPos = 0;
    m_bScrolling = bMayScroll && fitted.cy < size.cy;
    m_nScrollRange = m_bScrolling ? size.cy - fitted.cy + 2 * m_nArrowBand : 0;
    if (m_bScrolling)
        CalcSize(true, nMaxWidth, nMinWidth);   // makes room for the upper arrow
    KxRect rect = KxRect::At(position, fitted);
    MoveRectInsideRect(rect, monitor.GetMonitorRect(), true);

    if (IsTransparent() && !m_pAreaImage)
        GrabArea(rect);
    const bool bWasVisible = IsVisible();
    m_bPlacing = true;
    SetWindowPos(rect, POS_SHOW | POS_STACK_ABOVE, {});
    if (!IsWindow())
        return;
    m_bPlacing = false;
    PlaceChildWindows({0, 0, rect.GetWidth(), rect.GetHeight()});   // what is typed next is for them already
    if (!IsWindow())
        return;
    if (bWasVisible)   // else the X server asks for a paint
        Redraw();
}

void KxMenuWnd::GrabArea(const KxRect& rect)
{
    const KxWndPtr owner = GetManager().m_wndOwner.IsWindow() ? GetManager().m_wndOwner : GetDesktopWindow();
    owner->UpdateWindow();
    m_pAreaImage.reset(KxImageApp::CreateImage());
    if (m_pAreaImage && !m_pAreaImage->GrabScreen(rect, 2, 3, 40, 0, 1, 0))
        m_pAreaImage.reset();
}

void KxMenuWnd::Hide()
{
    const bool bHadFocus = HasFocusInside();
    ShowWindow(SHOW_HIDDEN);
    if (!IsWindow() || !bHadFocus || !m_pMenu->m_pParentItem)
        return;
    if (KxMenuWnd* pAbove = m_pMenu->m_pParentItem->m_pMenu->m_pWnd.get())
        pAbove->SetFocus();
}

bool KxMenuWnd::HideUnlessOnOpenPath()
{
    if (!IsVisible() || GetManager().IsMenuOnOpenPath(m_pMenu))
        return false;
    Hide();
    return true;
}

KxRect KxMenuWnd::GetItemScreenRect(const KxMenuItem* pItem)
{
    KxRect rect = pItem->m_rcItem.GetMoved({0, -m_nScrollPos});
    ClientToScreen(rect);
    return rect;
}
