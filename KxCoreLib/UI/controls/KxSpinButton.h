#pragma once

#include "KxCoreLib/UI/controls/KxButtonBase.h"

// An arrow that clicks again and again while it is held.
class KxSpinButton : public KxButtonBase
{
public:
    enum Direction : int
    {
        UP,
        DOWN,
    };

    explicit KxSpinButton(int nDirection);
    ~KxSpinButton() override;

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    const char* GetClassName() override { return "KxSpinButton"; }
    bool IsKindOf(const char* pClassName) override;
    void OnAutoRepeat() override;

private:
    int m_nDirection;
};
