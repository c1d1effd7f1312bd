/*
 * Shows how the run ended and leads on to the mine view, the menu, another run or out of the
 * session. onBuilt connects the buttons, init fills the panel for the outcome and for host or
 * client, and moveIn slides it in and later sets the focus. Until moveIn has begun, isIn holds
 * back the mine view, the menu and the next run.
 */
#include "content/gamemode/relichunt/RunFinishedPopup.h"
#include "content/gamemode/relichunt/GadgetOption.h"
#include "content/gamemode/relichunt/KeepGadgetPanel.h"
#include "engine/render/View.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/recorder/Recorder.h"
#include "systems/style/Style.h"

REGISTER(RunFinishedPopup, c) {}

void RunFinishedPopup::onBuilt() {
    runStats = descendant<RunStats>("RunStats");
    keepGadgetPanel = descendant<KeepGadgetPanel>("KeepGadgetPanel");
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
// moveIn and focusMineViewButton switch this on in the shared InputSystem, where it would outlast
// the panel.
void RunFinishedPopup::onLeave() { InputSystem->singleFocus = false; }

// The statistics write the texts that clients get, so they come first.
void RunFinishedPopup::init(bool isHost) {
    // Stored because on_stats_set and updateFocus need the role after init has returned.
    is_server = isHost;
    bool won = GameWorld->won;
    descendant<Label>("TitleLabel")->setText(won ? "level.gameover.win.title" : "level.gameover.lose.title");
    descendant<Label>("SubtitleLabel")->setText(won ? "level.gameover.win.text" : "level.gameover.lose.text");
    descendant<Control>("Won")->setVisible(won);
    descendant<Control>("Lost")->setVisible(!won);
    mainMenuButton->setVisible(isHost);
    anotherRunButton->setVisible(isHost);
    clientDisconnectButton->setVisible(!isHost);
    if (!won && Network->multiplayer_mode == OFFLINE_SINGLEPLAYER && GameWorld->buildType != Const::EXHIBITION)
        keepGadgetPanel->init(isHost); // the statistics name what was kept
    runStats->init(this, "team1", isHost);
    // The host sends its data, while a client builds its statistics from what it has and again in
    // on_stats_set when stats_set fires.
    if (isHost) {
        Network->rpc_if_state(
            remote(Recorder.get(), &RecorderService::remote_set_recorder_data, Recorder->to_bytes()),
            LEVEL_STAGE_SYNC);
        Network->rpc_if_state(
            remote(Network.get(), &NetworkService::remote_set_run_stats, GameWorld->run_stats_to_bytes()),
            LEVEL_STAGE_SYNC);
    } else
        Network->stats_set.connect(this, &RunFinishedPopup::on_stats_set);
    // Hidden unless the property is set to show it.
    mineViewButton->setVisible(bool(Data->ofOr("postrun.showmine", false)));
    Style->init(this);
}
void RunFinishedPopup::on_stats_set() {
    runStats->init(this, "team1", is_server);
    Style->init(runStats);
}

// From below into the middle; a press meant for the run chooses nothing.
void RunFinishedPopup::moveIn() {
    // A second call would take a position in mid-slide for the goal and push the panel down again.
    if (std::exchange(isIn, true)) return;
    InputSystem->singleFocus = true;
    GameWorld->setShowMouse(Options->useMouseMenus);
    // The position at the time of the call is the goal, so the layout must be settled before
    // moveIn.
    Vec2 goal = position();
    setPosition(goal + Vec2(0, View::of(this).logicalSize().y));
    tween().to(this, "position", goal, 1.2).ease(Easing::Cubic, Way::Out);
    // The slide ends after 1.2 seconds, so the panel rests for another 1.3 before an option or
    // button gets the focus.
    after(2.5, [this] { updateFocus(); });
}
// A gadget to keep comes first; otherwise the host gets the next run and a client the disconnect
// button, since init hides the other one from each.
void RunFinishedPopup::updateFocus() {
    Control* first = keepGadgetPanel->getFirstOption();
    InputSystem->grabFocus(first ? first : is_server ? anotherRunButton : clientDisconnectButton);
}

// Common first step of all ways out. Disabling the four buttons keeps a second press from starting
// another change of stage while the first is under way.
void RunFinishedPopup::continuePressed() {
    Audio->stopMusic();
    Audio->sound("gui_select");
    for (Button* button : {mineViewButton, mainMenuButton, anotherRunButton, clientDisconnectButton})
        button->setDisabled(true);
    SaveGame->saveRollingMetaState();
}
void RunFinishedPopup::toMenu() {
    if (!isIn) return;
    continuePressed();
    // Asked first, so an exhibition build returns to the loadout even when it is offline.
    if (GameWorld->buildType == Const::EXHIBITION)
        StageManager->startStage("stages/loadout/multiplayerloadout");
    else if (Network->is_offline_mode())
        StageManager->startStage("stages/title/title");
    else
        Network->close_session();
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

// ---- into the mine and back ----

void RunFinishedPopup::viewMine() {
    // Single focus is released for the mine view, and focusMineViewButton takes it back. The stage
    // gets the last event that the button received, or nullptr if there was none.
    if (!isIn || !Level->stage) return;
    InputSystem->singleFocus = false;
    Level->stage->startMineView(_previousInput ? &*_previousInput : nullptr);
}
void RunFinishedPopup::focusMineViewButton() {
    InputSystem->singleFocus = true;
    InputSystem->grabFocus(mineViewButton);
}
