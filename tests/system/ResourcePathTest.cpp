/*
 * Creates a small tree of shipped and custom files in a temporary folder and checks which of them
 * a resource name leads to. The data path of the process is pointed at that tree for the test and
 * put back at the end, because it is shared with the tests that follow.
 */
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxResourcePath.h"
#include "tests/files/FileFixture.h"

namespace
{
class ResourcePathTest : public FileFixture
{
};

TEST_F(ResourcePathTest, PrefersTheUsersFilesAndLanguage)
{
    // LC_ALL outranks the other locale variables, so the names with English in them are found
    // whatever the machine is set to.
    setenv("LC_ALL", "C.UTF-8", 1);   // English
    CProcessInfo* pInfo = CProcessInfo::GetInstance();
    KxString before = pInfo->GetDataPath();
    KxString data = GetText("program");
    pInfo->SetDataPath(data);
    for (const char* pName :
         {"program/Data/Default Resources/both.txt", "Data/Custom Resources/both.txt",
          "program/Data/Default Resources/shipped.txt", "program/Data/Default Art/logo.jpg",
          "program/Data/Default Art/logo - English.png", "program/Data/Default Webpages/English/page.html"})
        Write(pName, "x");
    // both.txt exists twice: kind 0 prefers the custom file, while kind 1 goes straight to the
    // shipped one. For image:logo the file with the language in its name wins over logo.jpg, and
    // the prefix must be in lower case.
    struct
    {
        const wchar_t* m_pName;
        int m_nKind;
        const char* m_pFile;   // null: none
    } const aCases[] = {{L"both.txt", 0, "Data/Custom Resources/both.txt"},
                        {L"both.txt", 1, "program/Data/Default Resources/both.txt"},
                        {L"shipped.txt", 0, "program/Data/Default Resources/shipped.txt"},
                        {L"shipped.txt", 2, nullptr},
                        {L"image:logo", 3, "program/Data/Default Art/logo - English.png"},
                        {L"IMAGE:logo", 3, nullptr},
                        {L"logo.jpg", 4, "program/Data/Default Art/logo.jpg"},
                        {L"page.html", 6, "program/Data/Default Webpages/English/page.html"},
                        {L"page.html", 8, nullptr},
                        {L"both.txt", 9, nullptr}};
    // A name without a file must give an empty string, not a path that does not exist.
    for (const auto& test : aCases)
        EXPECT_EQ(GetResourceFilePath(test.m_pName, test.m_nKind), test.m_pFile ? GetText(test.m_pFile) : KxString());
    pInfo->SetDataPath(before);
}
}   // namespace
