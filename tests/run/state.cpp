// Time, pauses, end and counters of a run, and other things that the game keeps track of.
#include "engine/input/Input.h"
#include "game/Listeners.h"
#include "game/SaveGame.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/run/Run.h"

namespace {
// Counts the calls that reach it as a listener, so that tests can tell a change that was announced
// from a call that had no effect.
struct Follower : Node, PauseListener, LossListener {
    NODE(Follower, Node)
public:
    int pauses = 0, losses = 0;
    void pauseChanged() override { ++pauses; }
    void onGameLost() override { ++losses; }
};
REGISTER(Follower, c) {}
// The groups joined here are what lets the follower hear of pauses and losses. It hangs below the
// root and not in the level, so it goes on counting after run.leave().
Follower* follow() {
    auto follower = tree().root()->add(make<Follower>());
    follower->join("pauseL");
    follower->join("lostL");
    return follower;
}
} // namespace

TEST_CASE("the clocks of a run and of its waves stand still during a pause") {
    Run run;
    run.start();
    GameWorld->runStarted = true;
    Data->apply("team1.monsters.wavepresent", true);
    // One second passes before the pause and one during it. A clock that ran on would show 2
    // instead of 1.
    run.seconds(1);
    auto follower = follow();
    GameWorld->pause();
    GameWorld->pause();
    run.seconds(1);
    CHECK(GameWorld->runTime == doctest::Approx(1));
    CHECK(Data->real("team1.monsters.wavePresentTime") == doctest::Approx(1));
    CHECK(Data->real("team1.monsters.gameTimeWithoutDelay") == doctest::Approx(1));
    CHECK(GameWorld->softPaused("team1"));
    GameWorld->unpause();
    // There were two calls of pause() and one of unpause(), but the second pause() changed nothing
    // and so wasn't announced: one pause and one end make 2.
    CHECK(follower->pauses == 2);
    CHECK(GameWorld->softPaused("team1")); // the pause ends with the next frame
    run.steps(1);
    CHECK(!GameWorld->softPaused("team1"));

    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    // With several players at one screen a plain pause() is ignored, and only pause(true) gets
    // through.
    GameWorld->pause();
    CHECK(!GameWorld->paused);
    GameWorld->pause(true);
    CHECK(GameWorld->paused);
}

TEST_CASE("a battle halts the mining of its own team only") {
    Run run;
    run.start(loadoutFor(2, 2));
    run.takeErrors();
    // The battle is set for team1 alone. softPaused() is asked for each team, so team2 must not
    // notice it.
    Data->apply("team1.monsters.wavebattle", true);
    CHECK(GameWorld->softPaused("team1"));
    CHECK(!GameWorld->softPaused("team2"));
}

TEST_CASE("a run that is won can't be lost any more, and the other way round") {
    Run run;
    run.start();
    auto follower = follow();
    // The first result stands: handleGameLost() after a victory changes neither the flags nor the
    // text in "game.over", and the listeners aren't told of a loss.
    GameWorld->handleGameWon();
    GameWorld->handleGameLost();
    CHECK(GameWorld->won);
    CHECK(!GameWorld->lost);
    CHECK(Data->text("game.over") == "won");
    CHECK(follower->losses == 0);
    run.leave();
    run.start();
    // The new start must have cleared the result of the run before, or the loss below would be
    // ignored just as the one above was.
    CHECK(!GameWorld->gameover);
    GameWorld->handleGameLost();
    GameWorld->handleGameWon();
    CHECK(!GameWorld->won);
    CHECK(Data->text("game.over") == "lost");
    // The follower has been there for both runs, so 1 means that only the loss of the second run
    // was announced.
    CHECK(follower->losses == 1);
    CHECK(GameWorld->softPaused("team1"));
    run.leave();
    // The end of a run keeps the team in a soft pause. Cleaning the data lifts it, which is
    // checked after one more frame.
    GameWorld->prepareCleanData(); // as when players return to the hall
    run.steps(1);
    CHECK(!GameWorld->softPaused("team1"));
}

TEST_CASE("the time between waves depends on the difficulty, and is longer for several players") {
    Run run;
    run.start();
    // At this difficulty the interval is multiplied by 1.2, so a single player gets 60 * 1.2 = 72
    // seconds.
    Level->loadout->difficultyByTeamId["team1"] = -2;
    Data->apply("team1.monsters.waveinterval", 60);
    CHECK(GameWorld->getTimeBetweenWaves("team1") == doctest::Approx(72));
    Data->apply("team1.monsters.waveinterval", 30);
    CHECK(GameWorld->getTimeBetweenWaves("team1") == doctest::Approx(72)); // computed only once a frame
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    // A new frame is needed before the changed interval and the number of players show in the
    // result. Until then the 72 from above is returned.
    run.steps(1);
    // (30 + 10) * 1.2: several players get 10 seconds more, as they can't pause
    CHECK(GameWorld->getTimeBetweenWaves("team1") == doctest::Approx(48));
}

TEST_CASE("seasonal events follow the date, and can be switched off") {
    // Each day is given as month and day. Most rows stand in pairs at the edge of a season:
    // October 20 is still without an event and October 21 has Halloween, which lasts up to
    // November 10, while November 11 is free again.
    struct {
        GameWorldService::Day day;
        bool halloween, christmas, lunar, april;
    } cases[] = {
        {{10, 20}, 0, 0, 0, 0}, {{10, 21}, 1, 0, 0, 0}, {{11, 10}, 1, 0, 0, 0}, {{11, 11}, 0, 0, 0, 0},
        {{11, 30}, 0, 0, 0, 0}, {{12, 1}, 0, 1, 0, 0},  {{12, 31}, 0, 1, 0, 0}, {{1, 27}, 0, 0, 0, 0},
        {{1, 28}, 0, 0, 1, 0},  {{2, 10}, 0, 0, 1, 0},  {{2, 11}, 0, 0, 0, 0},  {{4, 30}, 0, 0, 0, 1},
    };
    Run run;
    // All days are tried with the option on and then off. The same GameWorld serves every case, so
    // each update must also clear the flags that the day before has set, such as the one of April
    // 30 when the second round begins.
    for (bool on : {true, false})
        for (auto& test : cases) {
            // The option has to be set before the update, which works out the flags from it and
            // the day.
            Options->enableSeasonalContent = on;
            GameWorld->updateSeasonalEvents(test.day);
            CAPTURE(test.day.month);
            CAPTURE(test.day.day);
            CHECK(GameWorld->isHalloween == (on && test.halloween));
            CHECK(GameWorld->isChristmas == (on && test.christmas));
            CHECK(GameWorld->isLunarNewYear == (on && test.lunar));
            CHECK(GameWorld->isAprilFools == (on && test.april));
        }
}

TEST_CASE("demo, exhibition and playtest builds start with their own unlocked content") {
    Run run;
    // This is a copy, taken before init() runs again, to show that a demo changes what can be
    // unlocked but not what is unlocked already.
    auto unlocked = GameWorld->unlockedElements;
    // The build type must be set before init(), which chooses the content by it.
    GameWorld->buildType = Const::DEMO;
    GameWorld->init();
    CHECK(GameWorld->unlockableElements == Ids{"repellent", "kolv2", "kolv3", "tarrow2"});
    CHECK(GameWorld->unlockedElements == unlocked);
    GameWorld->buildType = Const::EXHIBITION;
    GameWorld->init();
    // An exhibition gets exactly this list, in this order, whatever was unlocked before.
    CHECK(GameWorld->unlockedElements ==
          Ids{"repellent", "shield", "orchard", "kolv1", "tarrow1", "relichunt"});
    GameWorld->buildType = Const::PLAYTEST;
    GameWorld->init();
    // The checks below come after this load, so what a playtest unlocks has to be there once the
    // saved state has been read.
    SaveGame->loadRollingMetaState(); // as after each session
    CHECK(GameWorld->isUnlocked("prestige-pro"));
    CHECK(GameWorld->unlockedPets.size() == 13);
}

TEST_CASE("the game knows whether players share a screen, its own version and when to hide the pointer") {
    Run run;
    // The option alone doesn't make a split screen; the multiplayer mode decides.
    Options->enableSplitScreen = true;
    CHECK(!GameWorld->isSplitScreen());
    CHECK(!GameWorld->isCoop());
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    CHECK(GameWorld->isSplitScreen());
    CHECK(GameWorld->isCoop());
    // Players still share the screen in this mode, but they play against each other, so it isn't
    // coop.
    Level->loadout->modeId = "versus";
    CHECK(!GameWorld->isCoop());
    Network->multiplayerMode = OFFLINE_SINGLEPLAYER;

    // The short form drops the last of the four numbers, and the major version comes without the
    // "v". With qaOptions the whole version is shown, followed by versionSha in brackets.
    GameWorld->version = "v5.0.3.3";
    GameWorld->versionSha = "ab12";
    CHECK(GameWorld->getVersionPrint() == "v5.0.3");
    CHECK(GameWorld->getMajorVersion() == "5");
    GameWorld->qaOptions = true;
    CHECK(GameWorld->getVersionPrint() == "v5.0.3.3 (ab12)");
    // Each name in square brackets becomes an image tag with the path of its icon, and the text
    // around it stays as it is.
    CHECK(GameWorldService::iconify("5 [iron], 1 [water]") ==
          "5 [img]content/icons/icon_iron.png[/img], 1 [img]content/icons/icon_water.png[/img]");

    // The key is made of the team, a dot and the name. The first call has to create the entry, so
    // two calls give 2.
    GameWorld->incrementRunStat("tiles_destroyed", "team2");
    GameWorld->incrementRunStat("tiles_destroyed", "team2");
    CHECK(GameWorld->runStats["team2.tiles_destroyed"] == Value(2));

    GameWorld->unlockablePets = {"pet1"};
    Level->loadout->modeId = "relichunt";
    CHECK(!GameWorld->isPetUnlockable()); // no pet can be unlocked in so small a mine
    // The list of pets is the same for both checks, so only the map size makes the difference.
    Level->loadout->modeConfig.set("mapsize", "regular-large");
    CHECK(GameWorld->isPetUnlockable());

    // The pointer shows only if it is asked for and the single player doesn't use a gamepad. The
    // option is changed before each setShowMouse(true), so that the call meets the new value.
    Input& input = run.room<Input>();
    GameWorld->setShowMouse(false);
    CHECK(!input.isPointerShown());
    Options->singleplayerUseGamepad = true;
    GameWorld->setShowMouse(true);
    CHECK(!input.isPointerShown());
    Options->singleplayerUseGamepad = false;
    GameWorld->setShowMouse(true);
    CHECK(input.isPointerShown());
}
