/*
 * Runs an assignment by the rules in its record. `prepareRun` turns the record into property
 * changes, upgrade limits and a mine, and leaves the id in `Data`, where `init` looks it up again.
 * On the host, changed properties and the clock in `frame` then lead to `end`, whose outcome
 * `play` receives as a word. `keepRewards` has to run before `makePanel`, which passes the number
 * of new badges on to the popup.
 */
#include "content/gamemode/assignments/Assignments.h"
#include "content/gamemode/assignments/AssignmentPopup.h"
#include "content/kolv/Kolv.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Preparation.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

REGISTER(Assignments, c) {}

namespace {
double of(std::string_view key, double otherwise) { return Data->ofOr("team1", key, otherwise).real(); }
// Rounded down, as `countWave` compares it with a whole number of waves: 7.5 gives 7.
double lastWave() { return std::floor(of(".run.durationcycles", 0)); }
double timeLimit() { return of(".game.fixedtimelimit", 0) * 60; } // seconds; 0: no limit
bool isChallenge() { return bool(Data->ofOr("assignment.challengemode", false)); }
bool isDelivery(const Assignment& assignment) {
    return assignment.goalCheck.propertyKey.ends_with("contribution");
}
} // namespace

void Assignments::prepareRun(LevelStartData& startData) {
    Loadout& loadout = *startData.loadout;
    std::string id = loadout.modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT).text();
    assignment = Data->find(Data->assignments, id);
    if (!assignment) {
        Logger->info("unknown assignment, falling back", "GameWorld.prepareLevelStart", id);
        // Only without a single record does the base class prepare the run alone. Otherwise an
        // unknown id is replaced by the first record.
        if (!Data->assignments.size()) return Super::prepareRun(startData);
        assignment = (*Data->assignments.begin()).second;
    }
    bool isChallenge = loadout.modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT_CHALLENGE_MODE, false);
    // Stores the id of the record in use, not the requested one, so that `init` finds the same
    // record after a fallback.
    Data->apply("assignment.id", assignment->id);
    Data->apply("assignment.challengemode", isChallenge);

    // The record's world goes before the one in the loadout, and a random one is drawn only if
    // neither names any.
    if (!assignment->worldId.empty()) loadout.worldId = assignment->worldId;
    if (loadout.worldId.empty()) loadout.worldId = GameWorld->getNextRandomWorldId();
    setMonstersOf(loadout.worldId); // the assignment's own property changes below may overrule this

    auto change = [](auto& changes) {
        for (auto& one : changes) one.apply("team1");
    };
    change(assignment->propertyChanges);
    if (isChallenge) change(assignment->challengePropertyChanges);
    // Starts at 1, as the first player needs no modifier. With three players it is applied twice.
    for (size_t player = 1; player < loadout.tarrows.size(); ++player)
        change(assignment->multiplayerModifier);

    openLimit("team1", "wavemeter");
    for (auto& limit : assignment->upgradeLimits) openLimit("team1", limit);
    // A reference, so the mine assigned to it is already in `startData` when the world modifiers
    // are prepared.
    auto& map = startData.mapArchetype;
    map = mineNamed(assignment->mapArchetype.empty() ? "assignment-default" : assignment->mapArchetype);
    loadout.modeConfig.set(Const::MODE_CONFIG_WORLDMODIFIERS, assignment->worldModifiers);
    GameWorld->prepareWorldModifiers(startData);
    map->relics = assignment->goaltype == "relic";
}

void Assignments::init() {
    std::string id = Data->ofOr("assignment.id", "").text();
    assignment = Data->find(Data->assignments, id);
    if (!assignment) {
        Logger->error("there is no such assignment", "Assignments.init", id);
        // An empty record spares the other methods a test for nullptr. Its empty id also keeps a
        // win from being counted as progress.
        assignment = std::make_shared<Assignment>();
    }
    Super::init();
    // The rules below depend on these listeners, so only the host applies them.
    if (!Network->isServer()) return;
    Data->listen(this, "team1.monsters.cycle");
    if (assignment->goaltype == "property") Data->listen(this, "team1." + assignment->goalCheck.propertyKey);
}

void Assignments::afterInitialized() {
    addHudElements();
    Tarrows->tarrowsChanged.connect(this, [this] { later([this] { addHudElements(); }); });
    // The wave counter is visible anyway. As the team has its upgrade, nobody can buy it.
    if (Network->isServer() && lastWave() > 0 && !holds(GameWorld->boughtUpgrades, "team1.kolvwavecount"))
        GameWorld->serverAddUpgrade("kolvwavecount", "team1");
    auto root = GameWorld->upgrades.find("team1.assignments");
    if (!root || assignment->id.empty()) return;
    (*root)->more.set("overwriteTitleKey", "assignment." + assignment->id + ".title");
    (*root)->more.set("overwriteDescKey", "assignment." + assignment->id + ".desc");
}

// May be called again for new players: a HUD shows each element only once.
void Assignments::addHudElements() {
    if (timeLimit() > 0) Level->addHudElement("content/gamemode/assignments/FixedTimeLimitHud", "team1");
    if (isDelivery(*assignment)) Level->addHudElement("content/gamemode/shared/DeliveryHud", "team1");
}
std::vector<DeliveryLane> Assignments::deliveryLanes() const {
    return {{"team1." + assignment->goalCheck.propertyKey, assignment->goalCheck.expectedValue.real(), 3}};
}

double Assignments::getRunWeight(std::string_view teamId) {
    // The default of -1 stands for "no fixed weight". A stored 0 is a real value and makes the
    // weight 0.
    double fixed = Data->ofOr(teamId, ".monsters.fixedweight", -1).real();
    return fixed >= 0 ? fixed
                      : weightOf(teamId, 10 + Data->ofOr(teamId, ".monsters.additionalwaveweight", 0).real());
}

// ---- rules, on the host ----

void Assignments::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    // Values that change while a save is loading are not progress in the run, so they must neither
    // end it nor count as a wave.
    if (SaveGame->currentLoadingSavegame) return;
    if (assignment->goaltype == "property" && key == "team1." + assignment->goalCheck.propertyKey) {
        if (assignment->goalCheck.fulfilled("team1")) end("fulfilled");
    } else if (key == "team1.monsters.cycle")
        countWave(newValue.whole());
    else
        Super::propertyChanged(key, oldValue, newValue);
}

void Assignments::countWave(int64_t waves) {
    if (hasEnded()) return;
    // Compares for equality, so the last wave is acted on when the counter reaches it. Surviving
    // then leads to the final act, while a property goal is decided at once.
    if (double(waves) == lastWave()) {
        if (assignment->goaltype == "survive") startFinalAct();
        if (assignment->goaltype == "property") judge();
    }
    // Tested at each wave and not just the last, as an upgrade may be due in the middle of the
    // run.
    if (!missedDelivery().empty()) judge();
}

// The upgrade that the team should have bought by this wave; empty if none is missing.
std::string Assignments::missedDelivery() {
    // An upgrade with a `rounddue` of 4 is missing once the cycle reaches 4 and the team hasn't
    // bought it. Upgrades without that entry are passed over, and if several are late, the first
    // one found is named.
    for (auto [id, upgrade] : GameWorld->upgrades)
        if (auto due = upgrade->more.find("rounddue");
            due && of(".monsters.cycle", 0) >= due->real() && !holds(GameWorld->boughtUpgrades, id))
            return std::string(plainOf(id));
    return "";
}

void Assignments::frame(double dt) {
    Super::frame(dt);
    // `runTime` is in seconds, as is the limit: 20 minutes are 1200. Without a limit the clock
    // never ends the run.
    if (!hasEnded() && Network->isServer() && timeLimit() > 0 && GameWorld->runTime >= timeLimit()) judge();
}

// Ends the run, as time is up or a delivery is late. Only a "property" goal can have been reached now: all
// others end the run at once.
void Assignments::judge() {
    end(assignment->goaltype == "property" && assignment->goalCheck.fulfilled("team1") ? "fulfilled"
                                                                                       : "failed");
}

// ---- the end ----

Task Assignments::play(std::string how) {
    // Winning by survival is played like a fulfilled goal. Any other "won", and "fallen", are left
    // to the base class.
    bool hasSurvived = how == "won" && assignment->goaltype == "survive",
         isFulfilled = how == "fulfilled" || hasSurvived;
    if (!isFulfilled && how != "failed") co_return void(RelicRun::play(how));
    Level->moveHudOut();
    Level->stage->stopTarrowInput();
    // Now, as players may close the game before the panel opens.
    if (isFulfilled)
        GameWorld->handleGameWon({{"assignment-id", assignment->id}});
    else if (Network->isServer())
        SaveGame->deleteAutosave();
    stopNights();
    isFulfilled ? Audio->startEnding() : Audio->sound("lose");
    // If `rest` gives false, the rest of the ending is dropped: no panel opens and a loss isn't
    // handled. A win has already been handled above.
    if (!co_await rest(hasSurvived ? 3 : 2.5)) co_return;
    if (!isFulfilled) {
        for (auto& [team, kolv] : Level->kolvsByTeamId)
            if (kolv) kolv->collapsed = true; // keeps the Kolv standing, as no monster has destroyed it
        GameWorld->handleGameLost();
        if (Tarrow* first = Tarrows->first()) first->show();
    }
    showPanel();
}

void Assignments::rewardWin() {
    if (relicRetrieved) Super::rewardWin();
    if (auto first = Level->loadout->tarrow(); first && isChallenge())
        unlockSkin(first->tarrowId, "challengeskin");
    if (GameWorld->isCoop() && !isHostile()) unlockSkinHere("coopskin");
}

// An assignment is worth one badge, or two in challenge mode. Badges from earlier wins don't count again.
int Assignments::updateAssignmentsProgress() const {
    if (assignment->id.empty()) return 0;
    int& progress = GameWorld->assignmentProgress[assignment->id];
    // A challenge win with a progress of 1 earns one more badge. A regular win with a progress of
    // 2 would give -1, which becomes 0, so progress never shrinks.
    int earned = std::max(0, (isChallenge() ? 2 : 1) - progress);
    progress += earned;
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        auto needed = traitOf(tarrow->techId, "assignmentsforskin").as<Ids>();
        auto isDone = [](auto& id) {
            auto known = GameWorld->assignmentProgress.find(id);
            return known != GameWorld->assignmentProgress.end() && known->second > 0;
        };
        // One badge for each listed assignment is enough. The test for an empty list is needed, as
        // `all_of` is true for it and would unlock the skin for nothing.
        if (!needed.empty() && std::ranges::all_of(needed, isDone)) {
            unlockSkin(tarrow->techId, "assignmentskin");
            break;
        }
    }
    return earned;
}

void Assignments::keepRewards() {
    // The number is kept for the panel, as asking again would give 0: the progress has been raised
    // by then.
    earnedBadges = updateAssignmentsProgress();
    Super::keepRewards();
}

EndingPanel* Assignments::makePanel() {
    auto panel = makeScene<AssignmentPopup>("content/gamemode/assignments/RunFinishedPopup");
    panel->assignment = assignment;
    panel->earnedMedals = earnedBadges;
    panel->missedDelivery = missedDelivery();
    panel->init(Network->isServer());
    return panel;
}
