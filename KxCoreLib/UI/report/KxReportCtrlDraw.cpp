/*
 * Paints the rows of the report control and keeps the painting in step with changes. These arrive
 * as flags through SetDataFlags, which asks for one paint; OnDraw then updates the layout, clears
 * the flags, finds the pointer and draws background, items, overlay, border and controls in this
 * order. A scroll animation is stepped in UpdateHoverFromPoint, before the item under the pointer
 * is sought. The item font is made from a description, and an image list is copied unless the
 * caller hands it over.
 */
#include "KxCoreLib/UI/report/KxReportCtrlDraw.h"

#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/UI/report/KxReportCtrlDrawWorker.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxIconService.h"
#include "interfaces/IKxSkinService.h"

static constexpr uint32_t SCROLLED = KXRD_SCROLLX | KXRD_SCROLLY;
static constexpr int PASSES = 3;
static constexpr float FRAMES_PER_SECOND = 60;

KxReportCtrlDraw::KxReportCtrlDraw()
{
    m_colors.Load(false);
}

KxReportCtrlDraw::~KxReportCtrlDraw()
{
    ReleaseItemFont();
}

// Window

void KxReportCtrlDraw::OnInitialize()
{
    KxControlWnd::OnInitialize();
    ApplySkin();
}

int64_t KxReportCtrlDraw::OnTimer(uint32_t nId)
{
    if (nId != TIMER_DRAW_ITEMS)
        return KxControlWnd::OnTimer(nId);
    AnimateDrawItems();
    return 0;
}

void KxReportCtrlDraw::UpdateHoverFromPoint(const KxPoint& point)
{
    // Rows have to be at their new places before the base class handles the pointer's position.
    Relayout(false);
    if (m_bAnimating)
    {
        // While this is set, AdjustInvalidateRect empties each rectangle, so the step itself
        // invalidates nothing through it.
        m_bSteppingAnimation = true;
        StepScrollAnimation();
        m_bSteppingAnimation = false;
    }
    // OnEndLayout sets the remembered position to -1, so a new layout refreshes the draw items
    // even without scrolling.
    if (m_ptLastScroll != KxReportCtrlLayout::GetScrollPos())
    {
        m_ptLastScroll = KxReportCtrlLayout::GetScrollPos();
        UpdateDrawItemCache();
        StopFadeAnimations();   // they show rows where they were
        OnScrollChanged(true);
    }
    KxControlWnd::UpdateHoverFromPoint(point);
}

void KxReportCtrlDraw::OnMouseOver(const KxPoint& point)
{
    if (KxReportCtrlDrawItem* pDrawItem = GetDrawItemAt(point))
        pDrawItem->OnMouseOver(point);
    KxControlWnd::OnMouseOver(point);
}

int KxReportCtrlDraw::OnGetCursor(const KxPoint& point)
{
    KxReportCtrlDrawItem* pDrawItem = GetDrawItemAt(point);
    const int nCursor = pDrawItem ? pDrawItem->GetCursor(point) : 0;
    // A cursor of 0 leaves the choice to the base class.
    return nCursor != 0 ? nCursor : KxControlWnd::OnGetCursor(point);
}

// An animated scroll moves all rows, so even a small rectangle grows to include the visible view.
void KxReportCtrlDraw::AdjustInvalidateRect(KxRect& rect)
{
    if (m_bSteppingAnimation)
        rect = {};
    else if (m_bAnimating)
        rect = rect.GetUnion(GetViewRect(false).GetIntersection(GetClientRect()));
}

// Changes

void KxReportCtrlDraw::SetDataFlags(uint32_t nFlags)
{
    if (nFlags != 0)
        RequestPaint();
    KxReportCtrlLayout::SetDataFlags(nFlags);
}

// Once for any number of changes before the next paint.
void KxReportCtrlDraw::RequestPaint()
{
    // Without a visible window the flag stays unset, so that a later change can still ask for a
    // paint. OnDraw clears it.
    if (m_bInvalidatePending || !IsWindow() || !IsVisibleWithArea())
        return;
    m_bInvalidatePending = true;
    Redraw();
}

bool KxReportCtrlDraw::OnEndLayout()
{
    RequestPaint();
    m_ptLastScroll = {-1, -1};
    return true;
}

bool KxReportCtrlDraw::DeleteAllItems()
{
    // The cached draw items are looked up by their items, so they go first.
    ClearDrawItemCache();
    return KxReportCtrlLayout::DeleteAllItems();
}

void KxReportCtrlDraw::OnScrollChanged(bool /*bFlag*/) {}

void KxReportCtrlDraw::AdjustItemInvalidateRect(KxRect& /*rect*/, int /*nColumn*/) {}

void KxReportCtrlDraw::InvalidateItem(KxReportCtrlItem* pItem, bool bUpdateNow, int nColumn)
{
    if (!pItem)
        return;
    // Rectangles from an outdated layout could lie in the wrong place.
    if (m_bLayoutDirty)
    {
        RequestPaint();   // of everything, with a layout before it
        if (bUpdateNow)
            UpdateWindow();
        return;
    }
    KxRect rect = GetShownRectWithChildren(pItem);
    // An item that has its row to itself is repainted from the left edge of the view, not just
    // from its own.
    if (pItem->m_nColumn == 0 && !pItem->SharesRow())
        rect.left = GetViewRect(false).left;
    if (nColumn != -1)
        AdjustItemInvalidateRect(rect, nColumn);
    if (!IsTopLevelItem(pItem))
    {
        const KxRect parent = GetShownRect(pItem->m_pParent);
        if (parent.Intersects(rect))
            pItem->m_pParent->UnionRect(rect, parent);
    }
    if (rect.IsEmpty())
        return;
    InvalidateRect(false, &rect, false);
    if (bUpdateNow)
        UpdateWindow();
}

void KxReportCtrlDraw::InvalidateSelectedItems(bool bUpdateNow)
{
    // Each one is invalidated without an update, so bUpdateNow causes a single one at the end.
    for (KxReportCtrlItem* p = GetFirstVisibleItem(); p; p = GetNextVisibleItem(p))
        if (p->HasFlag(KXRI_SELECTED))
            InvalidateItem(p, false);
    if (bUpdateNow)
        UpdateWindow();
}

void KxReportCtrlDraw::StartRedrawThread()
{
    // A thread from an earlier call is replaced. OnDraw signals the current one after painting.
    m_pRedrawThread = std::make_unique<KxRedrawThread>();
    m_pRedrawThread->Start(this, false, {}, FRAMES_PER_SECOND);
}

void KxReportCtrlDraw::StopRedrawThread()
{
    m_pRedrawThread.reset();
}

// Look

void KxReportCtrlDraw::ApplySkin()
{
    SetDataFlags(~0u);
    ApplyFont(nullptr, false);
    m_colors.Load(m_bTreeSkin);
}

void KxReportCtrlDraw::ApplyFont(IKxFont* pFont, bool bReleaseGiven)
{
    ReleaseItemFont();
    IKxFontManager* pFonts = KxImageApp::GetFontManager();
    if (!pFonts)
        return;
    KxFontDescriptor font;
    // Only the description is taken over, so the control has a font of its own and the given one
    // can go back right after. Null stands for the default font.
    if (pFont ? pFont->GetDescriptor(&font) : pFonts->GetDefaultDescriptor(&font))
        m_pItemFont = pFonts->CreateFromDescriptor(&font);
    if (pFont && bReleaseGiven)
        pFonts->GiveBack(pFont);
    SetFont(m_pItemFont);
    if (!m_pItemFont)
        return;
    m_nItemFontMetric1 = m_pItemFont->GetLineHeight();
    m_nItemFontMetric2 = m_pItemFont->GetAverageWidth();
}

void KxReportCtrlDraw::ReleaseItemFont()
{
    if (!m_pItemFont)
        return;
    // The window lets go of the font before it is released. The pointer is null afterwards, so a
    // second call does nothing.
    SetFont(nullptr);
    std::exchange(m_pItemFont, nullptr)->Release();
}

IKxFont* KxReportCtrlDraw::GetItemFont()
{
    // The manager is asked only when there is no item font; the result is null if both are
    // missing.
    IKxFontManager* pFonts = m_pItemFont ? nullptr : KxImageApp::GetFontManager();
    return pFonts ? pFonts->GetDefaultFont() : m_pItemFont;
}

int KxReportCtrlDraw::GetItemFontMetric1()
{
    return m_nItemFontMetric1;
}

int KxReportCtrlDraw::GetItemFontMetric2()
{
    return m_nItemFontMetric2;
}

void KxReportCtrlDraw::SetImageList(IKxImage* pList, bool bAdopt)
{
    // Unless adopted, the list is copied and the caller keeps its own. If no copy can be created,
    // the control has no list and DrawImage turns to the icon service.
    if (!bAdopt && pList)
    {
        IKxImage* pCopy = KxImageApp::CreateImage();
        if (pCopy)
            pCopy->CopyFrom(pList);
        pList = pCopy;
    }
    m_pImageList.Set(pList, KxOwnedPtr<IKxImage>::OWNED);
    SetDataFlags(KXRD_SIZE);   // images may make rows higher
}

// Painting

int KxReportCtrlDraw::GetDrawThreadCount()
{
    return 1;
}

bool KxReportCtrlDraw::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    if (m_nDataFlags != 0)
        OnUpdate();
    Relayout(false);
    if (m_bDeleted)
        return true;
    // True for KXRD_SCROLLY alone or with KXRD_CHANGED, false for KXRD_CHANGED alone or once
    // KXRD_SIZE is added. It has to be worked out before the flags are cleared.
    const bool bOnlyScrolled = (m_nDataFlags & SCROLLED) && !(m_nDataFlags & ~(SCROLLED | KXRD_CHANGED));
    // Cleared before drawing, not after, so that changes made during the drawing are kept for
    // another paint.
    m_nDataFlags = 0;
    m_bInvalidatePending = false;

    // After mere scrolling with a resting pointer the earlier answer is used again.
    if (!bOnlyScrolled || pointer != m_ptLastPaintCursor)
        LocatePointer(rect, pointer);
    m_drawInfo.m_bDisabled = !IsWindowEnabled(false);

    const KxRect clip = pBuffer->GetBounds().GetIntersection(m_rcView);
    if (!clip.IsEmpty())
        DrawView(pBuffer, clip);
    if (m_bBorder)
        pBuffer->Draw3dRect(m_rcClient, m_colors.m_nFrame, m_colors.m_nFrame);
    DrawControls(pBuffer, rect, pointer);
    if (m_bBorder && HasFocusInside())
        DrawSkinPart(pBuffer->GetImage(), m_rcClient, L"List", L"FocusRing", 0);
    if (m_pRedrawThread)
        m_pRedrawThread->Signal(0);
    return true;
}

// That nothing lies between the pointer and the control takes many questions to the X server: too many for each step of
// the wheel, below which the pointer rests.
void KxReportCtrlDraw::LocatePointer(const KxRect& rect, const KxPoint& pointer)
{
    m_drawInfo.m_pointerInControl = m_drawInfo.m_pointerOnScreen = m_ptLastPaintCursor = pointer;
    // The rectangle is tested first, as the windows needn't be asked for a pointer outside it. In
    // that case m_pointerOnScreen keeps the coordinates of the control.
    m_drawInfo.m_bPointerOver = rect.Contains(pointer);
    if (!m_drawInfo.m_bPointerOver)
        return;
    ClientToScreen(m_drawInfo.m_pointerOnScreen);
    m_drawInfo.m_bPointerOver = KxWndTools::IsMouseOverWindow(this, m_drawInfo.m_pointerOnScreen);
}

void KxReportCtrlDraw::DrawView(CGDIBuffer* pBuffer, const KxRect& clip)
{
    DrawBackground(pBuffer, m_rcInner, clip, m_drawInfo.m_bDisabled);
    if (m_bDeleted)
        return;
    IKxImage* pImage = pBuffer->GetImage();
    const int nScroll = GetScrollPosY();
    // The two conditions tell whether there is more above and below: at 0 of 200 only the second
    // holds, at 200 only the first, and with nothing to scroll neither.
    m_softEdges.Begin(pImage, m_rcView, clip, nScroll > 0, nScroll < GetMaxScrollY());
    const KxRect outerClip = pBuffer->GetBounds();
    if (pImage)
        pImage->SetClip(clip, 1);
    DrawItems(pBuffer, clip);
    if (!m_bDeleted)
        DrawOverlay(pBuffer, m_rcView, clip);
    // Runs even if m_bDeleted was set while the items were drawn, so that Begin has its End and
    // the clip is put back.
    m_softEdges.End(pImage);
    if (pImage)
        pImage->SetClip(outerClip, 1);
}

void KxReportCtrlDraw::DrawItems(CGDIBuffer* pBuffer, const KxRect& clip)
{
    KxPointerArray<KxReportCtrlItem> serial;
    m_paintedItems.RemoveAll(false);
    KxReportCtrlItem* pItem = GetFirstVisibleItem();
    // The row before may reach into the view with what it draws.
    KxReportCtrlItem* pBefore = pItem ? GetPrevShownItem(pItem) : nullptr;
    // The step back can end at the root, which isn't a row to draw.
    for (pItem = pBefore && !IsRootItem(pBefore) ? pBefore : pItem; pItem; pItem = GetNextVisibleItem(pItem))
        if (GetShownRectWithChildren(pItem).Intersects(clip))
            (pItem->CanDrawInParallel() ? m_paintedItems : serial).Add(pItem);

    KxReportCtrlDrawWorker worker(this, pBuffer);
    CThreadParallelizer threads(GetDrawThreadCount());
    // A pass is done for all items before the next begins, so the later pass of one row lies above
    // the earlier ones of its neighbours. Within a pass the serial items come first; they are
    // tested for KXRI_GONE each time, as the list was made before the drawing.
    for (m_drawInfo.m_nPass = 0; m_drawInfo.m_nPass < PASSES; m_drawInfo.m_nPass++)
    {
        for (KxReportCtrlItem* p : serial)
            if (!p->HasFlag(KXRI_GONE))
                DrawItem(m_drawInfo, p, pBuffer);
        threads.Process(&worker, 0, m_paintedItems.GetCount() - 1);
    }
}

bool KxReportCtrlDraw::DrawItem(const KxReportCtrlDrawInfo& info, KxReportCtrlItem* pItem, CGDIBuffer* pBuffer)
{
    KxReportCtrlDrawItem* pDrawItem = GetCachedDrawItem(pItem);
    if (!pDrawItem)
        return pItem->Draw(info, pBuffer);
    // A cached draw item paints everything in the middle one of the three passes.
    if (info.m_nPass != 1)
        return false;
    KxItemState state;
    state.m_bSelected = IsItemShownSelected(pItem);
    state.m_bHot = info.m_bPointerOver && pDrawItem->GetRect().Contains(info.m_pointerInControl);
    state.m_bDisabled = info.m_bDisabled;
    pDrawItem->Reset(false);
    pDrawItem->Draw(pBuffer, state);
    return true;
}

bool KxReportCtrlDraw::DrawBackground(CGDIBuffer* pBuffer, const KxRect& rect, const KxRect& clip, bool bDisabled)
{
    IKxSkinService* pSkin = m_bTreeSkin ? KxTools::GetSkin() : nullptr;
    if (pSkin && pSkin->HasElement(L"Tree", L"Background"))
        m_background.SetSkinPart(L"Tree", L"Background", 0);
    else
        m_background.SetColor(bDisabled ? m_colors.m_nDisabledBackground : m_colors.m_nBackground);
    return m_background.Draw(this, pBuffer, rect, 255, clip);
}

bool KxReportCtrlDraw::DrawOverlay(CGDIBuffer* /*pBuffer*/, const KxRect& /*view*/, const KxRect& /*clip*/)
{
    return true;
}

void KxReportCtrlDraw::DrawCheckBox(int nState, CGDIBuffer* pBuffer, const KxRect& rect)
{
    IKxIconService* pIcons = KxTools::GetIconService();
    // States other than 1 and 2 show as unchecked.
    const wchar_t* pName = nState == 1 ? L"Checked" : nState == 2 ? L"GrayedCheck" : L"Unchecked";
    if (pIcons)
        pIcons->Draw(pIcons->GetIndex(pName), pBuffer->GetImage(), rect, 255);
}

void KxReportCtrlDraw::DrawImage(int nIndex, CGDIBuffer* pBuffer, const KxRect& rect)
{
    if (nIndex < 0)
        return;
    // The index means a place in the image list if there is one, otherwise in the icon service.
    if (m_pImageList)
        m_pImageList->DrawItem(nIndex, pBuffer->GetImage(), rect, 0, 0, 1.0);
    else if (IKxIconService* pIcons = KxTools::GetIconService())
        pIcons->Draw(nIndex, pBuffer->GetImage(), rect, 255);
}

bool KxReportCtrlDraw::IsItemShownSelected(KxReportCtrlItem* pItem)
{
    // The focused item shows as selected even without the flag, and others only while the focused
    // one has it too. With A and B selected and the focus on an unselected C, only C shows as
    // selected.
    if (!m_pFocusItem || pItem == m_pFocusItem)
        return pItem == m_pFocusItem || pItem->HasFlag(KXRI_SELECTED);
    return m_pFocusItem->HasFlag(KXRI_SELECTED) && pItem->HasFlag(KXRI_SELECTED);
}
