#include "stages/title/TitleStage.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Program.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "stages/loadout/data/Loadout.h"
#include "stages/manager/StageManager.h"
#include "systems/Const.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(TitleStage, c) {}

void TitleStage::onBuilt() {
    newGameButton = descendant<Button>("NewGameButton");
    clouds = descendant<Node2D>("Clouds");
    notice = descendant<Node2D>("Message");
    newGameButton->pressed.connect(this, &TitleStage::newGame);
    descendant<Button>("QuitButton")->pressed.connect(this, &TitleStage::quit);
    descendant<Button>("MessageButton")->pressed.connect(this, &TitleStage::closeMessage);
}

void TitleStage::build(const StageData& data) {
    Network->set_multiplayer_mode(OFFLINE_SINGLEPLAYER);
    Lobby->reset_state();
    Tarrows->clear();
    Level->loadout->tarrows.clear();
    Style->setPalette("palette_1_1");
    Style->init(this);
    descendant<Label>("Version")->setText(GameWorld->getVersionPrint());

    if (data.value(0).text() == Const::SHOW_MESSAGE) {
        message = data.value(1).text();
        additionalMessage = data.value(2).text();
    }
    notice->setVisible(!message.empty());
    descendant<Label>("MessageText")->setText(message);
    descendant<Label>("MessageDetails")->setText(additionalMessage);
}

void TitleStage::beforeStart() {
    Audio->startIntro();
    GameWorld->setShowMouse(true);
    InputSystem->grabFocus(notice->isVisible() ? descendant<Button>("MessageButton") : newGameButton);
}

// The sky never stands still.
void TitleStage::frame(double dt) {
    if (auto sprite = as<Sprite>(clouds)) sprite->scroll += Vec2(3 * dt, 0);
}

void TitleStage::newGame() {
    Audio->sound("gui_title_newgame");
    StageManager->startStage("stages/loadout/multiplayerloadout");
}
void TitleStage::quit() { Program::current->quit(); }
void TitleStage::closeMessage() {
    notice->hide();
    InputSystem->grabFocus(newGameButton);
}
