/*
 * Shows the ALSA settings in a small dialog and stores them on OK. The controls are filled from a
 * copy of the settings and read back into a second copy, which replaces the first once it has been
 * saved. After that the device is asked whether it takes the chosen format, and the user may fall
 * back to the automatic one. Time fields accept digit separators, and the hints below them show
 * the defaults.
 */
#include "output/dialogs/CConfigureALSADlg.h"

#include "KxCoreLib/UI/KxControlsWndLayout.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxCheckbox.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxGroupBox.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxOutputPlugin.h"
#include "interfaces/KxSkinColor.h"
#include "output/CALSAPlugin.h"

#include <algorithm>
#include <iterator>

namespace
{
constexpr uint32_t LOG_CATEGORY = 64;
constexpr int WIDTH = 420;
}   // namespace

KxString CConfigureALSADlg::GetTitle()
{
    return Translate(L"ALSA Audio Settings");
}

int CConfigureALSADlg::GetFixedWidth()
{
    return ScaleForDPI(WIDTH);
}

KxTypedWndPtr<KxEditCtrl> CConfigureALSADlg::CreateTimeField(const KxString& label, int nTime, const KxString& tooltip)
{
    KxTypedWndPtr<KxEditCtrl> field = CreateEditCtrl(FormatString(L"%d", nTime));
    field->m_nPreferredWidth = 9;   // room for the seven digits of some seconds
    field->SetTooltipText(Translate(tooltip));
    CreateAttachedLabel(field, Translate(label), LABEL_LEFT);
    return field;
}

// Translations have the number in their text.
KxWndPtr CConfigureALSADlg::CreateDefaultHint(int nTime)
{
    // The number goes in before the translation, so a changed default needs its text in the
    // translations too.
    KxTypedWndPtr<KxStatic> text = CreateStatic(Translate(FormatString(L"Advanced Option only: default %d", nTime)));
    const int nColor = int(KxTools::GetColor(KX_COLOR_FIELD_CUE_TEXT));
    text->SetColors(nColor, nColor, nColor);
    CreateAttachedLabel(text, L"", LABEL_LEFT);   // starts the hint where the fields start
    return text;
}

void CConfigureALSADlg::FillFormats()
{
    // The value behind each choice is its index in KX_ALSA_FORMATS, which OnOK reads back; index 0
    // is the automatic choice and gets its own label. Changing the order of that table would
    // change the meaning of stored settings.
    const int nLast = int(std::size(KX_ALSA_FORMATS)) - 1;
    m_format->AddChoice(Translate(L"Auto (recommended)"), L"0");
    for (int n = 1; n <= nLast; n++)
        m_format->AddChoice(FormatString(L"%s", KX_ALSA_FORMATS[n].m_pName), FormatString(L"%d", n));
    // A stored number outside the table selects the nearest valid entry, so that something is
    // always selected.
    m_format->SelectByValue(FormatString(L"%d", std::clamp(m_settings.m_nOutputFormat, 0, nLast)));
}

void CConfigureALSADlg::OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout)
{
    const KxLogScope log(LOG_CATEGORY, L"CConfigureALSADlg::OnInitializeFixedSize", true);
    KxTypedWndPtr<KxGroupBox> groupBox = CreateGroupBox(Translate(L"Device Settings"));
    const KxControlsWndGroupboxLayout group(this, &layout, groupBox);

    m_format = CreateComboBox(true);
    CreateAttachedLabel(m_format, Translate(L"PCM Output Format: "), LABEL_LEFT);
    FillFormats();
    m_outputDSD = CreateCheckbox(Translate(L"Output DSD files in native DSD format"), m_settings.m_bOutputDSD);
    m_bufferTime =
        CreateTimeField(L"Buffer Time: ", m_settings.m_nBufferTime,
                        L"How long the device can play by itself, in microseconds.\n0 lets the device choose.");
    // Freshly constructed settings carry the defaults, so the hint follows them without a second
    // copy of the number.
    const KxWndPtr bufferHint = CreateDefaultHint(CALSASettings().m_nBufferTime);
    m_periodTime =
        CreateTimeField(L"Period Time: ", m_settings.m_nPeriodTime,
                        L"After how long it asks for more, in microseconds.\n0 takes a quarter of the buffer time.");
    const KxWndPtr periodHint = CreateDefaultHint(CALSASettings().m_nPeriodTime);

    const int nNear = ScaleForDPI(2);   // a hint belongs to the field above it
    PositionAttachedLabels();
    PlaceControlTop(m_format, layout, -1, PLACE_FILL);
    PlaceControlTop(m_outputDSD, layout, -1, PLACE_FILL);
    PlaceControlTop(m_bufferTime, layout, nNear, PLACE_OWN_SIZE);
    PlaceControlTop(bufferHint, layout, -1, PLACE_FILL);
    PlaceControlTop(m_periodTime, layout, nNear, PLACE_OWN_SIZE);
    PlaceControlTop(periodHint, layout, -1, PLACE_FILL);
}

// People write 400000 with the separators of their country: "400.000", "400 000", "400'000".
static int ReadTime(const KxTypedWndPtr<KxEditCtrl>& field)
{
    KxString text = field->GetWindowText();
    // Runs backwards so that a deletion does not move the characters still to be looked at. The
    // bounds keep both neighbours inside the text, and text shorter than three characters is left
    // as it is. In "400.000" the point at index 3 stands between digits and goes, which leaves
    // "400000"; a separator at either end stays.
    for (int n = text.GetLength() - 2; n > 0; n--)
        if (wcschr(L" .,'\u2019\u00A0\u202F", text[n]) && KxStringGlobals::IsDigit(text[n - 1]) &&
            KxStringGlobals::IsDigit(text[n + 1]))
            text.Delete(n, 1);
    return text.ToInt();
}

static bool Store(const CALSASettings& settings)
{
    // The message appears here, so callers just have to decide whether to go on.
    const bool bStored = settings.Save();
    if (!bStored)
        KxMessageBox(Translate(L"The settings could not be saved."), Translate(L"Information"));
    return bStored;
}

static bool WantsAutomaticFormat(const char* pRefused)
{
    const KxString question = FormatString(Translate(L"The device does not take %s: no music would be heard.\r\n\r\n"
                                                     L"Use \"Auto (recommended)\" instead?"),
                                           pRefused);
    return KxYesNoBox(question, Translate(L"ALSA Audio Settings"));
}

void CConfigureALSADlg::OnOK()
{
    const KxLogScope log(LOG_CATEGORY, L"CConfigureALSADlg::OnOK", true);
    // Works on a second copy: if saving fails, m_settings still holds what GetSettings should
    // return, and the dialog stays open with the user's entries.
    CALSASettings settings = m_settings;
    settings.m_nBufferTime = ReadTime(m_bufferTime);
    settings.m_nPeriodTime = ReadTime(m_periodTime);
    // Compares with the unchecked state, so any other state of the box counts as on.
    settings.m_bOutputDSD = m_outputDSD->m_nCheck != KxCheckbox::UNCHECKED;
    settings.m_nOutputFormat = m_format->GetCurSelValue().ToInt();
    // The player may have chosen another device while the dialog was open.
    settings.m_device = CALSASettings::Load(m_settings.m_nZone).m_device;
    if (!Store(settings))
        return;
    // Taken over before the device is asked, because the settings are already stored, whatever the
    // answer.
    m_settings = settings;
    Hide();   // the device is asked now, and a sound server that hangs takes half a minute
    // The question comes up just when the device refuses, as the second operand is evaluated after
    // the first was true. The name is looked up by the index chosen in the list.
    if (CALSAPlugin::IsFormatRefused(settings) &&
        WantsAutomaticFormat(KX_ALSA_FORMATS[settings.m_nOutputFormat].m_pName))
    {
        // 0 is the automatic format. The second save changes just the format; the times and the
        // DSD choice stay as entered.
        m_settings.m_nOutputFormat = 0;
        Store(m_settings);
    }
    // The window may have been closed from elsewhere while the device was asked or the question
    // stood open, and the base class may then no longer finish the dialog.
    if (IsWindow())
        KxFixedSizeOkCancelPopupWnd::OnOK();
}
