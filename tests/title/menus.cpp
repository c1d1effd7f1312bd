// Every menu can be used by keys alone, by pad alone and by mouse alone.
#include "tests/title/Menus.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "stages/loadout/LoadoutChoice.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"
#include "tests/loadout/Visit.h"
#include "tests/title/Player.h"

// Walks through the menus of the title, the hall and a run with the same tool. Each test gives
// Menus a function that brings the starting menu back from wherever the last step has led, names
// the controls to leave out, and calls walk. The starting function therefore has to cope with open
// popups, changed options and closed menus. Where count is compared afterwards, it guards against
// a walk that found too little to try.
TEST_CASE("in all menus of the title each control can be reached, and a click does what its key does") {
    for (bool isOnline : {false, true}) {
        CAPTURE(isOnline);
        TemporaryFolder folder;
        Player player(folder);
        input().connectPad(0, "");
        if (isOnline) GameWorld->unlockEverything(); // brings the leaderboard
        Menus menus(player, [&] {
            // Forgets the last category, so that the options open in the same way each time.
            GameWorld->lastViewedOptionsCategory = "";
            // Set again on each return, because the walk also uses the control that changes it.
            Options->allowOnlineMultiplayer = isOnline;
            for (int i = 0; i < 4 && StageManager->isInTitle(); ++i)
                player.tap("ui_cancel"), player.seconds(0.4);
            // If four cancels didn't lead back, or a popup is still open, the title is started
            // anew.
            if (!StageManager->isInTitle() || tree().first<PopupInput>("popupInputs")) player.toTitle();
        });
        menus.leaveOut = {"WorkshopButton", "StartButton"}; // another test may use the port of a host
        menus.walk();
        // A walk that stops early would otherwise pass without having tried much.
        CHECK(menus.count > 10);
    }
}

TEST_CASE("in all popups of the hall each control can be reached, and a click does what its key does") {
    // Makes a function that chooses the mode first and half a second later uses the panel, which
    // has to be there by then.
    auto use = [](const char* mode, const char* panel) {
        return [=](Visit& visit) {
            visit.choices()->gameModeSelected(mode);
            visit.seconds(0.5);
            visit.hall()->descendant<LoadoutChoice>(panel)->useHit(visit.tarrow());
        };
    };
    struct {
        const char* name;
        std::function<void(Visit&)> show;
    } ways[] = {{"pause", [](Visit& visit) { visit.tap("escape"); }},
                {"orders", use("prestige", "orders")},
                {"free gadget", use("assignments", "freegadget0")},
                {"rewards", [](Visit& visit) {
                     // Set before the hall is entered, which is when the rewards are offered. That
                     // is why this way enters the hall by itself, and the loop below leaves it out
                     // of its own preparation.
                     SaveGame->openChoices = {Ids{"tarrow2", "kolv2", "prestige"}};
                     visit.enterHall();
                 }}};
    for (auto& [name, show] : ways) {
        CAPTURE(std::string(name));
        Visit visit;
        input().connectPad(0, "");
        if (name != std::string_view("rewards")) GameWorld->unlockEverything(), visit.enterHall();
        // Closes what the last step left open before it shows the popup again. The test ends if
        // nothing opened, as there would be nothing to walk through.
        Menus menus(visit, [&] {
            for (int i = 0; i < 4 && tree().first<PopupInput>("popupInputs"); ++i)
                visit.tap("ui_cancel"), visit.seconds(0.8);
            show(visit);
            visit.seconds(1);
            REQUIRE(Menus::isOpen());
        });
        menus.leaveOut = {"ButtonOptions", "ButtonBackToTitle", "ButtonQuitGame", "ProceedButton"};
        menus.walk();
    }
}

TEST_CASE("in all menus of a run each control can be reached, and a click does what its key does") {
    // The value is copied into the returned function, so it outlives this call. The 12 s give the
    // end of the run time to appear.
    auto set = [](const char* property, const Value& value) {
        return [=](Night& night) {
            Data->apply(property, value);
            night.seconds(12);
        };
    };
    auto win = [](Night& night) {
        GameWorld->removeAvailableUpgradeLimit("team1.hostile");
        Data->apply("team1.inventory.relic", 1);
        night.seconds(10);
    };
    struct {
        const char* name;
        std::function<void(Night&)> show;
        int least; // menus that must be found
        // Rows that name no mode play this one, with an empty configuration.
        const char* mode = "relichunt";
        Dict config = {};
    } ways[] = {
        {"pause", [](Night& night) { night.tap("escape"); }, 2},
        {"upgrades", [](Night&) { as<LevelStage>(Level->stage)->startUpgradesInput(Tarrows->first()); }, 1},
        {"offer", [](Night&) { as<LevelStage>(Level->stage)->queueChoice("powercore", "team1", "player1"); },
         1},
        {"loss", set("team1.kolv.health", 0), 2},
        {"win", win, 2},
        {"score", set("team1.kolv.health", 0), 2, "prestige", {{"variant", "prestige-countdown"}}},
        {"failed assignment", set("game.ending", "failed"), 2, "assignments", {{"assignment", "showdown"}}},
        {"victory", set("team1.kolv.health", 0), 2, "versus", {{"versus-wincondition", "deathmatch"}}}};
    for (auto& [name, show, least, mode, config] : ways) {
        CAPTURE(std::string(name));
        Night night;
        input().connectPad(0, "");
        Lobby->simpleAdd(ANY_DEVICE);
        // A versus run needs two teams; the other modes get one.
        int teams = mode == std::string_view("versus") ? 2 : 1;
        StageManager->startStage("stages/level/level", runInSmallMine(teams, teams, [&](Loadout& loadout) {
                                     loadout.modeId = mode;
                                     loadout.modeConfig = config;
                                 }));
        night.seconds(5);
        // Stays false until the first menu has been shown, so the first call presses no cancel in
        // a run that has nothing to close yet.
        bool isShown = false;
        Menus menus(night, [&] {
            // Cancel is pressed only while a popup lies on top or no menu is open at all. Once a
            // menu without a popup is left, it is the starting one.
            auto isDeep = [] { return tree().first<PopupInput>("popupInputs") || !Menus::isOpen(); };
            for (int i = 0; isShown && i < 4 && isDeep(); ++i) night.tap("ui_cancel"), night.seconds(0.8);
            // The screens at the end of a run stay open, so show isn't repeated for them. A pause
            // menu that was closed is opened again below.
            if (Menus::isOpen()) return;
            show(night);
            night.seconds(3);
            isShown = true;
        });
        // The options are those of the title, and the others end the stage.
        menus.leaveOut = {"ButtonOptions", "AnotherRunButton", "MainMenuButton", "ProceedButton",
                          "RestartRunButton"};
        menus.walk();
        // Each row states its own minimum: "loss" must lead to at least two menus, "offer" to one.
        CHECK_MESSAGE(menus.count >= least, menus.count);
    }
}
