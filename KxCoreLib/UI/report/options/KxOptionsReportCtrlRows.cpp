/*
 * Keeps the rows of an options list in step with the options that their keys name. OnUpdate runs
 * UpdateRows, which works out image, text and flags for each row and writes them back only where
 * something differs. The low byte of a row's data tells its kind, and for ROW_CHOICE the bits
 * above it hold the number of the choice. Options linked to others also decide here whether their
 * row is hidden or grayed.
 */
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

static constexpr wchar_t VALUE_ALONE[] = L"$$$value_with_no_label$$$";   // a text that stands for the chosen value
static constexpr int MASK_LENGTH = 8;

// Frames of the image list
enum RowImage
{
    IMAGE_UNCHECKED = 2,
    IMAGE_CHECKED,
    IMAGE_NOT_CHOSEN,
    IMAGE_CHOSEN,
    IMAGE_COMMAND,
    IMAGE_MENU,
    IMAGE_EDIT,
    IMAGE_STATIC,
};

bool KxOptionsReportCtrl::OnUpdate()
{
    // The rows change first, so that the base class already works with their new images, texts and
    // flags.
    UpdateRows();
    return KxReportCtrlEx::OnUpdate();
}

bool KxOptionsReportCtrl::UpdateRows()
{
    if (!IsWindow())
        return false;
    SetDataFlags(KXRD_CHANGED);
    bool bChanged = false;
    for (KxReportCtrlItem* pRow = GetFirstItem(); pRow; pRow = GetNextItem(pRow))
    {
        KxString key = GetRowKey(pRow);
        const COption* pOption = GetOption(key);
        const uint64_t nKind = pRow->m_nData & 0xff;
        const int nImage = pOption ? GetShownImage(pRow->m_nData, key) : -1;
        const KxString text = pOption ? GetShownText(nKind, key, *pOption) : KxString();
        // Links are worked out anew on each pass. A row whose option has none keeps the flags that
        // others gave it.
        const uint32_t nFlags =
            pOption && !pOption->m_arrLinks.IsEmpty() ? ApplyLinks(pRow->m_nFlags, *pOption) : pRow->m_nFlags;
        // Without this comparison each pass would mark the layout dirty, even when nothing had
        // changed.
        const bool bSameText = text.IsEmpty() || text == GetItemText(pRow, 0);
        if (nImage == pRow->m_nImage && nFlags == pRow->m_nFlags && bSameText)
            continue;
        SetItemImage(pRow, nImage);
        pRow->m_nFlags = nFlags;
        if (!bSameText)
            SetItemText(pRow, 0, text);
        bChanged = true;
    }
    if (bChanged)
        SetLayoutDirty();
    return true;
}

int KxOptionsReportCtrl::GetShownImage(uint64_t nKind, const KxString& key)
{
    switch (nKind & 0xff)
    {
    case ROW_CHECK:
        return GetOptionInt(key) != 0 ? IMAGE_CHECKED : IMAGE_UNCHECKED;
    case ROW_CHOICE:
        // Data with 2 above the low byte stands for choice 2, so this row shows as chosen while
        // the option's value reads as 2.
        return GetOptionInt(key) == int(nKind >> 8) ? IMAGE_CHOSEN : IMAGE_NOT_CHOSEN;
    case ROW_CHECK_EDIT:
    {
        bool bChecked = false;
        KxString text;
        GetCheckEditValue(key, bChecked, text);
        return bChecked ? IMAGE_CHECKED : IMAGE_UNCHECKED;
    }
    case ROW_COMMAND:
    case ROW_FOLDER:
        return IMAGE_COMMAND;
    case ROW_DROP_DOWN:
    case ROW_COMMAND_LIST:
    case ROW_MULTI_SELECT:
    case ROW_CUSTOM_MENU:
        return IMAGE_MENU;
    case ROW_EDIT:
        return IMAGE_EDIT;
    case ROW_STATIC:
        return IMAGE_STATIC;
    default:
        return -1;
    }
}

KxString KxOptionsReportCtrl::GetLabel(const KxString& key) const
{
    return m_separator.IsEmpty() ? key : key.RightOfLastChar(m_separator[0]);
}

// Empty: the row keeps the text that it has.
KxString KxOptionsReportCtrl::GetShownText(uint64_t nKind, const KxString& key, const COption& option)
{
    const KxString& text = option.m_text;
    switch (nKind)
    {
    case ROW_CHOICE:
        return {};   // the text is that of the whole list
    case ROW_COMMAND:
    case ROW_CUSTOM_MENU:
    case ROW_COMMAND_LIST:
    case ROW_FOLDER:
        return text.IsEmpty() ? option.m_strValue : text;
    case ROW_MULTI_SELECT:
    {
        KxStringArray chosen;
        // A value of "red||blue" loses its empty part and is shown as "red;blue" after the label.
        SplitChoices(option.m_strValue, chosen);
        return GetLabel(key) + L": " + chosen.Join(L";");
    }
    case ROW_DROP_DOWN:
    {
        // The value of a drop-down is a position, and true asks for the text there. Out of range
        // this is empty; with VALUE_ALONE the row then keeps its old text.
        KxString choice = GetOptionValue(key, true);
        choice.Replace(m_separator, L" - ");
        if (text == VALUE_ALONE)
            return choice;
        return text.IsEmpty() ? GetLabel(key) + L": " + choice : text;
    }
    case ROW_EDIT:
    {
        if (!text.IsEmpty())
            return text;
        KxString value = option.m_strValue;
        if (option.m_bMasked)
        {
            // The circles replace the whole value, so the row shows neither its text nor its
            // length.
            value.Empty();
            value.PrependChars(0x25cf, MASK_LENGTH);
        }
        KxString label = GetLabel(key);
        // Replace changes the label itself and returns how often it did. With value 5, "Wait %s s"
        // becomes "Wait 5 s", and "Wait" becomes "Wait: 5".
        return label.Replace(L"%s", value) > 0 ? label : label + L": " + value;
    }
    case ROW_CHECK_EDIT:
    {
        if (!text.IsEmpty())
            return text;
        bool bChecked = false;
        KxString value;
        GetCheckEditValue(key, bChecked, value);
        KxString shown;
        shown.Format(GetLabel(key), value);
        return shown;
    }
    default:
        return text;
    }
}

uint32_t KxOptionsReportCtrl::ApplyLinks(uint32_t nFlags, const COption& option)
{
    // By the kind of link: whether there is one, and whether one matches.
    bool aFound[CLink::DISABLE_IF + 1] = {};
    bool aMatched[CLink::DISABLE_IF + 1] = {};
    for (const CLink* pLink : option.m_arrLinks)
    {
        // Other kinds would index outside the arrays. A link to an option that does not exist
        // counts as no link, so a SHOW_IF of that sort hides nothing.
        if (pLink->m_nKind < CLink::SHOW_IF || pLink->m_nKind > CLink::DISABLE_IF || !HasOption(pLink->m_otherKey))
            continue;
        aFound[pLink->m_nKind] = true;
        // One match is enough among links of a kind: with SHOW_IF for 1 and for 2 the row shows at
        // either value and hides at 3.
        aMatched[pLink->m_nKind] |= GetOptionValue(pLink->m_otherKey, false) == pLink->m_strValue;
    }
    // A matching HIDE_IF wins over a matching SHOW_IF, as DISABLE_IF does over ENABLE_IF below.
    const bool bHidden =
        (nFlags & ROW_FILTERED) || aMatched[CLink::HIDE_IF] || (aFound[CLink::SHOW_IF] && !aMatched[CLink::SHOW_IF]);
    const bool bDisabled = aMatched[CLink::DISABLE_IF] || (aFound[CLink::ENABLE_IF] && !aMatched[CLink::ENABLE_IF]);
    // Both bits go before they are set again, or a row once hidden or grayed would stay so after
    // its condition has passed.
    nFlags &= ~uint32_t(KXRI_HIDDEN | KXRI_GRAYED);
    return nFlags | (bHidden ? KXRI_HIDDEN : 0u) | (bDisabled ? KXRI_GRAYED : 0u);
}

KxRect KxOptionsReportCtrl::GetRowScreenRect(KxReportCtrlItem* pRow)
{
    KxReportCtrlPartRects parts;
    // No row, or one without part rectangles, gives an empty rectangle.
    if (!pRow || !pRow->GetPartRects(this, parts))
        return {};
    KxRect rect = parts.row;
    rect.left = parts.text.left;
    ClientToScreen(rect);
    return rect;
}
