// How long a level takes to build, step by step, how long the picture halts for it, and how much memory it
// leaves behind.
#include "benches/Bench.h"
#include "engine/input/InputEvent.h"
#include "game/GameWorld.h"
#include "game/LevelStartData.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "systems/logger/Profiling.h"
#include "systems/network/Lobby.h"
#include <cstdlib>
#include <malloc.h>
#include <thread>

namespace {
std::shared_ptr<LevelStartData> runIn(const std::string& size) {
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    start->loadout->loadTarrows();
    start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-" + size);
    return start;
}

struct Player : Program {
    // Gives the program no seed, as with one it would wait for the threads that make the mine.
    Player() : Program({.files = Files::besideProgram("kolv-benches")}) {
        log.listen([](Log::Level, std::string_view) {}, true);
        makeServices(*this);
        GameWorld->init();
    }
    // The longest frame in milliseconds, from the fall of the Kolv until the level has run for a while.
    double play(const std::string& size) {
        Lobby->simpleAdd(ANY_DEVICE); // needed for each run, as the title removes all players
        StageManager->startStage("stages/landing/landing", runIn(size));
        double longest = 0;
        bool fell = false;
        for (int frames = 0, inLevel = 0; inLevel < 300; ++frames) {
            if (frames > 20'000) std::abort();
            double took = ::milliseconds([&] { frame(STEP); }, 1);
            if (fell) longest = std::max(longest, took);
            fell = fell || StageManager->isInLanding();
            inLevel += StageManager->isInLevel() && !StageManager->isSwitchingStage();
            if (!inLevel) std::this_thread::sleep_for(std::chrono::milliseconds(1)); // threads make the mine
        }
        return longest;
    }
    void leave() {
        StageManager->startStage("stages/title/title");
        for (int i = 0; i < 200; ++i) frame(STEP);
    }
};
} // namespace

BENCH(level) {
    for (std::string size : {"medium", "huge"}) {
        Player player;
        double longest = player.play(size);
        for (auto step :
             {"worlds", "mine", "Kolvs", "Tarrows", "rules", "views", "caves", "gadgets", "first sight"})
            atMost("level, " + size + " mine: " + step, double(Profiling->getOrCreate(step).elapsed) / 1000,
                   "ms", 50);
        atMost("level, " + size + " mine: the longest frame", longest, "ms", 50);
    }

    Player player;
    size_t before = 0;
    for (int run = 0; run < 20; ++run) {
        player.play("small");
        player.leave();
        if (run == 1) before = mallinfo2().uordblks; // by now everything is loaded that stays for good
    }
    atMost("what 18 more runs leave behind", (double(mallinfo2().uordblks) - double(before)) / 18'000,
           "KB each", 5);
}
