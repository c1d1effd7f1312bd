// A player leaves the game while the introduction of the player's Tarrow slides in. The introduction must go
// as well, so that the others can play on.
#include "content/pause/PauseMenu.h"
#include "content/tutorials/VideoTutorial.h"
#include "engine/ui/Button.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "tests/level/Night.h"

TEST_CASE("a Tarrow's introduction closes if the player who should read it leaves") {
    Night night;
    GameWorld->tutorialStages.clear();
    night.spoil = [](LevelStartData& data) {
        auto& tarrows = data.loadout->tarrows;
        tarrows.push_back(std::make_shared<LoadoutTarrow>(*tarrows[0]));
        tarrows[0]->deviceId = 0;
        tarrows[1]->tarrowId = "tarrow4", tarrows[1]->deviceId = 1, tarrows[1]->playerId = "player2";
    };
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    Lobby->simpleAdd(0), Lobby->simpleAdd(1);
    LevelStage* stage = night.start();
    for (int patience = 600; patience > 0 && !stage->tarrowInputStarted; --patience) night.steps(1);
    night.steps(5); // the introduction of the second player's Tarrow slides in
    night.tap("escape", 1);
    night.seconds(1);
    PauseMenu* menu = nullptr;
    tree().each<PauseMenu>("pauseMenu", [&](auto& open) { menu = &open; });
    REQUIRE(menu);
    InputSystem->grabFocus(menu->descendant<Button>("ButtonDisconnect"));
    night.tap("ui_select", 1), night.seconds(0.5);
    night.tap("ui_select", 1), night.seconds(2);
    REQUIRE(Tarrows->getAll().size() == 1);
    // the remaining player turns all pages
    for (int page = 0; page < 4; ++page) night.tap("ui_accept", 0), night.seconds(0.5);
    night.seconds(2);
    int films = 0;
    tree().each<VideoTutorial>("pauseL", [&](auto&) { ++films; });
    CHECK(films == 0);
    CHECK_FALSE(GameWorld->paused);
    GameWorld->resetTutorials();
}
