#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/report/listedit/KxListEditList.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>
#include <climits>

static constexpr int MAX_MERGED = 1000;   // choices or values with which the choices still become values

KxListEditWnd::KxListEditWnd() = default;

KxListEditWnd::~KxListEditWnd() = default;

// The window

void KxListEditWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
    m_wndCombo = CreateComboBox(false);
    m_wndCombo->m_cueText = Translate(L"Add");
    m_wndCombo->m_bCueTextWhenFocused = m_wndCombo->m_bEnterWanted = true;
    m_wndCombo->AddNotifyCallback(this, NOTIFY_ACCEPTED, &KxListEditWnd::OnComboCommit);
    m_wndCombo->AddNotifyCallback(this, NOTIFY_CANCELLED, &KxListEditWnd::OnComboCancel);
    m_wndCombo->AddNotifyCallback(this, NOTIFY_FOCUS_LOST, &KxListEditWnd::OnFocusLeft);

    m_wndList = AddNew(new KxListEditList(this), KxRect{});
    m_wndList->AddNotifyCallback(this, NOTIFY_FOCUS_LOST, &KxListEditWnd::OnFocusLeft);
    m_wndList->AddNotifyCallback(this, NOTIFY_CHECK_CHANGED, &KxListEditWnd::OnListCheckChanged);
}

void KxListEditWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
    PlaceControlBottom(m_wndCombo, *pLayout, -1);
    PlaceControlFill(m_wndList, *pLayout);
}

bool KxListEditWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    if (!m_bNoBackground)
        pBuffer->FillSolidRect(rect, KxTools::GetColor(KX_COLOR_GROUND));
    DrawControls(pBuffer, rect, pointer);
    return true;
}

KxSize KxListEditWnd::GetPreferredSize(const KxSizeQuery& query)
{
    KxSize size{std::max(GetControlWidth(m_wndCombo), 0), GetControlHeight(m_wndCombo, INT_MAX) + GetSpacing(1)};
    size.cy += m_wndList->GetPreferredSize(query).cy + ScaleForDPI(48);
    KxNumberArray<int> widths;
    KxNumberArray<int> columns;
    if (m_wndList->MeasureColumns(widths, columns, 0, 0, nullptr, KXCS_CONTENT))
        size.cx = std::max(size.cx, (widths.IsEmpty() ? -1 : widths[0]) + ScaleForDPI(32));
    return size;
}

void KxListEditWnd::SetFocus()
{
    m_wndCombo->SetFocus();
}

bool KxListEditWnd::IsEditing()
{
    return m_bTextEditorOpen || (m_wndCombo->HasFocusOrDropDown(false) && !m_wndCombo->GetSelectionText().IsEmpty());
}

bool KxListEditWnd::IsSuggestionShown()
{
    return m_wndCombo->IsSuggestionShown(false);
}

void KxListEditWnd::SetReserveScrollbar(bool bReserve)
{
    m_wndList->m_colors.m_nVScrollbarMode = bReserve ? KXRB_ALWAYS : KXRB_AS_NEEDED;
    m_wndList->SetDataFlags(KXRD_SIZE);
}

// What the parts report

void KxListEditWnd::OnComboCommit()
{
    const KxString text = m_wndCombo->GetWindowText();
    if (text.IsEmpty())
        return Notify(NOTIFY_ACCEPTED);
    AddTexts(text, true);
    if (!IsWindow())
        return;
    m_wndCombo->SelectByText(L"");
    m_wndCombo->TakeFocus(nullptr, -1);
}

void KxListEditWnd::OnComboCancel()
{
    Notify(NOTIFY_CANCELLED);
}

void KxListEditWnd::OnFocusLeft()
{
    const KxWndPtr focus = GetFocusWindow();
    const bool bInside =
        focus.IsValid() && (KxWndTools::IsChildWindow(focus, GetNativeParent(false), false) || focus->IsInMenu());
    if (!m_bTextEditorOpen && !bInside && !m_wndCombo->SuggestionContainsFocus())
        Notify(NOTIFY_FOCUS_LOST);
}

void KxListEditWnd::OnListCheckChanged()
{
    Notify(NOTIFY_LIST_CHANGED);
}

// Values

void KxListEditWnd::SetDataString(const KxString& text, const KxStringArray* pChoices)
{
    m_data.FromString(text);
    if (pChoices)
    {
        m_arrChoices = *pChoices;
        m_arrChoices.Sort(4);
        m_wndCombo->SelectByText(L"", &m_arrChoices);
    }
    if (m_arrChoices.GetCount() <= MAX_MERGED && m_data.m_arrValues.GetCount() <= MAX_MERGED)
        for (const KxString& choice : m_arrChoices)
            if (m_data.Find(choice, false) < 0)
                m_data.m_arrValues.Add({choice, 0});
    FillList(-1, true);
}

void KxListEditWnd::FillList(int nSelectValue, bool bScroll)
{
    m_wndList->SetDataFlags(KXRD_CHANGED);
    m_wndList->DeleteAllItems();
    m_wndList->DeleteAllColumns();
    m_wndList->InsertColumn(0, Translate(L"Name"), 0, -1);
    for (int n = 0; n < m_data.m_arrValues.GetCount(); n++)
    {
        const KxListEditDataValue& value = m_data.m_arrValues[n];
        if (value.m_strText.IsEmpty())
            continue;
        KxReportCtrlItem* pRow = m_wndList->AddItem(value.m_strText, nullptr, -1, uint64_t(n), KXRP_END);
        pRow->SetCheckBits(value.m_nCheck == 1 || value.m_nCheck == 2 ? value.m_nCheck : 0);
    }
    m_wndList->SetDataFlags(KXRD_CHECK);
    if (nSelectValue >= 0)
        m_wndList->SelectItem(m_wndList->FindChildByData(uint64_t(nSelectValue), nullptr), false, KXRS_SELECT, bScroll);
}

void KxListEditWnd::AddTexts(const KxString& text, bool bScroll)
{
    KxStringArray pieces;
    KxListEditData::SplitText(text, pieces);
    // Several texts stay together in an empty list; otherwise they go where they belong.
    const bool bSorted = m_data.m_arrValues.IsEmpty() ? pieces.GetCount() == 1 : m_data.IsSorted();
    int nValue = -1;
    for (const KxString& piece : pieces)
    {
        nValue = m_data.Find(piece, false);
        if (nValue >= 0)
            m_data.m_arrValues[nValue].m_nCheck = 1;
        else
            nValue = bSorted ? m_data.InsertSorted({piece, 1}) : m_data.m_arrValues.Add({piece, 1});
    }
    if (!pieces.IsEmpty())
        FillList(nValue, bScroll);
    Notify(NOTIFY_LIST_CHANGED);
}

void KxListEditWnd::MoveValue(int nTo, int nFrom)
{
    m_data.MoveValue(nTo, nFrom);
}
