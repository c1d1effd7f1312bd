// Goblins in whole runs: who comes while a squad is out, a pause, the end, and the next run.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/Trip.h"
#include "tests/level/Night.h"

namespace {
void playClimber(LevelStartData& data) { data.loadout->tarrows[0]->tarrowId = "tarrow4"; }
struct Evening : Trip {
    Evening() : Trip(1) {
        REQUIRE(reach(LOADOUT_STAGE_SYNC));
        (*this)[0].tap("ui_accept");
        for (int i = 0; i < 120; ++i) { // the stages on the way make new records
            (*this)[0];
            for (auto& tarrow : Level->loadout->tarrows) tarrow->tarrowId = "tarrow4";
            step();
        }
        REQUIRE(reach(LEVEL_STAGE_SYNC));
        seconds(4);
        std::vector<Vec2i> hall;
        for (int i = 0; i < 60; ++i) hall.push_back({i % 10 - 5, i / 10});
        for (int pass = 0; pass < 8; ++pass) on(0), Level->map->freeTiles(hall), steps(4);
    }
    Goblins& on(size_t machine) {
        (*this)[machine];
        auto goblins = Goblins::of("team1");
        REQUIRE(goblins);
        return *goblins;
    }
    GoblinBurrow* dig(Vec2i cell) {
        auto& goblins = on(0);
        Tarrow* tarrow = Tarrows->getTarrow("player1");
        tarrow->teleport(Level->map->getTilePos(cell));
        goblins.spawn_hole("player1", Level->map->getTilePos(cell));
        auto hole = as<GoblinBurrow>(tree().group("goblin_holes").back());
        REQUIRE(hole);
        for (int i = 0; i < 6; ++i) hole->receive_punch();
        seconds(6);
        return on(0), hole;
    }
};
} // namespace

TEST_CASE("who comes into a run while a squad is out sees all goblins and holes, and what they carry") {
    Evening evening;
    REQUIRE(evening.on(0).all().size() == 4);
    for (auto [name, value] : {std::pair{".holesquad", 2}, {".holesquadduration", 60}, {".squadcount", 1}})
        Data->apply("player1.tarrow4", name, value);
    auto hole = evening.dig({2, 4});
    CHECK(hole->isDugOut());
    evening.on(0).network_trigger_squad(Tarrows->getTarrow("player1"), hole);
    for (int i = 0; i < 4; ++i)
        Level->drops->network_spawn({.type = "iron", .position = Level->map->getTilePos({i - 2, 5})});
    evening.seconds(4);
    size_t late = evening.join();
    for (int patience = 20'000; patience > 0 && evening.stateOf(late) != LEVEL_STAGE_SYNC; --patience)
        evening.step();
    evening.seconds(3);
    int held = 0;
    for (int i = 0; i < 100; ++i) {
        evening.steps(6);
        std::map<uint32_t, int> loads;
        for (auto goblin : evening.on(0).all()) loads[goblin->UID] = goblin->carried_resource_uid;
        CHECK(loads.size() >= 6);
        for (size_t machine : {size_t(1), late}) {
            auto goblins = evening.on(machine).all();
            CHECK(goblins.size() == loads.size());
            CHECK(tree().group("team1-goblin_holes").size() == 1);
            for (auto goblin : goblins) {
                Carryable* drop = Level->drops->get_drop(goblin->carried_resource_uid);
                held += drop && drop->isCarriedBy(goblin);
            }
        }
    }
    CHECK(held > 20);

    evening.on(0);
    Network->restart_run(); // in the middle of it all
    evening.seconds(2);
    REQUIRE(evening.reach(LEVEL_STAGE_SYNC));
    evening.seconds(3);
    for (size_t machine = 0; machine < evening.size(); ++machine) {
        auto goblins = evening.on(machine).all();
        CHECK(goblins.size() == 2 * Tarrows->getAll().size());
        CHECK(std::ranges::all_of(goblins, &Goblin::is_in_cellar));
        CHECK(tree().group("goblin_holes").empty());
    }
}

TEST_CASE("a pause halts them in the air; with their player they go") {
    Night night;
    night.spoil = playClimber;
    REQUIRE(night.start());
    night.seconds(8);
    auto goblins = Goblins::of("team1");
    REQUIRE(goblins);
    REQUIRE(goblins->all().size() == 2);
    Goblin* goblin = goblins->all()[0];
    goblin->assign_task(nullptr); // out, and back again
    for (int i = 0; i < 120 && goblin->globalPosition().y > goblins->entrance().y - 3; ++i) night.steps(1);
    GameWorld->pause(true);
    night.steps(2);
    Vec2 place = goblin->globalPosition();
    night.seconds(2);
    CHECK(goblin->globalPosition() == place);
    GameWorld->unpause();
    night.seconds(6);
    CHECK(goblin->globalPosition() != place);
    CHECK(goblin->is_in_cellar);

    Tarrows->unregisterTarrow(Tarrows->getTarrow("player1"));
    night.seconds(1);
    CHECK(Goblins::of("team1")->all().empty());
}
