// Texts that players see during a run: hints at useful moments, keys, introductions, and announcements of
// waves.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/AllTutorialsPopup.h"
#include "content/tutorials/Film.h"
#include "content/tutorials/Tutorial.h"
#include "content/tutorials/TutorialManager.h"
#include "content/tutorials/VideoTutorial.h"
#include "content/view/EventLabel.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/actionhint/ActionHintPopup.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "stages/level/AbandonedPopup.h"
#include "stages/level/BattlePopup.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"
#include "tests/map/Open.h"

namespace {
// Runs levels and checks which texts players get to see, when they appear and when they go. Lesson
// starts a level with a given memory of learned hints, puts the wave far off and finds the first
// player's canvas, in which hint looks up a hint by name. Tests bring about a moment by writing to
// Data or to a Tarrow, let time pass and look at the screen. What a player has learned lives in
// GameWorld->tutorialStages and outlasts the level, so it has to be set before the start and reset
// afterwards.
struct Lesson : Night {
    LevelStage* stage;
    PlayerCanvas* canvas;

    explicit Lesson(std::map<std::string, int> known = {}, const std::string& kolvId = "kolv1") {
        GameWorld->tutorialStages = known;
        spoil = [=](LevelStartData& data) { data.loadout->kolvs[0]->kolvId = kolvId; };
        stage = start();
        // Hints wait when a wave is near, so the next one is put 1000 seconds away.
        Data->apply("team1.monsters.wavecooldown", 1000);
        seconds(3.1);
        canvas = Level->viewports->getViewportContainer(Tarrows->first())->getPlayerUICanvas();
    }
    ~Lesson() { GameWorld->resetTutorials(); }
    // Null when the canvas has no such hint, for example because it was learned before.
    Tutorial* hint(std::string_view name) { return canvas->descendant<Tutorial>(name); }
    int stageOf(const std::string& id) { return GameWorld->tutorialStages[id]; }
    // A hint slides in from below and is visible before it has arrived. So its top also has to be
    // more than 10 units above the lower edge: in an area 200 high, 189 counts and 190 doesn't.
    bool isOnScreen(const Tutorial* hint) {
        return hint && hint->isVisible() && hint->position().y < canvas->areaLimiter->size().y - 10;
    }
};

// A thing that can be used one time: after useHit it no longer accepts the focus, so the key
// beside it has to go.
struct Once : Node2D, UsedByTarrows {
    NODE(Once, Node2D)
public:
    bool isUsed = false;
    bool canFocusUse(Tarrow*) override { return !isUsed; }
    bool useHit(Tarrow*) override { return Usable::update(*this), isUsed = true; }
    bool useHold(Tarrow*) override { return false; }
};
REGISTER(Once, c) {}
} // namespace

TEST_CASE("a hint shows alone, when there is time to read it, and never again once it is understood") {
    Lesson lesson;
    // Weak, since a hint's node goes when it is confirmed or has timed out, and !pickup then
    // proves it.
    Weak<Tutorial> pickup = lesson.hint("Tarrow1PickupTutorial"), drop = lesson.hint("Tarrow1DropTutorial");
    REQUIRE(pickup);
    REQUIRE(drop);
    CHECK(lesson.stageOf("tarrow1_pickup") == Const::TUTORIAL_LISTENING);
    Data->apply("team1.monsters.wavecooldown", 15); // too little time to read a hint
    pickup->trigger(), drop->trigger();
    lesson.seconds(3);
    CHECK_FALSE(lesson.isOnScreen(pickup));
    Data->apply("team1.monsters.wavecooldown", 1000);
    lesson.seconds(1.5);
    CHECK_FALSE(pickup->isVisible()); // the hint waits a moment, while its area may move up
    lesson.seconds(1);
    CHECK(lesson.isOnScreen(pickup));
    CHECK_FALSE(lesson.isOnScreen(drop));
    pickup->confirm();
    lesson.seconds(3);
    CHECK(!pickup);
    CHECK(lesson.stageOf("tarrow1_pickup") == Const::TUTORIAL_CONFIRMED);
    CHECK(lesson.isOnScreen(drop));
    lesson.stage->pause(true); // the hint's time stops in a pause
    // 40 seconds are more than the hint's whole stay, so it outlives them if its clock stands
    // still. The 31 seconds after the pause are enough to end it.
    lesson.seconds(40);
    CHECK(drop);
    lesson.stage->unpause(true);
    lesson.seconds(31);
    CHECK(!drop);
    CHECK(lesson.stageOf("tarrow1_drop") == Const::TUTORIAL_TIMEDOUT);
}

TEST_CASE("a hint that a pause stops on its way in is hidden until the game goes on") {
    Lesson lesson;
    auto hint = lesson.hint("Tarrow1PickupTutorial");
    hint->trigger();
    // Stops between two moments of the test above: the hint isn't visible after 1.5 seconds and
    // has arrived after 2.5.
    lesson.seconds(2.15);
    CHECK(hint->isVisible());
    lesson.stage->pause(true);
    CHECK(hint->opacity() == 0);
    lesson.stage->unpause(true);
    lesson.seconds(1);
    CHECK(hint->opacity() == 1);
    CHECK(lesson.isOnScreen(hint));
}

TEST_CASE("hints rise above the keys of a seat, not behind offers in the middle") {
    Lesson lesson;
    // Up is negative, so the sign is turned: 0 at rest, and the height of the popup when the hints
    // stand above it.
    auto risen = [&] { return -lesson.canvas->descendant<TutorialManager>("TutorialManager")->position().y; };
    auto keys = makeScene<BattlePopup>("stages/level/BattlePopup");
    keys->init("kolv1", "team1", 0);
    lesson.canvas->addPopup(keys);
    keys->moveIn();
    lesson.seconds(1);
    CHECK(risen() == doctest::Approx(keys->size().y).epsilon(0.05));
    keys->moveOut();
    Level->stage->queueChoice("gadget", "team1", "player1");
    lesson.seconds(2);
    // Without the offer on the screen, the check below would pass for no reason.
    CHECK(lesson.canvas->descendant<Control>("GadgetChoicePopup"));
    CHECK(risen() < 1);
}

TEST_CASE("two players at one screen read their introductions one after the other") {
    Night night;
    GameWorld->tutorialStages.clear();
    night.spoil = [](LevelStartData& data) {
        auto& tarrows = data.loadout->tarrows;
        // Copies the first record before either gets its own kind, so the two differ just in the
        // fields set below.
        tarrows.push_back(std::make_shared<LoadoutTarrow>(*tarrows[0]));
        tarrows[0]->tarrowId = "tarrow2", tarrows[0]->deviceId = 0;
        tarrows[1]->tarrowId = "tarrow4", tarrows[1]->deviceId = 1, tarrows[1]->playerId = "player2";
    };
    night.startForTwo();
    // Two introductions of three pages make six presses. page % 2 lets the players press in turn,
    // so a press from either device has to turn the page, whoever the introduction is for.
    for (int page = 0; page < 6; ++page) {
        night.seconds(1);
        CHECK(GameWorld->paused); // the game pauses, as an introduction hides all views
        night.tap("ui_accept", page % 2);
    }
    night.seconds(1);
    CHECK(!GameWorld->paused);
    for (auto id : {"tarrow2_intro", "tarrow4_intro"})
        CHECK(GameWorld->tutorialStages[id] == Const::TUTORIAL_CONFIRMED);
    GameWorld->resetTutorials();
}

TEST_CASE("hints about the mine hide in a battle, and a digging player isn't called while another fights") {
    Night night;
    GameWorld->tutorialStages.clear();
    night.spoil = [](LevelStartData& data) {
        auto& tarrows = data.loadout->tarrows;
        tarrows.push_back(std::make_shared<LoadoutTarrow>(*tarrows[0]));
        tarrows[0]->deviceId = 0, tarrows[1]->deviceId = 1, tarrows[1]->playerId = "player2";
    };
    night.startForTwo();
    Data->apply("team1.monsters.wavecooldown", 1000);
    night.seconds(3);
    auto canvas = [](const char* player) {
        return Level->viewports->getViewportContainerForPlayerID(player)->getPlayerUICanvas();
    };
    auto pickup = canvas("player1")->descendant<Tutorial>("Tarrow1PickupTutorial");
    Weak<Tutorial> call = canvas("player2")->descendant<Tutorial>("StationTutorial");
    REQUIRE((pickup && call));
    pickup->trigger();
    night.seconds(3);
    CHECK(pickup->isVisibleInTree());
    // Set by hand: the first player counts as fighting without taking a seat.
    Tarrows->first()->isInsideStation = true;
    Data->apply("team1.monsters.wavepresent", true);
    night.seconds(40); // longer than the hint would stay
    CHECK(!pickup->isVisibleInTree());
    CHECK(!call);
    Data->apply("team1.monsters.wavepresent", false);
    night.seconds(1);
    // The hint waited out the battle without using up its time, although 40 seconds passed.
    CHECK(pickup->isVisibleInTree());
    GameWorld->resetTutorials();
}

TEST_CASE("the hint that calls to the station shows the seat of this Kolv") {
    for (std::string kind : {"kolv3", "kolv4"}) {
        Lesson lesson({}, kind);
        auto seat = lesson.hint("StationTutorial")->descendant<Picture>("Station")->picture();
        CHECK(seat == Texture::load("content/kolv/" + kind + "/station/single"));
    }
}

TEST_CASE("a hint that was understood doesn't come in the next run") {
    Lesson lesson(
        {{"tarrow1_pickup", Const::TUTORIAL_CONFIRMED}, {"tarrow1_drop", Const::TUTORIAL_DISPLAYING}});
    CHECK_FALSE(lesson.hint("Tarrow1PickupTutorial"));
    CHECK(lesson.hint("Tarrow1DropTutorial")); // the level ended before the player had read this hint
    Level->addTutorial(lesson.stage, "nonsense", "team1");
    CHECK(lesson.takeErrors().size() == 1);
}

TEST_CASE("nobody is called to guns that fight by themselves") {
    Lesson lesson({}, "kolv5");
    auto seat = lesson.hint("StationTutorial");
    REQUIRE(seat);
    // In the next test the same wave calls the player to the seat; here the hint exists but has to
    // stay away.
    Data->apply("team1.monsters.wavepresent", true);
    lesson.seconds(2);
    CHECK(!lesson.isOnScreen(seat));
}

TEST_CASE("hints call to the seat in a wave, and to sand when the Kolv is damaged") {
    Lesson lesson;
    Weak<Tutorial> seat = lesson.hint("StationTutorial"), find = lesson.hint("RepairTutorial1"),
                   mend = lesson.hint("RepairTutorial2");
    REQUIRE((seat && find && mend));
    CHECK_FALSE(seat->processTrigger(0));
    Data->apply("team1.monsters.wavepresent", true);
    lesson.seconds(2);
    CHECK(lesson.isOnScreen(seat));
    Tarrows->first()->isInsideStation = true;
    lesson.seconds(1);
    CHECK(!seat);

    // A little damage is enough. Without sand in stock the player is sent to find some, with sand
    // to mend, and the other hint has to be silent.
    Data->apply("team1.kolv.health", 399.9);
    CHECK(find->processTrigger(0));
    CHECK_FALSE(mend->processTrigger(0));
    Data->apply("team1.inventory.sand", 1);
    CHECK(mend->processTrigger(0));
    CHECK_FALSE(find->processTrigger(0));
    // Sand on its way ends the search but not the repair, which waits for the health to rise.
    Data->apply("inventory.floatingsand", 1);
    CHECK(find->confirmed);
    CHECK_FALSE(mend->confirmed);
    Data->apply("team1.kolv.health", 500);
    CHECK(mend->confirmed);
}

TEST_CASE("the hints about keys hide while the player sits, and when the player wants none") {
    Lesson lesson;
    auto keys = lesson.canvas->descendant<ActionHintPopup>("ActionHintPopup");
    Tarrow* tarrow = Tarrows->first();
    auto seat = [&](bool inside) {
        tarrow->isInsideStation = inside;
        lesson.steps(2);
    };
    CHECK_FALSE(keys->isVisible()); // the aim of the run is shown before the keys
    lesson.seconds(9);
    CHECK(keys->isVisible());
    seat(true);
    CHECK_FALSE(keys->isVisible());
    seat(false);
    // After the player gets up, the keys wait about a second: nothing at 0.9 seconds, full at 1.4.
    lesson.seconds(0.9);
    CHECK(keys->opacity() == 0);
    lesson.seconds(0.5);
    CHECK(keys->opacity() == 1);
    Options->hideActionHints = true;
    lesson.steps(2);
    CHECK_FALSE(keys->isVisible());
}

TEST_CASE("a player who stops in the hatch is told that the load below has to come up as well") {
    Lesson lesson;
    lesson.seconds(9);
    auto keys = lesson.canvas->descendant<ActionHintPopup>("ActionHintPopup");
    // True when a line with this action is in view, which takes both a visible line and a visible
    // key in it. The lines have to hold a child named Action.
    auto isTold = [&](std::string_view action) {
        return std::ranges::any_of(keys->child("Container")->children(), [&](auto& line) {
            auto key = as<Action>(line->child("Action"));
            return as<Control>(line.get())->isVisible() && key->isVisible() && key->action() == action;
        });
    };
    for (auto [kind, flies] : {std::pair("tarrow3", false), {"tarrow1", true}}) {
        // The kind is swapped on the living Tarrow, and init then has to fit the lines to it. The
        // loop ends with tarrow1, which the rest of the test uses.
        Tarrows->first()->techId = kind;
        keys->init(Tarrows->first());
        lesson.steps(2);
        CHECK(isTold("ui_down") == flies);
    }
    CHECK_FALSE(isTold("ui_up"));
    REQUIRE(Tarrows->first()->getIsInsideKolv());
    // Puts iron at y = 60, below the Kolv, and ties it to the player, who is still inside. That is
    // the moment when going up has to be asked for.
    Level->drops->networkSpawn({.type = "iron", .position = {0, 60}, .carriers = {"player1"}});
    lesson.steps(2);
    CHECK(isTold("ui_up"));
}

TEST_CASE("the key for using things is shown beside them, until the player has used two") {
    Lesson lesson;
    lesson.seconds(9);
    Tarrow* tarrow = Tarrows->first();
    tarrow->teleport({0, -300}); // away from the seat
    auto keys = lesson.canvas->descendant<ActionHintPopup>("ActionHintPopup");
    auto line = [&] {
        for (auto& each : keys->child("Container")->children())
            if (as<Action>(each->child("Action"))->action() == "use") return as<Control>(each.get());
        return static_cast<Control*>(nullptr);
    };
    REQUIRE(line());
    // The first two things show the key and are used, which makes the habit known; at the third
    // the line has to stay away.
    for (bool isNew : {true, true, false}) {
        auto reach = make<Usable>();
        auto shape = make<Shape>();
        shape->setCircle(10);
        reach->setLayers(layerBit(3));
        reach->add(shape);
        auto thing = make<Once>();
        thing->add(reach);
        // Right at the player, so that the reach of 10 touches at once; the five frames below let
        // the physics notice it.
        thing->setPosition(tarrow->globalPosition());
        Level->map->add(thing);
        lesson.steps(5);
        CHECK(line()->isVisible() == isNew);
        tarrow->useHit();
        lesson.seconds(1.2); // the line only goes after about a second
        CHECK_FALSE(line()->isVisible());
    }
}

TEST_CASE("a player at a taken seat reads for a while who sits there") {
    Night night;
    night.spoil = [](LevelStartData& data) {
        data.loadout->tarrows.push_back(Loadout::createDefaultTarrow());
        data.loadout->tarrows[1]->playerId = "player2";
        // Turns the players' other hints off, so that they don't mix with the seat's. With
        // openCells at 0 the loop in playAs starts at y = -1 and runs while y < -1, so no cell is
        // opened.
        playAs(data, "tarrow1", 0);
    };
    night.startForTwo();
    auto seat = Level->getKolv("team1")->stations[0];
    auto hint = Level->viewports->getViewportContainerForPlayerID("player2")
                    ->getPlayerUICanvas()
                    ->descendant<Control>("SeatHint");
    night.seconds(12); // until the aim of the run has gone
    // Both stand at the seat, but just the first one takes it, and the second one's canvas has to
    // tell so.
    for (auto player : {"player1", "player2"})
        Tarrows->getTarrow(player)->setGlobalPosition(seat->globalPosition());
    night.seconds(0.5);
    REQUIRE(seat->useHit(Tarrows->getTarrow("player1")));
    night.seconds(0.5);
    CHECK(hint->isVisible());
    CHECK(hint->child("Entry")->child<Label>("Label")->shownText() == "Player 1 sits here");
    night.seconds(7);
    CHECK(!hint->isVisible());
}

TEST_CASE("a key counts as known after two uses, until the player ignores it for a minute") {
    KeyHabit habit;
    // One use: the key was of use, it was pressed, and one second went by.
    auto use = [&] { habit.follow(true, true, 1); };
    use();
    CHECK_FALSE(habit.isKnown());
    use();
    CHECK(habit.isKnown());
    habit.follow(false, false, 100); // the key has no use just now
    CHECK(habit.isKnown());
    habit.follow(true, false, 61);
    CHECK_FALSE(habit.isKnown());
}

TEST_CASE("the second player goes on getting hints when the first one leaves") {
    Night night;
    GameWorld->resetTutorials();
    night.startForTwo();
    Data->apply("team1.monsters.wavecooldown", 1000);
    // Taken before the first player goes, since the index 1 would then point past the list.
    Tarrow* second = Tarrows->local.getAll()[1];
    Lobby->remove(0, 2);
    night.steps(10);
    auto canvas = Level->viewports->getViewportContainer(second)->getPlayerUICanvas();
    Weak<Tutorial> pickup;
    for (auto& held : canvas->descendant("TutorialManager")->children())
        if (auto hint = as<Tutorial>(held.get()); hint && hint->id == "tarrow1_pickup") pickup = hint;
    REQUIRE(pickup);
    // The hint has to belong to the player who stayed, not to the Tarrow that has gone.
    CHECK(pickup->tarrow.get() == second);
    pickup->trigger();
    night.seconds(3);
    CHECK(pickup->isVisible());
    GameWorld->resetTutorials();
}

TEST_CASE("the first wave and the last wave are each announced once") {
    Lesson lesson;
    auto text = lesson.canvas->descendant<Label>("EventLabel");
    lesson.seconds(10);
    CHECK_FALSE(text->isVisible());
    Data->apply("team1.monsters.wavepresent", true);
    lesson.steps(2);
    CHECK(text->isVisible());
    // text gives the key of the text and not its translation, so the check doesn't depend on the
    // language.
    CHECK(text->text() == "level.event.firstwave");
    lesson.seconds(9);
    // Ends the wave and starts a second one, which is neither the first nor the last, so nothing
    // is announced.
    for (bool isPresent : {false, true}) Data->apply("team1.monsters.wavepresent", isPresent);
    lesson.steps(2);
    CHECK_FALSE(text->isVisible());
    // With the relic in stock during a wave, that wave counts as the last.
    Data->apply("team1.inventory.relic", 1);
    lesson.steps(2);
    CHECK(text->isVisible());
    CHECK(text->text() == "level.event.lastwave");
}

TEST_CASE("a run that nobody plays at an exhibition counts down and returns to the title") {
    Lesson lesson;
    lesson.stage->startStationAbandonedInput();
    auto popup = lesson.stage->descendant<AbandonedPopup>("AbandonedPopup");
    auto left = popup->descendant<Label>("LabelTime");
    GameWorld->paused = true;
    // These 45 seconds pass in a pause and must not count, or the popup would be there already.
    lesson.seconds(45);
    GameWorld->paused = false;
    CHECK_FALSE(popup->isVisible());
    lesson.seconds(45.2);
    CHECK(popup->isVisible());
    CHECK(left->text() == "10");
    lesson.seconds(3);
    CHECK(left->text() == "7");
    lesson.tap("ui_left");
    lesson.steps(2);
    CHECK_FALSE(popup->isVisible());
    // The press has started the count anew: 45 seconds until the popup and 10 more to the title
    // make 55, which 56.5 covers.
    lesson.seconds(56.5);
    CHECK(StageManager->isInTitle());
}

TEST_CASE("an introduction halts the game, ends after three presses, and never returns by itself") {
    for (bool inMenu : {false, true}) {
        CAPTURE(inMenu);
        Lesson lesson;
        // Under an open menu the introduction has to wait: its film stands still until escape
        // closes the menu.
        if (inMenu) lesson.stage->openPauseMenu(Tarrows->first());
        Level->addTutorial(lesson.stage, "artillery_intro", "team1");
        auto shown = lesson.stage->descendant<VideoTutorial>("ArtilleryTutorial");
        REQUIRE(shown);
        auto film = [&](int page) { return shown->descendant<Film>("VideoPlayer" + std::to_string(page)); };
        lesson.seconds(0.5);
        if (inMenu) {
            CHECK_FALSE(film(1)->isPlaying());
            lesson.tap("escape");
            lesson.seconds(1);
        }
        CHECK(GameWorld->paused);
        CHECK(film(1)->isPlaying());
        lesson.tap("escape"); // Escape does nothing here
        lesson.steps(3);
        CHECK_FALSE(lesson.stage->pauseMenuOpen);
        lesson.tap("ui_left"); // there is no page before the first one
        lesson.steps(3);
        // A press stops the film of the page before and starts the next, so one film plays at a
        // time. The third press, after the loop, ends the introduction.
        for (int page : {2, 3}) {
            lesson.tap("ui_accept");
            lesson.steps(3);
            CHECK(film(page)->isPlaying());
            CHECK_FALSE(film(page - 1)->isPlaying());
        }
        lesson.tap("ui_accept");
        lesson.seconds(1);
        CHECK_FALSE(GameWorld->paused);
        CHECK(lesson.stageOf("artillery_intro") == Const::TUTORIAL_CONFIRMED);
        // Empties the level's own list, so that just the saved CONFIRMED can keep the introduction
        // from coming back.
        Level->fullscreenTutorials.clear();
        Level->addTutorial(lesson.stage, "artillery_intro", "team1");
        CHECK_FALSE(lesson.stage->descendant<VideoTutorial>("ArtilleryTutorial"));

        auto list = makeScene<AllTutorialsPopup>("content/tutorials/AllTutorialsPopup");
        lesson.stage->showPopup(list);
        lesson.steps(2);
        for (int page : {1, 2, 3})
            CHECK(list->descendant<Film>("VideoPlayer" + std::to_string(page))->isPlaying());
    }
}

TEST_CASE("a hint's text in two parts changes with the language") {
    Lesson lesson;
    auto pickup = lesson.hint("Tarrow1PickupTutorial");
    auto label = pickup->descendant<Label>("Label2");
    // shownText is compared, since it holds the translated words, while text holds the key.
    std::string english = label->shownText();
    Options->transitionToLocale("de_DE");
    CHECK(label->shownText() != english);
    Options->transitionToLocale("en_US");
    CHECK(label->shownText() == english);
}

TEST_CASE("players are told to bring home what the Kolv takes, but no seeds") {
    for (auto [type, belongsHome] : {std::pair("iron", true), {"seed", false}}) {
        CAPTURE(std::string(type));
        Lesson lesson;
        lesson.seconds(9); // the aim of the run is shown before the keys
        auto keys = lesson.canvas->descendant<ActionHintPopup>("ActionHintPopup");
        Level->drops->networkSpawn({.type = type, .position = {0, 60}, .carriers = {"player1"}});
        lesson.steps(2);
        // Without a load, the seed's round would pass for the wrong reason.
        REQUIRE(Tarrows->first()->carriedCarryables.size() == 1);
        // Seeds are carried in the same way, so the hint has to go by the type of the load and not
        // by carrying alone.
        bool isTold = std::ranges::any_of(keys->child("Container")->children(), [](auto& line) {
            auto key = as<Action>(line->child("Action"));
            return as<Control>(line.get())->isVisible() && key->isVisible() && key->action() == "ui_up";
        });
        CHECK(isTold == belongsHome);
    }
}

TEST_CASE("what the other team does can be read during the first wave, too") {
    Night night;
    night.start(2, 2);
    night.seconds(4);
    openCells({-1, 0}, {3, 6}, [&] { night.steps(2); });
    Tarrows->first()->teleport(Level->map->getTilePos({0, 4}));
    night.seconds(1);
    auto label = tree().first<PlayerCanvas>("player-canvas")->descendant<EventLabel>("EventLabel");
    Data->apply("team1.monsters.wavepresent", true);
    night.seconds(1);
    CHECK(label->text() == "level.event.firstwave");
    // Comes one second after the announcement of the wave was read from the label, and has to take
    // its place.
    Data->event("team1.versus.disruption");
    night.seconds(2);
    CHECK(label->text() == "versus.message.disruption");
}
