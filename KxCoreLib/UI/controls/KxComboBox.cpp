#include "KxCoreLib/UI/controls/KxComboBox.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxComboBoxListController.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/system/KxRegistryKey.h"

#include <algorithm>
#include <string_view>

namespace
{
// Since the drop-down was closed: the press that closed it arrives here too, and must not open it again.
constexpr double BUTTON_REST = 100;   // ms
constexpr double CLICK_REST = 500;
}   // namespace

static int FindExact(const KxStringArray& texts, const KxString& text)
{
    for (int n = 0; n < texts.GetCount(); n++)
        if (texts[n] == text)
            return n;
    return -1;
}

KxComboBox::KxComboBox()
{
    m_nPreferredWidth = 4;
    SetController(new KxComboBoxListController(this, false), KxOwnedPtr<KxComboBoxController>::OWNED);
}

KxComboBox::~KxComboBox() = default;

bool KxComboBox::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxComboBox") || KxEditCtrl::IsKindOf(pClassName);
}

bool KxComboBox::Create(const KxWndPtr& parent, bool bListStyle)
{
    m_nColorScheme = DRAWN_FRAME;
    m_bListStyle = bListStyle;
    m_nReadOnly = bListStyle ? NO_CARET : WRITABLE;
    m_bSuggestions = !bListStyle;
    return KxControlWnd::Create(parent);
}

void KxComboBox::SetController(KxComboBoxController* pController, uint32_t nOwnership)
{
    m_pController.Set(pController, nOwnership);
}

void KxComboBox::AddChoice(const KxString& text, const KxString& value)
{
    if (m_pController)
        m_pController->AddChoice(text, value);
}

void KxComboBox::SetChoices(const KxStringArray& texts, const KxStringArray* pValues)
{
    if (m_pController)
        m_pController->SetSelection(nullptr, &texts, pValues);
}

void KxComboBox::RemoveAllChoices()
{
    const KxStringArray none;
    if (m_pController)
        m_pController->SetSelection(&none, &none, nullptr);
}

void KxComboBox::GetAllTexts(KxStringArray& texts)
{
    texts.RemoveAll();
    if (m_pController)
        m_pController->GetAllTexts(texts);
}

int KxComboBox::GetCount()
{
    KxStringArray texts;
    GetAllTexts(texts);
    return texts.GetCount();
}

void KxComboBox::SelectByText(const KxString& text, const KxStringArray* pTexts, const KxStringArray* pValues)
{
    KxStringArray selected;
    for (int nStart = 0; nStart < text.GetLength();)
    {
        const int nFound = m_separator.IsEmpty() ? -1 : text.Find(m_separator, nStart);
        const int nEnd = nFound < 0 ? text.GetLength() : nFound;
        if (nEnd > nStart)
            selected.Add(text.Mid(nStart, nEnd - nStart));
        nStart = nEnd + std::max(m_separator.GetLength(), 1);
    }
    if (m_pController)
        m_pController->SetSelection(&selected, pTexts, pValues);
}

bool KxComboBox::SetCurSel(int nIndex)
{
    KxStringArray texts;
    GetAllTexts(texts);
    const bool bValid = nIndex >= 0 && nIndex < texts.GetCount();
    KxStringArray selected;
    if (bValid)
        selected.Add(texts[nIndex]);
    if (m_pController)
        m_pController->SetSelection(&selected, nullptr, nullptr);
    return bValid;
}

bool KxComboBox::SelectByValue(const KxString& value)
{
    KxStringArray values;
    values.Add(value);
    return SelectByValues(values);
}

bool KxComboBox::SelectByValues(const KxStringArray& values)
{
    KxStringArray texts;
    KxStringArray known;
    GetAllTexts(texts);
    if (m_pController)
        m_pController->GetAllValues(known);
    KxStringArray selected;
    for (const KxString& value : values)
    {
        const int nIndex = FindExact(known, value);
        if (nIndex >= 0)
            selected.Add(texts[nIndex]);
    }
    if (m_pController)
        m_pController->SetSelection(&selected, nullptr, nullptr);
    return selected.GetCount() == values.GetCount();
}

void KxComboBox::GetSelectedTexts(KxStringArray& texts)
{
    texts.RemoveAll();
    if (m_pController)
        m_pController->GetSelectedTexts(texts);
}

KxString KxComboBox::GetSelectionText()
{
    KxStringArray texts;
    GetSelectedTexts(texts);
    KxString joined;
    for (const KxString& text : texts)
        joined += joined.IsEmpty() ? text : m_separator + text;
    return joined;
}

int KxComboBox::GetCurSel()
{
    KxStringArray selected;
    GetSelectedTexts(selected);
    KxStringArray texts;
    GetAllTexts(texts);
    return selected.IsEmpty() ? -1 : FindExact(texts, selected[0]);
}

void KxComboBox::GetSelectedIndices(KxArray<int>& indices)
{
    indices.RemoveAll();
    KxStringArray selected;
    GetSelectedTexts(selected);
    KxStringArray texts;
    GetAllTexts(texts);
    for (const KxString& text : selected)
    {
        const int nIndex = FindExact(texts, text);
        if (nIndex >= 0)
            indices.Add(nIndex);
    }
}

KxString KxComboBox::GetCurSelValue()
{
    const int nIndex = GetCurSel();
    KxStringArray values;
    if (m_pController)
        m_pController->GetAllValues(values);
    return nIndex >= 0 && nIndex < values.GetCount() ? values[nIndex] : KxString();
}

void KxComboBox::GetSelectedValues(KxStringArray& values)
{
    values.RemoveAll();
    KxArray<int> indices;
    GetSelectedIndices(indices);
    KxStringArray known;
    if (m_pController)
        m_pController->GetAllValues(known);
    for (const int nIndex : indices)
        values.Add(known[nIndex]);
}

void KxComboBox::UpdateText()
{
    if (!m_bUpdatingText)
    {
        m_bUpdatingText = true;
        SetText(GetSelectionText(), NORMAL, false);
        m_bUpdatingText = false;
    }
    Redraw();
}

void KxComboBox::OnTextChanged()
{
    if (!m_bUpdatingText)
    {
        m_bUpdatingText = true;
        SelectByText(GetText(false, PLAIN));
        m_bUpdatingText = false;
    }
    KxEditCtrl::OnTextChanged();
}

bool KxComboBox::ShowDropDown(bool bShow, int nKey)
{
    if (bShow)
        return !m_bDropDownOpen && m_pController && RunDropDown(nKey);
    if (!m_bDropDownOpen)
        return false;
    m_pController->CloseDropDown();
    Redraw();
    return true;
}

bool KxComboBox::RunDropDown(int nKey)
{
    const KxString before = GetSelectionText();
    m_bDropDownOpen = true;   // before the focus moves: it must not end the editing
    SetFocus();
    if (IsWindow() && m_pSuggestion)
        m_pSuggestion->HidePopup();
    if (IsWindow())
    {
        Redraw();
        Notify(NOTIFY_DROP_DOWN_OPENING);
    }
    bool bOwnerGone = !IsWindow();
    const bool bChosen = !bOwnerGone && m_pController->ShowDropDown(nKey, GetWindowRect(), bOwnerGone, true);
    if (bOwnerGone || !IsWindow())
        return false;

    const bool bChanged = GetSelectionText() != before;
    if (bChanged)   // else what was typed stays as it is
        UpdateText();
    if (bChanged && IsWindow())
        Notify(NOTIFY_DROP_DOWN_CHANGED);
    if (!IsWindow())
        return false;
    if (m_pSuggestion)
        m_pSuggestion->HidePopup();
    m_bDropDownOpen = false;
    m_closeTimer.emplace();
    Redraw();

    const KxWndPtr focus = ::GetFocusWindow(true);
    if (!focus)
        SetFocus();
    else if (!HasFocusOrDropDown(true))
        OnKillFocus(focus);
    if (IsWindow() && !m_bListStyle)
    {
        MoveCaretToEnd();
        Focus(0);
    }
    if (IsWindow())
        Notify(NOTIFY_DROP_DOWN_CLOSED);
    if (IsWindow() && m_bListStyle && !IsKeyDown(KEY_TAB))
        Notify(bChosen || bChanged ? NOTIFY_ACCEPTED : NOTIFY_CANCELLED);
    return IsWindow();
}

// The press that closed the drop-down must not open it again.
bool KxComboBox::IsRested(double nMilliseconds)
{
    return !m_closeTimer || m_closeTimer->GetElapsedMs() >= nMilliseconds;
}

bool KxComboBox::ToggleDropDown()
{
    if (m_bDropDownOpen)
        ShowDropDown(false, -1);
    else if (IsRested(BUTTON_REST))
        ShowDropDown(true, -1);
    return true;
}

void KxComboBox::SaveHistory(const KxString& keyPath)
{
    KxStringArray texts;
    GetAllTexts(texts);
    const KxString selected = GetSelectionText();
    for (int n = texts.GetCount() - 1; n >= 0; n--)
        if (TextEqualsNoCase(texts[n], selected))
            texts.RemoveAt(n);
    if (!selected.IsEmpty())
        texts.InsertAt(0, selected);

    KxRegistryKey key(keyPath, true);
    key.DeleteAllValues();
    for (int n = 0; n < texts.GetCount(); n++)
        key.SetString(FormatString(L"%d", n), texts[n]);
}

void KxComboBox::LoadHistory(const KxString& keyPath, const KxString* pSelect)
{
    KxRegistryKey key(keyPath, false);
    KxStringArray names;
    key.GetValueNames(names);
    // The store may sort "10" before "2".
    std::sort(names.begin(), names.end(), [](const KxString& a, const KxString& b) { return a.ToInt() < b.ToInt(); });
    KxStringArray texts;
    for (const KxString& name : names)
    {
        KxString text = key.GetString(name);
        text.Trim();
        if (!text.IsEmpty())
            texts.Add(text);
    }
    KxStringArray selected;
    if (pSelect || !texts.IsEmpty())
        selected.Add(pSelect ? *pSelect : texts[0]);
    m_bDeleteRemovesChoice = true;
    if (m_pController)
        m_pController->SetSelection(&selected, &texts, nullptr);
}

void KxComboBox::UpdateHoverFromPoint(const KxPoint& point)
{
    if (m_dropDownButton)
    {
        m_dropDownButton->EnableWindow(IsWindowEnabled(false));
        m_dropDownButton->SetPushed(m_bDropDownOpen);
        m_dropDownButton->SetHot(GetClientRect().Contains(point) || HasFocusOrDropDown(true));
    }
    KxEditCtrl::UpdateHoverFromPoint(point);
}

void KxComboBox::OnClick(const KxPoint& point, int nButton, int nCount)
{
    KxEditCtrl::OnClick(point, nButton, nCount);
    if (IsWindow() && m_bListStyle && nButton == BUTTON_LEFT && IsRested(CLICK_REST))
        ToggleDropDown();
}

int64_t KxComboBox::OnMouseWheel(int16_t nDelta, const KxPoint& /*point*/)
{
    if (m_bListStyle)
    {
        const int nLast = GetCount() - 1;
        if (nLast >= 0)
            SetCurSel(std::clamp(GetCurSel() + (nDelta < 0 ? 1 : -1), 0, nLast));
    }
    else if (m_bDropDownOpen)
        m_pController->OnMouseWheel(nDelta);
    else
        ShowDropDown(true, -1);
    return 0;
}

void KxComboBox::OnUninitialize()
{
    if (m_bDropDownOpen)
        m_pController->CloseDropDown();
    KxEditCtrl::OnUninitialize();
}

KxSize KxComboBox::GetPreferredSize(const KxSizeQuery& query)
{
    const bool bPlain = (query.nFlags & KxSizeQuery::PLAIN) != 0;
    return bPlain || !m_pController ? KxEditCtrl::GetPreferredSize(query) : m_pController->GetComboBoxSize(query);
}

bool KxComboBox::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxEditCtrl::GetWantsSpecialKey(nKeysym) || (nKeysym == KEY_RETURN && m_bDropDownOpen);
}

bool KxComboBox::DrawFrame(CGDIBuffer* pBuffer, const KxRect& rect, KxPoint mouse)
{
    KxEditFrameStyle style;
    style.m_bComboBox = true;
    style.m_bEnabled = IsEnabled();
    style.m_bFocused = m_bDropDownOpen;
    style.m_bHot = rect.Contains(mouse) || HasFocusOrDropDown(true);
    style.m_bFormatFlag = m_pController && m_pController->UsesAlternateFormat();
    DrawEditFrame(pBuffer, rect, m_bListStyle ? GetSelectionText() : KxString(), style);
    return !m_bListStyle;
}

bool KxComboBox::HasFocusOrDropDown(bool bIncludeDropDown)
{
    return (bIncludeDropDown && m_pController && m_pController->IsFocusInDropDown()) ||
           HasFocus(bIncludeDropDown, true);
}

int64_t KxComboBox::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    // Fields leave keys with Alt alone.
    if (nKey != KEY_DOWN || !IsKeyDown(KEY_MENU))
        return KxEditCtrl::OnKeyDown(nKey, nRepeat, nFlags);
    ShowDropDown(true, -1);
    return 0;
}

bool KxComboBox::ProcessKey(int nKey, bool bControl, bool bShift)
{
    if (m_pSuggestion && m_pSuggestion->ProcessKey(nKey))
        return true;
    const bool bLetter = nKey >= 'A' && nKey <= 'Z' && !bControl;
    if (nKey == KEY_DOWN || nKey == KEY_F4 || (m_bListStyle && (nKey == KEY_RETURN || nKey == KEY_RIGHT || bLetter)))
    {
        ShowDropDown(true, bLetter ? nKey : -1);
        return true;
    }
    return KxEditCtrl::ProcessKey(nKey, bControl, bShift);
}

void KxComboBox::ShowContextMenu(KxPoint screen)
{
    if (!m_bListStyle)
        KxEditCtrl::ShowContextMenu(screen);
}

bool KxComboBox::GetAutoCompleteList(KxStringArray& candidates)
{
    GetAllTexts(candidates);
    return true;
}
