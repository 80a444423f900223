/*
 * Shows the file name field in four modes: for a file, for a folder, for a folder with a history,
 * and without a chooser. AddField creates, places and watches each of them.
 */
#include "KxCoreLib/UI/controls/KxFilenameWnd.h"
#include "Pages.h"

namespace
{
class FilenamesPage : public GalleryPage
{
public:
    FilenamesPage() : GalleryPage(L"File names") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        AddField("File", KxFilenameWnd::CHOOSE_FILE, L"", layout);
        AddField("Folder", KxFilenameWnd::CHOOSE_FOLDER, L"/usr/", layout);
        const KxTypedWndPtr<KxFilenameWnd> history =
            AddField("History", KxFilenameWnd::CHOOSE_FOLDER_WITH_HISTORY, L"/usr/share/", layout);
        KxStringArray names;
        names.Add(L"/usr/share/");
        // Holds a semicolon and blanks, so a history that was split at either would show it in
        // pieces.
        names.Add(L"/a name; with a semicolon/");
        history->SetHistory(names);
        AddField("Plain", KxFilenameWnd::FOLDER_WITHOUT_CHOOSER, L"/", layout);
    }

private:
    KxTypedWndPtr<KxFilenameWnd> AddField(const std::string& name, int nMode, const wchar_t* pPath,
                                          CLayoutHelper& layout)
    {
        const KxTypedWndPtr<KxFilenameWnd> field = CreateFilenameWnd(pPath, nMode, L"");
        Add(name, field, layout, PLACE_FILL);
        // The text window inside is watched as well, so the field "File" also reports as
        // "FileText".
        Watch(name + "Text", static_cast<KxCallbackWnd*>(field->GetTextWindow().Get()));
        return field;
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateFilenamesPage()
{
    return std::make_unique<FilenamesPage>();
}
