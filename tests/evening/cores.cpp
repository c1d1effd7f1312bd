// A power core from beginning to end, by keys alone: the player digs out its vault, brings it water, and
// carries the core home.
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "game/GameWorld.h"
#include "game/mine/TileCodes.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"
#include "tests/play/robot/Robot.h"

TEST_CASE("a power core is dug out, fed water, carried home and becomes a supplement") {
    Night night;
    night.spoil = [](LevelStartData& data) {
        auto& grid = *data.tileData;
        for (int y = 0; y < 14; ++y)
            for (int x = -7; x <= 7; ++x) {
                bool edge = y > 12 || std::abs(x) == 7;
                grid.setBiomev({x, y}, 0);
                grid.setHardnessv({x, y}, edge ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                grid.setResourcev({x, y}, edge ? TILE_BORDER : TILE_DIRT_START);
            }
        grid.setHardnessv({0, -1}, HARDNESS_SOFT); // the entrance
        grid.setResourcev({0, -1}, TILE_DIRT_START);
        for (Vec2i cell : {Vec2i(0, 0), {0, 1}, {1, 1}, {0, 2}, {1, 2}})
            grid.setResourcev(cell + Vec2i(2, 1), TILE_SUPPLEMENT);
        for (Vec2i cell : {Vec2i(-3, 11), {0, 11}, {3, 11}}) grid.setResourcev(cell, TILE_WATER);
        data.chamberPlacements = Map::generateChamberPlacements(grid);
    };
    night.start();
    Data->apply("team1.monsters.wavecooldown", 10'000);
    Robot robot;
    robot.seeksCores = true;
    auto chosen = [] { return GameWorld->runStats["team1.powercores_chosen"].whole(); };
    constexpr int MINUTE = 60 * 60;
    for (int step = 0; step < 12 * MINUTE && chosen() == 0 && !robot.isDone(); ++step) {
        robot.play(), night.steps(1);
        // The robot may have brought all water home before it finds the vault, so new water appears.
        if (step % MINUTE == MINUTE - 1) Level->drops->networkSpawn({.type = "water", .position = {0, 120}});
    }
    INFO(robot.diary.line());
    CHECK(chosen() == 1);
    CHECK(std::ranges::any_of(GameWorld->boughtUpgrades, [](auto& id) {
        auto record = Data->find(Data->upgrades, plainOf(id));
        return record && record->type == "supplement";
    }));
}
