// Single packets by UDP, to whom it may concern: they may be lost, and nothing here ever waits.
//   Datagrams search;                                             // any free port
//   search.send("255.255.255.255", DISCOVERY_PORT, {0, 0});       // to all of the local network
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

    bool isOpen() const { return socket >= 0; } // not if the port is taken
    int port() const;
    bool send(const std::string& address, int port, const Bytes& bytes); // an address in numbers
    std::optional<Datagram> next();

private:
    int socket;
};
