// Choosing who plays which Tarrow of a run that continues.
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/network/Lobby.h"
#include "tests/Trip.h"

namespace {
// Gives the room where Tarrows are chosen, or null while another stage is current. Like
// StageManager, Tarrows and Level it belongs to the machine picked last with party[n], so the
// tests pick a machine before they touch any of these. Requests made on one machine need some
// seconds to reach the others, which is why the sets of players are compared after a wait.
DeviceSelectionStage* room() { return as<DeviceSelectionStage>(StageManager->currentStage); }

// A saved run of three players. The host and two guests have joined, each with one device.
struct Return : Session {
    // Filled on the host alone. Comparing the whole list also proves that there was exactly one
    // answer.
    std::vector<bool> answers; // how each choice of Tarrows has ended; true: cancelled
    Return() : Session(0) {
        (*this)[0];
        auto loadout = Loadout::default_();
        loadout->tarrowTemplates.clear();
        // These three ids are what the joined players can choose from. The players themselves come
        // in under other ids until they have chosen.
        for (auto player : {"player1", "player2", "player3"}) {
            loadout->tarrowTemplates.push_back(Loadout::createDefaultTarrow());
            loadout->tarrowTemplates.back()->playerId = loadout->tarrowTemplates.back()->playerName = player;
        }
        Lobby->resetState();
        Level->loadout = loadout;
        // Connected before the stage starts, so that no answer can be missed.
        SaveGame->continueLoadingSave.connect(SaveGame.get(),
                                              [this](bool isCancelled) { answers.push_back(isCancelled); });
        StageManager->startStage("stages/deviceselection/deviceselection");
        seconds(1);
        join(), join();
        seconds(2);
        (*this)[0].tap("ui_accept");
        seconds(1);
    }
    // The ids of all Tarrows as one machine sees them, with "*" after those that are still
    // dummies. Equal entries merge in a set: if two players both had "player2", the set would have
    // two entries instead of three.
    std::set<std::string> players(size_t machine) {
        (*this)[machine];
        std::set<std::string> all;
        for (Tarrow* tarrow : Tarrows->getAll())
            all.insert(tarrow->playerId + (tarrow->isMovementDummy ? "*" : ""));
        return all;
    }
    // Chooses for the first Tarrow on that machine, which the tests take to be its own player's.
    void choose(size_t machine, const std::string& player) {
        (*this)[machine];
        room()->changeTarrow(Tarrows->first(), player);
    }
};
} // namespace

TEST_CASE("when two players want the same Tarrow, one gets it, and can give it back") {
    Return party;
    using Players = std::set<std::string>;
    for (size_t machine : {0, 1, 2})
        CHECK(party.players(machine) == Players{"player101*", "player102*", "player103*"});
    // Both ask before any time passes, so neither machine can know of the other's wish.
    party.choose(1, "player2");
    party.choose(2, "player2");
    party.seconds(1);
    auto after = party.players(0);
    CHECK(after.contains("player2"));
    // Three entries mean that the loser still has an id of their own and isn't a second "player2".
    CHECK(after.size() == 3);
    CHECK(party.players(1) == after);
    CHECK(party.players(2) == after);

    party[1];
    // Either guest may win, so the test asks machine 1: if its Tarrow isn't "player2", machine 2
    // has it.
    size_t winner = Tarrows->first()->playerId == "player2" ? 1 : 2;
    party[winner];
    room()->onCancelTarrowSelect(Tarrows->first());
    party.seconds(1);
    CHECK_FALSE(party.players(0).contains("player2"));
    // Three different wishes at once must all be granted, which includes the "player2" just given
    // back.
    party.choose(0, "player1"), party.choose(1, "player2"), party.choose(2, "player3");
    party.seconds(1);
    for (size_t machine : {0, 1, 2})
        CHECK(party.players(machine) == Players{"player1", "player2", "player3"});
    party[0];
    room()->startRun();
    CHECK(party.answers == std::vector{false});
}

TEST_CASE("a host who leaves the room where Tarrows are chosen cancels the loading of the save") {
    Return party;
    party[0];
    StageManager->startStage("stages/title/title");
    party.seconds(1);
    CHECK(party.answers == std::vector{true});
}

TEST_CASE("a late guest chooses a Tarrow in a separate room, and can't dig in the real mine from there") {
    Trip party(1);
    party.setOff();
    // Keeps the guest in the room instead of letting the party choose for them. It is set back at
    // the end, so that reach() can bring everyone into the level.
    party.takesAnyTarrow = false;
    size_t late = party.join();
    party.seconds(3);
    party[0];
    // The host's count of refused messages before the guest acts. If it is the same afterwards,
    // the guest's digging has sent nothing that the host had to turn away.
    uint64_t refused = net().refused;
    Dict mine = Level->map->getMapData();
    party[late];
    REQUIRE(room());
    REQUIRE(Tarrows->getAll().size() == 1);
    CHECK(Tarrows->first()->isMovementDummy);
    room()->changeTarrow(Tarrows->first(), "player3");
    party.seconds(1);
    party[late];
    CHECK(Tarrows->first()->playerId == "player3");
    CHECK_FALSE(Tarrows->first()->isMovementDummy);
    // Six seconds to the left are meant to bring the guest up against something to dig. The map
    // compared afterwards is the host's.
    party[late].press("ui_left");
    party.seconds(6);
    party[late].release("ui_left");
    party[0];
    CHECK(net().refused == refused);
    CHECK(Level->map->getMapData() == mine);
    party.takesAnyTarrow = true;
    CHECK(party.reach(LEVEL_STAGE_SYNC));
}

TEST_CASE("while Tarrows are chosen, one view shows all players of a machine") {
    Game game;
    makeServices(game);
    GameWorld->init();
    Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
    Level->loadout = Loadout::default_();
    Level->loadout->tarrowTemplates.clear();
    for (auto player : {"player1", "player2", "player3"}) {
        Level->loadout->tarrowTemplates.push_back(Loadout::createDefaultTarrow());
        Level->loadout->tarrowTemplates.back()->playerId = player;
    }
    StageManager->startStage("stages/deviceselection/deviceselection");
    game.seconds(1);
    // Two devices for three saved players, so one of the templates stays without a player.
    for (int device : {0, 1}) room()->addNewDevice(device);
    game.seconds(1);
    auto& players = Tarrows->getAll();
    REQUIRE(players.size() == 2);
    // From both on one spot to 440 apart, which puts them at x = -220 and x = 220.
    for (double apart : {0.0, 200.0, 440.0}) {
        CAPTURE(apart);
        players[0]->teleport({-apart / 2, 180});
        players[1]->teleport({apart / 2, 180});
        // The view has just three steps to adapt to the new distance.
        game.steps(3);
        // Asks with the first player's id, but the view found must hold the second player as well.
        CameraBase* camera = room()->viewports->getPlayerCam(players[0]->playerId);
        REQUIRE(camera);
        Vec2 half = camera->view().logicalSize() / camera->zoom() / 2;
        Rect seen(camera->position() - half, half * 2);
        for (Tarrow* tarrow : players) CHECK(seen.contains(tarrow->position()));
    }
}
