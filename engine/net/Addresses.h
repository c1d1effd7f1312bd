// Where others of the local network find this machine.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> ownAddresses(); // IPv4, as people type them
