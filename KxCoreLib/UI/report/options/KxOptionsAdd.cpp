#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

bool KxOptionsReportCtrl::AddOption(const KxString& /*key*/, COption* /*pOption*/, intptr_t /*nPosition*/,
                                    bool /*bDropDown*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddTypedOption(const KxString& /*key*/, const KxString& /*value*/, const KxString& /*type*/,
                                         intptr_t /*nPosition*/, bool /*bDropDown*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddIntOption(const KxString& /*key*/, int /*nValue*/, const KxString& /*type*/,
                                       intptr_t /*nPosition*/, bool /*bDropDown*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddCheckOption(const KxString& /*key*/, bool /*bChecked*/, intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddStaticOption(const KxString& /*key*/, intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddEditOption(const KxString& /*key*/, const KxString& /*text*/, intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddPasswordOption(const KxString& /*key*/, const KxString& /*text*/, intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddNumberOption(const KxString& /*key*/, int /*nValue*/, intptr_t /*nPosition*/,
                                          int /*nMinimum*/, int /*nMaximum*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddCheckEditOption(const KxString& /*key*/, bool /*bChecked*/, const KxString& /*text*/,
                                             intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddMultiSelectOption(const KxString& /*key*/, const KxStringArray& /*chosen*/,
                                               const KxStringArray& /*offered*/, intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddFolderOption(const KxString& /*key*/, const KxString& /*folder*/, bool /*bLabelled*/,
                                          intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddCommandOption(const KxString& /*key*/, intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddCustomMenuOption(const KxString& /*key*/, intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddCommandListOption(const KxString& /*key*/, const KxString& /*commands*/,
                                               intptr_t /*nPosition*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddStoredOption(const KxString& /*key*/, int /*nId*/, const KxString& /*type*/,
                                          intptr_t /*nPosition*/, bool /*bDropDown*/)
{
    return false;
}

bool KxOptionsReportCtrl::AddStoredCheckEditOption(const KxString& /*key*/, int /*nId*/, bool /*bChecked*/,
                                                   const KxString& /*text*/, intptr_t /*nPosition*/)
{
    return false;
}

KxReportCtrlItem* KxOptionsReportCtrl::AddPathLabels(const KxString& /*key*/, intptr_t /*nPosition*/)
{
    return nullptr;
}
