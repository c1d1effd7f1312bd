// The addresses of this machine in its local networks, and those that reach all machines there.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> ownAddresses(); // IPv4: "192.168.1.20"
// One address for each network of this machine: a packet to it reaches all machines there. 255.255.255.255
// would only reach the default network. Without any network this returns the machine's own address, so that
// two games on it still find each other.
std::vector<std::string> broadcastAddresses();
