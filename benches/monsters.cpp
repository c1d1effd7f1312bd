// The cost of a battle with many monsters and both lasers, and of making a large wave.
#include "content/monster/waves/Monsters.h"
#include "benches/Bench.h"
#include "content/kolv/Kolv.h"
#include "content/monster/waves/WaveGenerator.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/input/InputEvent.h"
#include "engine/render/Renderer.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Services.h"
#include "game/mine/MapData.h"
#include "game/stage/StageManager.h"
#include "systems/network/Lobby.h"
#include <vector>

namespace {
using Kinds = std::vector<const char*>;
// Monsters are taken from such a list in turn, so 60 of them are six of each common kind, twelve
// of each late one or ten of each flying one.
const Kinds COMMON_KINDS{"walker", "mucker",  "rockman", "flyer", "beast",
                         "stag",   "driller", "worm",    "tick",  "bigtick"},
    LATE_KINDS{"diver", "phaser", "scarab", "shifter", "tormentor"},
    FLYING_KINDS{"stingray", "hornet", "butterfly", "bolter", "bloater", "breeder"};

// A program whose level is already running when the constructor returns, with the lasers started
// and no monsters brought yet. Call bring before step or picture, unless the empty field is what
// should be measured.
struct Battle : Program {
    explicit Battle(bool window = false)
        : Program({.files = Files::besideProgram("kolv-benches"), .window = window, .seed = 1}) {
        log.listen([](auto, auto) {}, true);
        makeServices(*this);
        GameWorld->init();
        Lobby->simpleAdd(ANY_DEVICE);
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        start->loadout->loadTarrows();
        start->loadout->tarrows[0]->peerId = 1;
        GameWorld->prepareLevelStart(*start);
        start->tileData = std::make_shared<MapData>();
        for (int y = 0; y < 5; ++y) {
            start->tileData->setBiomev({0, y}, 0);
            start->tileData->setHardnessv({0, y}, HARDNESS_SOFT);
            start->tileData->setResourcev({0, y}, TILE_DIRT_START);
        }
        start->biomes = {"grey"};
        StageManager->startStage("stages/level/level", start);
        // The level gets 480 frames to start before the director and the weapons are looked up in
        // it.
        seconds(8);
        director = Monsters::of("team1");
        Data->apply("team1.kolv.maxhealth", 1e9), Data->apply("team1.kolv.health", 1e9);
        Data->apply("team1.kolv.mainweapons", 2);
        Data->apply("team1.laser.dps", 0); // so that no monster dies
        for (auto laser : weapons()) laser->start();
        seconds(1);
    }
    static std::vector<PrimaryWeapon*> weapons() { return Level->getKolv("team1")->getWeapons(); }
    void seconds(double time) {
        for (int step = 0; step < int(time * 60); ++step) frame(STEP);
    }
    // Fills the field with `count` monsters, which are hit by the lasers. After 12 seconds all have arrived,
    // and none has gone yet.
    void bring(int count, const Kinds& kinds = COMMON_KINDS, double fire = 1) {
        // The count is the total wanted, not the number to add: bring(15) and then bring(60) spawn
        // 45 more. The side changes after four monsters, so numbers 0 to 3 come from the right and
        // 4 to 7 from the left.
        for (; present < count; ++present)
            director->networkSpawnMonster(kinds[size_t(present) % kinds.size()],
                                          present / 4 % 2 ? "left" : "right");
        for (int step = 0; step < 12 * 60; ++step) fight(fire);
    }
    void fight(double fire) {
        for (auto laser : weapons()) laser->inputs({-1, 0}, fire, 0, {});
        frame(STEP);
    }
    // The median of ten seconds of steps, as other programs slow some steps down.
    double usual(auto measure) {
        std::vector<double> times(600);
        for (double& time : times) time = measure();
        std::ranges::nth_element(times, times.begin() + 300);
        return times[300];
    }
    double step(double fire = 1) { // milliseconds of a step
        return usual([&] { return ::milliseconds([&] { fight(fire); }, 1); });
    }
    double picture() { // milliseconds, without the graphics card's work
        // The comma runs the frame first, so the figure belongs to the picture just made. Unlike
        // fight, this gives the lasers no new inputs.
        return usual([&] { return frame(STEP), room<Renderer>().figures().preparing; });
    }
    Monsters* director;
    // Counts what was spawned and is never lowered, so the benchmark asks the director how many
    // are really there.
    int present = 0;
};
} // namespace

BENCH(monsters) {
    Battle battle;
    battle.bring(15);
    double few = battle.step();
    battle.bring(60);
    atLeast("monsters on the field", double(battle.director->monstersInWave.size()), "", 60);
    double many = battle.step();
    atMost("a step with 60 monsters and two lasers", many, "ms", 2);
    // 60 is four times 15, so the limit lets the cost grow in proportion to the number of
    // monsters, but no faster.
    atMost("the same", many / few, "times one with 15", 4);
    auto generator = battle.director->child<WaveGenerator>();
    atMost("a wave of weight 1000 is made in", milliseconds([&] { generator->generateWave(1000, 1); }, 20),
           "ms", 4);
    auto add = [](const Kinds& kinds) {
        Battle battle;
        // Taken before the monsters come, and with fire 0 like the later step, so that the
        // difference is what the monsters add. Each list gets a battle of its own, or monsters of
        // the other list would count too.
        double calm = battle.step(0);
        battle.bring(60, kinds, 0);
        return battle.step(0) - calm;
    };
    atMost("what 60 of the late waves add to a step", add(LATE_KINDS), "ms", 0.2);
    atMost("what 60 that fly and swarm add", add(FLYING_KINDS), "ms", 0.3);
    Battle seen(true);
    seen.bring(60, FLYING_KINDS, 0);
    atMost("a picture with them, the card's work aside", seen.picture(), "ms", 1);
}
