/*
 * Walks the system's list of network interfaces and collects IPv4 addresses as text. Both public
 * functions share that walk, which skips interfaces that are down or loopback, and differ in the
 * field they choose: the interface's own address or its broadcast address. If the system can't
 * give the list, the walk finds nothing.
 */
#include "engine/net/Addresses.h"
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>

namespace {
template <class Choose> std::vector<std::string> eachNetwork(Choose choose) {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return {};
    std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(first, freeifaddrs);
    std::vector<std::string> found;
    for (auto each = first; each; each = each->ifa_next) {
        bool isOpen = (each->ifa_flags & IFF_UP) && !(each->ifa_flags & IFF_LOOPBACK);
        const sockaddr* chosen = isOpen ? choose(*each) : nullptr;
        // An entry may have no address, or one of another family such as IPv6.
        if (!chosen || chosen->sa_family != AF_INET) continue;
        char text[INET_ADDRSTRLEN] = "";
        auto address = reinterpret_cast<const sockaddr_in*>(chosen);
        if (inet_ntop(AF_INET, &address->sin_addr, text, sizeof text)) found.emplace_back(text);
    }
    return found;
}
} // namespace

std::vector<std::string> ownAddresses() {
    return eachNetwork([](const ifaddrs& each) { return each.ifa_addr; });
}
std::vector<std::string> broadcastAddresses() {
    auto all = eachNetwork(
        [](const ifaddrs& each) { return each.ifa_flags & IFF_BROADCAST ? each.ifa_broadaddr : nullptr; });
    if (all.empty()) all.emplace_back("127.0.0.1");
    return all;
}
