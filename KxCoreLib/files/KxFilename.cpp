/*
 * Holds the basic behaviour of a file name object: copying, property access, classification of
 * names and conversion into a path the operating system accepts. Text given to SetFilename is
 * parsed, while FromPath stores it untouched. The classification methods look only at the
 * characters of the name. GetLocalPath joins the conversion steps, and GetFileExists asks about
 * the path it returns.
 */
#include "KxCoreLib/files/KxFilename.h"

#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxDigits.h"
#include "interfaces/IKxDirectoryService.h"

#include <climits>
#include <cstdlib>

KxFilename::KxFilename(const KxFilename& src) : m_name(src.m_name), m_bLowerCaseExtension(src.m_bLowerCaseExtension)
{
    // Copying is written by hand, so a new field of the class has to be added here, in operator=
    // and in operator==.
    m_properties.Copy(src.m_properties);
}

KxFilename& KxFilename::operator=(const KxFilename& src)
{
    m_name = src.m_name;
    m_properties.Copy(src.m_properties);
    m_bLowerCaseExtension = src.m_bLowerCaseExtension;
    return *this;
}

KxFilename KxFilename::FromPath(const KxString& path)
{
    KxFilename name;
    name.m_name = path;
    return name;
}

KxFilename KxFilename::Find(const KxString& text)
{
    const KxFilename parsed(text);
    const KxFilename path = FromPath(text);
    // The disk is asked only when parsing found properties. If something exists under the unparsed
    // text, what looked like properties was part of its real name.
    return parsed.HasProperties() && KxFileInfo(path).IsValid() ? path : parsed;
}

void KxFilename::SetFilename(const KxString& name, bool bClearProperties, bool bLowerCaseExtension)
{
    m_name = name;
    m_bLowerCaseExtension = bLowerCaseExtension;
    // Parsing comes last because it works on the name just stored.
    ParseFilename(bClearProperties);
}

void KxFilename::Empty()
{
    Clear(true);
}

void KxFilename::Clear(bool bClearName)
{
    if (bClearName)
        m_name.Empty();
    // m_bLowerCaseExtension keeps its value, even when the name is cleared too.
    m_properties.RemoveAll();
}

bool KxFilename::operator==(const KxFilename& other) const
{
    return m_name == other.m_name && m_bLowerCaseExtension == other.m_bLowerCaseExtension &&
           m_properties.IsEqual(other.m_properties);
}

KxString KxFilename::GetProperty(const wchar_t* pKey, const wchar_t* pDefault) const
{
    return m_properties.GetString(pKey, pDefault);
}

int KxFilename::GetPropertyInt(const wchar_t* pKey, int nDefault) const
{
    return m_properties.GetInt(pKey, nDefault);
}

bool KxFilename::HasProperty(const wchar_t* pKey) const
{
    return m_properties.HasProperty(pKey);
}

void KxFilename::SetProperty(const wchar_t* pKey, const KxString& value)
{
    m_properties.SetString(pKey, value, false);
}

void KxFilename::SetPropertyInt(const wchar_t* pKey, int nValue)
{
    m_properties.SetInt(pKey, nValue);
}

void KxFilename::RemoveProperty(const wchar_t* pKey)
{
    m_properties.Remove(pKey);
}

bool KxFilename::GetIsURL() const
{
    // Matches anywhere in the name and includes file URLs.
    return m_name.Find(L"://") >= 0;
}

bool KxFilename::GetIsFileRemote() const
{
    if (GetIsURL())
        return true;
    ReportNotImplemented(L"KxFilename::GetIsFileRemote");
    return false;
}

bool KxFilename::GetIsFileRemote(const KxString& text)
{
    return KxFilename(text).GetIsFileRemote();
}

bool KxFilename::IsRTMPURL() const
{
    return m_name.StartsWith(L"rtmp://", true) || m_name.StartsWith(L"rtmps://", true) ||
           m_name.StartsWith(L"rtmpe://", true) || m_name.StartsWith(L"rtmpt://", true);
}

bool KxFilename::IsWebServiceURL() const
{
    return GetIsURL() && ContainsText(L"HXWS", false);
}

bool KxFilename::IsWebServiceConversionURL() const
{
    return IsWebServiceURL() && ContainsText(L"conversion", false);
}

bool KxFilename::IsSpecialName(const KxString& text)
{
    return text.Find(L".tvlb") >= 0 || text.Find(L".kxtv") >= 0 || text.Find(L".tvgd") >= 0 ||
           KxString::IsLengthPrefixed(text) || text.StartsWith(L"<XMLPH version=", true) ||
           text.StartsWith(L"Radio Paradise: ", true);
}

// "(0x12345678):/" names an address in memory.
static bool IsAddressName(const KxString& text)
{
    // Eight digits fill positions 3 to 10, which puts ")" at 11; the digits themselves are not
    // checked. The length test comes first so that index 13 exists.
    return text.GetLength() > 13 && text.StartsWith(L"(0x", false) && text[11] == L')' && text[12] == L':' &&
           text[13] == L'/';
}

bool KxFilename::IsLocalFilename(const wchar_t* pText, bool bAllowEmpty, bool bSkipAddressTest, bool bAllowURLs,
                                 bool bAllowSpecialNames)
{
    // Each flag waives one test: for empty texts, memory addresses, URLs and special names. With
    // the defaults a text has to pass all four.
    const KxString text(pText);
    if (!bAllowEmpty && text.IsEmpty())
        return false;
    if (!bSkipAddressTest && IsAddressName(text))
        return false;
    if (!bAllowURLs && text.Find(L"://") >= 0)
        return false;
    return bAllowSpecialNames || !IsSpecialName(text);
}

bool KxFilename::IsLocalFilename(bool bAllowEmpty, bool bSkipAddressTest, bool bAllowURLs,
                                 bool bAllowSpecialNames) const
{
    return IsLocalFilename(m_name.GetText(), bAllowEmpty, bSkipAddressTest, bAllowURLs, bAllowSpecialNames);
}

bool KxFilename::Contains(const KxString& part, bool bResultWhenEmpty) const
{
    if (part.IsEmpty())
        return bResultWhenEmpty;
    // Works on copies, so the stored name keeps its separators. Letter case is ignored as well.
    KxString name = m_name;
    KxString wanted = part;
    name.ReplaceChar(L'/', L'\\');
    wanted.ReplaceChar(L'/', L'\\');
    return name.FindNoCase(wanted) >= 0;
}

bool KxFilename::ContainsText(const KxString& text, bool bCaseSensitive) const
{
    return (bCaseSensitive ? m_name.Find(text) : m_name.FindNoCase(text)) >= 0;
}

int KxFilename::DetectForm(const KxString& text)
{
    // A name without any separator also answers 3.
    return text.FindChar(L'/') >= 0 ? 4 : 3;
}

// Byte by byte, since a name may be no UTF-8. A zero would end it.
static KxString DecodePath(const KxString& text)
{
    const std::string escaped = KxNativePath(text).GetBytes();
    std::string path;
    for (size_t n = 0; n < escaped.size(); n++)
    {
        // "%2F" gives 2 and 15, hence 2 << 4 | 15 = 47, the slash. "%00", bad digits and a '%' too
        // close to the end are copied literally: for these nHigh + nLow is 0, a digit value is not
        // below 16, or bEscape is false.
        const bool bEscape = escaped[n] == '%' && n + 2 < escaped.size();
        const unsigned nHigh = bEscape ? AsciiHexDigitValue(escaped[n + 1]) : 0;
        const unsigned nLow = bEscape ? AsciiHexDigitValue(escaped[n + 2]) : 0;
        const bool bByte = nHigh < 16 && nLow < 16 && nHigh + nLow > 0;
        path += bByte ? char(nHigh << 4 | nLow) : escaped[n];
        n += bByte ? 2 : 0;
    }
    return KxNativePath::ToText(path.c_str());
}

void KxFilename::ConvertForm(KxString& text, unsigned nFrom, unsigned nTo)
{
    if (nFrom == 5)
    {
        // A text that is no file URL leaves here undecoded, so a '%' in an ordinary path survives.
        if (nTo < 2 || nTo > 4 || !StripFileURL(text))
            return;
        if (nTo == 3)
        {
            text.TrimLeftChar(L'/');
            text.ReplaceChar(L'/', L'\\');
        }
        text = DecodePath(text);
        return;
    }
    // With an undetermined source form, a '/' shows that the text already uses slashes, and its
    // backslashes are kept as part of names: "a\b" becomes "a/b", but "a/b\c" stays.
    const bool bHasSlash = text.FindChar(L'/') >= 0;
    if (nTo == 3 && nFrom != 3)
        text.ReplaceChar(L'/', L'\\');
    else if ((nTo == 2 || nTo == 4) && (nFrom == 1 || nFrom == 3 || (nFrom == 0 && !bHasSlash)))
        text.ReplaceChar(L'\\', L'/');
}

bool KxFilename::StripFileURL(KxString& text)
{
    if (!text.StartsWith(L"file://", true))
        return false;
    text.DeleteLeft(7);
    if (text.StartsWith(L"localhost/", true))
        text.DeleteLeft(9);
    return true;
}

KxString KxFilename::GetRealPath(const KxString& path)
{
    // realpath follows symbolic links and fails when the path does not exist. It allocates the
    // result, which is freed below.
    char* pResolved = realpath(KxNativePath(path), nullptr);
    const KxString result = pResolved ? KxNativePath::ToText(pResolved) : KxString();
    free(pResolved);
    return result;
}

KxString KxFilename::GetLocalPath() const
{
    KxString path = m_name;
    // Changes nothing unless the name is a file URL.
    ConvertForm(path, 5, 2);
    ExpandInstallDrive(path);
    return path;
}

bool KxFilename::GetFileExists(bool bUseService, bool bServiceMode) const
{
    const KxString path = GetLocalPath();
    if (path.IsEmpty())
        return false;
    // Only a positive answer of the service is final; otherwise the file system decides.
    if (bUseService)
        if (IKxDirectoryService* pService = KxTools::GetDirectoryService(true))
            if (pService->FileExists(path, bServiceMode ? 2 : 0))
                return true;
    return KxFileSystem::IsFile(path);
}
