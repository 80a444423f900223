/*
 * Drives the dialog that saves a zone's settings as a preset and checks the file that results. Run
 * shows the dialog while a second thread sends keys with xdotool, each step waiting for the window
 * it names. ReadPreset then shows whether the old or the new settings are in the file.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "output/dialogs/CZoneOptionsSaveDlg.h"
#include "tests/UI/Desktop.h"

#include <gmock/gmock.h>

#include <atomic>

using testing::HasSubstr;

namespace
{
constexpr int ZONE = 12;
constexpr const char* DIALOG = "Save Zone Settings";

class PresetDialog : public Desktop
{
protected:
    struct Step
    {
        const char* m_pWindow;   // that must have the keyboard
        const char* m_pKeys;
    };

    // Answers with the dialog's result. The last step is tried until the dialog ends: for a moment after a box has
    // gone the keyboard is nobody's.
    static int Run(std::vector<Step> steps)
    {
        std::atomic<bool> bEnded{false};
        // DoModal blocks this thread, so the keys come from another. It is joined as Run returns,
        // after bEnded is set and before the flag and the steps are gone.
        const std::jthread user(
            [&]
            {
                for (const Step& step : steps)
                    EXPECT_TRUE(WaitFor(
                        [&]
                        {
                            const bool bReady =
                                TestScreen::Run("xdotool getwindowfocus getwindowname") == step.m_pWindow;
                            if (bReady)
                                TestScreen::Run("xdotool " + std::string(step.m_pKeys));
                            // Compares addresses, so the loop must go over the steps by reference.
                            // An earlier step is done once its keys were sent; the last one sends
                            // them again until bEnded is set.
                            return &step == &steps.back() ? bEnded.load() : bReady;
                        }))
                        << step.m_pWindow;
            });
        CZoneOptionsSaveDlg dialog(ZONE);
        const int nResult = dialog.DoModal({}, {});
        bEnded = true;
        return nResult;
    }
    static std::string ReadPreset()
    {
        return TestScreen::Run("cat '" + std::string(KxStringUTF8(GetPreset()).GetText()) + "'");
    }
    // A name leads to no other folder.
    static KxString GetPreset() { return KxFileSystem::GetDirectoryUserData() + L"/Zone Settings/.._My.ini"; }
};
}   // namespace

TEST_F(PresetDialog, KeepsAPresetUnlessItIsToBeReplaced)
{
    KxRegistryKey zone(FormatString(L"Zones\\%d", ZONE), true);
    zone.SetString(L"Volume", L"old");
    // Lies in a subkey, to show that the preset takes in more than the zone's own values.
    KxRegistryKey(FormatString(L"Zones\\%d\\ALSA", ZONE), true).SetInt(L"Buffer Time", 1234);
    // A file left there would bring up the overwrite question, for which the first steps have no
    // answer.
    KxFileSystem::DeleteFile(GetPreset());   // of an earlier run

    // A name of one space brings up a message instead of a file. Escape then ends the dialog with
    // 2, where a saved preset gives 1.
    EXPECT_EQ(Run({{DIALOG, "key space key Return"}, {"Information", "key Return"}, {DIALOG, "key Escape"}}), 2);
    EXPECT_EQ(Run({{DIALOG, "type ../My"}, {DIALOG, "key Return"}}), 1);
    EXPECT_THAT(ReadPreset(), HasSubstr("old"));
    EXPECT_THAT(ReadPreset(), HasSubstr("1234"));

    zone.SetString(L"Volume", L"new");
    // Escape at the question only leads back to the dialog, which needs an Escape of its own. The
    // file must keep its old content.
    EXPECT_EQ(Run({{DIALOG, "type ../My"},
                   {DIALOG, "key Return"},
                   {"Confirm Overwrite", "key Escape"},
                   {DIALOG, "key Escape"}}),
              2);
    EXPECT_THAT(ReadPreset(), HasSubstr("old"));
    EXPECT_EQ(Run({{DIALOG, "type ../My"}, {DIALOG, "key Return"}, {"Confirm Overwrite", "key Return"}}), 1);
    EXPECT_THAT(ReadPreset(), HasSubstr("new"));
}
