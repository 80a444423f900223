/*
 * Lets the user type the name of a file or folder, or pick it in a dialog. The mode given to
 * Create() decides whether OnInitialize() builds a plain edit field or a combo box, and the rest
 * of the code reaches either one through GetTextControl(). Once that control exists, its text is
 * the source of the name: GetFilename() reads it back into m_name at each call, and SetFilename()
 * writes it. In folder modes ListFolders() supplies completions in two ways, directly through
 * GetFolders() and through a suggestion category that searches in a thread.
 */
#include "KxCoreLib/UI/controls/KxFilenameWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/suggestions/KxEditSuggestion.h"
#include "KxCoreLib/files/KxDirectoryScanner.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDialogService.h"

#include <algorithm>

static constexpr int WIDTH = 64;   // average characters
static constexpr int SPACING = 8;
static constexpr int HISTORY_HEIGHT = 400;   // more for a field that shows its history

// The folders in the one that the text names up to its last "/", each with a "/" behind it.
static void ListFolders(const KxString& text, KxStringArray& names, const std::atomic<bool>* pStop)
{
    // Whatever follows the last "/" is still being typed and is left out: "C:/Work/pro" lists the
    // folders in "C:/Work/". A text without "/" names no folder, so nothing is listed.
    const KxString folder = text.Left(text.ReverseFindChar(L'/') + 1);
    if (folder.IsEmpty())
        return;
    KxDirectoryScanner scanner(folder, KxString(), false);
    scanner.SetIncludeFolders(true);
    scanner.SetIncludeFiles(false);
    scanner.SetStopFlag(pStop);
    KxStringArray paths;
    scanner.GetFiles(paths);
    for (KxString& path : paths)
    {
        path.EnsureTrailingChar(L'/');
        // The search starts at the character before the trailing "/", or it would find that one
        // and leave an empty name. "C:/Work/src/" has 12 characters, so it starts at index 10,
        // finds the "/" at 7 and adds "src/".
        names.Add(path.MidToEnd(path.ReverseFindChar(L'/', path.GetLength() - 2) + 1));
    }
}

namespace
{
// Lists the folders in its own thread: they may lie on a server that takes its time.
class FolderCategory : public KxEditSuggestionCategory
{
public:
    using KxEditSuggestionCategory::KxEditSuggestionCategory;
    // Must happen here: m_bStop and m_text are destroyed before the base class destructor runs,
    // and a search that is still going uses both.
    ~FolderCategory() override { Stop(-1); }

    bool SetStopRequested(bool bStop) override
    {
        // The scanner holds a pointer to this flag, so setting it also reaches a directory scan
        // that is already under way.
        m_bStop = bStop;
        return KxEditSuggestionCategory::SetStopRequested(bStop);
    }
    bool OnBeforeSearch() override
    {
        // Search() works from this copy, so it needn't touch the edit control from its thread.
        m_text = m_pSuggestion->GetEdit()->GetWindowText();
        return true;
    }
    bool Search() override
    {
        // ListFolders() only appends, so the folders of the previous search have to go first.
        m_candidates.RemoveAll();
        ListFolders(m_text, m_candidates, &m_bStop);
        return KxEditSuggestionCategory::Search();
    }

private:
    std::atomic<bool> m_bStop{false};
    KxString m_text;
};

class FolderSuggestion : public KxEditSuggestion
{
public:
    using KxEditSuggestion::KxEditSuggestion;
    void CreateCategories() override
    {
        // The call names KxSuggestion, so an override in KxEditSuggestion would be passed over;
        // the folder category comes behind what this call adds.
        KxSuggestion::CreateCategories();
        m_categories.Add(new FolderCategory(this));
    }
};
}   // namespace

// The text controls

template <class BASE>
bool KxFilenameText<BASE>::GetAutoCompleteList(KxStringArray& candidates)
{
    return m_pOwner->GetFolders(this->GetWindowText(), candidates);
}

template <class BASE>
KxSuggestion* KxFilenameText<BASE>::CreateSuggestion()
{
    return new FolderSuggestion(this);
}

// The field

bool KxFilenameWnd::Create(const KxWndPtr& parent, const KxFilename& name, int nMode, const KxString& filter)
{
    // These are stored before the window is created, because OnInitialize() chooses the text
    // control by m_nMode and fills it from m_name.
    m_name = name;
    m_nMode = nMode;
    m_filter = filter;
    return KxControlWnd::Create(parent);
}

bool KxFilenameWnd::IsFolder() const
{
    // Relies on the order of the enumerators: the folder modes must stay next to each other, from
    // CHOOSE_FOLDER to FOLDER_WITHOUT_CHOOSER. A file mode put between them would count as a
    // folder.
    return m_nMode >= CHOOSE_FOLDER && m_nMode <= FOLDER_WITHOUT_CHOOSER;
}

void KxFilenameWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
    // The browse button is created in every mode, but OnSize() doesn't place it for
    // FOLDER_WITHOUT_CHOOSER.
    m_bHideUnplaced = true;
    const bool bHistory = m_nMode == CHOOSE_FILE_WITH_HISTORY || m_nMode == CHOOSE_FOLDER_WITH_HISTORY ||
                          m_nMode == HISTORY_WITHOUT_CHOOSER;
    if (bHistory)
    {
        m_combo = new KxFilenameComboBox(this);
        m_combo->m_separator.Empty();   // any character may stand in a name
        m_combo->Create(this, false);
    }
    else
    {
        m_edit = new KxFilenameEdit(this);
        m_edit->Create(this);
    }
    KxEditCtrl* pText = GetTextControl();
    AddControl(pText, true);
    pText->m_nPreferredWidth = WIDTH;
    pText->m_bSuggestions = IsFolder();
    if (bHistory)
        m_combo->SelectByText(m_name.GetFilename());
    else
        m_edit->SetText(m_name.GetFilename(), KxEditCtrl::SILENT, false);
    m_browseButton = CreateButton(Translate(L"Browse"));
    m_browseButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxFilenameWnd::Browse);
}

KxEditCtrl* KxFilenameWnd::GetTextControl() const
{
    // Only one of the two controls is ever created. The cast gives both branches the common type
    // KxEditCtrl.
    return m_combo ? m_combo.Get() : static_cast<KxEditCtrl*>(m_edit.Get());
}

KxWndPtr KxFilenameWnd::GetTextWindow() const
{
    return GetTextControl();
}

KxFilename KxFilenameWnd::GetFilename()
{
    KxEditCtrl* pText = GetTextControl();
    // Before there is a text control, the answer is the name last given to Create() or
    // SetFilename().
    if (!pText)
        return m_name;
    KxString text = pText->GetWindowText();
    if (IsFolder())
        text.EnsureTrailingChar(L'/');
    m_name = KxFilename(text);
    return m_name;
}

void KxFilenameWnd::SetFilename(const KxFilename& name, bool bUpdateText)
{
    m_name = name;
    // Without bUpdateText the field keeps its text, and the next GetFilename() takes the name from
    // that text again.
    if (KxEditCtrl* pText = bUpdateText ? GetTextControl() : nullptr)
        pText->SetText(m_name.GetFilename(), KxEditCtrl::NORMAL, false);   // a combo box selects by it
}

KxString KxFilenameWnd::GetWindowText()
{
    return GetFilename().GetFilename();
}

void KxFilenameWnd::SetWindowText(const KxString& text)
{
    SetFilename(KxFilename(text));
}

void KxFilenameWnd::SetHistory(const KxStringArray& texts)
{
    m_history = texts;
    if (m_combo)
        m_combo->SetChoices(m_history, nullptr);
}

bool KxFilenameWnd::GetFolders(const KxString& text, KxStringArray& names) const
{
    if (IsFolder())
        ListFolders(text, names, nullptr);
    return true;
}

void KxFilenameWnd::EnableWindow(bool bEnable)
{
    if (m_browseButton)
        m_browseButton->EnableWindow(bEnable);
    if (KxEditCtrl* pText = GetTextControl())
        pText->EnableWindow(bEnable);
    KxControlWnd::EnableWindow(bEnable);
}

KxSize KxFilenameWnd::GetPreferredSize(const KxSizeQuery& query)
{
    KxEditCtrl* pText = GetTextControl();
    if (!pText)
        return KxControlWnd::GetPreferredSize(query);
    KxSize size = pText->GetPreferredSize(query);
    // The button is stretched to the height of the field, so the row must be high enough for both.
    size.cy = std::max(size.cy, GetDefaultButtonHeight());
    if (m_nMode == HISTORY_WITHOUT_CHOOSER)
        size.cy += ScaleForDPI(SPACING) + ScaleForDPI(HISTORY_HEIGHT);
    if (m_nMode != FOLDER_WITHOUT_CHOOSER)
        size.cx += ScaleForDPI(SPACING) + m_browseButton->GetPreferredSize({}).cx;
    return size;
}

void KxFilenameWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
    // The button takes its strip at the right first; the text control then fills what remains, so
    // the order matters.
    if (m_nMode != FOLDER_WITHOUT_CHOOSER)
        PlaceControlRight(m_browseButton, *pLayout, -1, PLACE_FILL);   // as high as the field at every scale
    PlaceControlFill(GetTextWindow(), *pLayout);
}

void KxFilenameWnd::Browse()
{
    IKxDialogService* pDialogs = KxTools::GetDialogService();
    if (!pDialogs)
        return;
    const KxForeignLoopScope scope;
    const KxFilename name = GetFilename();
    const unsigned long nOwner = GetNativeParent(false).GetHandle();
    KxString chosen;
    switch (m_nMode)
    {
    case CHOOSE_FILE:
        chosen =
            TakeDllText(pDialogs->BrowseForFile(nOwner, name.GetFilename(), Translate(L"Select Filename"), m_filter));
        break;
    case CHOOSE_FILE_IN_FOLDER:
    case CHOOSE_FILE_WITH_HISTORY:
        chosen = TakeDllText(
            pDialogs->BrowseForFileInFolder(nOwner, name.GetPath(), Translate(L"Select Filename"), false, m_filter));
        break;
    case CHOOSE_FOLDER:
    case CHOOSE_FOLDER_WITH_HISTORY:
        chosen = TakeDllText(pDialogs->BrowseForFolder(nOwner, Translate(L"Select Path"), name.GetPath(), true));
        break;
    default:
        break;
    }
    // The window may be gone by the time the dialog returns. An empty result leaves the name as it
    // was.
    if (!chosen.IsEmpty() && IsWindow())
        SetFilename(KxFilename::FromPath(chosen));
}
