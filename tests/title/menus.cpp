// Every menu can be used by keys alone, by pad alone and by mouse alone.
#include "tests/title/Menus.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"
#include "tests/title/Player.h"

TEST_CASE("in all menus of the title each control can be reached, and a click does what its key does") {
    for (bool isOnline : {false, true}) {
        CAPTURE(isOnline);
        TemporaryFolder folder;
        Player player(folder);
        input().connectPad(0, "");
        Menus menus(player, [&] {
            GameWorld->lastViewedOptionsCategory = "";
            Options->allowOnlineMultiplayer = isOnline;
            for (int i = 0; i < 4 && StageManager->isInTitle(); ++i)
                player.tap("ui_cancel"), player.seconds(0.4);
            if (!StageManager->isInTitle() || tree().first<PopupInput>("popupInputs")) player.toTitle();
        });
        menus.leaveOut = {"WorkshopButton"};
        menus.walk();
        CHECK(menus.count > 10);
    }
}

TEST_CASE("in all menus of a run each control can be reached, and a click does what its key does") {
    auto win = [](Night& night) {
        GameWorld->removeAvailableUpgradeLimit("team1.hostile");
        Data->apply("team1.inventory.relic", 1);
        night.seconds(10);
    };
    struct {
        const char* name;
        std::function<void(Night&)> show;
        int least; // menus that must be found
    } ways[] = {
        {"pause", [](Night& night) { night.tap("escape"); }, 2},
        {"upgrades", [](Night&) { as<LevelStage>(Level->stage)->startUpgradesInput(Tarrows->first()); }, 1},
        {"offer", [](Night&) { as<LevelStage>(Level->stage)->queueChoice("powercore", "team1", "player1"); },
         1},
        {"loss",
         [](Night& night) {
             Data->apply("team1.kolv.health", 0);
             night.seconds(12);
         },
         2},
        {"win", win, 2}};
    for (auto& [name, show, least] : ways) {
        CAPTURE(std::string(name));
        Night night;
        input().connectPad(0, "");
        REQUIRE(night.start());
        night.seconds(3);
        bool isShown = false;
        Menus menus(night, [&] {
            auto isDeep = [] { return tree().first<PopupInput>("popupInputs") || !Menus::isOpen(); };
            for (int i = 0; isShown && i < 4 && isDeep(); ++i) night.tap("ui_cancel"), night.seconds(0.8);
            if (Menus::isOpen()) return;
            show(night);
            night.seconds(3);
            isShown = true;
        });
        // The options are those of the title, and the others end the stage.
        menus.leaveOut = {"ButtonOptions", "AnotherRunButton", "MainMenuButton", "ProceedButton"};
        menus.walk();
        CHECK_MESSAGE(menus.count >= least, menus.count);
    }
}
