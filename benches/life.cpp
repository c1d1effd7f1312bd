// The cost of weather and small animals: a storm over four views, and animals in the mine, without the
// graphics card's work. Also how many of the animals a player meets.
#include "benches/Bench.h"
#include "benches/Newcomer.h"
#include "content/critters/Critter.h"
#include "content/critters/Critters.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/shared/LightLineOfSight.h"
#include "content/tarrow/Tarrow.h"
#include "content/weather/WeatherSystem.h"
#include "content/worlds/Worldd.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/play/robot/Playing.h"
#include <cstdlib>
#include <set>
#include <thread>

namespace {
struct Four : Program { // a run of four players at one screen, in a small mine
    Four() : Program({.files = Files::besideProgram("kolv-benches"), .seed = 1}) {
        log.listen([](Log::Level, std::string_view) {}, true);
        makeServices(*this);
        GameWorld->init();
        Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        for (int device = 0; device < 4; ++device) Lobby->simpleAdd(device);
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        start->loadout->loadTarrows();
        start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-small");
        StageManager->startStage("stages/landing/landing", start);
        // Counts steps in the level, not frames: inLevel grows only while the level runs and no
        // stage switch is under way, so the loop ends after 300 such steps, however long the
        // loading took.
        for (int frames = 0, inLevel = 0; inLevel < 300; ++frames) {
            // A level that never starts would keep the loop going for ever. After 20,000 frames
            // abort() ends the process instead, and a bench that dies this way counts as short.
            if (frames > 20'000) std::abort();
            frame(STEP);
            inLevel += StageManager->isInLevel() && !StageManager->isSwitchingStage();
            if (!inLevel) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Data->apply("world.initialweatherchangeseconds", 1e6);
    }
    // Each timed run plays 30 frames, and the division gives the share of one: 6 ms for a run
    // means 0.2 ms. Calling it moves the game on, so a baseline should be taken shortly before the
    // figure it is subtracted from.
    double oneFrame() {
        return ::milliseconds(
                   [this] {
                       for (int i = 0; i < 30; ++i) frame(STEP);
                   },
                   20) /
               30;
    }
};
} // namespace

BENCH(life) {
    Four four;
    double calm = four.oneFrame();
    Worldd::of("team1")->weather()->updateWeather(WeatherSystem::THUNDERSTORM, 1);
    // Gives the new weather 700 steps to settle before it is timed. The same wait follows the
    // return to clear weather, so that the next baseline holds no rest of the storm.
    for (int i = 0; i < 700; ++i) four.frame(STEP);
    atMost("a thunderstorm in four views adds to a frame", four.oneFrame() - calm, "ms", 0.2);
    Worldd::of("team1")->weather()->updateWeather(WeatherSystem::CLEAR, 1);
    for (int i = 0; i < 700; ++i) four.frame(STEP);

    Map* map = Level->map;
    auto critters = map->child<Critters>();
    calm = four.oneFrame();
    Level->drops->networkSpawn({.type = "iron", .position = map->getTilePos({0, 0})});
    for (int i = 0; i < 20; ++i) four.frame(STEP);
    // The first drop in the level serves all critters as their dropId. begin() must not be read on
    // an empty collection, so the spawn has to come first.
    int uid = 0, ore = Level->drops->drops.begin()->first;
    // The caps add up to 37 critters: 4 + 20 + 8 + 2 + 3.
    for (auto [kind, cap] :
         {std::pair("Shroomer", 4), {"Roach", 20}, {"CaveCritterEyes", 8}, {"Rat", 2}, {"Worm", 3}})
        for (int i = 0; i < cap; ++i) {
            auto critter = makeScene<Critter>("content/critters/" + std::string(kind));
            critter->UID = ++uid, critter->dropId = ore, critter->cell = {2, 0}, critter->shyness = 0;
            critter->setPosition(map->getTilePos({0, 1}) + Vec2(i % 5, 0));
            critters->add(critter);
            critter->init();
        }
    atMost("every kind at its cap adds to a step", four.oneFrame() - calm, "ms", 0.1);

    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->teleport(map->getTilePos({0, 8}));
    for (int i = 0; i < 10; ++i) four.frame(STEP);
    auto look = [&] {
        for (int i = 0; i < 50; ++i) critters->physicsStep(1);
    };
    atMost("a search for places with four players", ::milliseconds(look) / 50, "ms", 0.1);
}

namespace {
// True if the lamp shines on the place. Rock casts shadows, but its edge is lit.
bool isLit(Vec2 place, const LightLineOfSight& lamp) {
    constexpr double LIT_EDGE_PIXELS = 20, PIXELS_PER_STEP = 6;
    Vec2 from = lamp.globalPosition(), way = place - from;
    // Tests a point every 6 pixels and leaves out the last 20. For a place 50 pixels away these
    // points are at 0, 6, 12, 18 and 24. At 20 pixels or less the loop doesn't run, so a way of
    // length zero is never normalized.
    for (double far = 0; far < way.length() - LIT_EDGE_PIXELS; far += PIXELS_PER_STEP)
        if (!Level->map->isTileEmpty(Level->map->getTileCoord(from + way.normalized() * far))) return false;
    return way.length() < lamp.reach();
}
} // namespace

// Players must meet small animals in every mine, but none in grey rock.
BENCH(critters) {
    constexpr uint64_t MINES = 6;
    constexpr double MINUTES = 15;
    // One for each mine. Only the thread of that mine writes to it, and the sums are made after
    // all threads have been joined.
    struct Met {
        std::set<int64_t> lit;
        size_t inGrey = 0;
        double minutes = 0, below = 0;
    };
    // Has its full size from the start, since the threads hold references to its elements and
    // growth could move them.
    std::vector<Met> mines(MINES);
    std::vector<std::thread> threads;
    for (uint64_t mine = 0; mine < MINES; ++mine)
        threads.emplace_back([&met = mines[mine], mine] {
            Silent program(mine + 1);
            Playing playing(program);
            playing.startRun("regular-medium");
            Robot robot;
            while (GameWorld->runTime < MINUTES * 60 && !GameWorld->gameover) {
                robot.play();
                playing.step();
                program.enter();
                if (!StageManager->isInLevel() || Tarrows->getAll().empty()) continue;
                Tarrow* tarrow = Tarrows->first();
                // Adds game time in minutes before the lamp is looked at, so time with the lamp
                // off is included. Only steps with the Tarrow at y > 0 count as below.
                met.minutes += STEP / 60, met.below += tarrow->globalPosition().y > 0 ? STEP / 60 : 0;
                auto lamp = tarrow->descendant<LightLineOfSight>("BigLight");
                if (!lamp || !lamp->isLightActive()) continue;
                for (auto& node : Level->map->child<Critters>()->children()) {
                    auto critter = as<Critter>(node.get());
                    if (!critter || !critter->isVisible() || met.lit.contains(critter->UID)) continue;
                    Vec2 place = critter->place();
                    if (!isLit(place, *lamp)) continue;
                    met.lit.insert(critter->UID);
                    // Judged by the cell at the moment the critter is first lit; where it goes
                    // later doesn't matter.
                    met.inGrey += Level->map->getBiomeOfCoord(critter->cell) == "grey";
                }
            }
        });
    for (auto& thread : threads) thread.join();
    double all = 0, minutes = 0, below = 0, inGrey = 0;
    for (auto& met : mines) {
        std::fprintf(stderr, "%zu critters in %.1f minutes, %.1f of them in the mine\n", met.lit.size(),
                     met.minutes, met.below);
        all += double(met.lit.size()), minutes += met.minutes, below += met.below,
            inGrey += double(met.inGrey);
    }
    std::fprintf(stderr, "%.2f a minute in the mine\n", all / below);
    // Divides by all minutes in the level, while the line printed above divides by those in the
    // mine alone, so this figure can't be the higher one.
    atLeast("critters that come into a player's light", all / minutes, "a minute", 2);
    atMost("critters in grey rock", inGrey, "", 0);
}
