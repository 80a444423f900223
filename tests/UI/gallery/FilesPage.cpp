/*
 * Shows the current folder as a tree that is read from disk piece by piece. The page fills the top
 * level, and opening a row makes OnItemExpanding read that folder afresh. No paths are stored:
 * GetPath builds them from the texts of the rows, which therefore have to stay the bare file
 * names.
 */
#include "Pages.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxReportCtrl.h"

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <vector>

namespace
{
// The current folder. A folder in it is read when it is opened, and again the next time. Shift+Right opens all that is
// below a row: links are not followed, they may lead round in circles.
class FileTree : public KxReportCtrl
{
public:
    void AddEntry(KxReportCtrlItem* pParent, const std::filesystem::directory_entry& entry)
    {
        // With an error code the queries return false instead of throwing, so an entry that cannot
        // be examined becomes a row that does not open.
        std::error_code error;
        KxString name;
        name.SetUTF8(entry.path().filename().c_str());
        SetMayHaveChildren(AddItem(pParent, name, -1, 0, KXRP_END),
                           entry.is_directory(error) && !entry.is_symlink(error));
    }

    bool OnItemExpanding(KxReportCtrlItem* pItem, bool bExpand) override
    {
        if (!bExpand)
            return true;
        // Without this, opening a folder a second time would list its entries twice. Closing
        // leaves the rows as they are.
        DeleteChildren(pItem);
        Fill(pItem);
        return true;
    }

    bool OnItemActivate(KxReportCtrlItem* pItem, const KxPoint& point, bool bFromKeyboard) override
    {
        std::cout << "open " << GetPath(pItem) << std::endl;
        return KxReportCtrl::OnItemActivate(pItem, point, bFromKeyboard);
    }

    // Null stands for the top level, where the path is just the "." that GetPath starts with.
    void Fill(KxReportCtrlItem* pFolder)
    {
        std::vector<std::filesystem::directory_entry> entries;
        std::error_code error;
        // A folder that cannot be read yields the end iterator at once and so no rows. An error on
        // the way also ends the loop, and what was read until then is shown.
        for (std::filesystem::directory_iterator it(GetPath(pFolder), error), end; it != end; it.increment(error))
            entries.push_back(*it);
        // The iterator has no fixed order, so entries are collected and sorted: folders first,
        // then by path. A folder "b" comes before a file "a".
        std::sort(entries.begin(), entries.end(),
                  [](const auto& a, const auto& b)
                  {
                      std::error_code ignored;
                      const bool bFolder = a.is_directory(ignored);
                      return bFolder != b.is_directory(ignored) ? bFolder : a.path() < b.path();
                  });
        for (const auto& entry : entries)
            AddEntry(pFolder, entry);
    }

    // Joins the names from the top down to the item: "main.cpp" in "src" gives "./src/main.cpp".
    std::filesystem::path GetPath(KxReportCtrlItem* pItem)
    {
        KxStringArray names;
        GetItemPath(pItem, names, false);
        std::filesystem::path path = ".";
        for (const KxString& name : names)
        {
            KxOwnedPtr<char> bytes;
            name.ToUTF8(bytes);
            path /= bytes.Get();
        }
        return path;
    }
};

class FilesPage : public GalleryPage
{
public:
    FilesPage() : GalleryPage(L"Files") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        FileTree* pTree = new FileTree;
        pTree->m_bBorder = pTree->m_bTreeSkin = pTree->m_bIndentLeaves = true;
        pTree->SetAutoCollapse(false);   // only the user closes what he opened
        KxRect pane = layout.TakeFromTop(ScaleForDPI(400));
        pane.right = pane.left + ScaleForDPI(240);
        pTree->Create(this, pane);
        AddControl(pTree, true);
        Watch("Files", pTree);
        pTree->Fill(nullptr);
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateFilesPage()
{
    return std::make_unique<FilesPage>();
}
