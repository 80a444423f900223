#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"
#include "KxCoreLib/UI/report/options/IKxOptionsStore.h"

#include <memory>

static constexpr wchar_t COMMAND_LIST[] = L"COMMAND LIST";
static constexpr wchar_t MULTI_SELECT[] = L"MULTISELECT";

// Choices have no keyword: they are the type.
static uint64_t GetKindOfType(const KxString& type, bool bDropDown)
{
    static constexpr struct
    {
        const wchar_t* m_pType;
        KxOptionsReportCtrl::RowKind m_kind;
    } KINDS[] = {
        {L"", KxOptionsReportCtrl::ROW_CHECK},
        {L"COMMAND", KxOptionsReportCtrl::ROW_COMMAND},
        {L"CUSTOM MENU", KxOptionsReportCtrl::ROW_CUSTOM_MENU},
        {L"FILESYSTEM PATH", KxOptionsReportCtrl::ROW_FOLDER},
        {L"EDIT", KxOptionsReportCtrl::ROW_EDIT},
        {L"CHECK EDIT", KxOptionsReportCtrl::ROW_CHECK_EDIT},
        {L"STATIC", KxOptionsReportCtrl::ROW_STATIC},
    };
    for (const auto& entry : KINDS)
        if (type == entry.m_pType)
            return entry.m_kind;
    if (type.StartsWith(COMMAND_LIST, true))
        return KxOptionsReportCtrl::ROW_COMMAND_LIST;
    if (type.StartsWith(MULTI_SELECT, true))
        return KxOptionsReportCtrl::ROW_MULTI_SELECT;
    return bDropDown ? KxOptionsReportCtrl::ROW_DROP_DOWN : KxOptionsReportCtrl::ROW_CHOICE_LIST;
}

// Rows

bool KxOptionsReportCtrl::AddOption(const KxString& key, COption* pOption, intptr_t nPosition, bool bDropDown)
{
    std::unique_ptr<COption> pOwned(pOption);
    if (!pOption || key.IsEmpty())
        return false;
    if (IsWindow())
        AddOptionRows(key, pOption, nPosition, bDropDown);
    m_options.SetAt(key, pOwned.release());
    return true;
}

void KxOptionsReportCtrl::AddOptionRows(const KxString& key, COption* pOption, intptr_t nPosition, bool bDropDown)
{
    const uint64_t nKind = GetKindOfType(pOption->m_strType, bDropDown);
    KxStringArray choices;
    SplitChoices(pOption->m_strType, choices);
    if (nKind == ROW_COMMAND_LIST || nKind == ROW_MULTI_SELECT)
    {
        choices.RemoveAt(0);   // the keyword has done its work
        pOption->m_strType = choices.Join(L"|");
    }
    KxReportCtrlItem* pRow = AddRow(GetLastPart(key), AddPathLabels(key, nPosition), nKind, key, nPosition);
    if (nKind != ROW_CHOICE_LIST)
        return;
    for (int n = 0; n < choices.GetCount(); n++)
        AddRow(choices[n], pRow, uint64_t(n) << 8 | ROW_CHOICE, key, KXRP_END);
    ExpandItem(pRow);
}

KxReportCtrlItem* KxOptionsReportCtrl::AddRow(const KxString& text, KxReportCtrlItem* pParent, uint64_t nKind,
                                              const KxString& key, intptr_t nPosition)
{
    KxReportCtrlItem* pRow = AddItem(text, pParent, 0, nKind, nPosition);
    m_rowKeys.SetAt(pRow, key);
    return pRow;
}

KxReportCtrlItem* KxOptionsReportCtrl::AddPathLabels(const KxString& key, intptr_t nPosition)
{
    KxStringArray parts;
    parts.Split(key, m_separator);
    parts.RemoveEmpty();
    KxReportCtrlItem* pParent = nullptr;
    KxString path;
    for (int n = 0; n < parts.GetCount() - 1 && IsWindow(); n++)
    {
        path += n > 0 ? m_separator + parts[n] : parts[n];
        if (KxReportCtrlItem* pFound = FindChildByText(parts[n], pParent))
        {
            pParent = pFound;
            continue;
        }
        m_bLabelRows = true;
        pParent = AddRow(parts[n], pParent, ROW_LABEL, path, nPosition);
        m_bLabelRows = false;
        if (!HasOption(path))
            m_options.SetAt(path, new COption);
    }
    return pParent;
}

KxString KxOptionsReportCtrl::GetLastPart(const KxString& key) const
{
    KxStringArray parts;
    parts.Split(key, m_separator);
    parts.RemoveEmpty();
    return parts.IsEmpty() ? KxString() : parts[parts.GetCount() - 1];
}

// Options of each type

bool KxOptionsReportCtrl::AddTypedOption(const KxString& key, const KxString& value, const KxString& type,
                                         intptr_t nPosition, bool bDropDown)
{
    COption* pOption = new COption;
    pOption->m_strValue = value;
    pOption->m_strType = type;
    return AddOption(key, pOption, nPosition, bDropDown);
}

bool KxOptionsReportCtrl::AddIntOption(const KxString& key, int nValue, const KxString& type, intptr_t nPosition,
                                       bool bDropDown)
{
    return AddTypedOption(key, KxString::FromInt(nValue), type, nPosition, bDropDown);
}

bool KxOptionsReportCtrl::AddCheckOption(const KxString& key, bool bChecked, intptr_t nPosition)
{
    return AddIntOption(key, bChecked, L"", nPosition, false);
}

bool KxOptionsReportCtrl::AddStaticOption(const KxString& key, intptr_t nPosition)
{
    return AddIntOption(key, 0, L"STATIC", nPosition, false);
}

bool KxOptionsReportCtrl::AddEditOption(const KxString& key, const KxString& text, intptr_t nPosition)
{
    return AddTypedOption(key, text, L"EDIT", nPosition, false);
}

bool KxOptionsReportCtrl::AddPasswordOption(const KxString& key, const KxString& text, intptr_t nPosition)
{
    COption* pOption = new COption;
    pOption->m_strValue = text;
    pOption->m_strType = L"EDIT";
    pOption->m_bMasked = true;
    return AddOption(key, pOption, nPosition, false);
}

bool KxOptionsReportCtrl::AddNumberOption(const KxString& key, int nValue, intptr_t nPosition, int nMinimum,
                                          int nMaximum)
{
    COption* pOption = new COption;
    pOption->m_strValue.SetNumberInt(nValue);
    pOption->m_strType = L"EDIT";
    pOption->m_nMinimum = nMinimum;
    pOption->m_nMaximum = nMaximum;
    return AddOption(key, pOption, nPosition, false);
}

bool KxOptionsReportCtrl::AddCheckEditOption(const KxString& key, bool bChecked, const KxString& text,
                                             intptr_t nPosition)
{
    return AddTypedOption(key, EncodeCheckEdit(bChecked, text), L"CHECK EDIT", nPosition, false);
}

bool KxOptionsReportCtrl::AddMultiSelectOption(const KxString& key, const KxStringArray& chosen,
                                               const KxStringArray& offered, intptr_t nPosition)
{
    return AddTypedOption(key, chosen.Join(L"|"), KxString(MULTI_SELECT) + L"|" + offered.Join(L"|"), nPosition, false);
}

bool KxOptionsReportCtrl::AddFolderOption(const KxString& key, const KxString& folder, bool bLabelled,
                                          intptr_t nPosition)
{
    COption* pOption = new COption;
    pOption->m_text = bLabelled ? GetLastPart(key) + L": " + folder : folder;
    pOption->m_strValue = folder;
    pOption->m_strType = L"FILESYSTEM PATH";
    return AddOption(key, pOption, nPosition, false);
}

bool KxOptionsReportCtrl::AddCommandOption(const KxString& key, intptr_t nPosition)
{
    return AddTypedOption(key, GetLastPart(key), L"COMMAND", nPosition, false);
}

bool KxOptionsReportCtrl::AddCustomMenuOption(const KxString& key, intptr_t nPosition)
{
    return AddTypedOption(key, GetLastPart(key), L"CUSTOM MENU", nPosition, false);
}

bool KxOptionsReportCtrl::AddCommandListOption(const KxString& key, const KxString& commands, intptr_t nPosition)
{
    return AddTypedOption(key, GetLastPart(key), KxString(COMMAND_LIST) + L"|" + commands, nPosition, false);
}

bool KxOptionsReportCtrl::AddStoredOption(const KxString& key, int nId, const KxString& type, intptr_t nPosition,
                                          bool bDropDown)
{
    COption* pOption = new COption;
    pOption->m_nStoreId = nId;
    pOption->m_strValue.SetNumberInt(m_pStore ? m_pStore->GetInt(nId, 0) : 0);
    pOption->m_strType = type;
    return AddOption(key, pOption, nPosition, bDropDown);
}

bool KxOptionsReportCtrl::AddStoredCheckEditOption(const KxString& key, int nId, bool bChecked, const KxString& text,
                                                   intptr_t nPosition)
{
    bool bStoredCheck = bChecked;
    KxString storedText = text;
    if (m_pStore)
        DecodeCheckEdit(m_pStore->GetString(nId, 0, L""), bStoredCheck, storedText, bChecked, text);
    COption* pOption = new COption;
    pOption->m_nStoreId = nId;
    pOption->m_strValue = EncodeCheckEdit(bStoredCheck, storedText);
    pOption->m_strType = L"CHECK EDIT";
    return AddOption(key, pOption, nPosition, false);
}
