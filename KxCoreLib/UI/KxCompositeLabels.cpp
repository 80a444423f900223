/*
 * Size questions and label placement go straight to KxLayoutWnd. The calls that attach, detach,
 * find or change a label take no action here and answer false, 0 or an empty pointer, so a caller
 * can ask for labels without first testing whether a control has some.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"

int KxCompositeWnd::GetControlHeight(const KxWndPtr& control, int nWidth)
{
    return KxLayoutWnd::GetControlHeight(control, nWidth);
}

int KxCompositeWnd::GetControlWidth(const KxWndPtr& control)
{
    return KxLayoutWnd::GetControlWidth(control);
}

void KxCompositeWnd::PlaceAttachedLabels(const KxWndPtr& control, CLayoutHelper* pLayout)
{
    KxLayoutWnd::PlaceAttachedLabels(control, pLayout);
}

bool KxCompositeWnd::AttachLabel(const KxWndPtr& /*control*/, const KxWndPtr& /*label*/, uint32_t /*nStyle*/)
{
    return false;
}

bool KxCompositeWnd::DetachLabel(const KxWndPtr& /*control*/, int /*nIndex*/)
{
    return false;
}

void KxCompositeWnd::RemoveAttachedLabels(const KxWndPtr& /*control*/) {}

// RemoveControl goes on taking labels off until this gives an empty pointer.
KxWndPtr KxCompositeWnd::GetAttachedLabel(const KxWndPtr& /*control*/, int /*nIndex*/) const
{
    return {};
}

int KxCompositeWnd::GetAttachedLabelWidth(const KxWndPtr& /*control*/, int /*nIndex*/) const
{
    return 0;
}

bool KxCompositeWnd::SetAttachedLabelText(const KxWndPtr& /*control*/, int /*nIndex*/, const KxString& /*text*/)
{
    return false;
}

void KxCompositeWnd::EnableAttachedLabels(const KxWndPtr& /*control*/, bool /*bEnable*/) {}

bool KxCompositeWnd::PositionAttachedLabels()
{
    return false;
}
