/*
 * Wraps a list control and its rows so that a test can watch or switch off their virtual methods
 * one by one. An override passes its name, and the row concerned if it hands one on, to a single
 * function pointer, and calls Base with unchanged arguments if the answer is true. Otherwise it
 * returns false, zero, null or an empty value, or just returns. HookedList creates the HookedRow
 * objects, and both classes ask the same pointer, which must be set before a hook runs.
 */
#pragma once

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"
#include "KxCoreLib/UI/report/KxListReportCtrlCell.h"
#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

// Is asked by each hook of the list below and of its rows before the hook does its work. False leaves that out.
struct HookHandler
{
    using Item = KxReportCtrlItem;
    using Items = KxPointerArray<KxReportCtrlItem>;

    // GoOn calls this without a null check, so set it before a list is put to use. It is one
    // variable for the whole program, also when several source files include this header, so a
    // test that changes it changes the answers for all lists and rows that exist. Being a plain
    // function pointer, it takes no lambda with captures, and a handler has to keep its counters
    // in static or global variables.
    static inline bool (*s_pGoOn)(const char* pHook, Item* pItem) = nullptr;

    // The name is a string literal, so a handler has to compare its characters, not the pointer.
    // It should compare the whole name, since some begin alike, such as HitTest and HitTestItem or
    // DrawCheck and DrawCheckBox. pItem is null for hooks that pass no row, so test it before use.
    static bool GoOn(const char* pHook, Item* pItem = nullptr) { return s_pGoOn(pHook, pItem); }
    static bool GoOn(const char* pHook, const Items& items)
    {
        // The first item stands for the whole set, so a handler does not see the others or their
        // number. The test for an empty set keeps items[0] from being read where there is none. An
        // empty set therefore looks to the handler like a hook without a row.
        return GoOn(pHook, items.IsEmpty() ? nullptr : items[0]);
    }
};

// BASE must derive from KxReportCtrlItem, since the overrides pass this as an Item pointer. It
// must also declare each method below as virtual with the same signature, or override fails to
// compile. The inherited constructors let HookedList pass itself to the row as it would to BASE.
template <class BASE>
class HookedRow : public BASE, private HookHandler
{
public:
    using Base = BASE;
    using Base::Base;

    // Matches the plain new in CreateItem, so a row must not live on the stack or inside another
    // object, and nobody may touch it after this call. The handler is not asked, because a refusal
    // here would leave the row allocated.
    void Release() override { delete this; }   // lives in no pool
    void GetText(KxString& a, int b) override
    {
        // A refusal leaves the string as the caller passed it. It is not cleared, so old text in
        // it stays.
        if (GoOn("GetText", this))
            Base::GetText(a, b);
    }
    int GetPreferredWidth(bool a, bool b) override
    {
        // Base is not called at all after a refusal, so its side effects are missing too, not just
        // its result.
        return GoOn("GetPreferredWidth", this) ? Base::GetPreferredWidth(a, b) : 0;
    }
    // The && stops at a refusal before Base runs. A false result alone does not show whether the
    // handler refused or Base said no, so a test that needs to know must note it in the handler.
    bool SharesRow() override { return GoOn("SharesRow", this) && Base::SharesRow(); }
    bool HasOwnRow() override { return GoOn("HasOwnRow", this) && Base::HasOwnRow(); }
    // A refused height is 0, not some default row height. The same goes for the gaps and indents
    // below, so a handler that refuses everything gives rows without any extent of their own.
    int GetHeight() override { return GoOn("GetHeight", this) ? Base::GetHeight() : 0; }
    int GetSpaceAboveChildren() override
    {
        return GoOn("GetSpaceAboveChildren", this) ? Base::GetSpaceAboveChildren() : 0;
    }
    int GetSpaceBelowChildren() override
    {
        return GoOn("GetSpaceBelowChildren", this) ? Base::GetSpaceBelowChildren() : 0;
    }
    int GetSpaceBelow() override { return GoOn("GetSpaceBelow", this) ? Base::GetSpaceBelow() : 0; }
    int GetRowGap() override { return GoOn("GetRowGap", this) ? Base::GetRowGap() : 0; }
    int GetChildIndent() override { return GoOn("GetChildIndent", this) ? Base::GetChildIndent() : 0; }
    int GetImageGap() override { return GoOn("GetImageGap", this) ? Base::GetImageGap() : 0; }
    int GetButtonGap() override { return GoOn("GetButtonGap", this) ? Base::GetButtonGap() : 0; }
    bool EnclosesChildren() override { return GoOn("EnclosesChildren", this) && Base::EnclosesChildren(); }
    bool HitTest(const KxPoint& a) override { return GoOn("HitTest", this) && Base::HitTest(a); }
    bool CanDrawInParallel() override { return GoOn("CanDrawInParallel", this) && Base::CanDrawInParallel(); }
    uint32_t GetTextColor(KxReportCtrl* a, const KxItemState& b) override
    {
        return GoOn("GetTextColor", this) ? Base::GetTextColor(a, b) : 0u;
    }
    void UnionRect(KxRect& a, const KxRect& b) override
    {
        // The first rectangle is both input and output. After a refusal it keeps its value, and
        // the second one is not merged into it.
        if (GoOn("UnionRect", this))
            Base::UnionRect(a, b);
    }
    // Each drawing step asks under its own name. A handler can let Draw pass and refuse DrawText
    // alone, while refusing Draw also leaves out whatever Base::Draw would have called.
    bool Draw(const KxReportCtrlDrawInfo& a, CGDIBuffer* b) override { return GoOn("Draw", this) && Base::Draw(a, b); }
    bool DrawSelection(KxReportCtrl* a, CGDIBuffer* b, const KxRect& c, const KxItemState& d) override
    {
        return GoOn("DrawSelection", this) && Base::DrawSelection(a, b, c, d);
    }
    bool DrawText(KxReportCtrl* a, CGDIBuffer* b, KxRect& c, const KxRect& d, IKxFont* e, uint32_t f) override
    {
        // The rectangle c can be changed by Base and is left alone after a refusal, so it holds
        // the caller's value then.
        return GoOn("DrawText", this) && Base::DrawText(a, b, c, d, e, f);
    }
    bool DrawCheck(KxReportCtrl* a, CGDIBuffer* b, const KxRect& c) override
    {
        return GoOn("DrawCheck", this) && Base::DrawCheck(a, b, c);
    }
    bool AdjustFont(KxReportCtrl* a, KxFontDescriptor& b) override
    {
        return GoOn("AdjustFont", this) && Base::AdjustFont(a, b);
    }
    bool GetPartRects(KxReportCtrl* a, KxReportCtrlPartRects& b) override
    {
        // After a refusal nothing is written to b. Its contents count only if the result is true.
        return GoOn("GetPartRects", this) && Base::GetPartRects(a, b);
    }
    KxRect GetCheckRect(KxReportCtrl* a, CLayoutHelper& b) override
    {
        // Besides returning an empty rectangle, a refusal leaves the layout helper untouched.
        // Space that Base would have taken from it is still there for the parts placed next.
        return GoOn("GetCheckRect", this) ? Base::GetCheckRect(a, b) : KxRect();
    }
    KxRect GetImagesRect(CLayoutHelper& a) override
    {
        return GoOn("GetImagesRect", this) ? Base::GetImagesRect(a) : KxRect();
    }
    int GetItemCursor() override { return GoOn("GetItemCursor", this) ? Base::GetItemCursor() : 0; }
    bool GetImageAndTextRects(KxReportCtrl* a, CLayoutHelper& b, KxReportCtrlPartRects& c) override
    {
        return GoOn("GetImageAndTextRects", this) && Base::GetImageAndTextRects(a, b, c);
    }
};

// Counterpart of HookedRow for the control itself. The calls below need the Base:: prefix, because
// a plain call would be virtual, end up in the same override and recurse without end. To add a
// hook, pass its exact name as the text and choose a neutral result for a refusal.
class HookedList : public KxListReportCtrl, private HookHandler
{
public:
    using Base = KxListReportCtrl;

    // Rows below others are drawn as those of a tree.
    Item* CreateItem(Item* pParent) override
    {
        // Only the test for null uses the parent. The row gets the list in its constructor, so
        // linking it to its parent is left to the caller. The handler is not asked, so it cannot
        // prevent a row from being created. The row is freed through its Release.
        if (pParent)
            return new HookedRow<KxTreeReportCtrlItem>(this);
        return new HookedRow<KxListReportCtrlItem>(this);
    }
    void GetColumnClipLeft(int a, int& b) override
    {
        // The value behind b stays as the caller set it when this is refused.
        if (GoOn("GetColumnClipLeft"))
            Base::GetColumnClipLeft(a, b);
    }
    bool SetSelection(const Items& a, bool b, int c, bool d, uint32_t e) override
    {
        // Clearing the selection reaches the handler with a null item, as the set is empty then.
        // With several items only the first is shown to it, yet a refusal drops the change for all
        // of them.
        return GoOn("SetSelection", a) && Base::SetSelection(a, b, c, d, e);
    }
    bool Relayout(bool a) override { return GoOn("Relayout") && Base::Relayout(a); }
    bool GetVisibleRowStats(int* a, int* b, int* c) override
    {
        // The three output pointers are not written after a refusal, so a caller has to check the
        // result or set its variables beforehand.
        return GoOn("GetVisibleRowStats") && Base::GetVisibleRowStats(a, b, c);
    }
    KxSize GetIdealSize(bool a) override { return GoOn("GetIdealSize") ? Base::GetIdealSize(a) : KxSize(); }
    bool EnsureVisible(Item* a, bool b, int c, bool d) override
    {
        return GoOn("EnsureVisible", a) && Base::EnsureVisible(a, b, c, d);
    }
    bool ChecksSelect() override { return GoOn("ChecksSelect") && Base::ChecksSelect(); }
    int GetItemHeight() override { return GoOn("GetItemHeight") ? Base::GetItemHeight() : 0; }
    // A refusal gives a null font, so a handler should refuse this only where the code that uses
    // the font accepts null.
    IKxFont* GetItemFont() override { return GoOn("GetItemFont") ? Base::GetItemFont() : nullptr; }
    int GetItemFontMetric1() override { return GoOn("GetItemFontMetric1") ? Base::GetItemFontMetric1() : 0; }
    int GetItemFontMetric2() override { return GoOn("GetItemFontMetric2") ? Base::GetItemFontMetric2() : 0; }
    void OnCheckChanged(Item* a) override
    {
        if (GoOn("OnCheckChanged", a))
            Base::OnCheckChanged(a);
    }
    bool OnItemExpanding(Item* a, bool b) override { return GoOn("OnItemExpanding", a) && Base::OnItemExpanding(a, b); }
    bool CanExpandItem(Item* a, bool b) override { return GoOn("CanExpandItem", a) && Base::CanExpandItem(a, b); }
    bool OnItemExpanded(Item* a, bool b) override { return GoOn("OnItemExpanded", a) && Base::OnItemExpanded(a, b); }
    bool OnItemDeleted(Item* a) override
    {
        // The answer is dropped here and Base runs in any case. A handler can count or record
        // deleted rows but cannot hide a deletion from Base. The item passed on is the one being
        // deleted, so a handler should not keep the pointer.
        GoOn("OnItemDeleted", a);
        return Base::OnItemDeleted(a);
    }
    bool CanSelectItem(Item* a, bool b, uint32_t c) override
    {
        return GoOn("CanSelectItem", a) && Base::CanSelectItem(a, b, c);
    }
    bool SetItemCheckState(Item* a, int b) override
    {
        return GoOn("SetItemCheckState", a) && Base::SetItemCheckState(a, b);
    }
    int GetItemCheckState(Item* a, bool* b) override
    {
        // The state 0 of a refusal can also be a real answer from Base, and the flag behind b is
        // not written.
        return GoOn("GetItemCheckState", a) ? Base::GetItemCheckState(a, b) : 0;
    }
    bool ShowItemMenu(const Items& a, const KxPoint& b) override
    {
        return GoOn("ShowItemMenu", a) && Base::ShowItemMenu(a, b);
    }
    bool OnFocusItemGone() override { return GoOn("OnFocusItemGone") && Base::OnFocusItemGone(); }
    bool OnDeletingAll() override { return GoOn("OnDeletingAll") && Base::OnDeletingAll(); }
    bool IsItemShown(Item* a, int b) override { return GoOn("IsItemShown", a) && Base::IsItemShown(a, b); }
    bool CanSetSelection(const Items& a, bool b) override
    {
        return GoOn("CanSetSelection", a) && Base::CanSetSelection(a, b);
    }
    bool CanAutoExpand(Item* a) override { return GoOn("CanAutoExpand", a) && Base::CanAutoExpand(a); }
    bool OnContentChanged() override { return GoOn("OnContentChanged") && Base::OnContentChanged(); }
    bool UpdateNow() override { return GoOn("UpdateNow") && Base::UpdateNow(); }
    bool OnSelectionChanged() override { return GoOn("OnSelectionChanged") && Base::OnSelectionChanged(); }
    bool ItemMatchesText(const KxString& a, Item* b) override
    {
        return GoOn("ItemMatchesText", b) && Base::ItemMatchesText(a, b);
    }
    bool OnUpdate() override { return GoOn("OnUpdate") && Base::OnUpdate(); }
    int GetMaxScrollX() override { return GoOn("GetMaxScrollX") ? Base::GetMaxScrollX() : 0; }
    int GetMaxScrollY() override { return GoOn("GetMaxScrollY") ? Base::GetMaxScrollY() : 0; }
    bool GetViewState(KxStringArray& a, bool b) override { return GoOn("GetViewState") && Base::GetViewState(a, b); }
    bool SetViewState(const KxStringArray& a, bool b, bool c, bool d) override
    {
        return GoOn("SetViewState") && Base::SetViewState(a, b, c, d);
    }
    Item* HitTestItem(const KxPoint& a, int* b, bool c) override
    {
        // Null after a refusal looks the same as a point with no row below it, and the number
        // behind b keeps its old value.
        return GoOn("HitTestItem") ? Base::HitTestItem(a, b, c) : nullptr;
    }
    bool GetVisibleRange(int* a, int* b, int* c, int* d) override
    {
        return GoOn("GetVisibleRange") && Base::GetVisibleRange(a, b, c, d);
    }
    bool ScrollRectIntoView(const KxRect& a, int b, int c, bool d) override
    {
        return GoOn("ScrollRectIntoView") && Base::ScrollRectIntoView(a, b, c, d);
    }
    bool AdjustReportRect(CLayoutHelper& a) override { return GoOn("AdjustReportRect") && Base::AdjustReportRect(a); }
    // Begin and end are asked separately. A handler that refuses only one of them leaves Base with
    // half of the pair, so it should answer both alike.
    bool OnBeginLayout() override { return GoOn("OnBeginLayout") && Base::OnBeginLayout(); }
    bool OnEndLayout() override { return GoOn("OnEndLayout") && Base::OnEndLayout(); }
    bool OnBeginItemLayout() override { return GoOn("OnBeginItemLayout") && Base::OnBeginItemLayout(); }
    bool GetScrollbarThickness(int* a, int* b) override
    {
        return GoOn("GetScrollbarThickness") && Base::GetScrollbarThickness(a, b);
    }
    bool IsVScrollbarNeeded(const KxRect& a) override
    {
        return GoOn("IsVScrollbarNeeded") && Base::IsVScrollbarNeeded(a);
    }
    bool IsHScrollbarNeeded(const KxRect& a) override
    {
        return GoOn("IsHScrollbarNeeded") && Base::IsHScrollbarNeeded(a);
    }
    bool UpdateScrollbars() override { return GoOn("UpdateScrollbars") && Base::UpdateScrollbars(); }
    bool PlaceScrollbars(const KxRect& a, const KxRect& b, const KxRect& c) override
    {
        return GoOn("PlaceScrollbars") && Base::PlaceScrollbars(a, b, c);
    }
    bool CanScrollX() override { return GoOn("CanScrollX") && Base::CanScrollX(); }
    bool CanScrollY() override { return GoOn("CanScrollY") && Base::CanScrollY(); }
    int GetMinItemWidth() override { return GoOn("GetMinItemWidth") ? Base::GetMinItemWidth() : 0; }
    int GetItemChildIndent(Item* a) override { return GoOn("GetItemChildIndent", a) ? Base::GetItemChildIndent(a) : 0; }
    // Refused, this gives 0 threads, not 1.
    int GetDrawThreadCount() override { return GoOn("GetDrawThreadCount") ? Base::GetDrawThreadCount() : 0; }
    void OnScrollChanged(bool a) override
    {
        if (GoOn("OnScrollChanged"))
            Base::OnScrollChanged(a);
    }
    void AdjustItemInvalidateRect(KxRect& a, int b) override
    {
        // The handler gets no row here, so it can only allow or refuse this for all rows. After a
        // refusal the rectangle stays as passed.
        if (GoOn("AdjustItemInvalidateRect"))
            Base::AdjustItemInvalidateRect(a, b);
    }
    bool DrawBackground(CGDIBuffer* a, const KxRect& b, const KxRect& c, bool d) override
    {
        return GoOn("DrawBackground") && Base::DrawBackground(a, b, c, d);
    }
    bool DrawOverlay(CGDIBuffer* a, const KxRect& b, const KxRect& c) override
    {
        return GoOn("DrawOverlay") && Base::DrawOverlay(a, b, c);
    }
    void DrawCheckBox(int a, CGDIBuffer* b, const KxRect& c) override
    {
        if (GoOn("DrawCheckBox"))
            Base::DrawCheckBox(a, b, c);
    }
    void DrawImage(int a, CGDIBuffer* b, const KxRect& c) override
    {
        if (GoOn("DrawImage"))
            Base::DrawImage(a, b, c);
    }
    bool DrawItem(const KxReportCtrlDrawInfo& a, Item* b, CGDIBuffer* c) override
    {
        // The row is passed on, so a handler can leave out single rows. A row let through here is
        // asked about again, under the name Draw, when its own Draw is called.
        return GoOn("DrawItem", b) && Base::DrawItem(a, b, c);
    }
    bool RefreshContents() override { return GoOn("RefreshContents") && Base::RefreshContents(); }
    bool WantsSpaceKey() override { return GoOn("WantsSpaceKey") && Base::WantsSpaceKey(); }
    bool ProcessKey(uint32_t a, bool b) override { return GoOn("ProcessKey") && Base::ProcessKey(a, b); }
    void OnVScrollbarChanged() override
    {
        if (GoOn("OnVScrollbarChanged"))
            Base::OnVScrollbarChanged();
    }
    void OnHScrollbarChanged() override
    {
        if (GoOn("OnHScrollbarChanged"))
            Base::OnHScrollbarChanged();
    }
    void OnFocusLeft() override
    {
        if (GoOn("OnFocusLeft"))
            Base::OnFocusLeft();
    }
    // The handler learns neither the command nor its argument, so a refusal hits every command
    // that arrives while it lasts.
    bool OnReportCommand(int a, int64_t b) override { return GoOn("OnReportCommand") && Base::OnReportCommand(a, b); }
    // Saving, filling and restoring are separate questions. Refusing FillItems alone leaves the
    // other steps to run as before.
    bool SaveViewState(bool a) override { return GoOn("SaveViewState") && Base::SaveViewState(a); }
    bool FillItems() override { return GoOn("FillItems") && Base::FillItems(); }
    bool RestoreViewState() override { return GoOn("RestoreViewState") && Base::RestoreViewState(); }
    bool OnViewDataRestored() override { return GoOn("OnViewDataRestored") && Base::OnViewDataRestored(); }
    bool ProcessClick(Item* a, const KxPoint& b) override
    {
        return GoOn("ProcessClick", a) && Base::ProcessClick(a, b);
    }
    bool OnItemMiddleClick(Item* a, const KxPoint& b) override
    {
        return GoOn("OnItemMiddleClick", a) && Base::OnItemMiddleClick(a, b);
    }
    bool OnItemActivate(Item* a, const KxPoint& b, bool c) override
    {
        return GoOn("OnItemActivate", a) && Base::OnItemActivate(a, b, c);
    }
    bool OnContextMenuRequest() override { return GoOn("OnContextMenuRequest") && Base::OnContextMenuRequest(); }
    bool HasFocusForDrawing() override { return GoOn("HasFocusForDrawing") && Base::HasFocusForDrawing(); }
    bool OnBeforeContextMenu(const KxPoint* a) override
    {
        return GoOn("OnBeforeContextMenu") && Base::OnBeforeContextMenu(a);
    }
    bool HasActiveEditor(bool a) override { return GoOn("HasActiveEditor") && Base::HasActiveEditor(a); }
    bool IsLassoActive() override { return GoOn("IsLassoActive") && Base::IsLassoActive(); }
    bool CanShowContextMenu(Item* a) override { return GoOn("CanShowContextMenu", a) && Base::CanShowContextMenu(a); }
    bool CanShowEmptyContextMenu() override
    {
        return GoOn("CanShowEmptyContextMenu") && Base::CanShowEmptyContextMenu();
    }
    bool OnItemHover(Item* a, int b, const KxPoint& c) override
    {
        return GoOn("OnItemHover", a) && Base::OnItemHover(a, b, c);
    }
    bool IsExpandPress(Item* a) override { return GoOn("IsExpandPress", a) && Base::IsExpandPress(a); }
    bool OpensMenuOnClick(Item* a) override { return GoOn("OpensMenuOnClick", a) && Base::OpensMenuOnClick(a); }
    bool CanSelectOnFocus() override { return GoOn("CanSelectOnFocus") && Base::CanSelectOnFocus(); }
    void OnZoomWheel(int a) override
    {
        if (GoOn("OnZoomWheel"))
            Base::OnZoomWheel(a);
    }
    bool GetCellTextRect(Item* a, int b, bool* c, KxRect* d) override
    {
        // Both output pointers stay unwritten after a refusal, so the flag and the rectangle are
        // valid only if the result is true.
        return GoOn("GetCellTextRect", a) && Base::GetCellTextRect(a, b, c, d);
    }
    bool GetCellTooltip(const KxTooltipItem& a, KxString& b, KxOwnedPtr<IKxImage>& c, bool& d) override
    {
        // The text, the image and the flag keep what the caller put in them when this is refused.
        // The tooltip item itself is not shown to the handler.
        return GoOn("GetCellTooltip") && Base::GetCellTooltip(a, b, c, d);
    }
    int GetCellTooltipDelay(const KxTooltipItem& a) override
    {
        // The one override that changes a result of Base: it caps the delay at 1, so tests do not
        // wait for tooltips. A delay of 500 becomes 1, while 0 stays 0.
        return GoOn("GetCellTooltipDelay") ? std::min(Base::GetCellTooltipDelay(a), 1) : 0;
    }
    bool GetFindWords(const KxString& a, KxStringArray& b) override
    {
        return GoOn("GetFindWords") && Base::GetFindWords(a, b);
    }
    bool ItemMatchesFindText(Item* a, const KxString& b) override
    {
        return GoOn("ItemMatchesFindText", a) && Base::ItemMatchesFindText(a, b);
    }
    bool OnFindDone() override { return GoOn("OnFindDone") && Base::OnFindDone(); }
    int GetColumnPosition(int a) override { return GoOn("GetColumnPosition") ? Base::GetColumnPosition(a) : 0; }
    int GetColumnAtPosition(int a) override { return GoOn("GetColumnAtPosition") ? Base::GetColumnAtPosition(a) : 0; }
    // Refusing this hides the columns from whoever asks for their number, although Base still has
    // them.
    int GetColumnCount() override { return GoOn("GetColumnCount") ? Base::GetColumnCount() : 0; }
    bool CanEditCell(const Items& a, int b) override { return GoOn("CanEditCell", a) && Base::CanEditCell(a, b); }
    bool AcceptUnchangedValue(const KxString& a) override
    {
        return GoOn("AcceptUnchangedValue") && Base::AcceptUnchangedValue(a);
    }
    KxString GetEditValue(Item* a, int b) override
    {
        return GoOn("GetEditValue", a) ? Base::GetEditValue(a, b) : KxString();
    }
    KxRect GetEditRect(const Items& a, int b) override
    {
        return GoOn("GetEditRect", a) ? Base::GetEditRect(a, b) : KxRect();
    }
    CUniversalEditCtrl* CreateEditor(const Items& a, int b) override
    {
        // Base is skipped on a refusal, so no editor is created and there is none to clean up.
        return GoOn("CreateEditor", a) ? Base::CreateEditor(a, b) : nullptr;
    }
    bool MoveEdit(uint32_t a) override { return GoOn("MoveEdit") && Base::MoveEdit(a); }
    bool ApplyEditValue(const Items& a, int b, const KxString& c) override
    {
        // On a refusal the new value does not reach Base for any of the items, although the
        // handler was shown only the first.
        return GoOn("ApplyEditValue", a) && Base::ApplyEditValue(a, b, c);
    }
    bool BeginDrag(const Items& a, const KxPoint& b) override { return GoOn("BeginDrag", a) && Base::BeginDrag(a, b); }
    bool CanStartLasso(const KxPoint& a) override { return GoOn("CanStartLasso") && Base::CanStartLasso(a); }
    void UpdateCurrentCellFromCursor() override
    {
        if (GoOn("UpdateCurrentCellFromCursor"))
            Base::UpdateCurrentCellFromCursor();
    }
    bool GetColumnSortState(int a, int* b, bool* c) override
    {
        return GoOn("GetColumnSortState") && Base::GetColumnSortState(a, b, c);
    }
    bool IsColumnSizable(int a) override { return GoOn("IsColumnSizable") && Base::IsColumnSizable(a); }
    void OnColumnMoved(int a, int b) override
    {
        if (GoOn("OnColumnMoved"))
            Base::OnColumnMoved(a, b);
    }
    void OnColumnClick(int a) override
    {
        if (GoOn("OnColumnClick"))
            Base::OnColumnClick(a);
    }
    void OnColumnRightClick(int a) override
    {
        if (GoOn("OnColumnRightClick"))
            Base::OnColumnRightClick(a);
    }
    bool HasColumns() override { return GoOn("HasColumns") && Base::HasColumns(); }
    bool OnColumnsSized() override { return GoOn("OnColumnsSized") && Base::OnColumnsSized(); }
    bool CanSizeColumn(int a) override { return GoOn("CanSizeColumn") && Base::CanSizeColumn(a); }
    int MeasureCell(int a, Item* b, IKxFont* c) override
    {
        // The row is the second parameter here, not the first. The column number is not passed to
        // the handler, so it cannot refuse single columns.
        return GoOn("MeasureCell", b) ? Base::MeasureCell(a, b, c) : 0;
    }
    int GetFixedColumnWidth(int a) override { return GoOn("GetFixedColumnWidth") ? Base::GetFixedColumnWidth(a) : 0; }
    int GetColumnExtraWidth(int a) override { return GoOn("GetColumnExtraWidth") ? Base::GetColumnExtraWidth(a) : 0; }
    bool IsColumnWidthLocked(int a) override { return GoOn("IsColumnWidthLocked") && Base::IsColumnWidthLocked(a); }
    bool UsePercentileWidth() override { return GoOn("UsePercentileWidth") && Base::UsePercentileWidth(); }
    int GetMeasureSampleRows() override { return GoOn("GetMeasureSampleRows") ? Base::GetMeasureSampleRows() : 0; }
    int GetCellMeasureWeight() override { return GoOn("GetCellMeasureWeight") ? Base::GetCellMeasureWeight() : 0; }
    int GetAutoSizeMode() override { return GoOn("GetAutoSizeMode") ? Base::GetAutoSizeMode() : 0; }
    void CustomizeCell(CCell& a) override
    {
        // The cell is changed in place, so a refusal leaves it as it was prepared by the caller.
        if (GoOn("CustomizeCell"))
            Base::CustomizeCell(a);
    }
    bool DrawEmptyList(CGDIBuffer* a, const KxPoint& b, const KxPoint& c) override
    {
        return GoOn("DrawEmptyList") && Base::DrawEmptyList(a, b, c);
    }
    void GetVirtualItemText(int a, int b, KxString& c, Item* d) override
    {
        // The row comes last in this signature and is the one the handler sees. The text keeps its
        // old contents after a refusal.
        if (GoOn("GetVirtualItemText", d))
            Base::GetVirtualItemText(a, b, c, d);
    }
    void GetVirtualItemImage(int a, int& b) override
    {
        if (GoOn("GetVirtualItemImage"))
            Base::GetVirtualItemImage(a, b);
    }
};
