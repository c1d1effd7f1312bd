// The addresses of this machine in its local networks, and those that reach all machines there.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> ownAddresses(); // IPv4: "192.168.1.20"
// One for each network of this machine, as 255.255.255.255 would only reach the default one. Without any
// network it is the machine's own, so that two games on it still find each other.
std::vector<std::string> broadcastAddresses();
