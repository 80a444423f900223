/*
 * Declares a window that draws a single text, which others set through m_text and OnDraw reads at
 * each drawing.
 */
#pragma once

#include "KxCoreLib/UI/KxDrawWnd.h"

// Shows what an input method is composing.
class KxIMECompositionWnd : public KxDrawWnd
{
public:
    ~KxIMECompositionWnd() override;

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    const char* GetClassName() override { return "KxIMECompositionWnd"; }
    bool IsKindOf(const char* pClassName) override;

    KxString m_text;
};
