// Choices in the hall: which are remembered, and which are refused.
#include "content/map/Map.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/TextForm.h"
#include "engine/ui/Control.h"
#include "systems/audio/Audio.h"
#include "systems/audio/CrossFader.h"
#include "systems/data/Data.h"
#include "tests/loadout/Visit.h"

// Makes choices through LoadoutChoices and reads the outcome from Level->loadout. Starting a run,
// leaving for the title or entering the hall again then shows which choices were kept. Refused
// choices are found by comparing the loadout before and after. Most changes need some frames to
// take effect, and a mode can't be changed again at once, hence the waits between the calls.
TEST_CASE("a run gets the choices made in the hall, and the next visit begins with them") {
    Visit visit;
    GameWorld->unlockEverything();
    auto choices = [&] { return visit.choices(); };
    choices()->gameModeSelected("relichunt");
    choices()->kolvSelected("kolv3", "team1");
    choices()->mapSizeSelected("regular-medium");
    choices()->difficultySelected(-1, "team1");
    visit.hall()->startRun();
    // The seed is the trace of a start: if the second call prepared the run anew with another
    // seed, the comparison would fail.
    auto seed = Level->levelSeed;
    visit.hall()->startRun(); // a second press must change nothing
    CHECK(Level->levelSeed == seed);
    visit.seconds(1);
    REQUIRE(StageManager->isInLanding());
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv3");
    // The difficulty was chosen for team1 but is stored under "map" here.
    // Level->difficulty("team1") still finds it, as the next visit shows.
    CHECK(Level->loadout->difficultyByTeamId["map"] == -1);

    // If the hall shared this object or read its choices back from the run, kolv1 would appear in
    // the next visit instead of kolv3.
    Level->loadout->kolvs[0]->kolvId = "kolv1"; // changes only the run's own loadout
    visit.enterHall();
    CHECK(Level->loadout->modeId == "relichunt");
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv3");
    CHECK(Level->loadout->modeConfig.get("mapsize").text() == "regular-medium");
    CHECK(Level->difficulty("team1") == -1);

    visit.choices()->kolvSelected("kolv2", "team1");
    visit.seconds(1);
    // No run starts on this way out, so the choice has to be kept by leaving the hall as well.
    StageManager->startStage("stages/title/title"); // leaves the hall without a run
    visit.seconds(2);
    visit.enterHall();
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv2");
}

TEST_CASE("an invalid choice changes nothing, and the next valid one works") {
    Visit visit;
    LoadoutChoices& choices = *visit.choices();
    choices.gameModeSelected("relichunt");
    // The whole loadout as text lets one comparison notice a change in any serialized field, also
    // in one that the refused call wasn't about.
    std::string before = toText(Value(Level->loadout->serialize()));
    choices.gameModeSelected("../relichunt");
    choices.kolvSelected("kolv3", "team1"); // this Kolv is locked
    choices.petSelected("../x", "team1");
    choices.mapSizeSelected("regular-huge");
    choices.difficultySelected(7, "team1");
    visit.hall()->networkChangeTarrow(visit.tarrow(), "tarrow1-../skin");
    CHECK(toText(Value(Level->loadout->serialize())) == before);
    GameWorld->unlockElement("kolv3");
    // The same call as above, which now succeeds because the Kolv is unlocked. The earlier refusal
    // must leave nothing behind that blocks it.
    choices.kolvSelected("kolv3", "team1");
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv3");
}

TEST_CASE("cells that were dug in the hall stay open when its other parts open") {
    Visit visit;
    GameWorld->unlockEverything();
    Vec2i cell(-9, 5);
    // The cell must be solid at first, or finding it empty later would prove nothing about the
    // digging.
    REQUIRE(Level->map->getTile(cell));
    Level->map->freeTiles({cell});
    visit.seconds(1);
    CHECK(Level->map->isTileEmpty(cell));
    size_t small = Level->map->getVisibleTileCoords().size();
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(0.5);
    // Makes sure that another part has really opened. Without these new cells, the check of the
    // dug cell would pass even if opening a part filled it again.
    CHECK(Level->map->getVisibleTileCoords().size() > small + 100);
    CHECK(Level->map->isTileEmpty(cell));
}

TEST_CASE("each mode keeps its own choices, and prestige its last variant") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    auto choose = [&](const std::string& mode) {
        visit.seconds(0.6); // the mode can't be changed again earlier
        visit.choices()->gameModeSelected(mode);
    };
    auto kolv = [] { return Level->loadout->kolvs[0]->kolvId; };
    choose("relichunt");
    visit.choices()->kolvSelected("kolv2", "team1");
    choose("prestige");
    // Each variant gets a Kolv of its own. After the detour through relichunt, prestige must
    // return with the later pair, prestige-endless and kolv4, and not with prestige-countdown and
    // kolv3.
    for (auto [variant, id] : {std::pair{"prestige-countdown", "kolv3"}, {"prestige-endless", "kolv4"}}) {
        visit.choices()->prestigeModeVariantSelected(variant);
        visit.choices()->kolvSelected(id, "team1");
    }
    choose("relichunt");
    CHECK(kolv() == "kolv2");
    choose("prestige");
    CHECK(Level->loadout->modeConfig.get("variant").text() == "prestige-endless");
    CHECK(kolv() == "kolv4");

    choose("versus");
    visit.choices()->keep("last"); // as at the start of a run
    // The kept mode is versus, but a visit in single player doesn't take it up. It begins with
    // relichunt, and with the kolv2 that was chosen for that mode.
    Network->setMultiplayerMode(OFFLINE_SINGLEPLAYER);
    visit.enterHall();
    CHECK(Level->loadout->modeId == "relichunt");
    CHECK(kolv() == "kolv2");
}

TEST_CASE("the hall doesn't begin with a mode that is still locked") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    // Written directly, past the check in gameModeSelected, so that entering the hall has to
    // replace the locked mode by itself.
    Level->loadout->modeId = "versus"; // as after a developer's run
    visit.enterHall();
    CHECK(Level->loadout->modeId == "relichunt");
}

TEST_CASE("a prestige run without monsters offers no gadgets that only fight") {
    for (std::string id : {"shield", "repellent"}) {
        CAPTURE(id);
        // A new visit for each gadget, so that the replacement made in the first round can't
        // influence the second.
        Visit visit;
        GameWorld->unlockEverything();
        visit.enterHall();
        auto gadget = [] { return Level->loadout->kolvs[0]->primaryGadgetId; };
        visit.choices()->gameModeSelected("prestige");
        visit.choices()->primaryGadgetSelected(id, "team1");
        CHECK(gadget() == id);
        // The variant replaces a gadget that was chosen before it, and the same choice made
        // afterwards is refused. Both orders must end with orchard.
        visit.choices()->prestigeModeVariantSelected("prestige-miner");
        CHECK(gadget() == "orchard");
        visit.choices()->primaryGadgetSelected(id, "team1");
        CHECK(gadget() == "orchard");
        CHECK_FALSE(visit.hall()->descendant<Control>(id)->isVisible());
        CHECK(visit.hall()->descendant<Control>("orchard")->isVisible());
    }
}

TEST_CASE("the music of another kind of Tarrow begins without a gap when it is chosen") {
    Visit visit;
    GameWorld->unlockEverything();
    visit.seconds(2);
    auto music = Audio->child<CrossFader>("Music");
    double before = music->getPlaybackPosition();
    visit.hall()->networkChangeTarrow(visit.tarrow(), "tarrow4-skin0");
    // 120 frames are the two seconds expected below. Asking in each of them catches even a gap of
    // a single frame between the two pieces.
    for (int step = 0; step < 120; ++step) {
        visit.steps(1);
        CHECK(Audio->isMusicPlaying());
    }
    CHECK(visit.tarrow()->techId == "tarrow4");
    CHECK(music->sounding()->stream().find("tarrow4") != std::string::npos);
    // The new piece goes on at the place the old one had reached. If it began at zero, the
    // position would be about 2 and not before + 2.
    CHECK(music->getPlaybackPosition() == doctest::Approx(before + 2).epsilon(0.05));
}

TEST_CASE("a choice without a sound of its own plays that of the first choice of its kind") {
    Visit visit;
    // The first entry of the list given here is relichunt, so its sound stands in for holdout. The
    // entry for versus has its own.
    CHECK(LoadoutChoices::soundOf("holdout", Data->loadoutGameModes) == "loadout_relichunt");
    CHECK(LoadoutChoices::soundOf("versus", Data->loadoutGameModes) == "loadout_versus");
}

TEST_CASE("a friend's Tarrow is still known after a day on which the first player played alone") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    auto come = [&](int players) {
        for (int device = 0; device < players; ++device) visit.hall()->addNewDevice(device);
        visit.seconds(1);
    };
    // The landing is required because the hall's choices have to have gone into a run. The Lobby
    // is reset so that the next visit doesn't inherit the devices of this one.
    auto setOff = [&] {
        visit.hall()->startRun();
        visit.seconds(2);
        REQUIRE(StageManager->isInLanding());
        Lobby->resetState();
    };
    come(2);
    visit.choices()->gameModeSelected("relichunt");
    visit.hall()->changeTarrow("player2", "tarrow3-skin1");
    visit.seconds(1);
    setOff();
    // The run alone has one Tarrow. Saving it must not drop what is remembered for player2, or the
    // second Tarrow would come back with the default look.
    Network->setMultiplayerMode(OFFLINE_SINGLEPLAYER);
    visit.enterHall();
    setOff();
    Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
    visit.enterHall();
    come(2);
    CHECK(visit.tarrow("player2")->techId == "tarrow3"); // now it is the first Tarrow again
}
