#include "KxCoreLib/UI/report/listedit/KxListEditList.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/desktop/CClipboardHelper.h"
#include "KxCoreLib/UI/popups/KxTextPopupWnd.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <utility>

// Commands of the menu. What tells two with one number apart is their data.
enum Command
{
    MOVE = 1000,   // by the data
    RENAME = 2000,
    CHECK_ALL = 3000,   // the data: the new state
    EDIT_AS_TEXT = 4000,
    SORT = 5000,
    ADD = 6000,
    COPY = 7000,
    PASTE = 7001,
};
static constexpr int MAX_RECENT_ITEMS = 3;

static void AddRecentItems(IKxMenu* pMenu, const KxListEditWnd& owner)
{
    KxStringArray recent;
    owner.m_data.GetRecentChoices(recent, owner.m_arrChoices, false);
    for (int n = 0; n < std::min(recent.GetCount(), MAX_RECENT_ITEMS); n++)
    {
        const bool bAdded = owner.m_data.Find(recent[n], true) >= 0;
        KxString name = recent[n];
        name.Replace(L"&", L"&&");   // "R&B" has no mnemonic
        KxString text = Translate(L"Add: ") + name;
        if (bAdded)
            text += Translate(L" [already added]");
        pMenu->AppendItem(ADD, text, bAdded ? KXMI_DISABLED : 0u, 0, recent[n]);
    }
    if (!recent.IsEmpty())
        pMenu->AppendSeparator();
}

static void AddRowItems(IKxMenu* pMenu, bool bOrdered)
{
    const uint32_t nFlags = bOrdered ? 0u : KXMI_DISABLED;
    pMenu->AppendItem(MOVE, Translate(L"Move Up"), nFlags, -1);
    pMenu->AppendItem(MOVE, Translate(L"Move Down"), nFlags, 1);
    pMenu->AppendItem(
        0, Translate(bOrdered ? L"(drag items to reorder list)" : L"(ordering disabled for multiple selections)"),
        KXMI_DISABLED);
    pMenu->AppendSeparator();
    pMenu->AppendItem(RENAME, Translate(L"Rename"));
    pMenu->AppendSeparator();
}

static void AddListItems(IKxMenu* pMenu, bool bOrdered)
{
    pMenu->AppendItem(SORT, Translate(L"Sort All"), bOrdered ? 0u : KXMI_DISABLED);
    pMenu->AppendItem(CHECK_ALL, Translate(L"Check All"), 0, true);
    pMenu->AppendItem(CHECK_ALL, Translate(L"Uncheck All"), 0, false);
    pMenu->AppendSeparator();
    pMenu->AppendItem(COPY, Translate(L"Copy All To Clipboard"));
    pMenu->AppendItem(PASTE, Translate(L"Paste All From Clipboard"));
    pMenu->AppendSeparator();
    pMenu->AppendItem(EDIT_AS_TEXT, Translate(L"Edit All With Text Editor..."));
}

void KxListEditList::RunContextMenu(const KxPoint& screen)
{
    KxPoint point = screen;
    ScreenToClient(point);
    int nColumn = -1;
    KxReportCtrlItem* pRow = screen == KxPoint{0, 0} ? GetSelectedItem(false) : ItemFromPoint(point, &nColumn);

    KxMenuManager manager;
    IKxMenu* pMenu = manager.CreateRootMenu(this, nullptr);
    const bool bOrdered = m_pOwner->m_data.m_bOrdered;
    AddRecentItems(pMenu, *m_pOwner);
    if (pRow)
        AddRowItems(pMenu, bOrdered);
    AddListItems(pMenu, bOrdered);

    KxRect anchor{point.x - 12, point.y - 12, point.x + 13, point.y + 13};
    if (pRow)
        anchor = GetShownRect(pRow);
    ClientToScreen(anchor);
    const KxMenuInfoEx chosen = manager.TrackPopupMenu(anchor.GetTopLeft(), {anchor.right, anchor.bottom});
    if (IsWindow() && !chosen.m_aryPathData.IsEmpty())
        RunCommand(chosen.m_nID, int(chosen.m_aryPathData[chosen.m_aryPathData.GetCount() - 1]), chosen.m_strData);
}

void KxListEditList::RunCommand(int nCommand, int nData, const KxString& text)
{
    KxListEditData& data = m_pOwner->m_data;
    KxString clipboard;
    switch (nCommand)
    {
    case MOVE:
        return MoveSelectedValue(nData);
    case RENAME:
        BeginEditItem(GetSelectedItem(false), 0, false);
        return;
    case CHECK_ALL:
        CheckAllItems(nData);
        return;
    case EDIT_AS_TEXT:
        return EditAsText();
    case SORT:
        data.Sort();
        return m_pOwner->FillList(-1, true);
    case ADD:
        return m_pOwner->AddTexts(text, true);
    case COPY:
        CClipboardHelper::StringToClipboard(data.ToText(true));
        return;
    case PASTE:
        if (!CClipboardHelper::StringFromClipboard(clipboard) || clipboard.IsEmpty())
            return;
        ReplaceValues(clipboard);
        return m_pOwner->Notify(NOTIFY_LIST_CHANGED);
    default:
        return;
    }
}

// Past the values without a text, which have no row.
void KxListEditList::MoveSelectedValue(int nStep)
{
    KxReportCtrlItem* pRow = GetSelectedItem(false);
    const int nFrom = GetValueIndex(pRow);
    const int nTo = GetValueIndex(nStep < 0 ? GetPrevSibling(pRow) : GetNextSibling(pRow));
    if (nFrom < 0)
        return;
    const bool bMoved = nTo >= 0 && m_pOwner->m_data.MoveValue(nTo, nFrom);
    m_pOwner->FillList(bMoved ? nTo : nFrom, true);
}

void KxListEditList::ReplaceValues(const KxString& text)
{
    m_pOwner->m_data.FromText(text);
    if (!m_pOwner->m_data.m_bOrdered)
        m_pOwner->m_data.Sort();
    m_pOwner->FillList(-1, true);
}

void KxListEditList::EditAsText()
{
    const bool bWasOpen = std::exchange(m_pOwner->m_bTextEditorOpen, true);
    KxTextPopupWnd popup;
    const int nResult =
        popup.DoModal(m_pOwner->m_data.ToText(true), KxTextPopupWnd::EDIT, Translate(L"Text"), {480, 320});
    if (!IsWindow())
        return;
    m_pOwner->m_bTextEditorOpen = bWasOpen;
    if (nResult == KxPopupWnd::RESULT_OK)
        ReplaceValues(popup.GetText());
}
