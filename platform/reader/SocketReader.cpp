#include "platform/reader/SocketReader.h"

#include "platform/reader/Text.h"

#include <cstdio>
#include <ifaddrs.h>
#include <linux/if_packet.h>
#include <memory>
#include <net/if.h>

namespace
{

std::string FormatAddress(const sockaddr_ll& address)
{
    const unsigned char* bytes = address.sll_addr;
    char text[18];
    std::snprintf(text, sizeof(text), "%02x-%02x-%02x-%02x-%02x-%02x", bytes[0], bytes[1], bytes[2], bytes[3], bytes[4],
                  bytes[5]);
    return text;
}

std::string ListAddresses()
{
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0)
        return {};
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(first, freeifaddrs);
    std::string list;
    for (const ifaddrs* item = first; item; item = item->ifa_next)
    {
        if (!item->ifa_addr || item->ifa_addr->sa_family != AF_PACKET || (item->ifa_flags & IFF_LOOPBACK))
            continue;
        const auto* address = reinterpret_cast<const sockaddr_ll*>(item->ifa_addr);
        if (address->sll_halen != 6)   // a tunnel has none
            continue;
        list += (list.empty() ? "" : "|") + FormatAddress(*address);
    }
    return list;
}

}   // namespace

wchar_t* SocketReader::GetAddressList()
{
    return Guard<wchar_t*>(nullptr, [] { return AllocateText(ToWide(ListAddresses())); });
}
