// Whole runs played by robots, each run in a program of its own, for the benches of the game's balance.
//   ClimbingRun run(seed);
//   run.begin({.mine = "regular-medium", .worldId = "world2", .difficulty = 2});
//   run.play(90 * 60);                                 // seconds, or until the run is decided
//   run.robots[0].diary.result                         // "won", "lost" or "running"
#pragma once
#include "benches/Newcomer.h"
#include "tests/play/robot/Playing.h"
#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <deque>
#include <thread>

constexpr double HUMAN_REACTION_SECONDS = 0.35;

struct ClimbingRun : Silent, Playing {
    explicit ClimbingRun(uint64_t seed) : Silent(seed), Playing(static_cast<Program&>(*this)) {}
    void begin(const RunSetup& setup, Robot::Plan plan = Robot::Plan::Win) {
        startRun(setup);
        for (int device = 0; device < setup.players; ++device) {
            robots.emplace_back(plan, device, "player" + std::to_string(device + 1));
            robots.back().reactionSeconds = HUMAN_REACTION_SECONDS;
        }
    }
    void play(double seconds) {
        std::vector<Robot*> all;
        for (Robot& robot : robots) all.push_back(&robot);
        until(seconds, all);
    }
    std::deque<Robot> robots; // one for each player
};

// Calls `work` with each number below `count`: on as many threads as JOBS says, else on one for each core.
inline void inThreads(size_t count, const auto& work) {
    const char* jobs = std::getenv("JOBS");
    size_t most = jobs ? size_t(std::atoi(jobs)) : std::thread::hardware_concurrency();
    std::atomic<size_t> next = 0;
    std::vector<std::thread> threads;
    while (threads.size() < std::max<size_t>(1, most))
        threads.emplace_back([&] {
            for (size_t i = next++; i < count; i = next++) work(i);
        });
    for (auto& thread : threads) thread.join();
}
