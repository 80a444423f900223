/*
 * Keeps the labels that belong to controls and makes room for them in the layout. An entry of
 * m_labels joins a control, a label and a place; GetControlWidth and GetControlHeight add what the
 * labels need, and PlaceAttachedLabels takes the same amounts from the layout area. Labels in a
 * column share m_nGroupWidth, which is -1 until PositionAttachedLabels has measured them. A label
 * may have labels itself, so measuring and enabling are recursive.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"

#include <algorithm>
#include <cmath>

static int GetGapBelowLabel()
{
    // Used for measuring as well as for placing, so both must go on taking it from here.
    return ScaleForDPI(3);
}

int KxCompositeWnd::FindLabel(const KxWndPtr& control, int nIndex) const
{
    // The index counts the labels of this control alone, and goes down only on a match. With
    // labels of A, B and A, index 1 for A passes entry 0, skips entry 1 and returns 2. A negative
    // index finds nothing.
    for (int n = 0; n < m_labels.GetCount() && nIndex >= 0; n++)
        if (m_labels[n]->m_control == control && nIndex-- == 0)
            return n;
    return -1;
}

bool KxCompositeWnd::AttachLabel(const KxWndPtr& control, const KxWndPtr& label, uint32_t nStyle)
{
    auto* pLabel = new KxControlAttachedLabelInfo;
    pLabel->m_control = control;
    pLabel->m_label = label;
    pLabel->m_nPlace = int(nStyle & LABEL_PLACE_MASK);
    m_labels.Add(pLabel);
    return true;
}

bool KxCompositeWnd::DetachLabel(const KxWndPtr& control, int nIndex)
{
    const int nLabel = FindLabel(control, nIndex);
    m_labels.RemoveAt(nLabel);
    return nLabel >= 0;
}

void KxCompositeWnd::RemoveAttachedLabels(const KxWndPtr& control)
{
    // Runs backwards because a removal moves the later entries down.
    for (int n = m_labels.GetCount() - 1; n >= 0; n--)
        if (m_labels[n]->m_control == control)
            m_labels.RemoveAt(n);
}

KxWndPtr KxCompositeWnd::GetAttachedLabel(const KxWndPtr& control, int nIndex) const
{
    const int nLabel = FindLabel(control, nIndex);
    return nLabel >= 0 ? m_labels[nLabel]->m_label : KxWndPtr();
}

int KxCompositeWnd::GetAttachedLabelWidth(const KxWndPtr& control, int nIndex) const
{
    const KxWndPtr label = GetAttachedLabel(control, nIndex);
    // The width the label has now in its parent, not the one it would like, which GetControlWidth
    // gives.
    return label ? label->GetRectInParent().GetWidth() : 0;
}

bool KxCompositeWnd::SetAttachedLabelText(const KxWndPtr& control, int nIndex, const KxString& text)
{
    const KxWndPtr label = GetAttachedLabel(control, nIndex);
    label.SetWindowText(text);
    return label.IsValid();
}

void KxCompositeWnd::EnableAttachedLabels(const KxWndPtr& control, bool bEnable)
{
    for (int n = 0; const KxWndPtr label = GetAttachedLabel(control, n); n++)
        EnableAttachedLabels(label, bEnable);
    if (control)
        control->EnableWindow(bEnable);
}

// A column goes on from control to control until a label begins a new one; all its labels count as wide as the widest.
bool KxCompositeWnd::PositionAttachedLabels()
{
    if (m_labels.IsEmpty())
        return true;
    KxPointerArray<KxControlAttachedLabelInfo> column;
    int nWidth = 0;
    // Columns follow the order of the controls, not the order in which labels were attached.
    for (int nControl = 0; nControl < m_controls.GetCount(); nControl++)
        for (KxControlAttachedLabelInfo* pLabel : m_labels)
        {
            if (!pLabel->IsInColumn() || pLabel->m_control != m_controls[nControl]->m_window)
                continue;
            if (pLabel->m_nPlace == LABEL_LEFT_NEW_COLUMN)
            {
                column.RemoveAll();
                nWidth = 0;
            }
            column.Add(pLabel);
            nWidth = std::max(nWidth, GetControlWidth(pLabel->m_label));
            // A wider label also widens those before it: widths of 40, 70 and 55 give all three
            // members 70.
            for (KxControlAttachedLabelInfo* pMember : column)
                pMember->m_nGroupWidth = nWidth;
        }
    return true;
}

// What a label takes from the width of its control's place, with the gap beside it.
int KxCompositeWnd::GetLabelExtent(KxControlAttachedLabelInfo& label)
{
    if (label.IsInColumn())
    {
        if (label.m_nGroupWidth == -1)
        {
            label.m_nGroupWidth = 0;   // or a label that has one itself would ask for ever
            PositionAttachedLabels();
        }
        return GetSpacing(1) + label.m_nGroupWidth;
    }
    // A label above takes height and no width, so it ends with 0 below.
    if (label.m_nPlace == LABEL_LEFT_ALONE || label.m_nPlace == LABEL_RIGHT)
        return GetSpacing(1) + GetControlWidth(label.m_label);
    return 0;
}

int KxCompositeWnd::GetControlHeight(const KxWndPtr& control, int nWidth)
{
    int nHeight = 0;
    for (KxControlAttachedLabelInfo* pLabel : m_labels)
    {
        if (pLabel->m_control != control)
            continue;
        // The order of attachment counts, as it does in placing. At a width of 200, a left label
        // with an extent of 66 leaves 134 for a label above that was attached after it, and for
        // the control.
        if (pLabel->m_nPlace == LABEL_ABOVE)
            nHeight += GetControlHeight(pLabel->m_label, nWidth) + GetGapBelowLabel();
        else
            nWidth -= GetLabelExtent(*pLabel);
    }
    return nHeight + KxLayoutWnd::GetControlHeight(control, nWidth);
}

int KxCompositeWnd::GetControlWidth(const KxWndPtr& control)
{
    // The base class measures the bare control; calling this method again would never end.
    int nWidth = KxLayoutWnd::GetControlWidth(control);
    for (KxControlAttachedLabelInfo* pLabel : m_labels)
        if (pLabel->m_control == control)
            nWidth += GetLabelExtent(*pLabel);
    return nWidth;
}

void KxCompositeWnd::PlaceLabelLeft(const KxControlAttachedLabelInfo& label, CLayoutHelper& layout)
{
    if (label.IsInColumn() && label.m_nGroupWidth == -1)
        PositionAttachedLabels();
    // Beside a tall control the label fills the height, beside a low one it is centred. With a
    // default button height of 24 the limit is 36.
    const bool bTall = layout.GetHeightFraction(1.0, true) > std::lround(1.5 * GetDefaultButtonHeight());
    PlaceControlLeft(label.m_label, layout, GetSpacing(1), bTall ? PLACE_FILL : PLACE_CENTERED);
    // Fills up to the column's width, so that its controls start at the same place: a label of 40
    // in a group of 70 indents by 30.
    if (label.IsInColumn())
        layout.IndentLeft(std::max(label.m_nGroupWidth - GetControlWidth(label.m_label), 0));
}

void KxCompositeWnd::PlaceAttachedLabels(const KxWndPtr& control, CLayoutHelper* pLayout)
{
    for (const KxControlAttachedLabelInfo* pLabel : m_labels)
    {
        if (pLabel->m_control != control)
            continue;
        if (pLabel->m_nPlace == LABEL_ABOVE)
            PlaceControlTop(pLabel->m_label, *pLayout, GetGapBelowLabel(), PLACE_FILL);
        else if (pLabel->m_nPlace == LABEL_RIGHT)
            PlaceControlRight(pLabel->m_label, *pLayout, GetSpacing(1), PLACE_FILL);
        else if (pLabel->IsInColumn() || pLabel->m_nPlace == LABEL_LEFT_ALONE)
            PlaceLabelLeft(*pLabel, *pLayout);
    }
}
