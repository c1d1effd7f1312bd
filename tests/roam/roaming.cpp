// Random play from the title on: alone, at one screen, and on four machines over a bad line. Whatever the
// players press, the log has no complaint, keys lead back to the title, machines agree, and nothing is left
// behind.
//   ./check roam                  // some seconds of each
//   ROAM=7200 ./check roam        // two hours, side by side
//   EVENING=17 ./check roam       // one evening again; 17 % 3 says how it is played
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/net/Road.h"
#include "engine/ui/Control.h"
#include "engine/ui/Surface.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "tests/Facts.h"
#include "tests/Left.h"
#include "tests/roam/Roamer.h"
#include <atomic>
#include <chrono>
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
            bool isRestless = dice.chance(0.4);
            for (auto& roamer : roamers)
                roamer->mood =
                    isRestless && dice.chance(0.6) ? Roamer::Mood::Restless : Roamer::Mood::Sensible;
            rest(std::min(end - now, isRestless ? dice.real(3, 25) : dice.real(20, 150)));
            if (roamers.size() > 1 && dice.chance(0.3)) agree();
            if (roamers.size() > 1 && dice.chance(0.15)) road->fallSilent(dice.real(0.5, 8));
            if (roamers.size() > 1 && dice.chance(0.15)) // a machine hangs for a while
                thaws[roamers[size_t(dice.whole(0, int(roamers.size()) - 1))].get()] = now + dice.real(1, 12);
            if (dice.chance(0.1)) goHome(size_t(dice.whole(0, int(roamers.size()) - 1)));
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
                if (getenv("COVER")) {
                    static thread_local std::map<Roamer*, bool> in;
                    bool is = StageManager->isInLevel() && !StageManager->isSwitchingStage();
                    if (std::exchange(in[roamer.get()], is) != is && is)
                        std::cout << "COVER " << number % 3 << " mode " << Level->loadout->modeId << " land "
                                  << Level->loadout->worldId << " kolv " << Level->loadout->kolvs[0]->kolvId
                                  << " gadget " << Level->loadout->kolvs[0]->primaryGadgetId << " tarrow "
                                  << (Tarrows->local.getAll().empty() ? "none" : Tarrows->first()->techId)
                                  << " local " << Tarrows->local.getCount() << " all "
                                  << Tarrows->getAll().size() << std::endl;
                    static thread_local std::map<Roamer*, bool> over;
                    if (std::exchange(over[roamer.get()], GameWorld->gameover) != GameWorld->gameover &&
                        GameWorld->gameover)
                        std::cout << "COVER " << number % 3 << " end " << (GameWorld->won ? "won" : "lost")
                                  << " in " << Level->loadout->modeId << std::endl;
                }
                if (getenv("TRACE")) {
                    if (auto popup =
                            StageManager->currentStage
                                ? as<Node2D>(StageManager->currentStage->descendant("UnlockablesPopup"))
                                : nullptr;
                        popup && int(now * 60) % 30 == 0) {
                        auto control = popup->descendant<Control>("UnlockablesPanel");
                        std::cout << "POPUP " << popup->isVisibleInTree() << " panel " << control->isVisible()
                                  << " offers " << GameWorld->unlockableElements.size() << " opt "
                                  << popup->descendant("Options")->children().size() << " resting "
                                  << popup->isResting();
                        for (auto& o : popup->descendant("Options")->children())
                            std::cout << " f " << as<Control>(o.get())->focusable
                                      << as<Control>(o.get())->isVisible();
                        std::cout << " in "
                                  << (Surface::of(control).focused() ? Surface::of(control).focused()->name()
                                                                     : "none")
                                  << " same " << (&Surface::of(control) == &Surface::of(tree().root()))
                                  << std::endl;
                    }
                    static std::map<Roamer*, std::string> before;
                    std::string line = roamer->whereabouts();
                    if (std::exchange(before[roamer.get()], line) != line) {
                        auto presses = roamer->lastPresses();
                        std::cout << now << " " << line << " mood " << int(roamer->mood) << " run "
                                  << GameWorld->runTime << " won " << GameWorld->won << " after "
                                  << presses.substr(std::max<size_t>(presses.size(), 70) - 70) << std::endl;
                    }
                }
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

    // From any state, keys lead to the menu in the title.
    void goHome(size_t i) {
        constexpr double PATIENCE_SECONDS = 240;
        Roamer& roamer = *roamers[i];
        for (double end = now + PATIENCE_SECONDS; !roamer.isHome(); rest(STEP)) {
            if (!isFine()) return;
            if (now > end)
                return fault("no way out of " + roamer.whereabouts() + "\n  " + roamer.lastPresses());
            roamer.pressTowardHome();
        }
        lookForLeftovers(roamer);
    }
    void lookForLeftovers(Roamer& roamer) {
        rest(2);
        roamer.enter();
        Held all = held();
        std::cout << "evening " << number << " at " << int(now) << " s, start " << roamer.starts << ": "
                  << all.nodes << " nodes, " << all.references << " references "
                  << double(roamer.heap->bytes) / 1e6 << " MB" << std::endl;
    }

    static std::set<std::string> known() {
        auto all = facts();
        for (auto [key, value] : Data->all()) all.insert(std::string(key) + " = " + toText(value));
        return all;
    }
    bool isInRun(size_t i) {
        roamers[i]->enter();
        return StageManager->isInLevel() && !StageManager->isSwitchingStage() && !GameWorld->gameover &&
               ::Network->local_connection_state == LEVEL_STAGE_SYNC && ::Network->is_server() == (i == 0);
    }
    void agree() {
        for (auto& roamer : roamers) roamer->mood = Roamer::Mood::Resting;
        std::optional<std::map<std::string, int>> left;
        for (int patience = 12; patience > 0 && (!left || !left->empty()); --patience) {
            rest(1);
            if (!isFine() || !isInRun(0)) return;
            auto here = known();
            std::map<std::string, int> different;
            for (size_t i = 1; i < roamers.size(); ++i) {
                if (!isInRun(i)) continue;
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
    std::map<Roamer*, double> thaws; // until when a machine hangs
    double now = 0;
};

double number(const char* name, double usual) {
    const char* text = std::getenv(name);
    return text ? std::atof(text) : usual;
}
} // namespace

TEST_CASE("whatever restless players press, play goes on and keys lead back to the title") {
    const double length = number("ROAM", 0), only = number("EVENING", 0);
    const uint64_t first = uint64_t(only > 0 ? only : number("FIRST", 1));
    auto begin = std::chrono::steady_clock::now();
    auto isOver = [&] {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() >= length;
    };
    std::atomic<int> played = 0;
    std::vector<std::thread> tables;
    for (uint64_t table = 0; table < (only > 0 ? 1 : SETTINGS); ++table)
        tables.emplace_back([&, table] {
            for (uint64_t next = first + table;; next += SETTINGS) {
                std::cout << "evening " << next << " begins" << std::endl;
                Evening evening(next);
                if (!evening.play(length > 0 || only > 0 ? 1200 : 30)) FAIL_CHECK(evening.story);
                ++played;
                if (isOver()) break;
            }
        });
    for (auto& table : tables) table.join();
    MESSAGE(played.load(), " evenings, from ", first, " on");
}
