/*
 * Sends and receives packets through one non-blocking IPv4 UDP socket, which the constructor
 * binds. If binding fails, the socket is closed and becomes -1, which `send` and the destructor
 * check through `isOpen`.
 */
#include "engine/net/Datagrams.h"
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {
constexpr size_t LARGEST_DATAGRAM_BYTES = 2048; // longer datagrams are ignored

sockaddr_in addressOf(in_addr host, int port) {
    return {.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = host};
}
} // namespace

Datagrams::Datagrams(int port) : socket(::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    auto own = addressOf({INADDR_ANY}, port);
    int yes = 1;
    // Without this option the system refuses to send to broadcast addresses.
    setsockopt(socket, SOL_SOCKET, SO_BROADCAST, &yes, sizeof yes);
    if (bind(socket, reinterpret_cast<sockaddr*>(&own), sizeof own) == 0) return;
    ::close(socket);
    socket = -1;
}
Datagrams::~Datagrams() {
    if (isOpen()) ::close(socket);
}

int Datagrams::port() const {
    // Asks the system, since it picks the port itself if the constructor was given 0.
    sockaddr_in own{};
    socklen_t size = sizeof own;
    getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size);
    return ntohs(own.sin_port);
}

bool Datagrams::send(const std::string& address, int port, const Bytes& bytes) {
    in_addr host{};
    if (!isOpen() || inet_pton(AF_INET, address.c_str(), &host) != 1) return false;
    auto to = addressOf(host, port);
    return sendto(socket, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&to), sizeof to) ==
           ssize_t(bytes.size());
}

std::optional<Datagram> Datagrams::next() {
    Bytes bytes(LARGEST_DATAGRAM_BYTES);
    sockaddr_in from{};
    socklen_t size = sizeof from;
    ssize_t got = 0;
    // MSG_TRUNC makes the call return the packet's full length even if the buffer cut it. So a
    // packet of 3,000 bytes is recognized as too long, and the loop goes on to the next.
    do
        got = recvfrom(socket, bytes.data(), LARGEST_DATAGRAM_BYTES, MSG_TRUNC,
                       reinterpret_cast<sockaddr*>(&from), &size);
    while (got > ssize_t(LARGEST_DATAGRAM_BYTES));
    // Below 0 means that no packet is waiting or that reading failed. An empty packet gives 0 and
    // is still returned.
    if (got < 0) return {};
    bytes.resize(size_t(got));
    char text[INET_ADDRSTRLEN];
    return Datagram{inet_ntop(AF_INET, &from.sin_addr, text, sizeof text), ntohs(from.sin_port),
                    std::move(bytes)};
}
