#pragma once

#include "KxCoreLib/UI/report/KxInPlaceEditReportCtrl.h"

// A report control in which rows can be selected with a rubber band and dragged.
class KxReportCtrlEx : public KxInPlaceEditReportCtrl
{
public:
    // (KxReportCtrlEx.cpp)
    KxReportCtrlEx();
    ~KxReportCtrlEx() override;
    int64_t OnTimer(uint32_t nId) override;
    void OnMouseOver(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnRButtonDown(const KxPoint& point) override;
    int64_t OnRButtonUp(const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;
    int64_t OnEvent76(IKxImage** ppImage) override;   // the drag image
    bool DrawOverlay(CGDIBuffer* pBuffer, const KxRect& view, const KxRect& clip) override;
    bool IsLassoActive() override;

    // 314
    bool ItemMatchesText(const KxString& text, KxReportCtrlItem* pItem) override;   // in the current column
    virtual bool BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& point);
    virtual bool CanStartLasso(const KxPoint& point);
    virtual void UpdateCurrentCellFromCursor();

    bool EndLasso();
    bool CancelLasso();   // false when there was none

    bool m_bLassoEnabled = false;
    bool m_bLeftButtonLasso = false;   // the left button may start one too

private:
    enum TimerId : uint32_t
    {
        TIMER_LASSO = 3000,
        TIMER_DRAG = 3005
    };

    void StartLasso();
    void UpdateLasso(const KxPoint& point);
    void SelectLasso();
    void CollectDragItems();
    bool CancelDrag();
    void MoveBack();
    KxPoint ToContent(const KxPoint& client);

    KxPointerArray<KxReportCtrlItem> m_arrDragItems;
    int m_nDragStart = -1;      // where the row was that is being moved in the list
    KxPoint m_ptLassoStart{};   // corners in content coordinates
    KxPoint m_ptLassoEnd{};
    bool m_bLassoActive = false;
    bool m_bLassoToggle = false;   // instead of replacing the selection
};
