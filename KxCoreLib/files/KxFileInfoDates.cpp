/*
 * Converts between the system's file times and date values; reading takes whole seconds and drops
 * the finer part.
 */
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/formats/KxDate.h"

static KxDate ToDate(time_t nSeconds)
{
    KxDate date = 0.0;
    DateFromTimeT(date, uint64_t(nSeconds));
    return date;
}

double KxFileInfo::GetAccessDate() const
{
    return ToDate(m_status.st_atime);
}

double KxFileInfo::GetModifiedDate() const
{
    return ToDate(m_status.st_mtime);
}

double KxFileInfo::GetChangeDate() const
{
    return ToDate(m_status.st_ctime);
}

double GetFileModifiedDate(const KxFilename& name)
{
    return KxFileInfo(name).GetModifiedDate();
}

bool SetFileModifiedDate(const KxFilename& name, double dDate)
{
    timeval aTimes[2];
    DateToTimeval(dDate, aTimes[0]);
    // utimes takes the access time first and the modification time second; both get the same
    // value.
    aTimes[1] = aTimes[0];
    return utimes(KxNativePath(name.GetLocalPath()), aTimes) == 0;
}
