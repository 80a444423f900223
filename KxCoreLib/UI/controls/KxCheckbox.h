#pragma once

#include "KxCoreLib/UI/controls/KxButtonBase.h"

// A check box with its caption at the right.
class KxCheckbox : public KxButtonBase
{
public:
    enum Check : int
    {
        UNCHECKED,
        CHECKED,
        INDETERMINATE,
    };

    KxCheckbox();
    ~KxCheckbox() override;

    void SetCheck(int nCheck);   // notifies like a click

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    const char* GetClassName() override { return "KxCheckbox"; }
    bool IsKindOf(const char* pClassName) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool HitTestClient(const KxPoint& point, uint32_t nFlags) override;
    void Click() override;

    int m_nCheck = UNCHECKED;   // for reading

private:
    KxRect m_hitRect{};   // box and caption, as drawn last
};
