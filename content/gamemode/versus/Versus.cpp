/*
 * Holds the rules and the ending of a run between two teams. On the host, init listens to a few
 * properties of each team, and propertyChanged turns their changes into the end of the run, a
 * choice after a relic, or a disruption for the other team. The end is passed on as a text that
 * names the losing team; play takes `loser` from it, and makePanel needs that for the last panel.
 * In a race for iron, afterInitialized also sets up the meters and each team's delivery upgrade.
 */
#include "content/gamemode/versus/Versus.h"
#include "content/gamemode/versus/VersusPopup.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/RunState.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/audio/Audio.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

REGISTER(Versus, c) {}

namespace {
// The contribution key begins with a dot, so a team's name goes directly in front:
// "team1.versus.ironcontribution".
constexpr std::string_view TEAMS[] = {"team1", "team2"}, DELIVERY_UPGRADE = "versussendiron",
                           CONTRIBUTION_KEY = ".versus.ironcontribution";
std::string winCondition() {
    return Level->loadout->modeConfig.get(Const::MODE_CONFIG_VERSUS_WINCONDITION).text();
}
double of(std::string_view team, std::string_view key, double otherwise) {
    return Data->ofOr(team, key, otherwise).real();
}
// A team's own modifier takes precedence over the common one, which in turn falls back to 1.
double ironCost(std::string_view teamId) {
    return of(teamId, ".upgrademodifiers.cost.iron", of("", "upgrademodifiers.cost.iron", 1));
}
} // namespace

std::string Versus::otherTeam(std::string_view teamOrKey) {
    // Whatever doesn't start with "team1" counts as the second team, so the answer is "team1" even
    // for an empty text.
    return teamOrKey.starts_with("team1") ? "team2" : "team1";
}
bool Versus::isForIron() { return winCondition() == Const::MODE_VERSUS_WINCONDITION_IRONDELIVERY; }
double Versus::ironGoal(std::string_view teamId) { return Const::VERSUS_IRONDELIVERY_WIN * ironCost(teamId); }

void Versus::init() {
    Super::init();
    // Other machines don't listen, so the host alone decides who has lost.
    if (!Network->isServer()) return;
    // Each of these endings is told apart in propertyChanged, where the last branch takes whatever
    // is left. A key added here needs a branch of its own there, or its rise counts as a
    // disruption.
    for (auto team : TEAMS)
        for (auto key :
             {".kolv.health", ".inventory.relic", ".versus.ironcontribution", ".versus.disruptioncounter"})
            Data->listen(this, std::string(team) + key);
    Lobby->memberRemoved.connect(this, &Versus::onMemberRemoved);
}

void Versus::afterInitialized() {
    for (auto& team : Level->teams)
        if (auto root = GameWorld->upgrades.find(team, ".versus"))
            (*root)->more.set("overwriteDescKey", "loadout.versus.condition." + winCondition() + ".desc");
    // An unknown condition is only logged. The run then goes on as a deathmatch, since the fall of
    // a Kolv ends it under any condition.
    if (isForIron())
        prepareIronDelivery();
    else if (winCondition() != Const::MODE_VERSUS_WINCONDITION_DEATHMATCH)
        Logger->error("unknown win condition '" + winCondition() + "'", "Versus.afterInitialized");
}

// Twenty deliveries always win. Teams that pay more iron for everything also deliver more each time, so the
// amount is set in each team's copy of the upgrade.
void Versus::prepareIronDelivery() {
    auto addMeters = [] { Level->addHudElement("content/gamemode/shared/DeliveryHud", ""); };
    addMeters();
    // The lanes take their colours from each team's first player, so the meters are requested
    // again when the Tarrows change.
    Tarrows->tarrowsChanged.connect(this, [this, addMeters] { later(addMeters); });
    for (auto& team : Level->teams) {
        std::string limit = team + ".versus-iron";
        // The limit is opened before the available upgrades are updated, and the team's copy is
        // looked up after that. A team without a copy is skipped.
        if (!GameWorld->isUpgradeLimitAvailable(limit)) GameWorld->setUpgradeLimitAvailable(limit);
        GameWorld->updateAvailableUpgrades(team);
        auto load = GameWorld->upgrades.find(team + ".", DELIVERY_UPGRADE);
        auto common = Data->find(Data->upgrades, DELIVERY_UPGRADE);
        if (!load || !common) continue;
        // The same index is used for both lists, so the team's copy must keep the order and number
        // of the common property changes. The amount is worked out from the common record, so
        // repeating this doesn't multiply it twice: a common amount of 10 at an iron cost of 1.5
        // gives 15 each time.
        for (size_t i = 0; i < common->propertychanges.size(); ++i)
            if (auto& change = (*load)->propertychanges[i]; change.key.ends_with(CONTRIBUTION_KEY))
                change.value = common->propertychanges[i].value.real() * ironCost(team);
    }
}

// Each bar has the colour of the team's first player.
std::vector<DeliveryLane> Versus::deliveryLanes() const {
    std::vector<DeliveryLane> lanes;
    for (auto& team : Level->teams) {
        auto& tarrows = Tarrows->getAllOfTeam(team);
        std::string colour = tarrows.empty() ? team == "team1" ? "color0" : "color2" : tarrows[0]->colorId;
        // The last digit of the colour's name picks the bar's colour: "color2" gives 2, and
        // anything outside 0 to 3 is clamped. A team without players gets 0 or 2.
        lanes.push_back(
            {team + std::string(CONTRIBUTION_KEY), ironGoal(team), clamp(colour.back() - '0', 0, 3)});
    }
    return lanes;
}

// ---- rules, on the host ----

void Versus::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    // The first decision stands, and values restored from a savegame don't count as events.
    if (hasEnded() || SaveGame->currentLoadingSavegame) return;
    std::string team = key.substr(0, key.find('.'));
    bool rose = newValue.real() > oldValue.real();
    if (key.ends_with(".kolv.health")) {
        // Without a maximum above zero the Kolv's health isn't set up yet, and a value of 0 is no
        // fall.
        if (newValue.real() <= 0 && of(team, ".kolv.maxhealth", 0) > 0) end("fallen." + team);
    } else if (key.ends_with(CONTRIBUTION_KEY)) {
        constexpr double ROUNDING_ERROR = 1e-6; // twenty deliveries may add up to a little less than the goal
        // The end names the loser, so when team1 reaches its goal the text is "beaten.team2".
        if (isForIron() && newValue.real() >= ironGoal(team) - ROUNDING_ERROR)
            end("beaten." + otherTeam(team));
    } else if (key.ends_with(".inventory.relic")) {
        // Only a gain counts; a relic taken out of the inventory triggers nothing.
        if (rose) relicReturned(team);
    } else if (rose)
        Data->event(otherTeam(team) + ".versus.disruption");
}

// In versus a relic doesn't win: its team chooses how to strengthen the other team's monsters.
void Versus::relicReturned(const std::string& teamId) const {
    std::string carrier = teamId + ".lastreliccarrier.playerid", playerId = Data->ofOr(carrier, "").text();
    if (playerId.empty())
        return Logger->error(formatted("Would like to open corruption popup for team '%s', but cannot find a "
                                       "player id set for property '%s'.",
                                       teamId, carrier),
                             "Versus.propertyChanged");
    Level->stage->queueChoice(std::string(Const::RELIC), teamId, playerId);
}

double Versus::getRunWeight(std::string_view teamId) {
    std::string other = otherTeam(teamId);
    double cycle = of(teamId, ".monsters.cycle", 0);
    int difficulty = Level->difficulty(teamId);
    // Difficulty delays the exponential part here but raises the whole weight by a tenth per step
    // further down. In cycle 5 at difficulty 0 this is 2^0.24 * 35 + 50, rounded to 91. At
    // difficulty 2 it is 2^0.12 * 35 + 50, rounded to 88, which the later factor 1.2 turns into
    // 105.6 if no other modifier applies.
    double cycles = roundHalfAway(std::pow(2, (cycle - (1 + difficulty)) * 0.06) * cycle * 7 + cycle * 10);
    // The sums come first, so the factors below also apply to them. The values under ".versus" are
    // read from the other team: what it has gained there makes this team's waves heavier.
    double weight =
        of(teamId, ".monstermodifiers.additionalrunweight", 0) + of(other, ".versus.additivewave", 0) +
        cycles * of(teamId, ".monstermodifiers.cyclesrunweightmodifier", 1) + GameWorld->additionalRunWeight;
    weight *= of(teamId, ".monstermodifiers.totalrunweightmodifier", 1) *
              (1 + of(other, ".versus.multiplicativeewave", 0));
    weight *= (1 + 0.1 * difficulty) * of(teamId, ".monsters.strengthmodfromplayercount", 1);
    // In cycle 0 the part that depends on cycles is 0, so this minimum keeps the weight from
    // vanishing.
    return std::max(15.0, weight);
}

// Ends the session when a team has no players left.
void Versus::onMemberRemoved(const MemberPtr& leaving) {
    if (hasEnded()) return;
    for (int team : {1, 2}) {
        // The leaving member may still be in the list and is therefore left out of the count.
        if (std::ranges::any_of(Lobby->members,
                                [&](auto& member) { return member != leaving && member->teamId == team; }))
            continue;
        SaveGame->saveRollingSavegame(true);
        // Returning at the first empty team means that the run is saved and the session closed
        // just once.
        return Network->later([] { Network->networkTeamEmptyClose(); });
    }
}

// ---- the end ----

Task Versus::play(std::string how) {
    // `how` is taken by value, as a coroutine outlives the call that starts it and a reference
    // could dangle after the first wait.
    loser = plainOf(how);
    bool fell = how.starts_with("fallen");
    stopNights();
    Level->stage->fadeOutTime = 2.5;
    Audio->stopBattleMusic();
    Level->stage->stopTarrowInput();
    // The host ends the waves one after the other: after 5 seconds for team1, after 10 for team2.
    if (Network->isServer())
        for (int i : {0, 1})
            after(5 * (i + 1), [team = TEAMS[i]] { Data->apply(team, ".monsters.wavepresent", false); });
    Level->moveHudOut();
    GameWorld->handleGameWon(); // called on all machines, as one team always wins
    // If the wait reports false, the ending stops here and nothing below is touched.
    if (!co_await rest(Level->stage->playGameLostAnimation())) co_return;
    Audio->startEnding();
    for (auto team : TEAMS) sendMonstersHome(std::string(team));
    if (fell) {
        tellEnd(loser);
        // Loops over a copy, so a change to the team's list during onGameLost can't upset the
        // loop. A team beaten in the race for iron skips this, as its Kolv still stands.
        for (Tarrow* tarrow : std::vector(Tarrows->getAllOfTeam(loser))) tarrow->onGameLost();
    }
    if (co_await rest(4)) showPanel();
}

EndingPanel* Versus::makePanel() {
    auto panel = makeScene<VersusPopup>("content/gamemode/versus/RunFinishedPopup");
    // Set before init, so that the panel knows the loser while it is being filled.
    panel->losingTeam = loser;
    panel->init(Network->isServer());
    return panel;
}
