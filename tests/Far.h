// A host and its guests in one process, connected only by a lobby server, as players in different places are.
//   Far far(3, {.delay = 0.05});             // 0.05 seconds from each player to the server
//   far.join(1, far.host());                 // player 0 opens a game, player 1 joins it
//   far.tap(1, {"ui_down", "ui_accept"});
#pragma once
#include "engine/net/LobbyServer.h"
#include "engine/net/Road.h"
#include "engine/ui/Button.h"
#include "engine/ui/Popup.h"
#include "engine/ui/Surface.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "stages/deviceselection/DeviceSelectionStage.h"
#include "stages/title/TitleStage.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

struct Far {
    explicit Far(size_t players, Weather weather = {}) : road(std::make_shared<Road>(weather)) {
        openServer();
        while (games.size() < players) {
            games.push_back(std::make_unique<Game>(games.size() + 1));
            games.back()->enter();
            makeServices(*games.back());
            Options->onlineMultiplayerDecided = Options->allowOnlineMultiplayer = true;
            OnlineLobbies->door = [road = road] { return road->client(); };
        }
    }
    void openServer() {
        place.enter();
        server.emplace(road->host());
        REQUIRE(server->open() == NetFault::None);
    }
    Game& at(size_t i) { return games[i]->enter(), *games[i]; }
    void step() {
        for (auto& game : games) {
            if (!game) continue;
            game->frame(STEP);
            if (auto choosing = as<DeviceSelectionStage>(StageManager->currentStage.get()))
                choosing->takeFirstFree();
        }
        place.frame(STEP);
        place.enter();
        if (server) server->pass();
    }
    void seconds(double time) {
        for (int left = int(time / STEP + 0.5); left > 0; --left) step();
    }

    std::string host() { // returns the code to join with
        at(0);
        OnlineLobbies->hosted.connect(OnlineLobbies.get(),
                                      [] { StageManager->startStage("stages/loadout/multiplayerloadout"); });
        OnlineLobbies->host();
        seconds(2);
        at(0);
        REQUIRE(OnlineLobbies->joinCode.size() == 6);
        return OnlineLobbies->joinCode;
    }
    void join(size_t i, const std::string& code) { at(i), OnlineLobbies->joinFromCode(code); }

    // ---- players in the title ----
    void toTitle(size_t i) {
        at(i);
        StageManager->startStage("stages/title/title");
        seconds(3);
        at(i);
        REQUIRE(StageManager->isInTitle());
    }
    void tap(size_t i, std::initializer_list<const char*> actions, int device = 0) {
        for (auto action : actions) {
            at(i).tap(action, device);
            seconds(0.15); // players don't press keys faster than this
        }
        at(i);
    }
    std::string focus(size_t i) {
        at(i);
        Node* top = StageManager->currentStage;
        if (auto pad = top->descendant<Popup>("NumPadPanel"); pad && pad->isOpen()) top = pad;
        auto control = Surface::of(top).focused();
        return control ? control->name() : "nothing";
    }
    std::string message(size_t i) {
        at(i);
        auto title = as<TitleStage>(StageManager->currentStage);
        return title ? title->messageToShow : "no title";
    }

    Game place{99}; // runs the lobby server
    std::shared_ptr<Road> road;
    std::optional<LobbyServer> server;
    std::vector<std::unique_ptr<Game>> games; // empty for a machine that has died
};
