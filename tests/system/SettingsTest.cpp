/*
 * Checks that settings are stored at once, move as a tree, and serve as memory for periodic tasks
 * and profile values. Each test works in a temporary home of its own, so it starts without
 * settings, and the libraries are unloaded before that home goes away. One test writes in a child
 * that is killed and reads in the parent, which shows that the values reached more than the memory
 * of the writer.
 */
#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxProfile.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/TemporaryHome.h"

#include <csignal>
#include <ctime>
#include <gtest/gtest.h>
#include <string>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
// Works with the tools library that lies beside the test program.
class SettingsTest : public ::testing::Test
{
protected:
    void TearDown() override { KxLibraryLoader::GetInstance().UnloadAll(true); }

    static KxString GetNames(const wchar_t* pPath)
    {
        KxStringArray names;
        KxRegistryKey(pPath).GetSubKeyNames(names);
        return names.Join(L",");
    }

    const TemporaryHome m_home;
};

TEST_F(SettingsTest, SurviveTheProcessThatWroteThem)
{
    const GUID guid{1, 2, 3, {4, 5, 6, 7, 8, 9, 10, 11}};
    const pid_t nChild = fork();
    if (nChild == 0)
    {
        KxRegistryKey key(L"Zones\\1\\ALSA");
        key.SetString(L"Device", L"hw:CARD=Grün,DEV=0");
        key.SetInt(L"Buffer", -7);
        key.SetBinary(L"Bytes", "\0\1\2", 3);
        key.SetGUID(L"Id", &guid);
        // SIGKILL leaves no time for destructors or exit handlers, so what the parent finds must
        // have been stored by the setters themselves.
        kill(getpid(), SIGKILL);
    }
    int nStatus = 0;
    ASSERT_EQ(waitpid(nChild, &nStatus, 0), nChild);
    // Makes sure that the child was killed and did not end in some other way before.
    ASSERT_TRUE(WIFSIGNALED(nStatus));
    shm_unlink(("/Velmora Process v32 (" + std::to_string(nChild) + ")").c_str());   // killed before it could

    KxRegistryKey key(L"Zones\\1\\ALSA");
    EXPECT_STREQ(key.GetString(L"Device"), L"hw:CARD=Grün,DEV=0");
    EXPECT_STREQ(key.GetString(L"Missing", L"default"), L"default");
    EXPECT_EQ(key.GetInt(L"Buffer", 0), -7);
    GUID found{};
    EXPECT_TRUE(key.GetGUID(L"Id", found));
    EXPECT_EQ(found, guid);
    EXPECT_FALSE(key.GetGUID(L"Missing", found));
    // A failed read clears the result instead of leaving the earlier GUID in it.
    EXPECT_EQ(found, GUID{});

    char aBytes[3] = {};
    int nSize = 2;
    // Three bytes do not fit into two: the call fails and leaves the size as it was, without
    // reporting the size needed.
    EXPECT_FALSE(key.GetBinaryData(L"Bytes", aBytes, &nSize));
    EXPECT_EQ(nSize, 2);
    nSize = 3;
    EXPECT_TRUE(key.GetBinaryData(L"Bytes", aBytes, &nSize));
    EXPECT_EQ(memcmp(aBytes, "\0\1\2", 3), 0);
}

TEST_F(SettingsTest, MoveWithEverythingBelowThem)
{
    KxRegistryKey(L"A\\B").SetInt(L"Value", 1);
    KxRegistryKey(L"A\\B\\E").SetInt(L"Below", 2);
    KxRegistryKey(L"A\\Other").SetInt(L"Value", 3);
    // The case of key names does not count, so a\B\New lies below A and the move would never end
    // in a sound tree.
    EXPECT_FALSE(KxRegistryKey::MoveTree(L"A", L"a\\B\\New")) << "into itself";
    EXPECT_TRUE(KxRegistryKey::MoveTree(L"A\\B", L"C\\D"));
    EXPECT_EQ(KxRegistryKey(L"C\\D").GetInt(L"Value", 0), 1);
    EXPECT_EQ(KxRegistryKey(L"C\\D\\E").GetInt(L"Below", 0), 2);
    EXPECT_STREQ(GetNames(L"A"), L"Other");
}

TEST_F(SettingsTest, RemembersWhenATaskWasLastDone)
{
    KxRegistryKey key(L"Properties");
    // The extra minute puts the time clearly past the full day: 7 days and 60 seconds are due
    // after 7 days, 6 days and 60 seconds are not.
    const auto setAge = [&key](int nDays) { key.SetInt(L"Task", int(time(nullptr) - nDays * 86400LL - 60)); };
    // With nothing stored yet, the call notes the current time and answers no, so the first period
    // starts now.
    EXPECT_FALSE(IsPeriodicTaskDue(L"Task", 7, false));
    EXPECT_NEAR(GetProfileInt(L"", L"Task", 0), double(time(nullptr)), 60);
    setAge(6);
    EXPECT_FALSE(IsPeriodicTaskDue(L"Task", 7, true));
    setAge(7);
    EXPECT_TRUE(IsPeriodicTaskDue(L"Task", 7, false));
    // The yes just before has started a new period.
    EXPECT_FALSE(IsPeriodicTaskDue(L"Task", 7, false));

    const auto setDate = [&key](double fDaysAgo)
    { key.SetString(L"Date", DateToNumberText(double(GetCurrentDate()) - fDaysAgo)); };
    // Here the caller chooses the answer for a missing date: true makes the task due at once, and
    // the date is stored.
    EXPECT_TRUE(key.IsPeriodicTaskDue(L"Date", true, 10));
    EXPECT_FALSE(key.IsPeriodicTaskDue(L"Date", true, 10));
    setDate(10.5);
    // 10.5 days are less than 11. A no must not touch the date, or the next question with 10 would
    // fail.
    EXPECT_FALSE(key.IsPeriodicTaskDue(L"Date", false, 11));
    EXPECT_TRUE(key.IsPeriodicTaskDue(L"Date", false, 10));
    EXPECT_FALSE(key.IsPeriodicTaskDue(L"Date", false, 10));
}

TEST_F(SettingsTest, ReadTheProfile)
{
    wchar_t szBuffer[4];
    EXPECT_TRUE(WriteProfileString(L"any", L"Name", L"abcdef"));
    // The section does not matter: what was written under any is found under other. The result is
    // the full length 6, although the buffer holds three characters and the terminator.
    EXPECT_EQ(GetProfileString(L"other", L"Name", L"", szBuffer, 4), 6u);
    EXPECT_STREQ(szBuffer, L"abc");
}
}   // namespace
