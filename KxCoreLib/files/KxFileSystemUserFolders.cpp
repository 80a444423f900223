/*
 * Answers where the user's and the system's folders are, from environment variables, the XDG
 * user-dirs.dirs file and fixed paths. The lookups for documents, music, pictures and videos go
 * through GetUserDirectory, which asks the XDG file first and falls back to a folder below the
 * home directory. Folders without a counterpart here are reported as not implemented and come back
 * empty, so callers have to cope with an empty text. The environment and the current directory
 * belong to the whole process, so changing them affects other threads too.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxPlatform.h"

#include <cstdlib>
#include <sys/utsname.h>
#include <unistd.h>

KxString KxFileSystem::GetEnvironmentVariable(const KxString& name)
{
    // An unset variable and one set to nothing both give an empty text.
    const char* pValue = getenv(KxNativePath(name));
    return pValue ? KxNativePath::ToText(pValue) : KxString();
}

void KxFileSystem::SetEnvironmentVariable(const KxString& name, const KxString& value)
{
    setenv(KxNativePath(name), KxNativePath(value), 1);
}

KxString KxFileSystem::GetDirectoryHome()
{
    // Callers append names directly to the result, so it has to end with a slash after
    // normalizing.
    KxString folder = GetEnvironmentVariable(L"HOME");
    NormalizeDirectory(folder);
    return folder;
}

KxString KxFileSystem::GetDirectoryDesktop()
{
    KxString folder = GetDirectoryHome();
    folder.AppendPath(L"Desktop");
    return folder;
}

// The value between the quotes of XDG_MUSIC_DIR="$HOME/Music".
static KxString GetUserDirectoryValue(KxString line)
{
    line.DeleteBeforeChar(L'"', true);
    line.DeleteAfterChar(L'"', true);
    // Uses the raw variable, because the trailing slash of GetDirectoryHome would double the one
    // after $HOME. With HOME=/home/u the example becomes "/home/u/Music".
    line.Replace(L"$HOME", KxFileSystem::GetEnvironmentVariable(L"HOME"));
    return line;
}

KxString KxFileSystem::GetXDGUserDirectory(const wchar_t* pKey)
{
    KxString configuration = GetEnvironmentVariable(L"XDG_CONFIG_HOME");
    if (configuration.IsEmpty())
        configuration = GetDirectoryHome() + L".config";
    KxFile file(KxFilename::FromPath(configuration + L"/user-dirs.dirs"), KxFile::READ,
                KxFile::SHARE_READ | KxFile::SHARE_WRITE, KxFile::OPEN_EXISTING);
    if (!file.Open())
        return KxString();
    // The first matching line with a non-empty value wins; an empty value lets the search go on.
    // Commented lines begin with '#' and so do not match the key.
    while (file.GetPosition() < file.GetLength())
    {
        KxString line = file.ReadLineUTF8();
        line.Trim();
        if (!line.StartsWith(pKey, true))
            continue;
        const KxString value = GetUserDirectoryValue(line);
        if (!value.IsEmpty())
            return value;
    }
    return KxString();
}

static KxString GetUserDirectory(const wchar_t* pKey, const wchar_t* pDefaultName)
{
    // Without a usable XDG_MUSIC_DIR entry, for example, this gives the home folder followed by
    // "Music/".
    KxString folder = KxFileSystem::GetXDGUserDirectory(pKey);
    if (folder.IsEmpty())
        folder = KxFileSystem::GetDirectoryHome() + pDefaultName;
    folder.EnsureTrailingChar(L'/');
    return folder;
}

KxString KxFileSystem::GetDirectoryDocuments()
{
    return GetUserDirectory(L"XDG_DOCUMENTS_DIR", L"Documents");
}

KxString KxFileSystem::GetDirectoryMusic()
{
    return GetUserDirectory(L"XDG_MUSIC_DIR", L"Music");
}

KxString KxFileSystem::GetDirectoryPictures()
{
    return GetUserDirectory(L"XDG_PICTURES_DIR", L"Images");
}

KxString KxFileSystem::GetDirectoryVideos()
{
    return GetUserDirectory(L"XDG_VIDEOS_DIR", L"Video");
}

KxString KxFileSystem::GetDirectorySystemTemp()
{
    return L"/tmp/";
}

KxString KxFileSystem::GetDirectorySystem()
{
    return L"/usr/bin/";
}

static KxString ReportMissingFolder(const wchar_t* pFunction)
{
    ReportNotImplemented(KxString(L"KxFileSystem::") + pFunction);
    return KxString();
}

KxString KxFileSystem::GetDirectoryWorking()
{
    return ReportMissingFolder(L"GetDirectoryWorking");
}

KxString KxFileSystem::GetDirectoryStartMenu()
{
    return ReportMissingFolder(L"GetDirectoryStartMenu");
}

KxString KxFileSystem::GetDirectorySystemFonts()
{
    return ReportMissingFolder(L"GetDirectorySystemFonts");
}

KxString KxFileSystem::GetDirectoryIE()
{
    return ReportMissingFolder(L"GetDirectoryIE");
}

KxString KxFileSystem::GetDirectorySpecialFolder()
{
    return ReportMissingFolder(L"GetDirectorySpecialFolder");
}

KxString KxFileSystem::GetDirectorySpecialFolderMedia()
{
    return ReportMissingFolder(L"GetDirectorySpecialFolderMedia");
}

KxString KxFileSystem::GetCurrentDirectory()
{
    // With a null buffer getcwd allocates one of the needed size, which must be freed here. After
    // a failure the pointer is null, which free accepts.
    char* pFolder = getcwd(nullptr, 0);
    const KxString folder = pFolder ? KxNativePath::ToText(pFolder) : KxString();
    free(pFolder);
    return folder;
}

bool KxFileSystem::SetCurrentDirectory(const KxString& path)
{
    // Only the base and folder of the path are entered, so the full name of a file can be passed
    // to reach the folder it is in.
    return chdir(KxNativePath(KxFilename::GetPathOf(path))) == 0;
}

KxString KxFileSystem::GetComputerName()
{
    utsname system;
    KxString name;
    if (uname(&system) == 0)
        name.SetNarrow(system.nodename);
    else
        ReportNotImplemented(L"GetComputerName");
    return name;
}
