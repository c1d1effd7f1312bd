// The clean state before every run: start values of the rules, an empty record of what happens.
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

namespace {
using StartValue = std::pair<std::string_view, Value>;

// Start values of each team. They replace those of properties.yaml.
const StartValue TEAM_VALUES[] = {
    {"kolv.mainweapons", 1},
    {"kolv.health", 0},
    {"kolv.maxhealth", 0},
    {"kolv.baserepair", 0},
    {"kolv.healthfractionrepair", 0},
    {"kolv.meleedamagereduction", 0.0},
    {"kolv.projectiledamagereduction", 0.0},
    {"kolv.autohealdamagethreshold", 0.0},
    {"kolv.autohealamount", 0.0},
    {"kolv.meleethorndamage", 0.0},
    {"kolv.resurrectcharges", 0.0},
    {"kolv.resurrectinvulnerability", 0.0},
    {"kolv.electrifiedsurface", false},
    {"kolv.rivetedhull", false},
    {"kolv.autorepair", false},
    {"kolv.secondarystation", false},
    {"kolv.reducedhealth", 0.0},
    {"kolv.healthbar", 0},
    {"kolv.invulnerabletime", 0},
    {"kolv.incomingdamagemodifier", 1.0},
    {"kolv.healthlocked", false},
    {"wavemeter.showcounter", false},
    {"wavemeter.warner", false},
    {"wavemeter.pathtokolv", false},
    {"monsters.wavepresent", false},
    {"monsters.wavebattle", false},
    {"monsters.wavedelay", 0},
    {"monstermodifiers.punishers", true},
    {"monsters.cycle", 0},
    {"monsters.additionalcycletime", 0},
    {"monsters.maximumTimingModAtRunWeight", 500},
    {"monsters.finalwavefixedstrength", 0},
    {"monsters.antistall", true},
    {"monsters.gameTimeWithoutDelay", 0},
    {"monsters.wavePresentTime", 0},
    {"inventory.iron", 0},
    {"inventory.water", 0},
    {"inventory.sand", 0},
    {"inventory.gadget", 0},
    {"inventory.powercore", 0},
    {"inventory.relic", 0},
    {"inventory.rest", 0},
    {"inventory.totalIron", 0},
    {"inventory.totalWater", 0},
    {"inventory.totalSand", 0},
    {"inventory.totalgadget", 0},
    {"inventory.totalpowercore", 0},
    {"inventory.totalrelic", 0},
    {"inventory.totalegg", 0},
    {"inventory.totalrest", 0},
    {"monstermodifiers.cyclesrunweightmodifier", 1.0},
    {"monstermodifiers.totalrunweightmodifier", 1.0},
    {"monstermodifiers.move_speed", 1.0},
    {"monstermodifiers.damagetaken", 1.0},
    {"monstermodifiers.health", 1.0},
    {"monstermodifiers.projectilespeed", 1.0},
    {"artifacts.gadgetChoicesPerArtifact", 2},
    {"artifacts.supplementChoicesPerArtifact", 2},
    {"gadgetselection.freererolls", 0},
};

// Start values of the run as a whole. They replace those of properties.yaml.
const StartValue RUN_VALUES[] = {
    {"inventory.floatingIron", 0},
    {"inventory.floatingWater", 0},
    {"inventory.floatingSand", 0},
    {"inventory.floatinggadget", 0},
    {"inventory.floatingpowercore", 0},
    {"inventory.floatingrelic", 0},
    {"inventory.floatingegg", 0},
    {"inventory.floatingrest", 0},
    {"postrun.showmine", true},
    {"postrun.miningtimelapse", true},
    {"map.revealdistance", 1},
    {"map.ironrichness", 2},
    {"map.cobaltrichness", 2},
    {"map.waterrichness", 2.5},
    {"map.tileHealthMultiplierPerLayer", 2.1},
    {"upgrademodifiers.cost.iron", 1.0},
    {"game.over", ""},
    {"team1.game.cyclespeed", 1.0},
};
} // namespace

// Runs on every peer, but writes properties only on the host. The list of teams has to be made
// first, because the start values and the damage records below are set up for each team in it.
// Without start data the loadout of Level is used, so that one must exist then.
void GameWorldService::prepareCleanData(const LevelStartData* startData) {
    auto& loadout = startData ? startData->loadout : Level->loadout;
    Level->teams.clear();
    // The teams keep the order of the Kolvs in the loadout.
    for (auto& kolv : loadout->kolvs) Level->teams.push_back(kolv->teamId);

    if (Network->isServer()) {
        // The reset has to precede the start values, which are laid over the fresh properties; the
        // other way round it would undo them.
        Data->reset();
        for (auto& team : Level->teams)
            for (auto& [key, value] : TEAM_VALUES) Data->apply(team + ".", key, value);
        // These keys are applied as they stand, without a team in front. The one that belongs to a
        // team names it itself.
        for (auto& [key, value] : RUN_VALUES) Data->apply(key, value);
    }
    Tarrows->isSplitScreen = true;

    // From here on it is the state of this peer, which clients have to clear as well.
    runStats.clear();
    achievementStats.clear();
    clientRunStatsSet = false;
    trackedDamageDealtByTeamId.clear();
    trackedDamageReceivedByTeamId.clear();
    // Gives each team of this run an empty entry in both records, so that a team without any
    // damage is listed too.
    for (auto& team : Level->teams)
        trackedDamageDealtByTeamId[team] = trackedDamageReceivedByTeamId[team] = {};
    clearUpgrades();
    chamberCoordToId.clear();
    // The same flag makes loadRollingMetaState start from empty progress, so tutorials begin anew
    // along with it.
    if (resetBetweenRuns) resetTutorials();
    newSkinsToUnlock.clear();
    // A flag left over from the last run would do harm: with `won` or `lost` set, frame would not
    // count time, and with `gameover` set, handleGameWon would return at once. `paused` is cleared
    // directly, so no PauseListener is called.
    won = lost = gameover = runStarted = paused = false;
    SaveGame->allowSaving = true;
    musicCountdown = 1;
    // frame adds to it from zero, and a lost run reports it.
    runTime = 0;
    // Equals the start value of "team1.game.cyclespeed", but is set on clients too.
    cycleSpeed = 1;
}
