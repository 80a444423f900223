#pragma once

#include "KxCoreLib/files/KxStagedFile.h"

#include <cstdint>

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

// False also for a source that is no file or the target itself. A relative target starts at the open folder nFolder.
bool CopyWholeFile(const char* pFrom, int nFolder, const char* pTo, KxStagedFile::Purpose nPurpose, bool bReplace);
