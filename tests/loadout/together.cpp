// Several machines in one hall: all must see the same choices.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/TextForm.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/loadout/AdditionalGadgetChoice.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "stages/loadout/OrderPopup.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "tests/Session.h"

namespace {
// Reads the stage of the machine that was selected last with `company[i]`, so the same call gives
// another object after each switch. It is null while that machine is in any other stage, for
// instance while it is still joining.
MultiplayerLoadoutStage* hall() { return as<MultiplayerLoadoutStage>(StageManager->currentStage); }

// Machine 0 is the host and the guests follow in the order in which they joined. Indexing selects
// a machine: from then on Level, Tarrows, Network, GameWorld and the other globals mean that
// machine's own, until the next index.
struct Company : Session {
    // The host must stand in the hall before the first guest joins, so its stage starts and gets a
    // second to settle. Guests then join one after another, and all get the same weather on their
    // line.
    explicit Company(int clients, Weather weather = {})
        : Session(0, weather, Files::besideProgram("kolv-tests")) {
        (*this)[0];
        GameWorld->init();
        GameWorld->unlockEverything();
        StageManager->startStage("stages/loadout/multiplayerloadout");
        seconds(1);
        while (clients-- > 0) join();
        // Time for the last guest to receive the hall, also with a delayed line.
        seconds(3);
    }
    // Everything on which all machines must agree.
    std::string view(size_t i) {
        (*this)[i];
        // The first Kolv is read without a test, so this works only while the loadout holds at
        // least one, also in a mode whose hall shows none.
        const Loadout& loadout = *Level->loadout;
        std::string all = loadout.modeId + " " + loadout.kolvs[0]->kolvId + " " +
                          loadout.kolvs[0]->primaryGadgetId + " " + loadout.modeConfig.get("mapsize").text() +
                          " " + std::to_string(Level->difficulty("team1")) + "\n" +
                          toText(Value(loadout.modeConfig)) + "\n";
        // In versus the hall has no Kolv, so null is a proper state here and must then be the same
        // on all machines.
        Kolv* kolv = Level->getKolv("team1");
        all += kolv ? kolv->techId : "no Kolv";
        // A negative resource marks an open cell. The set counts each cell once, and only the
        // number goes into the text, so the order in which a map lists its tiles doesn't matter.
        std::set<Vec2i> open;
        for (auto& [cell, resource] : Level->map->getVisibleTileCoords())
            if (resource < 0) open.insert(cell);
        all += " " + std::to_string(open.size()) + " open\n";
        // Sorted, because machines may hold the same Tarrows in a different order, depending on
        // when each one arrived.
        std::set<std::string> players;
        for (Tarrow* tarrow : Tarrows->getAll())
            players.insert(tarrow->playerId + " " + tarrow->teamId + " " + tarrow->techId + " " +
                           tarrow->skinId + " " + tarrow->colorId + "\n");
        for (auto& player : players) all += player;
        return all;
    }
    // Sends a choice from the given machine, through that machine's own node. No time passes in
    // here, so the caller must step the session before looking at the result, and two calls in a
    // row are under way together.
    void ask(size_t who, auto operation, auto... arguments) {
        (*this)[who];
        LoadoutChoices* choices = hall()->choices;
        choices->onLoadoutChoiceSelected(remote(choices, operation, arguments...));
    }
    // Steps frame by frame until all machines are in the level's sync state within the same frame,
    // then grants one more second. It returns false after 20,000 frames, so that a machine that
    // never arrives fails the test instead of hanging it.
    bool reachLevel() {
        for (int frame = 0; frame < 20'000; ++frame) {
            steps(1);
            bool areThere = true;
            for (size_t i = 0; i < size(); ++i) {
                (*this)[i];
                // No early exit: a single machine that isn't there yet turns the result false for
                // this frame, and the next frame asks all of them again.
                areThere &= Network->localConnectionState == LEVEL_STAGE_SYNC;
            }
            if (areThere) return seconds(1), true;
        }
        return false;
    }
    // Compares each guest with the host as text, so a failure shows both states in full.
    // Afterwards the last machine is the selected one, so a test that goes on with the host must
    // select it again.
    void checkAgreement() {
        std::string host = view(0);
        for (size_t i = 1; i < size(); ++i) {
            CAPTURE(i);
            CHECK(view(i) == host);
        }
    }
};
} // namespace

// The peer id has to be read while the guest is selected, since the host needs it to address the
// second list. Two Tarrows are right: the host's and the guest's.
TEST_CASE("a guest who gets the list of Tarrows twice still sees one Tarrow for each player") {
    Company company(1);
    company[1];
    int guest = Network->peerId();
    company[0];
    hall()->sendStageSpawnPackets(guest);
    company.seconds(1);
    company[1];
    CHECK(Tarrows->getAll().size() == 2);
}

// Six calls are refused, and the host's whole view must stay as it was. The allowed choice at the
// end shows that a refusal doesn't cut the guest off from later choices.
TEST_CASE("a guest's forbidden choices are refused, and the next allowed one works") {
    Company company(1);
    company[1];
    LoadoutChoices* choices = hall()->choices;
    auto ask = [&](auto operation, auto... arguments) {
        choices->onLoadoutChoiceSelected(remote(choices, operation, arguments...));
    };
    company[0];
    // Count and view are taken from the host before the guest asks for anything, as the base for
    // both comparisons below.
    uint64_t before = net().refused;
    std::string view = company.view(0);
    company[1];
    ask(&LoadoutChoices::gameModeSelected, "relichunt"); // only the host may choose the mode
    ask(&LoadoutChoices::kolvSelected, "kolv9", "team1");
    ask(&LoadoutChoices::kolvSelected, "kolv3", "team2"); // the caller plays for another team
    ask(&LoadoutChoices::petSelected, "../x", "team1");
    // the caller isn't in the start area
    remote(hall(), &MultiplayerLoadoutStage::serverStartRunSelected).toHost();
    // The first player belongs to the host, so this guest may not change that Tarrow.
    remote(hall(), &MultiplayerLoadoutStage::changeTarrow, "player1", "tarrow1-skin1").toHost();
    company.seconds(1);
    CHECK(company.view(0) == view);
    company[0];
    // Four choices through `ask` and two calls sent straight to the host make six.
    CHECK(net().refused == before + 6);
    company[1];
    ask(&LoadoutChoices::kolvSelected, "kolv3", "team1");
    company.seconds(1);
    company[0];
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv3");
    company.checkAgreement();
}

// Compares the machines only at the end, when the line has had time to catch up. In between they
// may differ, as choices overtake each other or get lost and are sent again.
TEST_CASE("all machines show the same hall after many random choices over a bad line") {
    Company company(2, {.delay = 0.1, .loss = 0.05});
    company.checkAgreement();
    company[0];
    CHECK(Tarrows->getAll().size() == 3);
    constexpr int CHOICES = 80;
    // The fixed seed makes each run draw the same choices, so a failure can be repeated.
    Random dice(5);
    for (int choice = 0; choice < CHOICES; ++choice) {
        size_t who = size_t(dice.whole(0, int(company.size()) - 1));
        company[who];
        if (!hall()) continue; // this machine is still joining
        LoadoutChoices* choices = hall()->choices;
        auto ask = [&](auto operation, auto... arguments) {
            choices->onLoadoutChoiceSelected(remote(choices, operation, arguments...));
        };
        // The bounds are inclusive, so 10 and 11 both reach the default branch and a change of
        // Tarrow is twice as likely as any other case.
        switch (dice.whole(0, 11)) {
        case 0: ask(&LoadoutChoices::kolvSelected, dice.pick({"kolv1", "kolv3"}), "team1"); break;
        case 1: ask(&LoadoutChoices::mapSizeSelected, dice.pick({"regular-small", "regular-large"})); break;
        case 2: ask(&LoadoutChoices::difficultySelected, dice.pick({-2, -1, 0, 2}), "team1"); break;
        case 3:
            // Guests skip this case, as only the host may choose the mode.
            if (who == 0)
                ask(&LoadoutChoices::gameModeSelected,
                    dice.pick({"relichunt", "versus", "assignments", "prestige"}));
            break;
        case 4: ask(&LoadoutChoices::assignmentSelected, dice.pick({"maze", "showdown"})); break;
        case 5: ask(&LoadoutChoices::setChallengeMode, dice.pick({false, true})); break;
        case 6:
            // The first Tarrow in this machine's list may belong to another player, so some of
            // these choices are for somebody else.
            ask(&LoadoutChoices::setTarrowTeam, Tarrows->first()->playerId, dice.pick({"team1", "team2"}));
            break;
        case 7:
            ask(&LoadoutChoices::setColor, dice.pick({"color1", "color2", "color3"}),
                Tarrows->first()->teamId);
            break;
        case 8:
            ask(&LoadoutChoices::runModifierSelected,
                dice.pick({"worldmodifiermaze", "worldmodifierlongtime"}), dice.pick({false, true}));
            break;
        case 9: // a player digs
            // A pressed key stays down until a later round draws the same key for release, so the
            // player keeps moving while others choose.
            if (auto way = dice.pick({"ui_left", "ui_right", "ui_down"}); dice.chance(0.5))
                company[who].press(way);
            else
                company[who].release(way);
            break;
        default:
            hall()->networkChangeTarrow(Tarrows->first(),
                                        dice.pick({std::string("tarrow1-skin0"), std::string("tarrow1-skin3"),
                                                   std::string("tarrow4-skin1")}));
        }
        // Zero steps are possible too: then the next choice leaves before this one has arrived.
        company.steps(dice.whole(0, 20));
        // After choice 40 a fourth machine joins in the middle of the traffic. From then on it can
        // be drawn as well, which is why the stage is tested for null above.
        if (choice == CHOICES / 2) company.join();
    }
    company.seconds(3);
    company.checkAgreement();
    company[0];
    CHECK(Tarrows->getAll().size() == 4);
}

// Walks one hall through versus and back. The order matters: the colours and rules need separate
// teams, the closed team must exist before the late guests come, and the return to a shared mode
// gathers all players again.
TEST_CASE("teams in the hall have their own colour and two rules, and late guests join the open team") {
    Company company(1, {.delay = 0.1});
    auto ask = [&](size_t who, auto operation, auto... arguments) {
        company[who];
        LoadoutChoices* choices = hall()->choices;
        choices->onLoadoutChoiceSelected(remote(choices, operation, arguments...));
        // Longer than the way there and back at a delay of 0.1, so the next line already sees the
        // result.
        company.seconds(0.7);
    };
    // Selects the host before reading, whichever machine asked last.
    auto setting = [&](const char* key) { return company[0], Level->loadout->modeConfig.get(key); };
    ask(0, &LoadoutChoices::gameModeSelected, "versus");
    company[0];
    CHECK(Tarrows->getAllOfTeam("team1").size() == 1);
    // Required, because the first player of this team is read by index further down.
    REQUIRE(Tarrows->getAllOfTeam("team2").size() == 1);
    company.checkAgreement();

    ask(1, &LoadoutChoices::setColor, "color3", "team2");
    ask(1, &LoadoutChoices::setColor, "color0", "team2"); // the other team has this colour
    // A team may have two rules. The first two are taken in this order, and the third is refused,
    // so the list checked below ends with "thickhulls".
    for (auto rule : {"strongwaves", "thickhulls", "cheapiron"})
        ask(1, &LoadoutChoices::versusModifierSelected, rule, true, "team2");
    // the caller plays for the other team
    ask(1, &LoadoutChoices::versusModifierSelected, "cheapiron", true, "team1");
    ask(1, &LoadoutChoices::setVersusWinCondition, "deathmatch");
    CHECK(setting("versus-modifiers-team2").as<Ids>() == Ids{"strongwaves", "thickhulls"});
    CHECK(setting("versus-modifiers-team1").as<Ids>().empty());
    CHECK(Tarrows->getAllOfTeam("team2")[0]->colorId == "color3");
    CHECK(MultiplayerLoadoutStage::startHint() == "loadout.secondstage.start");

    // With the first team closed, both late guests must go to the second: one player plus two
    // makes three.
    ask(0, &LoadoutChoices::setOpenClosedToggle, false, "team1");
    company.join(), company.join();
    company.seconds(3);
    company[0];
    CHECK(Tarrows->getAllOfTeam("team2").size() == 3);
    company.checkAgreement();
    // The move is refused, so the first team keeps its single player.
    ask(2, &LoadoutChoices::setTarrowTeam, "player3", "team1"); // this team is closed
    company[0];
    CHECK(Tarrows->getAllOfTeam("team1").size() == 1);
    // Outside versus all four play in one team again, whether or not it was closed before.
    ask(0, &LoadoutChoices::gameModeSelected, "relichunt");
    company[0];
    CHECK(Tarrows->getAllOfTeam("team1").size() == 4);
    // Four different colours for four players: sharing a team again must not leave two of them
    // with the same one.
    std::set<std::string> colours;
    for (Tarrow* tarrow : Tarrows->getAll()) colours.insert(tarrow->colorId);
    CHECK(colours.size() == 4);
    company.checkAgreement();
}

// The first guest sorts and closes the popup, then the second takes the place and vanishes without
// closing it. Both ways must empty `sorter`, or nobody could sort any more.
TEST_CASE("only one guest at a time can sort the finds, and frees that place by leaving") {
    Company company(2, {.delay = 0.1});
    auto ask = [&](size_t who, auto operation, auto... arguments) {
        company[who];
        LoadoutChoices* choices = hall()->choices;
        choices->onLoadoutChoiceSelected(remote(choices, operation, arguments...));
        company.seconds(0.7);
    };
    // Null on a machine that doesn't show the popup. Both helpers select the machine they read
    // from.
    auto popup = [&](size_t who) { return company[who], hall()->descendant<OrderPopup>("OrderPopup"); };
    auto player = [&](size_t who) { return company[who], Tarrows->local.first()->playerId; };
    ask(0, &LoadoutChoices::gameModeSelected, "prestige");
    ask(1, &LoadoutChoices::requestOpenProModePopup, player(1));
    ask(2, &LoadoutChoices::requestOpenProModePopup, player(2)); // only one player may sort at a time
    REQUIRE(popup(1));
    CHECK_FALSE(popup(2));
    // The order is applied first, and the move is made afterwards. The expected list is read from
    // the popup's own settings, so the test needs no gadget ids.
    popup(1)->descendant<Button>("ButtonApplyOrder")->press();
    popup(1)->move(3, 0);
    Ids wanted = popup(1)->settings().get("customGadgetOrder").as<Ids>();
    // A choice by the host while the popup is open must not undo the guest's order.
    ask(0, &LoadoutChoices::kolvSelected, "kolv3", "team1");
    company[1].tap("ui_cancel");
    company.seconds(1);
    for (size_t machine : {0, 1, 2}) {
        company[machine];
        CHECK(GameWorld->customGadgetOrder == wanted);
        CHECK(hall()->choices->sorter.empty());
    }
    ask(2, &LoadoutChoices::requestOpenProModePopup, player(2));
    REQUIRE(popup(2));
    // Takes the last machine out of the session, so index 2 must not be used from here on. The
    // long wait gives the host time to notice the loss and free the place.
    company.games.pop_back();
    company.seconds(15);
    company[0];
    CHECK(hall()->choices->sorter.empty());
}

// No time passes between the two choices, so each guest sends its own before it can know of the
// other's. If a choice replaced the whole list, the later one would wipe out the earlier, and one
// rule would be left instead of two.
TEST_CASE("two guests switch on different special rules at the same moment: both are on for all") {
    Company company(2, {.delay = 0.1});
    company.ask(0, &LoadoutChoices::gameModeSelected, "relichunt");
    company.seconds(1);
    company.ask(1, &LoadoutChoices::runModifierSelected, "worldmodifiermaze", true);
    company.ask(2, &LoadoutChoices::runModifierSelected, "worldmodifierlongtime", true);
    company.seconds(1);
    company.checkAgreement();
    // Reads the last guest's loadout, because the comparison leaves that machine selected.
    CHECK(Level->loadout->modeConfig.get("world-modifiers").as<Ids>().size() == 2);
}

// The places are filled crosswise: the host puts gadget 0 into place 1, and the guest puts gadget
// 1 into place 0. So a mix-up of place and order of choice would show.
TEST_CASE("an assignment's free places are filled by two machines, and its run has both gadgets") {
    Company company(1, {.delay = 0.1});
    company.ask(0, &LoadoutChoices::gameModeSelected, "assignments");
    company.ask(0, &LoadoutChoices::assignmentSelected, "emergency");
    company.seconds(1);
    company[0];
    auto possible = GameWorld->getPossibleAdditionalGadgets(1, "team1", {}).availableGadgets;
    // Two different gadgets are needed, one for each place.
    REQUIRE(possible.size() > 1);
    company.ask(0, &LoadoutChoices::requestSelectAdditionalGadget, possible[0], 1);
    company.seconds(1);
    company[1];
    // The guest sees the host's gadget in the second place, while the first is still free.
    CHECK(hall()->descendant<AdditionalGadgetChoice>("freegadget1")->gadgetId == possible[0]);
    CHECK(hall()->descendant<AdditionalGadgetChoice>("freegadget0")->gadgetId.empty());
    company.ask(1, &LoadoutChoices::requestSelectAdditionalGadget, possible[1], 0);
    company.seconds(1);
    company[0];
    hall()->startRun();
    REQUIRE(company.reachLevel());
    for (size_t machine : {0, 1}) {
        company[machine];
        // Both gadgets on both machines: a gadget must count for the run no matter who chose it.
        for (size_t i : {0, 1})
            CHECK_MESSAGE(std::ranges::count(GameWorld->boughtUpgrades, possible[i], plainOf) > 0,
                          // without the player's id, with which the id of a worn gadget begins
                          possible[i]);
    }
    company[0];
    StageManager->startStage("stages/loadout/multiplayerloadout");
    company.seconds(2);
    company[0];
    // After the run the list follows the places, not the time of choosing, so the guest's gadget
    // comes first.
    CHECK(Level->loadout->kolvs[0]->additionalGadgets == Ids{possible[1], possible[0]});
}

// The guest brings an order of its own, works with another one during the session, and must get
// its own back in the title, though the popup was never closed by hand.
TEST_CASE("a run can begin while a guest sorts the finds, and that guest's own order returns afterwards") {
    Company company(0, {.delay = 0.1});
    Ids own;
    company.join([&] {
        GameWorld->init();
        // Inserting at the front turns the order of the data around, which makes it easy to tell
        // from the order that the session uses.
        for (auto [id, record] : Data->gadgets)
            if (record->type == "gadget") own.insert(own.begin(), std::string(id));
        GameWorld->customGadgetOrder = own;
        // Saved as well, so that the order exists outside the memory that the session overwrites.
        SaveGame->saveRollingMetaState();
    });
    company.seconds(3);
    company.ask(0, &LoadoutChoices::gameModeSelected, "prestige");
    company.seconds(0.5);
    company.ask(0, &LoadoutChoices::prestigeModeVariantSelected, "prestige-countdown");
    company.ask(1, &LoadoutChoices::requestOpenProModePopup, "player2");
    company.seconds(1);
    company[1];
    REQUIRE(hall()->descendant<OrderPopup>("OrderPopup"));
    // While sorting in the session, the guest doesn't hold its own order. Without this check the
    // last one could pass though nothing was ever replaced.
    CHECK(GameWorld->customGadgetOrder != own);
    company[0];
    hall()->startRun();
    REQUIRE(company.reachLevel());
    company[1];
    // The guest leaves from the running level, not from the hall.
    Network->closeSession();
    company.seconds(3);
    company[1];
    CHECK(StageManager->isInTitle());
    CHECK(GameWorld->customGadgetOrder == own);
}

// The guest must close the session in the first frame in which it has the hall, so the loop steps
// singly. Then the role is watched in each frame until the stage is gone.
TEST_CASE("a guest who leaves the hall doesn't become its host while it fades out") {
    Company company(0);
    company.ask(0, &LoadoutChoices::gameModeSelected, "versus");
    company.seconds(1);
    size_t guest = company.join();
    // The comma selects the guest before each look at its stage. After 600 frames the loop gives
    // up, and the requirement below fails.
    for (int patience = 600; patience > 0 && (company[guest], !hall()); --patience) company.steps(1);
    REQUIRE(hall());
    Network->closeSession(); // before the host's properties have arrived
    bool hosts = false;
    // Collects over all frames, since a single frame as host would already be wrong.
    for (; company[guest], hall(); company.steps(1)) hosts |= Network->isServer();
    CHECK_FALSE(hosts);
    company.seconds(1);
    CHECK(company[guest].takeErrors().empty());
    CHECK(StageManager->isInTitle());
    // Back in the title there is no session, and the machine is its own server again.
    CHECK(Network->isServer());
}

TEST_CASE("the sound of a choice plays for all players, and that of a team's choice for the team alone") {
    Company company(1);
    // Looks for a player that is running right now, so it must be asked soon after the choice: ten
    // steps later, not seconds later.
    auto hears = [&](size_t machine, std::string_view sound) {
        company[machine];
        return std::ranges::any_of(Audio->children(), [&](auto& node) {
            auto player = as<SoundPlayer>(node.get());
            return player && player->isPlaying() && player->stream() == sound;
        });
    };
    company.ask(0, &LoadoutChoices::gameModeSelected, "versus");
    company.steps(10);
    for (size_t machine : {0, 1}) CHECK(hears(machine, "loadout_versus"));
    // In versus the guest is alone in the second team, so the host must not hear this sound.
    company.ask(1, &LoadoutChoices::kolvSelected, "kolv3", "team2");
    company.steps(10);
    CHECK_FALSE(hears(0, "loadout_kolv3"));
    CHECK(hears(1, "loadout_kolv3"));
}

// The guest sits down on its own machine, and both machines must show it. Then the host changes
// the Kolv, whose station disappears under the guest.
TEST_CASE("a guest leaves the seat on all machines when another Kolv is chosen") {
    Company company(1, {.delay = 0.1});
    company[1];
    Tarrow* guest = Tarrows->local.first();
    guest->teleport(Level->getKolv("team1")->getTarrowPosition());
    // Lets the new position reach the host before the guest uses the station.
    company.seconds(0.5);
    company[1];
    Level->getKolv("team1")->stations[0]->useHit(guest);
    company.seconds(1);
    // Checked on both machines first, or the checks after the change could pass without anyone
    // having sat there.
    for (size_t machine : {0, 1}) {
        company[machine];
        CHECK(Tarrows->getTarrow("player2")->isInsideStation);
    }
    company.ask(0, &LoadoutChoices::kolvSelected, "kolv3", "team1");
    company.seconds(1);
    for (size_t machine : {0, 1}) {
        company[machine];
        CHECK_FALSE(Tarrows->getTarrow("player2")->isInsideStation);
        CHECK(Tarrows->getTarrow("player2")->getIsInsideKolv());
        CHECK_FALSE(Level->getKolv("team1")->stations[0]->getTarrowInStation());
    }
}

// The host closes the first team and then leaves it as its only player. The guest's move into it
// succeeds only if the empty team has opened again.
TEST_CASE("a closed team is open again once all its players have left") {
    Company company(1);
    company.ask(0, &LoadoutChoices::gameModeSelected, "versus");
    company.seconds(0.5);
    company.ask(0, &LoadoutChoices::setOpenClosedToggle, false, "team1");
    company.ask(0, &LoadoutChoices::setTarrowTeam, "player1", "team2");
    company.seconds(0.5);
    company.ask(1, &LoadoutChoices::setTarrowTeam, "player2", "team1");
    company.seconds(0.5);
    company[0];
    CHECK(Tarrows->getAllOfTeam("team1").size() == 1);
    company.checkAgreement();
}

TEST_CASE("choices that a mode doesn't offer to guests are refused") {
    Company company(1);
    company[0];
    GameWorld->assignmentRewardStatus.clear();
    uint64_t before = net().refused;
    // Each call expects exactly one more refusal than the last: from 5 it must become 6, then 7.
    // So allowed choices in between must not be refused, or all later checks fail too.
    auto isRefused = [&](auto operation, auto... arguments) {
        company.ask(1, operation, arguments...);
        company.seconds(0.3);
        company[0];
        return net().refused == ++before;
    };
    company.ask(0, &LoadoutChoices::gameModeSelected, "assignments");
    company.seconds(0.6);
    CHECK(isRefused(&LoadoutChoices::setChallengeMode, true));    // there is no assignment
    CHECK(isRefused(&LoadoutChoices::difficultySelected, 0, "")); // there is no team of that name
    CHECK(isRefused(&LoadoutChoices::prestigeModeVariantSelected, "prestige-endless"));
    CHECK(isRefused(&LoadoutChoices::rewardSelected, "rewardfreerolls1")); // the badges belong to the host
    company.ask(1, &LoadoutChoices::assignmentSelected, "emergency");
    company.seconds(0.3);
    CHECK(isRefused(&LoadoutChoices::requestSelectAdditionalGadget, "shield", 0));
    CHECK(isRefused(&LoadoutChoices::setServerCustomSettings, Dict{}));
    company.ask(0, &LoadoutChoices::gameModeSelected, "versus");
    company.seconds(0.6);
    CHECK(isRefused(&LoadoutChoices::setColor, "color1", "team1"));
    // Fills both places for rules, so that the third one is refused below.
    for (auto rule : {"strongwaves", "thickhulls"})
        company.ask(1, &LoadoutChoices::versusModifierSelected, rule, true, "team2");
    company.seconds(0.3);
    CHECK(isRefused(&LoadoutChoices::versusModifierSelected, "cheapiron", true, "team2"));
    // The same colour that was refused for the other team is accepted for the guest's own.
    company.ask(1, &LoadoutChoices::setColor, "color1", "team2");
    company.seconds(0.3);
    company[0];
    CHECK(Tarrows->getAllOfTeam("team2")[0]->colorId == "color1");
}

// The new guest is already connected but has no Tarrow yet. If only Tarrows were counted, the host
// could start the run without that guest.
TEST_CASE("a guest who is still on the way counts as missing in the start area") {
    Company company(0);
    company.ask(0, &LoadoutChoices::gameModeSelected, "relichunt");
    company.seconds(0.6);
    company[0];
    auto area = hall()->descendant<StartRunArea>("StartRunChoiceGroup");
    // With the only player in the middle of the area, nobody is outside. This is the base for the
    // opposite result below.
    Tarrows->first()->teleport(area->shownArea().centre());
    company.seconds(0.5);
    CHECK_FALSE(area->isAnyPeerOutsideStartButton());
    company.join();
    // Selects the host after each step, as the condition reads the host's list of clients. It
    // stops at the first client, before that guest's Tarrow exists.
    for (int step = 0; step < 200 && Network->clients.empty(); ++step) company.steps(1), company[0];
    REQUIRE(Network->clients.size() == 1);
    CHECK(Tarrows->getAll().size() == 1);
    CHECK(area->isAnyPeerOutsideStartButton());
}

// Two messages cross on the line: the guest's colour on its way to the host, and the host's
// loadout, which may still hold the old colour. The late loadout must not win.
TEST_CASE("a guest takes another colour while the host chooses something: all see that colour") {
    Company party(1, {.delay = 0.1});
    party[1];
    hall()->descendant<LoadoutChoice>("own-color3")->select(Tarrows->local.first());
    party.steps(2);
    party[0];
    hall()->choices->updateClientLoadout(); // as after each choice
    party.seconds(1);
    for (size_t machine : {0, 1}) {
        party[machine];
        CHECK(Tarrows->getTarrow("player2")->colorId == "color3");
    }
}

TEST_CASE("a loadout without a Kolv changes nothing for a guest") {
    Company party(1);
    party[0];
    // The list is empty only while the host tells its client about the loadout, and is put back at
    // once, so the host itself goes on unharmed. The guest must keep the one Kolv it had.
    auto kolvs = std::exchange(Level->loadout->kolvs, {});
    hall()->choices->tell(*Network->clients[0]);
    Level->loadout->kolvs = kolvs;
    party.seconds(1);
    party[1];
    REQUIRE(StageManager->isInLoadout());
    CHECK(Level->loadout->kolvs.size() == 1);
}
