// A session through a whole run: hall, landing, level, and back.
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/network/Lobby.h"
#include "tests/Trip.h"

namespace {
struct Travellers : Trip {
    using Trip::Trip;

    // Everything on which all machines must agree.
    Dict commonState(size_t i) {
        (*this)[i];
        List members;
        for (auto& m : Lobby->members)
            members.push(List{m->peerId, m->playerId, m->deviceId, m->teamId, m->colorId, m->tarrowId});
        return {{"data", Data->serialize()},
                {"upgrades", GameWorld->getUpgradeData()},
                {"chambers", GameWorld->getChamberIds()},
                {"members", members}};
    }
    void checkAgreement() {
        // Sends the host's last changes first, so that only lasting differences count.
        (*this)[0];
        Data->synchronizer->manualTick();
        for (size_t i : living())
            if (i > 0) (*this)[i].steps(2);
        std::map<int, ConnectionState> told;
        for (size_t i : living()) {
            int peer = id(i);
            told[peer] = Network->localConnectionState;
        }
        Dict host = commonState(0);
        for (size_t i : living()) {
            CAPTURE(i);
            Dict own = commonState(i);
            for (auto& [part, value] : host) {
                CAPTURE(part.text());
                CHECK(own.get(part) == value);
            }
            CHECK(Network->clients.size() == living().size() - 1);
            for (auto& client : Network->clients) CHECK(client->connectionState == told[client->peerId]);
        }
    }
};
} // namespace

TEST_CASE("all machines agree in the hall, in the level, after a restart and back in the hall") {
    Travellers party(2);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party.checkAgreement();

    party[0].tap("ui_accept");
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.checkAgreement();
    auto mineOf = [&](size_t i) {
        party[i];
        return Level->map->getMapData();
    };
    Dict first = mineOf(0);
    for (size_t i : {1, 2}) CHECK(mineOf(i) == first);

    party[0];
    Network->restartRun();
    party.seconds(1);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.checkAgreement();
    CHECK(!(mineOf(0) == first));

    party[0];
    Network->returnPartyToLoadout();
    party.seconds(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party.checkAgreement();
}

TEST_CASE("a client comes into a running level and takes over a free Tarrow") {
    Travellers party(1);
    party[0].tap("ui_accept");
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    for (size_t i : {1, 0}) {
        party[i];
        GameWorld->registerChamberId({3, 4}, 1);
    }
    Data->apply("test.after", 7);
    Level->map->getTile({0, 0})->health = 0.5;
    Data->apply("team1.inventory.iron", 1000);
    for (std::string kind : {"drill", "jetpackspeed", "jetpackstrength"})
        for (int stage = 1; stage <= 4; ++stage)
            GameWorld->buyUpgrade("player1." + kind + std::to_string(stage), "team1", "player1");
    CHECK(holds(GameWorld->boughtUpgrades, "player1.jetpackstrength4"));

    size_t late = party.join();
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.checkAgreement();
    party[late];
    CHECK(Lobby->members.back()->playerId == 3);
    CHECK(Level->map->getTile({0, 0})->health == 0.5);

    size_t tooLate = party.join(); // no Tarrow is free any more
    party.seconds(3);
    party[tooLate];
    CHECK(StageManager->isInTitle());
}

TEST_CASE("a client that dies in any state doesn't hold up the others") {
    const ConnectionState states[] = {LOADOUT_STAGE_SYNC, STAGE_TRANSITION, LEVEL_STAGE_MAP_DATA,
                                      LEVEL_STAGE_SPAWN};
    Travellers party(1);
    for (size_t i = 0; i < std::size(states) + 1; ++i) party.join();
    size_t first = party.size() - std::size(states), asking = first - 1;
    party.kill(asking); // this client has not even asked to join yet
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    for (int frame = 0; frame < 20'000 && party.living().size() > 2; ++frame) {
        for (size_t i = 0; i < std::size(states); ++i)
            if (party.games[first + i] && (party[first + i], Network->localConnectionState == states[i]))
                party.kill(first + i);
        party.steps(1);
    }
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(6);
    party.checkAgreement();
    party[0];
    CHECK(Lobby->members.size() == 2);
    CHECK(Tarrows->getAll().size() == 2);

    // Clients that die while choosing a Tarrow of the running level, and in the level itself.
    for (auto state : {DEVICE_SELECTION_CLIENT_ONLY, LEVEL_STAGE_SYNC}) {
        size_t late = party.join();
        for (int frame = 0; frame < 20'000; ++frame) {
            party.steps(1);
            party[late];
            if (Network->localConnectionState == state) break;
        }
        CHECK(Network->localConnectionState == state);
        party.kill(late);
        party.seconds(6);
        party.checkAgreement();
        party[0];
        CHECK(Lobby->members.size() == 2);
    }
}
