#include "KxCoreLib/system/KxRegisterLibrary.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLoadLibrary.h"

#include <fcntl.h>
#include <unistd.h>

namespace
{
// Works in another folder for a while.
class WorkingFolder
{
public:
    explicit WorkingFolder(const KxString& folder)
        : m_nBefore(open(".", O_PATH | O_DIRECTORY | O_CLOEXEC)), m_bChanged(chdir(KxNativePath(folder)) == 0)
    {
    }
    ~WorkingFolder()
    {
        m_bChanged = m_bChanged && fchdir(m_nBefore) != 0;
        close(m_nBefore);
    }
    WorkingFolder(const WorkingFolder&) = delete;
    WorkingFolder& operator=(const WorkingFolder&) = delete;

private:
    const int m_nBefore;
    bool m_bChanged;
};
}   // namespace

bool RegisterLibrary(const KxString& libraryPath, bool bRegister)
{
    // The library finds its neighbours from its own folder.
    const WorkingFolder folder(KxFilename::GetPathOf(libraryPath));
    const KxLoadLibrary library(libraryPath);
    auto* pRegister =
        reinterpret_cast<int (*)()>(library.GetProcAddressA(bRegister ? "DllRegisterServer" : "DllUnregisterServer"));
    try
    {
        return pRegister && pRegister() >= 0;
    }
    catch (...)
    {
        return false;
    }
}

bool IsRegistrableLibraryName(const KxString& name)
{
    return name.Find(L".dll") >= 0 || name.Find(L".ocx") >= 0 || name.Find(L".ax") >= 0;
}

bool GetWMAVersionInfo(uint8_t nArgument)
{
    static KxLoadLibrary library;
    if (library.IsLoaded() || !library.Load(KxFileSystem::GetDirectoryProgram() + L"Plugins\\in_wma.dll"))
        return false;
    auto* pGetVersionInfo = reinterpret_cast<bool (*)(uint8_t)>(library.GetProcAddressA("GetVersionInfo"));
    return pGetVersionInfo && pGetVersionInfo(nArgument);
}
