#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "interfaces/IKxReader.h"

#include <memory>

int64_t KxFilename::GetFileSize(bool bAllowURLs) const
{
    if (GetLocalPath().Find(L"://") < 0)
        return KxFileInfo(*this).GetSize();
    if (!bAllowURLs)
        return -1;
    const std::unique_ptr<IKxReader> pReader(CreateGenericReader(m_name));
    if (!pReader)
        return -1;
    pReader->SetRequestItem(L"HTTPREQUEST_TYPE", L"HEAD");
    return pReader->Open() ? pReader->GetLength() : -1;
}

bool KxFilename::MakeUnique()
{
    KxFileSystem::MakeFilenameUnique(m_name);
    return true;
}

bool KxFilename::MakeFolderUnique()
{
    KxFileSystem::MakeDirectoryNameUnique(m_name);
    return true;
}
