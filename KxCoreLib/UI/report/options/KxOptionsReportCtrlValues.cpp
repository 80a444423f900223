/*
 * Reads and changes options by key; their values are kept as text, numbers included. An unknown
 * key is no error: setters then do nothing, and text readers return an empty text. The setters for
 * value, text and type meet in SetOptionField, which shows the change at once only if asked to. A
 * check with an edit field keeps both parts in one value, which EncodeCheckEdit writes and
 * DecodeCheckEdit takes apart.
 */
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

#include <algorithm>

// The largest int means that the caller gives no default, so it cannot be a default itself.
static constexpr int NO_DEFAULT = 0x7fffffff;

void KxOptionsReportCtrl::SplitChoices(const KxString& text, KxStringArray& choices)
{
    choices.Split(text, L"|");
    // Positions count only the parts that remain: in "a||b", b has position 1.
    choices.RemoveEmpty();
}

// Reading

KxString KxOptionsReportCtrl::GetOptionValue(const KxString& key, bool bChoiceText)
{
    // GetOption takes a key that it can change, so it gets a copy and the caller's key stays as it
    // is.
    KxString trimmed = key;
    const COption* pOption = GetOption(trimmed);
    if (!pOption)
        return {};
    if (!bChoiceText)
        return pOption->m_strValue;
    KxStringArray choices;
    SplitChoices(pOption->m_strType, choices);
    // With the type "Small|Medium|Large" a value of 1 gives "Medium", and 3 gives an empty text.
    const int nIndex = pOption->m_strValue.ToInt();
    return nIndex >= 0 && nIndex < choices.GetCount() ? choices[nIndex] : KxString();
}

int KxOptionsReportCtrl::GetOptionInt(const KxString& key)
{
    return GetOptionValue(key, false).ToInt();
}

int KxOptionsReportCtrl::GetOptionIntInRange(const KxString& key, int nMinimum, int nMaximum, int nDefault)
{
    const int nValue = GetOptionInt(key);
    // A value out of range gives the default, not the nearest limit: 12 in 1 to 10 with default 5
    // gives 5. The default itself is not checked.
    return nValue >= nMinimum && nValue <= nMaximum ? nValue : nDefault;
}

bool KxOptionsReportCtrl::GetCheckEditValue(const KxString& key, bool& bChecked, KxString& text)
{
    KxString trimmed = key;
    const COption* pOption = GetOption(trimmed);
    // Both results are set even for an unknown key; only the return value tells that the option is
    // missing.
    DecodeCheckEdit(pOption ? pOption->m_strValue : KxString(), bChecked, text, false, L"");
    return pOption != nullptr;
}

KxString KxOptionsReportCtrl::GetOptionText(const KxString& key)
{
    KxString trimmed = key;
    const COption* pOption = GetOption(trimmed);
    return pOption ? pOption->m_text : KxString();
}

// Changing

void KxOptionsReportCtrl::SetOptionValue(const KxString& key, const KxString& text, bool bRefresh)
{
    SetOptionField(key, &COption::m_strValue, text, bRefresh);
}

void KxOptionsReportCtrl::SetOptionInt(const KxString& key, int nValue, bool bRefresh)
{
    SetOptionValue(key, KxString::FromInt(nValue), bRefresh);
}

void KxOptionsReportCtrl::SetOptionText(const KxString& key, const KxString& text, bool bRefresh)
{
    SetOptionField(key, &COption::m_text, text, bRefresh);
}

void KxOptionsReportCtrl::SetOptionType(const KxString& key, const KxString& type, bool bRefresh)
{
    SetOptionField(key, &COption::m_strType, type, bRefresh);
}

void KxOptionsReportCtrl::SetOptionField(KxString key, KxString COption::*pField, const KxString& text, bool bRefresh)
{
    COption* pOption = GetOption(key);
    if (!pOption)
        return;
    pOption->*pField = text;
    // A refresh walks all rows, so a caller with many changes can leave it to the last one.
    if (bRefresh)
        UpdateRows();
}

void KxOptionsReportCtrl::MakeDropDown(const KxString& key, const KxString& choices, bool bRefresh)
{
    KxReportCtrlItem* pRow = HasOption(key) ? FindRowByKey(key) : nullptr;
    if (!pRow)
        return;
    // The kind changes before the type, because SetOptionType may refresh at once and must find
    // the new kind. The option's value stays and now counts as a position in the choices.
    SetItemData(pRow, ROW_DROP_DOWN);
    SetOptionType(key, choices, bRefresh);
}

// Changes only how an edit row is shown, from the next update on. GetOptionValue still returns the
// real value.
void KxOptionsReportCtrl::SetOptionMasked(const KxString& key, bool bMasked)
{
    KxString trimmed = key;
    if (COption* pOption = GetOption(trimmed))
        pOption->m_bMasked = bMasked;
}

void KxOptionsReportCtrl::SetCheckEditRange(const KxString& key, int nMinimum, int nMaximum, int nDefault)
{
    KxString trimmed = key;
    COption* pOption = GetOption(trimmed);
    if (!pOption)
        return;
    pOption->m_nMinimum = nMinimum;
    // std::clamp needs a maximum that is not below the minimum. With limits 10 and 5 both become
    // 10, and so does the value.
    pOption->m_nMaximum = std::max(nMinimum, nMaximum);
    bool bChecked = false;
    KxString text;
    GetCheckEditValue(key, bChecked, text);
    int nValue = text.ToInt();
    if (nValue >= nMinimum && nValue <= nMaximum)
        return;
    if (nDefault != NO_DEFAULT)
        nValue = nDefault;
    // In 1 to 10, a text of 50 becomes 5 with default 5, and 10 with no default or with default
    // 20. The check stays as it was.
    text.SetNumberInt(std::clamp(nValue, pOption->m_nMinimum, pOption->m_nMaximum));
    pOption->m_strValue = EncodeCheckEdit(bChecked, text);
}

void KxOptionsReportCtrl::AddLink(const KxString& key, const KxString& otherKey, int nKind, const KxString& value)
{
    KxString trimmed = key;
    KxString otherTrimmed = otherKey;
    COption* pOption = GetOption(trimmed);
    // Both options must exist by now, or no link is made. The link keeps the other key as
    // GetOption left it.
    if (pOption && GetOption(otherTrimmed))
        pOption->m_arrLinks.Add(new CLink{otherTrimmed, nKind, value});
}

void KxOptionsReportCtrl::EnableOption(const KxString& key, bool bEnable)
{
    KxReportCtrlItem* pRow = FindRowByKey(key);
    if (!pRow)
        return;
    // This lasts only for an option without links; for others the next UpdateRows works out the
    // grayed bit from the links.
    pRow->m_nFlags = bEnable ? pRow->m_nFlags & ~KXRI_GRAYED : pRow->m_nFlags | KXRI_GRAYED;
    SetDataFlags(KXRD_CHANGED);
}

// Check and text in one value

KxString KxOptionsReportCtrl::EncodeCheckEdit(bool bChecked, const KxString& text)
{
    KxString value;
    // The check comes first, and DecodeCheckEdit relies on that order. The length before the text
    // lets it contain any character.
    value.AppendLengthPrefixedInt(bChecked);
    value.AppendLengthPrefixed(text);
    return value;
}

void KxOptionsReportCtrl::DecodeCheckEdit(KxString value, bool& bChecked, KxString& text, bool bDefault,
                                          const KxString& defaultText)
{
    bChecked = value.TakeLengthPrefixedInt(bDefault, true) != 0;
    text = value.TakeLengthPrefixed(defaultText, true);
}
