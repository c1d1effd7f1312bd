// A player's way from the title into a run of any kind, by key presses alone.
#include "content/kolv/Kolv.h"
#include "tests/loadout/Flight.h"
#include "tests/title/Player.h"

// Plays from the title through the hall into a run with key presses, and compares the loadout with
// what was chosen at each stop. In both tests a "check" function reads Level->loadout afresh
// whenever it is called, so the same expectations serve in the hall, during the run and after
// coming back. The first test follows one player and shows that each mode keeps its own choices.
// The second has two players with different wishes and opens the same save folder with a second
// Player. A mode is chosen before the map size and the rest, which belong to it.
TEST_CASE("choices made by key presses reach the run, and are kept for the next visit and for each mode") {
    TemporaryFolder folder;
    Player player(folder);
    GameWorld->unlockEverything(); // as if unlocked in earlier runs
    GameWorld->figuredOutMovementInLoadout = true;
    player.toTitle();
    player.tapAll({"ui_accept", "ui_accept"}); // "New game", then "Single player"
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
    // The chosen gadget arrives in the run as an upgrade the team already owns, under the team's
    // name: "orchard" becomes "team1.orchard".
    CHECK(holds(GameWorld->boughtUpgrades, "team1.orchard"));

    StageManager->startStage("stages/loadout/multiplayerloadout");
    player.seconds(2);
    check();
    choose(player, "prestige");
    CHECK(Level->loadout->modeId == "prestige");
    choose(player, "prestige-endless");
    // Changes the Kolv while prestige is the mode. Back in relichunt, check() must find "kolv3"
    // and "orchard" again, which it couldn't if the modes shared one set of choices.
    choose(player, "kolv1");
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv1");
    choose(player, "relichunt");
    check();
}

TEST_CASE("each Tarrow reaches all panels by keys and by pad, and the choices survive a restart") {
    struct Wishes {
        int device;
        const char *map, *difficulty, *kolv, *gadget, *colour;
    };
    // The two differ in every wish. Map, difficulty, Kolv and gadget are shared, so the later
    // player's values must win, while each keeps a colour of their own.
    const Wishes players[] = {{0, "regular-small", "0", "kolv3", "shield", "color2"},
                              {1, "regular-medium", "-1", "kolv2", "orchard", "color3"}};
    for (std::string kind : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        CAPTURE(kind);
        TemporaryFolder folder;
        auto enter = [](Player& player) { // uses both devices, and starts in the title
            player.toTitle();
            input().connectPad(0, "pad");
            player.tapAll({"ui_accept", "ui_down", "ui_accept"});
            player.seconds(2);
            REQUIRE(StageManager->isInLoadout());
            // One press for each device brings in its Tarrow, with half a second between the two.
            for (int device : {0, 1}) player.tap("ui_accept", device), player.seconds(0.5);
            REQUIRE(Tarrows->getAll().size() == 2);
        };
        // Takes the shared choices from "last" and the colours from both players. The difficulty
        // is text because it also names the panel: "-1" is flown to as a panel and compared here
        // as the number -1.
        auto check = [&](const char* when, const Wishes& last) {
            CAPTURE(std::string(when));
            const Loadout& loadout = *Level->loadout;
            CHECK(loadout.modeId == "relichunt");
            CHECK(loadout.modeConfig.get("mapsize").text() == last.map);
            CHECK(Level->difficulty("team1") == std::stoi(last.difficulty));
            CHECK(loadout.kolvs[0]->kolvId == last.kolv);
            CHECK(loadout.kolvs[0]->primaryGadgetId == last.gadget);
            for (auto& wishes : players) {
                CAPTURE(wishes.device);
                Tarrow* tarrow = Tarrows->getLocalTarrowByDeviceId(wishes.device);
                REQUIRE(tarrow);
                CHECK(tarrow->techId == kind);
                CHECK(tarrow->colorId == std::string(wishes.colour));
            }
        };
        {
            // This Player ends with the block, before another one opens the same folder. What the
            // second finds can then come from the saved files alone.
            Player player(folder);
            GameWorld->unlockEverything(); // as if unlocked in earlier runs
            GameWorld->figuredOutMovementInLoadout = true;
            enter(player);
            for (auto& wishes : players) choose(player, kind + "-skin0", wishes.device);
            for (auto& wishes : players) {
                // Goes to prestige first so that the press on relichunt is a real change for the
                // second player too, who finds relichunt already chosen by the first.
                choose(player, "prestige", wishes.device);
                CHECK(Level->loadout->modeId == "prestige");
                choose(player, "relichunt", wishes.device);
                for (auto panel : {wishes.map, wishes.difficulty, wishes.kolv, wishes.gadget})
                    choose(player, panel, wishes.device);
                choose(player, std::string("own-") + wishes.colour, wishes.device);
            }
            check("in the hall", players[1]);
            enter(player);
            check("without a run", players[1]);
            // Both Tarrows have to be in the start area before one of them, here that of device 1,
            // sets off for both.
            for (auto& wishes : players) flyTo(player, "StartRunChoiceGroup", wishes.device);
            player.seconds(2);
            player.tap("ui_select", 1);
            player.seconds(1);
            REQUIRE(StageManager->isInLanding());
            enter(player);
            check("after a run", players[1]);
        }
        Player player(folder);
        enter(player);
        check("after a restart", players[1]);
    }
}
