// Where others of the local network find this machine, and how it calls to all of them.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> ownAddresses(); // IPv4, as people type them
// One for each network that this machine is in: the general one, 255.255.255.255, takes the default way
// alone. Without any network that of this machine, on which two games can still meet.
std::vector<std::string> broadcastAddresses();
