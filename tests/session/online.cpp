// Friends far away from each other meet over the lobby server.
#include "engine/core/ByteForm.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Enet.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Data.h"
#include "systems/platform/Platform.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include "tests/Far.h"
#include "tests/io/temporary.h"
#include "tool/departure/Departure.h"
#include <unistd.h>

TEST_CASE("a join code leads into a friend's hall, even over a bad line") {
    Far far(3, {.delay = 0.1, .jitter = 0.02, .loss = 0.05});
    std::string code = far.host();
    for (size_t i : {1, 2}) far.join(i, code);
    far.seconds(6);
    for (size_t i : {0, 1, 2}) {
        far.at(i);
        CHECK(Network->clients.size() == 2);
        CHECK(StageManager->isInLoadout());
        CHECK(OnlineLobbies->joinCode == code);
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
        Network->closeSession();
        far.seconds(3);
        CHECK(far.server->lobbies() == 0);
        CHECK(far.message(1) == "Player 1 has ended the game.");
    }
    SUBCASE("all players return to the title when the lobby server goes down") {
        far.server.reset();
        far.seconds(12);
        CHECK(far.message(0) == "network.error.offline");
        for (size_t i : {1, 2}) CHECK(far.message(i) != "no title");
        for (size_t i : {0, 1, 2}) far.at(i).takeErrors();
    }
}

TEST_CASE("a run can be continued after the lobby server went down, with or without the server") {
    Far far(2);
    far.join(1, far.host());
    far.seconds(4);
    far.at(0);
    setOff(true);
    auto isThere = [&](size_t i) {
        far.at(i);
        return StageManager->isInLevel() && !StageManager->isSwitchingStage();
    };
    auto reachLevel = [&] {
        for (int patience = 20'000; patience > 0 && !(isThere(0) && isThere(1)); --patience) {
            far.step();
            far.at(0);
            if (!StageManager->isInLevel()) usleep(1000); // threads make the mine in real time
        }
        REQUIRE((isThere(0) && isThere(1)));
        far.seconds(6);
    };
    reachLevel();
    far.at(0);
    Data->apply("team1.monsters.cycle", 3);
    far.seconds(0.5);
    far.at(0);
    Data->apply("team1.kolv.health", 0.005 * Data->real("team1.kolv.maxhealth"));
    far.seconds(0.5);
    far.at(0).room<Detour>().way = [](bool, int) { return std::make_shared<Road>()->host(); };
    for (bool returns : {true, false}) {
        CAPTURE(returns);
        far.server.reset();
        far.seconds(12);
        CHECK(far.message(0) == "network.error.offline");
        CHECK(far.message(1) != "no title");
        if (returns) far.openServer();
        for (size_t i : {0, 1}) far.at(i).takeErrors();
        far.tap(0, {"ui_accept"}); // closes the message
        far.seconds(2);
        CHECK(far.focus(0) == "ContinueButton");
        far.tap(0, {"ui_accept", "ui_accept"});
        far.seconds(returns ? 3 : 9);
        CHECK((far.at(0), Network->multiplayerMode) == (returns ? ONLINE_CROSSPLAY : ONLINE_ENET));
        if (!returns) break;
        far.join(1, OnlineLobbies->joinCode);
        far.seconds(4);
        far.tap(0, {"ui_accept"});
        for (size_t i : {0, 1}) {
            far.at(i);
            REQUIRE(StageManager->isInDeviceSelection());
            as<DeviceSelectionStage>(StageManager->currentStage)
                ->changeTarrow(Tarrows->local.first(), i == 0 ? "player1" : "player2");
            far.seconds(1);
        }
        far.at(0);
        as<DeviceSelectionStage>(StageManager->currentStage)->startRun();
        reachLevel();
        for (size_t i : {0, 1}) {
            far.at(i);
            CAPTURE(i);
            CHECK(Data->whole("team1.monsters.cycle") == 3);
            CHECK(!tree().group("chamber").empty()); // a guest on a fast line asks for them very early
            CHECK(Achievements->isOpen("KOLV_LOWHEALTH")); // a continued run must not give this achievement
        }
    }
}

TEST_CASE("a late answer of the lobby server doesn't move a player who has given up waiting") {
    Far far(2, {.delay = 0.3});
    far.join(1, far.host());
    OnlineLobbies->giveUp();
    far.seconds(4);
    far.at(1);
    CHECK(Network->isOfflineMode());
    OnlineLobbies->host();
    OnlineLobbies->giveUp();
    far.seconds(4);
    CHECK(far.server->lobbies() == 1);
}

TEST_CASE("a join code also works over real sockets") {
    int port = Datagrams().port(); // a free port, as other tests may run at the same time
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
    REQUIRE(play([] { return !OnlineLobbies->joinCode.empty(); }));
    std::string code = OnlineLobbies->joinCode;
    guest.enter();
    OnlineLobbies->joinFromCode(code);
    CHECK(play([] { return Network->clients.size() == 1 && Network->allClientsIn(LOADOUT_STAGE_SYNC); }));
}

TEST_CASE("the lobby server lists open games, refuses wrong codes and slows down guessing") {
    Far far(2);
    std::string code = far.host(), reason, found;
    far.at(1);
    OnlineLobbies->joinCodeFailed.connect(OnlineLobbies.get(), [&](const std::string& why) { reason = why; });
    Platform->lobbyFound.connect(OnlineLobbies.get(),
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
    std::string number;
    CHECK(after([&] {
              OnlineLobbies->getXuidFromEntityId("Anna", [&](std::string told) { number = told; });
          }).empty());
    CHECK(number == "0"); // only players of consoles have such a number
    std::string wrong = code == "000000" ? "000001" : "000000";
    for (int guess = 0; guess < 5; ++guess)
        CHECK(after([&] { OnlineLobbies->joinFromCode(wrong); }) == "multiplayer.error.joincodefailed");
    // From now on each answer takes a while.
    CHECK(after([&] { OnlineLobbies->joinFromCode(wrong); }).empty());
    far.seconds(3);
    CHECK(reason == "multiplayer.error.joincodefailed");
    far.at(1);
    std::vector<std::unique_ptr<LobbyQuestion>> guesses; // one of them has the right code
    for (int guess = 0; guess < 1000; ++guess)
        guesses.push_back(std::make_unique<LobbyQuestion>(
            OnlineLobbies->door, Dict{{"code", guess == 500 ? code : std::to_string(100'000 + guess)}}));
    for (int step = 0; step < 30; ++step) {
        far.step();
        far.at(1);
        for (auto& guess : guesses)
            if (auto told = guess->answer()) CHECK_FALSE(told->has("id"));
    }
    guesses.clear();
    far.seconds(61);
    far.server.reset();
    far.at(1);
    OnlineLobbies->joinFromCode(code);
    far.seconds(7);
    CHECK(reason == "network.error.offline");
    far.at(0).takeErrors();
}

TEST_CASE("an open game is listed, and one press joins it") {
    Far far(2);
    far.host();
    far.toTitle(1);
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

TEST_CASE("a player who knows no lobby server can join a friend's game from the store, or reads why not") {
    TemporaryFolder store;
    Far far(2);
    for (size_t i : {0, 1}) {
        far.at(i);
        auto facade = make<StoreFacade>();
        facade->API = std::make_unique<TrialStore>(store.path, i ? "Ben" : "Anna");
        Platform->setFacade(facade);
        facade->init();
    }
    far.at(1);
    OnlineLobbies->door = {}; // as after the first start of the game
    far.host();
    far.toTitle(1);
    far.tap(1, {"ui_accept", "ui_down", "ui_down", "ui_down", "ui_accept"});
    far.seconds(2);
    far.at(1);
    auto entry = StageManager->currentStage->descendant<Button>("lobby_entry*");
    REQUIRE(entry);
    entry->press();
    far.seconds(10);
    far.at(1);
    bool isInHall = Network->clients.size() == 1 && StageManager->isInLoadout();
    CHECK((isInHall || far.message(1) == "network.error.offline"));
    for (size_t i : {0, 1}) far.at(i).takeErrors();
}
