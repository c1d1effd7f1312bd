// Random play from the title on: alone, at one screen, and on four machines over a bad line. Whatever the
// players press, the log has no complaint, keys lead back to the title, machines agree, and nothing is left
// behind.
//   ./check roam                  // some seconds of each
//   ROAM=7200 ./check roam        // two hours, side by side
//   EVENING=17 ./check roam       // one evening again; 17 % 3 says how it is played
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "tests/Facts.h"
#include "tests/Left.h"
#include "tests/io/temporary.h"
#include "tests/roam/Roamer.h"
#include <atomic>
#include <chrono>
#include <filesystem>
#include <iostream>

namespace {
enum Setting { ALONE, ONE_SCREEN, FAR_APART, SETTINGS };
constexpr size_t MACHINES = 4;

class Evening {
public:
    explicit Evening(uint64_t number)
        : number(number), dice(number),
          road(std::make_shared<Road>(Weather{.delay = 0.1, .loss = 0.05, .seed = number})) {
        bool isFar = number % SETTINGS == FAR_APART;
        for (size_t i = 0; i < (isFar ? MACHINES : 1); ++i)
            roamers.push_back(std::make_unique<Roamer>(
                number * 10 + i,
                isFar                        ? i == 0 ? Roamer::Table::Host : Roamer::Table::Guest
                : number % SETTINGS == ALONE ? Roamer::Table::Alone
                                             : Roamer::Table::OneScreen,
                [road = road](bool hosts) { return hosts ? road->host() : road->client(); }));
    }
    bool play(double seconds) {
        double end = now + seconds;
        while (now < end && isFine()) {
            bool isRestless = dice.chance(0.5);
            for (auto& roamer : roamers)
                roamer->mood =
                    isRestless && dice.chance(0.6) ? Roamer::Mood::Restless : Roamer::Mood::Sensible;
            rest(std::min(end - now, isRestless ? dice.real(3, 40) : dice.real(10, 90)));
            if (roamers.size() > 1 && dice.chance(0.3)) agree();
            if (roamers.size() > 1 && dice.chance(0.15)) road->fallSilent(dice.real(0.5, 8));
            if (roamers.size() > 1 && dice.chance(0.15)) // a machine hangs for a while
                thaws[roamers[size_t(dice.whole(0, int(roamers.size()) - 1))].get()] = now + dice.real(1, 12);
            if (dice.chance(0.1)) goHome(size_t(dice.whole(0, int(roamers.size()) - 1)));
            if (roamers.size() > 1 && dice.chance(0.15)) // all go back to the title, and meet anew
                for (size_t i = 0; i < roamers.size(); ++i) goHome(i);
        }
        for (size_t i = 0; i < roamers.size() && isFine(); ++i) goHome(i);
        return isFine();
    }
    std::string story;

private:
    void rest(double seconds) {
        for (double end = now + seconds; now < end && isFine(); now += STEP)
            for (auto& roamer : roamers) {
                if (thaws[roamer.get()] > now) continue;
                roamer->step();
            }
    }
    void fault(const std::string& what) {
        story += formatted("evening %d at %d s: %s\n", int64_t(number), int(now), what);
    }
    bool isFine() {
        for (auto& roamer : roamers)
            for (auto& line : std::exchange(roamer->faults, {}))
                fault(line + "\n  " + roamer->whereabouts() + "\n  " + roamer->lastPresses());
        return story.empty();
    }

    // Presses keys until the menu in the title is open. They must lead there from any state.
    void goHome(size_t i) {
        constexpr double PATIENCE_SECONDS = 240;
        Roamer& roamer = *roamers[i];
        roamer.mood = Roamer::Mood::Resting;
        for (double end = now + PATIENCE_SECONDS; !roamer.isHome(); rest(STEP)) {
            if (!isFine()) return;
            if (now > end)
                return fault("no way out of " + roamer.whereabouts() + "\n  " + roamer.lastPresses());
            roamer.pressTowardHome();
        }
        lookForLeftovers(roamer);
    }
    // Compares what the game holds in the title with what it held there at first. Small differences come from
    // notices and settings.
    void lookForLeftovers(Roamer& roamer) {
        constexpr int MORE_NODES = 30, MORE_REFERENCES = 20;
        constexpr int64_t MORE_BYTES = 60'000'000; // pictures and sounds that were loaded meanwhile stay
        rest(2);
        if (!roamer.isHome()) return; // the last press closed the game, which starts anew
        Held all = held();
        int64_t bytes = roamer.heap->bytes;
        auto& before = atHome.try_emplace({&roamer, roamer.starts}, Home{all, bytes}).first->second;
        if (all.nodes > before.held.nodes + MORE_NODES ||
            all.references > before.held.references + MORE_REFERENCES || bytes > before.bytes + MORE_BYTES)
            fault(
                formatted("left behind since the first visit to the title: %d nodes, %d references, %d bytes",
                          all.nodes - before.held.nodes, all.references - before.held.references,
                          bytes - before.bytes));
    }

    static std::set<std::string> known() {
        auto all = facts();
        for (auto [key, value] : Data->all()) all.insert(std::string(key) + " = " + toText(value));
        return all;
    }
    // Also makes the program of machine `i` the current one.
    bool isInSharedRun(size_t i) {
        roamers[i]->enter();
        return thaws[roamers[i].get()] <= now && net().kind() != TransportKind::Offline &&
               StageManager->isInLevel() && !StageManager->isSwitchingStage() && !GameWorld->gameover &&
               ::Network->localConnectionState == LEVEL_STAGE_SYNC;
    }
    // Restless players open games of their own, so any machine may be the host.
    std::optional<size_t> findHost() {
        for (size_t i = 0; i < roamers.size(); ++i)
            if (isInSharedRun(i) && ::Network->isServer()) return i;
        return {};
    }
    void agree() {
        for (auto& roamer : roamers) roamer->mood = Roamer::Mood::Resting;
        std::optional<std::map<std::string, int>> left;
        for (int patience = 12; patience > 0 && (!left || !left->empty()); --patience) {
            rest(1);
            auto host = findHost();
            if (!isFine() || !host) return;
            roamers[*host]->enter();
            auto here = known();
            std::map<std::string, int> different;
            for (size_t i = 0; i < roamers.size(); ++i) {
                if (!isInSharedRun(i) || i == host) continue;
                auto there = known();
                for (auto& line : here)
                    if (!there.contains(line)) different["the host alone: " + line] = int(i);
                for (auto& line : there)
                    if (!here.contains(line)) different["a guest alone: " + line] = int(i);
            }
            if (left) std::erase_if(different, [&](auto& entry) { return !left->contains(entry.first); });
            left = different;
        }
        std::string all;
        for (auto& [line, machine] : *left) all += "\n  " + line + " (" + std::to_string(machine) + ")";
        if (!all.empty()) fault("machines disagree:" + all);
    }

    const uint64_t number;
    Random dice;
    std::shared_ptr<Road> road;
    std::vector<std::unique_ptr<Roamer>> roamers;
    struct Home {
        Held held;
        int64_t bytes;
    };
    // What a game held when its player first came back to the title, by player and by the number of times
    // that the player had started the game.
    std::map<std::pair<Roamer*, int>, Home> atHome;
    std::map<Roamer*, double> thaws; // until when a machine hangs
    double now = 0;
};

double wanted(const char* name, double usual) {
    const char* text = std::getenv(name);
    return text ? std::atof(text) : usual;
}

// Lets buttons that open a page or a folder find a program that does nothing.
void catchDesktop() {
    static TemporaryFolder programs;
    std::filesystem::create_symlink("/bin/true", programs.path + "/xdg-open");
    setenv("PATH", (programs.path + ":" + getenv("PATH")).c_str(), true);
}
} // namespace

TEST_CASE("random presses break nothing, and keys always lead back to the title") {
    constexpr double SHORT_SECONDS = 40, WHOLE_SECONDS = 1200;
    const double length = wanted("ROAM", 0), only = wanted("EVENING", 0);
    const uint64_t first = uint64_t(only > 0 ? only : wanted("FIRST", 1));
    const auto begin = std::chrono::steady_clock::now();
    auto isOver = [&] {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() >= length;
    };
    catchDesktop();
    std::atomic<int> played = 0;
    std::vector<std::thread> tables;
    for (uint64_t table = 0; table < (only > 0 ? 1 : SETTINGS); ++table)
        tables.emplace_back([&, table] {
            uint64_t next = first + table;
            do {
                std::cout << "EVENING=" << next << " begins" << std::endl; // the last lines before a crash
                Evening evening(next);
                if (!evening.play(length > 0 || only > 0 ? WHOLE_SECONDS : SHORT_SECONDS))
                    FAIL_CHECK(evening.story);
                ++played, next += SETTINGS;
            } while (!isOver() && only == 0);
        });
    for (auto& table : tables) table.join();
    MESSAGE(played.load(), " evenings, from ", first, " on");
}
