#pragma once

#include "KxCoreLib/UI/controls/IUniversalEditNotification.h"
#include "KxCoreLib/UI/report/KxInPlaceFindReportCtrl.h"
#include "KxCoreLib/system/KxTimer.h"

class CUniversalEditCtrl;

// A report control whose cells can be edited where they stand. An editor works on one column of one or more rows, and
// its value goes to all of them. Editing is off until an owner allows it.
class KxInPlaceEditReportCtrl : public KxInPlaceFindReportCtrl, public IUniversalEditNotification
{
public:
    // (KxInPlaceEditReportCtrl.cpp)
    KxInPlaceEditReportCtrl();
    ~KxInPlaceEditReportCtrl() override;
    int64_t OnTimer(uint32_t nId) override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    void OnClick(const KxPoint& point, int nButton, int nCount) override;
    void OnLDoubleClick(const KxPoint& point) override;
    void OnUninitialize() override;
    void SetDataFlags(uint32_t nFlags) override;
    bool OnEndLayout() override;                               // the editor follows its cell
    bool ProcessKey(uint32_t nKey, bool bFromChar) override;   // F2 edits the selected row
    void OnFocusLeft() override;
    bool ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point) override;
    bool OnContextMenuRequest() override;
    bool HasActiveEditor(bool bIncludeEnding) override;

    // 302. Columns count from 0; a position is a place in the displayed order.
    bool OnDeletingAll() override;   // ends an open editor and keeps its value
    virtual int GetColumnPosition(int nColumn);
    virtual int GetColumnAtPosition(int nPosition);
    virtual int GetColumnCount();
    bool OnEditNotification(CUniversalEditCtrl* pEditor, int nCode, int nParameter) override;
    virtual bool CanEditCell(const KxPointerArray<KxReportCtrlItem>& items, int nColumn);
    virtual bool AcceptUnchangedValue(const KxString& value);
    virtual KxString GetEditValue(KxReportCtrlItem* pItem, int nColumn);

    // 310
    virtual KxRect GetEditRect(const KxPointerArray<KxReportCtrlItem>& items, int nColumn);   // in content coordinates
    virtual CUniversalEditCtrl* CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn);
    virtual bool MoveEdit(uint32_t nKey);
    virtual bool ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int nColumn, const KxString& value);

    enum EndReason
    {
        END_NONE = 0,
        END_CANCELLED = 1,
        END_CONFIRMED = 2
    };

    // Column -1 is the one last clicked.
    bool BeginEdit(const KxPointerArray<KxReportCtrlItem>& items, int nColumn, bool bTestOnly);
    bool BeginEditItem(KxReportCtrlItem* pItem, int nColumn, bool bTestOnly);   // null: the selected rows
    void EndEdit(int nReason);
    bool EndEditIfActive() { return OnDeletingAll(); }
    bool CanEditAt(KxReportCtrlItem* pItem, int nColumn);
    void RememberClick(KxPoint point, bool bClientCoordinates);

    bool m_bEditingEnabled = false;
    bool m_bEditOnSecondClick = true;   // a slow one; and on F2
    bool m_bKeyNavigation = true;       // keys move the editor from cell to cell
    bool m_bClickTogglesCheck = false;

protected:
    KxReportCtrlItem* m_pEditItem = nullptr;   // of the last click, or the first one edited
    int m_nEditColumn = -1;
    int m_nClickColumn = 0;

private:
    enum TimerId : uint32_t
    {
        TIMER_EDIT = 3001
    };

    bool IsSlowSecondClick(const KxPoint& point);
    bool BeginUserEdit(KxReportCtrlItem* pItem);
    void MoveEditToRow(KxReportCtrlItem* pRow);
    void MoveEditToCell(int nStep);
    bool OpenEditor(KxPointerArray<KxReportCtrlItem>& items, int nColumn);
    void RemoveEditor();
    KxRect PlaceEditor(bool bScroll);
    bool IsEditedRowShown();

    KxTypedWndPtr<CUniversalEditCtrl> m_editor;
    bool m_bEnding = false;
    bool m_bOpening = false;
    KxPointerArray<KxReportCtrlItem> m_editItems;
    KxString m_startValue;
    KxPoint m_lastClick{};   // the last completed one
    KxTimer m_sinceLastClick;
};
