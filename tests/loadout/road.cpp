// From the title into a run of one's own making, by key presses alone.
#include "content/kolv/Kolv.h"
#include "tests/loadout/Flight.h"
#include "tests/title/Player.h"

TEST_CASE("a run has what was chosen by key presses; the next visit begins with it, and so does each mode") {
    TemporaryFolder folder;
    Player player(folder);
    GameWorld->unlockEverything(); // in earlier runs
    GameWorld->figuredOutMovementInLoadout = true;
    player.toTitle();
    player.tapAll({"ui_accept", "ui_accept"}); // a new game, alone
    player.seconds(3);
    REQUIRE(StageManager->isInLoadout());
    choose(player, "relichunt");
    choose(player, "regular-medium");
    choose(player, "-1");
    choose(player, "kolv3");
    choose(player, "orchard");
    auto check = [] {
        const Loadout& loadout = *Level->loadout;
        CHECK(loadout.modeId == "relichunt");
        CHECK(loadout.modeConfig.get("mapsize").text() == "regular-medium");
        CHECK(Level->difficulty("team1") == -1);
        CHECK(loadout.kolvs[0]->kolvId == "kolv3");
        CHECK(loadout.kolvs[0]->primaryGadgetId == "orchard");
    };
    check();
    flyTo(player, "StartRunChoiceGroup");
    player.seconds(2);
    player.tap("ui_select");
    player.seconds(1);
    REQUIRE_FALSE(StageManager->isInLoadout());
    REQUIRE(player.reachLevel());
    player.seconds(1);
    check();
    CHECK(Level->difficulty("map") == -1);
    CHECK(Level->getKolv("team1")->techId == "kolv3");
    CHECK(holds(GameWorld->boughtUpgrades, "team1.orchard"));

    StageManager->startStage("stages/loadout/multiplayerloadout");
    player.seconds(2);
    check();
    choose(player, "prestige");
    CHECK(Level->loadout->modeId == "prestige");
    choose(player, "prestige-endless");
    choose(player, "kolv1");
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv1");
    choose(player, "relichunt");
    check();
}
