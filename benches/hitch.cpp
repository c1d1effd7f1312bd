// How long the picture halts on the way from the title through the hall and the landing into a level, and on
// into the next run. Only the main thread's own work counts, so that other work on the machine doesn't.
#include "benches/Bench.h"
#include "benches/Newcomer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "game/LevelStartData.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "tests/play/robot/Playing.h"
#include <ctime>
#include <map>

namespace {
struct Trip : Silent, Playing {
    std::map<std::string, double> longest; // longest frame in milliseconds, by stage

    Trip() : Silent(1, true), Playing(static_cast<Program&>(*this)) { room<Window>().setSize({160, 90}); }

    static double processorTime() { // of this thread, in milliseconds
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }
    void step() {
        // The first frames of each stage are all drawn, later ones rarely.
        constexpr int DRAWN_AT_FIRST = 60, FRAMES_BETWEEN_PICTURES = 30;
        std::string stage =
            StageManager->currentStage ? StageManager->currentStage->name() : "the change of stages";
        inStage = stage == lastStage ? inStage + 1 : 0;
        lastStage = stage;
        room<Renderer>().onlyOnce = inStage > DRAWN_AT_FIRST && inStage % FRAMES_BETWEEN_PICTURES;
        double before = processorTime();
        frame(STEP);
        longest[stage] = std::max(longest[stage], processorTime() - before);
    }
    void playUntil(Robot* robot, const std::function<bool()>& isThere) {
        while (!isThere() || StageManager->isSwitchingStage()) {
            if (robot) robot->play();
            step();
        }
    }
    void playLevel() {
        Robot robot;
        playUntil(&robot, [] { return StageManager->isInLevel(); });
        for (int i = 0; i < 20 * 60; ++i) robot.play(), step();
    }

private:
    std::string lastStage;
    int inStage = 0; // frames since the stage began
};
} // namespace

BENCH(hitch) {
    Trip trip;
    Robot robot;
    trip.playUntil(&robot, [] { return StageManager->isInTitle(); });
    trip.longest.clear();
    trip.playLevel();
    StageManager->startStage("stages/loadout/multiplayerloadout");
    trip.playUntil(nullptr, [] { return StageManager->isInLoadout(); });
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-huge");
    start->loadout->loadTarrows();
    StageManager->startStage("stages/landing/landing", start);
    trip.playLevel();
    double longest = 0;
    for (auto& [stage, took] : trip.longest) {
        std::fprintf(stderr, "the longest frame of %s: %.0f ms\n", stage.c_str(), took);
        longest = std::max(longest, took);
    }
    atMost("the longest frame from the hall into the second run", longest, "ms", 50);
}
