/*
 * Drives one player by key presses: each call of play() looks at the stage and at the topmost
 * input of the player's device, and passes control to one action such as leaving the hall,
 * shopping, sitting or flying. The small queries above it read Data, Level and GameWorld afresh,
 * so that those actions decide by the current state. After the action, keepDiary() compares the
 * world with what it saw last and records purchases, waves, monsters and damage. The diary also
 * feeds back into decisions: isCalled() depends on waveBegan and on the waves recorded so far.
 */
#include "tests/play/robot/Robot.h"
#include "content/gadgets/remotecontrol/RemoteStationInputProcessor.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/monster/Monster.h"
#include "content/tarrow/Tarrow.h"
#include "content/techtree/TechTreePopup.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "stages/level/GadgetChoiceInputProcessor.h"
#include "stages/level/LevelStage.h"
#include "stages/level/UpgradesInputProcessor.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"

// ---- what the robot knows ----

Tarrow* Robot::tarrow() const { return Tarrows->getTarrow(playerId); }
// Null as long as the player has no Tarrow. Most other queries here use tarrow() unchecked, so
// play() tests it before it calls them.
Kolv* Robot::kolv() const { return tarrow() ? Level->getKolv(tarrow()->teamId) : nullptr; }
Map* Robot::map() const { return Level->map; }
bool Robot::hasArms() const { return tarrow()->techId == "tarrow4"; }
bool Robot::hasSpheres() const { return tarrow()->techId == "tarrow2"; }
Drill Robot::drill() const {
    auto of = [&](std::string_view key) { return Data->real(playerId, key); };
    if (hasArms()) // the fists are at full speed only at the end of a blow
        return {of(".tarrow4.movespeed") * 0.45, of(".tarrow4.punchstrength"),
                of(".tarrow4.minpunchdelay") + 0.1};
    // The strength of 1e9 makes the hardness of rock irrelevant. The time shrinks as damage grows:
    // 1.2 at a damage of 1, 0.6 at 2.
    if (hasSpheres()) // spheres take the same time for any rock, and sometimes several hit at once
        return {of(".tarrow2.maxspeed") * 0.8, 1e9, 1.2 / of(".tarrow2.directminingdamage")};
    if (hasBlades()) return {60, of(".tarrow3.kunaidamage"), of(".tarrow3.kunaicooldown"), false};
    return {of(".tarrow1.maxspeed") * 0.8, of(".tarrow1.drillstrength"),
            of(".tarrow1.tilehitcooldown") + 0.1};
}
double Robot::stock(std::string_view resource) const {
    return double(Data->getInventory(std::string(resource), tarrow()->teamId));
}
// Before the run starts, or without a cooldown entry, the result is 1e9, so tests such as
// `untilWave() < early` fail.
double Robot::untilWave() const {
    const std::string& team = tarrow()->teamId;
    if (Data->flag(team, ".monsters.wavepresent")) return 0;
    return GameWorld->runStarted ? Data->ofOr(team, ".monsters.wavecooldown", 1e9).real() : 1e9;
}
// The lowest playerId in string order wins, so the players of a team agree without talking to each
// other. `<=` lets the robot pass the comparison with itself.
bool Robot::isGunner() const {
    return std::ranges::all_of(Tarrows->getAllOfTeam(tarrow()->teamId),
                               [this](Tarrow* other) { return playerId <= other->playerId; });
}
// During a wave untilWave() is 0, so the gunner stays called until it ends. A learner counts from
// the start of the wave instead: with `early` 3 it is called after 17 - 3 = 14 seconds in its
// first wave, and after 7 in later ones.
bool Robot::isCalled(double early) const {
    if (plan == Plan::Hide || !isGunner()) return false;
    if (plan != Plan::Learn) return untilWave() < early;
    double late = isNew() ? 17 : 10;
    return untilWave() == 0 && GameWorld->runTime > waveBegan + late - early;
}
bool Robot::isDone() const { return GameWorld->gameover; }

void Robot::keepDiary() {
    diary.time = GameWorld->runTime;
    diary.iron = int(Data->ofOr(tarrow()->teamId, ".inventory.totaliron", 0).whole());
    diary.result = GameWorld->won ? "won" : GameWorld->lost ? "lost" : "running";
    const Ids& bought = GameWorld->boughtUpgrades;
    // Upgrades present at the first look are skipped, so they don't appear as purchases.
    if (!known) known = bought.size();
    for (; *known < bought.size(); ++*known) {
        auto upgrade = GameWorld->upgrades.find(bought[*known]);
        diary.purchases.push_back({diary.time, bought[*known], upgrade && !(*upgrade)->cost.empty()});
    }
    // Moves along with the clock between waves and stands still during one, which leaves the time
    // of the last look before the wave.
    if (untilWave() > 0) waveBegan = diary.time;
    countMonsters();
    size_t waves = size_t(Data->ofOr(tarrow()->teamId, ".monsters.cycle", 0).whole());
    if (waves > diary.healthAfterWave.size() || diary.result != "running") countHarm();
    // The cycle counter has passed the number of entries, so a wave has been added since. One
    // entry per call keeps the list in step with it.
    if (waves > diary.healthAfterWave.size())
        diary.healthAfterWave.push_back(Data->real(tarrow()->teamId, ".kolv.health") /
                                        Data->real(tarrow()->teamId, ".kolv.maxhealth"));
}
// Copies running totals instead of adding them up, so repeated calls count no damage twice.
void Robot::countHarm() {
    diary.harm.clear();
    for (auto& [source, damage] : GameWorld->trackedDamageReceivedByTeamId[tarrow()->teamId])
        diary.harm[source] = damage;
}
void Robot::countMonsters() {
    // lastMonster must not change inside the loop: if number 7 were visited before number 6,
    // number 6 would be taken for an old one.
    int newest = lastMonster;
    tree().each<Monster>(tarrow()->teamId + "-monster", [&](Monster& monster) {
        if (monster.counter <= lastMonster) return;
        newest = std::max(newest, monster.counter);
        // Each member adds its part of the group's weight: with weight 20 and group size 4 it adds
        // 5, and the whole group 20.
        diary.came[monster.techId] += Data->ofOr(monster.techId, ".weight", 0).real() /
                                      Data->ofOr(monster.techId, ".groupsize", 1).real();
    });
    lastMonster = newest;
}

std::string Diary::line() const {
    std::string text =
        formatted("%s after %d:%02d min, %d waves, %d iron, %d upgrades", result, int(time) / 60,
                  int(time) % 60, int(healthAfterWave.size()), iron, int(purchases.size()));
    for (auto& [at, upgrade, isPaid] : purchases)
        text += formatted("\n  %d:%02d %s%s", int(at) / 60, int(at) % 60, upgrade, isPaid ? "" : ", found");
    for (auto& [kind, damage] : harm) text += formatted("\n  %d health lost to %s", int(damage), kind);
    // The cast cuts off fractions, so 0.678 is shown as 67 %.
    for (double health : healthAfterWave) text += formatted("\n  a wave left %d %%", int(health * 100));
    return text;
}

// ---- what the robot does ----

void Robot::play() {
    auto stage = as<LevelStage>(Level->stage);
    if (!stage || !stage->tarrowInputStarted || !tarrow()) {
        // Presses nothing while the stage changes.
        if (StageManager->isSwitchingStage()) {
        } else if (StageManager->isInLoadout())
            leaveHall();
        else
            hands.tap("ui_accept"); // leads through title and landing
    } else if (!GameWorld->gameover) {
        // The order matters: open choices and popups come before the seat and flight, as the
        // topmost input decides what a key does.
        if (as<GadgetChoiceInputProcessor>(InputSystem->getLastChild(tarrow()->deviceId)))
            hands.tap("ui_accept"); // takes the first offer
        else if (as<RemoteStationInputProcessor>(InputSystem->getLastChild(tarrow()->deviceId)))
            hands.tap("ui_cancel"); // leaves the remote control, as the robot fights from the seat at home
        else if (auto keys = as<UpgradesInputProcessor>(InputSystem->getLastChild(tarrow()->deviceId));
                 keys && keys->popup && keys->popup->isIn)
            shop(*keys->popup);
        else if (as<PopupInput>(InputSystem->getLastChild(tarrow()->deviceId)))
            hands.tap("ui_accept"); // turns the pages of an introduction, which pauses no network run
        else if (tarrow()->isInsideStation)
            sit();
        else
            fly();
    }
    // Also runs after the game is over, so that the result and the final damage get in. As it
    // comes after the action, decisions rest on the diary of the previous call.
    if (stage && tarrow()) keepDiary();
    hands.settle();
}
