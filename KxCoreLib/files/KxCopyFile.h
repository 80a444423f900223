#pragma once

struct stat;

// What every copy and move of a file is made of.

// Everything from the position of an open file to its end. False when a disk refused.
bool CopyContent(int nSource, int nTarget);

// Owner, group and labels such as ratings, each as far as this user may set it and the target's file system has it.
void CopyOwnerAndLabels(const char* pFrom, const char* pTo);
// Bits that lend the rights of the owner or the group stay behind where either is another one.
void SetPermissions(const char* pPath, const struct stat& source);
void SetTimes(const char* pPath, const struct stat& source);
