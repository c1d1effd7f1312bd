// How long a level takes to stand: step by step, and how long the picture halts for it on the way in.
#include "benches/Bench.h"
#include "engine/input/InputEvent.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "stages/level/LevelStartData.h"
#include "stages/manager/StageManager.h"
#include "systems/logger/Profiling.h"
#include "systems/network/Lobby.h"
#include <cstdlib>
#include <thread>

// From the fall of the Kolv until the players have had the level for a while.
BENCH(level) {
    for (std::string size : {"medium", "huge"}) {
        Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
        program.log.listen([](Log::Level, std::string_view) {}, true);
        makeServices(program);
        GameWorld->init();
        Lobby->simple_add(ANY_DEVICE);
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        start->loadout->loadTarrows();
        start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-" + size);
        StageManager->startStage("stages/landing/landing", start);

        double longest = 0;
        bool fell = false;
        for (int frames = 0, inLevel = 0; inLevel < 300; ++frames) {
            if (frames > 20'000) std::abort();
            double took = milliseconds([&] { program.frame(STEP); }, 1);
            if (fell) longest = std::max(longest, took);
            fell = fell || StageManager->isInLanding();
            inLevel += StageManager->isInLevel() && !StageManager->isSwitchingStage();
            if (!inLevel) std::this_thread::sleep_for(std::chrono::milliseconds(1)); // threads make the mine
        }
        for (auto step : {"worlds", "mine", "Kolvs", "Tarrows", "rules", "views", "caves", "gadgets", "first sight"})
            atMost("level, " + size + " mine: " + step, double(Profiling->getOrCreate(step).elapsed) / 1000, "ms", 50);
        atMost("level, " + size + " mine: the longest frame", longest, "ms", 50);
    }
}
