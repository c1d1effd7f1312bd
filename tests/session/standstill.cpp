// A machine that stops for a while, by a slow disk or a closed lid, must keep its place in the session. Uses
// real sockets.
#include "content/monster/waves/Monsters.h"
#include "engine/net/Datagrams.h"
#include "game/Tarrows.h"
#include "stages/title/TitleStage.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"

namespace {
struct Wired : Trip {
    int port = Datagrams().port();
    explicit Wired(int guests) : Trip(0) {
        (*this)[0];
        REQUIRE(Network->host(enetHost(port), ONLINE_ENET));
        while (guests-- > 0) {
            (*this)[join()];
            Network->join(enetClient("127.0.0.1", port), ONLINE_ENET);
            seconds(1);
        }
    }
    // Stops one machine while the others play on. Its next frame is then as long as the stop.
    void standStill(size_t machine, double time) {
        auto asleep = std::move(games[machine]);
        seconds(time);
        games[machine] = std::move(asleep);
        games[machine]->frame(time);
        seconds(2);
    }
    size_t others(size_t machine) { return (*this)[machine], Network->clients.size(); }
    std::string titleOf(size_t machine) {
        (*this)[machine];
        auto title = as<TitleStage>(StageManager->currentStage);
        return title ? title->messageToShow : "";
    }
};
} // namespace

TEST_CASE("a machine may freeze for ten seconds; after twenty it is disconnected and reads why") {
    Wired party(2);
    auto survive = [&](const std::string& where) {
        for (size_t machine : {1, 0}) {
            CAPTURE(where);
            CAPTURE(machine);
            party.standStill(machine, 10);
            for (size_t each : {0, 1, 2}) REQUIRE(party.others(each) == 2);
        }
    };
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    survive("the hall");
    party[0].tap("ui_accept");
    for (int patience = 600; patience > 0 && (party[0], !StageManager->isInLanding()); --patience)
        party.steps(1);
    survive("the landing");
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    survive("the level");
    party[0];
    Data->apply("team1.kolv.maxhealth", 1e6), Data->apply("team1.kolv.health", 1e6);
    for (int i = 0; i < 5; ++i) Monsters::of("team1")->networkSpawnMonster("walker", "left");
    survive("a wave");
    party[0];
    Data->apply("team1.kolv.health", 0);
    party.seconds(3);
    survive("the end");

    party.standStill(1, 20);
    party.seconds(4); // it waits a moment for an answer
    CHECK(party.others(0) == 1);
    CHECK(party.titleOf(1) == "multiplayer.error.disconnected");
    party.standStill(0, 20);
    party.seconds(4);
    CHECK(party.others(0) == 0);
    CHECK(party.titleOf(2) == "multiplayer.error.disconnected");
}

TEST_CASE("players stay together if all their machines freeze at once for twenty seconds") {
    Wired party(2);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    // The freeze begins just after the host has sent packets, so that these can't be answered before it.
    do party.steps(1);
    while (party[0].milliseconds() % 1000 >= 17);
    for (auto& game : party.games) game->frame(20);
    party.seconds(3);
    for (size_t each : {0, 1, 2}) CHECK(party.others(each) == 2);
}
