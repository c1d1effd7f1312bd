// Choices of single modes: assignments and the rewards for their badges, special rules, two teams.
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Sides.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/OrderPopup.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

namespace {
// The order matters: `dealTeams` picks a team by its index, and takes the first where all play
// together.
constexpr std::string_view TEAMS[] = {"team1", "team2"};
bool isTeam(std::string_view id) { return std::ranges::find(TEAMS, id) != std::end(TEAMS); }
bool plays(std::string_view modeId) { return Level->loadout->modeId == modeId; }
bool hasTwoTeams() { return teamsIn(Level->loadout->modeId) > 1; }

void set(std::string_view key, const Value& value) { Level->loadout->modeConfig.set(key, value); }
Ids listed(const std::string& key) { return Level->loadout->modeConfig.get(key).as<Ids>(); }
// Drops the id before it adds it, so an id that is switched on twice is listed once and moves to
// the end.
void list(const std::string& key, const std::string& id, bool isOn) {
    Ids ids = listed(key);
    dropOne(ids, id);
    if (isOn) ids.push_back(id);
    set(key, ids);
}

// A player's colour is kept in two places: in the player's Member, which the Lobby sends to all machines, and
// in the loadout's record of the Tarrow.
void dress(LoadoutTarrow& record, const std::string& colour) {
    // The Tarrow and the Member may both be missing; the record is then changed alone. Callers
    // send the lobby update afterwards, as this does not.
    record.colorId = colour;
    if (record.tarrow) record.tarrow->setSkin(record.tarrow->skinId, colour);
    if (auto member = Lobby->getMemberByPlayerId(record.playerId))
        member->colorId = Utils::encodeColorId(colour);
}
void enlist(LoadoutTarrow& record, const std::string& teamId) {
    // Sets the team in the same three places as `dress` does the colour. The callers run
    // `Tarrows->updateTeams` and the lobby update once the players are dealt with.
    record.teamId = teamId;
    if (record.tarrow) record.tarrow->setTeam(teamId);
    if (auto member = Lobby->getMemberByPlayerId(record.playerId))
        member->teamId = Utils::encodeTeamId(teamId);
}
} // namespace

// ---- assignments ----

bool LoadoutChoices::isOpenAssignment(std::string_view id) {
    auto record = Data->find(Data->assignments, id);
    auto& unlocks = *GameWorld->unlocks;
    // The pointer is tested first, as the rest reads it. Tier 3 opens at an assignment progress of
    // 3.
    return record && !record->hidden && holds(unlocks.getUnlockedAssignments(), id) &&
           record->tier <= unlocks.getAssignmentProgress();
}

// Restores the difficulty and the free gadgets that players chose for this assignment the last time.
void LoadoutChoices::restoreAssignment() {
    std::string id = Level->loadout->modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT).text();
    // An assignment that is not open is cleared, and the other settings stay as they were. Past
    // this line its record exists, which the lookup for `freeGadgets` relies on.
    if (!isOpenAssignment(id)) return set(Const::MODE_CONFIG_ASSIGNMENT, "");
    // Without an earlier choice the challenge is off; `setChallengeMode` stores true, which reads
    // as 1 here.
    auto known = GameWorld->lastChosenAssignmentDifficulty.find(id);
    set(Const::MODE_CONFIG_ASSIGNMENT_CHALLENGE_MODE,
        known != GameWorld->lastChosenAssignmentDifficulty.end() && known->second == 1);
    // A copy: the remembered list keeps its length and its empty places, while this one is cut to
    // fit. With two free gadgets, a remembered `a, empty, c` becomes `a, empty` and then just `a`,
    // which all kolvs get.
    Ids gadgets = GameWorld->usedAssigmentsGadgets[id];
    gadgets.resize(size_t(Data->find(Data->assignments, id)->freeGadgets));
    std::erase_if(gadgets, [](auto& gadget) { return gadget.empty() || !isUnlocked(gadget); });
    for (auto& kolv : Level->loadout->kolvs) kolv->additionalGadgets = gadgets;
}

void LoadoutChoices::assignmentSelected(std::string id) {
    if (!allows("an assignment", plays(Const::MODE_ASSIGNMENTS) && isOpenAssignment(id))) return;
    // Compared before the new id is stored, so choosing the same assignment again makes no sound.
    if (Level->loadout->modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT) != Value(id))
        networkSound("loadout_assignment_on");
    set(Const::MODE_CONFIG_ASSIGNMENT, id);
    // Reads the id from the settings, so it must follow the line above.
    restoreAssignment();
    updateClientLoadout();
}

void LoadoutChoices::setChallengeMode(bool isChallenge) {
    std::string id = Level->loadout->modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT).text();
    if (!allows("a challenge", plays(Const::MODE_ASSIGNMENTS) && Data->assignments.find(id))) return;
    networkSound(isChallenge ? "loadout_assignment_challenge" : "loadout_assignment_regular");
    GameWorld->lastChosenAssignmentDifficulty[id] = isChallenge;
    set(Const::MODE_CONFIG_ASSIGNMENT_CHALLENGE_MODE, isChallenge);
    updateClientLoadout();
}

// Chooses one of the free gadgets of an assignment. An empty id clears its place; the others keep theirs.
void LoadoutChoices::requestSelectAdditionalGadget(std::string id, int place) {
    auto& unlocks = *GameWorld->unlocks;
    // Outside assignments there are no places, so each request is refused. Inside, the place is
    // checked before the gadget list is asked for it.
    int places = plays(Const::MODE_ASSIGNMENTS) ? unlocks.getAssignmentFreeGadgets() : 0;
    bool isThere = place >= 0 && place < places;
    if (!allows("a free gadget",
                isThere && (id.empty() || holds(GameWorld
                                                    ->getPossibleAdditionalGadgets(
                                                        place, "team1", unlocks.getAssignmentUpgradeLimits())
                                                    .availableGadgets,
                                                id))))
        return;
    // A reference, so the change stays in the remembered list. It is resized first because it may
    // be new and empty, and writing to `place` needs that length. `restoreAssignment` then derives
    // the kolvs' lists from it.
    Ids& used =
        GameWorld
            ->usedAssigmentsGadgets[Level->loadout->modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT).text()];
    used.resize(size_t(places));
    used[size_t(place)] = id;
    restoreAssignment();
    updateClientLoadout();
}

// Guests may switch rewards on and off that the host has bought. Only the host buys them, with its own
// badges.
void LoadoutChoices::rewardSelected(std::string id) {
    auto& unlocks = *GameWorld->unlocks;
    auto reward = Data->find(Data->rewards, id);
    auto status = unlocks.getRewardStatus(id);
    bool isBought = status != Unlocks::LOCKED,
         canBuy = reward && net().sender() == HOST && reward->badges <= unlocks.getAvailableBadges();
    if (!allows("a reward", reward && holds(unlocks.getUnlockedRewards(), id) && (isBought || canBuy)))
        return;
    // Turns an enabled reward off, unless its data forbid that with `disable_toggle`. A fresh
    // purchase is LOCKED here and so ends up ENABLED at once.
    bool goesOff = status == Unlocks::ENABLED && !reward->more.get("disable_toggle", false);
    GameWorld->setAssignmentRewardStatus(id, goesOff ? Unlocks::UNLOCKED : Unlocks::ENABLED);
    // `isBought` holds the state before the change, so only a new purchase is saved here and gets
    // the animation below.
    if (!isBought) SaveGame->saveRollingMetaState();
    updateClientLoadout();
    if (isBought)
        networkSound(goesOff ? "gui_back" : "gui_confirm");
    else
        Network->rpcIfState(remote(this, &LoadoutChoices::playUnlockRewardAnimation, id), LOADOUT_STAGE_SYNC,
                            HERE_TOO);
}
// Emits `rewardBought`, to which LoadoutPanels connects `celebrate`.
void LoadoutChoices::playUnlockRewardAnimation(std::string id) { rewardBought(id); }

// ---- special rules ----

void LoadoutChoices::runModifierSelected(std::string id, bool isOn) {
    constexpr std::string_view PREFIX = "worldmodifier";
    // The unlocked list holds names without the prefix: `worldmodifierabc` is looked up there as
    // `abc`. The prefix is tested first, as `substr` throws for an id shorter than it. A rule that
    // stands idle cannot be switched on, but can still be switched off.
    bool isKnown = id.starts_with(PREFIX) && Data->worldModifiers.find(id) &&
                   holds(GameWorld->unlockedRunModifiers, id.substr(PREFIX.size())) &&
                   !(isOn && standsIdle(id));
    if (!allows("a special rule", traitOf(Level->loadout->modeId, "runmodifiers") && isKnown)) return;
    networkSound(isOn ? "loadout_modifier_selected" : "loadout_modifier_deselected");
    list(std::string(Const::MODE_CONFIG_WORLDMODIFIERS), id, isOn);
    dropIdleChoices();
    updateClientLoadout();
}

void LoadoutChoices::setFriendlyMode(bool isOn) {
    if (!allows("a run among friends", plays(Const::MODE_PRESTIGE))) return;
    networkSound("gui_select");
    set(Const::MODE_CONFIG_PRESTIGE_FRIENDLY_MODE, isOn);
    updateClientLoadout();
}

// ---- the order of finds ----

void LoadoutChoices::requestOpenProModePopup(std::string playerId) {
    // `sorter` holds the id of the player who is ordering finds and is empty otherwise, so one
    // player at a time can do it.
    bool isFree = sorter.empty() && Tarrows->getTarrow(playerId);
    if (allows("the order of finds",
               plays(Const::MODE_PRESTIGE) && isUnlocked(Const::MODE_PRESTIGE_PRO) && isFree))
        tellSorter(playerId);
}
void LoadoutChoices::setServerCustomSettings(Dict settings) {
    // Only a sender that controls the sorter may set an order, and none is taken while nobody
    // sorts.
    if (!allows("an order of finds", !sorter.empty() && Network->senderControls(sorter))) return;
    GameWorld->deserializeCustomSettings(OrderPopup::cleaned(settings));
    // An empty id ends the ordering, so that another player may begin.
    tellSorter("");
    updateClientLoadout();
}
void LoadoutChoices::tellSorter(const std::string& playerId) {
    Network->rpcIfState(remote(this, &LoadoutChoices::setSorter, playerId), LOADOUT_STAGE_SYNC, HERE_TOO);
}
void LoadoutChoices::setSorter(std::string playerId) {
    // `exchange` stores the new id and gives back the old one, so the signal is sent only on a
    // change, and its listeners already find the new value. An empty id is told too.
    if (std::exchange(sorter, playerId) != playerId) sorterChosen(playerId);
}

// ---- two teams ----

// In versus, players join the two teams in turn, unless both teams have players already. In other modes all
// players are one team, and their colours differ as far as the four colours allow.
void LoadoutChoices::dealTeams() {
    auto& records = Level->loadout->tarrows;
    bool isVersus = hasTwoTeams();
    auto has = [&](std::string_view team) {
        return std::ranges::find(records, team, &LoadoutTarrow::teamId) != records.end();
    };
    // Fixed before the loop, since dealing the first two players would itself make it true.
    bool isDealt = isVersus && has("team1") && has("team2");
    // Stands before the early return, so both teams are open again even without players.
    for (auto team : TEAMS) Level->loadout->modeConfig.erase(sideKey("closed", team));
    if (records.empty()) return;
    for (size_t i = 0; i < records.size(); ++i) {
        LoadoutTarrow& record = *records[i];
        // Records 0 and 2 go to `team1`, 1 and 3 to `team2`; without versus all go to `team1`.
        if (!isDealt) enlist(record, std::string(TEAMS[isVersus ? i % 2 : 0]));
        // Looks at earlier records only, so the first wearer keeps a colour and later ones change.
        bool isTaken = std::any_of(records.begin(), records.begin() + int64_t(i),
                                   [&](auto& other) { return other->colorId == record.colorId; });
        if (isVersus)
            dress(record, sideColour(*Level->loadout, record.teamId));
        else if (isTaken)
            dress(record, Utils::decodeColorId(Utils::getNextPlayerColor()));
    }
    Tarrows->updateTeams();
    Lobby->sendLobbyUpdate();
}

void LoadoutChoices::setVersusWinCondition(std::string id) {
    bool isIron = id == Const::MODE_VERSUS_WINCONDITION_IRONDELIVERY;
    if (!allows("a way to win",
                hasTwoTeams() && (isIron || id == Const::MODE_VERSUS_WINCONDITION_DEATHMATCH)))
        return;
    networkSound(isIron ? "loadout_versus_condition_iron" : "loadout_versus_condition_lastteam");
    set(Const::MODE_CONFIG_VERSUS_WINCONDITION, id);
    updateClientLoadout();
}

void LoadoutChoices::setTarrowTeam(std::string playerId, std::string teamId) {
    auto& records = Level->loadout->tarrows;
    auto known = std::ranges::find(records, playerId, &LoadoutTarrow::playerId);
    bool isOpen = hasTwoTeams() && isTeam(teamId) && !isSideClosed(*Level->loadout, teamId);
    if (!allows("a team", isOpen && known != records.end())) return;
    networkSound("gui_select");
    enlist(**known, teamId);
    dress(**known, sideColour(*Level->loadout, teamId));
    Tarrows->updateTeams();
    // The move may have emptied a closed team.
    openEmptySides();
    Lobby->sendLobbyUpdate();
    updateClientLoadout();
}

// A closed team without players could never be opened again, as only its own players can do that.
bool LoadoutChoices::openEmptySides() {
    // Becomes true if a team was opened. A team that has a player stays closed.
    bool isAny = false;
    for (auto team : TEAMS) {
        if (!isSideClosed(*Level->loadout, team) || !Tarrows->getAllOfTeam(team).empty()) continue;
        Level->loadout->modeConfig.erase(sideKey("closed", team));
        isAny = true;
    }
    return isAny;
}

void LoadoutChoices::setColor(std::string colour, std::string teamId) {
    constexpr std::string_view COLOURS[] = {"color0", "color1", "color2", "color3"};
    bool isKnown = std::ranges::find(COLOURS, colour) != std::end(COLOURS) && isTeam(teamId);
    if (!allows("a colour", hasTwoTeams() && isKnown)) return;
    if (sideColour(*Level->loadout, teamId == "team1" ? "team2" : "team1") == colour)
        return networkSound("gui_err", teamId); // the other team wears that colour
    networkSound("gui_select", teamId);
    set(sideKey("colour", teamId), colour);
    for (auto& record : Level->loadout->tarrows)
        if (record->teamId == teamId) dress(*record, colour);
    Lobby->sendLobbyUpdate();
    updateClientLoadout();
}

void LoadoutChoices::setOpenClosedToggle(bool isOpen, std::string teamId) {
    bool isOtherClosed = isSideClosed(*Level->loadout, teamId == "team1" ? "team2" : "team1");
    if (!allows("a closed team", hasTwoTeams() && isTeam(teamId))) return;
    // With `team2` closed, closing `team1` is refused with an error sound, while opening passes.
    if (!isOpen && isOtherClosed) return networkSound("gui_err", teamId); // one team must stay open
    networkSound(isOpen ? "loadout_team_open" : "loadout_team_close");
    set(sideKey("closed", teamId), !isOpen);
    updateClientLoadout();
}

void LoadoutChoices::versusModifierSelected(std::string id, bool isOn, std::string teamId) {
    // Each team has its own list, under the setting's name with the team's id at its end.
    std::string key = std::string(Const::MODE_CONFIG_VERSUSMODIFIERS) + teamId;
    Ids chosen = listed(key);
    // The limit counts only for a rule that is new to the list: switching off, or choosing a held
    // rule again, passes even when it is full.
    bool isKnown = hasTwoTeams() && isTeam(teamId) && Data->versusModifiers.find(id),
         hasRoom = !isOn || holds(chosen, id) || chosen.size() < MOST_VERSUS_MODIFIERS;
    if (!allows("a rule of a team", isKnown && hasRoom)) return;
    networkSound(isOn ? "loadout_modifier_selected" : "loadout_modifier_deselected", teamId);
    list(key, id, isOn);
    updateClientLoadout();
}
