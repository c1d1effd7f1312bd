// Opening the upgrade tree must not make a battle stutter, and neither must a hundred beams of a cobalt bomb.
#include "benches/Bench.h"
#include "content/gadgets/cobaltbomb/CobaltBomb.h"
#include "content/gadgets/cobaltbomb/CobaltEffect.h"
#include "content/monster/Monster.h"
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTree.h"
#include "content/techtree/TechTreePopup.h"
#include "engine/render/Line.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"

namespace {
// A player's upgrade tree in the middle of a run, filled up to `count` upgrades.
void offer(Program& program, size_t count) {
    Level->loadout = Loadout::default_();
    GameWorld->prepareCleanData();
    auto tarrow = program.root()->add(make<Tarrow>());
    tarrow->playerId = "player1", tarrow->teamId = "team1";
    Tarrows->registerTarrow(tarrow);
    for (auto limit : {"team1.primaryweapon", "team1.kolvhealth", "team1.wavemeter", "team1.hostile",
                       "player1.mining", "player1.carry"})
        GameWorld->upgradeLimits.push_back(limit);
    for (auto root : {"team1.kolv1", "team1.laser", "team1.shield", "player1.tarrow1"})
        GameWorld->boughtUpgrades.push_back(root);
    // Works out the offers of both owners anew and returns how many upgrades are known in total.
    auto refresh = [] {
        for (auto owner : {"team1", "player1"}) GameWorld->updateAvailableUpgrades(owner);
        return GameWorld->upgrades.size();
    };
    // Makes up only as many upgrades as are lacking: with 45 known and a count of 60 these are
    // cell0 to cell14, and with 60 or more none. The number known is counted along by hand, since
    // nothing is worked out anew inside the loop.
    for (size_t known = refresh(), number = 0; known < count; ++number, ++known) {
        // A copy of a real upgrade fills all fields that are not set below. That upgrade has to
        // exist, as the result of the search is used at once.
        auto record = std::make_shared<Upgrade>(**Data->upgrades.find("shieldstrength1"));
        record->id = "cell" + std::to_string(number);
        record->tier = 1 + int(number % 4);
        // Builds chains of four, one upgrade in each tier: cell0 follows the shield, cell1 to
        // cell3 each follow the one before, and cell4 starts at the shield again.
        record->predecessors = {number % 4 ? "cell" + std::to_string(number - 1) : "shield"};
        Data->upgrades.set(record->id, record);
        Data->orderedUpgradeKeys.push_back(record->id);
    }
    // The loop has only added to Data. This second pass lets GameWorld take the new records into
    // its offers.
    refresh();
}
TechTreePopup* open(Program& program) {
    auto popup = makeScene<TechTreePopup>("content/techtree/TechTreePopup");
    popup->teamId = "team1", popup->playerId = "player1";
    program.root()->add(popup);
    popup->moveIn();
    popup->focus();
    program.frame(0); // lays out the tree
    return popup;
}
} // namespace

BENCH(tree) {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    offer(program, 60);
    for (int i = 0; i < 30; ++i) program.frame(STEP);
    TechTreePopup* popup = open(program);
    // Counts what is really shown, so that the times below cannot look good merely because the
    // tree is empty.
    size_t panels = 0;
    for (auto& columns : popup->descendant<TechTree>("TechTree")->trackIds)
        for (auto& column : columns) panels += column.size();
    atLeast("the tree shows", double(panels), "upgrades", 60);
    // Each run frees the popup of the run before and opens another, so closing is part of the
    // time. Afterwards popup points to the last one, which the next steps use.
    double opened = milliseconds(
        [&] {
            popup->freeNow();
            popup = open(program);
        },
        20);
    atMost("opening it", opened, "ms", 8);

    // No time passes in these frames. A run has 100 of them, so its milliseconds times 10 are
    // microseconds for one frame: 5 ms make 50 us.
    auto rest = [&] {
        for (int i = 0; i < 100; ++i) program.frame(0);
    };
    for (int i = 0; i < 120; ++i) program.frame(STEP);
    // The first line is remembered by its address. If another node stands there after the frames
    // at rest, the lines were built anew.
    Node* line = popup->descendant("Lines")->children()[0].get();
    atMost("a frame with it open and at rest", milliseconds(rest) * 10, "us", 100);
    double withTree = double(allocationsOf(rest));
    bool isSame = popup->descendant("Lines")->children()[0].get() == line;
    atMost("lines built anew meanwhile", isSame ? 0 : 1, "", 0);
    // The same frames are now counted without the popup, and the difference is what the tree alone
    // allocates. One frame in between keeps the work of removing it out of the count.
    popup->freeNow();
    program.frame(0);
    atMost("what it adds in 100 of them", withTree - double(allocationsOf(rest)), "allocations", 0);
}

BENCH(bomb) {
    constexpr int BEAMS = 100;
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    auto bomb = makeScene<CobaltBomb>("content/gadgets/cobaltbomb/CobaltBomb");
    bomb->teamId = "team1";
    program.root()->add(bomb);
    auto frames = [&] {
        for (int i = 0; i < 10; ++i) program.frame(0);
    };
    frames();
    // What the bomb costs without beams has to be measured before any are added, because it is
    // subtracted below.
    double without = milliseconds(frames, 20), before = double(allocationsOf(frames));
    for (int i = 0; i < BEAMS; ++i) {
        auto line = bomb->add(make<Line>());
        line->points = {{}, {}};
        auto flash = line->add(makeScene<CobaltEffect>("content/gadgets/cobaltbomb/CobaltFlash"));
        bomb->monsters.push_back({makeScene<Monster>("content/monster/walker/Walker"), line, flash});
    }
    frames();
    // A run has ten frames, so a difference of 1 ms means 0.1 ms or 100 us for each, hence the
    // factor of 100.
    atMost("100 beams of the cobalt bomb, a frame", (milliseconds(frames, 20) - without) * 100, "us", 200);
    atMost("and in ten of them", double(allocationsOf(frames)) - before, "allocations", 0);
}
