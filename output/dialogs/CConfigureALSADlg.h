#pragma once

#include "KxCoreLib/UI/popups/KxFixedSizeOkCancelPopupWnd.h"
#include "output/CALSASettings.h"

class KxCheckbox;
class KxComboBox;
class KxEditCtrl;

// The settings of the ALSA output: what the device gets, and its buffer. Shows and changes a copy; whoever opened the
// dialog takes it over after OK, when it is stored already.
class CConfigureALSADlg : public KxFixedSizeOkCancelPopupWnd
{
public:
    explicit CConfigureALSADlg(const CALSASettings& settings) : m_settings(settings) {}

    KxString GetTitle() override;
    void OnOK() override;
    bool HasSeparator() override { return false; }
    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override;
    int GetFixedWidth() override;

    const CALSASettings& GetSettings() const { return m_settings; }

private:
    KxTypedWndPtr<KxEditCtrl> CreateTimeField(const KxString& label, int nTime, const KxString& tooltip);
    KxWndPtr CreateDefaultHint(int nTime);
    void FillFormats();

    CALSASettings m_settings;
    KxTypedWndPtr<KxComboBox> m_format;
    KxTypedWndPtr<KxCheckbox> m_outputDSD;
    KxTypedWndPtr<KxEditCtrl> m_bufferTime;
    KxTypedWndPtr<KxEditCtrl> m_periodTime;
};
