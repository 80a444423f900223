#include "KxCoreLib/UI/controls/KxComboBoxListController.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxComboBoxList.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <climits>

namespace
{
constexpr int MAXIMUM_HEIGHT = 400;    // pixels
constexpr int ROOM_BESIDE_TEXT = 16;   // pixels
}   // namespace

static bool ContainsNoCase(const KxStringArray& texts, const KxString& text)
{
    return std::any_of(texts.begin(), texts.end(),
                       [&text](const KxString& other) { return TextEqualsNoCase(other, text); });
}

KxComboBoxListController::KxComboBoxListController(KxComboBox* pOwner, bool bMultipleSelection)
    : KxComboBoxPopupMenuController(pOwner), m_bMultipleSelection(bMultipleSelection)
{
}

KxComboBoxListController::~KxComboBoxListController()
{
    DestroyChildWindow();
}

void KxComboBoxListController::GetAllTexts(KxStringArray& texts)
{
    texts.RemoveAll();
    for (const KxComboBoxListChoice* pChoice : m_choices)
        texts.Add(pChoice->m_text);
}

void KxComboBoxListController::GetAllValues(KxStringArray& values)
{
    values.RemoveAll();
    for (const KxComboBoxListChoice* pChoice : m_choices)
        values.Add(pChoice->m_value);
}

bool KxComboBoxListController::SetSelection(const KxStringArray* pSelected, const KxStringArray* pTexts,
                                            const KxStringArray* pValues)
{
    if (pSelected)
        m_selection = *pSelected;
    if (pTexts)
    {
        m_choices.RemoveAll();
        for (int n = 0; n < pTexts->GetCount(); n++)
            AddChoice((*pTexts)[n], pValues && n < pValues->GetCount() ? (*pValues)[n] : KxString());
    }
    if (pSelected)
        m_pOwner->UpdateText();
    return true;
}

bool KxComboBoxListController::AddChoice(const KxString& text, const KxString& value)
{
    m_choices.Add(new KxComboBoxListChoice{text, value});
    return true;
}

int KxComboBoxListController::GetWidestText()
{
    IKxFont* pFont = m_pOwner->GetFont();
    int nWidest = pFont ? m_pOwner->m_nPreferredWidth * pFont->GetAverageWidth() : 0;
    for (const KxComboBoxListChoice* pChoice : m_choices)
        nWidest = std::max(nWidest, GetTextSize(pChoice->m_text, pFont).cx);
    return nWidest;
}

KxSize KxComboBoxListController::GetComboBoxSize(const KxSizeQuery& query)
{
    KxSize size{};
    if (KxTools::GetSkin())
    {
        const KxRect margins = GetEditTextMargins();
        KxSizeQuery plain = query;
        plain.nFlags |= KxSizeQuery::PLAIN;
        size = {margins.left + margins.right, m_pOwner->GetPreferredSize(plain).cy};
    }
    size.cx = query.nFlags & KxSizeQuery::HEIGHT ? -1 : std::max(GetWidestText(), size.cx) + size.cx;
    return size;
}

bool KxComboBoxListController::OnMouseWheel(int nDelta)
{
    return m_pList && m_pList->ScrollByWheel(int16_t(nDelta), false);
}

void KxComboBoxListController::AppendRow(const KxString& text, bool bSelected)
{
    KxReportCtrlItem* pItem = m_pList->InsertItem(INT_MAX, text);
    if (bSelected && m_bMultipleSelection)
        m_pList->SetItemCheck(pItem, 1);
    else if (bSelected && m_pList->GetSelectedIndex(true) < 0)
        m_pList->SelectItem(pItem, false, 1, false);
}

void KxComboBoxListController::FillList()
{
    const bool bSelectedFirst = m_bMultipleSelection && m_pOwner->m_bSelectedFirst;
    if (bSelectedFirst)
        for (const KxString& text : m_selection)
            AppendRow(text, true);
    for (const KxComboBoxListChoice* pChoice : m_choices)
    {
        const bool bSelected = ContainsNoCase(m_selection, pChoice->m_text);
        if (!bSelectedFirst || !bSelected)
            AppendRow(pChoice->m_text, bSelected);
    }
}

bool KxComboBoxListController::ShowDropDown(int nKey, const KxRect& anchor, bool& bOwnerGone, bool bFlag)
{
    m_bChosen = false;
    return KxComboBoxPopupMenuController::ShowDropDown(nKey, anchor, bOwnerGone, bFlag) && m_bChosen;
}

KxWndPtr KxComboBoxListController::CreateChildWindow(const KxWndPtr& parent)
{
    DestroyChildWindow();
    m_pList = new KxComboBoxList(this);
    m_pList->Create(parent, KxRect{});
    m_pList->SetDataFlags(KXRD_CHANGED);
    m_pList->InsertColumn(0, L"", 0, -1);
    m_pList->SetSingleSelection(true);
    m_pList->SetCheckBoxes(m_bMultipleSelection);
    m_pList->m_bClickTogglesCheck = m_bMultipleSelection;
    m_pList->m_bEditingEnabled = false;
    m_pList->m_bGridLines = false;
    m_pList->ApplyFont(nullptr, false);
    FillList();
    return m_pList;
}

KxSize KxComboBoxListController::GetPreferredSize(const KxSizeQuery& query)
{
    IKxSkinElement* pBar = KxTools::GetSkinPart(L"Scrollbar", L"VerticalBackground");
    const int nBar = pBar ? pBar->GetSize().cx : 16;
    const int nWidth = std::min(3 * m_pOwner->GetWindowRect().GetWidth(), GetWidestText() + nBar + ROOM_BESIDE_TEXT);
    return {std::max(nWidth, 0), m_pList ? std::min(m_pList->GetPreferredSize(query).cy, MAXIMUM_HEIGHT) : 0};
}

void KxComboBoxListController::OnFirstPlaced()
{
    m_pList->EnsureVisible(m_pList->GetSelectedIndex(true), 0, false, 0);
    // Not through the X server: what was typed after it is in the queue already.
    const auto nKey = uint32_t(m_nStartKey);
    if (m_nStartKey != -1 && !m_pList->ProcessKey(nKey, false))
        m_pList->ProcessKey(GetCharFromKey(nKey, false), true);
}

void KxComboBoxListController::ApplySelection()
{
    if (!m_pList)
        return;
    if (!m_bMultipleSelection)
    {
        const int nRow = m_pList->GetSelectedIndex(true);
        if (nRow < 0)
            return;
        m_selection.RemoveAll();
        m_selection.Add(m_pList->GetItemTextAt(nRow, 0));
        return;
    }
    m_selection.RemoveAll();
    for (int n = 0; n < m_pList->GetItemCount(); n++)
        if (m_pList->GetCheck(n) != 0)
            m_selection.Add(m_pList->GetItemTextAt(n, 0));
}

void KxComboBoxListController::DestroyChildWindow()
{
    if (!m_pList)
        return;
    m_pList->DestroyWindow();
    delete m_pList;
    m_pList = nullptr;
}

void KxComboBoxListController::EndMenu(bool bApply)
{
    m_bApplyOnClose = m_bChosen = bApply;
    ClosePopup();
}

// The key comes when the list is closed.
void KxComboBoxListController::PressInOwner(uint32_t nKey)
{
    SendKeyStroke(nKey, m_pOwner->GetTopLevelWindow()->GetHandle());
}

// Takes the choice of a row out of a history for good.
void KxComboBoxListController::RemoveChoice(int nRow)
{
    if (nRow < 0 || !m_pOwner->m_bDeleteRemovesChoice)
        return;
    const KxString text = m_pList->GetItemTextAt(nRow, 0);
    for (int n = 0; n < m_choices.GetCount(); n++)
        if (m_choices[n]->m_text == text)
        {
            m_choices.RemoveAt(n);
            break;
        }
    m_pList->DeleteItem(nRow);
    m_pList->SetItemState(std::min(nRow, m_pList->GetItemCount() - 1), KXRI_SELECTED, KXRI_SELECTED);
}
