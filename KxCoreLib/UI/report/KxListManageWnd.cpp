/*
 * Builds the window that shows the entries and their commands, and lays it out as a column of
 * buttons beside the list or, where the column is too high, as a single button that opens a menu.
 * Clicks and activated rows end in ExecuteCommand, with the translated text naming the command.
 * The owner has to be set before OnInitialize runs, because that fills the list. The flags for
 * moving and nesting have to be set before SetButtons, which reads them once.
 */
#include "KxCoreLib/UI/report/KxListManageWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/report/IListManageOwner.h"
#include "KxCoreLib/UI/report/KxListManageList.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <utility>

static constexpr int BUTTON_GAP = 2;

namespace
{
// Answers in place of the owner, who may be gone with the window.
class Nobody final : public IListManageOwner
{
};
}   // namespace

KxListManageWnd::KxListManageWnd() = default;

KxListManageWnd::~KxListManageWnd() = default;

void KxListManageWnd::operator delete(KxListManageWnd* pWnd, std::destroying_delete_t tag)
{
    static Nobody nobody;
    pWnd->m_pOwner = &nobody;
    pWnd->RemoveAllControls();   // before the window that they ask goes
    KxControlWnd::operator delete(pWnd, tag);
}

bool KxListManageWnd::Create(const KxWndPtr& parent, IListManageOwner* pOwner)
{
    // Stored first, since OnInitialize ends in a Refresh that asks the owner for its entries.
    m_pOwner = pOwner;
    return Create(parent);
}

void KxListManageWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
    m_wndList = AddNew(new KxListManageList(this), KxRect{});
    m_wndList->m_bBorder = true;
    m_wndList->m_bHeaderVisible = m_wndList->m_bGridLines = false;
    m_wndList->m_bDragReorder = true;
    m_wndList->SetChecksSelect(true);
    m_wndList->AddNotifyCallback(this, NOTIFY_ITEM_ACTIVATED, &KxListManageWnd::OnItemActivated);
    m_commandsButton = CreateButton(Translate(L"Commands..."));
    m_commandsButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxListManageWnd::OnCommandsButtonClick);
    // The 0 asks for the first row to be selected. Refresh then tells the owner about the
    // selection, even if the list is empty, so the owner must be ready for that call here.
    Refresh(true, 0);
}

void KxListManageWnd::EnableWindow(bool bEnable)
{
    KxControlWnd::EnableWindow(bEnable);
    // The children are tested because they don't exist until OnInitialize has run.
    if (m_wndList)
        m_wndList->EnableWindow(bEnable);
    if (m_commandsButton)
        m_commandsButton->EnableWindow(bEnable);
    // Has to come last: an enabled window doesn't make each command available, so the buttons are
    // judged anew one by one.
    UpdateButtons();
}

// Buttons

void KxListManageWnd::SetButtons(bool bAdd, bool bEdit, bool bRemove, bool bPreset, bool bMoveUp, bool bMoveDown,
                                 bool bRemoveAll)
{
    // The old buttons leave the window before the records that point to them are deleted. Commands
    // added with AddButton go as well.
    for (KxListManageButtonInfo* pCommand : m_commands)
        RemoveControl(pCommand->m_button, true);
    m_commands.RemoveAll();
    const struct
    {
        bool m_bWanted;
        const wchar_t* m_pText;
    } aTop[] = {{bAdd, L"Add..."},
                {bEdit, L"Edit..."},
                {bRemove, L"Remove"},
                {bRemoveAll, L"Remove All"},
                {bPreset, L"Preset"}};
    for (const auto& command : aTop)
        if (command.m_bWanted)
            AddCommand(Translate(command.m_pText), true);
    AddDivider(true);
    // Read at this moment only: changing m_bAllowMoving or m_bAllowNesting later needs another
    // call of SetButtons to add or drop these commands.
    if (m_bAllowMoving)
    {
        // With bMoveUp false the command only loses its button and stays in the menu, whereas a
        // false bAdd or bEdit above leaves the command out altogether.
        AddCommand(Translate(L"Move Up"), false, bMoveUp);
        AddCommand(Translate(L"Move Down"), false, bMoveDown);
    }
    if (m_bAllowNesting)
    {
        AddDivider(false);
        AddCommand(Translate(L"Nest"), false);
        AddCommand(Translate(L"Unnest"), false);
    }
    RecalcLayout(false);
    UpdateButtons();
}

// Adds a command behind the existing ones. Unlike SetButtons, this doesn't itself ask for a new
// layout.
void KxListManageWnd::AddButton(const KxString& text, bool bTopGroup, bool bInColumn, bool bInMenu)
{
    AddCommand(text, bTopGroup, bInColumn, bInMenu);
    UpdateButtons();
}

// Every command gets a record, but only those in the column get a button. Code that uses m_button
// must therefore test it or m_bInColumn first.
void KxListManageWnd::AddCommand(const KxString& text, bool bTopGroup, bool bInColumn, bool bInMenu)
{
    KxListManageButtonInfo* pCommand = new KxListManageButtonInfo;
    m_commands.Add(pCommand);
    pCommand->m_text = text;
    pCommand->m_bTopGroup = bTopGroup;
    pCommand->m_bInColumn = bInColumn;
    pCommand->m_bInMenu = bInMenu;
    if (!bInColumn)
        return;   // never seen
    pCommand->m_button = CreateButton(text);
    pCommand->m_button->AddNotifyCallback(this, NOTIFY_CLICKED, &KxListManageWnd::OnButtonClick);
}

void KxListManageWnd::AddDivider(bool bTopGroup)
{
    // Has no button; ShowCommandsMenu recognises it by its text and puts a separator there.
    AddCommand(DIVIDER, bTopGroup, false);
}

void KxListManageWnd::UpdateButtons()
{
    const int nSelection = GetSelectedIndex();
    for (KxListManageButtonInfo* pCommand : m_commands)
    {
        // The owner is asked only for commands with a button and while the window is enabled. It
        // may replace the buttons while it answers, hence the second test below.
        const bool bEnable =
            pCommand->m_button && IsWindowEnabled(false) && IsCommandEnabled(pCommand->m_text, nSelection);
        if (pCommand->m_button)   // still
            pCommand->m_button->EnableWindow(bEnable);
    }
}

void KxListManageWnd::OnButtonClick(KxCallbackParams& params)
{
    for (const KxListManageButtonInfo* pCommand : m_commands)
        if (pCommand->m_button.Get() == params.m_pWindow)
            return ExecuteCommand(KxString(pCommand->m_text), params.m_pWindow->GetWindowRect());
}

void KxListManageWnd::OnCommandsButtonClick()
{
    ShowCommandsMenu(m_commandsButton->GetWindowRect());
}

void KxListManageWnd::OnItemActivated()
{
    const KxPoint cursor = GetCursorScreenPos();
    // Activating a selected entry edits it; with nothing selected it offers to add one. The anchor
    // is an empty rectangle at the pointer.
    const KxString command = Translate(GetSelectedIndex() >= 0 ? L"Edit..." : L"Add...");
    if (IsCommandEnabled(command, GetSelectedIndex()))
        ExecuteCommand(command, KxRect::At(cursor, {0, 0}));
}

// Layout

int KxListManageWnd::GetButtonColumnHeight()
{
    // Dividers and commands for the menu only are not in the column and take up no height.
    const auto isInColumn = [](const KxListManageButtonInfo* pCommand) { return pCommand->m_bInColumn; };
    const int nButtons = int(std::count_if(m_commands.begin(), m_commands.end(), isInColumn));
    return GetItemsExtent(nButtons, GetDefaultButtonHeight(), BUTTON_GAP);
}

void KxListManageWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
    const KxSize room = pLayout->GetRemainingRect().GetSize();
    // The column is used only if all its buttons fit into the height; otherwise the single button
    // stands for all commands.
    const bool bColumn = GetButtonColumnHeight() <= room.cy;
    int nWidth = bColumn ? 0 : GetControlWidth(m_commandsButton);
    for (const KxListManageButtonInfo* pCommand : m_commands)
        if (bColumn && pCommand->m_bInColumn)
            nWidth = std::max(nWidth, GetControlWidth(pCommand->m_button));
    // The column is as wide as its widest button but takes at most six tenths of the room: with
    // 200 available and a button of 150, it gets 120. The width stays 0 if no command has a
    // button, and the list then fills everything.
    if (nWidth > 0)
        PlaceButtons(pLayout->SplitRight(std::min(room.cx * 6 / 10, nWidth), GetSpacing(1)), bColumn);
    else
        m_commandsButton->ShowWindow(SHOW_HIDDEN);
    PlaceControlFill(m_wndList, *pLayout);
}

void KxListManageWnd::PlaceButtons(CLayoutHelper column, bool bColumn)
{
    const int nHeight = GetDefaultButtonHeight();
    m_commandsButton->ShowWindow(SHOW_HIDDEN);
    if (!bColumn)
        SetControlRect(m_commandsButton, column.TakeFromTop(nHeight), false);
    // The upper group is placed from the top in the order of the commands. The column was passed
    // by value, so what is taken here doesn't change the caller's layout.
    for (const KxListManageButtonInfo* pCommand : m_commands)
        if (!bColumn && pCommand->m_bInColumn)
            pCommand->m_button->ShowWindow(SHOW_HIDDEN);
        else if (pCommand->m_bInColumn && pCommand->m_bTopGroup)
            SetControlRect(pCommand->m_button, column.TakeFromTop(nHeight, -1, BUTTON_GAP), false);
    // Runs backwards because each button taken from the bottom lands above the one before. Move
    // Down is placed before Move Up and so ends up beneath it.
    for (int n = m_commands.GetCount() - 1; n >= 0 && bColumn; n--)
        if (m_commands[n]->m_bInColumn && !m_commands[n]->m_bTopGroup)
            SetControlRect(m_commands[n]->m_button, column.TakeFromBottom(nHeight, -1, BUTTON_GAP), false);
}

// The list

int KxListManageWnd::GetSelectedIndex()
{
    return m_wndList ? m_wndList->GetSelectedIndex(false) : -1;
}

// Needs the list, so OnInitialize must have run; the same holds for CheckAllItems.
void KxListManageWnd::SelectIndex(int nIndex)
{
    m_wndList->SetCurSel(nIndex, true);
}

void KxListManageWnd::CheckAllItems(bool bCheck)
{
    m_wndList->CheckAllItems(bCheck);
}

KxListManageList* KxListManageWnd::GetList() const
{
    return m_wndList.Get();
}
