// Cheats for resources, waves, the Kolv's health, upgrades and monsters.
#include "content/gadgets/cobaltbomb/CobaltBomb.h"
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/kolv/Foes.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/FlowBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Offers.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "stages/level/cheats/Cheats.h"
#include "systems/network/Network.h"

namespace {
// A typical run: the iron in stock at each wave, and the run's weight, from which the strength of the wave is
// calculated.
constexpr int CONTROL_IRON[] = {0,   10,  15,  21,  27,  33,  39,  45,  52,  59,  67,  75,  83,  91,  99, 108,
                                117, 127, 136, 145, 155, 165, 174, 184, 193, 201, 210, 218, 226, 233, 239};
// Must have as many entries as CONTROL_IRON, as one index reads both and is limited only by the
// size of that table. Both have 31, for waves 0 to 30. Wave 10, for example, means 67 iron and a
// weight of 236.
constexpr int CONTROL_WEIGHT[] = {19,  35,  57,  79,  101, 123, 144, 166, 190, 212, 236,
                                  261, 287, 310, 335, 361, 387, 414, 441, 468, 496, 524,
                                  552, 578, 606, 634, 660, 687, 716, 744, 770};

// connectFinds splits this at the spaces. The literals are joined without a gap, so each line
// except the last has to end with a space; otherwise the ids on both sides of the break would
// merge into one.
constexpr std::string_view ALL_ELEMENTS =
    "kolv2 tarrow2 orchard orchard-battle2 repellent repellent-battle2 repellent-battle3 shield-battle2 "
    "shield-battle3 prestige prestige-provocation prestige-countdown world2 world3 world4 world5 "
    "regular-medium regular-large regular-huge";

// `wanted` gets the id and the record and decides if the id goes in. Sorting gives the lists on
// the panel a steady alphabetical order, whatever the order of the table.
Ids idsOf(const KeyTable<UpgradeRecord>& records, auto wanted) {
    Ids ids;
    for (auto [id, record] : records)
        if (wanted(id, *record)) ids.emplace_back(id);
    std::ranges::sort(ids);
    return ids;
}
} // namespace

void Cheats::connectStock() {
    press("AddIronButton", [this] { give("iron", 30); });
    press("AddWaterButton", [this] { give("water", 10); });
    press("AddSandButton", [this] { give("sand", 10); });
    // Makes names such as "clear_iron_button". These buttons set the stock to 0, while the ones
    // above add to it.
    for (std::string resource : {"iron", "water", "sand"})
        press("clear_" + resource + "_button",
              [=, this] { Data->apply(ofTeam("inventory." + resource), 0); });
    press("StartFinaleButton", [this] { give("relic", 1); });
    // Goes to team1 even if another team is chosen, unlike the stock buttons, which use ofTeam.
    press("PrestigeScoreButton", [] { Data->changeByInt("team1.prestige.score", 10000); });
}

void Cheats::connectWaves() {
    // These change only the additional weight, which has no lower limit here and may become
    // negative. For an exact weight there is the override in overrideRun.
    press("RunWeightLowerButton", [] { GameWorld->additionalRunWeight -= 50; });
    press("RunWeightRaiseButton", [] { GameWorld->additionalRunWeight += 50; });
    press("run_weight_raise_button_2", [] { GameWorld->additionalRunWeight += 1000; });
    // Stops at 0, so a run that is 45 seconds old goes back to 0 and not to -15.
    press("run_time_minus", [] { GameWorld->runTime = std::max(0.0, GameWorld->runTime - 60); });
    press("run_time_plus", [] { GameWorld->runTime += 60; });
    press("NextWaveButton", [this] {
        // Directors that were switched off are switched on again first, for every team, and the
        // toggle is set to match without running its handler. Only then does the cooldown of the
        // chosen team drop to 0, so other teams keep theirs.
        eachDirector(true, [](Monsters& monsters) { monsters.disabled = false; });
        descendant<Toggle>("DisableWavesButton")->setOnSilently(false);
        Data->apply(ofTeam("monsters.wavecooldown"), 0);
    });
    // Only raises the chosen team's cycle by one. It neither starts a wave nor removes the present
    // one.
    press("SkipWaveButton", [this] { Data->changeByInt(ofTeam("monsters.cycle"), 1); });
    press("KillWaveButton",
          [this] { eachDirector(false, [](Monsters& monsters) { monsters.instantlyKillWave(); }); });
    // Reaches monsters of every team through their group, whereas KillWaveButton goes through the
    // directors of the chosen team only.
    press("HitAllMonsters",
          [] { tree().each<Hittable>("monster", [](Hittable& monster) { monster.hit("cheat", 2000, 0); }); });
    // Sets only how the toggle looks at the start: on in developer mode. The directors are changed
    // by the handler below, when someone uses the toggle.
    descendant<Toggle>("DisableWavesButton")->setOnSilently(GameWorld->devMode);
    onToggle("DisableWavesButton",
             [this](bool on) { eachDirector(true, [on](Monsters& monsters) { monsters.disabled = on; }); });
    onToggle("WaveAmbienceButton", [](bool on) { GameWorld->forceBattleAmbienceEnabled = on; });
    descendant<Toggle>("EnableCheatDetectionButton")->setOnSilently(GameWorld->runCheatDetection);
    onToggle("EnableCheatDetectionButton", [](bool on) { GameWorld->runCheatDetection = on; });
}

void Cheats::connectHealth() {
    // The numbers are shares of the maximum health, so "1HealthButton" means 1%: with a maximum of
    // 800 it leaves 8.
    for (auto [button, share] : {std::pair("0HealthButton", 0.0),
                                 {"1HealthButton", 0.01},
                                 {"50HealthButton", 0.5},
                                 {"100HealthButton", 1.0}})
        press(button, [=, this] { setHealth(share); });
    onToggle("LockHealthButton", [](bool on) {
        // The lock applies to every team, while the buttons above change only the chosen team's
        // health.
        for (auto& team : Level->teams) Data->apply(team, ".kolv.healthlocked", on);
    });
    press("RelicBombButton", [this] { explodeRelic(); });
}

void Cheats::connectUpgrades() {
    // Reads the teams when a button is pressed, so a change of the chosen team after connecting
    // counts. The lambdas below copy `buy` and the ids, as both are local to this method.
    auto buy = [this](const Ids& ids, bool forAllTeams) {
        for (auto& team : forAllTeams ? Level->teams : Ids{targetedTeamId})
            for (auto& id : ids) buyUpgrade(id, team);
    };
    const std::pair<const char*, Ids> SETS[] = {
        {"ButtonHud", {"kolvwavemeter", "kolvwavecount", "kolvresourcecounters", "kolvhealthmeter"}},
        {"ButtonDrill", {"drill4"}},
        {"ButtonMove", {"jetpackspeed4", "jetpackstrength4"}},
        {"ButtonKolv", {"laserstrength2", "lasermove1"}}};
    for (auto& [button, ids] : SETS) {
        // The HUD set goes to the chosen team only, the other sets to every team.
        bool forAllTeams = std::string_view(button) != "ButtonHud";
        press(button, [=, ids = ids] { buy(ids, forAllTeams); });
        // Each round of the loop connects one more handler to the same button, so a single press
        // of "ButtonAll" buys all the sets, each for the same teams as its own button.
        press("ButtonAll", [=, ids = ids] { buy(ids, forAllTeams); });
    }
}

void Cheats::connectFinds() {
    // Worked out once, when the panel is connected: gadgets already bought by then are left out,
    // and later purchases don't shorten the list. Any type that contains "gadget" counts.
    Ids gadgets = idsOf(Data->gadgets, [](auto& id, const Upgrade& record) {
        return !holds(GameWorld->boughtUpgrades, id) && record.type.find("gadget") != record.type.npos;
    });
    Ids supplements = idsOf(Data->supplements, [](auto&, const Upgrade&) { return true; });
    fillList("GadgetList", gadgets, [=, this](size_t item) { addItem(gadgets[item]); });
    fillList("SupplementList", supplements, [=, this](size_t item) { addItem(supplements[item]); });
    // These add every listed id directly to GameWorld, without a team. They don't pass through
    // addItem, so addedGadgets stays as it is and the list buttons aren't disabled.
    for (auto& [button, ids] :
         {std::pair("UnlockAllGadgetsButton", gadgets), {"unlock_all_supplements_button", supplements}})
        press(button, [ids = ids] {
            for (auto& id : ids) GameWorld->addUpgrade(id);
        });
    for (auto [button, type] :
         {std::pair("AddArtifact1Button", Const::GADGET), {"AddSupplementButton2", Const::POWERCORE}})
        press(button, [this, type = std::string(type)] {
            // Only the server queues the choice. The team is read at the press, while the type was
            // copied into a string when the button was connected.
            if (Network->isServer()) Level->stage->queueChoice(type, targetedTeamId, "");
        });
    press("UnlockAllButton", [] {
        for (auto& id : split(ALL_ELEMENTS, " ")) GameWorld->unlockElement(id);
    });
}

void Cheats::connectMonsters() {
    // Each entry is a breed and a side with a space between, such as "<breed> left". It serves
    // both as the button's text and as the data for the handler, which splits it again, so a breed
    // must not contain a space. Kinds that are only part of another monster are left out.
    Ids all;
    for (auto& kind : MonsterKind::all())
        for (auto side : {" left", " right"})
            if (!kind.isPart) all.push_back(std::string(kind.breed) + side);
    std::ranges::sort(all);
    fillList("MonsterList", all, [=, this](size_t item) {
        auto breedAndSide = split(all[item], " ");
        eachDirector(false, [&](Monsters& monsters) {
            monsters.networkSpawnMonster(breedAndSide[0], breedAndSide[1]);
        });
    });
}

void Cheats::connectOverride() {
    onSlide("ControlWaveIndexSlider", [this](double wave) {
        // Keeps the index inside both tables: 12.7 becomes 12, 99 becomes 30, and a negative value
        // becomes 0.
        controlWave = std::clamp(int(wave), 0, int(std::size(CONTROL_IRON)) - 1);
        showOverride();
    });
    press("ControlOverrideButton", [this] { overrideRun(); });
    press("WeightOverrideResetButton", [this] {
        // Only a Relichunt has a weight to override, so `hunt` is null in other modes. The value
        // -1 means that no override is active. Wave and iron, which overrideRun sets too, aren't
        // put back.
        auto hunt = as<Relichunt>(Level->mode.get());
        if (hunt) hunt->runWeightOverride = -1;
        write("OverrideStatus", hunt ? "(override inactive)" : "(override impossible)");
    });
    // Fills the labels before the slider is first moved, with the values of wave 0: 0 iron and a
    // weight of 19.
    showOverride();
}

void Cheats::setHealth(double share) {
    double goal = share * Data->real(ofTeam("kolv.maxhealth"));
    // Health changes by a difference, not by setting it. With a maximum of 500, a health of 320
    // and a share of 0.5, the goal is 250 and the change is -70.
    Data->changeKolvHealth(goal - Data->real(ofTeam("kolv.health")), targetedTeamId);
}

// The bomb appears two seconds after the press and belongs to team1, whichever team is chosen.
Task Cheats::explodeRelic() {
    co_await seconds(2);
    auto bomb = makeScene<CobaltBomb>("content/gadgets/cobaltbomb/CobaltBomb");
    bomb->teamId = "team1";
    Level->viewports->addElement(bomb);
}

// Buys an upgrade. Its id in the run begins with its owner, the team or a player.
void Cheats::buyUpgrade(const std::string& id, const std::string& teamId) {
    // Tries "team1.drill4" first, for example. If the run has no such upgrade, it tries the id
    // with the player of each Tarrow in turn and keeps the first that exists. If none does, the
    // last one tried goes to buyUpgrade.
    std::string owned = teamId + "." + id;
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId))
        if (!GameWorld->upgrades.find(owned)) owned = tarrow->playerId + "." + id;
    // Finds the price by comparing the stock before and after. If 50 iron become 42, then 8 were
    // paid and go back. If nothing was taken, the stock isn't touched. Only iron is compared, so
    // other costs aren't returned.
    int64_t before = Data->getInventory("iron", teamId);
    GameWorld->buyUpgrade(owned, teamId, Tarrows->first() ? Tarrows->first()->playerId : "");
    int64_t paid = before - Data->getInventory("iron", teamId);
    if (paid != 0) Data->changeByInt(teamId + ".inventory.iron", paid);
}

void Cheats::addItem(const std::string& id) {
    // Clients leave here, before anything is noted in addedGadgets, so their lists don't show an
    // item as added when it wasn't.
    if (Network->isClient()) return;
    auto record = Data->find(Data->upgrades, id);
    // An id without a record among the upgrades, such as one found only among the supplements,
    // counts as the team's and is added once. An upgrade for Tarrows is added once per player,
    // with the player's id in front.
    if (!record || !isForTarrow(*record))
        GameWorld->serverAddUpgrade(id, targetedTeamId);
    else // one upgrade for each player
        for (Tarrow* tarrow : Tarrows->getAllOfTeam(targetedTeamId))
            GameWorld->serverAddUpgrade(tarrow->playerId + "." + id, targetedTeamId);
    // Notes the plain id without an owner, because updateGadgetListDisabled compares it with the
    // text on the buttons.
    addedGadgets[targetedTeamId].push_back(id);
    updateGadgetListDisabled();
}
// Disables what the chosen team already got from this panel and enables the rest, so it has to run
// again whenever the team or its items change. Each child of both lists must be a button whose
// text is the plain id. A team without an entry gets an empty one, which enables everything.
void Cheats::updateGadgetListDisabled() {
    for (auto list : {"GadgetList", "SupplementList"})
        for (auto& item : descendant<FlowBox>(list)->children()) {
            auto button = as<Button>(item.get());
            button->setDisabled(holds(addedGadgets[targetedTeamId], button->text()));
        }
}

void Cheats::showOverride() {
    write("ControlWaveIndex", std::to_string(controlWave));
    write("ControlIron", std::to_string(CONTROL_IRON[controlWave]));
    write("ControlWeight", std::to_string(CONTROL_WEIGHT[controlWave]));
}
// Wave and iron are replaced in any mode, but the weight only in a Relichunt. With the slider at
// 10, the cycle becomes 10, the iron 67 and the weight 236. The override of the weight stays until
// the reset button sets it to -1.
void Cheats::overrideRun() {
    Data->apply(ofTeam("monsters.cycle"), double(controlWave));
    Data->apply(ofTeam("inventory.iron"), CONTROL_IRON[controlWave]);
    auto hunt = as<Relichunt>(Level->mode.get());
    if (hunt) hunt->runWeightOverride = CONTROL_WEIGHT[controlWave];
    write("OverrideStatus", hunt ? "(override ACTIVE)" : "(override impossible)");
}
