#include "KxCoreLib/files/KxCopyFile.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <vector>

static bool WriteAll(int nTarget, const char* pBytes, ssize_t nBytes)
{
    while (nBytes > 0)
    {
        const ssize_t nWritten = write(nTarget, pBytes, size_t(nBytes));
        if (nWritten < 0 && errno == EINTR)
            continue;
        if (nWritten <= 0)
            return false;
        pBytes += nWritten;
        nBytes -= nWritten;
    }
    return true;
}

bool CopyContent(int nSource, int nTarget)
{
    // Stops early between some file systems, and for files whose size the system does not know.
    constexpr size_t STEP = 1 << 30;
    while (copy_file_range(nSource, nullptr, nTarget, nullptr, STEP, 0) > 0)
        continue;
    char aBlock[65536];
    ssize_t nRead;
    while ((nRead = read(nSource, aBlock, sizeof(aBlock))) != 0)
        if (nRead < 0 ? errno != EINTR : !WriteAll(nTarget, aBlock, nRead))
            return false;
    return true;
}

void CopyOwnerAndLabels(const char* pFrom, const char* pTo)
{
    struct stat status;
    if (stat(pFrom, &status) != 0)
        return;
    // One by one: the members of a group may pass on the group, but not the owner.
    [[maybe_unused]] int nIgnored = chown(pTo, uid_t(-1), status.st_gid);
    nIgnored = chown(pTo, status.st_uid, gid_t(-1));

    const ssize_t nNeeded = listxattr(pFrom, nullptr, 0);
    if (nNeeded <= 0)
        return;
    std::vector<char> names(size_t(nNeeded) + 1);
    std::vector<char> value(65536);
    const ssize_t nNames = listxattr(pFrom, names.data(), size_t(nNeeded));
    for (ssize_t n = 0; n < nNames; n += ssize_t(strlen(&names[size_t(n)])) + 1)
    {
        const char* pName = &names[size_t(n)];
        const ssize_t nValue = getxattr(pFrom, pName, value.data(), value.size());
        if (nValue >= 0)
            setxattr(pTo, pName, value.data(), size_t(nValue), 0);
    }
}

void SetPermissions(const char* pPath, const struct stat& source)
{
    struct stat status;
    if (stat(pPath, &status) != 0)
        return;
    mode_t nMode = source.st_mode & 07777;
    if (status.st_uid != source.st_uid || status.st_gid != source.st_gid)
        nMode &= ~mode_t(S_ISUID | S_ISGID);
    if (S_ISDIR(status.st_mode))
        nMode |= status.st_mode & S_ISGID;   // what is made in a shared folder belongs to its group
    chmod(pPath, nMode);
}

void SetTimes(const char* pPath, const struct stat& source)
{
    const timespec aTimes[2] = {source.st_atim, source.st_mtim};
    utimensat(AT_FDCWD, pPath, aTimes, 0);
}
