/*
 * Times the parts of a run that grow with the upgrade data, and the frames of a landing while its
 * mine is made. Purchases and choices act on a Shop, which sets up records, players and stock by
 * hand and starts no stage; each measurement builds a fresh one, so that nothing bought earlier
 * counts. The landing uses a plain program and steps it frame by frame until the tile data
 * arrives. In both, makeServices has to run before globals such as GameWorld and Data are used.
 */
#include "benches/Bench.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Offers.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include <thread>

namespace {
// A run of eight players with `records` upgrades in the data files, in chains of ten.
struct Shop : Program {
    explicit Shop(int records) : Program({.files = Files::besideProgram("kolv-benches"), .seed = 1}) {
        makeServices(*this);
        auto id = [](int i) { return "tool" + std::to_string(i); };
        for (int i = 0; i < records; ++i) {
            auto record = std::make_shared<Upgrade>();
            record->id = id(i);
            record->tier = 1 + i % 10;
            // Each tenth record starts a new chain: tool0 and tool10 follow kolv1, while tool11
            // follows tool10.
            record->predecessors = {i % 10 ? id(i - 1) : "kolv1"};
            // One chain in three is for mining: tool0 to tool9 are "mining", tool10 to tool29
            // "hostile". The team gets the limit "hostile" below and the players "mining", so both
            // kinds are in use.
            record->limit = {i / 10 % 3 ? "hostile" : "mining"};
            record->cost = {{"iron", 2}, {"water", 1}};
            record->propertychanges = {PropertyChange("tool.strength+=2"),
                                       PropertyChange("tool.speed*=1.1/h")};
            Data->upgrades.set(record->id, record);
        }
        GameWorld->prepareCleanData();
        GameWorld->upgradeLimits = {"team1.hostile"};
        GameWorld->boughtUpgrades = {"team1.kolv1"};
        for (int i = 1; i <= 8; ++i) {
            auto tarrow = root()->add(make<Tarrow>());
            tarrow->playerId = "player" + std::to_string(i);
            tarrow->teamId = "team1";
            Tarrows->registerTarrow(tarrow);
            GameWorld->upgradeLimits.push_back(tarrow->playerId + ".mining");
            GameWorld->boughtUpgrades.push_back(tarrow->playerId + ".kolv1");
            GameWorld->updateAvailableUpgrades(tarrow->playerId);
        }
        GameWorld->updateAvailableUpgrades("team1");
        // Far more than the 2 iron and 1 water of a purchase, so that none fails for lack of
        // stock.
        Data->apply("team1.inventory.iron", 1'000'000);
        Data->apply("team1.inventory.water", 1'000'000);
    }
};

double purchase(int records) {
    Shop shop(records);
    Ids offered;
    for (auto [key, record] : GameWorld->upgrades)
        if (key.starts_with("team1.tool")) offered.push_back(key);
    // `next` lives on between calls, so each call buys another upgrade. With more calls than
    // offers, `at` throws.
    return milliseconds(
        [&, next = size_t(0)]() mutable { GameWorld->buyUpgrade(offered.at(next++), "team1", "player1"); });
}

// Milliseconds to add a gadget to the run, and to find the offers that are left for the seven other players.
double choice(int gadgets, int records) {
    Shop shop(records);
    for (int i = 0; i < gadgets; ++i) {
        auto gadget = std::make_shared<Upgrade>();
        gadget->id = "gadget" + std::to_string(i), gadget->type = "gadget";
        gadget->takeslots = {"cellar"};
        gadget->propertychanges = {PropertyChange("gadget.strength+=2"),
                                   PropertyChange("gadget.speed*=1.1/h")};
        Data->gadgets.set(gadget->id, gadget), Data->upgrades.set(gadget->id, gadget);
        GameWorld->availableTechSlots.emplace_back("team1.cellar");
    }
    // The offers are fetched anew in each call, since the gadget that an earlier call added may no
    // longer be among them.
    return milliseconds([] {
        Ids offers = getAvailableArtifactIds("gadget", "team1", "player1");
        GameWorld->serverAddUpgrade(offers.at(0), "team1");
        for (int mate = 2; mate <= 8; ++mate)
            getAvailableArtifactIds("gadget", "team1", "player" + std::to_string(mate));
    });
}

// Milliseconds of the longest frame of a landing while threads make a huge mine.
double longestFrame() {
    Program program({.files = Files::besideProgram("kolv-benches")});
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    GameWorld->init();
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-huge");
    start->loadout->loadTarrows();
    StageManager->startStage("stages/landing/landing", start);
    double longest = 0;
    // `start` is shared with the stage, and the loop ends once its tile data is there.
    for (int frame = 0; !start->tileData; ++frame) {
        // Timed once per pass, because each frame counts by itself and a repeat would advance the
        // program.
        double took = milliseconds([&] { program.frame(STEP); }, 1);
        if (frame > 6) longest = std::max(longest, took); // the threads start only after 0.1 seconds
        // Gives the threads real time to work, outside the measured part.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return longest;
}
} // namespace

BENCH(run) {
    double small = purchase(300), large = purchase(600);
    atMost("a purchase with 300 records and eight players", small, "ms", 2);
    atMost("an accepted choice with 40 gadgets and 280 upgrades", choice(40, 280), "ms", 2);
    double longest = 1e9;
    // The least of five landings, so that one delay from the machine does not decide the figure.
    for (int round = 0; round < 5; ++round) longest = std::min(longest, longestFrame());
    atMost("the longest picture while a mine is made", longest, "ms", 16);
    // Cost in proportion to the records would give 2, and quadratic cost 4.
    atMost("twice the records take", large / small, "times as long", 2.5);
}
