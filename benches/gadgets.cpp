// The cost of gadgets in a mine full of ore, and in a battle with many monsters.
#include "benches/Bench.h"
#include "content/drop/Drop.h"
#include "content/gadgets/PrimaryGadget.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "content/gadgets/prospectionmeter/ProspectionMeter.h"
#include "content/gadgets/rocketlauncher/Rocket.h"
#include "content/gadgets/rocketlauncher/RocketLauncher.h"
#include "content/gadgets/shockwave/ShockwaveHammer.h"
#include "content/gadgets/spire/Energytrap.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/waves/Monsters.h"
#include "content/view/Viewports.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/input/InputEvent.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Services.h"
#include "game/mine/MapData.h"
#include "game/stage/StageManager.h"
#include "systems/network/Lobby.h"

namespace {
// A hall of 3,000 cells, and a closed column beside it.
constexpr int HALF_WIDTH = 30, DEPTH = 50, CLOSED_COLUMN = 34;

// Runs a whole level with one player and the given primary gadget in a mine built by hand. The
// constructor returns after eight simulated seconds, as callers use Level, the kolv and the gadget
// right away.
struct Hall : Program {
    explicit Hall(const std::string& gadget)
        : Program({.files = Files::besideProgram("kolv-benches"), .seed = 1}) {
        log.listen([](auto, auto) {}, true);
        makeServices(*this);
        GameWorld->init();
        Lobby->simpleAdd(ANY_DEVICE);
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        start->loadout->kolvs[0]->primaryGadgetId = gadget;
        start->loadout->loadTarrows();
        start->loadout->tarrows[0]->peerId = 1;
        GameWorld->prepareLevelStart(*start);
        // The start data and this pointer share one MapData, so the loop below fills the very map
        // that startStage is given.
        auto mine = start->tileData = std::make_shared<MapData>();
        for (int y = -1; y <= DEPTH; ++y)
            for (int x = -HALF_WIDTH - 1; x <= CLOSED_COLUMN + 1; ++x) {
                // Row -1 is open at x = 0 alone. Below it, 60 columns by 50 rows make the 3,000
                // cells. Columns 30 to 33 stay closed, so no open way leads from the hall to
                // column 34, and row 50 is a solid floor.
                bool open = y < 0 ? x == 0
                                  : y < DEPTH && ((x >= -HALF_WIDTH && x < HALF_WIDTH) || x == CLOSED_COLUMN);
                mine->setBiomev({x, y}, 0);
                mine->setHardnessv({x, y}, open ? HARDNESS_SOFT : HARDNESS_INDESTRUCTIBLE);
                mine->setResourcev({x, y}, open ? TILE_EMPTY : TILE_BORDER);
            }
        start->biomes = {"grey"};
        StageManager->startStage("stages/level/level", start);
        seconds(8);
        Data->apply("team1.kolv.maxhealth", 1e9), Data->apply("team1.kolv.health", 1e9);
    }
    void seconds(double time, bool isNight = false) {
        // The product is cut to whole steps: 0.1 seconds give 6, and less than a sixtieth gives
        // none.
        for (int step = 0; step < int(time * 60); ++step) {
            if (isNight) Data->apply("team1.monsters.wavepresent", true);
            frame(STEP);
        }
    }
    static PrimaryGadget* gadget() { return tree().first<PrimaryGadget>("overchargable"); }
    // Milliseconds of a step at night, with 60 monsters on the field.
    double night(std::initializer_list<std::pair<const char*, double>> values,
                 std::initializer_list<const char*> found = {}) {
        for (auto id : found) GameWorld->addUpgrade(id, "team1");
        for (auto& [key, value] : values) Data->apply("team1", key, value);
        auto director = Monsters::of("team1");
        // Makes 40 walkers and 20 flyers. Odd numbers go left and even ones right, so both sides
        // get 20 walkers and 10 flyers.
        for (int i = 0; i < 60; ++i)
            director->networkSpawnMonster(i % 3 ? "walker" : "flyer", i % 2 ? "left" : "right");
        seconds(1, true);
        gadget()->executeBattle1();
        seconds(12, true);
        return ::milliseconds([this] { seconds(1, true); }, 10) / 60;
    }
};
} // namespace

BENCH(gadgets) {
    {
        Hall hall("droneyard");
        for (int y = 0; y < DEPTH; ++y) Level->map->revealTile(Vec2(CLOSED_COLUMN, y));
        for (int i = 0; i < 400; ++i) {
            // Odd lumps go into the closed column, five to a cell over rows 49 to 10. Even ones
            // fill four rows of the hall, one to a cell: lump 0 lies at (-25, 49), lump 98 at (24,
            // 49) and lump 100 at (-25, 48).
            Vec2i cell = i % 2 ? Vec2i(CLOSED_COLUMN, DEPTH - 1 - i / 2 % 40)
                               : Vec2i(i / 2 % 50 - 25, DEPTH - 1 - i / 100);
            Level->drops->networkSpawn({.type = "iron", .position = Level->map->getTilePos(cell)});
        }
        hall.seconds(1);
        for (auto& [uid, drop] : Level->drops->getAllDrops()) drop->setFrozen(true);
        auto dispatcher = Hall::gadget()->child<DroneDispatcher>();
        double worst = 0;
        // drones on their way don't search, so each pass stops all drones first
        for (int pass = 0; pass < 60; ++pass) {
            for (auto drone : dispatcher->getOwnDrones()) drone->stoppedTargetingDrop();
            worst = std::max(worst, milliseconds([&] { dispatcher->dispatch(); }, 1));
        }
        atMost("who fetches what of 400 lumps", worst, "ms", 1);
    }
    // The baseline for the three nights below. Each of these halls is a temporary that ends with
    // its statement, so two of them don't run side by side.
    double plain = Hall("shield").night({}), grid, shields, hull;
    // Drones that do no damage leave the monsters alive. Otherwise a smaller battle would hide
    // part of what the drones cost.
    grid = Hall("droneyard")
               .night({{".droneyard.battleability", 1},
                       {".droneyard.battledronecount", 12},
                       {".droneyard.battledroneshots", 1e6},
                       {".droneyard.battledroneshotdamage", 0},
                       {".droneyard.battledronespawntime", 0.5}});
    shields = Hall("orchard").night(
        {{".orchard.battleshields", 2}, {".orchard.battleabilityuses", 1}, {".orchard.battleshieldhp", 1e6}});
    hull = Hall("shield").night({{".autocannon.autonomy", 1},
                                 {".autocannon.damage", 0},
                                 {".chainsaw.autonomy", 1},
                                 {".chainsaw.damage", 0},
                                 {".chainsaw.doublechainsaw", 1}},
                                {"autocannon", "chainsaw"});
    atMost("what twelve battle drones add to a step", grid - plain, "ms", 0.1);
    atMost("what ten fruit shields add", shields - plain, "ms", 0.1);
    atMost("what a cannon and two saws add", hull - plain, "ms", 0.1);
    // Each of the three nights contains the plain one, so it's taken off three times. With plain
    // at 1 ms and nights of 1.03, 1.02 and 1.04 ms, 0.09 ms remain.
    atMost("what all of that adds", grid + shields + hull - 3 * plain, "ms", 0.1);
}

// Milliseconds of a step in a battle with sixty monsters and many weapons.
static double siege() {
    Hall hall("shield");
    auto kolv = Level->getKolv("team1");
    // The first pair fixes the type of the whole list, so the braced ones after it need no name,
    // but each value has to fit a double.
    for (auto [key, value] :
         {std::pair(".kolv.mainweapons", 2.0), {".laser.dps", 0.0}, {".rocketlauncher.damageperrocket", 0.0}})
        Data->apply("team1", key, value);
    for (auto laser : kolv->getWeapons()) laser->start();
    auto director = Monsters::of("team1");
    for (int i = 0; i < 60; ++i)
        director->networkSpawnMonster(i % 3 ? "walker" : "flyer", i % 2 ? "left" : "right");
    hall.seconds(12, true);

    for (auto id : {"missile", "shockwave", "stunlaser", "spire"}) GameWorld->addUpgrade(id, "team1");
    for (auto [key, value] : {std::pair(".rocketlauncher.rockets", 10.0),
                              {".rocketlauncher.rechargetime", 0.0},
                              {".rocketlauncher.damageperrocket", 0.0},
                              {".shockwave.damage", 0.0},
                              {".shockwave.cooldown", 1.0},
                              {".stunlaser.autonomy", 1.0},
                              {".stunlaser.firetime", 1e6},
                              {".stunlaser.stunarea", 32.0},
                              {".spire.stunmonsters", 1.0},
                              {".spire.stuntrapradius", 60.0},
                              {".spire.stuntrapabsorption", 1e6},
                              {".spire.stuntrapduration", 1e6}})
        Data->apply("team1", key, value);
    // Spreads the traps evenly about the kolv, 40 apart and at two heights in turn: the first at
    // (-380, -160), the second at (-340, -20), the last at x = 380.
    for (int i = 0; i < 20; ++i) {
        auto trap = makeScene<Energytrap>("content/gadgets/spire/Energytrap");
        trap->teamId = "team1";
        trap->setPosition(kolv->globalPosition() + Vec2(i * 40 - 380, i % 2 ? -20 : -160));
        Level->viewports->addElement(trap);
        trap->start(36);
    }
    auto launcher = kolv->descendant<RocketLauncher>("RocketLauncher*");
    auto hammer = kolv->descendant<ShockwaveHammer>("ShockwaveHammer*");
    auto fight = [&] {
        for (auto laser : kolv->getWeapons()) laser->inputs({-1, 0}, 1, 0, {});
        // Fills up to ten rockets in flight: with seven in the air, three launches do. The count
        // of tries ends the loop even if the launcher refuses to fire.
        for (int i = 0; i < 10 && launcher->flying().size() < 10; ++i) launcher->executeBattle2();
        if (!hammer->isInCooldown()) hammer->executeBattle2();
        // This has to come to one frame. Since seconds() drops fractions, a STEP below a sixtieth
        // would run no frame, and the timing would cover the inputs alone.
        hall.seconds(STEP, true);
    };
    for (int step = 0; step < 3 * 60; ++step) fight();
    std::vector<double> steps(600); // the median counts, as other programs slow some steps down
    for (double& step : steps) step = milliseconds(fight, 1);
    // Puts the value that a full sort would leave at index 300 there, the upper of the two middle
    // ones among 600. The other steps stay unsorted, so no other index may be read as a rank.
    std::ranges::nth_element(steps, steps.begin() + 300);
    // One dead monster fails this check, because the time would then belong to a smaller battle.
    // Entries of the wave may be null, hence the test before alive().
    atLeast("monsters on the field",
            double(std::ranges::count_if(director->monstersInWave,
                                         [](auto& each) { return each && each->alive(); })),
            "", 60);
    // One less than ten, since a rocket may end in the frame that follows the last launch.
    atLeast("rockets in the air", double(launcher->flying().size()), "", 9);
    return steps[300];
}
BENCH(arsenal) {
    atMost("60 monsters, two lasers, ten rockets, ring, beam and twenty traps: a step", siege(), "ms", 0.4);
}

BENCH(ore) {
    auto stepOf = [](Hall& hall) { return ::milliseconds([&] { hall.seconds(1); }, 4) / 60; };
    {
        Hall hall("shield");
        for (auto id : {"lift", "liftorbs", "liftspeed1", "liftspeed2", "liftload", "liftmoreorbs"})
            GameWorld->addUpgrade(id, "team1");
        hall.seconds(60); // until the lift has grown and its orbs have spread
        // Measured with the lift already built, so that the difference below holds the lumps and
        // the loaded orbs but not the lift.
        double empty = stepOf(hall);
        // Stacks the lumps at x = 0 in threes, from row 49 up to row 30. After 60 lumps the rows
        // start over, so rows 49 to 40 get six lumps and the others three.
        for (int i = 0; i < 90; ++i)
            Level->drops->networkSpawn(
                {.type = "iron", .position = Level->map->getTilePos({0, DEPTH - 1 - i / 3 % 20})});
        hall.seconds(3);
        atMost("what 90 lumps and six loaded orbs in a lift add to a step", stepOf(hall) - empty, "ms", 0.3);
    }
    Hall hall("shield");
    double empty = stepOf(hall);
    auto trees = Level->map->child<MineralTrees>();
    // Plants along the solid floor row, from x = -29 to 28. The trees are three cells apart and
    // each gets three roots side by side, so the roots of neighbours don't overlap.
    for (int i = 0; i < 20; ++i) {
        trees->plant(i, "team1", {i * 3 - 29, DEPTH});
        // This is a copy. The tree learns of the changes when set() hands the whole record back.
        TreeRecord grown = trees->treeOf(i)->record;
        grown.stage = TreeRecord::TALL, grown.growthCooldown = 1e6;
        for (int root = 1; root < 3; ++root) grown.roots.push_back(grown.roots[0] + Vec2i(root, 0));
        trees->treeOf(i)->set(grown);
    }
    hall.seconds(1);
    atMost("what twenty grown trees add", stepOf(hall) - empty, "ms", 0.05);

    Data->apply("team1.prospectionmeter.range", 10);
    auto meter = makeScene<ProspectionMeter>("content/gadgets/prospectionmeter/ProspectionMeter");
    meter->teamId = "team1", meter->playerId = "player1";
    tree().root()->add(meter);
    meter->init();
    // Calls the meter's own frame with ten seconds at once. The rest of the tree stands still, so
    // the meter alone is timed.
    atMost("a scan of ten tiles around", milliseconds([&] { meter->frame(10); }), "ms", 0.05);
}
