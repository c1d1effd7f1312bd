// Robots play runs in twenty mines. Measures how the runs go, and the time and memory that they cost.
#include "benches/Bench.h"
#include "benches/Newcomer.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/Renderer.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "tests/play/robot/Playing.h"
#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <thread>

namespace {
// Fewer mines give a first idea: MINES=4 ./bench play; for another land: WORLD=world7 ./bench play
const int MINES = std::getenv("MINES") ? std::atoi(std::getenv("MINES")) : 20;
const char* const WORLD = std::getenv("WORLD");

Diary play(uint64_t seed, Robot robot, double minutes, const std::string& kolvId, const std::string& gadgetId,
           const std::string& tarrowId) {
    Silent program(seed);
    Playing playing(program);
    if (WORLD)
        std::erase(GameWorld->unlockedElements, "world1"), GameWorld->unlockedElements.push_back(WORLD);
    if (!kolvId.empty()) playing.startRun("regular-small", 1, tarrowId, kolvId, gadgetId);
    playing.until(minutes * 60, {&robot});
    return robot.diary;
}

double median(std::vector<double> values) {
    std::ranges::sort(values);
    return values.empty() ? 0 : values[values.size() / 2];
}
} // namespace

// Programs share nothing, so each plays on a thread of its own.
static void inAllMines(const std::function<void(size_t mine)>& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back([&] {
            for (size_t mine = next++; mine < size_t(MINES); mine = next++) work(mine);
        });
    for (auto& thread : threads) thread.join();
}
std::vector<Diary> playAll(std::string_view who, const Robot& robot, double minutes = 45,
                           const std::string& kolvId = "", const std::string& gadgetId = "shield",
                           const std::string& tarrowId = "tarrow1") {
    std::vector<Diary> runs(static_cast<size_t>(MINES));
    inAllMines([&](size_t mine) { runs[mine] = play(mine + 1, robot, minutes, kolvId, gadgetId, tarrowId); });
    for (int mine = 0; auto& run : runs)
        std::fprintf(stderr, "%.*s, mine %d: %s\n", int(who.size()), who.data(), ++mine, run.line().c_str());
    return runs;
}

namespace {
// Mean seconds between two upgrades in all runs, from minute `from` to minute `to`. A run may end earlier.
double pauseBetween(const std::vector<Diary>& runs, double from, double to) {
    double time = 0, bought = 0;
    for (auto& run : runs) {
        time += clamp(run.time - from * 60, 0, (to - from) * 60);
        bought += double(std::ranges::count_if(run.purchases, [&](auto& purchase) {
            return purchase.time >= from * 60 && purchase.time < to * 60;
        }));
    }
    return time / std::max(1.0, bought);
}
// The percentage of runs that survived at least `waves` waves.
double survived(const std::vector<Diary>& runs, size_t waves) {
    return 100.0 / MINES * double(std::ranges::count_if(runs, [&](auto& run) {
               return run.healthAfterWave.size() >= waves && run.healthAfterWave[waves - 1] > 0;
           }));
}
} // namespace

// Ore that a player brings home in five minutes without waves, starting 25 rows down.
double homeFromBelow(uint64_t seed, bool byLift) {
    constexpr int ROWS = 25;
    Silent program(seed);
    Playing playing(program);
    playing.startRun("regular-small");
    Robot robot(Robot::Plan::Dig);
    robot.buys = false, robot.usesLift = byLift;
    while (!StageManager->isInLevel()) robot.play(), playing.step();
    int column = Level->map->getTileCoord(Level->getKolv("team1")->globalPosition()).x;
    for (int step = 0, row = 0; step < 2 * ROWS / STEP; ++step) { // the lift grows a row a second
        if (byLift && step == 0) GameWorld->addUpgrade("lift", "team1");
        if (step == 1)
            for (auto id : {"drill1", "drill2", "jetpackspeed1", "jetpackstrength1"})
                GameWorld->addUpgrade(std::string("player1.") + id, "team1");
        Tile* tile = row < ROWS ? Level->map->getTile({column, row}) : nullptr;
        if (tile && Data->isDestructable(tile)) tile->remoteHit({0, 1}, tile->health, "team1"), ++row;
        playing.step();
    }
    Tarrows->first()->teleport(Level->map->getTilePos({column, ROWS - 1}));
    auto home = [] {
        double all = 0;
        for (auto ore : {"iron", "water", "sand"}) all += Data->ofOr("team1.inventory.total", ore, 0).real();
        return all;
    };
    double before = home();
    for (int minute = 0; minute < 5; ++minute) {
        Data->apply("team1.monsters.wavecooldown", 600);
        playing.until(60, {&robot});
    }
    return home() - before;
}

BENCH(lift) {
    std::atomic<double> towed = 0, lifted = 0;
    inAllMines([&](size_t mine) {
        double one = homeFromBelow(mine + 1, false), other = homeFromBelow(mine + 1, true);
        std::fprintf(stderr, "mine %d: %g towed, %g by the lift\n", int(mine) + 1, one, other);
        towed += one, lifted += other;
    });
    atLeast("ore that the lift brings home in five minutes", lifted / towed, "times what is towed", 1.15);
}

BENCH(play) {
    std::vector<double> first, length, untouched;
    auto good = playAll("good player", Robot());
    for (auto& run : good) {
        length.push_back(run.time / 60);
        first.push_back(run.purchases.empty() ? run.time / 60 : run.purchases[0].time / 60);
    }
    double won = double(std::ranges::count(good, "won", &Diary::result));
    atLeast("runs won", 100 * won / MINES, "%", 80);
    atMost("length of a run", median(length), "min", 30);
    atMost("until the first upgrade", median(first), "min", 3);
    atMost("from upgrade to upgrade in the first ten minutes", pauseBetween(good, 0, 10), "s", 90);
    std::map<std::string, double> harm, came;
    for (auto& run : good) {
        for (auto& [kind, damage] : run.harm) harm[kind] += damage;
        for (auto& [kind, weight] : run.came) came[kind] += weight;
    }
    for (auto& [kind, weight] : came)
        if (weight > 0) atMost("health lost to a point of " + kind, harm[kind] / weight, "", 4);
    auto digger = playAll("who goes on digging", Robot(Robot::Plan::Dig), 15);
    atMost("for who goes on digging after them", pauseBetween(digger, 10, 15), "s", 180);

    Robot poor;
    poor.buys = false;
    constexpr double WAVES_OF_SURVIVORS = 20;
    // some robots find the relic early and win without upgrades
    for (auto& run : playAll("without any upgrade", poor))
        untouched.push_back(run.result == "lost" ? double(run.healthAfterWave.size()) : WAVES_OF_SURVIVORS);
    atMost("the wave that fells the Kolv without any", median(untouched), "", 6);

    auto newcomer = playAll("newcomer", Robot(Robot::Plan::Learn), 10);
    std::vector<double> health;
    for (auto& run : newcomer)
        health.push_back(run.healthAfterWave.empty() ? 0 : 100 * run.healthAfterWave[0]);
    atLeast("newcomers that survive the first wave", survived(newcomer, 1), "%", 100);
    atLeast("health that it leaves them", *std::ranges::min_element(health), "%", 50);
    atLeast("newcomers that survive the second", survived(newcomer, 2), "%", 90);
    atMost("newcomers lost within ten minutes",
           100.0 / MINES * double(std::ranges::count(newcomer, "lost", &Diary::result)), "%", 10);
}

// The Kolvs with the sword and with the tesla can be defended as well.
BENCH(kolvs) {
    for (std::string kolvId : {"kolv2", "kolv3", "kolv4"}) {
        auto runs = playAll(kolvId, Robot(), 45, kolvId);
        atLeast("runs won with " + kolvId,
                100.0 * double(std::ranges::count(runs, "won", &Diary::result)) / MINES, "%", 60);
    }
}

// Plays with the Tarrow that goes on foot, with blades and a hook.
BENCH(onfoot) {
    std::vector<double> first; // minutes until the first upgrade
    auto runs = playAll("on foot", Robot(), 45, "kolv1", "shield", "tarrow3");
    for (auto& run : runs) first.push_back((run.purchases.empty() ? run.time : run.purchases[0].time) / 60);
    atLeast("runs won on foot", 100.0 * double(std::ranges::count(runs, "won", &Diary::result)) / MINES, "%",
            60);
    atMost("until the first upgrade", median(first), "min", 3);
}

// Plays each Tarrow on each Kolv that players can choose, a row for each pair. None should be so good or bad
// that players always or never choose it.
BENCH(choices) {
    const char* only = std::getenv("ONLY"); // a Tarrow or a Kolv, to play only its pairs
    for (std::string tarrowId : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"})
        for (std::string kolvId : {"kolv1", "kolv2", "kolv3", "kolv4"}) {
            if (only && tarrowId != only && kolvId != only) continue;
            std::string name = tarrowId + " on " + kolvId;
            auto runs = playAll(name, Robot(), 45, kolvId, "shield", tarrowId);
            auto share = [&](const char* result) {
                return 100.0 * double(std::ranges::count(runs, result, &Diary::result)) / MINES;
            };
            std::vector<double> first, length;
            std::map<std::string, double> harm;
            for (auto& run : runs) {
                first.push_back((run.purchases.empty() ? run.time : run.purchases[0].time) / 60);
                length.push_back(run.time / 60);
                if (run.result == "lost")
                    for (auto& [kind, damage] : run.harm) harm[kind] += damage;
            }
            atLeast(name + ": won", share("won"), "%", 50);
            atMost(name + ": neither won nor lost in 45 minutes", share("running"), "%", 10);
            atMost(name + ": until the first upgrade", median(first), "min", 3);
            std::printf("    %.0f minutes; upgrades in each five:", median(length));
            for (double from = 0; from < median(length); from += 5)
                std::printf(" %.1f", 300 / pauseBetween(runs, from, from + 5));
            auto worst = std::ranges::max_element(harm, {}, [](auto& entry) { return entry.second; });
            std::printf("; lost %.0f %%%s\n", share("lost"),
                        harm.empty() ? "" : (", most to " + worst->first).c_str());
        }
}

// A team must win as often, and progress as quickly, with each main gadget.
BENCH(companions) {
    std::map<std::string, double> tenth; // minutes until the tenth upgrade
    for (std::string gadgetId : {"shield", "repellent", "orchard", "droneyard"}) {
        auto runs = playAll(gadgetId, Robot(), 45, "kolv1", gadgetId);
        std::vector<double> times;
        for (auto& run : runs)
            times.push_back((run.purchases.size() < 10 ? run.time : run.purchases[9].time) / 60);
        tenth[gadgetId] = median(times);
        atLeast("runs won with " + gadgetId,
                100.0 * double(std::ranges::count(runs, "won", &Diary::result)) / MINES, "%", 60);
        atMost("until its tenth upgrade", tenth[gadgetId] / tenth["shield"], "times that with a shield", 1.1);
    }
}

// A player who shoots spheres must win as often as others.
BENCH(shooter) {
    auto runs = playAll("sphere shooter", Robot(), 45, "kolv1", "shield", "tarrow2");
    atLeast("runs won with spheres", 100.0 * double(std::ranges::count(runs, "won", &Diary::result)) / MINES,
            "%", 60);
}

// A player whose goblins carry everything must progress as quickly as others.
BENCH(foreman) {
    std::vector<double> first, tenth; // minutes until the first and the tenth upgrade
    for (auto& run : playAll("foreman", Robot(Robot::Plan::Lead), 30, "kolv1", "shield", "tarrow4")) {
        // finds cost nothing and don't count
        std::erase_if(run.purchases, [](auto& purchase) { return !purchase.isPaid; });
        auto until = [&](size_t count) {
            return (run.purchases.size() < count ? 30 * 60 : run.purchases[count - 1].time) / 60;
        };
        first.push_back(until(1));
        tenth.push_back(until(10));
    }
    atMost("until goblins have brought enough for an upgrade", median(first), "min", 2);
    atMost("from each upgrade to the next, up to the tenth", (median(tenth) - median(first)) / 9, "min", 2);
}

// Health that a wave with two bloaters takes from a player who spares them, or who shoots whatever is
// nearest.
static double lostTo(uint64_t seed, bool spares) {
    Silent program(seed);
    Playing playing(program);
    playing.startRun("regular-small");
    Robot robot;
    robot.spares = spares;
    while (!StageManager->isInLevel()) playing.until(0, {&robot}), playing.step();
    playing.until(5, {&robot});
    for (auto id : {"laserstrength1", "lasermove1", "laserstrength2"}) GameWorld->addUpgrade(id, "team1");
    auto director = Monsters::of("team1");
    GameWorld->runStarted = true;
    Data->apply("team1.monsters.wavecooldown", 0.01);
    while (!Data->flag("team1.monsters.wavepresent")) playing.until(0, {&robot}), playing.step();
    director->spawnPlan = {{1, "bloater", "left"}, {4, "walker", "right"}, {8, "bloater", "right"}};
    for (double time = 10; time < 40; time += 5) {
        auto side = int(time) % 2 ? "left" : "right";
        director->spawnPlan.push_back({time, "walker", side});
        director->spawnPlan.push_back({time + 2, time < 25 ? "mucker" : "flyer", side});
    }
    playing.until(100, {&robot});
    double lost = 0;
    for (auto& [source, damage] : GameWorld->trackedDamageReceivedByTeamId["team1"]) lost += damage;
    return lost;
}
BENCH(bloaters) {
    double spared = 0, shot = 0;
    for (uint64_t seed = 1; seed <= 6; ++seed) spared += lostTo(seed, true), shot += lostTo(seed, false);
    std::fprintf(stderr, "health lost in six waves: %.0f and %.0f\n", spared, shot);
    atMost("health lost by who spares bloaters, of that of who doesn't", 100 * spared / shot, "%", 50);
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
    Crowd() : Silent(1, true), Playing(static_cast<Program&>(*this)) {
        startRun("regular-medium", 4);
        while (!StageManager->isInLevel()) play();
        Data->apply("team1.monsters.cycle", 9);
        Data->apply("team1.inventory.totaliron", 60);
        while (!Data->flag("team1.monsters.wavepresent")) play();
        for (int frame = 0; frame < 15 * 60; ++frame) play(); // until the monsters have arrived
    }
    void play(bool isDrawn = false) {
        room<Renderer>().onlyOnce = !isDrawn;
        until(0, {&first, &second, &third, &fourth});
        Playing::step();
    }

    Robot first{Robot::Plan::Win, 0, "player1"}, second{Robot::Plan::Win, 1, "player2"},
        third{Robot::Plan::Win, 2, "player3"}, fourth{Robot::Plan::Win, 3, "player4"};
};

BENCH(crowd) {
    std::vector<double> steps, pictures;
    Crowd crowd;
    for (int frame = 0; frame < 10 * 60; ++frame) {
        bool isDrawn = frame % 20 == 0;
        double time = milliseconds([&] { crowd.play(isDrawn); }, 1);
        if (isDrawn)
            pictures.push_back(crowd.room<Renderer>().figures().preparing);
        else
            steps.push_back(time);
    }
    double step = median(steps), picture = median(pictures);
    atMost("tenth wave, four players: a step", step, "ms", 3);
    atMost("with its picture, the card's work aside", step + picture, "ms", 4);
    atMost("memory then", megabytes(), "MB", 450);
}

// One player in the third minute of a run. The memory includes that of the software renderer.
BENCH(alone) {
    Silent program(1, true);
    Playing playing(program);
    playing.startRun("regular-medium");
    Robot robot;
    auto& renderer = program.room<Renderer>();
    renderer.onlyOnce = true;
    playing.until(2 * 60, {&robot});
    int mostDrawCalls = 0;
    for (int second = 0; second < 60; ++second) {
        renderer.onlyOnce = true;
        playing.until(1, {&robot});
        renderer.onlyOnce = false;
        program.frame(STEP);
        mostDrawCalls = std::max(mostDrawCalls, renderer.figures().drawCalls);
    }
    std::this_thread::sleep_for(std::chrono::seconds(3)); // a thread still loads sounds
    atMost("the draw calls of a picture for one player", mostDrawCalls, "", 35);
    atMost("memory of a run of one player", megabytes(), "MB", 280);
}

// The cost of a run after half an hour, compared with that after five minutes.
BENCH(halfhour) {
    Silent program(1);
    Playing playing(program);
    playing.startRun("regular-medium");
    Robot robot;
    // A minute of the robot's work counts, as a robot that stands still costs next to nothing.
    auto stepInPeace = [&] {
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
