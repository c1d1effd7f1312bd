// How a relic hunt ends, and how heavy its waves get.
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "engine/ui/Button.h"
#include "game/CameraBase.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "tests/level/Night.h"

namespace {
// Plays whole relic hunts through Night, steering them by writes to Data and then reading the
// outcome from GameWorld. The end panel is looked up afresh at each call and is null until it has
// come, so the tests use it to time its arrival and require it before they press its button. Timed
// waits come before most writes, since a run needs its first seconds to get going. The weight of a
// wave is asked of the mode itself, after the wave cycle or the iron has been changed.
RunFinishedPopup* panel() { return Level->stage->descendant<RunFinishedPopup>("RunFinishedPopup"); }
} // namespace

TEST_CASE("a relic that is brought home wins the run, and a panel leads back to the title") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    // Without this limit no last wave stands between the relic and the win, so the run is won as
    // soon as the relic is written. The last test keeps the limit and gets a wave first.
    GameWorld->removeAvailableUpgradeLimit("team1.hostile");
    Data->apply("team1.inventory.relic", 1);
    CHECK(GameWorld->won);
    // The two waits enclose the moment the panel comes: not yet after 6.4 seconds, but there after
    // 6.7.
    night.seconds(6.4);
    CHECK_FALSE(panel());
    night.seconds(0.3);
    REQUIRE(panel());
    Data->apply("team1.kolv.health", 0); // a run that is won can't be lost any more
    night.seconds(3);
    CHECK_FALSE(GameWorld->lost);
    panel()->descendant<Button>("MainMenuButton")->press();
    night.seconds(2);
    CHECK(StageManager->isInTitle());
    (void)stage;
}

TEST_CASE("a run is lost once when the Kolv falls, and the panel comes after the cameras have arrived") {
    Night night;
    night.start();
    night.seconds(3);
    // Far from the Kolv the cameras have a way to travel, which the check that home is above 1
    // relies on.
    Tarrows->first()->setGlobalPosition({0, 200});
    night.seconds(2);
    Data->apply("team1.kolv.health", 0);
    // A second deadly value must not begin the end again.
    Data->apply("team1.kolv.health", -5);
    auto camera = tree().first<CameraBase>("cameras");
    double home = 0, shown = 0;
    Vec2 place;
    for (double now = 0; now < 14 && shown == 0; now += STEP) {
        night.steps(1);
        // The exchange stores the new position and hands back the one before, so home keeps the
        // time of the last step in which the camera moved. If it stops at 3 seconds, the panel is
        // due at about 8.6.
        if (std::exchange(place, camera->position()) != camera->position()) home = now;
        if (panel()) shown = now;
    }
    CHECK(home > 1);
    // the cameras rest for 0.2 seconds before the end begins
    CHECK(shown - home == doctest::Approx(0.2 + 5.2).epsilon(0.02));
    CHECK(GameWorld->lost);
    CHECK_FALSE(GameWorld->won);
    CHECK(Data->text("game.over") == "lost");
    CHECK(panel());
}

TEST_CASE("after the fall any key brings the panel, but none that was still meant for the fight") {
    for (int device : {0, 1}) {
        Night night;
        night.start();
        night.seconds(3);
        Data->apply("team1.kolv.health", 0);
        while (!GameWorld->gameover) night.steps(1);
        // The first tap falls right at the end of the fight and must do nothing. The second comes
        // 0.6 seconds later and must bring the panel.
        for (bool counts : {false, true}) {
            night.tap("ui_select", device);
            night.seconds(0.6);
            CHECK(bool(panel()) == counts);
        }
    }
}

TEST_CASE("waves get heavier with each wave and with the iron that was brought home") {
    Night night;
    night.start();
    auto mode = as<Relichunt>(Level->mode);
    REQUIRE(mode);
    CHECK(mode->getRunWeight("team1") == 15);
    Data->apply("team1.monsters.cycle", 4);
    CHECK(mode->getRunWeight("team1") == 56);
    Data->apply("team1.inventory.totaliron", 100);
    // At cycle 4 the 100 iron adds 60 to the weight: 56 + 60 = 116.
    CHECK(mode->getRunWeight("team1") == 116);
    // Zero is a real override and hides the 116. The -1 further down hands the weight back to the
    // calculation.
    mode->runWeightOverride = 0;
    CHECK(mode->getRunWeight("team1") == 0);

    GameWorld->runStarted = true; // a wave without weight is counted, but brings no monsters
    Data->apply("team1.monsters.wavecooldown", 0.1);
    night.seconds(20);
    CHECK(Data->whole("team1.monsters.cycle") == 5);
    CHECK_FALSE(Data->flag("team1.monsters.wavepresent"));
    CHECK(tree().group("monster").empty());
    mode->runWeightOverride = -1;
    Data->apply("team1.monsters.wavecooldown", 0.1);
    night.seconds(1);
    CHECK(Data->flag("team1.monsters.wavepresent"));
}

TEST_CASE("the relic calls a last wave, and the run is won once that wave is over") {
    Night night;
    night.start();
    night.seconds(3);
    Data->apply("team1.inventory.relic", 1);
    night.seconds(3.5);
    CHECK(Data->flag("team1.monsters.wavepresent"));
    CHECK_FALSE(GameWorld->gameover);
    Data->apply("team1.kolv.health", 0); // in the last wave this sets off the relic, which kills all monsters
    // The win comes with a delay, between 4 and 6 seconds after the Kolv's health is gone.
    night.seconds(4);
    CHECK_FALSE(GameWorld->gameover);
    night.seconds(2);
    CHECK(GameWorld->won);
    CHECK(tree().group("monster").empty());
}
