// A saved run of several is to go on, and nobody has pressed anything yet.
#include "engine/scene/Tree.h"
#include "game/LevelStartData.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/title/Player.h"

TEST_CASE("the room in which devices take over their Tarrows is seen at once") {
    TemporaryFolder folder;
    {
        // The block ends the first player before the second one starts in the same folder, so what
        // is loaded below comes from the files and not from memory.
        Player player(folder);
        player.toTitle();
        Network->set_multiplayer_mode(OFFLINE_SPLITSCREEN);
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        for (int device : {0, 1}) {
            Lobby->simple_add(device);
            start->loadout->tarrows.push_back(Loadout::createDefaultTarrow());
            // Ids count from 1 and devices from 0: device 0 plays player1, device 1 plays player2.
            start->loadout->tarrows.back()->playerId = "player" + std::to_string(device + 1);
        }
        start->loadout->saveTarrowsToTemplates();
        StageManager->startStage("stages/landing/landing", start);
        player.seconds(3);
        REQUIRE(player.reachLevel());
        player.seconds(4);
        SaveGame->saveRollingSavegame(true);
    }
    Player player(folder);
    player.toTitle();
    SaveGame->loadRollingSavegame("multiplayer");
    player.seconds(3);
    // Loading has to stop at the device selection first; a camera in some other stage would prove
    // nothing about this room.
    REQUIRE(StageManager->isInDeviceSelection());
    CHECK_FALSE(tree().group("cameras").empty());
}
