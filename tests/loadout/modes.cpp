// Choices for single modes in the hall: assignments, rewards, special rules.
#include "engine/ui/Button.h"
#include "game/LevelStartData.h"
#include "stages/loadout/AdditionalGadgetPopup.h"
#include "stages/loadout/AssignmentDisplay.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/OrderPopup.h"
#include "systems/data/Data.h"
#include "tests/loadout/Visit.h"

namespace {
// Everything is unlocked before the hall is entered again, so that the hall is built with all its
// choices. The wait at the end is needed because a mode can't be changed again sooner.
struct Veteran : Visit {
    explicit Veteran(std::string_view mode, MultiplayerMode players = OFFLINE_SINGLEPLAYER)
        : Visit(true, players) {
        GameWorld->unlockEverything();
        enterHall();
        choices()->gameModeSelected(std::string(mode));
        seconds(0.6);
    }
    // Moves the Tarrow to a panel and uses it.
    void use(std::string_view panel, int taps = 1) {
        auto choice = hall()->descendant<LoadoutChoice>(panel);
        REQUIRE_MESSAGE(choice, std::string(panel));
        REQUIRE(choice->isVisibleInTree());
        tarrow()->teleport(choice->shownArea().centre());
        seconds(0.3);
        for (int tap = 0; tap < taps; ++tap) this->tap("ui_select"), steps(6);
        seconds(0.4);
    }
    // Returns a reference into the current loadout, so use it at once and don't hold it across a
    // choice.
    static const Value& setting(std::string_view key) { return Level->loadout->modeConfig.get(key); }
};
} // namespace

TEST_CASE("an assignment is chosen with one press, made harder with another, and both are remembered") {
    Veteran visit("assignments");
    CHECK(MultiplayerLoadoutStage::startHint() == "loadout.hint.gamemodecompletion");
    visit.use("showdown");
    CHECK(visit.setting("assignment").text() == "showdown");
    CHECK(MultiplayerLoadoutStage::startHint() == "loadout.secondstage.start");
    CHECK(visit.hall()->descendant<AssignmentDisplay>("AssignmentDisplay")->isVisible());
    visit.use("challenge");
    CHECK(bool(visit.setting("challenge-mode")));
    // The harder version belongs to one assignment: maze begins without it, and showdown has it
    // again on return.
    visit.use("maze");
    CHECK_FALSE(bool(visit.setting("challenge-mode")));
    visit.use("showdown");
    CHECK(bool(visit.setting("challenge-mode")));
    visit.hall()->startRun();
    visit.seconds(1);
    REQUIRE(StageManager->isInLanding());
    CHECK(Data->text("assignment.id") == "showdown");
    visit.enterHall();
    CHECK(visit.setting("assignment").text() == "showdown");
}

TEST_CASE("an assignment's run has the conditions that the hall announces") {
    Game game;
    // No hall and no stage are needed here. The announced conditions are compared directly with
    // the data that prepareLevelStart writes.
    makeServices(game);
    GameWorld->init();
    for (auto [id, assignment] : Data->assignments)
        for (bool isChallenge : {false, true})
            for (int players : {1, 3}) {
                CAPTURE(id);
                CAPTURE(isChallenge);
                CAPTURE(players);
                // Without this, values set for the previous assignment would remain in the data
                // and could hide a missing one.
                GameWorld->prepareCleanData();
                auto told = AssignmentDisplay::conditionsOf(*assignment, isChallenge, players);
                LevelStartData start;
                start.loadout = Loadout::default_();
                // The default loadout already has the first player's Tarrow, so the loop begins
                // with player 2 and adds nothing for a single player.
                for (int player = 2; player <= players; ++player) {
                    start.loadout->tarrows.push_back(Loadout::createDefaultTarrow());
                    start.loadout->tarrows.back()->playerId = "player" + std::to_string(player);
                }
                start.loadout->modeId = "assignments";
                start.loadout->modeConfig = {{"assignment", id}, {"challenge-mode", isChallenge}};
                GameWorld->prepareLevelStart(start);
                // A condition may be stored for the team or for the whole game, so the team's
                // value is looked up first and the general one is the fallback. The free gadgets
                // are left out, as they aren't compared as a number in the data.
                for (auto& [key, value] : told)
                    if (key != "freegadgets")
                        CHECK(value.real() ==
                              doctest::Approx(Data->ofOr("team1.", key, Data->ofOr(key, {})).real()));
            }
}

TEST_CASE("free gadgets of an assignment are chosen for one slot each, and invalid ones are refused") {
    Veteran visit("assignments");
    GameWorld->assignmentProgress["showdown"] = 2;
    visit.choices()->assignmentSelected("emergency");
    visit.seconds(0.3);
    // Returns a copy at each call, so the checks see the state after the latest choice.
    auto used = [] { return GameWorld->usedAssigmentsGadgets["emergency"]; };
    auto possible = GameWorld->getPossibleAdditionalGadgets(1, "team1", {}).availableGadgets;
    REQUIRE(possible.size() > 2);
    // The number in the name is the slot, counted from zero. This fills the second slot and leaves
    // the first one open.
    visit.use("freegadget1");
    auto popup = visit.hall()->descendant<AdditionalGadgetPopup>("AdditionalGadgetPopup");
    REQUIRE(popup);
    CHECK(GameWorld->paused);
    visit.tap("ui_down");
    visit.tap("ui_accept");
    visit.seconds(0.3);
    CHECK_FALSE(GameWorld->paused);
    CHECK_FALSE(visit.hall()->descendant<AdditionalGadgetPopup>("AdditionalGadgetPopup"));
    // The list has grown to reach slot 1, and slot 0 holds an empty id as its placeholder.
    REQUIRE(used().size() == 2);
    CHECK(used()[0].empty());
    std::string second = used()[1];
    CHECK(holds(possible, second));
    visit.choices()->requestSelectAdditionalGadget(second, 0); // another place has this gadget already
    // This gadget isn't among the possible ones, and the slot 2 below lies beyond the two that
    // exist. None of the three calls may change the list.
    visit.choices()->requestSelectAdditionalGadget("shield", 0);
    visit.choices()->requestSelectAdditionalGadget("", 2);
    CHECK(used() == Ids{"", second});
    std::string first = GameWorld->getPossibleAdditionalGadgets(0, "team1", {}).availableGadgets[0];
    visit.choices()->requestSelectAdditionalGadget(first, 0);
    // The hall's choice has to arrive at the Kolv in the order of the slots.
    CHECK(Level->loadout->kolvs[0]->additionalGadgets == Ids{first, second});
}

TEST_CASE("badges buy a reward once, and a skin that it brings can be worn at once") {
    Veteran visit("assignments");
    auto status = [](const char* id) { return GameWorld->unlocks->getRewardStatus(id); };
    // Everything was unlocked before, so the rewards and skins are taken back here to have
    // something to buy.
    GameWorld->assignmentRewardStatus.clear();
    GameWorld->unlockedSkins["tarrow1"].clear();
    GameWorld->assignmentProgress = {{"showdown", 2}, {"maze", 2}, {"denseiron", 2}, {"rareiron", 1}};
    visit.choices()->assignmentSelected("showdown"); // opens the part of the hall with the rewards
    CHECK_FALSE(visit.hall()->descendant<LoadoutChoice>("tarrow1-skin5"));
    visit.use("rewardthreechoicesgadget", 2); // the second press of a double click doesn't switch it off
    CHECK(status("rewardthreechoicesgadget") == Unlocks::ENABLED);
    CHECK(GameWorld->unlocks->getAvailableBadges() == 3);
    // Switches the reward off, but it stays bought: the status falls from ENABLED to UNLOCKED, and
    // the 3 badges are neither refunded nor spent again.
    visit.use("rewardthreechoicesgadget");
    CHECK(status("rewardthreechoicesgadget") == Unlocks::UNLOCKED);
    CHECK(GameWorld->unlocks->getAvailableBadges() == 3);
    // this reward costs 4 badges
    CHECK(visit.hall()->descendant<LoadoutChoice>("rewardgadgetsupplements")->disabled);
    // Goes past the disabled panel, so the choice itself has to refuse a reward that costs 4 while
    // 3 badges are left.
    visit.choices()->rewardSelected("rewardgadgetsupplements");
    CHECK(status("rewardgadgetsupplements") == Unlocks::LOCKED);
    visit.use("rewardtarrow1skin5");
    // The panel for this skin didn't exist before the purchase, so the hall must have added it
    // without being entered again.
    visit.use("tarrow1-skin5");
    visit.seconds(0.5);
    CHECK(visit.tarrow()->skinId == "skin5");
}

TEST_CASE("special rules are switched on and off, and a run has them") {
    Veteran visit("relichunt");
    visit.use("worldmodifiermaze");
    visit.use("worldmodifierlongtime");
    // The second use of the same panel takes the rule out of the list and leaves the other one in
    // place.
    visit.use("worldmodifiermaze");
    CHECK(visit.setting("world-modifiers").as<Ids>() == Ids{"worldmodifierlongtime"});
    visit.hall()->startRun();
    visit.seconds(1);
    REQUIRE(StageManager->isInLanding());
    CHECK(Data->real("team1.monstermodifiers.totalrunweightmodifier") == doctest::Approx(1.5));
}

TEST_CASE("the order of finds is changed by key presses, and the next prestige run uses it") {
    Veteran visit("prestige");
    visit.use("prestige-countdown");
    visit.use("orders");
    auto popup = visit.hall()->descendant<OrderPopup>("OrderPopup");
    REQUIRE(popup);
    CHECK(visit.hall()->descendant<LoadoutChoice>("orders")->disabled);
    // Switches to the custom order, so that the rows can be moved and the run will use them.
    popup->descendant<Button>("ButtonApplyOrder")->press();
    Ids before = popup->settings().get("customGadgetOrder").as<Ids>();
    // The ninth row is moved below, so there must be at least that many gadgets.
    REQUIRE(before.size() > 9);
    visit.seconds(0.2);
    auto rows = popup->descendant("Rows");
    // The rows are one flat list with 7 children each, so index 8 * 7 + 4 = 60 is the fifth child
    // of the ninth row.
    as<Button>(rows->children()[8 * 7 + 4].get())->press(); // the button "up" in the ninth row
    visit.seconds(0.2);
    // Seven more presses after the first one make eight moves, from index 8 to index 0. This works
    // only if the focus travels with the row, as the key presses go to the focused button.
    for (int press = 1; press < 8; ++press) visit.tap("ui_accept");
    visit.tap("ui_cancel");
    visit.seconds(0.3);
    CHECK_FALSE(visit.hall()->descendant<OrderPopup>("OrderPopup"));
    CHECK_FALSE(visit.hall()->descendant<LoadoutChoice>("orders")->disabled);
    REQUIRE(GameWorld->customGadgetOrder.size() == before.size());
    CHECK(GameWorld->customGadgetOrder[0] == before[8]);
    // The former first gadget has moved down by one, so the others were shifted and not swapped
    // with the moved one.
    CHECK(GameWorld->customGadgetOrder[1] == before[0]);

    // A custom order is kept while the player chooses random finds.
    visit.use("orders");
    popup = visit.hall()->descendant<OrderPopup>("OrderPopup");
    REQUIRE(popup);
    // Changes the order once more before random finds are chosen, so the comparison below is with
    // a fresh order and not the one stored earlier.
    popup->move(3, 0);
    popup->descendant<Button>("ButtonNoOrder")->press();
    CHECK(popup->settings().get("customGadgetOrder").as<Ids>() == GameWorld->customGadgetOrder);
    popup->descendant<Button>("ButtonApplyOrder")->press();
    visit.tap("ui_cancel");
    visit.seconds(0.3);
    visit.hall()->startRun();
    visit.seconds(1);
    CHECK(GameWorld->useCustomGadgetOrder);
}

TEST_CASE("no panel of the hall is blank") {
    Veteran visit("versus", OFFLINE_SPLITSCREEN);
    // The lambda calls itself for the children, which needs a named std::function. Nodes that
    // aren't a LoadoutChoice are passed through, so panels at any depth are found.
    std::function<void(Node*)> look = [&](Node* node) {
        for (auto& child : node->children()) look(child.get());
        auto choice = as<LoadoutChoice>(node);
        if (!choice) return;
        bool isTold = choice->descendant<Control>("LabelTitle")->isVisible(),
             isPainted = choice->descendant<Control>("Icon")->isVisible();
        // One of the two is enough: a panel may show just a title or just a picture.
        CHECK_MESSAGE((isTold || isPainted), choice->name());
    };
    look(visit.hall());
}

TEST_CASE("two players at one screen are put into two teams, and land above one mine") {
    Veteran visit("relichunt", OFFLINE_SPLITSCREEN);
    // Adds the devices directly, without a key press, as joining isn't the subject here.
    for (int device : {0, 1}) visit.hall()->addNewDevice(device);
    visit.seconds(1);
    REQUIRE(Tarrows->getAll().size() == 2);
    visit.use("own-color3");
    CHECK(visit.tarrow()->colorId == "color3");
    visit.use("versus");
    visit.seconds(0.5);
    visit.use("irondelivery");
    visit.use("thickhulls");
    CHECK(Tarrows->getAllOfTeam("team2").size() == 1);
    // This text appears once nothing is left to choose, so a start would be refused if the teams
    // or the choices were incomplete.
    REQUIRE(MultiplayerLoadoutStage::startHint() == "loadout.secondstage.start");
    visit.hall()->startRun();
    for (int second = 0; second < 60 && !StageManager->isInLevel(); ++second) visit.seconds(1);
    REQUIRE(StageManager->isInLevel());
    visit.seconds(5);
    CHECK(Level->getKolv("team1"));
    CHECK(Level->getKolv("team2"));
    CHECK(Tarrows->getAllOfTeam("team2").size() == 1);
    // One player has used the panel, yet the factor 0.7 must stand in the data of both teams.
    for (std::string team : {"team1", "team2"}) // the rule counts for both teams, whichever has chosen it
        CHECK(Data->real(team, ".kolv.incomingdamagemodifier") == doctest::Approx(0.7));
}

TEST_CASE("gadgets from rewards and special rules are there when the run begins") {
    Veteran visit("relichunt");
    // The two rewards differ in status: with 2 the gadget comes along and with 1, bought but
    // switched off, it doesn't. That is why kolvwavemeter is expected among the upgrades below and
    // kolvwavecount isn't.
    GameWorld->assignmentRewardStatus = {{"rewardpermanentwavemeter", 2}, {"rewardpermanentwavecount", 1}};
    for (auto rule : {"automateddefense", "kolvsupplements", "vovideded"})
        visit.choices()->runModifierSelected("worldmodifier" + std::string(rule), true);
    visit.hall()->startRun();
    for (int second = 0; second < 60 && !StageManager->isInLevel(); ++second) visit.seconds(1);
    REQUIRE(StageManager->isInLevel());
    visit.seconds(1);
    for (auto id : {"kolvwavemeter", "autocannon", "stunlaser", "drillbot", "kolvplating", "kolvselfheal"})
        CHECK_MESSAGE(holds(GameWorld->boughtUpgrades, "team1." + std::string(id)), std::string(id));
    CHECK_FALSE(holds(GameWorld->boughtUpgrades, "team1.kolvwavecount"));
    // Being bought isn't enough: the gadgets must also have the properties that let them work by
    // themselves and show their bar.
    CHECK(Data->flag("team1.autocannon.autonomy"));
    CHECK(Data->flag("team1.wavemeter.showbar"));
}

TEST_CASE("a run without monsters offers nothing that only fights") {
    Veteran visit("relichunt");
    visit.choices()->primaryGadgetSelected("shield", "team1");
    auto choose = [&](std::string_view rule) {
        visit.choices()->runModifierSelected("worldmodifier" + std::string(rule), true);
    };
    // The order matters. The rule automateddefense is chosen first and has to be removed when
    // nomonsters arrives, while kolvsupplements comes later and has to be refused. The rule
    // vovideded doesn't only fight, so it stays.
    for (auto rule : {"automateddefense", "vovideded", "nomonsters", "kolvsupplements"}) choose(rule);
    CHECK(Level->loadout->modeConfig.get(Const::MODE_CONFIG_WORLDMODIFIERS).as<Ids>() ==
          Ids{"worldmodifiervovideded", "worldmodifiernomonsters"});
    // The shield was allowed when it was chosen, and nomonsters replaces it afterwards.
    CHECK(Level->loadout->kolvs[0]->primaryGadgetId == "orchard");
}

TEST_CASE("a first versus run is equally hard for both teams, even after a prestige run among friends") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    for (int device : {0, 1}) visit.hall()->addNewDevice(device);
    visit.seconds(1);
    visit.choices()->gameModeSelected("prestige");
    visit.choices()->prestigeModeVariantSelected("prestige-countdown");
    // A friendly prestige run comes first because its settings are remembered. They must not reach
    // versus for one team and miss the other.
    visit.choices()->setFriendlyMode(true);
    visit.hall()->startRun();
    visit.seconds(2);
    REQUIRE(StageManager->isInLanding());
    visit.enterHall();
    visit.choices()->gameModeSelected("versus");
    // Compares the teams with each other and not with a fixed number, since fairness is the rule
    // here, whatever the difficulty is.
    CHECK(Level->difficulty("team1") == Level->difficulty("team2"));
}
