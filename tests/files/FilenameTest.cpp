/*
 * Checks how names of files and URLs are split, composed, resolved, cleaned and turned into text
 * and back, nearly all of it on strings alone. Most tests walk a table of inputs with expected
 * results, so a new case is one more row. Where a conversion has an inverse, the test goes both
 * ways: XML text to a name, relative paths to absolute ones, sizes to numbers. Several functions
 * change the string they are given, so the loops make a fresh copy for each row.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxFilenameArray.h"
#include "tests/text/PrintKxString.h"

#include <gtest/gtest.h>

TEST(Filename, SplitsLocalNames)
{
    // A dot at the start of a name begins no extension when a folder stands before it, but a bare
    // .bashrc is all extension. A dot at the end begins none either. Extensions come out in small
    // letters and the drive letter as a capital. A file URL is decoded, so %3F becomes a question
    // mark. The base is a drive, a server or a device: /dev/sr0 is one even without a path behind
    // it, but /devices is a plain folder.
    const struct
    {
        const wchar_t *pName, *pBase, *pFolder, *pTitle, *pExtension;
    } cases[] = {
        {L"/home/u/a.MP3", L"", L"/home/u/", L"a", L"mp3"},
        {L"/home/u/.bashrc", L"", L"/home/u/", L".bashrc", L""},
        {L".bashrc", L"", L"", L"", L"bashrc"},
        {L"/m/x.y/z", L"", L"/m/x.y/", L"z", L""},
        {L"/m/R.E.M.", L"", L"/m/", L"R.E.M.", L""},
        {L"/m/..", L"", L"/m/", L"..", L""},
        {L"//a.mp3", L"", L"//", L"a", L"mp3"},
        {L"//home/m/a.mp3", L"//home", L"/m/", L"a", L"mp3"},
        {L"/dev/sr0/AUDIO_TS/t.vob", L"/dev/sr0", L"/AUDIO_TS/", L"t", L"vob"},
        {L"/dev/sr0", L"/dev/sr0", L"/", L"", L""},
        {L"/devices/a", L"", L"/devices/", L"a", L""},
        {L"d:\\music\\a.flac", L"D:", L"\\music\\", L"a", L"flac"},
        {L"\\\\srv\\share\\a.txt", L"\\\\srv", L"\\share\\", L"a", L"txt"},
        {L"file:///m/what%3F%20b.mp3", L"", L"/m/", L"what? b", L"mp3"},
        {L"(install drive):/music/a.flac", L"", L"/music/", L"a", L"flac"},
        {L"", L"", L"", L"", L""},
    };
    for (const auto& c : cases)
    {
        const KxFilename::CParts parts = KxFilename(c.pName).SplitPath();
        EXPECT_EQ(parts.m_base, c.pBase) << c.pName;
        EXPECT_EQ(parts.m_folder, c.pFolder) << c.pName;
        EXPECT_EQ(parts.m_name, c.pTitle) << c.pName;
        EXPECT_EQ(parts.m_extension, c.pExtension) << c.pName;
    }
}

TEST(Filename, SplitsURLs)
{
    KxFilename url(L"http://u:p@h:81/d/f.Ogg?x=1");
    // For a URL the base is just the scheme, and the folder holds login, host and port as well as
    // the path. The same pieces also stand in fields of their own, where m_path begins behind the
    // port.
    const KxFilename::CParts parts = url.SplitPath();
    EXPECT_EQ(parts.m_base, L"http://");
    EXPECT_EQ(parts.m_folder, L"u:p@h:81/d/");
    EXPECT_EQ(parts.m_user, L"u");
    EXPECT_EQ(parts.m_password, L"p");
    EXPECT_EQ(parts.m_host, L"h");
    EXPECT_EQ(parts.m_nPort, 81);
    EXPECT_EQ(parts.m_path, L"/d/");
    EXPECT_EQ(url.GetName(), L"f.Ogg");
    EXPECT_EQ(url.GetQuery(true), L"?x=1");
    // Port 0 means none, so it leaves the text, and the expected name has no login either.
    // GetPort(true) then answers with the default of the scheme, 80 for http, and SetScheme turns
    // that into 443.
    url.SetPort(0);
    EXPECT_EQ(url.GetFilename(), L"http://h/d/f.Ogg?x=1");
    EXPECT_EQ(url.GetPort(true), 80);
    url.SetScheme(L"https");
    EXPECT_EQ(url.GetHostAndPort(true), L"h:443");
    // The colons inside the brackets belong to the address and must not be taken for the start of
    // a port.
    EXPECT_EQ(KxFilename(L"http://[::1]/a").GetHost(), L"[::1]");
    EXPECT_EQ(KxFilename(L"http://host").GetHost(), L"host");
}

TEST(Filename, KeepsNameAndPropertiesInOneText)
{
    // Names that could be damaged on the way: with markup characters, control characters, a
    // character beyond 16 bits, data behind the extension, and an entity that must stay as it is.
    for (const wchar_t* pName :
         {L"/m/a&b <\"1\">.mp3", L"http://h/x?a=1&b=2", L"/m/\x1\n\t😀.flac", L"/m/a.mp3;1", L"/m/&amp;"})
    {
        KxFilename name = KxFilename::FromPath(pName);
        EXPECT_EQ(KxFilename(name.GetXMLFN()), name);
        name.SetProperty(L"FileType", L"mp3");
        // The key needs escaping as much as the value, and an empty value must still come back as
        // a property. The next value tries to end its element early.
        name.SetProperty(L"a \"quoted\" & <odd> key", L"");
        name.SetProperty(L"Other", L"</Item>]]>&#65;");
        EXPECT_EQ(KxFilename(name.GetXMLFN()), name) << name.GetXMLFN().GetText();
    }
    KxFilename name(L"/m/a&b.mp3");
    // Without properties the bare name is the text, with nothing escaped. The first property turns
    // it into XML, where the ampersand has to be written as an entity.
    EXPECT_EQ(name.GetXMLFN(), L"/m/a&b.mp3");
    name.SetFileType(L"mp3");
    EXPECT_EQ(name.GetXMLFN(), L"<XMLFN version=\"1.0\"><Item Name=\"Filename\">/m/a&amp;b.mp3</Item>"
                               L"<Item Name=\"FileType\">mp3</Item></XMLFN>");
    // Text that begins like the XML form but has another version or breaks off gives an empty
    // name, not a file with that odd name.
    for (const wchar_t* pBroken :
         {L"<XMLFN version=\"1.00\"><Item Name=\"Filename\">/a</Item></XMLFN>",
          L"<XMLFN version=\"1.0\"><Item Name=\"Filename\">/a", L"<XMLFN version=", L"<xmlfn version=\"1.0\">"})
        EXPECT_TRUE(KxFilename(pBroken).IsEmpty()) << pBroken;
}

TEST(Filename, SplitsDataBehindTheExtension)
{
    const struct
    {
        // A null pData means that nothing was split off. An empty one means that the semicolon was
        // there with nothing behind it. GetPostExtensionData returns an empty text for both, so
        // HasProperty has to tell them apart.
        const wchar_t *pText, *pName, *pData;
    } cases[] = {{L"/m/a.mp3;2", L"/m/a.mp3", L"2"},
                 {L"/m/a.mp3;", L"/m/a.mp3", L""},
                 {L"/m/a;b", L"/m/a;b", nullptr},
                 {L"/m/a.toolong;2", L"/m/a.toolong;2", nullptr},
                 {L"http://h/a.mp3;12", L"http://h/a.mp3;12", nullptr}};
    for (const auto& c : cases)
    {
        const KxFilename name(c.pText);
        EXPECT_EQ(name.GetFilename(), c.pName);
        EXPECT_EQ(name.HasProperty(L"PostExtensionData"), c.pData != nullptr);
        EXPECT_EQ(name.GetPostExtensionData(), c.pData ? c.pData : L"");
    }
}

TEST(Filename, KnowsWhatIsLocal)
{
    for (const wchar_t* pLocal : {L"/a", L"a.mp3", L"(0x12345678)/a"})
        EXPECT_TRUE(KxFilename::IsLocalFilename(pLocal)) << pLocal;
    // The colon behind the bracket makes the difference: (0x12345678)/a above is local,
    // (0x12345678):/a is not. An empty name is not local either.
    for (const wchar_t* pOther :
         {L"", L"http://h/a", L"(0x12345678):/a", L"(12:/abc", L"<xmlph version=\"1.0\">", L"x.tvlb"})
        EXPECT_FALSE(KxFilename::IsLocalFilename(pOther)) << pOther;
    // Decoded exactly once: %25 gives the percent sign, and the resulting %41 must not become an
    // A. A plain path, as in the next line, is not decoded at all.
    EXPECT_EQ(KxFilename(L"FILE://localhost/tmp/x%2541").GetLocalPath(), L"/tmp/x%41");
    EXPECT_EQ(KxFilename(L"/tmp/x%20y").GetLocalPath(), L"/tmp/x%20y");
}

TEST(Filename, ResolvesReferencesAsTheStandardSays)
{
    // The examples of RFC 3986, section 5.4.
    const struct
    {
        const wchar_t *pReference, *pResult;
    } cases[] = {{L"g:h", L"g:h"},
                 {L"g", L"http://a/b/c/g"},
                 {L"./g", L"http://a/b/c/g"},
                 {L"g/", L"http://a/b/c/g/"},
                 {L"/g", L"http://a/g"},
                 {L"//g", L"http://g"},
                 {L"?y", L"http://a/b/c/d;p?y"},
                 {L"g?y", L"http://a/b/c/g?y"},
                 {L"#s", L"http://a/b/c/d;p?q#s"},
                 {L"g?y#s", L"http://a/b/c/g?y#s"},
                 {L";x", L"http://a/b/c/;x"},
                 {L".", L"http://a/b/c/"},
                 {L"..", L"http://a/b/"},
                 {L"../g", L"http://a/b/g"},
                 {L"../..", L"http://a/"},
                 {L"../../../../g", L"http://a/g"},
                 {L"/./g", L"http://a/g"},
                 {L"g.", L"http://a/b/c/g."},
                 {L"..g", L"http://a/b/c/..g"},
                 {L"./g/.", L"http://a/b/c/g/"},
                 {L"g;x=1/../y", L"http://a/b/c/y"},
                 {L"g?y/../x", L"http://a/b/c/g?y/../x"}};
    for (const auto& c : cases)
    {
        // ResolveURL writes its result into the reference.
        KxString reference = c.pReference;
        KxString base = L"http://a/b/c/d;p?q";
        EXPECT_TRUE(KxFilename::ResolveURL(reference, base));
        EXPECT_EQ(reference, c.pResult) << c.pReference;
    }
}

TEST(Filename, ComposesPaths)
{
    // The name already begins with music/ and stays as it is. Below, /data is put in front
    // together with the slash it lacks.
    EXPECT_EQ(KxFilename::CombinePath(L"music/a.mp3", L"/music/"), L"music/a.mp3");
    EXPECT_EQ(KxFilename::CombinePath(L"music/a.mp3", L"/data"), L"/data/music/a.mp3");
    const struct
    {
        // Upper and lower case count as different folders, so /M/b.mp3 seen from /m/ has to go up
        // first. From /m/a/ the root is two steps up.
        const wchar_t *pPath, *pBase, *pRelative;
    } cases[] = {{L"/m/a/b.mp3", L"/m/c/", L"../a/b.mp3"},
                 {L"/m/list/x.mp3", L"/m/", L"list/x.mp3"},
                 {L"/M/b.mp3", L"/m/", L"../M/b.mp3"},
                 {L"/x.mp3", L"/", L"x.mp3"},
                 {L"/", L"/m/a/", L"../../"}};
    for (const auto& c : cases)
    {
        KxFilename name(c.pPath);
        EXPECT_TRUE(name.MakeRelative(c.pBase, false, false));
        KxString path = name.GetFilename();
        EXPECT_EQ(path, c.pRelative);
        // The way back must give the very path that the row began with.
        EXPECT_TRUE(KxFilename::MakeAbsolute(path, c.pBase));
        EXPECT_EQ(path, c.pPath);
    }
    // The base may also be a file, whose folder /m/ then counts. Three steps up from there stop at
    // the root.
    KxString path = L"./../../../x";
    EXPECT_TRUE(KxFilename::MakeAbsolute(path, L"/m/list.m3u"));
    EXPECT_EQ(path, L"/x");
    path = L"./";
    EXPECT_TRUE(KxFilename::MakeAbsolute(path, L"list.m3u"));
    EXPECT_EQ(path, L"") << "beside the list, not the root";
    EXPECT_TRUE(KxFilename(L"http://user@host-1.example:8080/a b").IsValidURL());
    EXPECT_FALSE(KxFilename(L"http://host:123456/").IsValidURL());
    EXPECT_FALSE(KxFilename(L"http://under_score/").IsValidURL());

    // 3 + 5000 + 5 = 5008 characters come down to 4000. The extension survives, so the cut is made
    // before it.
    KxFilename longName(L"/m/" + KxString(std::wstring(5000, L'x').c_str()) + L".flac");
    EXPECT_TRUE(longName.LimitLength(false, 0, 0, 10, 95));
    EXPECT_EQ(longName.GetFilename().GetLength(), 4000);
    EXPECT_EQ(longName.GetExtension(), L"flac");
}

TEST(Filename, ReadsRequestFields)
{
    KxPropertyMap fields;
    // Query and form body fill the same map, and the boundary is found in the body itself. A plus
    // sign becomes a space before %2B is decoded, otherwise 1%2B1 would end as "1 1". The gap in
    // && adds no field, but c counts without a value, hence 4.
    KxFilename::ParseRequestFields(fields, L"http://h/?a=1%2B1&b=x+y&&c",
                                   L"--B\r\nContent-Disposition: form-data; name=\"d\"\r\n\r\nvalue\r\n--B--", true);
    EXPECT_EQ(fields.GetString(L"a"), L"1+1");
    EXPECT_EQ(fields.GetString(L"b"), L"x y");
    EXPECT_TRUE(fields.HasProperty(L"c"));
    EXPECT_EQ(fields.GetString(L"d"), L"value");
    EXPECT_EQ(fields.GetCount(), 4);
}

TEST(FilenameArray, ReadsItsOwnText)
{
    KxFilenameArray names;
    // Spaces around an entry and empty entries are dropped. Every call replaces the former list.
    EXPECT_EQ(names.SetFromText(L"a| b ||c"), 3);
    EXPECT_EQ(names.GetText(), L"a|b|c");
    EXPECT_EQ(names.SetFromText(L"\"/m/a b.mp3\" \"/m/c.mp3\""), 2);
    EXPECT_EQ(names[0], L"/m/a b.mp3");
    // Name and property both contain the separator, yet two such texts joined by a bar must give
    // two entries.
    KxFilename name(L"/m/x|y.mp3");
    name.SetProperty(L"K", L"1|2");
    EXPECT_EQ(names.SetFromText(name.GetXMLFN() + L"|" + name.GetXMLFN()), 2);
    EXPECT_EQ(KxFilename(names[1]), name);
}

TEST(FileTexts, CleanNames)
{
    const struct
    {
        // With bPath slashes divide folders, backslashes become slashes, and spaces at the end of
        // a part go. In "a\t:b " the tab turns into a space and the colon into an underscore,
        // giving "a _b". Without bPath the slash is a character like others and becomes the dash
        // passed in.
        const wchar_t* pText;
        bool bPath;
        const wchar_t* pClean;
    } cases[] = {{L" /m/Who? /a\t:b /x.mp3 ", true, L"/m/Who_/a _b/x.mp3"},
                 {L"a\\b/c", true, L"a/b/c"},
                 {L"../up", true, L"../up"},
                 {L"AC/DC: \"Live\"", false, L"AC-DC_ _Live_"}};
    for (const auto& c : cases)
    {
        KxString text = c.pText;
        KxFileSystem::CleanFilename(text, c.bPath, L'-', true, true);
        EXPECT_EQ(text, c.pClean);
    }
    // 8 + 5000 + 5 = 5013 characters are cut to 4088 inside the long name, so folder and extension
    // stay.
    KxString path = L"/folder/" + KxString(std::wstring(5000, L'x').c_str()) + L".flac";
    KxFileSystem::CleanFilename(path, true, L'_', true, true);
    EXPECT_EQ(path.GetLength(), 4088);
    EXPECT_TRUE(path.StartsWith(L"/folder/x", false) && path.EndsWith(L"x.flac", false));
    KxString hidden = L".hidden";
    KxFileSystem::MakeValidFilename(hidden, L'_');
    EXPECT_EQ(hidden, L"_hidden");
}

TEST(FileTexts, SizesAreWrittenAndRead)
{
    const struct
    {
        // A unit is 1024 of the one before: 3 * 2^29 is 1.5 * 2^30, so 1.5 GB. The texts must also
        // parse back to the exact number of bytes.
        int64_t nBytes;
        const wchar_t* pText;
    } cases[] = {
        {0, L"0 bytes"},      {1023, L"1023 bytes"},       {1024, L"1 KB"}, {-1536, L"-1.5 KB"}, {204800, L"200 KB"},
        {1LL << 52, L"4 PB"}, {3 * (1LL << 29), L"1.5 GB"}};
    for (const auto& c : cases)
    {
        EXPECT_EQ(KxFileSystem::FormatFileSize(c.nBytes), c.pText);
        EXPECT_EQ(KxFileSystem::ParseFileSize(c.pText), c.nBytes);
    }
    // Too large a number stops at the limit instead of overflowing, and text without a number
    // counts as 0.
    EXPECT_EQ(KxFileSystem::ParseFileSize(L"9e300 gb"), INT64_MAX);
    EXPECT_EQ(KxFileSystem::ParseFileSize(L"none"), 0);
}
