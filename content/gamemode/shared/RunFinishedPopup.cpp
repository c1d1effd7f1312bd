/*
 * Runs the panel at the end of a run, from its first filling to the button that leaves it. `init`
 * decides which buttons this player gets and has the host send its statistics, which a client
 * fills in again when they arrive. `moveIn` then slides the panel in and sets `isIn`; until then
 * the handlers of the buttons ignore presses. Leaving goes through `continuePressed`, which
 * disables the ways out before the stage changes or the session closes. The choice of an unlock
 * and the view of the mine are detours that come back to this panel, so both have to hand the
 * focus over and back.
 */
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "content/gamemode/stats/RunStats.h"
#include "content/gamemode/unlockables/UnlockablesPopup.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/recorder/Recorder.h"
#include "systems/style/Style.h"

REGISTER(RunFinishedPopup, c) {}

void RunFinishedPopup::onBuilt() {
    mineViewButton = descendant<Button>("MineViewButton");
    mainMenuButton = descendant<Button>("MainMenuButton");
    anotherRunButton = descendant<Button>("AnotherRunButton");
    clientDisconnectButton = descendant<Button>("ClientDisconnectButton");
    unlockElementButton = descendant<Button>("UnlockElementButton");
    unlockElementButton->pressed.connect(this, &RunFinishedPopup::chooseUnlock);
    leaveBy(mainMenuButton, [this] { toMenu(); });
    leaveBy(anotherRunButton, [this] { anotherRun(); });
    // Not connected through `leaveBy`, as its first press must only ask and may not disable the
    // other buttons.
    clientDisconnectButton->pressed.connect(this, &RunFinishedPopup::disconnect);
    // Moving to another button takes the question back, so a later press asks anew.
    clientDisconnectButton->lostFocus.connect(this, [this] { askToLeave(false); });
    for (auto button : {clientDisconnectButton, mineViewButton}) waysOut.push_back(button);
    mineViewButton->pressed.connect(this, &RunFinishedPopup::viewMine);
    mineViewButton->received.connect(this, [this](InputEvent& event) { previousInput = event; });
}
// The setting belongs to the input system and outlives this panel, so it has to be reset here.
void RunFinishedPopup::onLeave() { InputSystem->singleFocus = false; }

void RunFinishedPopup::write(std::string_view label, const std::string& text) {
    descendant<Label>(label)->setText(text);
}

// A box without children counts as empty, as `any_of` is false for an empty range.
static bool hasSomethingToShow(const Node& box) {
    return std::ranges::any_of(box.children(), [](auto& node) { return node->as2D()->isVisible(); });
}
// Fills the panel. The host fills in the statistics before it sends them, as this writes the texts that
// clients show.
void RunFinishedPopup::init(bool isHost) {
    // Has to be set before `onStatsSet` below, which passes it on to the statistics.
    isServer = isHost;
    // While there is something to choose, the unlock button replaces both buttons that lead on, so
    // the host can't skip the choice by starting another run.
    bool mayChoose = isHost && bringsRewards && GameWorld->won && !GameWorld->unlockableElements.empty() &&
                     !isAtExhibition();
    // Freed at once, before the boxes are checked below, so that it can't count as something to
    // show.
    if (!bringsRewards) descendant("SpecialUnlocks")->freeNow();
    unlockElementButton->setVisible(mayChoose);
    mainMenuButton->setVisible(isHost && !mayChoose);
    anotherRunButton->setVisible(isHost && !mayChoose);
    clientDisconnectButton->setVisible(!isHost);
    descendant<Control>("NextRunLabel")->setVisible(!isHost);
    for (auto name : {"Top", "Middle"}) // an empty box would leave a gap
        descendant<Control>(name)->setVisible(hasSomethingToShow(*descendant(name)));
    onStatsSet();
    if (isHost) {
        Network->rpcIfState(
            remote(Recorder.get(), &RecorderService::remoteSetRecorderData, Recorder->toBytes()),
            LEVEL_STAGE_SYNC);
        Network->rpcIfState(
            remote(Network.get(), &NetworkService::remoteSetRunStats, GameWorld->runStatsToBytes()),
            LEVEL_STAGE_SYNC);
    } else
        Network->statsSet.connect(this, [this] {
            // The first filling used whatever this client had at that time, so the panel is filled
            // again with the host's numbers.
            onStatsSet();
            Style->init(this);
        });
    mineViewButton->setVisible(bool(Data->ofOr("postrun.showmine", false)));
    Style->init(this);
}
void RunFinishedPopup::onStatsSet() { descendant<RunStats>("RunStats")->init(this, "team1", isServer); }

bool RunFinishedPopup::isAtExhibition() const { return GameWorld->buildType == Const::EXHIBITION; }

// Slides the panel in from below. It moves relative to the place that the layout gives it, as a leaderboard
// may enlarge the panel meanwhile.
void RunFinishedPopup::moveIn() {
    if (std::exchange(isIn, true)) return;
    InputSystem->singleFocus = true;
    GameWorld->setShowMouse(Options->useMouseMenus);
    // Moves the panel by the change in depth since the last call. With a height of 1080, the first
    // call moves it down by 1080, and a next value of 1000 moves it up by 80. At 0 all steps
    // cancel out, and the panel is where the layout wants it.
    auto sink = [this, depth = 0.0](double next) mutable {
        setPosition(position() + Vec2(0, next - std::exchange(depth, next)));
    };
    double height = View::of(this).logicalSize().y;
    // Has to run before `sink` goes to the tween, which needs the depth reached here. With a depth
    // of 0, its first step would push the panel down a second time.
    sink(height);
    tween().feed(height, 0, 1.2, sink).ease(Easing::Cubic, Way::Out);
    after(focusDelay, [this] { updateFocus(); });
}
void RunFinishedPopup::updateFocus() { InputSystem->grabFocus(firstChoice()); }
Control* RunFinishedPopup::firstChoice() {
    if (unlockElementButton->isVisible()) return unlockElementButton;
    // The main menu is the fallback for a host whose panel doesn't show the button for another
    // run.
    return !isServer                       ? clientDisconnectButton
           : anotherRunButton->isVisible() ? anotherRunButton
                                           : mainMenuButton;
}

// ---- buttons that leave the popup ----

void RunFinishedPopup::leaveBy(Button* button, std::function<void()> way) {
    waysOut.push_back(button);
    // Captures `way` by value, as the handler runs long after `leaveBy` has returned.
    button->pressed.connect(this, [this, way] {
        if (!isIn) return;
        continuePressed();
        way();
    });
}
void RunFinishedPopup::continuePressed() {
    Audio->stopMusic();
    Audio->sound("gui_select");
    // Includes the button just pressed and the view of the mine, so that nothing else can be
    // started while the stage changes.
    for (Button* button : waysOut) button->setDisabled(true);
    SaveGame->saveRollingMetaState();
}
void RunFinishedPopup::toMenu() {
    if (isAtExhibition())
        StageManager->startStage("stages/loadout/multiplayerloadout");
    else if (Network->isOfflineMode())
        StageManager->startStage("stages/title/title");
    else
        Network->closeSession();
}
void RunFinishedPopup::anotherRun() { Network->returnPartyToLoadout(); }
void RunFinishedPopup::askToLeave(bool asks) {
    asksToLeave = asks;
    // Restarts the reading time with each question. `disconnect` ignores a second press until it
    // is over, so a quick double press asks but doesn't leave.
    reading.begin();
    clientDisconnectButton->setText(asks ? "level.gameover.reallyleave" : "level.gameover.leave");
}
void RunFinishedPopup::disconnect() {
    if (!isIn) return;
    if (!asksToLeave) {
        Audio->sound("gui_quit_ask");
        return askToLeave(true);
    }
    if (!reading.isOver()) return;
    continuePressed();
    Network->closeSession();
}

// Opens the choice in place of this panel. If it is closed without a choice, this panel returns.
void RunFinishedPopup::chooseUnlock() {
    if (!isIn) return;
    Audio->sound("gui_select");
    auto popup = makeScene<UnlockablesPopup>("content/gamemode/unlockables/UnlockablesPopup");
    // Added beside this panel and not inside it, as this panel is hidden next.
    parent()->add(popup);
    hide();
    auto keys = PopupInput::makeFor(popup);
    keys->stopping.connect(this, [this, popup] {
        popup->free();
        show();
        updateFocus();
    });
    popup->proceed.connect(this, [this, popup, keys] {
        // Has to come first: the handler above would free the popup, which `goOn` still needs, and
        // bring this panel back.
        keys->stopping.disconnect(this);
        keys->desintegrate();
        popup->goOn();
    });
    keys->integrate(this);
}

// ---- the view of the mine ----

void RunFinishedPopup::viewMine() {
    if (!isIn || !Level->stage) return;
    // Lets go of the focus for the time in the mine; `focusMineViewButton` takes it again on the
    // way back.
    InputSystem->singleFocus = false;
    Level->stage->startMineView(previousInput ? &*previousInput : nullptr);
}
void RunFinishedPopup::focusMineViewButton() {
    InputSystem->singleFocus = true;
    InputSystem->grabFocus(mineViewButton);
}
