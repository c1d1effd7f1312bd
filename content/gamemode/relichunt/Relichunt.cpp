#include "content/gamemode/relichunt/Relichunt.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

REGISTER(Relichunt, c) {}

namespace {
constexpr int LENIENT_WAVES = 3; // in these first waves no more monsters come if a battle takes long
}

// Makes the first wave weak, and warns players who are away from home of each wave. During the first waves no
// more monsters come if a battle takes long.
void Relichunt::prepareRun(LevelStartData& startData) {
    for (auto& team : Level->teams) {
        Data->apply(team, ".monstermodifiers.onetimewavestrengthmultiplier", 0.5);
        Data->apply(team, ".monsters.antistall", false);
        Data->apply(team, ".wavemeter.warner", true);
    }
    Super::prepareRun(startData);
}

void Relichunt::init() {
    Super::init();
    Data->listen(this, "team1.monsters.cycle");
    Achievements->addIfOpen(this, "RELICHUNT_SPEEDY", "team1");
}

// Gives the gadget that the player kept from the last lost run.
void Relichunt::afterInitialized() {
    std::string& kept = GameWorld->gadgetToKeep;
    if (Network->multiplayerMode != OFFLINE_SINGLEPLAYER || kept.empty()) return;
    if (SaveGame->currentLoadingSavegame) return; // a saved run contains the gadget already
    if (GameWorld->keptGadgetUsed) return kept.clear();
    if (!GameWorld->isUpgradeAddable(kept, "team1")) return;
    auto gadget = Data->find(Data->gadgets, kept);
    if (gadget && holds(gadget->limit, "hostile") && !isHostile()) return; // it waits for a run with monsters
    GameWorld->addUpgrade(gadget && isWorn(*gadget) ? "player1." + kept : kept, "team1");
    Data->changeByInt("team1.inventory.gadget", -1);
    GameWorld->keptGadgetUsed = true;
    Logger->info("Consuming the kept gadget from the last relichunt run: " + kept);
}

void Relichunt::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    if (key != "team1.monsters.cycle") return Super::propertyChanged(key, oldValue, newValue);
    if (Network->isServer() && newValue == LENIENT_WAVES) Data->apply("team1.monsters.antistall", true);
}

double Relichunt::getRunWeight(std::string_view teamId) {
    return runWeightOverride != -1 ? runWeightOverride : weightOf(teamId, 10);
}

void Relichunt::rewardWin() {
    Super::rewardWin();
    auto& config = Level->loadout->modeConfig;
    std::string size = config.get("mapsize").text();
    if (Level->difficulty("team1") == 2 && size == "regular-huge" && !bool(config.get("world-modifiers")))
        unlockSkinHere("hardestskin");
    if (GameWorld->isCoop() && !isHostile()) unlockSkinHere("coopskin");
    constexpr std::pair<std::string_view, std::string_view> SIZES[] = {
        {"regular-small", "RELICHUNT_MAPSMALL"},
        {"regular-medium", "RELICHUNT_MAPMEDIUM"},
        {"regular-large", "RELICHUNT_MAPLARGE"}};
    for (auto [name, achievement] : SIZES)
        if (size == name) Achievements->triggerIfOpen(achievement);
}
