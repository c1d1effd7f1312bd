#include "content/gamemode/relichunt/RunFinishedPopup.h"
#include "engine/core/Text.h"
#include "engine/render/View.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "stages/level/Level.h"
#include "stages/level/LevelStage.h"
#include "stages/manager/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(RunFinishedPopup, c) {}

void RunFinishedPopup::onBuilt() {
    mineViewButton = descendant<Button>("MineViewButton");
    mainMenuButton = descendant<Button>("MainMenuButton");
    anotherRunButton = descendant<Button>("AnotherRunButton");
    clientDisconnectButton = descendant<Button>("ClientDisconnectButton");
    mineViewButton->pressed.connect(this, &RunFinishedPopup::viewMine);
    mineViewButton->received.connect(this, [this](InputEvent& event) { _previousInput = event; });
    mainMenuButton->pressed.connect(this, &RunFinishedPopup::toMenu);
    anotherRunButton->pressed.connect(this, &RunFinishedPopup::anotherRun);
    clientDisconnectButton->pressed.connect(this, &RunFinishedPopup::disconnect);
}
void RunFinishedPopup::onLeave() { InputSystem->singleFocus = false; }

void RunFinishedPopup::init(bool isHost) {
    is_server = isHost;
    descendant<Label>("TitleLabel")->setText(GameWorld->won ? "level.gameover.win.title" : "level.gameover.lose.title");
    mineViewButton->setVisible(bool(Data->ofOr("postrun.showmine", false)));
    mainMenuButton->setVisible(isHost);
    anotherRunButton->setVisible(isHost);
    clientDisconnectButton->setVisible(!isHost);
    showStats();
    Style->init(this);
}

void RunFinishedPopup::showStats() {
    auto total = [](const std::string& key) { return std::to_string(int64_t(Data->ofOr("team1." + key, 0).real())); };
    int time = int(GameWorld->runTime);
    const std::pair<const char*, std::string> lines[] = {{"Time", formatted("%d:%02d", time / 60, time % 60)},
                                                         {"Waves", total("monsters.cycle")},
                                                         {"Iron", total("inventory.totaliron")},
                                                         {"Water", total("inventory.totalwater")},
                                                         {"Sand", total("inventory.totalsand")}};
    for (auto& [name, value] : lines) descendant<Label>(name)->setText(value);
}

// From below into the middle; a press meant for the run chooses nothing.
void RunFinishedPopup::moveIn() {
    if (std::exchange(isIn, true)) return;
    InputSystem->singleFocus = true;
    GameWorld->setShowMouse(Options->useMouseMenus);
    Vec2 goal = position();
    setPosition(goal + Vec2(0, View::of(this).logicalSize().y));
    tween().to(this, "position", goal, 1.2).ease(Easing::Cubic, Way::Out);
    after(2.5, [this] { updateFocus(); });
}
void RunFinishedPopup::updateFocus() { InputSystem->grabFocus(is_server ? anotherRunButton : clientDisconnectButton); }

void RunFinishedPopup::continuePressed() {
    Audio->stopMusic();
    Audio->sound("gui_select");
    for (Button* button : {mineViewButton, mainMenuButton, anotherRunButton, clientDisconnectButton}) button->setDisabled(true);
    SaveGame->saveRollingMetaState();
}
void RunFinishedPopup::toMenu() {
    if (!isIn) return;
    continuePressed();
    if (Network->is_offline_mode()) StageManager->startStage("stages/title/title");
    else Network->close_session();
}
void RunFinishedPopup::viewMine() {
    auto stage = as<LevelStage>(Level->stage);
    if (!isIn || !stage) return;
    InputSystem->singleFocus = false;
    stage->startMineView(_previousInput ? &*_previousInput : nullptr);
}
void RunFinishedPopup::focusMineViewButton() {
    InputSystem->singleFocus = true;
    InputSystem->grabFocus(mineViewButton);
}
void RunFinishedPopup::anotherRun() {
    if (!isIn) return;
    continuePressed();
    Network->return_party_to_loadout();
}
void RunFinishedPopup::disconnect() {
    continuePressed();
    Network->close_session();
}
