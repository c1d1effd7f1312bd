// The lobby server with real sockets and hostile clients. However much one address sends, there must be room
// for other players.
#include "engine/net/LobbyServer.h"
#include "engine/core/ByteForm.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Enet.h"
#include "engine/net/LobbyRoad.h"
#include "engine/scene/Program.h"
#include "tests/net/Knock.h"
#include <algorithm>
#include <csignal>
#include <doctest/doctest.h>
#include <enet/enet.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <set>
#include <sys/wait.h>
#include <unistd.h>

namespace {
struct Place {
    Program program;
    int port = Datagrams().port(); // a free port, as other tests may run at the same time
    LobbyServer server;
    LobbyDoor door = [this] { return enetClient("127.0.0.1", port); };
    std::shared_ptr<LobbyNews> news = std::make_shared<LobbyNews>();
    TransportPtr host;
    int came = 0, left = 0;
    size_t heard = 0; // bytes that the host has received
    bool hostReads = true;

    explicit Place(size_t mostLinks = 4000)
        : server((program.enter(), enetCrowd(port, mostLinks, mostLinks))) {
        REQUIRE(server.open() == NetFault::None);
        host = openLobby(news);
        REQUIRE(until([this] { return !news->id.empty(); }));
    }
    TransportPtr openLobby(const std::shared_ptr<LobbyNews>& told) {
        auto lobby = lobbyHost(door, {{"open", "Anna"}, {"version", "1"}, {"public", true}}, told);
        lobby->open();
        return lobby;
    }
    // Steps until `happened` is true, but at most `patience` frames.
    bool until(const std::function<bool()>& happened, int patience = 600) {
        for (; patience > 0; --patience) {
            if (happened()) return true;
            program.frame(STEP);
            server.pass();
            Arrival arrival;
            while (hostReads && host->next(arrival)) {
                came += arrival.kind == Arrival::Kind::Opened, left += arrival.kind == Arrival::Kind::Closed;
                heard += arrival.packet.size();
            }
            if (hostReads) host->flush();
            usleep(200);
        }
        return false;
    }
    TransportPtr guest() {
        auto way = lobbyGuest(door, news->id, std::make_shared<LobbyNews>());
        way->open();
        return way;
    }
    static bool isIn(Transport& way) {
        Arrival arrival;
        bool in = false;
        while (way.next(arrival)) in |= arrival.kind == Arrival::Kind::Opened;
        way.flush();
        return in;
    }
    Dict ask(const Dict& question) {
        LobbyQuestion asked(door, question);
        std::optional<Dict> answer;
        until([&] { return bool(answer = asked.answer()); });
        return answer.value_or(Dict());
    }
};
long openFiles() {
    auto all = std::filesystem::directory_iterator("/proc/self/fd");
    return std::distance(begin(all), end(all));
}
} // namespace

TEST_CASE("guests who have left leave no open socket with the host") {
    Place place;
    long before = openFiles();
    for (int i = 1; i <= 20; ++i) {
        auto guest = place.guest();
        REQUIRE(place.until([&] { return place.isIn(*guest); }));
        guest->close();
        REQUIRE(place.until([&] { return place.isIn(*guest), place.left == i; }));
    }
    CHECK(openFiles() <= before + 2);
}

TEST_CASE("a flood of connections that are never continued keeps no player out") {
    Place place(1000);
    Knock knock;
    int knocks = 0;
    auto flood = [&] { // 1,000 in a second, each as if from a new player
        for (int i = 0; i < 17; ++i) knock.at(place.port), ++knocks;
        return false;
    };
    place.until(flood, 120);
    for (int visit = 0; visit < 5; ++visit) {
        LobbyQuestion asked(place.door, {{"list", true}});
        std::optional<Dict> answer;
        CHECK(place.until([&] { return flood(), bool(answer = asked.answer()); }, 120));
        REQUIRE(answer);
        CHECK(answer->get("lobbies").list().size() == 1);
    }
    CHECK(knocks > 2000); // twice as many as the connections that the server has room for
}

TEST_CASE("one address can open only a few lobbies, and games with the same name show their codes") {
    Place place;
    std::vector<std::shared_ptr<LobbyNews>> news;
    std::vector<TransportPtr> lobbies;
    for (int i = 0; i < 20; ++i)
        lobbies.push_back(place.openLobby(news.emplace_back(std::make_shared<LobbyNews>())));
    auto pass = [&](int frames) {
        place.until(
            [&] {
                for (auto& lobby : lobbies) Place::isIn(*lobby);
                return false;
            },
            frames);
    };
    pass(60);
    CHECK(place.server.lobbies() == 16);
    CHECK(std::ranges::count(news, true, [](auto& each) { return each->lost; }) == 5);
    std::set<std::string> names;
    for (auto& lobby : place.ask({{"list", true}}).get("lobbies").list())
        names.insert(lobby.dict().get("name").text());
    CHECK(names.size() == 16);
    CHECK(names.contains("Anna " + place.news->code));
}

TEST_CASE("eight guests from one address can join at once, and a ninth has to wait") {
    Place place;
    std::vector<TransportPtr> guests;
    for (int i = 0; i < 9; ++i) guests.push_back(place.guest());
    place.until(
        [&] {
            for (auto& guest : guests) Place::isIn(*guest);
            return false;
        },
        120);
    CHECK(place.came == 8);
}

TEST_CASE("the lobby server cuts off a guest whose data the host doesn't read") {
    Place place;
    auto guest = place.guest();
    bool isIn = false;
    REQUIRE(place.until([&] { return isIn = isIn || place.isIn(*guest), isIn && place.came == 1; }));
    place.hostReads = false;
    bool isCut = false;
    size_t sent = 0;
    Bytes megabyte(1 << 20);
    place.until(
        [&] {
            Arrival arrival;
            while (guest->next(arrival)) isCut |= arrival.kind == Arrival::Kind::Closed;
            if (!isCut && sent < (40u << 20)) guest->send(0, megabyte, true), sent += megabyte.size();
            guest->flush();
            return isCut;
        },
        600); // 10 seconds, which is less than the time after which the host counts as gone
    CHECK(isCut);
}

TEST_CASE("thirty wrong codes of a neighbour don't keep out a player with the right one") {
    Place place;
    std::vector<std::unique_ptr<LobbyQuestion>> guesses;
    for (int i = 10; i < 40; ++i)
        guesses.push_back(
            std::make_unique<LobbyQuestion>(place.door, Dict{{"code", "0000" + std::to_string(i)}}));
    place.until(
        [&] {
            for (auto& guess : guesses) guess->answer();
            return false;
        },
        120);
    guesses.clear(); // the neighbour has left again
    LobbyQuestion right(place.door, {{"code", place.news->code}});
    std::optional<Dict> answer;
    REQUIRE(place.until([&] { return bool(answer = right.answer()); }));
    CHECK(answer->has("id"));
}

TEST_CASE("packets that nobody ends take little memory of the lobby server") {
    constexpr int LINKS = 8, PACKETS = 7;
    auto resident = [] {
        long all = 0, pages = 0;
        std::ifstream("/proc/self/statm") >> all >> pages;
        return pages * 4096;
    };
    Place place;
    pid_t attacker = fork();
    if (attacker == 0) { // opens lobbies, so that its connections stay
        alarm(20);
        Bytes question = toBytes(Dict{{"open", "x"}, {"version", "1"}}), large(LARGEST_PACKET_BYTES - 100);
        ENetHost* host = enet_host_create(nullptr, LINKS, 2, 0, 0);
        ENetAddress to{.host = ENET_HOST_ANY, .port = uint16_t(place.port)};
        enet_address_set_host_ip(&to, "127.0.0.1");
        for (int i = 0; i < LINKS; ++i) enet_host_connect(host, &to, 2, 0);
        for (ENetEvent event; enet_host_service(host, &event, 1000) >= 0;) {
            if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
            auto say = [&](const Bytes& bytes) {
                enet_peer_send(event.peer, 0,
                               enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
            };
            say(question);
            for (int i = 0; i < PACKETS; ++i) { // sends all pieces but the last one
                say(large);
                enet_list_remove(enet_list_previous(enet_list_end(&event.peer->outgoingCommands)));
            }
        }
        _exit(0);
    }
    long before = resident();
    for (int step = 0; step < 5000; ++step) {
        place.program.frame(0.001);
        place.server.pass();
        usleep(1000);
    }
    CHECK(resident() - before < 10'000'000); // it was 90 million
    kill(attacker, SIGKILL), waitpid(attacker, nullptr, 0);
}
