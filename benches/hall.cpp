// The cost of the hall before a run: how long the picture halts when a choice opens another part of the hall
// or changes the Kolv, and how much the panels cost. Also compares four players' views of the hall with four
// views of a mine.
#include "benches/Bench.h"
#include "benches/Newcomer.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/LoadoutPanels.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tool/departure/Departure.h"
#include <cstdlib>
#include <thread>
#include <vector>

namespace {
struct Evening : Silent {
    explicit Evening(int players) : Silent(1, true) {
        makeServices(*this);
        GameWorld->init();
        GameWorld->unlockEverything();
        if (players > 1) Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
        for (int device = 0; device < players; ++device) Lobby->simpleAdd(players > 1 ? device : ANY_DEVICE);
        room<Renderer>().onlyOnce = true;
        StageManager->startStage("stages/loadout/multiplayerloadout");
        seconds(2);
    }
    void seconds(double time) {
        for (int step = 0; step < int(time * 60); ++step) frame(STEP);
    }
    static MultiplayerLoadoutStage* hall() { return as<MultiplayerLoadoutStage>(StageManager->currentStage); }

    // Makes each choice several times, and finds the longest frame in the half second after it. A choice
    // counts with its best try. Returns the time of the worst choice, in milliseconds.
    double halt(int choices, auto choose) {
        std::vector<double> best(size_t(choices), 1e9);
        for (int round = 0; round < 6 * choices; ++round) {
            double longest = ::milliseconds([&] { choose(round % choices), frame(STEP); }, 1);
            for (int step = 0; step < 30; ++step)
                longest = std::max(longest, ::milliseconds([&] { frame(STEP); }, 1));
            if (round >= choices) // the first round also loads files
                best[size_t(round % choices)] = std::min(best[size_t(round % choices)], longest);
            seconds(0.5);
        }
        return std::ranges::max(best);
    }
    double step() {
        return ::milliseconds([&] { frame(STEP); }, 200);
    }
    double picture() { // milliseconds, without the graphics card's work
        auto& renderer = room<Renderer>();
        renderer.onlyOnce = false;
        double best = 1e9;
        for (int i = 0; i < 60; ++i) frame(0), best = std::min(best, renderer.figures().preparing);
        renderer.onlyOnce = true;
        return best;
    }
};
} // namespace

BENCH(hall) {
    {
        Evening alone(1);
        LoadoutChoices& choices = *alone.hall()->choices;
        constexpr const char* MODES[] = {"relichunt", "prestige", "assignments"};
        atMost("hall: the halt when a part of it opens",
               alone.halt(3, [&](int mode) { choices.gameModeSelected(MODES[mode]); }), "ms", 16);
        constexpr const char* KOLVS[] = {"kolv1", "kolv2", "kolv3", "kolv4"};
        atMost("the same for another Kolv",
               alone.halt(4, [&](int kolv) { choices.kolvSelected(KOLVS[kolv], "team1"); }), "ms", 33);
    }
    Evening friends(4);
    friends.hall()->choices->gameModeSelected("relichunt");
    friends.seconds(1);
    double step = friends.step(), picture = friends.picture();
    int count = 0;
    auto panels = friends.hall()->viewports->descendant<LoadoutPanels>("LoadoutPanels");
    auto countIn = [&](auto& countIn, Node& node) -> void {
        count += bool(as<LoadoutChoice>(&node));
        for (auto& child : node.children()) countIn(countIn, *child);
    };
    countIn(countIn, *panels);
    panels->freeNow();
    atLeast("its panels", count, "", 150);
    atMost("what they add to a step", step - friends.step(), "ms", 0.1);
    atMost("what they add to a picture in 4 views", picture - friends.picture(), "ms", 0.8);

    Evening run(4);
    setOff();
    for (int inLevel = 0, frames = 0; inLevel < 1500; ++frames) {
        if (frames > 20'000) std::abort();
        if (inLevel == 100) run.room<Input>().press("ui_down"); // the first player digs a shaft
        run.frame(STEP);
        inLevel += StageManager->isInLevel() && !StageManager->isSwitchingStage();
        if (!inLevel) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    constexpr double DISTANCE = 60;
    auto& players = Tarrows->getAll();
    for (size_t i = 1; i < players.size(); ++i)
        players[i]->teleport(players[0]->position() - Vec2(0, DISTANCE * double(i)));
    std::vector<Vec2i> dug; // as many cells as players dig in some minutes
    for (int i = 0; i < 300; ++i) dug.push_back({i % 20 - 10, i / 20});
    for (int row = 0; row < 15; ++row) Level->map->freeTiles(dug), run.seconds(0.1);
    run.seconds(3);
    atMost("four views of the hall", (step + picture) / (run.step() + run.picture()), "times those of a mine",
           1);
}
