// The hints about what is missing before a run, and the start of the run.
#include "content/kolv/Kolv.h"
#include "engine/audio/SoundPlayer.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"
#include "tests/loadout/Flight.h"
#include "tests/loadout/Visit.h"

// Checks what the start area says about a loadout, and then how players get there and set off. The
// first test changes Level->loadout directly and asks for the hint, without flying. The others go
// through the hall, where the area's filling has to reach 100 before a key press starts the run.
// Newcomers, returning players, other languages and unlocked content each change what the hall
// looks like on entry, so these are set before enterHall() is called.
TEST_CASE("the start area names the first thing that is missing") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    using Change = std::function<void(Loadout&)>;
    // Adds default players up to the count and never removes any. Cases that need fewer shrink the
    // list themselves.
    auto players = [](Loadout& loadout, size_t count) {
        while (loadout.tarrows.size() < count) loadout.tarrows.push_back(Loadout::createDefaultTarrow());
    };
    // Builds a complete versus loadout, which the cases then spoil in one place. The second player
    // must exist before being moved to "team2".
    auto versus = [&](Loadout& loadout) {
        loadout.modeId = "versus";
        players(loadout, 2);
        loadout.kolvs = {Loadout::createDefaultKolv(), Loadout::createDefaultKolv()};
        loadout.tarrows[1]->teamId = "team2";
        loadout.modeConfig.set("versus-wincondition", "deathmatch");
    };
    struct Case {
        std::string hint;
        Change change;
    };
    // Several cases lack two things at once to pin down the order. Without mode and Kolvs the hint
    // names the mode, and without gadget and players it names the loadout. Three players in
    // prestige are told about the unfinished mode first, and about the player limit once a variant
    // is set.
    const Case cases[] = {
        {"loadout.hint.gamemode", [](Loadout& l) { l.modeId = "", l.kolvs.clear(); }},
        {"loadout.hint.gamemodecompletion",
         [](Loadout& l) { l.modeConfig.erase("mapsize"), l.kolvs.clear(); }},
        {"loadout.hint.kolv", [](Loadout& l) { l.kolvs[0]->kolvId = l.kolvs[0]->primaryGadgetId = ""; }},
        {"loadout.hint.loadout", [](Loadout& l) { l.kolvs[0]->primaryGadgetId = "", l.tarrows.clear(); }},
        {"loadout.hint.multiplayer.playerminimum", [](Loadout& l) { l.tarrows.resize(1); }},
        {"loadout.hint.multiplayer.playermaximum", [&](Loadout& l) { players(l, 9); }},
        {"loadout.hint.gamemodecompletion", [&](Loadout& l) { l.modeId = "prestige", players(l, 3); }},
        {"loadout.hint.playerlimitprestige",
         [&](Loadout& l) {
             l.modeId = "prestige", l.modeConfig.set("variant", "prestige-miner");
             players(l, 3);
         }},
        {"loadout.hint.loadout", [&](Loadout& l) { versus(l), l.kolvs[1]->kolvId = ""; }},
        {"loadout.hint.teams", [&](Loadout& l) { versus(l), l.tarrows[1]->teamId = "team1"; }},
        {"loadout.hint.gamemodecompletion",
         [&](Loadout& l) { versus(l), l.modeConfig.set("versus-wincondition", ""); }},
        {"loadout.secondstage.start", [&](Loadout& l) { versus(l); }},
        {"loadout.secondstage.start", [](Loadout&) {}},
    };
    for (auto& [hint, change] : cases) {
        CAPTURE(hint);
        // Each case begins with a loadout that is ready to start, with a map size and two players,
        // so the hint can be due to the case's own change alone. The last case changes nothing and
        // proves this.
        Level->loadout = Loadout::default_();
        Level->loadout->modeConfig.set("mapsize", "regular-small");
        players(*Level->loadout, 2);
        change(*Level->loadout);
        CHECK(MultiplayerLoadoutStage::startHint() == hint);
    }
}

TEST_CASE("a newcomer digs a way into the hall, chooses, flies into the start area and sets off") {
    // With false the player hasn't learned to move yet, so the panels stay hidden until the way
    // into the hall is dug.
    Visit visit(false);
    CHECK(visit.hall()->spawner);
    auto panels = visit.hall()->descendant<Node2D>("UI");
    CHECK_FALSE(panels->isVisible());
    auto keys = visit.hall()->descendant<Control>("MoveReminder");
    visit.seconds(1); // 2.5 seconds since the player came in
    CHECK(keys->opacity() == 0);
    visit.seconds(1);
    // The reminder of the keys appears between 2.5 and 3.5 seconds after the player came in, if
    // nothing was pressed.
    CHECK(keys->opacity() == 1);
    visit.press("ui_down");
    visit.seconds(6);
    CHECK(GameWorld->figuredOutMovementInLoadout);
    CHECK(panels->isVisible());
    visit.release("ui_down");

    choose(visit, "relichunt");
    CHECK(Level->loadout->modeId == "relichunt");
    flyTo(visit, "StartRunChoiceGroup");
    visit.seconds(2);
    CHECK(visit.hall()->descendant<StartRunArea>("StartRunChoiceGroup")->filling == 100);
    visit.tap("ui_select");
    visit.seconds(1);
    CHECK(StageManager->isInLanding());

    visit.enterHall();
    CHECK(visit.hall()->descendant<Node2D>("UI")->isVisible());
    // y grows downwards, so this Tarrow starts well inside the hall and needn't dig its way in
    // again.
    CHECK(visit.tarrow()->position().y > 200);

    // players of a Tarrow that stands on the ground needn't learn to fly
    GameWorld->figuredOutMovementInLoadout = false;
    // Set before the hall is entered, as the panels must be visible right on arrival.
    Level->loadout->tarrows[0]->tarrowId = "tarrow3";
    visit.enterHall();
    CHECK(visit.hall()->descendant<Node2D>("UI")->isVisible());
}

TEST_CASE("a player can repeat the last run by flying down and pressing one key") {
    Visit visit;
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    auto area = visit.hall()->descendant<StartRunArea>("StartRunChoiceGroup");
    auto sound = area->child<SoundPlayer>("AllReadySound");
    int steps = 0, sounds = 0;
    bool wasPlaying = false;
    visit.press("ui_down");
    // Waits for the area to begin filling, which has to happen within 90 steps of flying straight
    // down. The limit of 200 ends the loop if it never does.
    for (; steps < 200 && area->filling == 0; ++steps) visit.steps(1);
    CHECK(steps <= 90);
    // steps one by one until the bar is full, then goes on for a while
    for (steps = 0; steps < 400; ++steps) {
        visit.steps(1);
        // Checked while the sound hasn't been counted yet, so about when the bar gets full. The
        // tolerance is 5 percent of roughly 92, which admits steps 87 to 95.
        if (area->filling == 100 && sounds == 0) CHECK(steps == doctest::Approx(91).epsilon(0.05));
        // Counts the steps in which the sound begins, not those in which it goes on, so wasPlaying
        // has to be updated after this line.
        sounds += sound->isPlaying() && !wasPlaying;
        wasPlaying = sound->isPlaying();
    }
    CHECK(sounds == 1);
    visit.tap("ui_select");
    visit.seconds(0.5);
    // hall() gives null once another stage has taken over.
    CHECK(visit.hall() == nullptr);
}

TEST_CASE("each gadget can be tried on in the hall, at each Kolv") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    // All pairs run in one visit, so each Kolv and gadget has to replace what the pair before has
    // left in the hall.
    for (auto& kolvId : LoadoutChoices::offered(Data->loadoutKolvs))
        for (auto& gadgetId : LoadoutChoices::offered(Data->loadoutGadgets)) {
            CAPTURE(kolvId + " " + gadgetId);
            visit.choices()->kolvSelected(kolvId, "team1");
            visit.choices()->primaryGadgetSelected(gadgetId, "team1");
            visit.seconds(0.2);
            CHECK(Level->getKolv("team1")->techId == kolvId);
            CHECK(holds(GameWorld->boughtUpgrades, "team1." + gadgetId));
        }
}

TEST_CASE("the way to the left from the Jumper's panel leads into the start area") {
    // Unlocked panels and longer words can both shift the layout, so all four combinations are
    // tried.
    for (bool hasWon : {false, true})
        for (auto language : {"en_US", "de_DE"}) {
            CAPTURE(hasWon);
            CAPTURE(language);
            Visit visit;
            if (hasWon) GameWorld->unlockEverything();
            Options->transitionToLocale(language);
            visit.enterHall();
            visit.seconds(0.5);
            Rect area = visit.hall()->descendant<Control>("StartRunChoiceGroup")->shownArea();
            double height = visit.hall()->descendant<Control>("tarrow3-skin0")->shownArea().centre().y;
            // The middle of the Jumper's panel must lie between the top and bottom edges of the
            // start area, so that flying level to the left ends inside it. An area from y = 300 to
            // 400 would allow a middle of 350, but not 410.
            CHECK(height > area.position.y);
            CHECK(height < area.end().y);
            // The third Tarrow stands above the frame "Set off", so its first key press can't start a run.
            CHECK(visit.tarrow()->position().y < area.position.y);
        }
}
