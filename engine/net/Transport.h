// What carries packets between the programs of one session: a host in the middle and a link from it to
// each client. Ids, announcements and calls are Net's; a new way to meet only has to bring bytes across.
#pragma once
#include "engine/core/Value.h"
#include <memory>
#include <span>
#include <string>

constexpr int ENET_PORT = 8742;
constexpr size_t LARGEST_PACKET = 4 << 20; // what claims to be longer is not read

enum class TransportKind : uint8_t { Offline, Memory, Enet, Store, Crossplay };
enum class NetFault : uint8_t { None, PortTaken, BadAddress, NotAvailable, Failed };
const char* toText(NetFault fault);

struct Arrival {
    enum class Kind : uint8_t { Opened, Closed, Packet };
    Kind kind = Kind::Packet;
    int link = 0; // a number of the transport's own, from 0
    bool reliable = true;
    Bytes packet{};
};

constexpr int NO_LINK = -1;

class Transport {
public:
    virtual ~Transport() = default; // what is still on its way gets a last moment
    virtual TransportKind kind() const = 0;
    virtual bool isHost() const = 0;

    // Begins to listen, or to connect: then `Opened` comes, or `Closed` if nobody answers.
    virtual NetFault open() = 0;
    virtual bool next(Arrival& arrival) = 0; // false when nothing waits

    // Reliable packets of a link arrive once and in order; the others may be late, lost or overtaken, and
    // never hold up the reliable ones.
    virtual void send(int link, std::span<const uint8_t> packet, bool reliable) = 0;
    virtual void flush() {} // once a frame, behind all that sends

    // Both let out first what was sent before. A closing transport is asked for arrivals until it is closed.
    virtual void cut(int link) = 0;
    virtual void close() = 0;
    virtual bool isClosed() const = 0;
};

using TransportPtr = std::unique_ptr<Transport>;

TransportPtr offline(); // this program alone, as host
TransportPtr enetHost(int port = ENET_PORT);
TransportPtr enetClient(std::string address, int port = ENET_PORT);
TransportPtr notAvailable(TransportKind kind); // stands where this build has no such service
