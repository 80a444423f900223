#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

class IListManageOwner;
class KxButton;
class KxListManageList;

// One command of a KxListManageWnd, known by its translated text.
struct KxListManageButtonInfo
{
    KxString m_text;
    bool m_bTopGroup = true;   // else at the lower end of the column
    KxTypedWndPtr<KxButton> m_button;
    bool m_bInColumn = true;
    bool m_bInMenu = true;
};

// Lets the user manage a list of entries that belong to somebody else: the entries and, beside them, buttons to add,
// edit, remove and move them, or one button with a menu where there is no room. The owner must outlive it, and may
// delete it whenever it is asked something.
class KxListManageWnd : public KxControlWnd
{
public:
    // (KxListManageWnd.cpp)
    KxListManageWnd();
    ~KxListManageWnd() override;
    static void operator delete(KxListManageWnd* pWnd, std::destroying_delete_t tag);
    void OnSize(CLayoutHelper* pLayout) override;
    void OnInitialize() override;
    void EnableWindow(bool bEnable) override;

    virtual void OnButtonClick(KxCallbackParams& params);
    virtual void OnCommandsButtonClick();
    virtual void OnItemActivated();

    using KxControlWnd::Create;
    bool Create(const KxWndPtr& parent, IListManageOwner* pOwner);
    void SetButtons(bool bAdd, bool bEdit, bool bRemove, bool bPreset, bool bMoveUp, bool bMoveDown, bool bRemoveAll);
    void AddButton(const KxString& text, bool bTopGroup, bool bInColumn, bool bInMenu);
    int GetButtonColumnHeight();
    int GetSelectedIndex();
    void SelectIndex(int nIndex);
    void CheckAllItems(bool bCheck);
    IListManageOwner* GetManageOwner() const { return m_pOwner; }
    KxListManageList* GetList() const;

    // Entries and commands (KxListManageWndCommands.cpp)
    void Refresh(bool bRebuild, int nSelect);   // -1: what is selected, else the first; -2: what is selected
    bool IsRefreshing() const { return m_bRefreshing; }
    bool IsCommandEnabled(const KxString& command, int nSelection);
    void ExecuteCommand(const KxString& command, const KxRect& anchor);
    void ShowCommandsMenu(KxRect anchor);   // an empty anchor: the selected row
    int GetMoveTarget(int nIndex, int nDirection, int& nNewIndex);

    bool m_bAllowNesting = false;
    bool m_bCheckBoxes = false;
    bool m_bAllowMoving = true;
    bool m_bDeleteKeyRemoves = true;
    KxString m_indent{L"    "};   // before a text, once for each level

private:
    static constexpr wchar_t DIVIDER[] = L"<divider>";   // in place of a command

    // (KxListManageWnd.cpp)
    void AddCommand(const KxString& text, bool bTopGroup, bool bInColumn = true, bool bInMenu = true);
    void AddDivider(bool bTopGroup);
    void UpdateButtons();
    void PlaceButtons(CLayoutHelper column, bool bColumn);

    // (KxListManageWndCommands.cpp). An index that is passed by reference becomes the entry's new one.
    int GetDescendantCount(int nIndex);
    int GetParentIndex(int nIndex);
    void UpdateRow(int nIndex);
    bool RunCommand(const KxString& command, const KxRect& anchor, int& nSelection);
    bool MoveItem(int nDirection, int& nIndex);
    bool NestItem(bool bQueryOnly, int nIndex, int& nNewIndex);
    bool UnnestItem(bool bQueryOnly, int nIndex, int& nNewIndex);

    IListManageOwner* m_pOwner = nullptr;
    bool m_bRefreshing = false;
    bool m_bMenuOpen = false;
    KxTypedWndPtr<KxListManageList> m_wndList;
    KxTypedWndPtr<KxButton> m_commandsButton;
    KxOwnedPtrArray<KxListManageButtonInfo> m_commands;
};
