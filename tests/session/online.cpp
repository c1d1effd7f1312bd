// Friends far away meet over the lobby server.
#include "engine/core/ByteForm.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Enet.h"
#include "engine/net/LobbyServer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "stages/title/TitleStage.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "tests/Session.h"
#include <unistd.h>

namespace {
struct Far {
    explicit Far(size_t players, Weather weather = {}) : road(std::make_shared<Road>(weather)) {
        server.emplace(road->host());
        place.enter();
        REQUIRE(server->open() == NetFault::None);
        while (games.size() < players) {
            games.push_back(std::make_unique<Game>(games.size() + 1));
            games.back()->enter();
            makeServices(*games.back());
            OnlineLobbies->door = [road = road] { return road->client(); };
        }
    }
    Game& at(size_t i) { return games[i]->enter(), *games[i]; }
    void seconds(double time) {
        for (int step = 0; step < time * 60; ++step) {
            for (auto& game : games) game->frame(STEP);
            place.frame(STEP);
            place.enter();
            if (server) server->pass();
        }
    }
    std::string host() {
        at(0);
        OnlineLobbies->hosted.connect(OnlineLobbies.get(),
                                      [] { StageManager->startStage("stages/loadout/multiplayerloadout"); });
        OnlineLobbies->host();
        seconds(2);
        at(0);
        REQUIRE(OnlineLobbies->join_code.size() == 6);
        return OnlineLobbies->join_code;
    }
    std::string message(size_t i) {
        at(i);
        auto title = as<TitleStage>(StageManager->currentStage);
        return title ? title->messageToShow : "no title";
    }

    Game place{99};
    std::shared_ptr<Road> road;
    std::optional<LobbyServer> server;
    std::vector<std::unique_ptr<Game>> games;
};
} // namespace

TEST_CASE("a code leads into a friend's hall, in bad weather too; without the server all read why") {
    Far far(3, {.delay = 0.1, .jitter = 0.02, .loss = 0.05});
    std::string code = far.host();
    for (size_t i : {1, 2}) {
        far.at(i);
        OnlineLobbies->join_from_code(code);
    }
    far.seconds(6);
    for (size_t i : {0, 1, 2}) {
        far.at(i);
        CHECK(Network->clients.size() == 2);
        CHECK(StageManager->isInLoadout());
        CHECK(OnlineLobbies->join_code == code);
    }
    SUBCASE("a client that dies is forgotten, and the others play on") {
        auto corpse = std::move(far.games[2]);
        far.games.pop_back();
        far.seconds(15);
        far.at(0);
        CHECK(Network->clients.size() == 1);
        far.games.push_back(std::move(corpse));
    }
    SUBCASE("the host closes, and its code is forgotten") {
        far.at(0);
        Network->close_session();
        far.seconds(3);
        CHECK(far.server->lobbies() == 0);
        CHECK(far.message(1) == "multiplayer.error.disconnected");
    }
    SUBCASE("the server goes") {
        far.server.reset();
        far.seconds(12);
        CHECK(far.message(0) == "network.error.offline");
        for (size_t i : {1, 2}) CHECK(far.message(i) != "no title");
        for (size_t i : {0, 1, 2}) far.at(i).takeErrors();
    }
}

TEST_CASE("the same over sockets") {
    int port = Datagrams().port(); // other checks may run beside this one
    Game place(99), host(1), guest(2);
    place.enter();
    LobbyServer server(enetCrowd(port, 64));
    REQUIRE(server.open() == NetFault::None);
    for (Game* game : {&host, &guest}) {
        game->enter();
        makeServices(*game);
        OnlineLobbies->door = [port] { return enetClient("127.0.0.1", port); };
    }
    auto play = [&](auto happened) {
        for (int i = 0; i < 4000; ++i) {
            for (Game* game : {&host, &guest}) game->frame(STEP);
            place.frame(STEP);
            place.enter();
            server.pass();
            usleep(2000);
            host.enter();
            if (happened()) return true;
        }
        return false;
    };
    host.enter();
    OnlineLobbies->open();
    StageManager->startStage("stages/loadout/multiplayerloadout");
    REQUIRE(play([] { return !OnlineLobbies->join_code.empty(); }));
    std::string code = OnlineLobbies->join_code;
    guest.enter();
    OnlineLobbies->join_from_code(code);
    CHECK(play([] { return Network->clients.size() == 1 && Network->allClientsIn(LOADOUT_STAGE_SYNC); }));
}

TEST_CASE("wrong codes, a server that is away, and the open games") {
    Far far(2);
    std::string code = far.host(), reason, found;
    far.at(1);
    OnlineLobbies->join_code_failed.connect(OnlineLobbies.get(),
                                            [&](const std::string& why) { reason = why; });
    Platform->lobby_found.connect(OnlineLobbies.get(),
                                  [&](const Dict& lobby) { found = lobby.get("name").text(); });
    auto after = [&](auto act) {
        far.at(1);
        reason.clear();
        act();
        far.seconds(1);
        return reason;
    };
    CHECK(after([] { OnlineLobbies->find(); }).empty());
    CHECK(found == "Player 1");
    std::string wrong = code == "000000" ? "000001" : "000000";
    for (int guess = 0; guess < 5; ++guess)
        CHECK(after([&] { OnlineLobbies->join_from_code(wrong); }) == "multiplayer.error.joincodefailed");
    CHECK(after([&] { OnlineLobbies->join_from_code(code); }) ==
          "multiplayer.error.joincodefailed"); // a minute
    far.seconds(61);
    far.server.reset();
    far.at(1);
    OnlineLobbies->join_from_code(code);
    far.seconds(7);
    CHECK(reason == "network.error.offline");
    far.at(0).takeErrors();
}

TEST_CASE("an open game is listed, and one press joins it") {
    Far far(2);
    far.host();
    far.at(1);
    Options->onlineMultiplayerDecided = Options->allowOnlineMultiplayer = true;
    StageManager->startStage("stages/title/title");
    far.seconds(3);
    far.at(1);
    auto panel = makeScene("stages/title/join_session_panel");
    StageManager->currentStage->child("Canvas")->add(panel);
    far.seconds(2);
    far.at(1);
    auto entry = panel->descendant<Button>("lobby_entry*");
    REQUIRE(entry);
    CHECK(entry->descendant<Label>("NameLabel")->text() == "Player 1");
    entry->press();
    far.seconds(4);
    far.at(1);
    CHECK(Network->clients.size() == 1);
    CHECK(StageManager->isInLoadout());
}

TEST_CASE("strangers can't disturb the lobby server") {
    Far far(1);
    far.host();
    Random dice(7);
    far.place.enter();
    std::vector<TransportPtr> ways;
    const Dict QUESTIONS[] = {
        {{"take", "1"}}, {{"join", 7}}, {{"open", std::string(900, 'x')}}, {{"list", List{}}}, {}};
    for (int i = 0; i < 300; ++i) {
        auto way = far.road->client();
        way->open();
        Bytes packet = toBytes(dice.pick(QUESTIONS));
        if (i % 3 == 0) packet.resize(size_t(dice.whole(0, 3000)), uint8_t(i));
        if (i % 3 == 1 && !packet.empty()) packet.pop_back();
        way->send(0, packet, true);
        Arrival arrival;
        while (way->next(arrival))
            if (arrival.kind == Arrival::Kind::Opened) way->send(arrival.link, packet, true);
        ways.push_back(std::move(way));
        if (i % 20 == 0) far.seconds(0.05);
    }
    far.seconds(1);
    ways.clear();
    far.seconds(12);
    CHECK(far.server->lobbies() == 1);
    far.at(0);
    CHECK(StageManager->isInLoadout());
}
