#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/files/KxStagedFile.h"
#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxReaderLibrary.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <unistd.h>

void CFileLoader::AskIfNewer(const KxFilename& stored, CTarget& target)
{
    if (!stored.GetFileExists() || stored.GetFileSize(false) < 1)
        return;
    target.m_storedCopy = stored;
    target.m_date = GetFileModifiedDate(stored);
    if (target.m_date != 0.0)
    {
        KxDate utc = target.m_date;
        DateToUTC(utc);
        KxString text = DateToRFC1123(utc);
        if (text.FindChar(L' ', 5) == 6)   // servers want two digits for the day
            text.Insert(5, L"0");
        AddHeader(L"If-Modified-Since", text);
    }
    SetItem(L"USE_CACHE", L"1");
}

// Into the target's writer, or into a new file when there is none. A new file goes with the failure unless it is kept.
bool CFileLoader::Download(const KxFilename& source, CTarget& target, bool bKeep)
{
    std::unique_ptr<IKxReader> pNew;
    if (!target.m_pWriter)
    {
        pNew.reset(CreateGenericReader(target.m_name.GetFilename()));
        if (!pNew)
            return false;
        target.m_pWriter = pNew.get();
        target.m_bCreate = true;
    }
    if (LoadInto(source, nullptr, target))
        return true;
    if (target.m_bCreate && !bKeep)
        KxFileSystem::DeleteFile(target.m_name.GetFilename());
    return false;
}

// Goes on with what an earlier download left.
bool CFileLoader::Resume(const KxFilename& source, const KxFilename& stored, bool bKeep)
{
    const std::unique_ptr<IKxReader> pWriter(CreateGenericReader(stored.GetFilename()));
    const int64_t nStored = pWriter && pWriter->Open() ? pWriter->Seek(0, 2) : -1;
    const int64_t nSource = nStored > 0 ? source.GetFileSize(m_bAllowInternet) : -1;   // -1: not told
    if (nStored > 0 && nStored == nSource)
        return true;
    CTarget target;
    target.m_name = stored;
    // A file that is longer than its source is no part of it, and starts anew.
    if (nStored >= 0 && (nSource < 0 || nStored < nSource))
        target.m_pWriter = pWriter.get();
    if (target.m_pWriter && nStored > 0)
    {
        KxString offset;
        offset.SetNumberInt64(nStored);
        SetItem(L"RANGE_START", offset);
    }
    AskForPlainBytes();   // also of a new file: the next attempt goes on with what this one leaves
    return Download(source, target, bKeep);
}

// What is stored stays in place until the new file is complete beside it.
bool CFileLoader::Replace(const KxFilename& source, const KxFilename& stored, bool bIfNewer)
{
    KxStagedFile newFile(KxNativePath(stored.GetLocalPath()).GetBytes());
    if (!newFile.IsValid())
        return false;
    CTarget target;
    target.m_name = newFile.GetFilename();
    if (bIfNewer)
        AskIfNewer(stored, target);
    m_statusCode.Empty();   // a load that is refused brings no new one
    if (Download(source, target, true))
        return newFile.TakeTargetName();
    return m_statusCode.ToInt() == 304 && target.m_date != 0.0;
}

// A file that is new, whatever others make meanwhile. Who may write to the folder can put a link in its place, so that
// only the descriptors lead to it.
bool CFileLoader::DownloadUnique(const KxFilename& source, KxFilename& target)
{
    std::filesystem::path path;
    KxDescriptor folder;
    KxDescriptor file;
    do
    {
        target.MakeUnique();
        path = KxNativePath(target.GetLocalPath()).GetBytes();
        folder = KxDescriptor(open((path.parent_path() / ".").c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC));
        file = KxDescriptor(openat(folder, path.filename().c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0666));
    } while (file == -1 && errno == EEXIST);
    if (file == -1)
        return false;
    CTarget content;
    content.m_name = KxFilename::FromPath(KxNativePath::ToText(GetDescriptorPath(file).c_str()));
    const bool bLoaded = Download(source, content, true) && file.Close();
    if (!bLoaded)
        unlinkat(folder, path.filename().c_str(), 0);
    return bLoaded;
}

bool CFileLoader::LoadToFile(const KxFilename& source, KxFilename& target, int nMode)
{
    bool bLoaded;
    if (nMode == DOWNLOAD_RESUME || nMode == DOWNLOAD_RESUME_AND_KEEP)
        bLoaded = Resume(source, target, nMode == DOWNLOAD_RESUME_AND_KEEP);
    else if (nMode == DOWNLOAD_UNIQUE)
        bLoaded = DownloadUnique(source, target);
    else
        bLoaded = Replace(source, target, nMode == DOWNLOAD_IF_NEWER);
    if (!bLoaded)
        target.SetFilename(L"");
    return bLoaded;
}

KxFilename CFileLoader::DownloadToTemporaryFile(const KxFilename& source, const KxString& extension)
{
    KxFilename target = KxFilename::FromPath(KxFileSystem::GetTemporaryFilename(L"Kx File Loader", extension));
    LoadToFile(source, target, DOWNLOAD_UNIQUE);
    return target;
}
