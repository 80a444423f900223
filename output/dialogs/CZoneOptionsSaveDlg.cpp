/*
 * Builds the dialog that names a preset and ticks the parts of a zone to go into it, then writes
 * them to an ini file in the user data folder. The list follows one order throughout: row 0 stands
 * for the zone's own values and the rows after it for the subkeys of its registry key, and
 * GetCheckedParts relies on that when it turns ticks back into names. OnOK checks the name, the
 * parts and a possible overwrite in that order. It closes the dialog only after a successful
 * export, so after a failure the user's entries are still there.
 */
#include "output/dialogs/CZoneOptionsSaveDlg.h"

#include "KxCoreLib/UI/KxControlsWndLayout.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <climits>
#include <vector>

namespace
{
constexpr int MOST_ROWS = 8;   // of the list; zones with many sections scroll
}   // namespace

static void ShowInformation(const wchar_t* pText)
{
    KxMessageBox(Translate(pText), Translate(L"Information"));
}

KxString CZoneOptionsSaveDlg::GetTitle()
{
    return Translate(L"Save Zone Settings");
}

KxString CZoneOptionsSaveDlg::GetZoneKey() const
{
    // Zone 3 gives "Zones\3". The list of parts and the export both use this key, so the names in
    // the list fit the key they are saved from.
    return FormatString(L"%s\\%d", L"Zones", m_nZone);
}

void CZoneOptionsSaveDlg::OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout)
{
    KxStringArray parts;
    KxRegistryKey(GetZoneKey()).GetSubKeyNames(parts);
    // Put in front once the subkeys have been read. Later code knows this row by its index and not
    // by its text, which depends on the language.
    parts.InsertAt(0, Translate(L"Root Settings"));

    PlaceControlTop(CreateStatic(Translate(L"This will save the settings associated with this zone.\r\n\r\nOnce saved, "
                                           L"you can load these settings manually to any zone or configure the program "
                                           L"to load them automatically depending on what you play.")),
                    layout, -1, PLACE_FILL);
    layout.IndentTop(GetSpacing(2));

    m_name = CreateEditCtrl(L"");
    CreateAttachedLabel(m_name, Translate(L"Preset name:"), LABEL_LEFT);
    m_parts = CreateListReportCtrl();
    CreateAttachedLabel(m_parts, Translate(L"Include:"), LABEL_AT_TOP | LABEL_LEFT);
    m_parts->SetCheckBoxes(true);
    m_parts->m_bClickTogglesCheck = true;
    m_parts->AddItems(parts, -1, nullptr, nullptr, nullptr);
    // Everything starts ticked; the rows have to be in the list by now.
    m_parts->CheckAllItems(1);
    m_checkAll = CreateButton(Translate(L"Check All"));
    m_checkAll->AddNotifyCallback(this, NOTIFY_CLICKED, &CZoneOptionsSaveDlg::OnCheckAll);
    m_checkNone = CreateButton(Translate(L"Check None"));
    m_checkNone->AddNotifyCallback(this, NOTIFY_CLICKED, &CZoneOptionsSaveDlg::OnCheckNone);

    PositionAttachedLabels();
    PlaceControlTop(m_name, layout, -1, PLACE_FILL);
    // With 12 rows, 4 are over the limit and their heights are taken off the list's full height.
    // With 8 or fewer nothing is taken off.
    const int nScrolled = std::max(parts.GetCount() - MOST_ROWS, 0);
    const int nHeight =
        GetControlHeight(m_parts, layout.GetWidthFraction(1, true)) - nScrolled * m_parts->GetItemHeight();
    // Two rows of buttons follow.
    const int nScreen = KxMonitor::CalcCenteredRect({1, INT_MAX}, {}).GetHeight();
    const int nRoom = nScreen - layout.GetUsedHeight(false) - 2 * GetDefaultButtonHeight() - GetSpacing(7);
    // On a low screen nRoom can be tiny or negative; the list then still gets the height of one
    // button.
    SetControlRect(m_parts, layout.TakeFromTop(std::min(nHeight, std::max(nRoom, GetDefaultButtonHeight()))), true);
    CLayoutHelper row = layout.SplitTop(m_checkAll->GetPreferredSize({}).cy);
    // Below the list, but with room for long translations.
    const KxRect whole = row.GetRemainingRect();
    const int nColumn = std::max(m_checkAll->GetPreferredSize({}).cx, m_checkNone->GetPreferredSize({}).cx);
    // The buttons line up with the list unless two columns of the wider button would not fit. If
    // the row ends at 300, a column takes 100 and the gap 10, the limit is 90, so a list at 120
    // has its buttons start at 90.
    const int nLeft = std::min(m_parts->GetRectInParent().left, whole.right - 2 * nColumn - GetSpacing(1));
    // The limit can lie left of the row itself, and an indent must not be negative.
    row.IndentLeft(std::max(nLeft - whole.left, 0));
    SetControlRect(m_checkAll, row.GetColumnRect(0, 2), true);
    SetControlRect(m_checkNone, row.GetColumnRect(1, 2), true);
    m_name->SetFocus();
}

void CZoneOptionsSaveDlg::OnCheckAll()
{
    m_parts->CheckAllItems(1);
}

void CZoneOptionsSaveDlg::OnCheckNone()
{
    m_parts->CheckAllItems(0);
}

// By the names in the store; the zone's own values have the empty one.
void CZoneOptionsSaveDlg::GetCheckedParts(KxStringArray& parts)
{
    for (int n = 0; n < m_parts->GetItemCount(); n++)
        if (m_parts->GetCheck(n) != 0)
            parts.Add(n == 0 ? KxString() : m_parts->GetItemTextAt(n, 0));
}

// The question shows the name as it was typed, while the path holds the cleaned one. A path with
// no file needs no question.
bool CZoneOptionsSaveDlg::MayWrite(const KxString& path, const KxString& name)
{
    if (!KxFileSystem::GetFileExists(path, false))
        return true;
    const KxString question =
        FormatString(Translate(L"There is already a preset by the name '%s'.\r\n\r\nWould you like "
                               L"to overwrite it?"),
                     name);
    return KxYesNoBox(question, Translate(L"Confirm Overwrite"));
}

bool CZoneOptionsSaveDlg::Export(const KxString& path, const KxStringArray& parts)
{
    // These pointers lead into the strings of parts, which must stay unchanged until the call
    // below returns.
    std::vector<const wchar_t*> names;
    for (const KxString& part : parts)
        names.push_back(part);
    return KxTools::ExchangeSettingsFile(true, path, GetZoneKey(), names.data(), int(names.size()), false);
}

void CZoneOptionsSaveDlg::OnOK()
{
    const KxString name = m_name->GetWindowText();
    KxString fileName = name;
    // Before it joins the path: it may hold separators.
    KxFileSystem::CleanFilename(fileName, false, '_', true, false);
    // Tested after the cleaning, which can leave nothing of a name that was not empty.
    if (fileName.IsEmpty())
    {
        ShowInformation(L"Please enter a name.");
        return;
    }
    KxStringArray parts;
    GetCheckedParts(parts);
    if (parts.IsEmpty())
    {
        ShowInformation(L"Please select at least one type.");
        return;
    }
    // The folder is made only when both entries have passed, so a refused OK leaves nothing on the
    // disk.
    KxString folder = KxFileSystem::GetDirectoryUserData() + L"Zone Settings/";
    KxFileSystem::MakeDirectoryTree(folder, false);   // a new user has no folder for data yet
    const KxString path = FormatString(L"%s%s.ini", folder, fileName);

    // Messages are still handled while the question is open, so the dialog's window may be gone
    // when it returns.
    if (!MayWrite(path, name) || !IsWindow())
        return;
    if (Export(path, parts))
        KxFixedSizeOkCancelPopupWnd::OnOK();
    else
        ShowInformation(L"The preset could not be saved.");
}
