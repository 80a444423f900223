#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

KxString KxOptionsReportCtrl::GetOptionValue(const KxString& /*key*/, bool /*bChoiceText*/)
{
    return {};
}

int KxOptionsReportCtrl::GetOptionInt(const KxString& /*key*/)
{
    return 0;
}

int KxOptionsReportCtrl::GetOptionIntInRange(const KxString& /*key*/, int /*nMinimum*/, int /*nMaximum*/,
                                             int /*nDefault*/)
{
    return 0;
}

bool KxOptionsReportCtrl::GetCheckEditValue(const KxString& /*key*/, bool& /*bChecked*/, KxString& /*text*/)
{
    return false;
}

KxString KxOptionsReportCtrl::GetOptionText(const KxString& /*key*/)
{
    return {};
}

void KxOptionsReportCtrl::SetOptionValue(const KxString& /*key*/, const KxString& /*text*/, bool /*bRefresh*/) {}

void KxOptionsReportCtrl::SetOptionInt(const KxString& /*key*/, int /*nValue*/, bool /*bRefresh*/) {}

void KxOptionsReportCtrl::SetOptionText(const KxString& /*key*/, const KxString& /*text*/, bool /*bRefresh*/) {}

void KxOptionsReportCtrl::SetOptionType(const KxString& /*key*/, const KxString& /*type*/, bool /*bRefresh*/) {}

void KxOptionsReportCtrl::MakeDropDown(const KxString& /*key*/, const KxString& /*choices*/, bool /*bRefresh*/) {}

void KxOptionsReportCtrl::SetOptionMasked(const KxString& /*key*/, bool /*bMasked*/) {}

void KxOptionsReportCtrl::SetCheckEditRange(const KxString& /*key*/, int /*nMinimum*/, int /*nMaximum*/,
                                            int /*nDefault*/)
{
}

void KxOptionsReportCtrl::AddLink(const KxString& /*key*/, const KxString& /*otherKey*/, int /*nKind*/,
                                  const KxString& /*value*/)
{
}

void KxOptionsReportCtrl::EnableOption(const KxString& /*key*/, bool /*bEnable*/) {}

KxString KxOptionsReportCtrl::EncodeCheckEdit(bool /*bChecked*/, const KxString& /*text*/)
{
    return {};
}

void KxOptionsReportCtrl::DecodeCheckEdit(KxString /*value*/, bool& /*bChecked*/, KxString& /*text*/, bool /*bDefault*/,
                                          const KxString& /*defaultText*/)
{
}
