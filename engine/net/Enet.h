// What a server of many asks of sockets, beside what every transport does.
#pragma once
#include "engine/net/Transport.h"

TransportPtr enetCrowd(int port, size_t mostLinks);
std::string addressOf(const Transport& transport, int link); // "" where there are none
