/*
 * Fills a list of file names from a separated text or from the contents of folders, and removes
 * names whose files are gone. GatherFiles adds plain files directly and sends folders to the
 * recursive GatherFolder, which passes the unchanging parameters along in CGathering. Optional
 * arrays receive the subfolders found and, for each file added, its folder relative to the
 * selection. A chain of open ancestors keeps linked folders from causing endless recursion.
 */
#include "KxCoreLib/files/KxFilenameArray.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxTools.h"

#include <fcntl.h>

static bool StartsWith(const wchar_t* pText, const wchar_t* pStart)
{
    // Ignores case. A text shorter than pStart ends the loop at its terminator, which equals no
    // character of pStart.
    for (; *pStart; pText++, pStart++)
        if (KxStringGlobals::ToLower(*pText) != KxStringGlobals::ToLower(*pStart))
            return false;
    return true;
}

int KxFilenameArray::SetFromText(const wchar_t* pText)
{
    const KxString text(pText);   // it may be one of the elements
    RemoveAll();
    bool bInBlock = false;   // an XMLFN text may hold separators
    const wchar_t* pPiece = text;
    for (const wchar_t* p = text;; p++)
    {
        if (bInBlock && StartsWith(p, L"</XMLFN>"))
            bInBlock = false;
        else if (!bInBlock && StartsWith(p, L"<XMLFN version="))
            bInBlock = true;
        // Pieces end at '|' or at the three characters between two quoted names. For "a.mp3"
        // "b.mp3", each in quotes, the outer quotes left over are trimmed from the pieces.
        const int nSeparator = bInBlock ? 0 : *p == L'|' ? 1 : StartsWith(p, L"\" \"") ? 3 : 0;
        // The end of the text closes the last piece even when a block was never finished.
        if (*p && nSeparator == 0)
            continue;
        KxString piece;
        piece.SetChars(pPiece, int(p - pPiece));
        piece.TrimChar(L'"');
        piece.TrimChar(L' ');
        if (!piece.IsEmpty())
            Add(piece);
        if (!*p)
            return GetCount();
        pPiece = p + nSeparator;
        // Steps back by one because the loop increments p before looking at the next piece.
        p = pPiece - 1;
    }
}

// What stays the same while a folder is gathered.
struct KxFilenameArray::CGathering
{
    // These pointers are not owned, and each may be null when the caller does not want that
    // result.
    IKxGatherProgress* m_pProgress;
    KxStringArray* m_pFolders;
    KxStringArray* m_pRelatives;

    void ShowProgress(int nFiles) const
    {
        if (m_pProgress)
            m_pProgress->SetText(FormatString(Translate(L"Gathering files (%d found)"), nFiles));
    }
};

bool KxFilenameArray::GatherFiles(const KxStringArray& selection, IKxGatherProgress* pProgress, KxStringArray* pFolders,
                                  KxStringArray* pRelatives)
{
    const CGathering gathering{pProgress, pFolders, pRelatives};
    const KxStringArray names = selection;   // it may be this array
    for (const KxString& name : names)
    {
        if (KxFileSystem::IsDirectory(name))
        {
            KxString folder = name;
            folder.TrimRightChar(L'/');
            const int nName = folder.ReverseFindChar(L'/');
            // "/music/rock" has its last slash at 6 and gives the relative folder "rock/", while
            // "/music" has it at 0 and gives an empty one.
            GatherFolder(gathering, folder, nName >= 2 ? folder.MidToEnd(nName + 1) + L"/" : KxString(), nullptr);
        }
        else
        {
            Add(name);
            // Keeps one entry per file, so that the indexes match those of the added names.
            if (pRelatives)
                pRelatives->Add(KxString());
        }
        gathering.ShowProgress(GetCount());
    }
    return true;
}

void KxFilenameArray::GatherFolder(const KxString& folder, KxString& relative, IKxGatherProgress* pProgress,
                                   KxStringArray* pFolders, KxStringArray* pRelatives)
{
    GatherFolder(CGathering{pProgress, pFolders, pRelatives}, folder, relative, nullptr);
}

void KxFilenameArray::GatherFolder(const CGathering& gathering, KxString folder, const KxString& relative,
                                   const KxFolderChain* pParent)
{
    folder.EnsureTrailingChar(L'/');
    KxFolderChain chain;
    std::vector<KxFolderReader::CEntry> entries;
    {
        // The block ends the reader's life before the recursion, so deep trees do not keep one
        // reader per level.
        KxFolderReader reader(AT_FDCWD, KxNativePath(folder), true);
        // A folder that is its own ancestor, reached through a link, is skipped. The same folder
        // reached by two separate branches is gathered twice.
        if (!reader.IsOpen() || KxFolderChain::Contains(pParent, reader.GetStatus()))
            return;
        chain = KxFolderChain(pParent, reader.GetStatus());
        reader.ReadVisible(entries);
    }
    for (const KxFolderReader::CEntry& entry : entries)
    {
        const KxString name = KxNativePath::ToText(entry.m_name.c_str());
        // Links to folders are followed like folders; other links are added as files.
        if (entry.IsFolder() || (entry.m_nType == DT_LNK && KxFileSystem::IsDirectory(folder + name)))
        {
            const KxString inner = relative + name + L"/";
            if (gathering.m_pFolders)
                gathering.m_pFolders->Add(inner);
            // The inner call points to this level's chain, which stays alive until that call
            // returns.
            GatherFolder(gathering, folder + name, inner, &chain);
            continue;
        }
        Add(KxFilename::FromPath(folder + name).GetXMLFN());
        if (gathering.m_pRelatives)
            gathering.m_pRelatives->Add(relative);
        gathering.ShowProgress(GetCount());
    }
}

bool KxFilenameArray::RemoveMissingFiles()
{
    int nKept = 0;
    // Moves the kept names forward in their order: if the second of three is missing, the third is
    // swapped into slot 1 and the size becomes 2. An array of relative folders gathered earlier is
    // not adjusted.
    for (int n = 0; n < GetCount(); n++)
        if (KxFilename::Find((*this)[n]).GetFileExists())
            (*this)[nKept++].Swap((*this)[n]);
    SetSize(nKept);
    return true;
}
