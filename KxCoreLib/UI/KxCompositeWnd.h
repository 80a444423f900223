#pragma once

#include "KxCoreLib/UI/KxLayoutWnd.h"

class CGDIBuffer;
class IKxImage;
class IListManageOwner;
class KxButton;
class KxCheckbox;
class KxComboBox;
class KxEditCtrl;
class KxFilenameWnd;
class KxGroupBox;
class KxImageStatic;
class KxListManageWnd;
class KxListReportCtrl;
class KxOptionsReportCtrl;
class KxProgressCtrl;
class KxRadio;
class KxRadioArray;
class KxSlider;
class KxSpinButton;
class KxStatic;
class KxTabCtrl;

// Window references one by one: each is registered with its window and must not move.
template <class T>
class KxTypedWndPtrArray : public KxOwnedPtrArray<KxTypedWndPtr<T>>
{
};

// A window with child controls: draws them, hands them the pointer and the keys, runs their timers and places their
// labels. Any handler of a child may delete the child or the composite itself.
class KxCompositeWnd : public KxLayoutWnd
{
public:
    // One child control.
    struct CControl
    {
        KxWndPtr m_window;
        int m_nTabIndex = 0;
        int m_nSavedMoveCount = -1;   // before a layout; -1: not taken
        bool m_bWasHidden = false;    // before a layout
        bool m_bOwned = false;        // destroyed and deleted with its record
    };

    bool PreTranslateMessage(KxNativeEvent* pEvent) override;
    int64_t OnTimer(uint32_t nId) override;
    void UpdateHoverFromPoint(const KxPoint& point) override;
    void OnEvent16() override;
    void OnSize(CLayoutHelper* pLayout) override;
    void OnEvent18() override;
    int64_t OnMouseMove(const KxPoint& point) override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnMButtonDown(const KxPoint& point) override;
    int64_t OnMButtonUp(const KxPoint& point) override;
    int64_t OnRButtonDown(const KxPoint& point) override;
    int64_t OnRButtonUp(const KxPoint& point) override;
    int64_t OnXButtonDown(const KxPoint& point, int nButton) override;
    int64_t OnXButtonUp(const KxPoint& point, int nButton) override;
    void OnClickBegin(const KxPoint& point, int nButton) override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnMouseHWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags) override;
    bool OnContextMenu(const KxWndPtr& source, const KxPoint& screen) override;
    int OnGetCursor(const KxPoint& point) override;
    bool OnFocusCommand1(uint64_t nFirst, uint64_t nSecond) override;
    bool OnFocusCommand2(uint64_t nFirst, uint64_t nSecond) override;
    bool OnFocusCommand3(uint64_t nFirst, uint64_t nSecond) override;
    bool OnFocusCommand4(uint64_t nFirst, uint64_t nSecond) override;
    bool OnFocusCommand5(uint64_t nFirst, uint64_t nSecond) override;
    bool OnFocusCommand6(uint64_t nFirst, uint64_t nSecond) override;
    bool OnFocusCommand7(uint64_t nFirst, uint64_t nSecond) override;
    const char* GetClassName() override { return "KxCompositeWnd"; }
    bool IsKindOf(const char* pClassName) override;
    void OnInitialize() override;
    void OnUninitialize() override;
    bool IsLayoutPending() override;
    bool IsParentOf(const KxWndPtr& window) override;
    bool AddControl(const KxWndPtr& control, bool bOwned) override;
    bool ReparentControl(const KxWndPtr& control, KxWnd* pNewParent) override;
    KxWnd* GetCaptureControl() override { return m_captureControl.Get(); }
    void SetCaptureControl(KxWnd* pControl) override;
    bool SetControlTimer(KxWnd* pControl, uint32_t nId, uint32_t nMilliseconds) override;
    bool KillControlTimer(KxWnd* pControl, uint32_t nId) override;
    void OnControlParentChanged(KxWnd* pControl, const KxWndPtr& newParent) override;
    int GetControlHeight(const KxWndPtr& control, int nWidth) override;
    int GetControlWidth(const KxWndPtr& control) override;
    void PlaceAttachedLabels(const KxWndPtr& control, CLayoutHelper* pLayout) override;
    virtual void DrawControls(CGDIBuffer* pBuffer, const KxRect& updateRect, KxPoint point);
    virtual int64_t ForwardMouseWheel(int16_t nDelta, KxPoint point);

    // Child controls, in the order in which they are drawn.
    int GetControlCount() const { return m_controls.GetCount(); }
    KxWndPtr GetControl(int nIndex) const;
    bool IsValidControl(int nIndex) const { return GetControl(nIndex).IsValid(); }
    int FindControl(const KxWndPtr& control) const;   // -1 when it is no child
    bool HasControl(const KxWndPtr& control) const { return FindControl(control) >= 0; }
    bool RemoveControl(int nIndex, bool bDestroy);
    bool RemoveControl(const KxWndPtr& control, bool bDestroy);
    bool RemoveAndReleaseControl(KxWndPtr& control, bool bDestroy);   // the pointer ends up empty in any case
    void RemoveAllControls();
    void RaiseControl(const KxWndPtr& control);   // above its neighbours; its place in the tab order stays
    // The control that holds the capture, or the topmost one under the point. bDescend looks inside it.
    KxWnd* ControlFromPoint(KxPoint point, int nHitFlags, bool bUseCapture = true, bool bDescend = false);
    KxWnd* InnermostControlFromPoint(KxPoint point, int nHitFlags)   // whoever holds the capture
    {
        return ControlFromPoint(point, nHitFlags, false, true);
    }
    KxWndPtr GetFocusWindow();
    void HideAllControls();
    void EnableControls(bool bEnable, bool bSkipActive);
    static void ResetParentTree(KxWnd* pWindow);

    // The order in which Tab visits the controls.
    void GetTabOrder(KxPointerArray<CControl>& order) const;
    void SetTabOrderFromScreenPosition();
    void MoveInTabOrder(const KxWndPtr& control, const KxWndPtr& after);   // to the front when that is no control here
    void GetTabStops(KxTypedWndPtrArray<KxWnd>& stops);
    bool NavigateTabOrder(uint32_t nKey, bool bShift);   // whether it moved the focus
    void LeaveFocus();   // to the nearest control that is not in this window, or else to the parent

    // Labels that belong to a control and are placed, enabled and removed with it. The style is a place, and for
    // CreateAttachedLabel also a font, and whether the text stands at the top of its place instead of the middle.
    enum LabelStyle : uint32_t
    {
        LABEL_LEFT = 0,   // as wide as the widest of its column: make all of them before you place the first control
        LABEL_LEFT_NEW_COLUMN = 1,
        LABEL_ABOVE = 2,
        LABEL_LEFT_ALONE = 3,
        LABEL_RIGHT = 4,
        LABEL_PLACE_MASK = 0xF,

        LABEL_BOLD = 0x100,
        LABEL_BOLD_SEPARATOR = 0x200,
        LABEL_SMALL = 0x300,
        LABEL_FONT_MASK = 0xF00,

        LABEL_AT_TOP = 0x10000
    };
    bool AttachLabel(const KxWndPtr& control, const KxWndPtr& label, uint32_t nStyle);
    bool DetachLabel(const KxWndPtr& control, int nIndex);
    void RemoveAttachedLabels(const KxWndPtr& control);
    KxWndPtr GetAttachedLabel(const KxWndPtr& control, int nIndex) const;
    int GetAttachedLabelWidth(const KxWndPtr& control, int nIndex) const;
    bool SetAttachedLabelText(const KxWndPtr& control, int nIndex, const KxString& text);
    void EnableAttachedLabels(const KxWndPtr& control, bool bEnable);
    bool PositionAttachedLabels();

    // Makes a control of the class in this window, which owns it from now on. The arguments are what its Create takes
    // after the parent.
    template <class T, class... ARGS>
    KxTypedWndPtr<T> AddNew(const ARGS&... arguments)
    {
        return AddNew(new T, arguments...);
    }
    template <class T, class... ARGS>
    KxTypedWndPtr<T> AddNew(T* pControl, const ARGS&... arguments)
    {
        const KxTypedWndPtr<T> control = pControl;
        pControl->Create(this, arguments...);
        AddControl(control, true);
        return control;
    }

    // The controls that there are.
    KxTypedWndPtr<KxButton> CreateButton(const KxString& text);
    KxTypedWndPtr<KxButton> CreateButtonEx(const KxString& skinSection, const KxString& skinItem, const KxString& text);
    KxTypedWndPtr<KxRadio> CreateRadio(KxRadioArray* pGroup, const KxString& text, int nCheck);
    KxTypedWndPtr<KxSpinButton> CreateSpinButton(int nDirection);
    KxTypedWndPtr<KxCheckbox> CreateCheckbox(const KxString& text, int nCheck);
    KxTypedWndPtr<KxGroupBox> CreateGroupBox(const KxString& caption);
    KxTypedWndPtr<KxComboBox> CreateComboBox(bool bDropDownList);
    KxTypedWndPtr<KxComboBox> CreateListComboBox();
    KxTypedWndPtr<KxSlider> CreateSlider(int nMinimum, int nMaximum, int nValue, bool bVertical);
    KxTypedWndPtr<KxFilenameWnd> CreateFilenameWnd(const KxString& path, int nMode, const KxString& filter);
    KxTypedWndPtr<KxStatic> CreateStatic(const KxString& text);
    KxTypedWndPtr<KxStatic> CreateStaticEx(const KxString& text, bool bCentered, bool bFramed, bool bSeparator);
    KxTypedWndPtr<KxStatic> CreateBlankStatic();
    KxTypedWndPtr<KxStatic> CreateBoldStatic(const KxString& text, bool bSeparator);
    KxTypedWndPtr<KxStatic> CreateSmallStatic(const KxString& text);
    KxTypedWndPtr<KxStatic> CreateLinkStatic(const KxString& text, const KxString& link);
    KxTypedWndPtr<KxStatic> CreateClickableStatic(const KxString& text);
    KxTypedWndPtr<KxStatic> CreateClickableStaticEx(const KxString& text);
    KxTypedWndPtr<KxImageStatic> CreateImageStatic(IKxImage* pImage, bool bOwned, uint32_t nBackground);
    KxTypedWndPtr<KxImageStatic> CreateImageStaticFromFile(const KxString& fileName);
    KxTypedWndPtr<KxImageStatic> CreateImageStaticByName(const KxString& name, bool bTrySkinArt);
    KxTypedWndPtr<KxImageStatic> CreateSkinImageStatic(const KxString& skinSection, const KxString& skinItem);
    KxTypedWndPtr<KxEditCtrl> CreateEditCtrl(const KxString& text);
    KxTypedWndPtr<KxProgressCtrl> CreateProgressCtrl(int nPosition, int nMinimum, int nMaximum);
    KxTypedWndPtr<KxTabCtrl> CreateTabCtrl(int nStyle, int nFontPercent = 100, int nFontWeight = 100);
    KxTypedWndPtr<KxOptionsReportCtrl> CreateOptionsReportCtrl();
    // With one column that has no heading; a table begins with AddNew<KxListReportCtrl>() and AddColumn.
    KxTypedWndPtr<KxListReportCtrl> CreateListReportCtrl();
    void CreateListManageWnd(KxTypedWndPtr<KxListManageWnd>& list, IListManageOwner* pOwner);
    bool CreateAttachedLabel(const KxWndPtr& control, const KxString& text, uint32_t nStyle);

protected:
    bool m_bTabNavigation = true;   // Tab moves the focus among the controls
    bool m_bHideUnplaced = false;   // a layout hides the controls that it did not place
    bool m_bOwnClick = false;       // a click on a control is a click on this window too

private:
    struct KxControlAttachedLabelInfo
    {
        KxWndPtr m_control;
        KxWndPtr m_label;   // a child like any other
        int m_nPlace = 0;
        int m_nGroupWidth = -1;   // the width of the label's column; -1 until computed

        bool IsInColumn() const { return m_nPlace == LABEL_LEFT || m_nPlace == LABEL_LEFT_NEW_COLUMN; }
    };
    struct CControlTimer
    {
        KxWndPtr m_control;
        uint32_t m_nTimerId = 0;     // of this window, 6000 to 6999
        uint32_t m_nControlId = 0;   // the number that the control gave
        uint32_t m_nElapse = 0;      // milliseconds
    };

    KxPoint GetPointerIn(KxWnd* pControl, const KxPoint& point) const;
    void FocusWhatAppeared();
    int FindLabel(const KxWndPtr& control, int nIndex) const;   // in m_labels, -1 for none
    int GetLabelExtent(KxControlAttachedLabelInfo& label);
    void PlaceLabelLeft(const KxControlAttachedLabelInfo& label, CLayoutHelper& layout);
    int FindTimer(const KxWnd* pControl, uint32_t nControlId) const;   // in m_timers, -1 for none
    int FindTimer(uint32_t nTimerId) const;
    void KillControlTimers(const KxWnd* pControl);

    KxOwnedPtrArray<CControl> m_controls;
    KxWndPtr m_captureControl;
    KxOwnedPtrArray<KxControlAttachedLabelInfo> m_labels;   // those of one control in the order they were attached
    KxOwnedPtrArray<CControlTimer> m_timers;
};
