// A run that one of two players has left is kept for the other one.
#include "engine/render/Window.h"
#include "game/LevelStartData.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/deviceselection/DeviceSelectionStage.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/title/Player.h"

// Plays a split-screen run for two, lets one player leave and closes the window, then continues
// the run from the same folder with a new Player. The folder is what joins the two parts. Each
// mode passes once the start area is enabled for the one who is left.
TEST_CASE("a run that one of two players has left can be continued by the other") {
    for (std::string mode : {"relichunt", "prestige"}) {
        CAPTURE(mode);
        TemporaryFolder folder;
        {
            Player player(folder);
            player.toTitle();
            input().connectPad(0, "pad");
            Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
            auto start = std::make_shared<LevelStartData>();
            start->loadout = Loadout::default_();
            start->loadout->modeId = mode;
            start->loadout->modeConfig = {{"variant", "prestige-countdown"}, {"mapsize", "regular-small"}};
            for (int device : {0, 1}) {
                Lobby->simpleAdd(device);
                start->loadout->tarrows.push_back(Loadout::createDefaultTarrow());
                // Device 0 becomes player1 and device 1 player2. The second part picks player1 by
                // this id.
                start->loadout->tarrows.back()->playerId = "player" + std::to_string(device + 1);
                start->loadout->tarrows.back()->deviceId = device;
            }
            start->loadout->saveTarrowsToTemplates();
            StageManager->startStage("stages/landing/landing", start);
            player.seconds(3);
            REQUIRE(player.reachLevel());
            player.seconds(4);
            Lobby->remove(1, 2); // "Leave" in the pause menu
            player.seconds(1);
            // Makes sure that the run still goes on with one Tarrow before the window closes, or a
            // run that had ended early would fail later and less clearly.
            REQUIRE(Tarrows->getAll().size() == 1);
            REQUIRE(StageManager->isInLevel());
            player.room<Window>().closeAsked();
        }
        Player player(folder);
        player.toTitle();
        // The run began in split screen, so it is loaded as a multiplayer run though one player is
        // left.
        SaveGame->loadRollingSavegame("multiplayer");
        player.seconds(3);
        auto room = as<DeviceSelectionStage>(StageManager->currentStage);
        REQUIRE(room);
        player.tapAll({"ui_accept"}, 0);
        player.seconds(1);
        REQUIRE(Tarrows->getAll().size() == 1);
        room->changeTarrow(Tarrows->local.first(), "player1");
        player.seconds(1);
        // Taking the place of player1 must be enough to set off, with player2 unclaimed.
        CHECK_FALSE(room->descendant<StartRunArea>("StartRunChoiceGroup")->disabled);
    }
}
