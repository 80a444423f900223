#pragma once

#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/files/KxFilename.h"

class KxFilenameWnd;

// Offers the folders below what was typed.
template <class BASE>
class KxFilenameText : public BASE
{
public:
    explicit KxFilenameText(KxFilenameWnd* pOwner) : m_pOwner(pOwner) {}

    bool GetAutoCompleteList(KxStringArray& candidates) override;
    KxString GetAutoCompleteDelimiters() override { return L"/"; }
    KxSuggestion* CreateSuggestion() override;

private:
    KxFilenameWnd* m_pOwner;
};
using KxFilenameEdit = KxFilenameText<KxEditCtrl>;
using KxFilenameComboBox = KxFilenameText<KxComboBox>;   // with earlier names in its drop-down

// A field for the name of a file or folder, with a button that opens the chooser.
class KxFilenameWnd : public KxControlWnd
{
public:
    enum Mode : int
    {
        CHOOSE_FILE,
        CHOOSE_FILE_IN_FOLDER,
        CHOOSE_FILE_WITH_HISTORY,
        CHOOSE_FOLDER,
        CHOOSE_FOLDER_WITH_HISTORY,
        FOLDER_WITHOUT_CHOOSER,
        HISTORY_WITHOUT_CHOOSER,
    };

    using KxControlWnd::Create;
    bool Create(const KxWndPtr& parent, const KxFilename& name, int nMode, const KxString& filter);
    KxFilename GetFilename();   // a folder ends in "/"
    void SetFilename(const KxFilename& name, bool bUpdateText = true);
    void SetHistory(const KxStringArray& texts);
    KxWndPtr GetTextWindow() const;
    bool IsFolder() const;
    // The folders beside what a text names, for text controls that complete it; none where files are chosen.
    bool GetFolders(const KxString& text, KxStringArray& names) const;

    void OnSize(CLayoutHelper* pLayout) override;
    void OnInitialize() override;
    void EnableWindow(bool bEnable) override;
    KxString GetWindowText() override;
    void SetWindowText(const KxString& text) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    virtual void Browse();

private:
    KxEditCtrl* GetTextControl() const;   // null before the field is initialized

    KxTypedWndPtr<KxButton> m_browseButton;
    KxTypedWndPtr<KxFilenameEdit> m_edit;
    KxTypedWndPtr<KxFilenameComboBox> m_combo;
    int m_nMode = -1;
    KxFilename m_name;
    KxStringArray m_history;
    KxString m_filter;
};
