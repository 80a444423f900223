/*
 * Checks KxPropertyMap as a store of typed values held as text, then copying and comparing, and
 * the token list with its length prefixes. Names are matched without regard to case throughout.
 */
#include "KxCoreLib/formats/KxPropertyMap.h"
#include "tests/text/PrintKxString.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(PropertyMap, KeepsTypedValuesAsText)
{
    KxPropertyMap map;
    EXPECT_EQ(map.GetInt(L"missing", -7), -7);
    EXPECT_EQ(map.GetInt64(L"missing", INT64_MIN + 1), INT64_MIN + 1);
    EXPECT_EQ(map.GetDouble(L"missing", 0.1), 0.1);
    EXPECT_EQ(map.GetPointer(L"missing", &map), &map);
    map.SetString(L"Key", L"12abc");
    map.SetString(L"KEY", L"13abc");
    EXPECT_EQ(map.GetCount(), 1);
    EXPECT_EQ(map.GetInt(L"key", 0), 13);
    map.SetDouble(L"d", -0.5);
    EXPECT_EQ(map.GetString(L"d"), L"-0.5");
    map.SetDouble(L"d", NAN);
    // NaN is stored as something that reads as 0. The default of 1 is not used, because the entry
    // exists.
    EXPECT_EQ(map.GetDouble(L"d", 1), 0.0);
    map.SetString(L"d", L"1,5");
    EXPECT_EQ(map.GetDouble(L"d", 1), 1.5);
    // With true, an empty value removes the entry, so no entries are left after the next line.
    map.SetString(L"d", KxString(), true);
    map.Remove(L"key");
    EXPECT_EQ(map.GetEntries(), nullptr);

    uint64_t nValue = UINT64_MAX;
    // false writes the variable into the map, true reads it back.
    map.ExchangeUInt64(false, L"u", nValue);
    nValue = 0;
    map.ExchangeUInt64(true, L"u", nValue);
    EXPECT_EQ(nValue, UINT64_MAX);
}

TEST(PropertyMap, CopiesAndCompares)
{
    KxPropertyMap a;
    KxPropertyMap b;
    a.SetString(L"A", L"x");
    a.SetString(L"B", L"y");
    b.SetString(L"C", L"z");
    EXPECT_TRUE(b.Copy(a) && b.IsEqual(a) && a.IsEqual(b));
    // Replaces the value x by X, and values do differ by case.
    b.SetString(L"a", L"X");
    EXPECT_FALSE(b.IsEqual(a));
    EXPECT_TRUE(b.Append(a) && b.IsEqual(a));
    EXPECT_TRUE(b.Copy(KxPropertyMap()));
    EXPECT_EQ(b.GetCount(), 0);
}

TEST(PropertyMap, ReadsItsTokenList)
{
    KxPropertyMap map;
    map.SetString(L"a", L"(1:x)");
    map.SetString(L"b", L"");
    KxString text = L"xx";
    map.ToTokenList(text, true);
    map.ToTokenList(text, false);
    KxPropertyMap read;
    // Skips the "xx" that was there before the lists were appended.
    int nPosition = 2;
    read.FromTokenListEx(text, nPosition);
    EXPECT_TRUE(read.IsEqual(map));
    read.FromTokenListEx(text, nPosition);
    EXPECT_EQ(read.GetCount(), 0);
    EXPECT_EQ(nPosition, text.GetLength());

    read.FromTokenList(L"(1:2)(1:a)(1:b)");
    EXPECT_EQ(read.GetString(L"a"), L"b");
    EXPECT_TRUE(read.HasProperty(L""));
    // The list announces 2147483647 entries but ends after the first. Reading stops there with
    // two, the second under an empty name.
    read.FromTokenList(L"(10:2147483647)(1:a)(1:b)");   // ends soon
    EXPECT_EQ(read.GetCount(), 2);
}
