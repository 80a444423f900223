/*
 * Checks KxZoneSettings against the registry keys behind it. A value that the zone lacks comes
 * from a default in another key; setting it stores it in the zone's own key and removes that
 * default.
 */
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "output/KxZoneSettings.h"
#include "tests/output/AlsaFixture.h"

TEST_F(AlsaTest, ZoneValueReplacesTheDefaultThatAnotherKeyHolds)
{
    KxRegistryKey defaults(L"Properties");
    const KxString defaultName = defaults.GetZoneValueName(L"Player Volume", 3);
    defaults.SetInt(defaultName, 40);

    KxZoneSettings settings(3, L"Test", L"Properties", L"Player ");
    EXPECT_EQ(settings.GetInt(L"Volume", 7), 40);
    // The default was stored for zone 3, so zone 4 gets the caller's 7.
    EXPECT_EQ(KxZoneSettings(4, L"Test", L"Properties", L"Player ").GetInt(L"Volume", 7), 7);
    EXPECT_TRUE(settings.SetInt(L"Volume", 50));
    EXPECT_EQ(settings.GetInt(L"Volume", 7), 50);
    EXPECT_EQ(defaults.GetInt(defaultName, -1), -1) << "the default is gone";
    EXPECT_EQ(KxRegistryKey(L"Zones\\3\\Test").GetInt(L"Volume", 0), 50);

    const GUID guid{1, 2, 3, {4, 5}};
    GUID read;
    // Before the first write the read has to report failure, as the output argument alone would
    // not tell.
    EXPECT_FALSE(settings.GetGUID(L"Id", read));
    EXPECT_TRUE(settings.SetGUID(L"Id", guid));
    EXPECT_TRUE(settings.GetGUID(L"Id", read) && read == guid);

    KxZoneSettings global(KxZoneSettings::GLOBAL_ZONE, L"", L"", L"");
    EXPECT_TRUE(global.SetString(L"Name", L"all"));
    EXPECT_EQ(KxRegistryKey(L"Zones\\Global").GetString(L"Name"), L"all");
    EXPECT_TRUE(global.DeleteValue(L"Name"));
    EXPECT_EQ(global.GetString(L"Name", L"none"), L"none");
}
