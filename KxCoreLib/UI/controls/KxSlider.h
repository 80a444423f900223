/*
 * Gives a slider its window side: input handlers, focus, size and drawing are declared here, while
 * range, step and drag state are kept in the KxSliderModel it holds. The small accessors read or
 * write that model directly, so they show a change in it at once. The orientation is worked out
 * from m_nKind at each call.
 */
#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/controls/KxSliderModel.h"

// A thumb on a channel, moved by pointer, wheel and arrow keys.
class KxSlider : public KxControlWnd
{
public:
    enum Kind : unsigned
    {
        HORIZONTAL,
        HORIZONTAL_REVERSED,
        VERTICAL,
        VERTICAL_REVERSED,   // the minimum lies at the bottom
    };

    explicit KxSlider(unsigned nKind);
    ~KxSlider() override;

    double GetValue() const;
    void SetValue(bool bToDragValue, double fValue);
    bool SetRange(double fMinimum, double fMaximum);
    bool SetRangeAndValue(bool bRedraw, double fMinimum, double fMaximum, double fValue);
    // Reads 0, as GetMax does, after an empty range has been set, because the model stores 0 and 0
    // in its place.
    double GetMin() const { return m_model.m_fMinimum; }
    double GetMax() const { return m_model.m_fMaximum; }
    bool IsDragging() const { return m_model.IsDragging(); }
    void SetStepSize(double fStep) { m_model.m_fStep = fStep; }
    void Step(double fCount);
    void StepValue(bool bCommit, double fDelta);
    void SetSkin(const KxString& section1, const KxString& item1, const KxString& section2, const KxString& item2,
                 const KxString& section3, const KxString& item3);
    void SetThumbVisible(bool bVisible);

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnSize(CLayoutHelper* pLayout) override;
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseLeave() override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    void OnLDoubleClick(const KxPoint& point) override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    void OnSetFocus(const KxWndPtr& previous) override;
    void OnKillFocus(const KxWndPtr& next) override;
    const char* GetClassName() override { return "KxSlider"; }
    bool IsKindOf(const char* pClassName) override;
    void OnInitialize() override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;
    virtual void OnValueChanged(bool bNotify);

    bool m_bFocusOnClick = true;
    bool m_bDrawingSuppressed = false;

protected:
    unsigned m_nKind;
    KxSliderModel m_model;

private:
    // Overlaps with IsReversed: VERTICAL_REVERSED answers true to both and HORIZONTAL to neither.
    // A number outside Kind counts as horizontal and not reversed.
    bool IsVertical() const { return m_nKind == VERTICAL || m_nKind == VERTICAL_REVERSED; }
    bool IsReversed() const { return m_nKind == HORIZONTAL_REVERSED || m_nKind == VERTICAL_REVERSED; }
    void Redraw();
    void NotifyCommitted();

    // The start of -1 lies outside the model's default range of 0 to 100, so no value clamped to
    // that range equals it.
    double m_fLastValue = -1;   // that OnValueChanged saw
    bool m_bFocused = false;
    bool m_bThumbVisible = true;
};
