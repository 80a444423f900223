#pragma once

#include "KxCoreLib/UI/popups/KxFixedSizeOkCancelPopupWnd.h"

class KxButton;
class KxEditCtrl;
class KxListReportCtrl;

// Saves the settings of a zone as a preset, a file that can be loaded into any zone. The user names it and chooses the
// parts that go into it.
class CZoneOptionsSaveDlg : public KxFixedSizeOkCancelPopupWnd
{
public:
    explicit CZoneOptionsSaveDlg(int nZone) : m_nZone(nZone) {}

    KxString GetTitle() override;
    void OnOK() override;
    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override;

    virtual void OnCheckAll();
    virtual void OnCheckNone();

private:
    KxString GetZoneKey() const;
    void GetCheckedParts(KxStringArray& parts);
    bool MayWrite(const KxString& path, const KxString& name);
    bool Export(const KxString& path, const KxStringArray& parts);

    KxTypedWndPtr<KxEditCtrl> m_name;
    KxTypedWndPtr<KxListReportCtrl> m_parts;   // the zone's own values, then its sections
    KxTypedWndPtr<KxButton> m_checkAll;
    KxTypedWndPtr<KxButton> m_checkNone;
    int m_nZone;
};
