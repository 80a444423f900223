/*
 * Checks how zone settings are copied, deleted and switched, by writing registry values, calling
 * one of the functions and reading the values back. GetValue reads a single text, and the tests
 * count on an empty answer for a value that is gone. Each test has zone numbers of its own, so
 * none depends on what another leaves behind.
 */
#include "output/ZoneMaintenance.h"
#include "KxCoreLib/system/KxTools.h"
#include "output/KxZoneSettings.h"
#include "tests/text/PrintKxString.h"

#include <gtest/gtest.h>

static KxString GetValue(const wchar_t* pPath, const wchar_t* pName)
{
    return KxRegistryKey(pPath).GetString(pName);
}

TEST(ZoneMaintenance, ACopyKeepsTheIdentityOfItsTarget)
{
    KxTools::LoadToolsLibrary();
    KxRegistryKey(L"Zones\\7", true).SetString(L"Player Zone Name", L"Kitchen");
    KxRegistryKey(L"Zones\\7", true).SetString(L"Volume", L"40");
    KxRegistryKey(L"Zones\\7\\ALSA", true).SetInt(L"Buffer Time", 1234);
    KxRegistryKey(L"Zones\\8", true).SetString(L"Player Zone Name", L"Garden");

    // The global zone is refused as a target.
    EXPECT_FALSE(CopyZoneSettings(7, KxZoneSettings::GLOBAL_ZONE));
    ASSERT_TRUE(CopyZoneSettings(7, 8));
    // The name belongs to the target and stays, while the volume and the subkey come from zone 7.
    EXPECT_EQ(GetValue(L"Zones\\8", L"Player Zone Name"), L"Garden");
    EXPECT_EQ(GetValue(L"Zones\\8", L"Volume"), L"40");
    EXPECT_EQ(KxRegistryKey(L"Zones\\8\\ALSA").GetInt(L"Buffer Time", 0), 1234);
}

TEST(ZoneMaintenance, ADeletedZoneLeavesNothingBehind)
{
    KxTools::LoadToolsLibrary();
    KxRegistryKey(L"Zones\\9", true).SetString(L"Player Zone GUID", L"{0011}");
    KxRegistryKey properties(L"Properties", true);
    properties.SetString(L"Player Zone Hidden (9)", L"1");
    // Found by the zone's GUID without its braces, not by the number 9 in its name.
    properties.SetString(L"Player Zone - ID (uuid:0011)", L"9");
    properties.SetString(L"Player Zone Hidden (10)", L"1");

    EXPECT_TRUE(DeleteZoneSettings(9, false));
    EXPECT_EQ(GetValue(L"Zones\\9", L"Player Zone GUID"), L"");
    EXPECT_EQ(GetValue(L"Properties", L"Player Zone Hidden (9)"), L"");
    EXPECT_EQ(GetValue(L"Properties", L"Player Zone - ID (uuid:0011)"), L"");
    // Another zone's property must survive.
    EXPECT_EQ(GetValue(L"Properties", L"Player Zone Hidden (10)"), L"1");
}

TEST(ZoneMaintenance, AZoneWithoutASwitchFollowsThePlugIn)
{
    KxTools::LoadToolsLibrary();
    KxRegistryKey(L"Zones").DeleteSubKey(L"11");   // of an earlier run
    KxRegistryKey(L"Plugins\\DSP\\Equalizer", true).SetString(L"Active", L"1;0;1;");
    // Places count from 0: in 1;0;1; place 2 is on, place 1 is off, and place 3 lies past the end
    // and counts as off.
    EXPECT_TRUE(IsZoneDSPEnabled(L"Equalizer", 2, 11));
    EXPECT_FALSE(IsZoneDSPEnabled(L"Equalizer", 1, 11));
    EXPECT_FALSE(IsZoneDSPEnabled(L"Equalizer", 3, 11));
    SetZoneDSPEnabled(false, L"Equalizer", 11);
    // The zone's own switch now wins over the 1 at place 2.
    EXPECT_FALSE(IsZoneDSPEnabled(L"Equalizer", 2, 11));
}
