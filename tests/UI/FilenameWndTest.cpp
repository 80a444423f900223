/*
 * Checks what a field for file and folder names makes of its text and which folders it offers
 * while a path is typed. The fixture keeps one window, in which each test makes its fields.
 */
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/controls/KxFilenameWnd.h"
#include "tests/UI/Desktop.h"
#include "tests/text/PrintKxString.h"

#include <gtest/gtest.h>

class FilenameWnd : public Desktop
{
protected:
    FilenameWnd() { m_window.CreateEx(0, L"FilenameWndTest", L"", STYLE_POPUP, {0, 0, 400, 100}, {}); }
    ~FilenameWnd() override { m_window.DestroyWindow(); }

    KxControlsWnd m_window;
};

TEST_F(FilenameWnd, KnowsWhatItsTextNames)
{
    // A folder ends in exactly one slash, whether the text had none or two, while a file stays as
    // typed. A semicolon belongs to the name even in the modes with a history.
    const struct
    {
        int nMode;
        const wchar_t* pText;
        const wchar_t* pName;
    } CASES[] = {
        {KxFilenameWnd::CHOOSE_FILE, L"/music/a.flac", L"/music/a.flac"},
        {KxFilenameWnd::CHOOSE_FOLDER, L"/home/user", L"/home/user/"},
        {KxFilenameWnd::CHOOSE_FOLDER, L"/home/user//", L"/home/user/"},
        {KxFilenameWnd::CHOOSE_FOLDER_WITH_HISTORY, L"/a;;b", L"/a;;b/"},
        {KxFilenameWnd::CHOOSE_FILE_WITH_HISTORY, L"/a;b.wav", L"/a;b.wav"},
    };
    for (const auto& testCase : CASES)
    {
        const auto field = m_window.CreateFilenameWnd(L"/before", testCase.nMode, L"");
        field->SetWindowText(testCase.pText);
        EXPECT_EQ(field->GetWindowText(), KxString(testCase.pName));
    }
}

TEST_F(FilenameWnd, CompletesFoldersOnly)
{
    const auto field = m_window.CreateFilenameWnd(L"", KxFilenameWnd::CHOOSE_FOLDER, L"");
    KxStringArray folders;
    field->GetFolders(L"/usr/sh", folders);
    std::string names;
    for (const KxString& folder : folders)
    {
        KxOwnedPtr<char> name;
        folder.ToUTF8(name);
        names += std::string(name) + '\n';
    }
    // The last part, "sh", does not narrow the list: all folders of /usr are expected. Both sides
    // go through sort, so their order does not matter.
    EXPECT_EQ(TestScreen::Run("printf '" + names + "' | sort"),
              TestScreen::Run("find /usr/ -mindepth 1 -maxdepth 1 -type d -printf '%f/\\n' | sort"));
    folders.RemoveAll();
    // A path that does not start at the root offers nothing.
    field->GetFolders(L"usr", folders);
    EXPECT_TRUE(folders.IsEmpty());
}
