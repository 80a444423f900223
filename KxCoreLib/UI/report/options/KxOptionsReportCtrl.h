#pragma once

#include "KxCoreLib/UI/popups/menu/IKxMenuCallback.h"
#include "KxCoreLib/UI/report/KxReportCtrlEx.h"
#include "KxCoreLib/text/KxStringMap.h"

class IKxOptionsStore;

// A page of settings as a tree. An option is known by its path, with '\\' between the parts; all values are texts. The
// type of an option is a keyword ("EDIT", "COMMAND") or its choices with '|' between them.
class KxOptionsReportCtrl : public KxReportCtrlEx, public IKxMenuCallback
{
public:
    // Shows or enables an option by the value of another one.
    struct CLink
    {
        enum Kind
        {
            SHOW_IF = 1,
            HIDE_IF = 2,
            ENABLE_IF = 3,
            DISABLE_IF = 4
        };

        KxString m_otherKey;
        int m_nKind = 0;
        KxString m_strValue;
    };

    struct COption
    {
        KxString m_text;   // shown in place of label and value
        KxString m_strValue;
        int m_nStoreId = -1;
        KxString m_strType;
        int m_nMinimum = 0;   // both 0: no range
        int m_nMaximum = 0;
        bool m_bMasked = false;   // a password
        KxOwnedPtrArray<CLink> m_arrLinks;
    };

    // What a row is; kept as its value. A choice of a list has its index above the low byte.
    enum RowKind : uint64_t
    {
        ROW_LABEL = 1,
        ROW_CHECK = 2,
        ROW_CHOICE = 3,
        ROW_CHOICE_LIST = 4,
        ROW_COMMAND = 5,
        ROW_DROP_DOWN = 6,
        ROW_EDIT = 7,
        ROW_CHECK_EDIT = 8,
        ROW_COMMAND_LIST = 9,
        ROW_MULTI_SELECT = 10,
        ROW_FOLDER = 11,
        ROW_STATIC = 13,
        ROW_CUSTOM_MENU = 14
    };

    // What the parent is told.
    enum ChildNotification
    {
        CHILD_COMMAND = 1,
        CHILD_EDITED = 3,
        CHILD_CHANGED = 4,
        CHILD_LIST_COMMAND = 5,
        CHILD_NEEDS_EDITOR = 6
    };

    // Records and rows (KxOptionsReportCtrl.cpp)
    KxOptionsReportCtrl();
    ~KxOptionsReportCtrl() override;
    KxReportCtrlItem* CreateItem(KxReportCtrlItem* pParent) override;
    bool OnItemDeleted(KxReportCtrlItem* pItem) override;
    void SetPathSeparator(const KxString& separator) { m_separator = separator; }
    void SetOptionsStore(IKxOptionsStore* pStore) { m_pStore = pStore; }
    COption* GetOption(KxString& key);   // cuts separators off the end of the key
    bool HasOption(const KxString& key) const;
    KxString GetRowKey(KxReportCtrlItem* pRow) const;
    KxReportCtrlItem* FindRowByKey(const KxString& key);
    bool FinishOptions(const KxStringArray* pExpand, const KxStringArray* pCollapse, bool bSort);
    bool FilterRows(const KxString& search);
    bool SaveToStore();
    void DeleteOptionRows(const KxString& key);
    bool DeleteEmptyTopRows();
    void Clear(bool bSave);

    // Adding (KxOptionsReportCtrlAdd.cpp). The position is one of KxReportPosition or the row to insert after.
    bool AddOption(const KxString& key, COption* pOption, intptr_t nPosition, bool bDropDown);   // takes the record
    bool AddTypedOption(const KxString& key, const KxString& value, const KxString& type, intptr_t nPosition,
                        bool bDropDown);
    bool AddIntOption(const KxString& key, int nValue, const KxString& type, intptr_t nPosition, bool bDropDown);
    bool AddCheckOption(const KxString& key, bool bChecked, intptr_t nPosition);
    bool AddStaticOption(const KxString& key, intptr_t nPosition);
    bool AddEditOption(const KxString& key, const KxString& text, intptr_t nPosition);
    bool AddPasswordOption(const KxString& key, const KxString& text, intptr_t nPosition);
    bool AddNumberOption(const KxString& key, int nValue, intptr_t nPosition, int nMinimum, int nMaximum);
    bool AddCheckEditOption(const KxString& key, bool bChecked, const KxString& text, intptr_t nPosition);
    bool AddMultiSelectOption(const KxString& key, const KxStringArray& chosen, const KxStringArray& offered,
                              intptr_t nPosition);
    bool AddFolderOption(const KxString& key, const KxString& folder, bool bLabelled, intptr_t nPosition);
    bool AddCommandOption(const KxString& key, intptr_t nPosition);
    bool AddCustomMenuOption(const KxString& key, intptr_t nPosition);
    bool AddCommandListOption(const KxString& key, const KxString& commands, intptr_t nPosition);
    bool AddStoredOption(const KxString& key, int nId, const KxString& type, intptr_t nPosition, bool bDropDown);
    bool AddStoredCheckEditOption(const KxString& key, int nId, bool bChecked, const KxString& text,
                                  intptr_t nPosition);
    KxReportCtrlItem* AddPathLabels(const KxString& key, intptr_t nPosition);

    // Values (KxOptionsReportCtrlValues.cpp). An unknown key gives an empty text, 0 or false, and changes nothing.
    KxString GetOptionValue(const KxString& key, bool bChoiceText);
    int GetOptionInt(const KxString& key);
    int GetOptionIntInRange(const KxString& key, int nMinimum, int nMaximum, int nDefault);
    bool GetCheckEditValue(const KxString& key, bool& bChecked, KxString& text);
    KxString GetOptionText(const KxString& key);
    void SetOptionValue(const KxString& key, const KxString& text, bool bRefresh);
    void SetOptionInt(const KxString& key, int nValue, bool bRefresh);
    void SetOptionText(const KxString& key, const KxString& text, bool bRefresh);
    void SetOptionType(const KxString& key, const KxString& type, bool bRefresh);
    void MakeDropDown(const KxString& key, const KxString& choices, bool bRefresh);
    void SetOptionMasked(const KxString& key, bool bMasked);
    void SetCheckEditRange(const KxString& key, int nMinimum, int nMaximum, int nDefault);
    void AddLink(const KxString& key, const KxString& otherKey, int nKind, const KxString& value);
    void EnableOption(const KxString& key, bool bEnable);
    static KxString EncodeCheckEdit(bool bChecked, const KxString& text);
    static void SplitChoices(const KxString& text, KxStringArray& choices);   // at each '|', without empty ones
    static void DecodeCheckEdit(KxString value, bool& bChecked, KxString& text, bool bDefault,
                                const KxString& defaultText);

    // Behaviour (KxOptionsReportCtrlInput.cpp)
    bool ProcessClick(KxReportCtrlItem* pRow, const KxPoint& point) override;
    bool ProcessKey(uint32_t nKey, bool bFromChar) override;
    KxString GetEditValue(KxReportCtrlItem* pItem, int nColumn) override;
    CUniversalEditCtrl* CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn) override;
    bool ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int nColumn, const KxString& value) override;
    bool OnMenuOpening(KxMenuInfoEx& info) override;
    bool OnKeepOpenItem(KxMenuItem* pItem) override;
    bool NotifyParent(int nCode, const KxString& text);
    void SetSuppliedEditor(CUniversalEditCtrl* pEditor) { m_pSuppliedEditor = pEditor; }   // during CHILD_NEEDS_EDITOR
    const KxRect& GetCommandRect() const { return m_commandRect; }   // of the row clicked last, on the screen

    // What the rows show (KxOptionsReportCtrlRows.cpp)
    bool OnUpdate() override;
    bool UpdateRows();
    KxRect GetRowScreenRect(KxReportCtrlItem* pRow);

private:
    using COptionMap = KxStringToOwnedPtrMap<KxString, false, COption>;
    using CRowMap = KxMap<KxReportCtrlItem*, KxReportCtrlItem*, KxString, const KxString&>;

    static constexpr uint32_t ROW_FILTERED = 0x10000;   // beside KXRI_HIDDEN, whatever the links say

    bool RowMatches(KxReportCtrlItem* pRow, const KxString& search);   // (KxOptionsReportCtrl.cpp)

    // (KxOptionsReportCtrlAdd.cpp)
    void AddOptionRows(const KxString& key, COption* pOption, intptr_t nPosition, bool bDropDown);
    KxReportCtrlItem* AddRow(const KxString& text, KxReportCtrlItem* pParent, uint64_t nKind, const KxString& key,
                             intptr_t nPosition);
    KxString GetLastPart(const KxString& key) const;

    // (KxOptionsReportCtrlValues.cpp)
    void SetOptionField(KxString key, KxString COption::*pField, const KxString& text, bool bRefresh);

    // (KxOptionsReportCtrlRows.cpp)
    KxString GetLabel(const KxString& key) const;
    KxString GetShownText(uint64_t nKind, const KxString& key, const COption& option);
    int GetShownImage(uint64_t nKind, const KxString& key);
    uint32_t ApplyLinks(uint32_t nFlags, const COption& option);

    // (KxOptionsReportCtrlInput.cpp)
    void ChangeOption(const KxString& key, const KxString& value);   // and tells the parent
    void ClickCheckEdit(KxReportCtrlItem* pRow, const KxString& key, const KxPoint& point);
    void RunOptionMenu(KxReportCtrlItem* pRow, const KxString& key, COption* pOption);
    void ChooseFolder(const KxString& key, COption* pOption);
    static bool HasRange(const COption& option);
    void ValidateEditText(const KxString& key, KxString& text, bool bCheckEdit);

    COptionMap m_options;
    CRowMap m_rowKeys;
    IKxOptionsStore* m_pStore = nullptr;
    int64_t m_nMenuClosed = 0;   // tick count, in milliseconds
    KxString m_editText;         // with which the next editor starts
    KxString m_separator{L"\\"};
    bool m_bLabelRows = false;   // rows made now are labels
    CUniversalEditCtrl* m_pSuppliedEditor = nullptr;
    KxStringArray* m_pMultiSelect = nullptr;   // the chosen texts, while their menu is open
    KxRect m_commandRect{};
};
