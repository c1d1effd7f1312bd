// What the land's own life costs: a storm over four views, and small life in the mine. The card's work is left out.
#include "benches/Bench.h"
#include "content/critters/Critter.h"
#include "content/critters/Critters.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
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
#include <cstdlib>
#include <thread>

namespace {
struct Four : Program { // players at one screen, in a mine of their own
    Four() : Program({.files = Files::besideProgram("kolv-benches"), .seed = 1}) {
        log.listen([](Log::Level, std::string_view) {}, true);
        makeServices(*this);
        GameWorld->init();
        Network->multiplayer_mode = OFFLINE_SPLITSCREEN;
        for (int device = 0; device < 4; ++device) Lobby->simple_add(device);
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        start->loadout->loadTarrows();
        start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-small");
        StageManager->startStage("stages/landing/landing", start);
        for (int frames = 0, inLevel = 0; inLevel < 300; ++frames) {
            if (frames > 20'000) std::abort();
            frame(STEP);
            inLevel += StageManager->isInLevel() && !StageManager->isSwitchingStage();
            if (!inLevel) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Data->apply("world.initialweatherchangeseconds", 1e6);
    }
    double oneFrame() {
        return ::milliseconds([this] { for (int i = 0; i < 30; ++i) frame(STEP); }, 20) / 30;
    }
};
} // namespace

BENCH(life) {
    Four four;
    double calm = four.oneFrame();
    Worldd::of("team1")->weather()->update_weather(WeatherSystem::THUNDERSTORM, 1);
    for (int i = 0; i < 700; ++i) four.frame(STEP);
    atMost("a thunderstorm in four views adds to a frame", four.oneFrame() - calm, "ms", 0.2);
    Worldd::of("team1")->weather()->update_weather(WeatherSystem::CLEAR, 1);
    for (int i = 0; i < 700; ++i) four.frame(STEP);

    Map* map = Level->map;
    auto critters = map->child<Critters>();
    calm = four.oneFrame();
    Level->drops->network_spawn({.type = "iron", .position = map->getTilePos({0, 0})});
    for (int i = 0; i < 20; ++i) four.frame(STEP);
    int uid = 0, ore = Level->drops->drops.begin()->first;
    for (auto [kind, cap] : {std::pair("Shroomer", 4), {"Roach", 20}, {"CaveCritterEyes", 8}, {"Rat", 2}, {"Worm", 3}})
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
    auto look = [&] { for (int i = 0; i < 50; ++i) critters->physicsStep(1); };
    atMost("a search for places with four players", ::milliseconds(look) / 50, "ms", 0.1);
}
