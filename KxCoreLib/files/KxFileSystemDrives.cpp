#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/files/KxSystemProgram.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxReader.h"

#include <fcntl.h>
#include <ifaddrs.h>
#include <linux/if_packet.h>
#include <memory>
#include <net/if.h>
#include <strings.h>
#include <sys/ioctl.h>
#include <sys/statvfs.h>
#include <unistd.h>

KxString KxFileSystem::GetMountpointFromDevice(const KxString& device)
{
    const KxLogScope log(1, L"KxFileSystem::GetMountpointFromDevice", true);
    std::string output;
    RunSystemProgram({"findmnt", "-u", "-f", "-o", "TARGET", "-n", "--", KxNativePath(device).GetBytes()}, &output);
    KxString folder = KxNativePath::ToText(output.c_str());
    folder.TrimRightChar(L'\n');
    return folder;
}

// The name of the link in /dev/disk/by-label that leads to the device; empty without one.
static std::string FindVolumeLabel(const std::string& device)
{
    KxFolderReader folder(AT_FDCWD, "/dev/disk/by-label", true);
    std::vector<KxFolderReader::CEntry> entries;
    if (folder.IsOpen())
        folder.Read(entries);
    for (const KxFolderReader::CEntry& entry : entries)
    {
        if (entry.m_nType != DT_LNK)
            continue;
        char* pResolved = realpath(("/dev/disk/by-label/" + entry.m_name).c_str(), nullptr);
        if (!pResolved)
            LogFormat(1, L"KxFileSystem::GetVolumeInformation", L"realpath Error");
        const bool bFound = pResolved && strcasecmp(pResolved, device.c_str()) == 0;
        free(pResolved);
        if (bFound)
            return entry.m_name;
    }
    return std::string();
}

bool KxFileSystem::GetVolumeInformation(KxString& device, KxString& label, uint32_t& nIdentity)
{
    label.Empty();
    nIdentity = 0;
    device.TrimRightChar(L'/');
    const std::string path = KxNativePath(device).GetBytes();
    const std::string name = FindVolumeLabel(path);
    if (name.empty())
        return false;
    label.SetNarrow(name.c_str());
    LogFormat(1, L"KxFileSystem::GetVolumeInformation", L"Found Volume Label %s for %s", label, device);

    constexpr int64_t SECTORS_LEFT_OUT = 1048;
    std::string size;
    const std::string deviceName = path.substr(path.rfind('/') + 1);
    if (RunSystemProgram({"cat", "/sys/class/block/" + deviceName + "/size"}, &size) != 0)
        return true;
    const int64_t nSectors = KxNativePath::ToText(size.c_str()).ToInt64() - SECTORS_LEFT_OUT;
    if (nSectors > 0)
        nIdentity = uint32_t(nSectors);
    return true;
}

KxString KxFileSystem::GetVolumeLabel(const KxString& device)
{
    KxString path = device;
    KxString label;
    uint32_t nIdentity;
    GetVolumeInformation(path, label, nIdentity);
    return label;
}

bool KxFileSystem::KxStatFS(const KxString& path, uint64_t& nTotal, uint64_t& nFree, uint64_t& nAvailable,
                            bool& bReadOnly)
{
    const KxLogScope log(1, L"KxFileSystem::KxStatFS", true);
    struct statvfs status = {};
    const bool bResult = statvfs(KxNativePath(path), &status) == 0;
    nTotal = uint64_t(status.f_blocks) * status.f_frsize;
    nFree = uint64_t(status.f_bfree) * status.f_frsize;
    nAvailable = uint64_t(status.f_bavail) * status.f_frsize;
    bReadOnly = (status.f_flag & ST_RDONLY) != 0;
    return bResult;
}

bool KxFileSystem::GetDiskSpace(const KxString& path, uint64_t& nAvailable, uint64_t& nTotal, uint64_t& nFree,
                                bool& bReadOnly)
{
    return KxStatFS(path, nTotal, nFree, nAvailable, bReadOnly);
}

bool KxFileSystem::GetDiskFreeBytes(const KxString& path, uint64_t& nFree)
{
    uint64_t nAvailable;
    uint64_t nTotal;
    bool bReadOnly;
    return GetDiskSpace(path, nAvailable, nTotal, nFree, bReadOnly);
}

bool KxFileSystem::GetDiskTotalBytes(const KxString& path, uint64_t& nTotal)
{
    uint64_t nAvailable;
    uint64_t nFree;
    bool bReadOnly;
    return GetDiskSpace(path, nAvailable, nTotal, nFree, bReadOnly);
}

bool KxFileSystem::IsCDDrivePresent()
{
    struct stat status;
    return stat("/dev/sr0", &status) == 0 && S_ISBLK(status.st_mode);
}

int KxFileSystem::GetDriveType()
{
    ReportNotImplemented(L"KxFileSystem::GetDriveType");
    return 0;
}

int KxFileSystem::GetAvailableDrives(KxStringArray& drives)
{
    drives.RemoveAll();
    ReportNotImplemented(L"GetAvailableDrives");
    return 0;
}

int KxFileSystem::GetCDDriveInfo()
{
    ReportNotImplemented(L"GetCDDriveInfo");
    return 0;
}

bool KxFileSystem::GetMacAddresses(KxStringArray& addresses)
{
    addresses.RemoveAll();
    const std::unique_ptr<IKxReader> pReader(CreateSocketReader(L"KxFileSystem::GetMacAddresses [UDP]", true));
    if (pReader)
        addresses.Split(TakeDllText(pReader->GetAddressList()), L"|");
    addresses.RemoveEmpty();
    return addresses.GetCount() > 0;
}

namespace
{

// Whatever a network query opened, released on every path.
class CNetworkInterfaces
{
public:
    CNetworkInterfaces()
    {
        m_nSocket = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        if (m_nSocket == -1)
            Log(L"Can't create socket");
        else if (getifaddrs(&m_pFirst) != 0)
            Log(L"getifaddrs failure");
    }
    ~CNetworkInterfaces()
    {
        freeifaddrs(m_pFirst);
        if (m_nSocket != -1)
            close(m_nSocket);
    }
    CNetworkInterfaces(const CNetworkInterfaces&) = delete;
    CNetworkInterfaces& operator=(const CNetworkInterfaces&) = delete;

    static void Log(const KxString& text)
    {
        LogFormat(1, L"KxFileSystem::GetFirstMacAddressUnconditionally", L"%s", text);
    }
    const ifaddrs* GetFirst() const { return m_pFirst; }

    bool GetHardwareAddress(const char* pName, KxString& address) const
    {
        ifreq request = {};
        strncpy(request.ifr_name, pName, IFNAMSIZ - 1);
        if (ioctl(m_nSocket, SIOCGIFHWADDR, &request) != 0)
            return false;
        for (int n = 0; n < 6; n++)
        {
            KxString byte;
            byte.SetNumberInt(uint8_t(request.ifr_hwaddr.sa_data[n]), 2, 16, KxString::LOWER_CASE_DIGITS);
            address += n == 0 ? byte : L"-" + byte;
        }
        return true;
    }

private:
    int m_nSocket;
    ifaddrs* m_pFirst = nullptr;
};

}   // namespace

KxString KxFileSystem::GetFirstMacAddressUnconditionally()
{
    const CNetworkInterfaces interfaces;
    KxString chosenName;
    KxString chosenAddress;
    for (const ifaddrs* pInterface = interfaces.GetFirst(); pInterface; pInterface = pInterface->ifa_next)
    {
        const bool bLinkLevel = pInterface->ifa_addr && pInterface->ifa_addr->sa_family == AF_PACKET;
        if (!bLinkLevel || (pInterface->ifa_flags & IFF_LOOPBACK))
            continue;
        KxString address;
        if (!interfaces.GetHardwareAddress(pInterface->ifa_name, address))
        {
            CNetworkInterfaces::Log(L"SIOCGIFHWADDR Error");
            return KxString();
        }
        const bool bPreferred = strcmp(pInterface->ifa_name, "eth0") == 0;
        if (!bPreferred && !chosenName.IsEmpty())
            continue;
        chosenName.SetNarrow(pInterface->ifa_name);
        chosenAddress = address;
        if (bPreferred)
            break;
    }
    if (!chosenName.IsEmpty())
        CNetworkInterfaces::Log(chosenName + L" " + chosenAddress);
    return chosenAddress;
}
