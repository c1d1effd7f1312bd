// The end of a run: Tarrows on the surface vanish, all cameras fly to the Kolv, and players may look at the
// mine.
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/CameraMineViewInputProcessor.h"
#include "content/view/MineViewPopup.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Control.h"
#include "game/CameraBase.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelCanvas.h"
#include "stages/level/LevelStage.h"
#include "systems/audio/Audio.h"
#include "systems/recorder/Recorder.h"

void LevelStage::onGameLost() {
    constexpr double SURFACE_Y = -16;
    stopTarrowInput();
    for (Tarrow* tarrow : std::vector(Tarrows->getAll()))
        if (tarrow->position().y < SURFACE_Y) tarrow->remove();
    Level->moveHudOut();
    Audio->stopBattleMusic();
}

// Lets each camera fly home to its own Kolv. Returns how many seconds that takes.
double LevelStage::playGameLostAnimation() {
    constexpr double KOLV_MIDDLE_Y = -75, CLOSE_PIXELS = 10, PIXELS_PER_SECOND = 500, REST_SECONDS = 0.2;
    double longest = 0;
    for (Tarrow* tarrow : Tarrows->local.getAll()) // from now on the camera's depth sets the darkness
        getVignette(tarrow)->modulateOnPlayerY = false;
    tree().each<CameraBase>("cameras", [&](CameraBase& camera) {
        double distance = (camera.position() - camera.cameraRestPositionInKolv).length();
        if (distance <= CLOSE_PIXELS || !camera.target) return;
        double time = 1 + distance / PIXELS_PER_SECOND;
        camera.tween()
            .to(&camera, "position", Vec2(camera.cameraRestPositionInKolv.x, KOLV_MIDDLE_Y), time)
            .ease(Easing::Cubic);
        longest = std::max(longest, time);
    });
    return longest + REST_SECONDS;
}

// The panel slides in a moment later, once its size is known.
void LevelStage::showEndingPanel(EndingPanel* panel) {
    auto shown = as<Control>(panel);
    Recorder->finishRecording();
    endingPanel = panel;
    Level->moveHudOut();
    showOverlays();
    canvas->addPopup(shown);
    shown->hide();
    shown->after(0.05, [panel, shown] {
        shown->show();
        panel->moveIn();
    });
}

void LevelStage::startMineView(const InputEvent* input) {
    if (!endingPanel || !Data->ofOr("postrun.showmine", false)) return;
    hideOverlays();
    for (Tarrow* tarrow : Tarrows->local.getAll()) getVignette(tarrow)->stop();
    as<Control>(endingPanel)->hide();
    auto hints = makeScene<MineViewPopup>("content/view/MineViewPopup");
    showPopup(hints);
    hints->moveIn();
    if (input) hints->updateDevice(*input);
    hints->stopMineView.connect(this, [this, hints] {
        hints->free();
        stopMineView();
    });
    auto keys = make<CameraMineViewInputProcessor>();
    keys->popup = hints;
    keys->revealResources.connect(this, &LevelStage::revealAllMap);
    keys->integrate(this);
    if (Tarrow* first = Tarrows->first()) viewports->hideAllViewportsExcept(first->playerId);
}

void LevelStage::stopMineView() {
    if (!endingPanel) return;
    showOverlays();
    as<Control>(endingPanel)->show();
    endingPanel->focusMineViewButton();
    viewports->showAllViewports();
}

// Reveals the mine in small batches, so that the game doesn't stutter.
void LevelStage::revealAllMap() {
    constexpr size_t CELLS_PER_BATCH = 40;
    constexpr double BATCH_SECONDS = 0.05;
    auto cells = MAP->getTileData().getUsedBiomeCells();
    for (size_t from = 0, number = 1; from < cells.size(); from += CELLS_PER_BATCH, ++number)
        after(number * BATCH_SECONDS,
              [this, batch = std::vector(cells.begin() + from,
                                         cells.begin() + std::min(from + CELLS_PER_BATCH, cells.size()))] {
                  auto& waiting = MAP->tileCoordsToReveal;
                  waiting.insert(waiting.end(), batch.begin(), batch.end());
                  MAP->floodRevealTiles();
              });
}
