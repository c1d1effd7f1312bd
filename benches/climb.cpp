// Plays whole runs to the relic in all lands, mine sizes and difficulties. Measures how many are won, how
// long nothing new comes, and how much harm each monster does.
#include "benches/Climb.h"
#include "benches/Bench.h"
#include "content/caves/Cave.h"
#include "content/map/chamber/Chamber.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include <functional>
#include <map>

namespace {
// One round takes some minutes, but depends much on luck. For more rounds: ROUNDS=5 ./bench climb
const int ROUNDS = std::getenv("ROUNDS") ? std::atoi(std::getenv("ROUNDS")) : 1;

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
    double longestWait = 0; // minutes without an upgrade, a find or a cave
};
using Trips = std::vector<Trip>;
using Question = std::function<bool(const Trip&)>;

// How many upgrades a player buys before the relic becomes more important.
size_t upgradesBeforeRelic(const std::string& mine) {
    return mine == SMALL_MINE ? 7 : mine == MEDIUM_MINE ? 12 : mine == LARGE_MINE ? 16 : 20;
}
// Each land won before has unlocked an upgrade. Most players choose those that make the shield stronger.
void unlockOnTheWayTo(const std::string& land) {
    auto won = std::ranges::find(LANDS, land) - LANDS.begin();
    if (won > 0) GameWorld->unlockElement("shield-battle2");
    if (won > 1) GameWorld->unlockElement("shield-battle3");
}
size_t newsSoFar(const Diary& diary) {
    size_t news = diary.purchases.size();
    tree().each<Chamber>("chamber", [&](Chamber& chamber) { news += chamber.isRevealed(); });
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
        robot.buys = trip.buys;
    }
    const Diary& diary = run.robots[0].diary;
    size_t news = 0;
    double lastNews = 0, before = -1;
    while (!GameWorld->gameover && GameWorld->runTime < trip.mostMinutes * 60 &&
           GameWorld->runTime > before) {
        before = GameWorld->runTime;
        run.play(1);
        if (size_t now = newsSoFar(diary); now > news) news = now, lastNews = GameWorld->runTime;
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
double percent(const Trips& trips, const Question& counts, const Question& fits = {}) {
    double all = 0, found = 0;
    for (auto& trip : trips)
        if (!fits || fits(trip)) ++all, found += counts(trip);
    return 100 * found / std::max(1.0, all);
}
bool isWon(const Trip& trip) { return trip.diary.result == "won"; }

// ---- the figures ----

// Plays each land with several sizes of mines, so that the same runs tell about both. Teams play only half of
// the pairs, as they take longer to compute.
Trips measureMedium(int players, double goal) {
    Trips trips;
    for (size_t land = 0; land < LANDS.size(); ++land)
        for (size_t mine = 0; mine < MINES.size(); ++mine)
            if (players == 1 || (land + mine) % 2 == 0)
                trips.push_back({{.mine = MINES[mine], .players = players, .worldId = LANDS[land]}});
    trips = played(trips);
    std::string team = players > 1 ? std::to_string(players) + " players" : "alone";
    for (auto& land : LANDS)
        atLeast(team + ", medium: won in " + land,
                percent(trips, isWon, [&](auto& trip) { return trip.setup.worldId == land; }), "%", goal);
    for (auto& mine : MINES)
        atLeast(team + ", medium: won in " + mine,
                percent(trips, isWon, [&](auto& trip) { return trip.setup.mine == mine; }), "%", goal);
    return trips;
}
void measureHard() {
    Trips trips;
    for (auto& land : LANDS)
        trips.insert(trips.end(), 3, {{.mine = MEDIUM_MINE, .worldId = land, .difficulty = HARD}});
    trips = played(trips);
    for (auto& land : LANDS)
        atLeast("hard: won in " + land,
                percent(trips, isWon, [&](auto& trip) { return trip.setup.worldId == land; }), "%", 33);
    Trip huge{{.mine = HUGE_MINE, .worldId = LANDS[0], .difficulty = HARD}, Robot::Plan::Win, 0, 120};
    atLeast("hard: won in huge mines with perfect aim", percent(played(Trips(3, huge)), isWon), "%", 33);
}
void measureNeed() {
    Trips trips;
    for (int difficulty : {VERY_EASY, EASY, MEDIUM, HARD}) {
        Trip poor{{.mine = MEDIUM_MINE, .worldId = LANDS[0], .difficulty = difficulty}, Robot::Plan::Dig};
        poor.buys = false;
        trips.insert(trips.end(), 3, poor);
    }
    size_t nights = 0;
    for (auto& trip : played(trips))
        if (trip.diary.purchases.empty()) // skips runs with a find, which is an upgrade too
            nights = std::max(nights, trip.diary.healthAfterWave.size() + 1);
    atMost("the night that fells a Kolv without upgrades", double(nights), "", 7);
}
void measurePace(const Trips& trips) {
    Trip newcomer{{.mine = SMALL_MINE, .worldId = LANDS[0]}};
    newcomer.mostMinutes = 5;
    auto hasFive = [](auto& trip) { return trip.diary.purchases.size() >= 5; };
    atLeast("small mines: five upgrades in five minutes", percent(played(Trips(10, newcomer)), hasFive), "%",
            90);
    double longest = 0;
    for (auto& trip : trips)
        if (trip.setup.mine == HUGE_MINE) longest = std::max(longest, trip.longestWait);
    atMost("huge mines: no upgrade, find or cave", longest, "min", 7);
}
void measureMonsters(const Trips& trips) {
    constexpr double ENOUGH_WEIGHT = 100; // weight of fallen monsters; less tells nothing about their kind
    std::map<std::string, double> harm, fallen;
    for (auto& trip : trips) {
        for (auto& [kind, damage] : trip.diary.harm) harm[kind] += damage;
        for (auto& [kind, weight] : trip.diary.fallen) fallen[kind] += weight;
    }
    fallen.erase("bloater"); // only does harm if it is shot, so the robot spares it
    std::erase_if(fallen, [](auto& entry) { return entry.second < ENOUGH_WEIGHT; });
    std::vector<double> all;
    for (auto& [kind, weight] : fallen) all.push_back(harm[kind] / weight);
    std::ranges::sort(all);
    double usual = all.empty() ? 1 : all[all.size() / 2];
    for (auto& [kind, weight] : fallen) {
        double share = harm[kind] / weight / usual;
        share < 1 ? atLeast(kind + ": harm for its weight", share, "of the median", 0.33)
                  : atMost(kind + ": harm for its weight", share, "of the median", 3);
    }
}
} // namespace

BENCH(climb) {
    Trips alone = measureMedium(1, 75);
    measureMedium(2, 75);
    measureMedium(4, 50);
    measureHard();
    measureNeed();
    measurePace(alone);
    measureMonsters(alone);
    measureArms();
}
