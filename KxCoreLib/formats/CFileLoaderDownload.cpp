#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxReaderLibrary.h"

#include <memory>

// Looks at what an earlier download left, and asks for the rest of it.
CFileLoader::ResumeState CFileLoader::PrepareResume(const KxFilename& source, IKxReader& writer)
{
    const int64_t nStored = writer.Seek(0, 2);
    if (nStored < 1)
        return NOTHING_STORED;
    if (nStored == source.GetFileSize(true))
        return COMPLETE;
    KxString offset;
    offset.SetNumberInt64(nStored);
    SetItem(L"RANGE_START", offset);
    // The rest of a compressed answer would be of no use.
    KxString headers = GetItem(L"INFO_HEADERS");
    headers.ReplaceNoCase(L"Accept-Encoding: gzip", L"Accept-Encoding: identity", 1);
    SetItem(L"INFO_HEADERS", headers);
    return RESUMED;
}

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
        AddHeader(L"If-Modified-Since", DateToRFC1123(utc));
    }
    SetItem(L"USE_CACHE", L"1");
}

// Into the target's writer, or into a new file when there is none. What this download created goes with its failure.
bool CFileLoader::Download(const KxFilename& source, CTarget& target)
{
    std::unique_ptr<IKxReader> pWriter;
    if (!target.m_pWriter)
    {
        pWriter.reset(CreateGenericReader(target.m_name.GetFilename()));
        target.m_pWriter = pWriter.get();
        target.m_bCreate = true;
    }
    return target.m_pWriter && LoadInto(source, nullptr, target);
}

// The stored copy stays in place until the new one is complete beside it.
bool CFileLoader::DownloadIfNewer(const KxFilename& source, const KxFilename& stored)
{
    KxString temporary = stored.GetFilename() + L".new";
    KxFileSystem::MakeFilenameUnique(temporary);
    CTarget target;
    target.m_name = KxFilename::FromPath(temporary);
    AskIfNewer(stored, target);
    if (Download(source, target))
        return KxFileSystem::SafeReplaceFile(stored.GetFilename(), temporary, 0, true, false);
    if (target.m_bCreate)
        KxFileSystem::DeleteFile(temporary);
    return m_statusCode.ToInt() == 304 && target.m_date != 0.0;
}

bool CFileLoader::LoadToFile(const KxFilename& source, KxFilename& target, int nMode)
{
    if (nMode == DOWNLOAD_UNIQUE)
    {
        KxString name = target.GetFilename();
        KxFileSystem::MakeFilenameUnique(name);
        target = KxFilename::FromPath(name);
    }
    bool bLoaded = false;
    if (nMode == DOWNLOAD_IF_NEWER)
        bLoaded = DownloadIfNewer(source, target);
    else
    {
        CTarget file;
        file.m_name = target;
        std::unique_ptr<IKxReader> pWriter;
        if (nMode == DOWNLOAD_RESUME || nMode == DOWNLOAD_RESUME_AND_KEEP)
            pWriter.reset(CreateGenericReader(target.GetFilename()));
        if (pWriter && pWriter->Open())
        {
            if (PrepareResume(source, *pWriter) == COMPLETE)
                return true;
            file.m_pWriter = pWriter.get();
        }
        bLoaded = Download(source, file);
        if (!bLoaded && file.m_bCreate && nMode != DOWNLOAD_RESUME_AND_KEEP)
            KxFileSystem::DeleteFile(target.GetFilename());
    }
    if (!bLoaded)
        target.SetFilename(L"");
    return bLoaded;
}

KxFilename CFileLoader::DownloadToTemporaryFile(const KxFilename& source, const KxString& extension)
{
    KxFilename target =
        KxFilename::FromPath(KxFileSystem::GetTemporaryFilename(L"Kx File Loader", extension, true, true, L""));
    LoadToFile(source, target, DOWNLOAD_UNIQUE);
    return target;
}
