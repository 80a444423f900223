#pragma once

#include "KxCoreLib/files/KxStagedFile.h"

#include <cstdint>
#include <map>
#include <utility>

// What every copy and move of a file is made of. Files and folders are given by descriptors, so that nothing happens to
// what others put in their place meanwhile.

bool WriteAll(int nTarget, const void* pData, int64_t nBytes);
// From the position of both files up to the end of the source. False when a disk refused.
bool CopyContent(int nSource, int nTarget, int64_t nMaximum = INT64_MAX);
// The whole source into an empty file, where its holes take no room either.
bool CopySparseContent(int nSource, int nTarget);

// Owner, group and labels such as ratings, each as far as this user may set it and the target's file system has it.
void CopyOwnerAndLabels(int nFrom, int nTo);
// Bits that lend the rights of the owner or the group stay behind where either is another one.
void SetPermissions(int nFile, const struct stat& source);
void SetTimes(int nFile, const struct stat& source);
void CopyAttributes(int nFrom, int nTo);   // all of these

// False also for a source that is no file or the target itself. Relative paths start at the open folders before them.
bool CopyWholeFile(int nFromFolder, const char* pFrom, int nToFolder, const char* pTo, KxStagedFile::Purpose nPurpose,
                   bool bReplace);

// Deletes what was copied for a move.
class KxCopiedSources
{
public:
    // By its name in an open folder. False when it stays: somebody changed it since its status was read for the copy,
    // or it cannot be deleted.
    bool Delete(int nFolder, const char* pName, struct stat copied);

private:
    // When the status of deleted files changed last. Deleting one name of a file shows in the status of its others.
    std::map<std::pair<dev_t, ino_t>, timespec> m_deleted;
};
