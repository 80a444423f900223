#pragma once

#include "KxCoreLib/files/KxDescriptor.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"

#include <cstdint>
#include <memory>
#include <string>
#include <sys/stat.h>

struct KxFolderChain;

// Copies a folder, and for a move deletes what it copied. The constructor lists everything first, so the target may lie
// inside the source. Hidden entries stay where they are. What a link shows is copied; a move deletes only the link.
class KxMoveCopyDirectory
{
public:
    KxMoveCopyDirectory(const KxString& source, const KxString& destination, bool bRecursive);

    // Works once. False when something could not be copied, or changed before a move deleted it; that stays at its
    // source. False also when a move leaves an empty folder there.
    bool Run(bool bMove);

private:
    enum Type : uint32_t
    {
        FILE_ITEM,
        FOLDER_ITEM,
    };
    struct CItem
    {
        Type m_nType;
        KxString m_source;
        KxString m_destination;
        std::string m_name = {};            // in its folder, the first one's whole path
        const CItem* m_pFolder = nullptr;   // that holds it; none for the first one
        bool m_bDone = false;
        bool m_bLink = false;        // a link to a folder
        bool m_bPartly = false;      // a folder of which something is not listed
        bool m_bNew = false;         // a folder that was made for the copy
        int m_nEnd = 0;              // of a folder: the index after everything in it
        struct stat m_status = {};   // of the source: a folder's when it was listed, a file's when it was copied

        // Reached through a link to a folder: never deleted.
        bool IsBehindLink() const { return m_pFolder && (m_pFolder->m_bLink || m_pFolder->IsBehindLink()); }
        // A folder that was made for the copy, or one inside it.
        bool IsOurs() const { return m_bNew || (m_pFolder && m_pFolder->IsOurs()); }
    };

    bool AddFolder(std::unique_ptr<CItem> pNew, int nParent, bool bRecursive, const KxFolderChain* pParent);
    bool Rename() const;
    KxDescriptor OpenSource(const CItem& folder) const;
    static KxDescriptor OpenDestination(const CItem& folder);
    static void MakeFolder(CItem& item);
    bool HasTakenNames() const;
    void CopyFiles(bool bMove);
    void FinishFolders(bool bMove);
    static bool RemoveSourceFolder(int nParent, const CItem& folder);
    bool DeleteSources();
    bool IsFolderDone(int nFolder) const;

    KxOwnedPtrArray<CItem> m_items;
    KxDescriptor m_source;   // the open folder that was listed first
    bool m_bAllRead = true;
    bool m_bWhole = true;   // nothing stays behind, and there are no links whose content is copied
    bool m_bRan = false;
};
