#pragma once

#include "KxCoreLib/UI/controls/KxScrollbarHelper.h"
#include "KxCoreLib/UI/popups/IMiddleScrollOwner.h"
#include "KxCoreLib/UI/report/KxReportCtrlDraw.h"
#include "KxCoreLib/system/KxTimer.h"

// A list or tree that the user drives with keys, buttons and wheel. Tells its owner NOTIFY_SELECTION_CHANGED,
// NOTIFY_ITEM_ACTIVATED, NOTIFY_CHECK_CHANGED and NOTIFY_FOCUS_LOST. What the rows report comes back as hooks here;
// any of them, and any notification, may delete rows or the control.
class KxReportCtrl : public KxReportCtrlDraw, public IMiddleScrollOwner
{
public:
    // Window (KxReportCtrl.cpp)
    KxReportCtrl();
    ~KxReportCtrl() override;
    static void operator delete(KxReportCtrl* pCtrl, std::destroying_delete_t tag);
    int64_t OnShowWindow(bool bShown, int nStatus) override;
    int64_t OnTimer(uint32_t nId) override;
    void OnSize(CLayoutHelper* pLayout) override;
    const char* GetClassName() override { return "KxReportCtrl"; }
    bool IsKindOf(const char* pClassName) override;
    void OnInitialize() override;
    void OnUninitialize() override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnMouseHWheel(int16_t nDelta, const KxPoint& point) override;
    int OnGetCursor(const KxPoint& point) override;
    IKxFont* OnEvent65() override;   // the font
    int64_t OnAppMessage(uint64_t wParam, uint64_t lParam) override;
    void OnEvent80(int nDelta) override;   // scroll by
    bool IsScrollable() override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;

    // Input (KxReportCtrlInput.cpp)
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseLeave() override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnMButtonDown(const KxPoint& point) override;
    int64_t OnMButtonUp(const KxPoint& point) override;
    int64_t OnRButtonDown(const KxPoint& point) override;
    int64_t OnRButtonUp(const KxPoint& point) override;
    void OnClickBegin(const KxPoint& point, int nButton) override;
    void OnClickCancel() override;
    void OnClick(const KxPoint& point, int nButton, int nCount) override;
    void OnLClick(const KxPoint& point) override;
    void OnLDoubleClick(const KxPoint& point) override;
    void OnMClick(const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags) override;
    bool OnContextMenu(const KxWndPtr& source, const KxPoint& screen) override;
    void OnSetFocus(const KxWndPtr& previous) override;
    void OnKillFocus(const KxWndPtr& next) override;
    bool IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime) override;

    // 250. Operations, and hooks of derived controls (KxReportCtrl.cpp)
    using KxControlWnd::Create;
    virtual bool Create(const KxWndPtr& parent, const KxRect& rect);   // an empty rectangle is set later
    virtual bool RefreshContents();   // fills the control anew and keeps what the user sees
    virtual bool WantsSpaceKey();
    virtual bool ProcessKey(uint32_t nKey, bool bFromChar);   // (KxReportCtrlInput.cpp)
    virtual KxPoint GetItemScreenPoint(KxReportCtrlItem* pItem);
    void Scroll(int nX, int nY) override;
    virtual void OnVScrollbarChanged();
    virtual void OnHScrollbarChanged();
    virtual void OnFocusLeft();
    virtual bool OnReportCommand(int nId, int64_t nParameter);

    // 260
    virtual bool SaveViewState(bool bDeleteItems);
    virtual bool FillItems();
    virtual bool RestoreViewState();
    virtual bool OnViewDataRestored();
    virtual bool ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point);   // (KxReportCtrlInput.cpp)
    virtual bool OnItemMiddleClick(KxReportCtrlItem* pItem, const KxPoint& point);
    virtual bool OnItemActivate(KxReportCtrlItem* pItem, const KxPoint& point, bool bFromKeyboard);
    virtual bool OnContextMenuRequest();   // true: handled, no menu
    virtual bool HasFocusForDrawing();
    virtual bool OnBeforeContextMenu(const KxPoint* pPoint);   // true: handled; without a point a tooltip asks

    // 270
    virtual bool HasActiveEditor(bool bIncludeEnding);
    virtual bool IsLassoActive();
    virtual bool CanShowContextMenu(KxReportCtrlItem* pItem);
    virtual bool CanShowEmptyContextMenu();
    virtual bool OnItemHover(KxReportCtrlItem* pItem, int nCode, const KxPoint& point);   // true: paint it as hot
    virtual bool IsExpandPress(KxReportCtrlItem* pItem);
    virtual bool OpensMenuOnClick(KxReportCtrlItem* pItem);
    virtual bool CanSelectOnFocus();
    virtual void OnZoomWheel(int nDelta);
    bool GetScrollbarThickness(int* pVertWidth, int* pHorzHeight) override;

    // 280. What rows and layout ask of their window
    bool IsVScrollbarNeeded(const KxRect& view) override;
    bool IsHScrollbarNeeded(const KxRect& view) override;
    bool UpdateScrollbars() override;
    bool PlaceScrollbars(const KxRect& vert, const KxRect& horz, const KxRect& stump) override;
    bool CanScrollX() override;
    bool CanScrollY() override;
    KxWnd* GetWindow() override;
    bool DrawItem(const KxReportCtrlDrawInfo& info, KxReportCtrlItem* pItem, CGDIBuffer* pBuffer) override;
    bool OnUpdate() override;
    bool OnFocusItemGone() override;
    bool UpdateNow() override;

    // 290
    bool OnSelectionChanged() override;
    bool ChecksSelect() override;
    void OnCheckChanged(KxReportCtrlItem* pItem) override;
    bool OnItemDeleted(KxReportCtrlItem* pItem) override;

    using KxReportCtrlDraw::AddItem;
    KxReportCtrlItem* AddItem(const KxString& text, KxReportCtrlItem* pParent, int nImage, uint64_t nData,
                              intptr_t nPosition);
    bool ScrollByWheel(int16_t nDelta, bool bHorizontal);   // whether there was a bar to scroll
    KxReportCtrlItem* GetPressItem() const { return m_pPressItem; }
    void SetPressItem(KxReportCtrlItem* pItem) { m_pPressItem = pItem; }
    int GetPressCode() const { return m_nPressCode; }
    void SetPressCode(int nCode) { m_nPressCode = nCode; }
    KxReportCtrlItem* GetContextItem(bool bUseFocus, bool bSelect);
    // What a menu works on: the selection, or with bFocusAlone the focus item when it stands outside.
    bool CollectMenuItems(KxPointerArray<KxReportCtrlItem>& items, bool bFocusAlone);
    bool ResetItemChildren(KxReportCtrlItem* pItem, bool bSelect);

    bool m_bIndentLeaves = false;        // rows without children keep the room of the expand button
    bool m_bReserveImageSpace = false;   // rows without an image keep its room
    bool m_bTopLevelButtons = true;
    bool m_bClickEmptyClears = false;   // a click on empty space clears the selection
    bool m_bAlwaysScrollable = false;
    int m_nMiddleClickMode = 0;   // 1: selects; any but 0 turns scrolling by the middle button off

protected:
    bool IsTyping() const { return m_nTypeAheadAge != -1; }   // what to find, so that a space is a letter

    bool m_bWheelDisabled = false;
    KxPoint m_ptPress{};                        // where the click began
    KxReportCtrlItem* m_pPressItem = nullptr;   // under the pointer then
    KxRect m_rcPress{};                         // where it was
    int m_nPressCode = -1;                      // the part or column there
    bool m_bPressItemWasSelected = false;
    bool m_bMouseDown = false;
    bool m_bMenuOpen = false;   // a context menu of this control
    int m_nMenuItemIndex = -1;

private:
    enum TimerId : uint32_t
    {
        TIMER_CONTEXT_MENU = 3003,
        TIMER_TYPE_AHEAD = 3004
    };

    bool IsBarInUse(const KxTypedWndPtr<KxScrollbar>& bar);   // (KxReportCtrl.cpp)

    // Steps of the input (KxReportCtrlInput.cpp)
    void OnPress();
    void EndPress();
    bool PressPart(const KxPoint& point);
    KxReportCtrlItem* ShowSelectedItem();
    bool MoveByKey(uint32_t nKey);
    KxReportCtrlItem* GetKeyTarget(KxReportCtrlItem* pStart, uint32_t nKey);
    void FoldByKey(KxReportCtrlItem* pStart, uint32_t nKey);
    void Fold(KxReportCtrlItem* pItem, int nMode);
    void GoTo(KxReportCtrlItem* pTarget);
    void SelectWithoutOpening(KxReportCtrlItem* pItem, bool bRange);
    bool TypeAhead(wchar_t ch);
    void AgeTypeAhead();
    void PostContextMenu(KxPoint screen);   // (-1, -1): at the selected row
    void RunContextMenu();

protected:
    KxScrollbarHelper m_scrollbars;

private:
    bool m_bViewStateSaved = false;
    KxStringArray m_arrViewState;
    int m_nTypeAheadAge = -1;   // milliseconds since the last character; -1: nothing typed
    KxString m_strTypeAhead;
    KxReportCtrlItem* m_pHoverItem = nullptr;   // below the pointer
    bool m_bHoverHot = false;
    KxPoint m_ptMenu{};   // where the menu opens, in client coordinates
    KxTimer m_timerMenuClosed;
};
