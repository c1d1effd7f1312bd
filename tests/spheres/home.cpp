// In a real level: keys alone, from the shaft into the Kolv.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "game/Offers.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/level/Night.h"
#include "tests/spheres/Range.h"

namespace {
struct Home : Night {
    Tarrow2* tarrow;
    Home() {
        spoil = [](LevelStartData& data) {
            for (auto list : {&data.loadout->tarrows, &data.loadout->tarrowTemplates})
                for (auto& record : *list)
                    record->tarrowId = "tarrow2", record->peerId = 1, record->tutorialsActive = false;
            for (int y = -1; y < 11; ++y) { // a shaft below the Kolv
                data.tileData->set_hardnessv({0, y}, 0);
                data.tileData->set_resourcev({0, y}, TILE_EMPTY);
            }
        };
        start();
        seconds(4);
        tarrow = as<Tarrow2>(Tarrows->first());
        REQUIRE(tarrow);
        aimByKeys(*tarrow);
    }
    // So much ore in its hands, ten rows down.
    void loadDeep(int count) {
        tarrow->teleport(Level->map->getTilePos({0, 9}));
        for (int i = 0; i < count; ++i) {
            auto ore = Level->drops->network_spawn(
                {.type = "iron",
                 .position = tarrow->globalPosition() + Vec2(i % 3 * 5 - 5, -6 * (i / 3 % 5))});
            REQUIRE(ore);
            steps(1);
            tarrow->attachCarry(ore);
        }
        seconds(0.5);
    }
    double stock() const { return double(Data->getInventory("iron", "team1")); }
};
} // namespace

TEST_CASE("shot up the shaft, a load finds home by itself") {
    for (auto [count, time] : {std::pair(8, 15), {20, 21}}) {
        Home home;
        home.loadDeep(count);
        double before = home.stock();
        home.press("ui_up");
        home.steps(2);
        home.tap("tarrow2_gravityball");
        home.steps(3);
        CHECK(home.tarrow->carriedCarryables.empty());
        home.release("ui_up");
        home.press("ui_down"); // and digs on
        double taken = 0;
        while (home.stock() < before + count && taken < 40) home.steps(1), taken += STEP;
        CHECK(taken < time);
        CHECK(Level->map->getTileCoord(home.tarrow->globalPosition()).y > 10);
    }
}

TEST_CASE("a press shoots in the next frame, into the rock ahead") {
    Home home;
    home.tarrow->teleport(Level->map->getTilePos({0, 5}));
    home.tarrow->remainingSpheres = 1;
    home.press("ui_right");
    home.steps(1);
    home.press("tarrow2_gravityball");
    home.steps(4);
    home.release("tarrow2_gravityball");
    home.steps(1);
    CHECK(home.tarrow->remainingSpheres == 0);
    REQUIRE(home.tarrow->pinballs.size() == 1);
    CHECK(home.tarrow->pinballs[0]->velocity().x > 100);
}

TEST_CASE("a power core may make its spheres wider") {
    Home home;
    Data->apply("team1.artifacts.supplementChoicesPerArtifact", 99);
    auto offers = generateSupplements("team1", "player1", {});
    CHECK(std::ranges::any_of(
        offers, [](auto& offer) { return offer->tr_id == "tarrow2pinballdestroyadjacenttiles"; }));
    GameWorld->addUpgrade("tarrow2pinballdestroyadjacenttiles", "player1");
    CHECK(home.tarrow->has(".tarrow2.pinballdestroyadjacenttiles"));
}
