// How a relic hunt ends, and how heavy its nights get.
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/gamemode/relichunt/RunFinishedPopup.h"
#include "engine/ui/Button.h"
#include "tests/level/Night.h"

namespace {
RunFinishedPopup* panel() { return Level->stage->descendant<RunFinishedPopup>("RunFinishedPopup"); }
} // namespace

TEST_CASE("the relic at home wins the run, and a panel leads on") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    GameWorld->removeAvailableUpgradeLimit("team1.hostile");
    Data->apply("team1.inventory.relic", 1);
    CHECK(GameWorld->won);
    night.seconds(6.4);
    CHECK_FALSE(panel());
    night.seconds(0.3);
    REQUIRE(panel());
    Data->apply("team1.kolv.health", 0); // too late
    night.seconds(3);
    CHECK_FALSE(GameWorld->lost);
    panel()->descendant<Button>("MainMenuButton")->press();
    night.seconds(2);
    CHECK(StageManager->isInTitle());
    (void)stage;
}

TEST_CASE("a Kolv that falls before loses it, once") {
    Night night;
    night.start();
    night.seconds(3);
    Data->apply("team1.kolv.health", 0);
    Data->apply("team1.kolv.health", -5);
    night.seconds(12);
    CHECK(GameWorld->lost);
    CHECK_FALSE(GameWorld->won);
    CHECK(Data->text("game.over") == "lost");
    CHECK(panel());
}

TEST_CASE("nights grow with what was brought home and how many there were") {
    Night night;
    night.start();
    auto mode = as<Relichunt>(Level->mode);
    REQUIRE(mode);
    CHECK(mode->getRunWeight("team1") == 15);
    Data->apply("team1.monsters.cycle", 4);
    CHECK(mode->getRunWeight("team1") == 56);
    Data->apply("team1.inventory.totaliron", 100);
    CHECK(mode->getRunWeight("team1") == 116);
    mode->runWeightOverride = 0;
    CHECK(mode->getRunWeight("team1") == 0);
}

TEST_CASE("with monsters about, the relic calls their last wave") {
    Night night;
    night.start();
    night.seconds(3);
    Data->apply("team1.inventory.relic", 1);
    night.seconds(3.5);
    CHECK(Data->flag("team1.monsters.wavepresent"));
    CHECK_FALSE(GameWorld->gameover);
    Data->apply("team1.kolv.health", 0); // it takes them all along
    night.seconds(4);
    CHECK_FALSE(GameWorld->gameover);
    night.seconds(2);
    CHECK(GameWorld->won);
    CHECK(tree().group("monster").empty());
}
