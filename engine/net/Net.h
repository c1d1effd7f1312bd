// This program among its peers: who is there, who it is itself, and the calls that go to and fro.
//
//   if (auto fault = net().open(enetHost()); fault != NetFault::None) ...
//   net().open(enetClient("192.168.1.20"));   // `connected` comes, or nothing: wait no longer than you like
//   net().close();                            // what was sent still goes out; from here on offline
//
// Offline is a session too: this program is the host, has the id 1 and no peers.
// Calls are made with `remote(...)`, see Call.h.
#pragma once
#include "engine/core/Signal.h"
#include "engine/net/Transport.h"
#include "engine/scene/Program.h"
#include <unordered_map>
#include <unordered_set>

constexpr int HOST = 1; // the id of every session's host; clients have random ones that never return

class Call;
class PacketReader;
enum class News : uint8_t;

class Net : public Room {
public:
    enum class Status : uint8_t { Connecting, Connected, Lost };

    Net();
    ~Net() override;

    // ---- the session: one transport at a time ----
    NetFault open(TransportPtr next); // closes the one before; after a fault this program is offline
    void close();                     // without events
    TransportKind kind() const { return transport->kind(); }
    Status status() const { return state; }
    bool isHost() const { return transport->isHost(); }
    int ownId() const { return own; } // 0 while connecting
    std::vector<int> peers() const;   // all others, in the order in which they came
    void cutOff(int peer);            // on the host, behind what was sent to it; `peerLeft` follows
    void announce(int peer); // on the host: the others hear of it. Needed only where `isMember` is set

    // On the host for each client; on a client for the host and for every other client.
    Signal<int> peerJoined, peerLeft;
    Signal<> connected, hostGone; // on a client alone; a failed attempt tells nothing

    // ---- calls ----
    // Who made the call that runs now. For one that runs here, and outside of calls, it is the own id.
    int sender() const { return caller ? caller : own; }
    // The host asks this about each client, where the game sets it. Who is no member yet may make its
    // `FromAnyone` calls to the host and nothing else.
    std::function<bool(int peer)> isMember;
    uint64_t refused = 0; // calls that broke their declaration, packets that were none
    // An operation that can't believe its arguments says so and returns: a line in the log, as for those
    // above.
    void refuse(std::string_view what, std::string_view why);
    // A call that came in pieces runs as if it had just arrived from the peer whose last piece it was.
    void deliver(const Node& node, std::string_view operation, std::span<const uint8_t> arguments);

    void packets() override;
    void layout() override; // all that a frame has sent leaves together

private:
    friend class Call;
    struct Peer;

    Peer* find(int id) const;
    int newId();
    void begin(TransportPtr next);

    void arrive(const Arrival& arrival);
    void join(int link);     // a client comes to this host
    void drop(Peer* client); // and goes
    void lose();             // the host is gone
    void read(Peer& from, std::span<const uint8_t> packet, bool reliable);
    void readNews(Peer& from, PacketReader& in);
    void tell(Peer& client, News news, std::span<const int> ids);

    void send(const Call& call, std::span<const int> targets);
    void post(Peer& over, int who, const std::string& name, std::span<const uint8_t> arguments,
              bool reliable);
    void run(Peer& sender, const std::string& name, std::span<const uint8_t> arguments);
    void runHere(const Call& call);
    bool mayCall(const Peer& sender, const Node& node, int rule) const;
    void refuse(Peer& sender, std::string_view what, std::string_view why);

    TransportPtr transport = offline();
    std::vector<std::pair<TransportPtr, int64_t>> leaving; // until the last packet is out, or this time
    uint64_t session = 0;                                  // callbacks may end one while it is read
    Status state = Status::Connected;
    int own = HOST, caller = 0;
    std::vector<std::unique_ptr<Peer>> others;
    std::unordered_set<int> usedIds;                 // as long as the program runs
    std::unordered_map<std::string, uint32_t> names; // "/Level/Map:crack"; packets hold the numbers
    Bytes packet;
};

inline Net& net() { return Program::current->room<Net>(); }
