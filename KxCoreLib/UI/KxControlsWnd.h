#pragma once

#include "KxCoreLib/UI/KxDrawWnd.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"

// A top-level window that paints a background and its controls: the base of popups and dialogs.
class KxControlsWnd : public KxDrawWnd
{
public:
    KxControlsWnd();
    ~KxControlsWnd() override;

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    const char* GetClassName() override { return "KxControlsWnd"; }
    bool IsKindOf(const char* pClassName) override;

    bool Create(const KxWndPtr& parent, const KxString& title, const KxString& className, uint32_t nStyle,
                KxPoint position, KxSize size);

protected:
    KxBackgroundDescriptor m_background;   // the parent's, unless a derived class changes it
};
