/*
 * Helpers that build a form from top to bottom and do their final work in destructors. The
 * fixed-width one adds the height it used to the window's preferred size; the other two indent a
 * layout of the caller's and take the indent back at their end. They keep a bare pointer to that
 * layout, so they must end before it does, the inner one first.
 */
#include "KxCoreLib/UI/KxControlsWndLayout.h"

#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"

#include <algorithm>

KxControlsWndFixedSizeLayout::KxControlsWndFixedSizeLayout(KxLayoutWnd* pWindow, int nWidth, bool bBare)
    : CLayoutHelper(pWindow->CreateLayoutForWidth(nWidth, bBare)), m_pWindow(pWindow)
{
}

KxControlsWndFixedSizeLayout::~KxControlsWndFixedSizeLayout()
{
    IndentTop(-KxLayoutWnd::GetSpacing(1));   // after the last control there is none
    int& nHeight = m_pWindow->m_preferredSize.cy;
    // A negative height counts as 0, and forms add up: from -1, a form of 120 gives 120 and a
    // second one of 80 gives 200.
    nHeight = std::max(nHeight, 0) + GetUsedHeight(true);
}

KxControlsWndGroupboxLayout::KxControlsWndGroupboxLayout(KxLayoutWnd* /*pWindow*/, CLayoutHelper* pLayout,
                                                         const KxTypedWndPtr<KxGroupBox>& groupBox)
    : m_pLayout(pLayout), m_groupBox(groupBox), m_saved(pLayout->GetRemainingRect())
{
    const KxRect borders = GetGroupboxBorders();
    const int nSpacing = KxLayoutWnd::GetSpacing(1);
    // No indent at the bottom, because the height of the contents is known only when the
    // destructor runs.
    m_pLayout->Indent(nSpacing + borders.left, nSpacing + borders.top, nSpacing + borders.right, 0);
}

KxControlsWndGroupboxLayout::~KxControlsWndGroupboxLayout()
{
    const KxRect borders = GetGroupboxBorders();
    const int nSpacing = KxLayoutWnd::GetSpacing(1);
    const int nBottom = m_pLayout->GetRemainingRect().top + borders.bottom;
    if (KxWnd* pGroupBox = m_groupBox.KxWndPtr::Get())
        pGroupBox->SetWindowPos({m_saved.left, m_saved.top, m_saved.right, nBottom}, 0, {});
    // Gives back the width at both sides but not the top, which the contents have used up.
    m_pLayout->Indent(-(nSpacing + borders.left), 0, -(nSpacing + borders.right), borders.bottom);
    m_pLayout->IndentTop(KxLayoutWnd::GetSpacing(2));
}

KxControlsWndSection::KxControlsWndSection(KxCompositeWnd* pWindow, CLayoutHelper* pLayout, const KxString& text,
                                           int nIndent)
    : KxControlsWndSection(pWindow, pLayout, pWindow->CreateBoldStatic(text, true), nIndent)
{
}

KxControlsWndSection::KxControlsWndSection(KxCompositeWnd* pWindow, CLayoutHelper* pLayout, const KxWndPtr& control,
                                           int nIndent)
    : m_pLayout(pLayout), m_nIndent(nIndent < 0 ? KxLayoutWnd::GetSpacing(2) : nIndent)
{
    // The heading is placed before the indent, so it keeps the outer left edge.
    pWindow->PlaceControlTop(control, *pLayout, -1, KxLayoutWnd::PLACE_FILL);
    m_pLayout->IndentLeft(m_nIndent);
}

KxControlsWndSection::~KxControlsWndSection()
{
    m_pLayout->IndentLeft(-m_nIndent);
    m_pLayout->IndentTop(KxLayoutWnd::GetSpacing(1));
}
