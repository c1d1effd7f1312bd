// What a server of many asks of sockets, beside what every transport does.
#pragma once
#include "engine/net/Transport.h"

TransportPtr enetCrowd(int port, size_t mostLinks, size_t mostFromOneAddress = 128);
std::string addressOf(const Transport& transport, int link); // "" where there are none
size_t unreadBytes(const Transport& transport, int link);    // sent to it, and not yet confirmed
