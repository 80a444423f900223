/*
 * Puts the application data folder below the program's folder, provided the install drive flag is
 * set.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/CProcessInfo.h"

void CProcessInfo::UpdateApplicationDataPath()
{
    if (!GetInstallDriveFlag())
        return;
    KxString strFolder = KxFileSystem::GetDirectoryProgram();
    strFolder.AppendPath(L"Application Data");
    SetApplicationDataPath(strFolder);
}
