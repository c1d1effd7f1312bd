/*
 * Sets up a team and a player without a level, then shows the tree for them. The stock and the
 * upgrades are in place before the tree is built. Afterwards frame only waits for ui_select.
 */
#include "sandbox/TechTreeSandbox.h"
#include "content/techtree/TechTree.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(TechTreeSandbox, c) {}

namespace {
constexpr const char* TEAM = "team1";
constexpr const char* TEAM_HAS[] = {"sword",       "laser",     "repellent", "stunlaser", "orchard",
                                    "blastmining", "condenser", "shield",    "lift",      "prospectionmeter"};
} // namespace

// Writes the amount instead of adding it, so repeated calls don't pile up.
void TechTreeSandbox::stock(int amount) {
    for (auto type : {Const::IRON, Const::SAND, Const::WATER}) Data->apply("team1.inventory.", type, amount);
}

void TechTreeSandbox::onReady() {
    Options->init();
    GameWorld->prepareCleanData();
    stock(1);
    GameWorld->addUpgrade("tarrow1", "player1");
    for (auto id : TEAM_HAS) GameWorld->addUpgrade(id, TEAM);
    auto tree = descendant<TechTree>("TechTree");
    tree->build(TEAM, "player1", {});
    tree->focus();
    Style->init(this);
}
void TechTreeSandbox::frame(double) {
    // Reacts to the press, not to a held key. The stock is then set to 99, whether or not
    // something was bought.
    if (!input().justPressed("ui_select")) return;
    descendant<TechTree>("TechTree")->buyCurrentUpgrade();
    stock(99);
}
