/*
 * Builds trees of options in a hidden popup and compares the visible rows, written as text with
 * indent, value and image number. Options are added by path, where a backslash separates a folder
 * from what is in it, and FinishOptions comes before the rows are compared where links or
 * collapsed folders matter. Further tests cover a store that supplies and receives values, a
 * folder chooser, and the same kind of tree worked by keys in the gallery program.
 */
#include "KxCoreLib/UI/popups/KxPopupWnd.h"
#include "KxCoreLib/UI/report/options/IKxOptionsStore.h"
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"
#include "tests/TemporaryHome.h"
#include "tests/UI/Desktop.h"
#include "tests/UI/GalleryProgram.h"
#include "tests/text/PrintKxString.h"

#include <fstream>
#include <gmock/gmock.h>

#include <map>

using CLink = KxOptionsReportCtrl::CLink;
using testing::ElementsAre;

namespace
{
class Store : public IKxOptionsStore
{
public:
    KxString GetString(int nId, int, const KxString& defaultText) override
    {
        // The look-up with contains comes first because operator[] would insert an empty entry for
        // a missing number, and the test of the store compares the whole map.
        return m_values.contains(nId) ? m_values[nId] : defaultText;
    }
    int GetInt(int nId, int nDefault) override { return m_values.contains(nId) ? m_values[nId].ToInt() : nDefault; }
    void SetString(int nId, const KxString& text, int, const KxString&) override { m_values[nId] = text; }
    void SetInt(int nId, int nValue, int) override { m_values[nId].SetNumberInt(nValue); }

    std::map<int, KxString> m_values;
};

class OptionsTree : public Desktop
{
protected:
    OptionsTree()
    {
        m_popup.CreatePopup({}, {300, 200}, true, false);
        m_tree = m_popup.CreateOptionsReportCtrl();
    }

    // The rows that can be seen, indented, each with its image; '-' before disabled ones.
    KxStringArray GetRows()
    {
        m_tree->UpdateRows();
        KxStringArray rows;
        for (KxReportCtrlItem* pRow = m_tree->GetFirstItem(); pRow; pRow = m_tree->GetNextItem(pRow, false))
        {
            if (pRow->HasFlag(KXRI_HIDDEN))
                continue;
            KxString text;
            // The text is still empty here, so this is one space for each level: " Check" is a row
            // directly inside a folder.
            text.PrependChars(L' ', m_tree->GetDepth(pRow));
            text += (pRow->HasFlag(KXRI_GRAYED) ? L"-" : L"") + m_tree->GetItemText(pRow, 0);
            text.AppendFormat(L" %d", pRow->m_nImage);
            rows.Add(text);
        }
        return rows;
    }

    KxPopupWnd m_popup;
    KxTypedWndPtr<KxOptionsReportCtrl> m_tree;
};
}   // namespace

TEST_F(OptionsTree, RowsShowTheirValues)
{
    m_tree->AddCheckOption(L"A\\Check", true, KXRP_END);
    m_tree->AddTypedOption(L"A\\Radio", L"1", L"x|y", KXRP_END, false);
    m_tree->AddTypedOption(L"A\\Menu", L"1", L"x|y\\z", KXRP_END, true);
    m_tree->AddEditOption(L"A\\Edit", L"text", KXRP_END);
    m_tree->AddEditOption(L"A\\%s seconds", L"5", KXRP_END);
    m_tree->AddPasswordOption(L"A\\Word", L"abc", KXRP_END);
    m_tree->AddCheckEditOption(L"A\\After %s ms", false, L"7", KXRP_END);
    m_tree->AddTypedOption(L"a\\Many", L"p|q", L"multiselect|p|q|r", KXRP_END, false);
    m_tree->AddFolderOption(L"a\\Folder", L"/tmp/", true, KXRP_END);
    m_tree->AddStaticOption(L"a\\Fact", KXRP_END);
    m_tree->AddTypedOption(L"Alone", L"", L"command list|x|y", KXRP_END, false);
    m_tree->SetOptionText(L"Alone", L"Commands", false);
    m_tree->FinishOptions(nullptr, nullptr, false);
    // The image tells the state: 3 and 2 for a check that is on or off, 5 and 4 for a radio
    // choice. A value takes the place of %s in a name or else follows a colon. The password of
    // three letters shows eight dots, so its length stays hidden.
    EXPECT_THAT(GetRows(), ElementsAre(L"A -1", L" Check 3", L" Radio -1", L"  x 4", L"  y 5", L" Menu: y - z 7",
                                       L" Edit: text 8", L" 5 seconds 8", L" Word: ●●●●●●●● 8", L" After 7 ms 2",
                                       L"a -1", L" Many: p;q 7", L" Folder: /tmp/ 6", L" Fact 9", L"Commands 7"));
    // A and a became two folders above, yet this look-up ignores case and the closing backslash.
    // The stored value is 1, the index of y, and true asks for the text of the choice.
    EXPECT_EQ(m_tree->GetOptionValue(L"a\\RADIO\\", true), L"y");
    m_tree->SetOptionText(L"A\\Menu", L"$$$value_with_no_label$$$", false);
    m_tree->DeleteOptionRows(L"A\\Radio");
    KxStringArray collapsed;
    collapsed.Add(L"a\\");   // whatever the case
    m_tree->FinishOptions(nullptr, &collapsed, false);
    EXPECT_THAT(GetRows(), ElementsAre(L"A -1", L"a -1", L"Commands 7"));
}

TEST_F(OptionsTree, AFolderKeepsTheOptionOfItsName)
{
    m_tree->AddEditOption(L"Proxy", L"host", KXRP_END);
    // This path uses the name of an existing option as a folder, apart from case, and must not
    // cost that option its value.
    m_tree->AddCheckOption(L"proxy\\Use", true, KXRP_END);
    EXPECT_EQ(m_tree->GetOptionValue(L"Proxy", false), L"host");
}

TEST_F(OptionsTree, LinksAndSearchHideRows)
{
    m_tree->AddCheckOption(L"Main\\On", true, KXRP_END);
    m_tree->AddCheckOption(L"Main\\Shown", false, KXRP_END);
    m_tree->AddCheckOption(L"Main\\Enabled", false, KXRP_END);
    m_tree->AddCheckOption(L"Other\\Last", false, KXRP_END);
    m_tree->AddLink(L"Main\\Shown", L"Main\\On", CLink::SHOW_IF, L"1");
    m_tree->AddLink(L"Main\\Enabled", L"Main\\On", CLink::ENABLE_IF, L"1");
    m_tree->FinishOptions(nullptr, nullptr, false);
    EXPECT_THAT(GetRows(), ElementsAre(L"Main -1", L" On 3", L" Shown 2", L" Enabled 2", L"Other -1", L" Last 2"));
    // Both links want 1. With 0 the SHOW_IF row disappears, while the ENABLE_IF row stays and is
    // grayed.
    m_tree->SetOptionInt(L"Main\\On", 0, true);
    EXPECT_THAT(GetRows(), ElementsAre(L"Main -1", L" On 2", L" -Enabled 2", L"Other -1", L" Last 2"));

    EXPECT_TRUE(m_tree->FilterRows(L"LAST"));
    EXPECT_THAT(GetRows(), ElementsAre(L"Other -1", L" Last 2"));
    // A folder that matches brings its rows along, but the search does not bring back Shown, which
    // its link hides.
    EXPECT_TRUE(m_tree->FilterRows(L"main"));
    EXPECT_THAT(GetRows(), ElementsAre(L"Main -1", L" On 2", L" -Enabled 2"));
    EXPECT_FALSE(m_tree->FilterRows(L"nothing"));
    EXPECT_TRUE(GetRows().IsEmpty());
    EXPECT_TRUE(m_tree->FilterRows(L""));
    EXPECT_EQ(GetRows().GetCount(), 5);
}

TEST_F(OptionsTree, AChosenFolderStandsInItsRow)
{
    const TemporaryHome folder;
    // A script named zenity, in a folder put first in PATH, answers in place of the real dialog.
    // It must be executable, and PATH is set back right after the click so that later tests find
    // the usual programs.
    const std::filesystem::path chooser = folder.GetFolder() / "zenity";
    std::ofstream(chooser) << "#!/bin/sh\necho /usr\n";
    std::filesystem::permissions(chooser, std::filesystem::perms::owner_all);
    // A copy is needed, because setenv may invalidate what getenv points to.
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.GetFolder().string() + ":" + path).c_str(), 1);
    m_tree->AddFolderOption(L"Music", L"/tmp/", true, KXRP_END);
    m_tree->ProcessClick(m_tree->GetFirstItem(), {});
    setenv("PATH", path.c_str(), 1);
    EXPECT_THAT(GetRows(), ElementsAre(L"Music: /usr/ 6"));
    EXPECT_EQ(m_tree->GetOptionValue(L"Music", false), L"/usr/");
}

TEST_F(OptionsTree, ValuesGoToTheStoreAndBack)
{
    Store store;
    store.m_values[1] = L"3";
    // Check and text are stored together, each with its length: 1 for checked, then the three
    // letters abc.
    store.m_values[2] = L"(1:1)(3:abc)";
    m_tree->SetOptionsStore(&store);
    m_tree->AddStoredOption(L"Number", 1, L"EDIT", KXRP_END, false);
    m_tree->AddStoredCheckEditOption(L"Text", 2, false, L"", KXRP_END);
    m_tree->AddStoredCheckEditOption(L"Missing", 3, true, L"25", KXRP_END);
    // The default 25 lies above the range of 1 to 10, so 10 is what reaches the store.
    m_tree->SetCheckEditRange(L"Missing", 1, 10, 0x7fffffff);
    bool bChecked = false;
    KxString text;
    EXPECT_TRUE(m_tree->GetCheckEditValue(L"Text", bChecked, text));
    EXPECT_TRUE(bChecked);
    EXPECT_EQ(text, L"abc");
    m_tree->SetOptionInt(L"Number", -4, true);
    // Clearing with true writes the values out, including that of Missing, which the store did not
    // have.
    m_tree->Clear(true);
    EXPECT_THAT(store.m_values,
                ElementsAre(testing::Pair(1, KxString(L"-4")), testing::Pair(2, KxString(L"(1:1)(3:abc)")),
                            testing::Pair(3, KxString(L"(1:1)(2:10)"))));
}

TEST(OptionsTreeProgram, IsWorkedByPointerAndKeys)
{
    // Each input starts with Home, so the number of Downs counts from the first row whatever the
    // case before selected. The sleep gives the drop-down time to open before it gets its keys.
    const struct
    {
        const char* m_pInput;
        const char* m_pTold;
    } cases[] = {
        {"key Home Down space", "told 4 Playback\\Play from memory 0"},
        {"key Home Down Down Down space", "told 4 Playback\\Bitstream 0"},
        {"key Home Down Down Down Down Down Down Return sleep 1 key Up Right Return", "told 4 Playback\\Buffer 2"},
        {"key Home Down Down Down Down Down Down Down Down Down Down Return ctrl+a type --args 1 'Kitchen\n'",
         "told 3 Network\\Name Kitchen"},
    };
    TemporaryHome home;
    TestScreen screen;
    GalleryProgram gallery("options");
    gallery.Point("Options", "mousemove_relative 0 250 click 1");   // below the rows
    for (const auto& test : cases)
    {
        TestScreen::Run("xdotool " + std::string(test.m_pInput));
        EXPECT_TRUE(gallery.WaitForLine(test.m_pTold)) << gallery.GetOutput();
    }
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}
