#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/controls/KxCheckbox.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxComboBoxListController.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxNativeEvent.h"

#include <algorithm>

namespace
{
constexpr uint32_t SHOW_INACTIVE = POS_SHOW | POS_NO_ACTIVATE;
constexpr int WIDTH = 12;   // average characters
constexpr int LEAST_LINES = 6;

// Other check boxes tell nobody that the focus left them.
class EditorCheckbox : public KxCheckbox
{
public:
    void OnKillFocus(const KxWndPtr& next) override
    {
        KxCheckbox::OnKillFocus(next);
        Notify(NOTIFY_FOCUS_LOST);
    }
};
}   // namespace

CUniversalEditCtrl::CUniversalEditCtrl(bool bReadOnly, bool bInPlace) : m_bReadOnly(bReadOnly), m_bInPlace(bInPlace) {}

CUniversalEditCtrl::~CUniversalEditCtrl()
{
    RemoveAllControls();   // before the controller that the combo box uses
}

// Creating

bool CUniversalEditCtrl::CreateEditorWindow(int nKind, const KxWndPtr& parent)
{
    if (!CreateEx(EX_STYLE_NO_ACTIVATE, L"Velmora Universal Edit Class", L"", STYLE_CHILD | STYLE_CLIP_CHILDREN, {},
                  parent))
        return false;
    m_nKind = nKind;
    return true;
}

bool CUniversalEditCtrl::CreateEditor(int nKind, const KxWndPtr& parent)
{
    switch (nKind)
    {
    case EDIT:
    case MULTI_LINE_EDIT:
        return CreateEditCtrl(parent, nKind == MULTI_LINE_EDIT);
    case COMBO_BOX:
    case DROP_DOWN_LIST:
        return CreateComboBox(parent, nKind == DROP_DOWN_LIST);
    case LIST_EDITOR:
        return CreateListEditor(parent);
    case CHECK_LIST:
    case CHOICE_LIST:
        return CreateListComboBox(parent, nKind == CHECK_LIST);
    case CHECK_BOX:
        return CreateCheckBox(parent);
    default:
        return false;
    }
}

bool CUniversalEditCtrl::CreateEditCtrl(const KxWndPtr& parent, bool bMultiLine, KxEditCtrl* pExisting, bool bPassword,
                                        bool bValidate)
{
    if (!CreateEditorWindow(bMultiLine ? MULTI_LINE_EDIT : EDIT, parent))
        return false;
    m_edit = pExisting ? pExisting : new KxEditCtrl;
    if (pExisting)
        pExisting->SetParent(this);
    else
    {
        m_edit->m_bMultiLine = bMultiLine;
        m_edit->m_bEnterWanted = m_bInPlace;
        m_edit->m_nReadOnly = m_bReadOnly ? KxEditCtrl::READ_ONLY : KxEditCtrl::WRITABLE;
        m_edit->m_bPassword = bPassword;
        m_edit->m_bValidate = bValidate;
        m_edit->m_nPreferredWidth = WIDTH;
        m_edit->Create(this);
    }
    AddControl(m_edit, true);
    m_edit->AddNotifyCallback(this, NOTIFY_ACCEPTED, &CUniversalEditCtrl::OnAccept);
    m_edit->AddNotifyCallback(this, NOTIFY_CANCELLED, &CUniversalEditCtrl::OnCancel);
    m_edit->AddNotifyCallback(this, NOTIFY_FOCUS_LOST, &CUniversalEditCtrl::OnEditFocusLost);
    m_edit->AddNotifyCallback(this, NOTIFY_TEXT_CHANGED, &CUniversalEditCtrl::OnEditTextChanged);
    return true;
}

bool CUniversalEditCtrl::HostComboBox(bool bListStyle, bool bMultipleSelection)
{
    m_combo = AddNew<KxComboBox>(bListStyle);
    m_combo->m_bEnterWanted = m_bInPlace;
    m_combo->m_separator = m_separator;
    m_pComboController = std::make_unique<KxComboBoxListController>(m_combo.Get(), bMultipleSelection);
    m_combo->SetController(m_pComboController.get(), 0);
    m_combo->AddNotifyCallback(this, NOTIFY_ACCEPTED, &CUniversalEditCtrl::OnAccept);
    m_combo->AddNotifyCallback(this, NOTIFY_CANCELLED, &CUniversalEditCtrl::OnCancel);
    m_combo->AddNotifyCallback(this, NOTIFY_FOCUS_LOST, &CUniversalEditCtrl::OnControlFocusLost);
    m_combo->AddNotifyCallback(this, NOTIFY_TEXT_CHANGED, &CUniversalEditCtrl::OnComboTextChanged);
    m_combo->AddNotifyCallback(this, NOTIFY_DROP_DOWN_OPENING, &CUniversalEditCtrl::OnDropDownOpened);
    return true;
}

bool CUniversalEditCtrl::CreateComboBox(const KxWndPtr& parent, bool bListStyle)
{
    if (!CreateEditorWindow(bListStyle ? DROP_DOWN_LIST : COMBO_BOX, parent) || !HostComboBox(bListStyle, false))
        return false;
    m_bDropDownOnShow = bListStyle;
    return true;
}

bool CUniversalEditCtrl::CreateListComboBox(const KxWndPtr& parent, bool bMultipleSelection)
{
    if (!CreateEditorWindow(bMultipleSelection ? CHECK_LIST : CHOICE_LIST, parent) ||
        !HostComboBox(true, bMultipleSelection))
        return false;
    m_combo->m_bSelectedFirst = false;
    return true;
}

bool CUniversalEditCtrl::CreateListEditor(const KxWndPtr& parent)
{
    if (!CreateEditorWindow(LIST_EDITOR, parent))
        return false;
    m_listEditor = new KxListEditWnd;
    m_listEditor->m_bNoBackground = !m_bInPlace;
    AddNew(m_listEditor.Get());
    m_listEditor->SetReserveScrollbar(true);
    m_listEditor->AddNotifyCallback(this, NOTIFY_ACCEPTED, &CUniversalEditCtrl::OnAccept);
    m_listEditor->AddNotifyCallback(this, NOTIFY_CANCELLED, &CUniversalEditCtrl::OnCancel);
    m_listEditor->AddNotifyCallback(this, NOTIFY_LIST_CHANGED, &CUniversalEditCtrl::OnListChanged);
    m_listEditor->AddNotifyCallback(this, NOTIFY_FOCUS_LOST, &CUniversalEditCtrl::OnControlFocusLost);
    return true;
}

bool CUniversalEditCtrl::CreateCheckBox(const KxWndPtr& parent)
{
    if (!CreateEditorWindow(CHECK_BOX, parent))
        return false;
    m_checkbox = AddNew<EditorCheckbox>(Translate(L"Value")).Get();
    m_checkbox->AddNotifyCallback(this, NOTIFY_CLICKED, &CUniversalEditCtrl::OnCheckClicked);
    m_checkbox->AddNotifyCallback(this, NOTIFY_FOCUS_LOST, &CUniversalEditCtrl::OnControlFocusLost);
    return true;
}

KxWnd* CUniversalEditCtrl::GetHosted() const
{
    for (const KxWndPtr* pControl : {static_cast<const KxWndPtr*>(&m_edit), static_cast<const KxWndPtr*>(&m_listEditor),
                                     static_cast<const KxWndPtr*>(&m_combo), static_cast<const KxWndPtr*>(&m_checkbox)})
        if (pControl->IsValid())
            return pControl->Get();
    return nullptr;
}

// The value

bool CUniversalEditCtrl::SetValue(const KxString& value, const KxStringArray* pChoices)
{
    KxStringArray values;
    if (!value.IsEmpty())
        values.Add(value);
    return SetValues(values, pChoices);
}

bool CUniversalEditCtrl::SetValues(const KxStringArray& values, const KxStringArray* pChoices)
{
    const KxString joined = values.Join(m_separator);
    if (m_edit)
        m_edit->SetText(joined, KxEditCtrl::SILENT, false);
    if (m_edit && m_nKind == EDIT)
        m_edit->SelectAll();
    if (m_listEditor)
        m_listEditor->SetDataString(joined, pChoices);
    if (m_combo)
    {
        if (m_nKind == CHECK_LIST)
            m_combo->SelectByText(joined, pChoices);   // the owner may have them in one text, as GetValue gives them
        else
            m_pComboController->SetSelection(&values, pChoices, nullptr);
        m_combo->SelectAll();
    }
    if (m_checkbox)
        m_checkbox->SetCheck(joined.ToInt() != 0 ? KxCheckbox::CHECKED : KxCheckbox::UNCHECKED);
    return true;
}

KxString CUniversalEditCtrl::GetValue()
{
    KxStringArray values;
    GetValues(values);
    return values.Join(m_separator);
}

bool CUniversalEditCtrl::GetValues(KxStringArray& values)
{
    values.RemoveAll();
    if (m_edit)
        values.Add(m_edit->GetWindowText());
    if (m_listEditor)
        values.Add(m_listEditor->GetDataString());
    if (m_combo)
        m_combo->GetSelectedTexts(values);
    if (m_checkbox)
        values.Add(m_checkbox->m_nCheck == KxCheckbox::CHECKED ? L"1" : L"0");
    return true;
}

void CUniversalEditCtrl::CloseDropDown()
{
    if (m_combo)
        m_combo->ShowDropDown(false, -1);
}

void CUniversalEditCtrl::SetSeparator(const KxString& separator)
{
    m_separator = separator;
    if (m_combo)
        m_combo->m_separator = separator;
}

void CUniversalEditCtrl::SetSelectedFirst(bool bSelectedFirst)
{
    if (m_combo)
        m_combo->m_bSelectedFirst = bSelectedFirst;
}

void CUniversalEditCtrl::AddDropDownCallback(KxCallbackWnd* pTarget, const KxCallbackHandler& handler)
{
    if (m_combo)
        m_combo->AddNotifyCallback(pTarget, NOTIFY_DROP_DOWN_OPENING, handler);
}

// The window

bool CUniversalEditCtrl::ShowEditor(const KxRect& rect, bool bGrowToPreferred, bool bFocus)
{
    KxRect place = rect;
    if (bGrowToPreferred)
    {
        const KxSize size = GetPreferredSize({});
        place.right = std::max(place.right, place.left + size.cx);
        place.bottom = std::max(place.bottom, place.top + size.cy);
    }
    SetWindowPos(place, SHOW_INACTIVE, {});
    if (bFocus && IsWindow())
        SetFocus();
    if (bFocus && IsWindow() && m_bDropDownOnShow)
        m_combo->ShowDropDown(true, -1);
    return true;
}

KxSize CUniversalEditCtrl::GetPreferredSize(const KxSizeQuery& query)
{
    KxWnd* pHosted = GetHosted();
    KxSize size = pHosted ? pHosted->GetPreferredSize(query) : KxSize{-1, -1};
    if (m_nKind == MULTI_LINE_EDIT)
        size.cy = std::max(size.cy, GetTextLinesHeight(LEAST_LINES));
    return size;
}

void CUniversalEditCtrl::OnSize(CLayoutHelper* pLayout)
{
    if (KxWnd* pHosted = GetHosted())
        PlaceControlFill(pHosted, *pLayout);
}

void CUniversalEditCtrl::SetFocus()
{
    m_bMovingFocus = true;
    KxControlsWnd::SetFocus();
    m_bMovingFocus = false;
}

void CUniversalEditCtrl::OnSetFocus(const KxWndPtr& /*previous*/)
{
    if (KxWnd* pHosted = GetHosted())
        pHosted->SetFocus();
}

void CUniversalEditCtrl::OnUninitialize()
{
    const KxWndPtr parent = GetParent();
    if (parent && HasFocusInside())
        parent->SetFocus();
    KxControlsWnd::OnUninitialize();
}

// Keys, before the hosted control sees them

bool CUniversalEditCtrl::IsOpenInside() const
{
    KxEditCtrl* pEdit = m_combo ? m_combo.Get() : m_edit.Get();
    return pEdit && (pEdit->m_bDropDownOpen || pEdit->IsSuggestionShown(false));
}

bool CUniversalEditCtrl::PreTranslateMessage(KxNativeEvent* pEvent)
{
    uint32_t nCharacter = 0;
    uint32_t nKey = 0;
    KxWndTools::TranslateKey(pEvent, &nCharacter, &nKey);
    if (pEvent->GetMessage() != KX_MESSAGE_KEY_DOWN)
        return KxControlsWnd::PreTranslateMessage(pEvent);
    const KxWndPtr focus = ::GetFocusWindow();
    bool bNavigates = false;
    switch (nKey)
    {
    case KEY_TAB:
        return !(focus && focus->GetWantsSpecialKey(nKey)) && Tell(IUniversalEditNotification::NAVIGATION_KEY, KEY_TAB);
    case KEY_UP:
    case KEY_DOWN:
        bNavigates = (m_nKind == EDIT || m_nKind == COMBO_BOX || m_nKind == CHECK_LIST || m_nKind == CHOICE_LIST) &&
                     !IsOpenInside() && !IsKeyDown(KEY_SHIFT) && !IsKeyDown(KEY_MENU);
        break;
    case KEY_HOME:
    case KEY_END:
        bNavigates = m_nKind != MULTI_LINE_EDIT && IsKeyDown(KEY_CONTROL);
        break;
    case KEY_PAD_PAGE_UP:
    case KEY_PAD_PAGE_DOWN:
        bNavigates = m_nKind != MULTI_LINE_EDIT && !IsOpenInside();
        break;
    case KEY_ESCAPE:   // ends the editing, not the dialog around it
        if (!m_bInPlace || IsOpenInside() || (focus && focus->GetWantsSpecialKey(nKey)))
            break;
        OnCancel();
        return true;
    case KEY_RETURN:
        if (!m_bInPlace || !m_checkbox)
            break;
        OnAccept();
        return true;
    default:
        break;
    }
    if (!bNavigates)
        return KxControlsWnd::PreTranslateMessage(pEvent);
    Tell(IUniversalEditNotification::NAVIGATION_KEY, int(nKey));
    return true;
}

// What the hosted control tells

bool CUniversalEditCtrl::Tell(int nCode, int nKey)
{
    return m_pNotification && IsCreated(true) && m_pNotification->OnEditNotification(this, nCode, nKey);
}

void CUniversalEditCtrl::OnEditTextChanged()
{
    Tell(IUniversalEditNotification::VALUE_CHANGED);
}

void CUniversalEditCtrl::OnComboTextChanged()
{
    Tell(IUniversalEditNotification::VALUE_CHANGED);
}

void CUniversalEditCtrl::OnCheckClicked()
{
    Tell(IUniversalEditNotification::VALUE_CHANGED);
}

void CUniversalEditCtrl::OnListChanged()
{
    Tell(IUniversalEditNotification::VALUE_CHANGED);
}

void CUniversalEditCtrl::OnDropDownOpened()
{
    Tell(IUniversalEditNotification::LIST_OPENED);
}

void CUniversalEditCtrl::OnAccept()
{
    m_nEndReason = ACCEPTED;
    if (IsKeyDown(KEY_CONTROL))
        Tell(IUniversalEditNotification::NAVIGATION_KEY, KEY_RETURN);
    else
        Tell(IUniversalEditNotification::EDITING_ENDED);
}

void CUniversalEditCtrl::OnCancel()
{
    m_nEndReason = CANCELLED;
    Tell(IUniversalEditNotification::EDITING_ENDED);
}

void CUniversalEditCtrl::OnEditFocusLost()
{
    if (!m_bMovingFocus && !HasFocusInside())
        Tell(IUniversalEditNotification::FOCUS_LEFT);
}

void CUniversalEditCtrl::OnControlFocusLost()
{
    OnEditFocusLost();
}
