// What a run is like, played by robots in twenty mines, and what its heaviest moment costs.
#include "benches/Bench.h"
#include "engine/render/Renderer.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "tests/play/robot/Playing.h"
#include <atomic>
#include <fstream>
#include <thread>

namespace {
constexpr int MINES = 20;

struct Silent : Program {
    explicit Silent(uint64_t seed, bool window = false)
        : Program({.files = Files::besideProgram("kolv-benches"), .window = window, .seed = seed}) {
        log.listen([](Log::Level, std::string_view) {}, true);
    }
};

Diary play(uint64_t seed, bool buys) {
    Silent program(seed);
    Playing playing(program);
    Robot robot;
    robot.buys = buys;
    playing.until(45 * 60, {&robot});
    return robot.diary;
}

double median(std::vector<double> values) {
    std::ranges::sort(values);
    return values.empty() ? 0 : values[values.size() / 2];
}

double megabytes() { // that the program holds
    std::ifstream file("/proc/self/status");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}
} // namespace

// Programs share nothing, so each plays on a thread of its own.
std::vector<Diary> playAll(bool buys) {
    std::vector<Diary> runs(MINES);
    std::atomic<int> next = 0;
    auto work = [&] {
        for (int mine = next++; mine < MINES; mine = next++)
            runs[size_t(mine)] = play(uint64_t(mine) + 1, buys);
    };
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(work);
    for (auto& thread : threads) thread.join();
    return runs;
}

BENCH(play) {
    std::vector<double> first, pauses, length, health, lastWave;
    int won = 0;
    int mine = 0;
    for (auto& run : playAll(true)) {
        std::fprintf(stderr, "mine %d: %s\n", ++mine, run.line().c_str());
        won += run.result == "won";
        length.push_back(run.time / 60);
        auto early = std::ranges::count_if(run.purchases, [](auto& purchase) { return purchase.time < 600; });
        first.push_back(run.purchases.empty() ? run.time / 60 : run.purchases[0].time / 60);
        pauses.push_back(std::min(run.time, 600.0) / 60 / std::max<double>(1, double(early)));
    }
    for (auto& run : playAll(false)) {
        health.push_back(run.healthAfterWave.empty() ? 0 : 100 * run.healthAfterWave[0]);
        if (run.result != "won")
            lastWave.push_back(double(run.healthAfterWave.size() + 1)); // who finds the relic soon needs none
    }
    atLeast("runs won in 20 mines", won, "runs", 16);
    atMost("length of a run", median(length), "min", 30);
    atMost("until the first upgrade", median(first), "min", 3);
    atMost("from upgrade to upgrade in the first ten minutes", median(pauses), "min", 2);
    atLeast("health after a first wave without any", *std::ranges::min_element(health), "%", 50);
    atMost("wave that is lost without any", median(lastWave), "th", 6);
}

BENCH(start) {
    Silent program(1);
    double time = milliseconds(
        [&] {
            Playing playing(program);
            while (!StageManager->isInTitle()) program.frame(STEP);
        },
        1);
    atMost("from the start to the title", time, "ms", 1500);
}

// Four players on one machine in a wave as heavy as their tenth.
struct Crowd : Silent, Playing {
    explicit Crowd(bool window) : Silent(1, window), Playing(static_cast<Program&>(*this)) {
        startRun("regular-medium", 4);
        while (!StageManager->isInLevel()) play();
        Data->apply("team1.monsters.cycle", 9);
        Data->apply("team1.inventory.totaliron", 60);
        while (!Data->flag("team1.monsters.wavepresent")) play();
        for (int frame = 0; frame < 15 * 60; ++frame) play(); // they are on their way
    }
    void play() { until(0, {&first, &second, &third, &fourth}), Playing::step(); }

    Robot first{Robot::Plan::Win, 0, "player1"}, second{Robot::Plan::Win, 1, "player2"},
        third{Robot::Plan::Win, 2, "player3"}, fourth{Robot::Plan::Win, 3, "player4"};
};

BENCH(crowd) {
    constexpr int FRAMES = 10 * 60;
    std::vector<double> steps, pictures;
    {
        Crowd crowd(false);
        while (steps.size() < FRAMES) {
            crowd.until(0, {&crowd.first, &crowd.second, &crowd.third, &crowd.fourth});
            steps.push_back(milliseconds([&] { crowd.frame(STEP); }, 1));
        }
    }
    Crowd crowd(true);
    while (pictures.size() < FRAMES) {
        crowd.play();
        pictures.push_back(crowd.room<Renderer>().figures().preparing);
    }
    double step = median(steps), picture = median(pictures);
    atMost("tenth wave, four players: a step", step, "ms", 3);
    atMost("with its picture, the card's work aside", step + picture, "ms", 4);
    atMost("memory then", megabytes(), "MB", 400);
}

// What half an hour costs beyond the open mine.
BENCH(halfhour) {
    Silent program(1);
    Playing playing(program);
    playing.startRun("regular-medium");
    Robot robot;
    auto stepInPeace = [&] { // over a minute of its work, as one that stands still costs next to nothing
        std::vector<double> steps;
        while (steps.size() < 60 * 60) {
            playing.until(0, {&robot});
            double step = milliseconds([&] { program.frame(STEP); }, 1);
            if (!Data->flag("team1.monsters.wavepresent")) steps.push_back(step);
        }
        return median(steps);
    };
    playing.until(5 * 60, {&robot});
    double early = stepInPeace(), held = megabytes();
    playing.until(20 * 60, {&robot});
    atMost("a step after half an hour", stepInPeace() / early, "times", 2);
    atMost("memory that it took", megabytes() - held, "MB", 20);
}
