// Plays whole runs to the relic in all lands and mine sizes. Measures how many are won, how long nothing new
// comes, and how much harm each monster does.
#include "benches/Climb.h"
#include "benches/Bench.h"
#include "content/caves/Cave.h"
#include "content/map/chamber/Chamber.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include <functional>
#include <map>

namespace {
// Each round plays all runs once more, in other mines. Two take about half an hour on three cores. With more,
// luck decides less: ROUNDS=4 ./bench climb
const int ROUNDS = std::getenv("ROUNDS") ? std::atoi(std::getenv("ROUNDS")) : 2;

constexpr int VERY_EASY = -2, EASY = -1, MEDIUM = 0, HARD = 2; // difficulties
const Ids LANDS{"world1", "world2", "world3",
                "world4", "world5", "world7"}; // in the order in which players unlock them
const std::string SMALL_MINE = "regular-small", MEDIUM_MINE = "regular-medium", LARGE_MINE = "regular-large",
                  HUGE_MINE = "regular-huge";
const Ids MINES{SMALL_MINE, MEDIUM_MINE, LARGE_MINE, HUGE_MINE};

struct Trip {
    RunSetup setup;
    Robot::Plan plan = Robot::Plan::Win;
    double reactionSeconds = HUMAN_REACTION_SECONDS, mostMinutes = 90;
    bool buys = true;
    // Results, filled in by `play`.
    Diary diary;
    double longestWait = 0; // minutes without an upgrade, a find or a cave, up to the final battle
};
using Trips = std::vector<Trip>;
using Question = std::function<bool(const Trip&)>;

// How many upgrades a player buys before the relic becomes more important.
size_t upgradesBeforeRelic(const std::string& mine) {
    return mine == SMALL_MINE ? 7 : mine == MEDIUM_MINE ? 12 : mine == LARGE_MINE ? 16 : 20;
}
// Players choose a reward after each land that they win. Most take these two upgrades of the shield first.
void unlockOnTheWayTo(const std::string& land) {
    auto won = std::ranges::find(LANDS, land) - LANDS.begin();
    if (won > 0) GameWorld->unlockElement("shield-battle2");
    if (won > 1) GameWorld->unlockElement("shield-battle3");
}
// Counts what a player has bought, found and opened.
size_t newsSoFar(const Diary& diary) {
    size_t news = diary.purchases.size();
    tree().each<Chamber>("chamber", [&](Chamber& chamber) {
        news += chamber.isRevealed() + (chamber.currentState == Chamber::EMPTY);
    });
    tree().each<Cave>("cave", [&](Cave& cave) { news += cave.isRevealed(); });
    return news;
}

void play(Trip& trip, uint64_t seed) {
    ClimbingRun run(seed);
    run.begin(trip.setup, trip.plan);
    unlockOnTheWayTo(trip.setup.worldId);
    for (Robot& robot : run.robots) {
        robot.reactionSeconds = trip.reactionSeconds;
        robot.upgradesBeforeRelic = upgradesBeforeRelic(trip.setup.mine);
        robot.searchSeconds = 190; // in huge mines a search takes long
        robot.buys = trip.buys;
    }
    const Diary& diary = run.robots[0].diary;
    size_t news = 0;
    double lastNews = 0, before = -1;
    while (!GameWorld->gameover && GameWorld->runTime < trip.mostMinutes * 60 &&
           GameWorld->runTime > before) {
        before = GameWorld->runTime;
        run.play(1);
        size_t now = newsSoFar(diary);
        bool isFinalBattle = Data->real("team1.inventory.relic") > 0;
        if (now > news || isFinalBattle) news = now, lastNews = GameWorld->runTime;
        trip.longestWait = std::max(trip.longestWait, (GameWorld->runTime - lastNews) / 60);
    }
    trip.diary = diary;
}
Trips played(const Trips& trips) {
    Trips all;
    for (int round = 0; round < ROUNDS; ++round) all.insert(all.end(), trips.begin(), trips.end());
    inThreads(all.size(), [&](size_t i) { play(all[i], i + 1); });
    for (auto& trip : all)
        std::fprintf(stderr, "%s, %s, difficulty %d, %d players: %s\n", trip.setup.worldId.c_str(),
                     trip.setup.mine.c_str(), trip.setup.difficulty, trip.setup.players,
                     split(trip.diary.line(), "\n")[0].c_str());
    return all;
}
// Prints how many of the runs that `fits` accepts were won, in percent.
void won(const std::string& name, const Trips& trips, double goal, const Question& fits) {
    int all = 0, found = 0;
    for (auto& trip : trips)
        if (fits(trip)) ++all, found += trip.diary.result == "won";
    atLeast(name + ", " + std::to_string(all) + " runs", 100.0 * found / std::max(1, all), "%", goal);
}

// ---- the figures ----

// Plays each land in each size of mine, so that the same runs tell about both.
Trips measureMedium(int players, double goal) {
    Trips trips;
    for (auto& land : LANDS)
        for (auto& mine : MINES) trips.push_back({{.mine = mine, .players = players, .worldId = land}});
    trips = played(trips);
    std::string team = players > 1 ? std::to_string(players) + " players" : "alone";
    for (auto& land : LANDS)
        won(team + ": won in " + land, trips, goal, [&](auto& trip) { return trip.setup.worldId == land; });
    for (auto& mine : MINES)
        won(team + ": won in " + mine, trips, goal, [&](auto& trip) { return trip.setup.mine == mine; });
    return trips;
}
Trips measureHard() {
    constexpr size_t RUNS = 6; // in each land
    Trips trips;
    for (auto& land : LANDS)
        trips.insert(trips.end(), RUNS, {{.mine = MEDIUM_MINE, .worldId = land, .difficulty = HARD}});
    trips = played(trips);
    for (auto& land : LANDS)
        won("hard: won in " + land, trips, 33, [&](auto& trip) { return trip.setup.worldId == land; });
    Trip huge{{.mine = HUGE_MINE, .worldId = LANDS[0], .difficulty = HARD}, Robot::Plan::Win, 0, 120};
    won("hard, perfect aim: won in huge mines", played(Trips(3, huge)), 33, [](auto&) { return true; });
    return trips;
}
void measureNeed() {
    constexpr size_t RUNS = 10; // at each difficulty; a gadget is found in about a third, which don't count
    Trips trips;
    for (int difficulty : {VERY_EASY, EASY, MEDIUM, HARD}) {
        Trip poor{{.mine = MEDIUM_MINE, .worldId = LANDS[0], .difficulty = difficulty}, Robot::Plan::Dig};
        poor.buys = false;
        trips.insert(trips.end(), RUNS, poor);
    }
    size_t nights = 0;
    for (auto& trip : played(trips))
        // skips runs in which a gadget was found, as it counts as an upgrade
        if (trip.diary.purchases.empty()) nights = std::max(nights, trip.diary.healthAfterWave.size() + 1);
    atMost("the night that fells a Kolv without upgrades", double(nights), "", 7);
}
void measurePace(const Trips& trips) {
    Trip newcomer{{.mine = SMALL_MINE, .worldId = LANDS[0]}};
    newcomer.mostMinutes = 5;
    auto hasFive = [](auto& trip) { return trip.diary.purchases.size() >= 5; };
    const Trips newcomers = played(Trips(20, newcomer));
    atLeast("small mines: five upgrades in five minutes",
            100.0 * double(std::ranges::count_if(newcomers, hasFive)) / double(newcomers.size()), "%", 90);
    double longest = 0;
    for (auto& trip : trips)
        if (trip.setup.mine == HUGE_MINE) longest = std::max(longest, trip.longestWait);
    atMost("huge mines: no upgrade, find or cave", longest, "min", 7);
}
// The harm that each kind of monster does: the health that the Kolv loses to it, divided by the weight of the
// monsters of this kind that came, and compared with the median of all kinds. WaveGenerator.h tells what a
// monster's weight is. Slow monsters reach the Kolv only in hard runs, so the runs of all teams and
// difficulties count together.
void measureMonsters(const Trips& trips) {
    constexpr double ENOUGH_WEIGHT = 300; // of all monsters of a kind
    constexpr int ENOUGH_RUNS = 8;        // with fewer runs a figure is mostly chance
    std::map<std::string, double> harm, came;
    std::map<std::string, int> runs;
    for (auto& trip : trips) {
        for (auto& [kind, damage] : trip.diary.harm) harm[kind] += damage;
        for (auto& [kind, weight] : trip.diary.came) came[kind] += weight, ++runs[kind];
    }
    came.erase("bloater"); // only does harm if it is shot, so the robot spares it
    std::erase_if(
        came, [&](auto& entry) { return entry.second < ENOUGH_WEIGHT || runs[entry.first] < ENOUGH_RUNS; });
    std::vector<double> all;
    for (auto& [kind, weight] : came) all.push_back(harm[kind] / weight);
    std::ranges::sort(all);
    double usual = all.empty() ? 1 : all[all.size() / 2];
    for (auto& [kind, weight] : came) {
        double share = harm[kind] / weight / usual;
        std::string name = kind + ": harm for its weight, " + std::to_string(runs[kind]) + " runs";
        share < 1 ? atLeast(name, share, "of the median", 0.33) : atMost(name, share, "of the median", 3);
    }
}
} // namespace

BENCH(climb) {
    Trips alone = measureMedium(1, 75), all = alone;
    for (const Trips& trips : {measureMedium(2, 75), measureMedium(4, 50), measureHard()})
        all.insert(all.end(), trips.begin(), trips.end());
    measureNeed();
    measurePace(alone);
    measureMonsters(all);
}
