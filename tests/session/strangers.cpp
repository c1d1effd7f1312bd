// One player's machine talks nonsense, says nothing or stays behind: the others play on.
#include "content/map/chamber/Chamber.h"
#include "engine/net/Net.h"
#include "game/Tarrows.h"
#include "systems/network/Lobby.h"
#include "tests/Trip.h"

TEST_CASE("seven who connect and say nothing keep nobody out") {
    Trip party(0);
    std::vector<TransportPtr> strangers;
    for (int i = 0; i < 7; ++i) strangers.push_back(party.road->client()), strangers.back()->open();
    auto run = [&](double seconds) {
        Arrival arrival;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            party.steps(1);
            for (auto& stranger : strangers)
                while (stranger->next(arrival)) {
                }
        }
    };
    run(1);
    party.join();
    run(3);
    party[1];
    CHECK(StageManager->isInLoadout());
}

TEST_CASE("a guest that reports without end, adds players and has an endless name is in nobody's way") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(3);
    party[1];
    auto call = [](int device, const std::string& name, int player) {
        Network->rpc_server(remote(Lobby.get(), &LobbyService::add, net().ownId(), device, "", "dummy", "x",
                                   name, player, true));
    };
    for (int device = 1; device < 12; ++device) call(device, "more", device % 2 ? -1 : device + 2);
    auto step = [&] {
        party[1];
        for (int i = 0; i < 100; ++i)
            Network->update_local_connection_state(i % 2 ? LEVEL_STAGE_SPAWN : LEVEL_STAGE_SYNC);
        party.steps(1);
    };
    for (int i = 0; i < 60; ++i) step();
    party[0];
    CHECK(Lobby->members.size() == 2);
    CHECK(Tarrows->getAll().size() == 2);
    size_t late = party.join();
    int frames = 0;
    for (; frames < 30 * 60 && party.stateOf(late) != LEVEL_STAGE_SYNC; ++frames) step();
    CHECK(frames < 4 * 60); // 1 s without the reports
    party[late];
    call(1, std::string(1'000'000, 'W'), 3);
    party.seconds(1);
    party[0];
    for (auto& member : Lobby->members) CHECK(member->platform_user_name.size() <= 64);
    CHECK(net().refused > 1000);
    for (size_t machine : {size_t(0), size_t(1), late}) party[machine].takeErrors();
}

TEST_CASE("one guest that stays behind at the landing doesn't end the session of the others") {
    Trip party(2);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    for (int frame = 0; frame < 45 * 60; ++frame) {
        party.step();
        party[1];
        if (Network->is_client()) Network->update_local_connection_state(LOADOUT_STAGE_SYNC);
    }
    for (size_t machine : {0, 2}) {
        CAPTURE(machine);
        party[machine];
        CHECK(StageManager->isInLevel());
    }
    party[1];
    CHECK(StageManager->isInTitle());
}

TEST_CASE("a client takes no chamber that lies outside its mine: its cable would have no end") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    int peer = party.id(1), sent = 0;
    for (int patience = 6000; patience > 0; --patience) {
        party.step();
        party[1];
        if (Network->local_connection_state == LEVEL_STAGE_SYNC) break;
        if (!StageManager->isInClientLanding()) continue;
        party[0];
        Dict chambers{{"4", List{Vec2i(0, 5)}}, {"6", List{Vec2i(30'000, 5), Vec2i(INT32_MAX, INT32_MIN)}}};
        Call(Network.get(), "remote_set_landmark_data", {List{"grey"}, chambers, Dict()}).to(peer), ++sent;
    }
    REQUIRE(sent > 0);
    party.seconds(2);
    party[1];
    tree().each<Chamber>("chamber", [](Chamber& each) { CHECK(each.coord.x < 1000); });
}
