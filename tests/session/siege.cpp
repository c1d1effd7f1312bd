// Honest players meet at a lobby server that strangers from twenty addresses, a hostile guest and a hostile
// host attack. For a longer siege: SIEGE=7200 ./check session lasts two hours of the game's time.
#include "engine/core/ByteForm.h"
#include "engine/core/Text.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Enet.h"
#include "engine/net/LobbyRoad.h"
#include "engine/net/LobbyServer.h"
#include "engine/net/Net.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "tests/Game.h"
#include "tests/net/Knock.h"
#include "tests/session/Load.h"
#include "tests/session/Nonsense.h"
#include "tool/departure/Departure.h"
#include <arpa/inet.h>
#include <filesystem>
#include <sys/socket.h>
#include <unistd.h>

namespace {
constexpr int ADDRESSES = 20;
constexpr const char* WHO[] = {"host",         "guest",      "hostile guest",
                               "hostile host", "its victim", "lobby server"};

// Passes packets on to a port of this machine, so that they come from another address.
class Disguise {
public:
    Disguise(int number, int to) : to(to), back(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0)) {
        sockaddr_in own = addressOf(("127.0.0." + std::to_string(number)).c_str(), 0);
        REQUIRE(bind(back, reinterpret_cast<sockaddr*>(&own), sizeof own) == 0);
    }
    ~Disguise() { ::close(back); }
    Disguise(const Disguise&) = delete;
    int port() const { return front.port(); }
    void say(const Bytes& bytes) const {
        sockaddr_in there = addressOf("127.0.0.1", to);
        sendto(back, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&there), sizeof there);
    }
    void pass() {
        while (auto datagram = front.next()) client = datagram->port, say(datagram->bytes);
        Bytes bytes(4096);
        for (ssize_t got; (got = recv(back, bytes.data(), bytes.size(), 0)) > 0;)
            if (client) front.send("127.0.0.1", client, Bytes(bytes.begin(), bytes.begin() + got));
    }

private:
    static sockaddr_in addressOf(const char* text, int port) {
        sockaddr_in address{};
        address.sin_family = AF_INET, address.sin_port = htons(uint16_t(port));
        inet_pton(AF_INET, text, &address.sin_addr);
        return address;
    }
    Datagrams front;
    int to, back, client = 0;
};

// Changes a few bits in some of the packets that it sends.
class Garbling : public Transport {
public:
    explicit Garbling(TransportPtr inner) : inner(std::move(inner)) {}
    TransportKind kind() const override { return inner->kind(); }
    bool isHost() const override { return inner->isHost(); }
    NetFault open() override { return inner->open(); }
    bool next(Arrival& arrival) override { return inner->next(arrival); }
    void send(int link, std::span<const uint8_t> packet, bool reliable) override {
        Bytes altered(packet.begin(), packet.end());
        for (int turned = dice.chance(0.03) && !altered.empty() ? dice.whole(1, 4) : 0; turned > 0; --turned)
            altered[size_t(dice.whole(0, int(altered.size()) - 1))] ^= uint8_t(1 << dice.whole(0, 7));
        inner->send(link, altered, reliable);
    }
    void flush() override { inner->flush(); }
    void cut(int link) override { inner->cut(link); }
    void close() override { inner->close(); }
    bool isClosed() const override { return inner->isClosed(); }

private:
    TransportPtr inner;
    Random dice{uint64_t(5)};
};

// One attacker: it asks, guesses codes, opens lobbies, joins and says nothing, or only sends copies of a
// player's first datagram.
class Stranger {
public:
    Stranger(int number, int port) : road(number, port), dice(uint64_t(number)) {}
    void step(const std::string& lobby) {
        road.pass();
        for (int knocks = dice.whole(0, 2); knocks-- > 0;) {
            road.say(knock.next());
        }
        Arrival arrival;
        if (way && dice.chance(0.01)) way->close();
        for (int patience = 20; way && patience-- > 0 && way->next(arrival);)
            if (arrival.kind == Arrival::Kind::Opened && dice.chance(0.5))
                way->send(arrival.link, Bytes(size_t(dice.whole(0, 200)), uint8_t(dice.whole(0, 255))), true);
        if (way) way->flush();
        if (way && !way->isClosed() && !dice.chance(0.005)) return;
        LobbyDoor door = [this] { return enetClient("127.0.0.1", road.port()); };
        auto news = std::make_shared<LobbyNews>();
        switch (dice.whole(0, 3)) {
        case 0:
            way = lobbyHost(door, {{"open", std::string(50, 'x')}, {"version", "1"}, {"public", true}}, news);
            break;
        case 1: way = lobbyGuest(door, lobby, news); break;
        case 2: way = lobbyGuest(door, "nowhere", news); break;
        default: way = door();
        }
        way->open();
    }

private:
    Disguise road;
    Random dice;
    Knock knock;
    TransportPtr way;
};

size_t openFiles() {
    auto all = std::filesystem::directory_iterator("/proc/self/fd");
    return size_t(std::distance(begin(all), end(all)));
}
} // namespace

TEST_CASE("strangers, a hostile guest and a hostile host keep no honest player out") {
    const char* wanted = getenv("SIEGE");
    const double length = wanted ? std::max(20.0, atof(wanted)) : 20;
    int port = Datagrams().port();
    enum { HOST_PLAYER, GUEST, HOSTILE_GUEST, HOSTILE_HOST, VICTIM, PLAYERS, SERVER = PLAYERS, ALL };
    std::array<Load, ALL> loads;
    Program place, street;
    place.userData = &loads[SERVER];
    place.enter();
    LobbyServer server(enetCrowd(port, 4000));
    REQUIRE(server.open() == NetFault::None);

    std::vector<std::unique_ptr<Game>> games;
    LobbyDoor door = [port] { return enetClient("127.0.0.1", port); };
    for (int i = 0; i < PLAYERS; ++i) {
        games.push_back(std::make_unique<Game>(uint64_t(i + 1)));
        games.back()->userData = &loads[size_t(i)];
        games.back()->enter();
        makeServices(*games.back());
        games.back()->log.listen([](auto, auto) {}, true);
        OnlineLobbies->door = door;
    }
    auto at = [&](int i) -> Game& { return games[size_t(i)]->enter(), *games[size_t(i)]; };
    street.enter();
    std::vector<std::unique_ptr<Stranger>> crowd;
    for (int i = 0; i < ADDRESSES; ++i) crowd.push_back(std::make_unique<Stranger>(2 + i, port));

    std::string lobby, trap;
    double now = 0;
    auto step = [&] {
        now += STEP;
        for (int i = 0; i < PLAYERS; ++i) {
            bool isSwitching = (at(i), StageManager->isSwitchingStage());
            Load& load = loads[size_t(i)];
            double slowest = load.slowestStep;
            load.measure([&] { games[size_t(i)]->frame(STEP); });
            games[size_t(i)]->takeErrors();
            if (isSwitching || StageManager->isSwitchingStage()) load.slowestStep = slowest;
        }
        place.frame(STEP);
        loads[SERVER].measure([&] { server.pass(); });
        street.frame(STEP);
        for (auto& stranger : crowd) stranger->step(lobby);
    };
    auto until = [&](double seconds, auto happened) {
        for (double end = now + seconds; now < end;) {
            step();
            if (happened()) return true;
        }
        return false;
    };
    auto openHall = [&](int i, std::string& id, bool isHostile) {
        at(i);
        auto news = std::make_shared<LobbyNews>();
        auto way = lobbyHost(door, {{"open", "Anna"}, {"version", "1"}, {"public", true}}, news);
        if (isHostile) way = std::make_unique<Garbling>(std::move(way));
        Network->host(std::move(way), ONLINE_CROSSPLAY);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        REQUIRE(until(10, [&] { return !news->id.empty(); }));
        id = news->id;
    };
    auto join = [&](int i, const std::string& id, bool isHostile) {
        at(i);
        TransportPtr way = lobbyGuest(door, id, std::make_shared<LobbyNews>());
        if (isHostile) way = std::make_unique<Garbling>(std::move(way));
        Network->join(std::move(way), ONLINE_CROSSPLAY);
    };
    openHall(HOST_PLAYER, lobby, false);
    openHall(HOSTILE_HOST, trap, true);

    size_t filesBefore = 0;
    std::array<double, ALL> before{};
    int visits = 0;
    double longest = 0, told = 0;
    auto tell = [&] {
        std::string text;
        for (size_t i = 0; i < ALL; ++i)
            text += formatted("  %s: %.3f -> %.3f MB, %.3f s", WHO[i], before[i],
                              double(loads[i].bytes) / 1e6, loads[i].slowestStep);
        MESSAGE(now << " s, " << visits << " visits, the longest way in " << longest << " s, open files "
                    << filesBefore << " -> " << openFiles() << text);
        told = now;
    };
    Nonsense nonsense;
    for (bool goesOn = true; goesOn; goesOn = now < length) {
        join(HOSTILE_GUEST, lobby, true);
        join(VICTIM, trap, false);
        join(GUEST, lobby, false);
        double asked = now;
        bool isIn = until(
            20, [&] { return at(GUEST), StageManager->isInLoadout() && !StageManager->isSwitchingStage(); });
        CHECK(isIn);
        longest = std::max(longest, now - asked);
        ++visits;
        until(6, [&] {
            for (int liar : {HOSTILE_GUEST, HOSTILE_HOST}) {
                at(liar);
                if (net().status() != Net::Status::Connected || net().peers().empty()) continue;
                auto calls = remoteCallsBelow(*tree().root());
                auto& [node, operation] = calls[size_t(nonsense.dice.whole(0, int(calls.size()) - 1))];
                // calls with which a host may end sessions
                bool ends = operation->name.find("reject") != operation->name.npos;
                if (!ends) Call(node, operation, nonsense.argumentsFor(*operation, *node)).toAll();
            }
            return false;
        });
        for (int i : {GUEST, HOSTILE_GUEST, VICTIM}) at(i), Network->closeSession();
        until(2, [] { return false; });
        at(HOSTILE_HOST);
        if (!StageManager->isInLoadout() || net().status() != Net::Status::Connected)
            openHall(HOSTILE_HOST, trap, true);
        if (now > told + 60) tell();
        if (now < std::min(60.0, length / 2) || filesBefore) continue;
        filesBefore = openFiles();
        for (size_t i = 0; i < ALL; ++i) before[i] = double(loads[i].bytes) / 1e6;
    }
    tell();
    CHECK(longest < 5);
    CHECK(openFiles() <= filesBefore + 40); // some more than before, as attackers come and go
    for (size_t i = 0; i < ALL; ++i) {
        CAPTURE(std::string(WHO[i]));
        // In megabytes. The guest of a hostile host keeps every scene and picture that the host names.
        double most = i == VICTIM ? 50 : 2;
        CHECK(double(loads[i].bytes) / 1e6 < before[i] + most);
        CHECK(loads[i].slowestStep < 0.25);
    }
}
