// Several players on one screen with the third Tarrow, the jumper, each with a view of its own.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "tests/level/Night.h"

namespace {
constexpr int CELLS_TO_SIDE = 12, CELLS_DOWN = 12;

struct Screenful : Night {
    explicit Screenful(int players) {
        // Copies `players`, as the function is stored, and is set before start() so that the level
        // is built from the changed data.
        spoil = [=](LevelStartData& data) {
            data.loadout->tarrows.clear();
            for (int device = 0; device < players; ++device) {
                auto tarrow = Loadout::createDefaultTarrow();
                // Devices count from 0 and players from 1, so device 0 steers "player1". All of
                // them share peer 1, which makes them players of one machine.
                tarrow->tarrowId = "tarrow3", tarrow->playerId = "player" + std::to_string(device + 1);
                tarrow->deviceId = device, tarrow->peerId = 1, tarrow->tutorialsActive = false;
                data.loadout->tarrows.push_back(tarrow);
            }
            data.loadout->saveTarrowsToTemplates();
            for (int x = -CELLS_TO_SIDE; x <= CELLS_TO_SIDE; ++x)
                for (int y = -1; y <= CELLS_DOWN; ++y) {
                    // Column 0 is open from row -1 to 11, the others from row 2 to 11 and up to 11
                    // cells aside: a hall of 23 by 10 cells with a narrow shaft above it. Row 1,
                    // row 12 and the columns at -12 and 12 become walls that no blade can break.
                    bool isOpen =
                        x == 0 ? y < CELLS_DOWN : std::abs(x) < CELLS_TO_SIDE && y > 1 && y < CELLS_DOWN;
                    // Leaves rows -1 and 0 beside the shaft as the level made them.
                    if (!isOpen && y < 1) continue;
                    data.tileData->setBiomev({x, y}, 0);
                    data.tileData->setHardnessv({x, y}, isOpen ? 0 : HARDNESS_INDESTRUCTIBLE);
                    data.tileData->setResourcev({x, y}, isOpen ? TILE_EMPTY : TILE_BORDER);
                }
        };
        Network->multiplayerMode = players > 1 ? OFFLINE_SPLITSCREEN : OFFLINE_SINGLEPLAYER;
        for (int device = 0; device < players; ++device) Lobby->simpleAdd(device);
        start();
        seconds(4);
        // Puts the next wave far off, so that no monsters disturb the jumpers.
        Data->apply("team1.monsters.wavecooldown", 1000);
    }
    Tarrow3* jumper(int device) {
        return as<Tarrow3>(Tarrows->getTarrow("player" + std::to_string(device + 1)));
    }
    // Distance of a place from the middle of a player's view, as a share of its size.
    Vec2 offMiddle(int device, Vec2 place) {
        auto camera = InputSystem->getCamera("player" + std::to_string(device + 1));
        // A greater zoom shows less of the world. With a view 640 wide and a zoom of 2, 320 units
        // are visible, so a place 80 to the right gives 0.25; 0.5 is the edge.
        return (place - camera->globalPosition()) / (Vec2(camera->view().logicalSize()) / camera->zoom());
    }
};
} // namespace

TEST_CASE("each player's view shows both the jumper and the place of its hook") {
    for (int players : {1, 2, 3, 4}) {
        INFO(players, " on one screen");
        Screenful screen(players);
        // A fixed seed for each number of players makes every run throw in the same directions.
        Random dice(uint64_t(players) + 3);
        for (int device = 0; device < players; ++device) {
            REQUIRE(screen.jumper(device));
            // Four jumpers start in columns -6, -2, 2 and 6 of the lowest open row.
            screen.jumper(device)->setGlobalPosition(
                Level->map->getTilePos({device * 4 - 6, CELLS_DOWN - 1}));
        }
        screen.seconds(3);
        Vec2 farthest;
        int throws = 0;
        // Plays at least 12 rounds, and up to 60 if too few pulls could be judged, since a hook
        // may miss or a chain be too long.
        for (int round = 0; round < 12 || (throws <= 5 * players && round < 60); ++round) {
            for (int device = 0; device < players; ++device) {
                screen.jumper(device)->showcaseMode = true; // aims where the jumper steers
                screen.jumper(device)->moveDirectionInput = Vec2::fromAngle(dice.real(-PI, 0));
                screen.press("tarrow3_rope", device);
            }
            for (int step = 0; step < 90; ++step) {
                screen.steps(1);
                for (int device = 0; device < players; ++device) {
                    Tarrow3* jumper = screen.jumper(device);
                    farthest = farthest.max(screen.offMiddle(device, jumper->globalPosition()).abs());
                    // The jumper's place is measured in every step, but the hook only once per
                    // throw, at step 60, when the view has had time to follow.
                    if (step != 60 || jumper->motion.hook != Tarrow3::HookState::Attached) continue;
                    Vec2 hook = screen.offMiddle(device, jumper->motion.hookPlace);
                    Vec2 chain = (hook - screen.offMiddle(device, jumper->globalPosition())).abs();
                    // A jumper may be stuck below an edge, too far from its hook for one view.
                    if (std::max(chain.x, chain.y) > 0.8) continue;
                    CHECK(std::max(std::abs(hook.x), std::abs(hook.y)) < 0.47);
                    ++throws;
                }
            }
            for (int device = 0; device < players; ++device) screen.release("tarrow3_rope", device);
            screen.seconds(0.5);
        }
        MESSAGE(players, ": ", farthest.x, " and ", farthest.y, " off the middle in ", throws, " pulls");
        CHECK(std::max(farthest.x, farthest.y) < 0.47);
        // Without this the test would also pass if hardly any hook had caught.
        CHECK(throws > 5 * players);
    }
}
