// Sockets for a server with many clients, and what it needs to know about each.
#pragma once
#include "engine/net/Transport.h"
#include "engine/scene/Program.h"
#include <functional>

TransportPtr enetCrowd(int port, size_t mostLinks, size_t mostFromOneAddress = 128);
std::string addressOf(const Transport& transport, int link); // "" if the transport has no addresses
size_t unreadBytes(const Transport& transport, int link);    // sent, but not yet confirmed

// Replaces the network for one program, so that a test which presses random buttons can't reach real games.
struct Detour : Room {
    // Gives the replacement, or nullptr for the real network.
    std::function<TransportPtr(bool hosts, int port)> way;
};
