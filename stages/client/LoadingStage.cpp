/*
 * Watches over a client's wait for its host and offers several ways out of it. timeoutTimer, a
 * single check after eight seconds and a lost connection seen in frame() each report an error
 * through Network, while the cancel key leads back to the title. The checks first ask whether a
 * stage switch is under way, so that they don't interfere with it; only the timer reports without
 * asking.
 */
#include "stages/client/LoadingStage.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/scene/Timer.h"
#include "game/stage/StageManager.h"
#include "stages/title/TitleStage.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(LoadingStage, c) {}

void LoadingStage::onBuilt() {
    timeoutTimer = child<Timer>("timeoutTimer");
    timeoutTimer->timeout.connect(this,
                                  [] { Network->displayError("TIMED OUT", "multiplayer.error.timeout"); });
}
// Pausing has a second effect: the check in start() takes a paused timer for an answer from the
// host.
void LoadingStage::waitForPlayer(bool waits) { timeoutTimer->setPaused(waits); }
// The search for the address has failed, so no host will answer.
void LoadingStage::frame(double) {
    bool isUnknown = Network->multiplayerMode == ONLINE_ENET && net().status() == Net::Status::Lost;
    if (isUnknown && Network->isOnWayIn() && !StageManager->isSwitchingStage())
        Network->displayError("unknown address", "multiplayer.error.address");
}
void LoadingStage::beforeStart() { Style->init(this); }
void LoadingStage::start() {
    constexpr double ANSWER_LIMIT_SECONDS = 8;
    if (!Network->isOfflineMode()) timeoutTimer->start(Network->timeout());
    // True while the client waits for its host, or if the session couldn't be opened.
    auto isOnWayIn = [] { return Network->isOfflineMode() || Network->isOnWayIn(); };
    // Independent of the limit given to timeoutTimer, and also set in offline mode, where that
    // timer isn't started.
    after(ANSWER_LIMIT_SECONDS, [=, this] {
        bool isAnswered =
            Network->isAccepted() || timeoutTimer->isPaused() || StageManager->isSwitchingStage();
        if (isOnWayIn() && !isAnswered) Network->displayError("nobody answers", "multiplayer.error.timeout");
    });
    input().unhandled.connect(this, [=, this](const InputEvent& event) {
        bool cancels =
            event.pressed && (input().belongs(event, "ui_cancel") || input().belongs(event, "escape"));
        // Once the client has been let in or a stage is ending, cancelling would compete with the
        // switch, so the key is ignored.
        if (!cancels || stageEnding || StageManager->isSwitchingStage() || !isOnWayIn()) return;
        Network->resetSessionState();
        StageManager->startStage("stages/title/title", {TitleStage::JOIN});
    });
}
