// A real run of two climbers on two machines, from their meeting on, and a third that comes late.
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/HookKunai.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/options/Options.h"
#include "tests/Trip.h"

namespace {
// Takes a host and one client through the real stages into the level, both as climbers, and digs
// them a hall to move in. The tests then pick a machine before each access, as the globals belong
// to the current one.
struct Descent : Trip {
    Descent() : Trip(1, Weather{.delay = 0.1, .loss = 0.02}) {
        REQUIRE(reach(LOADOUT_STAGE_SYNC));
        (*this)[0].tap("ui_accept");
        for (int i = 0; i < 120; ++i) { // the stages on the way make new records
            (*this)[0];
            for (auto& tarrow : Level->loadout->tarrows) tarrow->tarrowId = "tarrow3";
            step();
        }
        REQUIRE(reach(LEVEL_STAGE_SYNC));
        seconds(4);
        std::vector<Vec2i> hall;
        // Five columns from -2 to 2 and ten rows from 0 to 9: i = 7 gives {0, 1}, i = 49 gives {2,
        // 9}.
        for (int i = 0; i < 50; ++i) hall.push_back({i % 5 - 2, i / 5});
        // The host is chosen anew in each pass, since the steps run all machines and the tiles
        // must be freed on the host's map.
        for (int pass = 0; pass < 10; ++pass) (*this)[0], Level->map->freeTiles(hall), steps(4);
        for (size_t i : {0, 1}) (*this)[i], Options->singleplayerUseGamepad = true;
    }
    // Machines count from 0 but players from 1, so climber(1, 2) is the first client's own climber
    // and climber(0, 2) the host's copy of it.
    Tarrow3* climber(size_t machine, int player) {
        (*this)[machine];
        return as<Tarrow3>(Tarrows->getTarrow("player" + std::to_string(player)));
    }
    // Returns the first carrier found, or null if the machine has none; the tests never launch
    // more than one.
    KunaiCarrier* carrier(size_t machine) {
        (*this)[machine];
        for (auto& [uid, drop] : Level->drops->drops)
            if (auto found = as<KunaiCarrier>(drop.get())) return found;
        return nullptr;
    }
};
} // namespace

TEST_CASE("a client sends a load and hangs from its hook; who comes late sees both as they are") {
    Descent run;
    Tarrow3* player = run.climber(1, 2);
    REQUIRE(player);
    // Row 8 lies within the freed hall, close to its bottom, so there is height above for the
    // hook.
    player->setGlobalPosition(Level->map->getTilePos({0, 8}));
    run.seconds(1);
    for (int i = 0; i < 3; ++i) {
        // Asking for the host's copy also makes the host current, so the host spawns the load,
        // right where it sees the client's climber.
        Vec2 place = run.climber(0, 2)->globalPosition();
        Level->drops->network_spawn({.type = "iron", .position = place});
        run.seconds(0.8);
    }
    // Makes the client current again before its climber is given input.
    player = run.climber(1, 2);
    // The number is remembered, as the whole tow must arrive on the carrier on each machine.
    size_t towed = player->carriedCarryables.size();
    REQUIRE(towed >= 3);
    player->aimDirectionInput = Vec2(-1, -0.5).normalized();
    player->deploySingleCarrier();
    run.seconds(2);
    REQUIRE(run.carrier(0));
    CHECK(run.carrier(0)->state == KunaiCarrier::State::OnRock);
    player = run.climber(1, 2);
    player->aimDirectionInput = Vec2(0.3, -1).normalized();
    player->throwHook();
    run.seconds(2);
    REQUIRE(run.climber(1, 2)->motion.gait == Tarrow3::Gait::Hanging);

    // From here on nothing new is done: the latecomer can know the carrier and the hook only from
    // what it is sent on joining and after.
    size_t late = run.join();
    REQUIRE(run.reach(LEVEL_STAGE_SYNC));
    run.seconds(3);
    for (size_t machine : {size_t(1), late}) {
        INFO(machine);
        KunaiCarrier* shown = run.carrier(machine);
        REQUIRE(shown);
        CHECK(shown->carriedCarryables.size() == towed);
        CHECK(shown->state == KunaiCarrier::State::OnRock);
        Vec2 place = shown->globalPosition();
        // The host's carrier is the measure for both clients. The hook further down is compared
        // with the machine of the player who threw it.
        CHECK(place.distanceTo(run.carrier(0)->globalPosition()) < 1);
    }
    CHECK(run.climber(late, 2)->motion.gait == Tarrow3::Gait::Hanging);
    Vec2 hook = run.climber(late, 2)->motion.hookPlace;
    CHECK(hook.distanceTo(run.climber(1, 2)->motion.hookPlace) < 0.1);
}

TEST_CASE("a client rides on a side driller, and all see where") {
    Descent run;
    // Each machine has its own GameWorld, so the upgrade is added on both.
    for (size_t i : {0, 1}) run[i], GameWorld->addUpgrade("drillingrig", "team1");
    for (size_t i : {1, 0}) { // it has sunk so far already
        run[i];
        TileToucher* head = Level->map->descendant<Drill>("team1-*")->shafts[0]->head;
        auto motion = head->motion();
        // 9 * 24 = 216 units down. It is set on both machines, so that they agree on the depth
        // before the side driller is added.
        motion.position = {0, 9 * 24.0};
        head->setMotion(motion);
    }
    // The loop above ended with machine 0, so this change is made in the host's data and has to
    // reach the client from there.
    Data->apply("team1.drill.sides", 1);
    run.seconds(3);
    // Each machine has its own copy of the driller. If the side driller has not been made, at(0)
    // throws and the test fails at once.
    auto driller = [&](size_t machine) {
        run[machine];
        return Level->map->descendant<Drill>("team1-*")->sideDrillers.at(0);
    };
    Vec2 place = driller(1)->globalPosition();
    // Puts the climber right on the driller, so that it is in reach when the key is held.
    run.climber(1, 2)->setGlobalPosition(place);
    run.steps(3);
    run[1].press("tarrow3_pickup");
    run.climber(1, 2)->useHold();
    CHECK(run.climber(1, 2)->drillClimbActive);
    for (int i = 0; i < 60; ++i) { // an introduction may have the keys
        run.climber(1, 2)->moveDirectionInput = {0, 1};
        run.steps(1);
    }
    CHECK(run.climber(1, 2)->drillClimbActive);
    for (size_t machine : {0, 1}) {
        INFO(machine);
        // The grabber must be the same player, but as that machine's own copy of the climber.
        CHECK(driller(machine)->grabber == run.climber(machine, 2));
        // As y grows downwards, this means that the ride went down by more than 10 on both
        // machines.
        CHECK(driller(machine)->globalPosition().y > place.y + 10);
    }
    run[1].release("tarrow3_pickup");
    // Leaves time for the release to cross the delayed network before the host is asked.
    run.seconds(1);
    for (size_t machine : {0, 1}) CHECK(!driller(machine)->grabber);
}
