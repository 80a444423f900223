#include "KxCoreLib/system/KxRegistryKey.h"
#include "tests/UI/Screen.h"
#include "tests/output/AlsaFixture.h"

class SettingsDialogTest : public AlsaTest
{
protected:
    static std::string GetActiveWindow() { return TestScreen::Run("xdotool getactivewindow 2>/dev/null"); }

    TestScreen m_screen;
};

// Choosing a format with the keyboard; the dialog then ends with OK.
TEST_F(SettingsDialogTest, TakesTheFormatFromItsListUnlessThatIsLeftWithEscape)
{
    const struct
    {
        const char* m_pKeys;
        int m_nFormat;
    } cases[] = {{"f Return", 5}, {"s Escape", 5}, {"Home Return", 0}};
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kxplay";
    for (const auto& test : cases)
    {
        FILE* pProgram = popen((program.string() + " --settings 2>&1").c_str(), "re");
        const std::string dialog =
            TestScreen::Run("timeout 60 xdotool search --sync --onlyvisible --classname 'Velmora Popup Class'");
        ASSERT_TRUE(WaitFor([&] { return GetActiveWindow() == dialog; }));
        const auto hasOpened = [&] { return !GetActiveWindow().empty() && GetActiveWindow() != dialog; };
        const auto click = [&]   // lists open no sooner than half a second after they closed, or were made
        {
            TestScreen::Run("xdotool mousemove --window " + dialog + " 300 50 click 1");
            return WaitFor(hasOpened, std::chrono::seconds(2));
        };
        ASSERT_TRUE(WaitFor(click, std::chrono::seconds(20)));
        TestScreen::Run("xdotool key " + std::string(test.m_pKeys));
        ASSERT_TRUE(WaitFor([&] { return GetActiveWindow() == dialog; }));
        TestScreen::Run("xdotool key Return");
        std::string output;
        for (int c = 0; (c = getc(pProgram)) != EOF;)
            output += char(c);
        EXPECT_EQ(pclose(pProgram), 0) << output;
        EXPECT_EQ(KxRegistryKey(L"Zones\\0\\ALSA").GetInt(L"ALSA Output Format", -1), test.m_nFormat) << test.m_pKeys;
    }
}
