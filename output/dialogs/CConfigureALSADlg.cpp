#include "output/dialogs/CConfigureALSADlg.h"

#include "KxCoreLib/UI/KxControlsWndLayout.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxCheckbox.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxGroupBox.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <iterator>

namespace
{
constexpr uint32_t LOG_CATEGORY = 64;
constexpr int WIDTH = 420;

// By the number under which the format is stored.
constexpr const wchar_t* FORMATS[] = {L"Auto (recommended)", L"S32_LE",    L"S24_3LE", L"S24_LE", L"S16_LE",
                                      L"FLOAT_LE",           L"FLOAT64_LE"};
}   // namespace

KxString CConfigureALSADlg::GetTitle()
{
    return Translate(L"ALSA Audio Settings");
}

int CConfigureALSADlg::GetFixedWidth()
{
    return ScaleForDPI(WIDTH);
}

KxTypedWndPtr<KxEditCtrl> CConfigureALSADlg::CreateTimeField(const KxString& label, int nTime)
{
    KxTypedWndPtr<KxEditCtrl> field = CreateEditCtrl(FormatString(L"%d", nTime));
    field->m_nPreferredWidth = 3;
    CreateAttachedLabel(field, Translate(label), LABEL_LEFT);
    return field;
}

void CConfigureALSADlg::PlaceTimeField(const KxWndPtr& field, const KxString& hint, CLayoutHelper& layout)
{
    PlaceControlTop(field, layout, -1, PLACE_OWN_SIZE);
    KxTypedWndPtr<KxStatic> text = CreateStatic(Translate(hint));
    CreateAttachedLabel(text, L"", LABEL_LEFT);   // starts the hint where the fields start
    PositionAttachedLabels();
    PlaceControlTop(text, layout, -1, PLACE_FILL);
}

void CConfigureALSADlg::FillFormats()
{
    const int nLast = int(std::size(FORMATS)) - 1;
    for (int n = 0; n <= nLast; n++)
        m_format->AddChoice(Translate(FORMATS[n]), FormatString(L"%d", n));
    m_format->SelectByValue(FormatString(L"%d", std::clamp(m_settings.m_nOutputFormat, 0, nLast)));
}

void CConfigureALSADlg::OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout)
{
    const KxLogScope log(LOG_CATEGORY, L"CConfigureALSADlg::OnInitializeFixedSize", true);
    KxTypedWndPtr<KxGroupBox> groupBox = CreateGroupBox(Translate(L"Device Settings"));
    const KxControlsWndGroupboxLayout group(this, &layout, groupBox);

    CLayoutHelper row = layout.SplitTop(GetDefaultRowHeight());
    PlaceControlLeft(CreateStatic(Translate(L"PCM Output Format: ")), row, -1, PLACE_FILL);
    m_format = CreateComboBox(true);
    PlaceControlFill(m_format, row);
    FillFormats();

    m_outputDSD = CreateCheckbox(Translate(L"Output DSD files in native DSD format"), m_settings.m_bOutputDSD);
    PlaceControlTop(m_outputDSD, layout, -1, PLACE_FILL);

    m_bufferTime = CreateTimeField(L"Buffer Time: ", m_settings.m_nBufferTime);
    m_periodTime = CreateTimeField(L"Period Time: ", m_settings.m_nPeriodTime);
    PlaceTimeField(m_bufferTime, L"Advanced Option only: default 400000", layout);
    PlaceTimeField(m_periodTime, L"Advanced Option only: default 100000", layout);
}

void CConfigureALSADlg::OnOK()
{
    {
        const KxLogScope log(LOG_CATEGORY, L"CConfigureALSADlg::OnOK", true);
        m_settings.m_nBufferTime = m_bufferTime->GetWindowText().ToInt();
        m_settings.m_nPeriodTime = m_periodTime->GetWindowText().ToInt();
        m_settings.m_bOutputDSD = m_outputDSD->m_nCheck != KxCheckbox::UNCHECKED;
        m_settings.m_nOutputFormat = m_format->GetCurSelValue().ToInt();
        // The player may have chosen another device while the dialog was open.
        m_settings.m_strDevice = CALSASettings::Load(m_settings.m_nZone).m_strDevice;
        m_settings.Save();
    }
    KxFixedSizeOkCancelPopupWnd::OnOK();
}
