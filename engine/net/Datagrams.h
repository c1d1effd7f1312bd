// Single UDP packets, for finding games in the local network. They may be lost; no operation here blocks.
//   Datagrams search;                                             // any free port
//   for (auto& network : broadcastAddresses()) search.send(network, DISCOVERY_PORT, {0, 0});
//   while (auto answer = search.next()) ...
#pragma once
#include "engine/core/Value.h"
#include <optional>
#include <string>

struct Datagram {
    std::string address;
    int port;
    Bytes bytes;
};

class Datagrams {
public:
    explicit Datagrams(int port = 0);
    ~Datagrams();
    Datagrams(const Datagrams&) = delete;

    bool isOpen() const { return socket >= 0; } // false if the port was taken
    int port() const;
    bool send(const std::string& address, int port, const Bytes& bytes); // IPv4 in numbers, no host name
    std::optional<Datagram> next();

private:
    int socket;
};
