/*
 * Checks how CVersionInfo parses, compares and formats version numbers, and that asking files for
 * version details fails in an orderly way here.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/formats/CVersionInfo.h"
#include "tests/text/PrintKxString.h"

TEST(Version, ReadsAndComparesNumbers)
{
    // Four 16-bit fields are packed with the first one on top. Larger numbers keep their low 16
    // bits: 70000 - 65536 is 4464, or 0x1170. Missing or unreadable fields count as 0, and a fifth
    // is ignored.
    const std::pair<const wchar_t*, uint64_t> aCases[] = {
        {L"1.2.3.4", 0x0001000200030004},
        {L"1,2,3", 0x0001000200030000},
        {L"1..2", 0x0001000200000000},
        {L"70000", 0x1170000000000000},
        {L" -1", 0xFFFF000000000000},
        {L"1.2.3.4.5", 0x0001000200030004},
        {L"", 0},
        {L"v1.2", 0x0000000200000000},
        {L"1.2b,3", 0x0001000200000000},
    };
    for (const auto& [pText, nNumber] : aCases)
    {
        KxString text(pText);
        EXPECT_EQ(CVersionInfo::ParseVersionNumber(text), nNumber);
    }
    EXPECT_EQ(CVersionInfo::CompareVersions(L"1.10", L"1.9"), 1);
    EXPECT_EQ(CVersionInfo::CompareVersions(L"1.9", L"1.10"), -1);
    EXPECT_EQ(CVersionInfo::CompareVersions(L"2", L"2.0.0.0"), 0);
    // The fields are passed lowest first, and a last field of 0 is not written.
    EXPECT_EQ(CVersionInfo::FormatVersion({0, 3, 2, 1}), L"1.2.3");
    EXPECT_EQ(CVersionInfo::FormatVersion({4, 3, 2, 1}), L"1.2.3.4");
}

TEST(Version, FilesHaveNoneHere)
{
    CVersionInfo info(L"/bin/sh");
    EXPECT_FALSE(info.IsAvailable());
    EXPECT_EQ(info.Open(L"/bin/sh"), CVersionInfo::FAILED);
    KxString text = L"unchanged";
    EXPECT_EQ(info.GetProductName(text), CVersionInfo::FAILED);
    EXPECT_EQ(text, L"unchanged");
    uint64_t nVersion = 1;
    // Unlike the text above, which stays as it was, the number is set to 0 on failure.
    EXPECT_EQ(info.GetFileVersionNumber(nVersion), 0u);
    EXPECT_EQ(nVersion, 0u);
    EXPECT_EQ(KxFileSystem::GetFileVersion(L"/bin/sh", true), L"");
    EXPECT_EQ(KxFileSystem::GetFileVersionNumber(L"/bin/sh"), 0u);
}
