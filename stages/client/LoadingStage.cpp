#include "stages/client/LoadingStage.h"
#include "engine/scene/Timer.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(LoadingStage, c) {}

void LoadingStage::onBuilt() {
    timeoutTimer = child<Timer>("timeoutTimer");
    timeoutTimer->timeout.connect(this,
                                  [] { Network->display_error("TIMED OUT", "multiplayer.error.timeout"); });
}
void LoadingStage::waitForPlayer(bool waits) { timeoutTimer->setPaused(waits); }
void LoadingStage::beforeStart() { Style->init(this); }
void LoadingStage::start() {
    if (!Network->is_offline_mode()) timeoutTimer->start(Network->timeout());
}
