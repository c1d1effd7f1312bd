#include "engine/net/Enet.h"
#include "engine/scene/Program.h"
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <enet/enet.h>
#include <enet/time.h>
#include <future>
#include <optional>

namespace {
// Most connections, in all and from one address. A game has fewer players, but refused players must be told
// why, and silent strangers may not keep others out. One address may belong to a whole household.
constexpr size_t MOST_CLIENTS = 256, MOST_FROM_ONE_ADDRESS = 12;
// Unfinished packets of strangers wait in the memory of a lobby server.
constexpr size_t LARGEST_IN_CROWD_BYTES = 1 << 20;
constexpr auto LAST_PACKETS_TIME = std::chrono::milliseconds(200);
// Peers answer twice a second: one that is silent for longer than this is gone. If this machine has read no
// packets for some time, it was asleep.
constexpr enet_uint32 GONE_AFTER_MS = 15'000, ASLEEP_AFTER_MS = 1'000;
enum Channel : uint8_t { IN_ORDER, LOOSE, CHANNELS };

class Enet : public Transport {
public:
    Enet(bool hosts, std::string address, int port, size_t mostLinks = MOST_CLIENTS,
         size_t mostFromOneAddress = MOST_FROM_ONE_ADDRESS)
        : hosts(hosts), address(std::move(address)), port(uint16_t(port)), mostLinks(mostLinks),
          mostFromOneAddress(mostFromOneAddress) {}
    ~Enet() override { leave(); }
    TransportKind kind() const override { return TransportKind::Enet; }
    bool isHost() const override { return hosts; }

    NetFault open() override {
        program = Program::current;
        if (enet_initialize() != 0) return NetFault::Failed;
        errno = 0;
        ENetAddress any{ENET_HOST_ANY, port};
        host = hosts ? enet_host_create(&any, mostLinks, CHANNELS, 0, 0)
                     : enet_host_create(nullptr, 1, CHANNELS, 0, 0);
        if (!host) return errno == EADDRINUSE ? NetFault::PortTaken : NetFault::Failed;
        host->maximumPacketSize = LARGEST_PACKET_BYTES;
        if (mostLinks > MOST_CLIENTS)
            host->maximumPacketSize = host->maximumWaitingData = LARGEST_IN_CROWD_BYTES;
        if (hosts) {
            host->duplicatePeers = mostFromOneAddress;
            host->intercept = makeRoom;
            host->peers[0].data = this;
            return NetFault::None;
        }
        if (address.empty()) return NetFault::BadAddress;
        ENetAddress numbers{};
        if (enet_address_set_host_ip(&numbers, address.c_str()) == 0)
            connect(numbers);
        else
            lookUp();
        return NetFault::None;
    }

    bool next(Arrival& arrival) override {
        if (lookup.valid()) {
            if (lookup.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
            if (auto found = lookup.get())
                connect(*found);
            else
                return arrival.kind = Arrival::Kind::Closed, true;
        }
        ENetEvent event;
        if (!host) return false;
        tellTime();
        if (enet_host_service(host, &event, 0) <= 0) return dropSilent(arrival);
        arrival.link = int(event.peer - host->peers);
        switch (event.type) {
        case ENET_EVENT_TYPE_CONNECT:
            arrival.kind = Arrival::Kind::Opened;
            // By default the library would drop a silent peer after only 5 seconds if the connection is fast.
            enet_peer_timeout(event.peer, 0, GONE_AFTER_MS, GONE_AFTER_MS);
            // Switches off the library's throttle, which would drop unreliable packets when frames are slow.
            if (hosts)
                enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                             ENET_PEER_PACKET_THROTTLE_SCALE, 0);
            if (closing) enet_peer_disconnect_now(event.peer, 0);
            return true;
        case ENET_EVENT_TYPE_DISCONNECT: arrival.kind = Arrival::Kind::Closed; return true;
        default:
            arrival.kind = Arrival::Kind::Packet;
            arrival.reliable = event.channelID == IN_ORDER;
            arrival.packet.assign(event.packet->data, event.packet->data + event.packet->dataLength);
            enet_packet_destroy(event.packet);
            return true;
        }
    }

    void send(int link, std::span<const uint8_t> bytes, bool reliable) override {
        auto packet = enet_packet_create(bytes.data(), bytes.size(),
                                         reliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNSEQUENCED);
        if (enet_peer_send(&host->peers[link], reliable ? IN_ORDER : LOOSE, packet) != 0)
            enet_packet_destroy(packet); // the peer has just disconnected, so nothing was sent
    }
    void flush() override {
        if (!host) return;
        tellTime();
        keepTrying();
        enet_host_flush(host);
    }

    void cut(int link) override { enet_peer_disconnect_later(&host->peers[link], 0); }
    void close() override {
        closing = true;
        lookup = {};
        for (size_t i = 0; host && i < host->peerCount; ++i) {
            ENetPeer& peer = host->peers[i];
            if (peer.state == ENET_PEER_STATE_CONNECTED)
                enet_peer_disconnect_later(&peer, 0);
            else if (peer.state < ENET_PEER_STATE_CONNECTED)
                enet_peer_reset(&peer);
        }
        flush();
    }
    bool isClosed() const override {
        for (size_t i = 0; host && i < host->peerCount; ++i)
            if (host->peers[i].state != ENET_PEER_STATE_DISCONNECTED) return false;
        return true;
    }

    std::string addressOf(int link) const {
        char text[64] = "";
        enet_address_get_host_ip(&host->peers[link].address, text, sizeof text);
        return text;
    }
    size_t unread(int link) const {
        size_t bytes = 0;
        ENetPeer& peer = host->peers[link];
        for (ENetList* list : {&peer.outgoingCommands, &peer.sentReliableCommands})
            for (auto each = enet_list_begin(list); each != enet_list_end(list); each = enet_list_next(each))
                bytes += reinterpret_cast<ENetOutgoingCommand*>(each)->fragmentLength;
        return bytes;
    }

private:
    // Sets the library's clock to the program's, less what it has skipped. It starts at 1, as the library
    // reads 0 as "never". If all machines stood still for longer than GONE_AFTER_MS, as on a computer that
    // swaps memory, the library would drop every peer before their answers can arrive.
    void tellTime() {
        constexpr int64_t LONGEST_SLEEP_MS = 10'000;
        int64_t now = program->milliseconds();
        skipped += std::max<int64_t>(0, now - std::exchange(told, now) - LONGEST_SLEEP_MS);
        enet_time_set(enet_uint32(now - skipped) + 1);
    }

    // The library doubles the time after which it sends a lost packet again. After some seconds without a
    // line, the next try would come so late that the peer counts as gone, though the line is back.
    void keepTrying() const {
        constexpr enet_uint32 LONGEST_PAUSE_MS = 1'000;
        for (size_t i = 0; i < host->peerCount; ++i) {
            ENetList& sent = host->peers[i].sentReliableCommands;
            for (auto each = enet_list_begin(&sent); each != enet_list_end(&sent);
                 each = enet_list_next(each)) {
                auto& pause = reinterpret_cast<ENetOutgoingCommand*>(each)->roundTripTimeout;
                pause = std::min(pause, LONGEST_PAUSE_MS);
            }
        }
    }

    // Forged first packets could take up all places for seconds. So if all places, or those of one address,
    // are taken, a new connection replaces one that has sent nothing else yet. `turn` is where the last
    // search ended: the next one goes on from there.
    static int makeRoom(ENetHost* host, ENetEvent*) {
        constexpr int NO_PEER_YET = 0xfff;
        auto data = host->receivedData;
        if (host->receivedDataLength < 2 || ((data[0] << 8 | data[1]) & NO_PEER_YET) != NO_PEER_YET) return 0;
        std::span peers(host->peers, host->peerCount);
        size_t taken = 0, neighbours = 0;
        auto isNeighbour = [host](const ENetPeer& peer) {
            return peer.address.host == host->receivedAddress.host;
        };
        for (auto& peer : peers)
            if (peer.state != ENET_PEER_STATE_DISCONNECTED) ++taken, neighbours += isNeighbour(peer);
        bool isAddressFull = neighbours >= host->duplicatePeers;
        if (!isAddressFull && taken < peers.size()) return 0;
        size_t& turn = static_cast<Enet*>(host->peers[0].data)->turn;
        for (size_t tries = 0; tries < peers.size(); ++tries) {
            turn = (turn + 1) % peers.size();
            ENetPeer& peer = peers[turn];
            if (peer.state != ENET_PEER_STATE_ACKNOWLEDGING_CONNECT || (isAddressFull && !isNeighbour(peer)))
                continue;
            enet_peer_reset(&peer);
            break;
        }
        return 0;
    }

    // Drops silent peers after GONE_AFTER_MS. The library alone would wait half a minute or more, and other
    // players would wait with it. All arrived packets must have been read before.
    bool dropSilent(Arrival& arrival) {
        enet_uint32 now = host->serviceTime;
        if (ENET_TIME_DIFFERENCE(now, std::exchange(looked, now)) > ASLEEP_AFTER_MS)
            awake = now; // this machine was asleep, so the silence may be its own fault
        if (ENET_TIME_DIFFERENCE(now, awake) < GONE_AFTER_MS) return false;
        for (size_t i = 0; i < host->peerCount; ++i) {
            ENetPeer& peer = host->peers[i];
            if (peer.state != ENET_PEER_STATE_CONNECTED || !peer.lastReceiveTime ||
                ENET_TIME_DIFFERENCE(now, peer.lastReceiveTime) < GONE_AFTER_MS)
                continue;
            enet_peer_reset(&peer);
            arrival = {Arrival::Kind::Closed, int(i)};
            return true;
        }
        return false;
    }
    void connect(ENetAddress to) {
        to.port = port;
        enet_host_connect(host, &to, CHANNELS, 0);
    }
    void lookUp() { // uses a thread, as looking up a name can take seconds
        std::promise<std::optional<ENetAddress>> answer;
        lookup = answer.get_future();
        auto ask = [name = address, answer = std::move(answer)]() mutable {
            ENetAddress found{};
            bool known = enet_address_set_host(&found, name.c_str()) == 0;
            answer.set_value(known ? std::optional(found) : std::nullopt);
        };
        Program::current->thread(std::move(ask)).detach();
    }

    void leave() {
        if (!host) return;
        if (!closing) close();
        auto latest = std::chrono::steady_clock::now() + LAST_PACKETS_TIME;
        ENetEvent event;
        while (!isClosed() && std::chrono::steady_clock::now() < latest)
            if (enet_host_service(host, &event, 5) > 0 && event.type == ENET_EVENT_TYPE_RECEIVE)
                enet_packet_destroy(event.packet);
        for (size_t i = 0; i < host->peerCount; ++i) enet_peer_disconnect_now(&host->peers[i], 0);
        enet_host_destroy(host);
    }

    const bool hosts;
    const std::string address;
    const uint16_t port;
    const size_t mostLinks, mostFromOneAddress;
    size_t turn = 0; // see `makeRoom`
    const Program* program = nullptr;
    ENetHost* host = nullptr;
    int64_t told = 0, skipped = 0;     // see `tellTime`
    enet_uint32 looked = 0, awake = 0; // when packets were last read; since when they are read regularly
    std::future<std::optional<ENetAddress>> lookup;
    bool closing = false;
};
} // namespace

static TransportPtr detour(bool hosts, int port) {
    Program* program = Program::current;
    return program && program->hasRoom<Detour>() ? program->room<Detour>().way(hosts, port) : nullptr;
}
TransportPtr enetHost(int port) {
    if (auto way = detour(true, port)) return way;
    return std::make_unique<Enet>(true, "", port);
}
TransportPtr enetClient(std::string address, int port) {
    if (auto way = detour(false, port)) return way;
    return std::make_unique<Enet>(false, std::move(address), port);
}

TransportPtr enetCrowd(int port, size_t mostLinks, size_t mostFromOneAddress) {
    return std::make_unique<Enet>(true, "", port, mostLinks, mostFromOneAddress);
}
std::string addressOf(const Transport& transport, int link) {
    auto sockets = dynamic_cast<const Enet*>(&transport);
    return sockets ? sockets->addressOf(link) : "";
}
size_t unreadBytes(const Transport& transport, int link) {
    auto sockets = dynamic_cast<const Enet*>(&transport);
    return sockets ? sockets->unread(link) : 0;
}
