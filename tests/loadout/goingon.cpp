// A saved run of several players continues once each device has taken over a Tarrow.
#include "engine/input/Input.h"
#include "engine/scene/Tree.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/Session.h"
#include "tests/title/Player.h"

namespace {
// The constructor selects game 0 again after time has passed, because the globals such as Level
// and Lobby belong to the selected game.
struct Return : Session { // a saved run of two players; both devices of the host have joined
    Return() : Session(0) {
        (*this)[0];
        auto loadout = Loadout::default_();
        // The templates stand for the Tarrows of the saved run. The second one needs an id of its
        // own, as the default Tarrow is made the same way for both.
        loadout->tarrowTemplates = {Loadout::createDefaultTarrow(), Loadout::createDefaultTarrow()};
        loadout->tarrowTemplates[1]->playerId = "player2";
        Lobby->resetState();
        Level->loadout = loadout;
        StageManager->startStage("stages/deviceselection/deviceselection");
        seconds(1);
        (*this)[0];
        input().connectPad(0, "pad");
        // Device 0 is the keyboard and device 1 the pad with number 0. The pause lets the first
        // device take its Tarrow before the second one presses.
        for (int device : {0, 1}) (*this)[0].tap("ui_accept", device), seconds(0.5);
    }
};
} // namespace

TEST_CASE("each device moves only its own marker") {
    Return party;
    party[0];
    std::vector<Vec2> before;
    for (Tarrow* tarrow : Tarrows->getAll()) before.push_back(tarrow->position());
    party[0].press("ui_left", 0);
    party.seconds(0.3);
    party[0].release("ui_left", 0);
    party.seconds(1);
    party[0];
    auto& markers = Tarrows->getAll();
    // The positions are compared by index, so no marker may have come or gone in the meantime.
    REQUIRE(markers.size() == before.size());
    // Compares two truths, so it fails both when the keyboard's marker stands still and when
    // another one moves. An id below zero counts as the keyboard too.
    for (size_t i = 0; i < markers.size(); ++i)
        CHECK((markers[i]->position().distanceTo(before[i]) > 10) == (markers[i]->deviceId <= 0));
}

TEST_CASE("a guest can still join while devices take over the Tarrows of a saved run") {
    Return party;
    size_t guest = party.join();
    // Joining takes a while. After it, the guest has to be in the same room as the host.
    party.seconds(5);
    party[guest];
    CHECK(StageManager->isInDeviceSelection());
}

TEST_CASE("the room in which devices take over their Tarrows has a camera from the start") {
    TemporaryFolder folder;
    {
        // The block ends the first player before the second one opens the same folder, so the
        // saved run is all that connects them.
        Player player(folder);
        player.toTitle();
        Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        for (int device : {0, 1}) {
            Lobby->simpleAdd(device);
            start->loadout->tarrows.push_back(Loadout::createDefaultTarrow());
            // Matches ids to devices: device 0 is player1 and device 1 is player2.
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
    REQUIRE(StageManager->isInDeviceSelection());
    CHECK_FALSE(tree().group("cameras").empty());
}
