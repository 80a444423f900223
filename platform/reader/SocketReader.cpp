/*
 * Collects the hardware addresses of the network interfaces into one text, separated by "|", which
 * GetAddressList hands out as a copy from AllocateText.
 */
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
    const unsigned char* pBytes = address.sll_addr;
    // Six pairs of digits, five hyphens and the final zero make 18.
    char text[18];
    std::snprintf(text, sizeof(text), "%02x-%02x-%02x-%02x-%02x-%02x", pBytes[0], pBytes[1], pBytes[2], pBytes[3],
                  pBytes[4], pBytes[5]);
    return text;
}

std::string ListAddresses()
{
    ifaddrs* pFirst = nullptr;
    if (getifaddrs(&pFirst) != 0)
        return {};
    // Frees the whole list on every way out, also when growing the text throws.
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(pFirst, freeifaddrs);
    std::string list;
    for (const ifaddrs* pItem = pFirst; pItem; pItem = pItem->ifa_next)
    {
        // An interface appears once for each of its addresses, and some entries have none; the
        // AF_PACKET entry carries the hardware address.
        if (!pItem->ifa_addr || pItem->ifa_addr->sa_family != AF_PACKET || (pItem->ifa_flags & IFF_LOOPBACK))
            continue;
        const auto* pAddress = reinterpret_cast<const sockaddr_ll*>(pItem->ifa_addr);
        if (pAddress->sll_halen != 6)   // a tunnel has none
            continue;
        list += (list.empty() ? "" : "|") + FormatAddress(*pAddress);
    }
    return list;
}

}   // namespace

wchar_t* SocketReader::GetAddressList()
{
    return Guard<wchar_t*>(nullptr, [] { return AllocateText(ToWide(ListAddresses())); });
}
