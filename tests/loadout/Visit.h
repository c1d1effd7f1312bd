// The hall before a run, with one player who already knows it.
//   Visit visit;
//   visit.choices()->...
#pragma once
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/Game.h"

// Starts a game that opens in the hall instead of a level. The constructor sets the known-movement
// flag and the network mode before enterHall(), so both are in place when the stage starts.
// enterHall() can be called again from another stage, and the static getters look things up
// afresh, so they follow along.
struct Visit : Game {
    explicit Visit(bool isKnown = true, MultiplayerMode mode = OFFLINE_SINGLEPLAYER) {
        makeServices(*this);
        GameWorld->init();
        GameWorld->figuredOutMovementInLoadout = isKnown;
        Network->setMultiplayerMode(mode);
        enterHall();
    }
    void enterHall() {
        StageManager->startStage("stages/loadout/multiplayerloadout");
        seconds(1.5);
        REQUIRE(StageManager->isInLoadout());
    }
    static MultiplayerLoadoutStage* hall() { return as<MultiplayerLoadoutStage>(StageManager->currentStage); }
    // Works only inside the hall, as hall() finds no such stage elsewhere.
    static LoadoutChoices* choices() { return hall()->choices; }
    static Tarrow* tarrow(std::string_view playerId = "player1") { return Tarrows->getTarrow(playerId); }
};
