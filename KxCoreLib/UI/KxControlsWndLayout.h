#pragma once

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxCompositeWnd.h"

// These build a form from top to bottom while they live on the stack: their ends measure and place, so they end in the
// order of the form.

// A form of fixed width. Its end adds the height that was used to the window's preferred size.
class KxControlsWndFixedSizeLayout : public CLayoutHelper
{
public:
    KxControlsWndFixedSizeLayout(KxLayoutWnd* pWindow, int nWidth, bool bBare);
    ~KxControlsWndFixedSizeLayout() override;
    KxControlsWndFixedSizeLayout(const KxControlsWndFixedSizeLayout&) = delete;
    KxControlsWndFixedSizeLayout& operator=(const KxControlsWndFixedSizeLayout&) = delete;

private:
    KxLayoutWnd* m_pWindow;
};

// Controls inside a group box, which the end fits around them.
class KxControlsWndGroupboxLayout
{
public:
    KxControlsWndGroupboxLayout(KxLayoutWnd* pWindow, CLayoutHelper* pLayout,
                                const KxTypedWndPtr<KxGroupBox>& groupBox);
    virtual ~KxControlsWndGroupboxLayout();
    KxControlsWndGroupboxLayout(const KxControlsWndGroupboxLayout&) = delete;
    KxControlsWndGroupboxLayout& operator=(const KxControlsWndGroupboxLayout&) = delete;

private:
    CLayoutHelper* m_pLayout;
    KxTypedWndPtr<KxGroupBox> m_groupBox;
    KxRect m_saved;   // what remained before
};

// An indented section under a bold label or a control of the caller's. A negative indent is the standard one.
class KxControlsWndSection
{
public:
    KxControlsWndSection(KxCompositeWnd* pWindow, CLayoutHelper* pLayout, const KxString& text, int nIndent);
    KxControlsWndSection(KxCompositeWnd* pWindow, CLayoutHelper* pLayout, const KxWndPtr& control, int nIndent);
    ~KxControlsWndSection();
    KxControlsWndSection(const KxControlsWndSection&) = delete;
    KxControlsWndSection& operator=(const KxControlsWndSection&) = delete;

private:
    CLayoutHelper* m_pLayout;
    int m_nIndent;
};
