#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxQSort.h"

#include <algorithm>
#include <fcntl.h>

namespace
{

struct CPruneFile
{
    KxString m_path;
    timespec m_modified;
    int64_t m_nSize;
};

class CNewestFilesFirstSort final : public IKxQSortCompare<CPruneFile*>
{
public:
    int Compare(CPruneFile* const* a, CPruneFile* const* b) override
    {
        const timespec& first = (*a)->m_modified;
        const timespec& second = (*b)->m_modified;
        if (first.tv_sec != second.tv_sec)
            return first.tv_sec > second.tv_sec ? -1 : 1;
        return first.tv_nsec == second.tv_nsec ? 0 : first.tv_nsec > second.tv_nsec ? -1 : 1;
    }
};

}   // namespace

static void ListFiles(const KxString& path, KxOwnedPtrArray<CPruneFile>& files)
{
    KxFolderReader folder(AT_FDCWD, KxNativePath(path), true);
    std::vector<KxFolderReader::CEntry> entries;
    if (folder.IsOpen())
        folder.ReadVisible(entries);
    for (const KxFolderReader::CEntry& entry : entries)
    {
        struct stat status;
        if (fstatat(folder.GetDescriptor(), entry.m_name.c_str(), &status, 0) == 0 && !S_ISDIR(status.st_mode))
            files.Add(
                new CPruneFile{path + KxNativePath::ToText(entry.m_name.c_str()), status.st_mtim, status.st_size});
    }
}

void KxFileSystem::PruneOldFilesFromDirectory(KxString folder, int nMaxFiles, int64_t nMaxBytes)
{
    if (folder.IsEmpty() || (nMaxFiles < 0 && nMaxBytes < 0))
        return;
    folder = KxFilename::FromPath(folder).GetLocalPath();
    folder.EnsureTrailingChar(L'/');
    KxOwnedPtrArray<CPruneFile> files;
    ListFiles(folder, files);
    CNewestFilesFirstSort newestFirst;
    KxQSort<CPruneFile*>(&newestFirst).Sort(files.GetData(), files.GetCount());

    int nKeep = nMaxFiles < 0 ? files.GetCount() : std::min(nMaxFiles, files.GetCount());
    if (nMaxBytes >= 0)
    {
        int nFitting = 0;
        for (int64_t nTotal = 0; nFitting < nKeep; nFitting++)
            if ((nTotal += files[nFitting]->m_nSize) > nMaxBytes)
                break;
        nKeep = nFitting;
    }
    for (int n = nKeep; n < files.GetCount(); n++)
        DeleteFile(files[n]->m_path);
}
