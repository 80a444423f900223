#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/CProcessInfo.h"

#include <algorithm>
#include <cwctype>

static const wchar_t* const INSTALL_DRIVE = L"(Install Drive):";

static bool IsSeparator(wchar_t ch)
{
    return ch == L'/' || ch == L'\\';
}

// The first separator from nStart on, or the end of the text.
static int FindSeparator(const KxString& text, int nStart)
{
    while (nStart < text.GetLength() && !IsSeparator(text[nStart]))
        nStart++;
    return nStart;
}

// The dot that begins a hidden name, stands in ".." or ends the name begins no extension.
static bool BeginsExtension(const KxString& path, int nDot)
{
    if (nDot + 1 == path.GetLength())
        return false;
    if (nDot == 0)
        return true;
    const bool bSecondOfTwo = path[nDot - 1] == L'.' && (nDot == 1 || IsSeparator(path[nDot - 2]));
    return !IsSeparator(path[nDot - 1]) && !bSecondOfTwo;
}

// "D:", the server of "\\server\share" and the device of "/dev/sr0/folder" are no folders of their own.
static int GetLocalBaseLength(const KxString& path)
{
    if (path.GetLength() < 2)
        return 0;
    if (path[1] == L':' && iswalpha(wint_t(path[0])))
        return 2;
    if (path.StartsWith(L"/dev/", true))
        return FindSeparator(path, 5);
    if (!IsSeparator(path[0]) || !IsSeparator(path[1]))
        return 0;
    const int nServerEnd = FindSeparator(path, 2);
    const bool bFileInRoot = path[0] == L'/' && nServerEnd == path.GetLength();
    return bFileInRoot ? 0 : nServerEnd;
}

void KxFilename::SplitLocalName(const KxString& path, CParts& parts)
{
    const int nBase = GetLocalBaseLength(path);
    int nName = path.GetLength();
    while (nName > nBase && !IsSeparator(path[nName - 1]))
        nName--;
    int nDot = path.ReverseFindChar(L'.');
    if (nDot < nName || !BeginsExtension(path, nDot))
        nDot = path.GetLength();

    parts.m_base = path.Left(nBase);
    if (nBase == 2)
        parts.m_base.MakeUpper();
    parts.m_folder = path.Mid(nBase, nName - nBase);
    if (nBase > 0 && parts.m_folder.IsEmpty())
        parts.m_folder = L"/";
    parts.m_name = path.Mid(nName, nDot - nName);
    parts.m_extension = path.MidToEnd(nDot + 1);
}

// "user:password@host:port"
static void SplitAuthority(KxString authority, KxFilename::CParts& parts)
{
    const int nUserEnd = authority.FindChar(L'@');
    if (nUserEnd >= 0)
    {
        KxStringArray user;
        user.Split(authority.Left(nUserEnd), L":");
        user.RemoveEmpty();
        if (user.GetCount() > 0)
            parts.m_user = user[0];
        if (user.GetCount() > 1)
            parts.m_password = user[1];
        authority.DeleteLeft(nUserEnd + 1);
    }
    // The colons of an address in brackets separate no port.
    const int nPort = authority.ReverseFindChar(L':');
    if (nPort > authority.ReverseFindChar(L']'))
    {
        parts.m_nPort = authority.MidToEnd(nPort + 1).ToInt();
        authority = authority.Left(nPort);
    }
    parts.m_host = authority;
}

void KxFilename::SplitURLName(const KxString& url, CParts& parts)
{
    const int nQuery = url.ReverseFindChar(L'?');
    if (nQuery >= 0)
        parts.m_query = url.MidToEnd(nQuery + 1);
    const KxString text = nQuery >= 0 ? url.Left(nQuery) : url;
    const int nScheme = text.Find(L"://");
    const int nBase = nScheme < 0 ? 0 : nScheme + 3;
    const int nPath = FindSeparator(text, nBase);
    int nName = text.GetLength();
    while (nName > nPath && !IsSeparator(text[nName - 1]))
        nName--;

    parts.m_bURL = true;
    parts.m_base = text.Left(nBase);
    parts.m_folder = text.Mid(nBase, nName - nBase);
    parts.m_path = text.Mid(nPath, nName - nPath);
    SplitAuthority(text.Mid(nBase, nPath - nBase), parts);
    int nDot = text.ReverseFindChar(L'.');
    if (nDot < nName || nDot + 1 == text.GetLength())
        nDot = text.GetLength();
    parts.m_name = text.Mid(nName, nDot - nName);
    parts.m_extension = text.MidToEnd(nDot + 1);
}

KxFilename::CParts KxFilename::SplitPath() const
{
    CParts parts;
    const KxString path = GetLocalPath();
    if (path.Find(L"://") >= 0)
    {
        SplitURLName(path, parts);
        return parts;
    }
    SplitLocalName(path, parts);
    parts.m_bURL = GetIsURL();   // a file URL
    if (m_bLowerCaseExtension)
        parts.m_extension.MakeLower();
    return parts;
}

static KxString WithExtension(const KxString& name, const KxString& extension)
{
    return extension.IsEmpty() ? name : name + L"." + extension;
}

KxString KxFilename::GetBase() const
{
    return SplitPath().m_base;
}

KxString KxFilename::GetBaseOf(const KxString& text)
{
    return KxFilename(text).GetBase();
}

KxString KxFilename::GetScheme() const
{
    KxString scheme = GetBase();
    scheme.TrimRightChar(L'/');
    scheme.TrimRightChar(L':');
    return scheme;
}

unsigned KxFilename::GetProtocol(KxString& scheme) const
{
    if (scheme.IsEmpty())
        scheme = GetScheme();
    if (scheme.StartsWith(L"https", true))
        return 4;
    if (scheme.StartsWith(L"http", true))
        return 3;
    return scheme.StartsWith(L"ftp", true) ? 1 : 0;
}

KxString KxFilename::GetFolder() const
{
    return SplitPath().m_folder;
}

KxString KxFilename::GetParentFolder(bool bKeepSeparator) const
{
    const KxString folder = GetFolder();
    const int nSeparator = folder.GetLength() < 2 ? -1 : folder.ReverseFindChar(L'/', folder.GetLength() - 2);
    if (nSeparator < 0)
        return KxString();
    KxString parent = folder.MidToEnd(nSeparator + 1);
    if (!bKeepSeparator)
        parent.TrimRightChar(L'/');
    return parent;
}

KxString KxFilename::GetPath() const
{
    const CParts parts = SplitPath();
    return parts.m_base + parts.m_folder;
}

KxString KxFilename::GetPathOf(const KxString& text)
{
    return KxFilename(text).GetPath();
}

KxString KxFilename::GetNameWithoutExtension() const
{
    const CParts parts = SplitPath();
    return parts.m_base + parts.m_folder + parts.m_name;
}

KxString KxFilename::GetNameWithoutExtension(const KxString& text)
{
    return KxFilename(text).GetNameWithoutExtension();
}

KxString KxFilename::GetName(bool bWithPostExtensionData) const
{
    const CParts parts = SplitPath();
    KxString name = WithExtension(parts.m_name, parts.m_extension);
    if (bWithPostExtensionData && HasProperty(L"PostExtensionData"))
        name += L";" + GetPostExtensionData();
    return name;
}

KxString KxFilename::GetNameOf(const KxString& text)
{
    return KxFilename(text).GetName(false);
}

KxString KxFilename::GetTitle() const
{
    return SplitPath().m_name;
}

KxString KxFilename::GetTitleOf(const KxString& text)
{
    return KxFilename(text).GetTitle();
}

KxString KxFilename::GetFolderAndName() const
{
    const CParts parts = SplitPath();
    return WithExtension(parts.m_folder + parts.m_name, parts.m_extension);
}

KxString KxFilename::GetHost() const
{
    return SplitPath().m_host;
}

uint16_t KxFilename::GetPort(bool bUseDefault) const
{
    const int nPort = SplitPath().m_nPort;
    if (nPort > 0 && nPort <= 0xFFFF)
        return uint16_t(nPort);
    if (!bUseDefault)
        return 0;
    static constexpr uint16_t aDefaults[] = {0, 21, 0, 80, 443};
    KxString scheme;
    return aDefaults[GetProtocol(scheme)];
}

KxString KxFilename::GetHostAndPort(bool bUseDefault) const
{
    const uint16_t nPort = GetPort(bUseDefault);
    return nPort == 0 ? GetHost() : FormatString(L"%s:%d", GetHost(), int(nPort));
}

bool KxFilename::GetUserAndPassword(KxString& user, KxString& password) const
{
    const CParts parts = SplitPath();
    user = parts.m_user;
    password = parts.m_password;
    return true;
}

KxString KxFilename::GetURLPathAndName(bool bWithQuery) const
{
    const CParts parts = SplitPath();
    const KxString path = WithExtension(parts.m_path + parts.m_name, parts.m_extension);
    return bWithQuery && !parts.m_query.IsEmpty() ? path + L"?" + parts.m_query : path;
}

KxString KxFilename::GetURLFolder() const
{
    const KxString path = GetURLPathAndName(false);
    return path == L"/" ? KxString() : path.Left(path.ReverseFindChar(L'/') + 1);
}

KxString KxFilename::GetQuery(bool bWithQuestionMark) const
{
    const KxString query = SplitPath().m_query;
    return bWithQuestionMark && !query.IsEmpty() ? L"?" + query : query;
}

void KxFilename::SetFromParts(const KxString& base, const KxString& folder, const KxString& name,
                              const KxString& extension, const KxString& query)
{
    m_name = WithExtension(base + folder + name, extension);
    if (!query.IsEmpty())
        m_name += L"?" + query;
}

void KxFilename::SetScheme(const KxString& scheme)
{
    const CParts parts = SplitPath();
    const KxString base = scheme.EndsWith(L"://", true) ? scheme : scheme + L"://";
    SetFromParts(base, parts.m_folder, parts.m_name, parts.m_extension, parts.m_query);
}

void KxFilename::SetPort(uint16_t nPort)
{
    const CParts parts = SplitPath();
    if (parts.m_host.IsEmpty())
        return;
    const KxString host = nPort == 0 ? parts.m_host : FormatString(L"%s:%d", parts.m_host, int(nPort));
    SetFromParts(parts.m_base, host + parts.m_path, parts.m_name, parts.m_extension, parts.m_query);
}

void KxFilename::SetURLPath(const KxString& path)
{
    const CParts parts = SplitPath();
    if (!parts.m_host.IsEmpty())
        SetFromParts(parts.m_base, parts.m_host + path, parts.m_name, parts.m_extension, parts.m_query);
}

// The program's drive: empty for an ordinary folder, "/dev/sr0" when it runs from that device.
static KxString GetProgramDrive()
{
    return KxFilename::FromPath(KxFileSystem::GetDirectoryProgram()).GetBase();
}

bool KxFilename::ExpandInstallDrive(KxString& text)
{
    if (!text.StartsWith(INSTALL_DRIVE, true))
        return false;
    const KxString drive = GetProgramDrive();
    text = drive + text.MidToEnd(int(wcslen(INSTALL_DRIVE)));
    text.Replace(INSTALL_DRIVE, drive, false);
    return true;
}

bool KxFilename::ExpandInstallDriveInName()
{
    KxString name = m_name;
    if (!ExpandInstallDrive(name))
        return false;
    SetFilename(name, false);
    return true;
}

void KxFilename::MakeInstallDriveRelative(KxString& text, bool bCheckProcessRecord)
{
    if (bCheckProcessRecord)
    {
        const CProcessInfo* pInfo = CProcessInfo::GetInstance();
        if (!pInfo || !pInfo->GetInstallDriveFlag())
            return;
    }
    const KxFilename name = FromPath(text);
    const KxString path = name.GetLocalPath();
    const KxString base = name.GetBase();
    if (TextEqualsNoCase(base, GetProgramDrive()))
        text = INSTALL_DRIVE + path.MidToEnd(base.GetLength());
}

void KxFilename::IncrementFileTitleNumber(KxString& name, bool bRestartAboveOne)
{
    const KxFilename filename(name);
    KxString title = filename.GetTitle();
    title.IncrementNumberSuffix(bRestartAboveOne);
    const KxString extension = filename.GetExtension();
    name = filename.GetPath() + title;
    if (!extension.IsEmpty())
        name += L"." + extension;
}
