#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"
#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDialogService.h"

#include <algorithm>
#include <climits>

static constexpr int FIRST_MENU_ID = 1000;
static constexpr int LAST_MENU_ID = 1999;
static constexpr int64_t MENU_REOPEN_MS = 300;   // the press that closed a menu does not open it again

bool KxOptionsReportCtrl::NotifyParent(int nCode, const KxString& text)
{
    const KxWndPtr parent = GetParent();
    return parent.IsWindow() && parent->GetEventTarget()->OnChildNotify(nCode, text) != 0;
}

// Clicks and keys

bool KxOptionsReportCtrl::ProcessKey(uint32_t nKey, bool bFromChar)
{
    if (HasActiveEditor(true) || (nKey != KEY_RETURN && (nKey != KEY_SPACE || IsTyping())))
        return KxReportCtrlEx::ProcessKey(nKey, bFromChar);
    ProcessClick(GetNextSelectedItem(nullptr, false), {-1, -1});
    return true;
}

bool KxOptionsReportCtrl::ProcessClick(KxReportCtrlItem* pRow, const KxPoint& point)
{
    KxString key = GetRowKey(pRow);
    COption* pOption = GetOption(key);
    if (!pRow || !pOption || pRow->HasFlag(KXRI_GRAYED))
        return KxReportCtrlEx::ProcessClick(pRow, point);
    if (HasActiveEditor(true))
    {
        SetFocus();
        return true;
    }
    switch (pRow->m_nData & 0xff)
    {
    case ROW_CHECK:
        ChangeOption(key, KxString::FromInt(GetOptionInt(key) == 0));
        return true;
    case ROW_CHOICE:
        ChangeOption(key, KxString::FromInt(int(pRow->m_nData >> 8)));
        return true;
    case ROW_COMMAND:
    case ROW_CUSTOM_MENU:
        m_commandRect = GetRowScreenRect(pRow);
        NotifyParent(CHILD_COMMAND, key);
        return true;
    case ROW_FOLDER:
        ChooseFolder(key, pOption);
        return true;
    case ROW_DROP_DOWN:
    case ROW_COMMAND_LIST:
    case ROW_MULTI_SELECT:
        if (GetTickCount() - m_nMenuClosed <= MENU_REOPEN_MS)
            return KxReportCtrlEx::ProcessClick(pRow, point);
        RunOptionMenu(pRow, key, pOption);
        return true;
    case ROW_EDIT:
        m_editText = pOption->m_strValue;
        BeginEditItem(pRow, -1, false);
        return true;
    case ROW_CHECK_EDIT:
        ClickCheckEdit(pRow, key, point);
        return true;
    default:
        return KxReportCtrlEx::ProcessClick(pRow, point);
    }
}

void KxOptionsReportCtrl::ChangeOption(const KxString& key, const KxString& value)
{
    SetOptionValue(key, value, true);
    NotifyParent(CHILD_CHANGED, key);
}

// The check box changes the check, all the rest edits the text.
void KxOptionsReportCtrl::ClickCheckEdit(KxReportCtrlItem* pRow, const KxString& key, const KxPoint& point)
{
    bool bChecked = false;
    KxString text;
    GetCheckEditValue(key, bChecked, text);
    KxReportCtrlPartRects parts;
    pRow->GetPartRects(this, parts);
    ScrollToItem(pRow);
    if (parts.image.Contains(point))
        return ChangeOption(key, EncodeCheckEdit(!bChecked, text));
    m_editText = text;
    BeginEditItem(pRow, -1, false);
}

// Menus

bool KxOptionsReportCtrl::OnMenuOpening(KxMenuInfoEx& /*info*/)
{
    return false;
}

bool KxOptionsReportCtrl::OnKeepOpenItem(KxMenuItem* pItem)
{
    if (!m_pMultiSelect)
        return true;
    if (pItem->HasFlag(KXMI_CHECKED))
        m_pMultiSelect->RemoveMatching(pItem->m_strText);
    else
        m_pMultiSelect->Add(pItem->m_strText);
    pItem->m_nFlags ^= KXMI_CHECKED;
    return true;
}

void KxOptionsReportCtrl::RunOptionMenu(KxReportCtrlItem* pRow, const KxString& key, COption* pOption)
{
    const uint64_t nKind = pRow->m_nData & 0xff;
    KxStringArray choices;
    KxStringArray chosen;
    SplitChoices(pOption->m_strType, choices);
    if (nKind == ROW_MULTI_SELECT)
        SplitChoices(pOption->m_strValue, chosen);

    KxMenuManager manager;
    IKxMenu* pMenu = manager.CreateRootMenu(this, this);
    manager.SetFont(nullptr);
    for (int n = 0; n < choices.GetCount(); n++)
    {
        const int nId = FIRST_MENU_ID + n;
        if (nKind == ROW_DROP_DOWN)
            pMenu->AppendItemByPath(nId, choices[n], n == GetOptionInt(key) ? KXMI_CHECKED : 0u, 0, nullptr, false);
        else if (nKind == ROW_MULTI_SELECT)
            pMenu->AppendItem(nId, choices[n], KXMI_KEEP_OPEN | (chosen.Contains(choices[n]) ? KXMI_CHECKED : 0u), 0,
                              nullptr);
        else
            pMenu->AppendItem(nId, choices[n]);
    }

    const KxRect anchor = GetRowScreenRect(pRow);
    const KxPoint corner{anchor.left, anchor.bottom};
    m_pMultiSelect = &chosen;
    const KxMenuInfoEx result = manager.TrackPopupMenu(corner, corner);
    if (m_bDeleted)
        return;
    m_nMenuClosed = GetTickCount();
    m_pMultiSelect = nullptr;
    if (nKind == ROW_MULTI_SELECT)
        return ChangeOption(key, chosen.Join(L"|"));
    if (result.m_nID < FIRST_MENU_ID || result.m_nID > LAST_MENU_ID)
        return;
    if (nKind == ROW_DROP_DOWN)
        ChangeOption(key, KxString::FromInt(result.m_nID - FIRST_MENU_ID));
    else
        NotifyParent(CHILD_LIST_COMMAND, key + m_separator + result.m_strText);
}

// Folders

void KxOptionsReportCtrl::ChooseFolder(const KxString& key, COption* pOption)
{
    IKxDialogService* pDialogs = KxTools::GetDialogService();
    if (!pDialogs)
        return;
    const KxForeignLoopScope scope;
    const KxString old = pOption->m_strValue;
    KxString path =
        TakeDllText(pDialogs->BrowseForFolder(GetTopLevelWindow().GetHandle(), L"Select folder", old, true));
    if (path.IsEmpty() || m_bDeleted)
        return;
    path.EnsureTrailingChar(L'/');
    const bool bExists = KxFileSystem::GetDirectoryExists(path);
    if (!bExists || !path.StartsWithChar(L'/', false))
    {
        LogFormat(1, L"KxOptionsReportCtrl::ProcessClick",
                  bExists ? L"Directory %s is not rooted." : L"Directory %s does not exist.", path);
        return KxMessageBox(Translate(L"Invalid directory."), Translate(L"Information"));
    }
    KxString text = GetOptionText(key);
    if (old.IsEmpty())
        text += path;
    else
        text.ReplaceNoCase(old, path, INT_MAX);
    SetOptionValue(key, path, false);
    SetOptionText(key, text, true);
}

// Editing

KxString KxOptionsReportCtrl::GetEditValue(KxReportCtrlItem* /*pItem*/, int /*nColumn*/)
{
    return m_editText;
}

CUniversalEditCtrl* KxOptionsReportCtrl::CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    KxString key = items.IsEmpty() ? KxString() : GetRowKey(items[0]);
    if (!GetOption(key))
        return nullptr;
    m_pSuppliedEditor = nullptr;
    NotifyParent(CHILD_NEEDS_EDITOR, key);
    const COption* pOption = m_bDeleted ? nullptr : GetOption(key);
    if (!pOption)
        return nullptr;
    CUniversalEditCtrl* pEditor = std::exchange(m_pSuppliedEditor, nullptr);
    if (!pEditor)
    {
        pEditor = new CUniversalEditCtrl();
        pEditor->CreateEditCtrl(this, false, nullptr, pOption->m_bMasked, HasRange(*pOption));
    }
    pEditor->SetValue(GetEditValue(nullptr, nColumn), nullptr);
    return pEditor;
}

bool KxOptionsReportCtrl::ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int /*nColumn*/,
                                         const KxString& value)
{
    KxReportCtrlItem* pRow = items.IsEmpty() ? nullptr : items[0];
    if (!pRow)
        return false;
    const KxString key = GetRowKey(pRow);
    const uint64_t nKind = pRow->m_nData & 0xff;
    KxString text = value;
    if (nKind == ROW_EDIT || nKind == ROW_CHECK_EDIT)
    {
        const bool bCheckEdit = nKind == ROW_CHECK_EDIT;
        ValidateEditText(key, text, bCheckEdit);
        SetOptionValue(key, bCheckEdit ? EncodeCheckEdit(true, text) : text, true);
    }
    NotifyParent(CHILD_EDITED, key);
    return true;
}

bool KxOptionsReportCtrl::HasRange(const COption& option)
{
    return option.m_nMinimum != 0 || option.m_nMaximum != 0;
}

// Keeps a number in its range, and puts the old one back in place of what is none.
void KxOptionsReportCtrl::ValidateEditText(const KxString& key, KxString& text, bool bCheckEdit)
{
    KxString trimmed = key;
    const COption* pOption = GetOption(trimmed);
    if (!pOption || !HasRange(*pOption))
        return;
    if (text.IsNumeric())
        return text.SetNumberInt(std::clamp(text.ToInt(), pOption->m_nMinimum, pOption->m_nMaximum));
    bool bChecked = false;
    if (bCheckEdit)
        GetCheckEditValue(key, bChecked, text);
    else
        text.SetNumberInt(GetOptionInt(key));
}
