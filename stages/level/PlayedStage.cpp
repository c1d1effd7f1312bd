/*
 * Opens the battle hints and the pause menu for a Tarrow's player. Each is paired with an input
 * processor for that player's device, integrated into this stage. What has to happen on closing
 * hangs on the processor's onStop signal, connected before it is integrated.
 */
#include "stages/level/PlayedStage.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/BattleInputProcessor.h"
#include "content/kolv/station/KolvStation.h"
#include "content/pause/PauseInputProcessor.h"
#include "content/pause/PauseMenu.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "stages/level/BattlePopup.h"

REGISTER(PlayedStage, c) {}

void PlayedStage::startBattleInput(Tarrow* tarrow, KolvStation* station, bool exitStationOnStop) {
    auto hints = makeScene<BattlePopup>("stages/level/BattlePopup");
    hints->init(station->kolv() ? station->kolv()->techId : "", tarrow->teamId, tarrow->deviceId);
    openOver(hints, tarrow);
    auto keys = make<BattleInputProcessor>();
    keys->popup = hints;
    keys->station = station;
    keys->deviceId = tarrow->deviceId;
    if (exitStationOnStop)
        keys->onStop.connect(tarrow, [tarrow, station = Weak<KolvStation>(station)] {
            tarrow->exitStation();
            if (station) station->exitStation();
        });
    keys->integrate(this);
    unpause(true);
}

void PlayedStage::openPauseMenu(Tarrow* tarrow) {
    // One pause menu at a time, whoever asks for it. The flag is set at the end here and cleared
    // in pauseClosed, which onStop calls.
    if (pauseMenuOpen || !tarrow) return;
    auto menu = makeScene<PauseMenu>("content/pause/PauseMenu");
    auto keys = PauseInputProcessor::makeFor(menu, tarrow->deviceId);
    keys->onStop.connect(this, &PlayedStage::pauseClosed);
    openOverAll(menu);
    keys->integrate(this);
    if (!pausedByPlayer) pause(false);
    setPauseMenuOpen(true);
}
void PlayedStage::pauseClosed() {
    unpause(false);
    setPauseMenuOpen(false);
}
