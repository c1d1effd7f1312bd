// Carries packets between a host and each of its clients. Peer ids and remote calls are the work of Net: a
// new kind of connection only has to deliver bytes.
#pragma once
#include "engine/core/Value.h"
#include <memory>
#include <span>
#include <string>

constexpr int ENET_PORT = 8742;
constexpr size_t LARGEST_PACKET_BYTES = 4 << 20; // longer packets are refused

enum class TransportKind : uint8_t { Offline, Memory, Enet, Store, Crossplay };
enum class NetFault : uint8_t { None, PortTaken, BadAddress, NotAvailable, Failed };
const char* toText(NetFault fault);

struct Arrival {
    enum class Kind : uint8_t { Opened, Closed, Packet };
    Kind kind = Kind::Packet;
    int link = 0; // the connection's number within this transport, from 0
    bool reliable = true;
    Bytes packet{};
};

constexpr int NO_LINK = -1;

class Transport {
public:
    virtual ~Transport() = default; // packets already sent get a short time to arrive
    virtual TransportKind kind() const = 0;
    virtual bool isHost() const = 0;

    // A host begins to listen. A client begins to connect: `Opened` arrives, or `Closed` if nobody answers.
    virtual NetFault open() = 0;
    virtual bool next(Arrival& arrival) = 0; // false if nothing has arrived

    // Reliable packets arrive once and in order. Others may be late, lost or out of order, and never delay
    // the reliable ones.
    virtual void send(int link, std::span<const uint8_t> packet, bool reliable) = 0;
    virtual void flush() {} // called once a frame, after all packets were handed to `send`

    // `cut` ends one connection, `close` all. Both first deliver what was sent before. After `close`, call
    // `next` until `isClosed`.
    virtual void cut(int link) = 0;
    virtual void close() = 0;
    virtual bool isClosed() const = 0;
};

using TransportPtr = std::unique_ptr<Transport>;

TransportPtr offline(); // a session without others; this program is the host
TransportPtr enetHost(int port = ENET_PORT);
TransportPtr enetClient(std::string address, int port = ENET_PORT);
TransportPtr notAvailable(TransportKind kind); // for a service that this build lacks; can't be opened
