#include "KxCoreLib/UI/KxCompositeWnd.h"

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButton(const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButtonEx(const KxString& /*skinSection*/, const KxString& /*skinItem*/,
                                                       const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxRadio> KxCompositeWnd::CreateRadio(int /*nGroup*/, const KxString& /*text*/, int /*nCheck*/)
{
    return {};
}

KxTypedWndPtr<KxSpinButton> KxCompositeWnd::CreateSpinButton(int /*nDirection*/)
{
    return {};
}

KxTypedWndPtr<KxCheckbox> KxCompositeWnd::CreateCheckbox(const KxString& /*text*/, int /*nCheck*/)
{
    return {};
}

KxTypedWndPtr<KxGroupBox> KxCompositeWnd::CreateGroupBox(const KxString& /*caption*/)
{
    return {};
}

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateComboBox(bool /*bDropDownList*/)
{
    return {};
}

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateListComboBox()
{
    return {};
}

KxTypedWndPtr<KxSlider> KxCompositeWnd::CreateSlider(int /*nMinimum*/, int /*nMaximum*/, int /*nValue*/,
                                                     bool /*bVertical*/, int /*nLast*/)
{
    return {};
}

KxTypedWndPtr<KxFilenameWnd> KxCompositeWnd::CreateFilenameWnd(const KxString& /*path*/, int /*nMode*/,
                                                               const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStatic(const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStaticEx(const KxString& /*text*/, bool /*bFormat*/, bool /*bFirstStyle*/,
                                                       bool /*bSecondStyle*/)
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBlankStatic()
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBoldStatic(const KxString& /*text*/, bool /*bStyle*/)
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateSmallStatic(const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateLinkStatic(const KxString& /*text*/, const KxString& /*link*/)
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateClickableStatic(const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateClickableStaticEx(const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStatic(IKxImage* /*pImage*/, bool /*bOwned*/,
                                                               uint32_t /*nBackground*/)
{
    return {};
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStaticFromFile(const KxString& /*fileName*/)
{
    return {};
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStaticByName(const KxString& /*name*/, bool /*bFlag*/)
{
    return {};
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateSkinImageStatic(const KxString& /*skinSection*/,
                                                                   const KxString& /*skinItem*/)
{
    return {};
}

KxTypedWndPtr<KxEditCtrl> KxCompositeWnd::CreateEditCtrl(const KxString& /*text*/)
{
    return {};
}

KxTypedWndPtr<KxProgressCtrl> KxCompositeWnd::CreateProgressCtrl(int /*nPosition*/, int /*nMinimum*/, int /*nMaximum*/)
{
    return {};
}

KxTypedWndPtr<KxTabCtrl> KxCompositeWnd::CreateTabCtrl(int /*nValue*/, int /*nFontPercent*/, int /*nFontWeight*/)
{
    return {};
}

KxTypedWndPtr<KxOptionsReportCtrl> KxCompositeWnd::CreateOptionsReportCtrl()
{
    return {};
}

KxTypedWndPtr<KxListReportCtrl> KxCompositeWnd::CreateListReportCtrl()
{
    return {};
}

void KxCompositeWnd::CreateListManageWnd(KxTypedWndPtr<KxListManageWnd>& /*list*/, KxWnd* /*pOwner*/) {}

bool KxCompositeWnd::CreateAttachedLabel(const KxWndPtr& /*control*/, const KxString& /*text*/, uint32_t /*nStyle*/)
{
    return false;
}
