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
#include <optional>
#include <unistd.h>

namespace
{
// The file of a download. Who may write to its folder can put a link in place of either name, so that only descriptors
// lead to it once it is open.
class CTargetFile
{
public:
    explicit CTargetFile(const KxFilename& name)
        : m_path(KxNativePath(name.GetLocalPath()).GetBytes()),
          m_folder(open((m_path.parent_path() / ".").c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC))
    {
    }
    bool Open(int nFlags)
    {
        m_file = KxDescriptor(openat(m_folder, m_path.filename().c_str(), nFlags | O_NONBLOCK | O_CLOEXEC, 0666));
        return m_file != -1;
    }
    bool IsOpen() const { return m_file != -1; }
    bool Close() { return m_file.Close(); }   // false when the disk refused what was written
    // A link stays and shows an empty file.
    void Delete() const
    {
        const std::string name = m_path.filename();
        char ch;
        if (readlinkat(m_folder, name.c_str(), &ch, 1) < 0 || ftruncate(m_file, 0) != 0)
            unlinkat(m_folder, name.c_str(), 0);
    }
    KxFilename GetFilename() const
    {
        return KxFilename::FromPath(KxNativePath::ToText(GetDescriptorPath(m_file).c_str()));
    }

private:
    const std::filesystem::path m_path;
    const KxDescriptor m_folder;
    KxDescriptor m_file;
};
}   // namespace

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

// Into the target's writer, or anew into its file when there is none.
bool CFileLoader::Download(const KxFilename& source, CTarget& target)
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
    return LoadInto(source, nullptr, target);
}

// Goes on with what an earlier download left. A new file goes with the failure, unless what came is to be kept.
bool CFileLoader::Resume(const KxFilename& source, const KxFilename& stored, bool bKeep)
{
    CTargetFile file(stored);
    const bool bNew = !file.Open(O_RDWR) && errno == ENOENT;
    if (!file.IsOpen() && !file.Open(bNew ? O_RDWR | O_CREAT : O_RDONLY))
        return false;
    const std::unique_ptr<IKxReader> pWriter(CreateGenericReader(file.GetFilename().GetFilename()));
    const int64_t nStored = pWriter && pWriter->Open() ? pWriter->Seek(0, 2) : -1;
    const int64_t nSource = nStored > 0 ? source.GetFileSize(m_bAllowInternet) : -1;   // -1: not told
    if (nStored > 0 && nStored == nSource)
        return true;
    CTarget target;
    target.m_name = file.GetFilename();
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
    const bool bLoaded = Download(source, target);
    const bool bEmpty = target.m_name.GetFileSize(false) < 1;
    if (bLoaded && file.Close())
        return true;
    if (bNew && (bEmpty || !bKeep))
        file.Delete();
    return false;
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
    if (Download(source, target))
        return newFile.TakeTargetName();
    return m_statusCode.ToInt() == 304 && target.m_date != 0.0;
}

// A file that is new, whatever others make meanwhile.
bool CFileLoader::DownloadUnique(const KxFilename& source, KxFilename& target)
{
    std::optional<CTargetFile> file;
    do
    {
        target.MakeUnique();
        file.emplace(target);
    } while (!file->Open(O_RDWR | O_CREAT | O_EXCL) && errno == EEXIST);
    if (!file->IsOpen())
        return false;
    CTarget content;
    content.m_name = file->GetFilename();
    if (Download(source, content) && file->Close())
        return true;
    file->Delete();
    return false;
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
