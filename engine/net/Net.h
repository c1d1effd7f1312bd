// The network session of this program: its peers, its own id, and the remote calls between them.
//
//   if (auto fault = net().open(enetHost()); fault != NetFault::None) ...
//   net().open(enetClient("192.168.1.20"));   // `connected` is sent later; if it fails, no signal is
//   net().close();                            // what was sent still arrives; then offline
//
// Offline is a session too: this program is the host, has the id 1 and no peers.
// Calls are made with `remote(...)`, see Call.h.
#pragma once
#include "engine/core/Signal.h"
#include "engine/net/Transport.h"
#include "engine/scene/Program.h"
#include <deque>
#include <unordered_map>

constexpr int HOST = 1; // the host's id in every session; a client gets a random one each time it connects

class Call;
class PacketReader;
enum class News : uint8_t;

class Net : public Room {
public:
    enum class Status : uint8_t { Connecting, Connected, Lost };

    Net();
    ~Net() override;

    // ---- the session: one transport at a time ----
    NetFault open(TransportPtr next); // closes the present session; after a fault the program is offline
    void close();                     // sends no signals
    void leave(); // like `close`, but a client stays a client, now without a host, until `close` is called
    TransportKind kind() const { return transport->kind(); }
    Status status() const { return state; }
    bool isHost() const { return transport->isHost() && state != Status::Lost; }
    int ownId() const { return own; } // 0 while connecting
    std::vector<int> peers() const;   // ids of all others, in order of arrival
    void cutOff(int peer);            // on the host: disconnects a client once it has got all packets
    void announce(int peer); // on the host: tells the others of a client; automatic unless `isMember` is set

    // These two are sent on the host for each client, and on a client for the host and every other client.
    Signal<int> peerJoined, peerLeft;
    Signal<> connected, hostGone; // only on a client; a failed attempt to connect sends no signal

    // ---- calls ----
    // The peer that sent the remote call which runs now; the own id for local calls and outside of calls.
    int sender() const { return caller ? caller : own; }
    // Set by the game on the host: has the host accepted this client? Until then the client may only make
    // `FromAnyone` calls to the host.
    std::function<bool(int peer)> isMember;
    uint64_t refused = 0; // number of forbidden calls and unreadable packets
    // Logs and counts a call that was refused. An operation calls this when its own checks find a wrong
    // argument, and then returns.
    void refuse(std::string_view what, std::string_view why);
    // Runs a call that arrived in several pieces, with the sender of the last piece as its sender.
    void deliver(const Node& node, std::string_view operation, std::span<const uint8_t> arguments);

    void packets() override;
    void layout() override; // sends all packets of this frame at once

private:
    friend class Call;
    struct Peer;

    Peer* find(int id) const;
    int newId(); // an id is reused only after all others
    void begin(TransportPtr next);

    void arrive(const Arrival& arrival);
    void join(int link);     // a client has connected to this host
    void drop(Peer* client); // a client has disconnected
    void lose();             // the connection to the host has ended
    void read(Peer& from, std::span<const uint8_t> packet, bool reliable);
    void readNews(Peer& from, PacketReader& in);
    void tell(Peer& client, News news, std::span<const int> ids);

    void send(const Call& call, std::span<const int> targets);
    void post(Peer& over, int who, const std::string& name, std::span<const uint8_t> arguments,
              bool reliable);
    uint32_t numberOf(const std::string& name); // 0 if the name has no number and must be sent in full
    void forgetNames();
    void run(Peer& sender, const std::string& name, std::span<const uint8_t> arguments);
    void runHere(const Call& call);
    bool isStranger(const Peer& sender) const; // on the host: it hasn't been accepted yet
    bool mayCall(const Peer& sender, const Node& node, int rule) const;
    void refuse(Peer& sender, std::string_view what, std::string_view why);

    TransportPtr transport = offline();
    // Closed transports that still send their last packets, and the time until which they may.
    std::vector<std::pair<TransportPtr, int64_t>> leaving;
    uint64_t session = 0; // grows with each session, to notice that a callback has ended it
    Status state = Status::Connected;
    int own = HOST, caller = 0;
    std::vector<std::unique_ptr<Peer>> others;
    uint32_t lastId = 0;
    struct Name {
        uint32_t number = 0; // stands for the name in packets
        uint64_t lastUse = 0;
    };
    std::unordered_map<std::string, Name> names; // "/Level/Map:crack"
    uint64_t uses = 0;                           // of all names
    // Numbers of forgotten names, and the time from which another name may have them.
    std::deque<std::pair<uint32_t, int64_t>> freeNumbers;
    Bytes packet;
};

inline Net& net() { return Program::current->room<Net>(); }
